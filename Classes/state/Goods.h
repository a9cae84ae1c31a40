#pragma once

#include "protobuf/RepeatedPtrField.h"
#include "tables/GoodsItem.h"

class PB_Reward;

// The kinds of GoodsItem and PB_Reward. Where it is not said otherwise, only the amount counts.
namespace GoodsType {
constexpr int Gold = 1;
constexpr int GoldIngot = 2;  // the game calls them diamonds
constexpr int Exp = 3;
constexpr int HeroExp = 4;
constexpr int Hero = 5;  // the value is a template id, as for the next ones
constexpr int Item = 6;
constexpr int Equip = 7;
constexpr int BossScore = 8;
constexpr int Spar = 9;  // a template id again
constexpr int SparEnergy = 10;
constexpr int ExpeditionCoin = 11;
constexpr int Energy = 12;
constexpr int CourageMedal = 13;
constexpr int HeroCoin = 14;
constexpr int WantedCoin = 15;
constexpr int CorpsCoin = 16;
constexpr int ResearchCoin = 17;
// Known to icons only: what is there already, with its level.
constexpr int OwnHero = 1000;   // the hero's own id
constexpr int OwnEquip = 1001;  // the piece's own id
constexpr int Monster = 1002;
constexpr int OwnSpar = 1003;  // a template id
constexpr int HeroAtLevel = 1004;
}  // namespace GoodsType

// A reward's type in a message as a kind for icons; -1 for hero experience, energy, medals and unknown ones.
int PBType2UIType(int type);

// Rewards of a message as windows show them. What is kept after a reply is kept in this form.
GoodsItem toGoods(const PB_Reward& reward);
std::vector<GoodsItem> toGoods(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards);
