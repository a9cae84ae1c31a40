#pragma once

#include <string>

#include "engine/Geometry.h"

// Names, colours and numbers as windows show them.

// The colours of names, by quality from 0 to 7.
extern const engine::Color3B g_szQualityColor[8];
// The same for a quality from outside: what is beyond the ends counts as the end.
engine::Color3B qualityColor(int quality);

// Large amounts are shortened: 150000 is "15w" in style 0, and a text of the language in style 1.
std::string getFormatGold(int64_t amount, int style);
// A place in a ranking, for digits in pictures: their font draws "a", "b" and "c" as medals.
std::string rankText(int rank);

namespace UtilityHelpFunction {
// The colour of something to win: that of its quality, white where it has none.
engine::Color3B getColor(int kind, int id);
}  // namespace UtilityHelpFunction

namespace PublicFunc_Poj {
// The name of something to win: its own, or that of the currency. " " for kinds without a name.
std::string getItemName(int kind, int id);
}  // namespace PublicFunc_Poj

// The name of a hero's property, 1 to 34; empty for others.
std::string getPropertyName(int property);

namespace utilityFun {
// The text with its first "%d" replaced. For texts with more than one number there is formatText.
std::string replaceIntToString(const std::string& text, int number);
}  // namespace utilityFun
