/*
 * Plays skeleton animations on up to eight tracks at once and draws the resulting figure as
 * textured quads. Each update moves the tracks on, telling listeners of events on the way, then
 * works out all bones and refreshes the places of those that somebody asked for; draw uses the
 * bones as they stand. Names are looked up in the shared SkeletonData, while everything that
 * changes is in State. Listeners may set animations, add tracks or remove the figure in the middle
 * of an update, so after each call to one the track is fetched anew and its run number compared.
 */
#include "engine/Skeleton.h"

#include "engine/Log.h"
#include "engine/Renderer.h"
#include "engine/SkeletonContent.h"

namespace engine {

namespace {

using Content = SkeletonData::Content;

constexpr int kTracks = 8;
// A loop that is shorter completes once per frame.
constexpr float kShortest = 0.001f;

struct Queued {
    int animation;
    bool loop;
    float delay;
};

struct Track {
    int animation = -1;
    bool loop = false;
    bool fresh = true;     // at the very start of a pass
    bool started = false;  // the listener has heard of it
    bool over = false;     // has completed and keeps its last pose
    float time = 0;
    int run = 0;  // changes with every animation: tells whether a listener has set another one
    std::deque<Queued> queue;
};

// Where the animations put a bone, seen from its place at rest.
struct Offset {
    Vec2 at;
    float rotation = 0;
    Vec2 scale{1, 1};
};

// Gives the values between the two keys around a time. Before the first key and after the last
// one, the nearest key holds. Needs at least one key, in order of time.
void evaluate(const std::vector<Content::Key>& keys, float time, float n[2]) {
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= time)
        ++next;
    const Content::Key& from = keys[next > 0 ? next - 1 : 0];
    n[0] = from.n[0];
    n[1] = from.n[1];
    if (next == 0 || next == keys.size()) return;
    const Content::Key& to = keys[next];
    // The key that is being approached decides the easing. Its time is later than `time`, and that
    // of `from` is not, so the divisor is above 0 even if keys share a time. With keys at 1 and 3
    // seconds, time 1.5 gives 0.25 before easing.
    float share = ease(to.easing, (time - from.time) / (to.time - from.time));
    n[0] += (to.n[0] - n[0]) * share;
    n[1] += (to.n[1] - n[1]) * share;
}

}  // namespace

struct Skeleton::State {
    std::vector<Bone> bones;
    std::vector<size_t> asked;     // bones that somebody looks at: only these are kept up to date
    std::vector<Transform> world;  // of the bones, in the figure's space
    std::vector<Offset> offsets;
    std::vector<float> opacity;  // of the parts
    std::vector<Track> tracks;
    int skin = 0;
    bool posed = false;
    bool shown = false;    // has had its first update on screen
    bool updated = false;  // has had any: bones have places
};

Skeleton::Skeleton() : m_state(new State) {}
Skeleton::~Skeleton() = default;

Skeleton* Skeleton::create(SkeletonData* data) {
    return make<Skeleton>(data);
}

// The scale is part of the key because the data is loaded for it: the same files at another scale
// are separate data. An entry whose data has died stays in the map and is filled again at the next
// call.
Skeleton* Skeleton::create(const std::string& dataFile, const std::string& atlasFile, float scale) {
    // Effects are shown again and again: figures of the same files share their data while one of them lives.
    static auto* known = new std::map<std::string, Weak<SkeletonData>>;
    Weak<SkeletonData>& data = (*known)[dataFile + "\n" + atlasFile + "\n" + std::to_string(scale)];
    if (!data) {
        SkeletonAtlas* atlas = SkeletonAtlas::load(atlasFile);
        if (atlas) data = SkeletonData::load(dataFile, atlas, scale);
    }
    return data ? create(data.get()) : nullptr;
}

// Sizes everything by bone or part once, so that later code can use the indices of the data
// directly. Bones get their place at rest here, which is what findBone shows before the first
// update.
bool Skeleton::init(SkeletonData* data) {
    if (!data) {
        log("A figure without skeleton data");
        return false;
    }
    m_data = data;
    const Content& content = data->content();
    m_state->world.resize(content.bones.size());
    m_state->offsets.resize(content.bones.size());
    m_state->opacity.resize(content.parts.size());
    for (const Content::Bone& bone : content.bones) {
        Bone& place = m_state->bones.emplace_back();
        place.x = bone.at.x;
        place.y = bone.at.y;
    }
    return Node::init();
}

// An unknown name leaves the present skin as it is.
bool Skeleton::setSkin(const std::string& name) {
    int skin = Content::find(m_data->content().skins, name);
    if (skin >= 0) m_state->skin = skin;
    return skin >= 0;
}

// Calls a listener, which may do anything. False when it took the figure off the screen.
template <class Function, class... Texts>
bool Skeleton::tell(const Function& listener, int track, const Texts&... texts) {
    // Compared with the state before, not just asked for afterwards: an animation may be set while
    // the figure is not on screen, and that must not look like a removal.
    bool wasRunning = isRunning();
    listener(track, texts...);
    return isRunning() == wasRunning;
}

bool Skeleton::setAnimation(int track, const std::string& name, bool loop) {
    int animation = Content::find(m_data->content().animations, name);
    if (animation < 0 || track < 0 || track >= kTracks) return false;
    // Tracks in between come into being empty: setting track 3 first makes 0 to 3, and those
    // without an animation are skipped everywhere.
    if (int(m_state->tracks.size()) <= track) m_state->tracks.resize(size_t(track) + 1);
    m_state->tracks[size_t(track)].queue.clear();
    begin(track, animation, loop);
    return true;
}

// The delay counts from the moment the animation before it completes. On an empty track there is
// nothing to wait for: the animation starts at once and the delay is not used.
bool Skeleton::addAnimation(int track, const std::string& name, bool loop, float delay) {
    int animation = Content::find(m_data->content().animations, name);
    if (animation < 0 || track < 0 || track >= kTracks) return false;
    if (int(m_state->tracks.size()) <= track || m_state->tracks[size_t(track)].animation < 0)
        return setAnimation(track, name, loop);
    m_state->tracks[size_t(track)].queue.push_back({animation, loop, delay});
    return true;
}

void Skeleton::clearTrack(int track) {
    if (track < 0 || track >= int(m_state->tracks.size())) return;
    m_state->tracks[size_t(track)].queue.clear();
    // The track itself stays, since others are known by their index. Without an animation it no
    // longer moves anything, so its bones return to rest unless another track moves them.
    begin(track, -1, false);
}

// Puts an animation (or none) on a track and tells the listeners. They may put on another one meanwhile, of
// which they have heard by then: the rest of this change is no news any more. False in that case, or when the
// figure was removed.
bool Skeleton::begin(int index, int animation, bool loop) {
    Ref<Skeleton> self(this);
    const std::vector<Content::Animation>& animations = m_data->content().animations;
    std::vector<Track>& tracks = m_state->tracks;
    Track& track = tracks[size_t(index)];
    // Only an animation whose start was told gets an end. If a listener to the end of A replaces B
    // before B was announced, nobody hears of B at all.
    int old = track.started ? track.animation : -1;
    track.animation = animation;
    track.loop = loop;
    track.fresh = true;
    track.started = track.over = false;
    track.time = 0;
    int run = ++track.run;
    m_state->posed = false;
    if (old >= 0 && !tell(m_end, index, animations[size_t(old)].name)) return false;
    // Taken from the vector again, as `track` may dangle: a listener that adds a track can make
    // the vector move.
    if (tracks[size_t(index)].run != run) return false;
    if (animation < 0) return true;
    tracks[size_t(index)].started = true;
    return tell(m_start, index, animations[size_t(animation)].name) && tracks[size_t(index)].run == run;
}

const std::string& Skeleton::getAnimation(int track) const {
    static const std::string kNone;
    if (track < 0 || track >= int(m_state->tracks.size())) return kNone;
    int animation = m_state->tracks[size_t(track)].animation;
    return animation < 0 ? kNone : m_data->content().animations[size_t(animation)].name;
}

// The pointer stays good as long as the figure, because the list of bones does not grow after
// init. Asking puts the bone among those that every update refreshes; after the first update it is
// also filled in at once.
const Skeleton::Bone* Skeleton::findBone(const std::string& name) const {
    int found = Content::find(m_data->content().bones, name);
    if (found < 0) return nullptr;
    std::vector<size_t>& asked = m_state->asked;
    size_t bone = size_t(found);
    if (std::find(asked.begin(), asked.end(), bone) == asked.end()) {
        asked.push_back(bone);
        if (m_state->updated) tellPlace(bone);
    }
    return &m_state->bones[bone];
}

void Skeleton::tellPlace(size_t index) const {
    Bone& bone = m_state->bones[index];
    const Transform& world = m_state->world[index];
    Vec2 at = m_data->content().bones[index].at + m_state->offsets[index].at;
    bone.x = at.x;
    bone.y = at.y;
    bone.worldX = world.tx;
    bone.worldY = world.ty;
    // Undoes the sign that pose gives to angles. The result lies between -180 and 180, so a bone
    // turned by 270 degrees is told as -90.
    bone.worldRotation = -std::atan2(world.b, world.a) * 180 / 3.14159265f;
}

void Skeleton::onEnter() {
    Node::onEnter();
    // The next update counts as the first again, so its step is limited each time the figure
    // enters.
    m_state->shown = false;
    scheduleUpdate();
}

void Skeleton::update(float dt) {
    Ref<Skeleton> self(this);  // a listener may remove the figure
    if (!std::exchange(m_state->shown, true)) dt = std::min(dt, kLongestFirstStep);
    dt *= m_timeScale;
    // The number of tracks is read anew each time, as listeners may add some. With a time scale of
    // 0 the tracks stand still, but the pose is still worked out.
    for (int track = 0; dt > 0 && track < int(m_state->tracks.size()); ++track)
        if (!advance(track, dt)) return;
    pose();
    m_state->updated = true;
    for (size_t bone : m_state->asked)
        tellPlace(bone);
}

// Moves a track on and tells what happens on the way, in order. False when the figure has left the screen.
bool Skeleton::advance(int index, float left) {
    while (true) {
        // Listeners may add tracks: nothing is kept over a call.
        Track& track = m_state->tracks[size_t(index)];
        if (track.animation < 0) return true;
        const Content::Animation& animation = m_data->content().animations[size_t(track.animation)];
        int run = track.run;
        auto current = [&]() -> Track* {
            Track& now = m_state->tracks[size_t(index)];
            return now.run == run ? &now : nullptr;
        };

        if (!track.over) {
            // Events count when they are after `from` and up to `to`. Starting a pass from -1
            // includes those at time 0, and one that lies exactly on the end of a step is not told
            // twice.
            float from = std::exchange(track.fresh, false) ? -1 : track.time;
            float to = std::min(track.time + left, animation.seconds);
            // Keeps what goes beyond the end for the next pass. At 0.9 of a loop of 1 second, a
            // step of 0.25 stops at 1, tells the completion and leaves 0.15 for the new pass.
            left -= to - track.time;
            track.time = to;
            for (const Content::Event& event : animation.events) {
                if (event.time <= from || event.time > to) continue;
                if (!tell(m_event, index, animation.name, event.name)) return false;
                if (!current()) return true;
            }
            if (to < animation.seconds) return true;
            if (!track.loop) m_state->tracks[size_t(index)].over = true;
            if (!tell(m_complete, index, animation.name)) return false;
        }

        Track* now = current();
        if (!now) return true;
        if (!now->queue.empty()) {
            // With another animation waiting even a loop ends here: it keeps its last pose until
            // the delay is over.
            now->over = true;
            Queued& next = now->queue.front();
            next.delay -= left;
            if (next.delay > 0) return true;
            // Time beyond the delay belongs to the next animation: a delay of 0.1 with 0.25 left
            // starts it and moves it on by 0.15.
            left = -next.delay;
            Queued chosen = next;
            now->queue.pop_front();
            bool wasRunning = isRunning();
            // begin also fails when a listener has put on another animation. That ends only this
            // track's step; the update stops only if the figure has left the screen.
            if (!begin(index, chosen.animation, chosen.loop)) return isRunning() == wasRunning;
        } else if (now->over) {
            return true;
        } else {
            now->time = 0;
            now->fresh = true;
        }
        // An animation of length 0 would use up no time, and a loop of it would never get out of
        // here.
        if (left <= 0 || animation.seconds < kShortest) return true;
    }
}

// Works out where everything stands.
void Skeleton::pose() {
    const Content& content = m_data->content();
    State& state = *m_state;
    std::fill(state.offsets.begin(), state.offsets.end(), Offset());
    std::fill(state.opacity.begin(), state.opacity.end(), 1.0f);
    // Tracks replace each other's values, they do not add up: where two move the same bone in the
    // same way, the one with the higher index wins. What no timeline touches stays at rest.
    for (const Track& track : state.tracks) {
        if (track.animation < 0) continue;
        for (const Content::Timeline& timeline : content.animations[size_t(track.animation)].timelines) {
            float n[2];
            evaluate(timeline.keys, track.time, n);
            size_t target = size_t(timeline.target);
            if (timeline.moves == Content::Moves::At)
                state.offsets[target].at = {n[0], n[1]};
            else if (timeline.moves == Content::Moves::Rotation)
                state.offsets[target].rotation = n[0];
            else if (timeline.moves == Content::Moves::Scale)
                state.offsets[target].scale = {n[0], n[1]};
            else
                state.opacity[target] = std::clamp(n[0] / 255, 0.0f, 1.0f);
        }
    }
    // Parents must come before their children in the data, since a child uses the parent's result
    // from this same loop.
    for (size_t i = 0; i < content.bones.size(); ++i) {
        const Content::Bone& bone = content.bones[i];
        const Offset& offset = state.offsets[i];
        Transform local;
        local.tx = bone.at.x + offset.at.x;
        local.ty = bone.at.y + offset.at.y;
        float rotation = bone.rotation + offset.rotation;
        float cosine = 1, sine = 0;
        if (rotation != 0) {
            // The angle is negated, so that positive ones turn the other way than in the usual
            // formula; tellPlace relies on this.
            cosine = std::cos(rotation * -3.14159265f / 180);
            sine = std::sin(rotation * -3.14159265f / 180);
        }
        float x = bone.scale.x * offset.scale.x, y = bone.scale.y * offset.scale.y;
        local.a = cosine * x;
        local.b = sine * x;
        local.c = -sine * y;
        local.d = cosine * y;
        state.world[i] = bone.parent < 0 ? local : state.world[size_t(bone.parent)] * local;
    }
    state.posed = true;
}

void Skeleton::draw(Renderer& renderer) {
    const Content& content = m_data->content();
    if (content.skins.empty() || getDisplayedOpacity() == 0) return;
    // Setting or clearing an animation since the last update has made the pose out of date;
    // without this the old one would be seen for a frame.
    if (!m_state->posed) pose();
    Transform place = getWorldTransform();
    // Turns the x axis round before the bones are applied, so the whole figure flips about its own
    // origin.
    if (m_mirrored) {
        place.a = -place.a;
        place.b = -place.b;
    }
    const std::vector<Content::Picture>& pictures = content.skins[size_t(m_state->skin)].pictures;
    Color3B color = getDisplayedColor();
    float opacity = getDisplayedOpacity();
    // Picture i belongs to part i, whose bone and opacity it uses, so a skin may not have more
    // pictures than there are parts. Later ones are drawn over earlier ones.
    for (size_t i = 0; i < pictures.size(); ++i) {
        const Content::Picture& picture = pictures[i];
        if (!picture.frame || m_state->opacity[i] == 0) continue;
        Transform bone = place * m_state->world[size_t(content.parts[i].bone)];
        Vertex corners[4];
        // The upright box around the four corners, which may be turned: it is what tells whether
        // the quad can be seen.
        Vec2 low, high;
        for (int corner = 0; corner < 4; ++corner) {
            Vec2 at = bone.apply(picture.corners[corner]);
            low = corner == 0 ? at : Vec2(std::min(low.x, at.x), std::min(low.y, at.y));
            high = corner == 0 ? at : Vec2(std::max(high.x, at.x), std::max(high.y, at.y));
            corners[corner] = {at.x, at.y, picture.uv[corner].x, picture.uv[corner].y,
                               Color4B(color, uint8_t(opacity * m_state->opacity[i]))};
        }
        if (renderer.isVisible({low.x, low.y, high.x - low.x, high.y - low.y}))
            renderer.quad(picture.frame->texture, Blend::normal(), corners);
    }
}

}  // namespace engine
