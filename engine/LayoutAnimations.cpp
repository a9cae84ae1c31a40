/*
 * Keeps the animations of loaded layouts by file name and plays them on the widgets they belong
 * to. A layout is registered through add(); play() picks the newest one whose root still lives,
 * shows the first pose at once and queues an entry. A scheduled node then calls step() every
 * frame, which moves each queued entry on, writes the blended key values into the widgets and runs
 * the end actions. Stopping only marks an entry, and step() removes it later, so end actions may
 * freely call play() and stop().
 */
#include "engine/LayoutAnimations.h"

#include "engine/Layout.h"
#include "engine/Log.h"

namespace engine {

namespace {

using Animation = LayoutAnimations::Animation;
using Track = LayoutAnimations::Track;
using Key = LayoutAnimations::Key;

// Files are known by their name without folder and ending: both formats of a layout are the same to whoever
// plays its animations.
std::string stem(const std::string& path) {
    // "ui/Shop.LayoutBin" becomes "Shop"; a name without a dot stays whole, because substr()
    // accepts npos as the length.
    size_t slash = path.rfind('/');
    std::string name = slash == std::string::npos ? path : path.substr(slash + 1);
    return name.substr(0, name.rfind('.'));
}

// Finds the first key later than `time` and blends towards it from the key before. With keys at 0
// and 2 seconds, time 0.5 gives a share of 0.25 before easing. Before the first key and after the
// last one both ends are the same key, which is shown as it is. Where two keys share a time, the
// later one wins and the division never meets a zero span.
void show(const Track& track, float time) {
    Widget* widget = track.widget;
    if (!widget) return;
    size_t next = 0;
    while (next < track.keys.size() && track.keys[next].time <= time)
        ++next;
    const Key& to = track.keys[std::min(next, track.keys.size() - 1)];
    const Key& from = track.keys[next > 0 ? next - 1 : 0];
    float share =
        &to == &from ? 1 : ease(to.easing, (time - from.time) / (to.time - from.time), to.parameter);
    float n[3];
    for (int i = 0; i < 3; ++i)
        n[i] = share < 1 ? from.numbers[i] + (to.numbers[i] - from.numbers[i]) * share : to.numbers[i];
    // Clamped before the cast, since converting a float outside the range of uint8_t is undefined.
    auto byte = [](float value) { return uint8_t(std::clamp(std::round(value), 0.0f, 255.0f)); };
    switch (track.moves) {
        case LayoutAnimations::Moves::Position:
            return widget->setPosition(Vec2(n[0], n[1]));
        case LayoutAnimations::Moves::Scale:
            return widget->setScale(n[0], n[1]);
        case LayoutAnimations::Moves::Rotation:
            return widget->setRotation(n[0]);
        case LayoutAnimations::Moves::Opacity:
            return widget->setOpacity(byte(n[0]));
        case LayoutAnimations::Moves::Color:
            return widget->setColor({byte(n[0]), byte(n[1]), byte(n[2])});
    }
}

struct Playing {
    int handle = 0;
    // Shared ownership keeps the animation that `animation` points into alive, even after add()
    // has dropped the layout from the list.
    std::shared_ptr<LayoutAnimations> layout;
    const Animation* animation = nullptr;
    float time = 0;
    Ref<Action> end;
    bool first = true;
    bool stopped = false;
};

// An end action at work. The layout may not be on screen yet, so it cannot run there like other actions.
struct Ending {
    Ref<Action> action;
    Weak<Node> target;
    bool started = false;
};

class Player {
public:
    static Player& get() {
        static auto* player = new Player;  // outlives every other static object
        return *player;
    }

    void add(const std::string& path, std::shared_ptr<LayoutAnimations> layout) {
        auto& known = m_layouts[stem(path)];
        // Layouts whose root is gone are dropped here, so repeated loading of one file does not
        // pile them up.
        known.erase(std::remove_if(known.begin(), known.end(), [](const auto& old) { return !old->root; }),
                    known.end());
        known.push_back(std::move(layout));
    }

    int play(const std::string& fileName, const std::string& name, Action* end) {
        // Must come first: the failure path below needs m_node as the target of `end`.
        wake();
        if (std::shared_ptr<LayoutAnimations> layout = newest(fileName)) {
            for (const Animation& animation : layout->animations) {
                if (animation.name != name) continue;
                auto playing = std::make_shared<Playing>();
                // Counted up before use, so the first handle is 1 and 0 stays free for failure.
                playing->handle = ++m_lastHandle;
                playing->layout = layout;
                playing->animation = &animation;
                playing->end = end;
                m_playing.push_back(playing);
                for (const Track& track : animation.tracks)
                    show(track, 0);
                return playing->handle;
            }
            log("%s has no animation \"%s\"", fileName.c_str(), name.c_str());
        } else {
            log("%s: no widgets of this layout are there to be animated", fileName.c_str());
        }
        // With no widgets to act on, the node of the player serves as the target, and the next
        // step() runs the action.
        if (end) m_endings.push_back({end, m_node.get()});
        return 0;
    }

    // An end action that has not begun is dropped with the entry; one already under way in
    // m_endings carries on.
    void stop(int handle) {
        for (auto& playing : m_playing)
            if (playing->handle == handle) playing->stopped = true;
    }

    bool isPlaying(int handle) const {
        for (const auto& playing : m_playing)
            if (playing->handle == handle) return !playing->stopped && playing->layout->root;
        return false;
    }

    bool has(const std::string& fileName, const std::string& name) const {
        std::shared_ptr<LayoutAnimations> layout = newest(fileName);
        return layout && std::any_of(layout->animations.begin(), layout->animations.end(),
                                     [&](const Animation& animation) { return animation.name == name; });
    }

private:
    // Searches from the back, where add() puts the latest. Only this one layout counts: older ones
    // are not tried when it lacks the animation.
    std::shared_ptr<LayoutAnimations> newest(const std::string& fileName) const {
        auto known = m_layouts.find(stem(fileName));
        if (known == m_layouts.end()) return nullptr;
        for (auto layout = known->second.rbegin(); layout != known->second.rend(); ++layout)
            if ((*layout)->root) return *layout;
        return nullptr;
    }

    // The frames come through a node outside the scene.
    void wake() {
        // Repeated for each play(), because step() unschedules the node once both lists are empty.
        if (!m_node) m_node = Node::create();
        m_node->setRunning(true);
        m_node->schedule("layout animations", [this](float dt) { step(dt); });
    }

    void step(float dt) {
        // Both lists may change meanwhile: end actions play and stop animations. What they add starts in the
        // next frame.
        std::vector<std::shared_ptr<Playing>> playing = m_playing;
        std::vector<Ending> endings;
        // Swapped out, so that run() can put unfinished actions back into m_endings without
        // disturbing the loop below.
        endings.swap(m_endings);
        for (Ending& ending : endings)
            run(ending, dt);
        for (const auto& entry : playing)
            advance(*entry, dt);
        m_playing.erase(
            std::remove_if(m_playing.begin(), m_playing.end(),
                           [](const auto& entry) { return entry->stopped || !entry->layout->root; }),
            m_playing.end());
        if (m_playing.empty() && m_endings.empty()) m_node->unscheduleAll();
    }

    void advance(Playing& playing, float dt) {
        // The strong reference keeps the root alive until the end of this call, even if the end
        // action removes it from the scene.
        Ref<Widget> root(playing.layout->root.get());
        if (playing.stopped || !root || root->isPaused()) return;
        const Animation& animation = *playing.animation;
        // Only the first step is capped, so that a long frame, such as one spent loading, does not
        // skip the beginning.
        playing.time += std::exchange(playing.first, false) ? std::min(dt, kLongestFirstStep) : dt;
        // Taken before the time wraps, or a loop would never be seen to finish a pass. With a
        // length of 2 seconds, 2.1 counts as passed and goes on at 0.1. A length of zero is not
        // wrapped, as fmod() would give NaN.
        bool passed = playing.time >= animation.seconds;
        if (passed && animation.loop && animation.seconds > 0)
            playing.time = std::fmod(playing.time, animation.seconds);
        for (const Track& track : animation.tracks)
            show(track, std::min(playing.time, animation.seconds));
        if (!passed) return;
        // Marked before the end action runs, so isPlaying() is already false inside it.
        if (!animation.loop) playing.stopped = true;
        if (!playing.end) return;
        // Emptying `end` makes a loop run it after the first pass only.
        Ending ending{std::exchange(playing.end, nullptr), root.get()};
        run(ending, 0);
    }

    // Starts the action on its first call and steps it by 0, so an instant action finishes in the
    // same frame. An unfinished one goes back into m_endings and receives the full frame time from
    // the next step() on.
    void run(Ending& ending, float dt) {
        Ref<Node> target(ending.target.get());
        if (!target) {  // the widgets are gone, and with them whoever waited
            if (ending.started) ending.action->stop();
            return;
        }
        if (!ending.started) ending.action->start(target);
        ending.action->step(ending.started ? dt : 0);
        ending.started = true;
        if (ending.action->isDone())
            ending.action->stop();
        else
            m_endings.push_back(ending);
    }

    // By stem(), each list from oldest to newest.
    std::map<std::string, std::vector<std::shared_ptr<LayoutAnimations>>> m_layouts;
    std::vector<std::shared_ptr<Playing>> m_playing;
    std::vector<Ending> m_endings;
    Ref<Node> m_node;
    int m_lastHandle = 0;
};

}  // namespace

void LayoutAnimations::add(const std::string& path, std::shared_ptr<LayoutAnimations> animations) {
    Player::get().add(path, std::move(animations));
}

namespace layout {

int play(const std::string& fileName, const std::string& animation, Action* end) {
    return Player::get().play(fileName, animation, end);
}

void stop(int handle) {
    Player::get().stop(handle);
}

bool isPlaying(int handle) {
    return Player::get().isPlaying(handle);
}

bool has(const std::string& fileName, const std::string& animation) {
    return Player::get().has(fileName, animation);
}

}  // namespace layout

}  // namespace engine
