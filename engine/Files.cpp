#include "engine/Files.h"

#include <unistd.h>

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/Log.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

std::mutex& lock() {
    static std::mutex mutex;
    return mutex;
}

std::unordered_map<std::string, std::string>& resolved() {
    static std::unordered_map<std::string, std::string> paths;
    return paths;
}

std::string asFolder(const std::string& folder) {
    return folder.empty() || folder.back() == '/' ? folder : folder + "/";
}

bool isFile(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

// What writeLater has taken on. Never destroyed: its worker may outlive other static objects.
struct Writer {
    std::mutex mutex;
    std::condition_variable done;
    std::map<std::string, std::string>
        waiting;  // contents by path; of several for a file the last one counts
    bool isWorking = false;
};

Writer& writer() {
    static auto* writer = new Writer;
    return *writer;
}

void writeAll() {
    Writer& all = writer();
    std::unique_lock<std::mutex> guard(all.mutex);
    while (!all.waiting.empty()) {
        const auto [path, content] = *all.waiting.begin();
        guard.unlock();
        if (!Files::write(path, content)) log("%s: cannot be written", path.c_str());
        guard.lock();
        auto written = all.waiting.find(path);
        if (written->second == content) all.waiting.erase(written);  // else it has changed meanwhile
    }
    all.isWorking = false;
    all.done.notify_all();
}

}  // namespace

Files& Files::get() {
    static Files files;
    return files;
}

void Files::setPackageRoot(const std::string& folder) {
    std::lock_guard<std::mutex> guard(lock());
    m_packageRoot = asFolder(folder);
    resolved().clear();
    ++m_generation;
}

void Files::setWritablePath(const std::string& folder) {
    std::lock_guard<std::mutex> guard(lock());
    m_writablePath = asFolder(folder);
    resolved().clear();
    ++m_generation;
}

void Files::setSearchPaths(const std::vector<std::string>& folders) {
    std::lock_guard<std::mutex> guard(lock());
    m_searchPaths.clear();
    for (const std::string& folder : folders)
        m_searchPaths.push_back(asFolder(folder));
    resolved().clear();
    ++m_generation;
}

std::string Files::fullPath(const std::string& name) {
    if (name.empty()) return "";
    if (name[0] == '/') return isFile(name) ? name : "";
    std::lock_guard<std::mutex> guard(lock());
    auto known = resolved().find(name);
    if (known != resolved().end()) return known->second;
    std::string found;
    for (const std::string& folder : m_searchPaths) {
        if (!isFile(folder + name)) continue;
        found = folder + name;
        break;
    }
    if (found.empty() && isFile(m_packageRoot + name)) found = m_packageRoot + name;
    if (!found.empty()) resolved()[name] = found;  // a missing file may still be downloaded
    return found;
}

void Files::purgeResolvedPaths() {
    std::lock_guard<std::mutex> guard(lock());
    resolved().clear();
    ++m_generation;
}

std::string Files::beside(const std::string& file, const std::string& other) {
    std::string name = file;
    {
        std::lock_guard<std::mutex> guard(lock());
        std::vector<std::string> folders = m_searchPaths;
        folders.push_back(m_packageRoot);
        for (const std::string& folder : folders) {
            if (folder.empty() || name.rfind(folder, 0) != 0) continue;
            name = name.substr(folder.size());
            break;
        }
    }
    std::string neighbour = name.substr(0, name.rfind('/') + 1) + other;
    return exists(neighbour) ? neighbour : other;
}

std::optional<std::string> Files::read(const std::string& name) {
    {
        std::lock_guard<std::mutex> guard(writer().mutex);
        auto waiting = writer().waiting.find(name);
        if (waiting != writer().waiting.end()) return waiting->second;
    }
    std::string path = fullPath(name);
    if (path.empty()) return std::nullopt;
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return std::nullopt;
    std::string content;
    char buffer[65536];
    while (size_t count = std::fread(buffer, 1, sizeof buffer, file))
        content.append(buffer, count);
    bool good = !std::ferror(file);
    std::fclose(file);
    if (!good) return std::nullopt;
    return content;
}

bool Files::write(const std::string& path, const std::string& content) {
    std::string draft = path + ".new";
    std::FILE* file = std::fopen(draft.c_str(), "wb");
    if (!file) return false;
    bool good = std::fwrite(content.data(), 1, content.size(), file) == content.size();
    good = std::fflush(file) == 0 && fsync(fileno(file)) == 0 && good;
    good = std::fclose(file) == 0 && good;
    if (good) good = std::rename(draft.c_str(), path.c_str()) == 0;
    if (!good) std::remove(draft.c_str());
    return good;
}

void Files::writeLater(const std::string& path, const std::string& content) {
    std::lock_guard<std::mutex> guard(writer().mutex);
    writer().waiting[path] = content;
    if (std::exchange(writer().isWorking, true)) return;
    std::thread(writeAll).detach();
}

void Files::finishWriting() {
    std::unique_lock<std::mutex> guard(writer().mutex);
    writer().done.wait(guard, [] { return !writer().isWorking; });
}

bool Files::makeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return fs::is_directory(path, error);
}

bool Files::removeTree(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return !error;
}

bool Files::isSafeName(const std::string& name) {
    if (name.empty() || name[0] == '/' || name.find('\\') != std::string::npos) return false;
    if (name.find(':') != std::string::npos || name.find('\0') != std::string::npos) return false;
    for (const fs::path& piece : fs::path(name)) {
        if (piece == "..") return false;
    }
    return true;
}

}  // namespace engine
