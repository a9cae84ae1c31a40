/*
 * Moves a number from one value to another frame by frame and shows it as a text or a bar. Label
 * and bar each hold a FrameCounter: setting the numbers stops it and shows the first one, begin()
 * starts it and schedules update(), and update() advances it until the target is reached. The bar
 * with several segments chains such runs through the end callback of a hidden label.
 */
#include "ui/DynamicLabel.h"

#include "base/StringHelpers.h"
#include "systems/TimeSystem.h"
#include "ui/Texts.h"

using namespace engine;

void FrameCounter::set(double from, double to, float seconds, Step step, End end) {
    m_running = false;
    m_current = from;
    m_target = to;
    const float frames = float(TimeSystem::GetFPS()) * seconds;
    // At 60 frames a second, 0 to 600 in 2 seconds makes 120 frames with steps of 5. Without time
    // the step is the whole distance, so the first advance() finishes.
    m_step = frames > 0 ? (to - from) / double(frames) : to - from;
    m_onStep = std::move(step);
    m_onEnd = std::move(end);
}

void FrameCounter::advance(const std::function<void(double)>& show) {
    // The last step is shortened to land on the target: 0 to 10 in steps of 4 shows 4, 8 and 10.
    // Comparing sizes without sign lets it count down too. This last frame calls the end callback
    // but not the step callback.
    if (std::abs(m_current - m_target) <= std::abs(m_step)) {
        m_current = m_target;
        m_running = false;
        show(m_target);
        // It may set the next numbers and begin.
        End end = std::exchange(m_onEnd, nullptr);
        if (end) end();
        return;
    }
    m_current += m_step;
    show(m_current);
    // A copy, since the callback may call set() and replace m_onStep while it runs.
    Step step = m_onStep;
    if (step) step(m_target != 0 ? float(m_current / m_target) : 0);
}

// The name goes over to the new one, so that look-ups find it.
template <class New, class Old>
static New* takePlace(Old* old, bool replace) {
    New* widget = New::create();
    if (!old) return widget;
    widget->copyAllFrom(old);
    if (!replace || !old->getParent()) return widget;
    old->setVisible(false);
    old->setName("");
    old->getParent()->addChild(widget, old->getLocalZ());
    return widget;
}

DynamicLabel* DynamicLabel::createRepleace(Text* old, bool replace) {
    return takePlace<DynamicLabel>(old, replace);
}

void DynamicLabel::setString(int from, int to, float seconds, const std::string& format,
                             FrameCounter::Step onStep, FrameCounter::End onEnd) {
    m_format = format;
    m_counter.set(from, to, seconds, std::move(onStep), std::move(onEnd));
    setValue(from);
}

void DynamicLabel::setValue(int value) {
    Text::setString(m_format.empty() ? utility::to_string(value)
                                     : utilityFun::replaceIntToString(m_format, value));
}

void DynamicLabel::begin() {
    // The numbers stay untouched, so after pause() the label goes on from where it stood.
    m_counter.begin();
    scheduleUpdate();
}

void DynamicLabel::update(float) {
    // A callback may remove the label; this reference keeps it alive until update() is done.
    Ref<DynamicLabel> self(this);
    if (m_counter.isRunning()) m_counter.advance([this](double value) { setValue(int(value)); });
    // Asked again after advance(), because the end callback may have begun a new run that still
    // needs updates.
    if (!m_counter.isRunning()) unscheduleUpdate();
}

DynamicBar* DynamicBar::createRepleace(LoadingBar* old, bool replace) {
    return takePlace<DynamicBar>(old, replace);
}

void DynamicBar::setPercent(float from, int to, float seconds, FrameCounter::Step onStep,
                            FrameCounter::End onEnd) {
    m_counter.set(double(from), to, seconds, std::move(onStep), std::move(onEnd));
    setPercent(from);
}

void DynamicBar::begin() {
    m_counter.begin();
    scheduleUpdate();
}

void DynamicBar::update(float) {
    Ref<DynamicBar> self(this);
    if (m_counter.isRunning()) m_counter.advance([this](double value) { setPercent(float(value)); });
    if (!m_counter.isRunning()) unscheduleUpdate();
}

bool MutiDynamicIncBar::init(const std::vector<eIncData>& segments, float totalSeconds,
                             std::function<void(int)> onSegmentStart, std::function<void(int)> onFinish) {
    if (!LoadingBar::init()) return false;
    m_segments = segments;
    for (eIncData& segment : m_segments)
        segment.seconds = segment.end != 0 ? segment.start / segment.end * totalSeconds : 0;
    m_onSegmentStart = std::move(onSegmentStart);
    m_onFinish = std::move(onFinish);
    m_counter = DynamicLabel::create();
    m_counter->setVisible(false);
    addChild(m_counter);
    return true;
}

void MutiDynamicIncBar::next() {
    if (m_next >= m_segments.size()) {
        if (m_onFinish) m_onFinish(int(m_segments.size()));
        return;
    }
    const eIncData& segment = m_segments[m_next];
    if (m_onSegmentStart) m_onSegmentStart(int(m_next));
    // Moved on before the counter starts, because the end callback comes back to next() and must
    // find the following segment.
    ++m_next;
    float end = segment.end;
    m_counter->setString(
        int(segment.start), int(segment.end), segment.seconds, "",
        [this, end](float share) { setPercent(share * end); },
        [this] {
            setPercent(100);
            next();
        });
    m_counter->begin();
}
