#pragma once

#include "PBForward.h"
#include "tables/GoodsItem.h"

// The kinds of GoodsItem and PB_Reward.
namespace GoodsType {
constexpr int Gold = 1;
constexpr int GoldIngot = 2;  // the game calls them diamonds
constexpr int Hero = 5;       // the value is a template id, as for the next ones
constexpr int Item = 6;
constexpr int Equip = 7;
constexpr int Spar = 9;
constexpr int Energy = 12;
}  // namespace GoodsType

// Rewards of a message as windows show them. What is kept after a reply is kept in this form.
GoodsItem toGoods(const PB_Reward& reward);
std::vector<GoodsItem> toGoods(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards);
