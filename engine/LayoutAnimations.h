#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Easing.h"
#include "engine/Widget.h"

namespace engine {

// The named animations of a layout and the widgets they move. Only the layout reader makes these;
// layout::play plays them.
struct LayoutAnimations {
    enum class Moves { Position, Scale, Rotation, Opacity, Color };
    struct Key {
        float time = 0;
        float numbers[3] = {0, 0, 0};
        Easing easing = Easing::Linear;  // on the way to this key
        float parameter = 0;
    };
    struct Track {
        Weak<Widget> widget;
        Moves moves = Moves::Position;
        std::vector<Key> keys;  // in order of time, at least one
    };
    struct Animation {
        std::string name;
        float seconds = 0;
        bool loop = false;
        std::vector<Track> tracks;
    };

    Weak<Widget> root;
    std::vector<Animation> animations;

    // Makes these the newest ones of that file.
    static void add(const std::string& path, std::shared_ptr<LayoutAnimations> animations);
};

}  // namespace engine
