#pragma once

#include "engine/TextInput.h"

// A line for the player to fill in, with the frame that all of them have. Whoever asks for it puts it in its
// place.
engine::EditBox* createLineBox(engine::Size size, int mostCharacters);
// The one of the small boxes that ask for a name or a code. It stands in the middle of its place.
engine::EditBox* addLineBox(engine::Widget* place);
