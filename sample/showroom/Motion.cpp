// Actions: how things move, and along which curves.
#include "Room.h"
#include "engine/DrawNodes.h"
#include "engine/Easing.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

// Shows actions at work, one card for each. showCurve draws a curve as a line and sends a ball
// along it, so an entry of kCurves describes the same curve twice: ease wraps the action that
// moves the ball, while shape and parameter feed the function that computes the line. If the two
// differ, the ball leaves its line. The other cards repeat a sequence on a star, or make gems on a
// timer.
struct Curve {
    const char* name;
    Action* (*ease)(Action* action);
    Easing shape;
    float parameter;
};
// Lambdas without captures turn into plain function pointers, so they can fix a rate or period
// that the signature of ease has no place for. The parameter is 0 where none is given.
const Curve kCurves[] = {
    {"moveBy", [](Action* a) { return a; }, Easing::Linear, 0},
    {"easeIn, rate 3", [](Action* a) { return easeIn(a, 3); }, Easing::In, 3},
    {"easeOut, rate 3", [](Action* a) { return easeOut(a, 3); }, Easing::Out, 3},
    {"easeInOut, rate 3", [](Action* a) { return easeInOut(a, 3); }, Easing::InOut, 3},
    {"easeSineIn", easeSineIn, Easing::SineIn, 0},
    {"easeSineOut", easeSineOut, Easing::SineOut, 0},
    {"easeSineInOut", easeSineInOut, Easing::SineInOut, 0},
    {"easeBackIn", easeBackIn, Easing::BackIn, 0},
    {"easeBackOut", easeBackOut, Easing::BackOut, 0},
    {"easeBounceInOut", easeBounceInOut, Easing::BounceInOut, 0},
    {"easeElasticIn, period 0.8", [](Action* a) { return easeElasticIn(a, 0.8f); }, Easing::ElasticIn, 0.8f},
    {"easeElasticOut", [](Action* a) { return easeElasticOut(a); }, Easing::ElasticOut, 0.3f},
};

// A ball that goes to the right evenly and up along the curve: two moves on one node add up.
void showCurve(Widget* stage, const Curve& curve) {
    const Vec2 start(29, 40);
    const float way = 120, height = 80;
    auto* graph = DrawNode::create();
    graph->setPosition(start);
    Vec2 last;
    for (int i = 1; i <= 60; ++i) {
        float progress = float(i) / 60;
        // Relative to the start, like the ball's moves. On the linear curve, step 30 gives
        // progress 0.5 and the point (60, 40).
        Vec2 next(progress * way, ease(curve.shape, progress, curve.parameter) * height);
        graph->line(last, next, 2, {1, 1, 1, 0.35f});
        last = next;
    }
    stage->addChild(graph);
    Sprite* ball = Sprite::create("ql_resource/ui/style/dot-on.png");
    ball->setPosition(start);
    // The moves are relative, so place must bring the ball back, or each round would begin where
    // the last one ended.
    ball->runAction(repeatForever(
        sequence({place(start), spawn({moveBy(1.6f, {way, 0}), curve.ease(moveBy(1.6f, {0, height}))}),
                  delay(0.6f)})));
    stage->addChild(ball);
}

Sprite* star(Action* action) {
    Sprite* sprite = Sprite::create("showroom/star.png");
    sprite->setScale(0.7f);
    // A round starts from wherever the last one ended: a star that begins at scale 0.7 and ends at
    // 0.5 starts its second round at 0.5.
    sprite->runAction(repeatForever(action));
    return sprite;
}

}  // namespace

void fillMotion(Board& board) {
    for (const Curve& curve : kCurves)
        showCurve(board.card(curve.name), curve);

    board.show("Jumps", star(sequence({jumpBy(0.8f, {0, 0}, 60, 2), delay(0.3f)})));
    board.show(
        "One after the other",
        star(sequence({scaleTo(0.3f, 1), rotateBy(0.4f, 180), scaleTo(0.3f, 0.5f), rotateBy(0.4f, 180)})));
    board.show(
        "At the same time",
        star(sequence({spawn({rotateBy(1, 360), easeSineInOut(scaleTo(1, 1.1f))}), scaleTo(0.5f, 0.5f)})));
    board.show("Colours", star(sequence({tintTo(0.5f, {120, 220, 255}), tintTo(0.5f, {255, 130, 130}),
                                         tintTo(0.5f, {255, 255, 255})})));
    board.show("Fades", star(sequence({fadeOut(0.5f), delay(0.2f), fadeIn(0.5f), delay(0.4f)})));

    // Calls stand between the steps. Those behind removeSelf still run.
    Widget* stage = board.card("Calls, copies, and an end");
    stage->schedule(
        "next",
        [stage](float) {
            Sprite* gem = Sprite::createWithFrame("gem/red");
            gem->setPosition(stage->getMiddle().x, 30);
            gem->setScale(0.5f);
            // A gem lives 0.8 + 0.4 = 1.2 seconds and a new one comes every 0.45, so about three
            // are there at a time.
            gem->runAction(
                sequence({easeOut(moveBy(0.8f, {0, 90}), 2), call([gem] { gem->setFrame("gem/green"); }),
                          fadeOut(0.4f), removeSelf()}));
            stage->addChild(gem);
        },
        0.45f);
}

}  // namespace showroom
