#pragma once

namespace vestra_win {

// Helpers on zero-terminated texts.
class CWString {
public:
    // Fills a buffer of `size` bytes: at most size - 1 bytes and a terminating zero. A longer text is cut,
    // never inside a UTF-8 character. Answers the number of bytes copied.
    static unsigned int copy(char* target, const char* source, unsigned int size);

    // Not exact: A to Z equal a to z, every other byte counts as it is.
    static bool compare(const char* a, const char* b, bool exact);

    // Agreed with callers elsewhere
    // Offset of the first occurrence, -1 without one.
    static int find(const char* text, char wanted);
    static int find(const char* text, const char* wanted);
};

}  // namespace vestra_win
