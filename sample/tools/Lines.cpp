/*
 * Turns indented text into a tree of lines, and a line into words. readFile() hands its text to
 * read(), which has readFlat() drop blank lines and remarks and join continued ones, and then
 * nests the rest by indent. words() is a separate step for a line that has been read; it uses the
 * Line beside the text only to name the place in a Fault. Mistakes are thrown, so no half-read
 * result comes back.
 */
#include "Lines.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <fstream>
#include <sstream>

namespace lines {

// "#fff" is a word, "# fff" is a remark, and so is a # at the very end.
static bool isRemark(const std::string& text, size_t at) {
    return text[at] == '#' && (at + 1 == text.size() || std::strchr(" \t\r", text[at + 1]));
}

static std::vector<Line> readFlat(const std::string& text, const std::string& file) {
    std::vector<Line> flat;
    size_t edge = 0;  // the last line at the left edge
    int number = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find('\n', at), text.size());
        const std::string source = text.substr(at, end - at);
        at = end + 1;
        ++number;
        const size_t start = source.find_first_not_of(" \t\r");
        // Taken from the source before remarks are dropped and lines are joined, so below keeps
        // both as they were written. Blank lines are left out.
        if (start > 0 && start != std::string::npos && !flat.empty()) flat[edge].below += source + "\n";
        if (start == std::string::npos || isRemark(source, start)) continue;
        const std::string words = source.substr(start, source.find_last_not_of(" \t\r") + 1 - start);
        // The joined line keeps the number and the indent of its first part. Remarks and blank
        // lines were skipped above, so the joining reaches across them.
        if (!flat.empty() && flat.back().text.back() == '\\') {
            flat.back().text.back() = ' ';
            flat.back().text += words;
            continue;
        }
        if (start == 0) edge = flat.size();
        flat.push_back({file, number, start, words, {}, ""});
    }
    return flat;
}

std::vector<Line> read(const std::string& text, const std::string& file) {
    std::vector<Line> flat = readFlat(text, file);
    // From the last line on, so that a line finds its children complete.
    std::vector<Line> result;
    for (size_t i = flat.size(); i-- > 0;) {
        Line& line = flat[i];
        // result is a stack with the nearest following line on top. With indents 0, 2, 4, 2 the
        // first 2 takes the 4, and then the 0 takes both lines of indent 2, in the order of the
        // file.
        while (!result.empty() && result.back().indent > line.indent) {
            line.children.push_back(std::move(result.back()));
            result.pop_back();
        }
        result.push_back(std::move(line));
    }
    std::reverse(result.begin(), result.end());
    return result;
}

std::vector<Line> readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw Fault(path + ": the file cannot be read");
    std::stringstream text;
    text << file.rdbuf();
    return read(text.str(), path);
}

static bool isNameCharacter(char c) {
    // Without the cast a letter beyond ASCII may be negative, for which isalnum() is undefined.
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

// Answers where the quotes end.
static size_t takeQuoted(const std::string& text, const Line& line, size_t at, Word& word) {
    for (++at; at < text.size() && text[at] != '"'; ++at) {
        // Only a quote loses its backslash; before other letters the backslash stays in the text.
        if (text[at] == '\\' && at + 1 < text.size() && text[at + 1] == '"') ++at;
        word.text += text[at];
    }
    if (at == text.size()) throw Fault(line, "a quote is not closed");
    word.quoted = true;
    // ++at steps behind the closing quote. The bool counts as 0 or 1 below, so a comma is skipped
    // and a blank is not.
    word.comma = ++at < text.size() && text[at] == ',';
    return at + word.comma;
}

std::vector<Word> words(const Line& line) {
    return words(line.text, line);
}

std::vector<Word> words(const std::string& text, const Line& line) {
    std::vector<Word> result;
    for (size_t at = 0; (at = text.find_first_not_of(" \t", at)) != std::string::npos;) {
        if (isRemark(text, at)) break;
        Word& word = result.emplace_back();
        size_t name = at;
        while (name < text.size() && isNameCharacter(text[name]))
            ++name;
        // gap=4 has a key. "a = b" gives three plain words, a==b is one, and a = at the very end
        // stays part of its word.
        if (name > at && name + 1 < text.size() && text[name] == '=' && text[name + 1] != ' ' &&
            text[name + 1] != '=') {
            word.key = text.substr(at, name - at);
            at = name + 1;
        }
        if (text[at] == '"') {
            at = takeQuoted(text, line, at, word);
            continue;
        }
        const size_t start = at;
        int depth = 0;
        // Blanks end a word only outside of braces, so {1, 2} is one word. A } without its partner
        // leaves the depth at -1 and is a fault as well.
        for (; at < text.size() && (depth > 0 || (text[at] != ' ' && text[at] != '\t')); ++at)
            depth += text[at] == '{' ? 1 : text[at] == '}' ? -1 : 0;
        if (depth != 0) throw Fault(line, "a brace has no partner");
        word.text = text.substr(start, at - start);
    }
    return result;
}

}  // namespace lines
