// Actions that need to know the kind of their node: frame animations and progress bars.

#include "engine/Actions.h"
#include "engine/DrawNodes.h"
#include "engine/Log.h"
#include "engine/SpriteFrames.h"
#include "engine/Widget.h"

namespace engine {

namespace {

// Shares of a duration are a little off: a picture that is due shall not come a frame late.
constexpr float kRounding = 0.001f;

// Turns progress from 0 to 1 into the number of a picture, counted through all loops: with 4
// frames and 2 loops, progress 0.5 gives picture 4, which is frame 0 again.
class Animate : public IntervalAction {
public:
    bool init(FrameAnimation* animation) {
        if (!animation) return false;
        m_animation = animation;
        m_pictures = int(animation->frames.size()) * std::max(1, animation->loops);
        return IntervalAction::init(animation->secondsPerFrame * m_pictures);
    }
    void start(Node* target) override {
        IntervalAction::start(target);
        m_sprite = dynamic_cast<Sprite*>(target);
        // No picture has this number, so the first update after a start sets one even if it was
        // shown before.
        m_shown = -1;
        if (!m_sprite) log("animate: \"%s\" is no sprite", target->getName().c_str());
    }
    void update(float progress) override {
        // Progress 1 would count one past the end, so the last picture is the limit. Without
        // frames that limit is -1, and the return below keeps the modulo from dividing by zero.
        int picture = std::min(int(progress * m_pictures + kRounding), m_pictures - 1);
        if (!m_sprite || picture < 0 || picture == m_shown) return;
        m_shown = picture;
        m_sprite->setFrame(m_animation->frames[picture % m_animation->frames.size()].get());
    }

private:
    Ref<FrameAnimation> m_animation;
    Sprite* m_sprite = nullptr;  // the target
    int m_pictures = 0;
    int m_shown = -1;
};

// Goes in a straight line from the percentage at the start to the wanted one: from 20 to 80, half
// the time gives 50.
class Progress : public IntervalAction {
public:
    bool init(float duration, float percent) {
        m_to = percent;
        return IntervalAction::init(duration);
    }
    void start(Node* target) override {
        IntervalAction::start(target);
        m_node = dynamic_cast<ProgressNode*>(target);
        m_bar = dynamic_cast<LoadingBar*>(target);
        if (m_node)
            m_from = m_node->getPercent();
        else if (m_bar)
            m_from = m_bar->getPercent();
        else
            log("progressTo: \"%s\" is no bar", target->getName().c_str());
    }
    void update(float progress) override {
        // At the end the wanted value is taken as it is, since the sum could miss it by a rounding
        // error.
        float percent = progress == 1 ? m_to : m_from + (m_to - m_from) * progress;
        if (m_node) m_node->setPercent(percent);
        if (m_bar) m_bar->setPercent(percent);
    }

private:
    ProgressNode* m_node = nullptr;  // the target, as one or the other
    LoadingBar* m_bar = nullptr;
    float m_from = 0;
    float m_to = 0;
};

}  // namespace

Action* animate(FrameAnimation* animation) {
    if (!animation) log("animate: there is no such animation");
    return make<Animate>(animation);
}

Action* progressTo(float duration, float percent) {
    return make<Progress>(duration, percent);
}

}  // namespace engine
