#pragma once

#include <optional>

#include "Script.h"

namespace art {

struct Item;

// Draws what lines of a description say. It knows the colours, parts and fonts of all files that were read.
class Painter {
public:
    Names names;                             // colours and other names for all pictures
    std::map<std::string, Line> parts;       // drawings that others use by name
    std::map<std::string, Names> partNames;  // what names mean in some of them
    std::map<std::string, std::string> fonts;

    struct Place {
        Matrix matrix;     // from the drawing's points to the picture's pixels
        Names names;       // those that count here
        float pen = 1.8f;  // width of outlines in the drawing's points
        int depth = 0;
    };

    // The lines one after the other, the last one in front.
    void draw(const std::vector<Line>& lines, const Place& place, Layer& layer) const;
    void draw(const Line& line, const Place& place, Layer& layer) const;

    // A picture of its own: the drawing's middle is the picture's. `unit` is the size of a point in pixels.
    Layer picture(const std::vector<Line>& lines, int width, int height, float unit, Names own) const;

private:
    void draw(const Item& item, const Place& place, Layer& layer) const;
    Item read(const Line& line, const Place& place) const;
    Mask shapeOf(const Item& item, const Place& place, const Box& canvas) const;
    void drawShape(const Item& item, const Place& place, Layer& layer) const;
    void drawGroup(const Item& item, const Place& place, Layer& layer) const;
    void scatter(const Item& item, const Place& place, Layer& layer) const;
};

}  // namespace art
