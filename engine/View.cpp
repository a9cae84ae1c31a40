/*
 * Opens the window with its OpenGL ES context through SDL and turns SDL's events into touches,
 * keys, text and calls to the application. Mouse and fingers take the same path: `pollEvents`
 * converts a position to design coordinates, and Impl gives it a small finger number for the
 * dispatcher. `viewport` decides where the design area lies, and both touch positions and the
 * place of text input are worked out from it. Whenever the context goes away on purpose, render
 * targets are saved while it still exists, and the renderer is told afterwards.
 */
#include "engine/View.h"

#include <SDL.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <algorithm>
#include <csignal>

#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Renderer.h"

namespace engine {

namespace {

// The mouse passes through Impl::touch as a finger with this id.
constexpr SDL_FingerID kMouse = -1;

// Keys without a meaning of their own become Key::Other, so they are still passed on as a key
// press.
Key toKey(SDL_Keycode code) {
    switch (code) {
        case SDLK_AC_BACK:
        case SDLK_ESCAPE:
            return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_TAB:
            return Key::Tab;
        default:
            return Key::Other;
    }
}

}  // namespace

struct View::Impl {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // The system numbers fingers as it likes; the game gets the lowest free number.
    std::vector<SDL_FingerID> fingers;
    // Runs parallel to `fingers`: the index is the game's finger number. An id stays in `fingers`
    // after the finger has gone up and counts only while its flag here is set.
    std::vector<bool> down;
    // True from the start, so the first question by `takeExposed` is answered with yes.
    bool isExposed = true;

    // With fingers 0, 1 and 2 down, lifting 1 makes the next new finger number 1 again. An id that
    // is already down keeps its number.
    int begin(SDL_FingerID id) {
        int finger = find(id);
        if (finger >= 0) return finger;
        auto free = std::find(down.begin(), down.end(), false);
        finger = int(free - down.begin());
        // No gap was found, so `finger` equals the old length; both lists grow together to keep
        // their indexes the same.
        if (free == down.end()) {
            down.push_back(false);
            fingers.push_back(id);
        }
        down[finger] = true;
        fingers[finger] = id;
        return finger;
    }
    int find(SDL_FingerID id) const {
        for (size_t i = 0; i < fingers.size(); ++i)
            if (down[i] && fingers[i] == id) return int(i);
        return -1;
    }

    void touch(Uint32 type, SDL_FingerID id, Vec2 position) {
        TouchDispatcher& touches = Director::get().touches();
        if (type == SDL_FINGERDOWN) {
            touches.began(begin(id), position);
            return;
        }
        int finger = find(id);
        // Drops mouse movement without a pressed button, and the rest of a gesture that `letGo`
        // has already cancelled.
        if (finger < 0) return;
        if (type == SDL_FINGERMOTION) {
            touches.moved(finger, position);
            return;
        }
        down[finger] = false;
        touches.ended(finger, position);
    }

    // Forgets all fingers and cancels their touches. Later events of the same fingers find no
    // number and are ignored until they go down anew.
    void letGo() {
        down.assign(down.size(), false);
        Director::get().touches().cancelAll();
    }
};

View::View() : m_impl(new Impl) {}

// The order matters: targets can be read back only while the context lives, and the context
// belongs to the window, so it goes first. Either may be missing when `open` gave up halfway.
View::~View() {
    if (m_impl->context) {
        Texture2D::saveTargets();
        SDL_GL_DeleteContext(m_impl->context);
        Renderer::surfaceLost();
    }
    if (m_impl->window) SDL_DestroyWindow(m_impl->window);
}

std::unique_ptr<View> View::open(const std::string& title, Size design,
                                 const Application::ContextAttributes& wanted) {
    // Fingers and the mouse are told apart here: the system shall not turn one into the other.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // The back button then arrives as a key, which `toKey` turns into Key::Back, instead of
    // leaving the game.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    // Only phones turn their screens: without this they would also hold the game upright.
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    // Held by the pointer from here on, so each early return below also cleans up what was made so
    // far.
    std::unique_ptr<View> view(new View);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        log("View: there is no display: %s", SDL_GetError());
        return nullptr;
    }
    // The drawing library is loaded once for the whole run: it does not clean up after itself.
    static bool loaded = false;
    // After a failure the flag stays false and the next `open` tries again.
    if (!loaded) loaded = SDL_GL_LoadLibrary(nullptr) == 0;
    if (!loaded) {
        log("View: there is no drawing library: %s", SDL_GetError());
        return nullptr;
    }
    // SDL uses these values when it creates the window and the context, so they have to be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, wanted.red);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, wanted.green);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, wanted.blue);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, wanted.alpha);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, wanted.depth);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, wanted.stencil);
    // With high DPI allowed, the window can have more pixels than its size in points says;
    // getPixelWidth and getPixelHeight therefore ask for the drawable size.
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    // Otherwise a phone keeps its clock and its buttons beside the game.
    if (SDL_GetPlatform() == std::string_view("Android")) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    view->m_impl->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                            int(design.width), int(design.height), flags);
    if (!view->m_impl->window || !view->renewContext()) {
        log("View: no window with OpenGL ES 2: %s", SDL_GetError());
        return nullptr;
    }
    // SDL may switch text input on by itself when video starts. Text shall come only after
    // `startTextInput`.
    SDL_StopTextInput();
    return view;
}

// Also makes the first context, for `open`; then there is nothing to save.
bool View::renewContext() {
    if (m_impl->context) {
        Texture2D::saveTargets();
        SDL_GL_DeleteContext(m_impl->context);
    }
    m_impl->context = SDL_GL_CreateContext(m_impl->window);
    // Told even if no new context could be made, because what the old one held is gone in both
    // cases.
    Renderer::surfaceLost();
    if (!m_impl->context) return false;
    // The interval belongs to the current context, so it is set again for each new one.
    SDL_GL_SetSwapInterval(0);  // the director keeps the pace
    return true;
}

int View::getPixelWidth() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(m_impl->window, &width, &height);
    return width;
}

int View::getPixelHeight() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(m_impl->window, &width, &height);
    return height;
}

// Except for Stretch, the design area is scaled evenly until it fits, and centred with bars. A
// design of 1280 x 720 in 2400 x 1080 pixels: the scale is the smaller of 1.875 and 1.5, the area
// is 1920 x 1080, and bars of 240 remain left and right. Rounding keeps the edges on whole pixels.
Rect View::viewport(Size design, ResolutionPolicy policy) const {
    float width = float(getPixelWidth());
    float height = float(getPixelHeight());
    if (policy == ResolutionPolicy::Stretch) return {0, 0, width, height};
    float scale = std::min(width / design.width, height / design.height);
    Size shown(std::round(design.width * scale), std::round(design.height * scale));
    return {std::round((width - shown.width) / 2), std::round((height - shown.height) / 2), shown.width,
            shown.height};
}

// Pixels count from the top, design coordinates from the bottom, hence the flip. In the example of
// `viewport`, pixel (1200, 270) lies 810 from the bottom and becomes (640, 540). A point on a bar
// lies outside the design: pixel x = 0 gives -160.
Vec2 View::toDesign(Vec2 pixel, Size design, ResolutionPolicy policy) const {
    Rect shown = viewport(design, policy);
    float fromBottom = float(getPixelHeight()) - pixel.y;
    return {(pixel.x - shown.x) * design.width / shown.width,
            (fromBottom - shown.y) * design.height / shown.height};
}

void View::pollEvents() {
    Director& director = Director::get();
    int width = 0, height = 0;
    SDL_GetWindowSize(m_impl->window, &width, &height);
    // Shares of the window, from its top left.
    auto toPoint = [&](float x, float y) {
        // SDL gives fingers as shares from 0 to 1 but the mouse in window points, which the
        // callers divide by the window's size. In a window of 1000 points and 2000 pixels, a mouse
        // at 250 is the share 0.25 and so pixel 500.
        return toDesign({x * getPixelWidth(), y * getPixelHeight()}, director.getWinSize(),
                        director.getResolutionPolicy());
    };

    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        Application* app = Application::get_instance();
        switch (event.type) {
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                m_impl->touch(event.type, event.tfinger.fingerId, toPoint(event.tfinger.x, event.tfinger.y));
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button != SDL_BUTTON_LEFT) break;
                m_impl->touch(event.type == SDL_MOUSEBUTTONDOWN ? SDL_FINGERDOWN : SDL_FINGERUP, kMouse,
                              toPoint(float(event.button.x) / width, float(event.button.y) / height));
                break;
            case SDL_MOUSEMOTION:
                m_impl->touch(SDL_FINGERMOTION, kMouse,
                              toPoint(float(event.motion.x) / width, float(event.motion.y) / height));
                break;
            case SDL_KEYDOWN: {
                Key key = toKey(event.key.keysym.sym);
                // Held keys repeat for typing only.
                if (!event.key.repeat || Keyboard::get().focused()) Keyboard::get().key(key);
                break;
            }
            case SDL_TEXTINPUT:
                Keyboard::get().text(event.text.text);
                break;
            case SDL_QUIT:
                // Without an application to decide about closing, the director ends the run
                // directly.
                if (app)
                    app->closeRequested();
                else
                    director.end();
                break;
            case SDL_WINDOWEVENT:
                // Set for every window event, whichever it is.
                m_impl->isExposed = true;  // shown again, or in another size
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                // Touches are cancelled here because a finger lifted while the game is away may
                // never be reported. The targets are saved before the application hears of the
                // pause.
                m_impl->letGo();
                Texture2D::saveTargets();
                if (app) app->applicationPaused();
                break;
            case SDL_APP_DIDENTERBACKGROUND:
                if (app) app->applicationDidEnterBackground();
                break;
            case SDL_APP_WILLENTERFOREGROUND:
                if (app) app->applicationWillEnterForeground();
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                m_impl->isExposed = true;
                if (app) app->applicationResumed();
                break;
            case SDL_RENDER_DEVICE_RESET:  // the system made a new context
                // The renderer has to know that the old surface is gone before the application
                // reacts to the new one.
                Renderer::surfaceLost();
                if (app) app->surfaceCreated();
                break;
            default:
                break;
        }
    }
}

void View::swap() {
    SDL_GL_SwapWindow(m_impl->window);
}

bool View::isVisible() const {
    return !(SDL_GetWindowFlags(m_impl->window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
}

// Reading clears the flag, so only one caller learns of each exposure.
bool View::takeExposed() {
    return std::exchange(m_impl->isExposed, false);
}

void View::startTextInput(Rect place) {
    if (SDL_HasScreenKeyboardSupport()) {
        Director& director = Director::get();
        const Size design = director.getWinSize();
        const Rect shown = viewport(design, director.getResolutionPolicy());
        const float across = shown.width / design.width, down = shown.height / design.height;
        SDL_Rect pixels;  // from the window's top left
        pixels.x = int(shown.x + place.x * across);
        // SDL wants the top edge, counted from above. In the example of `viewport`, a text at y =
        // 100 and 40 high has its top at (720 - 100 - 40) * 1.5 = 870. shown.y serves here too,
        // since the bars above and below are equal but for rounding.
        pixels.y = int(shown.y + (design.height - place.y - place.height) * down);
        pixels.w = int(place.width * across);
        pixels.h = int(place.height * down);
        SDL_SetTextInputRect(&pixels);
    }
    // Outside the condition: a real keyboard also sends text only after this.
    SDL_StartTextInput();
}

void View::showKeyboard(Rect place) {
    if (SDL_HasScreenKeyboardSupport()) startTextInput(place);
}

void View::stopTextInput() {
    SDL_StopTextInput();
}

// Only addresses that begin with one of the two prefixes, in small letters, reach the system. A
// refused address and a failed opening get the same log line.
bool openPage(const std::string& address) {
    bool isPage = address.rfind("http://", 0) == 0 || address.rfind("https://", 0) == 0;
    if (isPage && SDL_OpenURL(address.c_str()) == 0) return true;
    log("%s: cannot be shown", address.c_str());
    return false;
}

// Logged first, so the message is kept even where no box can appear.
void showSystemBox(const std::string& title, const std::string& text) {
    log("%s: %s", title.c_str(), text.c_str());
    // The box has a loop of its own, on some systems in a process of its own: there, too, a signal ends the
    // program.
    for (int signal : {SIGTERM, SIGINT})
        std::signal(signal, SIG_DFL);
    // Runs in each child process forked from now on: the child asks for SIGTERM when its parent
    // dies, so a box shown by a child does not outlive the program.
    pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
    // No parent window is given, so this works before `open` and after it has failed.
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

}  // namespace engine
