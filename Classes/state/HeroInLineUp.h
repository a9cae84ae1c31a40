#pragma once

#include <cstdint>

class HeroData;

// A hero as he is in a line-up of that FormationType: for the hero league there are copies. Null when the
// player has no such one.
const HeroData* heroInLineUp(int64_t heroId, int formationType);
