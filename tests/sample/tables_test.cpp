/*
 * Loads the sample package through DBSystem before each test and checks what spans several tables:
 * that loading reports no errors, that scrambled files give the same result, that maps refer to
 * rows that exist, and that skills have an effect and complete descriptions. Faults found while
 * loading reach the fixture through the error handler and are gathered in one list. The package
 * root and the configuration are shared by the whole process, so what a test changes there has to
 * be put back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "PBMapDataPacket.pb.h"
#include "base/StreamCipher.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "tables/BuffTables.h"
#include "tables/DBSystem.h"
#include "tables/MapData.h"
#include "tables/MapTables.h"
#include "tables/MonsterTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"
#include "tables/TableList.h"
#include "tests/TestPaths.h"

using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// The tables of the sample package, loaded as the game does it. What single rows must look like and where
// their ids lead, tablecheck says; this is about what shows only when rows work together.
struct SampleTablesTest : testing::Test {
    const std::string package = std::string(testpaths::kBinaries) + "/package";
    EventSystem events;
    DBSystem tables;
    std::vector<std::string> errors;

    void SetUp() override {
        // The order matters: the root tells where the tables are read from, and the handler has to
        // be in place before the first of the two loading steps, or its errors would be missed.
        engine::Files::get().setPackageRoot(package);
        events.Init();
        tables.SetErrorHandler([this](const std::vector<std::string>& found) {
            // Appended, not assigned, so that a later call doesn't wipe out what an earlier one
            // brought.
            errors.insert(errors.end(), found.begin(), found.end());
        });
        tables.Init();
        tables.Init_SeconData();
    }
    void TearDown() override {
        tables.Destroy();
        engine::Files::get().setPackageRoot("");
    }
};

TEST_F(SampleTablesTest, TheGameRefusesNothing) {
    EXPECT_THAT(errors, IsEmpty());
}

// As releases have them.
TEST_F(SampleTablesTest, ScrambledFilesReadTheSame) {
    // Taken while the plain tables are loaded, to be compared after the scrambled ones have
    // replaced them.
    const int size = tables.GetDBSize();
    tables.Destroy();
    const std::string folder = std::string(testpaths::kOutput) + "/scrambled/";
    const std::string key = DBSystem::GetEncryptionKey();
    int files = 0;
    for (const auto* list : {&firstTables(), &secondTables()}) {
        for (const TableEntry& entry : *list) {
            // Reads the plain file: the package root is switched to the scrambled folder after the
            // loop is done.
            std::string text = *engine::Files::get().read(entry.describe().path());
            // A new cipher for each file, so that the result doesn't depend on the files that came
            // before it.
            Crypt cipher;
            cipher.Init(reinterpret_cast<const unsigned char*>(key.data()), key.size());
            // Changes the text in place. The plain text goes through tDecode here to become the
            // form that the loader has to turn back.
            cipher.tDecode(reinterpret_cast<unsigned char*>(text.data()), text.size());
            std::filesystem::create_directories(
                std::filesystem::path(folder + entry.describe().path()).parent_path());
            // The sixteen characters in front are not enciphered; the enciphered text begins
            // behind them.
            engine::Files::write(folder + entry.describe().path(), "sixteen bytes..." + text);
            files++;
        }
    }
    // Keeps the loop from passing with too few tables. Whoever adds a table to one of the lists
    // has to raise this number.
    EXPECT_EQ(files, 152);
    // Linked, so that paths below ql_resource/ui can be found under the new root as well.
    std::filesystem::create_directory_symlink(package + "/ql_resource/ui", folder + "ql_resource/ui");

    engine::Files::get().setPackageRoot(folder);
    // Set before loading, as the files under the new root are scrambled.
    engine::Config::get().set("DataEncryptioned", "1");
    tables.Init();
    tables.Init_SeconData();
    // Config outlives this test, and the next one loads plain files again.
    engine::Config::get().set("DataEncryptioned", "0");
    EXPECT_THAT(errors, IsEmpty());
    EXPECT_EQ(tables.GetDBSize(), size);
}

TEST_F(SampleTablesTest, MapsHoldOnlyWhatExists) {
    int maps = 0;
    for (const auto& file : std::filesystem::directory_iterator(package + "/ql_resource/mapdata")) {
        const PB_Map_DataPacket map = UtilityHelpFunction::loadMapdataPacket(file.path().stem().string());
        EXPECT_NE(MapLayerDataManager::m_pMySelf->GetDataByID(map.mapdatapacketid()), nullptr) << file.path();
        // A new set for each map: a number may come up again in another map, but not twice in the
        // same one.
        std::set<int64_t> numbers;
        for (const PB_Map_MonsterData& fighter : map.monsterdata()) {
            EXPECT_NE(MonsterDataManager::m_pMySelf->GetDataById(fighter.monsterid()), nullptr)
                << file.path() << ": " << fighter.monsterid();
            // Battles find everybody by his number. The stand-in's heroes have those above a million.
            EXPECT_TRUE(numbers.insert(fighter.objectid()).second && fighter.objectid() <= 1000000)
                << file.path() << ": " << fighter.objectid();
        }
        maps++;
    }
    // Without this an empty or almost empty folder would pass, since the loop would have little to
    // check.
    EXPECT_GT(maps, 20);
    const auto& groups = *TDataManager<MapMonsterGroupData>::m_pMySelf;
    for (unsigned int i = 0; i < groups.GetDataNumber(); i++) {
        const std::string& map = groups.GetDataByIndex(i)->m_strMapData;
        // The table names the file relative to the package and without its ending.
        EXPECT_TRUE(std::filesystem::exists(package + "/" + map + ".data")) << map;
    }
}

// A row may be read without a fault and still do nothing at all.
TEST_F(SampleTablesTest, SkillsDoSomething) {
    const SkillDataManager& skills = *SkillDataManager::m_pMySelf;
    for (unsigned int i = 0; i < skills.GetSkillNumber(); i++) {
        const SkillItemData& skill = *skills.GetDataByIndex(i);
        // Adds up what the skill does at level 1. Values below zero count as 0, so they can't
        // cancel others out: -1 and 0.5 give 0.5. A skill fails if none of the five kinds is above
        // zero.
        float sum = 0;
        for (int kind : {SkillItemData::HurtFactor, SkillItemData::HurtAfter, SkillItemData::CureFactor,
                         SkillItemData::CureValue, SkillItemData::BuffId})
            sum += std::max(0.0f, skills.GetSkillLevelUpProp(skill.m_nId, 1, kind, 0));
        EXPECT_GT(sum, 0) << skill.m_nId << " " << skill.m_strName;
    }
    // How much a buff changes, in whatever direction: a loss counts like a gain, so -20 and 5 in
    // the lists give 25. The shield is added as it stands.
    const auto worth = [](int buffId) {
        const auto buff = BufferLevelUpDataManager::m_pMySelf->getLevelUpFinalData(buffId, 1);
        float sum = buff.m_fHpShieldValue;
        for (const auto* values : {&buff.m_vecFixedValue, &buff.m_vecRatioValue, &buff.m_vecPerSecondValue})
            for (float value : *values)
                sum += std::abs(value);
        return sum;
    };
    const auto& passive = *TDataManager<PassiveSkillData>::m_pMySelf;
    for (unsigned int i = 0; i < passive.GetDataNumber(); i++) {
        const PassiveSkillData& skill = *passive.GetDataByIndex(i);
        // The range type decides which buffs have to do something. For type 3 both are checked one
        // by one, so a strong one can't make up for an empty one.
        const std::map<int, std::vector<int>> buffs = {{1, {skill.m_nSelfBuffer}},
                                                       {2, {skill.m_nFriendBuffer}},
                                                       {3, {skill.m_nSelfBuffer, skill.m_nFriendBuffer}},
                                                       {4, {skill.m_nEnemyBuffer}}};
        // Stops the test at an unknown type, for which at() below would throw.
        ASSERT_TRUE(buffs.count(skill.m_nRangeType)) << skill.m_strName;
        for (int buff : buffs.at(skill.m_nRangeType))
            EXPECT_GT(worth(buff), 0) << skill.m_nId << " " << skill.m_strName;
    }
}

TEST_F(SampleTablesTest, DescriptionsOfSkillsShowTheirNumbers) {
    const SkillDataManager& skills = *SkillDataManager::m_pMySelf;
    for (unsigned int i = 0; i < skills.GetSkillNumber(); i++) {
        const int id = skills.GetDataByIndex(i)->m_nId;
        for (int level : {1, 60}) {
            std::string text;
            EXPECT_TRUE(skills.GetActualDes(id, level, text, 0)) << id;
            // A "#" that is still in the text is taken for a place where no number was filled in.
            EXPECT_THAT(text, Not(HasSubstr("#"))) << id;
        }
    }
    const auto& passive = *TDataManager<PassiveSkillData>::m_pMySelf;
    for (unsigned int i = 0; i < passive.GetDataNumber(); i++) {
        const int id = passive.GetDataByIndex(i)->m_nId;
        EXPECT_THAT(PassiveSkillLevelUpDataManager::m_pMySelf->getPSkillDes(id, 1, 0), Not(HasSubstr("#")))
            << id;
    }
}

}  // namespace
