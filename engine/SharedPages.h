#pragma once

#include <memory>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

// Large textures on the graphics card that small pictures and letters share: what lies on one page is drawn
// in one call. Each picture has its own edge pixels repeated around it, so that no neighbour's colour is
// mixed in where it is drawn larger, smaller or turned. Only Texture2D and the renderer know of them; main
// thread only.
class SharedPages {
public:
    static SharedPages& get();

    // A picture's room: page, and its upper left pixel there.
    struct Place {
        int page = -1;
        int x = 0;
        int y = 0;
        explicit operator bool() const { return page >= 0; }
    };
    static bool isSmall(int width, int height);
    // Finds room, on a new page if need be. Works without a drawing context.
    Place add(int width, int height);
    // Others may use the room at once. A page that is empty leaves the graphics card.
    void remove(Place place);
    // Pixels multiplied by their alpha, top row first.
    void write(Place place, int width, int height, const uint8_t* pixels);
    // Reads them back.
    std::vector<uint8_t> read(Place place, int width, int height);

    // What takes a point of the picture (0 to 1) to the page.
    static Rect share(Place place, int width, int height);
    // Every page is white here, for what is drawn in plain colour.
    static Vec2 white();
    // The page on the present drawing surface; pictures have to be written again on a new one.
    unsigned glName(int page);
    int count() const;  // pages in use

private:
    SharedPages();
    ~SharedPages();
    struct Page;
    std::vector<std::unique_ptr<Page>> m_pages;  // null: none of that number now
};

}  // namespace engine
