/*
 * Splits a text at a separator into numbers or words. The type of the list's elements picks the
 * read function that turns a piece into a value.
 */
#include "tables/ParseString.h"

#include "tables/FieldText.h"

namespace utilityFun {

static void read(std::string_view piece, int& value) {
    fieldText::number(piece, value);
}

static void read(std::string_view piece, float& value) {
    fieldText::number(piece, value);
}

static void read(std::string_view piece, std::string& value) {
    piece = fieldText::trim(piece);
    // " iron sword" gives "iron"; without a blank inside, the whole piece stays.
    value = piece.substr(0, piece.find_first_of(" \t\r\n"));
}

template <class T>
void ParseString(const std::string& text, const std::string& separator, std::vector<T>& pieces) {
    pieces.clear();
    for (size_t at = 0, end = 0; at < text.size(); at = end + separator.size()) {
        // Without a further separator the piece reaches to the end of the text, and an empty
        // separator makes the whole text one piece.
        end = separator.empty() ? text.size() : std::min(text.find(separator, at), text.size());
        // The new element starts as 0 or empty and keeps that when nothing can be read: "1,,3"
        // gives 1, 0, 3.
        read(std::string_view(text).substr(at, end - at), pieces.emplace_back());
    }
}

// The template's body is in this file, so another element type needs a line here and in the
// header.
template void ParseString(const std::string&, const std::string&, std::vector<int>&);
template void ParseString(const std::string&, const std::string&, std::vector<float>&);
template void ParseString(const std::string&, const std::string&, std::vector<std::string>&);

}  // namespace utilityFun
