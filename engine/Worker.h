#pragma once

#include <functional>
#include <memory>

namespace engine {

// Does jobs one after the other on a thread of its own, which lives only while there are some. Jobs share
// nothing with others that is not guarded, and may outlive the worker; the program ends when they are done.
class Worker {
public:
    Worker();
    void add(std::function<void()> job);
    void finish();  // returns when everything is done

private:
    struct State;
    struct All;
    std::shared_ptr<State> m_state;
};

}  // namespace engine
