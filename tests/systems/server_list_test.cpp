/*
 * Feeds server lists as JSON text to the one ServerList and checks which server is selected and
 * how servers are found. The selection works through the settings: the stored number is looked up
 * in the new list, and the number and game address of the server chosen are written back. The list
 * is shared by the whole program, so the fixture clears it after each test.
 */
#include "systems/ServerList.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Files.h"
#include "systems/SettingKeys.h"
#include "tests/TestPaths.h"

using testing::ElementsAre;

namespace {

struct Servers : testing::Test {
    Servers() {
        engine::Files::get().setWritablePath(std::string(testpaths::kOutput) + "/servers");
        engine::Files::makeFolder(engine::Files::get().writablePath());
        variables.Init();
    }
    ~Servers() override { ServerList::get().ClearServerList(); }

    VariableSystem variables;
    ServerList& list = ServerList::get();
};

TEST_F(Servers, ThePlayersLastOneIsChosenOrElseTheNewest) {
    const std::string text =
        R"([{"boNo": 12, "ip1": "new", "port1": "1"}, {"boNo": 5, "ip1": "old", "port1": "2"},
                                 {"boNo": 5, "ip1": "second of its number"}])";
    // 5 is in the list and stays; 7 is not, so the highest number, 12, is taken. Of the two
    // servers numbered 5, the first gives the address.
    for (auto [before, after] : {std::pair(5, 5), {7, 12}}) {
        variables.SetVariable(SettingKey::kServerBoNo, before);
        ASSERT_TRUE(list.parseServerList(text));
        EXPECT_EQ(list.getCurrentSelectServerInfo()->boNo, after);
        int stored = 0;
        variables.GetVariable(SettingKey::kServerBoNo, stored);
        EXPECT_EQ(stored, after);
        std::string url;
        variables.GetVariable(SettingKey::kGameServerUrl, url);
        EXPECT_EQ(url, after == 5 ? "http://old:2/ql_game_server/r" : "http://new:1/ql_game_server/r");
    }
    list.SetCurrentBoNo(99);  // there is none
    EXPECT_EQ(list.getCurrentSelectServerInfo()->boNo, 12);
}

TEST_F(Servers, AreFoundByNumberIdAndArea) {
    ASSERT_TRUE(list.parseServerList(
        R"([{"boNo": 11, "serverId": "007", "status": 3}, {"boNo": 12, "port1": 80}, {"boNo": 14}, {"boNo": 2147483647}, 5])"));
    EXPECT_THAT(list.GetServerListByArena(1), ElementsAre(11, 12, 14));
    // An area is the number divided by ten: 11, 12 and 14 fall into 1, and 2147483647 into
    // 214748364. The bare 5 is no server and is passed over.
    EXPECT_THAT(list.getAreas(), ElementsAre(1, 214748364));
    EXPECT_EQ(list.getServerInfoByServerId(7)->boNo, 11);
    EXPECT_EQ(list.getServerInfoByServerId(8), nullptr);
    EXPECT_EQ(list.getServerInfoByBoNo(11)->status, 3);
    EXPECT_EQ(list.getServerInfoByBoNo(12)->status, 1);
    EXPECT_EQ(list.getServerInfoByBoNo(12)->port1, "");  // ports are texts

    const std::string address(500, 'x');
    ASSERT_TRUE(list.parseServerList(R"([{"boNo": 11, "serverName": ")" + std::string(500, 'x') +
                                     R"(", "ip1": ")" + address + R"("}, {"boNo": 21}])"));
    // The name is cut to 60 characters; the address keeps its full length.
    EXPECT_EQ(list.getServerInfoByBoNo(11)->serverName, std::string(60, 'x'));
    EXPECT_EQ(list.getServerInfoByBoNo(11)->ip1, address);

    for (const char* useless : {"", "no list", "[]", "{\"boNo\": 3}", "[{\"boNo\""}) {
        EXPECT_FALSE(list.parseServerList(useless)) << useless;
        // A text that fails leaves the former list in place: 11 and 21 still make two areas.
        EXPECT_EQ(list.getAreas().size(), 2u);
    }
}

}  // namespace
