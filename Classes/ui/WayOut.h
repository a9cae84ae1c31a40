#pragma once

#include "engine/Widget.h"

// The X in the corner of a pop-up, "popup/close" in its layout, does what a touch on the shade around it
// does, and is there where that does something. Of the pop-ups that a screen holds each has its own. For
// layouts whose shades have their handlers; windows do it by themselves.
void showWaysOut(engine::Node* layout);
