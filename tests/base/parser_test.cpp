/*
 * Reads fields separated by one character, either one after another or by index. Sequential reads
 * move a position forward even when a field does not convert, so one bad column does not shift the
 * next ones. Indexed reads leave that position alone and return the field's offset or a negative
 * result. Targets are filled with marker values first, to show whether a failed read touched them.
 */
#include "base/Parser.h"

#include <gtest/gtest.h>

using vestra_win::Parser;

namespace {

Parser parse(const char* text, char split = '\t') {
    return Parser(text, std::strlen(text), split);
}

}  // namespace

TEST(Parser, FieldsComeInOrderAndEndWithTheText) {
    Parser parser = parse("12\tabc\t3.5");
    int number = 0;
    char text[8] = "old";
    float fraction = 0;
    // && runs the reads from left to right and stops at a failure, so the fields are taken in
    // order.
    EXPECT_TRUE(parser.parser_int_value(number) && parser.parser_string_value(text, sizeof text) &&
                parser.parser_float_value(fraction));
    EXPECT_EQ(number, 12);
    EXPECT_STREQ(text, "abc");
    EXPECT_EQ(fraction, 3.5f);
    // The text has 10 bytes, and 11 marks it as used up. A position equal to the length would mean
    // that a trailing separator still leaves an empty field to read.
    EXPECT_EQ(parser.get_read_pos(), 11u);
    EXPECT_FALSE(parser.parser_int_value(number) || parser.parser_string_value(text, sizeof text));
    EXPECT_STREQ(text, "abc");
}

TEST(Parser, AnEmptyFieldFailsAndIsPassedOver) {
    Parser parser = parse("1\t\t3");
    int number = 0;
    char text[8] = "old";
    EXPECT_TRUE(parser.parser_int_value(number));
    EXPECT_FALSE(parser.parser_string_value(text, sizeof text));
    EXPECT_STREQ(text, "old");
    EXPECT_TRUE(parser.parser_int_value(number));
    EXPECT_EQ(number, 3);
}

// Table lines may end with a separator: the last column is then an empty text, but no number.
TEST(Parser, ATrailingSplitCharacterLeavesOneEmptyText) {
    Parser parser = parse("1\t2\t");
    int number = 0;
    char text[8] = "old";
    parser.parser_int_value(number);
    parser.parser_int_value(number);
    // The copy has its own position, so the same last field can be read once as text and once as a
    // number.
    Parser again = parser;
    EXPECT_TRUE(parser.parser_string_value(text, sizeof text));
    EXPECT_STREQ(text, "");
    EXPECT_FALSE(parser.parser_string_value(text, sizeof text));
    EXPECT_FALSE(again.parser_int_value(number));
    EXPECT_EQ(number, 2);
}

TEST(Parser, Conversions) {
    struct {
        const char* field;
        bool found;
        // Leading blanks are skipped and reading ends at the first non-digit, so a carriage return
        // does no harm. Without digits the 7 stays, and too large a number becomes the largest
        // int.
        long long expected;
    } const cases[] = {{"12abc", true, 12}, {"abc", false, 7}, {"-", false, 7},
                       {" +5", true, 5},    {"8\r", true, 8},  {"99999999999", true, 2147483647}};
    for (const auto& c : cases) {
        int value = 7;
        EXPECT_EQ(parse(c.field).parser_int_value(value), c.found) << c.field;
        EXPECT_EQ(value, c.expected) << c.field;
    }

    short small = 0;
    EXPECT_TRUE(parse("70000").parser_short_value(small));
    // Only the low 16 bits are kept: 70000 - 65536 = 4464.
    EXPECT_EQ(small, 4464);
    long long large = 0;
    EXPECT_TRUE(parse("-9000000000").parser_int64_value(large));
    EXPECT_EQ(large, -9000000000);
    char letter = 0;
    EXPECT_TRUE(parse("xyz").parser_char_value(letter));
    EXPECT_EQ(letter, 'x');

    // The number is cut to eight bits before it is tested, so 256 becomes 0 and thus false, while
    // 2 is true.
    for (auto [field, expected] : {std::pair{"1", true}, {"0", false}, {"2", true}, {"256", false}}) {
        // Starts as the opposite, so a read that assigned nothing would show.
        bool value = !expected;
        EXPECT_TRUE(parse(field).parser_bool_value(value));
        EXPECT_EQ(value, expected) << field;
    }
    bool untouched = true;
    EXPECT_FALSE(parse("true").parser_bool_value(untouched));
}

TEST(Parser, LongFieldsAreCutBetweenCharactersAndPassedOver) {
    Parser parser = parse("größer\t2");
    char text[4];
    int number = 0;
    EXPECT_TRUE(parser.parser_string_value(text, sizeof text));
    EXPECT_STREQ(text, "gr");  // the third byte would be half an "ö"
    EXPECT_TRUE(parser.parser_int_value(number));
    EXPECT_EQ(number, 2);

    // The value of the huge field is not checked, only that the separator behind it is still
    // found.
    std::string line = std::string(20000, '7') + "\t3";
    Parser longLine(line.data(), line.size(), '\t');
    EXPECT_TRUE(longLine.parser_int_value(number));
    EXPECT_TRUE(longLine.parser_int_value(number));
    EXPECT_EQ(number, 3);
}

TEST(Parser, ReadsByIndex) {
    Parser parser = parse("5\t\t7\t \t9");
    struct {
        unsigned int index;
        // A found field returns its offset: 5 stands at 0, 7 at 3 and 9 at 7. An empty field gives
        // -2 and sets the number to 0. A blank field or an index beyond the last gives -1 and
        // leaves the number alone.
        int result, value;
    } const cases[] = {{0, 0, 5}, {1, -2, 0}, {2, 3, 7}, {3, -1, 42}, {4, 7, 9}, {5, -1, 42}};
    for (const auto& c : cases) {
        int value = 42;
        EXPECT_EQ(parser.parser_int_value(value, c.index), c.result) << c.index;
        EXPECT_EQ(value, c.value) << c.index;
    }
    char text[8] = "old";
    // Unlike the number above, a text target keeps its old content when the field is empty.
    EXPECT_EQ(parser.parser_string_value(text, sizeof text, 1), -2);
    EXPECT_STREQ(text, "old");
    EXPECT_EQ(parser.parser_string_value(text, sizeof text, 2), 3);
    EXPECT_STREQ(text, "7");
    EXPECT_EQ(parser.get_read_pos(), 0u);
}

TEST(Parser, NothingIsReadOutsideTheText) {
    int number = 0;
    char text[8];
    Parser parser = parse("1.20.3", '.');
    // The position is taken as given, and the read has to check it against the length.
    parser.set_read_pos(100);
    EXPECT_FALSE(parser.parser_int_value(number));
    EXPECT_EQ(parser.get_read_pos(), 100u);
    parser.clear();
    EXPECT_FALSE(parser.parser_string_value(text, sizeof text));
    EXPECT_EQ(parser.parser_int_value(number, 0), -1);
    parser.reset("4.5", 3, '.');
    EXPECT_TRUE(parser.parser_int_value(number) && parser.parser_int_value(number));
    EXPECT_EQ(number, 5);

    char value[2048] = "a whole\tvalue";  // as settings are read: up to the zero
    // The length covers the whole array, but the zero as separator ends the field, and the tab is
    // ordinary text.
    Parser whole(value, sizeof value, '\0');
    char copy[32];
    EXPECT_TRUE(whole.parser_string_value(copy, sizeof copy));
    EXPECT_STREQ(copy, value);
}
