/*
 * Loads pictures from files, at once or on a single worker thread, and keeps them as textures by
 * full path. The main thread puts paths into `jobs`, the worker decodes them into `finished`, and
 * the mutex guards these two and `ending`. `deliver` has to be called again and again: it turns
 * results into textures, then runs the callbacks, and last the drawings that waited for every
 * picture shown. A texture whose size is known can be handed out before its pixels; until they
 * arrive `comingPictures` holds it, even if the cache entry is dropped.
 */
#include <SDL.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/Clock.h"
#include "engine/FileCache.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "engine/PictureReading.h"
#include "engine/Renderer.h"
#include "engine/Stock.h"
#include "engine/Texture2D.h"

namespace engine {

// When set, `load` may answer a texture that has its size but no pixels yet.
static bool g_picturesFollow = false;
// Grows by one with each `removeUnused`. `load` stamps it on pictures it already knows, which
// gives the order in which they are dropped.
static unsigned g_purges = 0;

void letPicturesFollow(bool follow) {
    g_picturesFollow = follow;
}

// Only the cache entries go: a texture that somebody holds stays alive.
void forgetReplacedPictures() {
    for (const std::string& path : replacedFiles())
        TextureCache::get().remove(path);
}

bool mayWait() {
    return !g_picturesFollow || Clock::isScripted();
}

// Never destroyed: textures may die while the program ends.
std::unordered_map<std::string, Ref<Texture2D>>& comingPictures() {
    static auto* textures = new std::unordered_map<std::string, Ref<Texture2D>>;
    return *textures;
}

unsigned purges() {
    return g_purges;
}

struct TextureCache::Impl {
    using Callback = std::function<void(Texture2D*)>;
    // The reference keeps the texture alive until the callback has run, even if the cache drops
    // its entry before.
    struct Call {
        Ref<Texture2D> texture;
        Callback done;
    };
    struct Finished {
        std::string path;
        Picture picture;
    };

    std::unordered_map<std::string, Ref<Texture2D>> textures;         // by full path
    // These pointers own nothing and are good only while `textures` holds the picture, so whatever
    // erases there has to clear this as well.
    FileCache<Texture2D*> named;                                      // the same, as they were asked for
    // Only the main thread touches this, hence no mutex. One path means one job, however many
    // callbacks wait for it; `deliver` relies on that when it compares the counts.
    std::unordered_map<std::string, std::vector<Callback>> requests;  // under way on the worker
    std::vector<Call> answered;                                       // needed no reading
    std::vector<std::function<void()>> drawings;                      // wait until every picture is there

    std::thread worker;
    std::mutex mutex;
    std::condition_variable wake;   // the worker: there are jobs, or the end
    std::condition_variable ready;  // the main thread: one more is finished
    // Both sides use these, under the mutex.
    std::deque<std::string> jobs;
    std::vector<Finished> finished;
    bool ending = false;

    void work();
    void ask(const std::string& path, Callback done);
    Texture2D* addUnread(const std::string& path, Size size);
    Texture2D* take(const Finished& result);
    Texture2D* add(const std::string& path, const Picture& picture);
    void remove(const std::string& path);
};

// Runs on the worker. It lets go of the mutex only to wait and to read a file, so the main thread
// can queue and collect during a slow read. Once `ending` is set, jobs still in the queue are left
// undone.
void TextureCache::Impl::work() {
    std::unique_lock<std::mutex> guard(mutex);
    while (true) {
        wake.wait(guard, [&] { return ending || !jobs.empty(); });
        if (ending) break;
        std::string path = std::move(jobs.front());
        jobs.pop_front();
        guard.unlock();
        Finished result{path, readPicture(path)};
        guard.lock();
        finished.push_back(std::move(result));
        ready.notify_one();
    }
    SDL_TLSCleanup();  // its messages for this thread
}

// Null, and no entry, for a picture without pixels. Without a drawing surface the texture gets
// just its size and path; the decoded pixels are not kept.
Texture2D* TextureCache::Impl::add(const std::string& path, const Picture& picture) {
    if (picture.premultiplied.empty()) {
        log("%s: not a readable picture: %s", path.c_str(), picture.error.c_str());
        return nullptr;
    }
    Texture2D* texture = make<Texture2D>(picture.width, picture.height, std::vector<uint8_t>());
    texture->m_path = path;
    if (Renderer::surface()) texture->upload(picture.premultiplied.data());
    textures[path] = texture;
    return texture;
}

// Its pixels follow.
Texture2D* TextureCache::Impl::addUnread(const std::string& path, Size size) {
    Ref<Texture2D>& texture = comingPictures()[path];  // one that was purged meanwhile comes back
    if (!texture) texture = make<Texture2D>(int(size.width), int(size.height), std::vector<uint8_t>());
    texture->m_path = path;
    textures[path] = texture;
    // A request already under way, for instance from `loadAsync`, will bring the pixels for this
    // texture too. A second job would break the rule of one job for each path.
    if (!requests.count(path)) ask(path, nullptr);
    return texture;
}

// Only for a path that has no entry in `requests`. The worker is started by the first request, so
// a program that never asks has no thread.
void TextureCache::Impl::ask(const std::string& path, Callback done) {
    requests[path].push_back(std::move(done));
    {
        std::lock_guard<std::mutex> guard(mutex);
        jobs.push_back(path);
    }
    if (!worker.joinable()) worker = std::thread([this] { work(); });
    wake.notify_one();
}

void TextureCache::Impl::remove(const std::string& path) {
    textures.erase(path);
    // Several names can lead to the same texture, and the path does not tell which, so all of them
    // are forgotten. `load` fills them in again from `textures`.
    named.clear();
}

// Null when the file could not be read.
Texture2D* TextureCache::Impl::take(const Finished& result) {
    auto shown = comingPictures().find(result.path);
    if (shown != comingPictures().end()) {
        Ref<Texture2D> texture = shown->second;
        // Taken out first, so that the picture no longer counts as coming; the local reference
        // keeps it alive meanwhile.
        comingPictures().erase(shown);
        const Picture& picture = result.picture;
        // The texture was made with the size known beforehand, so the pixels fit only if the
        // decoded picture has the same one.
        if (picture.width == texture->m_width && picture.height == texture->m_height) {
            if (Renderer::surface()) texture->upload(picture.premultiplied.data());
            return texture;
        }
        log("%s: not a readable picture: %s", result.path.c_str(), picture.error.c_str());
        // Whoever shows it keeps a texture of the same size, now all zeros and thus transparent.
        // The cache forgets the path, so a later `load` tries the file again.
        texture->replacePixels(
            std::vector<uint8_t>(size_t(texture->m_width) * size_t(texture->m_height) * 4));
        remove(result.path);
        return nullptr;
    }
    auto known = textures.find(result.path);  // somebody may have loaded it at once meanwhile
    return known != textures.end() ? known->second.get() : add(result.path, result.picture);
}

// Once for each name: windows ask for their pictures in every frame.
static void tellMissing(const std::string& name) {
    static std::set<std::string> told;
    if (told.insert(name).second) log("%s: picture not found", name.c_str());
}

TextureCache& TextureCache::get() {
    static TextureCache cache;
    return cache;
}

TextureCache::TextureCache() : m_impl(new Impl) {
    Files::get();  // the worker uses it until this cache is destroyed
}

// The worker uses m_impl, so it has to be joined before the delete. A file being read is finished
// first.
TextureCache::~TextureCache() {
    {
        std::lock_guard<std::mutex> guard(m_impl->mutex);
        m_impl->ending = true;
    }
    m_impl->wake.notify_all();
    if (m_impl->worker.joinable()) m_impl->worker.join();
    delete m_impl;
}

// Looks by name, then by full path, and reads only when both fail. The first step saves asking
// Files for the path each time.
Texture2D* TextureCache::load(const std::string& name) {
    if (Texture2D** known = m_impl->named.find(name)) {
        (*known)->m_lastUse = purges();
        return *known;
    }
    std::string path = Files::get().fullPath(name);
    if (path.empty()) {
        tellMissing(name);
        return nullptr;
    }
    auto known = m_impl->textures.find(path);
    if (known != m_impl->textures.end()) {
        known->second->m_lastUse = purges();
        return m_impl->named.add(name, known->second);
    }
    // Without a known size no texture can be handed out in advance, so the picture is read here
    // and the caller waits.
    if (!g_picturesFollow || Files::get().pictureSize(path) == Size())
        return m_impl->add(path, readPicture(path));
    if (Clock::isScripted()) return m_impl->add(path, awaitPicture(path));
    return m_impl->addUnread(path, Files::get().pictureSize(path));
}

// After the surface was lost.
void TextureCache::readAgain(Texture2D* texture) {
    Ref<Texture2D>& shown = comingPictures()[texture->m_path];
    if (shown) return;  // a newer texture of the same file
    shown = texture;
    // When a request is under way, its result will find this texture in `comingPictures`.
    if (!m_impl->requests.count(texture->m_path)) m_impl->ask(texture->m_path, nullptr);
}

void TextureCache::whenComplete(std::function<void()> draw) {
    if (comingPictures().empty())
        draw();
    else
        m_impl->drawings.push_back(std::move(draw));
}

void TextureCache::loadAsync(const std::string& name, std::function<void(Texture2D*)> done) {
    std::string path = Files::get().fullPath(name);
    if (path.empty()) tellMissing(name);
    auto known = m_impl->textures.find(path);
    // A picture that is still coming counts as not ready: its callback joins the request below and
    // waits for the pixels. Missing files and finished pictures are answered by the next
    // `deliver`, never from within this call.
    if (path.empty() || (known != m_impl->textures.end() && !comingPictures().count(path))) {
        m_impl->answered.push_back({path.empty() ? nullptr : known->second.get(), std::move(done)});
        return;
    }
    auto underWay = m_impl->requests.find(path);
    if (underWay == m_impl->requests.end())
        m_impl->ask(path, std::move(done));
    else
        underWay->second.push_back(std::move(done));
}

// Callbacks run only after all results are stored and their requests erased. They may therefore
// ask for more pictures, even the same path, without disturbing these loops.
void TextureCache::deliver() {
    std::vector<Impl::Finished> finished;
    {
        std::unique_lock<std::mutex> guard(m_impl->mutex);
        // Frames that a script steps take no time: the same run shall load its pictures in the same frame.
        if (Clock::isScripted())
            m_impl->ready.wait(guard, [&] { return m_impl->finished.size() == m_impl->requests.size(); });
        // Swapped out under the mutex, so that uploading happens without holding up the worker.
        finished.swap(m_impl->finished);
    }
    std::vector<Impl::Call> calls;
    calls.swap(m_impl->answered);
    for (const Impl::Call& call : calls)  // those that were purged meanwhile come back
        if (call.texture) m_impl->textures.emplace(call.texture->m_path, call.texture);
    for (const Impl::Finished& result : finished) {
        Ref<Texture2D> texture = m_impl->take(result);
        auto requests = m_impl->requests.find(result.path);
        for (Impl::Callback& done : requests->second)
            calls.push_back({texture, std::move(done)});
        m_impl->requests.erase(requests);
    }
    for (const Impl::Call& call : calls)
        if (call.done) call.done(call.texture);
    // The drawings stay queued for a later call while a picture is still coming. The list is
    // emptied before they run, so one that calls `whenComplete` again does not change the list
    // being walked.
    if (!comingPictures().empty()) return;
    for (const std::function<void()>& draw : std::exchange(m_impl->drawings, {}))
        draw();
}

// Never starts reading. The texture may still be waiting for its pixels.
Texture2D* TextureCache::find(const std::string& name) const {
    auto known = m_impl->textures.find(Files::get().fullPath(name));
    return known == m_impl->textures.end() ? nullptr : known->second.get();
}

// A full path holds as it stands: its file may be gone.
void TextureCache::remove(const std::string& name) {
    const bool isFullPath = !name.empty() && name[0] == '/';
    m_impl->remove(isFullPath ? name : Files::get().fullPath(name));
}

// Goes from the latest use to the oldest and spends `kept` as a budget. With 300000 bytes, a 256 x
// 256 picture (262144) stays and leaves 37856; a second one is dropped, but a later 64 x 64 one
// (16384) still fits. Pictures that are coming have a second owner and are not touched.
void TextureCache::removeUnused(size_t kept) {
    std::vector<Texture2D*> unused;
    for (const auto& [path, texture] : m_impl->textures)
        if (texture->owners() == 1) unused.push_back(texture);
    std::stable_sort(unused.begin(), unused.end(),
                     [](const Texture2D* a, const Texture2D* b) { return a->m_lastUse > b->m_lastUse; });
    for (const Texture2D* texture : unused) {
        const size_t bytes = size_t(texture->m_width) * size_t(texture->m_height) * 4;
        if (bytes <= kept)
            kept -= bytes;
        else
            m_impl->remove(std::string(texture->m_path));
    }
    ++g_purges;
}

// Requests under way go on, and their pictures enter the cache when they are delivered.
void TextureCache::clear() {
    m_impl->textures.clear();
    m_impl->named.clear();
}

size_t TextureCache::count() const {
    return m_impl->textures.size();
}

// Requests by `loadAsync` alone are not counted, as nobody has their texture yet.
size_t TextureCache::coming() const {
    return comingPictures().size();
}

}  // namespace engine
