/*
 * Feeds league replies to a TestServer and checks which line-ups, equipment, finalists, bets and
 * exchange items the league holds afterwards. SetUp fills the tables, gives the player one
 * equipment and receives a first SC24402, so the tests share the same starting line-ups. Where
 * events matter, a test empties the diary with takeDiary(), receives a reply and compares what was
 * written since. Entries left over from an earlier step would otherwise turn up in the next
 * comparison.
 */
#include "messages/HeroLeague.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/Procedures.h"
#include "tables/ItemTables.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The lead (1) and 3 stand in the first line-up, 4 in the second, 5 in none. A hero's reach is the last digit
// of his id.
struct LeagueReplies : testing::Test {
    TestServer server;

    void SetUp() override {
        // Hero 3, for instance, gets template 23 and skill 3 with attackRange 3. Distinct reaches
        // give the heroes one definite order.
        for (const char* id : {"1", "3", "4", "5"}) {
            server.row("hero", {{"id", "2" + std::string(id)}, {"skillId1", id}});
            server.row("skill", {{"id", id}, {"attackRange", id}});
        }
        server.row("equipment", {{"id", "100"}, {"type", "1"}});
        server.row("syslang", {{"id", "376"}, {"text", "the best already"}});
        server.row("syslang", {{"id", "502"}, {"text", "no champions"}});
        server.start();
        localPlayer().InitPlayerData(
            message<PB_Player>("playerId: 9 mainHero: 1 equipmentBag { equipId: 11 equipTemplateId: 100 }"));
        SetActiveProcedure(Procedure::Lobby);
        server.receive<SC24402>(
            "leaguePlayer {"
            " mainHeroes { formationType: league_formation_main hero { heroId: 1 heroTemplateId: 21 } }"
            " heroBag { formationType: league_formation_main hero { heroId: 3 heroTemplateId: 23"
            "  equipments: 11 spars { sparId: 31 heroSparPosition: 1 } } }"
            " heroBag { formationType: league_formation_second hero { heroId: 4 heroTemplateId: 24 } }"
            " heroBag { hero { heroId: 5 heroTemplateId: 25 } }"
            " sparBag { sparId: 31 } sparBag { sparId: 32 } }");
    }
    // 101 is the main line-up and 102 the second. The id must be one of the league's heroes, since
    // the result is dereferenced.
    const HeroData& hero(int64_t id) { return *league().GetLeagueHeroData(id, 101); }
};

}  // namespace

TEST_F(LeagueReplies, TheFirstLobbyReplyOpensTheLeague) {
    EXPECT_EQ(GetActiveProcedure(), Procedure::HeroLeague);
    server.takeDiary();
    server.receive<SC24402>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 593 1"));
    // Without a top four the player gets the text of syslang row 502. With one, its role is kept
    // as the last champion and no tip appears.
    server.receive<SC24412>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip no champions", "event 593"));
    server.receive<SC24412>("lastTop4 { roleId: 8 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 611", "event 593 3"));
    EXPECT_EQ(league().m_llLastChampionId, 8);
}

TEST_F(LeagueReplies, OneKeyMovesEverybodyAtOnce) {
    server.takeDiary();
    // Heroes 5 and 4 join the main line-up and 3 leaves it, while effectOtherResult takes 4 out of
    // the second, which is then empty. The reply names 5 before 4, yet 4 comes first in the lists
    // below: they do not follow the order of the message.
    server.receive<SC24420>(
        "opType: one_key_dispatch opResult { formationType: league_formation_main"
        " dispatchedHeroId: 5 dispatchedHeroId: 4 recalledHeroId: 3 tookOffEquipments: 11 tookOffSpars: 31 }"
        "effectOtherResult { formationType: league_formation_second recalledHeroId: 4 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 621"));
    EXPECT_THAT(formations().GetFormationList(101), ElementsAre(1, 4, 5));
    EXPECT_THAT(formations().GetFormationList(102), IsEmpty());
    EXPECT_THAT(league().GetFormationHero(101), ElementsAre(1, 4, 5));
    // -1 asks for those who stand in no line-up. Hero 3 was recalled and stripped, so equipment 11
    // is free again and he has no spar.
    EXPECT_THAT(league().GetFormationHero(-1), ElementsAre(3));
    EXPECT_THAT(formations().m_vecOneKeyDispatched, ElementsAre(4, 5));
    EXPECT_TRUE(league().getLeagueEquipById(11)->IsFree(101));
    EXPECT_FALSE(hero(3).IsHaveSpar());

    // Nobody is moved this time, so row 376 is shown as a tip, but the property changes in the
    // result are still applied.
    server.receive<SC24420>(
        "opType: one_key_dispatch opResult { formationType: league_formation_main"
        " heroPropertyNotifies { heroId: 1 heroChangedProperties { type: fighting value: 50 } } }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 2", "tip the best already"));
    EXPECT_EQ(hero(1).GetProperty(HeroProperty::Fighting), 50);
}

TEST_F(LeagueReplies, HeroesChangeWhatTheyWear) {
    server.takeDiary();
    // The fixture has no equipment 99. That must not keep 11 from coming off, as hero 1 puts it on
    // next.
    server.receive<SC24422>(
        "formationType: league_formation_main heroId: 3 tookOffEquipments: 11 tookOffEquipments: 99");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 588", "event 586"));
    server.receive<SC24422>("formationType: league_formation_main heroId: 1 addedEquipments: 11");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 586", "event 587", "guide"));
    EXPECT_EQ(hero(1).GetEquipIdByType(1), 11);

    server.receive<SC24424>(
        "opType: wear_spar formationType: league_formation_main heroId: 3 tookOffSpars: 31 tookOffSpars: 77"
        " addedSpar { sparId: 32 heroSparPosition: 1 }");
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 235", "event 235", "event 234 1", "event 229"));
    EXPECT_EQ(hero(3).GetHeroSparIdByPos(1), 32);
    server.miss<SC24426>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 360"));
}

TEST_F(LeagueReplies, AResultWithoutRewardsKeepsTheOthers) {
    server.runScene(IScene::eSceneSubType_HeroLeague);
    server.takeDiary();
    server.receive<SC24416>("isVictory: true rewards { type: gold amount: 5 }");
    // Unset fields read as their protobuf defaults, so this is a defeat without rewards. The
    // outcome changes, while the one reward from before stays.
    server.receive<SC24416>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene won", "event 113", "scene lost"));
    EXPECT_EQ(league().m_vecBattleReward.size(), 1u);
    EXPECT_FALSE(league().m_bLastBattleWon);
}

TEST_F(LeagueReplies, AFinalistAndHisRivals) {
    // Three finalists stand at indices 0 to 2. Their name x matters: an empty name below proves
    // that no entry was copied.
    std::string finals = "leagueFinalsMatchPanel { finalsGroup {";
    for (const char* id : {"5", "6", "7"})
        finals += " matchGroupEntries { headPortrait { roleId: " + std::string(id) + " roleName: \"x\" } }";
    server.receive<SC24402>(finals + " } }");
    const char* detail =
        "matchDetail { armyGroupName: \"Owls\" matchScores { opponentRoleId: 7 victoryTimes: 1 } }";
    server.receive<SC24432>(detail);  // nobody was selected
    EXPECT_EQ(league().m_finalist.m_strRoleName, "");
    // Index 1 picks role 6 and leaves 5 and 7 as rivals. The detail holds one victory over 7,
    // hence Won; 5 has no score at all and counts as a Draw.
    league().m_nSelectedFinalist = 1;
    server.receive<SC24432>(detail);
    EXPECT_EQ(league().m_finalist.m_llRoleId, 6);
    ASSERT_EQ(league().m_vecFinalistRival.size(), 2u);
    EXPECT_EQ(league().m_vecFinalistRival[0].m_eResult, GroupData::Draw);
    EXPECT_EQ(league().m_vecFinalistRival[1].m_eResult, GroupData::Won);
}

TEST_F(LeagueReplies, GuessesAndExchange) {
    server.receive<SC24408>(
        "guessingPanel { guessingRoleId: 5 guessingModel: league_adv_guessing top16GuessingOdds {}"
        " top16GuessingOdds {} top16GuessingOdds {} top16GuessingOdds {} }");
    EXPECT_EQ(league().m_guess.m_llGuessedRoleId, 5);
    EXPECT_EQ(league().m_guess.m_vecItem[2].m_strLabel + league().m_guess.m_vecItem[3].m_strLabel, "c4");

    // Two entries consume template 7 and the third consumes nothing, so 7 is listed once.
    server.receive<SC24428>(
        "exchangeList { id: 1 consumeItems { templateId: 7 amount: 2 } }"
        " exchangeList { id: 2 consumeItems { templateId: 7 amount: 3 } } exchangeList { id: 3 }");
    EXPECT_THAT(league().GetExchangeItems(), ElementsAre(7));
    server.takeDiary();
    // The amount in deletedItem is what is left, so 4 is stored as it stands. A shown reward reads
    // type, value, amount: 5 gold become 1|0|5.
    server.receive<SC24430>("deletedItem { templateId: 7 amount: 4 } rewards { type: gold amount: 5 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 4", "rewards 1|0|5", "event 616 6"));
    EXPECT_EQ(league().GetExchangeItemAmount(7), 4);
}
