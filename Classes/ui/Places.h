#pragma once

// The places of the game that buttons and links lead to. How each is asked for or opened stands in Places.cpp
// and nowhere else. What the player needs for it, and how he finds back, is the caller's business: see
// isOpenOrTell and followLink in ui/GotoLinks.h.
enum class Place {
    // Battles
    NormalJourney,
    EliteJourney,
    TowerDefence,
    Trials,
    TeamBoss,
    AllFunctions,  // the menu of the events that follow
    WorldBoss,
    SpaceRuins,
    MirrorSpace,
    WantedMissions,
    CloneBattle,

    // Other players
    ArenaList,
    HeroLeague,
    LeagueExchange,
    Corps,
    CorpsDungeon,
    RankActivity,
    Mail,

    // Heroes and what they wear
    HeroLevel,
    HeroStar,
    HeroAdvance,
    HeroAwakening,
    HeroCompound,
    HeroSuites,
    EquipForge,
    EquipRefine,
    EquipFuse,
    Spars,
    SparCompound,
    SparLottery,

    // What there is to take
    Missions,
    SignIn,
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
};

// Opens a place that needs nothing from the server. The others are asked for: the waiting window lies over
// everything until the reply has come and opens them.
void enter(Place place);
// Without the waiting window.
void enterQuietly(Place place);

// A shop by its PB_ShopType. Also asks for the goods of the one that is open.
void enterShop(int shopType);
// What a VIP level brings, and its gifts; -1 is the player's own level.
void enterVipGifts(int level);
