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

    void finish() {
        std::unique_lock<std::mutex> guard(mutex);
        done.wait(guard, [this] { return !isWorking; });
        join();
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

// The program's end would take away what threads use while they still work. Never destroyed, like some
// workers.
struct Worker::All {
    std::mutex mutex;
    std::vector<std::weak_ptr<State>> states;

    static All& get() {
        static All* all = [] {
            std::atexit([] { get().finish(); });
            return new All;
        }();
        return *all;
    }
    void add(const std::shared_ptr<State>& state) {
        std::lock_guard<std::mutex> guard(mutex);
        states.push_back(state);
    }
    void finish() {
        std::lock_guard<std::mutex> guard(mutex);
        for (const std::weak_ptr<State>& each : states)
            if (std::shared_ptr<State> state = each.lock()) state->finish();
    }
};

Worker::Worker() : m_state(std::make_shared<State>()) {
    All::get().add(m_state);
}

void Worker::add(std::function<void()> job) {
    std::lock_guard<std::mutex> guard(m_state->mutex);
    m_state->jobs.push_back(std::move(job));
    if (std::exchange(m_state->isWorking, true)) return;
    m_state->join();  // the last one
    m_state->thread = std::thread([state = m_state] { state->work(); });
}

void Worker::finish() {
    m_state->finish();
}

}  // namespace engine
