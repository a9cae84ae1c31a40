#pragma once

#include <map>
#include <string>
#include <vector>

#include "Paint.h"
#include "sample/tools/Lines.h"

// Picture descriptions (".art"): lines of words, indented below the line that they belong to. docs/art.md
// describes the language.
namespace art {

using lines::Fault;  // the program names all of them and fails
using lines::Line;

struct Word {
    std::string text;
    bool quoted = false;
};

// What names stand for: colours, numbers, texts.
using Names = std::map<std::string, std::string>;

[[noreturn]] void complain(const Line& line, const std::string& text);

// The words of a line, with "$1" and the like filled in.
std::vector<Word> words(const Line& line, const Names& names);

// "3", "w/2-6", "-size": names are looked up. False for what is no number.
bool number(const std::string& text, const Names& names, float& result);
// "10,20".
bool numbers(const std::string& text, const Names& names, std::vector<float>& result);

// "red", "#ff8800", "red+3" (lighter), "red-3" (darker), "red%50" (half see-through). False for what is none.
bool color(const std::string& text, const Names& names, Color& result);
// Where the name of a colour ends and its changes begin; npos without any.
size_t changeAt(const std::string& text);

// "frame_{white,blue}_{72,90}.png" becomes four names. What stood in the braces is known as $1, $2 ...;
// "{bai=white}" writes the first and means the second; "{1..5}" counts.
struct Variant {
    std::string text;
    Names names;
};
std::vector<Variant> variants(const std::string& text);

}  // namespace art
