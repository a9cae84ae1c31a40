#pragma once

#include <functional>
#include <string>

#include "engine/Text.h"
#include "engine/Widget.h"

// What counting labels and filling bars have in common: a value that goes from one number to another in equal
// steps, one a frame.
class FrameCounter {
public:
    using Step = std::function<void(float share)>;  // hears value / target; 0 for a target of 0
    using End = std::function<void()>;

    void set(double from, double to, float seconds, Step step, End end);
    void begin() { m_running = true; }
    void pause() { m_running = false; }
    bool isRunning() const { return m_running; }
    // For each frame while it runs. `show` hears the new value before the others do.
    void advance(const std::function<void(double)>& show);

private:
    // A float is exact to 16.7 million only, and players do more damage.
    double m_current = 0;
    double m_target = 0;
    double m_step = 0;
    bool m_running = false;
    Step m_onStep;
    End m_onEnd;
};

// A text that counts. It stands at the first number until begin().
class DynamicLabel : public engine::Text {
public:
    static DynamicLabel* create() { return engine::make<DynamicLabel>(); }
    // Looks like the old text. With `replace` it takes its place and its name; the old one stays, hidden.
    static DynamicLabel* createRepleace(engine::Text* old, bool replace);

    using Text::setString;
    // `format`: a text whose first "%d" becomes the number; empty for the number alone. `onEnd` runs once.
    void setString(int from, int to, float seconds, const std::string& format = "",
                   FrameCounter::Step onStep = nullptr, FrameCounter::End onEnd = nullptr);
    void setValue(int value);
    void begin();
    void pause() { m_counter.pause(); }

    void update(float dt) override;

protected:
    engine::Widget* createEmpty() const override { return create(); }

private:
    FrameCounter m_counter;
    std::string m_format;
};

// The same for a bar, in percent.
class DynamicBar : public engine::LoadingBar {
public:
    static DynamicBar* create() { return engine::make<DynamicBar>(); }
    static DynamicBar* createRepleace(engine::LoadingBar* old, bool replace);

    using LoadingBar::setPercent;
    void setPercent(float from, int to, float seconds, FrameCounter::Step onStep = nullptr,
                    FrameCounter::End onEnd = nullptr);
    void begin();
    void pause() { m_counter.pause(); }

    void update(float dt) override;

protected:
    engine::Widget* createEmpty() const override { return create(); }

private:
    FrameCounter m_counter;
};

// A bar that fills several times in a row, as when a hero rises some levels at once.
class MutiDynamicIncBar : public engine::LoadingBar {
public:
    struct eIncData {
        float start = 0;  // percent
        float end = 0;
        float seconds = 0;  // worked out from the total
    };
    // onSegmentStart hears which one begins, onFinish how many there were.
    static MutiDynamicIncBar* create(const std::vector<eIncData>& segments, float totalSeconds,
                                     std::function<void(int)> onSegmentStart,
                                     std::function<void(int)> onFinish) {
        return engine::make<MutiDynamicIncBar>(segments, totalSeconds, std::move(onSegmentStart),
                                               std::move(onFinish));
    }
    bool init(const std::vector<eIncData>& segments, float totalSeconds,
              std::function<void(int)> onSegmentStart, std::function<void(int)> onFinish);
    void next();  // begins the next segment; the others follow by themselves

private:
    std::vector<eIncData> m_segments;
    size_t m_next = 0;
    std::function<void(int)> m_onSegmentStart;
    std::function<void(int)> m_onFinish;
    engine::Ref<DynamicLabel> m_counter;  // hidden
};
