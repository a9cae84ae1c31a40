/*
 * Checks the tables behind the game modes and the state kept while tower defence is played. Rows
 * are written into a Package, loaded by a manager and read back through its look-ups. Some objects
 * work together without being handed to each other: chapters and trials write into the stages
 * loaded before them, and the tower defence state finds its map through the loaded mode table. The
 * order of the Init() calls is therefore part of what is tested. Map files and animations have
 * tests of their own.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "PBMapDataPacket.pb.h"
#include "Package.h"
#include "records/TowerDefence.pb.h"
#include "tables/AnimationTable.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "tables/MapData.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"

using google::protobuf::RepeatedPtrField;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

// Builds a stage row of 46 columns in which just the id changes. The listed columns get "0", and
// the result is checked by the ASSERT on stages.Init() below.
static std::string stage(int id) {
    std::map<int, std::string> fields = {{1, std::to_string(id)}, {2, "Stage"}, {8, "1,1"}};
    for (int column : {5, 6, 7, 9, 10, 11, 13, 14, 15, 16, 17, 19, 20, 21, 24, 25, 28, 41, 42})
        fields[column] = "0";
    return wideRow(46, fields);
}

TEST(JourneyGroups, StagesKnowTheirChapter) {
    Package package("chapters");
    package.table("journey_single", {stage(1), stage(2), stage(3), stage(4)});
    // The stages have to be loaded before the chapters and stay alive while these are read: a
    // chapter row is checked against them, and it writes its own data into each stage it lists.
    TDataManager<JourneySingleData> stages(false, false);
    ASSERT_EQ(stages.Init(), 1) << testing::PrintToString(stages.GetErrors());

    const std::string end = "\t2|0|5\t\t1|0|9;2|0|9\t500;60\t2|0|50";
    package.table("journey_group_normal",
                  {"9\tThe valley\t\t100;200\t2\tChapter 2\t15\t3;1;2" + end,
                   "4\tHome\t\t1;2\t1\tChapter 1\t1\t4" + end, "9\tAgain\t\t1;2\t3\tChapter 3\t20\t4;2" + end,
                   "5\tNowhere\t\t1;2\t3\tChapter 3\t20\t4;77" + end});
    JourneyGroupNormalDataManager chapters(false, false);
    EXPECT_EQ(chapters.Init(), 0);
    EXPECT_THAT(chapters.GetErrors(), ElementsAre(HasSubstr("line 5: there is no stage 77")));
    ASSERT_EQ(chapters.GetDataNumber(), 2u);
    EXPECT_EQ(chapters.GetDataByPos(0)->m_nId, 4);
    EXPECT_EQ(chapters.GetDataByPos(2), nullptr);
    const JourneyGroupData* valley = chapters.GetDataById(9);
    EXPECT_EQ(valley->m_strName, "The valley");
    EXPECT_EQ(valley->m_MapPosition, engine::Vec2(100, 200));
    // An empty chest column takes no place in the list, so index 1 is the third chest, the one
    // with two rewards.
    ASSERT_EQ(valley->m_vecChestReward.size(), 2u);  // the second chest is left out
    EXPECT_EQ(valley->m_vecChestReward[1].size(), 2u);

    const JourneySingleData::Group& first = stages.GetDataByID(1)->m_Group;
    // Chapter 9 lists "3;1;2": stage 1 stands second of three, which gives position 2 and count 3.
    // The 15 is the level from the chapter's row.
    EXPECT_THAT(std::tuple(first.m_nId, first.m_nType, first.m_nChapter, first.m_nPosition,
                           first.m_nStageCount, first.m_nLevel),
                testing::FieldsAre(9, 1, 2, 2, 3, 15));
    // Chapter 3 comes from the row "Again". Its id 9 is already taken, so the manager doesn't keep
    // the row, but the stages it lists are marked all the same.
    EXPECT_EQ(stages.GetDataByID(2)->m_Group.m_nChapter, 3);  // the last chapter that lists it

    package.table("journey_group_trial",
                  {"1\tGold\t\t\t\tEvery other day\t\t3\t1;3;5\tEasy;Hard\ta.png;b.png"});
    JourneyGroupTrialDataManager trials(false, false);
    ASSERT_EQ(trials.Init(), 1);
    EXPECT_EQ(trials.GetDataById(1)->m_nType, JourneyGroupData::Trial);
    EXPECT_THAT(trials.GetDataById(1)->m_vecOpenDay, ElementsAre(1, 3, 5));
    // Stage 3 belonged to chapter 9 with type 1 and level 15. Loading the trials overwrites that,
    // and the level falls back to 0.
    EXPECT_EQ(stages.GetDataByID(3)->m_Group.m_nType, 3);
    EXPECT_EQ(stages.GetDataByID(3)->m_Group.m_nLevel, 0);
}

TEST(TowerDefence, Tables) {
    Package package("towertables");
    package.table("towerdefence",
                  {"1\tx\tx\tDefend the gate\tgate\t0\t1\t1\t801\t100,200\t1,2;3,4;5,6\t10,20\t"
                   "30,40;50,60;70,80;90,100;1,1\t2;4;6;8;9\t600\t20"});
    TDataManager<TowerDefenceData> modes(false, false);
    ASSERT_EQ(modes.Init(), 1);
    const TowerDefenceData* mode = modes.GetDataByID(1);
    EXPECT_EQ(mode->m_strMapData, "ql_resource/mapdata/gate");
    EXPECT_EQ(mode->m_vecHeroPosition.size(), 3u);
    // Id 100010 gets the single position of its own column, and 100100 to 100103 take the first
    // four of the list. The fifth position 1,1 has no building and is dropped, just like the fifth
    // wave 9 below. 100010 has no wave in the table and gets 0.
    EXPECT_THAT(mode->m_mapBuildingPosition,
                ElementsAre(Pair(100010, engine::Vec2(10, 20)), Pair(100100, engine::Vec2(30, 40)),
                            Pair(100101, engine::Vec2(50, 60)), Pair(100102, engine::Vec2(70, 80)),
                            Pair(100103, engine::Vec2(90, 100))));
    EXPECT_THAT(mode->m_mapBuildingWave, ElementsAre(Pair(100010, 0), Pair(100100, 2), Pair(100101, 4),
                                                     Pair(100102, 6), Pair(100103, 8)));
    EXPECT_EQ(mode->m_nWaveNumber, 20);

    package.table("towerdefence_monster", {"1\t101;102;\t900,1;910,2;\tWolves\t103\t900,3\tBears"});
    TowerDefenceMonsterDataManager waves(false, false);
    ASSERT_EQ(waves.Init(), 1);
    // The row fills two groups of three columns, yet three variants come out, the last one empty.
    // An index into the variants is therefore no proof that there are monsters behind it. The
    // lists are read with or without a closing ";".
    const auto& variants = waves.GetItemById(1)->m_vecMonsterData;
    ASSERT_EQ(variants.size(), 3u);
    EXPECT_THAT(variants[0].m_vecMonsterId, ElementsAre(101, 102));
    EXPECT_THAT(variants[1].m_vecPosition, ElementsAre(engine::Vec2(900, 3)));
    EXPECT_EQ(variants[1].m_strText, "Bears");
    EXPECT_THAT(variants[2].m_vecMonsterId, IsEmpty());

    package.table("towerdefence_callbuilding", {"1\t1\t2\t3\t4\t5\t6\t7\t8\t9\t10\t11\t12\t13\t14\t15"});
    TDataManager<TowerDefenceCallBuildingData> buildings(false, false);
    ASSERT_EQ(buildings.Init(), 1);
    // The fifteen values go to five buildings in threes. 100010 starts with 1; 100103 has 13, 14
    // and 15, and its points are the second of them.
    EXPECT_EQ(buildings.GetDataByID(1)->GetBuilding(100010)->m_nMonsterId, 1);
    EXPECT_EQ(buildings.GetDataByID(1)->GetBuilding(100103)->m_nPoint, 14);
    EXPECT_EQ(buildings.GetDataByID(1)->GetBuilding(TowerDefenceId::kBase), nullptr);

    package.table("towerdefence_defencepoint", {"2\t0\t0\t\t1\t2\t3\t4\t5\t6\t7"});
    TDataManager<TowerDefenceDefencePointData> prices(false, false);
    ASSERT_EQ(prices.Init(), 1);
    EXPECT_EQ(prices.GetDataByID(2)->m_nBuildingCure, 6);
    EXPECT_EQ(prices.GetDataByID(2)->m_nBuildingCall, 7);

    package.table("towerdefence_rankreward", {"3\t2|0|500", "10\t2|0|300;1|0|9", "50\t2|0|100"});
    TowerDefenceRankRewardDataManager ranks(false, false);
    ASSERT_EQ(ranks.Init(), 1);
    // A row stands for the ranks up to its own number: 4 is above 3 and so falls to row 10. Behind
    // the last row there is no reward. Only the first pair is spelled out, because it gives the
    // list its type.
    for (auto [rank, row] : {std::pair(1, 3), {3, 3}, {4, 10}, {50, 50}})
        EXPECT_EQ(ranks.GetItemById(rank)->m_nRank, row) << rank;
    EXPECT_EQ(ranks.GetItemById(51), nullptr);
    EXPECT_EQ(ranks.GetItems()[1].m_vecReward.size(), 2u);
}

TEST(TowerDefence, State) {
    TowerDefenceSceneDataManager state;
    EXPECT_EQ(state.getWaveId(), 1);

    RepeatedPtrField<PB_BattleHero> heroes;
    for (auto [id, hp] : {std::pair(7, 100), {8, 200}, {7, 50}}) {
        PB_Sprite* sprite = heroes.Add()->mutable_sprite();
        sprite->set_spriteid(id);
        sprite->set_hp(hp);
    }
    state.SyncHeroData(heroes);
    ASSERT_EQ(state.getFighters().size(), 2u);
    // The second entry for sprite 7 replaces the first one in its place, so 8 stays at index 1.
    EXPECT_EQ(state.GetFighterData(7)->hp(), 50);
    // The pointer leads into the stored fighters: a change made through it shows up in
    // getFighters().
    state.GetFighterData(8)->set_hp(0);
    EXPECT_EQ(state.getFighters()[1].hp(), 0);
    EXPECT_EQ(state.GetFighterData(9), nullptr);
    state.ResetFighterData();
    EXPECT_THAT(state.getFighters(), IsEmpty());

    RepeatedPtrField<PB_TDSpriteStatistics> statistics;
    statistics.Add()->set_spriteid(7);
    statistics[0].set_totaldps(900);
    statistics[0].set_totalhurt(80);
    state.setFighterDamageData(statistics);
    EXPECT_EQ(state.getDamageById(7), 900);
    EXPECT_EQ(state.getBeHurtById(7), 80);
    EXPECT_EQ(state.getDamageById(8), 0);

    // Three times 1,000,000,000 is more than an int holds. The sum stops at the largest int
    // instead of wrapping round to a negative number.
    for (int i = 0; i < 3; i++)
        state.AddDamage(1000000000);
    EXPECT_EQ(state.getTotalDamage(), 2147483647);
    state.ResetDamage();
    EXPECT_EQ(state.getTotalDamage(), 0);

    RepeatedPtrField<PB_Reward> rewards;
    rewards.Add();
    state.setEnterShowReward(rewards);
    EXPECT_EQ(state.getEnterShowReward().size(), 1u);
    state.cleanEnterShowReward();
    EXPECT_THAT(state.getEnterShowReward(), IsEmpty());
}

TEST(MapData, FilesOfTheMapEditor) {
    Package package("mapdata");
    PB_Map_DataPacket map;
    map.set_mapdatapacketid(12);
    map.add_monsterdata()->set_monsterid(101);
    std::string message = map.SerializeAsString();
    // A map file is the length of the message in four bytes, lowest first, and then the message.
    // One char is enough for the length because this message is short. Bytes behind the message,
    // like "rest" below, are ignored.
    std::string file = std::string{char(message.size()), 0, 0, 0} + message;
    package.file("ql_resource/mapdata/gate.data", file + "rest");
    package.file("ql_resource/mapdata/short.data", file.substr(0, file.size() - 1));
    package.file("ql_resource/mapdata/wild.data", std::string("\xff\xff\xff\xff") + message);
    package.file("ql_resource/mapdata/tiny.data", "12");

    // The folder and the ending are added only where the name lacks them.
    for (const char* name : {"gate", "gate.data", "ql_resource/mapdata/gate"})
        EXPECT_EQ(UtilityHelpFunction::loadMapdataPacket(name).monsterdata_size(), 1) << name;
    // One byte too few, a length far beyond the file, a file shorter than the length field, and no
    // file. Each gives an empty packet and a line in the log.
    for (const std::string name : {"short", "wild", "tiny", "missing"}) {
        package.log.clear();
        EXPECT_EQ(UtilityHelpFunction::loadMapdataPacket(name).monsterdata_size(), 0) << name;
        EXPECT_THAT(package.log, HasSubstr("get file data [ql_resource/mapdata/" + name + ".data] failed"));
    }

    TDataManager<TowerDefenceData> modes(false, false);
    TowerDefenceSceneDataManager state;
    // No mode table is loaded yet, so there is no map to look for and the packet stays empty. The
    // second Init(), after modes.Init(), finds "gate" and reads packet 12.
    state.Init();
    EXPECT_EQ(state.getMapDataPacket().mapdatapacketid(), 0);
    package.table("towerdefence", {"1\tx\tx\tx\tgate\t0\t1\t1\t801\t1,2\t1,2\t1,2\t1,2\t2\t600\t20"});
    modes.Init();
    state.Init();
    EXPECT_EQ(state.getMapDataPacket().mapdatapacketid(), 12);
}

TEST(Animations, ByNameAndId) {
    Package package("animations");
    package.table("animation", {"2\trun\trun\t8\t0.1\ta.plist", "1\tfall\tfall\t5\t0.1\ta.plist",
                                "3\trun\trun\t9\t0.1\tb.plist", "1\twalk\twalk\t5\t0.1\ta.plist"});
    AnimationFileDataManager animations(false, false);
    ASSERT_EQ(animations.Init(), 1);
    // Names are unique here, ids are not. The second "run" is dropped, and its id 3 with it, while
    // "fall" and "walk" both stay under id 1.
    EXPECT_EQ(animations.GetAnimationNumber(), 3u);
    EXPECT_EQ(animations.GetAnimationByIdx(0)->m_strName, "fall");
    EXPECT_EQ(animations.GetAnimationByIdx(3), nullptr);
    EXPECT_EQ(animations.GetAnimationByName("run")->m_nFrameNumber, 8);
    // Of the two animations with id 1, the one that comes first is returned.
    EXPECT_EQ(animations.GetAnimationByID(1)->m_strName, "fall");
    EXPECT_EQ(animations.GetAnimationByID(3), nullptr);
}
