/*
 * Keeps a container inside a clipped view and moves it by finger, by its own momentum or by
 * script. Children added to the view go into the container, and size changes asked of the
 * container come back to the view through fitInner. Touches set m_dragging, m_velocity and
 * m_moving; update then measures the finger's speed, lets the content glide or follows a scripted
 * movement, and m_moveDuration above 0 picks the script. moveTo tells the handler about movement,
 * while corrections after resizing or leaving the screen are silent.
 */
#include "engine/ScrollView.h"

#include "engine/Director.h"
#include "engine/Drag.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/PageView.h"

namespace engine {

namespace {

// How quickly flung content slows down (1/s).
constexpr float kFriction = 2.5f;
constexpr float kFastest = 5000;  // points per second
// Gliding ends below this speed, and a finger lifted more slowly starts none.
constexpr float kSlowest = 25;
// Who touches content that moves faster than this wants to stop it, not to press what he happens to hit.
constexpr float kTooFastToPress = 200;

// Gives the place the finger would have led to without the drag's resistance, so that a drag begun
// beyond an end does not jump. Places between `low` and 0 stay as they are.
float unresisted(float place, float low) {
    if (place < low) return low + (place - low) / dragging::kResistance;
    return place > 0 ? place / dragging::kResistance : place;
}

// One axis of content that glides by itself, exact for any length of frame.
void glideAxis(float& place, float& velocity, float low, bool bounce, float dt) {
    float end = place < low ? low : place > 0 ? 0 : place;
    float beyond = place - end;
    if (beyond == 0) {
        // Friction integrated over the frame: a fling of 1000 points per second would cover 1000 /
        // 2.5 = 400 points in all, a little less because of the cut at kSlowest.
        float rest = std::exp(-kFriction * dt);
        place += velocity * (1 - rest) / kFriction;
        velocity = std::abs(velocity * rest) < kSlowest ? 0 : velocity * rest;
    } else {
        // A spring without overshoot.
        float pull = velocity + dragging::kSpring * beyond;
        float rest = std::exp(-dragging::kSpring * dt);
        float now = (beyond + pull * dt) * rest;
        velocity = (velocity - dragging::kSpring * pull * dt) * rest;
        // A changed sign means that the spring has passed the end within this frame; stopping
        // there prevents swinging to the other side.
        bool arrived = now * beyond <= 0 || (std::abs(now) < 0.5f && std::abs(velocity) < kSlowest);
        place = arrived ? end : end + now;
        if (arrived) velocity = 0;
    }
    if (bounce || (place >= low && place <= 0)) return;
    place = std::clamp(place, low, 0.0f);
    velocity = 0;
}

// Fast at first and slow at the end: half of the time gives 1 - 0.125 = 0.875 of the way.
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

    // The view has to keep the container at least as large as itself and its top in place.
    // fitInner calls Widget::setContentSize by its full name, since coming back here would never
    // end.
    void setContentSize(Size size) override {
        if (m_view)
            m_view->fitInner(size);
        else
            Widget::setContentSize(size);
    }

    void removeChild(Node* child, bool cleanup = true) override {
        Ref<Node> kept = child;
        // Asked before the removal, which ends the relation; `kept` lets the view still be told
        // about a child whose last reference was the container's.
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
    // The container must exist first, as the view's own overrides use it. Panel::addChild is named
    // in full because ScrollView::addChild would put the container into itself.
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

// Both values are 0 or less, which clamped relies on. A view 300 high with a container of 1000
// gives y = -700; a container that fits gives 0, so it has no range.
Vec2 ScrollView::lowest() const {
    Size view = getContentSize(), inner = m_inner->getContentSize();
    return {std::min(0.0f, view.width - inner.width), std::min(0.0f, view.height - inner.height)};
}

void ScrollView::setContentSize(Size size) {
    float before = lowest().y;
    Panel::setContentSize(size);
    // Keeps the distance from the top: if the view grows from 300 to 400 over a container of 1000,
    // the lowest y goes from -700 to -600 and the container moves up by 100.
    m_inner->setPositionY(m_inner->getPositionY() + lowest().y - before);
    // Starts from the size asked for, not the current one, so that a container stretched to fill a
    // large view can shrink again with it.
    fitInner(m_wanted);
}

void ScrollView::fitInner(Size size) {
    m_wanted = size;
    Size view = getContentSize();
    float before = lowest().y;
    m_inner->Widget::setContentSize({std::max(size.width, view.width), std::max(size.height, view.height)});
    Vec2 shift(0, lowest().y - before);
    // A running movement, the finger's grip and the last measured place move along with the
    // content. Otherwise a resize during a drag would make it jump and count as speed.
    m_from += shift;
    m_grip += shift;
    m_lastPlace += shift;
    Vec2 place = m_inner->getPosition() + shift;
    // Content under way may be beyond an end and comes back by itself; content at rest must not
    // stay there.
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
    // The handler may drop the last reference to this view.
    Ref<ScrollView> self(this);
    m_scrolled(this, event);
}

// By script

Vec2 ScrollView::alongDirection(float percent) const {
    percent = percent > 0 ? std::min(percent, 100.0f) : 0;  // also for what is no number
    // -1 marks an axis that placeAt leaves where it is.
    return {m_direction == Direction::Vertical ? -1 : percent,
            m_direction == Direction::Horizontal ? -1 : percent};
}

Vec2 ScrollView::placeAt(Vec2 percent) const {
    Vec2 place = clamped(m_inner->getPosition()), low = lowest();
    if (percent.x >= 0) place.x = low.x * percent.x / 100;
    // Counts from the top: with a lowest y of -700, 25 percent gives -700 + 175 = -525.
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
    // Written this way round so that a time that is no number also moves at once.
    if (!(seconds > 0)) {
        moveTo(placeAt(percent));
        return;
    }
    // Kept in percent, because update works out the place anew in each frame and so still meets
    // the goal if the content changes its size meanwhile.
    m_goal = percent;
    m_from = m_inner->getPosition();
    m_moving = m_from != placeAt(percent);
    m_moveTime = 0;
    m_moveDuration = seconds;
    m_moveEased = isEased;
}

void bringIntoView(Node* node) {
    // Goes from the inside out: each outer view measures the node after the inner ones have moved
    // it.
    for (Node* around = node->getParent(); around; around = around->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(around);
        if (!view || view->isDragging()) continue;
        // Comes before the measuring, since it may arrange the content and so move the node.
        Vec2 place = view->getInnerPosition();
        Size size = node->getContentSize(), room = view->getContentSize();
        Vec2 low = view->toLocal(node->toWorld({})),
             high = view->toLocal(node->toWorld({size.width, size.height}));
        // Of what is too large, the upper left end is shown.
        float right = std::min(room.width - high.x, 0.0f), up = std::max(-low.y, 0.0f);
        // A node reaching from -40 to 60 in a view 300 high gives min(40, 240) = 40 and moves up
        // by 40. The other term limits the shift where both ends cannot fit.
        Vec2 shift(std::max(right, -low.x), std::min(up, room.height - high.y));
        if (shift.length() > 0.5f) view->setInnerPosition(place + shift);
    }
}

float ScrollView::getPercent() {
    arrangeIfNeeded();
    Vec2 low = lowest(), place = clamped(m_inner->getPosition());
    if (m_direction == Direction::Horizontal) return low.x < 0 ? place.x / low.x * 100 : 0;
    // Reverses placeAt: -525 of -700 is 75 percent from the bottom, so 25 from the top. A view for
    // both directions reports its vertical share.
    return low.y < 0 ? 100 - place.y / low.y * 100 : 0;
}

void ScrollView::stopScrolling() {
    // Must be read before m_dragging is cleared. While m_stopped is set, neither onTouch nor
    // onChildTouch starts a drag.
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
    // Asked before Panel::onTouch, which may end the hold; the lifting finger would then no longer
    // be recognised and letGo would be left out.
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
        // Has to come before hold, which clears both m_moving and the velocity.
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
    bool sideways = x > dragging::kThreshold && canBeDragged(Direction::Horizontal);
    bool upright = y > dragging::kThreshold && canBeDragged(Direction::Vertical);
    if (m_direction == Direction::Both) return sideways || upright;
    // With one direction the finger's main way decides: 20 points sideways and 15 upright are no
    // drag for a vertical view.
    return (sideways && x >= y) || (upright && y >= x);
}

bool ScrollView::canBeDragged(Direction along) const {
    if (m_direction != along && m_direction != Direction::Both) return false;
    Vec2 low = lowest();
    if ((along == Direction::Horizontal ? low.x : low.y) < 0) return true;
    // Content that fits moves only for the sake of the bounce. Within another scroll or page view
    // it gives that up, leaving the drag to the outer one.
    if (!m_bounce || m_direction == Direction::Both) return false;
    for (const Node* above = getParent(); above; above = above->getParent())
        if (dynamic_cast<const ScrollView*>(above) || dynamic_cast<const PageView*>(above)) return false;
    return true;
}

void ScrollView::hold() {
    // Content beyond an end stays there under the finger; letGo sets it moving again.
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
    // Measured from where the touch began, so the way up to the threshold counts too: place -100
    // and start 50 give -150, and a finger now at 70 leads to -80.
    m_grip = Vec2(unresisted(place.x, low.x), unresisted(place.y, low.y)) - toLocal(touch.start);
}

void ScrollView::drag(const Touch& touch) {
    Vec2 low = lowest(), place = m_inner->getPosition();
    Vec2 wanted = m_grip + toLocal(touch.position);
    if (canBeDragged(Direction::Horizontal)) place.x = dragging::resisted(wanted.x, low.x, m_bounce);
    if (canBeDragged(Direction::Vertical)) place.y = dragging::resisted(wanted.y, low.y, m_bounce);
    moveTo(place);
}

void ScrollView::letGo() {
    m_dragging = false;
    m_stopped = false;
    m_bounced = false;
    if (m_velocity.length() > kFastest) m_velocity = m_velocity.normalized() * kFastest;
    m_moveDuration = 0;
    // Even without speed, content beyond an end has to glide back.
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
    // No update follows off screen to bring the content back, so it is put within its ends at
    // once.
    m_inner->setPosition(clamped(m_inner->getPosition()));
}

void ScrollView::update(float dt) {
    // Time may stand still, and the speed below is divided by it.
    if (dt <= 0) return;
    if (m_dragging) {
        const float steps = Director::get().getTouchSteps();
        // m_lastPlace stays, so the way made meanwhile counts in the next measurement.
        if (steps <= 0) return;
        // A finger that rests before it lifts flings nothing.
        Vec2 place = m_inner->getPosition();
        // Smooths uneven frames: 10 points in 1/60 s with one step are 600 per second, which give
        // 420 from rest and 546 after a second such frame.
        m_velocity = m_velocity * 0.3f + (place - m_lastPlace) / (dt * steps) * 0.7f;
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
    // Set before moveTo, whose handler may start another movement that must not be overwritten.
    m_moving = !arrived;
    moveTo(arrived ? goal : m_from + (goal - m_from) * (m_moveEased ? eased(share) : share));
}

void ScrollView::glide(float dt) {
    Vec2 low = lowest(), place = m_inner->getPosition();
    glideAxis(place.x, m_velocity.x, low.x, m_bounce, dt);
    glideAxis(place.y, m_velocity.y, low.y, m_bounce, dt);
    Vec2 beyond = place - clamped(place);
    m_moving = m_velocity != Vec2() || beyond != Vec2();
    // True just in the first gliding frame beyond an end, so one overshoot is told once however
    // many frames the way back takes.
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
    // A list of its own with references, so that cloning cannot disturb the loop. Children that
    // are not widgets, or whose clone is null, are left out.
    std::vector<Ref<Node>> children = view->m_inner.get()->getChildren();
    for (const Ref<Node>& child : children) {
        auto* widget = dynamic_cast<Widget*>(child.get());
        if (Widget* copy = widget ? widget->clone() : nullptr) addChild(copy, child->getLocalZ());
    }
    // Comes after the children and before the position, which is clamped by the range that this
    // size gives.
    fitInner(view->m_wanted);
    m_inner->setPosition(clamped(view->m_inner->getPosition()));
}

}  // namespace engine
