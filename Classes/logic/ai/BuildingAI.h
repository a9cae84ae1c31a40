#pragma once

#include "logic/ai/BaseAI.h"

// Buildings only look and attack, which every AI can.
class BuildingAI : public BaseAI {};
