/*
 * Reads sprite sheets into named frames and keeps them for sharing, along with named animations.
 * readSheet() parses a sheet without touching its picture, read() adds the texture and makes the
 * frames, and add() files them by name in Impl. There `frames` remembers the sheet a frame came
 * from, and `complete` lists the sheets that need no second reading. The two change together:
 * taking out or replacing a sheet's frame also strikes the sheet from `complete`, or add() would
 * skip it although a frame is gone.
 */
#include "engine/SpriteFrames.h"

#include <sstream>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Plist.h"

namespace engine {

namespace {

struct SheetEntry {
    std::string name;
    Rect rect;  // as stored in the picture
    bool rotated = false;
    Vec2 corner;  // of the piece in the original picture, from its top left
    Size originalSize;
};

struct Sheet {
    std::string picture;
    std::vector<SheetEntry> entries;
};

// "x y width height", then "turned" and "in width height at left top" when they apply.
bool readEntry(const std::string& text, SheetEntry& entry) {
    std::istringstream in(text);
    float x, y, width, height;
    if (!(in >> x >> y >> width >> height)) return false;
    entry.originalSize = {width, height};
    // The extra words may come in either order. In "10 20 30 40 turned in 50 60 at 5 6" the piece
    // is 30 by 40 when upright, and its corner lies 5 from the left and 6 from the top of a 50 by
    // 60 original.
    for (std::string word; in >> word;) {
        std::string at;
        if (word == "turned")
            entry.rotated = true;
        else if (word != "in" || !(in >> entry.originalSize.width >> entry.originalSize.height >> at) ||
                 at != "at" || !(in >> entry.corner.x >> entry.corner.y))
            return false;
    }
    // A turned piece lies on its side in the texture, so the example above gives a rect of 40 by
    // 30.
    entry.rect = entry.rotated ? Rect(x, y, height, width) : Rect(x, y, width, height);
    // The piece has to lie within its original. Without "in" both have the same size and the
    // corner is 0, so the limits are met exactly.
    return x >= 0 && y >= 0 && width > 0 && height > 0 && entry.corner.x >= 0 && entry.corner.y >= 0 &&
           entry.corner.x + width <= entry.originalSize.width &&
           entry.corner.y + height <= entry.originalSize.height;
}

bool readSheet(const std::string& path, Sheet& sheet) {
    PlistValue file;
    if (!readPlist(path, file)) return false;
    const PlistValue* frames = file.find("frames");
    if (!frames || !frames->isDictionary) {
        log("%s: a sprite sheet without \"frames\"", path.c_str());
        return false;
    }
    for (const PlistValue& frame : frames->values) {
        SheetEntry entry;
        // One bad entry fails the whole sheet; both callers then drop the entries gathered so far.
        if (!readEntry(frame.text, entry)) {
            log("%s: line %d: \"%s\" is no place in a picture", path.c_str(), frame.line, frame.text.c_str());
            return false;
        }
        entry.name = frame.key;
        sheet.entries.push_back(entry);
    }
    const PlistValue* picture = file.find("picture");
    // Without a "picture" key the name comes from the sheet: "maps/town.plist" gives "town.png".
    // If there is no slash, npos + 1 is 0 and the whole path is taken.
    std::string ownName = path.substr(path.rfind('/') + 1);
    sheet.picture =
        Files::get().beside(path, picture ? picture->text : ownName.substr(0, ownName.rfind('.')) + ".png");
    return true;
}

}  // namespace

SpriteFrame* SpriteFrame::create(Texture2D* texture, Rect pixels) {
    return make<SpriteFrame>(texture, pixels);
}

bool SpriteFrame::init(Texture2D* newTexture, Rect pixels) {
    if (!newTexture) return false;
    texture = newTexture;
    rect = pixels;
    originalSize = {pixels.width, pixels.height};
    return true;
}

struct SpriteFrames::Impl {
    struct Entry {
        Ref<SpriteFrame> frame;
        std::string sheet;  // full path, or empty
    };
    std::unordered_map<std::string, Entry> frames;
    std::set<std::string> complete;  // sheets of which no frame was removed or replaced

    // A frame that takes a name from another sheet leaves that sheet incomplete, so adding it
    // again reads it anew.
    void put(const std::string& name, SpriteFrame* frame, const std::string& sheet) {
        Entry& entry = frames[name];
        if (entry.frame && entry.sheet != sheet) complete.erase(entry.sheet);
        entry = {frame, sheet};
    }
};

SpriteFrames& SpriteFrames::get() {
    static SpriteFrames frames;
    return frames;
}

SpriteFrames::SpriteFrames() : m_impl(new Impl) {}
SpriteFrames::~SpriteFrames() {
    delete m_impl;
}

std::vector<Ref<SpriteFrame>> SpriteFrames::read(const std::string& plist, Texture2D* texture) {
    std::vector<Ref<SpriteFrame>> frames;
    std::string path = Files::get().fullPath(plist);
    Sheet sheet;
    if (!readSheet(path.empty() ? plist : path, sheet)) return {};
    if (sheet.entries.empty()) log("%s: a sprite sheet without frames", path.c_str());
    if (!texture) texture = TextureCache::get().load(sheet.picture);
    if (!texture) return {};
    for (const SheetEntry& entry : sheet.entries) {
        if (entry.rect.right() > texture->getWidth() || entry.rect.top() > texture->getHeight()) {
            log("%s: frame \"%s\" reaches beyond the picture", path.c_str(), entry.name.c_str());
            return {};
        }
        SpriteFrame* frame = SpriteFrame::create(texture, entry.rect);
        Size size = entry.rotated ? Size(entry.rect.height, entry.rect.width)
                                  : Size(entry.rect.width, entry.rect.height);
        frame->name = entry.name;
        frame->rotated = entry.rotated;
        frame->originalSize = entry.originalSize;
        // From corners counted from the top left to centres with y upwards. In the example above x
        // is 5 + (30 - 50) / 2 = -5 and y is (60 - 40) / 2 - 6 = 4, which is left of and above the
        // original's centre.
        frame->offset = {entry.corner.x + (size.width - entry.originalSize.width) / 2,
                         (entry.originalSize.height - size.height) / 2 - entry.corner.y};
        frames.emplace_back(frame);
    }
    return frames;
}

bool SpriteFrames::add(const std::string& plist, Texture2D* texture) {
    std::string path = Files::get().fullPath(plist);
    if (!path.empty() && m_impl->complete.count(path)) return true;
    std::vector<Ref<SpriteFrame>> frames = read(plist, texture);
    if (frames.empty()) return false;
    for (SpriteFrame* frame : frames) {
        auto known = m_impl->frames.find(frame->name);
        // Frames still here from this sheet stay the same objects, as others may hold them; just
        // the missing ones are filled in. A name that stands twice in the sheet keeps its first
        // frame.
        if (known != m_impl->frames.end() && known->second.sheet == path) continue;
        m_impl->put(frame->name, frame, path);
    }
    m_impl->complete.insert(path);
    return true;
}

// Frames added here carry no sheet, so removeSheet() leaves them alone. A frame that already has a
// name keeps it, but is found under `name`.
void SpriteFrames::addFrame(const std::string& name, SpriteFrame* frame) {
    if (!frame) {
        log("SpriteFrames: \"%s\" has no frame", name.c_str());
        return;
    }
    if (frame->name.empty()) frame->name = name;
    m_impl->put(name, frame, "");
}

SpriteFrame* SpriteFrames::find(const std::string& name) const {
    auto known = m_impl->frames.find(name);
    return known == m_impl->frames.end() ? nullptr : known->second.frame.get();
}

std::vector<std::string> SpriteFrames::namesIn(const std::string& plist) {
    Sheet sheet;
    std::vector<std::string> names;
    if (!readSheet(plist, sheet)) return names;
    for (const SheetEntry& entry : sheet.entries)
        names.push_back(entry.name);
    return names;
}

void SpriteFrames::remove(const std::string& name) {
    auto known = m_impl->frames.find(name);
    if (known == m_impl->frames.end()) return;
    // Has to come before the erase, which leaves `known` dangling.
    m_impl->complete.erase(known->second.sheet);
    m_impl->frames.erase(known);
}

void SpriteFrames::removeSheet(const std::string& plist) {
    std::string path = Files::get().fullPath(plist);
    // An empty path would match the frames from addFrame().
    if (path.empty()) return;
    m_impl->complete.erase(path);
    for (auto it = m_impl->frames.begin(); it != m_impl->frames.end();)
        it = it->second.sheet == path ? m_impl->frames.erase(it) : std::next(it);
}

void SpriteFrames::removeUnused() {
    for (auto it = m_impl->frames.begin(); it != m_impl->frames.end();) {
        // One owner is this map itself. Frames in a living FrameAnimation have another one and
        // stay.
        if (it->second.frame->owners() > 1) {
            ++it;
            continue;
        }
        m_impl->complete.erase(it->second.sheet);
        it = m_impl->frames.erase(it);
    }
}

void SpriteFrames::clear() {
    m_impl->frames.clear();
    m_impl->complete.clear();
}

FrameAnimation* FrameAnimation::create(const std::vector<SpriteFrame*>& frames, float secondsPerFrame,
                                       int loops) {
    return make<FrameAnimation>(frames, secondsPerFrame, loops);
}

bool FrameAnimation::init(const std::vector<SpriteFrame*>& pictures, float seconds, int times) {
    // Null frames are left out, so `frames` can be shorter than the list given.
    for (SpriteFrame* frame : pictures)
        if (frame) frames.emplace_back(frame);
    secondsPerFrame = seconds;
    loops = times;
    return true;
}

namespace {

std::unique_ptr<FrameAnimations>& animations() {
    static std::unique_ptr<FrameAnimations> cache;
    return cache;
}

}  // namespace

// The reference is good until destroy(); asking again afterwards gives a new, empty cache.
FrameAnimations& FrameAnimations::get() {
    if (!animations()) animations() = std::make_unique<FrameAnimations>();
    return *animations();
}

void FrameAnimations::destroy() {
    animations().reset();
}

void FrameAnimations::add(const std::string& name, FrameAnimation* animation) {
    if (animation) m_animations[name] = animation;
}

FrameAnimation* FrameAnimations::find(const std::string& name) const {
    auto known = m_animations.find(name);
    return known == m_animations.end() ? nullptr : known->second.get();
}

void FrameAnimations::remove(const std::string& name) {
    m_animations.erase(name);
}

}  // namespace engine
