#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Node.h"
#include "engine/SpriteFrames.h"

namespace engine {

// The pictures of a figure's parts by name. The file is a sprite sheet (docs/sprite-sheets.md) whose names
// are its own: other figures may use the same.
class SkeletonAtlas : public Object {
public:
    static SkeletonAtlas* load(const std::string& file);  // null and one log line when missing or damaged
    SpriteFrame* find(const std::string& name) const;     // null when unknown

private:
    std::map<std::string, Ref<SpriteFrame>> m_frames;
};

// Bones, skins and animations, shared by all figures that look alike: docs/skeletons.md. Deleted by its last
// owner.
class SkeletonData : public Object {
public:
    struct Content;

    // Null and one log line on failure.
    static SkeletonData* load(const std::string& file, SkeletonAtlas* atlas, float scale = 1);
    SkeletonData();
    ~SkeletonData() override;

    float getHeight() const;
    // Seconds, or a negative number for an unknown animation.
    float getDuration(const std::string& animation) const;
    std::vector<std::string> getAnimations() const;
    std::vector<std::string> getSkins() const;
    const Content& content() const { return *m_content; }

private:
    std::unique_ptr<Content> m_content;
};

// A figure moved by bones.
class Skeleton : public Node {
public:
    struct Bone {
        float x = 0, y = 0;            // in the parent bone's space
        float worldX = 0, worldY = 0;  // in the figure's space, not mirrored; 0 before the first update
        float worldRotation = 0;
    };
    // What a listener hears: which track and which animation.
    using Listener = std::function<void(int track, const std::string& animation)>;
    using EventListener =
        std::function<void(int track, const std::string& animation, const std::string& event)>;

    static Skeleton* create(SkeletonData* data);
    static Skeleton* create(const std::string& dataFile, const std::string& atlasFile, float scale = 1);
    bool init(SkeletonData* data);
    Skeleton();
    ~Skeleton() override;

    bool setSkin(const std::string& name);                      // false when unknown: the old one stays
    void setMirrored(bool mirrored) { m_mirrored = mirrored; }  // left and right
    bool isMirrored() const { return m_mirrored; }
    void setTimeScale(float scale) { m_timeScale = scale; }  // 0: frozen
    float getTimeScale() const { return m_timeScale; }
    SkeletonData* getData() const { return m_data; }

    // Starts an animation. Listeners hear the end of the old one and the start of the new one before this
    // returns. False for an unknown or empty name, which changes nothing.
    bool setAnimation(int track, const std::string& name, bool loop);
    // Plays after the one under way, which ends with its present pass; `delay` comes between.
    bool addAnimation(int track, const std::string& name, bool loop, float delay = 0);
    void clearTrack(int track);
    // The animation last set, also when it has ended and its last pose stays; empty when there is none.
    const std::string& getAnimation(int track = 0) const;
    bool hasAnimation(const std::string& name) const { return m_data && m_data->getDuration(name) >= 0; }

    // Null for a missing bone, which is normal. Valid until the figure dies.
    const Bone* findBone(const std::string& name) const;

    // Events of a frame come before its complete; loops complete once per pass. A listener may set an
    // animation or remove the figure.
    void setStartListener(Listener listener) { m_start = std::move(listener); }
    void setEndListener(Listener listener) { m_end = std::move(listener); }
    void setCompleteListener(Listener listener) { m_complete = std::move(listener); }
    void setEventListener(EventListener listener) { m_event = std::move(listener); }

    void onEnter() override;
    void update(float dt) override;
    void draw(Renderer& renderer) override;

private:
    struct State;
    bool begin(int track, int animation, bool loop);
    bool advance(int track, float dt);
    void pose();
    void tellPlace(size_t bone) const;
    template <class Function, class... Texts>
    bool tell(const Function& listener, int track, const Texts&... texts);

    Ref<SkeletonData> m_data;
    std::unique_ptr<State> m_state;
    bool m_mirrored = false;
    float m_timeScale = 1;
    Callback<void(int, const std::string&)> m_start, m_end, m_complete;
    Callback<void(int, const std::string&, const std::string&)> m_event;
};

}  // namespace engine
