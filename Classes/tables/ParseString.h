#pragma once

#include <string>
#include <vector>

namespace utilityFun {

// Replaces the list by the pieces of a text. An empty text has none, and a separator at its end adds none.
// For texts that are no column of a table: those have readers of their own.
//
// A piece that is no number gives 0. Of a piece of text the first word counts.
template <class T>
void ParseString(const std::string& text, const std::string& separator, std::vector<T>& pieces);

extern template void ParseString(const std::string&, const std::string&, std::vector<int>&);
extern template void ParseString(const std::string&, const std::string&, std::vector<float>&);
extern template void ParseString(const std::string&, const std::string&, std::vector<std::string>&);

}  // namespace utilityFun
