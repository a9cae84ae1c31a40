#pragma once

#include <stdexcept>
#include <string>
#include <vector>

// Compact sources of tables (sample/data): lines of words, indented below the line that they belong to. The
// language is described in docs/tables.md.
namespace tablec {

struct Line {
    std::string file;
    int number = 0;
    size_t indent = 0;
    std::string text;
    std::vector<Line> children;
};

// "value", "two words" in quotes, or key=value.
struct Word {
    std::string key;  // empty for a plain word
    std::string text;
    bool quoted = false;
};

// A mistake in a source.
struct Fault : std::runtime_error {
    Fault(const Line& line, const std::string& text)
        : std::runtime_error(line.file + ":" + std::to_string(line.number) + ": " + text) {}
};

std::vector<Line> readLines(const std::string& path);

// The words of the line itself. Blanks inside braces and quotes hold a word together; a lone # begins a
// remark.
std::vector<Word> words(const Line& line);

}  // namespace tablec
