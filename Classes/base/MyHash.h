#pragma once

#include <cstdint>

namespace vestra_win {

// Classic hashes of zero-terminated texts. Stored values depend on each bit of them, and on bytes from 0x80
// on counting as negative numbers.
class MyHash {
public:
    // Agreed with callers elsewhere
    static uint32_t rs_hash(const char* text);
    static uint32_t js_hash(const char* text);
    static uint32_t pjw_hash(const char* text);
    static uint32_t elf_hash(const char* text);
    static uint32_t bkdr_hash(const char* text);
    static uint32_t sdbm_hash(const char* text);
    static uint32_t djb_hash(const char* text);
    static uint32_t dek_hash(const char* text);
    static uint32_t bp_hash(const char* text);
    static uint32_t fnv_hash(const char* text);  // with a prime and a start of its own
    static uint32_t ap_hash(const char* text);
};

}  // namespace vestra_win
