#include "base/Parser.h"

#include <climits>

#include "base/TextFormat.h"

namespace vestra_win {

namespace {

// The field with a zero behind it, as the C library wants it. No number is longer than this.
struct ZeroTerminated {
    explicit ZeroTerminated(std::string_view field) { text[field.copy(text, sizeof text - 1)] = 0; }
    char text[1024];
};

bool convert(std::string_view field, long long& value) {
    ZeroTerminated number(field);
    char* end = nullptr;
    long long result = std::strtoll(number.text, &end, 10);
    if (end == number.text) return false;
    value = result;
    return true;
}

bool convert(std::string_view field, float& value) {
    ZeroTerminated number(field);
    char* end = nullptr;
    float result = std::strtof(number.text, &end);
    if (end == number.text) return false;
    value = result;
    return true;
}

bool convert(std::string_view field, int& value) {
    long long number = 0;
    if (!convert(field, number)) return false;
    value = int(std::clamp<long long>(number, INT_MIN, INT_MAX));
    return true;
}

bool convert(std::string_view field, short& value) {
    int number = 0;
    if (!convert(field, number)) return false;
    value = short(number);
    return true;
}

bool convert(std::string_view field, bool& value) {
    long long number = 0;
    if (!convert(field, number)) return false;
    value = (number & 0xFF) != 0;
    return true;
}

bool convert(std::string_view field, char& value) {
    if (field.empty()) return false;
    value = field[0];
    return true;
}

void copyText(std::string_view field, char* target, unsigned int size) {
    if (size == 0) return;
    field = field.substr(0, field.find('\0'));
    size_t length = fittingLength(field, size - 1);
    field.copy(target, length);
    target[length] = 0;
}

}  // namespace

void Parser::reset(const char* buffer, unsigned int length, char split) {
    m_buffer = buffer;
    m_length = buffer ? length : 0;
    m_split = split;
    m_position = 0;
}

void Parser::clear() {
    reset(nullptr, 0, m_split);
}

bool Parser::nextField(std::string_view& field) {
    if (!m_buffer || m_position > m_length) return false;
    std::string_view rest(m_buffer + m_position, m_length - m_position);
    field = rest.substr(0, rest.find(m_split));
    // Behind the text stands a zero: the step over it, as over any split character, marks the end as passed.
    m_position += static_cast<unsigned int>(field.size()) + 1;
    return !field.empty() || (rest.empty() && m_split != '\0');
}

int Parser::findField(unsigned int index, std::string_view& field) const {
    std::string_view text(m_buffer ? m_buffer : "", m_length);
    size_t start = 0;
    for (; index > 0; --index) {
        size_t end = text.find(m_split, start);
        if (end == std::string_view::npos) return -1;
        start = end + 1;
    }
    if (start >= text.size()) return -1;
    field = text.substr(start, text.find(m_split, start) - start);
    return field.empty() ? -2 : int(start);
}

template <class T>
bool Parser::readNext(T& value) {
    std::string_view field;
    return nextField(field) && convert(field, value);
}

template <class T>
int Parser::readAt(T& value, unsigned int index) const {
    std::string_view field;
    int found = findField(index, field);
    if (found == -2) value = T();
    if (found < 0) return found;
    return convert(field, value) ? found : -1;
}

bool Parser::parser_string_value(char* target, unsigned int size) {
    std::string_view field;
    if (!nextField(field)) return false;
    copyText(field, target, size);
    return true;
}

bool Parser::parser_int_value(int& value) {
    return readNext(value);
}
bool Parser::parser_short_value(short& value) {
    return readNext(value);
}
bool Parser::parser_int64_value(long long& value) {
    return readNext(value);
}
bool Parser::parser_float_value(float& value) {
    return readNext(value);
}
bool Parser::parser_char_value(char& value) {
    return readNext(value);
}
bool Parser::parser_bool_value(bool& value) {
    return readNext(value);
}

int Parser::parser_string_value(char* target, unsigned int size, unsigned int index) const {
    std::string_view field;
    int found = findField(index, field);
    if (found >= 0) copyText(field, target, size);
    return found;
}

int Parser::parser_int_value(int& value, unsigned int index) const {
    return readAt(value, index);
}
int Parser::parser_short_value(short& value, unsigned int index) const {
    return readAt(value, index);
}
int Parser::parser_int64_value(long long& value, unsigned int index) const {
    return readAt(value, index);
}
int Parser::parser_float_value(float& value, unsigned int index) const {
    return readAt(value, index);
}
int Parser::parser_char_value(char& value, unsigned int index) const {
    return readAt(value, index);
}
int Parser::parser_bool_value(bool& value, unsigned int index) const {
    return readAt(value, index);
}

}  // namespace vestra_win
