#pragma once

#include <atomic>
#include <string>

#include "base/Thread.h"
#include "download/FerrowManager.h"

namespace ferrow {

// One task on a thread of its own. It tells its results to whoever was the callback handler when it was made,
// the last of them exactly once, and works with the settings of that moment.
class Worker : public vestra_win::IThread {
public:
    explicit Worker(FerrowManager& manager)
        : m_manager(manager), m_receiver(manager.GetCallbackHandler()), m_settings(manager.settings()) {}

    // For the main thread. Null once nobody wants to hear of the task any more.
    IFerrowCallbackHandler* receiver() const { return m_receiver; }
    void dismiss() {
        m_receiver = nullptr;
        post_close_message();
    }
    bool isDone() const { return m_done; }

    void post_close_message() override { m_stopped = true; }
    void run() final {
        work();
        m_done = true;  // after the last result
    }

protected:
    virtual void work() = 0;

    const Settings& settings() const { return m_settings; }

    // Dismissed: leave soon, whatever is still undone.
    bool isStopped() const { return m_stopped; }

    // Calls the receiver's operation on the main thread.
    template <class... Parameters, class... Values>
    void tell(void (IFerrowCallbackHandler::*operation)(Parameters...), Values... values) {
        m_manager.PushEvent(this,
                            [=](IFerrowCallbackHandler& receiver) { (receiver.*operation)(values...); });
    }

    // The file's MD5; empty when it cannot be read or holds nothing, and when the task was dismissed.
    std::string digestOf(const std::string& path) const;
    // Whether it is this one, in upper or lower case.
    static bool isDigest(const std::string& digest, const std::string& md5);
    bool hasDigest(const std::string& path, const std::string& md5) const {
        return isDigest(digestOf(path), md5);
    }

private:
    FerrowManager& m_manager;
    IFerrowCallbackHandler* m_receiver;
    const Settings m_settings;
    std::atomic<bool> m_stopped{false};
    std::atomic<bool> m_done{false};
};

}  // namespace ferrow
