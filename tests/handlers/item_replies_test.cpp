/*
 * Checks the replies for using and selling items: stored amounts, gold and energy, and the tips
 * and events in their order. The fixture sets gold to 100 and energy to 20, since replies carry
 * new totals and the tips show what was gained over the old ones.
 */
#include "messages/Items.pb.h"
#include "tables/ItemTables.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;

namespace {

struct ItemReplies : testing::Test {
    TestServer server;
    ItemReplies() {
        server.row("syslang", {{"id", "171"}, {"text", "Energy +%d"}});
        server.row("syslang", {{"id", "349"}, {"text", "Gold +%d"}});
        server.start();
        localPlayer().SetPlayerGold(100);
        localPlayer().SetPlayerEnergy(20);
    }
};

}  // namespace

TEST_F(ItemReplies, UsingOneTellsWhatCameOfIt) {
    // The item's amount is what remains, not what was used up: 2 is stored as it is. Energy goes
    // from 20 to 50, which gives the tip of 30.
    server.receive<SC21202>(
        "itemProcessResult { deletedItem { templateId: 5 amount: 2 } rewards { type: energy amount: 30 }"
        " rewardsResult { roleProperties { type: energy value: 50 } } }");
    EXPECT_EQ(items().GetItemAmount(5), 2);
    EXPECT_EQ(localPlayer().GetPlayerEnergy(), 50);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip Energy +30", "event 1", "event 4",
                                                "rewards 12|0|30", "event 150", "event 307", "guide"));

    // Energy is already 50 and no rewards are listed, so both the tip and the rewards entry are
    // missing.
    server.receive<SC21202>(
        "itemProcessResult { rewardsResult { roleProperties { type: energy value: 50 } } }");
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 1", "event 4", "event 150", "event 307", "guide"));

    // A missed reply still brings event 150, but none of the entries for changed items or
    // properties.
    server.miss<SC21202>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 150"));
}

TEST_F(ItemReplies, SellingTellsTheGold) {
    // 5000000000 less the 100 held before is 4999999900. Both exceed 32 bits, so neither the total
    // nor the difference may be narrowed on the way to the tip.
    server.receive<SC21204>(
        "itemSellResult { deletedItem { templateId: 5 amount: 0 }"
        " roleProperties { type: gold value: 5000000000 } }");
    EXPECT_EQ(localPlayer().GetPlayerGold(), 5000000000);
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 4", "event 1", "tip Gold +4999999900", "event 308"));
}

TEST_F(ItemReplies, DamagedOnesChangeNothing) {
    std::string bytes =
        message<SC21204>("itemSellResult { roleProperties { type: gold value: 150 } }").SerializeAsString();
    // One byte short, the outer field's length reaches past the end and parsing fails. The gold
    // must stay 100, with no partly read 150 applied.
    server.receive(21204, bytes.substr(0, bytes.size() - 1));
    EXPECT_EQ(localPlayer().GetPlayerGold(), 100);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113"));
}
