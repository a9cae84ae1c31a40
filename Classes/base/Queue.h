#pragma once

#include <list>
#include <mutex>

namespace vestra_win {

// Lock policies of Queue.
struct EmptyLock {
    void lock() {}
    void unlock() {}
};

// First in, first out, over pointers that it does not own. Its cells are used again: a queue that has once
// been this long takes no more memory.
template <class Lock, class T>
class Queue {
public:
    void push(T* element) {
        std::lock_guard<Lock> guard(m_lock);
        if (m_spare.empty()) m_spare.push_back(nullptr);
        m_spare.front() = element;
        m_elements.splice(m_elements.end(), m_spare, m_spare.begin());
    }

    // The oldest element, null when there is none.
    T* pop() {
        std::lock_guard<Lock> guard(m_lock);
        if (m_elements.empty()) return nullptr;
        T* element = m_elements.front();
        m_spare.splice(m_spare.end(), m_elements, m_elements.begin());
        return element;
    }

    unsigned int size() {
        std::lock_guard<Lock> guard(m_lock);
        return static_cast<unsigned int>(m_elements.size());
    }

private:
    Lock m_lock;
    std::list<T*> m_elements;
    std::list<T*> m_spare;
};

}  // namespace vestra_win
