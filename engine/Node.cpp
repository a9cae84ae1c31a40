/*
 * Implements the tree of nodes: place, look, children, time and touches. What a node inherits is
 * cached in it and pushed down on a change: displayed colours and pauses at once, transforms as
 * dirty flags that the getters resolve later. The parent owns its children through Refs, while
 * m_parent is a plain pointer that detach() and the destructor reset. Actions and schedules are
 * handed to the Director's scheduler. Callbacks may change the tree while it is being walked, so
 * many loops work on copies or by index.
 */
#include "engine/Node.h"

#include <cmath>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Input.h"
#include "engine/Log.h"

namespace engine {

namespace {

constexpr float kRadians = 3.14159265358979f / 180;

Scheduler& scheduler() {
    return Director::get().scheduler();
}

// Multiplies shares of 255 with rounding: 255 leaves the other value as it is, and 128 times 128
// gives 64.
uint8_t multiply(uint8_t a, uint8_t b) {
    return uint8_t((a * b + 127) / 255);
}

}  // namespace

Node::Node() = default;

Node::~Node() {
    scheduler().nodeDied(this);
    // Children that somebody else keeps live on without a parent.
    for (const Ref<Node>& child : m_children) {
        // Reset before onExit(), so that a handler cannot reach the dying parent through
        // getParent().
        child->m_parent = nullptr;
        if (child->m_running) child->onExit();
        child->markTransformDirty();
        child->spreadDisplayedColor();
        child->spreadPause(false);
    }
}

// Place

void Node::setPosition(Vec2 position) {
    m_position = position;
    markTransformDirty();
}

void Node::setScale(float x, float y) {
    m_scale = {x, y};
    markTransformDirty();
}

void Node::setRotation(float degrees) {
    if (degrees == m_rotation) return;
    m_rotation = degrees;
    m_sine = std::sin(degrees * kRadians);
    m_cosine = std::cos(degrees * kRadians);
    markTransformDirty();
}

void Node::setTurn(float degrees) {
    m_turn = degrees;
    // The turn shows only as a narrower width: 60 degrees halve it, 90 bring it to about zero, and
    // beyond that it is negative, which mirrors the content.
    m_turnWidth = std::cos(degrees * kRadians);
    markTransformDirty();
}

void Node::setAnchorPoint(Vec2 anchor) {
    m_anchor = anchor;
    markTransformDirty();
}

void Node::setContentSize(Size size) {
    if (size == m_size) return;
    m_size = size;
    markTransformDirty();
}

void Node::spreadTransformDirty() {
    m_worldDirty = true;
    // A dirty child is skipped because everything below it is dirty already. This holds as
    // getWorldTransform() cleans the ancestors before the node itself, so no clean node stands
    // below a dirty one.
    for (const Ref<Node>& child : m_children)
        if (!child->m_worldDirty) child->spreadTransformDirty();
}

const Transform& Node::getLocalTransform() const {
    if (!m_localDirty) return m_local;
    float width = m_scale.x * m_turnWidth;
    m_local.a = m_cosine * width;
    m_local.b = -m_sine * width;
    m_local.c = m_sine * m_scale.y;
    m_local.d = m_cosine * m_scale.y;
    float x = m_anchor.x * m_size.width;
    float y = m_anchor.y * m_size.height;
    // Shifts the content so that the anchor lands on the position. With size 100 x 40, anchor
    // (0.5, 0.5), scale 2 and position (200, 100), the lower-left corner comes to (100, 60).
    m_local.tx = m_position.x - m_local.a * x - m_local.c * y;
    m_local.ty = m_position.y - m_local.b * x - m_local.d * y;
    m_localDirty = false;
    return m_local;
}

const Transform& Node::getWorldTransform() const {
    if (!m_worldDirty) return m_world;
    // Climbs until it meets a clean ancestor or the root; each node on the way stores its result.
    m_world = m_parent ? m_parent->getWorldTransform() * getLocalTransform() : getLocalTransform();
    m_worldDirty = false;
    return m_world;
}

Rect Node::getBoundingBox() const {
    const Transform& local = getLocalTransform();
    Size size = getContentSize();
    Vec2 low = local.apply({0, 0});
    Vec2 high = low;
    // All four corners count, because after a rotation any of them may be the outermost. A square
    // of 100 turned by 45 degrees gives a box about 141 wide.
    for (Vec2 corner : {Vec2(size.width, 0), Vec2(0, size.height), Vec2(size.width, size.height)}) {
        Vec2 p = local.apply(corner);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Look

void Node::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    spreadDisplayedColor();
}

void Node::setColor(Color3B color) {
    m_color = color;
    spreadDisplayedColor();
}

void Node::setCascadeOpacity(bool on) {
    if (on == m_cascadeOpacity) return;
    m_cascadeOpacity = on;
    // The children are told directly: spreadDisplayedColor() on this node would stop before them
    // once both switches are off.
    for (size_t i = 0; i < m_children.size(); ++i)
        m_children[i]->spreadDisplayedColor();
}

void Node::setCascadeColor(bool on) {
    if (on == m_cascadeColor) return;
    m_cascadeColor = on;
    for (size_t i = 0; i < m_children.size(); ++i)
        m_children[i]->spreadDisplayedColor();
}

void Node::spreadDisplayedColor() {
    m_displayedOpacity = m_opacity;
    m_displayedColor = m_color;
    // Builds on the parent's displayed value, not its own one, so the parent has to be up to date
    // first. With cascading on, an opacity of 128 below a displayed 128 shows as 64.
    if (m_parent && m_parent->m_cascadeOpacity)
        m_displayedOpacity = multiply(m_opacity, m_parent->m_displayedOpacity);
    if (m_parent && m_parent->m_cascadeColor) {
        Color3B above = m_parent->m_displayedColor;
        m_displayedColor = {multiply(m_color.r, above.r), multiply(m_color.g, above.g),
                            multiply(m_color.b, above.b)};
    }
    onDisplayedColorChanged();
    if (!m_cascadeOpacity && !m_cascadeColor) return;
    // By index, since an override of onDisplayedColorChanged() may change the list, which would
    // break iterators.
    for (size_t i = 0; i < m_children.size(); ++i)
        m_children[i]->spreadDisplayedColor();
}

// Children

void Node::addChild(Node* child, int z) {
    if (!child) {
        log("addChild: no node to add below \"%s\"", m_name.c_str());
        return;
    }
    // Starts with this node, so adding a node to itself is refused as well as adding one of its
    // ancestors. Either would close a ring that the recursive walks never leave.
    for (Node* above = this; above; above = above->m_parent) {
        if (above != child) continue;
        log("addChild: \"%s\" cannot stand below itself", child->m_name.c_str());
        return;
    }
    Ref<Node> added = child;
    // Without clean-up, so actions, schedules and listeners move along to the new parent.
    if (child->m_parent) child->m_parent->removeChild(child, false);
    // Still set when the child is in the middle of detach(), for example if its onExit() adds it
    // elsewhere: the nested removal returns without effect.
    if (child->m_parent) {
        log("addChild: \"%s\" has not left its parent yet", child->m_name.c_str());
        return;
    }
    child->m_parent = this;
    child->m_z = z;
    child->m_arrival = ++m_arrivals;
    // Appending keeps the order unless the last child has a higher z: after 0 and 5, another 5
    // needs no sorting, a 3 does.
    if (!m_children.empty() && m_children.back()->m_z > z) m_childrenDirty = true;
    m_children.push_back(added);
    child->markTransformDirty();
    child->spreadDisplayedColor();
    child->spreadPause(isPaused());
    // Comes last, so that onEnter() finds parent, colour and pause in place.
    if (m_running) child->onEnter();
}

void Node::addChild(Node* child, int z, int tag) {
    // Set before the node is added, so that its onEnter() can already see it.
    if (child) child->m_tag = tag;
    addChild(child, z);
}

void Node::addChild(Node* child, int z, const std::string& name) {
    if (child) child->m_name = name;
    addChild(child, z);
}

void Node::setLocalZ(int z) {
    if (z == m_z) return;
    m_z = z;
    // Sorting waits for the next getChildren() or visit(), so many changes cost one sort.
    if (m_parent) m_parent->m_childrenDirty = true;
}

void Node::sortChildren() {
    m_childrenDirty = false;
    auto isBefore = [](const Ref<Node>& a, const Ref<Node>& b) {
        // std::sort does not keep the order of equals, so the arrival number decides between them.
        // It survives a change of z: a child that returns to its old z also returns to its old
        // place.
        return a->m_z != b->m_z ? a->m_z < b->m_z : a->m_arrival < b->m_arrival;
    };
    if (!std::is_sorted(m_children.begin(), m_children.end(), isBefore))
        std::sort(m_children.begin(), m_children.end(), isBefore);
}

const std::vector<Ref<Node>>& Node::getChildren() {
    if (m_childrenDirty) sortChildren();
    return m_children;
}

Node* Node::getChildByName(const std::string& name) {
    for (const Ref<Node>& child : getChildren())
        if (child->m_name == name) return child;
    return nullptr;
}

Node* Node::getChildByTag(int tag) {
    for (const Ref<Node>& child : getChildren())
        if (child->m_tag == tag) return child;
    return nullptr;
}

void Node::removeFromParent(bool cleanup) {
    if (m_parent) m_parent->removeChild(this, cleanup);
}

void Node::removeChild(Node* child, bool cleanup) {
    if (child && child->m_parent == this) detach(child, cleanup);
}

void Node::removeChildByTag(int tag, bool cleanup) {
    if (Node* child = getChildByTag(tag)) removeChild(child, cleanup);
}

void Node::removeChildByName(const std::string& name, bool cleanup) {
    if (Node* child = getChildByName(name)) removeChild(child, cleanup);
}

void Node::removeAllChildren(bool cleanup) {
    std::vector<Ref<Node>> children = getChildren();
    // Cleared before the callbacks run, so they see an empty list, and what they add in the
    // meantime stays.
    m_children.clear();
    // One that leaves may take others along, or give them a new parent.
    for (const Ref<Node>& child : children)
        if (child->m_parent == this) detach(child, cleanup);
}

void Node::detach(Node* child, bool cleanup) {
    // onExit() or cleanup() below may ask for the same removal again; the one under way finishes
    // it.
    if (child->m_leaving) return;
    // Whoever called this may be the child itself, far up the call stack, with nobody else to hold it.
    keepUntilFrameEnd(child);
    auto place = std::find(m_children.begin(), m_children.end(), child);
    // Not found when removeAllChildren() has cleared the list beforehand.
    if (place != m_children.end()) m_children.erase(place);
    // The child is out of the list by now but keeps its parent until both callbacks are done, so
    // they can still use getParent().
    child->m_leaving = true;
    if (child->m_running) child->onExit();
    if (cleanup) child->cleanup();
    child->m_leaving = false;
    child->m_parent = nullptr;
    child->markTransformDirty();
    child->spreadDisplayedColor();
    child->spreadPause(false);
}

// Life

void Node::onEnter() {
    m_running = true;
    // A copy, because handlers may add, remove or move nodes; its Refs keep them alive for the
    // loop. The conditions are asked anew for each child: one may have left, have entered through
    // addChild() already, or have taken this whole node off the screen.
    std::vector<Ref<Node>> children = getChildren();
    for (const Ref<Node>& child : children)
        if (m_running && child->m_parent == this && !child->m_running) child->onEnter();
}

void Node::onExit() {
    // Cleared first, so that a child added by a handler during the exit does not enter.
    m_running = false;
    std::vector<Ref<Node>> children = getChildren();
    for (const Ref<Node>& child : children)
        if (child->m_parent == this && child->m_running) child->onExit();
}

// Does not depend on m_running: nodes off the screen also lose what was waiting in them.
void Node::cleanup() {
    stopAllActions();
    unscheduleAll();
    removeAllTouchListeners();
    std::vector<Ref<Node>> children = getChildren();
    for (const Ref<Node>& child : children)
        child->cleanup();
}

// Time

Action* Node::runAction(Action* action) {
    if (!action) {
        log("runAction: no action for \"%s\"", m_name.c_str());
        return nullptr;
    }
    scheduler().runAction(this, action);
    return action;
}

void Node::stopAction(Action* action) {
    scheduler().stopAction(this, action);
}

// Actions may run others when they stop, and hold the last reference to this node: first the list, then they.
void Node::stopActions(bool all, int tag) {
    // Stopping changes the linked list, so the matches are collected first, and the Refs keep them
    // valid until their turn. The tag is ignored when `all` is set.
    std::vector<Ref<Action>> ending;
    for (Action* action = m_actions; action; action = action->m_next)
        if (all || action->getTag() == tag) ending.emplace_back(action);
    for (const Ref<Action>& action : ending)
        scheduler().stopAction(this, action);
}

void Node::stopActionByTag(int tag) {
    stopActions(false, tag);
}

void Node::stopAllActions() {
    stopActions(true, 0);
}

Action* Node::getActionByTag(int tag) const {
    for (Action* action = m_actions; action; action = action->m_next)
        if (action->getTag() == tag) return action;
    return nullptr;
}

int Node::getNumberOfRunningActions() const {
    int count = 0;
    for (Action* action = m_actions; action; action = action->m_next)
        ++count;
    return count;
}

void Node::schedule(const std::string& key, std::function<void(float)> function, float interval, int repeat,
                    float delay) {
    scheduler().schedule(this, key, std::move(function), interval, repeat, delay);
}

void Node::scheduleOnce(const std::string& key, std::function<void(float)> function, float delay) {
    // A repeat of 0 means a single call, made after the delay.
    scheduler().schedule(this, key, std::move(function), 0, 0, delay);
}

void Node::unschedule(const std::string& key) {
    scheduler().unschedule(this, key);
}

bool Node::isScheduled(const std::string& key) const {
    return scheduler().isScheduled(this, key);
}

void Node::unscheduleAll() {
    // The update() call is registered apart from the keyed functions, so both have to be ended.
    unscheduleUpdate();
    scheduler().unscheduleAll(this);
}

void Node::scheduleUpdate() {
    scheduler().setUpdates(this, true);
}

void Node::unscheduleUpdate() {
    scheduler().setUpdates(this, false);
}

void Node::pause() {
    m_paused = true;
    // Passes on the unchanged state from above; only this node's own part of isPaused() is new.
    spreadPause(m_pausedAbove);
}

void Node::resume() {
    m_paused = false;
    // Clears the own pause of every node below. If an ancestor of this node is still paused,
    // m_pausedAbove stays true and time keeps standing still.
    for (const Ref<Node>& child : m_children)
        child->resume();
    spreadPause(m_pausedAbove);
}

void Node::spreadPause(bool above) {
    m_pausedAbove = above;
    // A child that already has the right value is skipped, as its subtree was brought in line when
    // it got that value.
    for (const Ref<Node>& child : m_children)
        if (child->m_pausedAbove != isPaused()) child->spreadPause(isPaused());
}

// Touches

void Node::addTouchListener(TouchListener* listener) {
    if (listener) m_touchListeners.emplace_back(listener);
}

void Node::removeTouchListener(TouchListener* listener) {
    auto place = std::find(m_touchListeners.begin(), m_touchListeners.end(), listener);
    if (place != m_touchListeners.end()) m_touchListeners.erase(place);
}

void Node::removeAllTouchListeners() {
    m_touchListeners.clear();
}

bool Node::hasTouchListener(const TouchListener* listener) const {
    return std::find(m_touchListeners.begin(), m_touchListeners.end(), listener) != m_touchListeners.end();
}

void Node::setTouchListenersEnabled(bool enabled) {
    for (const Ref<TouchListener>& listener : m_touchListeners)
        listener->enabled = enabled;
}

Node::TouchAnswer Node::onTouchBegan(const Touch& touch) {
    if (m_touchListeners.empty()) return TouchAnswer::Ignore;
    TouchAnswer answer = TouchAnswer::Ignore;
    // A copy, since began() may add or remove listeners.
    std::vector<Ref<TouchListener>> listeners = m_touchListeners;
    for (const Ref<TouchListener>& listener : listeners) {
        if (!listener->enabled) continue;
        bool all = bool(listener->all);
        // Listeners with `all` take every finger without being asked; the others decide by what
        // began() returns.
        if (!all && !listener->began(touch)) continue;
        // Remembers the claim: onTouch() passes on only fingers that are noted here.
        listener->m_fingers.insert(touch.finger);
        if (all) Director::get().touches().gather(this, listener, TouchPhase::Began, touch);
        answer = TouchAnswer::Claim;
        // Ends the loop, so later listeners of this same node do not hear of the finger either.
        if (!all && listener->swallow) return TouchAnswer::ClaimAndSwallow;
    }
    return answer;
}

void Node::onTouch(TouchPhase phase, const Touch& touch) {
    std::vector<Ref<TouchListener>> listeners = m_touchListeners;
    for (const Ref<TouchListener>& listener : listeners) {
        if (!listener->m_fingers.count(touch.finger)) continue;
        if (!hasTouchListener(listener)) continue;  // removed by a call before this one
        // Forgotten before the callbacks, and for disabled listeners too. Otherwise a finger
        // lifted while the listener was disabled would still count as claimed once it is enabled
        // again.
        if (phase != TouchPhase::Moved) listener->m_fingers.erase(touch.finger);
        if (!listener->enabled) continue;
        if (listener->all) {
            Director::get().touches().gather(this, listener, phase, touch);
            continue;
        }
        if (phase == TouchPhase::Moved) listener->moved(touch);
        if (phase == TouchPhase::Ended) listener->ended(touch);
        if (phase == TouchPhase::Cancelled) listener->cancelled(touch);
    }
}

// Drawing

void Node::visit(Renderer& renderer) {
    // Hides everything below as well, since children are drawn only from here.
    if (!m_visible) return;
    if (m_childrenDirty) sortChildren();
    // By index: drawing may change the list, for instance where a view lays out its rows.
    size_t i = 0;
    // The index carries on in the second loop: children with z -1, 0 and 2 give the order -1, the
    // node itself, 0, 2.
    for (; i < m_children.size() && m_children[i]->m_z < 0; ++i)
        m_children[i]->visit(renderer);
    draw(renderer);
    for (; i < m_children.size(); ++i)
        m_children[i]->visit(renderer);
}

}  // namespace engine
