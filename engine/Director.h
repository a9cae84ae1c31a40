#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Geometry.h"
#include "engine/Object.h"
#include "engine/Renderer.h"
#include "engine/Scheduler.h"

namespace engine {

class Node;
class TouchDispatcher;
class View;

// How the design size is laid over the window.
enum class ResolutionPolicy { Stretch, ShowAll };

// Runs the frames. A frame is: touches and keys, callbacks of workers, scheduler, Application::tick (while
// the application's running flag is set), drawing, deleting. One scene lasts for the whole run.
class Director {
public:
    static Director& get();

    // The window and its drawing context. Without a view everything works but drawing: logic tests run so.
    bool openView(const std::string& title, Size design = {1136, 640},
                  ResolutionPolicy policy = ResolutionPolicy::Stretch);
    void closeView();
    void setResolutionPolicy(ResolutionPolicy policy) { m_policy = policy; }
    ResolutionPolicy getResolutionPolicy() const { return m_policy; }
    View* getView() const { return m_view.get(); }
    // Always the design size, whatever the window's shape.
    Size getWinSize() const { return m_design; }
    Size getVisibleSize() const { return m_design; }
    Vec2 getVisibleOrigin() const { return {}; }

    void runScene(Node* scene);
    Node* getScene() const { return m_scene; }

    Scheduler& scheduler() { return m_scheduler; }
    TouchDispatcher& touches() { return *m_touches; }
    Renderer& renderer() { return m_renderer; }

    // The loop of the program: frames until end() is called or the window is closed.
    void run();
    void end() { m_ended = true; }
    bool isEnded() const { return m_ended; }
    // One frame of the given length, for loops of one's own. Draws only when asked to.
    void step(float dt, bool draw = true);

    // Stops and restarts frames (background); a paused director draws but skips scheduler and tick.
    void stopAnimation() { m_animating = false; }
    void startAnimation();
    bool isAnimating() const { return m_animating; }
    void pause() { m_paused = true; }
    void resume() { m_paused = false; }
    bool isPaused() const { return m_paused; }

    // Something appears in a window. While it lacks a picture, the last complete frame stays: for this time
    // at most, however much appears meanwhile.
    static constexpr float kWindowWait = 0.5f;
    void showOnlyComplete(float longest = kWindowWait);
    void missSomething() { m_missesSomething = true; }  // this frame lacks what hasn't even been made yet

    void setFrameInterval(float seconds);
    float getFrameInterval() const { return m_frameInterval; }
    // Steps in a second of the game's own time, drawn or not; until there are enough of them, as wanted.
    float getFrameRate() const { return m_frameRate > 0 ? m_frameRate : 1 / m_frameInterval; }
    float getDeltaTime() const { return m_deltaTime; }
    uint64_t getFrameNumber() const { return m_frameNumber; }
    uint64_t getPictureNumber() const { return m_pictureNumber; }  // frames that were drawn
    bool isInFrame() const { return m_stepping; }
    // How many steps' worth of movement fingers bring into this one. After slow drawing the first step gets
    // it all, and those that follow at once get none.
    float getTouchSteps() const { return m_touchSteps; }

    // The program's bridge to the system around it: one object, held here for the whole run. What it is, only
    // the program knows.
    void setPlatform(Object* platform) { m_platform = platform; }
    Object* getPlatform() const { return m_platform; }

    // For texts that name no font or size.
    void setDefaultFont(const std::string& file, float size);
    const std::string& getDefaultFont() const { return m_defaultFont; }
    float getDefaultFontSize() const { return m_defaultFontSize; }

    // Draws the scene at once and writes it to a PNG file. False without a drawing context.
    bool capture(const std::string& pngPath);
    // The same as the window's pixels, 4 bytes each, top row first; empty without a drawing context.
    std::vector<uint8_t> capturePixels();

private:
    Director();
    ~Director();
    void visitScene();
    void showFrame();
    void measureRate(float dt);

    Size m_design{1136, 640};
    ResolutionPolicy m_policy = ResolutionPolicy::Stretch;
    Scheduler m_scheduler;
    Renderer m_renderer;
    std::unique_ptr<View> m_view;
    std::unique_ptr<TouchDispatcher> m_touches;
    Ref<Node> m_scene;
    Ref<Object> m_platform;
    float m_frameInterval = 1.0f / 60;
    float m_frameRate = 0;
    float m_ratedTime = 0;
    int m_ratedFrames = 0;
    float m_deltaTime = 0;
    float m_onlyComplete = 0;  // seconds left
    float m_heldFor = 0;       // how long the last complete frame has stayed
    float m_longestWait = kWindowWait;
    bool m_missesSomething = false;
    uint64_t m_frameNumber = 0;
    uint64_t m_pictureNumber = 0;
    double m_drawingTook = 0;  // seconds of the last step
    int m_undrawn = 0;         // steps since the last picture
    float m_touchSteps = 1;
    bool m_animating = true;
    bool m_paused = false;
    bool m_ended = false;
    bool m_stepping = false;
    std::string m_defaultFont = "ql_resource/ui/font/GameRound.ttf";
    float m_defaultFontSize = 20;
};

// The program as the system sees it. Derive, make one object and call Application::run.
class Application {
public:
    Application();
    virtual ~Application();
    static Application* get_instance();

    // Bits for colour, depth and stencil of the drawing context.
    struct ContextAttributes {
        int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8;
    };
    virtual ContextAttributes contextAttributes() const { return {}; }

    // The whole start-up; opens the view. False ends the program.
    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() {}
    virtual void applicationWillEnterForeground() {}
    virtual void applicationPaused() {}
    virtual void applicationResumed() {}
    // The drawing surface was lost and made again; pictures come back by themselves.
    virtual void surfaceCreated() {}
    // The window was closed by the player.
    virtual void closeRequested();

    // Called once per frame with the frame's length while the running flag is set.
    virtual void tick(float dt) {}
    void setRunningFlag(bool running) { m_running = running; }
    bool getRunningFlag() const { return m_running; }

    // Starts up and runs the director's loop; answers the program's exit code.
    int run();

private:
    bool m_running = false;
};

}  // namespace engine
