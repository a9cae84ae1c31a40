#include "base/MyHash.h"

namespace vestra_win {

// Each step widens the signed byte to 32 bits, sign included, and then counts without sign.

uint32_t MyHash::rs_hash(const char* text) {
    uint32_t hash = 0, factor = 63689;
    for (signed char c : std::string_view(text)) {
        hash = hash * factor + c;
        factor *= 378551;
    }
    return hash;
}

uint32_t MyHash::js_hash(const char* text) {
    uint32_t hash = 1315423911;
    for (signed char c : std::string_view(text))
        hash ^= (hash << 5) + c + (hash >> 2);
    return hash;
}

uint32_t MyHash::pjw_hash(const char* text) {
    uint32_t hash = 0;
    for (signed char c : std::string_view(text)) {
        hash = (hash << 4) + c;
        if (hash >> 28) hash = (hash ^ (hash >> 28 << 4)) & 0x0FFFFFFF;
    }
    return hash;
}

uint32_t MyHash::elf_hash(const char* text) {
    uint32_t hash = 0;
    for (signed char c : std::string_view(text)) {
        hash = (hash << 4) + c;
        uint32_t top = hash & 0xF0000000;
        hash = (hash ^ (top >> 24)) & ~top;
    }
    return hash;
}

uint32_t MyHash::bkdr_hash(const char* text) {
    uint32_t hash = 0;
    for (signed char c : std::string_view(text))
        hash = hash * 131 + c;
    return hash;
}

uint32_t MyHash::sdbm_hash(const char* text) {
    uint32_t hash = 0;
    for (signed char c : std::string_view(text))
        hash = hash * 65599 + c;
    return hash;
}

uint32_t MyHash::djb_hash(const char* text) {
    uint32_t hash = 5381;
    for (signed char c : std::string_view(text))
        hash = hash * 33 + c;
    return hash;
}

uint32_t MyHash::dek_hash(const char* text) {
    uint32_t hash = uint32_t(std::strlen(text));
    for (signed char c : std::string_view(text))
        hash = (hash << 5) ^ (hash >> 27) ^ c;
    return hash;
}

uint32_t MyHash::bp_hash(const char* text) {
    uint32_t hash = 0;
    for (signed char c : std::string_view(text))
        hash = (hash << 7) ^ c;
    return hash;
}

uint32_t MyHash::fnv_hash(const char* text) {
    uint32_t hash = 0;
    for (signed char c : std::string_view(text))
        hash = (hash * 0x811C9DC5) ^ c;
    return hash;
}

uint32_t MyHash::ap_hash(const char* text) {
    uint32_t hash = 0xAAAAAAAA;
    bool even = true;
    for (signed char c : std::string_view(text)) {
        hash ^= even ? (hash << 7) ^ c ^ (hash >> 3) : ~((hash << 11) ^ c ^ (hash >> 5));
        even = !even;
    }
    return hash;
}

}  // namespace vestra_win
