#pragma once

#include <functional>
#include <vector>

#include "engine/Widget.h"

namespace engine {

enum class Direction { Vertical, Horizontal, Both };

// A window onto a larger inner container, dragged and flung by the player, bouncing at its ends. Children go
// into the container. The container is never smaller than the view; its y runs from -(inner - view) at the
// top to 0 at the bottom, its x from 0 at the left to -(inner - view) at the right.
class ScrollView : public Panel {
public:
    static ScrollView* create() { return make<ScrollView>(); }
    bool init() override;

    using Node::addChild;
    void addChild(Node* child, int z) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;
    Widget* getInnerContainer() const { return m_inner; }
    void setInnerSize(Size size);
    Size getInnerSize() const { return m_inner->getContentSize(); }
    void setInnerPosition(Vec2 position);  // kept within the ends
    Vec2 getInnerPosition() const { return m_inner->getPosition(); }

    void setDirection(Direction direction) { m_direction = direction; }
    Direction getDirection() const { return m_direction; }
    void setBounce(bool on) { m_bounce = on; }

    // Percent of (inner - view), 0 = top or left. Without range nothing moves.
    void jumpToTop() { jumpToPercent(0); }
    void jumpToBottom() { jumpToPercent(100); }
    void jumpToLeft() { jumpToPercent(0); }
    void jumpToRight() { jumpToPercent(100); }
    void jumpToPercent(float percent);
    void scrollToTop(float seconds, bool eased = true) { scrollToPercent(0, seconds, eased); }
    void scrollToBottom(float seconds, bool eased = true) { scrollToPercent(100, seconds, eased); }
    void scrollToPercent(float percent, float seconds, bool eased = true);
    float getPercent() const;
    void stopScrolling();
    bool isScrolling() const { return m_dragging || m_moving; }
    bool isDragging() const { return m_dragging; }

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
    bool isOwnPart(const Node* child) const override;
    void onTouch(TouchPhase phase, const Touch& touch) override;
    void onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) override;
    // Called before the container's place or size is used or shown.
    virtual void arrangeIfNeeded() {}

    Ref<Widget> m_inner;

private:
    void drag(const Touch& touch);
    void letGo();
    Vec2 lowest() const;  // the container's position at top and right

    Direction m_direction = Direction::Vertical;
    bool m_bounce = true;
    bool m_dragging = false;
    bool m_moving = false;
    Vec2 m_velocity;
    Vec2 m_goal;
    Vec2 m_from;
    float m_moveTime = 0;
    float m_moveDuration = 0;
    bool m_moveEased = true;
    std::function<void(ScrollView*, Event)> m_scrolled;
};

// Rows (or columns) one behind the other. They are laid out on the next frame, or at once by refresh().
class ListView : public ScrollView {
public:
    static ListView* create() { return make<ListView>(); }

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
    void setItemModel(Widget* model);
    Widget* pushBackDefaultItem();

    // Lays the rows out now, for instance after a row's height changed.
    void refresh();

    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;
    void visit(Renderer& renderer) override;
    void update(float dt) override;

protected:
    Widget* createEmpty() const override { return ListView::create(); }
    void copySpecialFrom(const Widget* other) override;
    void arrangeIfNeeded() override;

private:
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

    // Inserting in front of the shown page keeps the picture still.
    void insertPage(Widget* page, int index);
    void addPage(Widget* page);
    void removePageAt(int index);
    void removeAllPages();
    Widget* getPage(int index) const;
    int getPageCount() const { return int(m_pages.size()); }
    int getCurrentIndex() const { return m_current; }
    void turnTo(int index);    // at once, without event
    void scrollTo(int index);  // event when it has arrived
    void setTurnHandler(std::function<void(PageView*)> handler) { m_turned = std::move(handler); }

    void setContentSize(Size size) override;
    void update(float dt) override;
    void onEnter() override;

protected:
    Widget* createEmpty() const override { return PageView::create(); }
    void copySpecialFrom(const Widget* other) override;
    bool isOwnPart(const Node* child) const override { return child == m_strip; }
    void onTouch(TouchPhase phase, const Touch& touch) override;
    void onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) override;

private:
    void arrange();
    void drag(const Touch& touch);
    void letGo(const Touch& touch);

    Ref<Widget> m_strip;
    std::vector<Ref<Widget>> m_pages;
    int m_current = 0;
    bool m_dragging = false;
    bool m_moving = false;
    std::function<void(PageView*)> m_turned;
};

}  // namespace engine
