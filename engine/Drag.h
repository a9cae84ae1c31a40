#pragma once

// How content feels under a finger, for the views that can be dragged.
namespace engine::dragging {

// A finger that moves less than this still presses; then the view takes it over. More than a millimetre on a
// phone.
constexpr float kThreshold = 12;
// Beyond an end the content follows the finger at this share of its way.
constexpr float kResistance = 0.5f;
// How firmly it is drawn back from there (1/s).
constexpr float kSpring = 14;

// Where content stands that is wanted at `place`, between `low` and 0.
inline float resisted(float place, float low, bool bounce) {
    if (place < low) return bounce ? low + (place - low) * kResistance : low;
    if (place > 0) return bounce ? place * kResistance : 0;
    return place;
}

}  // namespace engine::dragging
