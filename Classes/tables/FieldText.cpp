/*
 * Reads numbers and cuts lists out of text that need not end with a zero byte. Whole numbers are
 * gathered digit by digit and held at the limit of their type, while fractions go through the C
 * library on a short copy. Callers usually cut a piece with nextPiece and hand it to number, which
 * leaves the target's default in place when it finds nothing.
 */
#include "tables/FieldText.h"

#include <limits>

namespace fieldText {

static bool isBlank(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}

template <class T>
static bool wholeNumber(std::string_view text, T& value) {
    const char* at = text.data();
    const char* end = at + text.size();
    while (at < end && isBlank(*at))
        at++;
    bool negative = at < end && *at == '-';
    if (at < end && (*at == '-' || *at == '+')) at++;
    if (at == end || *at < '0' || *at > '9') return false;

    // A negative number may go one further than a positive one: for int up to 2147483648, which
    // the wrapping subtraction below turns into -2147483648.
    const uint64_t limit = uint64_t(std::numeric_limits<T>::max()) + (negative ? 1 : 0);
    uint64_t result = 0;
    for (; at < end && *at >= '0' && *at <= '9'; at++) {
        unsigned digit = *at - '0';
        // An int's limit is small enough that ten times it still fits in 64 bits, so it can be
        // capped afterwards. For int64_t the product could overflow, so the test comes before
        // multiplying. Once at the limit, the result stays there however many digits follow.
        if constexpr (sizeof(T) < sizeof result)
            result = std::min(result * 10 + digit, limit);
        else
            result = result > (limit - digit) / 10 ? limit : result * 10 + digit;
    }
    value = negative ? T(0 - result) : T(result);
    return true;
}

template <class T>
static bool decimal(std::string_view text, T& value) {
    const char* at = text.data();
    const char* end = at + text.size();
    while (at < end && isBlank(*at))
        at++;
    if (at < end && *at == '+') at++;
    const char* digits = at < end && *at == '-' ? at + 1 : at;
    if (digits == end || !((*digits >= '0' && *digits <= '9') || *digits == '.'))
        return false;  // "nan", "inf"

    // Phones' standard library has no std::from_chars for fractions. "0x10" is 0, as for whole numbers.
    const std::string_view parts = "0123456789.eE+-";
    // strtof and strtod need a closing zero byte, which a view doesn't promise.
    const std::string number(
        at, std::find_if(at, end, [&](char c) { return parts.find(c) == std::string_view::npos; }));
    char* read = nullptr;
    const T result =
        std::is_same_v<T, float> ? std::strtof(number.c_str(), &read) : T(std::strtod(number.c_str(), &read));
    // A lone "." passes the check above but holds no number.
    if (read == number.c_str()) return false;
    // Something like "1e50" is infinite as a float and becomes the largest float instead.
    const T limit = std::numeric_limits<T>::max();
    value = std::clamp(result, -limit, limit);
    return true;
}

bool number(std::string_view text, int& value) {
    return wholeNumber(text, value);
}

bool number(std::string_view text, int64_t& value) {
    return wholeNumber(text, value);
}

bool number(std::string_view text, float& value) {
    return decimal(text, value);
}

bool number(std::string_view text, double& value) {
    return decimal(text, value);
}

// Empty pieces in the middle count: "a;;b" gives "a", "" and "b", but "a;" only "a". The piece
// points into the caller's text and is valid only as long as that is.
bool nextPiece(std::string_view& text, char separator, std::string_view& piece) {
    if (text.empty()) return false;
    size_t end = text.find(separator);
    piece = text.substr(0, end);
    text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
    return true;
}

std::string_view trim(std::string_view text) {
    while (!text.empty() && isBlank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

}  // namespace fieldText
