#pragma once

#include <functional>
#include <map>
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
    std::map<std::string, std::vector<std::shared_ptr<Observer>>> m_observers;
};

}  // namespace engine
