/*
 * Keeps pictures on the graphics card through OpenGL ES and brings them there when they are first
 * needed. Creating a texture only stores its size and pixels; prepare() uploads them when the
 * surface is new or the pixels are stale, from a file, from saved premultiplied pixels or from
 * plain ones. Small pictures that do not repeat share pages until they need a texture of their
 * own. Textures that were drawn into must be read back by saveTargets() while their surface still
 * lives, so that prepare() can restore them on the next one.
 */
#include "engine/Texture2D.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include "engine/Clock.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "engine/PictureReading.h"
#include "engine/Renderer.h"

namespace engine {

namespace {

// 100 becomes 128, while 64 stays 64.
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

// Grows with each upload and each becomeTarget(), so two equal readings of changes() mean that
// neither happened in between.
unsigned g_changes = 0;

}  // namespace

Texture2D* Texture2D::create(int width, int height, std::vector<uint8_t> rgba) {
    return make<Texture2D>(width, height, std::move(rgba));
}

bool Texture2D::init(int width, int height, std::vector<uint8_t> rgba) {
    // Four bytes per pixel: 2 x 3 pixels need 24. Empty pixels are accepted and are filled with
    // transparent ones on upload.
    if (width <= 0 || height <= 0 || (!rgba.empty() && rgba.size() != size_t(width) * size_t(height) * 4)) {
        log("Texture2D: %zu bytes are no picture of %d x %d pixels", rgba.size(), width, height);
        return false;
    }
    m_width = width;
    m_height = height;
    m_lastUse = purges();
    m_pixels = std::move(rgba);
    return true;
}

Texture2D::~Texture2D() {
    targets().erase(this);
    if (m_place) SharedPages::get().remove(m_place);
    // A name belongs to its surface. On a later one the same number may stand for another texture,
    // which must not be deleted.
    if (m_glName && m_surface == Renderer::surface()) glDeleteTextures(1, &m_glName);
}

// Older cards repeat only pictures whose sides are powers of two.
bool Texture2D::needsStretching() const {
    // A repeating picture of 100 x 64 is stretched, one of 128 x 64 is not. The question to SDL
    // needs a current GL context.
    return m_repeat && (m_width != nextPowerOfTwo(m_width) || m_height != nextPowerOfTwo(m_height)) &&
           !SDL_GL_ExtensionSupported("GL_OES_texture_npot");
}

void Texture2D::setRepeat(bool repeat) {
    if (repeat == m_repeat) return;
    // Set before leavePages(), whose upload reads it to choose the wrapping.
    m_repeat = repeat;
    if (m_place) return leavePages();  // there it cannot repeat
    if (!m_glName || m_surface != Renderer::surface()) return;
    if (needsStretching()) {
        // The picture on the card has the wrong size for repeating, so the next prepare() uploads
        // it again, stretched.
        m_stale = true;
        return;
    }
    glBindTexture(GL_TEXTURE_2D, m_glName);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

bool Texture2D::isComing() const {
    auto known = comingPictures().find(m_path);
    // The path alone is not enough: the entry may belong to another texture of the same file.
    return known != comingPictures().end() && known->second == this;
}

bool Texture2D::prepare() {
    m_lastUse = purges();
    const int surface = Renderer::surface();
    if (m_surface == surface && !m_stale && (m_place || m_glName)) return true;
    if (!surface) {  // only counted
        // Reserves the place without any pixels. m_surface stays as it was, so the upload follows
        // once there is a surface.
        if (!m_place && isShared()) m_place = SharedPages::get().add(m_width, m_height);
        return true;
    }
    if (!m_path.empty()) {
        const bool follows = !mayWait();
        if (follows) TextureCache::get().readAgain(this);
        // False means that the picture is not there yet and this draw has to do without it.
        // Drawing into a texture does not wait: the picture is read at once, even if that holds up
        // the frame.
        if ((follows || isComing()) && !Renderer::drawsIntoTexture()) return false;
        if (follows)
            log("%s: holds up a frame: it is drawn into a texture before it is there", m_path.c_str());
        // The entry erased next might hold the last reference.
        Ref<Texture2D> keep = this;
        if (isComing()) comingPictures().erase(m_path);
        Picture picture = Clock::isScripted() ? awaitPicture(m_path) : readPicture(m_path);
        if (picture.width != m_width || picture.height != m_height) {
            log("%s: this picture is gone or has changed: %s", m_path.c_str(), picture.error.c_str());
            // The upload reads exactly width x height x 4 bytes, so a picture of another size is
            // replaced by a transparent one of the expected size.
            picture.premultiplied.assign(size_t(m_width) * size_t(m_height) * 4, 0);
        }
        upload(picture.premultiplied.data());
    } else if (m_premultiplied) {
        upload(m_pixels.data());
        // Saved pixels are needed only once; saveTargets() reads them anew from the card.
        m_pixels = {};
        m_premultiplied = false;
    } else {
        // Works on a copy, since m_pixels must stay plain for later uploads. Multiplied twice, 255
        // at alpha 128 would sink to 128 and then to 64.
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
    // Must come before the upload below, or isShared() would send the picture back to a page.
    m_alone = true;
    if (!m_place) return;
    SharedPages& pages = SharedPages::get();
    const bool isThere = Renderer::surface() && m_surface == Renderer::surface() && !m_stale;
    std::vector<uint8_t> pixels;
    // Read before the place is given up. A picture that is not on the card needs no copy:
    // prepare() fetches it from its source.
    if (isThere) pixels = pages.read(m_place, m_width, m_height);
    pages.remove(std::exchange(m_place, {}));
    if (isThere) upload(pixels.data());
}

unsigned Texture2D::glName() {
    leavePages();
    // 0 when there is no surface or the picture is still on its way.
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
    // Compared before m_surface is overwritten. The old name is only forgotten, not deleted.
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
    // The default filter expects mipmaps, and without them the texture would count as incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);

    int width = m_width, height = m_height;
    SDL_Surface* stretched = nullptr;
    if (needsStretching()) {
        SDL_Surface* original = SDL_CreateRGBSurfaceWithFormatFrom(
            const_cast<uint8_t*>(premultiplied), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
        // 100 x 60 becomes 128 x 64. If a step fails, the picture is uploaded in its own size.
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
        // A single transparent pixel stands in, so the name remains usable.
        const uint8_t nothing[4] = {};
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, nothing);
    } else {
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, premultiplied);
    }
    // Freed only after the upload, which may read from its pixels.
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
    // Nothing reaches the card before the next prepare().
    m_stale = true;
}

void Texture2D::writePixels(int x, int y, int width, int height, const uint8_t* rgba) {
    // Compares with m_width - x instead of adding x and width, a sum that could overflow.
    if (x < 0 || y < 0 || width <= 0 || height <= 0 || width > m_width - x || height > m_height - y) {
        log("Texture2D: %d x %d pixels at %d, %d are not within %d x %d", width, height, x, y, m_width,
            m_height);
        return;
    }
    m_pixels.resize(size_t(m_width) * size_t(m_height) * 4);
    // In a picture 10 wide, a block at 2, 3 starts at byte (3 * 10 + 2) * 4 = 128.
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
        // Textures of an earlier surface keep the pixels saved from it.
        if (!texture->m_glName || texture->m_surface != surface) continue;
        texture->m_pixels = readTexture(texture->m_glName, 0, 0, texture->m_width, texture->m_height);
        texture->m_premultiplied = true;
    }
}

}  // namespace engine
