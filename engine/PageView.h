#pragma once

#include <functional>
#include <vector>

#include "engine/Widget.h"

namespace engine {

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
