/*
 * Finds full paths for resource names, reads what lies there and replaces files in one step. A
 * lookup asks the stock that gather() had a worker list, then if need be the disk; share() looks
 * first at what writeLater has not yet written. Folders, stock and resolved paths change under
 * lock(), waiting texts under the writer's own mutex. Setting the package root, writable path or
 * search paths drops the stock, so gather() belongs after them.
 */
#include "engine/Files.h"

#include <unistd.h>

#include <filesystem>
#include <mutex>

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/PictureSize.h"
#include "engine/Stock.h"
#include "engine/Worker.h"

namespace fs = std::filesystem;

namespace engine {

namespace {

constexpr size_t kLargest = 64 << 20;

// Never destroyed, like the others below: workers may outlive other static objects.
std::mutex& lock() {
    static auto* mutex = new std::mutex;
    return *mutex;
}

std::unordered_map<std::string, std::string>& resolved() {
    static auto* paths = new std::unordered_map<std::string, std::string>;
    return *paths;
}

// The slash lets folder + name be a path and keeps "/data" from counting as the start of
// "/database/x". An unset folder stays empty, for "/" would take in the whole disk.
std::string asFolder(const std::string& folder) {
    return folder.empty() || folder.back() == '/' ? folder : folder + "/";
}

bool isFile(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

// What writeLater has taken on.
struct Writer {
    struct Content {
        std::string text;
        int number = 0;  // of the call that brought it
    };
    Worker worker;
    std::mutex mutex;
    std::map<std::string, Content> waiting;  // by path; of several for a file the last one counts
    int calls = 0;
};

Writer& writer() {
    static auto* writer = new Writer;
    return *writer;
}

// Unless a later call has brought something newer.
void writeWaiting(const std::string& path, int number) {
    Writer& all = writer();
    std::unique_lock<std::mutex> guard(all.mutex);
    // Only the job with its number removes an entry, and jobs run in the order of the calls, so it
    // is still there. Of calls 1 and 2 for one file, job 1 finds number 2 and leaves, job 2
    // writes.
    const Writer::Content newest = all.waiting.at(path);
    if (newest.number != number) return;
    // The disk is slow and share() takes this mutex, so the write goes on without it.
    guard.unlock();
    if (!Files::write(path, newest.text)) log("%s: cannot be written", path.c_str());
    guard.lock();
    // A newer text may have come during the write, and its own job needs the entry. A failed write
    // is forgotten too: reads see the file again.
    if (all.waiting.at(path).number == number) all.waiting.erase(path);
}

// As the folders are listed: without detours.
std::string plainName(const std::string& name) {
    const bool hasDetours = name.find("//") != std::string::npos || name.find("./") != std::string::npos;
    return hasDetours ? fs::path(name).lexically_normal().string() : name;
}

}  // namespace

Files& Files::get() {
    static auto* files = new Files;
    return *files;
}

void Files::setPackageRoot(const std::string& folder) {
    std::lock_guard<std::mutex> guard(lock());
    m_packageRoot = asFolder(folder);
    forget();
}

void Files::setWritablePath(const std::string& folder) {
    std::lock_guard<std::mutex> guard(lock());
    m_writablePath = asFolder(folder);
    forget();
}

void Files::setSearchPaths(const std::vector<std::string>& folders) {
    std::lock_guard<std::mutex> guard(lock());
    m_searchPaths.clear();
    for (const std::string& folder : folders)
        m_searchPaths.push_back(asFolder(folder));
    forget();
}

void Files::alsoReadFrom(const std::string& folder) {
    std::lock_guard<std::mutex> guard(lock());
    // Nothing is forgotten: these folders matter only for full paths, which fullPath() does not
    // keep.
    m_otherFolders.insert(asFolder(folder));
}

// The names are checked, not the files that they lead to: folders may be links.
bool Files::isOurs(const std::string& name) const {
    if (name.empty() || name[0] != '/') return isSafeName(name);
    auto holds = [&name](const std::string& folder) {
        // What follows the folder must be safe too: of "/data/../x" below "/data/" there remains
        // "../x", which is refused.
        return !folder.empty() && name.compare(0, folder.size(), folder) == 0 &&
               isSafeName(name.substr(folder.size()));
    };
    return holds(m_packageRoot) || holds(m_writablePath) ||
           std::any_of(m_searchPaths.begin(), m_searchPaths.end(), holds) ||
           std::any_of(m_otherFolders.begin(), m_otherFolders.end(), holds);
}

void Files::forget() {
    resolved().clear();
    m_stock = nullptr;
    ++m_generation;
}

std::shared_ptr<const Stock> Files::stock() const {
    std::lock_guard<std::mutex> guard(lock());
    return m_stock;
}

void Files::gather() {
    static auto* worker = new Worker;
    std::unique_lock<std::mutex> guard(lock());
    std::vector<std::string> folders = m_searchPaths;
    folders.push_back(m_packageRoot);
    ++m_gathering;
    // The job gets copies, so that it lists the folders without the lock; earlier keeps the old
    // stock alive.
    worker->add(
        [this, folders, writable = m_writablePath, earlier = m_stock, generation = unsigned(m_generation)] {
            auto found = std::make_shared<Stock>(folders, writable, earlier.get());
            std::lock_guard<std::mutex> guard(lock());
            // Folders set or paths purged in the meantime have raised the number: this stock is
            // then out of date and is dropped.
            if (generation == m_generation) {
                m_stock = std::move(found);
                resolved().clear();
                if (earlier) ++m_generation;
            }
            --m_gathering;
        });
    // The job takes the same mutex: finish() under it would wait forever.
    guard.unlock();
    if (Clock::isScripted()) worker->finish();  // its frames take no time
}

std::string Files::fullPath(const std::string& name) {
    std::lock_guard<std::mutex> guard(lock());
    if (m_stock)  // what is listed there is one of ours
        if (const Stock::File* file = m_stock->find(name))
            return name[0] == '/' ? name : m_stock->path(name, *file);
    if (!isOurs(name)) return "";
    if (m_stock) {
        const std::string plain = plainName(name);
        if (const Stock::File* file = m_stock->find(plain))
            return name[0] == '/' ? name : m_stock->path(plain, *file);
        // With a stock, a relative name that it does not list counts as missing. Full paths go on
        // to the disk, as they may lie in a folder from alsoReadFrom, which gather() leaves out.
        if (name[0] != '/') return "";
    }
    if (name[0] == '/') return isFile(name) ? name : "";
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

bool Files::exists(const std::string& name) {
    const std::shared_ptr<const Stock> known = stock();
    return (known && known->find(name)) || !fullPath(name).empty();
}

void Files::purgeResolvedPaths() {
    std::lock_guard<std::mutex> guard(lock());
    forget();
}

std::string Files::beside(const std::string& file, const std::string& other) {
    std::string name = file;
    {
        // Released before exists(), which locks the same mutex.
        std::lock_guard<std::mutex> guard(lock());
        std::vector<std::string> folders = m_searchPaths;
        folders.push_back(m_packageRoot);
        for (const std::string& folder : folders) {
            if (folder.empty() || name.rfind(folder, 0) != 0) continue;
            name = name.substr(folder.size());
            break;
        }
    }
    // With the search path "/new/", "/new/ui/menu.json" and "menu.png" give "ui/menu.png". Without
    // a slash rfind gives npos, and npos + 1 is 0: the folder part is empty.
    std::string neighbour = name.substr(0, name.rfind('/') + 1) + other;
    return exists(neighbour) ? neighbour : other;
}

std::optional<std::string> Files::read(const std::string& name) {
    std::shared_ptr<const std::string> content = share(name);
    if (!content) return std::nullopt;
    return *content;
}

std::shared_ptr<const std::string> Files::share(const std::string& name) {
    {
        std::lock_guard<std::mutex> guard(writer().mutex);
        // A text that still waits is newer than the file. It is found only by the very path that
        // writeLater was given.
        auto waiting = writer().waiting.find(name);
        if (waiting != writer().waiting.end()) return std::make_shared<std::string>(waiting->second.text);
    }
    if (auto known = stock())
        if (const Stock::File* file = known->find(plainName(name)))
            if (file->content) return Stock::unpack(*file);
    std::string path = fullPath(name);
    if (path.empty()) return nullptr;
    std::FILE* file = std::fopen(path.c_str(), "rb");
    if (!file) return nullptr;
    auto content = std::make_shared<std::string>();
    char buffer[65536];
    // The size is checked before each piece, so a huge file costs at most one buffer beyond the
    // limit; it is refused, not cut off.
    while (size_t count = content->size() <= kLargest ? std::fread(buffer, 1, sizeof buffer, file) : 0)
        content->append(buffer, count);
    bool good = !std::ferror(file) && content->size() <= kLargest;
    std::fclose(file);
    return good ? content : nullptr;
}

Size Files::pictureSize(const std::string& name) {
    if (auto known = stock())
        if (const Stock::File* file = known->find(plainName(name))) return file->picture;
    std::FILE* file = std::fopen(fullPath(name).c_str(), "rb");
    if (!file) return {};
    const Size size = readPictureSize(file);
    std::fclose(file);
    return size;
}

bool Files::write(const std::string& path, const std::string& content) {
    // Next to the target, so that rename stays on one file system and can replace it in one step.
    std::string draft = path + ".new";
    std::FILE* file = std::fopen(draft.c_str(), "wb");
    if (!file) return false;
    bool good = std::fwrite(content.data(), 1, content.size(), file) == content.size();
    // Synced before the rename, or a crash could leave the new name without its content. good
    // stands last so that fclose below runs even after a failure.
    good = std::fflush(file) == 0 && fsync(fileno(file)) == 0 && good;
    good = std::fclose(file) == 0 && good;
    if (good) good = std::rename(draft.c_str(), path.c_str()) == 0;
    if (!good) std::remove(draft.c_str());
    return good;
}

void Files::writeLater(const std::string& path, const std::string& content) {
    // Held until the job is added, so that jobs queue in the order of their numbers.
    std::lock_guard<std::mutex> guard(writer().mutex);
    const int number = ++writer().calls;
    writer().waiting[path] = {content, number};
    writer().worker.add([path, number] { writeWaiting(path, number); });
}

void Files::doLater(std::function<void()> work) {
    writer().worker.add(std::move(work));
}

void Files::finishWriting() {
    writer().worker.finish();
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
    // c_str() would end at a zero byte, and the disk would see another name than the one checked
    // here.
    if (name.find(':') != std::string::npos || name.find('\0') != std::string::npos) return false;
    // Asked for every picture of every blow: no pieces are cut out.
    for (size_t at = name.find(".."); at != std::string::npos; at = name.find("..", at + 1)) {
        // Only a whole part counts: in "a/../b" the dots at 2 have "/" on both sides, while "a..b"
        // and "a/..b" pass.
        const size_t end = at + 2;
        if ((at == 0 || name[at - 1] == '/') && (end == name.size() || name[end] == '/')) return false;
    }
    return true;
}

}  // namespace engine
