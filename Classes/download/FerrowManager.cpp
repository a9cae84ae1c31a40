#include "download/FerrowManager.h"

#include <curl/curl.h>

#include "download/URLLoader.h"
#include "download/VerifyThread.h"
#include "download/ZipLoader.h"

namespace ferrow {

namespace {
FerrowManager* theManager = nullptr;
}

IFerrowManager* CreateFerrowManager() {
    if (!theManager) theManager = new FerrowManager;
    return theManager;
}

void DestroyFerrowManager() {
    delete theManager;
    theManager = nullptr;
}

IFerrowCallbackHandler::~IFerrowCallbackHandler() {
    if (theManager) theManager->ForgetHandler(this);
}

FerrowManager::FerrowManager() {
    curl_global_init(CURL_GLOBAL_ALL);  // must not happen first on a worker's thread
}

FerrowManager::~FerrowManager() {
    destroy();
    for (auto& worker : m_workers)
        worker->wait_thread_close();
    m_workers.clear();
    curl_global_cleanup();
}

int FerrowManager::DownLoadURLFile(int tag, const std::string& url) {
    return start(std::make_unique<URLLoader>(*this, tag, url));
}

int FerrowManager::DownLoadZipFile(const std::string& url, const std::string& md5) {
    // Two would write to the same file.
    for (auto& worker : m_workers) {
        if (!dynamic_cast<ZipLoader*>(worker.get())) continue;
        worker->dismiss();
        worker->wait_thread_close();
    }
    return start(std::make_unique<ZipLoader>(*this, url, md5));
}

int FerrowManager::VerifyFileList(const std::map<std::string, std::string>& md5ByPath) {
    return start(std::make_unique<VerifyThread>(*this, md5ByPath));
}

int FerrowManager::start(std::unique_ptr<Worker> worker) {
    if (!worker->create_thread()) return 0;
    m_workers.push_back(std::move(worker));
    return 1;
}

void FerrowManager::destroy() {
    for (auto& worker : m_workers)
        worker->dismiss();
}

void FerrowManager::ForgetHandler(const IFerrowCallbackHandler* handler) {
    for (auto& worker : m_workers) {
        if (worker->receiver() == handler) worker->dismiss();
    }
    if (m_handler == handler) m_handler = nullptr;
}

void FerrowManager::PushEvent(const Worker* source, std::function<void(IFerrowCallbackHandler&)> deliver) {
    std::lock_guard<std::mutex> guard(m_mutex);
    m_events.push_back({source, std::move(deliver)});
}

void FerrowManager::Tick() {
    // Who is done now has his last result among those taken next.
    std::set<Worker*> done;
    for (auto& worker : m_workers) {
        if (worker->isDone()) done.insert(worker.get());
    }
    std::vector<Event> events;
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        events.swap(m_events);
    }
    // A handler may start downloads, and dismiss those whose results come next.
    for (Event& event : events) {
        if (event.source->receiver()) event.deliver(*event.source->receiver());
    }
    m_workers.remove_if([&](const auto& worker) { return done.count(worker.get()) > 0; });
}

}  // namespace ferrow
