/*
 * Plays step-by-step guides over a small harbour window and checks which touches get through, when
 * a step ends and which guides count as passed. Clicks on widgets and requests sent both land in
 * g_said, so an expectation also fixes their order. GuideTest stores the guide table before
 * GuideSystem::Init, then opens the window with an event. The tests start a guide, tap at screen
 * positions, and let run() alternate event ticks with frames so that the guide can move on.
 */
#include <gmock/gmock.h>
#include <google/protobuf/message.h>

#include "Stage.h"
#include "engine/Config.h"
#include "engine/Director.h"
#include "engine/ListView.h"
#include "engine/Text.h"
#include "messages/Session.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "systems/EventIds.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "ui/GuideSystem.h"
#include "ui/GuideWindow.h"

using engine::Rect;
using engine::Vec2;
using testing::ElementsAre;

namespace {

std::vector<std::string> g_said;

// Has a button, and a list whose last row lies below its edge.
struct HarbourWindow : IWindow {
    HarbourWindow() : IWindow("HarbourWindow") { handle({{900, Opens}}); }
    void onLoad() override {
        for (const char* name : {"cast off", "row 1", "row 2", "row 3", "row 4"})
            bindClick(name, [name] {
                // The click is noted first and then reported through GuideNext, which is what
                // moves on a guide that waits for this widget.
                g_said.push_back(name);
                Screen::get().GuideNext();
            });
    }
};

// The button spans 200 to 350 by 100 to 160, so its middle is 275, 130, where the tests tap. Four
// rows of 100 need 400 in a list 250 high, which leaves row 4 out of sight at first.
const char kHarbour[] = R"({"root": {"size": [1136, 640], "touch": true, "children": [
    {"name": "cast off", "position": [200, 100], "size": [150, 60], "touch": true},
    {"class": "ListView", "name": "list", "position": [600, 200], "size": [300, 250], "touch": true, "children": [
        {"name": "row 1", "size": [300, 100], "touch": true}, {"name": "row 2", "size": [300, 100], "touch": true},
        {"name": "row 3", "size": [300, 100], "touch": true}, {"name": "row 4", "size": [300, 100], "touch": true}]}
]}})";

// The tests pass these types as numbers: STORY is 1, GOJOURNEY 2, HEROCALL 9, HEROCALLLATER 10 and
// HEROGOCAMP 11. Steps are keyed from "1" here, while GetCurrentGuidingStep counts from 0.
const char kGuides[] = R"({
    "GUIDE_TYPE_STORY": {"NextGuideType": 2, "SkipTriggerNextGuideType": 9, "CanSkip": true, "StepNum": 2,
        "SkipTriggerSkipGuideType": [2, 3, 30], "MustNotPassedGuideType": [40],
        "1": {"bClickAnyWhereToNext": true, "szDialogue": "Añchor", "rcDialogueRect": [{"x": 50, "y": 500, "w": 300}]},
        "2": {"szMaskTex": "ql_resource/image/guide/hole.png", "szDialogue": "",
              "rcHightLightRect": [{"x": 275, "y": 130, "w": 150, "h": 60}], "nAniId": "none"}},
    "GUIDE_TYPE_GOJOURNEY": {"StepNum": 2, "MustPassedGuideType": [1],
        "1": {"szMaskTex": "ql_resource/image/guide/hole.png", "szWidget": ["list", "row 4"]},
        "2": {"szMaskTex": "ql_resource/image/guide/hole.png", "szWidget": ["nowhere"]}},
    "GUIDE_TYPE_HEROCALL": {"StepNum": 1, "1": {"bClickAnyWhereToNext": true}},
    "GUIDE_TYPE_HEROCALLLATER": {"StepNum": 0},
    "GUIDE_TYPE_HEROGOCAMP": {"StepNum": 2000000000, "colMask": 4, "1": {"bClickAnyWhereToNext": true,
        "colMask": ["red", 1], "rcHightLightRect": [], "szDialogue": 7, "nSound": 1.5}},
    "GUIDE_TYPE_SIGN": 17,
    "GUIDE_TYPE_LIGHTHOUSE": {"StepNum": 1, "1": {}}
})";

struct GuideTest : Stage {
    VariableSystem settings;
    SoundSystem sounds;
    std::unique_ptr<GuideSystem> guides;

    GuideTest() {
        // StartGuide refuses everything while this is "0". The destructor sets it back because
        // Config is shared beyond this fixture.
        engine::Config::get().set(ConfigKey::kAllowGuide, "1");
        useSample();
        add<HarbourWindow>();
        add<GuideWindow>();
        layout("HarbourWindow", kHarbour);
        layout("GuideWindow", R"({"root": {"size": [1136, 640]}})", 10);
        package.file("ql_resource/guide/guidetable.json", kGuides);
        start();
        guides = std::make_unique<GuideSystem>();
        guides->Init();
        g_said.clear();
        setRequestSink([](const google::protobuf::Message& request, unsigned) {
            g_said.push_back(request.ShortDebugString());
        });
        events.PushEvent(900);
        run();
    }
    ~GuideTest() override {
        setRequestSink(nullptr);
        engine::Config::get().set(ConfigKey::kAllowGuide, "0");
    }
    void run(int count = 5) {
        for (int i = 0; i < count; ++i) {
            events.Tick();
            frames();
        }
    }
    // Frames pass between press and release, so the finger is seen resting on the screen before it
    // lifts.
    void tap(Vec2 position) {
        player.press(position);
        frames();
        player.release(position);
        run();
    }
    // Call this only while a dialogue is on the screen, since the found node is dereferenced at
    // once.
    std::string dialogue() {
        return dynamic_cast<engine::Text&>(*player.findVisible("guide/dialogue")).getString();
    }
    // Empties the list as it returns it, so each check sees only what happened since the one
    // before.
    std::vector<std::string> said() { return std::exchange(g_said, {}); }
};

}  // namespace

TEST_F(GuideTest, LeadsToTheWidgetAndLetsNothingElseBeTouched) {
    const Vec2 button(275, 130), elsewhere(750, 400);
    ASSERT_TRUE(guides->StartGuide(1));
    EXPECT_FALSE(guides->StartGuide(9)) << "one at a time";
    events.Tick();
    events.Tick();
    player.tap(button);  // the finger that has led here is still on the screen
    run();
    // In UTF-8 ñ is the two bytes C3 B1, so these two bytes are "A" and the first half of ñ: at
    // least two letters have been typed by now.
    EXPECT_EQ(dialogue().substr(0, 2), "A\xC3");
    tap(button);  // completes the text
    EXPECT_EQ(dialogue(), "Añchor");
    // Still step 0, which shows that the early tap did not count: had it completed the text, the
    // tap above would have moved on.
    EXPECT_EQ(guides->GetCurrentGuidingStep(), 0);
    // Step "1" lets a click anywhere move on, and the touch ends there: although it lies on the
    // button, "cast off" is not noted.
    tap(button);
    EXPECT_EQ(guides->GetCurrentGuidingStep(), 1);
    // This point lies on the list, whose row would have noted its name if the touch had come
    // through.
    tap(elsewhere);
    EXPECT_THAT(said(), ElementsAre());
    tap(button);
    EXPECT_THAT(said(), ElementsAre("cast off", "changedGuideData: 1"));
    EXPECT_EQ(guides->GetCurrentGuidingType(), 2) << "the next one begins at once";
}

TEST_F(GuideTest, TheHoleFollowsARowOfAList) {
    // Guide 2 demands that 1 is passed. Handing that in as known sends no request, as the empty
    // said() below confirms.
    guides->AssignUserGuideData({1});
    auto* list = dynamic_cast<engine::ListView*>(player.findVisible("list"));
    ASSERT_TRUE(guides->StartGuide(2));
    run();
    // The row was out of sight. Now it stands at the lower edge of the list, and the row above it is covered.
    tap({750, 350});
    // Scrolled to its end, the list has row 4 from 200 to 300 and row 3 from 300 to 400, so the
    // tap at 350 was on row 3.
    EXPECT_THAT(said(), ElementsAre());
    // A finger that drags inside the hole scrolls the list; the row comes back, and the hole stays with it.
    player.drag({750, 250}, {750, 290});
    run(40);
    EXPECT_EQ(list->getPercent(), 100);
    // Now the other way, beyond the end of the list. Neither drag may count as a click, though
    // both begin on row 4.
    player.drag({750, 250}, {750, 150});
    run(40);
    EXPECT_THAT(said(), ElementsAre());
    // 205 is just above the lower edge of row 4 at 200, so this hits only if row and hole are back
    // exactly where they stood.
    tap({750, 205});
    EXPECT_THAT(said(), ElementsAre("row 4"));

    // The next widget is not there: nobody has to wait for it.
    EXPECT_EQ(guides->GetCurrentGuidingStep(), 1);
    // With no widget to point at, nothing is held back: the tap reaches the button, and its
    // GuideNext ends the last step.
    tap({275, 130});
    EXPECT_THAT(said(), ElementsAre("cast off", "changedGuideData: 2"));
    EXPECT_FALSE(guides->IsGuiding());
    EXPECT_FALSE(WindowManager::m_pMySelf->IsWindowVisible("GuideWindow"));
}

TEST_F(GuideTest, GoesOnByWhatThePlayerDoesAndNotByNews) {
    ASSERT_TRUE(guides->StartGuide(1));
    const auto answer = [] {
        // While this object lives, GuideNext counts as coming from the answer to the last request.
        // After a poll it leaves the step at 0, after sendQuietly it moves on.
        const AnswerTo answered(lastRequest());
        Screen::get().GuideNext();
    };
    poll(CS21003());
    answer();
    EXPECT_EQ(guides->GetCurrentGuidingStep(), 0);
    sendQuietly(CS21003());
    answer();
    EXPECT_EQ(guides->GetCurrentGuidingStep(), 1);
    EXPECT_EQ(logged("guide_test.cpp moves on"), 1);  // the log names who it was
}

TEST_F(GuideTest, CanBeSkippedAfterAWhile) {
    guides->StartGuide(1);
    // The skip button comes somewhere between 230 and 250 rounds after the start.
    run(230);
    EXPECT_FALSE(isVisible("guide/skip"));
    run(20);
    player.tap("guide/skip");
    run();
    // Skipping passes the guide itself and those in its SkipTriggerSkipGuideType: 2, 3 and 30. No
    // request names 3, yet it counts as passed on this device.
    EXPECT_THAT(said(), ElementsAre("changedGuideData: 1", "changedGuideData: 2", "changedGuideData: 30"));
    EXPECT_TRUE(guides->IsThisGuidePassed(3));
    // A skipped guide leads to SkipTriggerNextGuideType, 9, and not to NextGuideType, 2.
    EXPECT_EQ(guides->GetCurrentGuidingType(), 9);
    // The event skips at once, without the wait for the button and although guide 9 has no
    // CanSkip.
    events.PushEvent(EventId::kJumpOverGuide);
    run();
    EXPECT_FALSE(guides->IsGuiding());
    EXPECT_TRUE(guides->IsThisGuidePassed(9));
}

TEST_F(GuideTest, SomeCannotStart) {
    EXPECT_FALSE(guides->StartGuide(2)) << "1 comes before it";
    EXPECT_FALSE(guides->StartGuide(10)) << "without steps";
    for (int type : {17, 76, -1, 5000})
        EXPECT_FALSE(guides->StartGuide(type)) << type;
    guides->SetThisGuidePassed(40);
    EXPECT_FALSE(guides->StartGuide(1)) << "40 is against it";
    // Guide 9 has a step and no conditions, so only having been passed can stop it.
    guides->SetThisGuidePassed(9);
    EXPECT_FALSE(guides->StartGuide(9)) << "passed";
    engine::Config::get().set(ConfigKey::kAllowGuide, "0");
    EXPECT_FALSE(guides->StartGuide(11));
    engine::Config::get().set(ConfigKey::kAllowGuide, "1");
    EXPECT_TRUE(guides->StartGuide(11)) << "values of a wrong kind don't matter";
    // StepNum claims two billion, but only step "1" is there: the entries found decide, not the
    // number.
    EXPECT_EQ(guides->GetGuideData(11)->steps.size(), 1u);
    run();
    tap({10, 10});
    EXPECT_TRUE(guides->IsThisGuidePassed(11));
    EXPECT_FALSE(guides->IsGuiding());

    guides->parseGuideData("{\"GUIDE_TYPE_STORY\": ");
    EXPECT_EQ(logged("parseGuideDataError"), 1);
}

// What a player has passed, on this device and on the server.
TEST_F(GuideTest, RemembersWhatWasPassed) {
    for (int type : {5, 8, 20, 65, 127, 128, -1})
        guides->SetThisGuidePassed(type);
    // 5 is remembered without a request, 65 is not remembered at all, and 128 and -1 lie outside
    // what is sent, while 127 still goes.
    EXPECT_THAT(said(), ElementsAre("changedGuideData: 8", "changedGuideData: 20", "changedGuideData: 127"));
    EXPECT_TRUE(guides->IsThisGuidePassed(5));
    EXPECT_FALSE(guides->IsThisGuidePassed(65));

    // The list from the server lacks 20 and 127, so both are sent again, this time in a single
    // request.
    guides->AssignUserGuideData({8, 30, 65, 700, -3});
    EXPECT_THAT(said(), ElementsAre("changedGuideData: 20 changedGuideData: 127"));
    std::vector<int> passed;
    // The range begins below -3 and ends above 700 to show that neither was kept. 5 and 8, set
    // above, no longer count either.
    for (int type = -5; type < 800; ++type)
        if (guides->IsThisGuidePassed(type)) passed.push_back(type);
    EXPECT_THAT(passed, ElementsAre(20, 30, 127));
}
