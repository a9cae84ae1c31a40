#include "base/Thread.h"

#include <chrono>

namespace vestra_win {

IThread::~IThread() {
    wait_thread_close();
}

bool IThread::create_thread() {
    if (m_running) return false;
    wait_thread_close();
    m_running = true;
    m_joinable = pthread_create(&m_thread, nullptr, &IThread::enter, this) == 0;
    if (!m_joinable) m_running = false;
    return m_joinable;
}

void IThread::wait_thread_close() {
    if (!m_joinable) return;
    pthread_join(m_thread, nullptr);
    m_joinable = false;
}

void IThread::close_thread_handle() {
    pthread_exit(nullptr);
}

void* IThread::enter(void* object) {
    // Also reached when run() ends its thread by close_thread_handle.
    struct Leave {
        std::atomic<bool>& running;
        ~Leave() { running = false; }
    };
    auto* thread = static_cast<IThread*>(object);
    Leave leave{thread->m_running};
    thread->run();
    return nullptr;
}

void Event::set_event_signal() {
    std::lock_guard<std::mutex> guard(m_mutex);
    m_signalled = true;
    m_condition.notify_one();
}

bool Event::wait_for_event_signal(int milliseconds) {
    std::unique_lock<std::mutex> guard(m_mutex);
    if (!m_condition.wait_for(guard, std::chrono::milliseconds(milliseconds), [this] { return m_signalled; }))
        return false;
    m_signalled = false;
    return true;
}

}  // namespace vestra_win
