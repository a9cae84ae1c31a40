/*
 * Turns linear progress into progress along a chosen curve. ease() settles the two ends itself and
 * passes most curves to family(), which derives the "out" and "in-out" forms from a single "in"
 * function. Both ease() and findEasing() rely on the order of the Easing enum, so a new curve must
 * keep the families together and the name table in step.
 */
#include "engine/Easing.h"

namespace engine {

namespace {

constexpr float kPi = 3.14159265f;

float powerIn(float t, float exponent) {
    return std::pow(t, exponent);
}

// The unnamed second argument is there only to fit the function pointer that family() takes.
float sineIn(float t, float) {
    return 1 - std::cos(t * kPi / 2);
}

float backIn(float t, float) {
    constexpr float kSwing = 1.70158f;  // a tenth of the way
    // Lowest at about t = 0.42 with -0.1, then climbs to 1.
    return t * t * ((kSwing + 1) * t - kSwing);
}

// A ball that falls on the goal and comes to rest in four hops, each half as long as the one before.
float bounceOut(float t) {
    // The width of all hops: half a hop of width 2, then 1, 0.5 and 0.25. Each added constant is 1
    // minus the square of half the hop's width, so the pieces meet at 1.
    constexpr float kHop = 2.75f;
    float x = t * kHop;
    if (x < 1) return x * x;
    if (x < 2) return (x - 1.5f) * (x - 1.5f) + 0.75f;
    if (x < 2.5f) return (x - 2.25f) * (x - 2.25f) + 0.9375f;
    return (x - 2.625f) * (x - 2.625f) + 0.984375f;
}

float bounceIn(float t, float) {
    return 1 - bounceOut(1 - t);
}

float elasticIn(float t, float period) {
    // The swing doubles with every tenth of the way. At t = 1 the sine is that of -90 degrees,
    // which gives exactly the goal.
    return -std::pow(2.0f, 10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
}

// Every family is known by its "in" curve: "out" is that curve turned round, "in-out" one after the other.
float family(int form, float (*in)(float, float), float t, float parameter) {
    // Form 0 is in, 1 out, 2 in-out. With squares, "out" at 0.25 is 1 - 0.75 * 0.75 = 0.4375, and
    // "in-out" at 0.75 is 1 - 0.25 / 2 = 0.875.
    if (form == 0) return in(t, parameter);
    if (form == 1) return 1 - in(1 - t, parameter);
    return t < 0.5f ? in(2 * t, parameter) / 2 : 1 - in(2 - 2 * t, parameter) / 2;
}

}  // namespace

float ease(Easing curve, float t, float parameter) {
    // Written so that not a number also gives 0.
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    switch (curve) {
        case Easing::Linear:
            return t;
        case Easing::Hold:
            return 0;
        case Easing::In:
        case Easing::Out:
        case Easing::InOut:
            // The distance from the family's first member is the form, so In, Out and InOut must
            // follow each other in the enum.
            return family(int(curve) - int(Easing::In), powerIn, t, parameter > 0 ? parameter : 2);
        case Easing::SineIn:
        case Easing::SineOut:
        case Easing::SineInOut:
            return family(int(curve) - int(Easing::SineIn), sineIn, t, 0);
        case Easing::BackIn:
        case Easing::BackOut:
        case Easing::BackInOut:
            return family(int(curve) - int(Easing::BackIn), backIn, t, 0);
        case Easing::BounceIn:
        case Easing::BounceOut:
        case Easing::BounceInOut:
            return family(int(curve) - int(Easing::BounceIn), bounceIn, t, 0);
        case Easing::ElasticIn:
        case Easing::ElasticOut:
        case Easing::ElasticInOut:
            return family(int(curve) - int(Easing::ElasticIn), elasticIn, t,
                          parameter > 0 ? parameter : 0.3f);
    }
    // Reached only by a number outside the enum, which then runs linearly.
    return t;
}

bool findEasing(const std::string& name, Easing& curve) {
    // In the order of the enum, as the index becomes the value: "sineIn" is entry 5, like
    // Easing::SineIn. An unknown name leaves `curve` untouched.
    static const char* const kNames[] = {"linear",     "hold",        "in",        "out",         "inOut",
                                         "sineIn",     "sineOut",     "sineInOut", "backIn",      "backOut",
                                         "backInOut",  "bounceIn",    "bounceOut", "bounceInOut", "elasticIn",
                                         "elasticOut", "elasticInOut"};
    for (size_t i = 0; i < std::size(kNames); ++i) {
        if (name != kNames[i]) continue;
        curve = Easing(i);
        return true;
    }
    return false;
}

}  // namespace engine
