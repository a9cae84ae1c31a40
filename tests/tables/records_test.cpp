/*
 * Checks tables whose columns depend on each other, hold lists or may be left out. The first tests
 * feed a single line to the table description of a record through read() and problemOf(), without
 * any file. The later ones put whole tables into a Package, because they test managers: keys made
 * of two columns, groups, bands of levels and the checks that a switch turns on. Several tests pin
 * down what an unclosed list means, which differs from table to table.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Package.h"
#include "tables/GrowthTables.h"
#include "tables/HeroTables.h"
#include "tables/JourneyTables.h"
#include "tables/MapTables.h"
#include "tables/MediaTables.h"
#include "tables/ModeTables.h"
#include "tables/PreloadTable.h"
#include "tables/RoleTable.h"
#include "tables/ScreenTables.h"
#include "tables/TeamBossTables.h"
#include "tables/VipTables.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

// Tables whose rows hold more than their columns say at first sight.

template <class T>
static std::string problemOf(const std::string& line, T* row = nullptr) {
    // Callers that only want the message pass no row; the line is then read into this one and
    // thrown away. An empty message means that the line was read without a problem.
    T fresh;
    return T::table().read(line.c_str(), line.size(), row ? row : &fresh);
}

template <class T>
static T read(const std::string& line) {
    T row;
    // EXPECT and not ASSERT: a failing ASSERT returns without a value, which a function returning
    // T can't do. After a failure the row is handed back as far as it was filled.
    EXPECT_EQ(problemOf(line, &row), "") << line;
    return row;
}

// With 0 or a negative number of times the result is empty.
static std::string repeat(const std::string& text, int times) {
    std::string all;
    while (times-- > 0)
        all += text;
    return all;
}

TEST(Records, EffectsNeedTheirFile) {
    // The second column decides which source is needed. With 0 the resource id is enough and the
    // file may be empty; with 1 the same line is refused.
    EXPECT_EQ(read<EffectData>("1\t0\t17\t\t1.5\t1\tsmoke").m_nResourceId, 17);
    EXPECT_THAT(problemOf<EffectData>("1\t1\t17\t\t1.5\t1\tsmoke"), HasSubstr("column 4 (file) is missing"));
    EXPECT_EQ(read<EffectData>("1\t3\t0\tfire.json\t1.5\t1\tsmoke").m_strFile, "fire.json");
}

TEST(Records, AvatarsHaveAnimationsAndBodyEffects) {
    std::string line = "1\tmira\tmira.png\t4\tred\t50\t60\t120\t0";
    // One column for each animation, named after its index, so "move19" proves that Win is read
    // from its own column. Hit stays empty to show that an animation may be missing.
    for (int i = 0; i < AvatarData::AnimationCount; i++)
        line += i == AvatarData::Hit ? "\t" : "\tmove" + std::to_string(i);
    AvatarData avatar = read<AvatarData>(line + "\t24\thand;head;\tfire;smoke;\t1\t-1\t7\ttext");
    EXPECT_EQ(avatar.m_arrAnimation[AvatarData::Win], "move19");
    EXPECT_EQ(avatar.m_arrAnimation[AvatarData::Hit], "");
    EXPECT_EQ(avatar.m_nAttackFrames, 24);
    // Both lists are joined by position: the first bone gets the first effect.
    EXPECT_THAT(avatar.m_mapBodyEffect, ElementsAre(Pair("hand", "fire"), Pair("head", "smoke")));
    EXPECT_EQ(avatar.m_nBackEffectId, 7);

    avatar = read<AvatarData>(line + "\t24\thand;head\tfire;smoke\t1\t-1\t7\ttext");
    EXPECT_THAT(avatar.m_mapBodyEffect, ElementsAre(Pair("hand", "fire")));  // the last one isn't closed
    avatar = read<AvatarData>(line + "\t24\t\t\t1\t-1\t7\ttext");
    EXPECT_THAT(avatar.m_mapBodyEffect, IsEmpty());
}

TEST(Records, EventsOfAStageBringMonsters) {
    JourneyPointEvent event =
        read<JourneyPointEvent>("1\t2\t3\t4\t0.5\t101;102\t1\t900,300;950,310;7,7\t1;2\t5");
    // The monster ids decide how many monsters there are. The third position 7,7 has no monster
    // and is ignored, while the missing second camp becomes 0.
    ASSERT_EQ(event.m_vecMonster.size(), 2u);
    EXPECT_EQ(event.m_vecMonster[0].m_nCamp, 1);
    EXPECT_EQ(event.m_vecMonster[1].m_nMonsterId, 102);
    EXPECT_EQ(event.m_vecMonster[1].m_nCamp, 0);
    EXPECT_THAT(event.m_vecMonster[1].m_vecPosition, ElementsAre(950, 310));
    EXPECT_EQ(event.m_vecMonster[1].m_nFace, 2);

    MapMonsterGroupData map = read<MapMonsterGroupData>("1\tforest.data\t5000000000|7;12|8;12|9");
    EXPECT_EQ(map.m_strMapData, "ql_resource/mapdata/forest.data");
    // Id 12 is listed twice and keeps its first value, 8. The key 5000000000 doesn't fit in 32
    // bits.
    EXPECT_THAT(map.m_mapMonster, ElementsAre(Pair(12, 8), Pair(5000000000, 7)));
}

TEST(Records, StagesOfTheJourney) {
    // Ends just before column 42, so that each case below can add its own value there. With "0"
    // the row may stop, with "1" the badge columns have to follow.
    const std::string start =
        "7\tAmbush\ticon\tdescription\t3\t1\t0\t100,200;110,210\t2\t31\t0.8\t\t3\t180\t60\t6\t900"
        "\t101,2;102,1\t4\t12\t1\tKill 12\t%d/12\t0\t0\t2|0|100\t1|0|50\t0\t6|11|1\t300,200"
        "\ta.png\tb.png\tc.png\t1,1;2,2\t\t1;3\t11;12\t900|300|5;1200|300|6\t-1\t-1\t4\t";
    JourneySingleData stage = read<JourneySingleData>(start + "0");
    EXPECT_EQ(stage.m_nBossId, 31);
    EXPECT_EQ(stage.m_vecMonster[1][0], 102);
    EXPECT_EQ(stage.m_strButton, "ql_resource/image/journey/a.png");
    ASSERT_EQ(stage.m_vecPointEvent.size(), 2u);
    // A point is written as x|y|event: 1200|300|6 lies at x 1200 and starts event 6.
    EXPECT_EQ(stage.m_vecPointEvent[1].m_fX, 1200);
    EXPECT_EQ(stage.m_vecPointEvent[1].m_nEventId, 6);
    EXPECT_THAT(stage.m_vecDelayedPointEvent, IsEmpty());
    EXPECT_EQ(stage.m_llLittleMapTarget, -1);
    EXPECT_EQ(stage.m_nLevel, 4);

    EXPECT_THAT(problemOf<JourneySingleData>(start + "1"), HasSubstr("column 43 (badgeIcon) is missing"));
    EXPECT_EQ(read<JourneySingleData>(start + "1\tgem.png\t0.5\t2\t5").m_nBadgeQuality, 5);
}

TEST(Records, HeroesHaveFourSkills) {
    HeroItemData hero = read<HeroItemData>("21\tMira\t3\t12\t2\t4\t21\t1.1\t500\t21\t30" + repeat("\t5", 11) +
                                           "\t0.9\t120\t210\t211\t212\t213\t-1\t-1;1\t0;0;2\tmira\tArcher\ta."
                                           "png|b.png\t3\t\t400\t80\t20,5.5\t600\t21\t1");
    // The columns hold 210, 211, 212, 213 and -1. 210 stands before the four slots and isn't one
    // of them; -1 keeps its slot, so the index of a skill doesn't shift.
    EXPECT_THAT(hero.m_arrSkillId, ElementsAre(211, 212, 213, -1));
    EXPECT_THAT(hero.m_vecOpeningOrder, ElementsAre(-1, 1));
    EXPECT_THAT(hero.m_vecFeature, ElementsAre("a.png", "b.png"));
    EXPECT_EQ(hero.m_fFollowToleranceY, 5.5f);
    EXPECT_EQ(hero.m_nMovableField, 600);
    EXPECT_TRUE(hero.m_bCallable);
}

TEST(Records, SkillCostsNeedEveryValue) {
    EXPECT_THAT(read<SkillLevelUpExpend>("1\t10\t20\t30\t40\t50").m_arrGold, ElementsAre(10, 20, 30, 40));
    // Unlike the VIP rows below, a cost row may not end early: a missing price is an error, not 0.
    EXPECT_THAT(problemOf<SkillLevelUpExpend>("1\t10\t20\t30"), HasSubstr("column 5 (gold4)"));
    EXPECT_EQ(read<PlayerSkillLevelUpCostData>("1" + repeat("\t7", 10)).m_arrGold[9], 7);
}

TEST(Records, VipLevels) {
    EXPECT_EQ(read<VipData>("3").m_nEnergyTimes, 0);
    EXPECT_TRUE(read<VipData>("3" + repeat("\t0", 11) + "\t1").m_bFuse);
    VipDesData description =
        read<VipDesData>("3\tfirst line\t\tthird line" + repeat("\t", 18) + "Week shop|Sweep");
    // The empty second line is left out, so an index into the lines isn't the number of the
    // column.
    EXPECT_THAT(description.m_vecLine, ElementsAre("first line", "third line"));
    EXPECT_THAT(description.m_vecPrivilege, ElementsAre("Week shop", "Sweep"));
    // Two rewards need a ";" behind each of them, and an unclosed last one is lost. A text without
    // any ";" is read as one reward, which is why the last case gives 1 as well.
    EXPECT_EQ(read<VIPGiftData>("3\t1\t2\t6|1|1;6|2|1;").m_vecReward.size(), 2u);
    EXPECT_EQ(read<VIPGiftData>("3\t1\t2\t6|1|1;6|2|1").m_vecReward.size(), 1u);
    EXPECT_EQ(read<VIPGiftData>("3\t1\t2\t6|1|1").m_vecReward.size(), 1u);
}

TEST(Records, AreaOfTheWorldBoss) {
    const std::string lists = repeat("\t1,2", 11);
    // The area is given as two corners and stored as a corner with a size: 110 - 10 = 100 wide and
    // 70 - 20 = 50 high.
    EXPECT_EQ(read<WorldBossRobotData>("0\t10,20;110,70" + lists).m_BornArea, engine::Rect(10, 20, 100, 50));
}

TEST(Records, RolesByTypeAndAwakening) {
    Package package("roles");
    // The columns behind type and awakening. The last row of the table cuts "\t21" off with
    // substr(3) and puts hero 99 in its place, so that a second row for type 1, awakening 0 can be
    // told from the first.
    const std::string row = "\t21\t1\t4\thead.png\tx\t7;8\t0;3\ta.png;b.png\tc.png\tskill/\tup\tdown";
    package.table("role", {"1\t0" + row, "1\t1" + row, "2\t0" + row, "1\t0\t99" + row.substr(3)});
    RoleDataManager roles(false, false);
    ASSERT_EQ(roles.Init(), 1);
    const RoleData* role = roles.GetDataByTypeAndAwakeLv(1, 0);
    ASSERT_NE(role, nullptr);
    EXPECT_EQ(role->m_nHeroId, 21);  // the first row stays
    ASSERT_EQ(role->m_vecSkill.size(), 2u);
    EXPECT_EQ(role->m_vecSkill[1].m_nOpenAdvance, 3);
    EXPECT_EQ(role->m_vecSkill[1].m_strIcon, "skill/b.png");
    EXPECT_EQ(role->m_vecSkill[0].m_strMask, "skill/c.png");
    EXPECT_EQ(roles.GetDataByTypeAndAwakeLv(2, 1), nullptr);

    EXPECT_TRUE(RoleDataManager::CheckIsLeadingRole(50));
    EXPECT_FALSE(RoleDataManager::CheckIsLeadingRole(51));
    // Checks both edges of the range 11 to 20, which belongs to type 2; its neighbours 10 and 21
    // are type 1.
    for (auto [hero, type] : {std::pair(10, 1), {11, 2}, {20, 2}, {21, 1}})
        EXPECT_EQ(RoleDataManager::GetRoleTypeByMainHeroId(hero), type) << hero;
}

TEST(Records, ManagersWithLookUpsOfTheirOwn) {
    Package package("lookups");
    package.table("loadingtips", {});
    LoadingTipsDataManager tips(false, false);
    tips.Init();
    // An empty table gives an empty tip. With a single row the random choice has one possible
    // answer, which makes it testable.
    EXPECT_EQ(tips.GetRandomLoadingTips(), "");
    package.table("loadingtips", {"1\tEat well."});
    tips.Reload();
    EXPECT_EQ(tips.GetRandomLoadingTips(), "Eat well.");

    package.table("boss_mapdata", {"north\t10,20\t1,2;3,4", "south\t30,40\t5,6"});
    TDataManager<BossMapData> maps(false, false);
    ASSERT_EQ(maps.Init(), 1);
    EXPECT_EQ(maps.GetDataByIndex(0)->m_strMap, "north");
    EXPECT_EQ(maps.GetDataByIndex(1)->m_strMap, "south");

    package.table("maplayer",
                  {"2\t1\t0.5\t3\ta\tb\t0;9\tsky", "2\t0\t1\t3\ta\tb\t0;0\tground", "1\t0\t1\t3\ta\tb\t0;0"});
    MapLayerDataManager layers(false, false);
    ASSERT_EQ(layers.Init(), 1);
    // Rows with the same id form one map, and the maps are ordered by id. Three rows therefore
    // make two maps, and index 2 is already behind the end.
    EXPECT_EQ(layers.GetMapIdByIndex(0), 1);
    EXPECT_EQ(layers.GetDataByIndex(2), nullptr);
    ASSERT_EQ(layers.GetDataByID(2)->size(), 2u);
    // The layers of a map are ordered by their second column. The row with 1 comes first in the
    // file but stands at index 1.
    EXPECT_EQ(layers.GetDataByID(2)->at(1)->m_Offset, engine::Vec2(0, 9));

    package.table("spar_bag_size", {"10\t50", "20\t80"});
    HeroSparBagSizeDataManager bag(false, false);
    bag.Init();
    // A row holds for the levels up to its own: 11 is above 10 and gets 80. Above the last row its
    // size goes on, so level 99 gets 80 too.
    for (auto [level, size] : {std::pair(1, 50), {10, 50}, {11, 80}, {99, 80}})
        EXPECT_EQ(bag.GetBagSizeByLevel(level), size) << level;
}

// With the switch on, rows are checked for sense as well.
TEST(Records, ChecksThatCanBeSwitchedOn) {
    Package package("checks");
    package.table("preloadresource", {"1\t0\ta.plist", "2\t2\tb.png", "3\t1\ta.png", "4\t1\ta.png"});
    package.table("commonbutton", {"1\t1\tclose\ta.mp3", "2\t2\tclose\tb.mp3"});
    PreLoadResourceDataManager preload(false, false);
    CommonButtonDataManager buttons(false, false);
    EXPECT_EQ(preload.Init(), 1);
    EXPECT_EQ(preload.GetPreLoadResourceNumber(), 4u);
    EXPECT_EQ(buttons.Init(), 1);

    package.turnOn("IsDataNeedVerify");
    // The same rows gave result 1 before. The checks run while rows are read, so the switch takes
    // effect only with a Reload().
    EXPECT_EQ(preload.Reload(), 0);
    EXPECT_EQ(preload.GetPreLoadResourceNumber(), 3u);
    EXPECT_EQ(buttons.Reload(), 0);
    EXPECT_EQ(buttons.GetCommonButtonByName("close")->m_strSound, "a.mp3");
}
