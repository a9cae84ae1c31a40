/*
 * Opens message boxes on a simulated stage, taps their buttons and checks what the caller hears
 * back. The layouts are made up in code, so the tests know the names and places of the buttons.
 * Callbacks from say() write words into said in the order in which they run, and the tests compare
 * that list after their taps.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "base/TextFormat.h"
#include "engine/Director.h"
#include "engine/Text.h"
#include "ui/CusMessageBox.h"
#include "ui/WidgetMessageBox.h"

using testing::ElementsAre;

namespace {

const char* const kButton = R"({"class": "Button", "name": "%s", "position": [%d, 100], "size": [90, 50]},)";

// Puts the buttons in a row, 100 apart: x grows before it is used, so the first stands at 200 and
// the third at 400. The comma at the end of kButton is needed, because two texts follow in the
// same JSON array.
std::string layoutWith(const std::vector<std::string>& buttons) {
    std::string rows;
    int x = 100;
    for (const std::string& button : buttons)
        rows += formatText(kButton, button, x += 100);
    return R"({"animations": {"Animation0": {}}, "root": {"name": "shade", "touch": true,
        "children": [)" +
           rows + R"({"class": "Text", "name": "bmf_content", "position": [400, 300], "size": [200, 60]},
                     {"class": "Text", "name": "bmf_title", "position": [400, 400]}]}})";
}

struct MessageBoxTest : Stage {
    MessageBoxTest() {
        package.table("syslang", {"1\t57\tNotice", "1\t170\tNo more today."});
        for (const char* name : {"WidgetMessageBox", "WidgetMessageBoxForFormationAndChalange"})
            package.file(std::string("ql_resource/ui/") + name + ".LayoutJson",
                         layoutWith({"btn_ok", "btn_yes", "btn_no", "btn_retry", "btn_back"}));
        package.file("ql_resource/ui/WidgetMessageBoxWithIgnore.LayoutJson",
                     layoutWith({"btn_ok", "btn_yes", "btn_no", "btn_ignore"}));
        package.file("ql_resource/ui/CusMessageBox.LayoutJson",
                     layoutWith({"btn_one", "btn_tow_l", "btn_tow_r"}));
        start();
    }
    // Answers in the order of this list, not by place on the screen, so expected names must keep
    // that order. btn_ignore is not among them.
    std::vector<std::string> buttons() {
        std::vector<std::string> names;
        for (const char* name : {"btn_ok", "btn_yes", "btn_no", "btn_retry", "btn_back"})
            if (isVisible(name)) names.push_back(name);
        return names;
    }
    // Gives "nothing" where no bmf_content is in the tree, which tells a closed box from one with
    // empty words.
    std::string words() { return player.find("bmf_content") ? find("bmf_content")->getString() : "nothing"; }
    engine::Text* find(const std::string& name) { return dynamic_cast<engine::Text*>(player.find(name)); }
    std::function<void()> say(const std::string& word) {
        return [this, word] { said.push_back(word); };
    }

    std::vector<std::string> said;
};

}  // namespace

TEST_F(MessageBoxTest, EachButtonGivesItsAnswer) {
    struct {
        MessageBoxType type;
        std::vector<std::string> yesAndNo;
    } cases[] = {{MessageBoxType::Confirm, {"btn_ok"}},
                 {MessageBoxType::ConfirmCancel, {"btn_yes", "btn_no"}},
                 {MessageBoxType::RetryGiveUp, {"btn_retry", "btn_back"}}};
    for (const auto& [type, yesAndNo] : cases) {
        for (size_t i = 0; i < yesAndNo.size(); ++i) {
            SCOPED_TRACE(yesAndNo[i]);
            // 57 and 170 are keys of the syslang table filled above; the box has to show the text
            // of row 170.
            WidgetMessageBox::DoModal(57, 170, type, say("yes"), say("no"));
            frames();
            EXPECT_EQ(words(), "No more today.");
            EXPECT_EQ(buttons(), yesAndNo);
            player.tap(yesAndNo[i]);
            EXPECT_THAT(std::exchange(said, {}), ElementsAre(i == 0 ? "yes" : "no"));
            EXPECT_FALSE(isVisible("shade"));
        }
    }
}

TEST_F(MessageBoxTest, NothingBelowIsTouched) {
    auto* below = engine::Panel::create();
    below->setContentSize(engine::Director::get().getVisibleSize());
    bindClick(below, say("below"));
    engine::Director::get().getScene()->addChild(below);
    // This tap shows that the panel can be reached at this point. Without it, the empty list at
    // the end would prove nothing.
    player.tap(engine::Vec2(900, 600));
    EXPECT_THAT(std::exchange(said, {}), ElementsAre("below"));
    showMessageBox("Sure?", MessageBoxType::ConfirmCancel);
    player.tap(engine::Vec2(900, 600));
    EXPECT_THAT(said, ElementsAre());
}

TEST_F(MessageBoxTest, YesAndNoKeepTheirPlaces) {
    // The layout has btn_yes at 300 and btn_no at 400, yet yes must end up on the right. Three
    // rounds show that boxes opened one after the other do not swap them back.
    for (int i = 0; i < 3; ++i) {
        showMessageBox("Sure?", MessageBoxType::ConfirmCancel);
        EXPECT_GT(player.find("btn_yes")->getPositionX(), player.find("btn_no")->getPositionX());
    }
}

TEST_F(MessageBoxTest, AnswersMayAskAgain) {
    for (auto ask : {WidgetMessageBox::DoModal, WidgetMessageBoxForFormationAndChalange::DoModal}) {
        // The second box opens from the answer to the first, so closing the first must not take
        // the second with it.
        ask(
            57, "First", MessageBoxType::ConfirmCancel,
            [this, ask] { ask(57, "Second", MessageBoxType::ConfirmCancel, nullptr, say("no")); }, nullptr);
        player.tap("btn_yes");
        EXPECT_EQ(words(), "Second");
        player.tap("btn_no");
        EXPECT_THAT(std::exchange(said, {}), ElementsAre("no"));
        EXPECT_EQ(words(), "nothing");
    }
    // A question that nobody has answered gives way.
    WidgetMessageBox::DoModal(57, "First", MessageBoxType::Confirm, say("first"));
    // The second box takes the place of the first, whose callback is dropped: one tap gives one
    // word, and no older box comes back.
    WidgetMessageBox::DoModal(57, "Second", MessageBoxType::Confirm, say("second"));
    player.tap("btn_ok");
    EXPECT_THAT(said, ElementsAre("second"));
    EXPECT_EQ(words(), "nothing");
}

TEST_F(MessageBoxTest, TheTickCountsForOneQuestion) {
    auto ask = [this] {
        WidgetMessageBoxWithIgnore::DoModal(57, "Pay?", MessageBoxType::ConfirmCancel, [this](bool ticked) {
            said.push_back(ticked ? "never again" : "ask me");
        });
    };
    // Three boxes: ticked once, left alone, ticked twice. The second shows that a tick does not
    // carry over to the next box, the third that another tap takes it back.
    ask();
    player.tap("btn_ignore");
    player.tap("btn_yes");
    ask();
    player.tap("btn_yes");
    ask();
    player.tap("btn_ignore");
    player.tap("btn_ignore");
    player.tap("btn_yes");
    EXPECT_THAT(said, ElementsAre("never again", "ask me", "ask me"));
}

TEST_F(MessageBoxTest, LongWordsShrinkIntoTheirPlace) {
    WidgetMessageBox::DoModal(57, "Short.");
    float usual = find("bmf_content")->getFontSize();
    WidgetMessageBox::DoModal(57,
                              "This one goes on and on and on, and nobody has ever found out where it ends.");
    EXPECT_LT(find("bmf_content")->getFontSize(), usual);
    EXPECT_EQ(find("bmf_content")->getContentSize(), engine::Size(200, 60));
}

// Scripts without blanks take as many lines as there are. What would be cut in two gets smaller letters.
TEST_F(MessageBoxTest, SentencesWithoutBlanksKeepTheirSize) {
    WidgetMessageBox::DoModal(57, "Short.");
    const float usual = find("bmf_content")->getFontSize();
    // Tomorrow fits on a line, so the size stays. Incomprehensibilities is too wide even alone, as
    // the last row shows, and so a break after the comma in the row before does not help.
    const struct {
        const char* words;
        bool keepsSize;
    } cases[] = {
        {"今天的船已经开走了请明天早上再来码头等候吧", true},
        {"今天的船已经开走了，Tomorrow早上再来吧", true},
        {"今天Incomprehensibilities再来", false},
        {"今天，Incomprehensibilities", false},
        {"Incomprehensibilities", false},
    };
    for (const auto& [words, keepsSize] : cases) {
        WidgetMessageBox::DoModal(57, words);
        EXPECT_EQ(find("bmf_content")->getFontSize() == usual, keepsSize) << words;
    }
}

TEST_F(MessageBoxTest, CallersDressTheirOwnBox) {
    // With false as second argument the box stays after an answer, so both buttons can be tapped
    // and the caller has to remove it. With true, further down, a tap closes it.
    CusMessageBox* box = CusMessageBox::create(1, false);
    box->setInfoText("Take it over?");
    box->setCallBackTow_L(say("left"));
    box->setCallBackTow_R(say("right"));
    EXPECT_FALSE(isVisible("shade"));
    box->show();
    EXPECT_FALSE(isVisible("btn_one"));
    player.tap("btn_tow_l");
    player.tap("btn_tow_r");
    EXPECT_TRUE(isVisible("shade"));
    box->removeFromParent();

    box = CusMessageBox::create(1, true);
    box->setCallBackTow_L([] { WidgetMessageBox::DoModal(57, "Next"); });
    box->show();
    player.tap("btn_tow_l");
    EXPECT_FALSE(isVisible("btn_tow_l"));
    EXPECT_TRUE(isVisible("btn_ok"));
    EXPECT_THAT(said, ElementsAre("left", "right"));
}

TEST_F(MessageBoxTest, WithoutALayoutTheLogHasTheWords) {
    package.file("ql_resource/ui/WidgetMessageBox.LayoutJson", "damaged");
    // The damaged layout gives no box to answer, so the words go to the log once, and the callback
    // does not run.
    WidgetMessageBox::DoModal(57, "Hello?", MessageBoxType::Confirm, say("yes"));
    frames();
    EXPECT_EQ(logged("Hello?"), 1);
    EXPECT_THAT(said, ElementsAre());
}
