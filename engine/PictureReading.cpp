/*
 * Reads picture files into RGBA pixels whose colours are multiplied by their alpha. The head of
 * the file decides which SDL_image decoder opens it, if one does; the surface that comes out is
 * converted to one format and copied row by row. The caller gets a Picture either way, with pixels
 * or with the reason in its error. awaitPicture does the same on a thread of its own and waits for
 * it.
 */
#include "engine/PictureReading.h"

#include <SDL.h>
#include <SDL_image.h>

#include <mutex>
#include <thread>

#include "engine/Files.h"
#include "engine/PictureSize.h"

namespace engine {

// The library knows more kinds than we use, and tries them all if one lets it.
static SDL_Surface* decode(const std::string& bytes) {
    static std::once_flag once;  // it would load its decoders on first use, unguarded
    std::call_once(once, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP); });

    using Kind = PictureHead::Kind;
    const Kind kind = readPictureHead(bytes).kind;
    // The stream reads from `bytes` without a copy, and the decoders leave it open, so it is
    // closed below.
    SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    SDL_Surface* surface = nullptr;
    // An older message would otherwise pass for the reason of this failure.
    SDL_ClearError();
    if (kind == Kind::Png && isWholePng(bytes)) surface = IMG_LoadPNG_RW(stream);
    if (kind == Kind::Jpeg) surface = IMG_LoadJPG_RW(stream);
    if (kind == Kind::Webp) surface = IMG_LoadWEBP_RW(stream);
    if (stream) SDL_RWclose(stream);
    if (!surface && !*SDL_GetError())
        SDL_SetError("no picture of a kind and size that can be shown, or cut off");
    return surface;
}

void premultiply(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i + 3 < rgba.size(); i += 4) {
        unsigned alpha = rgba[i + 3];
        if (alpha == 255) continue;
        // Adding 127 rounds to the nearest: 150 at alpha 100 gives 15127 / 255, which is 59, where
        // plain division would give 58.
        for (size_t c = i; c < i + 3; ++c)
            rgba[c] = uint8_t((rgba[c] * alpha + 127) / 255);
    }
}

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
        // Rows of a surface can be longer than their pixels, so each is copied by itself.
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

Picture awaitPicture(const std::string& path) {
    Picture picture;
    std::thread([&] {
        picture = readPicture(path);
        SDL_TLSCleanup();  // its messages for this thread
    }).join();
    return picture;
}

}  // namespace engine
