#pragma once

#include <memory>
#include <string>

#include "engine/Director.h"
#include "engine/Geometry.h"

namespace engine {

// The window with its drawing context, and where touches, keys and text come from.
class View {
public:
    ~View();
    // Null and one log line when there is no display or no OpenGL ES 2.
    static std::unique_ptr<View> open(const std::string& title, Size design,
                                      const Application::ContextAttributes&);

    // Where the design area lies in the window, in pixels.
    Rect viewport(Size design, ResolutionPolicy policy) const;
    Vec2 toDesign(Vec2 pixel, Size design, ResolutionPolicy policy) const;
    int getPixelWidth() const;
    int getPixelHeight() const;

    // Hands waiting events to the dispatchers and the application.
    void pollEvents();
    void swap();
    // False while nobody can see the window: it is hidden or minimised.
    bool isVisible() const;
    // The system has lost what the window shows, or shows it in another size. Answers once.
    bool takeExposed();
    // Throws the drawing context away and makes a new one, as some systems do while the player is elsewhere.
    bool renewContext();
    // `place` is that of the text, in world coordinates. A keyboard on the screen leaves it in sight.
    void startTextInput(Rect place);
    // Brings back a keyboard on the screen. Without one nothing happens.
    void showKeyboard(Rect place);
    void stopTextInput();

private:
    View();
    struct Impl;
    std::unique_ptr<Impl> m_impl;
};

// Shows a page of the web in the system's browser. False when there is none, and for anything but http
// addresses: others may start programs.
bool openPage(const std::string& address);

// Tells the player something in a box of the system's, for when the program cannot show one itself. Returns
// when he has closed it; at once where there is no screen.
void showSystemBox(const std::string& title, const std::string& text);

}  // namespace engine
