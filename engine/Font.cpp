#include "engine/Font.h"

#include <SDL_ttf.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>

#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "engine/Renderer.h"
#include "engine/Utf8.h"
#include "engine/View.h"
#include "engine/Worker.h"

namespace engine {

namespace {

constexpr int kPageSize = 256;
constexpr int kSmallest = 4;
constexpr int kLargest = 300;
constexpr size_t kMostNames = 1000;  // that are remembered
// Letters that were shown once are kept up to this size; then all pages go, and what is on the screen draws
// its own anew.
constexpr size_t kMostBytes = 64 << 20;
constexpr uint64_t kPatient = 3600;  // frames until a screen that needs more is thought to have gone

// Letters of all fonts share these pages. They are filled in rows from the top.
struct Pages {
    std::vector<Ref<Texture2D>> textures;
    Texture2D* open = nullptr;  // the one that is being filled
    int x = 0, y = 0, rowHeight = 0;
    size_t bytes = 0;

    Texture2D* place(int width, int height, int& left, int& top) {
        if (width > kPageSize || height > kPageSize) {
            left = top = 0;
            return add(width, height);
        }
        if (x + width > kPageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (!open || y + height > kPageSize) {
            open = add(kPageSize, kPageSize);
            x = y = rowHeight = 0;
        }
        left = x;
        top = y;
        x += width;
        rowHeight = std::max(rowHeight, height);
        return open;
    }

    Texture2D* add(int width, int height) {
        // White and see-through, so that no dark edge is mixed into the letters.
        std::vector<uint8_t> clear(size_t(width) * size_t(height) * 4, 255);
        bytes += 2 * clear.size();  // here and on the graphics card
        for (size_t i = 3; i < clear.size(); i += 4)
            clear[i] = 0;
        return textures.emplace_back(Texture2D::create(width, height, std::move(clear)));
    }
};

// A font of the system, for letters that the game's own do not have. It is large, and other programs use it
// as well: the system keeps one copy in memory for all.
struct SpareFile {
    const void* bytes = nullptr;
    size_t size = 0;

    // Reads all of it, so that no letter waits for the disk later.
    void map(const std::string& file) {
        const int descriptor = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
        struct stat status {};
        if (descriptor >= 0 && fstat(descriptor, &status) == 0 && status.st_size > 0) {
            void* place =
                mmap(nullptr, size_t(status.st_size), PROT_READ, MAP_PRIVATE | MAP_POPULATE, descriptor, 0);
            if (place != MAP_FAILED) {
                bytes = place;
                size = size_t(status.st_size);
            }
        }
        if (descriptor >= 0) ::close(descriptor);
    }
};

// The fonts, their letters and the size of a design point in pixels for which the letters were drawn.
struct Library {
    std::map<std::pair<std::string, int>, Ref<Font>> fonts;
    std::set<std::string> unreadable;
    std::set<std::string> missing;  // names that the log has told
    std::map<std::string, std::shared_ptr<const std::string>>
        files;  // by full path; fonts read them all the time
    std::atomic<const SpareFile*> spare{nullptr};
    const SpareFile* usedSpare = nullptr;  // for which texts were arranged
    bool isSpareSought = false;
    // What texts ask for, as long as the names lead to the same files.
    std::map<std::pair<std::string, int>, Font*> found;
    unsigned foundIn = 0;
    std::string foundDefault;
    Pages pages;
    uint64_t pagesSince = 0;  // the frame in which they were begun
    size_t mostBytes = kMostBytes;
    float pixelsPerPoint = 1;
    unsigned epoch = 1;
    uint64_t checkedInFrame = 0;  // plus one

    // Whether the pages are to go. A screen that fills them by itself gets twice the room that it needs: what
    // it shows was all drawn in their first frame. What came later may have gone already.
    bool areFull(uint64_t frame) {
        const uint64_t age = frame - pagesSince;
        if (age == 1) mostBytes = std::max(kMostBytes, 2 * pages.bytes);
        return pages.bytes > (age > kPatient ? kMostBytes : mostBytes);
    }

    void dropPages(uint64_t frame) {
        for (Texture2D* page : pages.textures)
            keepUntilFrameEnd(page);
        pages = {};
        pagesSince = frame;
        mostBytes = kMostBytes;
        ++epoch;
    }
};

// Never deleted: texts may outlive everything static.
Library& library() {
    static Library* const fonts = [] {
        for (const char* folder : {"/usr/share/fonts/", "/system/fonts/"})
            Files::get().alsoReadFrom(folder);
        return new Library;
    }();
    return *fonts;
}

const char* const kSystemFonts[] = {
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/system/fonts/NotoSansCJK-Regular.ttc",
    "/system/fonts/DroidSansFallback.ttf",
    "/system/fonts/Roboto-Regular.ttf",
};

// Has a worker find the font for missing letters. Until it is there they stay blank, or boxes.
void seekSpare() {
    static auto* worker = new Worker;
    if (std::exchange(library().isSpareSought, true)) return;
    worker->add([] {
        for (const char* path : kSystemFonts) {
            auto file = std::make_unique<SpareFile>();
            file->map(path);
            if (!file->bytes) continue;
            library().spare = file.release();
            return;
        }
    });
    if (!mayWait()) return;
    worker->finish();
    library().usedSpare = library().spare;
}

TTF_Font* openFont(const void* bytes, size_t length, int size) {
    if (!TTF_WasInit() && TTF_Init() != 0) {
        log("Fonts cannot be used: %s", TTF_GetError());
        return nullptr;
    }
    TTF_Font* font = TTF_OpenFontRW(SDL_RWFromConstMem(bytes, int(length)), 1, size);
    if (font) TTF_SetFontHinting(font, TTF_HINTING_LIGHT);
    return font;
}

// Texts may name any file. No other is read, for it could be a large one.
bool isFontName(const std::string& path) {
    std::string end = path.substr(path.size() - std::min<size_t>(path.size(), 4));
    std::transform(end.begin(), end.end(), end.begin(),
                   [](char letter) { return char(std::tolower(letter)); });
    return end == ".ttf" || end == ".otf" || end == ".ttc";
}

TTF_Font* openFont(const std::string& path, int size) {
    std::shared_ptr<const std::string> file;
    const auto known = library().files.find(path);
    if (known != library().files.end())
        file = known->second;
    else if (isFontName(path))
        file = Files::get().share(path);
    TTF_Font* font = file && !file->empty() ? openFont(file->data(), file->size(), size) : nullptr;
    if (font)
        library().files[path] = file;
    else if (library().unreadable.insert(path).second)
        log("%s is no font", path.c_str());
    return font;
}

// Scripts without blanks break between any two letters.
bool isWide(char32_t letter) {
    return (letter >= 0x2E80 && letter < 0xD7B0) || (letter >= 0xF900 && letter < 0xFB00) ||
           (letter >= 0xFF00 && letter < 0xFFF0) || (letter >= 0x20000 && letter < 0x40000);
}

// Punctuation that may not begin a line.
bool staysBehind(char32_t letter) {
    static const std::u32string closing = U"!),.:;?]}%、。〉》」』】〕〗，．：；？！）］｝％…—’”";
    return closing.find(letter) != std::u32string::npos;
}

bool staysBefore(char32_t letter) {
    static const std::u32string opening = U"([{〈《「『【〔〖（［｛‘“";
    return opening.find(letter) != std::u32string::npos;
}

bool mayBreakBetween(char32_t before, char32_t after) {
    if (before == ' ') return true;
    if (!isWide(before) && !isWide(after)) return false;
    return !staysBehind(after) && !staysBefore(before);
}

}  // namespace

struct Font::Impl {
    struct Letter {
        float advance = 0;
        bool drawn = false;
        Texture2D* page = nullptr;
        Rect uv;
        Rect place;  // from the pen on the baseline
    };

    std::string path;
    int size = 0;
    TTF_Font* face = nullptr;   // for measures: a text is as wide in every window
    TTF_Font* drawn = nullptr;  // for pictures: as large as the window shows them
    TTF_Font* spare = nullptr;  // for letters that this font does not have
    TTF_Font* spareDrawn = nullptr;
    bool isSpareOpened = false;
    float lineHeight = 0;
    float ascent = 0;
    unsigned epoch = 0;
    std::unordered_map<char32_t, Letter> letters;

    ~Impl() {
        if (drawn != face && drawn) TTF_CloseFont(drawn);
        if (face) TTF_CloseFont(face);
        if (spareDrawn != spare && spareDrawn) TTF_CloseFont(spareDrawn);
        if (spare) TTF_CloseFont(spare);
    }

    int pixels() const { return int(std::lround(size * library().pixelsPerPoint)); }

    // Whether the letter has to come from a font of the system.
    bool comesFromSpare(char32_t code) {
        if (!face || code <= ' ' || TTF_GlyphIsProvided32(face, code)) return false;
        seekSpare();
        const SpareFile* file = library().spare;
        if (file && !std::exchange(isSpareOpened, true)) {
            spare = spareDrawn = openFont(file->bytes, file->size, size);
            if (spare && pixels() != size) spareDrawn = openFont(file->bytes, file->size, pixels());
        }
        return spare && TTF_GlyphIsProvided32(spare, code);
    }

    Letter& letter(char32_t code) {
        followWindow();
        auto [found, isNew] = letters.try_emplace(code);
        if (isNew) {
            int advance = 0;
            if (code == '\t') code = ' ';
            if (face && code >= ' ')
                TTF_GlyphMetrics32(comesFromSpare(code) ? spare : face, code, nullptr, nullptr, nullptr,
                                   nullptr, &advance);
            found->second.advance = float(advance);
        }
        return found->second;
    }

    const Letter& drawnLetter(char32_t code) {
        Letter& result = letter(code);
        if (!result.drawn) draw(code, result);
        return result;
    }

    void followWindow() {
        if (epoch == library().epoch) return;
        epoch = library().epoch;
        letters.clear();
        if (drawn != face && drawn) TTF_CloseFont(drawn);
        drawn = face;
        if (face && pixels() != size) drawn = openFont(path, pixels());
        if (spareDrawn != spare && spareDrawn) TTF_CloseFont(spareDrawn);
        spareDrawn = spare;
        const SpareFile* file = library().spare;
        if (spare && pixels() != size) spareDrawn = openFont(file->bytes, file->size, pixels());
    }

    void draw(char32_t code, Letter& letter) {
        letter.drawn = true;
        if (!drawn || code <= ' ') return;
        TTF_Font* source = comesFromSpare(code) && spareDrawn ? spareDrawn : drawn;
        int left = 0, top = 0;
        TTF_GlyphMetrics32(source, code, &left, nullptr, nullptr, &top, nullptr);
        SDL_Surface* surface = TTF_RenderGlyph32_Blended(source, code, {255, 255, 255, 255});
        if (!surface) return;
        // The picture is a whole line high and begins at the pen, or left of it for letters that reach back.
        int originX = std::max(0, -left);
        int originY = TTF_FontAscent(source) + std::max(0, top - TTF_FontAscent(source));
        SDL_Rect box = filledPart(surface);
        if (box.w > 0) {
            // One clear pixel around it keeps neighbours out when it is drawn larger or turned.
            int width = box.w + 2, height = box.h + 2, x = 0, y = 0;
            letter.page = library().pages.place(width, height, x, y);
            store(letter.page, surface, box, x + 1, y + 1);
            const Size page = letter.page->getSize();
            float scale = float(drawn == face ? 1 : size / std::round(size * library().pixelsPerPoint));
            letter.uv = {float(x) / page.width, float(y) / page.height, float(width) / page.width,
                         float(height) / page.height};
            letter.place = {(box.x - originX - 1) * scale, (originY - box.y - box.h - 1) * scale,
                            width * scale, height * scale};
        }
        SDL_FreeSurface(surface);
    }

    static uint8_t alphaAt(const SDL_Surface* surface, int x, int y) {
        const uint8_t* row = static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
        uint32_t pixel;
        std::memcpy(&pixel, row + size_t(x) * 4, 4);
        return uint8_t((pixel & surface->format->Amask) >> surface->format->Ashift);
    }

    static SDL_Rect filledPart(const SDL_Surface* surface) {
        int left = surface->w, right = -1, top = surface->h, bottom = -1;
        for (int y = 0; y < surface->h; ++y) {
            for (int x = 0; x < surface->w; ++x) {
                if (!alphaAt(surface, x, y)) continue;
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
                bottom = std::max(bottom, y);
            }
        }
        return right < 0 ? SDL_Rect{} : SDL_Rect{left, top, right - left + 1, bottom - top + 1};
    }

    static void store(Texture2D* page, const SDL_Surface* surface, SDL_Rect box, int x, int y) {
        std::vector<uint8_t> pixels(size_t(box.w) * box.h * 4, 255);
        for (int row = 0; row < box.h; ++row)
            for (int column = 0; column < box.w; ++column)
                pixels[(size_t(row) * box.w + column) * 4 + 3] =
                    alphaAt(surface, box.x + column, box.y + row);
        page->writePixels(x, y, box.w, box.h, pixels.data());
    }
};

Font::Font() : m_impl(new Impl) {}
Font::~Font() = default;

// Null for what is no font file.
Font* Font::open(const std::string& path, int size) {
    if (path.empty() || library().unreadable.count(path)) return nullptr;
    Ref<Font>& font = library().fonts[{path, size}];
    if (font) return font;
    TTF_Font* face = openFont(path, size);
    if (!face) return nullptr;
    font = new Font;
    Impl& impl = *font->m_impl;
    impl.path = path;
    impl.size = size;
    impl.face = impl.drawn = face;
    impl.ascent = float(TTF_FontAscent(face));
    impl.lineHeight = std::max(float(TTF_FontLineSkip(face)), impl.ascent - float(TTF_FontDescent(face)));
    return font;
}

Font* Font::get(const std::string& name, float size) {
    Director& director = Director::get();
    if (size <= 0) size = director.getDefaultFontSize();
    int points = std::clamp(int(std::lround(size)), kSmallest, kLargest);

    Library& known = library();
    Files& files = Files::get();
    if (known.foundIn != files.generation() || known.foundDefault != director.getDefaultFont()) {
        known.found.clear();
        known.foundIn = files.generation();
        known.foundDefault = director.getDefaultFont();
    }
    if (known.found.size() >= kMostNames) known.found.clear();
    Font*& font = known.found[{name, points}];
    auto openNamed = [&](const std::string& wanted) {
        const std::string path = files.fullPath(wanted);
        if (path.empty() && !wanted.empty() && known.missing.insert(wanted).second)
            log("%s: font not found", wanted.c_str());
        return open(path, points);
    };
    if (!font) font = openNamed(name);
    if (!font) font = openNamed(known.foundDefault);
    for (const char* path : kSystemFonts)
        if (!font) font = open(files.fullPath(path), points);
    if (font) return font;

    // Without any font texts are blank, but windows still open.
    Ref<Font>& blank = library().fonts[{"", points}];
    if (!blank) {
        log("No font can be read: texts stay blank");
        blank = new Font;
        blank->m_impl->size = points;
        blank->m_impl->ascent = float(points) * 0.8f;
        blank->m_impl->lineHeight = float(points);
    }
    return blank;
}

unsigned Font::epoch() {
    Director& director = Director::get();
    Library& fonts = library();
    const uint64_t frame = director.getFrameNumber();
    if (fonts.checkedInFrame == frame + 1) return fonts.epoch;
    fonts.checkedInFrame = frame + 1;
    const SpareFile* spare = fonts.spare;
    if (std::exchange(fonts.usedSpare, spare) != spare) ++fonts.epoch;
    View* view = director.getView();
    float scale = view ? float(view->getPixelHeight()) / director.getWinSize().height : 1;
    scale = std::clamp(scale, 1.0f, 4.0f);
    if (scale == fonts.pixelsPerPoint && !fonts.areFull(frame)) return fonts.epoch;
    fonts.pixelsPerPoint = scale;
    fonts.dropPages(frame);
    return fonts.epoch;
}

float Font::pixelsPerPoint() {
    return library().pixelsPerPoint;
}

float Font::measure(std::string_view text) const {
    float width = 0;
    for (size_t at = 0; char32_t code = utf8::next(text, at);)
        width += m_impl->letter(code).advance;
    return width;
}

float Font::getLineHeight() const {
    return m_impl->lineHeight;
}

float Font::getAscent() const {
    return m_impl->ascent;
}

size_t Font::fit(std::string_view text, float width, bool lineStart) const {
    float used = 0;
    char32_t before = 0;
    size_t lastBreak = 0;
    for (size_t at = 0, start = 0;; start = at) {
        char32_t code = utf8::next(text, at);
        if (!code) return text.size();
        if (before && mayBreakBetween(before, code)) lastBreak = start;
        used += m_impl->letter(code).advance;
        // A blank at the end of a line needs no room.
        if (used > width && code != ' ') {
            if (lastBreak > 0 || !lineStart) return lastBreak;
            return before ? start : at;
        }
        before = code;
    }
}

TextLayout Font::layout(std::string_view text, const TextStyle& style) {
    epoch();
    TextLayout result;
    std::vector<TextLayout::Line>& lines = result.lines;
    for (size_t start = 0; start <= text.size();) {
        size_t end = std::min(text.find_first_of("\r\n", start), text.size());
        size_t from = start;
        do {
            std::string_view rest = text.substr(from, end - from);
            size_t length = style.box.width > 0 ? fit(rest, style.box.width) : rest.size();
            std::string_view line = rest.substr(0, length);
            while (length < rest.size() && !line.empty() && line.back() == ' ')
                line.remove_suffix(1);
            lines.push_back({from, line.size(), measure(line), {}});
            from += length;
        } while (from < end);
        start = end + 1;
        if (start < text.size() && text[end] == '\r' && text[start] == '\n') ++start;
    }

    float lineHeight = m_impl->lineHeight;
    // A line is left out when more than half of it would lie outside the box.
    if (style.box.height > 0) {
        size_t room = size_t(std::max(1.0f, std::floor(style.box.height / lineHeight + 0.5f)));
        if (lines.size() > room) lines.resize(room);
    }
    for (const TextLayout::Line& line : lines)
        result.widestLine = std::max(result.widestLine, line.width);
    result.size = {result.widestLine, lineHeight * float(lines.size())};

    float areaWidth = style.box.width > 0 ? style.box.width : result.size.width;
    float areaHeight = style.box.height > 0 ? style.box.height : result.size.height;
    float spare = areaHeight - result.size.height;
    float top = areaHeight;
    if (style.vertical == VAlign::Center) top -= spare / 2;
    if (style.vertical == VAlign::Bottom) top -= spare;

    // Letters stand on whole pixels, or they would look washed out.
    float grid = library().pixelsPerPoint;
    auto snap = [grid](float value) { return std::round(value * grid) / grid; };
    result.glyphs.reserve(text.size());
    for (TextLayout::Line& line : lines) {
        float x = 0;
        if (style.horizontal == HAlign::Center) x = (areaWidth - line.width) / 2;
        if (style.horizontal == HAlign::Right) x = areaWidth - line.width;
        line.corner = {x, top - lineHeight};
        float baseline = snap(top - m_impl->ascent);
        top -= lineHeight;
        for (size_t at = 0; char32_t code = utf8::next(text.substr(line.start, line.length), at);) {
            const Impl::Letter& letter = m_impl->drawnLetter(code);
            if (letter.page) {
                result.glyphs.push_back({letter.page, letter.uv, letter.place});
                Rect& place = result.glyphs.back().place;
                place.x += snap(x);
                place.y += baseline;
            }
            x += letter.advance;
        }
    }
    return result;
}

void drawGlyphs(Renderer& renderer, const Transform& transform, const std::vector<Glyph>& glyphs,
                Color4B color) {
    if (color.a == 0) return;
    Transform place = transform;
    if (place.a == 1 && place.d == 1 && place.b == 0 && place.c == 0) {
        Vec2 pixels = renderer.getPixelScale();
        place.tx = std::round(place.tx * pixels.x) / pixels.x;
        place.ty = std::round(place.ty * pixels.y) / pixels.y;
    }
    for (const Glyph& glyph : glyphs) {
        const Rect& box = glyph.place;
        const Rect& uv = glyph.uv;
        Vec2 a = place.apply({box.x, box.y}), b = place.apply({box.right(), box.y});
        Vec2 c = place.apply({box.x, box.top()}), d = place.apply({box.right(), box.top()});
        const Vertex corners[] = {{a.x, a.y, uv.x, uv.top(), color},
                                  {b.x, b.y, uv.right(), uv.top(), color},
                                  {c.x, c.y, uv.x, uv.y, color},
                                  {d.x, d.y, uv.right(), uv.y, color}};
        renderer.quad(glyph.page, Blend::normal(), corners);
    }
}

}  // namespace engine
