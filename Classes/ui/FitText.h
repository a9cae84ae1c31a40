#pragma once

#include "engine/Text.h"

// Shows words that may be longer than their place: the letters get smaller until all of them fit. Only texts
// that have a size of their own in the layout have such a place.
void showFitting(engine::Text* text, const std::string& words);
