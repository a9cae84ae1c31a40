/*
 * Copies, searches and compares zero-terminated texts, folding case for ASCII letters only.
 */
#include "base/CWString.h"

#include <cstring>

#include "base/TextFormat.h"

namespace vestra_win {

namespace {

char lower(char c) {
    return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
}

}  // namespace

unsigned int CWString::copy(char* target, const char* source, unsigned int size) {
    if (size == 0) return 0;
    size_t length = fittingLength(source, size - 1);
    std::memcpy(target, source, length);
    target[length] = 0;
    return static_cast<unsigned int>(length);
}

// strchr would find the terminator when asked for a zero; here that counts as not found.
int CWString::find(const char* text, char wanted) {
    const char* found = wanted ? std::strchr(text, wanted) : nullptr;
    return found ? int(found - text) : -1;
}

int CWString::find(const char* text, const char* wanted) {
    const char* found = std::strstr(text, wanted);
    return found ? int(found - text) : -1;
}

bool CWString::compare(const char* a, const char* b, bool exact) {
    if (exact) return std::strcmp(a, b) == 0;
    // Stops at the first difference or at the end of a. "Ab" against "abc" stops with 0 against
    // 'c', so they differ.
    while (*a && lower(*a) == lower(*b)) {
        ++a;
        ++b;
    }
    return lower(*a) == lower(*b);
}

}  // namespace vestra_win
