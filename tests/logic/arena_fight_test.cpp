// The player's line-up against another one, from the first frame to the report, in each kind of fight.
#include "logic/scenes/ArenaScene.h"
#include "logic/scenes/ArenaSceneLogic.h"
#include "records/HeroLeague.pb.h"
#include "records/SpaceRuins.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/CloneBattleManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "tables/MonsterTables.h"
#include "tests/logic/WholeBattle.h"

namespace {

using Sub = IScene::eSceneSubType;

// Heroes as the server sends them.
std::vector<ArenaHero> line(float life, float attack, std::vector<int> templates = {1, 1010, 1020}) {
    std::vector<ArenaHero> heroes;
    for (int templateId : templates) {
        ArenaHero hero;
        hero.m_nTemplateId = templateId;
        // Template 1 marks the lead, so a line without it has none.
        hero.m_bMainHero = templateId == 1;
        hero.m_mapProperty = {{1, life}, {2, attack}, {4, 10},    {6, 9500},
                              {12, 1},   {13, 190},   {14, 1.5f}, {201, 10}};
        heroes.push_back(hero);
    }
    return heroes;
}

struct ArenaFight : WholeBattle {
    // Gives the same rivals to the manager of each kind before the scene runs, so that the chosen
    // kind finds its opponents wherever it looks. Returns null when no scene could be started.
    ArenaScene* enter(Sub kind, float life, float attack, float rivalLife, float rivalAttack) {
        party(life, attack, {FormationType::Main, FormationType::SpaceRuins});
        const std::vector<ArenaHero> rivals = line(rivalLife, rivalAttack);
        ladder().setEnemyHeroData(rivals);
        mirrors().setBattleHeroData(rivals);
        ruins().setEnemyHeroData(rivals);
        HeroLeagueDataManager::m_pMySelf->setEnemyHeroData(rivals);
        PB_LeaguePlayer league;
        // The league keeps hero records of its own. They repeat the ids, templates and strength
        // from party(), so both describe the same three heroes.
        for (const auto& [id, templateId] : std::map<int, int>{{101, 1}, {102, 1010}, {103, 1020}}) {
            PB_LeagueHero* hero = league.add_mainheroes();
            hero->set_formationtype(league_formation_main);
            *hero->mutable_hero() = heroRecord(id, templateId, life, attack);
        }
        HeroLeagueDataManager::m_pMySelf->updateLeaguePlayer(league);
        clones().setHeroData(line(life, attack));
        // The clone battle has a single opponent, so line() is asked for one template and its only
        // element is passed on.
        clones().setEnemyHeroData(line(rivalLife, rivalAttack, {3200001})[0]);
        ArenaScene* scene = run<ArenaScene>(IScene::eSceneType_Arena, kind);
        if (!scene) return nullptr;
        frames(3);
        if (kind == Sub::eSceneSubType_Arena) scene->FightBegin();  // else the versus window does
        return scene;
    }
};

struct Fight {
    Sub kind;
    bool strong;
    const char* report;
};
struct ArenaReport : ArenaFight, testing::WithParamInterface<Fight> {};

}  // namespace

TEST_P(ArenaReport, SaysWhoHasWon) {
    const Fight& fight = GetParam();
    // The strong side has 50000 life and 900 attack against 500 and 1, and the weak case swaps the
    // two sides, so the numbers alone decide who wins.
    ASSERT_TRUE(fight.strong ? enter(fight.kind, 50000, 900, 500, 1) : enter(fight.kind, 500, 1, 50000, 900));
    waitForReport(100);
    ASSERT_EQ(sent.size(), 1u);
    // Only the beginning is compared, because what follows, such as the sign or the remaining
    // life, isn't fixed. "CS22417 isSucceed: false" checks the first 24 characters.
    EXPECT_EQ(sent[0].substr(0, std::string(fight.report).size()), fight.report);
}

// Each kind stands here twice, once won and once lost. Where a number would follow, as after "hp:
// " or "damageValue: ", the expected text stops before it.
INSTANTIATE_TEST_SUITE_P(
    EachKind, ArenaReport,
    testing::Values(Fight{Sub::eSceneSubType_Arena, true, "CS22417 isSucceed: true digitalSign"},
                    Fight{Sub::eSceneSubType_Arena, false, "CS22417 isSucceed: false"},
                    Fight{Sub::eSceneSubType_MirrorSpace, true, "CS23507 battleResultType: win"},
                    Fight{Sub::eSceneSubType_MirrorSpace, false, "CS23507 battleResultType: failed"},
                    Fight{Sub::eSceneSubType_SpaceRuins, true,
                          "CS23405 battleResultType: win formationHeroStatuses { heroId: 101 hp: "},
                    Fight{Sub::eSceneSubType_SpaceRuins, false, "CS23405 battleResultType: failed"},
                    Fight{Sub::eSceneSubType_CloneBattle, true, "CS24217 isSucceed: true"},
                    Fight{Sub::eSceneSubType_CloneBattle, false, "CS24217 isSucceed: false"},
                    Fight{Sub::eSceneSubType_HeroLeague, true, "CS24415 isVictory: true damageValue: "},
                    Fight{Sub::eSceneSubType_HeroLeague, false, "CS24415 isVictory: false damageValue: "}));

// Nobody can hurt anybody.
TEST_F(ArenaFight, TimeRunsOutExceptInTheMirrorSpace) {
    // With five million life and an attack of 1 on both sides, nobody falls in time and only the
    // clock can end the fight.
    enter(Sub::eSceneSubType_Arena, 5e6f, 1, 5e6f, 1);
    SceneLogic& referee = *static_cast<BaseScene*>(scenes.GetCurrentScene())->getSceneLogic();
    EXPECT_NEAR(referee.getLeftTime(), 90, 1);
    // About two of the 90 seconds are left after this, so there is no report yet. The next six
    // seconds go past the limit.
    wait(88);
    EXPECT_TRUE(sent.empty());
    waitForReport(6);
    ASSERT_EQ(sent.size(), 1u);
    // The whole string is compared here: running out of time counts as a defeat, and the report of
    // a defeat carries no sign.
    EXPECT_EQ(sent[0], "CS22417 isSucceed: false");

    // The arena's report has to go, or the check below would find it and take it for the mirror
    // space's.
    sent.clear();
    enter(Sub::eSceneSubType_MirrorSpace, 5e6f, 1, 5e6f, 1);
    wait(100);
    EXPECT_TRUE(sent.empty());
    // The clock stops at exactly 0 and goes no lower, although the 100 seconds have passed it and
    // the battle is still open.
    EXPECT_EQ(static_cast<BaseScene*>(scenes.GetCurrentScene())->getSceneLogic()->getLeftTime(), 0);
}

TEST_F(ArenaFight, WhoHasFallenInTheRuinsStaysOut) {
    google::protobuf::RepeatedPtrField<PB_ExpeditionHeroStatus> wounds;
    // Hero 102 has fallen and 103 comes with 400 life and 60 energy. The lead has no entry, so he
    // starts unhurt.
    for (const auto& [id, life, energy] : {std::tuple(102, 0, 0), std::tuple(103, 400, 60)}) {
        PB_ExpeditionHeroStatus* status = wounds.Add();
        status->set_heroid(id);
        status->set_hp(life);
        status->set_energy(energy);
    }
    // This has to come before enter(), which builds the scene. enter() itself only sets the rivals
    // of the ruins, so the wounds are still there when the fighters are made.
    ruins().updateSelfHeroData(wounds);
    enter(Sub::eSceneSubType_SpaceRuins, 50000, 900, 500, 1);
    EXPECT_FALSE(objects.GetPlayerFighterById(102));
    ASSERT_TRUE(objects.GetAliveFighterById(103));
    // At least 60, since some frames have already run and energy may have grown.
    EXPECT_GE(objects.GetAliveFighterById(103)->m_Prop.m_nEnergy, 60);
    waitForReport(60);
    ASSERT_EQ(sent.size(), 1u);
    // He took no part, but the report still names him with his zeros.
    EXPECT_NE(sent[0].find("{ heroId: 102 hp: 0 energy: 0 }"), std::string::npos) << sent[0];

    // Without his lead the player has lost, whoever else stands.
    sent.clear();
    // Nobody can win by fighting with these numbers, so the lead's death in the next line is what
    // ends the battle.
    enter(Sub::eSceneSubType_SpaceRuins, 5e6f, 1, 5e6f, 1);
    objects.GetAliveFighterById(101)->Die(nullptr, false, nullptr);
    waitForReport(5);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0], "CS23405 battleResultType: failed");
}

TEST_F(ArenaFight, TwoRivalsOfAKindHaveTheirOwnNumbers) {
    party(500, 1);
    // The scene is run directly here, because enter() would replace these rivals with its own
    // line.
    ladder().setEnemyHeroData(line(500, 1, {1, 1010, 1010}));
    const auto* scene = run<ArenaScene>(IScene::eSceneType_Arena, Sub::eSceneSubType_Arena);
    frames(3);
    // The second argument counts among rivals of the same template and starts at 0. The player's
    // own hero 102 is a 1010 too but isn't counted, so index 2 finds nobody and gives 0.
    const int64_t first = scene->GetObjIdByTemplateId(1010), second = scene->GetObjIdByTemplateId(1010, 1);
    EXPECT_NE(first, second);
    EXPECT_TRUE(objects.GetPlayerFighterById(first) && objects.GetPlayerFighterById(second));
    EXPECT_EQ(scene->GetObjIdByTemplateId(1010, 2), 0);
}

TEST_F(ArenaFight, TheCloneBattlesBossIsAsTheServerSays) {
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(3200001);
    // The row belongs to the table that all battles share. Its life is remembered here to show
    // that the scene puts the server's 123456 into the fighter and not into the row.
    const int64_t usual = row->m_llHp;
    enter(Sub::eSceneSubType_CloneBattle, 5e6f, 1, 123456, 1);
    // The boss stands in the scene under object id 1.
    const FighterObject* boss = objects.GetPlayerFighterById(1);
    ASSERT_TRUE(boss);
    EXPECT_EQ(boss->m_Prop.m_nMaxHp, 123456);
    EXPECT_EQ(row->m_llHp, usual);  // the next battle against him is another one
}

// The result asks what each clone has dealt and taken.
TEST_F(ArenaFight, EveryCloneIsFoundUnderHisFighter) {
    const ArenaScene* scene = enter(Sub::eSceneSubType_CloneBattle, 5e6f, 1, 5e6f, 1);
    ASSERT_TRUE(scene);
    const CloneBattleManager& clones = *CloneBattleManager::m_pMySelf;
    ASSERT_EQ(clones.GetFormationList().size(), 3u);
    // The formation holds the clones' own ids, which differ from the object ids in the scene;
    // getFighterId() leads from one to the other. Comparing the templates shows that it leads to
    // the right fighter and not just to some fighter.
    for (int64_t id : clones.GetFormationList()) {
        const FighterObject* fighter = objects.GetPlayerFighterById(scene->getFighterId(id));
        ASSERT_TRUE(fighter) << id;
        EXPECT_EQ(fighter->m_Prop.m_nTemplateId, clones.getArenaHeroDataByUId(id)->m_nTemplateId);
    }
}
