#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>

// The one way to put values into a text that comes from a table, a server or a translator. Such a text is
// never a printf format: its placeholders are checked against the values here.

// One value for a placeholder. Made by itself from numbers and texts; only lives for the call.
class TextArgument {
public:
    enum class Kind { Integer, Unsigned, Real, Text };

    TextArgument(bool value) : kind(Kind::Integer), integer(value) {}
    TextArgument(int value) : kind(Kind::Integer), integer(value) {}
    TextArgument(long value) : kind(Kind::Integer), integer(value) {}
    TextArgument(long long value) : kind(Kind::Integer), integer(value) {}
    TextArgument(unsigned int value) : kind(Kind::Integer), integer(value) {}
    TextArgument(unsigned long value) : kind(Kind::Unsigned), integer(static_cast<long long>(value)) {}
    TextArgument(unsigned long long value) : kind(Kind::Unsigned), integer(static_cast<long long>(value)) {}
    TextArgument(double value) : kind(Kind::Real), real(value) {}
    TextArgument(const char* value) : kind(Kind::Text), text(value ? value : "") {}
    TextArgument(const std::string& value) : kind(Kind::Text), text(value) {}

    Kind kind;
    long long integer = 0;
    double real = 0;
    std::string_view text;
};

std::string formatTextList(const std::string& pattern, std::initializer_list<TextArgument> values);

// Understands %d %i %u %x %X %c %s %f %e %g and %%, with width, precision, "-", "+" and "0"; length letters
// (%lld) are accepted and mean nothing. A value of another kind is written as what it is, a placeholder
// without a value stays visible, surplus values are left out; each such pattern is logged once. A "%" that
// begins no placeholder ("20% more") is an ordinary character. No length limit.
template <class... Values>
std::string formatText(const std::string& pattern, const Values&... values) {
    return formatTextList(pattern, {TextArgument(values)...});
}

// How many bytes of a UTF-8 text fit into `capacity` bytes without cutting a character in two.
size_t fittingLength(std::string_view text, size_t capacity);

// The text, cut to at most `capacity` bytes at a character boundary.
std::string cutText(const std::string& text, size_t capacity);
