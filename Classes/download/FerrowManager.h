#pragma once

#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <vector>

#include "download/IFerrowManager.h"

namespace ferrow {

class Worker;

struct Settings {
    std::string documentDir;
    bool debug = false;
    bool resume = true;
    bool followRedirects = true;
};

// Starts a worker for each task and hands its results to whoever was the callback handler at that moment.
class FerrowManager : public IFerrowManager {
public:
    FerrowManager();
    ~FerrowManager() override;

    void SetDocumentDir(const std::string& folder) override { m_settings.documentDir = folder; }
    std::string GetDocumentDir() const override { return m_settings.documentDir; }
    void SetAppendDownLoadZip(bool resume) override { m_settings.resume = resume; }
    bool IsAppendDownLoadZip() const override { return m_settings.resume; }
    void SetDebug(bool debug) override { m_settings.debug = debug; }
    bool IsDebug() const override { return m_settings.debug; }
    void SetLocation(bool follow) override { m_settings.followRedirects = follow; }
    bool IsLocation() const override { return m_settings.followRedirects; }
    void SetCallbackHandler(IFerrowCallbackHandler* handler) override { m_handler = handler; }
    IFerrowCallbackHandler* GetCallbackHandler() const override { return m_handler; }
    const Settings& settings() const { return m_settings; }

    int DownLoadURLFile(int tag, const std::string& url) override;
    int DownLoadZipFile(const std::string& url, const std::string& md5) override;
    int VerifyFileList(const std::map<std::string, std::string>& md5ByPath) override;

    void Init() override {}  // workers are made when there is work
    void Tick() override;
    void destroy() override;

    // For workers, from their threads: `deliver` runs in the next Tick.
    void PushEvent(const Worker* source, std::function<void(IFerrowCallbackHandler&)> deliver);

    // The handler is being destroyed.
    void ForgetHandler(const IFerrowCallbackHandler* handler);

private:
    struct Event {
        const Worker* source;
        std::function<void(IFerrowCallbackHandler&)> deliver;
    };

    int start(std::unique_ptr<Worker> worker);

    Settings m_settings;
    IFerrowCallbackHandler* m_handler = nullptr;

    std::list<std::unique_ptr<Worker>> m_workers;  // deleted by Tick when they are done
    std::vector<Event> m_events;                   // guarded by m_mutex
    std::mutex m_mutex;
};

}  // namespace ferrow
