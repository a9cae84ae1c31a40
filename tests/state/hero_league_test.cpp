/*
 * Feeds text-form messages to the league's state and checks what the managers answer afterwards.
 * The fixture first fills the tables, then starts the game, then loads a player with his bag and
 * last the league's heroes, who refer to that bag by piece id. Each test begins from this state
 * and changes it through the league manager, while some results are read from the formation and
 * spar managers, which share it. In the calls, 101 is league_formation_main, 102
 * league_formation_second and 103 a line-up in which nobody stands.
 */
#include "state/HeroLeagueDataManager.h"

#include "messages/HeroLeague.pb.h"
#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/HeroSparDataManager.h"
#include "tests/state/TestGame.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The lead (1) stands in the first two line-ups, 2 in the first, 3 and 4 in none. Two swords and a hat.
struct HeroLeague : testing::Test {
    TestGame game;
    HeroLeague() {
        // The sign-up times are compared as clock times, so the zone has to be the same on every
        // machine; tzset() makes the C library read the changed variable.
        setenv("TZ", "UTC", 1);
        tzset();
        // Gives templates 21, 22 and 23 with aptitudes 1, 2 and 3, which shows later in the order
        // of the hero list.
        for (const char* rank : {"1", "2", "3"})
            game.row("hero", {{"id", "2" + std::string(rank)}, {"aptitude", rank}, {"formationRow", rank}});
        game.row("equipment", {{"id", "100"}, {"type", "1"}, {"aptitude", "5"}, {"sort", "a"}});
        game.row("equipment", {{"id", "101"}, {"type", "1"}, {"aptitude", "8"}});
        game.row("equipment", {{"id", "102"}, {"type", "2"}, {"aptitude", "5"}, {"sort", "b"}});
        // Links roleType 1 at awakeLevel 0 to hero 21, which is how a portrait in the lobby gets
        // its hero. The skills 5;6;7 are the order that holds where a line-up has no choice of its
        // own.
        game.row("role", {{"roleType", "1"}, {"awakeLevel", "0"}, {"heroId", "21"}, {"skillId", "5;6;7"}});
        for (int i = 1; i <= 18; i++)
            game.row("arena_hero_position",
                     {{"id", std::to_string(i)}, {"position", std::to_string(i) + ",0"}});
        // The trailing spaces belong to the texts, since the lobby's time line is put together
        // from them: "Sign up " + "on " + "Sunday " + "09:05".
        const std::pair<const char*, const char*> texts[] = {
            {"176", "Monday "}, {"182", "Sunday "}, {"183", "on "}, {"496", "Sign up "}};
        for (auto [id, text] : texts)
            game.row("syslang", {{"id", id}, {"text", text}});
        // The two texts take their values in a different order: a victory has the numbers before
        // the defender, a defeat has them after him.
        game.row("syslang", {{"id", "498"}, {"text", "%s won %d:%d against %s: +%d"}});
        game.row("syslang", {{"id", "499"}, {"text", "%s lost to %s %d:%d"}});
        game.start();
        localPlayer().InitPlayerData(
            message<PB_Player>("playerId: 9 mainHero: 1 equipmentBag { equipId: 11 equipTemplateId: 100 }"
                               " equipmentBag { equipId: 12 equipTemplateId: 101 }"
                               " equipmentBag { equipId: 13 equipTemplateId: 102 }"));
        // Hero 2 wears piece 11 and spar 31 in the main line-up. Heroes 3 and 4 come without a
        // formationType and so stand nowhere. The lead has chosen skill 7 for the main line-up
        // only.
        league().updateLeaguePlayer(message<PB_LeaguePlayer>(
            "mainHeroes { formationType: league_formation_main hero { heroId: 1 heroTemplateId: 21"
            "  skillGroups { groupId: 21 cells { index: 0 skillId: 7 } } } }"
            "mainHeroes { formationType: league_formation_second hero { heroId: 1 heroTemplateId: 21 } }"
            "heroBag { formationType: league_formation_main"
            "  hero { heroId: 2 heroTemplateId: 22 equipments: 11 spars { sparId: 31 heroSparPosition: 2 } } "
            "}"
            "heroBag { hero { heroId: 3 heroTemplateId: 22 } nakedFighting: 7 }"
            "heroBag { hero { heroId: 4 heroTemplateId: 23 } }"
            "sparBag { sparId: 31 }"));
        game.takeDiary();
    }
    // Follows hero to piece, with -1 for an empty slot. The hero's data is used unchecked, so he
    // has to be known in that line-up: GetLeagueHeroData gives null for a stranger such as 5.
    int64_t worn(int64_t heroId, int slotType, int formation = 101) {
        return league().GetLeagueHeroData(heroId, formation)->GetEquipIdByType(slotType);
    }
    // Follows the opposite way, piece to hero, so that a test can see whether both sides agree
    // after a change. The map has one hero per line-up; a line-up without an entry is reported as
    // -1. The piece itself must exist.
    int64_t wearer(int64_t equipId, int formation) {
        const auto& wearers = league().getLeagueEquipById(equipId)->m_mapHero;
        auto found = wearers.find(formation);
        return found == wearers.end() ? -1 : found->second;
    }
};

}  // namespace

TEST_F(HeroLeague, APieceIsWornOnceInEachLineUp) {
    EXPECT_EQ(worn(2, 1), 11);
    league().bindEquipId_HeroLeague(1, 11, 102);  // the lead of another line-up may wear it too
    EXPECT_EQ(wearer(11, 101), 2);
    EXPECT_EQ(wearer(11, 102), 1);

    // Both ends of the old bond have to go: hero 2's slot becomes empty and the piece names the
    // lead instead.
    league().bindEquipId_HeroLeague(1, 11, 101);  // in the same one it is taken away
    EXPECT_EQ(worn(2, 1), -1);
    EXPECT_EQ(worn(1, 1), 11);
    // Piece 12 is of type 1 like 11, so it pushes 11 out of the slot in 101. The bond of 11 in 102
    // is a separate one and stays.
    league().bindEquipId_HeroLeague(1, 12, 101);  // and a slot holds one piece
    EXPECT_EQ(wearer(11, 101), -1);
    EXPECT_EQ(worn(1, 1), 12);
    EXPECT_EQ(worn(1, 1, 102), 11);

    // Piece 11 was pushed out of 101 above, so there is nothing left to release, and the call must
    // not reach over to 102.
    league().releaseEquipId_HeroLeague(11, 101);  // nobody wears it there
    league().bindEquipId_HeroLeague(1, 99, 101);  // there is no such piece
    EXPECT_EQ(worn(1, 1, 102), 11);
}

TEST_F(HeroLeague, WhatCouldBeWorn) {
    // The list is prepared by the setter and then read. Type 0 lets swords and hats through alike.
    // Piece 11 is absent for 101, where hero 2 wears it, but offered for 102. Piece 12 leads with
    // aptitude 8; 13 and 11 both have 5, and there sort "b" precedes "a".
    league().setShowData_HeroLeague(0, 101);
    EXPECT_THAT(league().getShowData_HeroLeague(), ElementsAre(12, 13));
    league().setShowData_HeroLeague(0, 102);
    EXPECT_THAT(league().getShowData_HeroLeague(), ElementsAre(12, 13, 11));

    EXPECT_TRUE(league().isHeroEquipNeedDoSomeThing_HeroLeague(2, 1, 101));  // a better sword
    // Compared with what the hero wears in that slot: 12 has aptitude 8 against 5, while 11 is the
    // worn piece itself and can't beat its own 5.
    EXPECT_TRUE(league().isHightAptitude_HeroLeague(2, 12, 101));
    EXPECT_FALSE(league().isHightAptitude_HeroLeague(2, 11, 101));
    league().bindEquipId_HeroLeague(2, 12, 101);
    PlayerChanges::note();
    EXPECT_FALSE(league().isHeroEquipNeedDoSomeThing_HeroLeague(2, 1, 101));
    // An empty slot counts as something to do as soon as a fitting piece is free, here hat 13.
    EXPECT_TRUE(league().isHeroEquipNeedDoSomeThing_HeroLeague(2, 2, 101));  // no hat at all
    EXPECT_TRUE(league().isHeroEquipNeedDoSomeThing_HeroLeague());
    EXPECT_FALSE(league().isHeroEquipNeedDoSomeThing_HeroLeague(103));  // nobody stands there
}

TEST_F(HeroLeague, HeroesMoveBetweenLineUps) {
    // Heroes with a place come first, even when it is in another line-up, as 2 does for 103. The
    // rest follow by aptitude: 4 has 3, hero 3 has 2. The lead is listed only where he stands.
    EXPECT_THAT(league().GetHerobagDefaultList_League(101), ElementsAre(1, 2, 4, 3));
    EXPECT_THAT(league().GetHerobagDefaultList_League(103), ElementsAre(2, 4, 3));
    // A move into the line-up he already stands in must neither drop him nor enter him twice.
    league().moveHeroFormation(2, 101, 101);
    EXPECT_THAT(league().GetFormationHero(101), ElementsAre(1, 2));
    league().moveHeroFormation(2, 103, 102);  // he isn't there
    EXPECT_THAT(league().GetFormationHero(103), IsEmpty());
    // These two values take him out of his line-up. He then falls behind 3, who has the same
    // template but a nakedFighting of 7.
    league().moveHeroFormation(2, -1, -2);
    EXPECT_THAT(league().GetHerobagDefaultList_League(101), ElementsAre(1, 4, 3, 2));
    EXPECT_EQ(league().GetLeagueHeroData(5, 101), nullptr);

    // The chosen skill 7 moves to the front and the others keep the role's order; 102 has no
    // choice, so the role's order stays whole.
    EXPECT_THAT(league().getPlayerSkillListOrder(101), ElementsAre(7, 5, 6));
    EXPECT_THAT(league().getPlayerSkillListOrder(102), ElementsAre(5, 6, 7));
    EXPECT_EQ(league().getMineStandPos().size(), 2u);
}

TEST_F(HeroLeague, ANewListOfHeroesLeavesNothingOfTheOldOne) {
    // Hero 2 returns with no formation, equipment or spar. Had anything been merged with the
    // earlier message, piece 11 would still be worn and spar 31 wouldn't be free.
    league().updateLeaguePlayer(
        message<PB_LeaguePlayer>("heroBag { hero { heroId: 2 heroTemplateId: 22 } } sparBag { sparId: 31 }"));
    EXPECT_EQ(wearer(11, 101), -1);
    EXPECT_THAT(formations().GetFormationList(101), IsEmpty());
    EXPECT_THAT(spars().GetLeagueSparList(101), ElementsAre(31));
}

TEST_F(HeroLeague, TheLobbyTellsOfTheStage) {
    // From Sunday, January 4th 1970, 09:05 to Monday, 21:30
    league().updateLobbyData(message<SC24402>(
        "leagueStatus: league_in_top16_match isSuspended: true leagueCircle: 3 leagueSignUpPanel {"
        " acceptable: true startTime: 291900000 endTime: 423000000 lastTop3 { armyGroupName: \"Owls\""
        " headPortrait { roleId: 5 roleType: 1 awakeLevel: 0 } } }"
        "leagueAuditionMatchPanel {"
        " matchLogs { attacker: \"Ann\" defender: \"%n\" victoryTimes: 2 lostTimes: 1 score: 4 }"
        " matchLogs { attacker: \"Ann\" defender: \"Bob\" victoryTimes: 2 lostTimes: 2 } }"));
    // A suspension outranks the status sent beside it; the next message lacks the flag, and the
    // status counts again.
    EXPECT_EQ(league().m_eStage, HeroLeagueDataManager::Suspended);
    EXPECT_EQ(league().m_strSignUpTime, "Sign up on Sunday 09:05-on Monday 21:30");
    EXPECT_EQ(league().m_vecLastTop3.at(0).m_nMainHeroId, 21);
    // A player's name goes in as plain text, so the percent sign in it survives.
    EXPECT_EQ(league().m_vecPreliminaries.at(0).m_strDescription, "Ann won 2:1 against %n: +4");
    // Only more victories than defeats make a win; 2:2 is told as lost.
    EXPECT_EQ(league().m_vecPreliminaries.at(1).m_strDescription, "Ann lost to Bob 2:2");

    league().updateLobbyData(message<SC24402>("leagueStatus: league_in_top16_match"));
    EXPECT_EQ(league().m_eStage, HeroLeagueDataManager::Top16);
    EXPECT_TRUE(league().m_bAcceptable);  // no word about it
    EXPECT_EQ(league().m_vecLastTop3.size(), 1u);
    EXPECT_FALSE(league().m_bHasLeaguePlayer);
}

TEST_F(HeroLeague, FinalistsHaveWonTheirGroups) {
    const std::string groups =
        "leagueStatus: league_in_top16_match leagueTop16MatchPanel {"
        " top4Groups { matchGroupEntries { headPortrait { roleId: 5 } }"
        "  matchGroupEntries { headPortrait { roleId: 6 } } }"
        " top4Groups { matchGroupEntries { headPortrait { roleId: 7 } } } }";
    league().updateLobbyData(message<SC24402>(
        groups +
        "leagueFinalsMatchPanel { finalsGroup { matchGroupEntries { headPortrait { roleId: 6 } } } }"));
    // The winner isn't sent but found by comparison: 6 is in the first group and among the
    // finalists, while 7 of the second group is not, which leaves -1.
    EXPECT_EQ(league().get16To4GroupData().at(0).m_llWinnerId, 6);
    EXPECT_EQ(league().get16To4GroupData().at(1).m_llWinnerId, -1);
    league().updateLobbyData(message<SC24402>(groups));  // the finalists of another cycle don't count
    EXPECT_EQ(league().get16To4GroupData().at(0).m_llWinnerId, -1);
}

TEST_F(HeroLeague, ADrawnGroupEndsTheSignUp) {
    league().updateLobbyData(message<SC24402>("leagueStatus: league_in_sign_up"));
    const std::string own = "matchGroupEntries { headPortrait { roleId: 9 } }";
    // One entry is not yet a drawn group, so the stage stays. It moves on with the second entry,
    // without any new status from the lobby.
    league().updaetParticipatorData(message<PB_LeagueParticipatorPanel>("matchGroup {" + own + "}"));
    EXPECT_EQ(league().m_eStage, HeroLeagueDataManager::SignUp);
    league().updaetParticipatorData(message<PB_LeagueParticipatorPanel>("matchGroup {" + own + own + "}"));
    EXPECT_EQ(league().m_eStage, HeroLeagueDataManager::Preliminaries);
}

TEST_F(HeroLeague, ThePlayersGroup) {
    league().updaetParticipatorData(message<PB_LeagueParticipatorPanel>(
        "leagueRank: 12 matchGroup {"
        " matchGroupEntries { headPortrait { roleId: 5 } score: 3 damageValue: 8 fighting: 1 entryNumber: 1 }"
        " matchGroupEntries { headPortrait { roleId: 6 } score: 3 damageValue: 8 fighting: 1 entryNumber: 2 }"
        " matchGroupEntries { headPortrait { roleId: 9 } score: 3 damageValue: 9 } }"
        "opponent { participatorInfo { roleId: 6 formations { formationType: league_formation_second"
        " formationFighting: 70 } } battleTimes: 2 battleRecords: [true, false, false] }"
        "matchScores { opponentRoleId: 5 victoryTimes: 1 lostTimes: 2 } matchScores { opponentRoleId: 77 }"));
    std::vector<int64_t> order;
    for (const auto& player : league().m_group.m_vecPlayer)
        order.push_back(player.m_llRoleId);
    // Score ties at 3, then damage puts 9 first although he has no fighting value. Heroes of 5 and
    // 6 are level in all of that, and the higher entryNumber goes ahead.
    EXPECT_THAT(order, ElementsAre(9, 6, 5));
    // The rank stands outside the group in the message and is given to the local player, whose id
    // is 9.
    EXPECT_EQ(league().m_group.GetDataById(9)->m_nLeagueRank, 12);
    EXPECT_EQ(league().m_llOpponentId, 6);
    EXPECT_EQ(league().m_group.GetDataById(6)->m_mapFormation.at(102).m_llFighting, 70);
    // battleTimes says how many records count: two were fought, so the third value is dropped.
    EXPECT_THAT(league().m_group.GetDataById(6)->m_vecBattleRecord, ElementsAre(true, false));
    // Role 77 isn't in the group, so his score leaves no trace.
    EXPECT_THAT(league().m_vecOpponentMet, ElementsAre(5));
    EXPECT_EQ(league().m_group.GetDataById(5)->m_eResult, GroupData::Lost);
}
