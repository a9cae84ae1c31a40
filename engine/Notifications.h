#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Posts names to whoever observes them, at once. Cheap enough for one post per changed property. Observers
// may come and go during a post.
class Notifications {
public:
    static Notifications& get();

    // `owner` names the observer for remove(); it is only compared.
    void observe(const void* owner, const std::string& name, std::function<void()> function);
    void remove(const void* owner, const std::string& name);
    void removeAll(const void* owner);
    void post(const std::string& name);

private:
    struct Observer {
        const void* owner;
        std::function<void()> function;
        bool gone = false;
    };
    using Observers = std::vector<std::shared_ptr<Observer>>;
    void end(const void* owner, Observers& observers);
    static void sweep(Observers& observers);

    std::map<std::string, Observers> m_observers;
    int m_posts = 0;  // under way: lists keep their order and length
    bool m_stale = false;
};

}  // namespace engine
