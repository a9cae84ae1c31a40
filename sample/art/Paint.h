#pragma once

#include <array>
#include <optional>

#include "Raster.h"

namespace art {

struct Color {
    float r = 0, g = 0, b = 0, a = 1;
};
Color mix(Color from, Color to, float share);
// The same colour in light (up to 1) or shade (down to -1). Light is warm and shade violet, in every picture.
Color lit(Color color, float light);

// A picture while it is drawn. Colours are multiplied with their opacity.
struct Layer {
    Box box;
    std::vector<Color> pixels;

    explicit Layer(const Box& area) : box(area), pixels(size_t(area.w) * size_t(area.h), Color{0, 0, 0, 0}) {}
    Color* row(int line) { return pixels.data() + size_t(line - box.y) * size_t(box.w); }
    const Color* row(int line) const { return pixels.data() + size_t(line - box.y) * size_t(box.w); }
    Mask opacity() const;
};

enum class Blend { Normal, Add, Multiply };
void put(Layer& target, const Mask& mask, Color color, float opacity = 1, Blend blend = Blend::Normal);
void put(Layer& target, const Layer& layer, const Mask* inside = nullptr, float opacity = 1,
         Blend blend = Blend::Normal);

// What a shape is made of. Lengths are pixels.
struct Look {
    enum Material { Soft, Flat, Metal, Glass, Stone, Wood, Fur } material = Soft;
    std::vector<Color> colors;  // from top to bottom; or from the middle outwards
    bool radial = false;
    float angle = 0;   // turns the way from the first colour to the last
    float bevel = 0;   // width of the rounded edge; 0: as wide as the shape allows
    float relief = 1;  // strength of light and shade
    float grain = 0;   // strength of the noise on it
    float unit = 1;    // size of its pattern
    float opacity = 1;
    Blend blend = Blend::Normal;
};
void paint(Layer& target, const Mask& shape, const Look& look);

// What lies within the given width around the shape.
Mask rim(const Mask& shape, float width);

// Straight alpha, 8 bits.
std::vector<unsigned char> bytes(const Layer& layer);

}  // namespace art
