// Touches of widgets, buttons and their pictures, copies.
#include "engine/Actions.h"
#include "engine/Button.h"
#include "engine/Find.h"
#include "engine/ListView.h"
#include "engine/ScrollView.h"
#include "tests/engine/Screen.h"

using namespace engine;

namespace {

// A touchable panel that writes down what it hears: b(egan) m(oved) e(nded) c(ancelled).
Panel* addPanel(Node* parent, Rect place, std::string* heard) {
    // The position given is the lower left corner: the tests find a panel placed at 100,100 with
    // size 100 by 50 under a finger at 150,120 and not under one at 300,110.
    Panel* panel = Panel::create();
    panel->setContentSize({place.width, place.height});
    panel->setPosition(place.x, place.y);
    panel->setTouchEnabled(true);
    // The phase's number is the index into the letters, so they must stand in the order of the
    // enum. The handler keeps only the pointer, so the string has to live as long as the panel can
    // still be touched.
    panel->setTouchHandler([heard](Widget*, TouchPhase phase) { *heard += "bmec"[int(phase)]; });
    parent->addChild(panel);
    return panel;
}

struct Touches : testing::Test {
    std::string heard;  // outlives the player, whose end is heard as well
    std::string below;
    Driver player;
    // Declared after player, so the scene is asked for only once the Driver has been built.
    Node* scene = Director::get().getScene();

    // A press in place sends no move, so it is heard as "be", while one with two points is heard
    // as "bme" or "bmc". Frames run after each step, so that whatever waits for the next frame has
    // happened before the next step.
    void press(Vec2 from, Vec2 to) {
        player.press(from);
        player.frames();
        if (to != from) player.move(to);
        player.frames();
        player.release(to);
        player.frames();
    }
};

}  // namespace

// The panel spans x from 100 to 200 and y from 100 to 150. Moving to 190,110 stays within it and
// ends the touch; 300,110 is outside, so the release is heard as a cancel.
TEST_F(Touches, EndOnlyInsideAndAreCancelledOutside) {
    Panel* panel = addPanel(scene, {100, 100, 100, 50}, &heard);
    press({150, 120}, {150, 120});
    EXPECT_EQ(heard, "be");
    heard.clear();
    press({150, 120}, {190, 110});
    EXPECT_EQ(heard, "bme");
    heard.clear();
    press({150, 120}, {300, 110});
    EXPECT_EQ(heard, "bmc");
    // The start stays where the finger came down, even after it has moved and been cancelled.
    EXPECT_EQ(panel->getTouchBeganPosition(), Vec2(150, 120));
    // The end is kept in the scene's coordinates. Less the panel's corner, 300,110 becomes 200,10,
    // which also shows that a cancelled touch records where it stopped.
    EXPECT_EQ(panel->toLocal(panel->getTouchEndPosition()), Vec2(200, 10));
    heard.clear();
    panel->trigger(TouchPhase::Ended);  // by code, without a finger
    EXPECT_EQ(heard, "e");
    EXPECT_FALSE(panel->isPressed());
}

// Each case changes one thing, taps and changes it back. A second panel lies at the same place
// underneath, so a touch that the upper one does not take is heard there: one of the two strings
// is "be" and the other stays empty.
TEST_F(Touches, ReachWhatCanBeSeenWhateverItsLook) {
    Panel* around = Panel::create();
    // Smaller than the point of the tap, 150,150, although the panel inside reaches beyond it. So
    // the tap hits the panel as long as nothing is clipped and misses it once this one clips its
    // children.
    around->setContentSize({140, 140});
    scene->addChild(around);
    addPanel(scene, {100, 100, 100, 100}, &below)->setLocalZ(-1);
    Panel* panel = addPanel(around, {100, 100, 100, 100}, &heard);
    const struct {
        const char* what;
        std::function<void(bool)> change;
        bool reached;
    } cases[] = {
        {"opacity 0", [&](bool on) { panel->setOpacity(on ? 0 : 255); }, true},
        {"not bright", [&](bool on) { panel->setBright(!on); }, true},
        {"disabled", [&](bool on) { panel->setTouchEnabled(!on); }, false},
        {"hidden", [&](bool on) { panel->setVisible(!on); }, false},
        {"within something hidden", [&](bool on) { around->setVisible(!on); }, false},
        {"cut off", [&](bool on) { around->setClipping(on); }, false},
        {"shrunk to nothing", [&](bool on) { panel->setScale(on ? 0 : 1); }, false},
        {"as usual", [](bool) {}, true},
    };
    for (const auto& c : cases) {
        heard.clear();
        below.clear();
        c.change(true);
        player.tap(Vec2(150, 150));
        // Undone before the checks, so that a failing case does not spoil the next ones. The last
        // case changes nothing and would fail if something had not been put back.
        c.change(false);
        EXPECT_EQ(heard, c.reached ? "be" : "") << c.what;
        EXPECT_EQ(below, c.reached ? "" : "be") << c.what;
    }
    // The touch now goes on to the panel underneath, so both hear "be", which makes "bebe"
    // together.
    panel->setSwallowTouches(false);
    heard.clear();
    player.tap(Vec2(150, 150));
    EXPECT_EQ(heard + below, "bebe");
}

// The number after the point is the finger. A panel follows the finger that pressed it first,
// wherever that goes, and ignores others until it is let go.
TEST_F(Touches, KeepTheirFingers) {
    std::string stick, button;
    addPanel(scene, {0, 0, 100, 100}, &stick);
    Panel* second = addPanel(scene, {200, 0, 100, 100}, &button);
    player.press({50, 50}, 0);
    player.press({250, 50}, 1);
    player.press({260, 50}, 2);  // another one on the same button changes nothing
    player.move({250, 60}, 0);   // over the button, but it belongs to the stick
    player.release({260, 50}, 2);
    // Finger 2 has been lifted over the panel, but finger 1 pressed it and still holds it.
    EXPECT_TRUE(second->isPressed());
    player.release({250, 50}, 1);
    // Finger 0 is back over the stick when it is lifted, so the stick hears an end and not a
    // cancel, in spite of the way it took.
    player.release({50, 50}, 0);
    EXPECT_EQ(stick, "bme");
    EXPECT_EQ(button, "be");
}

// The handler removes the window, and its own button with it, while the button is still telling of
// the touch. The sender must stay alive until the handler returns and be destroyed afterwards,
// which the weak reference shows.
TEST_F(Touches, MayDestroyTheWindowFromWithin) {
    Panel* window = addPanel(scene, {0, 0, 500, 500}, &below);
    Button* button = Button::create();
    button->setContentSize({100, 100});
    button->setPosition(200, 200);
    window->addChild(button);
    Weak<Button> observer = button;
    button->setTouchHandler([&](Widget* sender, TouchPhase phase) {
        if (phase != TouchPhase::Ended) return;
        scene->removeAllChildren();
        // This replaces the function that is running. The next line still uses what it captured,
        // so the closure has to outlive its own replacement.
        sender->setTouchHandler(nullptr);
        heard = sender->isRunning() ? "still there" : "gone";
    });
    player.tap(Vec2(200, 200));
    EXPECT_EQ(heard, "gone");
    EXPECT_EQ(below, "");
    EXPECT_FALSE(observer);
}

TEST_F(Touches, AreCountedByHandlersThatMayReplaceThemselves) {
    Panel* panel = addPanel(scene, {100, 100, 100, 100}, &heard);
    // The count lives in the closure, so it grows only if the same closure is called each time and
    // not a fresh copy of it. Began phases return before the increment, so three taps make 3.
    panel->setTouchHandler([this, touches = 0](Widget* sender, TouchPhase phase) mutable {
        if (phase != TouchPhase::Ended || ++touches < 3) return;
        // Long enough not to fit into the string object itself in the usual libraries, so a
        // closure destroyed too early would take the characters with it.
        std::string last = std::string(40, 'x');
        sender->setTouchHandler([this, last](Widget*, TouchPhase) { heard += last; });
        heard += std::to_string(touches);
    });
    for (int i = 0; i < 3; ++i)
        player.tap(Vec2(150, 150));
    // The new handler has not been called yet: the third end was still told to the old one, which
    // added its count after the exchange.
    EXPECT_EQ(heard, "3");

    TouchListener* listener = TouchListener::create();
    listener->began = [&, own = std::string(40, 'y')](const Touch&) {
        // Clears the function that is running, and own is read afterwards. The second tap finds no
        // function and adds nothing.
        listener->began = nullptr;
        heard += own;
        return true;
    };
    panel->addTouchListener(listener);
    // Silences the handler set above, which would add its own 40 letters. The listener is heard
    // nevertheless, as it does not depend on this switch.
    panel->setTouchEnabled(false);
    player.tap(Vec2(150, 150));
    player.tap(Vec2(150, 150));
    EXPECT_EQ(heard, "3" + std::string(40, 'y'));
}

TEST_F(Touches, OfACheckBoxChangeItAndTellOnce) {
    CheckBox* box = CheckBox::create();
    box->setContentSize({40, 40});
    box->setPosition(100, 100);
    scene->addChild(box);
    box->setSelectedHandler([&](CheckBox*, bool selected) { heard += selected ? "on " : "off "; });
    // Selecting by code changes the box without calling the handler, so nothing has been heard
    // yet.
    box->setSelected(true);
    EXPECT_EQ(heard, "");
    player.tap(Vec2(100, 100));
    // Let go outside the box, so the touch is cancelled and the state stays off. Only the two taps
    // count: "off ", then "on ".
    press({100, 100}, {300, 100});
    player.tap(Vec2(100, 100));
    EXPECT_EQ(heard, "off on ");
    EXPECT_TRUE(box->isSelected());
}

TEST(Copies, HaveEverythingButHandlers) {
    Driver player;
    std::string heard;
    Node* scene = Director::get().getScene();
    Panel* row = addPanel(scene, {10, 20, 300, 60}, &heard);
    row->setName("chat/row");
    row->setTag(7);
    row->setVisible(false);
    row->setOpacity(100);
    Text* text = Text::create("Lv. 5", "", 30);
    text->setName("level");
    text->setColor({1, 2, 3});
    text->setTextArea({200, 0});
    row->addChild(text, 3);
    Button* button = Button::create();
    button->setContentSize({80, 30});
    button->setName("ok");
    button->setTitle("OK");
    row->addChild(button);
    ListView* list = ListView::create();
    list->setName("list");
    list->setContentSize({100, 50});
    list->setItemsMargin(5);
    for (int i = 0; i < 3; ++i) {
        Text* item = Text::create(std::to_string(i));
        item->setName("item");
        list->pushBackItem(item);
    }
    row->addChild(list);

    // The cast shows that the copy has the type of the original, and the assertion after it stops
    // the test before a null pointer is used.
    auto* copy = dynamic_cast<Panel*>(row->clone());
    ASSERT_TRUE(copy);
    EXPECT_FALSE(copy->isVisible());
    EXPECT_FALSE(copy->hasTouchHandler());
    EXPECT_TRUE(copy->isTouchEnabled());
    EXPECT_EQ(copy->getName(), "chat/row");
    EXPECT_EQ(copy->getTag(), 7);
    EXPECT_EQ(copy->getOpacity(), 100);
    EXPECT_EQ(copy->getContentSize(), Size(300, 60));
    EXPECT_EQ(copy->getChildrenCount(), 3u);
    Text* level = need<Text>(copy, "level");
    EXPECT_NE(level, text);
    EXPECT_EQ(level->getString(), "Lv. 5");
    EXPECT_EQ(level->getContentSize(), text->getContentSize());
    EXPECT_EQ(level->getColor(), Color3B(1, 2, 3));
    EXPECT_EQ(level->getLocalZ(), 3);
    EXPECT_EQ(need<Button>(copy, "ok")->getTitle(), "OK");
    // If the parts that a button makes for itself were cloned as well as made anew, the copy would
    // have more children than the original.
    EXPECT_EQ(need<Button>(copy, "ok")->getChildrenCount(), button->getChildrenCount());
    ListView* rows = need<ListView>(copy, "list");
    // The items must be known to the list as items, not merely be its children, or getItem would
    // not find them.
    ASSERT_EQ(rows->getItemCount(), 3);
    EXPECT_EQ(static_cast<Text*>(rows->getItem(2))->getString(), "2");
}

// As game widgets do that take the place of one from a layout.
class Counter : public Text {
public:
    static Counter* create() { return make<Counter>(); }
};

// copyCommonFrom takes name, place, anchor and colour but leaves the children behind. copyAllFrom
// also takes the string, the font size and copies of the children, while the original keeps its
// own.
TEST(Copies, ReplaceAWidgetInPlace) {
    Driver player;
    Panel* window = Panel::create();
    Text* old = Text::create("5", "", 24);
    old->setName("count");
    old->setAnchorPoint({1, 0});
    old->setPosition(50, 60);
    old->setColor({9, 8, 7});
    old->addChild(Text::create("child"));
    window->addChild(old, 4);

    Counter* counter = Counter::create();
    counter->copyCommonFrom(old);
    EXPECT_EQ(counter->getName(), "count");
    EXPECT_EQ(counter->getPosition(), Vec2(50, 60));
    EXPECT_EQ(counter->getAnchorPoint(), Vec2(1, 0));
    EXPECT_EQ(counter->getColor(), Color3B(9, 8, 7));
    EXPECT_EQ(counter->getChildrenCount(), 0u);
    // A longer number is not wrapped at the old one's width.
    counter->setString("1234567");
    EXPECT_EQ(counter->getLineCount(), 1);

    counter = Counter::create();
    counter->copyAllFrom(old);
    EXPECT_EQ(counter->getString(), "5");
    EXPECT_EQ(counter->getFontSize(), 24);
    EXPECT_EQ(counter->getChildrenCount(), 1u);
    EXPECT_EQ(old->getChildrenCount(), 1u);
}

// A widget made from one of these takes its size in points: 40 by 40 for r.png and g.png, 10 by 10
// for b.png. The letter is what letters() reports where the picture is drawn, and a dot stands for
// nothing.
struct Pictures : Screen {
    Pictures() {
        writePicture("r.png", {"r"}, 40);
        writePicture("g.png", {"g"}, 40);
        writePicture("b.png", {"b"}, 10);
    }
};

TEST_F(Pictures, OfAButtonTakeChildrenThatStayWhenItIsClear) {
    Button* button = Button::create("r.png", "g.png");
    EXPECT_EQ(button->getContentSize(), Size(40, 40));  // at once
    button->setPosition(100, 100);
    scene->addChild(button);
    // A mark on the normal and one on the pressed picture.
    for (auto style : {Button::Style::Normal, Button::Style::Highlight}) {
        Sprite* mark = Sprite::create("b.png");
        // The button's corner is at 80,80, so the marks are drawn around 90,100 and 110,100. The
        // third point below, 100,115, is covered by neither and shows the button's own picture.
        mark->setPosition(style == Button::Style::Normal ? 10 : 30, 20);
        button->setBrightStyle(style)->addChild(mark);
    }
    button->setBrightStyle(Button::Style::Normal);
    const std::vector<Vec2> points = {{90, 100}, {110, 100}, {100, 115}};
    draw();
    EXPECT_EQ(letters(points), "brr");
    player.press({100, 100});
    draw();
    EXPECT_EQ(letters(points), "gbg");
    player.release({100, 100});
    // Hides the button's pictures but not what was added to them: only the mark of the current
    // style is left, the normal one now and the other during the press.
    button->setOpacity(0);
    draw();
    EXPECT_EQ(letters(points), "b..");
    player.press({100, 100});
    draw();
    EXPECT_EQ(letters(points), ".b.");
    player.release({100, 100});

    // Removing the children leaves the pictures.
    button->setOpacity(255);
    button->addChild(ImageView::create("b.png"));
    // Only what callers add is counted here, not the pictures of the button. Removing all children
    // spares the pictures and also the marks on them.
    EXPECT_EQ(button->getAddedChildren().size(), 1u);
    button->removeAllChildren();
    draw();
    EXPECT_EQ(letters(points), "brr");
}

TEST_F(Pictures, AreCopiedWithTheirWidgets) {
    ImageView* image = ImageView::create("r.png");
    image->getSprite()->setFlipX(true);
    CheckBox* box = CheckBox::create();
    box->loadTextures("g.png", "b.png");
    box->setSelected(true);
    LoadingBar* bar = LoadingBar::create();
    bar->loadTexture("r.png");
    bar->setPercent(50);
    Panel* panel = Panel::create();
    panel->setAnchorPoint({0.5f, 0.5f});
    panel->setContentSize({40, 40});
    panel->setBackgroundImage("b.png");
    Panel* colored = Panel::create();
    colored->setAnchorPoint({0.5f, 0.5f});
    colored->setContentSize({40, 40});
    colored->setBackgroundColor({0, 255, 0, 255});
    int x = 100;
    std::vector<Vec2> first, second;
    for (Widget* widget : std::vector<Widget*>{image, box, bar, panel, colored, Button::create("g.png")}) {
        widget->setPosition(float(x), 100);
        scene->addChild(widget);
        Widget* copy = widget->clone();
        copy->setPosition(float(x), 200);
        scene->addChild(copy);
        // Left, middle and right of each widget. The box gives "gbg", because its 10 wide mark
        // covers only the middle, and the bar at 50 percent gives "r..", because its filled part
        // ends at the middle.
        for (int way : {-15, 0, 15}) {
            first.emplace_back(x + way, 100);
            second.emplace_back(x + way, 200);
        }
        x += 100;
    }
    draw();
    EXPECT_EQ(letters(first), "rrrgbgr..bbbgggggg");
    EXPECT_EQ(letters(second), letters(first));
}

TEST_F(Pictures, FadeWithTheirWidgetWhenAWindowFades) {
    ImageView* image = ImageView::create("r.png");
    image->setPosition(100, 100);
    scene->addChild(image);
    ImageView* clear = ImageView::create("g.png");
    clear->setPosition(200, 100);
    clear->setOpacity(0);
    scene->addChild(clear);
    // Every descendant, parents first: clear ones stay clear.
    std::function<void(Node*)> fadeIn = [&](Node* node) {
        // A copy that holds references, so the loop does not depend on the node's own list staying
        // as it is.
        std::vector<Ref<Node>> children = node->getChildren();
        for (const Ref<Node>& child : children) {
            // Must be read before it is set to 0, as it is both the goal of the fade and the sign
            // of whether to fade at all.
            uint8_t opacity = child->getOpacity();
            child->setOpacity(0);
            if (opacity > 0) child->runAction(fadeTo(0.5f, opacity));
            fadeIn(child);
        }
    };
    fadeIn(scene);
    draw();
    EXPECT_EQ(letters({{100, 100}, {200, 100}}), "..");
    player.wait(0.6f);
    draw();
    EXPECT_EQ(letters({{100, 100}, {200, 100}}), "r.");
}

TEST_F(Pictures, AreKeptWhenTheNewOneIsMissing) {
    ImageView* image = ImageView::create("r.png");
    image->setPosition(100, 100);
    scene->addChild(image);
    EXPECT_FALSE(image->loadTexture("absent.png"));
    EXPECT_EQ(image->getTextureName(), "r.png");
    EXPECT_TRUE(image->loadTexture("b.png"));
    // Without a size of its own the image takes that of each new picture. Once it has been given
    // 60 by 20 it keeps that: the last picture covers x from 70 to 130 and y from 90 to 110, so
    // 100,115 stays empty.
    EXPECT_EQ(image->getContentSize(), Size(10, 10));
    image->setContentSize({60, 20});
    EXPECT_TRUE(image->loadTexture("g.png"));
    draw();
    EXPECT_EQ(letters({{100, 100}, {72, 100}, {128, 100}, {100, 115}}), "ggg.");
}

TEST_F(Pictures, OfALoadingBarShowItsShare) {
    LoadingBar* bar = LoadingBar::create();
    bar->loadTexture("r.png");
    bar->setContentSize({100, 20});
    // With the corner as anchor the bar spans x from 100 to 200, so the points at 110, 150 and 190
    // lie at 10, 50 and 90 percent.
    bar->setAnchorPoint({});
    bar->setPosition(100, 100);
    scene->addChild(bar);
    const struct {
        float percent;
        bool fromRight;
        const char* shown;  // at a tenth, in the middle and at nine tenths
    } cases[] = {{0, false, "..."},   {20, false, "r.."}, {60, false, "rr."},
                 {100, false, "rrr"}, {20, true, "..r"},  {60, true, ".rr"},
                 {1e9f, true, "rrr"}, {-5, false, "..."}, {NAN, false, "..."}};
    for (const auto& c : cases) {
        // Values are limited to 0 to 100, and what is not a number counts as 0. At 20 percent from
        // the right, for example, x from 180 to 200 is filled and only 190 shows red.
        bar->setPercent(c.percent);
        bar->setDirection(c.fromRight ? LoadingBar::Direction::RightToLeft
                                      : LoadingBar::Direction::LeftToRight);
        draw();
        EXPECT_EQ(letters({{110, 110}, {150, 110}, {190, 110}}), c.shown) << c.percent;
    }
    // The last case was not a number, and the bar reports the value it has put in its place.
    EXPECT_EQ(bar->getPercent(), 0);
}
