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
constexpr double kMostMadeUp = 0.1;    // seconds, between two pictures
constexpr double kSlowDisplay = 1.02;  // frames between two of its pictures: no reason to leave any out

Application* application = nullptr;

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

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

// Much of the game counts steps: they are all of one length and keep their pace, whatever drawing takes. What
// drawing has delayed is made up for by steps that are not drawn. What the steps themselves took is not:
// nobody would see how a window opens that was long in loading.
void Director::run() {
    double due = now(), heard = due - m_frameInterval;
    m_ended = false;
    while (!m_ended) {
        const double began = now();
        const bool hasWaited = float(m_undrawn) * m_frameInterval >= kMostMadeUp;
        const bool draws = hasWaited || began - due < m_frameInterval;
        // All that fingers have done since the last picture comes with the first step after it.
        m_touchSteps = m_undrawn > 0 ? 0 : float((began - heard) / m_frameInterval);
        if (m_undrawn == 0) heard = began;
        m_drawingTook = 0;
        step(m_frameInterval, draws);
        m_undrawn = draws ? 0 : m_undrawn + 1;
        m_touchSteps = 1;
        if (!m_animating) {
            // The player is elsewhere. When he comes back, no time has passed for the game.
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            due = now();
            continue;
        }
        const double ended = now();
        const double stepTook = ended - began - m_drawingTook;
        // Slow steps count double: little is won by not drawing them, and pictures would become rare.
        const double dropped = std::max(2 * stepTook, kSlowDisplay * m_frameInterval);
        due = std::max({due + m_frameInterval, std::min(due + dropped, ended), ended - kMostMadeUp});
        std::this_thread::sleep_for(std::chrono::duration<double>(due - ended));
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
        if (draw) {
            const double began = now();
            showFrame();
            m_drawingTook = now() - began;
        }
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
    ++m_pictureNumber;
    visitScene();
    const bool isNew = m_renderer.endFrameIfNew();
    const bool isComplete = !std::exchange(m_missesSomething, false) && m_renderer.isComplete();
    if (isComplete) {
        m_heldFor = 0;
        m_longestWait = kWindowWait;
    }
    const bool isHeld = !isComplete && m_onlyComplete > 0 && m_heldFor < m_longestWait;
    const float time = m_deltaTime * float(1 + m_undrawn);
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
