/*
 * Checks the search for the shortest way on a map of six nodes that is written as table rows.
 * Nodes are then closed by setting their state to 2, and the same ways are asked for again.
 */
#include "state/CorpsWarDataManager.h"
#include "tables/CorpsTables.h"
#include "tests/state/TestGame.h"

using testing::ElementsAre;
using testing::IsEmpty;

// 1 -5- 2 -5- 4 -1- 5 and 1 -4- 3 -6- 4, and 1 -20000- 6
TEST(CorpsWar, FindsTheShortestWay) {
    TestGame game;
    for (const char* id : {"1", "2", "3", "4", "5", "6"})
        game.row("legionwar_node", {{"id", id}});
    const char* ways[][2] = {{"1;2", "5"}, {"2;4", "5"}, {"3;1", "4"},
                             {"3;4", "6"}, {"4;5", "1"}, {"1;6", "20000"}};
    for (size_t i = 0; i < std::size(ways); i++)
        game.row("legionwar_way",
                 {{"id", std::to_string(i + 1)}, {"nodeId", ways[i][0]}, {"distance", ways[i][1]}});
    game.start();

    CorpsWarDataManager& war = corpsWar();
    // Both ways are 11 long: 4 + 6 + 1 over node 3 and 5 + 5 + 1 over node 2.
    EXPECT_THAT(war.getPathBySrcIdAndDstId(1, 5), ElementsAre(1, 3, 4, 5));  // of two that are equal the last
    // The row says "1;6", yet the way is found from 6 to 1: ways lead in both directions.
    EXPECT_THAT(war.getPathBySrcIdAndDstId(6, 2), ElementsAre(6, 1, 2));
    EXPECT_EQ(war.getDistanceByPath({6, 1, 2}), 20005);
    // A closed node can't be passed any more, but a way may still begin or end there.
    war.getMapNodeDataById(3)->m_nState = 2;
    EXPECT_THAT(war.getPathBySrcIdAndDstId(1, 5), ElementsAre(1, 2, 4, 5));
    EXPECT_THAT(war.getPathBySrcIdAndDstId(1, 3), ElementsAre(1, 3));  // though nobody passes it
    EXPECT_THAT(war.getPathBySrcIdAndDstId(3, 5), ElementsAre(3, 4, 5));
    war.getMapNodeDataById(4)->m_nState = 2;
    // Node 5 hangs on node 4 alone, so closing that one leaves no way. A way to the start itself
    // and one to an unknown node are empty, too.
    EXPECT_THAT(war.getPathBySrcIdAndDstId(1, 5), IsEmpty());
    EXPECT_THAT(war.getPathBySrcIdAndDstId(1, 1), IsEmpty());
    EXPECT_THAT(war.getPathBySrcIdAndDstId(1, 7), IsEmpty());
}
