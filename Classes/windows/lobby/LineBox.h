#pragma once

#include "engine/TextInput.h"

// The line to fill in of the small boxes that ask for a name or a code. It stands in the middle of its place.
engine::EditBox* addLineBox(engine::Widget* place);
