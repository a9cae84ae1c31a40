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

    bool contain(const std::string& text) const {
        for (const std::string& line : lines)
            if (line.find(text) != std::string::npos) return true;
        return false;
    }
};
