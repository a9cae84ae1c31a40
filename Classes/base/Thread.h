#pragma once

#include <pthread.h>

#include <atomic>
#include <condition_variable>
#include <mutex>

namespace vestra_win {

// A worker: the subclass holds its inputs, run() does the work and reports through a queue or a guarded
// field. Who owns the object asks it to stop with post_close_message and calls wait_thread_close before
// deleting it.
class IThread {
public:
    IThread() = default;
    IThread(const IThread&) = delete;
    IThread& operator=(const IThread&) = delete;
    virtual ~IThread();

    virtual void run() = 0;
    virtual void post_close_message() = 0;

    // False when the system gives no thread, or while an earlier one of this object is still at work.
    bool create_thread();
    void wait_thread_close();

    // Agreed with callers elsewhere
    pthread_t get_thread_handle() const { return m_thread; }
    static void close_thread_handle();  // ends the calling thread at once

private:
    static void* enter(void* object);

    pthread_t m_thread{};
    bool m_joinable = false;
    std::atomic<bool> m_running{false};
};

// Agreed with callers elsewhere

// A signal between threads. One given before anybody waits is kept for the next who does.
class Event {
public:
    void set_event_signal();

    // True when signalled, false when the milliseconds have passed.
    bool wait_for_event_signal(int milliseconds);

private:
    std::mutex m_mutex;
    std::condition_variable m_condition;
    bool m_signalled = false;
};

}  // namespace vestra_win
