// A boss whom others fight at the same time.
#include "logic/scenes/SharedBossScene.h"
#include "state/TeamBossFightDataManager.h"
#include "tables/SkillTable.h"
#include "tests/logic/WholeBattle.h"

namespace {

// A scene that begins the fight as soon as it is entered. It writes down each amount of others'
// damage instead of passing it on to the base class, so a test can compare the amounts and see how
// often any was announced.
struct Raid : SharedBossScene {
    using SharedBossScene::SharedBossScene;
    static Raid* create(eSceneSubType subType) {
        Raid* scene = new Raid(eSceneType_TeamBoss);
        engine::keepUntilFrameEnd(scene);
        scene->Init(subType);
        return scene;
    }
    void OnEnter() override {
        SharedBossScene::OnEnter();
        FightBegin();
    }
    void showOthersDamage(int64_t damage) override { others.push_back(damage); }
    std::vector<int64_t> others;
};

struct SharedBoss : WholeBattle {
    Raid* battle = nullptr;
    FighterObject* boss = nullptr;

    // Everybody stands still: blows are dealt by the test.
    void begin() {
        party(5000, 10);
        TeamBossFightDataManager& state = teamBoss();
        // The boss's id, his life and the map have to be in place before run(). Of the heroes only
        // 102 gets a factor, so his attack becomes 10 * 1.5 = 15 while that of 101 stays at 10.
        state.m_nBattleId = 7;
        state.m_nMonsterTemplateId = 3200001;
        state.m_llMonsterHp = 10000;
        state.m_strMapData = "map_teamboss";
        state.m_mapHeroPlus[102].m_fPlus = 1.5f;
        battle = run<Raid>(IScene::eSceneType_TeamBoss, IScene::eSceneSubType_TeamBoss);
        frames(3);
        objects.ActiveAllFighter(false);
        boss = objects.GetPlayerFighterById(100001);
        ASSERT_TRUE(boss);
    }
    std::string lastReport() {
        wait(5.2f);
        return takeReport();
    }
    // Returns the newest message without its signature and forgets all that were sent, so a second
    // call gives "" unless something has been sent since. A message without a signature comes back
    // whole.
    std::string takeReport() {
        const std::string report = sent.empty() ? "" : sent.back();
        sent.clear();
        return report.substr(0, report.find(" digitalSign"));
    }
};

}  // namespace

TEST_F(SharedBoss, HasTheWoundsThatOthersHaveMade) {
    begin();
    EXPECT_EQ(boss->m_Prop.m_nHp, 10000);
    EXPECT_EQ(objects.GetPlayerFighterById(101)->GetCommonProp(FighterObject::eProp_Attack), 10);
    EXPECT_EQ(objects.GetPlayerFighterById(102)->GetCommonProp(FighterObject::eProp_Attack), 15);
    EXPECT_NEAR(battle->getSceneLogic()->getLeftTime(), 90, 1);

    boss->SetBlood(7000);
    EXPECT_EQ(lastReport(), "CS22207 battleId: 7 dps: 3000");
    boss->SetBlood(6500);
    EXPECT_EQ(lastReport(), "") << "one at a time";
    // The answer says 6000. Our 3000 had left him 7000, so others have struck off 1000. The 500
    // dealt since that report are unknown to the server and are taken off again: 6000 - 500 =
    // 5500. The next report names the whole sum, 3000 + 500, not just what is new.
    battle->changeMonsterHpValue(6000);
    EXPECT_EQ(boss->m_Prop.m_nHp, 5500);
    EXPECT_EQ(battle->others, std::vector<int64_t>{1000});
    EXPECT_EQ(lastReport(), "CS22207 battleId: 7 dps: 3500");
    battle->changeMonsterHpValue(5500);  // nobody else has struck him
    EXPECT_EQ(battle->others.size(), 1u);
}

TEST_F(SharedBoss, HelpsHimselfAlsoWhenOthersBringHimDown) {
    begin();
    SkillItemData rescue = *SkillDataManager::m_pMySelf->GetSkillById(103003);  // heals
    rescue.m_bPassive = false;
    rescue.m_bDirectEffect = true;
    rescue.m_nTargetSelectType = 1;
    rescue.m_nPassiveTrigger = SkillItemData::LosesLife;
    rescue.m_vecTriggerSkill = {{1, -1, 0.5f}};
    // Half of this maximum is 5000. Our own blow to 6000 stays above it and the answer of 4000
    // falls below it, so it is the answer that sets the rescue off.
    boss->m_Prop.m_nMaxHp = 10000;
    boss->m_Prop.m_vecSkill.push_back({&rescue});
    boss->SetBlood(6000);
    EXPECT_EQ(lastReport(), "CS22207 battleId: 7 dps: 4000");
    battle->changeMonsterHpValue(4000);
    const int64_t life = boss->m_Prop.m_nHp;
    EXPECT_GT(life, 4000);
    // What he heals goes off our own sum, while the 2000 of the others stay theirs. Healed to
    // 4500, for example, he would make us report 3500 instead of 4000.
    EXPECT_EQ(lastReport(), "CS22207 battleId: 7 dps: " + std::to_string(10000 - 2000 - life));
    battle->changeMonsterHpValue(life);  // nobody else has struck him
    EXPECT_EQ(boss->m_Prop.m_nHp, life);
    EXPECT_EQ(battle->others.size(), 1u);
}

TEST_F(SharedBoss, TheResultWaitsForTheReportBeforeIt) {
    begin();
    boss->SetBlood(9000);
    EXPECT_EQ(lastReport(), "CS22207 battleId: 7 dps: 1000");
    battle->getSceneLogic()->giveUp();
    EXPECT_FALSE(isReplyAwaited());
    wait(10);
    EXPECT_TRUE(sent.empty());
    EXPECT_TRUE(isReplyAwaited()) << "the player sees that something is under way";
    // The report of 1000 was never answered, and the result is held back behind it. Giving that
    // report up as lost lets the result go, too.
    battle->onDamageReportLost();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].substr(0, 29), "CS22209 battleId: 7 dps: 1000");
}

// Until the answer comes the player strikes somebody whom others have brought down already.
TEST_F(SharedBoss, FallsAlsoByTheBlowsOfOthers) {
    struct Case {
        const char* meanwhile;
        int ownBlow;
        bool isWon;
    };
    for (const Case& c :
         {Case{"nothing", 0, true}, Case{"a blow", 1500, true}, Case{"the last one", 4500, true},
          Case{"a blow, and the end of the battle", 1500, false}}) {
        SCOPED_TRACE(c.meanwhile);
        begin();
        boss->SetBlood(4000);
        EXPECT_EQ(lastReport(), "CS22207 battleId: 7 dps: 6000");
        boss->AddBlood(-c.ownBlow, 101);
        if (!c.isWon) {
            battle->getSceneLogic()->giveUp();
            wait(10);
        }
        // Anything below zero counts as dead, whether he had 4000, 2500 or nothing left here. The
        // result still names the 6000 of the last report, without the blow struck in the meantime.
        // If the battle has ended before this news comes, he falls but isn't counted as killed.
        battle->changeMonsterHpValue(-300);  // some servers count on
        EXPECT_TRUE(boss->IsDead());
        waitForReport(20);
        ASSERT_EQ(sent.size(), 1u);
        EXPECT_EQ(takeReport(), "CS22209 battleId: 7 dps: 6000");
        EXPECT_EQ(teamBoss().m_bBossKilled, c.isWon);
    }
}

// Of a whole server's boss more can be struck off at once than a blow holds.
TEST_F(SharedBoss, MayHaveAnyAmountOfLife) {
    begin();
    boss->m_Prop.m_nMaxHp = 10000000000;
    boss->SetBlood(9000000000);
    lastReport();
    // Others have taken 9000000000 - 1000000000 = 8000000000, far beyond the 2147483647 of a
    // 32-bit number.
    battle->changeMonsterHpValue(1000000000);
    EXPECT_EQ(boss->m_Prop.m_nHp, 1000000000);
    EXPECT_EQ(battle->others, std::vector<int64_t>{8000000000});
}
