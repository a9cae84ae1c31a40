/*
 * Keeps lists of functions under names and calls a name's list directly inside post(), on the
 * caller's stack. While a post runs, removal just marks observers as gone, so the running loop's
 * indexes stay right; the marked ones are taken out when it ends. Outside a post they go at once.
 */
#include "engine/Notifications.h"

#include <algorithm>

namespace engine {

Notifications& Notifications::get() {
    static auto* notifications = new Notifications;  // observers may end after the program's main part
    return *notifications;
}

void Notifications::observe(const void* owner, const std::string& name, std::function<void()> function) {
    m_observers[name].push_back(std::make_shared<Observer>(Observer{owner, std::move(function)}));
}

void Notifications::remove(const void* owner, const std::string& name) {
    auto found = m_observers.find(name);
    if (found != m_observers.end()) end(owner, found->second);
}

void Notifications::removeAll(const void* owner) {
    for (auto& entry : m_observers)
        end(owner, entry.second);
}

void Notifications::end(const void* owner, Observers& observers) {
    for (const std::shared_ptr<Observer>& observer : observers)
        if (observer->owner == owner) observer->gone = true;
    if (m_posts == 0)
        sweep(observers);
    else
        m_stale = true;
}

void Notifications::sweep(Observers& observers) {
    // What a function holds may remove more observers when it goes: not while the list is being changed.
    Observers gone;
    auto keep = std::stable_partition(observers.begin(), observers.end(),
                                      [](const std::shared_ptr<Observer>& o) { return !o->gone; });
    gone.assign(std::make_move_iterator(keep), std::make_move_iterator(observers.end()));
    observers.erase(keep, observers.end());
}

void Notifications::post(const std::string& name) {
    auto found = m_observers.find(name);
    if (found == m_observers.end()) return;
    // The reference holds even if a function observes a new name: std::map does not move its
    // entries, and none is erased.
    Observers& observers = found->second;
    ++m_posts;
    // Those who come during the post are not meant.
    for (size_t i = 0, count = observers.size(); i < count; ++i) {
        std::shared_ptr<Observer> observer = observers[i];
        if (!observer->gone) observer->function();
    }
    // With a post inside a post, m_posts falls from 2 to 1 here, and the inner one leaves the
    // sweep to the outer, whose loop still counts on its indexes.
    if (--m_posts > 0 || !m_stale) return;
    m_stale = false;
    for (auto& entry : m_observers)
        sweep(entry.second);
}

}  // namespace engine
