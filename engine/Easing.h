#pragma once

#include <string>

namespace engine {

// The curves along which actions, layout animations and effects change a value. All start at exactly 0 and
// end at exactly 1.
enum class Easing {
    Linear,
    Hold,  // 0 until the very end
    In,    // powers: the parameter is the exponent
    Out,
    InOut,
    SineIn,
    SineOut,
    SineInOut,
    BackIn,  // swings a little back first
    BackOut,
    BackInOut,
    BounceIn,
    BounceOut,
    BounceInOut,
    ElasticIn,  // the parameter is the period
    ElasticOut,
    ElasticInOut,
};

// Progress 0 to 1 on a curve. A parameter of 0 takes the curve's usual one.
float ease(Easing curve, float progress, float parameter = 0);

// By its name in files: "linear", "hold", "in", "sineInOut", ... False when there is none of that name.
bool findEasing(const std::string& name, Easing& curve);

}  // namespace engine
