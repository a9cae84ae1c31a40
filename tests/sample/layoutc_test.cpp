/*
 * Turns short layout sources into widgets and checks names, places, remarks, errors and
 * animations. SetUp reads the common styles, which every source needs; make then reads, arranges
 * and writes a source and loads the resulting bytes as the engine would. Places are compared as
 * world boxes on a screen of 1136 by 640, with y counting upwards. Errors and remarks are read
 * back from stderr, so the capture has to start before the step that reports them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Find.h"
#include "engine/Layout.h"
#include "engine/ListView.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "sample/tools/layoutc/Arrange.h"
#include "sample/tools/layoutc/Looks.h"
#include "tests/TestPaths.h"

using namespace engine;

namespace {

struct LayoutSourceTest : testing::Test {
    Driver driver;
    layoutc::Styles styles;

    void SetUp() override {
        std::string sample = std::string(testpaths::kSource) + "/sample/";
        Files::get().alsoReadFrom(sample);
        Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package");
        layoutc::Messages messages;
        styles = layoutc::readStyles(*Files::get().read(sample + "layouts/common.style"), "common.style",
                                     messages);
        // A fatal failure in SetUp keeps the test body from running, so no test works with
        // half-read styles.
        ASSERT_FALSE(messages.failed());
    }
    void TearDown() override { Files::get().setPackageRoot(""); }

    // The widgets as the game gets them; null when the source has an error.
    Widget* make(const std::string& source) {
        layoutc::Messages messages;
        layoutc::Item root = layoutc::readSource(source, "test.ui", styles, messages);
        // A source that could not be read is not arranged. Errors from arrange and write are
        // gathered and looked at together, before anything is loaded.
        if (messages.failed()) return nullptr;
        layoutc::arrange(root, "test.ui", messages);
        std::string layout = layoutc::write(root, "test.ui", messages);
        // AnimationsHaveShortNames plays its animations under this same file name, so the two have
        // to agree.
        return messages.failed() ? nullptr : layout::loadFromBytes(layout, "test.LayoutJson");
    }
};

Rect boxOf(Node* node) {
    Vec2 corner = node->toWorld({});
    return {corner, node->getContentSize()};
}

// Nothing reaches beyond the screen or covers its neighbour.
void expectOrder(Node* holder) {
    std::vector<Ref<Node>> children = holder->getChildren();
    for (size_t i = 0; i < children.size(); ++i) {
        Rect box = boxOf(children[i]);
        // One unit of slack on each side of the screen allows for rounding.
        EXPECT_TRUE(box.x >= -1 && box.y >= -1 && box.right() <= 1137 && box.top() <= 641)
            << children[i]->getName() << ": " << box.x << ", " << box.y << ", " << box.right() << ", "
            << box.top();
        for (size_t k = 0; k < i; ++k) {
            Rect other = boxOf(children[k]);
            // The earlier box shrinks by one unit on each side, so neighbours that merely touch,
            // or overlap by a rounding error, do not count as covering each other.
            Rect inner(other.x + 1, other.y + 1, other.width - 2, other.height - 2);
            EXPECT_FALSE(inner.intersects(box))
                << children[i]->getName() << " covers " << children[k]->getName();
        }
    }
}

}  // namespace

TEST_F(LayoutSourceTest, NamesStayAsTheyAreWritten) {
    // Three quoting rules meet here: # starts a remark except inside quotes, a backslash keeps
    // [1-2] from being a range, and commas part several names for one line. A range copies the
    // column with its children and puts the number in place of [], which gives hero/2/name and
    // hero/3/name.
    Widget* root = make(R"(
screen Window  # a remark
  button "world/menu/relive/time ", Button_ok, "a, \"b\"" "OK"
  column hero_[2-3]
    text "hero/[]/name" "Hero []"
    text name
  text \[1-2]
  text -
  image "#1"
)");
    ASSERT_TRUE(root);
    for (const char* name :
         {"world/menu/relive/time ", "Button_ok", "a, \"b\"", "hero_2", "hero_3", "[1-2]", "#1"})
        EXPECT_TRUE(find(root, name)) << name;
    EXPECT_EQ(find<Button>(root, "Button_ok")->getTitle(), "OK");
    EXPECT_EQ(find<Text>(find(root, "hero_3"), "hero/3/name")->getString(), "Hero 3");
    // Both columns hold a child called name, so the search has to start at the column that is
    // meant.
    EXPECT_TRUE(find(find(root, "hero_3"), "name"));
}

TEST_F(LayoutSourceTest, AListOfNamesLooksArranged) {
    std::string flat = "screen Window \"Everything\"\n";
    for (const char* line :
         {"button Button_[1-9] \"Go\"", "text Label_[1-12] \"12,345\"", "image Image_[1-8]", "bar Bar_1",
          "check Check_1, Check_2", "input Name \"Your name\"", "list List x120", "panel Panel_[1-4] card",
          "digits Digits_[1-3]"})
        flat += std::string("  ") + line + "\n";
    for (const std::string& more : {std::string(), std::string("  button More_[1-60]\n")}) {
        Widget* root = make(flat + more);
        ASSERT_TRUE(root);
        // The ranges add up to 9 + 12 + 8 + 1 + 2 + 1 + 1 + 4 + 3 = 41 widgets. The second round
        // adds 60 buttons, which must find room on the same screen.
        EXPECT_GE(root->getChildrenCount(), 41u);
        expectOrder(root);
    }
}

TEST_F(LayoutSourceTest, FreeSpaceGoesWhereItIsWanted) {
    Widget* root = make(R"(
screen Window column margin=20 gap=10
  row top x100 gap=10
    image picture 100x100
    column texts grow left
      text title "Title"
      text long wrap "These words need more than a single line, however wide a window may be: the screen ends where it ends, and so does the line, and after it comes another one."
    button ok 200x50
  row middle grow gap=0
    panel one grow
    panel two grow=3
  list bottom horizontal 50%x80
  image badge 40x40 at=top-right,-5,-5
  mask mask
)");
    ASSERT_TRUE(root);
    // The margin leaves 1096 by 600. The top row is 100 high, so it starts at 640 - 20 - 100 =
    // 520.
    EXPECT_EQ(boxOf(find(root, "top")), Rect(20, 520, 1096, 100));
    // The picture ends at 120 and the button starts at 916; less a gap of 10 on both sides, the
    // growing column gets 130 to 906, or 776.
    EXPECT_EQ(boxOf(find(root, "texts")), Rect(130, 520, 776, 100));
    EXPECT_EQ(boxOf(find(root, "title")).x, 130);
    EXPECT_EQ(find<Text>(root, "long")->getLineCount(), 2);
    EXPECT_EQ(boxOf(find(root, "ok")), Rect(916, 545, 200, 50));
    // Height left for the middle row is 600 - 100 - 80 less two gaps of 10, or 400. The width is
    // shared one to three: 1096 / 4 = 274, and 822 for the other.
    EXPECT_EQ(boxOf(find(root, "one")), Rect(20, 110, 274, 400));
    EXPECT_EQ(boxOf(find(root, "two")), Rect(294, 110, 822, 400));
    EXPECT_EQ(boxOf(find(root, "bottom")), Rect(294, 20, 548, 80));
    // With at= the image leaves the column and is measured from the corner of the screen, past the
    // margin: 1136 - 40 - 5 = 1091 and 640 - 40 - 5 = 595.
    EXPECT_EQ(boxOf(find(root, "badge")), Rect(1091, 595, 40, 40));
    EXPECT_EQ(boxOf(find(root, "mask")), Rect(0, 0, 1136, 640));
    EXPECT_FALSE(find(root, "mask")->isVisible());
}

TEST_F(LayoutSourceTest, APopupHasOneCross) {
    Widget* plain = make("popup Shade \"Rules\"\n  text - \"None.\"\n");
    Widget* own = make("popup Shade\n  column page\n    button leave close\n");
    ASSERT_TRUE(plain && own);
    EXPECT_FALSE(find(plain, "popup/close")->isVisible());  // until a window says what its shade does
    // A button marked close takes the place of the cross that a popup otherwise gets by itself.
    EXPECT_FALSE(find(own, "popup/close"));
    EXPECT_TRUE(find(own, "leave"));
}

TEST_F(LayoutSourceTest, AScreenKeepsTouchesFromWhatItHides) {
    EXPECT_TRUE(make("screen Window\n")->isTouchEnabled());
    // A background with no opacity hides nothing, so touches may pass through.
    EXPECT_FALSE(make("screen Window background=#00000000\n")->isTouchEnabled());
}

TEST_F(LayoutSourceTest, WhatCannotBeReadIsNamed) {
    struct Case {
        const char* line;
        const char* remark;  // null: none
    };
    // Most cases come as a line that draws a remark and the same line with the one change that
    // silences it, such as an outline or insets=none.
    for (const Case& c :
         {Case{"text - color=#405060 \"Small print\"", "can hardly be read"},
          Case{"text - \"Small print\"", nullptr},
          Case{"text - color=#405060 outline=#ffffff \"Small print\"", nullptr},
          Case{"image - 80x80 image=ql_resource/image/money/icon_jinbi.png", "cuts its picture up"},
          Case{"image - 80x80 image=ql_resource/image/money/icon_jinbi.png insets=none", nullptr},
          Case{"panel - card 300x200", nullptr}}) {
        layoutc::Messages messages;
        layoutc::Item root = layoutc::readSource(std::string("popup Shade 400x300\n  ") + c.line + "\n",
                                                 "test.ui", styles, messages);
        layoutc::arrange(root, "test.ui", messages);
        // Capturing starts only now, so that nothing from reading or arranging counts as a remark
        // about looks.
        testing::internal::CaptureStderr();
        layoutc::checkLooks(root, "test.ui", messages);
        const std::string said = testing::internal::GetCapturedStderr();
        if (c.remark)
            EXPECT_THAT(said, testing::HasSubstr(c.remark)) << c.line;
        else
            EXPECT_EQ(said, "") << c.line;
    }
}

TEST_F(LayoutSourceTest, RowsAndScrollingContentAreComplete) {
    Widget* root = make(R"(
popup Window 600x400
  list rows gap=5
    row template card
      text name "A name"
  scroll info
    text line_[1-40] "A line"
)");
    ASSERT_TRUE(root);
    auto* rows = find<ListView>(root, "rows");
    ASSERT_EQ(rows->getItemCount(), 1);
    // A row inside a list is stretched to the width of the list, and the template itself counts as
    // its one item.
    EXPECT_EQ(rows->getItem(0)->getContentSize().width, rows->getContentSize().width);
    EXPECT_EQ(rows->getItemsMargin(), 5);
    auto* info = find<ScrollView>(root, "info");
    EXPECT_GT(info->getInnerSize().height, 1000);
    // The content is taller than its view, and has to begin at the upper end rather than the lower
    // one.
    EXPECT_NEAR(boxOf(find(root, "line_1")).top(), boxOf(info).top(), 10);
}

TEST_F(LayoutSourceTest, AnimationsHaveShortNames) {
    Widget* root = make(R"(
popup Window 600x400
  animation Animation1 slide out left 0.5
  image star
    animation Animation1 fade in after=0.1
    animation Shine spin loop
)");
    ASSERT_TRUE(root);
    Director::get().getScene()->addChild(root);
    Node* window = find(root, "root");
    layout::play("test.LayoutJson", "Animation0");  // every popup grows when it is shown
    EXPECT_EQ(window->getScale(), 0);
    driver.wait(0.5f);
    EXPECT_EQ(window->getScale(), 1);
    EXPECT_EQ(boxOf(window), Rect(268, 120, 600, 400));
    layout::play("test.LayoutJson", "Animation1");
    // The star vanishes at once, although its fade only begins after 0.1 seconds; otherwise it
    // would flash up before fading in.
    EXPECT_EQ(find(root, "star")->getOpacity(), 0);
    driver.wait(0.6f);
    // Sliding out moves the window by a whole screen width from its place in the middle, 1136 / 2
    // = 568.
    EXPECT_EQ(window->getPositionX(), 568 - 1136);
    EXPECT_EQ(find(root, "star")->getOpacity(), 255);
}

TEST_F(LayoutSourceTest, MistakesAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"buton Button_ok", "2: error: there is no kind \"buton\""},
        {"button", "2: error: a name is missing"},
        {"button ok smal", "2: error: \"smal\" is neither a word nor a style"},
        {"button ok \"OK", "2: error: a quote is not closed"},
        {"button ok margin=wide", "2: error: margin takes a number"},
        {"button ok_[5-2]", "2: error: a wrong range"},
        {"insert nothing", "2: error: parts/nothing.ui: the file cannot be read"},
        {"button ok at=north", "2: error: at=north"},
        {"button ok\n    animation Animation0 jump", "3: error: there is no animation \"jump\""},
        {"button ok\n    animation Animation0 slide in", "3: error: slide needs a side"},
        {"button ok\nbutton second", "1: error: a file describes one widget"},
    };
    for (const auto& [line, said] : cases) {
        testing::internal::CaptureStderr();
        EXPECT_FALSE(make(std::string("screen Window\n  ") + line)) << line;
        EXPECT_THAT(testing::internal::GetCapturedStderr(),
                    testing::HasSubstr("test.ui:" + std::string(said)));
    }
}
