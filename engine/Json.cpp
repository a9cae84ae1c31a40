#include "engine/Json.h"

#include <rapidjson/error/en.h>

#include "engine/Log.h"

namespace engine {
namespace json {

bool parse(const std::string& text, const std::string& path, const char* what,
           rapidjson::Document& document) {
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
    if (!document.HasParseError()) return true;
    size_t offset = std::min(document.GetErrorOffset(), text.size());
    log("%s: the %s is damaged, line %d: %s", path.c_str(), what,
        int(std::count(text.begin(), text.begin() + std::ptrdiff_t(offset), '\n')) + 1,
        rapidjson::GetParseError_En(document.GetParseError()));
    return false;
}

bool readNumber(const Value& value, float& number) {
    if (!value.IsNumber()) return false;
    number = value.GetFloat();
    return std::isfinite(number);
}

bool readNumbers(const Value& value, float* numbers, unsigned count) {
    if (!value.IsArray() || value.Size() != count) return false;
    for (unsigned i = 0; i < count; ++i)
        if (!readNumber(value[i], numbers[i])) return false;
    return true;
}

bool readColor(const Value& value, Color4B& color) {
    if (!value.IsString()) return false;
    std::string_view text = view(value);
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
    uint32_t bits = 0;
    for (char c : text.substr(1)) {
        char low = char(c | 32);
        if ((c < '0' || c > '9') && (low < 'a' || low > 'f')) return false;
        bits = bits << 4 | uint32_t(c <= '9' ? c - '0' : low - 'a' + 10);
    }
    if (text.size() == 7) bits = bits << 8 | 255;
    color = {uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits)};
    return true;
}

}  // namespace json
}  // namespace engine
