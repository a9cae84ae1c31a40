/*
 * Feeds the game's space-ruins state with table rows and server messages through a TestServer,
 * then compares what the managers hold and what the diary recorded. The fixture's helper wraps its
 * fields into the sectionInfo of an SC23420 and empties the diary, so a later takeDiary() shows
 * what the following message has caused. Tests that need tables add their rows before start(), and
 * sections arrive after it.
 */
#include "messages/SpaceRuins.pb.h"
#include "state/FormationManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "tables/ItemTables.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;

namespace {

struct SpaceRuins : testing::Test {
    TestServer server;
    void section(const std::string& fields) {
        server.receive<SC23420>("sectionInfo { " + fields + " }");
        server.takeDiary();
    }
};

}  // namespace

TEST_F(SpaceRuins, SweepsGoAsFarAsTheTicketsLead) {
    for (const char* layer : {"1", "2", "3", "4", "5"})
        server.row("expedition_sweep", {{"id", layer}, {"itemId", "70"}, {"itemCount", "2"}});
    server.start();
    section("section: 3 maxSection: 9");
    struct {
        // Sweeping begins with section 3 itself, at two tickets a floor: 5 tickets pay for floors
        // 3 and 4, which cost 4, while 1 ticket pays for none and leaves layer 3. With 100 tickets
        // the table ends the sweep at floor 5: three floors, 6 tickets.
        int tickets, maxLayer, layer, cost;
    } cases[] = {{5, 4, 4, 4}, {1, 3, 3, 2}, {100, 5, 5, 6}};  // the second can't pay: the price
    for (const auto& it : cases) {
        items().UpdateItemAmount(message<PB_Item>("templateId: 70 amount: " + std::to_string(it.tickets)));
        EXPECT_EQ(ruins().getMaxSweepLayer(), it.maxLayer);
        SpaceRuinsDataManager::SweepCost cost = ruins().getNeedSweepTickedFromCurrent(9);
        EXPECT_EQ(cost.m_nLayer, it.layer);
        EXPECT_EQ(cost.m_nItemCount, it.cost);
        EXPECT_EQ(cost.m_nItemId, 70);
    }
}

// A server may go on naming the last one. Each floor that a sweep passes costs a ticket.
TEST_F(SpaceRuins, ASweepEndsWhenHeWalks) {
    server.start();
    const std::string record = " sectionInfo { section: 1 maxSection: 9 sweepRecord: 4 }";
    for (const char* mode : {"open_panel_reset_stage", "open_panel_new_stage"}) {
        server.receive<SC23402>("openExpeditionPanelMode: open_panel_nomal" + record);
        EXPECT_EQ(ruins().getSweepTargetlayer(), 4);  // one that has stopped at a chest
        server.receive<SC23402>(std::string("openExpeditionPanelMode: ") + mode + record);
        EXPECT_EQ(ruins().getSweepTargetlayer(), 0) << mode;
    }
    server.receive<SC23402>("openExpeditionPanelMode: open_panel_nomal" + record);
    // This reply carries no record at all, yet it clears the target as the two modes above do.
    server.receive<SC23404>();
    EXPECT_EQ(ruins().getSweepTargetlayer(), 0);
}

TEST_F(SpaceRuins, RewardSectionsCountAsLayers) {
    auto layer = [this](const char* id, const char* level, const char* number, const char* reward) {
        server.row("expedition_reward",
                   {{"id", id}, {"layerLevel", level}, {"layer", number}, {"reward", reward}});
    };
    layer("1", "10", "1", "5");
    layer("2", "20", "1", "7");
    layer("3", "20", "2", "0");
    layer("4", "30", "1", "9");
    server.row("expedition_reward_section", {{"id", "1"}});
    server.row("expedition_reward_gold", {{"id", "25"}, {"gold", "1000"}});
    server.row("expedition_gold_coefficient", {{"id", "2"}, {"coefficient", "1.5"}});
    server.start();
    // Level 25 picks the rows of level 20, the highest that isn't above it, so layers 1 and 2
    // bring 7 and 0. The reward section follows at position 3 with 1000 gold for level 25, times
    // 1.5.
    section("roleLevel: 25 section: 3");
    std::vector<std::vector<int64_t>> tips;
    for (const auto& tip : ruins().getLayerTips())
        tips.push_back({tip.m_nPosition, tip.m_nStage, tip.m_nKind, tip.m_llAmount});
    EXPECT_THAT(tips,
                ElementsAre(ElementsAre(1, 1, 1, 7), ElementsAre(2, 1, 2, 0), ElementsAre(3, 2, 0, 1500)));
    EXPECT_EQ(ruins().getCurrentLayerTip().m_llAmount, 1500);
    EXPECT_EQ(ruins().getLayerTipById(4).m_nStage, 0);
}

TEST_F(SpaceRuins, HeroesKeepTheirWoundsUntilTheNextSection) {
    server.start();
    server.runScene(IScene::eSceneSubType_SpaceRuins);
    section("section: 3 changedHeroStatuses { heroId: 1 hp: 50 } changedHeroStatuses { heroId: 2 hp: 60 }");
    const char* result = "battleResultType: win stageStatus: through_stage changedHeroStatuses { heroId: 1 }";
    // The failed validation outweighs the win: the scene is lost, and hero 1, whose missing hp
    // means death further down, stays alive.
    server.receive<SC23406>(std::string("validateResultType: failed ") + result);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene lost"));
    EXPECT_FALSE(formations().IsDead(1, FormationType::SpaceRuins));
    server.receive<SC23406>(result);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene won"));
    EXPECT_TRUE(formations().IsDead(1, FormationType::SpaceRuins));
    EXPECT_EQ(ruins().getSelfHeroDataById(2)->m_nHp, 60);
    // A section without fields drops the wounds but leaves the stage at 3.
    section("");
    EXPECT_EQ(ruins().getSelfHeroDataById(1), nullptr);
    EXPECT_EQ(ruins().getCurrentStage(), 3);
}
