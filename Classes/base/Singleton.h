#pragma once

namespace vestra_win {

// Base of every system and manager: its one object announces itself in m_pMySelf when it is constructed and
// takes the announcement back when it is destroyed. Whoever made the object owns it.
//     class EventSystem : public vestra_win::Singleton<EventSystem>
//     EventSystem::m_pMySelf->PushEvent(...)
template <class T>
class Singleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    static inline T* m_pMySelf = nullptr;

protected:
    // The rest of T is still to be constructed: the sanitizer would take the cast for a mistake.
    __attribute__((no_sanitize("vptr"))) Singleton() { m_pMySelf = static_cast<T*>(this); }

    // A second object made meanwhile stays announced.
    __attribute__((no_sanitize("vptr"))) ~Singleton() {
        if (m_pMySelf == static_cast<T*>(this)) m_pMySelf = nullptr;
    }
};

}  // namespace vestra_win
