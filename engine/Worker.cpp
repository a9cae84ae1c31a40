#include "engine/Worker.h"

#include <SDL.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

struct Worker::State {
    std::mutex mutex;
    std::condition_variable done;
    std::deque<std::function<void()>> jobs;
    std::thread thread;
    bool isWorking = false;

    // The thread may be the last one to hold this.
    ~State() {
        if (thread.get_id() == std::this_thread::get_id())
            thread.detach();
        else
            join();
    }
    // Only when there is nothing left to do. A thread that is still on its way out could be caught by the
    // program's end.
    void join() {
        if (thread.joinable()) thread.join();
    }

    void work() {
        std::unique_lock<std::mutex> guard(mutex);
        while (!jobs.empty()) {
            std::function<void()> job = std::move(jobs.front());
            jobs.pop_front();
            guard.unlock();
            job();
            job = nullptr;
            guard.lock();
        }
        SDL_TLSCleanup();  // its messages for this thread
        isWorking = false;
        done.notify_all();
    }
};

Worker::Worker() : m_state(std::make_shared<State>()) {}

void Worker::add(std::function<void()> job) {
    std::lock_guard<std::mutex> guard(m_state->mutex);
    m_state->jobs.push_back(std::move(job));
    if (std::exchange(m_state->isWorking, true)) return;
    m_state->join();  // the last one
    m_state->thread = std::thread([state = m_state] { state->work(); });
}

void Worker::finish() {
    std::unique_lock<std::mutex> guard(m_state->mutex);
    m_state->done.wait(guard, [this] { return !m_state->isWorking; });
    m_state->join();
}

}  // namespace engine
