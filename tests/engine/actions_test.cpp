/*
 * Drives actions frame by frame on nodes and compares what they leave behind: position, scale,
 * opacity, the calls made and their order. The tests let time pass through the driver, at 30
 * frames a second, so 0.1 s means three frames and the expected values can be worked out by hand.
 * Actions advance only while their node is in the scene, which is why the fixture adds its node
 * there first. Ref and Weak show who keeps nodes and actions alive when a step removes or restarts
 * them.
 */
#include <gtest/gtest.h>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Driver.h"
#include "engine/SpriteFrames.h"
#include "engine/Widget.h"

using namespace engine;

namespace {

struct ActionsTest : testing::Test {
    Driver driver{1.0f / 30};
    Ref<Node> node = Node::create();

    void SetUp() override { Director::get().getScene()->addChild(node); }
};

// As the game derives them: its state is its own, it cannot be copied or reversed.
struct Rolling : IntervalAction {
    static Rolling* create(float duration) { return make<Rolling>(duration); }
    void start(Node* target) override {
        IntervalAction::start(target);
        ++starts;
    }
    void update(float progress) override { number = progress * 100; }
    void stop() override {
        IntervalAction::stop();
        ++stops;
    }
    float number = 0;
    int starts = 0;
    int stops = 0;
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
            // 100.3 and 0.37 have no exact float, so start plus difference may miss the target by
            // a rounding, which the comparisons below don't allow.
            node->setPosition(100.3f, 17.7f);
            node->setScale(0.37f);
            node->setRotation(3);
            node->setOpacity(7);
            node->runAction(ease(moveTo(duration, {220.1f, -251})));
            node->runAction(ease(scaleTo(duration, 0, 1)));
            node->runAction(ease(rotateTo(duration, 720)));
            node->runAction(ease(fadeIn(duration)));
            // An action without length still needs a frame to run in.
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
    // The jump is at its peak of 100 after 0.3 s, and the slow move has added about 17.
    EXPECT_GT(node->getPositionY(), 100);
    node->setPositionX(node->getPositionX() + 500);
    driver.wait(0.5f);
    // 10 from the start, twice 30 from the sequence, and the push of 500, which survives because a
    // move adds its share to wherever the node is.
    EXPECT_FLOAT_EQ(node->getPositionX(), 570);
    EXPECT_NEAR(node->getPositionY(), 40, 0.001f);

    // Two blows, one into the other: the fighter has his own size again.
    node->setScale(-0.8f, 0.8f);
    // The second blow starts 0.1 s into the first, while the size is already reduced. The factors
    // of 0.9 and their reverses cancel out as long as each action multiplies by its own share.
    for (int blow = 0; blow < 2; ++blow) {
        Action* smaller = scaleBy(0.3f, 0.9f);
        node->runAction(sequence({smaller, smaller->reverse()}));
        driver.wait(0.1f);
    }
    driver.wait(1);
    EXPECT_NEAR(node->getScaleX(), -0.8f, 1e-5);
    EXPECT_NEAR(node->getScaleY(), 0.8f, 1e-5);
    // Gone for a moment, and back.
    node->runAction(scaleBy(0.3f, 0.5f));
    // No factor leads back from a scale of 0, so the action has to go on from the 2 that is set
    // next. Aiming at half of the first size would end at 0.4.
    for (float scale : {0.0f, 2.0f}) {
        driver.wait(0.1f);
        node->setScale(scale);
    }
    driver.wait(0.2f);
    EXPECT_GT(node->getScale(), 1);
}

TEST_F(ActionsTest, StepsBehindARemovalRunUnlessTheyTakeTime) {
    std::string said;
    auto say = [&](const char* word) { return call([&said, word] { said += word; }); };
    Weak<Node> weak = node;
    Ref<Rolling> beside = Rolling::create(10);
    // The removal comes first in the spawn, so beside, which takes 10 s, is not even started, and
    // the sequence never gets to the word behind it.
    node->runAction(sequence({delay(0.1f), spawn({removeSelf(), beside}), say("never")}));
    driver.wait(0.2f);
    EXPECT_EQ(beside->starts, 0);
    Director::get().getScene()->addChild(node);
    // Steps without length still run after the removal, nested ones too. A delay ends the run even
    // when its length is 0.
    node->runAction(sequence({delay(0.1f), removeSelf(), say("a"), spawn({say("b"), sequence({say("c")})}),
                              delay(0), say("never")}));
    // From here on the test no longer holds the node: it has to outlive its removal until c is
    // said, and be gone afterwards.
    node = nullptr;
    driver.wait(0.2f);
    EXPECT_EQ(said, "abc");
    EXPECT_FALSE(weak);
}

TEST_F(ActionsTest, AStepMayRemoveEverything) {
    Node* scene = Director::get().getScene();
    std::vector<Weak<Node>> all;
    int calls = 0;
    for (int i = 0; i < 5; ++i) {
        Node* other = Node::create();
        scene->addChild(other);
        all.emplace_back(other);
        other->runAction(sequence({delay(0.1f), call([&, scene, other] {
                                       ++calls;
                                       // Also takes away the node whose step this is. The lines
                                       // below still use it, so it must stay alive until the step
                                       // returns, even with its own sequence stopped.
                                       scene->removeAllChildren();
                                       other->setName("goes on");
                                       other->runAction(moveBy(1, {1, 1}));
                                       other->stopAllActions();
                                   })}));
    }
    driver.wait(0.2f);
    EXPECT_EQ(calls, 1) << "the removed ones get no further calls";
    for (const Weak<Node>& other : all)
        EXPECT_FALSE(other);

    // The only reference to a node, in one of its own actions.
    Node* lonely = Node::create();
    lonely->runAction(call([held = Ref<Node>(lonely)] {}));
    lonely->schedule("too", [held = Ref<Node>(lonely)](float) {});
    Weak<Node> weak = lonely;
    drainPool();
    // The scheduled function still holds the node while this drops the other reference, so the
    // pointer stays good for the next line, where the last reference goes in the midst of the
    // call.
    lonely->stopAllActions();
    lonely->unscheduleAll();
    EXPECT_FALSE(weak);
}

TEST_F(ActionsTest, StepsFollowEachOtherWithoutLosingTime) {
    std::vector<int> frames;
    int frame = 0;
    auto mark = [&] { return call([&] { frames.push_back(frame); }); };
    // 30 frames a second.
    node->runAction(sequence({
        mark(),
        repeat(sequence({delay(0.05f), mark()}), 4),                         // 1.5 frames each
        spawn({delay(0.1f), sequence({delay(0.2f), mark()}), delay(0.3f)}),  // 0.3 s
        mark(),
        repeat(mark(), 2),
    }));
    // The delays end after 1.5, 3, 4.5 and 6 frames and are noticed in frames 2, 3, 5 and 6, as
    // the half frame left over counts for the next one. The spawn starts at 6, so 0.2 s end in
    // frame 12 and its longest part in 15.
    for (frame = 1; frame <= 20; ++frame)
        driver.frames();
    EXPECT_EQ(frames, (std::vector<int>{1, 2, 3, 5, 6, 12, 15, 15, 15}));

    int calls = 0;
    // A round uses up no time, so going on until the frame's time is spent would never end.
    node->runAction(repeatForever(call([&] { ++calls; })));
    driver.frames(5);
    EXPECT_EQ(calls, 5) << "a round without length comes once per frame";
}

TEST_F(ActionsTest, ActionsWaitForTheScreenAndEndWithTheirNode) {
    int calls = 0;
    Ref<Node> effect = Node::create();
    effect->setPosition(1, 1);
    effect->runAction(sequence({moveBy(0.1f, {10, 0}), call([&] { ++calls; })}));
    // The effect has no parent yet, so a whole second passes without its sequence moving on.
    driver.wait(1);
    EXPECT_EQ(effect->getNumberOfRunningActions(), 1);
    effect->setPosition(50, 0);
    effect->setVisible(false);
    node->addChild(effect);
    driver.wait(0.1f);
    // The move sets out from 50, where the node stood when it joined the scene, and being hidden
    // holds nothing up.
    EXPECT_EQ(effect->getPosition(), Vec2(60, 0));
    EXPECT_EQ(calls, 1);

    // Taken away from outside: the call never comes.
    effect->runAction(sequence({delay(0.1f), call([&] { ++calls; })}));
    driver.frames();
    node->removeAllChildren();
    node->addChild(effect);
    driver.wait(1);
    EXPECT_EQ(calls, 1);

    // By tag.
    effect->runAction(repeatForever(moveBy(1, {1, 0})))->setTag(9977);
    effect->runAction(delay(13 * 3600))->setTag(1);
    driver.wait(2);
    ASSERT_TRUE(effect->getActionByTag(9977));
    effect->stopActionByTag(9977);
    EXPECT_FALSE(effect->getActionByTag(9977));
    EXPECT_TRUE(effect->getActionByTag(1));
    effect->stopAllActions();
    EXPECT_EQ(effect->getNumberOfRunningActions(), 0);
}

TEST_F(ActionsTest, KeptActionsRunAgain) {
    Ref<Rolling> rolling = Rolling::create(0.1f);
    // The null is passed over, and hide behind it still runs.
    Ref<Action> all = sequence({delay(0.1f), rolling, nullptr, hide()});
    for (int round = 1; round <= 3; ++round) {
        rolling->number = 0;
        node->setVisible(true);
        node->runAction(all);
        driver.wait(0.2f);
        EXPECT_EQ(rolling->number, 100) << "the very object that was given";
        EXPECT_EQ(rolling->starts, round);
        EXPECT_EQ(rolling->stops, round);
        EXPECT_FALSE(node->isVisible());
        EXPECT_EQ(node->getNumberOfRunningActions(), 0);
    }
    // Rolling has no opposite, so neither has a sequence that holds it.
    EXPECT_EQ(all->reverse(), nullptr);

    // Once more while it runs: from the start, also when nobody else holds it. From its own last step, too.
    node->runAction(moveBy(0.1f, {9, 0}))->setTag(5);
    driver.frames(2);
    // Two of three frames have added 6. The restart gives up the remaining 3 and adds a full 9,
    // which makes 15.
    node->runAction(node->getActionByTag(5));
    driver.frames(3);
    EXPECT_FLOAT_EQ(node->getPositionX(), 15);
    node->runAction(rolling);
    driver.frames(2);
    node->runAction(rolling);
    driver.frames(2);
    EXPECT_LT(rolling->number, 100);
    driver.frames(1);
    EXPECT_EQ(rolling->number, 100);
    int rounds = 0;
    Ref<Action> loop;
    // The variable is declared first because the function has to name the sequence that holds it.
    // It starts itself again after rounds 1 and 2, while its own last step is still running.
    loop = sequence({delay(0.1f), call([&] {
                         if (++rounds < 3) node->runAction(loop);
                     })});
    node->runAction(loop);
    driver.wait(1);
    EXPECT_EQ(rounds, 3);
}

TEST_F(ActionsTest, OppositesLeadBack) {
    node->setPosition(3, 4);
    node->setScale(0.9f);
    const std::vector<Ref<Action>> actions = {moveBy(0.1f, {0, 6}),
                                              jumpBy(0.1f, {5, 0}, 20, 2),
                                              scaleBy(0.3f, 0.9f),
                                              rotateBy(0.2f, 90),
                                              easeSineIn(moveBy(0.1f, {7, 7})),
                                              sequence({moveBy(0.2f, {1, 0}), scaleBy(0.1f, 2)})};
    for (const Ref<Action>& action : actions) {
        // Nothing is reset between the rounds, so an action that leads back wrongly spoils the
        // later ones too. The longest pairs take 0.6 s of the second that is waited.
        node->runAction(sequence({action, action->reverse()}));
        driver.wait(1);
        EXPECT_NEAR(node->getPosition().distance({3, 4}), 0, 1e-4);
        EXPECT_NEAR(node->getScale(), 0.9f, 1e-4);
        EXPECT_NEAR(node->getRotation(), 0, 1e-4);
    }
}

TEST_F(ActionsTest, PicturesAndBarsFollowTheirTime) {
    Texture2D* texture = Texture2D::create(40, 10, std::vector<uint8_t>(40 * 10 * 4, 255));
    std::vector<SpriteFrame*> frames;
    for (float x : {0.0f, 10.0f, 20.0f})
        frames.push_back(SpriteFrame::create(texture, {x, 0, 10, 10}));
    Ref<Sprite> sprite = Sprite::createWithTexture(texture);
    node->addChild(sprite);
    sprite->runAction(sequence({animate(FrameAnimation::create(frames, 0.1f, 2)), hide()}));
    std::string shown;
    // Each picture lasts three frames and is looked at in the first of them. Two rounds of three
    // pictures fill the 18 frames, so hide has run by the end.
    for (int i = 0; i < 6; ++i) {
        driver.frames(1);
        shown += std::to_string(int(sprite->getTextureRect().x / 10));
        driver.frames(2);
    }
    EXPECT_EQ(shown, "012012");
    EXPECT_FALSE(sprite->isVisible());
    EXPECT_EQ(sprite->getTextureRect().x, 20);

    Ref<ProgressNode> ring = ProgressNode::create(sprite);
    Ref<LoadingBar> bar = LoadingBar::create();
    bar->setPercent(20);
    node->addChild(ring);
    node->addChild(bar);
    ring->runAction(progressTo(0.2f, 33.3f));
    bar->runAction(easeSineOut(progressTo(0.2f, 100)));
    node->runAction(progressTo(0.2f, 100));  // no bar: says so and does no harm
    driver.wait(0.1f);
    // Without easing the bar would be at 60 by now, halfway from 20 to 100. The sine gives 20 +
    // 0.71 * 80, about 77.
    EXPECT_GT(bar->getPercent(), 60);
    driver.wait(0.1f);
    EXPECT_EQ(ring->getPercent(), 33.3f);
    EXPECT_EQ(bar->getPercent(), 100);
}
