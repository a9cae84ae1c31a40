/*
 * Sends simulated fingers and keys through the Driver and checks who hears them and in which
 * order. Most listeners append their name and a letter for the phase to one shared string, so a
 * single comparison covers both the receivers and their order. The tests build small node trees,
 * change their order, visibility or parents, sometimes from inside a listener, and repeat the
 * gesture. The last test does the same for key listeners and the text field that has the focus.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Input.h"
#include "engine/Node.h"

using namespace engine;

namespace {

struct InputTest : testing::Test {
    // Members are initialised in the order they stand, so the driver exists before the scene is
    // asked for.
    Driver driver;
    Node* scene = Director::get().getScene();
    std::string said;

    // A node whose listener writes down its name and what it hears: b, m, e, c.
    Node* layer(const std::string& name, bool claims, bool swallows, Node* parent = nullptr, int z = 0) {
        Node* node = Node::create();
        TouchListener* listener = TouchListener::create();
        listener->swallow = swallows;
        // The name and flags are copied because the listener outlives this call; said is reached
        // through the captured this pointer, so the listener must not be called after the fixture
        // is gone.
        listener->began = [=](const Touch&) {
            said += name + "b ";
            return claims;
        };
        listener->moved = [=](const Touch&) { said += name + "m "; };
        listener->ended = [=](const Touch&) { said += name + "e "; };
        listener->cancelled = [=](const Touch&) { said += name + "c "; };
        node->addTouchListener(listener);
        (parent ? parent : scene)->addChild(node, z);
        return node;
    }
    // One full gesture, starting from an empty record. The press is at x 100, which matters for
    // the Keyhole below.
    std::string touch(int finger = 0) {
        said.clear();
        driver.press({100, 100}, finger);
        driver.move({110, 100}, finger);
        driver.release({120, 100}, finger);
        return said;
    }
};

// Lets its children be touched only left of x 100: 99 passes, while the press of touch() at
// exactly 100 does not.
struct Keyhole : Node {
    static Keyhole* create() { return make<Keyhole>(); }
    bool letsTouchThrough(Vec2 point) const override { return point.x < 100; }
};

}  // namespace

TEST_F(InputTest, TheTopmostDrawnComesFirst) {
    layer("low", true, false);
    Node* middle = layer("middle", true, false, nullptr, 5);
    layer("behind", true, false, middle, -1);
    layer("front", true, false, middle, 1);
    // The order is the reverse of drawing: the child at z 1, its parent, the child at z -1, and
    // then the sibling at z 0 below the parent's 5. Nobody swallows, so all four hear each phase.
    EXPECT_EQ(touch(),
              "frontb middleb behindb lowb frontm middlem behindm lowm fronte middlee behinde lowe ");

    Node* top = layer("top", true, true, nullptr, 4500);
    top->setOpacity(0);
    EXPECT_EQ(touch(), "topb topm tope ") << "swallowed, also by what cannot be seen";
    top->setVisible(false);
    // This also silences front and behind, which are children of middle, and leaves only low.
    middle->setVisible(false);
    EXPECT_EQ(touch(), "lowb lowm lowe ") << "nothing reacts under an invisible ancestor";
    // Refusing the touch in began means that hole hears neither its move nor its end.
    layer("hole", false, true, nullptr, 10);
    EXPECT_EQ(touch(), "holeb lowb lowm lowe ") << "what is not claimed goes on, swallow flag or not";
}

TEST_F(InputTest, ClippedAndAbsentNodesAreOutOfReach) {
    Node* keyhole = Keyhole::create();
    scene->addChild(keyhole);
    Node* child = layer("child", true, true, keyhole);
    EXPECT_EQ(touch(), "");
    // A tap is a press and a release without a move between them.
    driver.tap(Vec2(99, 0));
    EXPECT_EQ(said, "childb childe ");
    child->setName("child");
    // Tapping by name reports whether the node could be reached. With the keyhole at the origin x
    // 99 is let through and 101 is not, and y -1 lies outside the screen.
    child->setPosition(99, 0);
    EXPECT_TRUE(driver.tap("child"));
    child->setPosition(101, 0);
    EXPECT_FALSE(driver.tap("child"));
    child->setPosition(0, -1);
    EXPECT_FALSE(driver.tap("child"));
    keyhole->setVisible(false);
    EXPECT_FALSE(driver.tap("child"));

    // This takes the child out of the hidden keyhole. Its position does not matter to touch(), as
    // a plain listener hears presses anywhere.
    scene->addChild(child);
    child->setTouchListenersEnabled(false);
    EXPECT_EQ(touch(), "");
    child->setTouchListenersEnabled(true);
    EXPECT_NE(touch(), "");
    child->removeFromParent(false);
    EXPECT_EQ(touch(), "") << "off the screen";
    scene->addChild(child);
    EXPECT_NE(touch(), "") << "listeners survive a removal without clean-up";
    // Removal with clean-up drops the listeners, so adding the node again does not bring them
    // back.
    child->removeFromParent(true);
    scene->addChild(child);
    EXPECT_EQ(touch(), "");
}

TEST_F(InputTest, ACallMayRemoveEverything) {
    // The window is removed from within each phase in turn. The killer is added last and so hears
    // first, which is why below misses the phase in which the window goes, and hears no cancel
    // either.
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended}) {
        SCOPED_TRACE(int(phase));
        Node* window = Node::create();
        scene->addChild(window);
        layer("below", true, false, window);
        Node* killer = Node::create();
        TouchListener* listener = TouchListener::create();
        std::string after = "the function goes on";
        // The removal can destroy the listener that owns this very function. Using the captured
        // text afterwards shows that the function is kept alive until it returns.
        auto kill = [this, window, after](const Touch&) {
            window->removeFromParent(false);
            said += after;
        };
        listener->began = [=](const Touch& touch) {
            if (phase == TouchPhase::Began) kill(touch);
            return true;
        };
        if (phase == TouchPhase::Moved) listener->moved = kill;
        if (phase == TouchPhase::Ended) listener->ended = kill;
        killer->addTouchListener(listener);
        window->addChild(killer);
        // Once the pool is empty the tree is what keeps these nodes alive, so the removal is a
        // real destruction and not just a detachment.
        drainPool();
        std::string before = phase == TouchPhase::Began   ? ""
                             : phase == TouchPhase::Moved ? "belowb "
                                                          : "belowb belowm ";
        EXPECT_EQ(touch(), before + after);
    }
}

TEST_F(InputTest, EveryFingerBelongsToItsNode) {
    Node* stick = layer("stick", true, true);
    driver.press({10, 10}, 0);
    // Hiding the stick does not take finger 0 from it, but finger 1 now passes it by and goes to
    // the button.
    stick->setVisible(false);
    layer("button", true, true);
    driver.press({200, 10}, 1);
    said.clear();
    driver.move({20, 10}, 0);
    driver.release({200, 10}, 1);
    driver.move({30, 10}, 0);
    // A cancel ends the claim, so the move after it reaches nobody.
    Director::get().touches().cancelled(0);
    driver.move({40, 10}, 0);
    EXPECT_EQ(said, "stickm buttone stickm stickc ");
}

TEST_F(InputTest, AListTakesAFingerOver) {
    Node* row = layer("row", true, true);
    Node* list = layer("list", true, false);
    TouchDispatcher& touches = Director::get().touches();
    // The list lies above the row and would claim the finger itself if it were visible.
    list->setVisible(false);
    driver.press({10, 10});
    EXPECT_TRUE(touches.holds(0, row));
    // The old holder hears a cancel, while the new one gets the finger without a began of its own.
    touches.handOver(0, row, list);
    EXPECT_FALSE(touches.holds(0, row));
    EXPECT_TRUE(touches.holds(0, list));
    EXPECT_EQ(said, "rowb rowc ");
}

TEST_F(InputTest, AllFingersOfAFrameAtOnce) {
    Node* node = Node::create();
    scene->addChild(node);
    TouchListener* listener = TouchListener::create();
    // This function is called once for each phase in a frame, with all the fingers concerned.
    // Finger 0 moves to 3 and then to 5 within the frame, and only the 5 is reported.
    listener->all = [&](TouchPhase phase, const std::vector<Touch>& touches) {
        said += std::to_string(int(phase)) + ":";
        for (const Touch& touch : touches)
            said += std::to_string(int(touch.position.x)) + " ";
    };
    node->addTouchListener(listener);
    driver.press({1, 1}, 0);
    driver.press({2, 1}, 1);
    driver.move({3, 1}, 0);
    driver.move({4, 1}, 1);
    driver.move({5, 1}, 0);
    EXPECT_EQ(said, "");
    driver.frames();
    EXPECT_EQ(said, "0:1 2 1:5 4 ");
    driver.release({6, 1}, 1);
    // The release is still waiting for the frame, so removing the listener first means it is never
    // told.
    node->removeTouchListener(listener);
    driver.frames();
    EXPECT_EQ(said, "0:1 2 1:5 4 ");
}

TEST_F(InputTest, KeysGoToTheCursorOrTheListeners) {
    struct Field : TextReceiver {
        void onTextInput(const std::string& utf8) override { text += utf8; }
        void onTextKey(Key key) override { text += key == Key::Backspace ? "<" : "?"; }
        void onTextFocusLost() override { text += "."; }
        std::string text;
    };
    Keyboard& keyboard = Keyboard::get();
    Ref<KeyListener> late = KeyListener::create([&](Key key) { said += key == Key::Back ? "late " : "?"; });
    // The listener removes itself during its own call. The local reference keeps it alive
    // meanwhile, late still gets the same key, and the second key reaches late alone.
    Ref<KeyListener> early = KeyListener::create([&](Key) {
        said += "early ";
        keyboard.removeListener(early);
    });
    keyboard.addListener(late, 9999);
    keyboard.addListener(early, 1);
    driver.key(Key::Back);
    driver.key(Key::Back);
    EXPECT_EQ(said, "early late late ");

    said.clear();
    Field first;
    {
        // The inner block makes this field disappear while it has the focus. Typing then goes
        // nowhere, and the back key reaches the listeners again.
        Field second;
        keyboard.focus(&first);
        driver.type("ab");
        // Moving the focus tells the old field that it lost it, which adds the full stop.
        keyboard.focus(&second);
        driver.key(Key::Backspace);
        EXPECT_EQ(first.text, "ab.");
        EXPECT_EQ(second.text, "<");
        driver.key(Key::Back);
        EXPECT_EQ(second.text, "<.");
        EXPECT_EQ(said, "") << "the back key ended the typing only";
        keyboard.focus(&second);
    }
    driver.type("nobody hears this");
    driver.key(Key::Back);
    EXPECT_EQ(said, "late ");
    // The keyboard outlives the test, and this listener refers to the fixture's string.
    keyboard.removeListener(late);
}
