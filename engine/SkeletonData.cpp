/*
 * Turns a skeleton file into a SkeletonData::Content and answers questions about it by name.
 * SkeletonData::load parses the JSON and lets one Reader go through bones, parts, skins and
 * animations in that order, because names become indexes into the lists filled before. Pictures
 * come from a SkeletonAtlas, which has to be loaded first; their corners and texture places are
 * worked out while reading. A damaged entry ends the reading with a log line and load returns
 * null, while a picture that the atlas lacks is only logged.
 */
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/SkeletonContent.h"

namespace engine {

namespace {

using Json = json::Value;
using Content = SkeletonData::Content;
using json::readNumber;
using json::readNumbers;
using json::toText;
using json::view;

// Degrees clockwise, like every rotation.
Transform placeAt(Vec2 at, float rotation, Vec2 scale) {
    // Negated because sine and cosine turn counter-clockwise while y points up: 90 degrees gives
    // sine -1, so the point (1, 0) lands on (0, -1). The scale acts before the turn, along the
    // picture's own axes.
    float angle = -rotation * 3.14159265f / 180;
    float cosine = std::cos(angle), sine = std::sin(angle);
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, at.x, at.y};
}

// Fills the content in place. When read returns false, the content holds whatever came before the
// mistake and has to be dropped, as load does.
class Reader {
public:
    Reader(const std::string& path, SkeletonAtlas* atlas, float scale, Content& content)
        : m_path(path), m_atlas(atlas), m_scale(scale), m_content(content) {}

    bool read(const Json& file) {
        if (!file.IsObject()) return fail("it is no object");
        // A misspelt member would otherwise go unnoticed, since all but the bones may be left out.
        for (const auto& member : file.GetObject()) {
            static const std::string_view kKnown[] = {"height", "bones", "parts", "skins", "animations"};
            if (std::find(std::begin(kKnown), std::end(kKnown), view(member.name)) == std::end(kKnown))
                return fail("nothing is called \"" + toText(member.name) + "\"");
        }
        const Json* height = find(file, "height");
        if (height && !readNumber(*height, m_content.height)) return fail("\"height\" is no number");
        m_content.height *= m_scale;
        // The order matters: parts look up bones, skins look up parts, and animations look up
        // both.
        return readBones(find(file, "bones")) && readParts(find(file, "parts")) &&
               readSkins(find(file, "skins")) && readAnimations(find(file, "animations"));
    }

private:
    bool fail(const std::string& cause) {
        log("%s: the skeleton is damaged, %s", m_path.c_str(), cause.c_str());
        return false;
    }

    // Null means absent; a member written as JSON null still comes back as a value. FindMember
    // needs an object, so callers check for one first.
    static const Json* find(const Json& object, const char* name) {
        auto member = object.FindMember(name);
        return member == object.MemberEnd() ? nullptr : &member->value;
    }

    // The name of a thing in a list; false when it is missing or taken.
    template <class T>
    static bool readName(const Json& json, std::vector<T>& list) {
        const Json* name = json.IsObject() ? find(json, "name") : nullptr;
        if (!name || !name->IsString() || Content::find(list, view(*name)) >= 0) return false;
        list.emplace_back().name = toText(*name);
        return true;
    }

    // "at", "rotation" and "scale", each of which may be left out.
    bool readPlace(const Json& json, Vec2& at, float& rotation, Vec2& scale) {
        float n[2];
        // What is left out keeps the caller's value. Only "at" is a length and takes the load's
        // scale: with 0.5, [10, 20] becomes (5, 10), while "scale" and "rotation" stay as written.
        if (const Json* value = find(json, "at")) {
            if (!readNumbers(*value, n, 2)) return false;
            at = Vec2(n[0], n[1]) * m_scale;
        }
        if (const Json* value = find(json, "scale")) {
            if (!readNumbers(*value, n, 2)) return false;
            scale = {n[0], n[1]};
        }
        const Json* value = find(json, "rotation");
        return !value || readNumber(*value, rotation);
    }

    // Each bone gets a parent index below its own, or -1 for a root, so one pass from front to
    // back meets parents before their children. Several roots are allowed.
    bool readBones(const Json* list) {
        if (!list || !list->IsArray() || list->Empty()) return fail("it has no bones");
        for (const Json& json : list->GetArray()) {
            if (!readName(json, m_content.bones)) return fail("a bone has no name of its own");
            Content::Bone& bone = m_content.bones.back();
            if (!readPlace(json, bone.at, bone.rotation, bone.scale))
                return fail("bone \"" + bone.name + "\" has a wrong place");
            const Json* parent = find(json, "parent");
            if (!parent) continue;
            bone.parent = parent->IsString() ? Content::find(m_content.bones, view(*parent)) : -1;
            // The bone is already in the list, so naming itself finds the last index. The third
            // bone, index 2, may hang on 0 or 1; 2 and -1 are refused.
            if (bone.parent < 0 || bone.parent == int(m_content.bones.size()) - 1)
                return fail("the parent of bone \"" + bone.name + "\" does not stand before it");
        }
        return true;
    }

    bool readParts(const Json* list) {
        if (!list) return true;
        if (!list->IsArray()) return fail("\"parts\" is no list");
        for (const Json& json : list->GetArray()) {
            if (!readName(json, m_content.parts)) return fail("a part has no name of its own");
            Content::Part& part = m_content.parts.back();
            const Json* bone = find(json, "bone");
            // A missing bone, or one that is no string, becomes -1 like an unknown name, so one
            // check covers all three.
            part.bone = bone && bone->IsString() ? Content::find(m_content.bones, view(*bone)) : -1;
            if (part.bone < 0) return fail("part \"" + part.name + "\" hangs on no bone");
        }
        return true;
    }

    // {"skin": {"part": {"picture": "name", "at": [x, y], "rotation": 0, "scale": [1, 1]}}}
    bool readSkins(const Json* skins) {
        if (!skins) return true;
        if (!skins->IsObject()) return fail("\"skins\" is no object");
        for (const auto& member : skins->GetObject()) {
            if (!member.value.IsObject()) return fail("skin \"" + toText(member.name) + "\" is no object");
            Content::Skin skin;
            skin.name = toText(member.name);
            // The first skin is complete by now, and the entries below replace single parts of its
            // copy. If a second skin names only the hat, it keeps the first one's arm.
            if (!m_content.skins.empty()) skin.pictures = m_content.skins[0].pictures;
            // Makes a part's index valid in each skin; parts that the first skin does not name
            // stay without a frame.
            skin.pictures.resize(m_content.parts.size());
            for (const auto& entry : member.value.GetObject()) {
                int part = Content::find(m_content.parts, view(entry.name));
                if (part < 0)
                    return fail("skin \"" + skin.name + "\" names no part with \"" + toText(entry.name) +
                                "\"");
                if (!readPicture(entry.value, skin.pictures[part]))
                    return fail("skin \"" + skin.name + "\" has a wrong picture for \"" + toText(entry.name) +
                                "\"");
            }
            m_content.skins.push_back(std::move(skin));
        }
        return true;
    }

    bool readPicture(const Json& json, Content::Picture& picture) {
        // Wipes what was copied from the first skin. So JSON null, and also a picture that the
        // atlas lacks, leaves the part out instead of bringing the first skin's picture back.
        picture = {};
        if (json.IsNull()) return true;
        const Json* name = json.IsObject() ? find(json, "picture") : nullptr;
        Vec2 at, scale(1, 1);
        float rotation = 0;
        if (!name || !name->IsString() || !readPlace(json, at, rotation, scale)) return false;
        SpriteFrame* frame = m_atlas->find(toText(*name));
        if (!frame) {  // the figure goes without it
            log("%s: the atlas has no picture \"%s\"", m_path.c_str(), toText(*name).c_str());
            return true;
        }
        picture.frame = frame;
        Rect rect = frame->rect;
        Size size = frame->rotated ? Size(rect.height, rect.width) : Size(rect.width, rect.height);
        // "at" already has the load's scale from readPlace; the pixel sizes get it here. With a
        // load's scale of 0.5, a piece 40 pixels wide without offset or scale of its own reaches
        // from -10 to 10.
        Transform place = placeAt(at, rotation, scale * m_scale);
        // Half a pixel inside the piece: between two pixels the card would mix in its neighbours.
        Size texture = frame->texture->getSize();
        // With x 10 and width 20 on a texture 100 wide, left is 0.105 and right 0.295. Texture
        // rows count downwards, so rect.y is the upper edge and rect.top() the lower one.
        float left = (rect.x + 0.5f) / texture.width, right = (rect.right() - 0.5f) / texture.width;
        float top = (rect.y + 0.5f) / texture.height, bottom = (rect.top() - 0.5f) / texture.height;
        for (int i = 0; i < 4; ++i) {
            bool isRight = i & 1, isTop = i & 2;
            picture.corners[i] = place.apply(frame->offset + Vec2((isRight ? 0.5f : -0.5f) * size.width,
                                                                  (isTop ? 0.5f : -0.5f) * size.height));
            // A rotated piece lies on its side: the picture's up runs along the sheet's x, and its
            // right runs down the sheet. Its bottom left corner is therefore at the rect's left
            // and upper edge.
            picture.uv[i] = frame->rotated ? Vec2(isTop ? right : left, isRight ? bottom : top)
                                           : Vec2(isRight ? right : left, isTop ? top : bottom);
        }
        return true;
    }

    // {"name": {"seconds": 1, "bones": {"bone": {"rotation": [[0, 0], [1, 90, "sineOut"]]}},
    //           "parts": {"part": {"opacity": [...]}}, "events": [[0.5, "hit"]]}}
    bool readAnimations(const Json* animations) {
        if (!animations) return true;
        if (!animations->IsObject()) return fail("\"animations\" is no object");
        for (const auto& member : animations->GetObject()) {
            Content::Animation animation;
            animation.name = toText(member.name);
            if (animation.name.empty() || !readAnimation(member.value, animation))
                return fail("animation \"" + animation.name + "\": " + m_cause);
            m_content.animations.push_back(std::move(animation));
        }
        return true;
    }

    // Each step sets m_cause before it can fail, and readAnimations puts it into the log line, so
    // a plain false is enough down to readKeys.
    bool readAnimation(const Json& json, Content::Animation& animation) {
        m_cause = "it needs a name and has to be an object";
        if (!json.IsObject()) return false;
        if (const Json* bones = find(json, "bones")) {
            if (!readTimelines(*bones, m_content.bones, animation)) return false;
        }
        if (const Json* parts = find(json, "parts")) {
            if (!readTimelines(*parts, m_content.parts, animation)) return false;
        }
        // readKeys refuses an empty list and lets times only rise, so back() exists and is the
        // latest key.
        for (const Content::Timeline& timeline : animation.timelines)
            animation.seconds = std::max(animation.seconds, timeline.keys.back().time);

        m_cause = "an event is no [time, name], or comes before the one above it";
        const Json* events = find(json, "events");
        if (events && !events->IsArray()) return false;
        for (unsigned i = 0; events && i < events->Size(); ++i) {
            const Json& entry = (*events)[i];
            Content::Event event;
            if (!entry.IsArray() || entry.Size() != 2 || !readNumber(entry[0], event.time) ||
                !entry[1].IsString())
                return false;
            // Events may share a time, unlike the keys of a timeline; the first must not lie below
            // 0.
            if (event.time < (i > 0 ? animation.events.back().time : 0)) return false;
            event.name = toText(entry[1]);
            animation.events.push_back(event);
            animation.seconds = std::max(animation.seconds, event.time);
        }

        m_cause = "\"seconds\" is no number, or shorter than its keys and events";
        const Json* seconds = find(json, "seconds");
        // Kept because readNumber writes over animation.seconds. With the last key at 1 and an
        // event at 1.5, "seconds" may be 2 but not 1.2.
        float least = animation.seconds;
        return !seconds || (readNumber(*seconds, animation.seconds) && animation.seconds >= least);
    }

    template <class T>
    bool readTimelines(const Json& json, const std::vector<T>& targets, Content::Animation& animation) {
        // One row for each kind of movement. A row counts only when forParts fits the type of the
        // targets, so a bone with "opacity" or a part with "rotation" is refused.
        struct Form {
            std::string_view name;
            Content::Moves moves;
            unsigned numbers;
            bool forParts;
        };
        static const Form kForms[] = {{"at", Content::Moves::At, 2, false},
                                      {"rotation", Content::Moves::Rotation, 1, false},
                                      {"scale", Content::Moves::Scale, 2, false},
                                      {"opacity", Content::Moves::Opacity, 1, true}};
        constexpr bool kForParts = std::is_same<T, Content::Part>::value;
        m_cause = "what it moves is no object";
        if (!json.IsObject()) return false;
        for (const auto& member : json.GetObject()) {
            int target = Content::find(targets, view(member.name));
            m_cause = "there is no " + std::string(kForParts ? "part" : "bone") + " \"" +
                      toText(member.name) + "\", or its keys are no object";
            if (target < 0 || !member.value.IsObject()) return false;
            for (const auto& moved : member.value.GetObject()) {
                m_cause =
                    "the \"" + toText(moved.name) + "\" keys of \"" + toText(member.name) + "\" are wrong";
                const Form* form = std::find_if(std::begin(kForms), std::end(kForms), [&](const Form& known) {
                    return known.name == view(moved.name) && known.forParts == kForParts;
                });
                if (form == std::end(kForms)) return false;
                Content::Timeline timeline;
                timeline.moves = form->moves;
                timeline.target = target;
                if (!readKeys(moved.value, form->numbers, timeline.keys)) return false;
                if (form->moves == Content::Moves::At) {
                    for (Content::Key& key : timeline.keys) {
                        key.n[0] *= m_scale;
                        key.n[1] *= m_scale;
                    }
                }
                animation.timelines.push_back(std::move(timeline));
            }
        }
        return true;
    }

    // Each key is [time, numbers..., how it gets there].
    static bool readKeys(const Json& json, unsigned numbers, std::vector<Content::Key>& keys) {
        if (!json.IsArray() || json.Empty()) return false;
        for (const Json& entry : json.GetArray()) {
            // For one number, [1, 90] and [1, 90, "sineOut"] fit; [1] is too short and four
            // entries are too many. Without the last entry the easing stays linear.
            unsigned size = 1 + numbers;
            if (!entry.IsArray() || entry.Size() < size || entry.Size() > size + 1) return false;
            Content::Key key;
            if (!readNumber(entry[0], key.time)) return false;
            for (unsigned i = 0; i < numbers; ++i)
                if (!readNumber(entry[i + 1], key.n[i])) return false;
            if (entry.Size() > size &&
                (!entry[size].IsString() || !findEasing(toText(entry[size]), key.easing)))
                return false;
            // Strictly rising times mean that neighbouring keys are never 0 seconds apart. The
            // first key may come later than 0.
            if (key.time < 0 || (!keys.empty() && key.time <= keys.back().time)) return false;
            keys.push_back(key);
        }
        return true;
    }

    // Borrowed, like the atlas and the content, so a Reader must not outlive the load that made
    // it.
    const std::string& m_path;
    SkeletonAtlas* m_atlas;
    float m_scale;
    Content& m_content;
    std::string m_cause;
};

}  // namespace

SkeletonAtlas* SkeletonAtlas::load(const std::string& file) {
    // No frames count as a failure. When a name comes twice, the later frame takes its place in
    // the map.
    std::vector<Ref<SpriteFrame>> frames = SpriteFrames::read(file);
    if (frames.empty()) return nullptr;
    SkeletonAtlas* atlas = new SkeletonAtlas;
    keepUntilFrameEnd(atlas);
    for (SpriteFrame* frame : frames)
        atlas->m_frames[frame->name] = frame;
    return atlas;
}

// The pointer is borrowed from the map's Ref; whoever needs the frame longer than the atlas takes
// a Ref of its own.
SpriteFrame* SkeletonAtlas::find(const std::string& name) const {
    auto known = m_frames.find(name);
    return known == m_frames.end() ? nullptr : known->second.get();
}

// Constructor and destructor stand here because unique_ptr needs the whole Content to delete it,
// and Skeleton.h only declares it.
SkeletonData::SkeletonData() : m_content(new Content) {}
SkeletonData::~SkeletonData() = default;

SkeletonData* SkeletonData::load(const std::string& file, SkeletonAtlas* atlas, float scale) {
    // Checked first because readPicture uses the atlas without asking.
    if (!atlas) {
        log("%s: a skeleton without an atlas", file.c_str());
        return nullptr;
    }
    std::optional<std::string> text = Files::get().read(file);
    if (!text) {
        log("%s: there is no such skeleton", file.c_str());
        return nullptr;
    }
    rapidjson::Document document;
    if (!json::parse(*text, file, "skeleton", document)) return nullptr;
    SkeletonData* data = new SkeletonData;
    // Handed over before the reading, so a damaged file can return null without a delete here.
    keepUntilFrameEnd(data);
    return Reader(file, atlas, scale, *data->m_content).read(document) ? data : nullptr;
}

float SkeletonData::getHeight() const {
    return m_content->height;
}

// An animation whose keys all stand at 0 lasts 0 seconds, so callers test for a negative number,
// as Skeleton::hasAnimation does.
float SkeletonData::getDuration(const std::string& animation) const {
    int index = Content::find(m_content->animations, animation);
    return index < 0 ? -1 : m_content->animations[size_t(index)].seconds;
}

std::vector<std::string> SkeletonData::getAnimations() const {
    std::vector<std::string> names;
    for (const Content::Animation& animation : m_content->animations)
        names.push_back(animation.name);
    return names;
}

std::vector<std::string> SkeletonData::getSkins() const {
    std::vector<std::string> names;
    for (const Content::Skin& skin : m_content->skins)
        names.push_back(skin.name);
    return names;
}

}  // namespace engine
