#include "tables/TableCheck.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Package.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(TableCheck, SaysFileLineColumnAndFault) {
    Package package("check");
    TableCheck check(package.folder);
    ASSERT_TRUE(check.writeHeaders());
    // The empty answer is the baseline: if the bare titles had a fault of their own, it would mix
    // with the planted ones in the list below.
    ASSERT_THAT(check.run(), IsEmpty());

    const std::string effects = "ql_resource/data/effect.txt";
    const std::string events = "ql_resource/data/journey_point_event.txt";
    const std::string gifts = "ql_resource/data/vip_gift.txt";
    const std::string vips = "ql_resource/data/vip.txt";
    package.table("vip", {"1\t", "2\t", "2\t9", "x\t"});
    package.table("effect",
                  {"1\t0\t5\t\t1.5\t1\tsmoke", "2\t0\t5px\t\t1,5\t2\tfire", "3\t0\t5\t\t1\t\tfog", "4"});
    package.table("journey_point_event", {"1\t1\t9\t0\t0\t501\t1\t1,1\t1\t-1"});
    package.table("vip_gift", {"1\t1\t2\t2|0|10;6|77|1;", "2\t1\t2\t2|0|10;3|1", "1\t1\t2\t\tmore"});
    package.table("sound", {"1\t" + std::string(128, 'a'), "", "3\tlost"});
    package.file("ql_resource/data/skeleton.txt", "titles\r\n1\ta\tb\tc");
    // The header step made this file as well, or the run above would have reported it, so it has
    // to be taken away again to get a missing one.
    std::filesystem::remove(package.folder + "ql_resource/data/buy_exp.txt");

    EXPECT_THAT(
        check.run(),
        testing::UnorderedElementsAre(
            vips + ", line 4: an earlier row has the same key, 2: the game leaves this one out",
            vips + ", line 5, column 1 (id): this is no whole number, or too large a one",
            effects + ", line 3, column 3 (resourceId): this is no whole number, or too large a one",
            effects + ", line 3, column 5 (scale): this is no number",
            effects + ", line 3, column 6 (flip): this is neither 0 nor 1",
            effects + ", line 4: column 6 (flip) is missing or is no number",
            effects + ", line 5: the line is too short: the game stops reading here",
            events + ", line 2, column 3 (sceneEffectId): there is no row 9 in effect",
            events + ", line 2, column 6 (monster): there is no row 501 in monster",
            gifts + ", line 2, column 4 (reward): there is no row 77 in item",
            gifts + ", line 3, column 4 (reward): the last piece needs a closing \";\", or it is left out",
            gifts +
                ", line 3, column 4 (reward): \"3|1\" is no \"type|value|amount\" with a type from 1 to 17",
            gifts + ", line 4: there are more fields than columns",
            gifts + ", line 4: an earlier row has the same key, 1: the game leaves this one out",
            "ql_resource/data/sound.txt, line 2, column 2 (file): the text is cut after 127 bytes",
            "ql_resource/data/sound.txt, line 3: the line is too short: the game stops reading here",
            "ql_resource/data/skeleton.txt, line 2: the line doesn't end with CR LF, and the game leaves it "
            "out",
            "ql_resource/data/buy_exp.txt: there is no such file"));
}

// What the game makes of a row as a whole.
TEST(TableCheck, KnowsWhatTheGameRefusesAndKeeps) {
    Package package("rules");
    TableCheck check(package.folder);
    // Tables that get no rows in this test still need their titles, or missing files would join
    // the expected list.
    ASSERT_TRUE(check.writeHeaders());
    // The last ones have no buffer, a monster that comes as usual, and two sides for one monster: that only
    // matters where the effect calls it.
    package.table("skill", {wideRow(140, {{1, "101"}}), wideRow(140, {{1, "102"}, {54, "1"}}),
                            wideRow(140, {{1, "103"}, {69, "4;"}, {105, "0"}, {106, "0"}}),
                            wideRow(140, {{1, "104"}, {69, "9;"}, {125, "7"}}),
                            wideRow(140, {{1, "105"}, {69, "1;"}, {125, "7"}, {130, "1;2;"}}),
                            wideRow(140, {{1, "106"}, {69, "9;"}, {125, "7"}, {130, "1;2;"}})});
    // The end of a passive row, shared by both. In front of it row 51 has its 1;2 between two
    // empty lists, which gives the 0, 2 and 0 pieces of the expected message.
    const std::string passive = "\t0\t0\t1\t0\t-1\t-1\t-1\tCalm.\tcalm.png";
    package.table("skill_passivity", {"50\tCalm\t\t\t" + passive, "51\tHot\t\t1;2\t" + passive});
    package.table(
        "monster",
        {wideRow(53, {{1, "7"}, {5, "100000000"}, {15, "100000000"}, {45, "101"}, {50, "0;"}}),
         wideRow(53, {{1, "8"}, {45, "50"}, {49, "0;"}}), wideRow(53, {{1, "9"}, {45, "102"}, {50, "0;"}})});
    // Both phases of the combo count, and so do the two texts of the union.
    package.table("skill_combo", {"60\t1\t101", "60\t1\t101"});
    package.table("hero_union_define", {"3\t1\t-\t-\tone", "3\t1\t-\t-\ttwo"});
    package.table("skill_passivity_levelup", {"1\t50\t10\t0\ta\tb", "2\t50\t10\t0\tc\td"});

    const std::string monsters = "ql_resource/data/monster.txt, line ";
    EXPECT_THAT(
        check.run(),
        testing::UnorderedElementsAre(
            "ql_resource/data/skill.txt, line 7: these lists belong together: callMonsterId has 1, "
            "callTime has 0, callPosMode has 0, callOffset has 0, callCamp has 2 pieces",
            "ql_resource/data/skill_passivity.txt, line 3: these lists belong together: bodyEffect has 0, "
            "bodyEffectMode has 2, bodyEffectBone has 0 pieces",
            "ql_resource/data/skill_passivity_levelup.txt, line 3: an earlier row has the same key, 50, 10: "
            "the game leaves this one out",
            monsters + "2: star counts as 30, the most there is",
            monsters + "2: hpBarNumber counts as 10000, the most there is",
            monsters + "3: monsterId = 8, passiveSkill = 50 can not be used in skillLoop",
            monsters + "4: monsterId = 9, ignorAction skill = 102 can not be used in skillLoop"));
}

TEST(TableCheck, TitlesComeFromTheDescription) {
    Package package("headers");
    package.file("ql_resource/data/sound.txt", "old\r\n1\ta.mp3\r\n");
    // Replaces the title line and leaves the row below it alone, so it can run over tables that
    // are already filled.
    ASSERT_TRUE(TableCheck(package.folder).writeHeaders());
    EXPECT_EQ(engine::Files::get().read("ql_resource/data/sound.txt"), "id\tfile\r\n1\ta.mp3\r\n");
    // The test puts no file here itself. Titles closed by CR LF and no rows are what writeHeaders
    // leaves for such a table.
    EXPECT_EQ(engine::Files::get().read("ql_resource/guide/guidePositions.txt"), "id\tx\txSlowDevice\r\n");
}
