#pragma once

#include <functional>
#include <string>
#include <vector>

// Table texts describe what a skill does "for #5|2|0# of the attack": numbers between two "#" that say which
// value belongs there.

// Writes what the numbers stand for (at least six, 0 where the text has fewer). False when that is nothing;
// the placeholder then stays in sight.
using PlaceholderValue = std::function<bool(const std::vector<int>& numbers, std::string& text)>;

// Fills in all placeholders. False when a "#" has no partner: it stays, and so does what follows.
bool ParserSkillDes(std::string& text, const PlaceholderValue& valueOf);

// The formats of such values: 0 a whole number, 1 one decimal, 2 and 3 the same in per cent. False for
// others.
bool _FormatNum(int format, float value, std::string& text);
