/*
 * Leads a player through login, role creation, errors, heartbeats and purchases, and checks the
 * active procedure, the settings and the diary after each reply. Errors depend on the procedure
 * the player is in and on the request they answer, so both are set before the reply comes. Reading
 * server.diary leaves the entries in place, while takeDiary() empties them; tests with several
 * checks on one reply rely on that difference.
 */
#include "PBLoginMessage_1.pb.h"
#include "engine/Clock.h"
#include "messages/Errors.pb.h"
#include "messages/Session.pb.h"
#include "state/ActivityOpenTimeDataManager.h"
#include "state/StateManagers.h"
#include "systems/Requests.h"
#include "systems/ServerList.h"
#include "systems/SettingKeys.h"
#include "tests/handlers/TestServer.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct SessionReplies : testing::Test {
    TestServer server;
    SessionReplies() { server.start(); }
    bool isSet(const VariableSystem::Setting& setting) {
        return VariableSystem::m_pMySelf->GetVariable(setting);
    }
};

}  // namespace

TEST_F(SessionReplies, LeadFromTheLoginIntoTheGame) {
    server.receive<SC11002>("accountId: 12 sessionId: 's1' platformAccountId: 'p'");
    EXPECT_EQ(localPlayer().GetPlayerAccountId(), 12);
    EXPECT_TRUE(isSet(SettingKey::kIsLogined));
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "logged in"));

    server.receive<SC21002>("player { playerId: 1012 name: 'Ada' roleProperties { type: level value: 3 } }");
    EXPECT_EQ(localPlayer().GetPlayerId(), 1012);
    EXPECT_EQ(localPlayer().GetPlayerSessionId(), "s1");
    EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);
    // This looks without emptying, so that the next line can still take the same entries and check
    // the last one.
    EXPECT_THAT(server.diary, Contains("all windows hidden"));
    EXPECT_EQ(server.takeDiary().back(), "in the game");
}

TEST_F(SessionReplies, WhoHasNoRoleCreatesOne) {
    server.receive<SC21002>();
    EXPECT_EQ(GetActiveProcedure(), Procedure::CreatePlayer);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "all windows hidden"));

    server.receive<SC21008>("randomName: 'Bo'");
    EXPECT_EQ(localPlayer().GetPlayerName(), "Bo");
    server.takeDiary();
    // With the creation running, the same empty reply no longer hides the windows, so the name he
    // was given is not disturbed.
    SetRunningProcedure(Procedure::CreatePlayer);
    server.receive<SC21002>();  // his session has ended meanwhile: he goes on choosing
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113"));
    SetRunningProcedure(Procedure::None);
    server.receive<SC21010>();  // refused: the window stays
    EXPECT_EQ(GetActiveProcedure(), Procedure::CreatePlayer);
    server.receive<SC21010>("player { playerId: 5 name: 'Bo' }");
    EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);
    EXPECT_EQ(server.takeDiary().back(), "in the game");
}

TEST_F(SessionReplies, ADamagedEntryIsNoMissingRole) {
    std::string bytes = message<SC21002>("player { playerId: 5 }").SerializeAsString();
    // Without its last byte the nested player is shorter than its length says and cannot be
    // parsed. Taken for an empty reply, it would lead to CreatePlayer; the procedure has to stay
    // where it was.
    server.receive(21002, bytes.substr(0, bytes.size() - 1));
    EXPECT_EQ(GetActiveProcedure(), Procedure::Logo);
}

TEST_F(SessionReplies, ErrorsOfferWhatHelps) {
    // Code 2 offers a new login once confirmed, except at the login itself. Code 5 logs in without
    // asking, and the unknown 99 is a plain question. A null in the last column means that no
    // answer is tested.
    struct {
        int code;
        Procedure procedure;
        const char* said;
        const char* confirmed;
    } cases[] = {
        {1, Procedure::Lobby, "question no", nullptr},
        {2, Procedure::Lobby, "question no", "logs in again"},
        {2, Procedure::Login, "question no", nullptr},
        {4, Procedure::Lobby, "tip no", nullptr},
        {5, Procedure::Lobby, "logs in again", nullptr},
        {99, Procedure::Lobby, "question no", nullptr},
    };
    for (const auto& error : cases) {
        SetActiveProcedure(error.procedure);
        server.receive<SC20000>("errorMsg: 'no' errorCode: " + std::to_string(error.code));
        EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", error.said)) << error.code;
        if (!error.confirmed) continue;
        server.confirm();
        EXPECT_THAT(server.takeDiary(), ElementsAre(error.confirmed));
    }
    SetActiveProcedure(Procedure::Journey);
    server.receive<SC20000>("errorMsg: 'no' errorCode: 6");
    server.confirm();
    EXPECT_EQ(GetActiveProcedure(), Procedure::Lobby);

    SetActiveProcedure(Procedure::Login);
    server.receive<SC20000>("errorMsg: 'no' errorCode: 5");
    EXPECT_TRUE(isSet(SettingKey::kIsAutoLogined));
    EXPECT_FALSE(isSet(SettingKey::kIsLogined));
}

// What the game asks for by itself is refused in silence, as it may be asked every few seconds.
TEST_F(SessionReplies, OfPollsOnlyTheHeartbeatTellsWhyItWasRefused) {
    // The poll is sent first, so that lastRequest() is the one the error answers. What sending it
    // wrote is thrown away before the refusal arrives.
    const auto refuse = [this](const google::protobuf::Message& request, const std::string& code) {
        poll(request);
        // This has to keep its name: a temporary would be gone at the end of the line, before the
        // error is received.
        const AnswerTo answered(lastRequest());
        server.takeDiary();
        server.receive<SC20000>("errorMsg: 'no' errorCode: " + code);
        return server.takeDiary();
    };
    EXPECT_THAT(refuse(CS21003(), "1"), Contains("question no"));
    EXPECT_THAT(refuse(CS21003(), "4"), Contains("tip no"));
    // The other poll keeps quiet about code 1, but code 5 still leads to a new login.
    EXPECT_THAT(refuse(CS21029(), "1"), Not(Contains("question no")));
    EXPECT_THAT(refuse(CS21029(), "5"), Contains("logs in again"));
}

TEST_F(SessionReplies, HeartbeatsSpreadRedDots) {
    HeartUpdateTag& tag = localPlayer().getHeartUpdateTag();
    server.receive<SC21004>(
        "hasUnReadMail: true hasDailyMissionReward: true trial_2: true opeSpeActs: 3"
        " changedProperties { type: gold value: 5 }");
    EXPECT_TRUE(tag.hasDayMissions && tag.hasShiLian && tag.trial2 && tag.specialActivity3);
    EXPECT_EQ(localPlayer().GetPlayerGold(), 5);
    EXPECT_THAT(server.diary, Contains("event 83 1 0"));
    EXPECT_THAT(server.diary, Not(Contains("event 113")));  // nobody waits for it
    server.takeDiary();

    // Flags this reply leaves out are cleared, except for the daily missions.
    server.receive<SC21004>("reqType: 1");
    EXPECT_TRUE(tag.hasDayMissions);  // the server says nothing of it
    EXPECT_FALSE(tag.hasShiLian || tag.specialActivity3);
    EXPECT_THAT(server.diary, Contains("event 85"));
    EXPECT_THAT(server.diary, Contains("event 113"));
}

TEST_F(SessionReplies, TheLeagueIsAnnouncedWhileTheServerSpeaksOfIt) {
    ActivityOpenTimeDataManager& activities = openingHours();
    auto isAnnounced = [&](int id) { return activities.getActivityOpenTimeDataById(id) != nullptr; };
    // The slot is in milliseconds and is kept in seconds, so 9000 ends at 9. No slot for the match
    // is sent, hence none is announced.
    const char* signUp =
        "isLeagueOpenAndNormal: true leagueSignUpTimeStampSlot { openTime: 5000 closeTime: 9000 }";
    server.receive<SC21004>(signUp);
    EXPECT_EQ(activities.getActivityOpenTimeDataById(ActivityId::LeagueSignUp)->m_llEnd, 9);
    EXPECT_FALSE(isAnnounced(ActivityId::LeagueMatch));
    // A heartbeat without the slot takes the announcement back, but leagueOpenAndNormal keeps its
    // last value.
    server.receive<SC21004>();
    EXPECT_FALSE(isAnnounced(ActivityId::LeagueSignUp));
    EXPECT_TRUE(localPlayer().getHeartUpdateTag().leagueOpenAndNormal);
}

TEST_F(SessionReplies, ShopsOpenOnTimeAlsoOnTheDayWhenClocksChange) {
    const char* before = getenv("TZ");
    // The value is copied because setenv may make the pointer from getenv invalid.
    const std::string zone = before ? before : "";
    // Central European time, with summer time from the last Sunday in March to the last in
    // October. The C library takes the new zone over at tzset().
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const int64_t midnight = 1774738800;  // 29 March 2026; at two o'clock it is three
    engine::Clock::setScripted((midnight + 60) * 1000000);
    // The times are hours and minutes: 130 is 1:30, which is 90 minutes after midnight. 930 is
    // 9:30 or 570 minutes on the clock, but the hour skipped at two leaves 510 real ones.
    openingHours().LoadPlayer(
        message<PB_Player>("logicParam { shopConifgs { startTime: 130 endTime: 930 } }"));
    const ActivityOpenTime* shop = openingHours().getActivityOpenTimeDataById(ActivityId::Shop);
    EXPECT_EQ(shop->m_llStart - midnight, 90 * 60);
    EXPECT_EQ(shop->m_llEnd - midnight, 510 * 60);
    // Clock and zone belong to the whole process and must be put back. The checks above use
    // EXPECT, so a failed one does not skip this.
    engine::Clock::setReal();
    before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST_F(SessionReplies, PurchasesTellWhatTheyBrought) {
    // The reply tells the new total, so the shown gain is the difference: 80 - 20 = 60.
    localPlayer().SetPlayerEnergy(20);
    server.receive<SC21016>("energyBuyTimes: 2 changedProperties { type: energy value: 80 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 1", "rewards 12|0|60", "event 306"));
    EXPECT_EQ(localPlayer().GetPlayerEnergyBuyTimes(), 2);

    server.receive<SC21022>(
        "buyGoldCount: 1 maxBuyGoldCount: 5 buyGoldConsume: 10 goldAmount: 900 gainGoldAmount: 1800"
        " changedProperties { type: gold value: 2000 }");
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 1", "event 329 1 5 10 900 1800", "event 332", "event 255"));

    // The reply does carry a reward, but with a refused code the message is shown alone.
    server.receive<SC21032>("responseState: code_not_exist errorMsg: 'No such code' rewards { type: gold }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip No such code"));
}
