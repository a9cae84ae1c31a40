#include "engine/Input.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/View.h"

namespace engine {

// Touches

void TouchDispatcher::collect(Node* node, Vec2 position, std::vector<Ref<Node>>& found) {
    if (!node->isVisible()) return;
    bool throughIt = node->letsTouchThrough(position);
    const std::vector<Ref<Node>>& children = node->getChildren();
    size_t i = 0;
    for (; i < children.size() && children[i]->getLocalZ() < 0; ++i)
        if (throughIt) collect(children[i], position, found);
    found.emplace_back(node);
    for (; i < children.size(); ++i)
        if (throughIt) collect(children[i], position, found);
}

void TouchDispatcher::began(int finger, Vec2 position) {
    cancelled(finger);  // in case its end got lost
    TextReceiver* writing = Keyboard::get().focused();
    if (writing && !writing->keepsFocusAt(position)) Keyboard::get().focus(nullptr);
    Node* scene = Director::get().getScene();
    if (!scene) return;
    Touch touch{finger, position, position, position};
    m_held[finger].touch = touch;

    std::vector<Ref<Node>> found;  // in drawing order
    collect(scene, position, found);
    for (size_t i = found.size(); i-- > 0;) {
        Node* node = found[i];
        if (!node->isRunning()) continue;  // removed by one of the calls before
        Node::TouchAnswer answer = node->onTouchBegan(touch);
        if (answer == Node::TouchAnswer::Ignore) continue;
        auto held = m_held.find(finger);
        if (held == m_held.end()) return;
        held->second.owners.emplace_back(node);
        if (answer == Node::TouchAnswer::ClaimAndSwallow) return;
    }
}

void TouchDispatcher::moved(int finger, Vec2 position) {
    auto held = m_held.find(finger);
    if (held == m_held.end()) return;
    Touch& touch = held->second.touch;
    touch.previous = touch.position;
    touch.position = position;
    const Touch now = touch;
    const std::vector<Weak<Node>> owners = held->second.owners;
    for (const Weak<Node>& owner : owners) {
        Ref<Node> node = owner.get();
        if (node && node->isRunning() && holds(finger, node)) node->onTouch(TouchPhase::Moved, now);
    }
}

void TouchDispatcher::ended(int finger, Vec2 position) {
    auto held = m_held.find(finger);
    if (held == m_held.end()) return;
    held->second.touch.previous = held->second.touch.position;
    held->second.touch.position = position;
    finish(finger, TouchPhase::Ended);
}

void TouchDispatcher::cancelled(int finger) {
    finish(finger, TouchPhase::Cancelled);
}

void TouchDispatcher::cancelAll() {
    while (!m_held.empty())
        cancelled(m_held.begin()->first);
}

void TouchDispatcher::finish(int finger, TouchPhase phase) {
    auto found = m_held.find(finger);
    if (found == m_held.end()) return;
    const Held held = found->second;
    m_held.erase(found);
    for (const Weak<Node>& owner : held.owners) {
        Ref<Node> node = owner.get();
        if (node && node->isRunning()) node->onTouch(phase, held.touch);
    }
}

bool TouchDispatcher::release(Held& held, const Node* node) {
    auto owner = std::find_if(held.owners.begin(), held.owners.end(),
                              [&](const Weak<Node>& o) { return o.get() == node; });
    if (owner == held.owners.end()) return false;
    held.owners.erase(owner);
    return true;
}

void TouchDispatcher::handOver(int finger, Node* from, Node* to) {
    auto found = m_held.find(finger);
    if (found == m_held.end()) return;
    Held& held = found->second;
    const Touch touch = held.touch;
    if (to && !holds(finger, to)) held.owners.emplace_back(to);
    if (!from || from == to || !release(held, from)) return;
    Ref<Node> kept = from;
    from->onTouch(TouchPhase::Cancelled, touch);
}

bool TouchDispatcher::holds(int finger, const Node* node) const {
    auto held = m_held.find(finger);
    if (held == m_held.end()) return false;
    for (const Weak<Node>& owner : held->second.owners)
        if (owner.get() == node) return true;
    return false;
}

bool TouchDispatcher::reaches(const Node* node, Vec2 position) const {
    if (!node->isVisible()) return false;
    for (const Node* above = node->getParent(); above; above = above->getParent())
        if (!above->isVisible() || !above->letsTouchThrough(position)) return false;
    return true;
}

void TouchDispatcher::gather(Node* node, TouchListener* listener, TouchPhase phase, const Touch& touch) {
    // Joins the listener's last entry unless something else happened to one of the fingers in between.
    for (size_t i = m_gathered.size(); i-- > 0;) {
        Gathered& last = m_gathered[i];
        if (last.listener != listener) continue;
        if (last.phase != phase) break;
        for (Touch& known : last.touches) {
            if (known.finger != touch.finger) continue;
            known.position = touch.position;
            return;
        }
        last.touches.push_back(touch);
        return;
    }
    m_gathered.push_back({node, listener, phase, {touch}});
}

void TouchDispatcher::deliverGathered() {
    std::vector<Gathered> gathered;
    gathered.swap(m_gathered);
    for (const Gathered& entry : gathered) {
        Ref<Node> node = entry.node.get();
        if (node && node->isRunning() && node->hasTouchListener(entry.listener) && entry.listener->enabled)
            entry.listener->all(entry.phase, entry.touches);
    }
}

// Keys and text

KeyListener* KeyListener::create(std::function<void(Key)> pressed) {
    return make<KeyListener>(std::move(pressed));
}

bool KeyListener::init(std::function<void(Key)> function) {
    pressed = std::move(function);
    return true;
}

TextReceiver::~TextReceiver() {
    if (Keyboard::get().focused() == this) Keyboard::get().focus(nullptr);
}

Keyboard& Keyboard::get() {
    static auto* keyboard = new Keyboard;  // receivers may end after the program's main part
    return *keyboard;
}

void Keyboard::addListener(KeyListener* listener, int priority) {
    if (!listener) return;
    auto place = std::upper_bound(m_listeners.begin(), m_listeners.end(), priority,
                                  [](int value, const auto& entry) { return value < entry.first; });
    m_listeners.emplace(place, priority, listener);
}

void Keyboard::removeListener(KeyListener* listener) {
    auto place = std::find_if(m_listeners.begin(), m_listeners.end(),
                              [&](const auto& entry) { return entry.second == listener; });
    if (place != m_listeners.end()) m_listeners.erase(place);
}

void Keyboard::focus(TextReceiver* receiver) {
    View* view = Director::get().getView();
    if (receiver == m_focused) {
        if (receiver && view) view->showKeyboard(receiver->getTextPlace());
        return;
    }
    TextReceiver* before = std::exchange(m_focused, receiver);
    if (view) {
        if (receiver)
            view->startTextInput(receiver->getTextPlace());
        else
            view->stopTextInput();
    }
    if (before) before->onTextFocusLost();
}

void Keyboard::key(Key key) {
    if (m_focused) {
        if (key == Key::Back)
            focus(nullptr);
        else
            m_focused->onTextKey(key);
        return;
    }
    const std::vector<std::pair<int, Ref<KeyListener>>> listeners = m_listeners;
    for (const auto& entry : listeners) {
        if (std::find(m_listeners.begin(), m_listeners.end(), entry) == m_listeners.end()) continue;
        entry.second->pressed(key);
    }
}

void Keyboard::text(const std::string& utf8) {
    if (m_focused) m_focused->onTextInput(utf8);
}

}  // namespace engine
