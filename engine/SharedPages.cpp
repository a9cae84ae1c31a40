#include "engine/SharedPages.h"

#include <GLES2/gl2.h>

#include <algorithm>

#include "engine/Renderer.h"

namespace engine {

namespace {

constexpr int kPageSize = 2048;
// Larger ones have a texture of their own: they would fill a page by themselves.
constexpr int kLargest = kPageSize * kPageSize / 8;
// Icons, letters and the like are seen together everywhere. They have pages for themselves, so that a few
// backgrounds do not spread them over many.
constexpr int kSmall = 256 * 256;
constexpr int kEdge = 1;
// Rows are as high as their first picture, rounded up for others of about this height.
constexpr int kStep = 8;
constexpr int kWhite = 2;  // pixels of the white square in the upper left corner of every page

int rounded(int height) {
    return (height + kStep - 1) / kStep * kStep;
}

}  // namespace

// Pictures stand side by side in rows. The rows of a page, and the parts of a row, lie next to each other
// without gaps, and join their neighbours when they become free.
struct SharedPages::Page {
    struct Part {
        int x;
        int width;
        bool free;
        bool isFree() const { return free; }
    };
    struct Row {
        int y;
        int height;
        std::vector<Part> parts;
        bool isFree() const { return parts.size() == 1 && parts[0].free; }
    };
    std::vector<Row> rows{{0, kPageSize, {{0, kPageSize, true}}}};
    bool isForSmall = false;
    int pictures = 0;
    unsigned name = 0;  // on the graphics card, of the surface `owner`
    int owner = 0;

    ~Page() {
        if (name && owner == Renderer::surface()) glDeleteTextures(1, &name);
    }

    // How much would be lost by putting a picture there: little in a row of its height, more in a new row,
    // most in a row that is far too high. Negative when there is no room.
    static int loss(const Row& row, int width, int height) {
        if (row.height < height) return -1;
        const auto hasRoom = [&](const Part& part) { return part.free && part.width >= width; };
        if (std::none_of(row.parts.begin(), row.parts.end(), hasRoom)) return -1;
        if (row.isFree()) return kPageSize + row.height;
        const int wasted = row.height - height;
        return wasted <= kStep + height / 4 ? wasted : 2 * kPageSize + wasted;
    }
    int bestRow(int width, int height, int& least) const {
        int best = -1;
        for (size_t i = 0; i < rows.size(); ++i) {
            const int lost = loss(rows[i], width, height);
            if (lost < 0 || (least >= 0 && lost >= least)) continue;
            least = lost;
            best = int(i);
        }
        return best;
    }

    void put(size_t index, int width, int height, Place& place) {
        const int left = rows[index].height - rounded(height);
        if (rows[index].isFree() && left >= kStep) {
            rows[index].height -= left;
            const int below = rows[index].y + rows[index].height;
            rows.insert(rows.begin() + long(index) + 1, {below, left, {{0, kPageSize, true}}});
        }
        std::vector<Part>& parts = rows[index].parts;
        size_t at = 0;
        while (!parts[at].free || parts[at].width < width)
            ++at;
        place.x = parts[at].x;
        place.y = rows[index].y;
        const int rest = parts[at].width - width;
        parts[at] = {place.x, width, false};
        if (rest > 0) parts.insert(parts.begin() + long(at) + 1, {place.x + width, rest, true});
        ++pictures;
    }

    void remove(const Place& place) {
        --pictures;
        size_t index = 0, at = 0;
        while (rows[index].y != place.y)
            ++index;
        std::vector<Part>& parts = rows[index].parts;
        while (parts[at].x != place.x)
            ++at;
        parts[at].free = true;
        joinFree(parts, at, &Part::width);
        if (rows[index].isFree()) joinFree(rows, index, &Row::height);
    }

    // One that has become free and its free neighbours are one from now on.
    template <class T>
    static void joinFree(std::vector<T>& all, size_t at, int T::*length) {
        if (at + 1 < all.size() && all[at + 1].isFree()) {
            all[at].*length += all[at + 1].*length;
            all.erase(all.begin() + long(at) + 1);
        }
        if (at > 0 && all[at - 1].isFree()) {
            all[at - 1].*length += all[at].*length;
            all.erase(all.begin() + long(at));
        }
    }
};

SharedPages& SharedPages::get() {
    static auto* pages = new SharedPages;  // textures may die while the program ends
    return *pages;
}

SharedPages::SharedPages() = default;
SharedPages::~SharedPages() = default;

bool SharedPages::isSmall(int width, int height) {
    return std::max(width, height) <= kPageSize / 2 && width * height <= kLargest;
}

Vec2 SharedPages::white() {
    constexpr float kMiddle = float(kEdge) + float(kWhite) / 2;
    return {kMiddle / kPageSize, kMiddle / kPageSize};
}

SharedPages::Place SharedPages::add(int width, int height) {
    const bool isSmall = width * height <= kSmall;
    width += 2 * kEdge;
    height += 2 * kEdge;
    Place place;
    int least = -1, row = -1;
    for (size_t i = 0; i < m_pages.size(); ++i) {
        if (!m_pages[i] || m_pages[i]->isForSmall != isSmall) continue;
        const int found = m_pages[i]->bestRow(width, height, least);
        if (found < 0) continue;
        row = found;
        place.page = int(i);
    }
    if (row < 0) {
        const auto unused = std::find(m_pages.begin(), m_pages.end(), nullptr);
        place.page = int(unused - m_pages.begin());
        if (unused == m_pages.end()) m_pages.emplace_back();
        Page& page = *(m_pages[size_t(place.page)] = std::make_unique<Page>());
        page.isForSmall = isSmall;
        Place white;
        page.put(0, kWhite + 2 * kEdge, kWhite + 2 * kEdge, white);
        row = page.bestRow(width, height, least);
    }
    m_pages[size_t(place.page)]->put(size_t(row), width, height, place);
    place.x += kEdge;
    place.y += kEdge;
    return place;
}

void SharedPages::remove(Place place) {
    std::unique_ptr<Page>& page = m_pages[size_t(place.page)];
    page->remove({place.page, place.x - kEdge, place.y - kEdge});
    if (page->pictures == 1) page = nullptr;  // only the white square is left
}

Rect SharedPages::share(Place place, int width, int height) {
    constexpr float kPixel = 1.0f / kPageSize;
    return {float(place.x) * kPixel, float(place.y) * kPixel, float(width) * kPixel, float(height) * kPixel};
}

unsigned SharedPages::glName(int number) {
    Page& page = *m_pages[size_t(number)];
    if (page.name && page.owner == Renderer::surface()) return page.name;
    page.owner = Renderer::surface();
    glGenTextures(1, &page.name);
    glBindTexture(GL_TEXTURE_2D, page.name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, kPageSize, kPageSize, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    const std::vector<uint8_t> white(size_t(kWhite * kWhite) * 4, 255);
    write({number, kEdge, kEdge}, kWhite, kWhite, white.data());
    return page.name;
}

void SharedPages::write(Place place, int width, int height, const uint8_t* pixels) {
    glBindTexture(GL_TEXTURE_2D, glName(place.page));
    // With the edges repeated: row -1 is row 0 again, and so on.
    const size_t row = size_t(width) * 4, wide = row + 2 * kEdge * 4;
    std::vector<uint8_t> framed(wide * size_t(height + 2 * kEdge));
    for (int y = -kEdge; y < height + kEdge; ++y) {
        const uint8_t* from = pixels + size_t(std::clamp(y, 0, height - 1)) * row;
        uint8_t* to = &framed[size_t(y + kEdge) * wide];
        std::memcpy(to, from, 4);
        std::memcpy(to + 4, from, row);
        std::memcpy(to + 4 + row, from + row - 4, 4);
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, place.x - kEdge, place.y - kEdge, width + 2 * kEdge, height + 2 * kEdge,
                    GL_RGBA, GL_UNSIGNED_BYTE, framed.data());
}

std::vector<uint8_t> SharedPages::read(Place place, int width, int height) {
    return readTexture(glName(place.page), place.x, place.y, width, height);
}

int SharedPages::count() const {
    return int(
        std::count_if(m_pages.begin(), m_pages.end(), [](const auto& page) { return page != nullptr; }));
}

}  // namespace engine
