/*
 * Shows one page of a row at a time by moving a strip that holds them all. The current index and
 * m_shift, the distance left until that page fills the view, say where the strip stands, and
 * arrange() turns them into positions. Touches change m_shift in follow(), letGo() picks a page,
 * and update() shrinks m_shift to 0 and then reports the turn.
 */
#include "engine/PageView.h"

#include "engine/Director.h"
#include "engine/Drag.h"
#include "engine/Log.h"

namespace engine {

bool PageView::init() {
    m_strip = Widget::create();
    // The view's own addChild() would take the strip, a Widget too, for a page.
    Panel::addChild(m_strip, 0);
    setClipping(true);
    setTouchEnabled(true);
    return Panel::init();
}

void PageView::addChild(Node* child, int z) {
    auto* page = dynamic_cast<Widget*>(child);
    if (page)
        addPage(page);
    else
        m_strip->addChild(child, z);
}

void PageView::insertPage(Widget* page, int index) {
    if (!page) {
        log("\"%s\": no page to add", getName().c_str());
        return;
    }
    Ref<Widget> kept = page;
    page->removeFromParent(false);
    m_strip->addChild(page);
    m_pages.insert(m_pages.begin() + std::clamp(index, 0, getPageCount()), kept);
    if (getPageCount() == 1) m_shown = page;
    arrange();
}

void PageView::removeAllPages() {
    std::vector<Ref<Widget>> pages;
    pages.swap(m_pages);
    for (const Ref<Widget>& page : pages)
        m_strip->removeChild(page);
    m_current = 0;
    m_shift = 0;
    m_moving = m_turning = false;
    arrange();
}

Widget* PageView::getPage(int index) const {
    return index >= 0 && index < getPageCount() ? m_pages[size_t(index)].get() : nullptr;
}

void PageView::turnTo(int index) {
    Widget* page = getPage(index);
    if (!page) return;
    m_current = index;
    // The page in view may only have got another index: then a movement under way goes on.
    if (page != m_shown) {
        m_shown = page;
        m_shift = 0;
        m_moving = m_turning = false;
    }
    arrange();
}

void PageView::scrollTo(int index) {
    Widget* page = getPage(index);
    if (!page) return;
    if (index != m_current) m_turning = true;
    // Index and shift change together so that the picture stays still: at width 300, going from
    // page 0 to 1 adds 300 to the shift, and the strip stays at 300 - 300 = 0 until update() moves
    // it to -300.
    m_shift += float(index - m_current) * getContentSize().width;
    m_current = index;
    m_shown = page;
    m_moving = true;
    m_dragging = false;
}

void PageView::stopScrolling() {
    m_stopped = m_dragging;
    m_shift = 0;
    m_dragging = m_moving = m_turning = false;
    arrange();
}

void PageView::setContentSize(Size size) {
    Panel::setContentSize(size);
    arrange();
}

void PageView::arrange() {
    if (!m_strip) return;
    float width = getContentSize().width;
    for (size_t i = 0; i < m_pages.size(); ++i)
        m_pages[i]->setPosition(m_pages[i]->getAnchorPointInPoints() + Vec2(width * float(i), 0));
    m_strip->setPosition(m_shift - width * float(m_current), 0);
}

void PageView::onEnter() {
    Panel::onEnter();
    scheduleUpdate();
}

void PageView::onExit() {
    Panel::onExit();
    stopScrolling();
    // Without this, a view that left during a drag would ignore the next touch's moves.
    m_stopped = false;
}

void PageView::update(float dt) {
    if (dt <= 0) return;
    if (const float steps = Director::get().getTouchSteps(); m_dragging && steps > 0) {
        m_velocity = (m_shift - m_lastShift) / (dt * steps);
        m_lastShift = m_shift;
    }
    if (!m_moving) return;
    // Decay by elapsed time gives the same path at different frame rates. It only comes closer and
    // closer to 0, hence the stop below half a point.
    m_shift *= std::exp(-dragging::kSpring * dt);
    if (std::abs(m_shift) < 0.5f) {
        m_shift = 0;
        m_moving = false;
    }
    arrange();
    if (m_moving || !m_turning) return;
    // Cleared before the call, so that the handler may start another scroll; the reference keeps
    // the view if the handler removes it.
    m_turning = false;
    Ref<PageView> self(this);
    m_turned(this);
}

void PageView::onTouch(TouchPhase phase, const Touch& touch) {
    Ref<PageView> self(this);
    bool isMine = isHeld() && touch.finger == m_touch.finger;
    Panel::onTouch(phase, touch);
    if (!isMine || (phase == TouchPhase::Moved && !isHeld())) return;
    follow(nullptr, phase, touch);
}

void PageView::onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) {
    if (isTouchEnabled() && !isHeld()) follow(child, phase, touch);
}

void PageView::follow(Widget* child, TouchPhase phase, const Touch& touch) {
    if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled) letGo();
    if (phase != TouchPhase::Moved || m_stopped) return;
    Vec2 finger = toLocal(touch.position);
    if (!m_dragging) {
        Vec2 way = finger - toLocal(touch.start);
        if (getPageCount() < 2 || std::abs(way.x) <= dragging::kThreshold ||
            std::abs(way.x) < std::abs(way.y))
            return;
        Ref<PageView> self(this);
        if (child) takeOver(child, touch);
        if (!isHeld()) return;
        keepTouch();
        m_dragging = true;
        m_moving = false;
        m_velocity = 0;
        m_lastShift = m_shift;
        // With a start at x 100 and a shift of 0 the grip is -100, so a finger at 130 gives a
        // shift of 30: the whole way counts, the threshold included.
        m_grip = m_shift - (finger.x - way.x);
    }
    float width = getContentSize().width;
    // For page 1 of 3 at width 300 the shift runs from -300 (last page) to 300 (first page).
    float low = float(m_current - getPageCount() + 1) * width, high = float(m_current) * width;
    m_shift = dragging::resisted(m_grip + finger.x - high, low - high, true) + high;
    arrange();
}

void PageView::letGo() {
    m_stopped = false;
    if (!m_dragging) return;
    m_dragging = false;
    // A quick flick or half the way turns the page.
    float way = m_shift + m_velocity * 0.15f;
    float half = getContentSize().width / 2;
    // At width 300 a shift of -60 with a velocity of -800 gives -180, beyond -150: the next page.
    int index = way > half ? m_current - 1 : way < -half ? m_current + 1 : m_current;
    scrollTo(std::clamp(index, 0, getPageCount() - 1));
}

void PageView::copySpecialFrom(const Widget* other) {
    Panel::copySpecialFrom(other);
    auto* view = dynamic_cast<const PageView*>(other);
    if (!view) return;
    for (const Ref<Widget>& page : view->m_pages)
        if (Widget* copy = page->clone()) addPage(copy);
    turnTo(view->m_current);
}

}  // namespace engine
