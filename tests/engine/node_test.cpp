/*
 * Builds small node trees and checks what depends on the links between parent and child:
 * positions, drawing order, inherited colour and opacity, lookup by name, and lifetime. The later
 * tests change the tree from within the calls made as nodes enter or leave the screen, and check
 * that each node is told of both exactly as often as it should be. A Ref keeps a node beyond its
 * place in the tree, while a bare pointer relies on the parent's hold.
 */
#include <gtest/gtest.h>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Find.h"
#include "engine/Log.h"
#include "engine/Node.h"

using namespace engine;

namespace {

// Rotation goes through float sines and cosines, so points are compared to within 0.01.
void expectNear(Vec2 a, Vec2 b) {
    EXPECT_NEAR(a.x, b.x, 0.01f);
    EXPECT_NEAR(a.y, b.y, 0.01f);
}

// Without a parent the node is returned detached, and the caller has to add it to a tree.
Node* makeNode(const std::string& name, Node* parent = nullptr, int z = 0) {
    Node* node = Node::create();
    node->setName(name);
    if (parent) parent->addChild(node, z);
    return node;
}

std::string names(Node* parent) {
    std::string all;
    for (const Ref<Node>& child : parent->getChildren())
        all += child->getName();
    return all;
}

struct NodeTest : testing::Test {
    Driver driver;
    Node* scene = Director::get().getScene();
};

// Calls functions of the test when it enters and leaves the screen.
struct Door : Node {
    static Door* create() { return make<Door>(); }
    // The base class comes first and the count is raised before the callback, so that entered is
    // right even if the callback removes this very node.
    void onEnter() override {
        Node::onEnter();
        ++entered;
        if (entering) entering();
    }
    // The reverse of entering: the callback runs before the base class has taken the node off the
    // screen.
    void onExit() override {
        if (leaving) leaving();
        ++left;
        Node::onExit();
    }
    std::function<void()> entering, leaving;
    int entered = 0;
    int left = 0;
};

}  // namespace

TEST_F(NodeTest, ChildrenStandInTheLowerLeftCornerWhateverTheAnchor) {
    Node* panel = makeNode("panel", scene);
    panel->setContentSize({200, 100});
    panel->setPosition(500, 300);
    Node* child = makeNode("child", panel);
    child->setPosition(10, 20);
    expectNear(child->toWorld({0, 0}), {510, 320});

    panel->setAnchorPoint({0.5f, 0.5f});
    // The middle of the 200 x 100 panel is now at (500, 300), so its corner is at (400, 250) and
    // the child at (410, 270).
    expectNear(child->toWorld({0, 0}), {410, 270});
    expectNear(panel->toLocal({500, 300}), {100, 50});
    expectNear(panel->toLocalFromAnchor({500, 300}), {0, 0});
    expectNear(panel->toWorldFromAnchor({1, 2}), {501, 302});
    EXPECT_EQ(panel->getAnchorPointInPoints(), Vec2(100, 50));

    // Every change shows at once, in all that stands on it.
    panel->setScale(-1, 2);
    // From the anchor the child is at (10 - 100, 20 - 50) = (-90, -30). Scaled by (-1, 2) that is
    // (90, -60), which gives (590, 240).
    expectNear(child->toWorld({0, 0}), {590, 240});
    panel->setScale(1);
    panel->setRotation(90);  // clockwise: right becomes down
    // Turned clockwise, (-90, -30) becomes (-30, 90), which gives (470, 390).
    expectNear(child->toWorld({0, 0}), {470, 390});
    panel->setRotation(0);
    panel->setContentSize({400, 100});
    expectNear(child->toWorld({0, 0}), {310, 270});
    Node* other = makeNode("other", scene);
    other->setPosition(300, 250);
    expectNear(other->toLocal(child->toWorld({0, 0})), {10, 20});
    // Moves the child without removing it first. Its own position (10, 20) is kept, and as the new
    // parent stands at the panel's corner, it does not move on screen.
    other->addChild(child);
    expectNear(child->toWorld({0, 0}), {310, 270});
    Rect box = panel->getBoundingBox();
    expectNear({box.x, box.y}, {300, 250});
    expectNear({box.width, box.height}, {400, 100});
}

TEST_F(NodeTest, ATurnedCardShowsItsBackUpright) {
    Node* card = makeNode("card", scene);
    card->setContentSize({100, 100});
    card->setAnchorPoint({0.5f, 0.5f});
    // The second round shows that a turn starts afresh and does not add to the one before.
    for (int round = 0; round < 2; ++round) {
        card->setScaleX(1);
        card->runAction(orbit(0.6f, 0, 180));
        // At 0.3 s the card has turned 90 degrees and is edge-on, so the mirroring cannot be seen.
        // At 0.45 s the cosine of 135 degrees is negative, and the scale of -1 makes the product
        // positive again.
        card->runAction(sequence({delay(0.3f), call([card] { card->setScaleX(-1); })}));
        driver.wait(0.25f);
        EXPECT_GT(card->getWorldTransform().a, 0);
        driver.wait(0.2f);
        EXPECT_GT(card->getWorldTransform().a, 0) << "from behind, on the mirrored side";
        driver.wait(0.2f);
        EXPECT_FLOAT_EQ(card->getWorldTransform().a, 1);
    }
}

TEST_F(NodeTest, OrderIsByZThenByArrival) {
    makeNode("a", scene, 3);
    Node* b = makeNode("b", scene);
    makeNode("c", scene);
    // One below the largest int: an order found by subtracting z values would overflow against the
    // -5 that follows.
    Node* d = makeNode("d", scene, 2147483646);
    makeNode("e", scene, -5);
    EXPECT_EQ(names(scene), "ebcad");
    b->setLocalZ(1);
    d->setLocalZ(0);
    EXPECT_EQ(names(scene), "ecdba");
    // Among equal z the order of arrival counts, not the time of the last change, so b goes before
    // c and d again.
    b->setLocalZ(0);
    EXPECT_EQ(names(scene), "ebcda") << "back in its old place";
}

TEST_F(NodeTest, LookCascadesOnlyWhereAsked) {
    Node* parent = makeNode("parent", scene);
    Node* child = makeNode("child", parent);
    parent->setOpacity(0);
    parent->setColor({255, 0, 0});
    EXPECT_EQ(child->getDisplayedOpacity(), 255);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(255, 255, 255));
    parent->setCascadeOpacity(true);
    parent->setCascadeColor(true);
    EXPECT_EQ(child->getDisplayedOpacity(), 0);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(255, 0, 0));
    EXPECT_EQ(child->getOpacity(), 255);
    parent->setOpacity(128);
    child->setOpacity(128);
    // Opacities multiply as parts of 255: 128 * 128 / 255 is about 64.
    EXPECT_EQ(child->getDisplayedOpacity(), 64);
    scene->addChild(child);
    // The scene does not cascade, so after the move only the child's own values count.
    EXPECT_EQ(child->getDisplayedOpacity(), 128);
    EXPECT_EQ(child->getDisplayedColor(), Color3B(255, 255, 255));
}

TEST_F(NodeTest, NodesAreFoundByTheirWholeName) {
    Node* menu = makeNode("menu", scene);
    // The slashes and the final space belong to the name; a name is compared as a whole and not
    // read as a path.
    Node* nested = makeNode("world/menu/relive/time ", makeNode("world", menu));
    makeNode("ok", makeNode("row", menu))->setTag(7);
    Node* second = makeNode("ok", menu);
    EXPECT_EQ(menu->getChildByName("ok"), second) << "direct children only";
    EXPECT_NE(findNode(menu, "ok"), second) << "depth first";
    EXPECT_EQ(findNode(menu, "menu"), menu) << "the start counts";
    EXPECT_EQ(findNode(menu, "world/menu/relive/time "), nested);
    for (const char* absent : {"world/menu/relive/time", "row/ok", "OK", ""})
        EXPECT_EQ(findNode(menu, absent), nullptr) << absent;
    EXPECT_EQ(findNodeByTag(scene, 7)->getParent()->getName(), "row");
    // Removes the first match in depth-first order, the one inside row, so the direct child is
    // found afterwards.
    removeByName(menu, "ok");
    EXPECT_EQ(findNode(menu, "ok"), second);
}

TEST_F(NodeTest, WhatCannotBeAddedIsLogged) {
    std::string lines;
    // The sink writes to a local string, so it has to be taken out again before the test ends.
    setLogSink([&](const std::string& line) { lines += line + "\n"; });
    Node* parent = makeNode("parent", scene);
    Node* child = makeNode("child", parent);
    parent->addChild(nullptr);
    parent->runAction(nullptr);
    // The parent is an ancestor of the child, and adding it would close a loop in the tree. Each
    // of the three refused calls logs one line.
    child->addChild(parent);
    setLogSink(nullptr);
    EXPECT_EQ(parent->getParent(), scene);
    EXPECT_EQ(std::count(lines.begin(), lines.end(), '\n'), 3);
}

TEST_F(NodeTest, AnythingMayGoWhileTheScreenChanges) {
    // Comes on screen and takes everything around it away, itself included.
    Node* window = makeNode("window");
    Ref<Door> before = Door::create(), killer = Door::create(), after = Door::create();
    for (Door* door : {before.get(), killer.get(), after.get()})
        window->addChild(door);
    // Runs while the window is still going through its children. The one before has entered and
    // must also leave; the one after must not enter at all.
    killer->entering = [&] { window->removeAllChildren(); };
    scene->addChild(window);
    EXPECT_EQ(window->getChildrenCount(), 0u);
    EXPECT_EQ(before->entered, 1);
    EXPECT_EQ(before->left, 1);
    EXPECT_EQ(killer->left, 1);
    EXPECT_EQ(after->entered, 0);
    EXPECT_EQ(after->getParent(), nullptr);

    // Leaves the screen and removes itself once more, its sibling, and moves a third one elsewhere.
    killer->entering = nullptr;
    window->addChild(before);
    window->addChild(killer);
    window->addChild(after);
    // Runs first as the window clears its children. The clearing must then cope with two doors
    // already gone, and must not pull the killer out of its new parent.
    before->leaving = [&] {
        before->removeFromParent();
        after->removeFromParent();
        scene->addChild(killer);
    };
    window->removeAllChildren();
    EXPECT_EQ(before->getParent(), nullptr);
    EXPECT_EQ(after->getParent(), nullptr);
    EXPECT_EQ(killer->getParent(), scene);
    EXPECT_TRUE(killer->isRunning());
    EXPECT_FALSE(after->isRunning());

    // A node that nobody holds goes on after it has removed itself.
    Door* lonely = Door::create();
    scene->addChild(lonely);
    // Lets a frame pass, so that the scene's hold is what keeps the node alive before it is
    // removed.
    driver.frames();
    lonely->removeFromParent();
    lonely->setName("still here");
    EXPECT_EQ(lonely->left, 1);
}

TEST_F(NodeTest, KeptChildrenOutliveTheirParent) {
    Ref<Door> child = Door::create();
    {
        Ref<Node> parent = Node::create();
        parent->addChild(child);
        // Called directly, as this parent is not in the scene; it sets the child running too.
        parent->onEnter();
        // Drops the holds of the pool, so that the end of the block releases the last one and the
        // parent is destroyed there. The child must then leave once and forget its parent.
        drainPool();
    }
    EXPECT_EQ(child->getParent(), nullptr);
    EXPECT_FALSE(child->isRunning());
    EXPECT_EQ(child->left, 1);
}
