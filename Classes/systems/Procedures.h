#pragma once

// What the game is doing at the top level. Each state has a procedure that opens and closes its windows and
// scenes; one is active at any time.
enum class Procedure {
    None,  // the game has not started
    Logo,
    Update,
    Video,
    Loading,  // for a battle: see AppServices::loadingExplore
    Login,
    CreatePlayer,
    Lobby,
    Explore,  // a battle of the story
    Journey,  // the story's map
    TowerDefence,
    Trial,
    TeamBossFight,
    Arena,
    FightDisplay,  // the scripted fight before the first login
    MirrorSpace,
    SpaceRuins,
    SpaceRuinsBattle,
    WorldBoss,
    CloneBattle,
    CorpsDungeonFight,
    HeroLeague,
    HeroLeagueFight,
};

// The switch happens at the start of the next tick: until then the old procedure's windows and scene are
// still there. Asking for the active one changes nothing, nor does the answer to a poll (systems/Requests.h).
void SetActiveProcedure(Procedure procedure);

// The one that was asked for last.
Procedure GetActiveProcedure();

// The one whose windows and scene are there: behind the active one until the switch has happened. Without an
// application, as in the tests of lower floors, nothing has to be waited for and both are the same.
Procedure GetRunningProcedure();
void SetRunningProcedure(Procedure procedure);  // for the application
