// The network system against a real server: what requests, pushes and players go through on a phone.
#include "systems/NetSystem.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "PBLoginMessage_1.pb.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "messages/Chat.pb.h"
#include "messages/Errors.pb.h"
#include "messages/Session.pb.h"
#include "messages/SignIn.pb.h"
#include "systems/EventIds.h"
#include "systems/LoggerSystem.h"
#include "systems/NetPacketFactory.h"
#include "systems/SettingKeys.h"
#include "tests/StandIn.h"
#include "tests/TestPaths.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The handlers are plain functions given as template arguments and carry no state, so what they
// hear and the session are globals, which the fixture empties before a test.
std::vector<std::string> heard;  // what reached the handlers, in order
std::string session;             // from the last login reply

template <class Reply>
void onReply(const Reply&) {
    heard.push_back(std::to_string(Reply::PB_PackType));
}
// The number is that of the reply that was awaited: a request for 21004 that gets a 20000 leaves
// "20000" and then "instead of 21004".
template <int opcode>
void onException() {
    heard.push_back("instead of " + std::to_string(opcode));
}
void onLogin(const SC11002& reply) {
    session = reply.sessionid();
    heard.push_back("11002");
}

// 21028, the reply to the logout notice, has no handler here, so it never shows up in heard.
const PacketFactoryTable kReplies = {
    handledBy<onLogin, onException<11002>>,          handledBy<onReply<SC20000>>,
    handledBy<onReply<SC21002>, onException<21002>>, handledBy<onReply<SC21004>, onException<21004>>,
    handledBy<onReply<SC21008>, onException<21008>>, handledBy<onReply<SC23202>>,
};

// The session is read at each call, so a test that changes the global changes what later requests
// carry.
struct Player : INetPlayer {
    std::string GetPlayerSessionId() override { return session; }
    long long GetPlayerRoleId() override { return role; }
    long long GetPlayerAccountId() override { return 7; }
    long long role = 0;
};

// Wants everything again but the logout notice.
struct Procedure : INetLossHandler {
    // Reading the opcode takes it off the node, so the node goes through RecoverMemNode before the
    // answer is given; a resend needs it whole.
    bool IsNeedResend(vestra_win::MemNode* request) override {
        unsigned int opcode = 0;
        request->pop(reinterpret_cast<char*>(&opcode), sizeof opcode);
        NetSystem::m_pMySelf->RecoverMemNode(request);
        return opcode != CS21027::PB_PackType;
    }
    void OnNetNonConnectedEventHandler() override { ++losses; }
    int losses = 0;
};

class Network : public testing::Test {
protected:
    Network() {
        // A folder named after the test, and emptied first, keeps settings from an earlier run out
        // of this one.
        const std::string folder = std::string(testpaths::kOutput) + "/net-" +
                                   testing::UnitTest::GetInstance()->current_test_info()->name();
        engine::Files::removeTree(folder);
        engine::Files::makeFolder(folder);
        engine::Files::get().setWritablePath(folder);
        heard.clear();
        session.clear();
        variables.Init();
        logger.Init();
        events.Init();
        EXPECT_TRUE(net.Init());
        net.SetPlayer(&player);
        net.SetLossHandler(&procedure);
        PacketFactoryManager::m_pMySelf->AddFactoryTable(kReplies);
        // Factories from a table cannot be looked up before this event, so it has to follow
        // AddFactoryTable.
        events.PushEvent(EventId::kVersionUpdated, "0");
        useServer();
    }
    ~Network() override {
        net.Destroy();
        events.Destroy();
        variables.Destroy();
    }

    void useServer() {
        variables.SetVariable(SettingKey::kLoginServerUrl, server.url("/ql_login_server/r"));
        variables.SetVariable(SettingKey::kGameServerUrl, server.url("/ql_game_server/r"));
    }

    // Ticks until it is so; false when it is not after ten seconds.
    bool until(const std::function<bool()>& isSo) {
        // The condition is looked at before the tick, so what already holds costs no tick. With a
        // millisecond's pause each, 10000 rounds last at least ten seconds.
        for (int i = 0; i < 10000; ++i) {
            if (isSo()) return true;
            net.Tick();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    bool untilHeard(size_t count) {
        return until([=] { return heard.size() >= count; });
    }

    // The session must be empty beforehand, or the wait would end at once with the old one. A
    // failed ASSERT leaves only this helper, not the test that called it.
    void logIn(const std::string& account) {
        variables.SetVariable(SettingKey::kIsLogined, false);
        CS11001 login;
        login.set_platformaccountid(account);
        net.SendHTTPPacket(11001, 11002, login);
        ASSERT_TRUE(until([] { return !session.empty(); }));
        variables.SetVariable(SettingKey::kIsLogined, true);
        heard.clear();
        // log() hands out a line once, so this call keeps the login out of what the test sees
        // later.
        server.log();
    }
    // The notice goes first, while the session is still known: the server must see whose logout it
    // is.
    void logOut() {
        net.SendHTTPPacket(21027, 21028, CS21027());
        net.EndSession();
        variables.SetVariable(SettingKey::kIsLogined, false);
        session.clear();
    }
    // The lambda counts down its own copy: with 100 it says no from 99 down to 0, which makes 100
    // ticks, and yes at -1. The number has to stay below 10000, the rounds that until grants.
    void tick(int times) {
        EXPECT_TRUE(until([times]() mutable { return --times < 0; }));
    }
    // What the server receives, as soon as it is that much.
    std::vector<std::string> arrivals(size_t count) {
        // The result of until is not checked: after a timeout the caller gets too few lines and
        // its matcher fails. More lines than count may come back as well.
        std::vector<std::string> arrived;
        until([&] {
            for (const std::string& line : server.log())
                arrived.push_back(line);
            return arrived.size() >= count;
        });
        return arrived;
    }

    void connectPushes() {
        net.ConnectServerByURL("localhost", server.pushPort());
        ASSERT_THAT(arrivals(1), ElementsAre(pushLogin()));
    }
    // The first thing that the server hears on each connection.
    static std::string pushLogin() { return "push 21023 accountId: 7 sessionId: \"" + session + "\""; }

    // net is declared last and so destroyed first: it holds the addresses of player and procedure,
    // which must outlive it.
    StandIn server;
    VariableSystem variables;
    LoggerSystem logger;
    EventSystem events;
    Player player;
    Procedure procedure;
    NetSystem net;
};

TEST_F(Network, RequestsLeaveInOrderWithThePlayersData) {
    net.SendHTTPPacket(21007, 21008, CS21007());  // queued before the login, on its way with its session
    player.role = -5;
    // Set after the first request was queued, so finding it in that request's line shows that the
    // session is read on leaving.
    session = "known-by-now";
    variables.SetVariable(SettingKey::kIsLogined, true);
    net.SendHTTPPacket(21003, 21004, CS21003());
    ASSERT_TRUE(untilHeard(4));  // an error and its consequence, twice: the server does not know this session
    std::vector<std::string> log = server.log();
    ASSERT_EQ(log.size(), 2u);
    // Sorted downwards, the line of 21007 stands before that of 21003, whichever arrived first.
    std::sort(log.rbegin(), log.rend());  // both are on their way at once
    int first = 0;
    ASSERT_EQ(std::sscanf(log[0].c_str(), "/ql_game_server/r 21007 sequence=%d", &first), 1);
    EXPECT_THAT(log[0], HasSubstr(" session=known-by-now role=-5"));
    // The sequence number keeps the order of sending: if 21007 has 40, 21003 must have 41.
    EXPECT_THAT(log[1], HasSubstr("21003 sequence=" + std::to_string(first + 1) + " "));
}

// A login server may want every header, also of somebody who has no session yet.
TEST_F(Network, TheFirstRequestHasAllHeaders) {
    // A bare socket shows the headers as they are on the wire. It does not block, so accept
    // returns -1 until somebody connects, and the ticks go on.
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port in the address is still zero, so the system picks a free one, and getsockname reads
    // back which.
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(listener, 1), 0);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    variables.SetVariable(SettingKey::kLoginServerUrl,
                          "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/r");

    net.SendHTTPPacket(11001, 11002, CS11001());
    int connection = -1;
    ASSERT_TRUE(until([&] { return (connection = accept(listener, nullptr, nullptr)) >= 0; }));
    char head[4096] = "";
    EXPECT_TRUE(until([&] { return recv(connection, head, sizeof head - 1, MSG_DONTWAIT) > 0; }));
    // The line break in front pins each match to the start of a header line.
    for (const char* header : {"IsEncode: 0", "opcode: 11001", "sessionId:", "roleId: 0", "sequence: "})
        EXPECT_THAT(head, HasSubstr(std::string("\r\n") + header));
    close(connection);
    close(listener);
}

TEST_F(Network, WhateverGoesWrongIsToldAndCanBeSentAgain) {
    logIn("a");
    engine::Config::get().set("ServerTransferTime", "1");
    // An empty list stands for a lost request: no handler hears of it, and the loss handler is
    // told instead.
    const std::vector<std::string> right = {"21004"}, other = {"20000", "instead of 21004"},
                                   unknown = {"instead of 21004"}, lost = {};
    struct Case {
        const char* fault;
        std::vector<std::string> heard;
    } cases[] = {
        {"", right},
        {"kind=opcode&value=20000", other},
        {"kind=opcode&value=5", unknown},
        {"kind=status&value=500", lost},
        {"kind=noopcode", lost},
        {"kind=garbage", lost},
        {"kind=cut&value=1", lost},
        {"kind=late&value=1500", lost},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.fault);
        heard.clear();
        procedure.losses = 0;
        if (*each.fault) server.order(std::string("fault?") + each.fault);
        net.SendHTTPPacket(21003, 21004, CS21003());
        // For a lost case empty() adds 1; without it, 0 >= 0 would end the wait before anything
        // has happened. For "21004" it adds 0, and one entry is awaited.
        ASSERT_TRUE(until(
            [&] { return procedure.losses > 0 || heard.size() >= each.heard.size() + each.heard.empty(); }));
        EXPECT_EQ(heard, each.heard);
        EXPECT_EQ(procedure.losses, each.heard.empty() ? 1 : 0);
        EXPECT_EQ(net.m_nHttpFailCount, procedure.losses);
        EXPECT_EQ(net.GetLastHttpPacketId(), each.heard.empty() ? 21003u : 0u);
        // Keeps the line with its sequence number and also empties the log, so that the resend is
        // alone in it later.
        std::string before = server.log().back();
        if (!each.heard.empty()) continue;

        net.m_bHttpRetrying = true;
        net.ResendLastHttpPacket();
        net.ResendLastHttpPacket();  // nothing is left to be sent twice
        ASSERT_TRUE(untilHeard(1));
        EXPECT_EQ(heard, right);
        EXPECT_EQ(net.m_nHttpFailCount, 0);
        EXPECT_FALSE(net.m_bHttpRetrying);
        EXPECT_THAT(server.log(), ElementsAre(before));  // the old sequence number
    }
    // Config outlives the test, so the limit goes back for those that follow.
    engine::Config::get().set("ServerTransferTime", "300");
}

TEST_F(Network, ASlowReplyHoldsUpNobodyElse) {
    logIn("a");
    server.order("fault?kind=late&target=21007&value=2000");
    net.SendHTTPPacket(21007, 21008, CS21007());
    net.SendHTTPPacket(21003, 21004, CS21003());
    ASSERT_TRUE(untilHeard(2));
    EXPECT_THAT(heard, ElementsAre("21004", "21008"));
}

TEST_F(Network, NothingIsLostWhileThePhoneIsOffline) {
    logIn("a");
    // The settings hold addresses with these ports, so the server has to come back on the same
    // ones.
    const int httpPort = server.httpPort(), pushPort = server.pushPort();
    server.stop();
    const std::pair<int, int> requests[] = {{21003, 21004}, {21007, 21008}, {21001, 21002}};
    for (auto [request, reply] : requests)
        net.SendHTTPPacket(request, reply, CS21003());
    // Each round loses the three requests again: 3, 6 and so on up to 18. The sixth resend is
    // still under way when 18 is read; its losses make the 21 below.
    for (int attempt = 1; attempt <= 6; ++attempt) {
        ASSERT_TRUE(until([&] { return procedure.losses == 3 * attempt; }));
        net.ResendLastHttpPacket();
    }
    EXPECT_EQ(net.m_nHttpFailCount, 18);
    EXPECT_THAT(heard, IsEmpty());
    ASSERT_TRUE(until([&] { return procedure.losses == 21; }));

    server.start(httpPort, pushPort);
    net.ResendLastHttpPacket();
    // This server has forgotten the session: three errors, and three callers who are told.
    ASSERT_TRUE(untilHeard(6));
    // The three replies come in no fixed order, so they are sorted before the comparison.
    std::sort(heard.begin(), heard.end());
    EXPECT_THAT(heard, ElementsAre("20000", "20000", "20000", "instead of 21002", "instead of 21004",
                                   "instead of 21008"));
    EXPECT_EQ(net.m_nHttpFailCount, 0);
}

TEST_F(Network, AThousandRequestsInARow) {
    logIn("a");
    for (int i = 0; i < 1000; ++i)
        net.SendHTTPPacket(21003, 21004, CS21003());
    ASSERT_TRUE(untilHeard(1000));
    EXPECT_EQ(heard, std::vector<std::string>(1000, "21004"));
    EXPECT_EQ(server.log().size(), 1000u);
}

TEST_F(Network, TwoPlayersAfterEachOtherOnOneDevice) {
    logIn("first");
    const std::string first = session;
    connectPushes();
    server.order("fault?kind=late&target=21007&value=300");
    net.SendHTTPPacket(21007, 21008, CS21007());
    // 21007 must have reached the server before the logout; otherwise there would be no late reply
    // to ignore.
    arrivals(1);
    net.SendHTTPPacket(21003, 21004, CS21003());  // does not leave in time
    logOut();
    EXPECT_THAT(arrivals(1),
                ElementsAre(AllOf(HasSubstr("/ql_game_server/r 21027"), HasSubstr(first + " "))));

    logIn("second");
    EXPECT_NE(session, first);
    server.order("push?opcode=23202");
    net.SendHTTPPacket(21001, 21002, CS21001());
    ASSERT_TRUE(untilHeard(1));
    // 300 ticks of at least a millisecond give the late reply time to arrive.
    tick(300);
    EXPECT_THAT(heard, ElementsAre("21002"));  // no push, nor the first player's late reply
    EXPECT_THAT(server.log(), ElementsAre(HasSubstr("21001 sequence=")));
    net.ReConnectTcp();  // his server is forgotten as well
    EXPECT_FALSE(variables.GetVariable(SettingKey::kTcpConnect));
}

TEST_F(Network, TheLogoutNoticeLeavesBeforeTheProgramEnds) {
    logIn("a");
    // No tick runs after these, so they are still queued when FinishLogout is called. The notice
    // has to overtake them, and the log must show it alone.
    for (int i = 0; i < 10; ++i)
        net.SendHTTPPacket(21003, 21004, CS21003());
    net.SendHTTPPacket(21027, 21028, CS21027());
    variables.SetVariable(SettingKey::kIsLogined, false);
    net.FinishLogout();
    EXPECT_THAT(server.log(), ElementsAre(HasSubstr("/ql_game_server/r 21027 ")));

    // A server that does not answer holds nobody back for long.
    server.order("fault?kind=late&target=21027&value=5000");
    net.SendHTTPPacket(21027, 21028, CS21027());
    auto start = std::chrono::steady_clock::now();
    // The limit is in seconds: 0.2 has to win over the server's long delay, with room up to one
    // second for a slow machine.
    net.FinishLogout(0.2f);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));

    net.m_bHttpRetrying = true;  // the network is known to be down
    net.SendHTTPPacket(21027, 21028, CS21027());
    net.FinishLogout(0.05f);
    server.log();
}

TEST_F(Network, PushesArriveHoweverTheyAreCut) {
    connectPushes();
    // The head of a frame is two numbers of four bytes, as the next test builds it, so pieces of
    // 1, 3 and 7 bytes all cut through the head.
    for (int piece : {1, 3, 7, 0}) {
        heard.clear();
        server.order("push?opcode=23202&times=12&piece=" + std::to_string(piece),
                     "chatMessage { msg: \"hi\" }");
        ASSERT_TRUE(untilHeard(12)) << piece;
        EXPECT_EQ(heard, std::vector<std::string>(12, "23202")) << piece;
    }
    // A flood is spread over several frames of the game.
    heard.clear();
    server.order("push?opcode=23202&times=60");
    // Nothing ticks meanwhile, so the flood piles up and the first ticks have plenty to take.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    size_t before = 0, most = 0;
    ASSERT_TRUE(until([&] {
        // exchange returns the count of the last look and stores the new one: going from 11 to 22
        // gives 11 for that tick. At 11 a tick, 60 pushes need at least six.
        most = std::max(most, heard.size() - std::exchange(before, heard.size()));
        return heard.size() == 60;
    }));
    EXPECT_LE(most, 11u);
}

TEST_F(Network, AFrameThatCannotBeEndsTheConnection) {
    // 3 is less than the four bytes of an opcode; the others are the largest signed and unsigned
    // numbers of 32 bits.
    for (uint32_t length : {3u, 0x7fffffffu, 0xffffffffu}) {
        connectPushes();
        // 23202 has a handler, so an empty heard at the end shows that the frame was turned down
        // and not merely unknown.
        const uint32_t head[] = {length, 23202};
        server.order("push", std::string(reinterpret_cast<const char*>(head), sizeof head) + "rest");
        EXPECT_TRUE(until([&] { return !variables.GetVariable(SettingKey::kTcpConnect); })) << length;
    }
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(Network, ALostPushChannelComesBack) {
    session = "mine";
    net.SendTCPPacket(21025, CS21025());  // nowhere to connect to yet
    net.ConnectServerByIP("127.0.0.1", server.pushPort());
    net.SendTCPPacket(21025, CS21025());
    EXPECT_THAT(arrivals(2), ElementsAre(pushLogin(), "push 21025 "));
    EXPECT_TRUE(variables.GetVariable(SettingKey::kTcpConnect));

    // Turned away soon after connecting: not again before somebody wants something.
    server.order("disconnect");
    ASSERT_TRUE(until([&] { return !variables.GetVariable(SettingKey::kTcpConnect); }));
    tick(100);
    EXPECT_THAT(server.log(), IsEmpty());
    // What the player says is not lost, and comes when the server knows who speaks.
    CS23201 words;
    words.mutable_chatmessage()->set_msg("Ahoy");
    // Sent before the 21025 but expected after it: on a new connection chat is held back longer
    // than other packets.
    net.SendTCPPacket(23201, words);
    net.SendTCPPacket(21025, CS21025());
    EXPECT_THAT(arrivals(3), ElementsAre(pushLogin(), "push 21025 ", HasSubstr("Ahoy")));

    // The end of a connection that has lasted: at once, and its last words are heard.
    std::this_thread::sleep_for(std::chrono::milliseconds(2100));
    server.order("push?opcode=23202&times=30");
    server.order("disconnect");
    EXPECT_TRUE(untilHeard(30));
    EXPECT_THAT(arrivals(1), ElementsAre(pushLogin()));
}

TEST_F(Network, AFailedConnectionIsTriedFiveTimesAgain) {
    int failures = 0;
    // The failures are counted in the log, so the logger starts again with its output switched on.
    engine::Config::get().set("ConsoleLogMode", "1");
    engine::Config::get().set("ConsoleLogLevel", "6");
    logger.Init();
    engine::setLogSink(
        [&](const std::string& line) { failures += line.find("Connect Server Failed") != line.npos; });
    const int port = server.pushPort();
    server.stop();
    net.ConnectServerByURL("localhost", port);
    // One attempt and five more make six; the 100 ticks after it show that no seventh follows.
    EXPECT_TRUE(until([&] { return failures == 6; }));
    tick(100);
    EXPECT_EQ(failures, 6);
    net.ConnectServerByIP("no address", port);
    EXPECT_TRUE(until([&] { return failures == 7; }));
    // The sink refers to the local failures, so it has to go before the test returns.
    engine::setLogSink(nullptr);
    engine::Config::get().set("ConsoleLogMode", "0");
}

// Counts the living objects, which shows when the manager deletes one. The counter must outlive
// the manager, because the destructor writes to it.
struct Counted : IPacketFactory {
    explicit Counted(int& alive) : alive(alive) { ++alive; }
    ~Counted() override { --alive; }
    unsigned int GetPacketType() override { return 21004; }
    void OnPacketHandler(const char*, unsigned int) override {}
    void OnExceptionHandler() override {}
    int& alive;
};

TEST(PacketFactories, TheFirstOfAnOpcodeStaysUntilScriptsTakeIt) {
    EventSystem events;
    int alive = 0;
    PacketFactoryManager manager;
    manager.Init();
    manager.AddFactoryTable({handledBy<onReply<SC22702>>});
    EXPECT_EQ(manager.GetPacketFactoryByType(22702), nullptr);
    events.PushEvent(EventId::kVersionUpdated, "0");
    IPacketFactory* first = manager.GetPacketFactoryByType(22702);
    ASSERT_NE(first, nullptr);
    EXPECT_EQ(first->GetPacketType(), 22702u);
    EXPECT_FALSE(first->OnConnectExceptionHandler());
    // A second version event must not build the factory anew, so a pointer fetched earlier stays
    // good.
    events.PushEvent(EventId::kVersionUpdated, "1");
    EXPECT_EQ(manager.GetPacketFactoryByType(22702), first);

    // The manager owns what it is given: 21004 is taken by the first, so the second is deleted at
    // once and one stays alive.
    manager.RegisterFactory(new Counted(alive));
    manager.RegisterFactory(new Counted(alive));
    EXPECT_EQ(alive, 1);
    // A script's registration does replace the factory in place, which is deleted; another one
    // then answers for 21004.
    manager.RegisterLuaFactory(21004);
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(manager.GetPacketFactoryByType(21004)->GetPacketType(), 21004u);
    manager.Destroy();
    EXPECT_EQ(manager.GetPacketFactoryByType(21004), nullptr);
}

}  // namespace
