#include "engine/ScrollView.h"

#include "engine/Director.h"
#include "engine/Input.h"
#include "engine/Log.h"

namespace engine {

namespace {

// A finger that moves less than this still presses; then the list takes it over. More than a millimetre on a
// phone.
constexpr float kDragThreshold = 12;
// Beyond an end the content follows the finger at this share of its way.
constexpr float kResistance = 0.5f;
// How quickly flung content slows down, and how firmly it is drawn back from beyond its end (1/s).
constexpr float kFriction = 2.5f;
constexpr float kSpring = 14;
constexpr float kFastest = 5000;  // points per second
constexpr float kSlowest = 25;
// Who touches content that moves faster than this wants to stop it, not to press what he happens to hit.
constexpr float kTooFastToPress = 200;
// Rows may show something beside themselves, such as a badge on a corner.
constexpr float kOverhang = 100;

float resisted(float place, float low, bool bounce) {
    if (place < low) return bounce ? low + (place - low) * kResistance : low;
    if (place > 0) return bounce ? place * kResistance : 0;
    return place;
}

float unresisted(float place, float low) {
    if (place < low) return low + (place - low) / kResistance;
    return place > 0 ? place / kResistance : place;
}

// One axis of content that glides by itself, exact for any length of frame.
void glideAxis(float& place, float& velocity, float low, bool bounce, float dt) {
    float end = place < low ? low : place > 0 ? 0 : place;
    float beyond = place - end;
    if (beyond == 0) {
        float rest = std::exp(-kFriction * dt);
        place += velocity * (1 - rest) / kFriction;
        velocity = std::abs(velocity * rest) < kSlowest ? 0 : velocity * rest;
    } else {
        // A spring without overshoot.
        float pull = velocity + kSpring * beyond;
        float rest = std::exp(-kSpring * dt);
        float now = (beyond + pull * dt) * rest;
        velocity = (velocity - kSpring * pull * dt) * rest;
        bool arrived = now * beyond <= 0 || (std::abs(now) < 0.5f && std::abs(velocity) < kSlowest);
        place = arrived ? end : end + now;
        if (arrived) velocity = 0;
    }
    if (bounce || (place >= low && place <= 0)) return;
    place = std::clamp(place, low, 0.0f);
    velocity = 0;
}

float eased(float progress) {
    float rest = 1 - progress;
    return 1 - rest * rest * rest;
}

}  // namespace

// Keeps its size and its list of rows right, whoever changes it.
class ScrollView::Inner : public Widget {
public:
    bool init(ScrollView* view) {
        m_view = view;
        return Widget::init();
    }

    void setContentSize(Size size) override {
        if (m_view)
            m_view->fitInner(size);
        else
            Widget::setContentSize(size);
    }

    void removeChild(Node* child, bool cleanup = true) override {
        Ref<Node> kept = child;
        bool isMine = child && child->getParent() == this;
        Widget::removeChild(child, cleanup);
        if (isMine && m_view) m_view->onInnerChildRemoved(child);
    }

    void visit(Renderer& renderer) override {
        if (!isVisible()) return;
        for (size_t i = 0; i < getChildren().size(); ++i) {
            Node* child = getChildren()[i];
            if (!m_view || m_view->mayBeSeen(child)) child->visit(renderer);
        }
    }

private:
    Weak<ScrollView> m_view;  // somebody may keep this longer
};

// ScrollView

bool ScrollView::init() {
    m_inner = make<Inner>(this);
    Panel::addChild(m_inner, 0);
    setClipping(true);
    setTouchEnabled(true);
    return Panel::init();
}

void ScrollView::addChild(Node* child, int z) {
    m_inner->addChild(child, z);
}

void ScrollView::removeChild(Node* child, bool cleanup) {
    if (child != m_inner) m_inner->removeChild(child, cleanup);
}

void ScrollView::removeAllChildren(bool cleanup) {
    m_inner->removeAllChildren(cleanup);
}

Widget* ScrollView::getInnerContainer() {
    arrangeIfNeeded();
    return m_inner;
}

Vec2 ScrollView::lowest() const {
    Size view = getContentSize(), inner = m_inner->getContentSize();
    return {std::min(0.0f, view.width - inner.width), std::min(0.0f, view.height - inner.height)};
}

void ScrollView::setContentSize(Size size) {
    float before = lowest().y;
    Panel::setContentSize(size);
    m_inner->setPositionY(m_inner->getPositionY() + lowest().y - before);
    fitInner(m_wanted);
}

void ScrollView::fitInner(Size size) {
    m_wanted = size;
    Size view = getContentSize();
    float before = lowest().y;
    m_inner->Widget::setContentSize({std::max(size.width, view.width), std::max(size.height, view.height)});
    Vec2 shift(0, lowest().y - before);
    m_from += shift;
    m_grip += shift;
    m_lastPlace += shift;
    Vec2 place = m_inner->getPosition() + shift;
    if (!isScrolling()) place = clamped(place);
    if (place != m_inner->getPosition()) m_inner->setPosition(place);
}

Vec2 ScrollView::clamped(Vec2 position) const {
    Vec2 low = lowest();
    return {std::clamp(position.x, low.x, 0.0f), std::clamp(position.y, low.y, 0.0f)};
}

void ScrollView::setInnerPosition(Vec2 position) {
    arrangeIfNeeded();
    moveTo(clamped(position));
}

void ScrollView::moveTo(Vec2 position) {
    if (position == m_inner->getPosition()) return;
    m_inner->setPosition(position);
    tell(Event::Scrolling);
}

void ScrollView::tell(Event event) {
    Ref<ScrollView> self(this);
    m_scrolled(this, event);
}

// By script

Vec2 ScrollView::alongDirection(float percent) const {
    percent = percent > 0 ? std::min(percent, 100.0f) : 0;  // also for what is no number
    return {m_direction == Direction::Vertical ? -1 : percent,
            m_direction == Direction::Horizontal ? -1 : percent};
}

Vec2 ScrollView::placeAt(Vec2 percent) const {
    Vec2 place = clamped(m_inner->getPosition()), low = lowest();
    if (percent.x >= 0) place.x = low.x * percent.x / 100;
    if (percent.y >= 0) place.y = low.y - low.y * percent.y / 100;
    return place;
}

void ScrollView::jump(Vec2 percent) {
    arrangeIfNeeded();
    stopScrolling();
    moveTo(placeAt(percent));
}

void ScrollView::scroll(Vec2 percent, float seconds, bool isEased) {
    arrangeIfNeeded();
    stopScrolling();
    if (!(seconds > 0)) {
        moveTo(placeAt(percent));
        return;
    }
    m_goal = percent;
    m_from = m_inner->getPosition();
    m_moving = m_from != placeAt(percent);
    m_moveTime = 0;
    m_moveDuration = seconds;
    m_moveEased = isEased;
}

void bringIntoView(Node* node) {
    for (Node* around = node->getParent(); around; around = around->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(around);
        if (!view || view->isDragging()) continue;
        Vec2 place = view->getInnerPosition();
        Size size = node->getContentSize(), room = view->getContentSize();
        Vec2 low = view->toLocal(node->toWorld({})),
             high = view->toLocal(node->toWorld({size.width, size.height}));
        // Of what is too large, the upper left end is shown.
        float right = std::min(room.width - high.x, 0.0f), up = std::max(-low.y, 0.0f);
        Vec2 shift(std::max(right, -low.x), std::min(up, room.height - high.y));
        if (shift.length() > 0.5f) view->setInnerPosition(place + shift);
    }
}

float ScrollView::getPercent() {
    arrangeIfNeeded();
    Vec2 low = lowest(), place = clamped(m_inner->getPosition());
    if (m_direction == Direction::Horizontal) return low.x < 0 ? place.x / low.x * 100 : 0;
    return low.y < 0 ? 100 - place.y / low.y * 100 : 0;
}

void ScrollView::stopScrolling() {
    m_stopped = m_dragging;
    m_dragging = false;
    m_velocity = {};
    m_moveDuration = 0;
    m_moving = m_inner->getPosition() != clamped(m_inner->getPosition());  // nothing rests beyond an end
}

// By the player

Node::TouchAnswer ScrollView::onTouchBegan(const Touch& touch) {
    bool wasHeld = isHeld();
    TouchAnswer answer = Panel::onTouchBegan(touch);
    if (!wasHeld && isHeld()) hold();
    return answer;
}

void ScrollView::onTouch(TouchPhase phase, const Touch& touch) {
    Ref<ScrollView> self(this);
    bool isMine = isHeld() && touch.finger == m_touch.finger;
    Panel::onTouch(phase, touch);
    if (!isMine) return;
    if (phase != TouchPhase::Moved) {
        letGo();
        return;
    }
    if (!isHeld()) return;
    if (!m_dragging && !m_stopped && isDraggedBy(touch)) startDrag(touch);
    if (m_dragging) drag(touch);
}

void ScrollView::onChildTouch(Widget* child, TouchPhase phase, const Touch& touch) {
    if (!isTouchEnabled() || isHeld()) return;
    Ref<ScrollView> self(this);
    if (phase == TouchPhase::Began) {
        m_pressedChild = child;
        bool isTooFast = m_moving && m_velocity.length() > kTooFastToPress;
        hold();
        if (isTooFast) takeOver(child, touch);
        return;
    }
    if (phase != TouchPhase::Moved) {
        letGo();
        return;
    }
    if (m_stopped || !isDraggedBy(touch)) return;
    takeOver(child, touch);
    if (!isHeld()) return;
    startDrag(touch);
    drag(touch);
}

bool ScrollView::isDraggedBy(const Touch& touch) {
    arrangeIfNeeded();
    Vec2 way = toLocal(touch.position) - toLocal(touch.start);
    float x = std::abs(way.x), y = std::abs(way.y);
    bool sideways = x > kDragThreshold && canBeDragged(Direction::Horizontal);
    bool upright = y > kDragThreshold && canBeDragged(Direction::Vertical);
    if (m_direction == Direction::Both) return sideways || upright;
    return (sideways && x >= y) || (upright && y >= x);
}

bool ScrollView::canBeDragged(Direction along) const {
    if (m_direction != along && m_direction != Direction::Both) return false;
    Vec2 low = lowest();
    if ((along == Direction::Horizontal ? low.x : low.y) < 0) return true;
    if (!m_bounce || m_direction == Direction::Both) return false;
    for (const Node* above = getParent(); above; above = above->getParent())
        if (dynamic_cast<const ScrollView*>(above) || dynamic_cast<const PageView*>(above)) return false;
    return true;
}

void ScrollView::hold() {
    m_moving = false;
    m_moveDuration = 0;
    m_stopped = false;
    m_velocity = {};
}

void ScrollView::startDrag(const Touch& touch) {
    m_dragging = true;
    keepTouch();
    // One that does not swallow its touches is still pressed beside this view.
    if (m_pressedChild) Director::get().touches().handOver(touch.finger, m_pressedChild, this);
    Vec2 low = lowest(), place = m_inner->getPosition();
    m_lastPlace = place;
    m_grip = Vec2(unresisted(place.x, low.x), unresisted(place.y, low.y)) - toLocal(touch.start);
}

void ScrollView::drag(const Touch& touch) {
    Vec2 low = lowest(), place = m_inner->getPosition();
    Vec2 wanted = m_grip + toLocal(touch.position);
    if (canBeDragged(Direction::Horizontal)) place.x = resisted(wanted.x, low.x, m_bounce);
    if (canBeDragged(Direction::Vertical)) place.y = resisted(wanted.y, low.y, m_bounce);
    moveTo(place);
}

void ScrollView::letGo() {
    m_dragging = false;
    m_stopped = false;
    m_bounced = false;
    if (m_velocity.length() > kFastest) m_velocity = m_velocity.normalized() * kFastest;
    m_moveDuration = 0;
    m_moving = m_velocity.length() > kSlowest || m_inner->getPosition() != clamped(m_inner->getPosition());
}

// In time

void ScrollView::onEnter() {
    Panel::onEnter();
    scheduleUpdate();
}

void ScrollView::onExit() {
    Panel::onExit();
    hold();
    m_dragging = false;
    m_inner->setPosition(clamped(m_inner->getPosition()));
}

void ScrollView::update(float dt) {
    if (dt <= 0) return;
    if (m_dragging) {
        // A finger that rests before it lifts flings nothing.
        Vec2 place = m_inner->getPosition();
        m_velocity = m_velocity * 0.3f + (place - m_lastPlace) / dt * 0.7f;
        m_lastPlace = place;
        return;
    }
    if (!m_moving) return;
    if (m_moveDuration <= 0) {
        glide(dt);
        return;
    }
    m_moveTime += dt;
    bool arrived = m_moveTime >= m_moveDuration;
    Vec2 goal = placeAt(m_goal);
    float share = m_moveTime / m_moveDuration;
    m_moving = !arrived;
    moveTo(arrived ? goal : m_from + (goal - m_from) * (m_moveEased ? eased(share) : share));
}

void ScrollView::glide(float dt) {
    Vec2 low = lowest(), place = m_inner->getPosition();
    glideAxis(place.x, m_velocity.x, low.x, m_bounce, dt);
    glideAxis(place.y, m_velocity.y, low.y, m_bounce, dt);
    Vec2 beyond = place - clamped(place);
    m_moving = m_velocity != Vec2() || beyond != Vec2();
    bool bounces = beyond != Vec2() && !m_bounced;
    m_bounced = beyond != Vec2();
    Ref<ScrollView> self(this);
    moveTo(place);
    if (!bounces) return;
    if (beyond.y < 0) tell(Event::BounceTop);
    if (beyond.y > 0) tell(Event::BounceBottom);
    if (beyond.x > 0) tell(Event::BounceLeft);
    if (beyond.x < 0) tell(Event::BounceRight);
}

void ScrollView::copySpecialFrom(const Widget* other) {
    Panel::copySpecialFrom(other);
    auto* view = dynamic_cast<const ScrollView*>(other);
    if (!view) return;
    m_direction = view->m_direction;
    m_bounce = view->m_bounce;
    std::vector<Ref<Node>> children = view->m_inner.get()->getChildren();
    for (const Ref<Node>& child : children) {
        auto* widget = dynamic_cast<Widget*>(child.get());
        if (Widget* copy = widget ? widget->clone() : nullptr) addChild(copy, child->getLocalZ());
    }
    fitInner(view->m_wanted);
    m_inner->setPosition(clamped(view->m_inner->getPosition()));
}

// ListView

void ListView::addChild(Node* child, int z) {
    auto* item = dynamic_cast<Widget*>(child);
    if (!item) {
        ScrollView::addChild(child, z);
        return;
    }
    item->setLocalZ(z);
    pushBackItem(item);
}

void ListView::pushBackItem(Widget* item) {
    insertItem(item, getItemCount());
}

void ListView::insertItem(Widget* item, int index) {
    if (!item) {
        log("\"%s\": no row to add", getName().c_str());
        return;
    }
    Ref<Widget> kept = item;
    item->removeFromParent(false);
    m_inner->addChild(item, item->getLocalZ());
    m_items.insert(m_items.begin() + std::clamp(index, 0, getItemCount()), kept);
    m_stale = true;
}

void ListView::removeItem(int index) {
    m_inner->removeChild(getItem(index));
}

void ListView::removeLastItem() {
    removeItem(getItemCount() - 1);
}

void ListView::removeAllItems() {
    std::vector<Ref<Widget>> items;
    items.swap(m_items);
    for (const Ref<Widget>& item : items)
        m_inner->removeChild(item);
    m_stale = true;
}

Widget* ListView::getItem(int index) const {
    return index >= 0 && index < getItemCount() ? m_items[size_t(index)].get() : nullptr;
}

int ListView::getIndex(const Widget* item) const {
    auto place = std::find(m_items.begin(), m_items.end(), item);
    return place == m_items.end() ? -1 : int(place - m_items.begin());
}

void ListView::setItemsMargin(float margin) {
    m_margin = margin;
    m_stale = true;
}

Widget* ListView::pushBackDefaultItem() {
    Widget* item = m_model ? m_model->clone() : nullptr;
    if (!item) {
        log("\"%s\" has no model for its rows", getName().c_str());
        return nullptr;
    }
    item->setVisible(true);
    pushBackItem(item);
    return item;
}

void ListView::onInnerChildRemoved(Node* child) {
    auto place = std::find(m_items.begin(), m_items.end(), child);
    if (place == m_items.end()) return;
    m_items.erase(place);
    m_stale = true;
}

void ListView::setContentSize(Size size) {
    ScrollView::setContentSize(size);
    m_stale = true;
}

void ListView::arrange() {
    bool upright = getDirection() != Direction::Horizontal;
    float length = m_items.empty() ? 0 : m_margin * float(m_items.size() - 1);
    for (const Ref<Widget>& item : m_items) {
        Size size = item->getContentSize();
        length += upright ? size.height : size.width;
    }
    m_inner->setContentSize(upright ? Size(0, length) : Size(length, 0));
    float at = upright ? m_inner->getContentSize().height : 0;
    for (const Ref<Widget>& item : m_items) {
        Size size = item->getContentSize();
        Vec2 place = item->getAnchorPointInPoints();
        if (upright) {
            at -= size.height;
            place.y += at;
            at -= m_margin;
        } else {
            place.x += at;
            at += size.width + m_margin;
        }
        if (place != item->getPosition()) item->setPosition(place);
    }
}

void ListView::arrangeIfNeeded() {
    // Rows may still grow in this frame: refresh() does it again.
    if (m_stale) arrange();
}

void ListView::refresh() {
    arrange();
    m_stale = false;
}

void ListView::update(float dt) {
    if (m_stale) refresh();
    ScrollView::update(dt);
}

void ListView::visit(Renderer& renderer) {
    if (m_stale && isVisible()) refresh();
    ScrollView::visit(renderer);
}

bool ListView::mayBeSeen(const Node* child) const {
    Size view = getContentSize(), size = child->getContentSize();
    Vec2 corner = m_inner->getPosition() + child->getPosition() - child->getAnchorPointInPoints();
    return corner.x < view.width + kOverhang && corner.x + size.width > -kOverhang &&
           corner.y < view.height + kOverhang && corner.y + size.height > -kOverhang;
}

void ListView::copySpecialFrom(const Widget* other) {
    if (auto* list = dynamic_cast<const ListView*>(other)) {
        m_margin = list->m_margin;
        m_model = list->m_model;
    }
    ScrollView::copySpecialFrom(other);
}

// PageView

bool PageView::init() {
    m_strip = Widget::create();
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

void PageView::removePageAt(int index) {
    Ref<Widget> page = getPage(index);
    if (!page) return;
    m_pages.erase(m_pages.begin() + index);
    if (index < m_current || m_current == getPageCount()) m_current = std::max(0, m_current - 1);
    m_shown = getPage(m_current);
    m_strip->removeChild(page);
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
    m_stopped = false;
}

void PageView::update(float dt) {
    if (dt <= 0) return;
    if (m_dragging) {
        m_velocity = (m_shift - m_lastShift) / dt;
        m_lastShift = m_shift;
    }
    if (!m_moving) return;
    m_shift *= std::exp(-kSpring * dt);
    if (std::abs(m_shift) < 0.5f) {
        m_shift = 0;
        m_moving = false;
    }
    arrange();
    if (m_moving || !m_turning) return;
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
        if (getPageCount() < 2 || std::abs(way.x) <= kDragThreshold || std::abs(way.x) < std::abs(way.y))
            return;
        Ref<PageView> self(this);
        if (child) takeOver(child, touch);
        if (!isHeld()) return;
        keepTouch();
        m_dragging = true;
        m_moving = false;
        m_velocity = 0;
        m_lastShift = m_shift;
        m_grip = m_shift - (finger.x - way.x);
    }
    float width = getContentSize().width;
    float low = float(m_current - getPageCount() + 1) * width, high = float(m_current) * width;
    m_shift = resisted(m_grip + finger.x - high, low - high, true) + high;
    arrange();
}

void PageView::letGo() {
    m_stopped = false;
    if (!m_dragging) return;
    m_dragging = false;
    // A quick flick or half the way turns the page.
    float way = m_shift + m_velocity * 0.15f;
    float half = getContentSize().width / 2;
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
