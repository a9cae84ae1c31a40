#pragma once

#include "logic/ai/BaseAI.h"

// Traps only look and attack, which every AI can.
class TrapAI : public BaseAI {};
