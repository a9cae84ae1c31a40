/*
 * Blends colours, masks and whole layers into a layer, and shades shapes so that they look like
 * rounded pieces of a material. Pixels in a layer are kept multiplied with their opacity, while
 * the colours given to put() and paint() are not: these multiply them just before blendPixel(),
 * and bytes() divides again at the end. Masks and layers have their own boxes in shared picture
 * coordinates, so each operation works only where the boxes overlap.
 */
#include "Paint.h"

#include <algorithm>
#include <cmath>

namespace art {

// The share is not limited here; callers keep it between 0 and 1.
Color mix(Color from, Color to, float share) {
    return {from.r + (to.r - from.r) * share, from.g + (to.g - from.g) * share,
            from.b + (to.b - from.b) * share, from.a + (to.a - from.a) * share};
}

// Keeps the opacity and expects a colour not multiplied with it. Shadows lose more green than red
// or blue and so turn purple: white at light -0.5 has green 0.64. Light leads at most 85% of the
// way to a warm white.
Color lit(Color color, float light) {
    light = std::clamp(light, -1.0f, 1.0f);
    if (light < 0) {
        Color dark{color.r * 0.42f, color.g * 0.28f, color.b * 0.46f, color.a};
        return mix(color, dark, -light);
    }
    return mix(color, {1, 0.98f, 0.88f, color.a}, light * 0.85f);
}

Mask Layer::opacity() const {
    Mask result(box);
    for (size_t i = 0; i < pixels.size(); ++i)
        result.values[i] = pixels[i].a;
    return result;
}

static void blendPixel(Color& below, Color color, float opacity, Blend blend) {
    // The colour comes multiplied with its own opacity.
    color = {color.r * opacity, color.g * opacity, color.b * opacity, color.a * opacity};
    // The part of what lies below that still shows through.
    float rest = 1 - color.a;
    switch (blend) {
        case Blend::Normal:
            below = {color.r + below.r * rest, color.g + below.g * rest, color.b + below.b * rest,
                     color.a + below.a * rest};
            break;
        case Blend::Add:  // keeps what is see-through as it is, so that light stays on the shape
            // A multiplied colour may not exceed its opacity, hence the limit at below.a.
            below = {std::min(below.r + color.r * below.a, below.a),
                     std::min(below.g + color.g * below.a, below.a),
                     std::min(below.b + color.b * below.a, below.a), below.a};
            break;
        case Blend::Multiply:
            // The rest stands for white, which changes nothing: grey 0.5 at opacity 0.5 gives 0.25
            // + 0.5 = 0.75 as the factor.
            below = {below.r * (color.r + rest), below.g * (color.g + rest), below.b * (color.b + rest),
                     below.a};
            break;
    }
}

void put(Layer& target, const Mask& mask, Color color, float opacity, Blend blend) {
    Box both = target.box.common(mask);
    Color ready{color.r * color.a, color.g * color.a, color.b * color.a, color.a};
    for (int y = both.y; y < both.y + both.h; ++y) {
        // Moves from the start of the layer's row to where the common box begins; the mask's row
        // has its own offset.
        Color* pixel = target.row(y) + both.x - target.box.x;
        const float* value = mask.row(y) + both.x - mask.x;
        for (int x = 0; x < both.w; ++x)
            if (value[x] > 0) blendPixel(pixel[x], ready, value[x] * opacity, blend);
    }
}

// The layer's colours are already multiplied, so they go to blendPixel() as they are. Without
// `inside` the whole overlap counts.
void put(Layer& target, const Layer& layer, const Mask* inside, float opacity, Blend blend) {
    Box both = target.box.common(layer.box);
    if (inside) both = both.common(*inside);
    for (int y = both.y; y < both.y + both.h; ++y) {
        Color* pixel = target.row(y) + both.x - target.box.x;
        const Color* own = layer.row(y) + both.x - layer.box.x;
        const float* value = inside ? inside->row(y) + both.x - inside->x : nullptr;
        for (int x = 0; x < both.w; ++x) {
            float share = opacity * (value ? value[x] : 1);
            if (share > 0 && own[x].a > 0) blendPixel(pixel[x], own[x], share, blend);
        }
    }
}

// The shape widened by `width`, with its inside still filled. Distances are negative outside: for
// width 3 a pixel at -2.5 is full, at -3 half and at -3.5 empty. The box grows one pixel more than
// the width to hold this soft edge.
Mask rim(const Mask& shape, float width) {
    int reach = int(std::ceil(width)) + 1;
    Mask result = distance(shape.in(shape.grown(reach)));
    for (float& value : result.values)
        value = std::clamp(value + width + 0.5f, 0.0f, 1.0f);
    return result;
}

namespace {

// Colours stand at equal distances and there must be at least one. With three of them t = 0.75 is
// place 1.5, halfway from the second to the third.
Color along(const std::vector<Color>& colors, float t) {
    if (colors.size() == 1) return colors[0];
    float place = std::clamp(t, 0.0f, 1.0f) * float(colors.size() - 1);
    // At t = 1 this stays on the last pair, which then gives its second colour.
    size_t first = std::min(size_t(place), colors.size() - 2);
    return mix(colors[first], colors[first + 1], place - float(first));
}

// The height of a pillow with the shape's outline.
Mask pillow(const Mask& shape, float bevel) {
    Mask height = distance(shape.in(shape.grown(1)));
    float deepest = *std::max_element(height.values.begin(), height.values.end());
    // No bevel, or one deeper than the shape, rounds it up to its deepest point. The minimum of 1
    // keeps the division below from having 0 under it.
    if (bevel <= 0 || bevel > deepest) bevel = std::max(deepest, 1.0f);
    for (float& value : height.values) {
        // 1 at the outline and 0 from the bevel's depth inwards, so the height rises in an arc
        // from 0.2 of the bevel to a flat top.
        float rest = 1 - std::clamp(value / bevel, 0.0f, 1.0f);
        value = bevel * std::sqrt(1 - rest * rest * 0.96f);
    }
    return blur(height, bevel * 0.22f);
}

}  // namespace

void paint(Layer& target, const Mask& shape, const Look& look) {
    if (shape.values.empty() || look.colors.empty()) return;
    float radians = look.angle * float(M_PI) / 180;
    Point way{std::sin(radians), std::cos(radians)};  // towards the last colour; pictures count y downwards
    Point middle{float(shape.x) + float(shape.w) / 2, float(shape.y) + float(shape.h) / 2};
    // Half of the box's extent in this direction, so that t runs from 0 to 1 across it. At angle 0
    // and height 40 it is 20, and the top edge gets t = 0.
    float reach = std::abs(way.x) * float(shape.w) / 2 + std::abs(way.y) * float(shape.h) / 2;
    bool relief = look.material != Look::Flat && look.relief > 0;
    Mask height;
    if (relief) height = pillow(shape, look.bevel);
    // Together with kLightUp a direction of about length 1, towards the upper left and the viewer.
    constexpr Point kLight{-0.48f, -0.62f};
    constexpr float kLightUp = 0.62f;
    Box both = target.box.common(shape);
    for (int y = both.y; y < both.y + both.h; ++y) {
        Color* pixel = target.row(y) + both.x - target.box.x;
        const float* value = shape.row(y) + both.x - shape.x;
        for (int i = 0; i < both.w; ++i) {
            if (value[i] <= 0) continue;
            int x = both.x + i;
            Point place{float(x) + 0.5f - middle.x, float(y) + 0.5f - middle.y};
            // The radial t is 1 on the ellipse that touches the box's sides; along() holds it
            // there in the corners.
            float t = look.radial ? length({place.x / float(shape.w) * 2, place.y / float(shape.h) * 2})
                                  : 0.5f + 0.5f * (place.x * way.x + place.y * way.y) / std::max(reach, 1.0f);
            Color color = along(look.colors, t);
            float light = 0, shine = 0;
            if (relief) {
                // The difference spans two pixels, which is why it is halved below, and 0.25 is
                // that half squared.
                Point slope{height.at(x + 1, y) - height.at(x - 1, y),
                            height.at(x, y + 1) - height.at(x, y - 1)};
                float steep = 1 / std::sqrt(1 + 0.25f * (slope.x * slope.x + slope.y * slope.y));
                Point normal{-0.5f * slope.x * steep, -0.5f * slope.y * steep};
                float facing = normal.x * kLight.x + normal.y * kLight.y + steep * kLightUp;
                // A flat place faces the light with exactly kLightUp, so it gets 0 and keeps its
                // colour.
                light = (facing - kLightUp) * 1.1f;
                light = light > 0 ? light * 0.75f : light;
                if (look.material == Look::Metal) {
                    // A horizon with a bright sky above it, mirrored in the curve.
                    float up = -normal.y - 0.4f * normal.x;
                    light = 0.5f * light + 0.42f * std::sin(up * 5.2f + 0.7f) - 0.05f;
                }
                if (look.material == Look::Glass) {
                    light *= 0.8f;
                    float glint = normal.x * -0.36f + normal.y * -0.46f + steep * 0.81f;
                    // The high power leaves only a small spot: 0.9 already falls to about 0.02.
                    shine = std::pow(std::max(glint, 0.0f), 36.0f) * 0.8f;
                    light += 0.35f * std::max(0.0f, normal.y) * (1 - steep);  // light that falls through
                }
                light *= look.relief;
            }
            // In points instead of pixels, so the grain grows with the picture.
            float u = float(x) / look.unit, v = float(y) / look.unit;
            if (look.material == Look::Stone) light += (noise(u * 0.16f, v * 0.16f, 4) - 0.5f) * 0.55f;
            if (look.material == Look::Wood) {
                // Noise changes about nine times slower along x, which draws the rings out into
                // lines from left to right.
                float rings = noise(u * 0.025f, v * 0.22f, 3) * 9;
                light += (std::abs(rings - std::floor(rings) - 0.5f) - 0.25f) * 0.55f;
            }
            if (look.material == Look::Fur) light += (noise(u * 0.45f, v * 0.16f, 2) - 0.5f) * 0.5f;
            if (look.grain > 0) light += (noise(u * 0.3f, v * 0.3f, 3) - 0.5f) * look.grain;
            color = lit(color, light);
            color = mix(color, {1, 1, 1, color.a}, std::min(shine, 1.0f));
            // Multiplied only now, because lit() and mix() above need the plain colour.
            color = {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
            blendPixel(pixel[i], color, value[i] * look.opacity, look.blend);
        }
    }
}

std::vector<unsigned char> bytes(const Layer& layer) {
    std::vector<unsigned char> result;
    result.reserve(layer.pixels.size() * 4);
    auto byte = [](float value) {
        return static_cast<unsigned char>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
    };
    for (const Color& pixel : layer.pixels) {
        // Keeps an empty pixel from dividing by 0; it becomes four zeros. Red 0.25 at opacity 0.5
        // becomes 128 with opacity 128.
        float a = std::max(pixel.a, 1e-5f);
        result.insert(result.end(), {byte(pixel.r / a), byte(pixel.g / a), byte(pixel.b / a), byte(pixel.a)});
    }
    return result;
}

}  // namespace art
