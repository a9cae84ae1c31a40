#include "base/TextFormat.h"

#include <climits>
#include <mutex>
#include <set>

#include "engine/Log.h"

namespace {

bool isInsideCharacter(char c) {
    return (static_cast<unsigned char>(c) & 0xC0) == 0x80;
}

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

bool isOneOf(char c, std::string_view letters) {
    return letters.find(c) != std::string_view::npos;
}

// One "%..." of a pattern.
struct Placeholder {
    std::string flags;  // of "-", "+" and "0"
    int width = 0;
    int precision = -1;
    char type = 0;
    size_t end = 0;  // behind its last character
};

// A width from a text file: too large a one would only fill the memory.
int readNumber(const std::string& pattern, size_t& position) {
    int number = 0;
    for (; position < pattern.size() && isDigit(pattern[position]); ++position)
        number = std::min(number * 10 + pattern[position] - '0', 255);
    return number;
}

// `start` is behind the "%". The flag " " is not known here: "20% discount" is no placeholder.
bool readPlaceholder(const std::string& pattern, size_t start, Placeholder& placeholder) {
    size_t position = start;
    while (position < pattern.size() && isOneOf(pattern[position], "-+0")) {
        if (placeholder.flags.find(pattern[position]) == std::string::npos)
            placeholder.flags += pattern[position];
        ++position;
    }
    placeholder.width = readNumber(pattern, position);
    if (position < pattern.size() && pattern[position] == '.')
        placeholder.precision = readNumber(pattern, ++position);
    while (position < pattern.size() && isOneOf(pattern[position], "hlLqjzt"))
        ++position;
    if (position >= pattern.size() || !isOneOf(pattern[position], "diuxXcsfFeEgG")) return false;
    placeholder.type = pattern[position];
    placeholder.end = position + 1;
    return true;
}

std::string padded(const std::string& text, const Placeholder& placeholder) {
    size_t characters = std::count_if(text.begin(), text.end(), [](char c) { return !isInsideCharacter(c); });
    if (characters >= size_t(placeholder.width)) return text;
    std::string blanks(placeholder.width - characters, ' ');
    return placeholder.flags.find('-') == std::string::npos ? blanks + text : text + blanks;
}

// `length` and `type` complete the format: "%-5" + "ll" + "d".
template <class T>
std::string print(const Placeholder& placeholder, const char* length, char type, T value) {
    std::string format =
        "%" + placeholder.flags + (placeholder.width ? std::to_string(placeholder.width) : "");
    if (placeholder.precision >= 0) format += "." + std::to_string(placeholder.precision);
    format += length;
    format += type;
    char text[1024];  // the longest double has 309 digits, and widths end at 255
    int count = std::snprintf(text, sizeof text, format.c_str(), value);
    return std::string(text, std::clamp<int>(count, 0, sizeof text - 1));
}

std::string plainText(const TextArgument& value) {
    switch (value.kind) {
        case TextArgument::Kind::Integer:
            return std::to_string(value.integer);
        case TextArgument::Kind::Unsigned:
            return std::to_string(static_cast<unsigned long long>(value.integer));
        case TextArgument::Kind::Real:
            return print({}, "", 'g', value.real);
        case TextArgument::Kind::Text:
            return std::string(value.text);
    }
    return "";
}

std::string fill(const Placeholder& placeholder, const TextArgument& value, bool& fits) {
    bool isText = value.kind == TextArgument::Kind::Text;
    bool isReal = value.kind == TextArgument::Kind::Real;
    switch (placeholder.type) {
        case 's':
            fits = isText;
            if (placeholder.precision < 0) return padded(plainText(value), placeholder);
            return padded(cutText(plainText(value), placeholder.precision), placeholder);
        case 'c':
            fits = !isReal;
            if (isText || isReal || value.integer < 0 || value.integer > 127)
                return padded(plainText(value), placeholder);
            return padded(std::string(1, char(value.integer)), placeholder);
        case 'd':
        case 'i':
        case 'u':
        case 'x':
        case 'X': {
            fits = !isText && !isReal;
            if (!fits) return padded(plainText(value), placeholder);
            bool isHex = placeholder.type == 'x' || placeholder.type == 'X';
            if (isHex) return print(placeholder, "ll", placeholder.type, value.integer);
            return print(placeholder, "ll", value.kind == TextArgument::Kind::Unsigned ? 'u' : 'd',
                         value.integer);
        }
        default:
            fits = isReal;
            if (isText) return padded(plainText(value), placeholder);
            if (isReal) return print(placeholder, "", placeholder.type, value.real);
            return print(placeholder, "", placeholder.type, double(value.integer));
    }
}

// A text that stays on the screen is formatted again and again: one line for each pattern will do.
void report(const std::string& pattern, const char* fault) {
    static std::mutex mutex;
    static std::set<std::string> reported;
    std::lock_guard<std::mutex> guard(mutex);
    if (reported.size() < 1000 && reported.insert(pattern).second)
        engine::log("text \"%s\": %s", pattern.c_str(), fault);
}

}  // namespace

std::string formatTextList(const std::string& pattern, std::initializer_list<TextArgument> values) {
    std::string result;
    const char* fault = nullptr;
    auto value = values.begin();
    size_t position = 0;
    while (true) {
        size_t mark = pattern.find('%', position);
        result.append(pattern, position, mark - position);
        if (mark == std::string::npos) break;
        position = mark + 1;
        if (position < pattern.size() && pattern[position] == '%') {
            result += '%';
            ++position;
            continue;
        }
        Placeholder placeholder;
        if (!readPlaceholder(pattern, position, placeholder)) {
            result += '%';
            continue;
        }
        if (value == values.end()) {
            fault = "a placeholder has no value";
            result.append(pattern, mark, placeholder.end - mark);
        } else {
            bool fits = true;
            result += fill(placeholder, *value++, fits);
            if (!fits) fault = "a placeholder has a value of another kind";
        }
        position = placeholder.end;
    }
    if (value != values.end()) fault = "has fewer placeholders than values";
    if (fault) report(pattern, fault);
    return result;
}

size_t fittingLength(std::string_view text, size_t capacity) {
    if (text.size() <= capacity) return text.size();
    size_t length = capacity;
    while (length > 0 && isInsideCharacter(text[length]))
        --length;
    // No character is longer than six bytes: this is no UTF-8 at all.
    return capacity - length < 6 ? length : capacity;
}

std::string cutText(const std::string& text, size_t capacity) {
    return text.substr(0, fittingLength(text, capacity));
}
