/*
 * Builds widget trees from layout descriptions, as JSON text or in binary form, and checks the
 * widgets, the search by name, the animations and the handling of damaged input. Most tests load
 * the same sample window under a file name of their choice, and that name is what layout::play
 * later uses to find the widgets to move. Time passes only through driver.frames, so positions and
 * end actions can be checked at exact moments. LogLines collects messages, which lets the tests
 * demand silence or an exact number of lines.
 */
#include "engine/Layout.h"

#include <gtest/gtest.h>

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Find.h"
#include "engine/ListView.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"

using namespace engine;

namespace {

// The tests depend on details here: the two rows share a name and differ by tag, some names
// contain slashes or end in a blank, and the damage test replaces fragments by their exact text
// and expects an error on the fourth line.
const char* const kWindow = R"({
    "animations": {"Animation0": {}, "Animation1": {"loop": true}, "still": {"seconds": 0.5}},
    "root": {
        "class": "Panel", "name": "world", "size": [1136, 640], "touch": true, "clip": true,
        "children": [
            {"class": "Panel", "name": "row", "tag": 3, "children": [{"class": "Text", "name": "name", "text": "one"}]},
            {"class": "Panel", "name": "row", "tag": 4, "visible": false,
             "children": [{"class": "Text", "name": "name", "text": "two", "fontSize": 31, "align": "left"}]},
            {"class": "Panel", "name": "world/row", "children": [
                {"class": "Button", "name": "world/menu/relive/time ", "text": "Relive", "size": [150, 50],
                 "position": [75.5, -25], "anchor": [0, 1], "scale": [0.5, -2], "rotation": 30, "z": 2147483646,
                 "color": "#ff8000", "opacity": 0, "bright": false, "touch": true, "passTouches": false}]},
            {"class": "ListView", "name": "list", "size": [300, 200], "margin": 5, "children": [
                {"class": "Panel", "size": [300, 90]}, {"class": "Panel", "size": [300, 90]},
                {"class": "Panel", "size": [300, 90]}]},
            {"class": "ScrollView", "name": "scroll", "size": [300, 200], "inner": [100, 900]},
            {"class": "TextField", "name": "field", "size": [200, 40], "placeholder": "Your name", "maxLength": 12},
            {"class": "LoadingBar", "name": "bar", "size": [100, 10], "percent": 37.5},
            {"class": "ImageView", "name": "moving", "position": [10, 20], "size": [40, 40], "animations": {
                "Animation0": {"position": [[0, 0, 0], [0.5, 100, 50], [1, 10, 20, "backOut"]],
                               "opacity": [[0.2, 0], [0.4, 255]], "color": [[0, "#000000"], [1, "#ffffff"]]},
                "Animation1": {"rotation": [[0, 0], [0.4, 360]]}}}
        ]
    }
})";

struct LayoutTest : testing::Test {
    // A frame lasts 0.05 seconds, so 6 frames are 0.3 seconds and 20 are one second.
    Driver driver{0.05f};

    Widget* show(Widget* widget) {
        Director::get().getScene()->addChild(widget);
        return widget;
    }
};

}  // namespace

TEST_F(LayoutTest, BothFormatsMakeTheSameWidgets) {
    std::string binary = layout::toBinary(kWindow, "ui/x.LayoutJson");
    EXPECT_LT(binary.size(), std::strlen(kWindow) / 2);
    // The same checks run on the text and on the binary made from it, so a property lost in the
    // conversion shows up in the second round.
    for (const std::string& bytes : {std::string(kWindow), binary}) {
        LogLines log;
        Widget* root = layout::loadFromBytes(bytes, "ui/x.LayoutJson");
        ASSERT_TRUE(root);
        EXPECT_EQ(log.lines.size(), 0u);
        EXPECT_TRUE(root->isTouchEnabled());
        EXPECT_TRUE(find<Panel>(root, "world")->isClipping());

        Button* button = find<Button>(root, "world/menu/relive/time ");
        ASSERT_TRUE(button);
        EXPECT_EQ(button->getTitle(), "Relive");
        EXPECT_EQ(button->getContentSize(), Size(150, 50));
        EXPECT_EQ(button->getPosition(), Vec2(75.5f, -25));
        EXPECT_EQ(button->getAnchorPoint(), Vec2(0, 1));
        EXPECT_EQ(Vec2(button->getScaleX(), button->getScaleY()), Vec2(0.5f, -2));
        EXPECT_EQ(button->getRotation(), 30);
        EXPECT_EQ(button->getLocalZ(), 2147483646);
        // The hexadecimal pairs ff, 80 and 00 are 255, 128 and 0.
        EXPECT_EQ(button->getColor(), Color3B(255, 128, 0));
        EXPECT_EQ(button->getOpacity(), 0);
        EXPECT_FALSE(button->isBright() || button->isPassTouchesToParents());
        EXPECT_TRUE(button->isTouchEnabled());

        // Everything has its final size without a single frame.
        EXPECT_EQ(find<ListView>(root, "list")->getInnerSize(), Size(300, 280));
        // Three items of 90 and two margins of 5 make an inner height of 280. Y grows upwards, so
        // the first item sits at 280 - 90 = 190.
        EXPECT_EQ(find<ListView>(root, "list")->getItem(0)->getPositionY(), 190);
        // The file asks for an inner size of 100 by 900 in a view of 300 by 200; the width is
        // raised to that of the view.
        EXPECT_EQ(find<ScrollView>(root, "scroll")->getInnerSize(), Size(300, 900));
        EXPECT_GT(find<Text>(root, "name")->getContentSize().width, 10);
        EXPECT_EQ(find<TextField>(root, "field")->getPlaceholder(), "Your name");
        EXPECT_EQ(find<LoadingBar>(root, "bar")->getPercent(), 37.5f);
    }
}

TEST_F(LayoutTest, NamesAreFoundLetterByLetter) {
    Widget* root = layout::loadFromBytes(kWindow, "x");
    EXPECT_EQ(find(root, "world"), root);  // the start counts
    EXPECT_EQ(find(find(root, "world"), "world"), root);
    // Two texts have this name; the first in the order of the file is returned.
    EXPECT_EQ(find<Text>(root, "name")->getString(), "one");
    // Starting from the row with tag 4 limits the search to that row, and it does not matter that
    // the row is invisible.
    EXPECT_EQ(find<Text>(findNodeByTag(root, 4), "name")->getString(), "two");
    EXPECT_EQ(find<Text>(findNodeByTag(root, 4), "name")->getFontSize(), 31);
    EXPECT_EQ(find(root, "world/row")->getChildrenCount(), 1u);  // a name, not a way through the tree
    EXPECT_EQ(find(root, "world/menu/relive/time"), nullptr);    // the blank at its end counts
    EXPECT_EQ(find(root, "World"), nullptr);
    EXPECT_EQ(root->getChildByName("name"), nullptr);  // children only
    // The name exists, but on a Text, and a widget of another type is no match.
    EXPECT_EQ(find<Button>(root, "name"), nullptr);
    // Only the first match is removed, so the same search now arrives at the second row.
    removeByName(root, "name");
    EXPECT_EQ(find<Text>(root, "name")->getString(), "two");
}

TEST_F(LayoutTest, AnimationsMoveTheNewestLivingWidgetsOfTheirFile) {
    // Box.LayoutJson and Box.LayoutBin count as the same file, without regard to folder or ending.
    // The references keep the two widgets alive that are never added to the scene.
    Ref<Widget> box = layout::loadFromBytes(kWindow, "ql_resource/ui/Box.LayoutJson");
    Ref<Widget> newer = layout::loadFromBytes(kWindow, "ql_resource/ui/Box.LayoutBin");
    Ref<Widget> other = layout::loadFromBytes(kWindow, "ql_resource/ui/Other.LayoutJson");
    show(box);
    Node* moving = find(newer, "moving");
    int handle = layout::play("Box.LayoutJson", "Animation0");
    EXPECT_GT(handle, 0);
    EXPECT_EQ(moving->getPosition(), Vec2());  // at once
    // After 0.3 seconds x is three fifths of the way from 0 to 100, which it reaches at 0.5.
    // Opacity is halfway between 0 at 0.2 and 255 at 0.4.
    driver.frames(6);
    EXPECT_NEAR(moving->getPositionX(), 60, 0.01f);  // although it was never shown
    EXPECT_NEAR(moving->getOpacity(), 128, 1);
    EXPECT_EQ(find(box, "moving")->getPosition(), Vec2(10, 20));
    EXPECT_EQ(find(other, "moving")->getPosition(), Vec2(10, 20));
    // This makes 22 frames or 1.1 seconds, just past the last keys at 1, whose values stay in
    // place.
    driver.frames(16);
    EXPECT_EQ(moving->getPosition(), Vec2(10, 20));
    EXPECT_EQ(moving->getColor(), Color3B());
    EXPECT_FALSE(layout::isPlaying(handle));

    // This was the last reference to the newer window, so the next play falls back to the older
    // box.
    newer = nullptr;
    driver.frames(1);
    layout::play("Box.LayoutJson", "Animation0");
    driver.frames(10);
    EXPECT_NEAR(find(box, "moving")->getPositionX(), 100, 0.01f);
}

TEST_F(LayoutTest, EndActionsRunOnceAfterTheFirstPass) {
    show(layout::loadFromBytes(kWindow, "Box.LayoutJson"));
    int ends = 0;
    int handle = 0;
    // The action is made before play returns the handle, so it captures the variable by reference
    // and reads it only when it runs.
    Ref<Action> end = call([&] {
        ++ends;
        layout::stop(handle);
    });
    handle = layout::play("Box.LayoutJson", "Animation1", end);
    // One pass lasts 0.4 seconds, up to its last key, and 0.3 have gone by.
    driver.frames(6);
    EXPECT_EQ(ends, 0);
    EXPECT_TRUE(layout::isPlaying(handle));
    // Without the stop, the 2.3 seconds reached here would hold more than one pass; the end action
    // still counts once.
    driver.frames(40);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(layout::isPlaying(handle));  // a loop that its own end action stopped

    handle = layout::play("Box.LayoutJson", "still", end);  // the same action again
    // This animation moves nothing and just lasts its 0.5 seconds: 8 frames are 0.4, and 4 more
    // make 0.6.
    driver.frames(8);
    EXPECT_EQ(ends, 1);
    driver.frames(4);
    EXPECT_EQ(ends, 2);

    // A mask may wait for the end: it comes for unknown animations and files too, in the next frame.
    LogLines log;
    // Zero says that nothing was started. Each of the two failed calls logs one line, and both end
    // actions stay due until the frame below, which takes the count from 2 to 4.
    EXPECT_EQ(layout::play("Box.LayoutJson", "Animation9", end), 0);
    EXPECT_EQ(layout::play("Nothing.LayoutJson", "Animation0", call([&] { ++ends; })), 0);
    EXPECT_EQ(log.lines.size(), 2u);
    EXPECT_EQ(ends, 2);
    driver.frames(1);
    EXPECT_EQ(ends, 4);

    // An end action may take its time, and play on from there.
    layout::play("Box.LayoutJson", "still",
                 sequence({delay(0.3f), call([&] { layout::play("Box.LayoutJson", "still", end); })}));
    // The first animation, the delay and the second animation take 0.5 + 0.3 + 0.5 = 1.3 seconds,
    // and 30 frames are 1.5.
    driver.frames(30);
    EXPECT_EQ(ends, 5);

    // The window is gone: nobody is left to be told.
    layout::play("Box.LayoutJson", "still", end);
    Director::get().getScene()->removeAllChildren();
    driver.frames(40);
    EXPECT_EQ(ends, 5);
}

TEST_F(LayoutTest, TheDocumentedExampleWorks) {
    // The documentation lies in the source folder, which has to be opened for reading first.
    Files::get().alsoReadFrom(testpaths::kSource);
    std::string page = *Files::get().read(std::string(testpaths::kSource) + "/docs/layouts.md");
    // The 8 skips the opening fence itself: three backquotes, the word json and the line break.
    size_t from = page.find("```json\n") + 8;
    LogLines log;
    Widget* root = layout::loadFromBytes(page.substr(from, page.find("```", from) - from), "documented");
    ASSERT_TRUE(find<Button>(root, "ok"));
    EXPECT_GT(layout::play("documented", "Animation0"), 0);
    EXPECT_EQ(log.lines.size(), 0u);
}

TEST_F(LayoutTest, DamageIsOneLineThatNamesIt) {
    // Each case replaces the text was with is, and the single log line has to contain said.
    struct Case {
        const char* was;
        const char* is;
        const char* said;
    };
    // Some damage is less plain than the rest: moving the first opacity key from 0.2 to 0.5 puts
    // it after the key at 0.4, so the times run backwards, and Animation2 is used by a widget
    // without being listed at the top.
    const Case cases[] = {
        {"\"size\": [1136, 640],", "\"size\": [1136, 640]", "line 4"},
        {"\"root\"", "\"roof\"", "\"root\""},
        {"\"size\": [150, 50]", "\"size\": 150",
         "\"size\" of \"world/menu/relive/time \" has to be two numbers"},
        {"\"#ff8000\"", "\"orange\"", "\"color\""},
        {"\"tag\": 3", "\"tag\": 3.5", "\"tag\" of \"row\""},
        {"\"touch\": true", "\"touch\": 1", "true or false"},
        {"\"children\": [", "\"children\": [7, ", "a widget is no object"},
        {"[0.2, 0]", "[0.5, 0]", "\"opacity\" keys of \"moving\" in Animation0"},
        {"\"backOut\"", "\"quickly\"", "\"position\" keys"},
        {"\"Animation1\": {\"rotation\"", "\"Animation2\": {\"rotation\"", "unknown animation Animation2"},
    };
    for (const Case& broken : cases) {
        SCOPED_TRACE(broken.is);
        std::string text = kWindow;
        // Only the first occurrence is replaced. A fragment that no longer occurs in kWindow makes
        // replace throw, so the sample and the cases have to change together.
        text.replace(text.find(broken.was), std::strlen(broken.was), broken.is);
        LogLines log;
        EXPECT_FALSE(layout::loadFromBytes(text, "ui/Box.LayoutJson"));
        // This has to be an assertion that ends the test, because the next line reads the first
        // log entry.
        ASSERT_EQ(log.lines.size(), 1u);
        EXPECT_TRUE(log.contain("Box.LayoutJson") && log.contain(broken.said)) << log.lines[0];
    }
    LogLines log;
    EXPECT_FALSE(layout::load("missing.LayoutJson"));
    EXPECT_EQ(layout::toBinary("{", "x"), "");
    // The missing file and the unfinished text passed to toBinary account for one line each.
    EXPECT_EQ(log.lines.size(), 2u);
    // A reader that called itself for each of these 100000 levels could use up the stack; the text
    // has to be refused instead.
    std::string deep = "{\"root\": ";
    for (int i = 0; i < 100000; ++i)
        deep += "{\"children\": [";
    EXPECT_FALSE(layout::loadFromBytes(deep, "x"));

    // A single thing that is not known does not cost the window.
    log.lines.clear();
    Widget* odd = layout::loadFromBytes(
        R"({"root": {"children": [{"class": "Gauge", "name": "g"}, {"class": "Panel", "percent": 3, "colour": 1}]}})",
        "x");
    ASSERT_TRUE(odd);
    EXPECT_TRUE(find(odd, "g"));
    // The three oddities are the class Gauge, a percent on a Panel and the property colour. Each
    // costs a line, and the widget of unknown class can still be found by its name.
    EXPECT_EQ(log.lines.size(), 3u);
}

TEST_F(LayoutTest, DamagedBytesNeverLeaveTheirBounds) {
    std::string bytes = layout::toBinary(
        R"({"animations": {"a": {"seconds": 0.5}}, "root": {"name": "x", "tag": -7, "visible": false, "children": [{}]}})",
        "x");
    // The cuts keep at least the first four bytes and stop one short of the whole, so each is
    // incomplete and has to fail with exactly one line.
    for (size_t length = 4; length < bytes.size(); ++length) {
        LogLines log;
        EXPECT_FALSE(layout::loadFromBytes(bytes.substr(0, length), "cut")) << length;
        EXPECT_EQ(log.lines.size(), 1u) << length;
    }
    for (size_t at = 4; at < bytes.size(); ++at) {
        // The first 20 bytes are tried with all 256 values, the later ones with every third, which
        // is 86 values each.
        for (int value = 0; value < 256; value += at < 20 ? 1 : 3) {
            std::string broken = bytes;
            broken[at] = char(value);
            // The result is not checked, as a changed byte may still give a valid layout; the call
            // only has to come back.
            layout::loadFromBytes(broken, "broken");
        }
    }
}
