/*
 * Builds one BattleMode per scene sub type and hands it out by reference. A row usually starts as
 * a copy of a more general one, such as story(), duel() or sharedBoss(), and overwrites what
 * differs; what it leaves alone keeps the value of that base or the header's default. The lambdas
 * capture nothing, because they are stored as plain function pointers. They ask the state managers
 * anew at each call, while plain values such as times, texts and event lists are fixed when the
 * table is built. `prepare` has to run before `map` and the other questions that depend on it.
 */
#include "logic/scenes/BattleModes.h"

#include <limits>

#include "logic/fighters/FighterObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/FightDisplayManager.h"
#include "logic/hud/ControlLayers.h"
#include "logic/scenes/BattleReports.h"
#include "state/ArenaSceneDataManager.h"
#include "state/CloneBattleManager.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/CorpsDungeonFightManager.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/Places.h"
#include "state/SpaceRuinsDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/TeamBossFightSceneDataManager.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/JourneyTables.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"

using namespace EventId;
using engine::Vec2;

namespace {

constexpr char kDock[] = "ql_resource/mapdata/map_jingjichang.data";
constexpr char kRuins[] = "ql_resource/mapdata/map_xukongyiji.data";
constexpr float kMinuteAndAHalf = 90;
enum TextId { kMirrorWon = 328, kWorldBossKilled = 337, kRuinsWon = 341 };

// The negative entries are steps of BattleMode::Step, mixed in with the event ids. Both lists
// clear the field first and end the scene last; they differ only in kCloseArenaScene. A row that
// opens kShowArenaScene needs a list with that event.
const std::vector<int> kLeaveDuel = {BattleMode::ClearField, kCloseBattleResult, kCloseBattleDefeat,
                                     kCloseArenaScene,       kCloseBattlePause,  BattleMode::EndScene};
const std::vector<int> kLeaveOther = {BattleMode::ClearField, kCloseBattleResult, kCloseBattleDefeat,
                                      kCloseBattlePause, BattleMode::EndScene};

// A function pointer doesn't convert to one with another return type, even if the classes are
// related. This wrapper gives each layer's create() the signature that the field `controls` wants.
template <class Layer>
IControlLayer* controls() {
    return Layer::create();
}

// Heroes in the places of a list, in their order. Whoever has none of his own stands behind the last one.
BattleMode::Places inOrder(const std::vector<int64_t>& party, const std::vector<Vec2>& places) {
    BattleMode::Places result;
    // With two places and four heroes, the third gets (2 + 1 - 2) * 60 = 60 less in x than the
    // last place, and the fourth 120 less. Without any place the loop must not run, as back()
    // needs an element; the result is then empty and moves nobody.
    for (size_t i = 0; i < party.size() && !places.empty(); ++i)
        result[party[i]] =
            i < places.size() ? places[i] : places.back() - Vec2(60 * float(i + 1 - places.size()), 0);
    return result;
}

// Against a boss: as his map says, else as in the arena.
BattleMode::Places beforeBoss(const std::string& map) {
    // The fallback takes over only if the map names no place at all. If it names too few, inOrder
    // lines up the rest behind the last one.
    const std::vector<Vec2> places = TeamBossFightDataManager::GetHeroPositionVecByMapName(map);
    if (places.empty()) return ladder().getMineStandPos(FormationType::Main);
    return inOrder(formations().GetFormationList(FormationType::Main), places);
}

std::vector<int64_t> leadAlone() {
    return {localPlayer().GetMainHeroID()};
}

// --- The story ---

BattleMode story(IScene::eSceneSubType subType) {
    // The base of all rows that are fought on a journey map. It sets no `state`, `next` or
    // `report`; rows that need them add their own.
    BattleMode mode;
    mode.subType = subType;
    mode.sceneType = IScene::eSceneType_Fight;
    mode.measuredAs = "FightScene";
    mode.map = []() -> const PB_Map_DataPacket& { return journey().getMapDataPacket(); };
    mode.formation = FormationType::Main;
    // Without a stage, or with one that plans no positions, only (200, 160) is given. inOrder then
    // puts the first hero there, the second at x 140 and the third at x 80.
    mode.places = [] {
        const std::vector<int64_t> party = formations().GetFormationList(FormationType::Main);
        const JourneySingleData* stage = journey().getJourneySingleData();
        const bool isPlanned = stage && !stage->m_vecHeroPosition.empty();
        return inOrder(party, isPlanned ? stage->m_vecHeroPosition : std::vector<Vec2>{{200, 160}});
    };
    mode.isStory = true;
    mode.heroes = BattleMode::Minds::Story;
    mode.monsters = BattleMode::Minds::Story;
    mode.enemiesSleep = true;
    mode.page = BattleMode::Page::Story;
    return mode;
}

// Only the common and elite journeys pass through here. Trial, awakening and wanted missions start
// from story() directly, so that isChapter stays false for them.
BattleMode chapter(IScene::eSceneSubType subType) {
    BattleMode mode = story(subType);
    mode.isChapter = true;
    return mode;
}

// Only the way out after a victory is changed; after a defeat the constructor's finishScene still
// applies.
BattleMode trial() {
    BattleMode mode = story(IScene::eSceneSubType_JourneyTrial);
    mode.next = Procedure::Trial;
    mode.leaveWon = [] { enter(Place::Trials); };
    return mode;
}

BattleMode awakening() {
    BattleMode mode = story(IScene::eSceneSubType_Awaken);
    // getParty asks `party` first and takes only formations above 0, so this number never picks a
    // line-up there.
    mode.formation = 0;
    mode.party = [] {
        // Any other value than -1 brings the whole main line-up; with -1 the lead fights alone.
        int trialGroup = -1;  // there everybody comes along
        VariableSystem::m_pMySelf->GetVariable(SettingKey::kTrialGroup, trialGroup);
        return trialGroup == -1 ? leadAlone() : formations().GetFormationList(FormationType::Main);
    };
    mode.report = BattleReport::awakening;
    mode.next = Procedure::Lobby;
    mode.place = Place::HeroAwakening;
    return mode;
}

// The fight itself is story() unchanged, with its map, line-up, places and minds. Only the report
// and the way back to the town are its own.
BattleMode wanted() {
    BattleMode mode = story(IScene::eSceneSubType_Wanted);
    mode.report = BattleReport::wanted;
    mode.next = Procedure::Lobby;
    mode.place = Place::WantedMissions;
    return mode;
}

// The scripted battle before the first login.
BattleMode fightDisplay() {
    // Borrows the journey's map, sleeping enemies and result page. The story flag, the line-up and
    // both minds have to be reset below, or the battle would count as a stage and heroes would
    // follow their lead.
    BattleMode mode = story(IScene::eSceneSubType_FightDisplay);
    mode.sceneType = IScene::eSceneType_FightDisplay;
    mode.state = {Procedure::FightDisplay, 16, "FightDisplayProcedure", {}, {}, kLeaveOther};
    mode.tune = "ql_resource/media/begin_battle1.mp3";
    mode.measuredAs = "FightDisplayScene";
    mode.formation = -1;
    mode.party = [] {
        // The manager may be absent; the party is then empty.
        const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
        return demo ? demo->GetFormation() : std::vector<int64_t>();
    };
    mode.isStory = false;
    mode.isScripted = true;
    mode.hasDice = false;
    mode.heroes = BattleMode::Minds::Duel;
    mode.monsters = BattleMode::Minds::Duel;
    mode.heroesUpTo = 750;
    return mode;
}

// --- Tower defence ---

BattleMode towerDefenceMode() {
    BattleMode mode;
    mode.subType = IScene::eSceneSubType_TowerDefence;
    mode.sceneType = IScene::eSceneType_TowerDefence;
    mode.state = {Procedure::TowerDefence,
                  12,
                  "TowerDefenceProcedure",
                  {kShowTowerDefence},
                  {},
                  {kCloseTowerDefence, kCloseBattleDefeat, kCloseTowerDefenceResult, kCloseBattlePause,
                   kCloseTowerDefenceConfig, BattleMode::ClearField, BattleMode::EndScene}};
    mode.measuredAs = "ExploreProcedure";
    // Init comes with the preparation because the map, asked for afterwards, is read from the same
    // manager.
    mode.prepare = [] { towerDefence().Init(); };
    mode.map = []() -> const PB_Map_DataPacket& { return towerDefence().getMapDataPacket(); };
    mode.controls = controls<ControlLayer_AutoAndPause>;
    mode.formation = FormationType::TowerDefence;
    mode.heroes = BattleMode::Minds::Defence;
    mode.monsters = BattleMode::Minds::Defence;
    mode.frontLine = [] {
        // The limit stands in row 1 of the table. If that row is missing, heroes are unlimited,
        // just as in getFrontLine for modes that set no function.
        const TowerDefenceData* row = TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
        return row ? row->m_nHeroRightLimit : std::numeric_limits<int>::max();
    };
    mode.turnsBuildings = true;
    // One function serves both ways out, so victory and defeat lead to the same place.
    mode.leaveWon = mode.leaveLost = [] { enter(Place::TowerDefence); };
    mode.next = Procedure::Lobby;
    mode.place = Place::TowerDefence;
    return mode;
}

// --- Line-up against line-up ---

BattleMode duel(IScene::eSceneSubType subType) {
    // The base of the arena, mirror space, space ruins, hero league and clone battle. It names no
    // places and no rivals, so each row must bring its own.
    BattleMode mode;
    mode.subType = subType;
    mode.sceneType = IScene::eSceneType_Arena;
    mode.measuredAs = "ArenaScene";
    // All duels read their map from the ladder's manager, also those that belong to other
    // managers. Each row built on this one therefore has to call loadSecneMap in its `prepare`;
    // without it the map would not be the one the row means.
    mode.map = []() -> const PB_Map_DataPacket& { return ladder().getMapData(); };
    mode.controls = controls<ControlLayer_AutoAndPause>;
    mode.formation = FormationType::Main;
    // As timeDecides is true by default, the player loses when these 90 seconds are over, unless a
    // row switches that off as the mirror space does.
    mode.timeLimit = kMinuteAndAHalf;
    mode.next = Procedure::Lobby;
    mode.page = BattleMode::Page::Duel;
    return mode;
}

BattleMode arena() {
    BattleMode mode = duel(IScene::eSceneSubType_Arena);
    mode.state = {Procedure::Arena, 17, "ArenaProcedure", {kShowArenaScene}, {}, kLeaveDuel};
    mode.prepare = [] { ladder().loadSecneMap(kDock); };
    mode.controls = controls<ControlLayer_NoControl>;
    mode.places = [] { return ladder().getMineStandPos(FormationType::Main); };
    mode.rivals = [] { return ladder().getEnemyHeroData(); };
    mode.rivalPlaces = [] { return ladder().getEnemyStandPos(); };
    // The fight waits for this event. The other duels leave `opening` at 0 and begin at once.
    mode.opening = kArenaBattleEntered;
    mode.isWatched = true;
    mode.skillGroup = [] { return SkillGroup::ArenaAttack; };
    mode.report = BattleReport::arena;
    mode.place = Place::ArenaList;
    mode.isRanked = true;
    mode.hasNumbers = true;
    mode.canTryAgain = false;
    mode.rival = [] {
        // The reference is only read here; the answer holds its own copy of the name, so it stays
        // valid when the ladder's data change.
        const struChallengeItem& rival = ladder().getEnemyChallengeItem();
        return BattleMode::Rival{rival.m_strName, rival.m_nMainHeroLevel};
    };
    return mode;
}

BattleMode mirrorSpace() {
    BattleMode mode = duel(IScene::eSceneSubType_MirrorSpace);
    mode.state = {Procedure::MirrorSpace,
                  0,
                  "MirrorSpaceProcedure",
                  {},
                  {kCloseMirrorSpacePop, kCloseMirrorSpace, kCloseCorpsBoard, kCloseCorpsLobby},
                  kLeaveOther};
    mode.prepare = [] { ladder().loadSecneMap(kRuins); };
    // The player's places come from the space ruins, whose map this battle shares; only the
    // rivals' places come from the mirrors.
    mode.places = [] { return ruins().getMineStandPos(FormationType::Main); };
    mode.rivals = [] { return mirrors().getBattleHeroData(); };
    mode.rivalPlaces = [] { return mirrors().getEnemyStandPos(); };
    // Of an attack of 1000 that was sent, the rival has 900; of a defence of 500 he has 400. A
    // property that isn't listed has no share here.
    mode.rivalShares = {{FighterObject::eProp_Attack, 0.9f},
                        {FighterObject::eProp_MagicAttack, 0.9f},
                        {FighterObject::eProp_Defend, 0.8f},
                        {FighterObject::eProp_MagicDefend, 0.8f}};
    // The 90 seconds from duel() stay, but their end alone is no defeat.
    mode.timeDecides = false;
    mode.report = BattleReport::mirrorSpace;
    mode.place = Place::MirrorSpace;
    mode.farewell = {kMirrorSpaceFought};
    mode.victoryText = kMirrorWon;
    mode.hasNumbers = true;
    // The rival bears the player's own name and level.
    mode.rival = [] {
        const LocalPlayerDataManager& player = localPlayer();
        return BattleMode::Rival{player.GetPlayerName(), player.GetPlayerLevel()};
    };
    return mode;
}

BattleMode spaceRuins() {
    BattleMode mode = duel(IScene::eSceneSubType_SpaceRuins);
    mode.state = {Procedure::SpaceRuinsBattle,
                  18,
                  "SpaceRuinsBattleProcedure",
                  {kShowArenaScene},
                  {},
                  {BattleMode::ClearField, BattleMode::EndScene, kCloseBattleResult, kCloseBattleDefeat,
                   kCloseBattlePause, kCloseArenaScene}};
    mode.prepare = [] {
        ladder().loadSecneMap(kRuins);
        // The line-up is stored with the ruins before anybody asks for the party, since `party`
        // below reads it from there and not from the formations.
        ruins().setFormationList(formations().GetFormationList(FormationType::SpaceRuins));
    };
    mode.formation = FormationType::SpaceRuins;
    mode.party = [] { return ruins().getFormationList(); };  // who has come, also when some have fallen
    mode.places = [] { return ruins().getMineStandPos(FormationType::SpaceRuins); };
    // Null keeps a fallen hero out of the fight. One without a saved record hasn't been hurt yet
    // and takes part as he is.
    mode.hero = [](int64_t heroId) -> const HeroData* {
        const auto* saved = ruins().getSelfHeroDataById(heroId);
        const bool hasFallen = saved && saved->m_nHp < 1;
        return hasFallen ? nullptr : heroes().GetDataByUId(heroId);
    };
    mode.energy = [](int64_t heroId) {
        const auto* saved = ruins().getSelfHeroDataById(heroId);
        return saved ? saved->m_nEnergy : 0;
    };
    // A saved 350 lets him begin with 350. No record gives 0, which means full life. A fallen hero
    // would come back with full life by the same rule, so `hero` has to turn him away first.
    mode.life = [](int64_t heroId) -> int64_t {
        const auto* saved = ruins().getSelfHeroDataById(heroId);
        return saved ? saved->m_nHp : 0;
    };
    mode.rivals = [] { return ruins().getEnemyHeroData(); };
    mode.rivalPlaces = [] { return ruins().getEnemyStandPos(); };
    mode.needsLead = true;
    mode.report = BattleReport::spaceRuins;
    // Replaces the lobby that duel() has set: the player returns to the ruins and not to the town.
    mode.next = Procedure::SpaceRuins;
    mode.victoryText = kRuinsWon;
    mode.hasNumbers = true;
    mode.rival = [] { return BattleMode::Rival{ruins().getEnenmyName(), ruins().getEneymyLv()}; };
    return mode;
}

// The current formation is read at each call, so this one row serves all of the league's line-ups.
// Party, hero data and skill group must go by the same number, or heroes would fight with the data
// of another line-up.
BattleMode heroLeague() {
    BattleMode mode = duel(IScene::eSceneSubType_HeroLeague);
    mode.state = {Procedure::HeroLeagueFight, 23, "HeroLeagueFightProcedure",
                  {kShowArenaScene},          {}, kLeaveDuel,
                  "LOGINWINDOW::Destroy()"};
    mode.prepare = [] { ladder().loadSecneMap(kDock); };
    mode.controls = controls<ControlLayer_NoControl>;
    mode.party = [] { return formations().GetFormationList(league().m_nCurrentFormation); };
    mode.places = [] { return league().getMineStandPos(); };
    mode.hero = [](int64_t heroId) -> const HeroData* {
        return league().GetLeagueHeroData(heroId, league().m_nCurrentFormation);
    };
    mode.rivals = [] { return league().getEnemyHeroData(); };
    mode.rivalPlaces = [] { return league().getEnemyStandPos(); };
    mode.isWatched = true;
    mode.skillGroup = [] {
        // The distance from the first league formation is added to the first league skill group:
        // League1 gives League1, the formation after it the next group. Both enumerations must
        // therefore list the league's entries in the same order and without gaps.
        return SkillGroup::League1 + league().m_nCurrentFormation - FormationType::League1;
    };
    mode.report = BattleReport::heroLeague;
    mode.next = Procedure::HeroLeague;
    mode.rival = [] {
        const GroupData::PlayerData* player = league().m_group.GetDataById(league().m_llOpponentId);
        // Starts with an empty name and level 0, and stays so if the opponent isn't in the group.
        // The level also stays 0 if no main hero is among his heroes or that hero has no level
        // property.
        BattleMode::Rival rival;
        if (player) rival.name = player->m_strRoleName;
        for (const ArenaHero& hero : league().getEnemyHeroData()) {
            const auto level = hero.m_mapProperty.find(HeroProperty::Level);
            if (player && hero.m_bMainHero && level != hero.m_mapProperty.end())
                rival.level = int(level->second);
        }
        return rival;
    };
    return mode;
}

// --- Against a boss ---

// Five players' heroes, and no button for any of them.
BattleMode cloneBattle() {
    BattleMode mode = duel(IScene::eSceneSubType_CloneBattle);
    mode.state = {Procedure::CloneBattle, 20, "CloneBattleProcedure", {kShowArenaScene}, {}, kLeaveDuel};
    mode.prepare = [] { ladder().loadSecneMap(kRuins); };
    // The template above can't be used here, since the button has to be hidden on the finished
    // layer before the scene gets it.
    mode.controls = []() -> IControlLayer* {
        ControlLayer* layer = ControlLayer_NoControl::create();
        layer->GetNormalAttackBtn()->setVisible(false);
        return layer;
    };
    mode.party = [] { return clones().GetFormationList(); };
    mode.places = [] { return clones().getMineStandPos(); };
    // The heroes belong to several players, so their data come as ArenaHero records through
    // `guest`, and `hero` stays unset.
    mode.guest = [](int64_t heroId) { return clones().getArenaHeroDataByUId(heroId); };
    mode.boss = [] {
        const ArenaHero& record = clones().getEnemyHeroData();
        BattleMode::Boss boss;
        boss.monsterId = record.m_nTemplateId;
        boss.fighterId = 1;
        boss.place = clones().getEnemyStandPos()[0];
        boss.properties = record.m_mapProperty;
        // Without this property fullLife stays 0, and the boss has the life of his monster row.
        // `life` stays at -1 in both cases, so he begins unhurt.
        const auto life = record.m_mapProperty.find(FighterObject::eProp_MaxHp);
        if (life != record.m_mapProperty.end()) boss.fullLife = int64_t(life->second);
        return boss;
    };
    mode.report = BattleReport::cloneBattle;
    mode.victoryPage = kShowCloneWin;
    // After a victory the constructor's finishScene applies; only the loser is led back to the
    // clone battle.
    mode.leaveLost = [] { enter(Place::CloneBattle); };
    return mode;
}

// Bosses whom many fight at the same time keep the wounds that each of them has made.
BattleMode sharedBoss(IScene::eSceneSubType subType, IScene::eSceneType sceneType) {
    // The base of the team boss, the world boss battle and the corps dungeon. Each row adds the
    // boss, his remaining life and its own reports. Heroes keep the default mind, Duel, and go for
    // the nearest enemy, while only the monsters get another one.
    BattleMode mode;
    mode.subType = subType;
    mode.sceneType = sceneType;
    mode.controls = controls<ControlLayer_AutoAndPause>;
    mode.formation = FormationType::Main;
    mode.timeLimit = kMinuteAndAHalf;
    mode.monsters = BattleMode::Minds::Defence;
    mode.defeatPage = kShowBattleResult;  // it tells the damage in any case
    mode.farewell = {kCloseExplore, kCloseBattleResult, kCloseBattleDefeat, kCloseBattlePause};
    return mode;
}

BattleMode teamBossMode() {
    BattleMode mode = sharedBoss(IScene::eSceneSubType_TeamBoss, IScene::eSceneType_TeamBoss);
    mode.measuredAs = "TeamBossFightScene";
    mode.prepare = [] { teamBossScene().Init(); };
    mode.map = []() -> const PB_Map_DataPacket& { return teamBossScene().getMapDataPacket(); };
    mode.places = [] { return beforeBoss(teamBoss().m_strMapData); };
    // m_fPlus is the whole factor: 1.5 makes attacks half as strong again. A hero without an entry
    // gets 1, since 0 would take all his strength.
    mode.strength = [](int64_t heroId) {
        const auto& plus = teamBoss().m_mapHeroPlus;
        const auto hero = plus.find(heroId);
        return hero == plus.end() ? 1 : hero->second.m_fPlus;
    };
    mode.boss = [] {
        BattleMode::Boss boss;
        boss.monsterId = teamBoss().m_nMonsterTemplateId;
        boss.place = TeamBossFightDataManager::GetMonsterPositionByMapName(teamBoss().m_strMapData);
        // Only the remaining life is sent along. fullLife stays 0, so the full amount comes from
        // the monster's row.
        boss.life = teamBoss().m_llMonsterHp;
        return boss;
    };
    mode.reportBoss = BattleReport::teamBoss;
    mode.reportDamage = BattleReport::teamBossDamage;
    mode.outcome = [] { return BattleMode::Outcome{teamBoss().m_bBossKilled, teamBoss().m_llSentDamage}; };
    // OnFinish has to come before OnExit. After a defeat only OnFinish is called, by the default
    // way out.
    mode.leaveWon = [] {
        SceneManager::m_pMySelf->OnFinish();
        SceneManager::m_pMySelf->OnExit();
    };
    return mode;
}

BattleMode worldBossMode() {
    BattleMode mode = sharedBoss(IScene::eSceneSubType_WorldBossBattle, IScene::eSceneType_WorldBossBattle);
    mode.state = {Procedure::WorldBoss,
                  0,
                  "WorldBossProcedure",
                  {kShowArenaScene},
                  {kCloseWorldBossMain},
                  {BattleMode::FinishScene, BattleMode::EndScene, kCloseBattleResult, kCloseBattleDefeat,
                   kCloseArenaScene, kCloseBattlePause}};
    mode.measuredAs = "WorldBossBattleScene";
    mode.map = []() -> const PB_Map_DataPacket& { return worldBoss().getMapData(); };
    mode.controls = controls<ControlLayer_OnlyAuto>;
    mode.places = [] { return beforeBoss("map_worldboss"); };
    // Here the manager holds only the addition, so 1 is added to it: 0.2 gives 1.2 times the usual
    // strength, and 0 leaves it as it is. The bonus is the same for each hero.
    mode.strength = [](int64_t) { return 1 + worldBoss().m_fInspireAddition; };
    // The boss stands at x 1040, so heroes are held 175 short of him.
    mode.heroesUpTo = 865;
    mode.boss = [] {
        BattleMode::Boss boss;
        boss.monsterId = worldBoss().m_nBossId;
        boss.place = {1040, 153};
        // Both amounts are given, so that wounds made earlier show: with 1000 in full and 400 left
        // he begins at two fifths.
        boss.fullLife = worldBoss().m_llBossTotalHp;
        boss.life = worldBoss().m_llBossHp;
        return boss;
    };
    mode.reportBoss = BattleReport::worldBoss;
    mode.reportDamage = BattleReport::worldBossDamage;
    mode.place = Place::WorldBoss;
    mode.victoryText = kWorldBossKilled;
    mode.outcome = [] {
        const bool won = VariableSystem::m_pMySelf->GetVariable(SettingKey::kWorldBossWon);
        return BattleMode::Outcome{won, worldBoss().m_llSentDamage};
    };
    // The flag is set before the place is entered, so whoever reads it on arrival already finds
    // it. Both results lead the same way.
    mode.leaveWon = mode.leaveLost = [] {
        VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossToLobby, true);
        enter(Place::WorldBoss);
    };
    return mode;
}

// Where the player waits for the boss, and walks up to him.
BattleMode worldBossLobby() {
    // Starts from an empty row and not from sharedBoss, so there is no boss, time limit or report.
    // The map is the one of the battle.
    BattleMode mode;
    mode.subType = IScene::eSceneSubType_WorldBoss;
    mode.sceneType = IScene::eSceneType_WorldBoss;
    mode.measuredAs = "WorldBossScene";
    mode.map = []() -> const PB_Map_DataPacket& { return worldBoss().getMapData(); };
    mode.controls = controls<ControlLayer_NoSkill>;
    mode.party = leadAlone;
    // The places are keyed by hero id, so they have to be made from the same leadAlone as the
    // party.
    mode.places = [] { return inOrder(leadAlone(), {{200, 200}}); };
    mode.isPeaceful = true;
    mode.monsters = BattleMode::Minds::Defence;
    return mode;
}

BattleMode corpsDungeonMode() {
    BattleMode mode = sharedBoss(IScene::eSceneSubType_CorpsDungeon, IScene::eSceneType_CorpsDungeon);
    mode.state = {Procedure::CorpsDungeonFight,
                  21,
                  "CorpsDungeonFightProcedure",
                  {},
                  {kCloseCorpsDungeonChapter, kCloseCorpsDungeon, kCloseArenaScene, kCloseBattlePause},
                  kLeaveDuel};
    mode.measuredAs = "CorpsDungeonFightScene";
    mode.map = []() -> const PB_Map_DataPacket& { return corpsDungeonFight().getMapData(); };
    mode.places = [] { return beforeBoss("map_armystage"); };
    // As with the team boss, only the remaining life is known here, and the full amount is the
    // row's. reportDamage stays unset, so nothing is reported during the fight.
    mode.boss = [] {
        const CorpsDungeonFightManager& state = corpsDungeonFight();
        BattleMode::Boss boss;
        boss.monsterId = state.m_nBossId;
        boss.place = {1040, 153};
        boss.life = state.m_llBossHp;
        return boss;
    };
    mode.reportBoss = BattleReport::corpsDungeon;
    mode.next = Procedure::Lobby;
    mode.place = Place::CorpsDungeon;
    mode.page = BattleMode::Page::Loot;
    // Only an outcome of 1 counts as won; any other value shows a defeat. Result and damage are
    // read when the page asks, so they must have been stored by then.
    mode.outcome = [] {
        return BattleMode::Outcome{corpsDungeonFight().m_nOutcome == 1, corpsDungeon().m_llLastDamage};
    };
    mode.loot = [] { return corpsDungeon().m_vecLastReward; };
    mode.leaveWon = [] { enter(Place::CorpsDungeon); };
    return mode;
}

// A battle without a row here doesn't compile.
#pragma GCC diagnostic error "-Wswitch"
BattleMode describe(IScene::eSceneSubType subType) {
    // There is no default label on purpose: with one, the compiler would no longer complain about
    // a sub type that has no case. None and Count fall through to the empty row below.
    switch (subType) {
        case IScene::eSceneSubType_None:
        case IScene::eSceneSubType_Count:
            break;
        case IScene::eSceneSubType_JourneyCommon:
        case IScene::eSceneSubType_JourneyElite:
            return chapter(subType);
        case IScene::eSceneSubType_JourneyTrial:
            return trial();
        case IScene::eSceneSubType_Awaken:
            return awakening();
        case IScene::eSceneSubType_Wanted:
            return wanted();
        case IScene::eSceneSubType_TowerDefence:
            return towerDefenceMode();
        case IScene::eSceneSubType_TeamBoss:
            return teamBossMode();
        case IScene::eSceneSubType_WorldBoss:
            return worldBossLobby();
        case IScene::eSceneSubType_WorldBossBattle:
            return worldBossMode();
        case IScene::eSceneSubType_Arena:
            return arena();
        case IScene::eSceneSubType_MirrorSpace:
            return mirrorSpace();
        case IScene::eSceneSubType_SpaceRuins:
            return spaceRuins();
        case IScene::eSceneSubType_FightDisplay:
            return fightDisplay();
        case IScene::eSceneSubType_CloneBattle:
            return cloneBattle();
        case IScene::eSceneSubType_CorpsDungeon:
            return corpsDungeonMode();
        case IScene::eSceneSubType_HeroLeague:
            return heroLeague();
    }
    return {};
}

// The index in the list is the sub type's number, which battleMode relies on. Each number must
// therefore add exactly one row, in ascending order, including the empty one of None.
std::vector<BattleMode> describeAll() {
    std::vector<BattleMode> modes;
    for (int i = 0; i < IScene::eSceneSubType_Count; ++i)
        modes.push_back(describe(IScene::eSceneSubType(i)));
    return modes;
}

}  // namespace

static void finishScene() {
    SceneManager::m_pMySelf->OnFinish();
}

// Gives each row a way out from the start, so that leaveWon and leaveLost can be called without a
// test for null, also in the empty row.
BattleMode::BattleMode() : leaveWon(finishScene), leaveLost(finishScene) {}

// A function of the row goes before its formation. With neither, or with a formation of 0 or -1,
// the list is empty.
std::vector<int64_t> BattleMode::getParty() const {
    if (party) return party();
    return formation > 0 ? formations().GetFormationList(formation) : std::vector<int64_t>();
}

// The two colons are needed: inside the class, `heroes` is the field with their minds and hides
// the global function. Callers must expect null, for example for the fallen in the space ruins.
const HeroData* BattleMode::getHero(int64_t heroId) const {
    return hero ? hero(heroId) : ::heroes().GetDataByUId(heroId);
}

int BattleMode::getFrontLine() const {
    return frontLine ? frontLine() : std::numeric_limits<int>::max();
}

// The table is built at the first call and lives until the program ends, so the reference may be
// kept. Don't call this while other files' globals are still being initialized: the leave lists
// above might not be filled yet, and the rows would keep empty copies. A number out of range gets
// an empty row instead of reading beyond the table.
const BattleMode& battleMode(IScene::eSceneSubType subType) {
    static const std::vector<BattleMode> modes = describeAll();
    static const BattleMode none;
    return subType >= 0 && subType < IScene::eSceneSubType_Count ? modes[size_t(subType)] : none;
}

// Between battles this answers the row of None, so callers can ask for any rule without checking
// first whether a battle is running. Its function fields are null there, except for the two ways
// out.
const BattleMode& currentMode() {
    const BaseScene* battle = currentBattle();
    return battle ? battle->mode() : battleMode(IScene::eSceneSubType_None);
}
