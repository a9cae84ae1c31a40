/*
 * Describes two row types column by column with the TABLE macros and reads tab-separated lines
 * into them. A line goes through Table::read, which fills the row and answers with an empty text,
 * or with a text that names the column at fault. The tests go from well-formed fields over empty
 * and odd ones to refused lines. The last one compares read with check, which looks at a line
 * without filling a row.
 */
#include "tables/Columns.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The numbers start at -1 so that a field that was left alone can be told from one that was read
// as 0.
struct Everything : IData {
    static const Table& table();
    int m_nId = -1;
    int64_t m_llLong = -1;
    float m_fFloat = -1;
    bool m_bFlag = false;
    std::string m_strText = "default";
    std::vector<int> m_vecInt;
    std::vector<float> m_vecFloat;
    std::vector<std::string> m_vecText;
    std::vector<std::vector<int>> m_vecPair;
    std::vector<GoodsItem> m_vecGoods;
    engine::Vec2 m_Point;
    std::vector<engine::Vec2> m_vecPoint;
    std::vector<int> m_vecClosed;
    std::string m_strPicture;
    int m_nLast = -1;
    double m_dProduct = 0;
};

// The third argument is the 3 from the COLUMN_READ line. The text is copied into a string first
// because atof needs a closing zero, which a string_view doesn't promise.
static bool readProduct(Everything& row, std::string_view text, int factor) {
    row.m_dProduct = factor * atof(std::string(text).c_str());
    return true;
}

// The order of these lines is the order of the fields in a row. The skipped column takes a place
// too, which makes m_nLast column 16 and the product column 17. A column that isn't optional must
// be there in each line, so even the shortest good line reaches column 16.
TABLE(Everything, "everything") {
    COLUMN(m_nId);
    COLUMN(m_llLong).optional();
    COLUMN(m_fFloat).optional();
    COLUMN(m_bFlag).optional();
    COLUMN(m_strText).size(6).optional();
    COLUMN(m_vecInt).optional();
    COLUMN(m_vecFloat).split(',').optional();
    COLUMN(m_vecText).split('-').optional();
    COLUMN(m_vecPair).optional();
    COLUMN(m_vecGoods).optional();
    COLUMN(m_Point).optional();
    COLUMN(m_vecPoint).split(';', '|').optional();
    COLUMN(m_vecClosed).closed().optional();
    COLUMN(m_strPicture).prefix("image/").optional();
    SKIPPED("nothing");
    COLUMN(m_nLast);
    COLUMN_READ("product", readProduct, 3).numeric().optional();
}

// Without a place for the problem, a refused line fails the test at once. With one, the caller
// compares the text, and the returned row may be filled in part.
static Everything read(const std::string& line, std::string* problem = nullptr) {
    Everything row;
    std::string answer = Everything::table().read(line.c_str(), line.size(), &row);
    if (problem)
        *problem = answer;
    else
        EXPECT_EQ(answer, "") << line;
    return row;
}

TEST(Columns, ReadEveryForm) {
    Everything row = read(
        "7\t-9000000000\t2.5\t1\tText\t1;2;x;4;\t0.5,1\tone two - three\t1|2;3|4\t5|11|1;6|21\t10,-20"
        "\t1|2;3|4\t1;2;3\ta.png\tanything\t9\t1.5x");
    EXPECT_EQ(row.m_nId, 7);
    EXPECT_EQ(row.m_llLong, -9000000000);
    EXPECT_EQ(row.m_fFloat, 2.5f);
    EXPECT_TRUE(row.m_bFlag);
    EXPECT_EQ(row.m_strText, "Text");
    // The x counts as 0 and keeps its place, so the pieces behind it don't move up. The closing
    // semicolon adds no fifth piece.
    EXPECT_THAT(row.m_vecInt, ElementsAre(1, 2, 0, 4));
    EXPECT_THAT(row.m_vecFloat, ElementsAre(0.5f, 1.0f));
    // The spaces around the separator are dropped, the one inside a piece stays.
    EXPECT_THAT(row.m_vecText, ElementsAre("one two", "three"));
    EXPECT_THAT(row.m_vecPair, ElementsAre(ElementsAre(1, 2), ElementsAre(3, 4)));
    ASSERT_EQ(row.m_vecGoods.size(), 2u);
    EXPECT_EQ(row.m_vecGoods[0].m_llValue, 11);
    EXPECT_EQ(row.m_vecGoods[1].m_nType, 6);
    // The second piece is 6|21 without an amount, so the amount stays at -1.
    EXPECT_EQ(row.m_vecGoods[1].m_llAmount, -1);
    EXPECT_EQ(row.m_Point, engine::Vec2(10, -20));
    EXPECT_THAT(row.m_vecPoint, ElementsAre(engine::Vec2(1, 2), engine::Vec2(3, 4)));
    EXPECT_THAT(row.m_vecClosed, ElementsAre(1, 2));  // the last piece isn't closed
    EXPECT_EQ(row.m_strPicture, "image/a.png");
    EXPECT_EQ(row.m_nLast, 9);
    // Reading stops at the x, and 1.5 times the factor 3 is 4.5.
    EXPECT_EQ(row.m_dProduct, 4.5);
}

TEST(Columns, EmptyFieldsKeepTheirDefaults) {
    // Fifteen tabs put the 9 into column 16. The line ends there, so the product is missing
    // altogether, which an optional column allows.
    Everything row = read("7\t\t\t\t\t\t\t\t\t\t\t\t\t\t\t9");
    EXPECT_EQ(row.m_llLong, -1);
    EXPECT_EQ(row.m_strText, "default");
    EXPECT_THAT(row.m_vecInt, IsEmpty());
    // The prefix isn't put in front of an empty name, or the row would seem to have a picture
    // called "image/".
    EXPECT_EQ(row.m_strPicture, "");
    EXPECT_EQ(row.m_nLast, 9);
}

TEST(Columns, OddFields) {
    // Twelve tabs. The lines below add what is left to fifteen, so that the 8 lands in column 16.
    const std::string middle = "\t\t\t\t\t\t\t\t\t\t\t\t";
    EXPECT_EQ(read("12abc\t" + middle + "\t\t 8 ").m_nId, 12);
    // Numbers beyond the range of an int stop at its ends instead of wrapping round.
    EXPECT_EQ(read("99999999999\t" + middle + "\t\t8").m_nId, 2147483647);
    EXPECT_EQ(read("-99999999999\t" + middle + "\t\t8").m_nId, -2147483648);
    // 256 is 0x100, so its low byte is 0 and the flag is false.
    EXPECT_FALSE(read("1\t\t\t256" + middle + "8").m_bFlag);                      // the low byte counts
    // The text has six bytes, three letters and one character of three bytes. That is more than
    // size(6) has room for, and the whole character goes.
    EXPECT_EQ(read("1\t\t\t\tabc中" + middle.substr(1) + "8").m_strText, "abc");  // no half characters
    // An optional number that can't be read keeps its default, just like an empty one.
    EXPECT_EQ(read("1\tx\ty" + middle + "\t8").m_llLong, -1);
}

TEST(Columns, SayWhatIsMissing) {
    std::string problem;
    // Column 16 is missing here too, but the answer names the first fault alone.
    read("x\t", &problem);
    EXPECT_EQ(problem, "column 1 (id) is missing or is no number");
    read("7", &problem);
    EXPECT_EQ(problem, "column 16 (last) is missing or is no number");
    EXPECT_THAT(Everything::table().header(), HasSubstr("id\tlong\tfloat\tflag\ttext\tint"));
}

// No column is optional here, so an unreadable number shows up as a refusal instead of a silent
// default.
struct Numbers : IData {
    static const Table& table();
    int m_nId = 0;
    int m_nWhole = 0;
    float m_fFraction = 0;
    bool m_bFlag = false;
    double m_dRead = 0;
};

// Accepts whatever it gets, so a refusal in this column can only come from numeric().
static bool readNumber(Numbers& row, std::string_view, int) {
    row.m_dRead = 1;
    return true;
}

TABLE(Numbers, "numbers") {
    COLUMN(m_nId);
    COLUMN(m_nWhole);
    COLUMN(m_fFraction);
    COLUMN(m_bFlag);
    COLUMN_READ("read", readNumber, 0).numeric();
}

// Loading only checks the lines, rows are read from them later: both must agree on every text.
TEST(Columns, WhatIsCheckedCanBeRead) {
    const std::string texts[] = {"1",  "",    "x",    "-",     "+",    ".5", "-.5", "+7",
                                 " 8", "nan", "-inf", "1e999", "0x10", "-x", "."};
    int refused = 0;
    for (const std::string& text : texts) {
        for (int column = 0; column < 5; column++) {
            std::string line;
            // One column gets the odd text and the others a plain 1, so a refusal belongs to that
            // column.
            for (int i = 0; i < 5; i++)
                line += (i ? "\t" : "") + (i == column ? text : "1");
            Numbers row;
            int id = 0;
            std::string problem = Numbers::table().check(line.c_str(), line.size(), id);
            EXPECT_EQ(problem, Numbers::table().read(line.c_str(), line.size(), &row)) << line;
            refused += !problem.empty();
        }
    }
    // Fifteen texts in five columns make 75 lines. The two bounds keep the test from passing when
    // both sides agree by accepting or refusing everything.
    EXPECT_GT(refused, 30);
    EXPECT_LT(refused, 60);
}
