#pragma once

#include <string>
#include <vector>

#include "engine/Easing.h"
#include "engine/Skeleton.h"

namespace engine {

// What a skeleton file holds, ready for playing: names have become indexes. Only the reader and the figures
// use this.
struct SkeletonData::Content {
    struct Bone {
        std::string name;
        int parent = -1;  // stands before this one
        Vec2 at;
        float rotation = 0;
        Vec2 scale{1, 1};
    };
    struct Part {  // drawn in this order
        std::string name;
        int bone = 0;
    };
    // A picture in the space of its part's bone: bottom left, bottom right, top left, top right.
    struct Picture {
        Ref<SpriteFrame> frame;  // null: this skin leaves the part out
        Vec2 corners[4];
        Vec2 uv[4];
    };
    struct Skin {
        std::string name;
        std::vector<Picture> pictures;  // one for each part
    };

    enum class Moves { At, Rotation, Scale, Opacity };
    struct Key {
        float time = 0;
        float n[2] = {0, 0};
        Easing easing = Easing::Linear;  // on the way to this key
    };
    struct Timeline {
        Moves moves = Moves::At;
        int target = 0;  // a bone, or a part for its opacity
        std::vector<Key> keys;
    };
    struct Event {
        float time = 0;
        std::string name;
    };
    struct Animation {
        std::string name;
        float seconds = 0;
        std::vector<Timeline> timelines;
        std::vector<Event> events;  // in order of time
    };

    float height = 0;
    std::vector<Bone> bones;
    std::vector<Part> parts;
    std::vector<Skin> skins;  // the first one is worn by default and fills the gaps of the others
    std::vector<Animation> animations;

    template <class T>
    static int find(const std::vector<T>& list, std::string_view name) {
        for (size_t i = 0; i < list.size(); ++i)
            if (list[i].name == name) return int(i);
        return -1;
    }
};

}  // namespace engine
