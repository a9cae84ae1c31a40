#include "engine/BitmapFont.h"

#include <rapidjson/document.h>
#include <rapidjson/error/en.h>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Utf8.h"

namespace engine {

namespace {

using Json = rapidjson::Value;

// Fonts that are in use, by full path. Never destroyed: texts may outlive everything static.
std::map<std::string, Weak<BitmapFont>>& fonts() {
    static auto* const known = new std::map<std::string, Weak<BitmapFont>>;
    return *known;
}

std::string folderOf(const std::string& file) {
    return file.substr(0, file.rfind('/') + 1);
}

// Reads one file. The first thing that is wrong ends it, and `error` says what.
struct Reader {
    std::string folder;
    std::string error;
    std::unordered_map<char32_t, BitmapFont::Letter> letters;
    std::map<std::string, Ref<Texture2D>> pictures;

    bool fail(const std::string& cause) {
        if (error.empty()) error = cause;
        return false;
    }

    // Leaves `value` as it is when the member is missing.
    bool number(const Json& object, const char* name, float& value) {
        auto member = object.FindMember(name);
        if (member == object.MemberEnd()) return true;
        if (!member->value.IsNumber()) return fail(std::string("\"") + name + "\" has to be a number");
        value = member->value.GetFloat();
        return true;
    }

    Texture2D* picture(const Json& object) {
        auto member = object.FindMember("picture");
        if (member == object.MemberEnd() || !member->value.IsString()) {
            fail("\"picture\" has to name a picture file");
            return nullptr;
        }
        return picture(std::string(member->value.GetString(), member->value.GetStringLength()));
    }

    Texture2D* picture(const std::string& name) {
        Ref<Texture2D>& texture = pictures[name];
        if (!texture && Files::get().exists(folder + name)) texture = TextureCache::get().load(folder + name);
        if (!texture) fail("the picture \"" + name + "\" is missing or damaged");
        return texture;
    }

    bool add(char32_t code, Texture2D* texture, Rect pixels, Vec2 offset, float advance) {
        Size size = texture->getSize();
        constexpr float kRounding = 0.01f;  // strips are divided
        if (pixels.x < 0 || pixels.y < 0 || pixels.width <= 0 || pixels.height <= 0 ||
            pixels.right() > size.width + kRounding || pixels.top() > size.height + kRounding)
            return fail("a letter lies outside its picture");
        BitmapFont::Letter letter;
        letter.glyph.page = texture;
        letter.glyph.uv = {pixels.x / size.width, pixels.y / size.height, pixels.width / size.width,
                           pixels.height / size.height};
        letter.glyph.place = {offset.x, offset.y, pixels.width, pixels.height};
        letter.advance = advance;
        if (!letters.emplace(code, letter).second) return fail("a letter is there twice");
        return true;
    }

    // "letters": {"a": "rank1.png", "b": {"picture": "ranks.png", "x": 40, "width": 40}}
    bool readLetter(const Json& name, const Json& value) {
        std::string_view text(name.GetString(), name.GetStringLength());
        size_t at = 0;
        char32_t code = utf8::next(text, at);
        if (!code || at != text.size()) return fail("\"" + std::string(text) + "\" is not one letter");
        if (value.IsString()) {
            Texture2D* texture = picture(std::string(value.GetString(), value.GetStringLength()));
            return texture && add(code, texture, Rect({}, texture->getSize()), {}, texture->getSize().width);
        }
        if (!value.IsObject())
            return fail("\"" + std::string(text) + "\" has to be a picture file or an object");
        Texture2D* texture = picture(value);
        if (!texture) return false;
        Rect pixels;
        Vec2 offset;
        if (!number(value, "x", pixels.x) || !number(value, "y", pixels.y)) return false;
        pixels.width = texture->getSize().width - pixels.x;
        pixels.height = texture->getSize().height - pixels.y;
        if (!number(value, "width", pixels.width) || !number(value, "height", pixels.height)) return false;
        float advance = pixels.width;
        return number(value, "right", offset.x) && number(value, "up", offset.y) &&
               number(value, "advance", advance) && add(code, texture, pixels, offset, advance);
    }

    // "strips": [{"picture": "digits.png", "letters": "0123456789"}]: equally wide letters side by side.
    bool readStrip(const Json& strip) {
        if (!strip.IsObject()) return fail("a strip has to be an object");
        auto text = strip.FindMember("letters");
        if (text == strip.MemberEnd() || !text->value.IsString())
            return fail("the \"letters\" of a strip have to be a text");
        std::string_view codes(text->value.GetString(), text->value.GetStringLength());
        int count = utf8::count(codes);
        if (count == 0) return fail("a strip has no letters");
        Texture2D* texture = picture(strip);
        if (!texture) return false;
        Rect pixels;
        if (!number(strip, "x", pixels.x) || !number(strip, "y", pixels.y)) return false;
        pixels.width = (texture->getSize().width - pixels.x) / float(count);
        pixels.height = texture->getSize().height - pixels.y;
        if (!number(strip, "width", pixels.width) || !number(strip, "height", pixels.height)) return false;
        for (size_t at = 0; char32_t code = utf8::next(codes, at); pixels.x += pixels.width)
            if (!add(code, texture, pixels, {}, pixels.width)) return false;
        return true;
    }

    bool read(const std::string& bytes, BitmapFont& font) {
        rapidjson::Document file;
        file.Parse<rapidjson::kParseIterativeFlag>(bytes.data(), bytes.size());
        if (file.HasParseError()) {
            size_t at = std::min(file.GetErrorOffset(), bytes.size());
            return fail("line " +
                        std::to_string(std::count(bytes.begin(), bytes.begin() + long(at), '\n') + 1) + ": " +
                        rapidjson::GetParseError_En(file.GetParseError()));
        }
        if (!file.IsObject()) return fail("it is no JSON object");
        for (const auto& member : file.GetObject()) {
            std::string_view name(member.name.GetString(), member.name.GetStringLength());
            if (name == "letters") {
                if (!member.value.IsObject()) return fail("\"letters\" has to be an object");
                for (const auto& letter : member.value.GetObject())
                    if (!readLetter(letter.name, letter.value)) return false;
            } else if (name == "strips") {
                if (!member.value.IsArray()) return fail("\"strips\" has to be a list");
                for (const Json& strip : member.value.GetArray())
                    if (!readStrip(strip)) return false;
            } else if (name != "height" && name != "spacing") {
                return fail("it has an unknown member \"" + std::string(name) + "\"");
            }
        }
        if (letters.empty()) return fail("it has no letters");
        for (const auto& [code, letter] : letters)
            font.height = std::max(font.height, letter.glyph.place.top());
        return number(file, "height", font.height) && number(file, "spacing", font.spacing);
    }
};

}  // namespace

BitmapFont* BitmapFont::load(const std::string& file) {
    std::string path = Files::get().fullPath(file);
    if (path.empty()) {
        log("%s: there is no such bitmap font", file.c_str());
        return nullptr;
    }
    Weak<BitmapFont>& known = fonts()[path];
    if (!known) known = make<BitmapFont>(path);
    return known;
}

bool BitmapFont::init(const std::string& file) {
    Reader reader;
    reader.folder = folderOf(file);
    std::optional<std::string> bytes = Files::get().read(file);
    if (!bytes || !reader.read(*bytes, *this)) {
        log("%s: the bitmap font is damaged: %s", file.c_str(),
            bytes ? reader.error.c_str() : "it cannot be read");
        return false;
    }
    m_letters = std::move(reader.letters);
    for (const auto& [name, picture] : reader.pictures)
        m_pictures.push_back(picture);
    return true;
}

const BitmapFont::Letter* BitmapFont::find(char32_t letter) const {
    auto found = m_letters.find(letter);
    return found == m_letters.end() ? nullptr : &found->second;
}

}  // namespace engine
