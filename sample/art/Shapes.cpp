/*
 * Turns one item of a drawing into a mask of the pixels it covers. shape() looks up the item's
 * kind in a table of builders, which answer contours in the drawing's points, with y upwards; it
 * then leads those points through the matrix and fills or strokes them. Text takes another way:
 * lettering() picks a font and a size in pixels, and textMask() samples the rendered words through
 * the inverse of the matrix. Opened fonts are shared between calls.
 */
#include "Shapes.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <cmath>

namespace art {

namespace {

// In the drawing's points. Without a thickness it is filled.
struct Outline {
    std::vector<Contour> contours;
    std::optional<Point> thickness;  // at its beginning and its end
    bool isClosed = true;
};

// Angle 0 points up and growing angles go clockwise, since sine feeds x and cosine feeds y: a
// quarter turn gives {radius, 0}.
Point onCircle(float radius, float angle) {
    return {radius * std::sin(angle), radius * std::cos(angle)};
}

Outline circle(const Item& item, const Names&) {
    return {{ellipse(item.point(0), item.single(1, 10), item.single(1, 10))}, {}};
}

Outline oval(const Item& item, const Names&) {
    return {{ellipse(item.point(0), item.point(1).x, item.point(1).y)}, {}};
}

Outline box(const Item& item, const Names& names) {
    const Point size = item.point(1);
    return {{roundedBox(item.point(0), size.x, size.y, item.value("round", 0, names))}, {}};
}

// The size of the whole picture.
Point pictureSize(const Names& names) {
    Point size{0, 0};
    number("w", names, size.x);
    number("h", names, size.y);
    return size;
}

Outline full(const Item& item, const Names& names) {
    const Point size = pictureSize(names);
    // The inset is taken from both sides, so a picture 100 wide with inset=5 gets a box 90 wide.
    const float inset = item.value("inset", 0, names);
    return {{roundedBox({}, size.x - 2 * inset, size.y - 2 * inset, item.value("round", 0, names))}, {}};
}

// A polygon, a curve or a line.
Outline path(const Item& item, const Names& names) {
    Contour points;
    // A copy, because "sym" appends a flag for each point it mirrors. Flags and points must stay
    // in step by index, as smooth() gets both.
    std::vector<bool> sharp = item.sharp;
    for (size_t i = 0; i < item.points.size(); ++i)
        points.push_back(item.point(i));
    // Going backwards lets the outline run on without crossing itself: (0,10), (5,0), (0,-10) is
    // continued by (-5,0) alone, because the two points on the axis have no twin.
    if (item.has("sym"))  // the other half, from the bottom up; points on the axis are there once
        for (size_t i = item.points.size(); i-- > 0;)
            if (std::abs(points[i].x) > 0.01f) {
                points.push_back({-points[i].x, points[i].y});
                sharp.push_back(sharp[i]);
            }
    // Counted after mirroring, so a single point beside the axis is enough with "sym".
    if (points.size() < 2) complain(*item.line, item.kind + " needs more points");
    const bool isLine = item.kind == "line", isClosed = !isLine || item.has("closed");
    // "poly" keeps its corners; "curve" and "line" are smoothed unless they say "straight". An
    // open line has to tell smooth() so, or its ends would be treated as neighbours.
    if (item.kind != "poly" && !item.has("straight")) points = smooth(points, sharp, isClosed);
    if (!isLine) return {{points}, {}};
    return {{points}, item.pair("width", {4, 4}, names), isClosed};
}

Outline arc(const Item& item, const Names& names) {
    const bool isRing = item.kind == "ring";
    const float radius = item.single(1, 10);
    const Point range = isRing ? Point{0, 360} : item.point(2);  // degrees clockwise from the top
    // One step for 5 degrees, but at least 8. An arc from 0 to 90 has 18 steps and 19 points, both
    // ends included; a ring has 72 steps and 72 points, since a last one would repeat the first
    // and isClosed joins them anyway.
    const int steps = std::max(8, int(std::abs(range.y - range.x) / 5));
    Contour points;
    for (int i = 0; i < steps + (isRing ? 0 : 1); ++i) {
        const float degrees = range.x + (range.y - range.x) * float(i) / float(steps);
        points.push_back(item.point(0) + onCircle(radius, degrees * float(M_PI) / 180));
    }
    return {{points}, item.pair("width", {4, 4}, names), isRing};
}

// Points alternate between the full and the inner radius: 5 tips make 10 points, 36 degrees apart,
// beginning with a tip at the top.
Outline star(const Item& item, const Names& names) {
    const float radius = item.single(1, 10);
    const int tips = int(item.single(2, 5));
    Contour points;
    for (int i = 0; i < tips * 2; ++i) {
        const float reach = i % 2 ? radius * item.value("inner", 0.5f, names) : radius;
        points.push_back(item.point(0) + onCircle(reach, float(i) * float(M_PI) / float(tips)));
    }
    const std::vector<bool> sharp(points.size(), false);
    return {{item.has("soft") ? smooth(points, sharp, true) : points}, {}};
}

Outline rays(const Item& item, const Names& names) {
    const float radius = item.single(1, 50);
    const int count = int(item.single(2, 12));
    // Half the angle of one ray. With 12 rays and the usual 0.5 this is 7.5 degrees, so rays of 15
    // degrees alternate with gaps of 15; at even=1 neighbours touch.
    const float half = float(M_PI) / float(count) * item.value("even", 0.5f, names);
    const Point centre = item.point(0);
    Outline outline;
    for (int i = 0; i < count; ++i) {
        const float angle = float(i) * 2 * float(M_PI) / float(count);
        outline.contours.push_back(
            {centre, centre + onCircle(radius, angle - half), centre + onCircle(radius, angle + half)});
    }
    return outline;
}

// Land up to a height with a rough edge: hills, mountains with "peaks".
Outline ridge(const Item& item, const Names& names) {
    const float width = pictureSize(names).x, bottom = -pictureSize(names).y / 2 - 5;
    const float level = item.single(0, 0), rise = item.single(1, 10);
    const float wide = item.value("wide", 60, names), seed = item.value("seed", 1, names);
    // Begins at the lower right, goes to the lower left and then along the top from left to right,
    // so that the closing edge falls down the right side. The 5 points beyond the picture keep
    // these edges out of sight.
    Contour points = {{width / 2 + 5, bottom}, {-width / 2 - 5, bottom}};
    const auto height = [&](float x) {
        const float value = noise(x / wide + 50 + seed * 7.7f, seed * 3.1f, item.has("peaks") ? 5 : 2);
        // Folds the noise at its middle: 0.5 becomes 1, while 0 and 1 both become -1. Where the
        // noise passes through 0.5 this leaves a sharp crest.
        return item.has("peaks") ? 1 - std::abs(value * 2 - 1) * 2 : value;
    };
    for (float x = -width / 2 - 5; x <= width / 2 + 5; x += 0.5f) {
        float value = height(x);
        if (item.has("round")) {  // ends as it begins
            // Blends the height with the one a picture's width further left. At the left edge the
            // share is 0 and gives height(-width/2); towards the right edge it nears 1 and gives
            // height(width/2 - width), the same value, so copies join without a step.
            const float inside = x - width * std::floor(x / width + 0.5f), share = inside / width + 0.5f;
            value = height(inside) * (1 - share) + height(inside - width) * share;
        }
        points.push_back({x, level + (value - 0.5f) * rise});
    }
    return {{points}, {}};
}

// Kinds that share a builder are told apart inside it by item.kind. isShape() reads this table
// too, so a new entry is known there at once.
const std::map<std::string, Outline (*)(const Item&, const Names&)> kOutlines = {
    {"circle", circle}, {"glow", circle}, {"oval", oval},   {"box", box}, {"full", full},
    {"poly", path},     {"curve", path},  {"line", path},   {"arc", arc}, {"ring", arc},
    {"star", star},     {"rays", rays},   {"ridge", ridge},
};

// Renders the text once, upright, and then asks for each pixel of the picture where it lies in
// that rendering. The middle of the visible letters comes to stand on `origin`.
Mask textMask(const std::string& text, TTF_Font* font, const Matrix& matrix, float scale, Point origin,
              const Box& canvas) {
    SDL_Surface* surface = TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255});
    if (!surface) return {};
    // Only what is visible counts for the middle, so that words without long letters stand right.
    int top = surface->h, bottom = 0;
    auto alpha = [&](int x, int y) {
        // Outside the surface everything is transparent, so the sampling below may reach past the
        // border and fades out there.
        if (x < 0 || y < 0 || x >= surface->w || y >= surface->h) return 0.0f;
        const auto* row =
            static_cast<const unsigned char*>(surface->pixels) + size_t(y) * size_t(surface->pitch);
        // Blended text comes as 32 bits a pixel in ARGB order, which puts alpha into the fourth
        // byte on little-endian machines.
        return float(row[size_t(x) * 4 + 3]) / 255;
    };
    for (int y = 0; y < surface->h; ++y)
        for (int x = 0; x < surface->w; ++x)
            if (alpha(x, y) > 0) {
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
    // The height is trimmed to visible rows, the width is that of the whole surface.
    float w = float(surface->w), h = float(bottom - top);
    // From the text's pixels to the picture's.
    Matrix own = matrix * Matrix::move(origin) * Matrix::stretch(1 / scale, -1 / scale) *
                 Matrix::move({-w / 2, -h / 2 - float(top)});
    // Without rotation or slant the text is moved to whole pixels. At equal size the samples below
    // then fall exactly on text pixels and the letters are not blurred.
    if (own.b == 0 && own.c == 0) {
        own.x = std::round(own.x);
        own.y = std::round(own.y);
    }
    Contour corners = {own * Point{0, float(top)}, own * Point{w, float(top)}, own * Point{w, float(bottom)},
                       own * Point{0, float(bottom)}};
    float left = 1e9f, right = -1e9f, low = 1e9f, high = -1e9f;
    for (Point p : corners) {
        left = std::min(left, p.x);
        right = std::max(right, p.x);
        low = std::min(low, p.y);
        high = std::max(high, p.y);
    }
    // The margin makes up for the cut fractions and for the pixel by which blending between
    // neighbours can widen the edge.
    Box box{int(std::floor(left)) - 1, int(std::floor(low)) - 1, int(right - left) + 4, int(high - low) + 4};
    Mask result(box.common(canvas));
    // Needed to turn the matrix round, so a matrix that flattens the drawing to a line cannot be
    // used here.
    float determinant = own.a * own.d - own.b * own.c;
    for (int y = 0; y < result.h; ++y)
        for (int x = 0; x < result.w; ++x) {
            Point p{float(result.x + x) + 0.5f - own.x, float(result.y + y) + 0.5f - own.y};
            // Half a pixel is added for the middle of the picture's pixel and taken off again for
            // that of the text's, so u and v count from pixel centres.
            float u = (own.d * p.x - own.c * p.y) / determinant - 0.5f;
            float v = (own.a * p.y - own.b * p.x) / determinant - 0.5f;
            int column = int(std::floor(u)), line = int(std::floor(v));
            u -= float(column);
            v -= float(line);
            // Mixes the four nearest text pixels, weighted by how close each is.
            result.values[size_t(y) * size_t(result.w) + size_t(x)] =
                (alpha(column, line) * (1 - u) + alpha(column + 1, line) * u) * (1 - v) +
                (alpha(column, line + 1) * (1 - u) + alpha(column + 1, line + 1) * u) * v;
        }
    SDL_FreeSurface(surface);
    return result;
}

// Fonts stay open and belong to this function: callers must not close them. Each pair of file and
// size has its own handle.
TTF_Font* openFont(const std::string& file, int size) {
    static std::map<std::pair<std::string, int>, TTF_Font*> open;
    if (!TTF_WasInit()) TTF_Init();
    // A reference into the map, so that opening fills the entry itself. After a failure it stays
    // null and the next call tries again.
    TTF_Font*& font = open[{file, size}];
    if (!font) {
        font = TTF_OpenFont(file.c_str(), size);
        if (!font) throw Fault(file + ": " + TTF_GetError());
        TTF_SetFontHinting(font, TTF_HINTING_NONE);
    }
    return font;
}

Mask lettering(const Item& item, const Names& names, const Matrix& m,
               const std::map<std::string, std::string>& fonts, const Box& canvas) {
    if (item.texts.empty()) complain(*item.line, "text needs words in quotes");
    auto name = item.options.find("font");
    auto font = fonts.find(name == item.options.end() ? "title" : name->second);
    if (font == fonts.end()) complain(*item.line, "there is no such font");
    float size = item.single(1, 20);
    // The font is opened in pixels of the picture, not in points, so letters need no enlarging
    // afterwards: size 20 at scale 2 opens at 40.
    int pixels = std::max(4, int(std::lround(size * m.scale())));
    TTF_Font* face = openFont(font->second, pixels);
    float most = item.value("fit", 0, names) * m.scale();
    int w = 0;
    TTF_SizeUTF8(face, item.texts[0].c_str(), &w, nullptr);
    // Text that is too wide gets a smaller font in proportion: 300 pixels where 150 fit turn size
    // 40 into 20. It is measured again because the alignment below needs the new width. The least
    // size of 4 holds even if that is still too wide.
    if (most > 0 && float(w) > most) {
        pixels = std::max(4, int(float(pixels) * most / float(w)));
        face = openFont(font->second, pixels);
        TTF_SizeUTF8(face, item.texts[0].c_str(), &w, nullptr);
    }
    Point at = item.point(0);
    // textMask() centres the words, so "left" and "right" move the centre by half a width, here in
    // points.
    float half = float(w) / m.scale() / 2;
    if (item.has("left")) at.x += half;
    if (item.has("right")) at.x -= half;
    return textMask(item.texts[0], face, m, m.scale(), at, canvas);
}

}  // namespace

bool isShape(const std::string& kind) {
    return kind == "text" || kOutlines.count(kind) != 0;
}

// The kind must be one that isShape() accepts, because at() throws for others.
Mask shape(const Item& item, const Names& names, const Matrix& matrix,
           const std::map<std::string, std::string>& fonts, const Box& canvas) {
    if (item.kind == "text") return lettering(item, names, matrix, fonts, canvas);
    Outline outline = kOutlines.at(item.kind)(item, names);
    for (Contour& contour : outline.contours)
        for (Point& point : contour)
            point = matrix * point;
    if (!outline.thickness) return fill(std::move(outline.contours), canvas);
    // One contour is enough here: path() and arc() are the builders that set a thickness, and both
    // make just one. Widths are in points like the rest and have to be scaled separately.
    return stroke(outline.contours[0], outline.thickness->x * matrix.scale(),
                  outline.thickness->y * matrix.scale(), outline.isClosed, canvas);
}

}  // namespace art
