// A battle of the story from its first frame to the report, with the sample package's stages.
#include "engine/Log.h"
#include "logic/hud/SkillButtons.h"
#include "logic/scenes/FightScene.h"
#include "logic/scenes/FightSceneLogic.h"
#include "state/JourneySceneDataManager.h"
#include "tables/JourneyTables.h"
#include "tables/SkillTable.h"
#include "tests/logic/WholeBattle.h"

namespace {

// Starts stages of the story and gets them to the point where fighting is possible. Stories stop a
// battle until somebody taps, so whoever waits here has to call listen() again and again.
struct JourneyFight : WholeBattle {
    // Stage and type are chosen before the scene runs, since it builds itself from them. The
    // scene's sub types are numbered one lower than the journey types.
    FightScene* enter(int stage, int type = JourneyType::Normal) {
        journey().setCurrentJourneyType(type);
        journey().setJourneySingleId(stage);
        return run<FightScene>(IScene::eSceneType_Fight, IScene::eSceneSubType(type - 1));
    }
    // Does nothing when no words are shown, so it can be called at any time.
    void listen() {
        if (player.findVisible("words")) player.tap(engine::Vec2(500, 500));
    }
    // Until everybody may act.
    void begin() {
        // At most 300 frames, so a stage that doesn't start fails instead of hanging.
        for (int i = 0; i < 300 && !currentBattle()->IsSceneActivity(); ++i) {
            listen();
            frames();
        }
        ASSERT_TRUE(currentBattle()->IsSceneActivity());
    }
};

}  // namespace

TEST_F(JourneyFight, AStrongPartyWinsAndReportsItsStars) {
    party(50000, 900);
    FightScene* scene = enter(3);
    ASSERT_TRUE(scene);
    scene->getControlLayer()->setAutoAttack(true);
    waitForReport(180);
    ASSERT_EQ(sent.size(), 1u);
    // The beginning of the message and the result are compared; the rest may differ.
    EXPECT_EQ(sent[0].substr(0, 7), "CS21403") << sent[0];
    EXPECT_NE(sent[0].find("battleResultType: win starLevel: 3"), std::string::npos) << sent[0];
}

// Those who come a second later belong to the fight, too.
TEST_F(JourneyFight, NobodyWinsBeforeTheLastHasCome) {
    party(50000, 1);
    FightScene* scene = enter(3);
    ASSERT_TRUE(scene);
    begin();
    const auto enemies = [this] {
        std::vector<FighterObject*> fighters;
        objects.GetObjectList(fighters, FighterObject::eFighterCamp_Enemy);
        return fighters.size();
    };
    constexpr int kOneMoreCrab = 12;
    // The row belongs to the loaded tables and is shared, so the change is taken back at the end
    // of the test.
    auto* stage = const_cast<JourneySingleData*>(journey().getJourneySingleData());
    // One more enemy, due after one second.
    stage->m_vecDelayedPointEvent = {{1, 160, kOneMoreCrab}};
    // Fells all enemies at once. Ten frames later, well within that second, there is nobody left,
    // and still the stage mustn't count as done.
    objects.NotifyFighterDie(FighterObject::eFighterCamp_Enemy);
    frames(10);
    EXPECT_EQ(enemies(), 0u);
    EXPECT_FALSE(scene->isEventDone());
    wait(1);
    EXPECT_EQ(enemies(), 1u);
    objects.NotifyFighterDie(FighterObject::eFighterCamp_Enemy);
    waitForReport(10);
    EXPECT_EQ(sent.size(), 1u);
    stage->m_vecDelayedPointEvent.clear();
}

// Stages that tell a story of their own or teach skills, when they are new to the player. This one has put
// his skills aside, and sees no empty buttons in their places.
struct ToldStage : JourneyFight, testing::WithParamInterface<int> {};

TEST_P(ToldStage, CanBeWon) {
    party(50000, 900);
    std::string missing;
    // Missing pictures are reported to the log and nowhere else, so the test listens there. The
    // last such line is kept for the message.
    engine::setLogSink([&missing](const std::string& line) {
        if (line.find("picture not found") != std::string::npos) missing = line;
    });
    // Makes this stage the furthest one reached, so that its stories and lessons are still new.
    journey().setMaxJourneyId(GetParam(), JourneyType::Normal);
    FightScene* scene = enter(GetParam());
    ASSERT_TRUE(scene);
    scene->getControlLayer()->setAutoAttack(true);
    // 400 rounds of half a second, at most 200 seconds, with a tap in between for each story.
    for (int i = 0; i < 400 && sent.empty(); ++i) {
        listen();
        wait(0.5f);
    }
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_NE(sent[0].find("battleResultType: win"), std::string::npos) << sent[0];
    // The sink writes to a local variable of this test and has to go before it does.
    engine::setLogSink(nullptr);
    EXPECT_EQ(missing, "");
}
INSTANTIATE_TEST_SUITE_P(Stages, ToldStage, testing::Values(1, 2, 4, 6));

// In stage 1 the eighth death calls for help, and everybody stands still. Whoever has just tried a new skill
// may finish it.
TEST_F(JourneyFight, HelpWaitsForTheSkillThatIsTried) {
    constexpr int kCounted = 1010103, kBowWave = 110001;
    party(50000, 1);
    FightScene* scene = enter(1);
    ASSERT_TRUE(scene);
    begin();
    std::vector<FighterObject*> enemies;
    objects.GetObjectList(enemies, FighterObject::eFighterCamp_Enemy);
    const auto counted = std::find_if(enemies.begin(), enemies.end(), [](const FighterObject* one) {
        return one->m_Prop.m_nTemplateId == kCounted;
    });
    ASSERT_NE(counted, enemies.end());
    FighterObject* lead = objects.getMainHero();
    // Put at place 1 by hand, with more than enough energy, so the click below is certain to be
    // accepted. The cast itself begins in the next frame.
    lead->m_Prop.m_vecSkill[1] = {SkillDataManager::m_pMySelf->GetSkillById(kBowWave), 1, false, 1};
    lead->SetEnergy(1000);
    lead->onClick(lead->GetObjectId(), 1);
    // The same enemy is reported eight times without being killed: deaths are counted by the kind
    // of enemy and not by the single one.
    for (int i = 0; i < 8; ++i)
        scene->DeadCallFun((*counted)->GetObjectId());
    // The eighth death has been reported, but the skill is still only noted. Even that must hold
    // back the stop.
    EXPECT_TRUE(lead->GetIsActive());
    frames();
    EXPECT_TRUE(lead->IsSkillCasting());
    for (int i = 0; i < 100 && lead->IsSkillCasting(); ++i)
        frames();
    EXPECT_TRUE(lead->GetIsActive());
    // The stop follows shortly after the skill has ended and not in the same frame.
    wait(0.6f);
    EXPECT_FALSE(lead->GetIsActive());
}

// In stage 4 nobody may act before a story has been told. Packages tell it at the start, on the way, or not
// at all.
TEST_F(JourneyFight, NobodyWaitsForAStoryThatWontCome) {
    constexpr int kAwaited = 19, kOther = 2, kPoint = 12;
    party(50000, 900);
    // Chosen already here, because the row to be changed is that of the current stage.
    journey().setJourneySingleId(4);
    auto* stage = const_cast<JourneySingleData*>(journey().getJourneySingleData());
    auto* event =
        const_cast<JourneyPointEvent*>(TDataManager<JourneyPointEvent>::m_pMySelf->GetDataByID(kPoint));
    ASSERT_TRUE(stage && event);
    // Copies of both shared rows, put back after the last case.
    const JourneySingleData usual = *stage;
    const JourneyPointEvent usualEvent = *event;
    // The kinds and stories belong together by their places: kind 1 is told at the start, 3 after
    // the victory. The last case has two kinds and one story, so the second kind has no partner. A
    // story can also hang on the point event, which is what atPoint sets.
    struct Case {
        const char* told;
        std::vector<int> kinds, stories;
        int atPoint;
        bool isHeld;
    };
    for (const Case& c :
         {Case{"never", {}, {}, kOther, false}, Case{"after the victory", {3}, {kAwaited}, kOther, false},
          Case{"at the start", {1}, {kAwaited}, kOther, true}, Case{"on the way", {}, {}, kAwaited, true},
          Case{"at the start, and one that is missing", {1, 1}, {kAwaited}, kOther, true}}) {
        stage->m_vecStoryKind = c.kinds;
        stage->m_vecStoryId = c.stories;
        stage->m_vecPointEvent = {{0, 160, kPoint}};
        event->m_nStoryId = c.atPoint;
        FightScene* scene = enter(4);
        ASSERT_TRUE(scene);
        // Asked directly after entering, before a tap can have ended the story.
        EXPECT_EQ(scene->holdsEverybody(), c.isHeld) << c.told;
        const auto isActing = [this] {
            return objects.getMainHero() && objects.getMainHero()->GetIsActive();
        };
        // Up to 30 seconds. Cases that aren't held must get there, too, as must those whose story
        // is tapped away.
        for (int i = 0; i < 60 && !isActing(); ++i) {
            listen();
            wait(0.5f);
        }
        EXPECT_TRUE(isActing()) << c.told;
    }
    *stage = usual;
    *event = usualEvent;
}

// In stage 19 two fight alone, and a friend takes the place of the one who falls. A package may lack either.
TEST_F(JourneyFight, NobodyWaitsForADuelThatHasNoEnd) {
    constexpr int kRoles[] = {1020909, 1020910, 1020912};  // whom all look at, his opponent, the friend
    // Waits the full 30 seconds without leaving early, so the answer shows where things have
    // settled and not a passing moment.
    const auto canAct = [this] {
        for (int i = 0; i < 60; ++i) {
            listen();
            wait(0.5f);
        }
        return objects.getMainHero() && objects.getMainHero()->GetIsActive();
    };
    // The first one, two or three of the roles are there. Alone, nobody has an opponent and all
    // may act. With two, the opponent's fall ends it. With three, the friend steps in after that
    // fall, and the duel lasts until the first one falls, too.
    for (size_t present : {1, 2, 3}) {
        party(50000, 1);
        journey().setJourneySingleId(4);
        // The row of stage 4 plays stage 19 and is put back at the end of each round.
        auto* stage = const_cast<JourneySingleData*>(journey().getJourneySingleData());
        ASSERT_TRUE(stage);
        const JourneySingleData usual = *stage;
        stage->m_nId = 19;  // the sample ends before it
        stage->m_vecStoryKind = {1};
        stage->m_vecStoryId = {39};
        FightScene* scene = enter(4);
        ASSERT_TRUE(scene);
        // Gives the enemies time to appear, since their template ids are then exchanged for those
        // of the roles.
        frames(10);
        std::vector<FighterObject*> enemies;
        objects.GetObjectList(enemies, FighterObject::eFighterCamp_Enemy);
        ASSERT_GE(enemies.size(), present);
        for (size_t i = 0; i < present; ++i)
            enemies[i]->m_Prop.m_nTemplateId = kRoles[i];
        EXPECT_EQ(canAct(), present == 1);
        if (present > 1) {
            // Only reported as dead, which is all the course of the duel depends on.
            scene->DeadCallFun(enemies[1]->GetObjectId());
            EXPECT_EQ(canAct(), present == 2);
        }
        if (present > 2) {
            EXPECT_TRUE(enemies[2]->GetIsActive());
            scene->DeadCallFun(enemies[0]->GetObjectId());
            EXPECT_TRUE(canAct());
        }
        *stage = usual;
    }
}

TEST_F(JourneyFight, ThePlayerFightsWithHisFingers) {
    party(50000, 1);
    localPlayer().SetPlayerLevel(2);  // fighting by itself has to be earned
    ASSERT_TRUE(enter(3));
    begin();
    FighterObject* lead = objects.getMainHero();
    const float start = lead->getPositionX();
    player.press({250, 250});
    player.move({400, 250});
    wait(1);
    player.release({400, 250});
    const float x = lead->getPositionX();
    EXPECT_GT(x, start + 50) << "the joystick begins where the finger lands";
    wait(1);
    // After the release he must stand at once, so a whole second doesn't move him.
    EXPECT_FLOAT_EQ(lead->getPositionX(), x);

    player.press({1045, 90});
    frames(9);
    EXPECT_TRUE(lead->IsInCommonAttack());
    player.release({1045, 90});

    // A companion's button comes with his energy and goes when it is spent.
    FighterObject* companion = objects.GetPlayerFighterById(102);
    const engine::Vec2 place{1084, 312};
    // The place is tapped while he has no energy yet, to see that nothing is there to react.
    player.tap(place);
    frames(3);
    EXPECT_FALSE(companion->m_bActiveSkillPending);
    companion->SetEnergy(100);
    wait(0.5f);
    const engine::Node* button = player.findVisible("HeroSkillButton");
    // The flash is a further child of the button, so it can be seen coming and going by their
    // number.
    const size_t parts = button->getChildrenCount();
    player.tap(place);
    frames(3);
    EXPECT_LT(companion->m_Prop.m_nEnergy, 100);
    EXPECT_GT(button->getChildrenCount(), parts);
    wait(1);
    EXPECT_EQ(button->getChildrenCount(), parts) << "a flash ends";

    // The button is named after the present state: the one for off switches on and is replaced by
    // the one for on.
    ASSERT_TRUE(player.tap("Button_autoOff"));
    EXPECT_TRUE(objects.GetIsAuto_Move());
    ASSERT_TRUE(player.tap("Button_autoOn"));
    EXPECT_FALSE(objects.GetIsAuto_Move());

    ASSERT_TRUE(player.tap("Button_pause"));
    const float time = currentBattle()->getSceneLogic()->getGoneTime();
    // A whole second passes outside, but the time of the battle has to stand still.
    wait(1);
    EXPECT_EQ(currentBattle()->getSceneLogic()->getGoneTime(), time);
}

TEST_F(JourneyFight, WhatASkillDoesCanBeReadWhereverItsButtonIs) {
    party(50000, 1);
    ASSERT_TRUE(enter(3));
    constexpr int kBowWave = 110001;
    // Two places near different edges of the screen, where the panel has to open in different
    // directions to fit.
    for (const engine::Vec2 place : {engine::Vec2(910, 59), engine::Vec2(1082, 227)}) {
        PlayerSkillBt* button = PlayerSkillBt::create(0.25f, 0.1f);
        button->setPosition(place);
        currentBattle()->AddUIChild(button);
        button->setSkillInfo(kBowWave, 1);
        // The panel is the child added last. The reference keeps it for the checks after it has
        // been hidden.
        const engine::Ref<engine::Node> panel = button->getChildren().back();
        button->showSkillInfoPanel();
        wait(0.3f);
        // Raised above its neighbours while the panel is open, and back to 0 afterwards.
        EXPECT_GT(button->getLocalZ(), 0);
        const engine::Size size = panel->getContentSize();
        // Both corners are taken to the screen's coordinates, which also covers any scaling of the
        // button.
        const engine::Vec2 from = panel->toWorld({}), to = panel->toWorld({size.width, size.height});
        EXPECT_TRUE(from.x >= 0 && from.y >= 0 && to.x <= 1136 && to.y <= 640) << to.x << ", " << to.y;
        button->hideSkillInfoPanel();
        wait(0.3f);
        EXPECT_FALSE(panel->isVisible());
        EXPECT_EQ(button->getLocalZ(), 0);
    }
}

TEST_F(JourneyFight, TheFightGoesOnAfterTheLastScriptedMoment) {
    party(50000, 900);
    journey().setMaxJourneyId(3, JourneyType::Normal);
    FightScene* scene = enter(3);
    ASSERT_TRUE(scene);
    begin();

    // Two bosses, one a little after the other.
    scene->bossEnter(1, nullptr);
    // Nine frames are 0.3 seconds at 30 a second. After the next wait the first boss has had 2.5
    // seconds and the second 2.2; half a second later the second has had 2.7 and is done. The end
    // of the first entrance alone mustn't let the fighters go.
    frames(9);
    scene->bossEnter(2, nullptr);
    wait(2.2f);
    EXPECT_FALSE(scene->IsSceneActivity()) << "the second one is still on his way";
    wait(0.5f);
    EXPECT_TRUE(scene->IsSceneActivity());

    // A story whose time comes when the fight has been decided doesn't begin it anew.
    bool isTold = false;
    // Due after one second. The fight is ended before that, and the story is still told but
    // doesn't make the scene active again.
    scene->AddStory(
        99999, [&isTold] { isTold = true; }, 1);
    scene->FightEnd(0, 0, false, nullptr);
    wait(1.5f);
    EXPECT_TRUE(isTold);
    EXPECT_FALSE(scene->IsSceneActivity());
}
