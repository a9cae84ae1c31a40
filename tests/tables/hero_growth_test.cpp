/*
 * Builds the managers for hero growth directly over small tables and asks them for rows, sums and
 * unions. Init gives 1 when the table was read without a fault and 0 when a row was refused, but
 * the good rows stay usable. A lookup needs the exact keys and gives a null pointer where no row
 * has them. What belongs to the player comes from elsewhere: awakening state from protobuf
 * messages, and the heroes behind the unions from FakeHeroes, which a test changes between two
 * questions.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "FakeHeroes.h"
#include "Package.h"
#include "records/Heroes.pb.h"
#include "systems/EventIds.h"
#include "systems/EventSystem.h"
#include "tables/AwakeTables.h"
#include "tables/HeroStepTables.h"
#include "tables/UnionTables.h"

using google::protobuf::RepeatedPtrField;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(HeroGrowth, AdvancementAndStars) {
    Package package("steps");
    package.table("hero_adv_level_up",
                  {"21\t0\t\t11;12;\t5;6\t\t10\t20\t30\t40\t50\t3001;3002;", "22\t0\t5\t\t\t9\t1\t1\t1\t1\t1",
                   "21\t1\t10\t\t\t500\t11\t21\t\t41\t51\t-1"});
    HeroAdvLevelUpDataManager steps(false, false);
    // The third row has nothing in column 9, which must be a number. That row is dropped and the
    // other two remain.
    EXPECT_EQ(steps.Init(), 0);
    EXPECT_THAT(steps.GetErrors(), ElementsAre(HasSubstr("line 4: column 9 (growUpDefend)")));
    EXPECT_EQ(steps.GetDataNumber(), 2u);
    const HeroAdvLevelUpData* step = steps.GetDataByIdAndAdv(21, 0);
    ASSERT_NE(step, nullptr);
    // The third column is empty in this row, and an empty level is kept as -1 rather than 0.
    EXPECT_EQ(step->m_nNeedLevel, -1);
    EXPECT_THAT(step->m_vecItemId, ElementsAre(11, 12));
    EXPECT_THAT(step->m_vecSkillId, ElementsAre(3001, 3002));
    // The growth values stand in columns 7 to 11 as 10, 20, 30, 40, 50, but property 3 answers
    // with the fourth of them and property 4 with the third. Numbers outside 1 to 5 add nothing.
    for (auto [property, value] :
         {std::pair(1, 10), {2, 20}, {3, 40}, {4, 30}, {5, 50}, {6, 0}, {0, 0}, {51, 0}})
        EXPECT_EQ(step->GetGrowUpProp(property), value) << property;
    EXPECT_EQ(steps.GetDataByIdAndAdv(21, 1), nullptr);
    EXPECT_EQ(steps.GetDataByIdAndAdv(23, 0), nullptr);

    package.table("hero_star_level_up",
                  {"21\t1\t20\t0\t500\t10\t20\t30\t40\t50\t-1", "21\t1\t99\t0\t500\t1\t1\t1\t1\t1"});
    HeroStarLevelUpDataManager stars(false, false);
    ASSERT_EQ(stars.Init(), 1);
    EXPECT_EQ(stars.GetDataByIdAndStar(21, 1)->m_nFragments, 20);  // the first row stays
    // This table answers to property 53 where the one above used 3, and gives 0 for 3. The 40 is
    // again the fourth growth value.
    EXPECT_EQ(stars.GetDataByIdAndStar(21, 1)->GetGrowUpProp(53), 40);
    EXPECT_EQ(stars.GetDataByIdAndStar(21, 1)->GetGrowUpProp(3), 0);

    package.table("spar_levle_up", {"31\t2\t1;2\t10;20\t\t150", "31\t1\t1;2\t5;10\t100\t50"});
    // Level 2 stands before level 1 in the file, so a row has to be found by its level and not by
    // its place.
    HeroSparLevelUpDataManager spars(false, false);
    ASSERT_EQ(spars.Init(), 1);
    EXPECT_EQ(spars.GetDataById(31)->size(), 2u);
    EXPECT_EQ(spars.GetDataById(32), nullptr);
    EXPECT_THAT(spars.GetDataByIdAndLv(31, 1)->m_vecValue, ElementsAre(5, 10));
}

TEST(HeroGrowth, AwakeningTables) {
    Package package("awake");
    package.table("hero_awake_star_level_up", {"1\t2\t10\t20\t30\t40\t50"});
    // Here property 53 is the third value, 30, while in the star table above it was the fourth.
    // Code that is shared between the two would mix up the properties.
    HeroAwakeStarLevelUpDataManager stars(false, false);
    ASSERT_EQ(stars.Init(), 1);
    EXPECT_EQ(stars.GetDataByAwakeAndStar(1, 2)->GetGrowUpProp(53), 30);  // in the order of the properties

    package.table("hero_awake", {"0\t1\t20\t5", "1\t1\t40\t5", "1\t2\t45\t6", "2\t1\t60\t5"});
    HeroAwakeLevelDataManager levels(false, false);
    ASSERT_EQ(levels.Init(), 1);
    EXPECT_EQ(levels.GetHeroAwakeMaxLv(), 2);
    // The first two columns together are the key, so this finds the row with 45 and 6.
    EXPECT_EQ(levels.GetHeroAwakeData(1, 2)->m_nMaxLevel, 6);
    EXPECT_EQ(levels.GetHeroAwakeData(1, 3), nullptr);

    package.table("hero_awake_property",
                  {"1\t2\t1\t5\t11\t10", "1\t1\t1\t100\t11\t10", "1\t2\t2\t6\t11\t20", "1\t2\t3\t7\t12\t30"});
    // The rows of property 2 are the steps 1 to 3, and the one of property 1 stands between them
    // to show that it is kept apart.
    HeroAwakePropDataManager steps(false, false);
    ASSERT_EQ(steps.Init(), 1);
    EXPECT_EQ(steps.GetHeroAwakeMaxLevel(1, 2), 3);
    // The sum of the steps, 5 + 6 + 7. The 100 of property 1 must not get into it.
    EXPECT_EQ(steps.GetHeroAwakeMaxProp(1, 2), 18);
    EXPECT_EQ(steps.GetHeroAwakeData(1, 2, 3)->m_nItemId, 12);
    // Levels start at 1, so 0 and negative ones have no row either, and callers have to expect a
    // null pointer for them.
    for (int level : {4, 0, -1})
        EXPECT_EQ(steps.GetHeroAwakeData(1, 2, level), nullptr);
}

// The next value is ten times the level, so a test can tell from one number which message was
// applied.
static PB_AwakeProperty awakeProperty(int number, int level) {
    PB_AwakeProperty property;
    property.set_awakeproperty(number);
    property.set_level(level);
    property.set_nextlevelpropertyvalue(level * 10);
    return property;
}

TEST(HeroGrowth, AwakeningStateOutlastsTheTable) {
    Package package("awakestate");
    package.table("hero_awake_property", {});
    HeroAwakePropDataManager manager(false, false);
    // There is no list yet, and an update for one property doesn't start one.
    manager.UpdateAwakeProp(awakeProperty(1, 9));
    EXPECT_THAT(manager.m_vecAwakeProperty, IsEmpty());

    RepeatedPtrField<PB_AwakeProperty> list;
    for (int i = 1; i <= 5; i++)
        *list.Add() = awakeProperty(i, i);
    manager.SetAwakeProps(list);
    manager.UpdateAwakeProp(awakeProperty(3, 8));
    // Properties are numbered from 1 to 5 here. Numbers outside the list are ignored, and the list
    // doesn't grow for them.
    for (int outside : {0, 6, -1})
        manager.UpdateAwakeProp(awakeProperty(outside, 99));
    list.Clear();
    *list.Add() = awakeProperty(1, 7);
    // Changes the properties it names and keeps the others, whereas SetAwakeProps brought the
    // whole list.
    manager.UpdateAwakeProps(list);
    manager.m_nAwakeLevel = 2;
    // Reads the empty table again. The levels and the awakening level came from messages, and
    // reading rows can't bring them back if they are lost here.
    ASSERT_EQ(manager.Reload(), 1);

    std::vector<int> levels;
    for (const auto& property : manager.m_vecAwakeProperty)
        levels.push_back(property.m_nLevel);
    // Property 1 got 7 from the second list and property 3 got 8 from the single update. The
    // others keep their first levels.
    EXPECT_THAT(levels, ElementsAre(7, 2, 8, 4, 5));
    EXPECT_EQ(manager.m_vecAwakeProperty[2].m_nProperty, 3);
    EXPECT_EQ(manager.m_vecAwakeProperty[2].m_nNextValue, 80);
    EXPECT_EQ(manager.m_nAwakeLevel, 2);

    RepeatedPtrField<PB_HeroProperty> bonuses;
    for (float value : {1.5f, 2.5f}) {
        bonuses.Add()->set_type(PB_HeroProperty::attack);
        bonuses.rbegin()->set_value(value);
    }
    manager.UpdateAwakeFromationProps(bonuses);
    // Both bonuses are for attack, and the later 2.5 replaces the 1.5. A sum would give 4.
    EXPECT_EQ(manager.GetAwakeFormationProp(2), 2.5f);
    EXPECT_EQ(manager.GetAwakeFormationProp(3), 0);
}

// The window that compares before and after must open while the heroes are still as they were.
TEST(HeroGrowth, HeroesChangeAfterTheShowOfAnAwakening) {
    // Static, so the lambdas below can reach it without a capture. It outlives one run of the
    // test, which is why it is cleared first.
    static std::vector<std::string> calls;
    calls.clear();
    EventSystem events;
    events.Init();
    events.RegisterEventHandler(
        EventId::kShowGrowth, [](int, const std::string&, EventParams&) { calls.push_back("event"); }, "");
    FakeHeroes heroes;
    heroes.onUpdate = [](const auto& changes) {
        calls.push_back(std::to_string(changes.size()) + " heroes");
    };

    HeroAwakePropDataManager manager(false, false);
    RepeatedPtrField<PB_HeroPropertyNotify> changes;
    changes.Add();
    changes.Add();
    // Just stores the changes: no call is noted until UpdateAwakeData.
    manager.SetPendingHeroProps(changes);
    // Raises the event first and hands over the stored changes afterwards, which empties the
    // store. The second call therefore raises the event again but passes on 0 heroes, so no change
    // is applied twice.
    manager.UpdateAwakeData();
    manager.UpdateAwakeData();
    EXPECT_THAT(calls, ElementsAre("event", "2 heroes", "event", "0 heroes"));
}

class Unions : public testing::Test {
protected:
    Unions() : package("unions") {
        package.table("hero_union", {"30\t5\t31;32\tOld friends", "30\t3\t31\tBrothers",
                                     "31\t4\t30;32;\tRivals", "31\t4\t30\tDebts", "19\t6\t30\tLead"});
        package.table("hero_equipment_union", {"11\t2\tArmoury", "11\t1\tSwords", "11\t9\tNothing"});
        package.table("hero_equipment_union_define",
                      {"1\t101\tx\tx\t+5%", "1\t102\tx\tx\t+10%", "2\t103\tx\tx\t+1%"});
        // Each Init gives 1, so 3 means that the three tables were read without a fault.
        EXPECT_EQ(unions.Init() + equipUnions.Init() + pieces.Init(), 3);
    }
    // Adds the star for active unions alone, so a name without a number in the expected lists
    // means inactive.
    static std::vector<std::string> describe(const std::vector<tHeroUnionData>& unions) {
        std::vector<std::string> texts;
        for (const tHeroUnionData& entry : unions)
            texts.push_back(entry.m_pData->m_strName +
                            (entry.m_bActive ? " " + std::to_string(entry.m_nStar) : ""));
        return texts;
    }

    Package package;
    HeroUnionDataManager unions{false, false};
    HeroEquipUnionDataManager equipUnions{false, false};
    // Its rows supply the pieces and texts that equipUnions shows, so it must be loaded although
    // no test asks it directly.
    HeroEquipUnionGroupDataManager pieces{false, false};
};

TEST_F(Unions, ActiveWithAllMembers) {
    // No heroes are there yet, so nothing is active. The order follows the second column, 3 before
    // 5, and not the file.
    EXPECT_THAT(describe(unions.GetHeroUnionById(30, false)), ElementsAre("Brothers", "Old friends"));
    EXPECT_THAT(unions.GetCanActiveUnionHeroList(30, false), IsEmpty());

    FakeHeroes heroes;
    heroes.heroes = {{31, 6}, {32, 4}};
    // The star is the lowest among the partners: Brothers needs just 31 and gets 6, Old friends
    // also needs 32 and gets 4. Hero 30 himself isn't in the list, and it makes no difference.
    EXPECT_THAT(describe(unions.GetHeroUnionById(30, false)), ElementsAre("Brothers 6", "Old friends 4"));
    // Both have a 4 in the second column and stay in the order of the file. Neither is active, as
    // hero 30 is missing.
    EXPECT_THAT(describe(unions.GetHeroUnionById(31, false)), ElementsAre("Rivals", "Debts"));
    heroes.shown = {31};
    // With true the shown heroes count instead. Only 31 is shown, so Old friends lacks 32, and
    // Brothers has star 1 and not the 6 of the owned hero.
    EXPECT_THAT(describe(unions.GetHeroUnionById(30, true)), ElementsAre("Brothers 1", "Old friends"));
    EXPECT_EQ(unions.GetItemById(99), nullptr);
    EXPECT_THAT(unions.GetHeroUnionById(99, false), IsEmpty());
}

TEST_F(Unions, ANewHeroCompletesThoseOfOthers) {
    FakeHeroes heroes;
    heroes.heroes = {{19, 1}, {30, 1}, {31, 1}, {32, 1}};
    heroes.shown = {19, 30, 31, 32};
    // Hero 31 appears twice because Rivals and Debts both need 30. Hero 19 isn't in the list
    // although Lead names 30 too.
    EXPECT_THAT(unions.GetCanActiveUnionHeroList(30, true), ElementsAre(31, 31));  // for each of his two
    EXPECT_THAT(unions.GetCanActiveUnionHeroList(30, false), ElementsAre(31, 31));
    // This is hero 31. Off the formation, he no longer counts when the flag is true.
    heroes.heroes[2].onFormation = false;
    EXPECT_THAT(unions.GetCanActiveUnionHeroList(30, true), IsEmpty());
    EXPECT_TRUE(unions.IsCanHeroUnionActive(30));  // his own ones are complete
    // Hero 31 is still owned but no longer shown, and that makes the unions of 30 incomplete.
    heroes.shown = {30, 32};
    EXPECT_FALSE(unions.IsCanHeroUnionActive(30));
    heroes.heroes.erase(heroes.heroes.begin() + 2);  // 31 is only shown
    heroes.shown = {30, 31};
    EXPECT_TRUE(unions.IsCanHeroUnionActive(30));
}

TEST_F(Unions, WithEquipment) {
    FakeHeroes heroes;
    // Asks anew on each call, so the same lambda describes the state before and after the hero
    // puts something on.
    auto worn = [&] {
        std::vector<std::string> texts;
        for (const tHeroEquipUnionData& entry : equipUnions.GetHeroEquipUnionById(11))
            texts.push_back(entry.m_pData->m_strName + (entry.m_bActive ? " active " : " ") +
                            std::to_string(entry.m_nEquipId) + entry.m_strDescription);
        return texts;
    };
    // Group 1 comes before group 2, although the file has them the other way round. Group 9 has no
    // pieces defined and is left out. With nothing worn, the first piece of a group stands for it.
    EXPECT_THAT(worn(), ElementsAre("Swords 101+5%", "Armoury 103+1%"));
    heroes.heroes = {{11, 1, true, {102}}};
    // The worn piece 102 makes Swords active and takes the place of 101, together with its own
    // text.
    EXPECT_THAT(worn(), ElementsAre("Swords active 102+10%", "Armoury 103+1%"));

    package.table("hero_union_define", {"5\t1\tx\tx\t+5%", "5\t2\t\tx\t+9%"});
    HeroUnionGroupDataManager groups(false, false);
    // The second row has an empty third column and is refused, so the group with the number 5
    // keeps one entry.
    EXPECT_EQ(groups.Init(), 0);
    EXPECT_EQ(groups.GetItemById(5)->size(), 1u);
}
