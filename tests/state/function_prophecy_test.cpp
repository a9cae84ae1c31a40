/*
 * Checks which function is announced next, which are presented after a battle or in the lobby, and
 * how device and server agree on what the player has seen. The fixture writes a small
 * function_open table and catches each request, so the lists of ids sent to the server pile up in
 * told. The answers depend on the player's level, the progress passed in and what is marked as
 * seen.
 */
#include "state/FunctionProphecy.h"

#include <gtest/gtest.h>

#include "messages/Session.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/VariableSystem.h"
#include "tables/ScreenTables.h"
#include "tests/tables/Package.h"

using UtilityHelpClass::FunctionProphecy;
using Ids = std::vector<int>;

namespace {

struct FunctionProphecyTest : testing::Test {
    Package package{"function-prophecy"};
    VariableSystem settings;
    LocalPlayerDataManager player;
    TDataManager<FunctionOpenData> functions{false, false};
    FunctionProphecy prophecy;
    std::vector<Ids> told;

    FunctionProphecyTest() {
        // id, name, switch, stage, level, after battle, next, in the lobby
        package.table("function_open", {
                                           row("3", "100", "12", "0", "1", "0"),
                                           row("4", "100", "12", "1", "1", "1"),
                                           row("5", "-1", "10", "1", "1", "1"),
                                           row("6", "200", "1", "1", "1", "1"),
                                           row("7", "-1", "1", "0", "0", "1"),
                                       });
        // Loads the rows written just above, so the table has to be there first.
        functions.Init();
        player.SetPlayerId(7000123);
        player.SetPlayerLevel(9);
        setRequestSink([this](const google::protobuf::Message& request, unsigned reply) {
            // The cast doesn't check the type, so nothing but CS21017 may be sent in these tests.
            const auto& ids = static_cast<const CS21017&>(request).changedfunctionprophecydata();
            EXPECT_EQ(reply, 21018u);
            told.emplace_back(ids.begin(), ids.end());
        });
    }
    // The sink captures this fixture and must not outlive it.
    ~FunctionProphecyTest() override { setRequestSink(nullptr); }

    static std::string row(const char* id, const char* stage, const char* level, const char* afterBattle,
                           const char* next, const char* inLobby) {
        // The key is the number of the column, counted from 1. Columns that don't matter to these
        // tests get fixed texts.
        return wideRow(12, {{1, id},
                            {2, "name"},
                            {3, "1"},
                            {4, stage},
                            {5, level},
                            {6, afterBattle},
                            {7, next},
                            {8, inLobby},
                            {9, "text"},
                            {10, "a"},
                            {11, "b"},
                            {12, "lock"}});
    }
};

}  // namespace

TEST_F(FunctionProphecyTest, AnnouncesTheNextOnesAndPresentsTheNewOnes) {
    // An id of -1 means that there is none.
    struct {
        int level, progress, next, afterBattle;
        Ids inLobby;
    } cases[] = {
        {9, -1, 5, -1, {7}},     {9, 100, 5, -1, {7}},        {10, 100, 3, 5, {5, 7}},
        {11, 99, -1, 5, {5, 7}}, {12, 150, -1, 4, {4, 5, 7}}, {12, 200, -1, 4, {4, 5, 6, 7}},
    };
    for (const auto& now : cases) {
        SCOPED_TRACE(std::to_string(now.level) + " at " + std::to_string(now.progress));
        player.SetPlayerLevel(now.level);
        // A function is announced when its stage is reached and the level is still missing. At
        // level 10 and stage 100 that is 3; at level 11 and stage 99 it is none, as 3 needs stage
        // 100. At level 9 and stage 100 it is 5, which opens at level 10, and not 3, which opens
        // at 12.
        EXPECT_EQ(prophecy.getNextFunctionProphecyId(now.progress), now.next);
        // At level 12 and stage 150 both 4 and 5 are open and marked for this, and the first of
        // them is given. 3 is open as well but has a 0 in that column.
        EXPECT_EQ(prophecy.getFunctionProphecyNeedBackToLobbyId(now.progress), now.afterBattle);
        EXPECT_EQ(prophecy.getFunctionProphecyId_NeedPop(now.progress), now.inLobby);
    }
    // Takes 4 out of both answers and tells the server at once. The level is still 12 from the
    // last case.
    prophecy.setThisPassed(4);
    EXPECT_EQ(prophecy.getFunctionProphecyNeedBackToLobbyId(200), 5);
    EXPECT_EQ(prophecy.getFunctionProphecyId_NeedPop(200), (Ids{5, 6, 7}));
    EXPECT_EQ(told, std::vector<Ids>{{4}});
}

TEST_F(FunctionProphecyTest, WhatHasNoPopUpLeadsToTheLobbyOnce) {
    package.table("function_open", {row("8", "-1", "9", "1", "0", "0"), row("9", "-1", "9", "1", "0", "1")});
    // The rows of the constructor are gone after this. The player's level of 9 is just enough for
    // both new ones.
    functions.Reload();
    EXPECT_EQ(prophecy.getFunctionProphecyNeedBackToLobbyId(1), 8);
    // 8 has nothing to show in the lobby, so the return itself marks it as seen and tells the
    // server. 9 has a pop-up there and stays open, and the second call below sends nothing.
    prophecy.presentOnReturn(1);
    EXPECT_EQ(told, std::vector<Ids>{{8}});
    EXPECT_EQ(prophecy.getFunctionProphecyNeedBackToLobbyId(1), 9);  // until the lobby has shown it
    prophecy.presentOnReturn(1);
    EXPECT_EQ(told.size(), 1u);
}

TEST_F(FunctionProphecyTest, DeviceAndServerTellEachOtherWhatHeHasSeen) {
    // Kept on the device for now; the server hears of it with initLocalData().
    prophecy.saveToLocalPassed(5);
    prophecy.saveToLocalPassed(7);
    // The list is what the server knows. 7 is known to both, 6 is new to the device, and 5 is new
    // to the server, so 5 alone is sent.
    prophecy.initLocalData({7, 6});
    EXPECT_EQ(told, std::vector<Ids>{{5}});
    for (int id : {5, 6, 7})
        EXPECT_TRUE(prophecy.isThisPassed(id)) << id;

    prophecy.initLocalData({5, 6, 7});  // the device has learned 6, the server 5
    EXPECT_EQ(told.size(), 1u);
    // What was seen is kept for each player id, so this one starts with nothing, and there is
    // nothing to tell the server.
    player.SetPlayerId(7000124);  // somebody else on this device
    prophecy.initLocalData({});
    EXPECT_FALSE(prophecy.isThisPassed(5));
    player.SetPlayerId(7000123);
    // Clears the first player's record. Without it the empty list from the server would make the
    // device send its ids again.
    prophecy.resetLocalData();
    prophecy.initLocalData({});
    EXPECT_FALSE(prophecy.isThisPassed(5));
    EXPECT_EQ(told.size(), 1u);
}
