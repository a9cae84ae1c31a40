/*
 * Builds fonts from a JSON file that says which parts of which pictures are letters.
 * BitmapFont::load() answers a font that is still in use or makes a new one, whose init() parses
 * the file and hands it to a Reader. There, single letters and strips both end in add(), which
 * checks a rectangle and turns it into a glyph. Each step answers false after the first mistake,
 * and this is passed up to init(), which logs the cause and takes over letters and pictures only
 * if the whole file was right.
 */
#include "engine/BitmapFont.h"

#include "engine/FileCache.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Utf8.h"

namespace engine {

namespace {

using Json = json::Value;

// Fonts that are in use. Never destroyed: texts may outlive everything static.
FileCache<Weak<BitmapFont>>& fonts() {
    static auto* const known = new FileCache<Weak<BitmapFont>>;
    return *known;
}

// Reads one file. The first thing that is wrong ends it, and `error` says what.
struct Reader {
    // Has to be set before read(), since pictures are looked for beside this file.
    std::string file;
    std::string error;
    std::unordered_map<char32_t, BitmapFont::Letter> letters;
    // By the name written in the font file, so letters that share a picture load it once.
    std::map<std::string, Ref<Texture2D>> pictures;

    // Keeps the first cause, which is the nearest to the mistake. It always answers false, so that
    // a check can return it directly.
    bool fail(const std::string& cause) {
        if (error.empty()) error = cause;
        return false;
    }

    // Spelling mistakes would be hard to find otherwise.
    bool hasOnly(const Json& object, std::initializer_list<std::string_view> names) {
        for (const auto& member : object.GetObject())
            if (std::find(names.begin(), names.end(), json::view(member.name)) == names.end())
                return fail("there is no property \"" + json::toText(member.name) + "\"");
        return true;
    }

    // Leaves `value` as it is when the member is missing.
    bool number(const Json& object, const char* name, float& value) {
        auto member = object.FindMember(name);
        if (member == object.MemberEnd()) return true;
        return json::readNumber(member->value, value) ||
               fail(std::string("\"") + name + "\" has to be a number");
    }

    // Null means that fail() already has the cause; callers only need to give up.
    Texture2D* picture(const Json& object) {
        auto member = object.FindMember("picture");
        if (member == object.MemberEnd() || !member->value.IsString()) {
            fail("\"picture\" has to name a picture file");
            return nullptr;
        }
        return picture(json::toText(member->value));
    }

    Texture2D* picture(const std::string& name) {
        // A reference into the map: what is loaded below is stored by the assignment and found
        // again by the next letter.
        Ref<Texture2D>& texture = pictures[name];
        std::string path = Files::get().beside(file, name);
        if (!texture && Files::get().exists(path)) texture = TextureCache::get().load(path);
        if (!texture) fail("the picture \"" + name + "\" is missing or damaged");
        return texture;
    }

    // `texture` must not be null. `pixels` is the part of the picture, `offset` shifts where it is
    // drawn, and `advance` is the way to the next letter.
    bool add(char32_t code, Texture2D* texture, Rect pixels, Vec2 offset, float advance) {
        Size size = texture->getSize();
        // Three letters in a strip of 100 pixels are 33.33 wide each, and their sum may end
        // slightly beyond 100.
        constexpr float kRounding = 0.01f;  // strips are divided
        if (pixels.x < 0 || pixels.y < 0 || pixels.width <= 0 || pixels.height <= 0 ||
            pixels.right() > size.width + kRounding || pixels.top() > size.height + kRounding)
            return fail("a letter lies outside its picture");
        BitmapFont::Letter letter;
        letter.glyph.page = texture;
        // Shares of the picture instead of pixels: x 40 and width 40 in a picture 400 wide give
        // 0.1 and 0.1.
        letter.glyph.uv = {pixels.x / size.width, pixels.y / size.height, pixels.width / size.width,
                           pixels.height / size.height};
        letter.glyph.place = {offset.x, offset.y, pixels.width, pixels.height};
        letter.advance = advance;
        // An existing letter is not replaced. One that is in "letters" and also in a strip counts
        // as twice, too.
        if (!letters.emplace(code, letter).second) return fail("a letter is there twice");
        return true;
    }

    // "letters": {"a": "rank1.png", "b": {"picture": "ranks.png", "x": 40, "width": 40}}
    bool readLetter(const Json& name, const Json& value) {
        std::string_view text = json::view(name);
        size_t at = 0;
        char32_t code = utf8::next(text, at);
        // The whole name has to be used up by one character: after the first of "ab", `at` is 1
        // but the size is 2. An empty name gives code 0.
        if (!code || at != text.size()) return fail("\"" + std::string(text) + "\" is not one letter");
        if (value.IsString()) {
            Texture2D* texture = picture(json::toText(value));
            return texture && add(code, texture, Rect({}, texture->getSize()), {}, texture->getSize().width);
        }
        if (!value.IsObject())
            return fail("\"" + std::string(text) + "\" has to be a picture file or an object");
        if (!hasOnly(value, {"picture", "x", "y", "width", "height", "right", "up", "advance"})) return false;
        Texture2D* texture = picture(value);
        if (!texture) return false;
        Rect pixels;
        Vec2 offset;
        if (!number(value, "x", pixels.x) || !number(value, "y", pixels.y)) return false;
        // Without a width the letter reaches to the edge: x 40 in a picture 100 wide leaves 60.
        // That is why x and y are read before.
        pixels.width = texture->getSize().width - pixels.x;
        pixels.height = texture->getSize().height - pixels.y;
        if (!number(value, "width", pixels.width) || !number(value, "height", pixels.height)) return false;
        // Taken after the width was read, so a letter without "advance" moves on by its own width.
        float advance = pixels.width;
        return number(value, "right", offset.x) && number(value, "up", offset.y) &&
               number(value, "advance", advance) && add(code, texture, pixels, offset, advance);
    }

    // "strips": [{"picture": "digits.png", "letters": "0123456789"}]: equally wide letters side by side.
    bool readStrip(const Json& strip) {
        if (!strip.IsObject()) return fail("a strip has to be an object");
        if (!hasOnly(strip, {"picture", "letters", "x", "y", "width", "height"})) return false;
        auto text = strip.FindMember("letters");
        if (text == strip.MemberEnd() || !text->value.IsString())
            return fail("the \"letters\" of a strip have to be a text");
        std::string_view codes = json::view(text->value);
        int count = utf8::count(codes);
        // The width is divided by this count below.
        if (count == 0) return fail("a strip has no letters");
        Texture2D* texture = picture(strip);
        if (!texture) return false;
        Rect pixels;
        if (!number(strip, "x", pixels.x) || !number(strip, "y", pixels.y)) return false;
        // What lies right of x is shared equally: 200 pixels, x 20 and ten letters make 18 for
        // each.
        pixels.width = (texture->getSize().width - pixels.x) / float(count);
        pixels.height = texture->getSize().height - pixels.y;
        if (!number(strip, "width", pixels.width) || !number(strip, "height", pixels.height)) return false;
        // Ends at code 0, when the text is used up. If "width" is given too large, add() refuses
        // the first letter that passes the edge: at 30 in a picture of 200 this is the seventh,
        // which ends at 210.
        for (size_t at = 0; char32_t code = utf8::next(codes, at); pixels.x += pixels.width)
            if (!add(code, texture, pixels, {}, pixels.width)) return false;
        return true;
    }

    // The parameter `file` is the parsed JSON and hides the member of that name, which holds the
    // path.
    bool read(const Json& file, BitmapFont& font) {
        if (!file.IsObject()) return fail("it is no JSON object");
        if (!hasOnly(file, {"height", "spacing", "letters", "strips"})) return false;
        auto single = file.FindMember("letters");
        if (single != file.MemberEnd()) {
            if (!single->value.IsObject()) return fail("\"letters\" has to be an object");
            for (const auto& letter : single->value.GetObject())
                if (!readLetter(letter.name, letter.value)) return false;
        }
        auto strips = file.FindMember("strips");
        if (strips != file.MemberEnd()) {
            if (!strips->value.IsArray()) return fail("\"strips\" has to be a list");
            for (const Json& strip : strips->value.GetArray())
                if (!readStrip(strip)) return false;
        }
        if (letters.empty()) return fail("it has no letters");
        // The default height reaches to the top of the highest letter, its "up" included: 5 up and
        // 40 high make 45. It needs all letters, and a "height" in the file then replaces it.
        for (const auto& [code, letter] : letters)
            font.height = std::max(font.height, letter.glyph.place.top());
        return number(file, "height", font.height) && number(file, "spacing", font.spacing);
    }
};

}  // namespace

BitmapFont* BitmapFont::load(const std::string& file) {
    const Weak<BitmapFont>* known = fonts().find(file);
    // An entry may still be there when its font is gone; then the file is loaded again.
    if (known && *known) return *known;
    if (!Files::get().exists(file)) {
        log("%s: there is no such bitmap font", file.c_str());
        return nullptr;
    }
    return fonts().add(file, make<BitmapFont>(file));
}

bool BitmapFont::init(const std::string& file) {
    std::optional<std::string> bytes = Files::get().read(file);
    if (!bytes) {
        log("%s: the bitmap font cannot be read", file.c_str());
        return false;
    }
    rapidjson::Document document;
    if (!json::parse(*bytes, file, "bitmap font", document)) return false;
    Reader reader;
    reader.file = file;
    // Writes height and spacing directly into this font; letters and pictures stay in the reader
    // until all is read.
    if (!reader.read(document, *this)) {
        log("%s: the bitmap font is damaged, %s", file.c_str(), reader.error.c_str());
        return false;
    }
    m_letters = std::move(reader.letters);
    // The reader ends with this call, so the font takes its own hold on the pictures its letters
    // are drawn from.
    for (const auto& [name, picture] : reader.pictures)
        m_pictures.push_back(picture);
    return true;
}

// Null for a letter the font does not have. The pointer leads into the font's own table, so it
// must not outlive the font.
const BitmapFont::Letter* BitmapFont::find(char32_t letter) const {
    auto found = m_letters.find(letter);
    return found == m_letters.end() ? nullptr : &found->second;
}

}  // namespace engine
