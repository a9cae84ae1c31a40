#pragma once

#include <string>
#include <vector>

#include "engine/Log.h"

// Collects what the program says while this lives.
struct LogLines {
    std::vector<std::string> lines;

    LogLines() {
        engine::setLogSink([this](const std::string& line) { lines.push_back(line); });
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
