/*
 * Turns a source file into lines nested by their indent, and a line into words. readLines drops
 * blank lines and comments, joins continued lines and then hangs deeper lines below the shallower
 * one before them. words looks at the text of one line alone, not at its children, and throws a
 * Fault for an open quote or brace.
 */
#include "Lines.h"

#include <algorithm>
#include <cctype>
#include <fstream>

namespace tablec {

std::vector<Line> readLines(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + ": can't be read");
    std::vector<Line> flat;
    std::string text;
    for (int number = 1; std::getline(file, text); number++) {
        size_t start = text.find_first_not_of(" \t");
        size_t end = text.find_last_not_of(" \t\r");
        if (start == std::string::npos || text[start] == '\r') continue;
        text = text.substr(start, end + 1 - start);
        if (text == "#" || text.compare(0, 2, "# ") == 0) continue;
        // The joined line keeps the number and indent of its first part. It may end in a backslash
        // again, so any number of lines can follow.
        if (!flat.empty() && flat.back().text.back() == '\\') {
            flat.back().text.back() = ' ';
            flat.back().text += text;
            continue;
        }
        flat.push_back({path, number, start, text, {}});
    }
    // From the last line on, so that a line finds its children complete.
    std::vector<Line> result;
    // With the indents 0, 2, 2, 0 the first line takes the second and third, in that order, and
    // stops at the fourth.
    for (size_t i = flat.size(); i-- > 0;) {
        Line& line = flat[i];
        while (!result.empty() && result.back().indent > line.indent) {
            line.children.push_back(std::move(result.back()));
            result.pop_back();
        }
        result.push_back(std::move(line));
    }
    std::reverse(result.begin(), result.end());
    return result;
}

static bool isNameCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

std::vector<Word> words(const Line& line) {
    const std::string& text = line.text;
    std::vector<Word> result;
    for (size_t at = 0; (at = text.find_first_not_of(" \t", at)) != std::string::npos;) {
        if (text[at] == '#' && (at + 1 == text.size() || text[at + 1] == ' ')) break;
        Word word;
        size_t name = at;
        while (name < text.size() && isNameCharacter(text[name]))
            name++;
        // "quality=3" gets a key, while "nail = 3101" stays three words and "a==b" one.
        if (name > at && name + 1 < text.size() && text[name] == '=' && text[name + 1] != ' ' &&
            text[name + 1] != '=') {
            word.key = text.substr(at, name - at);
            at = name + 1;
        }
        if (text[at] == '"') {
            size_t end = text.find('"', at + 1);
            if (end == std::string::npos) throw Fault(line, "a quote is not closed");
            word.text = text.substr(at + 1, end - at - 1);
            word.quoted = true;
            at = end + 1;
        } else {
            int depth = 0;
            size_t start = at;
            // Blanks inside braces do not end a word, so "{level + 1}" stays whole.
            for (; at < text.size() && (depth > 0 || (text[at] != ' ' && text[at] != '\t')); at++)
                depth += text[at] == '{' ? 1 : text[at] == '}' ? -1 : 0;
            if (depth != 0) throw Fault(line, "a brace has no partner");
            word.text = text.substr(start, at - start);
        }
        result.push_back(word);
    }
    return result;
}

}  // namespace tablec
