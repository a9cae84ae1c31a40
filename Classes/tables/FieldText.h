#pragma once

#include <cstdint>
#include <string_view>

// Numbers and lists inside the text of a column, read without copying it.
namespace fieldText {

// All read the number that the text begins with, blanks before it included, and ignore what follows. False,
// and nothing changed, when there is none. A number too large for its type becomes the largest.
bool number(std::string_view text, int& value);
bool number(std::string_view text, int64_t& value);
bool number(std::string_view text, float& value);
bool number(std::string_view text, double& value);

// Cuts the next piece off the front of `text`. An empty text has no pieces, and a separator at its end adds
// none.
bool nextPiece(std::string_view& text, char separator, std::string_view& piece);

// The text without blanks at both ends.
std::string_view trim(std::string_view text);

}  // namespace fieldText
