/*
 * Goes through an arranged layout and remarks on words with too little contrast to what lies
 * behind them, and on pictures whose insets stretch an uneven part. Checker walks the tree in
 * drawing order, adds up the places of the holders and keeps a list of grounds, so that words are
 * compared with what came before them. Pictures are loaded once by name and kept between calls.
 * Findings are remarks, so they don't mark the run as failed. Widgets must have their final places
 * before this.
 */
#include "Looks.h"

#include <SDL_image.h>

#include <array>
#include <cmath>
#include <memory>

#include "engine/Files.h"

namespace layoutc {

namespace {

using engine::Rect;
using engine::Size;
using engine::Vec2;

constexpr float kReadable = 4.5f;    // between words and what lies behind them, 1 to 21
constexpr float kNoticeable = 0.3f;  // how much the lines of a part that stretches may differ

struct Colour {
    float r = 0, g = 0, b = 0, a = 0;  // 0 to 1

    Colour over(const Colour& below) const {
        auto mix = [&](float own, float other) { return own * a + other * (1 - a); };
        return {mix(r, below.r), mix(g, below.g), mix(b, below.b), a + below.a * (1 - a)};
    }
    // As eyes take it: green is brighter than blue.
    float brightness() const {
        // Undoes the sRGB curve, since only linear light can be added up: a stored 0.5 is about
        // 0.21 of full light.
        auto linear = [](float c) { return c <= 0.04f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); };
        return 0.2126f * linear(r) + 0.7152f * linear(g) + 0.0722f * linear(b);
    }
};

float contrast(const Colour& a, const Colour& b) {
    // The 0.05 keeps black from dividing by zero and sets the scale: white on black is 1.05 / 0.05
    // = 21, equal colours give 1.
    const float one = a.brightness() + 0.05f, other = b.brightness() + 0.05f;
    return std::max(one, other) / std::min(one, other);
}

class Picture {
public:
    // A file that can't be read leaves m_pixels null and size() at Size(). mean() and unevenness()
    // need pixels, so callers compare the size first.
    explicit Picture(const std::string& name) {
        SDL_Surface* read = IMG_Load(engine::Files::get().fullPath(name).c_str());
        if (!read) return;
        // With this one format at() finds red, green, blue and alpha in this order on any machine.
        // The conversion makes a new surface, hence the first one is freed.
        m_pixels.reset(SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0));
        SDL_FreeSurface(read);
    }

    Size size() const { return m_pixels ? Size(float(m_pixels->w), float(m_pixels->h)) : Size(); }

    // The mean of a part, counted from the top left.
    Colour mean(Rect part) const {
        // Colours are weighted by alpha, so that what a clear pixel holds doesn't count: an opaque
        // red pixel beside a clear one gives full red with alpha 0.5. The part has to lie within
        // the picture.
        Colour sum;
        float count = 0;
        for (int y = int(part.y); y < int(part.top()); ++y) {
            for (int x = int(part.x); x < int(part.right()); ++x) {
                const Colour pixel = at(x, y);
                sum = {sum.r + pixel.r * pixel.a, sum.g + pixel.g * pixel.a, sum.b + pixel.b * pixel.a,
                       sum.a + pixel.a};
                ++count;
            }
        }
        if (sum.a == 0) return {};
        return {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / count};
    }

    // How far the lines of a part are from flowing evenly from the first one to the last: not at all in the
    // middle of a frame, which is made to be stretched.
    float unevenness(Rect part, bool down) const {
        // With down the rows are compared, as for a change of height, otherwise the columns. Each
        // line is held against a blend of the first and the last. The result is a mean per pixel,
        // but of four channels added up, so it can exceed 1.
        const int lines = int(down ? part.height : part.width), length = int(down ? part.width : part.height);
        float sum = 0;
        for (int across = 0; across < length; ++across) {
            const auto pixel = [&](int line) {
                const Colour colour = down ? at(int(part.x) + across, int(part.y) + line)
                                           : at(int(part.x) + line, int(part.y) + across);
                return std::array<float, 4>{colour.r * colour.a, colour.g * colour.a, colour.b * colour.a,
                                            colour.a};
            };
            const auto first = pixel(0), last = pixel(lines - 1);
            for (int line = 1; line < lines; ++line) {
                const auto found = pixel(line);
                const float share = float(line) / float(lines);
                for (size_t i = 0; i < found.size(); ++i)
                    sum += std::abs(found[i] - first[i] * (1 - share) - last[i] * share);
            }
        }
        return sum / float(lines * length);
    }

private:
    struct Free {
        void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    };

    Colour at(int x, int y) const {
        // Rows are pitch bytes apart, which can be more than four times the width.
        const auto* row = static_cast<const uint8_t*>(m_pixels->pixels) + y * m_pixels->pitch;
        const uint8_t* p = row + x * 4;
        return {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, float(p[3]) / 255};
    }

    std::unique_ptr<SDL_Surface, Free> m_pixels;
};

// Only a new name loads a file, and a picture that failed is kept too and not tried again. Entries
// of a map stay where they are, so the reference holds while others are added.
const Picture& pictureOf(const std::string& name) {
    static std::map<std::string, Picture> known;
    return known.try_emplace(name, name).first->second;
}

Colour readColour(const std::string& text) {
    unsigned r = 0, g = 0, b = 0, a = 255;
    // Three values are enough, and alpha then stays 255: "#ff8000" is opaque. Fewer give white.
    if (std::sscanf(text.c_str(), "#%2x%2x%2x%2x", &r, &g, &b, &a) < 3) return {1, 1, 1, 1};
    return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
}

class Checker {
public:
    Checker(const std::string& file, Messages& messages) : m_file(file), m_messages(messages) {}

    // Places count from the holder's corner: a child at 10,20 in a holder at 100,50 stands at
    // 110,70. From here on hidden is the innermost widget, this one included, that starts out
    // invisible.
    void check(const Item& item, Vec2 corner, const Item* hidden) {
        corner = corner + Vec2(item.place.x, item.place.y);
        if (value(item, "visible") == "false") hidden = &item;
        const Rect place(corner, Size(item.place.width, item.place.height));
        const size_t around = m_grounds.size();
        if (!pictureName(item).empty()) checkInsets(item, pictureOf(pictureName(item)));
        // Entered before the words are checked, so a button's own picture is the first ground
        // behind its title.
        m_grounds.push_back({&item, place, hidden});
        checkWords(item, place, hidden);
        for (const Item& child : item.children)
            if (!isShadow(child, item)) check(child, corner, hidden);
        // Buttons that take turns lie on each other: one is no ground for another's words.
        if (std::string(item.kind->className) == "Button") m_grounds.resize(around);
    }

private:
    struct Ground {
        const Item* item;
        Rect place;
        const Item* hidden;  // what has to appear before it can be seen
    };

    // The same words a point beside it come later, or lie in it.
    static bool isShadow(const Item& item, const Item& holder) {
        const std::string words = value(item, "text");
        if (!words.empty() && !item.children.empty() && value(item.children[0], "text") == words) return true;
        // Both items lie in the same vector, so the higher address comes later. An offset of 1 and
        // -2 adds up to 3 and makes this item the shadow; check() then passes over it and its
        // children.
        for (const Item& other : holder.children)
            if (&other > &item && !words.empty() && value(other, "text") == words &&
                std::abs(other.place.x - item.place.x) + std::abs(other.place.y - item.place.y) <= 4)
                return true;
        return false;
    }

    static std::string value(const Item& item, const char* key) {
        auto found = item.look.properties.find(key);
        return found == item.look.properties.end() ? "" : found->second;
    }

    static std::string pictureName(const Item& item) {
        const std::string className = item.kind->className;
        if (className == "CheckBox" || className == "TextField") return "";
        const std::string images = value(item, "images");
        const std::string name = images.empty() ? value(item, "image") : images.substr(0, images.find(','));
        return name.compare(0, 6, "frame:") == 0 ? "" : name;
    }

    static Rect insetsOf(const Item& item) {
        // These are the corner and size of the part that stretches, from the picture's top left,
        // not four margins. Callers take a width of 0 as no insets.
        Rect insets;
        std::sscanf(value(item, "insets").c_str(), "%f,%f,%f,%f", &insets.x, &insets.y, &insets.width,
                    &insets.height);
        return insets;
    }

    // What a ground looks like behind words that stand there.
    static Colour colourOf(const Ground& ground, Rect words) {
        const Item& item = *ground.item;
        const std::string background = value(item, "background"), tint = value(item, "color"),
                          opacity = value(item, "opacity"), name = pictureName(item);
        Colour colour = background.empty() ? Colour() : readColour(background);
        if (name.empty()) return colour;
        const Picture& picture = pictureOf(name);
        const Size size = picture.size();
        if (size == Size()) return colour;
        // The middle given by insets stands for the picture wherever the words are. Without
        // insets, or when they don't fit or cover everything, the part behind the words is
        // measured.
        Rect part = insetsOf(item);
        if (part.width <= 0 || part.right() > size.width || part.top() > size.height ||
            part == Rect({}, size)) {
            // Places count up, rows of pixels count down. A 400x200 picture on a 200x100 ground at
            // 0,0, with words of 100x30 at 50,20, has x = y = 2, left = 100, top = (100 - 50) * 2
            // = 100 and a part of 200x60. The limits keep the part inside the picture.
            const float x = size.width / ground.place.width, y = size.height / ground.place.height;
            const float left = std::max((words.x - ground.place.x) * x, 0.0f),
                        top = std::max((ground.place.top() - words.top()) * y, 0.0f);
            part = {left, top, std::min(words.width * x, size.width - left),
                    std::min(words.height * y, size.height - top)};
        }
        Colour seen = picture.mean(part);
        if (!tint.empty()) {
            const Colour light = readColour(tint);
            seen = {seen.r * light.r, seen.g * light.g, seen.b * light.b, seen.a};
        }
        if (!opacity.empty()) seen.a *= std::strtof(opacity.c_str(), nullptr) / 255;
        return seen.over(colour);
    }

    void checkInsets(const Item& item, const Picture& picture) {
        const Size size = picture.size();
        const Rect insets = insetsOf(item);
        if (size == Size() || insets.width <= 0 || insets.height <= 0) return;
        // Where the middle is the whole, so is what stretches.
        const bool wholeWidth = insets.x == 0 && insets.width >= size.width,
                   wholeHeight = insets.y == 0 && insets.height >= size.height;
        if (wholeWidth && wholeHeight) return;
        const Rect& place = item.place;
        // Only a direction in which the widget differs from its picture is measured: a 64x64
        // picture shown at 200x64 has its columns compared and its rows left alone. The bounds
        // come first because unevenness() reads pixels without testing them.
        const bool isCut =
            insets.right() > size.width || insets.top() > size.height ||
            (place.width != size.width && !wholeWidth &&
             picture.unevenness({insets.x, 0, insets.width, size.height}, false) > kNoticeable) ||
            (place.height != size.height && !wholeHeight &&
             picture.unevenness({0, insets.y, size.width, insets.height}, true) > kNoticeable);
        if (isCut)
            m_messages.remark(m_file, item.line,
                              "\"" + item.name + "\" cuts its picture up: insets=" + value(item, "insets") +
                                  " do not suit it. With insets=none it is stretched as a whole");
    }

    void checkWords(const Item& item, Rect place, const Item* hidden) {
        const std::string className = item.kind->className, words = value(item, "text");
        const bool isButton = className == "Button";
        if (words.empty() || (!isButton && className != "Text") || item.look.properties.count("outline"))
            return;
        const std::string written = value(item, isButton ? "titleColor" : "color");
        const Colour colour = written.empty() ? Colour{1, 1, 1, 1} : readColour(written);
        Colour ground;
        // Goes from the nearest ground back to the farthest and lays each under what has been
        // gathered, until hardly anything shines through. A ground that waits for another hidden
        // widget than the words do is left out, as both may not show together.
        for (size_t i = m_grounds.size(); i-- > 0 && ground.a < 0.95f;) {
            const Ground& below = m_grounds[i];
            const bool isSeen = !below.hidden || below.hidden == hidden;
            if (isSeen && below.place.contains(place.center())) ground = ground.over(colourOf(below, place));
        }
        // What shines through here is unknown, so nothing can be said about the contrast.
        if (ground.a < 0.95f) return;
        const float share = contrast(colour, ground);
        // The number is cut, not rounded: 4.48 is told as 4.4 and never as the wanted 4.5.
        if (share < kReadable)
            m_messages.remark(m_file, item.line,
                              "the words \"" + words + "\" can hardly be read: " +
                                  std::to_string(share).substr(0, 3) + " : 1 where 4.5 : 1 would do");
    }

    const std::string& m_file;
    Messages& m_messages;
    std::vector<Ground> m_grounds;  // what has been drawn so far
};

}  // namespace

void checkLooks(const Item& root, const std::string& file, Messages& messages) {
    Checker(file, messages).check(root, {}, nullptr);
}

}  // namespace layoutc
