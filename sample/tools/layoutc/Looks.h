#pragma once

#include "Source.h"

namespace layoutc {

// Remarks on what nobody can read and on pictures that lose their shape, for widgets that have their places.
// Only what the layout itself sets is known here: code may show other words, colours and pictures.
void checkLooks(const Item& root, const std::string& file, Messages& messages);

}  // namespace layoutc
