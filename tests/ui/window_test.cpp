/*
 * Drives windows by events and checks their life from loading to closing. Letter records what
 * happens to it in a static list, and its handler table ties an event to a moment: open, load
 * without showing, or act just while open. WindowTest writes the layout, adds Letter and starts
 * the stage, in that order. Further tests put several windows side by side: full screens that
 * replace one another, clashing names and a long run of mixed calls.
 */
#include "ui/IWindow.h"

#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Actions.h"
#include "engine/Layout.h"
#include "engine/Text.h"
#include "messages/Rankings.pb.h"
#include "systems/Requests.h"
#include "tables/WindowTables.h"

using testing::ElementsAre;

namespace {

// Other windows below give these events other meanings: Field opens on kRefresh, Ruin on kPrepare.
constexpr int kShow = 1001, kClose = 1002, kRefresh = 1003, kPrepare = 1004;

// The inner panel grows from scale 0 to 1 in 0.28 s. It is 600 x 400 and centred on (568, 320), so
// the close button at (300, 50) in it lies at (568, 170) on screen. The picture's opacity of 100
// matters to the fading test.
const char* const kLayout = R"({
    "animations": {"Animation0": {}},
    "root": {"class": "Panel", "name": "shade", "size": [1136, 640], "touch": true, "children": [
        {"class": "Panel", "name": "root", "size": [600, 400], "position": [568, 320], "anchor": [0.5, 0.5],
         "touch": true, "animations": {"Animation0": {"scale": [[0, 0, 0], [0.28, 1, 1]]}}, "children": [
            {"class": "Text", "name": "title", "position": [300, 350], "text": "?"},
            {"class": "ImageView", "name": "picture", "position": [300, 250], "opacity": 100},
            {"class": "Button", "name": "close", "position": [300, 50], "size": [150, 50], "touch": true}]}]}})";

// Writes down what happens to it.
struct Letter : IWindow {
    static inline std::vector<std::string> said;
    static inline Letter* last = nullptr;

    explicit Letter(const std::string& name = "Letter") : IWindow(name) {
        last = this;
        handle({{kShow, Opens,
                 [this](const Params& params) {
                     said.push_back("show " + params.text(0));
                     setText("title", params.text(0));
                 }},
                {kClose, WhileOpen, [this] { BackInDestory(); }},
                {kRefresh, WhileOpen, [] { said.push_back("refresh"); }},
                {kPrepare, Loads}});
    }
    // Widgets are built anew when a closed window loads again, so the click is bound here and not
    // in the constructor.
    void onLoad() override {
        said.push_back("load");
        bindClick("close", [this] { Destroy(); });
    }
    void onClose() override { said.push_back("close"); }

    using IWindow::after;
    using IWindow::countDown;
    using IWindow::showCountdown;
};

struct WindowTest : Stage {
    // The record is static and would otherwise carry over from the test before.
    WindowTest() {
        Letter::said.clear();
        layout("Letter", kLayout, 7);
    }
    void start() {
        add<Letter>();
        Stage::start();
    }
    // Hands over the record and empties it, so a check sees just what came since the last one.
    std::vector<std::string> said() { return std::exchange(Letter::said, {}); }
};

}  // namespace

TEST_F(WindowTest, EventsOpenFillAndCloseIt) {
    start();
    UISystem::PushEvent(kRefresh);
    UISystem::PushEvent(kClose);
    EXPECT_THAT(said(), ElementsAre());

    // Loads without showing, so the kShow after it adds no second "load".
    UISystem::PushEvent(kPrepare);
    EXPECT_THAT(said(), ElementsAre("load"));
    EXPECT_FALSE(isVisible("shade"));
    UISystem::PushEvent(kShow, 5);
    EXPECT_THAT(said(), ElementsAre("show 5"));
    EXPECT_TRUE(isVisible("shade"));
    EXPECT_EQ(ui->GetUILayer()->getChildren()[0]->getLocalZ(), 7);
    UISystem::PushEvent(kShow, "again");
    UISystem::PushEvent(kRefresh);
    EXPECT_THAT(said(), ElementsAre("show again", "refresh"));
    // Lets the 0.28 s of growing finish, so that the button has its full size and place when it is
    // tapped.
    wait(0.4f);

    player.tap("close");
    EXPECT_THAT(said(), ElementsAre("close"));
    EXPECT_FALSE(Letter::last->IsLoad());
    EXPECT_EQ(ui->GetUILayer()->getChildrenCount(), 0u);
    Letter::last->Destroy();
    EXPECT_THAT(said(), ElementsAre());
    UISystem::PushEvent(kShow, "new");
    EXPECT_EQ(Letter::last->find<engine::Text>("title")->getString(), "new");

    ui->stopUIEvent();
    UISystem::PushEvent(kRefresh);
    EXPECT_THAT(said(), ElementsAre("load", "show new"));
}

TEST_F(WindowTest, ShrinksAwayAndComesBackWhenItIsCalledMeanwhile) {
    start();
    UISystem::PushEvent(kShow, 1);
    UISystem::PushEvent(kClose);
    frames(4);
    EXPECT_LT(player.find("root")->getScale(), 0.99f);
    said();
    player.tap("close");  // a mask keeps touches away
    UISystem::PushEvent(kClose);
    EXPECT_THAT(said(), ElementsAre());
    // The shrinking window is first closed for good and then loaded afresh, hence "close" before
    // "load". The second of waiting shows that the old shrinking does not take the new opening
    // with it.
    UISystem::PushEvent(kShow, 2);
    EXPECT_THAT(said(), ElementsAre("close", "load", "show 2"));
    wait(1);
    EXPECT_TRUE(isVisible("title"));
    EXPECT_EQ(player.find("root")->getScale(), 1);

    UISystem::PushEvent(kClose);
    wait(0.35f);
    EXPECT_THAT(said(), ElementsAre("close"));
    EXPECT_FALSE(Letter::last->IsLoad());
}

TEST_F(WindowTest, OpensFromAScrambledLayout) {
    std::string layout = engine::layout::toBinary(kLayout, "Letter");
    // The layout is turned into binary and then XORed, so loading has to undo the XOR first.
    DBSystem::XORBuffer(DBSystem::GetEncryptionKey(), layout);
    package.file("ui/Letter.LayoutJson", layout);
    tables.RegisterUILayoutDataManager(std::make_unique<UILayoutDataManager>(false, true, "Letter", false));
    start();
    UISystem::PushEvent(kShow, "secret");
    ASSERT_TRUE(isVisible("title"));
    EXPECT_EQ(Letter::last->find<engine::Text>("title")->getString(), "secret");
}

TEST_F(WindowTest, FadesEachWidgetToItsOwnOpacity) {
    start();
    UISystem::PushEvent(kShow, 1);
    // A fade aims at the opacity from the layout: the picture ends at 100 and the title at 255,
    // which makes about 127 halfway.
    Letter::last->Fadein(0.5f);
    engine::Node *picture = player.find("picture"), *title = player.find("title");
    EXPECT_EQ(picture->getOpacity(), 0);
    wait(0.25f);
    EXPECT_NEAR(title->getOpacity(), 127, 20);
    EXPECT_TRUE(Letter::last->IsFadein());
    wait(0.5f);
    EXPECT_EQ(picture->getOpacity(), 100);
    EXPECT_EQ(title->getOpacity(), 255);

    // A window that fades out stops counting as visible at once, but stays loaded until the fade
    // is over.
    Letter::last->Fadeout(0.2f);
    EXPECT_FALSE(Letter::last->IsVisible());
    frames(3);
    EXPECT_TRUE(Letter::last->IsLoad());
    frames(10);
    EXPECT_FALSE(Letter::last->IsLoad());

    UISystem::PushEvent(kShow, 1);
    Letter::last->Fadeout(0);
    frames();
    EXPECT_FALSE(Letter::last->IsLoad());
}

TEST_F(WindowTest, WhatItPlansEndsWithIt) {
    start();
    UISystem::PushEvent(kShow, 1);
    said();
    Letter::last->after(0.2f, [] { Letter::said.push_back("later"); });
    Letter::last->showCountdown("title", Countdown(62000), "mm:ss", [] { Letter::said.push_back("over"); });
    // 62000 ms is 01:02. After 1.1 s there are 60.9 s left, and the fraction is dropped: 01:00.
    EXPECT_EQ(Letter::last->find<engine::Text>("title")->getString(), "01:02");
    wait(1.1f);
    EXPECT_EQ(Letter::last->find<engine::Text>("title")->getString(), "01:00");

    // The window is filled in again and again with a time that is over.
    Countdown over(0);
    for (int i = 0; i < 3; ++i) {
        Letter::last->showCountdown("title", over, "mm:ss", [] { Letter::said.push_back("over"); });
        frames(2);
    }
    EXPECT_THAT(said(), ElementsAre("later", "over"));

    // Both would fire within the 0.5 s waited below. Closing must drop them, and opening the same
    // window again must not revive them.
    Letter::last->after(0.2f, [] { Letter::said.push_back("never"); });
    Letter::last->countDown(
        "x", Countdown(100), [](int) {}, [] { Letter::said.push_back("never"); });
    Letter::last->Destroy();
    UISystem::PushEvent(kShow, 1);
    wait(0.5f);
    EXPECT_THAT(said(), ElementsAre("close", "load", "show 1"));
}

TEST_F(WindowTest, MissingNamesAreNamedOnceAndHarmNobody) {
    start();
    UISystem::PushEvent(kShow, 1);
    Letter& letter = *Letter::last;
    // The second round repeats the same calls, and "subtitle" is asked for by two methods; still a
    // name is logged once.
    for (int i = 0; i < 2; ++i) {
        letter.setText("subtitle", "x");
        letter.setShown("subtitle", true);
        letter.setPercent("title", 50);
        letter.part("row").bindClick("ok", [] {});
    }
    EXPECT_EQ(logged("\"subtitle\" is missing in Letter (ui/Letter.LayoutJson)"), 1);
    EXPECT_EQ(logged("\"title\" is of another kind than the code expects in Letter (ui/Letter.LayoutJson)"),
              1);
    EXPECT_EQ(logged("\"ok\" is missing in Letter"), 1);
    EXPECT_FALSE(isVisible("subtitle"));
    EXPECT_EQ(letter.find<engine::Text>("title")->getString(), "1");
}

TEST_F(WindowTest, AmountsAreShownInWhateverTheLayoutWritesThemWith) {
    package.file("ui/Letter.LayoutJson", R"({"root": {"name": "purse", "children": [
        {"class": "BitmapText", "name": "diamonds"},
        {"name": "gold", "children": [{"class": "Text", "name": "gold", "size": [60, 30], "fontSize": 30}]},
        {"name": "energy"}]}})");
    start();
    UISystem::PushEvent(kPrepare);
    const Letter& letter = *Letter::last;
    // "gold" is a plain node with a text of the same name inside, and that text has to be found.
    // "energy" holds no text and "tickets" is not in the layout; either is logged once for two
    // calls.
    for (const char* name : {"diamonds", "gold", "energy", "tickets", "energy", "tickets"})
        letter.setFittingText(name, "1234567890");
    EXPECT_EQ(letter.find<engine::BitmapText>("diamonds")->getString(), "1234567890");
    EXPECT_EQ(letter.find<engine::Text>("gold")->getString(), "1234567890");
    EXPECT_LT(letter.find<engine::Text>("gold")->getFontSize(), 30);
    EXPECT_EQ(logged("\"energy\""), 1);
    EXPECT_EQ(logged("\"tickets\""), 1);
    EXPECT_EQ(logged("\"diamonds\""), 0);
}

namespace {

struct Screen : IWindow {
    // Filling the screen is what makes these windows take turns: opening one closes the one that
    // is open.
    explicit Screen(const std::string& name, int event) : IWindow(name) {
        fillScreen();
        handle({{event, Opens}});
    }
};
struct Town : Screen {
    Town() : Screen("Town", kShow) {}
};
struct Field : Screen {
    Field() : Screen("Field", kRefresh) {}
    // The way back opens the town again, even while it is what closes this window.
    void onClose() override { PushEvent(kShow); }
};
struct Ruin : Screen {
    Ruin() : Screen("Ruin", kPrepare) {}
};
struct Twin : IWindow {
    Twin() : IWindow("Town") {
        handle({{kShow, Opens, [] { ADD_FAILURE() << "the second of a name"; }}});
    }
};
struct Unused : IWindow {
    Unused() : IWindow("Unused") {
        handle({{kShow, Opens, [] { ADD_FAILURE() << "not to be created"; }}});
    }
};
struct Homeless : IWindow {
    Homeless() : IWindow("Homeless") {
        handle({{kShow, Opens, [] { ADD_FAILURE() << "has no layout"; }}});
    }
};

}  // namespace

TEST_F(Stage, ScreensTakeTurns) {
    layout("Town", kLayout);
    layout("Field", kLayout);
    add<Town>();
    add<Field>();
    add<Ruin>();
    start();
    WindowManager& manager = *WindowManager::m_pMySelf;
    UISystem::PushEvent(kShow);
    UISystem::PushEvent(kRefresh);
    EXPECT_FALSE(manager.IsWindowVisible("Town"));
    EXPECT_TRUE(manager.IsWindowVisible("Field"));
    // Opening the town closes the field, whose onClose pushes kShow again in the middle of that.
    // The town must still be built once, hence the single child in the layer.
    UISystem::PushEvent(kShow);
    EXPECT_TRUE(manager.IsWindowVisible("Town"));
    EXPECT_FALSE(manager.IsWindowVisible("Field"));
    EXPECT_EQ(ui->GetUILayer()->getChildrenCount(), 1u);

    // One that cannot open closes nothing.
    UISystem::PushEvent(kPrepare);
    EXPECT_TRUE(manager.IsWindowVisible("Town"));

    // Hiding the field pushes kShow as well, yet no window may be left open.
    UISystem::PushEvent(kRefresh);
    manager.HideAllWindow();
    EXPECT_EQ(ui->GetUILayer()->getChildrenCount(), 0u);
}

namespace {

// Opens on the event that is a refresh for Letter and closes itself 0.1 s later. Its onClose asks
// for loading while it is still closing, itself included.
struct First : Letter {
    First() : Letter("First") {
        handle({{kRefresh, Opens, [this] { after(0.1f, [this] { Destroy(); }); }}});
    }
    void onClose() override { PushEvent(kPrepare); }  // which loads all of them
};
struct Second : Letter {
    Second() : Letter("Second") {}
    void onLoad() override {
        bindClick("close", [] { UISystem::PushEvent(kClose); });
    }
    void onTick() override { setText("title", "still there"); }
};

}  // namespace

// Whatever happens to windows in whatever order, each has its widgets once, or none.
TEST_F(Stage, WindowsComeAndGoInAnyOrder) {
    for (const char* name : {"First", "Second", "Letter"})
        layout(name, kLayout);
    add<First>();
    add<Second>();
    add<Letter>();
    start();
    WindowManager& manager = *WindowManager::m_pMySelf;
    // The fixed seed makes a failing round repeatable. The unsigned product wraps around, and
    // dividing by 65536 takes the upper bits, since the low bits of such a generator repeat after
    // short periods.
    unsigned random = 1;
    auto next = [&random](unsigned count) { return (random = random * 1103515245 + 12345) / 65536 % count; };
    for (int i = 0; i < 1500; ++i) {
        IWindow& window = *manager.GetWindowByIndex(next(3));
        switch (next(9)) {
            case 0:
                UISystem::PushEvent(kShow, i);
                break;
            case 1:
                UISystem::PushEvent(kClose);
                break;
            case 2:
                UISystem::PushEvent(kRefresh);
                break;
            case 3:
                UISystem::PushEvent(kPrepare);
                break;
            case 4:
                window.Destroy();
                break;
            case 5:
                window.BackInDestory();
                break;
            case 6:
                window.Fadein(0.1f);
                break;
            case 7:
                window.Fadeout(0.1f);
                break;
            case 8:
                // The close button on screen: 568 - 300 + 300 and 320 - 200 + 50.
                player.tap(engine::Vec2(568, 170));
                break;
        }
        frames(int(next(6)));
        size_t loaded = 0;
        for (unsigned k = 0; k < 3; ++k) {
            IWindow* each = manager.GetWindowByIndex(k);
            loaded += each->IsLoad();
            // A window is loaded exactly when it has a root node, and the layer holds one child
            // for each loaded window. A leftover root or a double load would break one of these
            // two checks.
            ASSERT_EQ(each->IsLoad(), each->GetRootNode() != nullptr) << i;
        }
        ASSERT_EQ(ui->GetUILayer()->getChildrenCount(), loaded) << i;
    }
}

TEST_F(Stage, WindowsWithoutARowOrLayoutStayClosed) {
    layout("Town", kLayout);
    layout("Unused", kLayout, 0, false);
    add<Town>();
    add<Twin>();
    add<Unused>();
    add<Homeless>();
    start();
    EXPECT_EQ(logged("Homeless has no row in the table of windows"), 1);
    EXPECT_EQ(logged("two windows called Town"), 1);
    UISystem::PushEvent(kShow);
    WindowManager& manager = *WindowManager::m_pMySelf;
    // The twin and the window switched off in its row are left out, while the one without a row is
    // kept but cannot open. Homeless has index 0 although it was added last, so the order of
    // adding does not decide.
    EXPECT_EQ(manager.GetWindowCount(), 2u);
    EXPECT_EQ(manager.GetWindowByIndex(0)->GetWindowName(), "Homeless");
    EXPECT_EQ(manager.GetWindowByIndex(2), nullptr);
    EXPECT_TRUE(manager.IsWindowVisible("Town"));
    EXPECT_FALSE(manager.IsWindowVisible("Homeless"));
    EXPECT_FALSE(manager.IsWindowVisible("Nobody"));
}

TEST_F(WindowTest, WaitsForTheAnswerToItsRequest) {
    start();
    setRequestSink([](const google::protobuf::Message&, unsigned) {});
    UISystem::PushEvent(kShow, 1);
    Letter& letter = *Letter::last;
    // waitForReply names no request: it ties itself to the one just sent, so the sending has to
    // come first.
    auto ask = [&letter] {
        send(CS23301());
        letter.waitForReply([] { Letter::said.push_back("refused"); });
    };
    said();

    ask();
    endRequest(CS23303::PB_PackRetType, true);  // another one's
    EXPECT_TRUE(letter.isWaiting());
    endRequest(CS23301::PB_PackRetType, true);
    EXPECT_FALSE(letter.isWaiting());
    EXPECT_THAT(said(), ElementsAre());

    ask();
    endRequest(CS23301::PB_PackRetType, false);
    EXPECT_FALSE(letter.isWaiting());
    EXPECT_THAT(said(), ElementsAre("refused"));

    // What it asked for before it was closed means nothing to the next opening.
    ask();
    letter.Destroy();
    UISystem::PushEvent(kShow, 2);
    said();
    // Two requests of one type are now under way, and answers are matched in the order of sending.
    // The refusal belongs to the closed opening and is ignored; the second answer ends the
    // waiting.
    ask();
    endRequest(CS23301::PB_PackRetType, false);
    EXPECT_TRUE(letter.isWaiting());
    endRequest(CS23301::PB_PackRetType, true);
    EXPECT_FALSE(letter.isWaiting());
    EXPECT_THAT(said(), ElementsAre());
    setRequestSink(nullptr);
}
