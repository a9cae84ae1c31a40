/*
 * Follows the local player from property updates and heartbeats to a change of player and logout.
 * Most tests send properties as text messages and then read either the player's getters or the
 * diary, which holds the events and requests since it was last taken. The fixture starts the game
 * without loading a player, so a test that needs one calls InitPlayerData itself. The last test
 * stands apart and grades device models through application services of its own.
 */
#include "messages/Session.pb.h"
#include "records/WantedMissions.pb.h"
#include "state/ChatManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/WantedMissionManager.h"
#include "systems/DeviceGrade.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "tables/ItemTables.h"
#include "tests/state/TestGame.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct LocalPlayer : testing::Test {
    TestGame game;
    LocalPlayerDataManager* player;
    LocalPlayer() {
        game.row("special_activity_hero_suit", {{"id", "1"}});
        // Trial group 4 with its stage is needed by the test that changes players, which looks for
        // a mark of that group.
        game.row("journey_single", {{"id", "401"}});
        game.row("journey_group_trial", {{"id", "4"}, {"stageId", "401"}});
        game.start();
        player = LocalPlayerDataManager::m_pMySelf;
    }
    // Takes the same road as a property message from the server: the text becomes an SC21004, and
    // its whole list is applied in one call.
    void update(const std::string& properties) {
        player->UpdatePlayerProperty(message<SC21004>(properties).changedproperties());
    }
};

}  // namespace

TEST_F(LocalPlayer, KeepsLargeAmountsWhole) {
    update(
        "changedProperties { type: gold value: 5000000000 } changedProperties { type: exp value: 3000000000 }"
        " changedProperties { type: research_coin value: 7 }");
    // Gold exceeds 32 bits altogether, and 3000000000 exceeds the signed limit of 2147483647, so a
    // narrower type on the way would show.
    EXPECT_EQ(player->GetPlayerGold(), 5000000000);
    EXPECT_EQ(player->GetPlayerExp(), 3000000000);
    // Three properties in one message cause one event, not three.
    EXPECT_THAT(game.takeDiary(), ElementsAre("event 1"));
    // An empty property must not be read as a value of zero for some type.
    player->UpdatePlayerProperty(PB_RoleProperty());  // left out of a message
    EXPECT_EQ(player->GetPlayerExp(), 3000000000);
}

TEST_F(LocalPlayer, APollThatIsAnsweredLateDoesNotUndoWhatHeHasBoughtMeanwhile) {
    // Polls and sends carry the same message here, so only the function used tells the two kinds
    // apart. The number of the request is needed to answer it later.
    const auto ask = [](void (*word)(const google::protobuf::Message&)) {
        word(CS21003());
        return lastRequest();
    };
    const auto answer = [this](long long request, const std::string& properties) {
        // Lives until the end of the lambda, so the update happens while it is known which request
        // is being answered.
        const AnswerTo answered(request);
        update(properties);
    };
    const long long news = ask(poll), first = ask(send), second = ask(send), laterNews = ask(poll);
    // The second purchase is answered before the poll that was sent ahead of it. The poll's energy
    // of 48 is then out of date and ignored, but its gold is taken, since no later answer has
    // touched gold: the age is judged for each property.
    answer(second, "changedProperties { type: energy value: 108 }");
    answer(news, "changedProperties { type: energy value: 48 } changedProperties { type: gold value: 7 }");
    EXPECT_EQ(player->GetPlayerEnergy(), 108);
    EXPECT_EQ(player->GetPlayerGold(), 7);
    // This poll was sent after both purchases, so it knows of them and may set the energy.
    answer(laterNews, "changedProperties { type: energy value: 109 }");
    EXPECT_EQ(player->GetPlayerEnergy(), 109);
    answer(first, "changedProperties { type: energy value: 50 }");  // he has asked for that himself
    EXPECT_EQ(player->GetPlayerEnergy(), 50);
}

TEST_F(LocalPlayer, ALevelThatWasReachedWaitsToBeCelebrated) {
    update("changedProperties { type: level value: 5 } changedProperties { type: max_energy value: 60 }");
    EXPECT_FALSE(player->needLevelUpShow());  // he has come with it

    // The same level once more is no rise.
    update("changedProperties { type: level value: 5 }");
    EXPECT_FALSE(player->needLevelUpShow());

    // Two rises before the celebration become one: the old values stay those of the first, 5 and
    // 60, and the new ones are those of the last, 8 and 66.
    update("changedProperties { type: level value: 6 } changedProperties { type: max_energy value: 62 }");
    update("changedProperties { type: level value: 8 } changedProperties { type: max_energy value: 66 }");
    const auto& info = player->getPlayerLevelUpInfo();
    EXPECT_TRUE(player->needLevelUpShow());
    EXPECT_THAT((std::vector<int64_t>{info.m_nOldLevel, info.m_nNewLevel, info.m_llOldMaxEnergy,
                                      info.m_llNewMaxEnergy}),
                ElementsAre(5, 8, 60, 66));
    // Cleaning is what ends the wait; reading the information leaves it in place.
    player->cleanPlayerLevelUpInfo();
    EXPECT_FALSE(player->needLevelUpShow());
}

TEST_F(LocalPlayer, PowerIsShownInTheLobbyUnlessAShowHoldsItBack) {
    update("changedProperties { type: fighting value: 100 }");
    update("changedProperties { type: fighting value: 120 }");
    // Outside the lobby a gain of 20 is only reported as an event.
    EXPECT_THAT(game.takeDiary(), ElementsAre("event 1", "event 1"));

    SetActiveProcedure(Procedure::Lobby);
    update("changedProperties { type: fighting value: 150 }");
    // The difference is taken from the last known power, 150 - 120, and is shown before the event
    // goes out.
    EXPECT_THAT(game.takeDiary(), ElementsAre("power 30", "event 1"));

    VariableSystem::m_pMySelf->SetVariable(SettingKey::kHoldBackPower, true);
    update("changedProperties { type: fighting value: 170 }");
    // While it is held back, even the event is missing. The later call brings both, with the gain
    // of 20 from 150 to 170.
    EXPECT_THAT(game.takeDiary(), IsEmpty());
    player->showPowerDiffDelayShow();
    EXPECT_THAT(game.takeDiary(), ElementsAre("power 20", "event 1"));
}

TEST_F(LocalPlayer, TheHeartbeatComesEveryMinuteAndWhenEnergyIsDue) {
    // Both marks are set from the start, so the silence of the first minute can only come from the
    // absent player data.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kIsLogined, true);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kConnectGameServer, true);
    // Ticks are counted in frames, so a minute depends on the frame rate.
    const int minute = TimeSystem::GetFPS() * 60;
    for (int i = 0; i < minute; i++)
        player->Tick();
    EXPECT_THAT(game.takeDiary(), IsEmpty());  // he isn't in the game yet

    player->InitPlayerData(message<PB_Player>("playerId: 7"));  // full of energy: nothing is counted down
    game.takeDiary();
    // One tick short of a minute nothing may be sent; the next tick sends both requests. The
    // minute spent before the player was loaded has not been counted.
    for (int i = 0; i < minute - 1; i++)
        player->Tick();
    EXPECT_THAT(game.takeDiary(), IsEmpty());
    player->Tick();
    EXPECT_THAT(game.takeDiary(), ElementsAre("CS21025", "CS21003 reqType: 0"));

    // With no time left the energy is due, and the heartbeat comes on the tenth tick rather than
    // after a minute. The eleventh adds nothing, as the time has become -1 and no longer counts as
    // due.
    update("changedProperties { type: energy_remain_refresh_time value: 0 }");
    game.takeDiary();
    for (int i = 0; i < 9; i++)
        player->Tick();
    EXPECT_THAT(game.takeDiary(), IsEmpty());
    player->Tick();
    player->Tick();
    EXPECT_THAT(game.takeDiary(), ElementsAre("CS21025", "CS21003 reqType: 0"));
    EXPECT_EQ(player->GetPlayerEnergyLeftRefreshTime(), -1);

    // Who has all of it waits for none, until he spends some.
    update(
        "changedProperties { type: max_energy value: 60 } changedProperties { type: energy value: 60 }"
        " changedProperties { type: energy_remain_refresh_time value: 0 }");
    game.takeDiary();
    for (int i = 0; i < 20; i++)
        player->Tick();
    EXPECT_THAT(game.takeDiary(), IsEmpty());
    // Spending makes the waiting refresh count again, and ten ticks are enough for the request.
    update("changedProperties { type: energy value: 50 }");
    game.takeDiary();
    for (int i = 0; i < 10; i++)
        player->Tick();
    EXPECT_THAT(game.takeDiary(), ElementsAre("CS21025", "CS21003 reqType: 0"));
}

TEST_F(LocalPlayer, BringsOffersWithHim) {
    player->InitPlayerData(
        message<PB_Player>("playerId: 7 hasFreeSparChargeTimes: true sparChargeCost: 30"
                           " logicParam { heroSuitEntries { id: 1 rewardStatus: 1 } vpGiftBuyRecords: 2 }"));
    // A free charge is what raises the tip here.
    EXPECT_TRUE(spars().IsHaveTip());
    EXPECT_EQ(spars().m_Charge.m_nCost, 30);
    EXPECT_EQ(suites().GetSuites().size(), 1u);
}

TEST_F(LocalPlayer, SeesNothingOfWhoPlayedBefore) {
    // Set before any player data, because the session has to outlast the change of player below
    // and end only with the logout.
    player->SetPlayerSessionId("session");
    player->InitPlayerData(message<PB_Player>(
        "playerId: 7 name: 'Ada' armyGroupName: 'Tides' wantedMissionTimes: 3 itemBag { templateId: 5 "
        "amount: 9 }"
        " roleProperties { type: gold value: 50 } functionSwitchers { functionId: 4 switcher: true }"
        " logicParam { advertPics: 'a.png' }"
        " journeyHistory { groupStatus { openData { journeyGroupId: 4 open: 1 } } }"));
    // Trial groups are opened by a mark in memory named after the group's id, here 4. Such a mark
    // lies outside the player's own data and has to be cleared as well.
    auto isTrialOpen = [] {
        return VariableSystem::m_pMySelf->GetVariable(VariableSystem::ConfigType::Memory, "jourTrial4",
                                                      "jourTrial4");
    };
    EXPECT_TRUE(isTrialOpen());
    wantedMissions().InitPanelData(message<PB_WantedPanel>("missionPanel { journeyId: 1 }"));
    // Set by hand, as the player's message doesn't bring it.
    player->getHeartUpdateTag().hasWorldBoss = true;
    EXPECT_EQ(player->GetPlayerName(), "Ada");
    // Loading the player also makes the lobby the active procedure.
    EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);

    // This message has only an id and a name. Whatever it leaves out has to fall back to empty or
    // zero, in the player as in the bag, the missions and the heartbeat marks; otherwise Ada's
    // values would show under Bo's name.
    player->InitPlayerData(message<PB_Player>("playerId: 8 name: 'Bo'"));
    EXPECT_EQ(player->GetPlayerId_String(), "8");
    EXPECT_EQ(player->GetPlayerName(), "Bo");
    EXPECT_EQ(player->getArmyName(), "");
    EXPECT_FALSE(isTrialOpen());
    EXPECT_EQ(player->GetPlayerGold(), 0);
    EXPECT_EQ(player->GetFuncLimit(4), 0);
    EXPECT_THAT(player->getAdvertPics(), IsEmpty());
    EXPECT_FALSE(player->getHeartUpdateTag().hasWorldBoss);
    EXPECT_EQ(items().GetItemAmount(5), 0);
    EXPECT_EQ(wantedMissions().getRemainTimes(), 0);
    EXPECT_THAT(wantedMissions().getMissions(), IsEmpty());
    EXPECT_EQ(player->GetPlayerSessionId(), "session");

    // Unlike new player data, the logout takes the session with it.
    player->Logout();
    EXPECT_EQ(player->GetPlayerSessionId(), "");
    EXPECT_EQ(player->GetPlayerId(), 0);
}

TEST_F(LocalPlayer, WelfareDotsNeedTheirFunctions) {
    // The mark alone lights no dot: this fixture has no row for any function.
    player->getHeartUpdateTag().hasOnlineReward = true;
    EXPECT_FALSE(player->getHeartUpdateTag().getHasWelfreard());  // the table knows no function
}

TEST(DeviceGrade, ReadsWholeModelNumbers) {
    struct : AppServices {
    } application;
    // The grade is worked out from the model that these services report, so the loop below only
    // has to change that field.
    AppServices::set(&application);
    // The pairs sit at the borders. Reading one digit would turn iPhone14 into iPhone1 and iPad11
    // into iPad1, both of a low grade. iPad3,3 and iPad3,4 differ only behind the comma. Android
    // gets 0 with or without numbers, while a model without a number, or none at all, gets 3.
    const std::pair<const char*, int> grades[] = {
        {"iPhone5,2", 1}, {"iPhone6,1", 3},  {"iPhone14,5", 3}, {"iPod5,1", 1},
        {"iPad2,7", 1},   {"iPad3,3", 1},    {"iPad3,4", 3},    {"iPad11,1", 3},
        {"Android", 0},   {"Android1,1", 0}, {"iPhone", 3},     {"", 3},
    };
    for (auto [model, grade] : grades) {
        application.m_strDeviceModel = model;
        EXPECT_EQ(UtilityHelpFunction::getOptimizeGrade(), grade) << model;
    }
    // The services are a local object, so the pointer to them must not outlive this test.
    AppServices::set(nullptr);
}
