#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "state/Places.h"
#include "systems/Procedures.h"
#include "systems/SceneManager.h"
#include "systems/events/AdventureEvents.h"

class HeroData;
class IControlLayer;
class PB_Map_DataPacket;
struct ArenaHero;
struct GoodsItem;

// What a battle mode is: where it is fought and by whom, its rules, and what follows. The running scene
// answers its mode, and whoever wants to know something about the battle asks that:
//     if (scene->mode().isWatched) ...
// Each has a row in BattleModes.cpp. How to add one stands in docs/battles.md.
struct BattleMode {
    IScene::eSceneSubType subType = IScene::eSceneSubType_None;
    IScene::eSceneType sceneType = IScene::eSceneType_None;  // whose class runs it

    // --- The place ---
    void (*prepare)() = nullptr;                  // reads what the battle needs, when its scene is made
    const PB_Map_DataPacket& (*map)() = nullptr;  // from then on
    IControlLayer* (*controls)() = nullptr;       // null: the scene chooses them
    const char* tune = nullptr;                   // null: one of two, by chance
    const char* measuredAs = "";  // a chunk of ProfSystem tells how long its tune took to begin

    // --- The way in and out ---
    // The state of the game in which the battle runs. Stages of the story share theirs, and the boss's beach
    // lies in the town: they have none here.
    struct State {
        Procedure procedure = Procedure::None;
        int type = 0;                 // as the publisher numbers them
        const char* name = "";        // "ArenaProcedure"
        std::vector<int> opens;       // events, when the scene is there
        std::vector<int> closes;      // events, also when it is not
        std::vector<int> leaves;      // events when he leaves, with the steps between them
        const char* chunk = nullptr;  // measures that; null: named after it
    } state;
    enum Step { ClearField = -1, FinishScene = -2, EndScene = -3 };

    // --- The player's side ---
    int formation = -1;                         // the line-up that he arranges for it; -1 none
    std::vector<int64_t> (*party)() = nullptr;  // who fights, in their order; null: the formation
    // Where they stand, by hero id. Whoever is missing stays where he has appeared.
    using Places = std::map<int64_t, engine::Vec2>;
    Places (*places)() = nullptr;
    // See getHero; null: the player's own, whoever it is. Where others' heroes fight for him, `guest` answers
    // them instead.
    const HeroData* (*hero)(int64_t heroId) = nullptr;
    const ArenaHero* (*guest)(int64_t heroId) = nullptr;
    int (*energy)(int64_t heroId) = nullptr;      // that he brings along
    int64_t (*life)(int64_t heroId) = nullptr;    // what earlier fights have left of it; 0 or less: all
    float (*strength)(int64_t heroId) = nullptr;  // his attacks are so many times as strong as usual

    // --- The other side: a line-up, a boss, or only who stands on the map ---
    std::vector<ArenaHero> (*rivals)() = nullptr;
    Places (*rivalPlaces)() = nullptr;  // by their order
    std::map<int, float> rivalShares;   // by property: how much they have of what was sent
    struct Boss {
        int monsterId = 0;
        int64_t fighterId = 100001;
        engine::Vec2 place;
        int64_t fullLife = 0;             // 0: as the monster's row says
        int64_t life = -1;                // what others have left of it; -1 all
        std::map<int, float> properties;  // instead of the row's
    };
    Boss (*boss)() = nullptr;

    // --- The fight ---
    int opening = 0;          // event of a window that begins the fight later; 0: it begins at once
    float timeLimit = 0;      // in seconds; 0 none
    bool timeDecides = true;  // when it is over, the player has lost
    bool needsLead = false;   // he has lost as soon as his lead falls
    bool isWatched = false;   // he has no say in it: it goes on without him
    bool isPeaceful = false;  // nobody fights: he walks about
    bool isScripted = false;  // the battle before the first login, which teaches him to fight
    bool isStory = false;     // a stage of the journey
    bool isChapter = false;   // one of those on its map: chapters bring rewards of their own
    bool hasDice = true;      // else everybody strikes, and nothing more than that happens
    // How they think. In a duel all go for the nearest one. In the story heroes follow their lead, and
    // monsters guard their places. In a defence heroes stay at their posts, and monsters run for the base.
    enum class Minds { Duel, Story, Defence };
    Minds heroes = Minds::Duel;
    Minds monsters = Minds::Duel;
    bool enemiesSleep = false;      // until the heroes come near
    float heroesUpTo = 0;           // they are put back there: the boss needs the right side; 0 no limit
    int (*frontLine)() = nullptr;   // null: heroes go as far as they like
    bool turnsBuildings = false;    // else they are part of the landscape
    int (*skillGroup)() = nullptr;  // of the lead's skills; null: the one that he has chosen

    // --- What follows ---
    void (*report)(bool won) = nullptr;  // tells the server; null: the referee does
    // The same for a boss, with the player's own damage; and in between, where others fight him meanwhile.
    void (*reportBoss)(bool won, int64_t damage) = nullptr;
    void (*reportDamage)(int64_t damage) = nullptr;
    int victoryPage = EventId::kShowBattleResult;  // events that show what the server has judged
    int defeatPage = EventId::kShowBattleDefeat;
    Procedure next = Procedure::None;  // where the player is when the scene is over
    Place place = Place::Town;         // what he finds open in the town
    std::vector<int> farewell;         // events pushed after that

    // --- Its windows ---
    enum class Page { Story, Duel, Boss, Loot };  // of the result. Loot is a boss who brings something
    Page page = Page::Boss;
    int victoryText = 0;      // on a duel's or a boss's page, instead of the rival or the damage done
    bool isRanked = false;    // for the rival's place: both names stand over the fight
    bool hasNumbers = false;  // a window compares what everybody has dealt and taken
    bool canTryAgain = true;  // the windows of a defeat advise it
    struct Rival {
        std::string name;
        int level = 0;  // of his lead
    };
    Rival (*rival)() = nullptr;
    struct Outcome {
        bool won = true;
        int64_t damage = 0;
    };
    Outcome (*outcome)() = nullptr;  // for a boss's page, which comes in any case
    std::vector<GoodsItem> (*loot)() = nullptr;
    // How he goes from there. Modes that keep a place for him on the server ask it, and its reply leads on.
    void (*leaveWon)();
    void (*leaveLost)();

    BattleMode();
    std::vector<int64_t> getParty() const;
    const HeroData* getHero(int64_t heroId) const;  // as he fights; null for one who stays away
    int getFrontLine() const;                       // heroes go for nobody beyond it; INT_MAX without one
};

// The row of a sub type. An unknown one has nobody and nothing.
const BattleMode& battleMode(IScene::eSceneSubType subType);
const BattleMode& currentMode();  // of the battle that is running
