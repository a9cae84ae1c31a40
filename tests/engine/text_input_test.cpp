// Fields and boxes in which the player writes.
#include <SDL.h>

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/TextInput.h"

using namespace engine;

namespace {

// The keyboard on a phone's screen, which this machine hasn't got.
struct ScreenKeyboard {
    // The phone test ends its loop with false, so the tests around it run as on a machine without
    // such a keyboard, whatever their order.
    bool exists = false;
    SDL_Rect spared{};
} screenKeyboard;

}  // namespace

// These stand before the system's own.
SDL_bool SDL_HasScreenKeyboardSupport() {
    return screenKeyboard.exists ? SDL_TRUE : SDL_FALSE;
}
void SDL_SetTextInputRect(const SDL_Rect* rect) {
    screenKeyboard.spared = *rect;
}

namespace {

struct Writing : testing::Test {
    // Members are destroyed in reverse order, so this has to stay declared above player: the
    // handlers still append to it while player shuts down.
    std::string heard;  // outlives the player, whose end is heard as well
    Driver player;
    Node* scene = Director::get().getScene();

    // Repeated calls give fields of the same name around the same middle, so a later one lies on
    // an earlier one. Tests with several fields therefore call attach() instead of tapping by
    // name, and all of them write into the same heard.
    TextField* addField(Size size = {200, 30}) {
        TextField* field = TextField::create();
        field->setName("field");
        field->setContentSize(size);
        field->setPosition(200, 300);
        // a(ttached) d(etached) i(nserted) x (deleted)
        field->setEventHandler([this](TextField*, TextField::Event event) { heard += "adix"[int(event)]; });
        field->setReturnHandler([this](TextField*) { heard += "r"; });
        scene->addChild(field);
        return field;
    }
};

}  // namespace

TEST_F(Writing, GoesToTheFieldThatWasTouched) {
    TextField* field = addField();
    player.type("nobody");
    EXPECT_EQ(field->getString(), "");
    EXPECT_TRUE(player.tap("field"));
    player.type("Zo\xC3\xAB");
    player.type("!");
    player.key(Key::Backspace);
    player.key(Key::Backspace);  // a whole letter
    player.type("\xC3");         // half a letter
    player.type("\te\n");        // nothing that a line cannot hold
    EXPECT_EQ(field->getString(), "Zoe");
    player.key(Key::Enter);
    player.type("more");
    EXPECT_EQ(field->getString(), "Zoe");
    // Attached, "Zoë" and "!" inserted, two letters deleted, "e" inserted, then Enter detaches
    // before it reports the return. The half letter leaves no trace, and "more" comes after the
    // end.
    EXPECT_EQ(heard, "aiixxidr");
}

TEST_F(Writing, GoesOnWhereTheCursorStands) {
    TextField* field = addField();
    // The field's first child is the Text that shows its content. The cast is unchecked, so a new
    // child in front of it would break these tests.
    auto* shown = static_cast<Text*>(field->getChildren()[0].get());
    // A letter's position is in the text's own space. The offset moves the tap just inside the
    // letter, and shown is captured by reference because it points to other fields' texts further
    // down.
    auto tapBefore = [&](size_t letter) {
        player.tap(shown->toWorld(shown->getLetterPosition(letter) + Vec2(1, 5)));
    };
    player.tap("field");
    player.type("Zo\xC3\xAB wins");
    // Five steps back from the end of eight letters stand behind the "ë". Backspace takes it,
    // Right passes the blank, and "e " goes in before "wins".
    for (Key key : {Key::Left, Key::Left, Key::Left, Key::Left, Key::Left, Key::Backspace, Key::Right})
        player.key(key);
    player.type("e ");
    EXPECT_EQ(field->getString(), "Zo e wins");
    tapBefore(0);
    player.type(">");
    player.key(Key::Left);
    player.key(Key::Left);
    player.key(Key::Backspace);  // there is nothing before it
    EXPECT_EQ(field->getString(), ">Zo e wins");

    // What does not fit moves along.
    field->setString(std::string(100, 'a') + "z");
    // Position 101 is the end behind the last letter, where the cursor stands after setString. It
    // has to be at the field's right edge, 200 + 100.
    EXPECT_NEAR(shown->toWorld(shown->getLetterPosition(101)).x, 300, 3);
    tapBefore(95);
    player.type("b");
    // More steps than the 102 letters there are: the cursor stops at the start, and the text has
    // moved back to the field's left edge at 100.
    for (int i = 0; i < 200; ++i)
        player.key(Key::Left);
    player.type("c");
    EXPECT_EQ(field->getString(), "c" + std::string(95, 'a') + "b" + std::string(5, 'a') + "z");
    EXPECT_EQ(shown->toWorld({0, 0}).x, 100);

    // Several lines, and stars for letters.
    TextField* tall = addField({200, 100});
    tall->setMultiLine(true);
    tall->attach();
    player.type("a\nbc\n");
    shown = static_cast<Text*>(tall->getChildren()[0].get());
    // Line breaks count as letters here: "a" is 0, the break 1, "b" 2 and "c" 3.
    tapBefore(3);
    player.type("-");
    EXPECT_EQ(tall->getString(), "a\nb-c\n");
    TextField* secret = addField();
    secret->setPasswordMode(true);
    secret->attach();
    player.type("\xC3\xAB\xC3\xAB");
    shown = static_cast<Text*>(secret->getChildren()[0].get());
    tapBefore(1);
    player.type("1");
    // The literal is split because a hex escape takes all hex digits that follow, so "\xAB1" would
    // swallow the 1.
    EXPECT_EQ(secret->getString(),
              "\xC3\xAB"
              "1\xC3\xAB");
}

TEST_F(Writing, KeepsToTheLimitsOfTheField) {
    TextField* field = addField();
    field->setMaxLength(5);
    field->setCapitalise(true);
    field->attach();
    player.type("ab\xE4\xB8\xAD\xE6\x96\x87xyz");  // counted in letters, not in bytes
    // A, B, two Chinese letters and X make five letters in nine bytes. The rest is cut, and typing
    // into the full field isn't reported as an insertion.
    EXPECT_EQ(field->getString(), "AB\xE4\xB8\xAD\xE6\x96\x87X");
    player.type("z");
    EXPECT_EQ(heard, "ai");

    TextField* tall = addField({200, 100});
    tall->setMultiLine(true);
    tall->attach();
    player.type("a");
    player.key(Key::Enter);
    player.type("b");
    EXPECT_EQ(tall->getString(), "a\nb");
    // Only one field is attached at a time: attaching the tall one has ended the first.
    EXPECT_FALSE(field->isAttached());

    // A password is not shown.
    TextField* secret = addField();
    secret->setPasswordMode(true);
    secret->setString("1l1l");
    Text* shown = static_cast<Text*>(secret->getChildren()[0].get());
    EXPECT_EQ(shown->getString(), "****");
    EXPECT_EQ(secret->getString(), "1l1l");
}

TEST_F(Writing, EndsBeforeTheNextTouchIsHeard) {
    TextField* field = addField();
    Button* send = Button::create();
    send->setName("send");
    send->setContentSize({50, 50});
    send->setPosition(500, 300);
    send->setTouchHandler([&](Widget*, TouchPhase phase) {
        if (phase == TouchPhase::Began) heard += "s";
    });
    scene->addChild(send);
    player.tap("field");
    player.tap("field");
    player.type("hi");
    player.tap("send");
    // The second tap on the attached field isn't heard as another "a", and "d" comes before the
    // button's "s".
    EXPECT_EQ(heard, "aids");

    // A field that leaves the screen tells nothing: its window is gone.
    player.tap("field");
    heard.clear();
    field->removeFromParent();
    player.type("x");
    player.frames();
    EXPECT_EQ(heard, "");
}

TEST_F(Writing, OnAPhoneBringsItsKeyboardAndLeavesTheTextInSight) {
    ASSERT_TRUE(Director::get().openView("test"));
    addField({200, 40});  // from 100 to 300, and from 280 to 320
    for (bool isPhone : {true, false}) {
        // The spared rectangle is emptied for both rounds, so that without a screen keyboard it
        // shows that nobody has set it.
        screenKeyboard = {isPhone, {}};
        player.tap("field");
        EXPECT_TRUE(SDL_IsTextInputActive());
        // SDL counts from the top of the 640 high screen and the scene from the bottom, so the
        // field's upper edge at 320 becomes 640 - 320.
        const SDL_Rect spared = screenKeyboard.spared;
        EXPECT_EQ(Rect(spared.x, spared.y, spared.w, spared.h),
                  isPhone ? Rect(100, 640 - 320, 200, 40) : Rect());
        SDL_StopTextInput();  // what a phone's back key does when it hides the keyboard
        player.tap("field");
        EXPECT_EQ(SDL_IsTextInputActive(), isPhone ? SDL_TRUE : SDL_FALSE);
        player.key(Key::Back);
        EXPECT_FALSE(SDL_IsTextInputActive());
    }
    Director::get().closeView();
}

TEST_F(Writing, InAnEditBoxIsToldToItsDelegate) {
    // Both setText calls come from inside callbacks, and neither is reported as a change. "old" is
    // there before the typing, so "er" makes "older", which fills the limit of five and leaves no
    // room for "!".
    struct Delegate : EditBoxDelegate {
        std::string heard;
        void editBoxEditingDidBegin(EditBox* box) override {
            heard += "begin ";
            box->setText("old");
        }
        void editBoxEditingDidEnd(EditBox* box) override {
            heard += "end:" + box->getText() + " ";
            box->setText("");
        }
        void editBoxTextChanged(EditBox*, const std::string& text) override { heard += text + " "; }
        void editBoxReturn(EditBox*) override { heard += "return "; }
    } delegate;
    Sprite* frame = Sprite::create();
    EditBox* box = EditBox::create({300, 40}, frame);
    frame->setOpacity(0);
    box->setDelegate(&delegate);
    box->setMaxLength(5);
    box->setName("box");
    box->setPosition(300, 300);
    scene->addChild(box);
    player.tap("box");
    player.type("er");
    player.type("!");
    player.key(Key::Enter);
    EXPECT_EQ(delegate.heard, "begin older end:older return ");
    EXPECT_EQ(box->getText(), "");
    box->setEnabled(false);
    player.tap("box");
    player.type("x");
    EXPECT_EQ(box->getText(), "");
}
