#pragma once

#include <cstdint>
#include <string>

struct ItemData;

// The red dots: where something waits for the player. RedDots.cpp has one table of them, with what has to be
// so for each. Windows show them with Form::setDot.
enum class RedDot {
    // What he has
    Handbook,
    ItemBag,
    Heroes,
    Equipment,
    Formation,
    Spars,
    Fusion,
    FragmentDecompose,
    EquipFuse,
    HeroSuites,

    // Battles
    Journey,
    TowerDefence,
    Trials,
    Expeditions,  // the lobby's, for all events
    WorldBoss,
    SpaceRuins,
    WantedMissions,
    CloneBattle,
    MirrorSpace,

    // Other players
    Arena,
    ArenaRecords,
    Corps,
    Chat,

    // What there is to take
    Missions,
    DailyMissions,
    Achievements,
    Welfare,
    LoginRewards,
    Targets,
    MarketActivity,
    FirstRecharge,
    RechargeReturn,

    // What there is to buy
    Shops,
    Lottery,
    LimitedLottery,
    DiamondCat,
    VipGifts,
};

bool isDue(RedDot dot);
// Writes to the log what lights a dot, or what it lacks. `where` is the widget that shows it.
void explain(RedDot dot, const std::string& where);

// Dots on a single hero and a single thing. That somebody stands in the line-up is for the caller to see.
bool canGrow(int64_t heroId);
bool canBeOpened(const ItemData& item);
