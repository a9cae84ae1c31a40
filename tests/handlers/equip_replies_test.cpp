/*
 * Checks the bag of equipment: who wears which piece, how many level steps the gold allows, and
 * when pieces can be inherited or fused. SetUp gives hero 1 piece 1, leaves piece 2 free and hero
 * 2 bare, then clears the diary. The tests change this state through the manager's own methods or
 * through server replies, and read it back from both the pieces and the heroes, since the two
 * sides of a binding must agree.
 */
#include "messages/Equipment.pb.h"
#include "records/Player.pb.h"
#include "state/EquipItemManager.h"
#include "state/HeroDataManager.h"
#include "systems/EventIds.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct EquipReplies : testing::Test {
    TestServer server;
    EquipItemManager& bag() { return *EquipItemManager::m_pMySelf; }
    HeroData* hero(int64_t id) { return heroes().GetDataByUId(id); }

    void SetUp() override {
        for (const char* function : {"6", "34", "39"})
            server.row("function_open", {{"id", function}, {"level", "1"}, {"journeyId", "-1"}});
        server.row("equipment", {{"id", "100"}, {"type", "1"}, {"quality", "2"}, {"aptitude", "5"}});
        server.row("equipment", {{"id", "101"}, {"type", "1"}, {"quality", "3"}, {"aptitude", "8"}});
        // A step costs 10 gold whichever of the two columns is read, which keeps the costs below
        // easy to follow.
        for (int level = 0; level < 30; level++)
            server.row("equipment_level_up_consume",
                       {{"level", std::to_string(level)}, {"type", "1"}, {"gold2", "10"}, {"gold3", "10"}});
        // The pieces in the step test stop at this first limit of 20.
        server.row("equipment_level_limit", {{"id", "0"}, {"maxLevel", "20"}});
        server.row("equipment_level_limit", {{"id", "1"}, {"maxLevel", "40"}});
        server.start();
        localPlayer().InitPlayerData(
            message<PB_Player>("playerId: 9 mainHero: 1 roleProperties { type: level value: 30 }"
                               " equipmentBag { equipId: 1 equipTemplateId: 100 level: 5 }"
                               " equipmentBag { equipId: 2 equipTemplateId: 101 }"
                               " heroBag { heroId: 1 equipments: 1 } heroBag { heroId: 2 }"));
        server.takeDiary();
    }
};

}  // namespace

TEST_F(EquipReplies, APieceHasOneWearerAndASlotOnePiece) {
    EXPECT_EQ(hero(1)->GetEquipIdByType(1), 1);
    // Hero 1 still wears piece 1 here. Binding has to free the displaced piece itself, or piece 1
    // would keep a wearer whose slot holds another.
    bag().bindEquipId(1, 2);  // without a word about the old one
    EXPECT_EQ(hero(1)->GetEquipIdByType(1), 2);
    EXPECT_TRUE(bag().getEquipById(1)->IsFree());
    // Moving a worn piece must also empty the slot of its former wearer, which then reads -1.
    bag().bindEquipId(2, 2);
    EXPECT_EQ(hero(1)->GetEquipIdByType(1), -1);
    EXPECT_EQ(bag().getEquipById(2)->m_llHeroId, 2);

    const EquipItem* before = bag().getEquipById(2);
    // The reply doesn't say who wears the piece, so the update must not overwrite the wearer. The
    // kept pointer shows that the object wasn't replaced.
    server.receive<SC21604>(
        "operation: LEVEL_UP equipmentChangeResult { equipments { equipId: 2"
        " equipTemplateId: 101 level: 1 } }");
    EXPECT_EQ(bag().getEquipById(2), before);  // updated in place, and still worn
    EXPECT_EQ(before->m_llHeroId, 2);
    bag().deletaEquip(2);
    EXPECT_EQ(hero(2)->GetEquipIdByType(1), -1);
}

// At 10 gold a step, 35 gold pays for 3 steps. 9 gold pays for none, so the full 10 steps are
// priced at 100 and marked short. 1000 gold still gives at most 10 steps, level 18 has 2 left up
// to 20, and level 20 has none, which doesn't count as short.
TEST_F(EquipReplies, StepsAreCountedByWhatThePlayerCanPay) {
    struct {
        int level, gold, count, cost;
        bool isShort;
    } cases[] = {
        {5, 35, 3, 30, false},    {5, 9, 10, 100, true},   {5, 1000, 10, 100, false},
        {18, 1000, 2, 20, false}, {20, 1000, 0, 0, false},
    };
    for (const auto& it : cases) {
        localPlayer().SetPlayerGold(it.gold);
        // The piece is set again after the gold, so its step count reflects this case's amount.
        bag().setEquipData(
            message<PB_Equipment>("equipId: 1 equipTemplateId: 100 level: " + std::to_string(it.level)));
        const EquipItem& equip = *bag().getEquipById(1);
        EXPECT_EQ(equip.m_nMultiLevelUpCount, it.count) << it.level << " " << it.gold;
        EXPECT_EQ(equip.m_llMultiLevelUpCost, it.cost) << it.level << " " << it.gold;
        EXPECT_EQ(equip.m_bGoldShort, it.isShort) << it.level << " " << it.gold;
    }
}

TEST_F(EquipReplies, ABetterPieceMayInherit) {
    server.row("equipment_inherit", {});
    server.receive<SC21602>("heroId: 1 equipOperationCode: 1 addedEquipments: 2 tookOffEquipments: 1");
    // The first id is the receiver: piece 2 of quality 3 may take over from piece 1 of quality 2,
    // but not the reverse.
    EXPECT_TRUE(bag().isEquipCanInherit(2, 1, false));
    EXPECT_FALSE(bag().isEquipCanInherit(1, 2, false));  // not into a lower quality
    EXPECT_THAT(bag().getDressEquips(), ElementsAre(2));
}

TEST_F(EquipReplies, SixAlikeCanBeFused) {
    auto add = [&](int id) {
        bag().setEquipData(message<PB_Equipment>("equipTemplateId: 101 equipId: " + std::to_string(id)));
        PlayerChanges::note();
    };
    // Piece 2 from SetUp is of the same template, so four more make five.
    for (int id = 10; id < 14; id++)
        add(id);
    EXPECT_FALSE(bag().isEquipCanFuse(4));  // five
    add(14);
    EXPECT_TRUE(bag().isEquipCanFuse(4));
    // Clearing the tip silences it although the six are still there; the next arrival raises it
    // again.
    bag().clearEquipFuseRedTip(4);
    EXPECT_FALSE(bag().isEquipCanFuse());
    add(15);
    EXPECT_TRUE(bag().isEquipCanFuse());
}

TEST_F(EquipReplies, RewardsThatAWindowHandsOutCountAtOnce) {
    EXPECT_FALSE(bag().isEquipCanFuse());
    // Static, because a lambda without captures can still reach it. It is reset separately, since
    // the initialisation of a static runs once even if the test is repeated.
    static bool canFuseWhenTold;
    canFuseWhenTold = false;
    EventSystem::m_pMySelf->RegisterEventHandler(
        EventId::kEquipmentArrived,
        [](int, const std::string&, EventParams&) { canFuseWhenTold = equipment().isEquipCanFuse(); });
    PB_RewardsResult result;
    // Five pieces, with piece 2 already in the bag, make the six needed.
    for (int id = 10; id < 15; id++) {
        PB_Equipment* piece = result.add_addedequipments();
        piece->set_equipid(id);
        piece->set_equiptemplateid(101);
    }
    localPlayer().LoadRewardsResultData(result);
    // Recorded inside the handler, so the count must be up to date before the event goes out, not
    // merely after the call returns.
    EXPECT_TRUE(canFuseWhenTold);
    EXPECT_TRUE(bag().isEquipCanFuse());
}

TEST_F(EquipReplies, ThoseWithoutAResultChangeNothing) {
    server.receive<SC21604>("operation: FORGE");
    server.receive<SC21610>("refineState: refine_success");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 113"));
}
