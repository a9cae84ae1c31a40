#pragma once

#include <functional>
#include <string>

#include "engine/Callback.h"
#include "engine/Node.h"
#include "engine/Sprite.h"

namespace engine {

// The base of everything that a layout holds: it takes touches, can be cloned, and can replace another
// widget.
class Widget : public Node {
public:
    using TouchHandler = std::function<void(Widget* sender, TouchPhase phase)>;

    static Widget* create() { return make<Widget>(); }

    // A handler hears began, moved, ended (released inside) and cancelled (released outside, or taken away by
    // a scrolling list). It may destroy the widget and everything around it.
    void setTouchHandler(TouchHandler handler) { m_handler = std::move(handler); }
    bool hasTouchHandler() const { return bool(m_handler); }
    // Calls the handler as if the player had done it.
    void trigger(TouchPhase phase);

    virtual void setTouchEnabled(bool enabled) { m_touchEnabled = enabled; }
    bool isTouchEnabled() const { return m_touchEnabled; }
    // An enabled widget keeps the touch from what lies below it, unless this is off.
    void setSwallowTouches(bool swallow) { m_swallow = swallow; }
    // Lists and other widgets around this one see its touches too, unless this is off.
    void setPassTouchesToParents(bool pass) { m_passToParents = pass; }
    bool isPassTouchesToParents() const { return m_passToParents; }

    // Only the look: a widget that is not bright is dimmed and can still be touched.
    virtual void setBright(bool bright);
    bool isBright() const { return m_bright; }
    // Held down at this moment.
    bool isPressed() const { return m_pressed; }

    // Of the touch under way or the last one, in world coordinates; Node::toLocal converts them.
    Vec2 getTouchBeganPosition() const { return m_touch.start; }
    Vec2 getTouchMovePosition() const { return m_touch.position; }
    Vec2 getTouchEndPosition() const { return m_touch.position; }
    virtual bool hitTest(Vec2 worldPoint) const;

    // The children that code and layouts have put on it. Node::getChildren also answers the pictures and
    // texts that the widget is made of.
    std::vector<Ref<Node>> getAddedChildren() const;
    // The pictures and texts that the widget is made of stay.
    void removeAllChildren(bool cleanup = true) override;
    void onExit() override;

    // A deep copy with names, tags, looks and visibility; handlers stay behind.
    Widget* clone() const;
    // Takes over another widget's name, tag, place, size, colour and the like, for replacing it.
    void copyCommonFrom(const Widget* other);
    // Also what only this kind of widget has, when the other is of the same kind, and clones of its children.
    void copyAllFrom(const Widget* other);

protected:
    // For clone(): an empty widget of the same class, and the class's own properties.
    virtual Widget* createEmpty() const { return Widget::create(); }
    virtual void copySpecialFrom(const Widget* other) {}
    virtual void copySizeFrom(const Widget* other) { setContentSize(other->getContentSize()); }
    // Children that the class makes by itself are not cloned.
    virtual bool isOwnPart(const Node* child) const { return false; }

    virtual void onPressedChanged(bool pressed) {}
    // Released inside, just before the handler hears Ended.
    virtual void onTapped() {}
    // A widget around others hears their touches. It takes the touch over by calling takeOver().
    virtual void onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) {}
    void takeOver(Widget* child, const Touch& touch);
    // From now on the widgets around this one do not hear how the present touch moves.
    void keepTouch() { m_keepsTouch = true; }
    bool isHeld() const { return m_held; }

    TouchAnswer onTouchBegan(const Touch& touch) override;
    void onTouch(TouchPhase phase, const Touch& touch) override;
    void setPressed(bool pressed);
    // False when nothing of the widget's rectangle, made larger by the margin, is on the screen.
    bool canBeSeen(const Renderer& renderer, float margin) const;
    // Shows nothing outside the widget's rectangle, made higher by `more` at both edges.
    void visitClipped(Renderer& renderer, float more = 0);
    // Gives a picture that belongs to this widget the widget's colour, opacity and brightness.
    void showAsPart(Sprite* part) const;

    Touch m_touch;

private:
    void passToParents(TouchPhase phase, const Touch& touch);

    Callback<void(Widget*, TouchPhase)> m_handler;
    bool m_held = false;
    bool m_keepsTouch = false;
    bool m_touchEnabled = false;
    bool m_swallow = true;
    bool m_passToParents = true;
    bool m_bright = true;
    bool m_pressed = false;
};

// A rectangle that holds others ("panel"): colour or picture behind, clipping, and a touch blocker if
// enabled.
class Panel : public Widget {
public:
    static Panel* create() { return make<Panel>(); }

    void setBackgroundColor(Color4B color);  // alpha 0: none
    bool setBackgroundImage(const std::string& name, TextureSource source = TextureSource::File);
    void setBackgroundNineSlice(bool on, Rect insets = {});
    void removeBackgroundImage();
    void setClipping(bool on) { m_clipping = on; }
    bool isClipping() const { return m_clipping; }
    void setContentSize(Size size) override;
    void visit(Renderer& renderer) override;

protected:
    Widget* createEmpty() const override { return Panel::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_background; }
    void onDisplayedColorChanged() override;
    bool letsTouchThrough(Vec2 worldPoint) const override;

private:
    void addBackground();
    void drawColor(Renderer& renderer);

    Ref<Sprite> m_background;
    Color4B m_color{0, 0, 0, 0};
    bool m_clipping = false;
};

// A picture in a layout.
class ImageView : public Widget {
public:
    static ImageView* create() { return make<ImageView>(); }
    static ImageView* create(const std::string& name, TextureSource source = TextureSource::File);
    bool init() override;

    // On a missing picture the old one stays; the log names the missing one.
    virtual bool loadTexture(const std::string& name, TextureSource source = TextureSource::File);
    const std::string& getTextureName() const { return m_name; }
    void setNineSlice(bool on, Rect insets = {});
    void setContentSize(Size size) override;
    // The picture itself: takes children, blend and flips. The widget's opacity and colour follow into it,
    // not into nodes hung there.
    Sprite* getSprite() const { return m_sprite; }

protected:
    Widget* createEmpty() const override { return ImageView::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_sprite; }
    void onDisplayedColorChanged() override;

private:
    void arrange();

    Ref<Sprite> m_sprite;
    std::string m_name;
    bool m_ownSize = false;
};

// A bar that shows a share of its picture.
class LoadingBar : public Widget {
public:
    static LoadingBar* create() { return make<LoadingBar>(); }
    bool init() override;

    virtual bool loadTexture(const std::string& name, TextureSource source = TextureSource::File);
    const std::string& getTextureName() const { return m_name; }
    // The groove that the bar fills, always in full length.
    void loadTrack(const std::string& name, TextureSource source = TextureSource::File);
    virtual void setPercent(float percent);  // clamped to 0..100
    float getPercent() const { return m_percent; }
    enum class Direction { LeftToRight, RightToLeft };
    void setDirection(Direction direction) { m_direction = direction; }
    void setNineSlice(bool on, Rect insets = {});
    void setContentSize(Size size) override;
    void draw(Renderer& renderer) override;

protected:
    Widget* createEmpty() const override { return LoadingBar::create(); }
    void copySpecialFrom(const Widget* other) override;

private:
    void arrange();

    Ref<Sprite> m_sprite;  // not a child: drawn in part by draw()
    Ref<Sprite> m_track;   // null without one
    std::string m_name;
    Direction m_direction = Direction::LeftToRight;
    float m_percent = 100;
    bool m_ownSize = false;
};

}  // namespace engine
