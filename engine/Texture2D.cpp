#include "engine/Texture2D.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <SDL_image.h>

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/Clock.h"
#include "engine/FileCache.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "engine/PictureSize.h"
#include "engine/Renderer.h"
#include "engine/Stock.h"

namespace engine {

namespace {

bool g_picturesFollow = false;

// What a picture file holds, ready for the graphics card.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> premultiplied;
    std::string error;  // why there are no pixels
};

void premultiply(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i + 3 < rgba.size(); i += 4) {
        unsigned alpha = rgba[i + 3];
        if (alpha == 255) continue;
        for (size_t c = i; c < i + 3; ++c)
            rgba[c] = uint8_t((rgba[c] * alpha + 127) / 255);
    }
}

// The library knows more kinds than we use, and tries them all if one lets it.
SDL_Surface* decode(const std::string& bytes) {
    static std::once_flag once;  // it would load its decoders on first use, unguarded
    std::call_once(once, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP); });

    using Kind = PictureHead::Kind;
    const Kind kind = readPictureHead(bytes).kind;
    SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    SDL_Surface* surface = nullptr;
    SDL_ClearError();
    if (kind == Kind::Png && isWholePng(bytes)) surface = IMG_LoadPNG_RW(stream);
    if (kind == Kind::Jpeg) surface = IMG_LoadJPG_RW(stream);
    if (kind == Kind::Webp) surface = IMG_LoadWEBP_RW(stream);
    if (stream) SDL_RWclose(stream);
    if (!surface && !*SDL_GetError())
        SDL_SetError("no picture of a kind and size that can be shown, or cut off");
    return surface;
}

// Any thread.
Picture readPicture(const std::string& path) {
    Picture picture;
    auto bytes = Files::get().read(path);
    if (!bytes) {
        picture.error = "cannot be read";
        return picture;
    }
    SDL_Surface* file = decode(*bytes);
    SDL_Surface* surface = file ? SDL_ConvertSurfaceFormat(file, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(file);
    if (surface && surface->w > 0 && surface->h > 0) {
        picture.width = surface->w;
        picture.height = surface->h;
        size_t row = size_t(surface->w) * 4;
        picture.premultiplied.resize(row * size_t(surface->h));
        for (int y = 0; y < surface->h; ++y)
            std::memcpy(&picture.premultiplied[size_t(y) * row],
                        static_cast<const uint8_t*>(surface->pixels) + size_t(y) * size_t(surface->pitch),
                        row);
        premultiply(picture.premultiplied);
    } else {
        picture.error = SDL_GetError();
    }
    SDL_FreeSurface(surface);
    return picture;
}

// The same for a frame in which nobody waits for the disk but a script, whose frames take no time.
Picture awaitPicture(const std::string& path) {
    Picture picture;
    std::thread([&] {
        picture = readPicture(path);
        SDL_TLSCleanup();  // its messages for this thread
    }).join();
    return picture;
}

// Pictures that are shown already, but which the worker still reads, by path. Never destroyed, like the
// others below.
std::unordered_map<std::string, Ref<Texture2D>>& unread() {
    static auto* textures = new std::unordered_map<std::string, Ref<Texture2D>>;
    return *textures;
}

int nextPowerOfTwo(int value) {
    int power = 1;
    while (power < value)
        power *= 2;
    return power;
}

// Textures that were drawn into: what they show exists nowhere else. Never destroyed, since textures may die
// while the program ends.
std::set<Texture2D*>& targets() {
    static auto* textures = new std::set<Texture2D*>;
    return *textures;
}

unsigned g_changes = 0;
unsigned g_purges = 0;

}  // namespace

void letPicturesFollow(bool follow) {
    g_picturesFollow = follow;
}

void forgetReplacedPictures() {
    for (const std::string& path : replacedFiles())
        TextureCache::get().remove(path);
}

bool mayWait() {
    return !g_picturesFollow || Clock::isScripted();
}

Texture2D* Texture2D::create(int width, int height, std::vector<uint8_t> rgba) {
    return make<Texture2D>(width, height, std::move(rgba));
}

bool Texture2D::init(int width, int height, std::vector<uint8_t> rgba) {
    if (width <= 0 || height <= 0 || (!rgba.empty() && rgba.size() != size_t(width) * size_t(height) * 4)) {
        log("Texture2D: %zu bytes are no picture of %d x %d pixels", rgba.size(), width, height);
        return false;
    }
    m_width = width;
    m_height = height;
    m_lastUse = g_purges;
    m_pixels = std::move(rgba);
    return true;
}

Texture2D::~Texture2D() {
    targets().erase(this);
    if (m_place) SharedPages::get().remove(m_place);
    if (m_glName && m_surface == Renderer::surface()) glDeleteTextures(1, &m_glName);
}

// Older cards repeat only pictures whose sides are powers of two.
bool Texture2D::needsStretching() const {
    return m_repeat && (m_width != nextPowerOfTwo(m_width) || m_height != nextPowerOfTwo(m_height)) &&
           !SDL_GL_ExtensionSupported("GL_OES_texture_npot");
}

void Texture2D::setRepeat(bool repeat) {
    if (repeat == m_repeat) return;
    m_repeat = repeat;
    if (m_place) return leavePages();  // there it cannot repeat
    if (!m_glName || m_surface != Renderer::surface()) return;
    if (needsStretching()) {
        m_stale = true;
        return;
    }
    glBindTexture(GL_TEXTURE_2D, m_glName);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

bool Texture2D::isComing() const {
    auto known = unread().find(m_path);
    return known != unread().end() && known->second == this;
}

bool Texture2D::prepare() {
    m_lastUse = g_purges;
    const int surface = Renderer::surface();
    if (m_surface == surface && !m_stale && (m_place || m_glName)) return true;
    if (!surface) {  // only counted
        if (!m_place && isShared()) m_place = SharedPages::get().add(m_width, m_height);
        return true;
    }
    if (!m_path.empty()) {
        const bool follows = !mayWait();
        if (follows) TextureCache::get().readAgain(this);
        if ((follows || isComing()) && !Renderer::drawsIntoTexture()) return false;
        if (follows)
            log("%s: holds up a frame: it is drawn into a texture before it is there", m_path.c_str());
        Ref<Texture2D> keep = this;
        if (isComing()) unread().erase(m_path);
        Picture picture = Clock::isScripted() ? awaitPicture(m_path) : readPicture(m_path);
        if (picture.width != m_width || picture.height != m_height) {
            log("%s: this picture is gone or has changed: %s", m_path.c_str(), picture.error.c_str());
            picture.premultiplied.assign(size_t(m_width) * size_t(m_height) * 4, 0);
        }
        upload(picture.premultiplied.data());
    } else if (m_premultiplied) {
        upload(m_pixels.data());
        m_pixels = {};
        m_premultiplied = false;
    } else {
        std::vector<uint8_t> pixels = m_pixels;
        pixels.resize(size_t(m_width) * size_t(m_height) * 4);
        premultiply(pixels);
        upload(pixels.data());
    }
    return true;
}

Rect Texture2D::getShare() const {
    return m_place ? SharedPages::share(m_place, m_width, m_height) : Rect(0, 0, 1, 1);
}

void Texture2D::leavePages() {
    m_alone = true;
    if (!m_place) return;
    SharedPages& pages = SharedPages::get();
    const bool isThere = Renderer::surface() && m_surface == Renderer::surface() && !m_stale;
    std::vector<uint8_t> pixels;
    if (isThere) pixels = pages.read(m_place, m_width, m_height);
    pages.remove(std::exchange(m_place, {}));
    if (isThere) upload(pixels.data());
}

unsigned Texture2D::glName() {
    leavePages();
    return Renderer::surface() && prepare() ? m_glName : 0;
}

unsigned Texture2D::changes() {
    return g_changes;
}

bool Texture2D::isShared() const {
    return !m_alone && !m_repeat && SharedPages::isSmall(m_width, m_height);
}

void Texture2D::upload(const uint8_t* premultiplied) {
    ++g_changes;
    if (m_glName && m_surface != Renderer::surface()) m_glName = 0;  // went with its surface
    m_surface = Renderer::surface();
    m_stale = false;
    if (!isShared()) return uploadAlone(premultiplied);
    if (!m_place) m_place = SharedPages::get().add(m_width, m_height);
    SharedPages::get().write(m_place, m_width, m_height, premultiplied);
}

void Texture2D::uploadAlone(const uint8_t* premultiplied) {
    if (!m_glName) glGenTextures(1, &m_glName);
    glBindTexture(GL_TEXTURE_2D, m_glName);
    GLint wrap = m_repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);

    int width = m_width, height = m_height;
    SDL_Surface* stretched = nullptr;
    if (needsStretching()) {
        SDL_Surface* original = SDL_CreateRGBSurfaceWithFormatFrom(
            const_cast<uint8_t*>(premultiplied), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
        stretched = SDL_CreateRGBSurfaceWithFormat(0, nextPowerOfTwo(width), nextPowerOfTwo(height), 32,
                                                   SDL_PIXELFORMAT_RGBA32);
        if (original && stretched && SDL_SoftStretchLinear(original, nullptr, stretched, nullptr) == 0) {
            width = stretched->w;
            height = stretched->h;
            premultiplied = static_cast<const uint8_t*>(stretched->pixels);
        }
        SDL_FreeSurface(original);
    }
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (width > largest || height > largest) {
        log("%s: %d x %d pixels are more than this device can draw (%d)", m_path.c_str(), width, height,
            largest);
        const uint8_t nothing[4] = {};
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, nothing);
    } else {
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, premultiplied);
    }
    SDL_FreeSurface(stretched);
}

void Texture2D::replacePixels(std::vector<uint8_t> rgba) {
    if (rgba.size() != size_t(m_width) * size_t(m_height) * 4) {
        log("Texture2D: %zu bytes are no picture of %d x %d pixels", rgba.size(), m_width, m_height);
        return;
    }
    m_path.clear();  // no longer what the file says
    m_pixels = std::move(rgba);
    m_premultiplied = false;
    m_stale = true;
}

void Texture2D::writePixels(int x, int y, int width, int height, const uint8_t* rgba) {
    if (x < 0 || y < 0 || width <= 0 || height <= 0 || width > m_width - x || height > m_height - y) {
        log("Texture2D: %d x %d pixels at %d, %d are not within %d x %d", width, height, x, y, m_width,
            m_height);
        return;
    }
    m_pixels.resize(size_t(m_width) * size_t(m_height) * 4);
    for (int row = 0; row < height; ++row)
        std::memcpy(&m_pixels[(size_t(y + row) * size_t(m_width) + size_t(x)) * 4],
                    rgba + size_t(row) * size_t(width) * 4, size_t(width) * 4);
    m_stale = true;
}

// What is drawn into the texture takes the place of its pixels.
void Texture2D::becomeTarget() {
    ++g_changes;
    targets().insert(this);
    m_pixels = {};
}

void Texture2D::saveTargets() {
    int surface = Renderer::surface();
    if (!surface || targets().empty()) return;
    for (Texture2D* texture : targets()) {
        if (!texture->m_glName || texture->m_surface != surface) continue;
        texture->m_pixels = readTexture(texture->m_glName, 0, 0, texture->m_width, texture->m_height);
        texture->m_premultiplied = true;
    }
}

struct TextureCache::Impl {
    using Callback = std::function<void(Texture2D*)>;
    struct Call {
        Ref<Texture2D> texture;
        Callback done;
    };
    struct Finished {
        std::string path;
        Picture picture;
    };

    std::unordered_map<std::string, Ref<Texture2D>> textures;         // by full path
    FileCache<Texture2D*> named;                                      // the same, as they were asked for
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
    Ref<Texture2D>& texture = unread()[path];  // one that was purged meanwhile comes back
    if (!texture) texture = make<Texture2D>(int(size.width), int(size.height), std::vector<uint8_t>());
    texture->m_path = path;
    textures[path] = texture;
    if (!requests.count(path)) ask(path, nullptr);
    return texture;
}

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
    named.clear();
}

// Null when the file could not be read.
Texture2D* TextureCache::Impl::take(const Finished& result) {
    auto shown = unread().find(result.path);
    if (shown != unread().end()) {
        Ref<Texture2D> texture = shown->second;
        unread().erase(shown);
        const Picture& picture = result.picture;
        if (picture.width == texture->m_width && picture.height == texture->m_height) {
            if (Renderer::surface()) texture->upload(picture.premultiplied.data());
            return texture;
        }
        log("%s: not a readable picture: %s", result.path.c_str(), picture.error.c_str());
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

TextureCache::~TextureCache() {
    {
        std::lock_guard<std::mutex> guard(m_impl->mutex);
        m_impl->ending = true;
    }
    m_impl->wake.notify_all();
    if (m_impl->worker.joinable()) m_impl->worker.join();
    delete m_impl;
}

Texture2D* TextureCache::load(const std::string& name) {
    if (Texture2D** known = m_impl->named.find(name)) {
        (*known)->m_lastUse = g_purges;
        return *known;
    }
    std::string path = Files::get().fullPath(name);
    if (path.empty()) {
        tellMissing(name);
        return nullptr;
    }
    auto known = m_impl->textures.find(path);
    if (known != m_impl->textures.end()) {
        known->second->m_lastUse = g_purges;
        return m_impl->named.add(name, known->second);
    }
    if (!g_picturesFollow || Files::get().pictureSize(path) == Size())
        return m_impl->add(path, readPicture(path));
    if (Clock::isScripted()) return m_impl->add(path, awaitPicture(path));
    return m_impl->addUnread(path, Files::get().pictureSize(path));
}

// After the surface was lost.
void TextureCache::readAgain(Texture2D* texture) {
    Ref<Texture2D>& shown = unread()[texture->m_path];
    if (shown) return;  // a newer texture of the same file
    shown = texture;
    if (!m_impl->requests.count(texture->m_path)) m_impl->ask(texture->m_path, nullptr);
}

void TextureCache::whenComplete(std::function<void()> draw) {
    if (unread().empty())
        draw();
    else
        m_impl->drawings.push_back(std::move(draw));
}

void TextureCache::loadAsync(const std::string& name, std::function<void(Texture2D*)> done) {
    std::string path = Files::get().fullPath(name);
    if (path.empty()) tellMissing(name);
    auto known = m_impl->textures.find(path);
    if (path.empty() || (known != m_impl->textures.end() && !unread().count(path))) {
        m_impl->answered.push_back({path.empty() ? nullptr : known->second.get(), std::move(done)});
        return;
    }
    auto underWay = m_impl->requests.find(path);
    if (underWay == m_impl->requests.end())
        m_impl->ask(path, std::move(done));
    else
        underWay->second.push_back(std::move(done));
}

void TextureCache::deliver() {
    std::vector<Impl::Finished> finished;
    {
        std::unique_lock<std::mutex> guard(m_impl->mutex);
        // Frames that a script steps take no time: the same run shall load its pictures in the same frame.
        if (Clock::isScripted())
            m_impl->ready.wait(guard, [&] { return m_impl->finished.size() == m_impl->requests.size(); });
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
    if (!unread().empty()) return;
    for (const std::function<void()>& draw : std::exchange(m_impl->drawings, {}))
        draw();
}

Texture2D* TextureCache::find(const std::string& name) const {
    auto known = m_impl->textures.find(Files::get().fullPath(name));
    return known == m_impl->textures.end() ? nullptr : known->second.get();
}

// A full path holds as it stands: its file may be gone.
void TextureCache::remove(const std::string& name) {
    const bool isFullPath = !name.empty() && name[0] == '/';
    m_impl->remove(isFullPath ? name : Files::get().fullPath(name));
}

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

void TextureCache::clear() {
    m_impl->textures.clear();
    m_impl->named.clear();
}

size_t TextureCache::count() const {
    return m_impl->textures.size();
}

size_t TextureCache::coming() const {
    return unread().size();
}

}  // namespace engine
