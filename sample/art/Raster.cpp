/*
 * Turns outlines into masks of per-pixel coverage, and works out blurs, distances and noise.
 * smooth, ellipse and roundedBox build contours; fill cuts them to the canvas, gives them one
 * direction and adds their edges to a buffer that it sums up row by row, treating each contour as
 * closed. stroke assembles a brush line from overlapping circles and quads and hands them to fill.
 * blur and distance take a finished mask and run separately along rows and columns. Nothing is
 * kept between calls; chance stores its state in the caller's seed.
 */
#include "Raster.h"

#include <algorithm>
#include <cmath>

namespace art {

float length(Point a) {
    return std::sqrt(a.x * a.x + a.y * a.y);
}

// The product applies m first and then this matrix, so its offset is where this matrix sends m's
// origin.
Matrix Matrix::operator*(const Matrix& m) const {
    Point origin = *this * Point{m.x, m.y};
    return {a * m.a + c * m.b, b * m.a + d * m.b, a * m.c + c * m.d, b * m.c + d * m.d, origin.x, origin.y};
}

float Matrix::scale() const {
    return std::sqrt(std::abs(a * d - b * c));
}

// Clockwise as seen with y up: 90 degrees take (0, 1) to (1, 0).
Matrix Matrix::turn(float degreesClockwise) {
    float angle = degreesClockwise * float(M_PI) / 180;
    float cosine = std::cos(angle), sine = std::sin(angle);
    return {cosine, -sine, sine, cosine, 0, 0};
}

Box Box::common(const Box& other) const {
    int left = std::max(x, other.x), top = std::max(y, other.y);
    int right = std::min(x + w, other.x + other.w), bottom = std::min(y + h, other.y + other.h);
    return {left, top, std::max(0, right - left), std::max(0, bottom - top)};
}

Mask::Mask(const Box& box, float value) : Box(box), values(size_t(box.w) * box.h, value) {}

Mask Mask::in(const Box& box) const {
    Mask result(box);
    Box both = common(box);
    for (int line = both.y; line < both.y + both.h; ++line)
        std::copy_n(row(line) + both.x - x, both.w, result.row(line) + both.x - box.x);
    return result;
}

// Runs a cubic Hermite curve through the points. From three points on, sharp needs an entry for
// each of them; fewer points come back unchanged.
Contour smooth(const Contour& points, const std::vector<bool>& sharp, bool closed) {
    int count = int(points.size());
    if (count < 3) return points;
    auto at = [&](int i) {
        return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))];
    };
    auto tangent = [&](int i) {
        int own = (i + count) % count;
        // With no tangent the curve comes to rest here, which makes the corner; between two such
        // points the span is straight.
        if (sharp[size_t(own)] || (!closed && (own == 0 || own == count - 1))) return Point{};
        // Shorter beside a near neighbour, so that curves do not swing out between close points.
        Point before = at(own) - at(own - 1), after = at(own + 1) - at(own);
        float a = std::max(length(before), 0.001f), b = std::max(length(after), 0.001f);
        return (before * (b / (a * (a + b))) + after * (a / (b * (a + b))));
    };
    Contour result;
    int spans = closed ? count : count - 1;
    for (int i = 0; i < spans; ++i) {
        Point from = at(i), to = at(i + 1);
        float chord = length(to - from);
        // tangent() is per unit of length, but t runs from 0 to 1 over a span of any length; the
        // chord converts between them.
        Point start = tangent(i) * chord, end = tangent(i + 1) * chord;
        int steps = 12;
        // The end point is left out, being the first sample of the next span. An open curve gets
        // its last point after the loop.
        for (int k = 0; k < steps; ++k) {
            float t = float(k) / float(steps), t2 = t * t, t3 = t2 * t;
            result.push_back(from * (2 * t3 - 3 * t2 + 1) + start * (t3 - 2 * t2 + t) +
                             to * (3 * t2 - 2 * t3) + end * (t3 - t2));
        }
    }
    if (!closed) result.push_back(points.back());
    return result;
}

Contour ellipse(Point centre, float rx, float ry) {
    Contour result;
    for (int i = 0; i < 64; ++i) {
        float angle = float(i) * float(M_PI) / 32;
        result.push_back({centre.x + rx * std::cos(angle), centre.y + ry * std::sin(angle)});
    }
    return result;
}

Contour roundedBox(Point centre, float w, float h, float radius) {
    // A larger radius would push the corner centres past each other: a 40 x 10 box with radius 8
    // gets 5.
    radius = std::min({radius, w / 2, h / 2});
    Contour result;
    for (int corner = 0; corner < 4; ++corner) {
        Point middle{(w / 2 - radius) * (corner == 0 || corner == 3 ? 1 : -1),
                     (h / 2 - radius) * (corner < 2 ? 1 : -1)};
        int steps = radius > 0 ? 12 : 0;
        for (int i = 0; i <= steps; ++i) {
            float angle = (float(corner) + (steps ? float(i) / float(steps) : 0)) * float(M_PI) / 2;
            result.push_back(centre + middle + Point{radius * std::cos(angle), radius * std::sin(angle)});
        }
    }
    return result;
}

namespace {

// Keeps the part of the contour where the edge function is not negative.
template <class Edge>
Contour cut(const Contour& points, Edge edge) {
    Contour result;
    for (size_t i = 0; i < points.size(); ++i) {
        Point from = points[i], to = points[(i + 1) % points.size()];
        float a = edge(from), b = edge(to);
        if (a >= 0) result.push_back(from);
        // The side crosses the border here: a = 3 and b = -1 put the new point 3/4 of the way
        // along. The signs differ, so a - b is not 0.
        if ((a < 0) != (b < 0)) result.push_back(from + (to - from) * (a / (a - b)));
    }
    return result;
}

float area(const Contour& points) {
    float sum = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        Point a = points[i], b = points[(i + 1) % points.size()];
        sum += a.x * b.y - b.x * a.y;
    }
    return sum / 2;
}

// Adds the edge to a buffer whose running sum along a row gives the covered share of each pixel.
void addEdge(std::vector<float>& sums, int width, Point from, Point to) {
    if (from.y == to.y) return;
    float direction = 1;
    if (from.y > to.y) {
        std::swap(from, to);
        // Edges going up count negative, so the running sum rises at one side of a shape and
        // returns to 0 at the other.
        direction = -1;
    }
    float slope = (to.x - from.x) / (to.y - from.y), x = from.x;
    // int() rounds towards 0, so coordinates must not be negative; fill subtracts the corner of
    // its box first.
    for (int line = int(from.y); line < int(std::ceil(to.y)); ++line) {
        float* row = sums.data() + size_t(line) * size_t(width);
        float height = std::min(float(line + 1), to.y) - std::max(float(line), from.y);
        float next = x + slope * height, signedHeight = direction * height;
        float left = std::min(x, next), right = std::max(x, next);
        int first = int(left), last = int(std::ceil(right));
        if (last <= first + 1) {
            // A full-height edge at x = 2.25 adds 0.75 to pixel 2 and 0.25 to pixel 3, so the
            // running sum is 0.75 there and 1 from then on.
            float share = 0.5f * (left + right) - float(first);
            row[first] += signedHeight * (1 - share);
            row[first + 1] += signedHeight * share;
        } else {
            float per = 1 / (right - left), a = float(first + 1) - left;
            // The first of several columns holds a triangle. An edge from x = 0 to 2 over a full
            // row covers 0.25, 0.75 and then 1, so the row receives the differences 0.25, 0.5 and
            // 0.25.
            float before = 0.5f * per * a * a;
            row[first] += signedHeight * before;
            for (int column = first + 1; column < last; ++column) {
                float end = std::min(float(column + 1), right), begin = float(column);
                // Covered share of this pixel: the edge's mean place within it, and all that it has passed.
                float passed = (begin - left) * per, inside = (end - begin) * per;
                float covered = passed + inside * (float(column + 1) - 0.5f * (begin + end));
                row[column] += signedHeight * (covered - before);
                before = covered;
            }
            row[last] += signedHeight * (1 - before);
        }
        x = next;
    }
}

}  // namespace

Mask fill(std::vector<Contour> contours, const Box& canvas) {
    float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;
    for (Contour& contour : contours) {
        float x0 = float(canvas.x), x1 = float(canvas.x + canvas.w);
        float y0 = float(canvas.y), y1 = float(canvas.y + canvas.h);
        // Each cut works on what the last one left. Without them, points far off the canvas would
        // blow up the box and the buffer.
        contour = cut(contour, [&](Point p) { return p.x - x0; });
        contour = cut(contour, [&](Point p) { return x1 - p.x; });
        contour = cut(contour, [&](Point p) { return p.y - y0; });
        contour = cut(contour, [&](Point p) { return y1 - p.y; });
        // Contours running opposite ways would cancel out where they overlap. With one direction
        // they add up, so a contour inside another cuts no hole.
        if (area(contour) < 0) std::reverse(contour.begin(), contour.end());
        for (Point p : contour) {
            left = std::min(left, p.x);
            right = std::max(right, p.x);
            top = std::min(top, p.y);
            bottom = std::max(bottom, p.y);
        }
    }
    if (right < left) return {};
    Box box{int(left), int(top), int(std::ceil(right)) - int(left), int(std::ceil(bottom)) - int(top)};
    // int(-0.5) is 0 but floor(-0.5) is -1: below 0, int() would lose the outermost pixel.
    if (left < 0) box = {int(std::floor(left)), box.y, int(std::ceil(right)) - int(std::floor(left)), box.h};
    if (top < 0) box = {box.x, int(std::floor(top)), box.w, int(std::ceil(bottom)) - int(std::floor(top))};
    // addEdge also writes to the column after an edge, and an edge on the right border already
    // lies in column box.w.
    int width = box.w + 2;
    std::vector<float> sums(size_t(width) * size_t(box.h + 1));
    Point origin{float(box.x), float(box.y)};
    for (const Contour& contour : contours)
        for (size_t i = 0; i < contour.size(); ++i)
            addEdge(sums, width, contour[i] - origin, contour[(i + 1) % contour.size()] - origin);
    Mask result(box);
    for (int line = 0; line < box.h; ++line) {
        float sum = 0;
        for (int column = 0; column < box.w; ++column) {
            sum += sums[size_t(line) * size_t(width) + size_t(column)];
            // Sums are not quite exact, and the distance to an edge asks for what is really empty.
            float covered = std::abs(sum);
            // Two full contours on top of each other sum to 2 and end as 1. A leftover of 0.0001
            // would look to distance() like a pixel with an edge in it.
            result.values[size_t(line) * size_t(box.w) + size_t(column)] = covered < 0.002f   ? 0
                                                                           : covered > 0.998f ? 1
                                                                                              : covered;
        }
    }
    return result;
}

// The width changes evenly per point, not per length: 4 to 8 over three points gives radii 2, 3
// and 4. Circles cover joints and ends, quads the spans between, and fill merges the overlaps.
Mask stroke(const Contour& points, float from, float to, bool closed, const Box& canvas) {
    std::vector<Contour> pieces;
    size_t count = points.size(), spans = closed ? count : count - 1;
    for (size_t i = 0; i < count; ++i) {
        float r = 0.5f * (from + (to - from) * float(i) / float(std::max<size_t>(1, count - 1)));
        float next = 0.5f * (from + (to - from) * float(i + 1) / float(std::max<size_t>(1, count - 1)));
        if (r > 0.05f) pieces.push_back(ellipse(points[i], r, r));
        if (i >= spans) continue;
        Point a = points[i], b = points[(i + 1) % count];
        float l = length(b - a);
        if (l < 1e-4f) continue;
        Point side{-(b.y - a.y) / l, (b.x - a.x) / l};
        pieces.push_back({a + side * r, b + side * next, b - side * next, a - side * r});
    }
    return fill(std::move(pieces), canvas);
}

Mask blur(const Mask& mask, float radius) {
    if (radius < 0.3f || mask.values.empty()) return mask;
    // Three box filters come close to a bell curve.
    int reach = std::max(1, int(std::lround(radius * 0.6f)));
    // Each of the three rounds spreads values by up to reach pixels, so this margin holds the
    // whole blur. Radius 5 gives reach 3, windows of 7 pixels and a margin of 9.
    Mask result = mask.in(mask.grown(reach * 3));
    std::vector<float> line;
    auto pass = [&](float* start, int count, int step) {
        line.assign(size_t(count + 2 * reach + 1), 0);
        for (int i = 0; i < count; ++i)
            line[size_t(i + reach + 1)] = start[size_t(i) * size_t(step)];
        float sum = 0, share = 1 / float(2 * reach + 1);
        for (int i = 0; i < 2 * reach; ++i)
            sum += line[size_t(i + 1)];
        for (int i = 0; i < count; ++i) {
            // The window now spans i - reach to i + reach. Its first value leaves after use, so
            // the work per pixel does not grow with the radius.
            sum += (i + 2 * reach + 1 < int(line.size()) ? line[size_t(i + 2 * reach + 1)] : 0);
            start[size_t(i) * size_t(step)] = sum * share;
            sum -= line[size_t(i + 1)];
        }
    };
    for (int round = 0; round < 3; ++round) {
        for (int y = 0; y < result.h; ++y)
            pass(result.values.data() + size_t(y) * size_t(result.w), result.w, 1);
        for (int x = 0; x < result.w; ++x)
            pass(result.values.data() + x, result.h, result.w);
    }
    return result;
}

namespace {

// Squared distance to the nearest low value along a line: the lower hull of parabolas.
void nearest(float* start, int count, int step, std::vector<float>& f, std::vector<int>& hull,
             std::vector<float>& border) {
    // f keeps the old values, as start is overwritten at the end. hull lists the positions whose
    // parabolas are lowest somewhere, and border[k] is where hull[k] takes over.
    f.resize(size_t(count));
    hull.resize(size_t(count));
    border.resize(size_t(count) + 1);
    for (int i = 0; i < count; ++i)
        f[size_t(i)] = start[size_t(i) * size_t(step)];
    int top = 0;
    hull[0] = 0;
    border[0] = -1e20f;
    border[1] = 1e20f;
    for (int i = 1; i < count; ++i) {
        float cross;
        while (true) {
            int k = hull[size_t(top)];
            // Where the parabolas of i and k meet: zeros at 0 and 4 meet at 16 / 8 = 2, so pixels
            // up to 2 belong to the first. If that is not beyond the start of k's stretch, k is
            // nowhere lowest and is dropped.
            cross = (f[size_t(i)] - f[size_t(k)] + float(i * i - k * k)) / float(2 * (i - k));
            if (cross > border[size_t(top)] || top == 0) break;
            --top;
        }
        if (cross > border[size_t(top)]) ++top;
        hull[size_t(top)] = i;
        border[size_t(top)] = cross;
        border[size_t(top) + 1] = 1e20f;
    }
    for (int i = 0, k = 0; i < count; ++i) {
        while (border[size_t(k) + 1] < float(i))
            ++k;
        int from = hull[size_t(k)];
        start[size_t(i) * size_t(step)] = float((i - from) * (i - from)) + f[size_t(from)];
    }
}

// Squared distances add up over the axes, so the rows must work on the result of the columns: 3
// rows away gives 9, and 4 columns further 9 + 16 = 25.
void distances(Mask& mask) {
    std::vector<float> f, border;
    std::vector<int> hull;
    for (int x = 0; x < mask.w; ++x)
        nearest(mask.values.data() + x, mask.h, mask.w, f, hull, border);
    for (int y = 0; y < mask.h; ++y)
        nearest(mask.values.data() + size_t(y) * size_t(mask.w), mask.w, 1, f, hull, border);
}

}  // namespace

// Looks only at pixels within the mask's box. Where a shape touches the box's border, the
// emptiness beyond does not count unless the mask is first put in a larger box with Mask::in.
Mask distance(const Mask& mask) {
    constexpr float kFar = 1e10f;
    Mask outside(mask), inside(mask);
    for (size_t i = 0; i < mask.values.size(); ++i) {
        // Half covered pixels tell where between the pixels the edge runs.
        float value = mask.values[i], off = 0.5f - value;
        // A pixel covered by 0.3 has off = 0.2 and ends at -0.2; one covered by 0.8 ends at 0.3.
        outside.values[i] = value >= 1 ? 0 : value <= 0 ? kFar : std::max(0.0f, off) * std::max(0.0f, off);
        inside.values[i] = value >= 1 ? kFar : value <= 0 ? 0 : std::max(0.0f, -off) * std::max(0.0f, -off);
    }
    distances(outside);
    distances(inside);
    for (size_t i = 0; i < mask.values.size(); ++i)
        inside.values[i] = std::sqrt(inside.values[i]) - std::sqrt(outside.values[i]);
    return inside;
}

namespace {

float lattice(int x, int y) {
    unsigned h = unsigned(x) * 374761393u + unsigned(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return float((h ^ (h >> 16)) & 0xffff) / 65535.0f;
}

}  // namespace

// Needs at least one octave, or the last division is 0 / 0. Dividing by the weights, 0.9375 for
// four octaves, brings the sum back to the full range.
float noise(float x, float y, int octaves) {
    float sum = 0, weight = 0.5f, all = 0;
    for (int i = 0; i < octaves; ++i, x = x * 2 + 17.3f, y = y * 2 + 5.1f, weight *= 0.5f) {
        int left = int(std::floor(x)), low = int(std::floor(y));
        float u = x - float(left), v = y - float(low);
        // Flattens the slope to 0 at the grid points, so that neighbouring cells join without
        // creases.
        u = u * u * (3 - 2 * u);
        v = v * v * (3 - 2 * v);
        float a = lattice(left, low) * (1 - u) + lattice(left + 1, low) * u;
        float b = lattice(left, low + 1) * (1 - u) + lattice(left + 1, low + 1) * u;
        sum += weight * (a * (1 - v) + b * v);
        all += weight;
    }
    return sum / all;
}

// Moves the caller's seed on; equal seeds give equal series. The upper 24 bits are taken because
// the low ones of such a generator repeat quickly. They fit a float exactly, and the result stays
// below 1.
float chance(unsigned& seed) {
    seed = seed * 1664525u + 1013904223u;
    return float(seed >> 8) / float(1 << 24);
}

}  // namespace art
