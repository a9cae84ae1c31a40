#pragma once

#include <string>
#include <vector>

#include "engine/Director.h"
#include "engine/Log.h"

// Collects what the program says while this lives, but for the default font: most tests run without a
// package.
struct LogLines {
    std::vector<std::string> lines;

    LogLines() {
        engine::setLogSink([this](const std::string& line) {
            if (line != engine::Director::get().getDefaultFont() + ": font not found") lines.push_back(line);
        });
    }
    ~LogLines() { engine::setLogSink({}); }

    // How many lines hold this text.
    int count(const std::string& text) const {
        int found = 0;
        for (const std::string& line : lines)
            found += line.find(text) != std::string::npos;
        return found;
    }
    bool contain(const std::string& text) const { return count(text) > 0; }
};
