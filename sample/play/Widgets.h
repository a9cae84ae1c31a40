#pragma once

#include <string>
#include <vector>

// Shared widgets that no event opens: windows hold them, battles and replies show them. For scripts that want
// to see them by themselves. `words` are the widget's class and what else it needs. False when it is none of
// these.
bool putWidget(const std::vector<std::string>& words);
std::string knownWidgets();
