/*
 * Checks what replies do to heroes, their spars, formations and comments. SetUp gives the player
 * four heroes, three spars and a main formation, and each test sends replies and compares sorted
 * lists, single records and the diary. The managers depend on each other: removing a hero also
 * frees his spar and his place in the formation, and a change in fragments alters who can be
 * called. Several lists are sorted once and then keep their positions through later replies, so
 * the order of steps within a test matters.
 */
#include "messages/Formations.pb.h"
#include "messages/Heroes.pb.h"
#include "messages/Skills.pb.h"
#include "messages/Spars.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/HeroCommentDataManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "tables/ItemTables.h"
#include "tests/handlers/TestServer.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

// A lead and three heroes: 2 and 3 are of one template.
struct HeroReplies : testing::Test {
    TestServer server;

    void SetUp() override {
        server.row("hero", {{"id", "1"}, {"aptitude", "1"}, {"quality", "5"}});
        server.row("hero",
                   {{"id", "20"}, {"aptitude", "2"}, {"quality", "3"}, {"profession", "1"}, {"sort", "b"}});
        server.row("hero",
                   {{"id", "30"}, {"aptitude", "2"}, {"quality", "4"}, {"profession", "2"}, {"sort", "c"}});
        // Nobody in the bag has this template; ten of item 7 make it callable.
        server.row("hero", {{"id", "40"}, {"callable", "1"}, {"soulId", "7"}, {"soulCount", "10"}});
        server.row("item", {{"id", "7"}, {"type", "1"}});
        server.row("spar", {{"id", "5"}, {"quality", "3"}, {"type", "1"}});
        server.row("spar", {{"id", "6"}, {"quality", "6"}, {"type", "1"}});
        server.start();
        // Spar 51 is worn by hero 2, the other two are free. The formation lists hero 4 before the
        // lead, though the lead is expected in front.
        localPlayer().InitPlayerData(message<PB_Player>(
            "playerId: 9 mainHero: 1"
            " sparBag { sparId: 51 sparTemplateId: 5 level: 1 } sparBag { sparId: 52 sparTemplateId: 5 "
            "level: 3 }"
            " sparBag { sparId: 61 sparTemplateId: 6 level: 1 }"
            " heroBag { heroId: 1 heroTemplateId: 1 heroProperties { type: fighting value: 5.6 } }"
            " heroBag { heroId: 2 heroTemplateId: 20 heroProperties { type: fighting value: 10.6 }"
            "   spars { heroSparPosition: 1 sparId: 51 } }"
            " heroBag { heroId: 3 heroTemplateId: 20 heroProperties { type: fighting value: 90 } }"
            " heroBag { heroId: 4 heroTemplateId: 30 heroProperties { type: fighting value: 10.2 } }"
            " formations { formationType: main cells { heroId: 4 } cells { heroId: 1 } cells { heroId: 2 } "
            "}"));
        server.takeDiary();
    }
};

}  // namespace

TEST_F(HeroReplies, ListsHaveTheirOrder) {
    // The lead comes first in spite of the lowest power, 5.6.
    EXPECT_THAT(heroes().GetFightingSortHero(), ElementsAre(1, 3, 2, 4));  // 10.6 and 10.2 are the same power
    // After the lead, quality 4 goes before quality 3. Heroes 2 and 3 share a template, and the 90
    // of hero 3 doesn't move him ahead.
    EXPECT_THAT(heroes().GetHerobagDefaultList(), ElementsAre(1, 4, 2, 3));
    // Quality 3 is left out here, quality 4 is kept.
    EXPECT_THAT(heroes().GetHerobagDefaultList_HigherThanBlue(), ElementsAre(1, 4));
    EXPECT_EQ(formations().GetFormationList(FormationType::Main)[0], 1);
    // Each hero's power is cut to a whole number before adding: 10 + 5 + 10. Adding first would
    // give 26.4 and so 26.
    EXPECT_EQ(formations().GetFormationFighting(FormationType::Main), 25);
    EXPECT_THAT(formations().GetNotOnFormationVec(FormationType::Main), ElementsAre(3));
}

TEST_F(HeroReplies, OneOfTwoAlikeMayGo) {
    server.receive<SC21502>(
        "heroId: 2 heroPropertyNotify { heroId: 2 heroChangedProperties { type: level value: 3 } }");
    EXPECT_EQ(heroes().GetDataByIdFromBag(20)->GetId(), 2);  // still the first of them
    server.takeDiary();

    // Hero 2 wears spar 51 and stands in the main formation, so his removal has to clear both as
    // well as the lookup by template, which must move on to hero 3.
    server.receive<SC21910>(
        "decomposeHeroIds: 2 returnStuffs { type: gold amount: 3 }"
        " changedFormations { formationType: main recalledHeroId: 2 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "rewards 1|0|3", "event 167"));
    EXPECT_EQ(heroes().GetDataByUId(2), nullptr);
    // An assertion that stops the test, because the next line dereferences the result.
    ASSERT_TRUE(heroes().IsHaveHeroByTemplateId(20));
    EXPECT_EQ(heroes().GetDataByIdFromBag(20)->GetId(), 3);
    EXPECT_EQ(spars().GetSparByUId(51)->m_llHeroId, 0);  // nobody wears it now
    EXPECT_FALSE(heroes().isOnFormation(FormationType::Main, 2));
}

TEST_F(HeroReplies, MissingOnesAreCalledFromFragments) {
    EXPECT_EQ(heroes().GetNotCallHero().size(), 1u);
    // Exactly the soulCount of template 40, so the limit itself is enough.
    items().UpdateItemAmount(message<PB_Item>("templateId: 7 amount: 10"));
    ASSERT_EQ(heroes().GetCanCallHero().size(), 1u);
    server.takeDiary();
    server.receive<SC21904>(
        "newHero { heroId: 8 heroTemplateId: 40 } changedItem { templateId: 7 amount: 0 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 4", "event 214 8"));
    EXPECT_TRUE(heroes().GetCanCallHero().empty());
    EXPECT_TRUE(heroes().IsHaveHeroFromCacheBag(40));
}

TEST_F(HeroReplies, RaisingShowsALittleLater) {
    // The hero's new star level is held back: the record still reads 0 after the events have gone
    // out. The next reply of this kind applies it first, so that no change is lost when two come
    // close together.
    server.receive<SC21902>(
        "ope: star_level_up heroId: 2 roleProperties { type: gold value: 77 }"
        " heroProperties { type: starLevel value: 3 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 151", "event 4", "guide"));
    EXPECT_EQ(heroes().GetDataByUId(2)->GetProperty(HeroProperty::StarLevel), 0);
    server.receive<SC21902>("ope: adv_level_up heroId: 2");  // the next one ends the waiting of the first
    EXPECT_EQ(heroes().GetDataByUId(2)->GetProperty(HeroProperty::StarLevel), 3);
    EXPECT_EQ(localPlayer().GetPlayerGold(), 77);
}

TEST_F(HeroReplies, SparsComeBackToTheirPlace) {
    HeroSparDataManager& spars = *HeroSparDataManager::m_pMySelf;
    // Spar 51 is worn and 61 has quality 6; 52 alone remains.
    EXPECT_THAT(spars.GetSparList_CanCompound(), ElementsAre(52));
    EXPECT_THAT(spars.GetSparList(), ElementsAre(61, 52));  // and the bag still has its best one

    spars.SetWearSlot(0);
    // The spar taken off moves into the index that the new one leaves: 61 was at 0, so 51 is there
    // now.
    server.receive<SC22602>(
        "operation: wear_spar heroId: 2 tookOffSpar: 51"
        " addedSpar { heroSparPosition: 1 sparId: 61 }");
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 235", "event 234 1", "guide", "event 229"));
    EXPECT_EQ(heroes().GetDataByUId(2)->GetHeroSparIdByPos(1), 61);
    EXPECT_THAT(spars.GetSparList(), ElementsAre(51, 52));

    // With no spar going the other way there is no index to fill, so 61 goes to the end, although
    // it stood first in the sorted list.
    server.receive<SC22602>("operation: take_off_spar heroId: 2 tookOffSpar: 61");
    EXPECT_THAT(spars.GetSparList(), ElementsAre(51, 52, 61));

    // Spar 99 isn't in the bag and is passed over. The recorded position is the index of 52 before
    // the removal.
    server.receive<SC22606>("decomposeResult { removedSpars: 52 removedSpars: 99 addedSparEnergy: 4 }");
    EXPECT_THAT(spars.GetDeletedPositions(), ElementsAre(1));
    EXPECT_THAT(spars.GetSparList(), ElementsAre(51, 61));
}

TEST_F(HeroReplies, ASingleKeyFillsTheLineUpAtOnce) {
    server.receive<SC21302>(
        "opType: one_key_dispatch result { formationType: main dispatchedHeroId: 3"
        " recalledHeroId: 2 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 138", "guide"));
    EXPECT_TRUE(heroes().isOnFormation(FormationType::Main, 3));
    EXPECT_FALSE(heroes().isOnFormation(FormationType::Main, 2));
    EXPECT_THAT(formations().m_vecOneKeyDispatched, ElementsAre(3));

    // No hero was dispatched this time, so event 138 stays away.
    server.receive<SC21302>("opType: one_key_dispatch result { formationType: main }");
    EXPECT_THAT(server.takeDiary(), Not(Contains("event 138")));
    // Hero 2 now stands in another formation, while hero 3 is in the main one alone, which this
    // query leaves out.
    server.receive<SC21302>("opType: dispatch result { formationType: td dispatchedHeroId: 2 }");
    EXPECT_TRUE(formations().IsOnFormationExceptMain(2));
    EXPECT_FALSE(formations().IsOnFormationExceptMain(3));
}

TEST_F(HeroReplies, CommentsAreLikedOnceTheServerAgrees) {
    const StruHeroCommentPanel& panel = heroComments().getPanel();
    // Popular comments are kept apart and sorted by likes, so id 2 with 5 goes before id 1 with 2.
    // Comment 3 is the first of the ordinary ones.
    server.receive<SC21914>(
        "heroTemplateId: 20 pageNum: 1 comments { id: 1 likeCount: 2 isPopular: true }"
        " comments { id: 2 likeCount: 5 isPopular: true } comments { id: 3 }");
    EXPECT_EQ(panel.m_vecPopular[0].m_llId, 2);
    // The refusal carries a like count too, but the error code must keep the comment from being
    // marked.
    server.receive<SC21918>("errorCode: 1 errorMsg: 'No' commentId: 3 likeCount: 1");
    EXPECT_FALSE(panel.m_vecComment[0].m_bLiked);
    server.receive<SC21918>("commentId: 3 likeCount: 1");
    EXPECT_TRUE(panel.m_vecComment[0].m_bLiked);
    // A page without comments marks the end of the list.
    server.receive<SC21914>("pageNum: 2");
    EXPECT_TRUE(panel.m_bNoMore);
    // The player's new comment goes to the front, ahead of comment 3.
    server.receive<SC21916>("comment { id: 4 }");
    EXPECT_EQ(panel.m_vecComment[0].m_llId, 4);
}
