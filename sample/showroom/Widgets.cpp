// Widgets: what layouts are made of, and how they tell of touches.
#include "Room.h"
#include "engine/Button.h"
#include "engine/TextInput.h"

using namespace engine;

namespace showroom {

namespace {

// Ends in a slash, so that a file name can be put right behind it.
const std::string kStyle = "ql_resource/ui/style/";

// look picks the normal and the pressed picture: "button-red" stands for button-red.png and
// button-red-pressed.png. The third picture, button-off.png, is the same for every look.
Button* createButton(const std::string& title, const std::string& look = "button") {
    Button* button =
        Button::create(kStyle + look + ".png", kStyle + look + "-pressed.png", kStyle + "button-off.png");
    button->setNineSlice(true, {20, 22, 20, 12});
    button->setContentSize({130, 56});
    button->setTitle(title);
    button->setTitleColor({74, 37, 8});
    return button;
}

Sprite* createFrame(const std::string& name) {
    Sprite* frame = Sprite::create(kStyle + name);
    frame->setNineSlice(true, {14, 14, 20, 20});
    return frame;
}

// Counts up while the finger stays on the button, faster and faster.
void showHolding(Widget* stage) {
    Text* amount = Text::create("1", "", 30);
    amount->setPosition(stage->getMiddle() - Vec2(60, 0));
    stage->addChild(amount);
    Button* plus = Button::create(kStyle + "plus.png");
    plus->setPosition(stage->getMiddle() + Vec2(40, 0));
    plus->setName("plus");
    stage->addChild(plus);
    // held adds up the time of a press and falls back to 0 when the button is let go. The first
    // tick of a press counts at once, then nothing happens until 0.4 seconds are reached, and from
    // there on each tick counts.
    plus->schedule("count", [plus, amount, held = 0.0f, count = 1](float dt) mutable {
        held = plus->isPressed() ? held + dt : 0;
        // On the first tick held is 0 + dt and thus exactly dt, which is how it is told from the
        // later ones. At 30 ticks a second the number rises once, rests for about ten ticks and
        // then goes up by 30 a second.
        if (held == 0 || (held != dt && held < 0.4f)) return;
        amount->setString(std::to_string(++count));
    });
}

}  // namespace

// The cards take all 18 places of the board. playWidgets() finds its targets by the names that are
// set here, such as "counter", "pad" and "plus", so a name has to be changed in both functions.
void fillWidgets(Board& board) {
    // Ended comes only when the finger lifts inside, and may destroy everything around the button.
    Button* counter = createButton("Touch");
    counter->setName("counter");
    // The number of touches lives in the handler itself, which is why the lambda is mutable.
    counter->setTouchHandler([touches = 0](Widget* sender, TouchPhase phase) mutable {
        if (phase == TouchPhase::Ended)
            static_cast<Button*>(sender)->setTitle("Touched " + std::to_string(++touches));
    });
    board.show("A button with three pictures", counter);

    // Bright is only the look: this one can still be touched.
    Button* dimmed = createButton("Not yet");
    dimmed->setBright(false);
    board.show("Not bright", dimmed);

    // Both pictures take children; each shows with its picture.
    Button* battle = createButton("", "button-red");
    // setBrightStyle() answers the picture of the style that it switches to, so the button goes
    // through both styles to have a sign put on each.
    for (auto style : {Button::Style::Normal, Button::Style::Highlight}) {
        Sprite* picture = battle->setBrightStyle(style);
        Sprite* sign = Sprite::createWithFrame(style == Button::Style::Normal ? "gem/green" : "gem/violet");
        sign->setPosition(picture->getMiddle());
        picture->addChild(sign);
    }
    // The loop ends with Highlight; without this line the button would start out highlighted.
    battle->setBrightStyle(Button::Style::Normal);
    board.show("Something on each picture", battle);

    CheckBox* box = CheckBox::create();
    box->loadTextures(kStyle + "check.png", kStyle + "tick.png");
    box->setSelected(true);
    box->setName("box");
    board.show("A check box", box);

    // What stands on a bar counts in the bar's own points: the star rides on its end.
    Widget* hall = board.card("A loading bar with a marker", 2);
    LoadingBar* bar = LoadingBar::create();
    bar->loadTexture(kStyle + "bar-green.png");
    bar->loadTrack(kStyle + "bar-back.png");
    bar->setNineSlice(true, {10, 8, 20, 6});
    bar->setContentSize({300, 24});
    bar->setPosition(hall->getMiddle());
    hall->addChild(bar);
    Sprite* marker = Sprite::create("showroom/star.png");
    marker->setScale(0.5f);
    bar->addChild(marker);
    bar->setPercent(0);
    bar->runAction(repeatForever(sequence({progressTo(2, 100), delay(0.5f), progressTo(0.5f, 0)})));
    // The bar is 300 points long, so one per cent is 3 points: at 50 the star stands at 150. 12 is
    // half of the bar's height.
    bar->schedule("marker", [bar, marker](float) { marker->setPosition(bar->getPercent() * 3, 12); });

    // Every widget can take touches. Moved goes on outside; then the end is a cancel.
    Widget* pad = board.card("What a widget hears", 2);
    Panel* panel = Panel::create();
    panel->setBackgroundImage(kStyle + "well.png");
    panel->setBackgroundNineSlice(true, {14, 14, 20, 20});
    panel->setContentSize({320, 110});
    panel->setPosition(18, 24);
    panel->setTouchEnabled(true);
    panel->setName("pad");
    Text* heard = Text::create("touch here", "", 20);
    heard->setPosition(panel->getMiddle());
    panel->addChild(heard);
    panel->setTouchHandler([heard](Widget* sender, TouchPhase phase) {
        // Looked up by the number of the phase, so the order has to be that of TouchPhase.
        static const char* const kNames[] = {"began", "moved", "ended", "cancelled"};
        // Turned into the panel's own points, so the numbers do not depend on where the card lies
        // on the page.
        Vec2 finger = sender->toLocal(sender->getTouchMovePosition());
        heard->setString(std::string(kNames[int(phase)]) + " at " + std::to_string(int(finger.x)) + ", " +
                         std::to_string(int(finger.y)));
    });
    pad->addChild(panel);

    Widget* line = board.card("A text field, as layouts hold it", 2);
    Sprite* frame = createFrame("field.png");
    frame->setContentSize({300, 50});
    frame->setPosition(line->getMiddle());
    line->addChild(frame);
    // Added after its frame, so it lies above it. 272 points within 300 leave 14 free on either
    // side.
    TextField* field = TextField::create();
    field->setContentSize({272, 40});
    field->setPosition(line->getMiddle());
    field->setPlaceholder("Your name");
    field->setMaxLength(18);
    field->setName("field");
    line->addChild(field);

    EditBox* letter = EditBox::create({330, 110}, createFrame("field.png"));
    letter->setPlaceHolder("An edit box with several lines");
    letter->setName("letter");
    board.show("An edit box brings its frame", letter, 2);

    // A deep copy, without the handlers.
    Widget* copies = board.card("Copies of one widget", 2);
    // Only a pattern: it is not added to the page itself, its four copies are.
    Panel* model = Panel::create();
    model->setBackgroundImage(kStyle + "panel-gold.png");
    model->setBackgroundNineSlice(true, {14, 14, 20, 20});
    model->setContentSize({70, 70});
    ImageView* gem = ImageView::create("gem/red", TextureSource::Frame);
    gem->setPosition(model->getMiddle());
    gem->setName("gem");
    model->addChild(gem);
    for (int i = 0; i < 4; ++i) {
        Widget* copy = model->clone();
        // The copies are 70 wide and 84 apart, so they start at 25, 109, 193 and 277 with 14
        // points between them.
        copy->setPosition(25 + float(i) * 84, 45);
        // The name was copied along with the widget and leads to the picture inside this copy. The
        // cast holds because the model's "gem" is an ImageView.
        auto* own = static_cast<ImageView*>(copy->getChildByName("gem"));
        const char* const names[] = {"gem/red", "gem/green", "gem/blue", "gem/violet"};
        own->loadTexture(names[i], TextureSource::Frame);
        copies->addChild(copy);
    }

    // Behind an enabled panel nothing can be touched, whether it has a picture or not.
    Widget* covered = board.card("A panel keeps touches away", 2);
    Button* below = createButton("Out of reach");
    below->setContentSize({190, 56});
    below->setPosition(covered->getMiddle());
    covered->addChild(below);
    // Added after the button, so it lies above it. It is as large as the stage; the caption of the
    // card stays uncovered.
    Panel* mask = Panel::create();
    mask->setContentSize(covered->getContentSize());
    mask->setBackgroundColor({12, 8, 32, 110});
    mask->setTouchEnabled(true);
    covered->addChild(mask);

    showHolding(board.card("Goes on while it is held", 2));
}

// Leaves something to see on the controls: the counter ends at "Touched 2", and the plus is held
// for a second, which is well past the 0.4 seconds that showHolding() waits.
void playWidgets(Driver& player) {
    player.tap("counter");
    player.tap("counter");
    player.tap("pad");
    Node* plus = player.find("plus");
    player.press(plus->toWorld(plus->getMiddle()));
    player.wait(1);
    player.release(plus->toWorld(plus->getMiddle()));
    // type() is told no target. The tap before it chooses who gets the words, so the two calls
    // belong together.
    player.tap("letter");
    player.type("Dear knight,\ncome home");
    player.tap("field");
    player.type("Galant");
}

}  // namespace showroom
