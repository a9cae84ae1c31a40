/*
 * Checks how chat lines, mails, downloaded announcements and notices are stored and handed out
 * again. The clock stands still, so the age of a chat line is exact. Chat and notices wait in
 * queues that the tests read from the front, so the order of the reads is part of each check.
 * Mails and announcements stay in lists until a reply or a new file changes them.
 */
#include "engine/Clock.h"
#include "messages/Chat.pb.h"
#include "messages/Mail.pb.h"
#include "messages/Session.pb.h"
#include "state/AnnouncementManager.h"
#include "state/ChatManager.h"
#include "state/CloneBattleManager.h"
#include "state/MailDataManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Chat, mail, announcements and notices.
struct MessageReplies : testing::Test {
    TestServer server;
    // The clock takes microseconds: this is the same instant as the 1700000000000 milliseconds in
    // say(). It is shared by the whole process, so the destructor has to give the real one back.
    MessageReplies() {
        engine::Clock::setScripted(1700000000000000);
        server.start();
    }
    ~MessageReplies() override { engine::Clock::setReal(); }

    // The text goes between single quotes and must not contain one itself. Seven minutes ago
    // becomes 1700000000000 - 420000 = 1699999580000.
    void say(const std::string& channel, const std::string& text, int minutesAgo = 0) {
        server.receive<SC23202>("chatMessage { type: chat_channel_" + channel + " msg: '" + text +
                                "' sendTime: " + std::to_string(1700000000000 - minutesAgo * 60000) + " }");
    }
};

}  // namespace

TEST_F(MessageReplies, ChatWaitsForItsTab) {
    // Seven minutes is too old for a tip, but the line is still stored and is the first one read
    // below.
    say("army_group", "old", 7);
    EXPECT_FALSE(chat().IsHaveTip());
    say("army_group", "new");
    say("world", "hello");
    say("team", "nobody reads this");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 247", "event 247"));  // nobody waits for chat: no 113
    EXPECT_TRUE(chat().IsHaveTip(ChatManager::Corps));

    // GetChatInfo takes the oldest line out, so the same call gives the next one and then leaves
    // the channel empty.
    EXPECT_EQ(chat().GetChatInfo(ChatManager::Corps).m_strMessage, "old");
    EXPECT_EQ(chat().GetChatInfo(ChatManager::Corps).m_strMessage, "new");
    EXPECT_FALSE(chat().IsHaveMsg(ChatManager::Corps));
    EXPECT_FALSE(chat().IsHaveMsg(9));

    for (int i = 0; i < 1000; i++)
        say("personal", std::to_string(i), 60);
    EXPECT_TRUE(chat().IsHaveTip(ChatManager::Personal));  // whenever it was sent
    int count = 0;
    std::string last;
    // The loop ends because each read removes a line. Fewer than 1000 come out and the last is
    // 999, so a full channel drops its oldest lines.
    for (; chat().IsHaveMsg(ChatManager::Personal); count++)
        last = chat().GetChatInfo(ChatManager::Personal).m_strMessage;
    EXPECT_LT(count, 1000);
    EXPECT_EQ(last, "999");

    chat().ClearTipState();
    clones().m_bInTeam = true;  // its window shows them
    server.takeDiary();
    say("clone_team", "ready?");
    EXPECT_THAT(server.takeDiary(), IsEmpty());
    EXPECT_TRUE(chat().IsHaveMsg(ChatManager::CloneTeam));
}

TEST_F(MessageReplies, ChatKeepsWhatAnInvitationHas) {
    server.receive<SC23202>(
        "chatMessage { type: chat_channel_clone_team msgType: msg_Type_clone param: '42' param: '1010' "
        "param: 'x' "
        "}");
    EXPECT_THAT(chat().GetChatInfo(ChatManager::CloneTeam).m_vecParam, ElementsAre("42", "1010"));
}

TEST_F(MessageReplies, NobodySpeaksInTheNameOfTheGame) {
    const std::string line =
        "chatMessage { type: chat_channel_system msgType: msg_Type_system msg: 'Hear me!'";
    // The same line comes twice, first without a sender and then from a role. The second loses its
    // system type and is read as a normal one.
    server.receive<SC23202>(line + " }");
    server.receive<SC23202>(line + " chatSenderInfo { roleId: 2002 roleName: 'Jack' } }");
    EXPECT_EQ(chat().GetChatInfo(ChatManager::System).m_nMessageType, msg_Type_system);
    EXPECT_EQ(chat().GetChatInfo(ChatManager::System).m_nMessageType, msg_Type_normal);
}

TEST_F(MessageReplies, MailsAreReadAndEmptied) {
    const MailDataManager& mails = *MailDataManager::m_pMySelf;
    server.receive<SC21702>("mails { mailId: 5 } mails { mailId: 6 } mails { mailId: 7 }");
    server.takeDiary();
    // Event 351 carries the index in the list: mail 6 is at 1, and the unknown mail 9 gives -1 and
    // changes nothing.
    server.receive<SC21708>("mailId: 6 isRead: true");
    EXPECT_TRUE(mails.getMailList()[1].isread());
    server.receive<SC21708>("mailId: 9 isRead: true");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 350", "event 351 1", "event 113",
                                                "event 350", "event 351 -1"));

    // The gold in rewardsResult is the new total, so the player has 9 and the 5 is just shown.
    // Mail 6 leaves the list.
    server.receive<SC21704>(
        "mailId: 6 rewards { type: gold amount: 5 } rewardsResult { roleProperties { type: gold value: 9 } "
        "}");
    EXPECT_EQ(mails.getMailList().size(), 2u);
    EXPECT_EQ(localPlayer().GetPlayerGold(), 9);
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 1", "rewards 1|0|5", "event 350", "event 352"));

    server.receive<SC21706>();  // there was nothing to take
    EXPECT_THAT(mails.getMailList(), IsEmpty());
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "CS21701 pageNum: 1 pageSize: 100", "event 111"));
}

TEST_F(MessageReplies, AnnouncementsAreReadFromTheirFile) {
    AnnouncementManager& board = announcements();
    // Title and content come from c and d, and elements other than item are skipped. The three
    // escaped bytes are one UTF-8 character, which the content loses. A hex escape runs on through
    // any hex digits, so the text behind it must not start with one; L ends it.
    board.OnURLFileDownLoadSucceededHandler(
        20001,
        "<board><item><a>New</a><b>today</b><c>Harvest</c><d>\xe6\xbd\xaeLong live the harvest</d></item>"
        "<other/><item><a>Old</a></item></board>");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 170", "event 113"));
    ASSERT_EQ(board.GetAnnouncementList().size(), 2u);
    EXPECT_EQ(board.GetAnnouncementList()[0].m_strTitle, "Harvest");
    EXPECT_EQ(board.GetAnnouncementList()[0].m_strContent, "Long live the harvest");
    EXPECT_EQ(board.GetAnnouncementList()[1].m_strContent, "");

    board.OnURLFileDownLoadSucceededHandler(
        20001, "<board><item><a/><b/><c/><d>x" + std::string(1000000, '\n') + "</d></item><item/></board>");
    EXPECT_EQ(board.GetAnnouncementList()[0].m_strContent.size(), 19999u);
    server.takeDiary();

    // What cannot be parsed gives 171 instead of 170 and leaves the last good list in place.
    board.OnURLFileDownLoadSucceededHandler(20001, "<html>Not found");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 171", "event 113"));
    EXPECT_EQ(board.GetAnnouncementList().size(), 2u);
}

TEST_F(MessageReplies, NoticesWaitForTheirTicker) {
    // The system notice arrives last but is shown first; the inner ones keep their order. The
    // drunbee notice waits in a queue of its own, and popping the empty main queue does no harm to
    // it.
    server.receive<SC21004>(
        "noticeInfo { notices { noticeType: inner content: 'b' } notices { noticeType: drunbee content: 'x' }"
        " notices { noticeType: inner content: 'c' } notices { noticeType: system content: 'a' } }");
    AnnouncementManager& notices = announcements();
    for (const char* text : {"a", "b", "c"}) {
        ASSERT_NE(notices.GetCurrentAnnouncement(), nullptr);
        EXPECT_EQ(notices.GetCurrentAnnouncement()->content(), text);
        notices.PopAnnouncement();
    }
    notices.PopAnnouncement();
    EXPECT_EQ(notices.GetCurrentAnnouncement(), nullptr);
    EXPECT_EQ(notices.GetCurrentAnnouncement_NB()->content(), "x");
}
