#pragma once

#include <string_view>

namespace vestra_win {

// Takes a line of text apart into fields that end with a split character. Under every table record and every
// stored setting. Borrows the text, which must outlive the parser, and allocates nothing.
//
// The reads without an index take the next field and step past it, whether it could be converted or not. They
// answer false, and leave the value alone, for an empty field, for one that begins with no number and behind
// the end. One exception: a text that ends with a split character has one more field, which reads as an empty
// text. A number is read as far as it goes (12abc is 12); one that does not fit its type becomes the limit.
class Parser {
public:
    Parser() = default;
    Parser(const char* buffer, unsigned int length, char split) { reset(buffer, length, split); }

    void reset(const char* buffer, unsigned int length, char split);
    void clear();  // forgets the text, keeps the split character
    void set_spit_char(char split) { m_split = split; }
    unsigned int get_read_pos() const { return m_position; }
    void set_read_pos(unsigned int position) { m_position = position; }

    // At most size - 1 bytes and a terminating zero; a longer field is cut.
    bool parser_string_value(char* target, unsigned int size);
    bool parser_int_value(int& value);
    bool parser_short_value(short& value);  // the low 16 bits of the number
    bool parser_int64_value(long long& value);
    bool parser_float_value(float& value);
    bool parser_char_value(char& value);  // the first byte as it is
    bool parser_bool_value(bool& value);  // whether the number's low byte is not zero

    // Field number `index`, counted from 0; the read position plays no part. Answer the field's offset, -1
    // when there is no such field or no number in it, -2 when it is empty, which sets a number to zero.
    int parser_string_value(char* target, unsigned int size, unsigned int index) const;
    int parser_int_value(int& value, unsigned int index) const;
    int parser_short_value(short& value, unsigned int index) const;
    int parser_int64_value(long long& value, unsigned int index) const;
    int parser_float_value(float& value, unsigned int index) const;
    int parser_char_value(char& value, unsigned int index) const;
    int parser_bool_value(bool& value, unsigned int index) const;

private:
    bool nextField(std::string_view& field);
    int findField(unsigned int index, std::string_view& field) const;
    template <class T>
    bool readNext(T& value);
    template <class T>
    int readAt(T& value, unsigned int index) const;

    const char* m_buffer = nullptr;
    unsigned int m_length = 0;
    char m_split = '\t';
    unsigned int m_position = 0;
};

}  // namespace vestra_win
