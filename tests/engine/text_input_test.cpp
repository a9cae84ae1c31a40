// Fields and boxes in which the player writes.
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/TextInput.h"

using namespace engine;

namespace {

struct Writing : testing::Test {
    Driver player;
    Node* scene = Director::get().getScene();
    std::string heard;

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
    EXPECT_EQ(heard, "aiixxidr");
}

TEST_F(Writing, KeepsToTheLimitsOfTheField) {
    TextField* field = addField();
    field->setMaxLength(5);
    field->setCapitalise(true);
    field->attach();
    player.type("ab\xE4\xB8\xAD\xE6\x96\x87xyz");  // counted in letters, not in bytes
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
    EXPECT_EQ(heard, "aids");

    // A field that leaves the screen tells nothing: its window is gone.
    player.tap("field");
    heard.clear();
    field->removeFromParent();
    player.type("x");
    player.frames();
    EXPECT_EQ(heard, "");
}

TEST_F(Writing, InAnEditBoxIsToldToItsDelegate) {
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
