#pragma once

#include "Source.h"

namespace layoutc {

// Gives every widget its final place and size. What does not fit is made smaller, with a remark.
void arrange(Item& root, const std::string& file, Messages& messages);

// The finished layout as JSON.
std::string write(const Item& root, const std::string& file, Messages& messages);

// The size that a widget without children has by itself: that of its picture or words.
engine::Size naturalSize(const Item& item, float width, float shrink);

}  // namespace layoutc
