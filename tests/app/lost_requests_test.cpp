// What the player meets when the network fails him.
#include "messages/Equipment.pb.h"
#include "messages/Session.pb.h"
#include "messages/TeamBoss.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventIds.h"
#include "systems/NetSystem.h"
#include "systems/Requests.h"
#include "tests/app/Game.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

class LostRequests : public Game {
protected:
    void play() {
        startIn(Procedure::Lobby);
        EventSystem::m_pMySelf->PushEvent(EventId::kVersionUpdated, "0");
        localPlayer().SetPlayerId(7);
        VariableSystem::m_pMySelf->SetVariable(SettingKey::kIsLogined, true);
        VariableSystem::m_pMySelf->SetVariable(SettingKey::kGameServerUrl, server.url("/ql_game_server/r"));
        listen();
    }
    void lose(const std::string& opcode, int times) {
        server.order("fault?kind=status&value=500&target=" + opcode + "&times=" + std::to_string(times));
    }
    int& failures() { return NetSystem::m_pMySelf->m_nHttpFailCount; }
    int arrived(const std::string& opcode) {
        int count = 0;
        for (const std::string& line : server.log())
            count += line.find(" " + opcode + " ") != std::string::npos;
        return count;
    }
};

TEST_F(LostRequests, AreSentAgainByThemselvesThenAsThePlayerSays) {
    play();
    lose("21601", 7);
    send(CS21601());
    ASSERT_TRUE(until([&] { return failures() == 1; }));
    EXPECT_EQ(events().back(), "112");
    int waited = 0;
    while (NetSystem::m_pMySelf->GetLastHttpPacketId() != 0 && waited < 100) {
        frames();
        ++waited;
    }
    EXPECT_EQ(waited, 30);  // a second

    ASSERT_TRUE(until([&] { return !questions.empty(); }));
    EXPECT_EQ(failures(), 6);
    EXPECT_EQ(arrived("21601"), 6);
    frames(100);
    EXPECT_THAT(questions, ElementsAre("connection lost"));
    EXPECT_EQ(arrived("21601"), 0);

    yes();
    ASSERT_TRUE(until([&] { return failures() == 1; }));
    ASSERT_TRUE(until([&] { return failures() == 0; }));  // the server is back
    EXPECT_EQ(arrived("21601"), 2);
    EXPECT_EQ(questions.size(), 1u);
}

// The game stands still while the player is elsewhere, the server does not.
TEST_F(LostRequests, ThePlayerIsAwayDuringARequest) {
    play();
    auto sendAndLeave = [&] {
        server.order("fault?kind=held&target=21601");
        send(CS21601());
        ASSERT_TRUE(until([&] { return arrived("21601") == 1; }));
        events().clear();
        app->applicationPaused();
        app->applicationDidEnterBackground();
    };
    auto comeBack = [&] {
        frames(10);
        EXPECT_THAT(events(), Not(Contains("113")));
        app->applicationWillEnterForeground();
        app->applicationResumed();
        ASSERT_TRUE(until([&] { return testing::Value(events(), Contains("113")); }));
    };
    sendAndLeave();
    server.order("answer");
    comeBack();
    EXPECT_EQ(failures(), 0);

    // The connection has not outlived it.
    sendAndLeave();
    const int httpPort = server.httpPort(), pushPort = server.pushPort();
    server.stop();
    server.start(httpPort, pushPort);
    comeBack();
    EXPECT_EQ(arrived("21601"), 1);  // by itself
    EXPECT_THAT(questions, testing::IsEmpty());
}

TEST_F(LostRequests, GivenUpLeadToTheLogin) {
    play();
    failures() = 5;
    lose("21601", 1);
    send(CS21601());
    ASSERT_TRUE(until([&] { return !questions.empty(); }));
    // What a battle and its way back have left behind goes with the session.
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    settings.SetVariable(SettingKey::kWorldBossToLobby, true);
    settings.SetVariable(SettingKey::kArenaLeft, true);
    settings.SetVariable(SettingKey::kTrialGroup, 3);
    events().clear();
    no();
    EXPECT_THAT(events(), Contains("113"));
    frames(2);
    EXPECT_EQ(GetRunningProcedure(), Procedure::Login);
    frames(100);
    EXPECT_EQ(arrived("21601"), 1);
    for (const SettingKey::Setting& mark :
         {SettingKey::kIsLogined, SettingKey::kWorldBossToLobby, SettingKey::kArenaLeft})
        EXPECT_FALSE(settings.GetVariable(mark)) << mark.section;
    int trialGroup = 0;
    settings.GetVariable(SettingKey::kTrialGroup, trialGroup);
    EXPECT_EQ(trialGroup, -1);
}

// The login that should have followed his session has been refused, and the phone's side doesn't lead him to
// the login screen. What he asks for next isn't sent, but has the game log in once more.
TEST_F(LostRequests, NobodyIsLeftWithoutASession) {
    play();
    phone->answers = false;
    server.order("fault?kind=refuse&target=11001");
    app->AutoLogin();
    ASSERT_TRUE(until([&] { return testing::Value(phone->heard, Contains("logoutAllPlatform")); }));
    EXPECT_EQ(arrived("11001"), 1);
    sendQuietly(CS22207());  // a battle goes on by itself
    frames(10);
    EXPECT_FALSE(isReplyAwaited());
    bool hasHeard = false;
    send(CS21601());
    whenAnswered([&](bool) { hasHeard = true; });
    ASSERT_TRUE(
        until([&] { return VariableSystem::m_pMySelf->GetVariable(SettingKey::kConnectGameServer); }));
    EXPECT_EQ(arrived("21601"), 0);
    EXPECT_FALSE(hasHeard);  // the login's answer isn't his
}

// The back key is at hand at any time. So is the phone's own button for logging out.
TEST_F(LostRequests, TheQuestionOutlivesAnother) {
    play();
    failures() = 5;
    lose("21601", 1);
    send(CS21601());
    ASSERT_TRUE(until([&] { return !questions.empty(); }));
    for (int i = 0; i < 2; ++i) {
        Platform::get().onGameQuit(true);
        frames();
    }
    EXPECT_THAT(questions, ElementsAre("connection lost", "leave?", "leave?"));
    const MessageBoxAction stay = no;  // another question takes its place
    stay();
    EXPECT_EQ(questions.back(), "connection lost");

    Platform::get().logout();
    frames(2);
    EXPECT_EQ(GetRunningProcedure(), Procedure::Login);
    events().clear();
    yes();
    EXPECT_THAT(events(), Not(Contains("112")));  // nothing is left to wait for
}

TEST_F(LostRequests, SomeAreResentUnseenAndSomeNotAtAll) {
    play();
    struct Case {
        const char* opcode;
        void (*send)();
        int arrivals;
    } cases[] = {
        {"21003", [] { sendQuietly(CS21003()); }, 1},  // the next heartbeat comes anyhow
        // A battle's report. It stands last: the server does not know this player, so its reply has the game
        // log in by itself, and the replies to that clear the count of failures.
        {"22207", [] { sendQuietly(CS22207()); }, 2},
    };
    for (const Case& each : cases) {
        events().clear();
        lose(each.opcode, 1);
        each.send();
        ASSERT_TRUE(until([&] { return failures() == 1; }));
        EXPECT_THAT(events(), Not(Contains("112")));
        int arrivals = 0;
        ASSERT_TRUE(until([&] { return (arrivals += arrived(each.opcode)) >= each.arrivals; }));
        for (int i = 0; i < 60; ++i) {
            frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(3));
        }
        EXPECT_EQ(arrivals + arrived(each.opcode), each.arrivals);
        failures() = 0;
    }
}

}  // namespace
