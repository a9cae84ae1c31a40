#pragma once

#include <functional>

#include "engine/Widget.h"

namespace engine {

enum class Direction { Vertical, Horizontal, Both };

// A window onto a larger inner container, dragged and flung by the player, bouncing at its ends; so does
// content that fits, unless the view lies within another one. Children go into the container. The container
// is never smaller than the view; its y runs from -(inner - view) at the top to 0 at the bottom, its x from 0
// at the left to -(inner - view) at the right. A touch that stops flung content presses nothing in it.
class ScrollView : public Panel {
public:
    static ScrollView* create() { return make<ScrollView>(); }
    bool init() override;

    using Node::addChild;
    void addChild(Node* child, int z) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;
    // With an up-to-date size. It may be moved, resized and run actions.
    Widget* getInnerContainer();
    // What is at the top and at the left stays there.
    void setInnerSize(Size size) { getInnerContainer()->setContentSize(size); }
    Size getInnerSize() { return getInnerContainer()->getContentSize(); }
    void setInnerPosition(Vec2 position);  // kept within the ends
    Vec2 getInnerPosition() { return getInnerContainer()->getPosition(); }

    void setDirection(Direction direction) { m_direction = direction; }
    Direction getDirection() const { return m_direction; }
    void setBounce(bool on) { m_bounce = on; }

    // Percent of (inner - view), 0 = top or left, along the view's direction. Without range nothing moves.
    void jumpToTop() { jump({-1, 0}); }
    void jumpToBottom() { jump({-1, 100}); }
    void jumpToLeft() { jump({0, -1}); }
    void jumpToRight() { jump({100, -1}); }
    void jumpToPercent(float percent) { jump(alongDirection(percent)); }
    void scrollToTop(float seconds, bool eased = true) { scroll({-1, 0}, seconds, eased); }
    void scrollToBottom(float seconds, bool eased = true) { scroll({-1, 100}, seconds, eased); }
    void scrollToPercent(float percent, float seconds, bool eased = true) {
        scroll(alongDirection(percent), seconds, eased);
    }
    float getPercent();
    // Also ends a drag: the finger has to lift before it scrolls again.
    void stopScrolling();
    bool isScrolling() const { return m_dragging || m_moving; }
    bool isDragging() const { return m_dragging; }

    // A bounce is told when the content starts to come back from beyond its end.
    enum class Event { Scrolling, BounceTop, BounceBottom, BounceLeft, BounceRight };
    void setScrollHandler(std::function<void(ScrollView*, Event)> handler) {
        m_scrolled = std::move(handler);
    }

    void setContentSize(Size size) override;
    void update(float dt) override;
    void onEnter() override;
    void onExit() override;

protected:
    Widget* createEmpty() const override { return ScrollView::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_inner || Panel::isOwnPart(child); }
    TouchAnswer onTouchBegan(const Touch& touch) override;
    void onTouch(TouchPhase phase, const Touch& touch) override;
    void onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) override;
    // Called before the container's place or size is used.
    virtual void arrangeIfNeeded() {}
    // A child has left the container, on whatever way.
    virtual void onInnerChildRemoved(Node* child) {}
    // False for children that need not be drawn.
    virtual bool mayBeSeen(const Node* child) const { return true; }
    // Whether the way of a finger so far is a drag for this view.
    virtual bool isDraggedBy(const Touch& touch);

    Ref<Widget> m_inner;

private:
    class Inner;

    void fitInner(Size size);
    Vec2 alongDirection(float percent) const;
    Vec2 lowest() const;  // the container's position at top and right
    bool canBeDragged(Direction along) const;
    Vec2 clamped(Vec2 position) const;
    Vec2 placeAt(Vec2 percent) const;  // below 0: that axis stays
    void jump(Vec2 percent);
    void scroll(Vec2 percent, float seconds, bool eased);
    void moveTo(Vec2 position);
    void hold();
    void startDrag(const Touch& touch);
    void drag(const Touch& touch);
    void letGo();
    void glide(float dt);
    void tell(Event event);

    Direction m_direction = Direction::Vertical;
    bool m_bounce = true;
    bool m_dragging = false;
    bool m_moving = false;   // by itself
    bool m_stopped = false;  // until the finger lifts
    bool m_bounced = false;
    Weak<Widget> m_pressedChild;
    Size m_wanted;  // the container's size as it was asked for
    Vec2 m_grip;    // the container's place without resistance, less the finger's
    Vec2 m_lastPlace;
    Vec2 m_velocity;
    Vec2 m_goal;  // of a scripted movement, in percent
    Vec2 m_from;
    float m_moveTime = 0;
    float m_moveDuration = 0;  // 0: it glides
    bool m_moveEased = true;
    Callback<void(ScrollView*, Event)> m_scrolled;
};

// Scrolls the views around a node, at once, until as much of it can be seen as fits in. Not while a finger
// drags them.
void bringIntoView(Node* node);

}  // namespace engine
