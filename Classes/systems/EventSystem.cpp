/*
 * Keeps a list of handlers for each event id and calls them when the event is pushed. Registering
 * and unregistering put a changed copy in place of the list, while a push walks the list it
 * started with; handlers may therefore add or remove handlers and push further events. Old and new
 * lists share the registrations, so the `removed` mark reaches a walk that is already under way.
 * Tick sends the queued events through the same PushEvent.
 */
#include "systems/EventSystem.h"

#include "systems/LoggerSystem.h"

bool EventSystem::Init() {
    LoggerSystem::LogInfo("Init EventSystem Success\n");
    return true;
}

void EventSystem::Tick() {
    while (!m_delayed.empty()) {
        // Taken out of the queue before delivery, since a handler may queue more. The loop ends
        // only when the queue is empty, so a handler that queues its own event again each time
        // would keep it from ending.
        DelayedEvent event = std::move(m_delayed.front());
        m_delayed.pop_front();
        PushEvent(event.id, event.params);
    }
}

void EventSystem::Destroy() {
    // The marks stop a walk during which Destroy is called: it holds its list by itself and would
    // go on calling after the map is cleared.
    for (auto& [id, handlers] : m_handlers) {
        for (auto& registration : *handlers)
            registration->removed = true;
    }
    m_handlers.clear();
    LoggerSystem::LogInfo("Destroy EventSystem Success\n");
}

void EventSystem::RegisterEventHandler(int id, EventHandler handler, const std::string& tag) {
    if (!handler) return;
    auto& handlers = m_handlers[id];
    // An id without an entry has just got a null pointer from the map, hence the choice.
    auto changed = handlers ? std::make_shared<Registrations>(*handlers) : std::make_shared<Registrations>();
    changed->push_back(std::make_shared<Registration>(Registration{handler, tag}));
    handlers = std::move(changed);
}

void EventSystem::UnRegisterEventHandler(int id, EventHandler handler) {
    auto entry = m_handlers.find(id);
    if (entry == m_handlers.end()) return;
    auto changed = std::make_shared<Registrations>(*entry->second);
    auto found = std::find_if(changed->begin(), changed->end(), [handler](const auto& registration) {
        return registration->handler == handler;
    });
    if (found == changed->end()) return;
    (*found)->removed = true;
    changed->erase(found);
    entry->second = std::move(changed);
}

void EventSystem::PushEvent(int id, const EventParams& params) {
    auto entry = m_handlers.find(id);
    if (entry == m_handlers.end() || entry->second->empty()) {
        if (m_unheard.insert(id).second) LoggerSystem::LogWaring("Nobody hears the event %d\n", id);
        return;
    }
    // This reference keeps the list alive when a handler causes the map's entry to be replaced.
    std::shared_ptr<Registrations> handlers = entry->second;
    for (const auto& registration : *handlers) {
        if (registration->removed) continue;
        EventParams own = params;
        registration->handler(id, registration->tag, own);
    }
}

void EventSystem::PushEvent2(int id, const EventParams& params) {
    m_delayed.push_back({id, params});
}

std::string _to_event_param_(bool value) {
    return value ? "1" : "0";
}
std::string _to_event_param_(char value) {
    return std::string(1, value);
}
// Travels as a character, not as a number: 65 becomes "A".
std::string _to_event_param_(unsigned char value) {
    return std::string(1, char(value));
}
std::string _to_event_param_(int value) {
    return std::to_string(value);
}
std::string _to_event_param_(unsigned short value) {
    return std::to_string(value);
}
std::string _to_event_param_(unsigned int value) {
    return std::to_string(value);
}
std::string _to_event_param_(long value) {
    return std::to_string(value);
}
std::string _to_event_param_(unsigned long value) {
    return std::to_string(value);
}
std::string _to_event_param_(long long value) {
    return std::to_string(value);
}
std::string _to_event_param_(unsigned long long value) {
    return std::to_string(value);
}
std::string _to_event_param_(double value) {
    return std::to_string(value);
}
// Without this overload a C string would turn into a bool, which the language prefers to building
// a std::string, and travel as "1".
std::string _to_event_param_(const char* value) {
    return value ? value : "";
}
std::string _to_event_param_(const std::string& value) {
    return value;
}
