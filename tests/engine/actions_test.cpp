#include <gtest/gtest.h>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Node.h"

using namespace engine;

namespace {

struct ActionsTest : testing::Test {
    Driver driver{1.0f / 30};
    Ref<Node> node = Node::create();

    void SetUp() override { Director::get().getScene()->addChild(node); }
};

}  // namespace

TEST_F(ActionsTest, EndValuesAreExactWithEveryEasing) {
    using Ease = std::function<Action*(Action*)>;
    const std::vector<std::pair<const char*, Ease>> easings = {
        {"none", [](Action* a) { return a; }},
        {"in", [](Action* a) { return easeIn(a, 2.5f); }},
        {"out", [](Action* a) { return easeOut(a, 0.3f); }},
        {"in-out", [](Action* a) { return easeInOut(a, 3); }},
        {"sine in", easeSineIn},
        {"sine out", easeSineOut},
        {"sine in-out", easeSineInOut},
        {"back in", easeBackIn},
        {"back out", easeBackOut},
        {"bounce in-out", easeBounceInOut},
        {"elastic in", [](Action* a) { return easeElasticIn(a, 0.8f); }},
        {"elastic out", [](Action* a) { return easeElasticOut(a); }},
    };
    for (const auto& [name, ease] : easings) {
        for (float duration : {0.0f, 0.28f, 0.3f, 1.0f}) {
            SCOPED_TRACE(testing::Message() << name << ", " << duration << " s");
            node->setPosition(100.3f, 17.7f);
            node->setScale(0.37f);
            node->setRotation(3);
            node->setOpacity(7);
            node->runAction(ease(moveTo(duration, {220.1f, -251})));
            node->runAction(ease(scaleTo(duration, 0, 1)));
            node->runAction(ease(rotateTo(duration, 720)));
            node->runAction(ease(fadeIn(duration)));
            driver.wait(std::max(duration, 1.0f / 30));
            EXPECT_EQ(node->getNumberOfRunningActions(), 0);
            EXPECT_EQ(node->getPosition(), Vec2(220.1f, -251));
            EXPECT_EQ(node->getScaleX(), 0);
            EXPECT_EQ(node->getScaleY(), 1);
            EXPECT_EQ(node->getRotation(), 720);
            EXPECT_EQ(node->getOpacity(), 255);
        }
    }
}

TEST_F(ActionsTest, MovesAddUp) {
    node->setPosition(10, 0);
    // A knock: two moves and a jump at once, while somebody else pushes.
    node->runAction(sequence({moveBy(0.2f, {30, 0}), moveBy(0.5f, {30, 0})}));
    node->runAction(moveBy(0.7f, {0, 40}));
    node->runAction(jumpBy(0.6f, {0, 0}, 100, 1));
    driver.wait(0.3f);
    EXPECT_GT(node->getPositionY(), 100);
    node->setPositionX(node->getPositionX() + 500);
    driver.wait(0.5f);
    EXPECT_FLOAT_EQ(node->getPositionX(), 570);
    EXPECT_NEAR(node->getPositionY(), 40, 0.001f);
}

TEST_F(ActionsTest, StepsBehindARemovalRunUnlessTheyTakeTime) {
    std::string said;
    auto say = [&](const char* word) { return call([&said, word] { said += word; }); };
    Weak<Node> weak = node;
    node->runAction(sequence({delay(0.1f), removeSelf(), say("a"), spawn({say("b"), sequence({say("c")})}),
                              delay(0), say("never")}));
    node = nullptr;
    driver.wait(0.2f);
    EXPECT_EQ(said, "abc");
    EXPECT_FALSE(weak);
}
