#include "engine/Director.h"

#include <chrono>
#include <thread>

#include "engine/Audio.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Node.h"
#include "engine/Texture2D.h"
#include "engine/View.h"

namespace engine {

namespace {

// Frames are counted for so long before their rate is believed.
constexpr float kRateSpan = 0.5f;
constexpr float kLongestFrame = 0.05f;

Application* application = nullptr;

}  // namespace

Director::Director() : m_touches(new TouchDispatcher) {}

Director::~Director() = default;

Director& Director::get() {
    static auto* director = new Director;  // nodes may end after the program's main part, and need it then
    return *director;
}

bool Director::openView(const std::string& title, Size design, ResolutionPolicy policy) {
    m_design = design;
    m_policy = policy;
    if (m_view) return true;
    Application* app = Application::get_instance();
    m_view = View::open(title, design, app ? app->contextAttributes() : Application::ContextAttributes());
    return m_view != nullptr;
}

void Director::closeView() {
    m_view.reset();
}

void Director::runScene(Node* scene) {
    if (scene == m_scene) return;
    Ref<Node> before = std::exchange(m_scene, Ref<Node>(scene));
    if (before) {
        if (before->isRunning()) before->onExit();
        before->cleanup();
        keepUntilFrameEnd(before);
    }
    if (m_scene) m_scene->onEnter();
}

void Director::run() {
    using Time = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    Time::time_point started = Time::now();
    Time::time_point due = started;
    float dt = m_frameInterval;
    m_ended = false;
    while (!m_ended) {
        step(dt);
        if (!m_animating) {
            // The player is elsewhere. When he comes back, no time has passed for the game.
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            due = started = Time::now();
            dt = m_frameInterval;
            continue;
        }
        // A frame that was a little late is made up for by the next ones, since much of the game counts
        // frames; after a long one there is nothing to catch up with.
        auto interval = std::chrono::duration_cast<Time::duration>(Seconds(m_frameInterval));
        due += interval;
        if (Time::now() > due + interval) due = Time::now();
        std::this_thread::sleep_until(due);
        Time::time_point now = Time::now();
        dt = float(Seconds(now - started).count());
        started = now;
    }
}

void Director::step(float dt, bool draw) {
    if (m_stepping) {
        log("Director: a frame cannot run inside another one");
        return;
    }
    m_stepping = true;
    if (m_view) m_view->pollEvents();
    if (m_animating) {
        ++m_frameNumber;
        m_deltaTime = dt;
        measureRate(dt);
        Clock::advance(dt);
        m_touches->deliverGathered();
        TextureCache::get().deliver();
        Audio::get().deliver();
        Audio::get().setSilent(m_view && !m_view->isVisible());
        if (!m_paused) {
            m_scheduler.update(dt);
            Application* app = Application::get_instance();
            if (app && app->getRunningFlag()) app->tick(dt);
        }
        if (draw) showFrame();
    }
    drainPool();
    m_stepping = false;
}

void Director::startAnimation() {
    m_animating = true;
    m_frameRate = m_ratedTime = 0;
    m_ratedFrames = 0;
}

void Director::measureRate(float dt) {
    m_ratedTime += dt;
    ++m_ratedFrames;
    if (m_ratedTime < kRateSpan) return;
    m_frameRate = m_ratedFrames / m_ratedTime;
    m_ratedTime = 0;
    m_ratedFrames = 0;
}

void Director::setFrameInterval(float seconds) {
    if (seconds > 0)
        m_frameInterval = seconds;
    else
        log("Director: %g is no frame interval", seconds);
}

void Director::visitScene() {
    m_renderer.beginFrame(m_view ? m_view->viewport(m_design, m_policy) : Rect({}, m_design), m_design,
                          Color4F(0, 0, 0, 1));
    if (m_scene) m_scene->visit(m_renderer);
}

void Director::showOnlyComplete(float longest) {
    m_onlyComplete = std::max(m_onlyComplete, longest);
    m_longestWait = std::max(m_longestWait, longest);
}

void Director::showFrame() {
    if (m_view && !m_view->isVisible()) return;
    if (m_view && m_view->takeExposed()) m_renderer.forgetFrame();
    visitScene();
    const bool isNew = m_renderer.endFrameIfNew();
    const bool isComplete = !std::exchange(m_missesSomething, false) && m_renderer.isComplete();
    if (isComplete) {
        m_heldFor = 0;
        m_longestWait = kWindowWait;
    }
    const bool isHeld = !isComplete && m_onlyComplete > 0 && m_heldFor < m_longestWait;
    // The frame in which a window opens may take long: that is no time in which its pictures could come.
    const float time = std::min(m_deltaTime, kLongestFrame);
    m_onlyComplete -= time;
    if (isHeld) m_heldFor += time;
    if (isHeld)
        m_renderer.forgetFrame();
    else if (isNew && m_view)
        m_view->swap();
}

std::vector<uint8_t> Director::capturePixels() {
    if (!m_view) return {};
    visitScene();
    m_renderer.endFrame();
    return m_renderer.readPixels(m_view->getPixelWidth(), m_view->getPixelHeight());
}

bool Director::capture(const std::string& pngPath) {
    std::vector<uint8_t> pixels = capturePixels();
    return !pixels.empty() && writePng(pngPath, m_view->getPixelWidth(), m_view->getPixelHeight(), pixels);
}

void Director::setDefaultFont(const std::string& file, float size) {
    m_defaultFont = file;
    m_defaultFontSize = size;
}

// Application

Application::Application() {
    application = this;
}

Application::~Application() {
    if (application == this) application = nullptr;
}

Application* Application::get_instance() {
    return application;
}

void Application::closeRequested() {
    Director::get().end();
}

int Application::run() {
    if (!applicationDidFinishLaunching()) {
        log("The program could not start");
        return 1;
    }
    Director::get().run();
    return 0;
}

}  // namespace engine
