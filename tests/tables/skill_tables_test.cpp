/*
 * Checks skills, buffs, passive skills and monsters together with the tables that raise their
 * values by level. The fixture builds wide rows from a few columns, holds a manager for each table
 * and loads them with load(). The managers find each other without being connected here: a
 * description asks for buffs and monsters when it is built, while monsters and heroes check their
 * skills during loading. Tables that others check against have to be loaded first. The tests
 * without the fixture cover the replacing of placeholders and the formatting of numbers.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "FakeHeroes.h"
#include "Package.h"
#include "tables/BuffTables.h"
#include "tables/HeroTables.h"
#include "tables/MonsterTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillDescription.h"
#include "tables/SkillTable.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Skills, buffs and monsters as the game has them: they ask each other.
class Skills : public testing::Test {
protected:
    // The managers get nothing to read here: each test writes its tables first and then calls
    // load().
    Skills() : package("skills") {}

    // A skill row has 140 columns. A test names those it needs by number, and the others stay
    // empty and so keep their defaults.
    static std::string skill(std::map<int, std::string> fields) { return wideRow(140, fields); }
    // A level row: which skill, up to which level, descriptions, and the steps by UpProp.
    static std::string levels(int skill, int upTo, const std::string& text, const std::string& nextText,
                              const std::map<int, std::string>& steps) {
        // The step for a kind stands in column 6 + kind: kind 5 in column 11, kind 27 in column
        // 33. With 38 columns the last kind is 32, so 33 serves below as one that doesn't exist.
        std::map<int, std::string> fields = {
            {1, "1"}, {2, std::to_string(skill)}, {3, std::to_string(upTo)}, {4, text}, {5, nextText}};
        for (auto& [kind, step] : steps)
            fields[6 + kind] = step;
        return wideRow(38, fields);
    }
    // Column 10 is the buff that fills the first place in the texts of passive skills. The second
    // one, in column 11, is 0 and means no buff.
    static std::string passive(int id, int selfBuff) {
        return std::to_string(id) + "\tOath\t1;2\t0;1\troot;head\t1\t0\t4\t200\t" + std::to_string(selfBuff) +
               "\t0\t0\tdescription\ticon.png";
    }
    // With a value for attack (2) and a share for speed (13).
    static std::string buff(int id) {
        // The numbers that the tests below count with: a fixed value of 5, a share of 0.1, -20 per
        // second, a shield of 100 and its recovery of 0.5. The 300 in the colour is too large on
        // purpose; it is cut to 255.
        return wideRow(43, {{1, std::to_string(id)},
                            {2, "Rage"},
                            {6, "0"},
                            {8, "0"},
                            {9, "1"},
                            {10, "3"},
                            {11, "0"},
                            {12, "-1"},
                            {13, "255;0;300"},
                            {14, "-1"},
                            {15, "2"},
                            {16, "5"},
                            {17, "13"},
                            {18, "0.1"},
                            {19, "-1"},
                            {20, "0"},
                            {21, "-1"},
                            {22, "0"},
                            {23, "1"},
                            {24, "0"},
                            {25, "1"},
                            {26, "-20"},
                            {27, "1"},
                            {28, "1"},
                            {29, "1"},
                            {30, "1"},
                            {31, "0"},
                            {32, "0"},
                            {33, "0"},
                            {34, "0"},
                            {35, "0"},
                            {36, "0"},
                            {37, "3"},
                            {38, "100"},
                            {39, "0.5"},
                            {42, "0"},
                            {43, "-1"}});
    }
    static std::string monster(int id, std::map<int, std::string> fields) {
        // fields is a copy, so the id can be put in without touching the caller's map.
        fields[1] = std::to_string(id);
        return wideRow(53, fields);
    }

    template <class Manager>
    static void load(Manager& manager, int result = 1) {
        // Reload() and not Init(), so that a test can write a table again and load it into the
        // same manager. The errors are printed if the result is another one.
        EXPECT_EQ(manager.Reload(), result) << testing::PrintToString(manager.GetErrors());
    }

    // Members are built in the order they stand here and destroyed in the reverse one. The package
    // therefore exists before the managers that read its tables, and outlives them.
    Package package;
    SkillDataManager skills{false, false};
    SkillLevelUpDataManager skillLevels{false, false};
    SkillComboDataManager combos{false, false};
    TDataManager<PassiveSkillData> passives{false, false};
    PassiveSkillLevelUpDataManager passiveLevels{false, false};
    TDataManager<BufferData> buffs{false, false};
    BufferLevelUpDataManager buffLevels{false, false};
    MonsterDataManager monsters{false, false};
};

TEST_F(Skills, ColumnsStandWhereTheFileHasThem) {
    package.table("skill",
                  {skill({{1, "7"},      {2, "3"},     {3, "Cleave"},    {6, "2"},      {9, "12"},
                          {14, "0.5"},   {19, "1"},    {21, "600"},      {25, "30;80"}, {27, "bolt.png"},
                          {31, "5;-1;"}, {34, "3"},    {35, "150"},      {38, "0.25"},  {39, "4"},
                          {41, "40"},    {45, "90"},   {49, "60"},       {55, "1"},     {60, "st-1;"},
                          {66, "0.2"},   {67, "0;1;"}, {68, "2"},        {69, "1;4;"},  {71, "2"},
                          {72, "6"},     {73, "3"},    {74, "100;250;"}, {78, "0.3"},   {86, "1"},
                          {90, "1"},     {98, "0.05"}, {103, "1;2;"},    {105, "2004"}, {110, "1037"},
                          {115, "0.4"},  {118, "40"},  {119, "0.6"},     {123, "0.1"},  {128, "10,20;30,40;"},
                          {134, "1.5"},  {137, "1"},   {139, "12"},      {140, "1"}})});
    // Each value below belongs to one column of the row above. A column that is inserted or
    // forgotten in the table description shifts the rest, and the values read there no longer
    // match.
    load(skills);
    const SkillItemData* skill = skills.GetSkillById(7);
    ASSERT_NE(skill, nullptr);
    EXPECT_EQ(skill->m_nLevel, 3);
    EXPECT_EQ(skill->m_nSkillType, 2);
    EXPECT_EQ(skill->m_nStartSound, 12);
    EXPECT_EQ(skill->m_fEffectSoundDelay, 0.5f);
    EXPECT_TRUE(skill->m_bTrackBullet);
    EXPECT_EQ(skill->m_fTrackSpeed, 600);
    // Column 25 holds the height first and the width second.
    EXPECT_EQ(skill->m_nTrackRectHeight, 30);
    EXPECT_EQ(skill->m_nTrackRectWidth, 80);
    EXPECT_EQ(skill->m_strLinkEffectFile, "bolt.png");
    EXPECT_THAT(skill->m_vecHitEffectId, ElementsAre(5, -1));
    EXPECT_EQ(skill->m_nDeathKind, 3);
    EXPECT_EQ(skill->m_fAttackRange, 150);
    EXPECT_EQ(skill->m_fTargetSelectParam, 0.25f);
    EXPECT_EQ(skill->m_nTargetNum, 4);
    EXPECT_EQ(skill->m_fEnergyCost, 40);
    EXPECT_EQ(skill->m_nRushHitHeight, 90);
    EXPECT_EQ(skill->m_nAttractInnerRadius, 60);
    EXPECT_TRUE(skill->m_bLinkedAtTrigger);
    EXPECT_THAT(skill->m_vecTargetBone, ElementsAre("st-1"));
    EXPECT_THAT(skill->GetSkillUpPropVec(SkillItemData::FloatChance), ElementsAre(0.2f));
    EXPECT_THAT(skill->m_vecShakePhase, ElementsAre(0, 1));
    EXPECT_EQ(skill->m_nDamageType, 2);
    EXPECT_THAT(skill->m_vecEffectId, ElementsAre(1, 4));
    EXPECT_EQ(skill->m_stTargetSelect.m_nCampRelation, 2);
    EXPECT_EQ(skill->m_stTargetSelect.m_nTargetKind, 6);
    EXPECT_EQ(skill->m_stTargetSelect.m_nRangeShape, 3);
    // Column 74 is "100;250;", and its second number is the length.
    EXPECT_EQ(skill->m_stTargetSelect.m_fRangeLength, 250);
    EXPECT_EQ(skill->m_fLowLifeRatio, 0.3f);
    // The false one between two true ones would show if neighbouring flags were mixed up.
    EXPECT_TRUE(skill->m_bMustHit && !skill->m_bMustCrit && skill->m_bMustArp);
    EXPECT_THAT(skill->GetSkillUpPropVec(SkillItemData::CureLifeShare), ElementsAre(0.05f));
    EXPECT_THAT(skill->m_vecBuffHitType, ElementsAre(1, 2));
    EXPECT_THAT(skill->GetSkillUpPropVec(SkillItemData::BuffId), ElementsAre(2004));
    EXPECT_EQ(skill->m_szEjectionRes, "1037");
    EXPECT_THAT(skill->GetSkillUpPropVec(SkillItemData::BounceDecay), ElementsAre(0.4f));
    EXPECT_EQ(skill->m_fSplashWidth, 40);
    EXPECT_EQ(skill->m_fSplashRatio, 0.6f);
    EXPECT_EQ(skill->m_fLifePercent, 0.1f);
    EXPECT_THAT(skill->m_vecCallOffset, ElementsAre(engine::Vec2(10, 20), engine::Vec2(30, 40)));
    EXPECT_EQ(skill->m_fCallStoryDelay, 1.5f);
    EXPECT_TRUE(skill->m_bCanBreak && skill->m_bBreakable);
    EXPECT_THAT(skill->GetSkillUpPropVec(SkillItemData::BreakPower), ElementsAre(12));
    // What is empty keeps its default.
    EXPECT_EQ(skill->m_nLinkedSkillId, -1);
    // A kind that doesn't exist gives an empty list, so callers don't have to check the number
    // first.
    EXPECT_THAT(skill->GetSkillUpPropVec(99), IsEmpty());
}

// What the same column means depends on the trigger that stands before it.
TEST_F(Skills, TriggersAreReadWithTheRow) {
    // Strikes takes pairs of skill and chance, and a pair without its chance is dropped. LosesLife
    // takes a share of hit points and then the chance. StrikesMarked takes a list of buffs and
    // then the chance, which is 0 if missing. Kills and OwnerDies take the chance alone. With
    // trigger -1 the text is ignored.
    const struct {
        int trigger;
        const char* text;
        std::string read;  // chance, skill, share of hit points, buffs
    } cases[] = {
        {SkillItemData::Strikes, "7,0.5;8,1;", "0.5 7 0 |1 8 0 |"},
        {SkillItemData::Strikes, "7;8,1;", "1 8 0 |"},
        {SkillItemData::LosesLife, "0.5,0.25;", "0.25 -1 0.5 |"},
        {SkillItemData::StrikesMarked, "99,101;0.5;", "0.5 -1 0 99,101,|"},
        {SkillItemData::StrikesMarked, "99;", "0 -1 0 99,|"},
        {SkillItemData::Kills, "0.75", "0.75 -1 0 |"},
        {SkillItemData::OwnerDies, "often", "0 -1 0 |"},
        {-1, "0.75", ""},
    };
    std::vector<std::string> rows;
    // The ids start at 1, so case i is found again as skill i + 1.
    for (size_t i = 0; i < std::size(cases); ++i)
        rows.push_back(
            skill({{1, std::to_string(i + 1)}, {51, std::to_string(cases[i].trigger)}, {52, cases[i].text}}));
    package.table("skill", rows);
    load(skills);
    for (size_t i = 0; i < std::size(cases); ++i) {
        std::ostringstream text;
        for (const auto& one : skills.GetSkillById(int(i) + 1)->m_vecTriggerSkill) {
            text << one.m_fChance << ' ' << one.m_nSkillId << ' ' << one.m_fLifeShare << ' ';
            // Every buff gets a comma behind it and every trigger a "|", so that an empty list, a
            // dropped entry and no trigger at all look different in the text.
            for (int buff : one.m_vecBuff)
                text << buff << ',';
            text << '|';
        }
        EXPECT_EQ(text.str(), cases[i].read) << cases[i].text;
    }
}

TEST_F(Skills, TargetsOfBuffs) {
    package.table("skill",
                  {skill({{1, "1"}, {99, "1;4;"}, {100, "6;3;5;"}, {101, "1;"}, {102, "300|80;120;"}}),
                   skill({{1, "2"}, {74, "1.5;2.5"}}), skill({{1, "3"}, {74, "1.5"}}), "x\t1"});
    load(skills, 0);
    EXPECT_EQ(skills.GetSkillNumber(), 3u);  // one without an id can't be found, and -1 must stay "none"
    const auto& targets = skills.GetSkillById(1)->m_vecBuffTargetSelect;
    // Columns 99 to 102 each hold one property for all targets and are joined by position. The
    // third kind, 5, finds no target; the second target has no shape and gets 0.
    ASSERT_EQ(targets.size(), 2u);
    EXPECT_EQ(targets[0].m_nTargetKind, 6);
    EXPECT_EQ(targets[0].m_nRangeShape, 1);
    // A range is written as width|length: 300|80 has the length 80, and 120 alone is a width.
    EXPECT_EQ(targets[0].m_fRangeLength, 80);
    EXPECT_EQ(targets[1].m_nCampRelation, 4);
    EXPECT_EQ(targets[1].m_nRangeShape, 0);
    EXPECT_EQ(targets[1].m_fRangeWidth, 120);
    EXPECT_EQ(skills.GetSkillById(2)->m_stTargetSelect.m_fRangeLength, 0);  // needs a closing ";"
    // A single number needs no ";" and is read as the width.
    EXPECT_EQ(skills.GetSkillById(3)->m_stTargetSelect.m_fRangeWidth, 1.5f);
}

TEST_F(Skills, ValuesGrowWithTheLevel) {
    package.table("skill", {skill({{1, "7"}, {82, "1.2;3"}, {105, "2001"}, {125, "301;302"}})});
    package.table("skill_levelup", {levels(7, 5, "", "", {{5, "0.1;1"}, {20, "2004.6"}, {27, "303"}}),
                                    levels(8, 5, "", "", {}), levels(7, 10, "", "", {{5, "0.2"}})});
    load(skills);
    load(skillLevels);
    // The first value is 1.2 and belongs to level 1. Each level up to 5 adds 0.1, which gives 1.2
    // + 4 * 0.1 = 1.6, and each one up to 10 adds 0.2, which gives 1.6 + 5 * 0.2 = 2.6. Above the
    // last band the value stands still, even for a level of two billion, and level 0 counts as 1.
    for (auto [level, factor] : {std::pair(0, 1.2f),
                                 {1, 1.2f},
                                 {2, 1.3f},
                                 {5, 1.6f},
                                 {6, 1.8f},
                                 {10, 2.6f},
                                 {11, 2.6f},
                                 {2000000000, 2.6f}})
        EXPECT_FLOAT_EQ(skills.GetSkillLevelUpProp(7, level, SkillItemData::HurtFactor, 0), factor) << level;
    // Level 7 is four steps of the first band and two of the second: 1.2 + 0.4 + 0.4 = 2, and 3 +
    // 4 * 1 = 7 for the second value.
    EXPECT_THAT(skills.GetSkillLevelUpPropVec(7, 7, SkillItemData::HurtFactor),
                ElementsAre(testing::FloatEq(2), 7));  // the second band has no second step
    // Ids don't grow. From level 2 on, the number of the band takes the place of the id, rounded
    // from 2004.6 to 2005, and it is the same on each level of the band.
    for (auto [level, buff] : {std::pair(1, 2001), {2, 2005}, {5, 2005}})
        EXPECT_EQ(skills.GetSkillLevelUpProp(7, level, SkillItemData::BuffId, 0), buff) << level;
    // 303 replaces the id at its own position only; the second monster has no new id and stays.
    EXPECT_THAT(skills.GetSkillLevelUpPropVec(7, 3, SkillItemData::CallMonsterId), ElementsAre(303, 302));

    // An unknown skill, a kind behind the last, a negative kind, and an index behind or before the
    // values: all of them are worth 0.
    for (auto [id, kind, index] : {std::tuple(9, 5, 0), {7, 33, 0}, {7, -1, 0}, {7, 5, 2}, {7, 5, -1}})
        EXPECT_EQ(skills.GetSkillLevelUpProp(id, 3, kind, index), 0);
    EXPECT_THAT(skills.GetSkillLevelUpPropVec(9, 3, 5), IsEmpty());
}

TEST_F(Skills, Descriptions) {
    package.table("skill", {skill({{1, "7"}, {82, "1.2"}, {105, "2001"}, {125, "301"}})});
    package.table("skill_levelup",
                  {levels(7, 5, "#5|2|0# of the attack", "then #5|2|0#", {{5, "0.1"}}),
                   levels(7, 10, "buff #20|0|0|0|0|0#, LV #27|0|0#, #5|9|0#, #1", "", {{5, "0.1"}})});
    package.table("buff", {buff(2001)});
    package.table("buff_levelup", {"1\t2001\t10\t2"});
    package.table("monster", {monster(301, {{3, "25"}})});
    // The order of these five calls is free as far as the texts go: they are put together only
    // when GetActualDes() is called, and by then all the tables are there.
    load(skills);
    load(skillLevels);
    load(buffs);
    load(buffLevels);
    load(monsters);

    std::string text;
    // The last argument picks text and level. 0 is the text of now with the values of now: 1.2 + 3
    // * 0.1 = 1.5, shown as 150%. 1 is the text for the next level with the values of level 5, and
    // 2 is that same text with the values of level 4.
    EXPECT_TRUE(skills.GetActualDes(7, 4, text, 0));
    EXPECT_EQ(text, "150% of the attack");
    EXPECT_TRUE(skills.GetActualDes(7, 4, text, 1));
    EXPECT_EQ(text, "then 160%");
    skills.GetActualDes(7, 4, text, 2);
    EXPECT_EQ(text, "then 150%");
    // A band describes the levels below its last one. What can't be filled in stays.
    EXPECT_FALSE(skills.GetActualDes(7, 5, text, 0));
    // The buff has the level of the skill: 5 + 4 * 2 = 13. 25 is the level in the monster's row.
    // Format 9 doesn't exist and "#1" has no end, so both stay as they are, and the call returns
    // false.
    EXPECT_EQ(text, "buff 13, LV 25, #5|9|0#, #1");
    EXPECT_FALSE(skills.GetActualDes(8, 1, text, 0));
    // The old text is removed even if there is no such skill.
    EXPECT_EQ(text, "");
}

TEST(SkillDescription, GoesOnBehindEveryValue) {
    std::string text = "#1#, #2# and #3#";
    // The new values begin with "#" themselves. If the search went over them again, "#10, #" would
    // look like a placeholder; it has to go on behind each value. For 2 the callback returns
    // false, so its placeholder stays although value was filled.
    EXPECT_TRUE(ParserSkillDes(text, [](const std::vector<int>& numbers, std::string& value) {
        value = "#" + std::to_string(numbers[0] * 10);
        return numbers[0] != 2;
    }));
    EXPECT_EQ(text, "#10, #2# and #30");
}

TEST(SkillDescription, Formats) {
    // Format 0 cuts towards zero and shows -0.2 without a sign, 1 rounds to one decimal, 2 is a
    // whole percentage and 3 one with a decimal. The sum 0.1 + 0.7 * 0.9 can land a hair below
    // 0.73 as a float, yet has to read 73%. Three billion is more than a 32-bit int holds.
    const struct {
        int format;
        float value;
        const char* text;
    } cases[] = {{0, 0.155f, "0"},
                 {1, 0.155f, "0.2"},
                 {2, 0.155f, "15%"},
                 {3, 0.155f, "15.5%"},
                 {0, -3.7f, "-3"},
                 {0, -0.2f, "0"},
                 {2, 0.1f + 0.7f * 0.9f, "73%"},
                 {0, 3e9f, "3000000000"}};
    for (const auto& test : cases) {
        std::string text;
        EXPECT_TRUE(_FormatNum(test.format, test.value, text));
        EXPECT_EQ(text, test.text);
    }
    std::string text = "untouched";
    // An unknown format returns false and leaves the text alone, which is how a placeholder can
    // stay in a description.
    EXPECT_FALSE(_FormatNum(4, 1, text));
    EXPECT_EQ(text, "untouched");
}

TEST_F(Skills, OpenWithTheAdvancement) {
    // The slots 0 to 3 open with advancement 0, 1, 4 and 8; the cases stand on both sides of the
    // limits. Slots outside that range stay closed even at 99.
    for (auto [advance, slot, open] : {std::tuple(0, 0, true),
                                       {0, 1, false},
                                       {1, 1, true},
                                       {3, 2, false},
                                       {4, 2, true},
                                       {7, 3, false},
                                       {8, 3, true},
                                       {99, 4, false},
                                       {99, -1, false}})
        EXPECT_EQ(SkillDataManager::IsSkillOpen(advance, slot, 5), open) << advance << " " << slot;
    // Created only after the loop, since from here on hero 5 is the main hero. All his slots count
    // as open, so slot 3 is open at advancement 0, while hero 6 still needs 8.
    FakeHeroes heroes;
    heroes.mainHero = 5;
    EXPECT_TRUE(SkillDataManager::IsSkillOpen(0, 3, 5));
    EXPECT_FALSE(SkillDataManager::IsSkillOpen(0, 3, 6));
}

TEST_F(Skills, PhasesOfACombo) {
    package.table("skill_combo", {"5\t9\t101\tstop", "6\t1\t111\t", "5\t1\t102\t", "5\t1\t103"});
    load(combos);
    EXPECT_EQ(combos.GetDataNumber(), 2u);
    EXPECT_EQ(combos.GetDataById(5).size(), 3u);
    EXPECT_THAT(combos.GetDataById(7), IsEmpty());
    // Phases count from 1 in the order of the file. The second column doesn't matter for it: the
    // row with 9 comes first and is phase 1.
    for (auto [phase, skill] : {std::pair(1, 101), {2, 102}, {3, 103}})
        EXPECT_EQ(combos.GetDataByIdAndPhases(5, phase)->m_nSkillId, skill);
    for (int phase : {0, 4, -1})
        EXPECT_EQ(combos.GetDataByIdAndPhases(5, phase), nullptr);
}

TEST_F(Skills, PassiveSkills) {
    package.table("skill_passivity", {passive(50, 2001)});
    package.table(
        "skill_passivity_levelup",
        {"1\t50\t10\t5\tNow #0|0|0|0#", "2\t50\t20\t8\tNow #0|0|0|0#\tThen #0|1|2|0##1|3|0|0##0|0|9|0#"});
    package.table("buff", {buff(2001)});
    package.table("buff_levelup", {"1\t2001\t20\t2\t0.01"});
    load(passives);
    // The first row ends before column 6. That text may be short, but it may not be missing.
    load(passiveLevels, 0);
    EXPECT_THAT(passiveLevels.GetErrors(), ElementsAre(HasSubstr("column 6 (nextDescription) is missing")));
    package.table("skill_passivity_levelup",
                  {"1\t50\t10\t5\tNow #0|0|0|0#\tThen",
                   "2\t50\t20\t8\tNow #0|0|0|0#\tThen #0|1|2|0#, #1|3|0|0#, #0|0|9|0#"});
    load(passiveLevels);
    load(buffs);
    load(buffLevels);

    // Here each level counts, the first one too: 10 * 5 = 50 at level 10, then 50 + 5 * 8 = 90 at
    // level 15, and 50 + 10 * 8 = 130 from level 20 on.
    for (auto [level, range] : {std::pair(0, 0), {10, 50}, {15, 90}, {99, 130}})
        EXPECT_EQ(passiveLevels.getLevelUpFinalData(50, level).m_nRange, range) << level;
    EXPECT_EQ(passiveLevels.getLevelUpFinalData(51, 5).m_nRange, 0);

    // The buff at level 10 is worth 5 + 9 * 2 = 23. The band up to 10 still describes level 10
    // itself, unlike the bands of skill texts.
    EXPECT_EQ(passiveLevels.getPSkillDes(50, 10, 0), "Now 23");
    EXPECT_EQ(passiveLevels.getPSkillDes(50, 9, 1), "Then");
    // At level 10 the next one is 11, and that has words of its own. A buff that isn't there is worth 0.
    EXPECT_EQ(passiveLevels.getPSkillDes(50, 10, 1), "Then 20%, 0, #0|0|9|0#");
    // Level 21 is above the last band, the level after 20 is so too, and there is no mode 2.
    for (auto [level, mode] : {std::pair(21, 0), {20, 1}, {5, 2}})
        EXPECT_EQ(passiveLevels.getPSkillDes(50, level, mode), "");
}

TEST_F(Skills, BuffsGrowWithTheLevel) {
    package.table("buff", {buff(1), buff(2)});
    package.table("buff_levelup", {"1\t1\t10\t2\t\t-1\t10", "2\t1\t20\t3\t0.1;7\t\t\t0.1"});
    load(buffs);
    load(buffLevels);
    EXPECT_EQ(buffs.GetDataByID(1)->m_Color, engine::Color3B(255, 0, 255));
    EXPECT_TRUE(buffs.GetDataByID(1)->m_bMustCrit);

    // Level 1 is the plain row: 5. Nine steps of 2 make 23 at level 10, five of 3 make 38 at level
    // 15, and above level 20 the value stays at 23 + 10 * 3 = 53.
    for (auto [level, value] : {std::pair(1, 5.f), {10, 23.f}, {15, 38.f}, {99, 53.f}})
        EXPECT_THAT(buffLevels.getLevelUpFinalData(1, level).m_vecFixedValue, ElementsAre(value)) << level;
    BufferLevelUpFinalData data = buffLevels.getLevelUpFinalData(1, 12);
    EXPECT_EQ(data.m_pBufferData, buffs.GetDataByID(1));
    // Level 12 is nine steps of the first band and two of the second. An empty step adds nothing,
    // so the share is 0.1 + 2 * 0.1 = 0.3. The step 7 belongs to a second share, which this buff
    // doesn't have.
    EXPECT_THAT(data.m_vecRatioValue, ElementsAre(testing::FloatEq(0.3f)));
    // Only the first band has steps for these two: -20 - 9 = -29 per second, and 100 + 9 * 10 =
    // 190 for the shield.
    EXPECT_THAT(data.m_vecPerSecondValue, ElementsAre(-29));
    EXPECT_EQ(data.m_fHpShieldValue, 190);
    EXPECT_FLOAT_EQ(data.m_fHpShieldRecoverPercent, 0.7f);

    // Kind 3 is the shield, the same 190 as above. Unknown kinds, indexes and buffs are worth 0.
    EXPECT_EQ(buffLevels.getLevelUpdaSimpleData(1, 12, 3, 0), 190);
    for (auto [buff, kind, index] : {std::tuple(1, 5, 0), {1, 0, 1}, {1, 0, -1}, {3, 0, 0}, {3, 3, 0}})
        EXPECT_EQ(buffLevels.getLevelUpdaSimpleData(buff, 12, kind, index), 0);
    // Callers have to look at this pointer: for an unknown buff the data is returned, but without
    // a row behind it.
    EXPECT_EQ(buffLevels.getLevelUpFinalData(3, 1).m_pBufferData, nullptr);
}

TEST_F(Skills, MonstersUseTheirSkillsInTurn) {
    // The second row of a skill says nothing about it.
    package.table("skill",
                  {skill({{1, "101"}}), skill({{1, "102"}, {54, "1"}}), skill({{1, "101"}, {54, "1"}})});
    package.table("skill_passivity", {passive(50, 0)});
    // Both tables come before the monsters, whose rows are checked against them while they are
    // read.
    load(skills);
    load(passives);
    package.table("monster",
                  {monster(9, {{2, "Wolf"},
                               {30, "5000000000"},
                               {44, "102"},
                               {45, "101"},
                               {46, "50"},
                               {47, "102"},
                               {48, "77"},
                               {50, "0;-1;8;3;"}}),
                   monster(8, {{45, "101"}, {46, "50"}, {49, "1;0;"}}), monster(7, {{45, "102"}, {50, "0"}}),
                   monster(9, {{2, "again"}}), monster(3, {})});
    load(monsters, 0);
    // A skill that can't be found is only named in the log; the wolf stays and keeps 77 in its
    // slot.
    EXPECT_THAT(package.log, HasSubstr("monsterID = 9, skillId = 77 can not be found"));
    // Only slots that columns 49 and 50 name are checked for use in the loop. Monster 8 names slot
    // 1, the passive skill, and monster 7 slot 0, a skill with column 54 set, so both rows are
    // refused. The wolf has such skills too, but names slots 0 and 3; -1 and 8 are no slots and
    // are skipped.
    EXPECT_THAT(
        monsters.GetErrors(),
        ElementsAre(
            HasSubstr("line 3: monsterId = 8, passiveSkill = 50 can not be used in skillLoop"),
            HasSubstr("line 4: monsterId = 7, ignorAction skill = 102 can not be used in skillLoop")));
    ASSERT_EQ(monsters.GetDataNumber(), 2u);
    EXPECT_EQ(monsters.GetDataByPos(0)->m_nId, 3);
    // An empty slot is -1, not 0, and the list has its four places even so.
    EXPECT_THAT(monsters.GetDataByPos(0)->m_vecSkillId, ElementsAre(-1, -1, -1, -1));
    const MonsterItemData* wolf = monsters.GetDataById(9);
    EXPECT_EQ(wolf->m_strName, "Wolf");
    EXPECT_EQ(wolf->m_llHp, 5000000000);
    EXPECT_EQ(wolf->m_nRoleSkillId, 102);
    EXPECT_THAT(wolf->m_vecSkillId, ElementsAre(101, 50, 102, 77));
}

// Nobody is left out of the hero table for it: a player may have him already.
TEST_F(Skills, HeroesWithWrongSkillsAreNamed) {
    package.table("skill", {skill({{1, "101"}}), skill({{1, "102"}, {54, "1"}})});
    package.table("skill_passivity", {passive(50, 0)});
    package.table("skill_combo", {"60\t1\t101"});
    // The combos are needed as well: slot 0 holds 60, which is no skill but a combo, and counts as
    // found.
    load(skills);
    load(passives);
    load(combos);
    std::map<int, std::string> fields = {{1, "21"},  {2, "Mira"}, {25, "101"}, {26, "60"},  {27, "50"},
                                         {28, "77"}, {29, "102"}, {30, "1;9"}, {31, "0;3;"}};
    // emplace() leaves the columns that are already set alone. The lists and texts in 30 to 36
    // stay out of it; 35 and 39 get their own values afterwards by assignment, which does
    // overwrite.
    for (int column = 3; column <= 42; column++)
        if (column < 30 || column > 36) fields.emplace(column, "0");
    fields[35] = "1";
    fields[39] = "1,1";
    package.table("hero", {wideRow(42, fields)});
    HeroItemDataManager heroes(false, false);
    // Expects result 1 although three skills are wrong. The messages go to the log, and the hero
    // can be looked up with all his slots.
    load(heroes);
    EXPECT_EQ(heroes.GetDataByID(21)->m_arrSkillId[3], 102);
    // 77 is reported although neither order names its slot 2. The other two are wrong only because
    // of their place: column 30 names slot 1 and column 31 slot 3.
    EXPECT_THAT(package.log,
                HasSubstr("heroId = 21, skillId = 77 can not be found\n"
                          "heroId = 21, passiveSkill = 50 can not be used in skillLoop\n"
                          "heroId = 21, ignorAction skill = 102 can not be used in skillLoop\n"));
    EXPECT_THAT(package.log, Not(HasSubstr("skillId = 60")));
}
