#pragma once

#include <vector>

#include "systems/Procedures.h"
#include "systems/VariableSystem.h"

// The places of the game: whatever buttons, links and ways back lead to. Each has a row in Places.cpp, and
// whoever wants to know something about one asks it there.
enum class Place {
    Town,
    ItemBag,
    Mail,

    // The story and its trials
    NormalJourney,
    EliteJourney,
    TowerDefence,
    Trials,
    TeamBoss,

    // The events, and the menu that leads to them
    AllFunctions,
    WorldBoss,
    SpaceRuins,
    MirrorSpace,
    WantedMissions,
    CloneBattle,
    CloneTeam,

    // Other players
    ArenaMenu,
    ArenaList,
    HeroLeague,
    LeagueExchange,
    Corps,
    CorpsDungeon,
    RankActivity,

    // Heroes and what they wear
    Heroes,
    HeroLevel,
    HeroStar,
    HeroAdvance,
    HeroAwakening,
    HeroTraining,
    HeroCompound,
    HeroSuites,
    Handbook,
    Equipment,
    EquipRaise,
    EquipForge,
    EquipRefine,
    EquipFuse,
    Spars,
    SparCompound,
    SparLottery,

    // What there is to take
    Missions,
    SignIn,
    Welfare,
    LoginRewards,
    MarketActivity,
    RechargeReturn,

    // What there is to buy
    MaterialShop,
    MysteryShop,
    ArenaShop,
    LimitedShop,
    RuinsShop,
    HeroShop,
    WantedShop,
    CorpsShop,
    Lottery,
    LotteryForItem,  // reached from the list of an item's sources
    LimitedLottery,
    DiamondCat,
    Gold,
    Recharge,
    VipGifts,  // of the highest level

    Count
};

// What there is to know of a place.
struct PlaceRow {
    Place place;
    int lock;  // the function that has to be open for it (FunctionId); 0: none
    // Asks the server, whose reply opens the place; or opens it at once.
    struct Door {
        void (*enter)();
        bool opensAtOnce;
    } door;
    std::vector<int> windows = {};  // events that close them when he leaves the town
    // Set when he leaves the place, and read when he comes into the town: he finds it open again.
    VariableSystem::Setting left = {};
    void (*comeBack)() = nullptr;  // how it opens then; null: by its door
    // Where the whole game turns to it, and what plays there.
    Procedure procedure = Procedure::None;
    const char* tune = nullptr;
};
const std::vector<PlaceRow>& places();  // in the order in which the town closes their windows
const PlaceRow& rowOf(Place place);
const char* tuneOf(Procedure procedure);  // null: silence

bool isOpen(Place place);        // the player has come far enough for it
bool isOpenOrTell(Place place);  // else a tip says what it takes

// Opens a place that needs nothing from the server. The others are asked for: the waiting window lies over
// everything until the reply has come and opens them.
void enter(Place place);
void enterIfOpen(Place place);  // or tells what it takes

// A shop by its PB_ShopType. Also asks for the goods of the one that is open.
void enterShop(int shopType);
// What a VIP level brings, and its gifts; -1 is the player's own level.
void enterVipGifts(int level);

// Ways back: who leads the player into the town says what he finds open there. The town itself needs no mark.
void comeBackTo(Place place);
// For the town: opens it. False when he comes from nowhere in particular.
bool reopenPlace();
