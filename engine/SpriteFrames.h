#pragma once

#include <string>
#include <vector>

#include "engine/Object.h"
#include "engine/Texture2D.h"

namespace engine {

// A piece of a texture with a name, as sprite sheets hold them. Trimmed frames keep their original size.
class SpriteFrame : public Object {
public:
    static SpriteFrame* create(Texture2D* texture, Rect pixels);
    bool init(Texture2D* texture, Rect pixels);

    Ref<Texture2D> texture;
    Rect rect;             // what it covers in the texture, in pixels from the top left
    bool rotated = false;  // stored turned by 90 degrees clockwise: rect is as high as the picture is wide
    Vec2 offset;           // of the trimmed piece's centre from the centre of the original
    Size originalSize;
    std::string name;
};

// All frames of the sprite sheets that were added, by name. Sheets are ".plist" files: docs/sprite-sheets.md.
class SpriteFrames {
public:
    static SpriteFrames& get();

    // Reads the sheet and its picture (or takes the one given). Adding a sheet again does nothing. False and
    // one log line when it is missing or damaged.
    bool add(const std::string& plist, Texture2D* texture = nullptr);
    // The same, but the frames belong to the caller alone, whatever names others use. Empty on failure.
    static std::vector<Ref<SpriteFrame>> read(const std::string& plist, Texture2D* texture = nullptr);
    void addFrame(const std::string& name, SpriteFrame* frame);
    SpriteFrame* find(const std::string& name) const;  // null when unknown
    // The names in a sheet file, without loading its picture.
    std::vector<std::string> namesIn(const std::string& plist);

    void remove(const std::string& name);
    void removeSheet(const std::string& plist);
    void removeUnused();  // frames that only this cache holds
    void clear();

private:
    SpriteFrames();
    ~SpriteFrames();
    struct Impl;
    Impl* m_impl;
};

// Pictures shown one after the other: animate(...) runs it on a sprite.
class FrameAnimation : public Object {
public:
    static FrameAnimation* create(const std::vector<SpriteFrame*>& frames, float secondsPerFrame,
                                  int loops = 1);
    bool init(const std::vector<SpriteFrame*>& frames, float secondsPerFrame, int loops);

    std::vector<Ref<SpriteFrame>> frames;
    float secondsPerFrame = 0;
    int loops = 1;
};

// Animations by name. destroy() throws the whole cache away; the next use makes a new one.
class FrameAnimations {
public:
    static FrameAnimations& get();
    static void destroy();
    void add(const std::string& name, FrameAnimation* animation);
    FrameAnimation* find(const std::string& name) const;
    void remove(const std::string& name);

private:
    std::map<std::string, Ref<FrameAnimation>> m_animations;
};

}  // namespace engine
