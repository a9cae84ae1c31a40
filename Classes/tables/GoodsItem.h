#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// Something to win or to pay: what icons and reward boxes show. The type is a PB_RewardType; the value is the
// id of the item, hero or equipment. What a text leaves out stays -1.
struct GoodsItem {
    int m_nType = -1;
    int64_t m_llValue = -1;
    int64_t m_llAmount = -1;
};

namespace utilityFun {

// Reads "type|value|amount;type|value|amount;...".
std::vector<GoodsItem> ParseGoodsItem(std::string_view text);

}  // namespace utilityFun
