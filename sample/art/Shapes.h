#pragma once

#include <set>

#include "Script.h"

namespace art {

// A line of a description, word by word.
struct Item {
    const Line* line = nullptr;
    std::string kind;
    std::string mode;                        // "cut" or "add": changes the shape that holds it
    std::vector<std::vector<float>> points;  // all numbers that stand by themselves
    std::vector<bool> sharp;
    std::vector<Color> colors;
    std::vector<std::string> texts;
    std::vector<std::string> rest;  // what a part makes of it is its own affair
    std::map<std::string, std::string> options;
    std::set<std::string> flags;

    bool has(const char* flag) const { return flags.count(flag) != 0; }
    float value(const char* key, float otherwise, const Names& names) const {
        auto found = options.find(key);
        if (found == options.end()) return otherwise;
        float result = 0;
        if (!number(found->second, names, result)) complain(*line, std::string(key) + " needs a number");
        return result;
    }
    Point pair(const char* key, Point otherwise, const Names& names) const {
        auto found = options.find(key);
        if (found == options.end()) return otherwise;
        std::vector<float> result;
        if (!numbers(found->second, names, result) || result.size() > 2)
            complain(*line, std::string(key) + " needs one or two numbers");
        return {result[0], result.back()};
    }
    Point point(size_t index) const {
        if (index >= points.size()) complain(*line, kind + " needs more numbers");
        return {points[index][0], points[index].back()};
    }
    float single(size_t index, float otherwise) const {
        return index < points.size() ? points[index][0] : otherwise;
    }
};

// The shapes that descriptions know, from "circle" to "text".
bool isShape(const std::string& kind);

// What the shape covers of a picture. `matrix` leads from the drawing's points to the picture's pixels.
Mask shape(const Item& item, const Names& names, const Matrix& matrix,
           const std::map<std::string, std::string>& fonts, const Box& canvas);

}  // namespace art
