/*
 * Feeds server replies, written as protobuf text, to the handlers and checks the state they leave
 * and the diary of events, tips, requests and scene calls they set off. The fixture fills the
 * tables and starts the server before each test body. takeDiary hands over the entries gathered
 * since its last call, so the exact lists depend on the order of calls, and a call whose result is
 * dropped clears what earlier steps left. State builds up within a test: later replies rely on the
 * board, selection or scene set before.
 */
#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/CorpsDungeonFightManager.h"
#include "systems/SettingKeys.h"
#include "tests/handlers/TestServer.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

struct CorpsReplies : testing::Test {
    TestServer server;
    CorpsReplies() {
        server.row("syslang", {{"id", "439"}, {"text", "Corps coins +%d"}});
        // Used as the first clearer's name of a stage for which the reply names none.
        server.row("syslang", {{"id", "455"}, {"text", "nobody"}});
        server.row("army_group_log_event", {{"id", "1"}, {"text", "{0} has made {1} leader"}});
        // Here the argument lands inside a quoted attribute, so the log must escape it without
        // wrapping it in a tag.
        server.row("army_group_log_event", {{"id", "2"}, {"text", "<a type='text' text='{0}'></a> is here"}});
        // Level 3 is the last row, so a shop at level 3 counts as full in the donation test.
        for (const char* level : {"1", "2", "3"})
            server.row("army_group_shop_upgrade", {{"id", level}});
        // 6000000000 doesn't fit in 32 bits, so health needs 64 bits on its way to the percentage:
        // 4500000000 of it is 75.
        for (const char* id : {"1", "2", "3"}) {
            server.row("monster", {{"id", id}, {"hp", "6000000000"}});
            server.row("army_group_battle_stage", {{"id", id}, {"bossId", id}});
        }
        server.start();
    }
    CorpsDungeonDataManager& dungeon() { return *CorpsDungeonDataManager::m_pMySelf; }

    // Keeps the stored order, so comparing the result with ElementsAre checks the sorting too.
    std::vector<std::string> memberNames() {
        std::vector<std::string> names;
        for (const CorpsMemberData& member : corps().getCorpsBroad().m_vecMember)
            names.push_back(member.m_strRoleName);
        return names;
    }
};

// The tests lean on these numbers: memberNum is 9, the maximum 5, and three members are listed;
// the hall has 1 of 4 exp, and 2 of 5 donations are used. Self is Cleo. She and Ada have the same
// level, so nameRankIndex settles their order.
const std::string kBoard =
    "armyGroup { id: 7 name: 'Foxes' rank: 2 memberNum: 9 maxMemberNum: 5 hallLevel: 2 hallExp: 1 "
    "maxHallExp: 4 }"
    " self { view { roleId: 3 } job: army_group_common }"
    " members { view { roleId: 1 roleName: 'Ada' roleLevel: 9 } job: army_group_common nameRankIndex: 'b' }"
    " members { view { roleId: 2 roleName: 'Bea' roleLevel: 1 } }"  // the leader: the first job isn't sent
    " members { view { roleId: 3 roleName: 'Cleo' roleLevel: 9 } job: army_group_common nameRankIndex: 'a' }"
    " maxDonateTimes: 5 armyGroupDonateTimes: 2";

}  // namespace

TEST_F(CorpsReplies, APlayerFindsJoinsAndLeavesACorps) {
    // Nine members are reported where five fit, and the count is held to the maximum.
    server.receive<SC22802>(
        "armyGroupListBoard { armyGroup { id: 7 memberNum: 9 maxMemberNum: 5 rank: 4 } armyGroup { id: 8 } "
        "}");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 388"));
    // This reference is read again after the next reply and has to show the changed status.
    const std::vector<CorpsData>& list = corps().getCorpsList().m_vecCorps;
    EXPECT_EQ(list[0].m_nMemberCount, 5);
    EXPECT_EQ(list[0].m_strRank, "4");

    server.receive<SC22806>("armyGroupId: 8");  // wants to be asked
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 390"));
    EXPECT_EQ(list[0].m_nRoleStatus, CorpsData::NoMember);
    EXPECT_EQ(list[1].m_nRoleStatus, CorpsData::Applied);

    server.receive<SC22806>("joinedArmyGroupBoard { " + kBoard + " }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 394"));
    EXPECT_EQ(localPlayer().getArmyName(), "Foxes");
    EXPECT_EQ(corps().getCorpsBroad().m_strRank, "b");
    // Counted from the members sent; memberNum held to the maximum would give 5.
    EXPECT_EQ(corps().getCorpsBroad().m_nMemberCount, 3);
    // Bea comes first as leader in spite of level 1; Cleo and Ada tie at level 9, and 'a' goes
    // before 'b'.
    EXPECT_THAT(memberNames(), ElementsAre("Bea", "Cleo", "Ada"));

    server.receive<SC22822>();
    EXPECT_EQ(localPlayer().getArmyName(), "");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "CS22801 pageIndex: 1", "event 111"));
}

TEST_F(CorpsReplies, CreatingOneCostsSomething) {
    server.receive<SC22804>("armyGroupBoard { " + kBoard + " } changedProperties { type: gold value: 12 }");
    EXPECT_EQ(localPlayer().GetPlayerGold(), 12);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 1", "event 394"));
}

// The board opens the window that belongs to it, but only for who wants to see it.
TEST_F(CorpsReplies, TheBoardMayComeQuietly) {
    const std::string board = "armyGroupBoard { " + kBoard + " }";
    // One reply uses this up: the first board comes without event 394, the same board sent again
    // brings it.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCorpsAskedQuietly, true);
    server.receive<SC22802>(board);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113"));
    EXPECT_EQ(localPlayer().getArmyName(), "Foxes");  // they have taken him in
    server.receive<SC22802>(board);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 394"));
    corps().m_bLobbyWindowOpen = true;
    server.receive<SC22802>(board);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 391"));
    // The lobby mark is still set, yet with this window visible the list brings no event 388. The
    // membership is cleared all the same.
    server.visibleWindows = {"DayMissionsWindow"};
    server.receive<SC22802>("armyGroupListBoard { armyGroup { id: 7 } }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113"));
    EXPECT_EQ(localPlayer().getArmyName(), "");  // and sent him away again
}

// A refusal in the hall may be the first that he hears of it.
TEST_F(CorpsReplies, WhoWasSentAwayFindsTheWayOut) {
    const std::string board = "armyGroupBoard { " + kBoard + " }";
    server.receive<SC22802>(board);
    corps().m_bLobbyWindowOpen = true;
    server.takeDiary();
    // A missed reply makes the client ask for the list, and the answer decides. A board means he
    // is still a member, so event 388 must not come; a list means he is out, and it comes once.
    // The member's round goes first because the other ends the membership.
    for (bool isStillMember : {true, false}) {
        server.miss<SC22826>();
        EXPECT_THAT(server.takeDiary(), Contains("CS22801 pageIndex: 1"));
        server.receive<SC22802>(isStillMember ? board : "armyGroupListBoard { armyGroup { id: 7 } }");
        EXPECT_THAT(server.takeDiary(), Contains("event 388").Times(isStillMember ? 0 : 1));
    }
    corps().m_bLobbyWindowOpen = false;
    // With the lobby closed, each of these windows has to be enough by itself to bring event 388.
    for (const char* room : {"CorpsResearchWindow", "CorpsGoldmineWindow", "CorpsDungeonWorldWindow"}) {
        server.visibleWindows = {room};
        server.miss<SC22832>();
        server.receive<SC22802>("armyGroupListBoard { armyGroup { id: 7 } }");
        EXPECT_THAT(server.takeDiary(), Contains("event 388")) << room;
    }
}

TEST_F(CorpsReplies, MembersComeRiseAndGo) {
    server.receive<SC22802>("armyGroupBoard { " + kBoard + " }");
    // Eve is sent second but listed first. She is ahead in fighting, vipLevel and applyTime alike,
    // so the check holds whichever of them sorts.
    server.receive<SC22814>(
        "records { view { roleId: 4 roleName: 'Dot' fighting: 10 } }"
        " records { view { roleId: 5 roleName: 'Eve' fighting: 90 vipLevel: 6 } applyTime: 5 }");
    EXPECT_EQ(corps().getCorpsBroad().m_vecApplicant[0].m_strRoleName, "Eve");

    for (int i = 0; i < 2; i++)  // a reply may come twice
        server.receive<SC22816>(
            "armyMemberId: 5 member { view { roleId: 5 roleName: 'Eve' roleLevel: 99 } job: "
            "army_group_common }");
    // Dot is left. Eve has moved to the members once, not twice, and her level 99 puts her behind
    // the leader but before the others.
    EXPECT_EQ(corps().getCorpsBroad().m_vecApplicant.size(), 1u);
    EXPECT_THAT(memberNames(), ElementsAre("Bea", "Eve", "Cleo", "Ada"));

    // The new self entry replaces the stored one, so the player is role 2 from here on, no longer
    // the board's role 3. The list is sorted again with Ada at its head.
    server.receive<SC22824>(
        "newLeader { view { roleId: 1 roleName: 'Ada' } job: army_group_leader }"
        " self { view { roleId: 2 roleName: 'Bea' } job: army_group_common }");
    EXPECT_EQ(corps().GetPostByRoleId(1), CorpsMemberData::Leader);
    EXPECT_EQ(corps().getMySelf().m_llRoleId, 2);
    server.takeDiary();
    server.receive<SC22812>("removedArmyMemberId: 5");
    EXPECT_THAT(memberNames(), ElementsAre("Ada", "Cleo", "Bea"));
    EXPECT_EQ(corps().GetPostByRoleId(5), -1);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 393 0", "event 386"));
}

TEST_F(CorpsReplies, ChangedRulesCountWhenTheServerHasAgreed) {
    server.receive<SC22802>("armyGroupBoard { " + kBoard + " }");
    PB_ArmyGroupConfig sent;
    sent.set_notice("Sent");
    sent.set_icontemplateid(4);
    sent.set_applylevel(9);
    // Remembering applies nothing yet: the icon stays 0 until the reply comes. The reply's own
    // notice then wins over the one sent, while icon 4 and level 9 come from the remembered
    // message.
    corps().RememberSentConfig(sent);
    EXPECT_EQ(corps().getCorpsBroad().m_nIconTemplateId, 0);
    server.receive<SC22818>("notice: 'Kept'");
    EXPECT_EQ(corps().getCorpsBroad().m_nIconTemplateId, 4);
    EXPECT_EQ(corps().getCorpsBroad().m_nApplyLevel, 9);
    EXPECT_EQ(corps().getCorpsBroad().m_strNotice, "Kept");
}

TEST_F(CorpsReplies, TheLogGoesByDays) {
    // Noon of the same date in two years, and an hour later. A player may call himself what he likes.
    server.receive<SC22826>(
        "armyGroupLogs { logEventId: 1 logArgs: '{1}{' logArgs: 'Bea' logTime: 1617192000000 }"
        " armyGroupLogs { logEventId: 1 logArgs: 'Bea' logTime: 1648728000000 }"
        " armyGroupLogs { logEventId: 9 logArgs: 'Bea' logTime: 1648731600000 }"
        " armyGroupLogs { logEventId: 1 logArgs: '<a' logTime: 1648731600000 }"
        " armyGroupLogs { logEventId: 2 logArgs: '<br>\\'' logTime: 1648731600000 }");
    const auto& days = corps().getCorpsLog();
    ASSERT_EQ(days.size(), 2u);
    // Arguments are filled in a single pass. Replacing {0} and then {1} would also hit the "{1}"
    // inside the name and give "Bea{ has made Bea leader".
    EXPECT_EQ(days[0].m_vecTime[0].m_strText, "{1}{ has made Bea leader");
    EXPECT_EQ(days[1].m_vecTime[0].m_strText, "Bea has made {1} leader");
    // Event 9 has no row: its entry keeps its place with an empty text.
    EXPECT_EQ(days[1].m_vecTime[1].m_strText, "");
    // Outside a tag, a name with markup in it is escaped and wrapped in a text tag; plain names
    // above go in as they are.
    EXPECT_EQ(days[1].m_vecTime[2].m_strText, "<a type=\"text\" text=\"&lt;a\"></a> has made {1} leader");
    EXPECT_EQ(days[1].m_vecTime[3].m_strText, "<a type='text' text='&lt;br &gt;&apos;'></a> is here");
}

TEST_F(CorpsReplies, DonationsRaiseTheBuildings) {
    server.receive<SC22802>("armyGroupBoard { " + kBoard + " }");
    server.receive<SC22836>("maxDonateTimes: 5 shopLevel: 3 shopExp: 1 maxShopExp: 2 mineLevel: 1");
    const CorpsData& board = corps().getCorpsBroad();
    EXPECT_EQ(board.m_Hall.m_nPercent, 25);
    EXPECT_EQ(board.m_Hall.m_nRemainDonateTimes.left(), 3);
    // By exp alone it would be 1 of 2, so 50; the last level overrides that.
    EXPECT_EQ(board.m_Shop.m_nPercent, 100);  // it can't grow

    // The reply carries the new total, 25, and the tip shows the difference from these 10.
    localPlayer().SetCorpsCoin(10);
    server.takeDiary();
    server.receive<SC22828>(
        "donateRoute: army_group_shop_donate level: 2 exp: 1 maxExp: 3 donateTimes: 2"
        " changedRoleProp { type: army_group_coin value: 25 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip Corps coins +15", "event 1",
                                                "event 385 4 2", "event 558", "event 393 0 13"));
    EXPECT_EQ(board.m_Shop.m_nPercent, 33);
    EXPECT_EQ(board.m_Shop.m_nRemainDonateTimes.left(), 3);
    // The reply names the shop, but its 2 of 5 donations count for the goldmine as well.
    EXPECT_EQ(board.m_Goldmine.m_nRemainDonateTimes.left(), 3);  // they share the donations of a day

    server.receive<SC22832>("mineBoard { mineLevel: 4 totalExpAmount: 90 } isLuckyExp: true");
    EXPECT_TRUE(corps().getCorpsGoldmineBoard().m_bLucky);
    // A board without the lucky mark has to clear the one left by the reply before.
    server.receive<SC22830>("mineBoard { mineLevel: 4 totalExpAmount: 90 }");
    EXPECT_FALSE(corps().getCorpsGoldmineBoard().m_bLucky);
}

TEST_F(CorpsReplies, TheDungeonsBossesFallOneByOne) {
    // Progress 2 means stage 1 is beaten, stage 2 is being fought and stage 3 is untouched, hence
    // 0, 75 and 100 percent. The single name belongs to stage 1.
    server.receive<SC22838>(
        "armyGroupStageProgress: 2 bossHp: 4500000000 namesOfFirstClearStage: 'Foxes' revableRewardStages: "
        "1");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 563"));
    float percents[] = {0, 75, 100};
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(dungeon().getStages()[i].m_Detail.m_fHpPercent, percents[i]);
    EXPECT_EQ(dungeon().GetStage(1)->m_strFirstClearName, "Foxes");
    EXPECT_EQ(dungeon().GetStage(2)->m_strFirstClearName, "nobody");
    EXPECT_TRUE(dungeon().m_bFrozen);  // the window asks again in a few seconds
    EXPECT_GT(dungeon().m_Frozen.milliseconds(), 4000);

    server.receive<SC22846>("stage: 1 rewards { type: gold amount: 5 } rewardStatus: 2");
    EXPECT_FALSE(dungeon().GetStage(1)->m_Detail.m_bRewardReady);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "rewards 1|0|5", "event 564", "event 568 2"));

    // The fight reply names no stage; the boss is taken from this selection.
    dungeon().m_nSelectedStage = 2;
    server.receive<SC22850>("bossHp: 4500000000");
    EXPECT_EQ(GetActiveProcedure(), Procedure::CorpsDungeonFight);
    EXPECT_EQ(corpsDungeonFight().m_nBossId, 2);
    EXPECT_EQ(corpsDungeonFight().m_llBossHp, 4500000000);

    server.runScene(IScene::eSceneSubType_CorpsDungeon);
    server.takeDiary();
    // 60000000 of 6000000000 is 1 percent.
    server.receive<SC22852>("bossHp: 60000000 bossDamage: 7");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene won"));
    EXPECT_EQ(dungeon().GetStage(2)->m_Detail.m_fHpPercent, 1);

    server.visibleWindows = {"CorpsDungeonWorldWindow"};
    server.receive<SC22838>("armyGroupStageProgress: 3");  // the result is closed
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene finished", "event 564"));
    // Progress is 3 by now, but stage 2 is still selected, and the selection picks the boss.
    server.receive<SC22850>("bossHp: 1");
    EXPECT_EQ(corpsDungeonFight().m_nBossId, 2);           // he fights at an earlier stage
    server.receive<SC22838>("armyGroupStageProgress: 4");  // all are beaten
    // Stage 4 has no row, so there is no boss to find and the id becomes 0.
    dungeon().m_nSelectedStage = 4;
    server.receive<SC22850>("bossHp: 1");
    EXPECT_EQ(corpsDungeonFight().m_nBossId, 0);
}

TEST_F(CorpsReplies, TheDungeonsListsBelongToTheSelectedStage) {
    server.receive<SC22838>("armyGroupStageProgress: 1");
    // Without a selection the list has no stage to go to and is dropped; stage 1 stays empty
    // below.
    server.receive<SC22848>("rankViews { name: 'Ada' value: 3 }");  // none is selected
    dungeon().m_nSelectedStage = 2;
    server.receive<SC22848>(
        "rankViews { name: 'Ada' value: 3 } rankViews { name: 'Bea' value: 9 } rankViews { name: 'Cleo' "
        "value: 3 }");
    EXPECT_TRUE(dungeon().GetStage(1)->m_vecDamage.empty());
    ASSERT_EQ(dungeon().GetStage(2)->m_vecDamage.size(), 3u);
    EXPECT_EQ(dungeon().GetStage(2)->m_vecDamage[0].m_strRoleName, "Bea");

    // A repeated progress reply must keep both the selection and the damage list already loaded.
    server.receive<SC22838>("armyGroupStageProgress: 1");  // comes while the list is looked at
    EXPECT_EQ(dungeon().m_nSelectedStage, 2);
    EXPECT_EQ(dungeon().GetStage(2)->m_vecDamage.size(), 3u);
}
