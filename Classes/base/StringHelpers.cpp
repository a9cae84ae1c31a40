#include "base/StringHelpers.h"

#include <climits>

#include "base/Parser.h"

namespace utility {

int to_int(const std::string& text) {
    long long number = to_longlong(text);
    return int(std::clamp<long long>(number, INT_MIN, INT_MAX));
}

long long to_longlong(const std::string& text) {
    return std::strtoll(text.c_str(), nullptr, 10);
}

float to_float(const std::string& text) {
    return std::strtof(text.c_str(), nullptr);
}

std::string to_string(bool value) {
    return value ? "1" : "0";
}
std::string to_string(int value) {
    return std::to_string(value);
}
std::string to_string(unsigned int value) {
    return std::to_string(value);
}
std::string to_string(long value) {
    return std::to_string(value);
}
std::string to_string(unsigned long value) {
    return std::to_string(value);
}
std::string to_string(long long value) {
    return std::to_string(value);
}
std::string to_string(unsigned long long value) {
    return std::to_string(value);
}
std::string to_string(const char* value) {
    return value ? value : "";
}
std::string to_string(const std::string& value) {
    return value;
}

std::string to_string(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%g", value);
    return text;
}

}  // namespace utility

namespace {

// By its first byte; 0 for a byte that begins none.
size_t characterLength(unsigned char lead) {
    if (lead < 0x80) return 1;
    if (lead < 0xC0) return 0;
    if (lead < 0xE0) return 2;
    if (lead < 0xF0) return 3;
    if (lead < 0xF8) return 4;
    if (lead < 0xFC) return 5;
    return lead < 0xFE ? 6 : 0;
}

}  // namespace

int StringToInt(const std::string& text) {
    return utility::to_int(text);
}

std::list<std::string> parser_utf8_string(const std::string& text) {
    std::list<std::string> characters;
    size_t position = 0;
    while (position < text.size()) {
        size_t length = characterLength(text[position]);
        if (length == 0 || length > text.size() - position) break;
        bool whole = std::all_of(text.begin() + position + 1, text.begin() + position + length,
                                 [](unsigned char c) { return (c & 0xC0) == 0x80; });
        if (!whole) break;
        characters.push_back(text.substr(position, length));
        position += length;
    }
    return characters;
}

std::vector<std::string> parser_string_string(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    size_t start = 0;
    for (size_t end = text.find(separator); end != std::string::npos; end = text.find(separator, start)) {
        pieces.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    if (pieces.empty()) pieces.push_back(text);
    return pieces;
}

std::vector<std::string> Get_map_id_from_string_to_string(const std::string& text) {
    return parser_string_string(text, ';');
}

std::vector<int> Get_map_id_from_string(const std::string& text) {
    std::vector<int> numbers;
    for (const std::string& piece : parser_string_string(text, ';'))
        numbers.push_back(StringToInt(piece));
    return numbers;
}

std::vector<int> parser_string_int(const std::string& text, char separator) {
    if (text.empty()) return {};
    std::vector<int> numbers;
    for (const std::string& piece :
         parser_string_string(text.back() == separator ? text : text + separator, separator))
        numbers.push_back(StringToInt(piece));
    return numbers;
}

std::string serverAddress(const std::string& host, const std::string& port) {
    return (host.find("://") == std::string::npos ? "http://" : "") + host + ":" + port;
}

int VersionChecker(const std::string& a, const std::string& b) {
    constexpr unsigned kNumbers = 10;
    vestra_win::Parser first(a.data(), unsigned(a.size()), '.');
    vestra_win::Parser second(b.data(), unsigned(b.size()), '.');
    for (unsigned i = 0; i < kNumbers; ++i) {
        int left = 0, right = 0;
        first.parser_int_value(left, i);
        second.parser_int_value(right, i);
        if (left != right) return left > right ? 1 : -1;
    }
    return 0;
}
