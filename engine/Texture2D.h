#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"
#include "engine/SharedPages.h"

namespace engine {

// The pixels of a picture file, of a render target or of bytes made by code. Its size is known at once, also
// without a drawing context; the pixels go to the graphics card when it is first drawn, and again after the
// drawing surface was lost.
class Texture2D : public Object {
public:
    // From pixels, 4 bytes each (red, green, blue, alpha, not premultiplied), top row first. Without any the
    // texture is transparent, to be drawn into.
    static Texture2D* create(int width, int height, std::vector<uint8_t> rgba);
    bool init(int width, int height, std::vector<uint8_t> rgba);
    ~Texture2D() override;

    Size getSize() const { return {float(m_width), float(m_height)}; }
    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    // The full path of the file, or empty.
    const std::string& getPath() const { return m_path; }

    // Repeat: a rectangle beyond the picture shows it again. Default is to end at the edge.
    void setRepeat(bool repeat);
    bool isRepeat() const { return m_repeat; }

    void replacePixels(std::vector<uint8_t> rgba);
    // Changes a rectangle, counted from the top left: for what fills up bit by bit, such as the letters of
    // fonts. Only for textures made from pixels.
    void writePixels(int x, int y, int width, int height, const uint8_t* rgba);
    // The copy that is kept for a lost surface; files are read again instead and answer nothing here.
    const std::vector<uint8_t>& getPixels() const { return m_pixels; }

    // Called before the surface may be lost: what was drawn into textures exists nowhere else and is copied.
    static void saveTargets();

    // For the renderer. Small pictures lie on shared pages of the graphics card, others have a texture there.
    // Brings the pixels to it when they are not there; false while a worker still reads them.
    bool prepare();
    int getPage() const { return m_place.page; }  // -1: none
    Rect getShare() const;                        // of the page, or all of its own texture
    void leavePages();
    // The card's name of its own texture, which it has from now on; 0 without a drawing context.
    unsigned glName();
    // Grows whenever a picture changes on the graphics card.
    static unsigned changes();

private:
    friend class TextureCache;
    friend class Renderer;
    void upload(const uint8_t* premultiplied);
    void uploadAlone(const uint8_t* premultiplied);
    bool needsStretching() const;
    bool isComing() const;  // the worker still reads it
    bool isShared() const;
    void becomeTarget();

    int m_width = 0;
    int m_height = 0;
    std::string m_path;
    std::vector<uint8_t> m_pixels;
    SharedPages::Place m_place;
    unsigned m_glName = 0;
    int m_surface = 0;       // the drawing surface that has the pixels
    unsigned m_lastUse = 0;  // counted in calls of TextureCache::removeUnused
    bool m_repeat = false;
    bool m_alone = false;          // never on a shared page
    bool m_stale = false;          // the pixels have to be uploaded again
    bool m_premultiplied = false;  // m_pixels were read back from the card
};

// All pictures that were read from files, by full path: relative names give the same entry.
class TextureCache {
public:
    static TextureCache& get();

    // Reads the file or answers the known entry. Null and one log line when it is missing or damaged.
    Texture2D* load(const std::string& name);
    // Reads on a worker. The callback comes on the main thread in a later frame, exactly once for each
    // request, with null when the file is missing or broken.
    void loadAsync(const std::string& name, std::function<void(Texture2D*)> done);
    // For what is drawn into a texture once: runs it when all pictures that are shown have their pixels, at
    // once as a rule.
    void whenComplete(std::function<void()> draw);
    // Called by the director: runs the callbacks of finished requests.
    void deliver();

    Texture2D* find(const std::string& name) const;  // null when not loaded
    void remove(const std::string& name);
    // Drops what only the cache holds. Of what was shown last it keeps so many bytes, for the next screen.
    void removeUnused(size_t kept = 0);
    void clear();
    size_t count() const;
    size_t coming() const;  // pictures that are shown, but still being read

private:
    friend class Texture2D;
    TextureCache();
    ~TextureCache();
    void readAgain(Texture2D* texture);
    struct Impl;
    Impl* m_impl;
};

}  // namespace engine
