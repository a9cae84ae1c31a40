#pragma once

#include "engine/Node.h"

// The words with which a fight begins, in the middle of the screen; null when their effect is missing.
engine::Node* createFightSign();
