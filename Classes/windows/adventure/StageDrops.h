#pragma once

#include <vector>

#include "tables/GoodsItem.h"
#include "ui/Form.h"

// What a stage can drop, as its window shows it.
struct StageDrop {
    GoodsItem goods;
    engine::Widget* place;  // of its icon
};

// A player who has come through a link needs something: below its icon stands how much is still missing.
void markWantedDrops(const std::vector<StageDrop>& drops);
