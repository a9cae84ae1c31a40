#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Widget.h"

enum class RedDot;

// The name of a node that holds what lists copy. Whoever looks for a widget passes over it.
constexpr std::string_view kShelf = "rows to copy";

// A part of a layout whose widgets are found by name and filled in: a window, a row of a list, a page.
//
// Nothing here answers null. When the layout lacks a name, the log says which one and where, and a hidden
// widget takes its place: the window stays usable, and its author sees what is missing.
class Form {
public:
    Form() = default;
    explicit Form(engine::Widget* root) : m_root(root) {}

    engine::Widget* widget() const { return m_root; }  // null when the layout has gone

    // The first widget of this name and kind, the root included. It lasts as long as the layout.
    template <class T = engine::Widget>
    T* find(const std::string& name) const {
        if (T* widget = findIfThere<T>(name)) return widget;
        T* standIn = T::create();
        takePlace(name, standIn);
        return standIn;
    }
    // For widgets that a layout may leave out: null then, and no word in the log.
    template <class T = engine::Widget>
    T* findIfThere(const std::string& name) const {
        return dynamic_cast<T*>(
            search(m_root, name, [](engine::Node* node) { return dynamic_cast<T*>(node) != nullptr; }));
    }
    // What lies below that widget: the same names may come again in its neighbours.
    Form part(const std::string& name) const { return Form(find(name)); }

    void setText(const std::string& name, const std::string& text) const;  // also of buttons and inputs
    void setText(const std::string& name, long long number) const;
    // The same for words that may be longer than their place: written ones get smaller letters then.
    void setFittingText(const std::string& name, const std::string& words) const;
    // A price: red when the player has less.
    void setCost(const std::string& name, int64_t cost, int64_t owned) const;
    void setTextColor(const std::string& name, engine::Color3B color) const;
    // Of images, panels, bars, buttons. A panel without a size is a point: the picture stands there alone.
    void setImage(const std::string& name, const std::string& file,
                  engine::TextureSource source = engine::TextureSource::File) const;
    void setPercent(const std::string& name, float percent) const;
    void setShown(const std::string& name, bool shown) const;
    // The same for what a layout may leave out.
    void setShownIfThere(const std::string& name, bool shown) const;
    // A widget that keeps touches away while it is shown, whatever its layout says of touches.
    void setMask(const std::string& name, bool shown) const;
    // A red dot, shown while its rule in state/RedDots.cpp holds. When it comes or goes, the log says why.
    void setDot(const std::string& name, RedDot dot) const;
    // A mark that comes and goes, such as "twice as much today". Where the layout has none of that name, the
    // root gets this picture, with that point of it at this position.
    void setMark(const std::string& name, bool shown, const std::string& picture, engine::Vec2 position,
                 engine::Vec2 anchor = {0.5f, 0.5f}) const;
    // Off: grey and deaf to touches.
    void setEnabled(const std::string& name, bool enabled) const;

    // What a tap does. The widget clicks when it is touched and acts when the finger lifts from it. Anything
    // can be a button; the action may close the window.
    void bindClick(const std::string& name, std::function<void()> action) const;
    // A button that does it again and again while it is held, for counters. It takes the place of the
    // layout's.
    void bindHold(const std::string& name, std::function<void()> action) const;

protected:
    void setRoot(engine::Widget* root) { m_root = root; }

private:
    static engine::Node* search(engine::Node* from, const std::string& name, bool (*fits)(engine::Node*));
    void takePlace(const std::string& name, engine::Widget* standIn) const;
    void refuse(const std::string& name, const char* reason) const;

    engine::Weak<engine::Widget> m_root;
};

// The name of one of several widgets: numbered("item/menu/", 3).
inline std::string numbered(const std::string& name, long long number) {
    return name + std::to_string(number);
}

// The same for a widget at hand.
void bindClick(engine::Widget* widget, std::function<void()> action);
void setEnabled(engine::Widget* widget, bool enabled);
// A red dot, a bubble or a shade, in front of the icons and effects that code puts beside it.
void showInFront(engine::Widget* sign, bool shown);
// An unseen ground as large as the screen. What lies behind it takes no touches.
void coverScreen(engine::Node* parent, int z);

// The root of a window's layout carries one, for whoever has to say where something is missing.
struct LayoutOrigin : engine::Object {
    explicit LayoutOrigin(const std::string& text) : text(text) {}
    const std::string text;  // window and file
};
