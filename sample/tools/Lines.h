#pragma once

#include <stdexcept>
#include <string>
#include <vector>

// Text files for people: lines of words, indented below the line that they belong to. Layouts, tables,
// pictures and play scripts are written in it; what their words mean is up to each of them.
namespace lines {

struct Line {
    std::string file;
    int number = 0;
    size_t indent = 0;
    std::string text;
    std::vector<Line> children;
    std::string below;  // of a line at the left edge: the same as it is written, for texts in other languages
};

// "value", "two words" in quotes, or key=value. \" is a quote within quotes.
struct Word {
    std::string key;  // empty for a plain word
    std::string text;
    bool quoted = false;
    bool comma = false;  // stands right behind the quotes

    std::string whole() const { return key.empty() ? text : key + "=" + text; }
};

// A mistake in a file.
struct Fault : std::runtime_error {
    explicit Fault(const std::string& text) : std::runtime_error(text), problem(text) {}
    Fault(const Line& line, const std::string& text)
        : std::runtime_error(line.file + ":" + std::to_string(line.number) + ": " + text), problem(text) {}

    std::string problem;  // without the place
};

// A # that stands alone begins a remark. A \ at the end of a line joins the next one to it.
std::vector<Line> read(const std::string& text, const std::string& file);
std::vector<Line> readFile(const std::string& path);

// The words of the line itself. Blanks inside braces and quotes hold a word together.
std::vector<Word> words(const Line& line);
// The same for a text that was made of it.
std::vector<Word> words(const std::string& text, const Line& line);

}  // namespace lines
