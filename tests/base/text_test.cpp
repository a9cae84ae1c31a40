/*
 * Covers the text helpers: formatting, cutting, copying, comparing, number conversion and
 * splitting. Much of it concerns UTF-8, where limits count bytes but a character must not be torn
 * apart. Faulty input gives a usable result instead of an error. The formatter also logs faulty
 * patterns, which one test catches by putting its own sink in place for a while.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/CWString.h"
#include "base/StringHelpers.h"
#include "base/TextFormat.h"
#include "engine/Log.h"

using testing::ElementsAre;
using testing::IsEmpty;
using vestra_win::CWString;

TEST(FormatText, FillsPlaceholders) {
    std::string name = "Mira";
    EXPECT_EQ(formatText("%s reached level %d", name, 12), "Mira reached level 12");
    EXPECT_EQ(formatText("%lld gold, %u%%", 9000000000LL, 15u), "9000000000 gold, 15%");
    // The width of 5 counts "ü" as one character, so four blanks of padding follow the pattern's
    // own blank. 2.25 lies exactly between two results and becomes the even 2.2.
    EXPECT_EQ(formatText("%02d:%02d %.1f %5s|%-5s|", 7, 5, 2.25f, "ü", "b"), "07:05 2.2     ü|b    |");
    // The argument's own type decides how it is printed, so %d does not cut the 64-bit value.
    EXPECT_EQ(formatText("%d", int64_t(-5000000000)), "-5000000000");
    // Precision counts bytes: "g" and "r" take two and "ö" the other two.
    EXPECT_EQ(formatText("%.4s", "größe"), "gr\xC3\xB6");
    EXPECT_EQ(formatText("%s", std::string(100000, 'x')).size(), 100000u);
}

// Texts come from tables, translators and servers.
TEST(FormatText, SurvivesWrongPatterns) {
    std::vector<std::string> lines;
    // The sink refers to the local list, so it must be taken out again before the list goes.
    engine::setLogSink([&](const std::string& line) { lines.push_back(line); });
    const std::pair<std::string, std::string> cases[] = {
        {formatText("wrong kind %s", 5), "wrong kind 5"},
        {formatText("wrong kind %d", "five"), "wrong kind five"},
        {formatText("missing %d of %d", 3), "missing 3 of %d"},
        {formatText("surplus", 3), "surplus"},
        {formatText("surplus", 3), "surplus"},
        {formatText("20% off, 5%"), "20% off, 5%"},
        {formatText("%n %*d %", 3), "%n %*d %"},
        {formatText("%999999999d", 1), std::string(254, ' ') + "1"},
        {formatText("%s", static_cast<const char*>(nullptr)), ""},
        {formatText("%.99f", 1e300).substr(0, 4), "1000"},
    };
    engine::setLogSink(nullptr);
    for (const auto& [result, expected] : cases)
        EXPECT_EQ(result, expected);
    // The ten calls use nine different patterns, as "surplus" comes twice, and five of them are
    // logged.
    EXPECT_EQ(lines.size(), 5u);  // a faulty pattern is logged once
}

TEST(CutText, NeverCutsACharacterInTwo) {
    // "中" has three bytes. A limit of 4 still holds it behind the "a", while 3 would end inside
    // it, so the cut goes back to 1.
    EXPECT_EQ(cutText("a中b", 10), "a中b");
    EXPECT_EQ(cutText("a中b", 4), "a中");
    EXPECT_EQ(cutText("a中b", 3), "a");
    EXPECT_EQ(cutText("中", 0), "");
    EXPECT_EQ(cutText(std::string(20, '\x80'), 9).size(), 9u);  // no UTF-8: cut as asked
}

TEST(CWString, CopyFillsBuffers) {
    char buffer[8];
    // The size includes the closing zero and the result does not: 5 leaves room for four letters.
    // With 4, the three remaining bytes cannot hold "a" and "中" together.
    EXPECT_EQ(CWString::copy(buffer, "hello", 5), 4u);
    EXPECT_STREQ(buffer, "hell");
    EXPECT_EQ(CWString::copy(buffer, "hello", 6), 5u);
    EXPECT_STREQ(buffer, "hello");
    EXPECT_EQ(CWString::copy(buffer, "a中", 4), 1u);
    EXPECT_STREQ(buffer, "a");
}

TEST(CWString, FindAndCompare) {
    EXPECT_EQ(CWString::find("a.b.c", '.'), 1);
    EXPECT_EQ(CWString::find("a.b.c", 'x'), -1);
    EXPECT_EQ(CWString::find("a.b.c", "b.c"), 2);
    EXPECT_EQ(CWString::find("a.b.c", "cb"), -1);
    EXPECT_TRUE(CWString::compare("Section", "SECTION", false));
    EXPECT_FALSE(CWString::compare("Section", "SECTION", true));
    EXPECT_FALSE(CWString::compare("Section", "Sections", false));
    // Only ASCII letters are matched without regard to case.
    EXPECT_FALSE(CWString::compare("Ä", "ä", false));
}

TEST(StringHelpers, Numbers) {
    EXPECT_EQ(StringToInt("12abc"), 12);
    EXPECT_EQ(StringToInt(""), 0);
    // Values outside the range of int end at its limit.
    EXPECT_EQ(utility::to_int("-99999999999"), -2147483648);
    EXPECT_EQ(utility::to_longlong(" 9000000000 "), 9000000000);
    EXPECT_EQ(utility::to_float("2.5x"), 2.5f);
    EXPECT_EQ(utility::to_string(2.5f), "2.5");
    EXPECT_EQ(utility::to_string(true), "1");
    EXPECT_EQ(utility::to_string("text"), "text");
}

TEST(StringHelpers, Splitters) {
    // A separator closes a piece, so the unclosed "c" is left out. A text without a separator
    // comes back whole, even an empty one. The number splitter below does keep an unclosed last
    // piece, and turns an empty one into 0.
    EXPECT_THAT(parser_string_string("a,b,c", ','), ElementsAre("a", "b"));
    EXPECT_THAT(parser_string_string("a,,c,", ','), ElementsAre("a", "", "c"));
    EXPECT_THAT(parser_string_string("abc", ','), ElementsAre("abc"));
    EXPECT_THAT(parser_string_string("", ','), ElementsAre(""));
    EXPECT_THAT(Get_map_id_from_string("1;x;3;"), ElementsAre(1, 0, 3));
    EXPECT_THAT(parser_string_int("1,2,3", ','), ElementsAre(1, 2, 3));
    EXPECT_THAT(parser_string_int("1,,3,", ','), ElementsAre(1, 0, 3));
    EXPECT_THAT(parser_string_int("", ','), IsEmpty());
}

TEST(StringHelpers, Utf8Characters) {
    // The characters take one, two, three and four bytes.
    EXPECT_THAT(parser_utf8_string("aé中😀"), ElementsAre("a", "é", "中", "😀"));
    EXPECT_THAT(parser_utf8_string("a\xE4\xB8"), ElementsAre("a"));  // cut short
    // "(" cannot continue the character begun by C3. Splitting ends there, and the valid "b"
    // behind it is lost too.
    EXPECT_THAT(parser_utf8_string("a\xC3(b"), ElementsAre("a"));    // broken inside
    EXPECT_THAT(parser_utf8_string("\x80 no beginning"), IsEmpty());
}
