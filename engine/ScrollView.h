#pragma once

#include <functional>
#include <vector>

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

// Rows (or columns) one behind the other. They are laid out on the next frame, or at once by refresh().
class ListView : public ScrollView {
public:
    static ListView* create() { return make<ListView>(); }

    // Widgets become the last row.
    using Node::addChild;
    void addChild(Node* child, int z) override;
    void pushBackItem(Widget* item);
    void insertItem(Widget* item, int index);
    void removeItem(int index);
    void removeLastItem();
    void removeAllItems();
    Widget* getItem(int index) const;        // null beyond the ends
    int getIndex(const Widget* item) const;  // -1 when it is no row
    const std::vector<Ref<Widget>>& getItems() const { return m_items; }
    int getItemCount() const { return int(m_items.size()); }
    void setItemsMargin(float margin);
    float getItemsMargin() const { return m_margin; }

    // A row to copy. Templates are kept here or in a Ref; they outlive the emptied list.
    void setItemModel(Widget* model) { m_model = model; }
    // Shown even when the model is hidden. Null without a model.
    Widget* pushBackDefaultItem();

    // Lays the rows out now, for instance after a row's height changed.
    void refresh();

    void setContentSize(Size size) override;
    void visit(Renderer& renderer) override;
    void update(float dt) override;

protected:
    Widget* createEmpty() const override { return ListView::create(); }
    void copySpecialFrom(const Widget* other) override;
    void arrangeIfNeeded() override;
    void onInnerChildRemoved(Node* child) override;
    bool mayBeSeen(const Node* child) const override;

private:
    void arrange();

    std::vector<Ref<Widget>> m_items;
    Ref<Widget> m_model;
    float m_margin = 0;
    bool m_stale = false;
};

// Pages side by side, one at a time.
class PageView : public Panel {
public:
    static PageView* create() { return make<PageView>(); }
    bool init() override;

    // Widgets become the last page.
    using Node::addChild;
    void addChild(Node* child, int z) override;
    // The index of the page in view stays as it is: after inserting in front of it, turning to that index + 1
    // keeps the picture still.
    void insertPage(Widget* page, int index);
    void addPage(Widget* page) { insertPage(page, getPageCount()); }
    void removePageAt(int index);
    void removeAllPages();
    Widget* getPage(int index) const;  // null beyond the ends
    int getPageCount() const { return int(m_pages.size()); }
    // While it scrolls, of the page that it scrolls to.
    int getCurrentIndex() const { return m_current; }
    void turnTo(int index);    // at once, without event
    void scrollTo(int index);  // event when it has arrived
    void setTurnHandler(std::function<void(PageView*)> handler) { m_turned = std::move(handler); }
    // The current page stands in the view at once, without event. A finger has to lift before it drags again.
    void stopScrolling();
    bool isScrolling() const { return m_dragging || m_moving; }

    void setContentSize(Size size) override;
    void update(float dt) override;
    void onEnter() override;
    void onExit() override;

protected:
    Widget* createEmpty() const override { return PageView::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_strip || Panel::isOwnPart(child); }
    void onTouch(TouchPhase phase, const Touch& touch) override;
    void onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) override;

private:
    void arrange();
    void follow(Widget* child, TouchPhase phase, const Touch& touch);
    void letGo();

    Ref<Widget> m_strip;
    std::vector<Ref<Widget>> m_pages;
    Weak<Widget> m_shown;  // the page that was turned or scrolled to
    int m_current = 0;
    float m_shift = 0;  // of the strip from the place where the current page fills the view
    float m_grip = 0;
    float m_lastShift = 0;
    bool m_turning = false;  // an event is due on arrival
    float m_velocity = 0;
    bool m_dragging = false;
    bool m_moving = false;
    bool m_stopped = false;  // until the finger lifts
    Callback<void(PageView*)> m_turned;
};

}  // namespace engine
