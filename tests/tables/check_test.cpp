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

TEST(TableCheck, TitlesComeFromTheDescription) {
    Package package("headers");
    package.file("ql_resource/data/sound.txt", "old\r\n1\ta.mp3\r\n");
    ASSERT_TRUE(TableCheck(package.folder).writeHeaders());
    EXPECT_EQ(engine::Files::get().read("ql_resource/data/sound.txt"), "id\tfile\r\n1\ta.mp3\r\n");
    EXPECT_EQ(engine::Files::get().read("ql_resource/guide/guidePositions.txt"), "id\tx\txSlowDevice\r\n");
}
