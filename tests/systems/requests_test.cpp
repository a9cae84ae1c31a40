/*
 * Checks how a message becomes a request, which reply it waits for, and how answers, refusals and
 * a change of session end it. A sink mostly takes the place of the network and stores the opcode
 * sent with the opcode awaited, while an event handler counts the waiting windows. Replies are
 * tied to their requests by number: lastRequest gives it after sending, and an AnswerTo in scope
 * tells endRequest which one is meant. The final test removes the sink and goes through a real
 * NetSystem to a server.
 */
#include "systems/Requests.h"

#include <gmock/gmock.h>

#include <thread>

#include "PBLoginMessage_1.pb.h"
#include "messages/Achievements.pb.h"
#include "messages/Awakening.pb.h"
#include "messages/Chat.pb.h"
#include "messages/Corps.pb.h"
#include "messages/Errors.pb.h"
#include "messages/MarketActivities.pb.h"
#include "messages/Session.pb.h"
#include "messages/WorldBoss.pb.h"
#include "protobuf/Opcodes.h"
#include "systems/EventIds.h"
#include "systems/EventSystem.h"
#include "systems/NetSystem.h"
#include "systems/Session.h"
#include "systems/SettingKeys.h"
#include "tests/StandIn.h"

namespace {

// A reply of 0 means that nothing is awaited, as for the chat message 23201.
struct Sent {
    unsigned opcode, reply;
    bool operator==(const Sent& other) const { return opcode == other.opcode && reply == other.reply; }
};

int g_waitingWindows = 0;

class RequestsTest : public testing::Test {
protected:
    RequestsTest() {
        g_waitingWindows = 0;
        m_events.RegisterEventHandler(EventId::kRequestSent,
                                      [](int, const std::string&, EventParams&) { ++g_waitingWindows; });
        setRequestSink([this](const google::protobuf::Message& request, unsigned reply) {
            m_sent.push_back({opcodeOf(request), reply});
        });
    }
    // The sink refers to this fixture, so it has to go before m_sent does.
    ~RequestsTest() { setRequestSink(nullptr); }

    EventSystem m_events;
    std::vector<Sent> m_sent;
};

}  // namespace

TEST_F(RequestsTest, WaitForTheReplyThatTheMessageNames) {
    send(CS21001());
    send(CS22315());
    send(CS23615());
    send(CS23803(), activityDetailReply(daily_recharge));
    // The reply is not simply the next number: 21001 waits for 21002, but 22315 for 22312. For
    // 23803 the activity decides, and daily_recharge gives 23816.
    EXPECT_EQ(m_sent, (std::vector<Sent>{{21001, 21002}, {22315, 22312}, {23615, 23604}, {23803, 23816}}));
    EXPECT_EQ(g_waitingWindows, 4);
}

TEST_F(RequestsTest, ShowNoWaitingWindowWhenNobodyWaits) {
    send(CS23201());  // chat has no reply
    sendQuietly(CS21003());
    EXPECT_EQ(m_sent, (std::vector<Sent>{{23201, 0}, {21003, 21004}}));
    // Neither of these two is a request, so nothing reaches the sink and the count stays at 2.
    send(SC21002());
    send(PB_Reward());
    EXPECT_EQ(m_sent.size(), 2u);
    EXPECT_EQ(g_waitingWindows, 0);
}

TEST_F(RequestsTest, EndOneByOneHoweverManyOfAKindAreUnderWay) {
    std::vector<std::string> ended;
    // whenAnswered belongs to the request sent last, so it has to follow the sending directly. All
    // share opcode 22801 and are told apart by the number returned.
    auto ask = [&](void (*word)(const google::protobuf::Message&), const std::string& name) {
        word(CS22801());
        whenAnswered(
            [&ended, name](bool hasCome) { ended.push_back(name + (hasCome ? " answered" : " refused")); });
        return lastRequest();
    };
    auto answer = [](long long request, unsigned opcode, bool hasCome) {
        const AnswerTo answered(request);
        const bool isNews = answersPoll();
        endRequest(opcode, hasCome);
        EXPECT_EQ(answersPoll(), isNews);  // until its handler has returned
        return isNews;
    };
    const long long first = ask(send, "first"), news = ask(poll, "news"), second = ask(send, "second"),
                    report = ask(sendQuietly, "report");
    // The second is answered before the first: the callbacks follow the order of the answers, not
    // that of sending.
    EXPECT_FALSE(answer(second, CS22801::PB_PackRetType, true));
    EXPECT_TRUE(answer(news, CS22801::PB_PackRetType, true));
    EXPECT_FALSE(answersPoll());
    answer(first, SC20000::PB_PackType, true);  // says why: it hasn't ended yet
    EXPECT_TRUE(isReplyAwaited());
    answer(first, CS22801::PB_PackRetType, false);
    // The report is still open here, but what was sent quietly does not count as awaited until
    // awaitReply is called for it.
    EXPECT_FALSE(isReplyAwaited());
    EXPECT_THAT(ended, testing::ElementsAre("second answered", "news answered", "first refused"));

    awaitReply(report, EventId::kRequestWillBeResent);  // it was lost
    EXPECT_TRUE(isReplyAwaited());
    forgetRequests();  // the player has left
    EXPECT_FALSE(isReplyAwaited());
    // Its callback was dropped with the request, so the late answer leaves ended at 3.
    answer(report, CS22801::PB_PackRetType, true);
    EXPECT_EQ(ended.size(), 3u);
}

// What he has asked for himself always counts, also when a later answer has come before it.
TEST_F(RequestsTest, OnlyAWindowsOldNewsIsNotHandled) {
    const auto ask = [](void (*word)(const google::protobuf::Message&)) {
        word(CS22801());
        return lastRequest();
    };
    const auto isHandled = [](long long request, unsigned opcode = CS22801::PB_PackRetType) {
        const AnswerTo answered(request);
        return endRequest(opcode, true);
    };
    // The order matters: own and later are sent after oldNews, which makes it old, while news
    // comes after them and stays fresh. redDots is just as early but was not polled for a window,
    // so it still counts.
    const long long oldNews = ask(pollForWindow), redDots = ask(poll), own = ask(send),
                    report = ask(sendQuietly), later = ask(send), news = ask(pollForWindow);
    EXPECT_TRUE(isHandled(oldNews, SC20000::PB_PackType));  // a refusal
    EXPECT_FALSE(isHandled(oldNews));                       // though nothing else has been answered
    EXPECT_TRUE(isHandled(later));
    EXPECT_TRUE(isHandled(own));
    EXPECT_TRUE(isHandled(report));
    EXPECT_TRUE(isHandled(redDots));
    EXPECT_TRUE(isHandled(news));

    const long long before = ask(pollForWindow);
    {
        // While an AnswerTo is in scope, a request counts as the handler's and not as the
        // player's, so it does not make the earlier poll old.
        const AnswerTo answered(ask(sendQuietly));
        send(CS22801());  // by the handler: he has done nothing
    }
    EXPECT_TRUE(isHandled(before));
    forgetRequests();
    ask(pollForWindow);
    EXPECT_TRUE(isHandled(ask(send)));
    EXPECT_TRUE(endRequest(CS22801::PB_PackRetType, true));  // nobody has asked for what comes now
}

// A battle that goes on while the game logs in anew has nobody to report to, and hears of no refusal.
TEST_F(RequestsTest, StayHereBetweenTwoSessionsUnlessTheyAreOfTheLogin) {
    VariableSystem settings;
    NetSystem net;
    ASSERT_TRUE(net.Init());
    bool hasHeard = false;
    const auto report = [&] {
        send(CS22801());
        whenAnswered([&](bool) { hasHeard = true; });
    };
    report();
    net.EndSession();
    m_sent.clear();
    g_waitingWindows = 0;

    // Between the sessions this request is dropped: it reaches no sink, opens no window and its
    // callback is never called.
    report();
    EXPECT_FALSE(isReplyAwaited());
    EXPECT_EQ(g_waitingWindows, 0);
    sendQuietly(CS21027());
    send(CS11001());
    send(CS21001());
    EXPECT_EQ(m_sent, (std::vector<Sent>{{21027, 21028}, {11001, 11002}, {21001, 21002}}));

    setSessionState(SessionState::InGame);
    report();
    EXPECT_EQ(m_sent.back(), (Sent{22801, 22802}));
    EXPECT_FALSE(hasHeard);
    net.Destroy();
}

TEST_F(RequestsTest, ReachTheServerOnTheirChannel) {
    // Without the sink, requests go to the network system.
    setRequestSink(nullptr);
    StandIn server;
    VariableSystem settings;
    settings.SetVariable(SettingKey::kLoginServerUrl, server.url("/ql_login_server/r"));
    NetSystem net;
    ASSERT_TRUE(net.Init());
    net.ConnectServerByIP("127.0.0.1", server.pushPort());
    send(CS23103());
    send(CS23201());

    std::string log;
    auto has = [&log](const char* text) { return log.find(text) != std::string::npos; };
    // log() hands out a line once, so the lines are gathered over up to 1000 rounds of ten
    // milliseconds.
    for (int i = 0; i < 1000 && !(has("/r 23103 ") && has("push 23201")); ++i) {
        net.Tick();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        for (const std::string& line : server.log())
            log += line + "\n";
    }
    EXPECT_THAT(log, testing::HasSubstr("/r 23103 "));
    EXPECT_THAT(log, testing::HasSubstr("push 23201"));
    net.Destroy();
}
