/*
 * Compiles small table sources and compares either the rows that were written or the faults that
 * were found. run() puts each source into a file of its own, passes all of them to the compiler in
 * one go and writes the tables if that succeeded. rows() reads such a table back, so it needs a
 * successful run() before it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "sample/tools/tablec/Compiler.h"
#include "tests/TestPaths.h"

namespace {

struct TableSourceTest : testing::Test {
    const std::string folder = std::string(testpaths::kOutput) + "/tablec";
    tablec::Compiler compiler;

    bool run(const std::vector<std::string>& sources) {
        std::filesystem::create_directories(folder);
        std::vector<std::string> files;
        for (const std::string& source : sources) {
            // The files are numbered from 0 in the order of the sources, so the first is 0.txt,
            // the name that the expected faults begin with.
            files.push_back(folder + "/" + std::to_string(files.size()) + ".txt");
            // The stream is a temporary and closes at the end of this statement, so the text is on
            // the disk before the compiler reads it.
            std::ofstream(files.back()) << source;
        }
        return compiler.run(files) && compiler.write(folder, "");
    }

    // The rows of a table, without its titles.
    std::string rows(const std::string& table) {
        // Binary, so that the "\r\n" at the end of the rows arrives unchanged on each platform.
        std::ifstream file(folder + "/ql_resource/data/" + table + ".txt", std::ios::binary);
        std::stringstream text;
        text << file.rdbuf();
        // Without a line break find() gives npos, and npos + 1 wraps round to 0: the whole text is
        // returned. A missing file gives an empty string.
        return text.str().substr(std::min(text.str().find('\n') + 1, text.str().size()));
    }
};

TEST_F(TableSourceTest, RowsTakeNamesFromLaterFilesAndTextsAsTheyStand) {
    ASSERT_TRUE(
        run({"daily_mission_reward id activeness reward:\n"
             "  1 20 \"50 diamonds, 2 nail\"\n"
             "  2 {2 * 20} 5|1010|1\n"
             "syslang id text:\n"
             "  7 It's 5 % more, \\{nail} # that is a remark\n"
             "  8 \" d \"\n",
             "goods diamonds = 2|0\ngoods nail = 6|3101\n"}));
    // The amount goes behind what the name stands for: 50 diamonds become 2|0|50, though the
    // second file defines them. {2 * 20} is worked out to 40.
    EXPECT_EQ(rows("daily_mission_reward"), "1\t20\t2|0|50;6|3101|2\r\n2\t40\t5|1010|1\r\n");
    // The first column is a running number that the source doesn't give. Quotes keep the blanks
    // around d, and \{ stands for a plain brace.
    EXPECT_EQ(rows("syslang"), "1\t7\tIt's 5 % more, {nail}\r\n2\t8\t d \r\n");
}

TEST_F(TableSourceTest, KindsMakeRowsWithLoopsAndDefaults) {
    ASSERT_TRUE(
        run({"kind growth id steps=2 who=second price={id * 10}\n"
             "  id made-{id} = {id}\n"
             "  for level 1 to {steps}\n"
             "    if level != 2 && who == 2 && who != 3\n"
             "      buy_exp id={id + level} price={round(price * 1.5 ^ level, 5)}\n"
             "growth id:\n"
             "  10 steps=3\n"
             "  20\n"
             "buytili id=1\n"
             "  price=made-10\n"
             "id second = 2\n"}));
    // For 10 the price starts at 10 * 10 = 100 and the levels go to 3, without 2: 100 * 1.5 = 150,
    // and 100 * 1.5 ^ 3 = 337.5, rounded to a multiple of 5, is 340. For 20 the default of two
    // steps leaves level 1 alone: 200 * 1.5 = 300.
    EXPECT_EQ(rows("buy_exp"), "11\t150\r\n13\t340\r\n21\t300\r\n");
    EXPECT_EQ(rows("buytili"), "1\t10\r\n");
}

TEST_F(TableSourceTest, EveryMistakeIsNamedWithItsLine) {
    EXPECT_FALSE(
        run({"buytili id price:\n"
             "  1 50\n"
             "  2\n"
             "  3 much\n"
             "  4 {5 / 0}\n"
             "  5 50 colour=red\n"
             "nothing id=1\n"
             "buytili id=6 price=5x\n"}));
    using testing::HasSubstr;
    EXPECT_THAT(compiler.faults(),
                testing::ElementsAre(HasSubstr("0.txt:3: there is nothing for price"),
                                     HasSubstr("0.txt:4: nothing is known as \"much\""),
                                     HasSubstr("0.txt:5: in {5 / 0}: division by 0"),
                                     HasSubstr("0.txt:6: buytili has no column \"colour\""),
                                     HasSubstr("0.txt:7: there is no table and no kind \"nothing\"")));
}

}  // namespace
