/*
 * Runs widgets, lists and actions in a real scene and reads back what the nodes show. The fixture
 * holds the driver that advances time in steps of 1/30 s, the scene that nodes are hung into, and
 * a vector where callbacks leave words. A test builds nodes in code, lets frames pass or taps,
 * then compares text, size, position or the order of those words.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Config.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Renderer.h"
#include "tests/TestPaths.h"
#include "ui/DynamicLabel.h"
#include "ui/EffectActions.h"
#include "ui/FitText.h"
#include "ui/GrowingList.h"
#include "ui/LineEffects.h"
#include "ui/LongPressButton.h"
#include "ui/Pentagon.h"
#include "ui/Tabs.h"
#include "ui/TemplateList.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

struct WidgetsTest : testing::Test {
    Driver player{1.0f / 30};
    Node* scene = Director::get().getScene();
    std::vector<std::string> said;

    WidgetsTest() { Config::get().set("FPS", "30"); }

    template <class T>
    T* show(T* node) {
        scene->addChild(node);
        return node;
    }
    Widget* named(Widget* widget, const std::string& name, Node* parent) {
        widget->setName(name);
        parent->addChild(widget);
        return widget;
    }
    std::function<void()> say(const std::string& text) {
        return [this, text] { said.push_back(text); };
    }
};

}  // namespace

TEST_F(WidgetsTest, LabelsCount) {
    auto* layoutText = Text::create("old", "", 30);
    layoutText->setName("damage");
    layoutText->setPosition(300, 200);
    show(layoutText);
    DynamicLabel* label = DynamicLabel::createRepleace(layoutText, true);
    EXPECT_EQ(player.findVisible("damage"), label);
    EXPECT_EQ(label->getFontSize(), 30);

    std::vector<float> shares;
    // The count waits for begin: five frames later the text still shows 10. The first %d takes the
    // number, the second stays as it is.
    label->setString(
        10, 40, 0.1f, "%d of %d", [&](float share) { shares.push_back(share); }, say("end"));
    player.frames(5);
    EXPECT_EQ(label->getString(), "10 of %d");
    label->begin();
    player.frames(5);
    EXPECT_EQ(label->getString(), "40 of %d");
    // 0.1 s is three frames: 10, 20, 30, 40. A share is the number over its goal, 20/40 = 0.5 and
    // 30/40 = 0.75; the last step is told by the end callback instead.
    EXPECT_THAT(shares, ElementsAre(FloatNear(0.5f, 0.01f), FloatNear(0.75f, 0.01f)));
    label->begin();
    player.frames(3);
    EXPECT_THAT(said, ElementsAre("end"));

    // The end of one count may begin the next; counts without way or time end in one frame.
    label->setString(5, 5, 0, "", nullptr, [&] {
        // This replaces the label's callbacks from within one of them. Of the two frames below,
        // the count from 5 to 5 takes one and this one the other.
        label->setString(0, -3, 0, "", nullptr, say("second"));
        label->begin();
    });
    label->begin();
    player.frames(2);
    EXPECT_EQ(label->getString(), "-3");
    EXPECT_EQ(said.back(), "second");

    // 16777217 is 2^24 + 1, the first whole number that a float cannot hold, and 2147483647 is the
    // largest int; both must be reached exactly.
    for (int damage : {16777217, 2147483647}) {
        label->setString(0, damage, 0.1f);
        label->begin();
        player.frames(5);
        EXPECT_EQ(label->getString(), std::to_string(damage));
    }
}

TEST_F(WidgetsTest, BarsFillSeveralTimes) {
    std::vector<int> starts;
    int finished = 0;
    // A fill starts at the first number over the second: 50 of 100 is 50 %, and 75 % a quarter of
    // a second later. The entry of zeros still gets its start call and counts as one of the four.
    auto* bar = show(MutiDynamicIncBar::create(
        {{50, 100, 0}, {0, 100, 0}, {0, 0, 0}, {10, 40, 0}}, 1, [&](int i) { starts.push_back(i); },
        [&](int count) { finished = count; }));
    bar->next();
    player.wait(0.25f);
    EXPECT_NEAR(bar->getPercent(), 75, 5);
    player.wait(3);
    EXPECT_THAT(starts, ElementsAre(0, 1, 2, 3));
    EXPECT_EQ(finished, 4);
    EXPECT_EQ(bar->getPercent(), 100);
}

TEST_F(WidgetsTest, ButtonsKnowHowLongTheyArePressed) {
    auto* old = Button::create();
    old->setContentSize({100, 100});
    old->setPosition(200, 200);
    show(old);
    // A press turns long after 0.3 s and ticks at steps of 0.1 s from then on. Held for 0.5 s it
    // tells one tick, at 0.4 s, before the release.
    auto* button = LongPressButton::repleaceCreate(old, 0.3f, 0.1f);
    EXPECT_EQ(old->getParent(), nullptr);
    auto tell = [this](const char* text) { return [this, text](LongPressButton*) { said.push_back(text); }; };
    button->setBeginPress(tell("begin"));
    button->setLongPressTrigger(tell("long"));
    button->setPressTickEvent(tell("tick"));
    button->setShortEndPress(tell("short end"));
    button->setLongEndPress(tell("long end"));
    button->setCancelPress(tell("cancel"));
    auto press = [&](float seconds, Vec2 end) {
        player.press({200, 200});
        player.wait(seconds);
        player.move(end);
        player.release(end);
        return std::exchange(said, {});
    };
    EXPECT_THAT(press(0.2f, {200, 200}), ElementsAre("begin", "short end"));
    EXPECT_THAT(press(0.5f, {200, 200}), ElementsAre("begin", "long", "tick", "long end"));
    EXPECT_TRUE(button->hasTriggerLongPress());
    EXPECT_THAT(press(0.2f, {500, 500}), ElementsAre("begin", "cancel"));
    EXPECT_FALSE(button->hasTriggerLongPress());

    player.press({200, 200});
    // Keeps the button alive while it has no parent. Leaving the scene ends the press silently: a
    // second later neither a long press nor a cancel has been told.
    Ref<Node> kept(button);
    button->removeFromParent();
    scene->addChild(button);
    player.wait(1);
    EXPECT_THAT(said, ElementsAre("begin"));
}

TEST_F(WidgetsTest, ListsFillFromTemplates) {
    auto* window = show(Panel::create());
    auto* list = ListView::create();
    list->setContentSize({200, 100});
    named(list, "list", window);
    auto* row = Panel::create();
    row->setContentSize({200, 40});
    named(row, "row", list);
    named(Text::create("?"), "title", row);
    auto* head = Panel::create();
    head->setContentSize({200, 20});
    named(head, "head", window);

    TemplateList rows(Form(window), "list", {"row", "head"});
    EXPECT_EQ(rows.count(), 0);
    auto fill = [&](int count) {
        rows.fill(count, [&](const Form& form, int i) {
            form.setText("title", i);
            form.bindClick("row", say("tapped " + std::to_string(i)));
        });
    };
    fill(10);
    EXPECT_EQ(rows.row(9).find<Text>("title")->getString(), "9");
    // Two more rows of 40 add 80 below the old end, so keeping the view means an inner y of -80.
    // Row 8 then spans 40 to 80 within the list and can be tapped.
    list->jumpToBottom();
    fill(12);  // what was at the bottom stays in view
    player.frames();
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, -80);
    player.tap(rows.row(8).find("row")->toWorld({100, 20}));
    EXPECT_THAT(said, ElementsAre("tapped 8"));
    fill(1);
    EXPECT_FLOAT_EQ(list->getInnerPosition().y, 0);

    rows.clear();
    // The argument is an index into the template names, so 1 is "head". An index out of range adds
    // no row and gives back a form that can still be written to.
    EXPECT_EQ(rows.add(1).widget()->getName(), "head");
    rows.add(7).setText("title", "no such template");
    EXPECT_EQ(rows.count(), 1);

    // The rows object outlives its window; filling it then has no effect.
    window->removeFromParent();
    player.frames();
    fill(3);
    EXPECT_EQ(rows.count(), 0);
}

TEST_F(WidgetsTest, AListTakesThePlaceOfAPlainScrollingView) {
    auto* window = show(Panel::create());
    auto* view = ScrollView::create();
    view->setContentSize({200, 100});
    view->setPosition(30, 40);
    named(view, "view", window);
    named(Panel::create(), "row", view)->setContentSize({200, 40});

    TemplateList rows(Form(window), "view", {"row"});
    rows.fill(3, [](const Form&, int) {});
    player.frames();
    EXPECT_EQ(rows.count(), 3);
    // Three rows of 40 make 120, and the inner height is 20 more. The first row hangs at the top
    // edge, 40 + 100 - 40 = 100, so the list has taken over the position of the view.
    EXPECT_EQ(rows.list()->getInnerSize().height, 140);
    EXPECT_EQ(rows.row(0).widget()->toWorld({}), Vec2(30, 100));
}

TEST_F(WidgetsTest, WhatStandsInARowMayHoldTheNext) {
    // In the second round an image hangs inside the one before it, so moving one moves those
    // behind it. The places on screen must come out the same.
    for (bool isChain : {false, true}) {
        Node* holder = show(Panel::create());
        holder->setContentSize({200, 40});
        std::vector<Widget*> row;
        for (float width : {20, 30, 40}) {
            row.push_back(named(ImageView::create(), "", isChain && !row.empty() ? row.back() : holder));
            row.back()->setContentSize({width, 10});
        }
        placeInRow(row, 5);
        std::vector<float> places;
        for (const Widget* widget : row)
            places.push_back(widget->toWorld({}).x);
        // 20 + 30 + 40 and two gaps of 5 make 100, centred in 200: the row starts at 50, then 50 +
        // 20 + 5 = 75 and 75 + 30 + 5 = 110.
        EXPECT_THAT(places, ElementsAre(50, 75, 110));
    }
}

// A server may send thousands: nobody waits for the rows that he doesn't see.
TEST_F(WidgetsTest, LongListsGrowWithTheirReader) {
    auto* window = show(Panel::create());
    auto* list = ListView::create();
    list->setContentSize({200, 100});
    named(list, "list", window);
    auto* row = Panel::create();
    row->setContentSize({200, 40});
    named(row, "row", list);
    const TemplateList rows(Form(window), "list", {"row"});
    // The object is const, so a copy does the filling. Copies share the list: the count is read
    // through the original.
    TemplateList(rows).fill(5000, [](const Form&, int) {});
    EXPECT_EQ(rows.count(), 300);

    std::vector<int> seen;
    GrowingList growing(rows, {50, 5, 1});
    growing.clear();
    growing.fill(2000, [&seen](const Form&, int i) { seen.push_back(i); });
    // Fifty rows come at once and more follow over the frames, up to 300 while the reader stays at
    // the top. Scrolling to the bottom asks for a few more.
    EXPECT_EQ(rows.count(), 50);
    const auto read = [&] { player.frames(500); };
    read();
    EXPECT_EQ(rows.count(), 300);
    list->jumpToBottom();
    read();
    EXPECT_GT(rows.count(), 300);
    EXPECT_LT(rows.count(), 330);
    for (int i = 0; i < int(seen.size()); ++i)
        ASSERT_EQ(seen[size_t(i)], i);

    // Something in the list has changed: he goes on where he was, up to the last row.
    const int before = rows.count();
    // Filling again keeps as many rows as were reached, instead of starting over at 50.
    growing.fill(350, [](const Form&, int) {});
    EXPECT_EQ(rows.count(), before);
    EXPECT_FALSE(growing.isWhole());
    for (int i = 0; i < 30; ++i) {
        list->jumpToBottom();
        player.frames(10);
    }
    EXPECT_EQ(rows.count(), 350);
    EXPECT_TRUE(growing.isWhole());
}

TEST_F(WidgetsTest, LongNamesEndInTime) {
    auto* text = show(Text::create("", "", 20));
    // The second letter takes two bytes in UTF-8. A cut between them would leave broken text, so
    // the end is compared as a whole letter and three dots.
    for (const std::string letter : {"W", "\xc3\x84"}) {
        std::string name;
        for (int i = 0; i < 60; ++i)
            name += letter;
        showShortened(text, name, 200);
        EXPECT_LE(text->getContentSize().width, 200);
        EXPECT_GT(text->getContentSize().width, 150);
        const std::string shown = text->getString();
        EXPECT_EQ(shown.substr(shown.size() - letter.size() - 3), letter + "...");
    }
    showShortened(text, "Nell Lantern", 200);
    EXPECT_EQ(text->getString(), "Nell Lantern");
}

TEST_F(WidgetsTest, TabsShowTheirPages) {
    auto* window = show(Panel::create());
    for (int i = 0; i < 3; ++i) {
        auto* button = named(Button::create(), "tab" + std::to_string(i), window);
        button->setContentSize({80, 40});
        button->setPosition(float(100 + 100 * i), 300);
        if (i < 2) named(Panel::create(), "page" + std::to_string(i), window);
    }
    Tabs tabs(Form(window), {"tab0", "tab1", "tab2"}, {"page0", "page1"});
    tabs.onSelect([&](int tab) { said.push_back(std::to_string(tab)); });
    tabs.select(0);
    EXPECT_TRUE(player.findVisible("page0"));
    EXPECT_FALSE(player.findVisible("page1"));
    player.tap("tab1");
    player.tap("tab1");
    EXPECT_TRUE(player.findVisible("page1"));
    player.tap("tab2");
    EXPECT_FALSE(player.findVisible("page1"));
    // Selecting by code is told like a tap, while the second tap on a tab already chosen is not
    // told.
    EXPECT_THAT(said, ElementsAre("0", "1", "2"));
    EXPECT_EQ(tabs.selected(), 2);
}

TEST_F(WidgetsTest, ActionsMoveAndWrite) {
    auto* text = show(Text::create("12 gold"));
    // The number starts from what the text shows, 12, so halfway through its second it is 12 + 100
    // / 2 = 62.
    text->runAction(sequence({RollingNum::create(1, 112, 0), AssignStringAction::create("done"),
                              LambdaAction::create(say("called"))}));
    player.wait(0.5f);
    EXPECT_NEAR(std::atoi(text->getString().c_str()), 62, 5);
    player.wait(0.6f);
    EXPECT_EQ(text->getString(), "done");
    EXPECT_THAT(said, ElementsAre("called"));
    // 2.25 is exact in binary and so a true tie at one decimal; 2.2 is expected, not 2.3.
    text->runAction(RollingNum::create(0, 2.25f, 1));
    player.frames(2);
    EXPECT_EQ(text->getString(), "2.2");

    auto* node = show(Node::create());
    auto at = [&](Action* action, float seconds) {
        node->setPosition(100, 0);
        node->setScale(1);
        node->stopAllActions();
        node->runAction(action);
        player.wait(seconds);
        return node->getPosition();
    };
    Vec2 end = at(SpiralCurveTo::create(1, {0, 50}, 2), 1.1f);
    EXPECT_NEAR(end.length(), 0, 0.01f);
    EXPECT_FLOAT_EQ(node->getScale(), 0.5f);
    at(SpiralCurveReverseTo::create(1, {0, 50}, 2), 1.1f);
    EXPECT_FLOAT_EQ(node->getScale(), 1);
    // Seen from the given point (0, 50), the start (100, 0) lies at (100, -50), about 111.8 away.
    EXPECT_NEAR(node->getPosition().length(), Vec2(100, -50).length(), 0.1f);

    // A quarter of the way along 200 is 100 + 50 = 150. The heights compared next are taken at
    // about 0.57 s and 0.77 s, when the node is falling.
    Vec2 flying = at(DeathFlyBy::create(1, 2, {200, 80}, 360), 0.25f);
    EXPECT_NEAR(flying.x, 150, 5);
    player.wait(0.32f);
    float top = node->getPositionY();
    player.wait(0.2f);
    EXPECT_LT(node->getPositionY(), top - 6);
}

TEST_F(WidgetsTest, BoltsAndBeamsReachTheirLength) {
    std::string root = std::string(testpaths::kOutput) + "/";
    Files::get().setPackageRoot(root);
    ASSERT_TRUE(writePng(root + "dot.png", 1, 4, std::vector<uint8_t>(16, 255)));
    ASSERT_TRUE(writePng(root + "beam.png", 40, 10, std::vector<uint8_t>(1600, 255)));

    show(Lightning::create("dot.png", 100000));  // ends, although its picture is tiny
    auto* bolt = show(GrowLightning::create("beam.png", 500, 5000));
    auto* beam = show(ScrollingSprite::create("beam.png", 300, 5));
    player.frames(2);
    // Two frames at 5 each have moved the cut-out by 10.
    EXPECT_EQ(beam->getTextureRect().x, -10);
    EXPECT_EQ(beam->getContentSize(), Size(300, 10));
    for (LineEffectInterface* effect : std::vector<LineEffectInterface*>{bolt, beam})
        effect->setLength(50);
    player.frames();
    EXPECT_EQ(beam->getContentSize(), Size(50, 10));
    EXPECT_EQ(Lightning::create("missing.png", 5), nullptr);
}

TEST_F(WidgetsTest, RadarChartsGrow) {
    auto* chart = show(Pentagon::create(100, 10, 10, 10, 10, 0));
    std::vector<float> values;
    chart->setPropCall([&](std::vector<float> now) { values = now; });
    chart->setLength(5, 10, 0, 20, 5, false, false);
    player.frames(2);
    EXPECT_TRUE(values.empty());
    // The values grow from 0 at one speed, 10 a second, not in proportion to their goals: after
    // 0.25 s those heading for 5, 10 and 20 all stand at 2.5. The 20 is held to the limit of 10
    // given to create, and an axis with the limit 0 stays at 0.
    chart->setLength(5, 10, 0, 20, 0, true, true);
    player.wait(0.25f);
    EXPECT_THAT(values,
                ElementsAre(FloatNear(2.5f, 0.4f), FloatNear(2.5f, 0.4f), 0, FloatNear(2.5f, 0.4f), 0));
    player.wait(1);
    EXPECT_THAT(values, ElementsAre(5, FloatNear(10, 0.01f), 0, FloatNear(10, 0.01f), 0));

    // A new animation has its whole second, also when it cuts off another.
    chart->setLength(9, 9, 9, 9, 0, true, true);
    // Were these 0.7 s carried over, 0.3 s would be left, enough at 10 a second for 3 but not for
    // 8.
    player.wait(0.7f);
    chart->setLength(8, 8, 8, 8, 0, true, true);
    player.wait(1);
    EXPECT_THAT(values, ElementsAre(8, 8, 8, 8, 0));
}
