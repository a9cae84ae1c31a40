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
    curl_global_cleanup();
}

int FerrowManager::DownLoadURLFile(int tag, const std::string& url) {
    return start(std::make_unique<URLLoader>(*this, tag, url));
}

int FerrowManager::DownLoadZipFile(const std::string& url, const std::string& md5) {
    // Two would write to the same file.
    stop([](const Worker& worker) { return dynamic_cast<const ZipLoader*>(&worker) != nullptr; });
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

void FerrowManager::stop(const std::function<bool(const Worker&)>& isMeant) {
    for (auto& worker : m_workers) {
        if (isMeant(*worker)) worker->post_close_message();
    }
    for (auto worker = m_workers.begin(); worker != m_workers.end();) {
        if (!isMeant(**worker)) {
            ++worker;
            continue;
        }
        (*worker)->wait_thread_close();
        auto isHis = [&](const Event& event) { return event.source == worker->get(); };
        std::lock_guard<std::mutex> guard(m_mutex);
        for (std::deque<Event>* events : {&m_arrived, &m_events})
            events->erase(std::remove_if(events->begin(), events->end(), isHis), events->end());
        worker = m_workers.erase(worker);
    }
}

void FerrowManager::destroy() {
    stop([](const Worker&) { return true; });
}

void FerrowManager::ForgetHandler(const IFerrowCallbackHandler* handler) {
    stop([=](const Worker& worker) { return worker.receiver() == handler; });
    if (m_handler == handler) m_handler = nullptr;
}

void FerrowManager::PushEvent(const Worker* source, std::function<void(IFerrowCallbackHandler&)> deliver) {
    std::lock_guard<std::mutex> guard(m_mutex);
    m_events.push_back({source, std::move(deliver)});
}

void FerrowManager::Tick() {
    // Who is done now has his last result among those taken next.
    for (auto& worker : m_workers)
        worker->m_isHeard = worker->isDone();
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        for (Event& event : m_events)
            m_arrived.push_back(std::move(event));
        m_events.clear();
    }
    // A handler may start and stop downloads, and so change every list here.
    while (!m_arrived.empty()) {
        Event event = std::move(m_arrived.front());
        m_arrived.pop_front();
        if (event.source->receiver()) event.deliver(*event.source->receiver());
    }
    stop([](const Worker& worker) { return worker.m_isHeard; });
}

}  // namespace ferrow
