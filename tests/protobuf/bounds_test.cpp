/*
 * Checks the two guards for messages: keepWithinBounds works on a message that is parsed,
 * canBeWithinBounds on its bytes before that. The first brings numbers back to a limit, cuts and
 * cleans texts in place and returns true; for too many records it returns false. Tests of single
 * values go through bounded, from text format to text format. Tests of lists build their messages
 * up to the last count that passes and then add one more, with the limits taken from the header.
 */
#include "protobuf/Bounds.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "PBLoginMessage_1.pb.h"
#include "messages/Awakening.pb.h"
#include "messages/Corps.pb.h"
#include "messages/Mail.pb.h"
#include "messages/Session.pb.h"
#include "records/Chat.pb.h"
#include "records/Rankings.pb.h"
#include "records/TeamBoss.pb.h"

namespace {

template <class Message>
std::string bounded(const std::string& text) {
    Message message;
    // An EXPECT, because ASSERT returns without a value and cannot stand in a function that
    // returns a string.
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    // Expected texts have to be spelled as protobuf prints them: a float of a thousand million
    // comes out as 1e+09.
    return keepWithinBounds(message) ? message.ShortDebugString() : "refused";
}

}  // namespace

TEST(Bounds, BringNumbersBackToWhatAGameHas) {
    // The limit depends on the type beside the value: 1e9 becomes 1000 for a level and 30 for a
    // starLevel. Negative numbers have a limit too, infinity becomes the highest value allowed,
    // and what is no number becomes 0.
    const std::pair<const char*, const char*> heroes[] = {
        {"type: level value: 1e9", "type: level value: 1000"},
        {"type: starLevel value: 1e9", "type: starLevel value: 30"},
        {"type: awakeLevel value: -1e30", "type: awakeLevel value: -1000"},
        {"type: fighting value: inf", "type: fighting value: 1e+09"},
        {"type: attack value: nan", "type: attack value: 0"},
        {"type: attack value: 123456", "type: attack value: 123456"},
    };
    for (auto [sent, kept] : heroes)
        EXPECT_EQ(bounded<PB_HeroProperty>(sent), kept) << sent;
    EXPECT_EQ(bounded<PB_RoleProperty>("type: level value: 9223372036854775807"), "type: level value: 1000");
    EXPECT_EQ(bounded<PB_RoleProperty>("type: gold value: 9223372036854775807"),
              "type: gold value: 1000000000000000");
    // Here the field's own name decides: starLevel is cut to 30, while journeyId keeps the largest
    // 32-bit number.
    EXPECT_EQ(bounded<SC22308>("starLevel: 2000000000 journeyId: 2147483647"),
              "starLevel: 30 journeyId: 2147483647");
    EXPECT_EQ(bounded<PB_Reward>("rewardValue: -2147483648 amount: 2147483647"),
              "rewardValue: -1000000000 amount: 1000000000");
}

// Two who have very much would share a rank.
TEST(Bounds, LeaveWhatPeopleAreRankedByAlone) {
    // The same number as a reward's amount would come down to 1000000000, and so would the next
    // player's.
    EXPECT_EQ(bounded<PB_RankView>("value: 2147483647"), "value: 2147483647");
    EXPECT_EQ(bounded<PB_ArmyGroupRankView>("fighting: 2147483647"), "fighting: 2147483647");
    EXPECT_EQ(bounded<PB_BossActivityMonster>("curHp: 2147483647"), "curHp: 2147483647");
}

// They have a meaning of their own.
TEST(Bounds, LeaveCodesAndIdsAlone) {
    // Small negative numbers lie within the limits and must come out unchanged, as must 99123456,
    // which is below 1000000000.
    for (const char* value : {"-1", "-2", "-3", "-1000", "99123456"}) {
        const std::string text = std::string("rewardValue: ") + value + " amount: " + value;
        EXPECT_EQ(bounded<PB_Reward>(text), text);
    }
    for (const char* hero : {"heroId: 9223372036854775807", "heroId: -9223372036854775808"})
        EXPECT_EQ(bounded<PB_HeroPropertyNotify>(hero), hero);
    EXPECT_EQ(bounded<PB_HeroProperty>("type: level value: -1"), "type: level value: -1");
}

TEST(Bounds, CutTextsByTheirKind) {
    // A text of so many letters, and how many of them stay.
    const struct {
        // The text to parse is before, the repeated letter and behind. The kind decides the limit:
        // 60 letters for a name, 1000 for a chat message with a sender, 20000 for one without.
        const char* before;
        size_t letters;
        const char* behind;
        size_t kept;
    } texts[] = {
        {"chatSenderInfo { roleName: '", 90, "' }", 60},
        {"chatSenderInfo { roleId: 7 } msg: '", 5000, "'", 1000},
        {"msg: '", 5000, "'", 5000},  // the server's own
        {"msg: '", 50000, "'", 20000},
    };
    // One letter of one byte and one of three, since letters are counted and not bytes: 1000 of
    // the second kind keep 3000 bytes.
    for (const auto& text : texts)
        for (const std::string letter : {"x", "\xe6\xbd\xae"}) {
            const auto repeated = [&letter](size_t times) {
                std::string all;
                for (size_t i = 0; i < times; ++i)
                    all += letter;
                return all;
            };
            PB_ChatMessage sent, kept;
            using google::protobuf::TextFormat;
            ASSERT_TRUE(
                TextFormat::ParseFromString(text.before + repeated(text.letters) + text.behind, &sent));
            ASSERT_TRUE(TextFormat::ParseFromString(text.before + repeated(text.kept) + text.behind, &kept));
            EXPECT_TRUE(keepWithinBounds(sent));
            // Compared inside EXPECT_TRUE, so that a failure names the row and does not print
            // thousands of letters.
            EXPECT_TRUE(sent.SerializeAsString() == kept.SerializeAsString()) << text.before << letter;
        }

    // Each control character becomes one space, so the tab and the \177 before "hi" leave two.
    EXPECT_EQ(bounded<PB_ChatSenderInfo>(R"(roleName: "Jack\nNell:\t\177hi")"),
              R"(roleName: "Jack Nell:  hi")");
    EXPECT_EQ(bounded<SC22838>(R"(namesOfFirstClearStage: "a\nb")"), R"(namesOfFirstClearStage: "a b")");
    EXPECT_EQ(bounded<PB_ChatMessage>(R"(msg: "\n\n\nHarbour office:" chatSenderInfo { roleId: 7 })"),
              R"(msg: "   Harbour office:" chatSenderInfo { roleId: 7 })");
    // A letter may have several lines, so its newline stays, unlike those in names and in what
    // players say.
    const std::string letter = R"(content: "Dear all,\nno fish.")";
    EXPECT_EQ(bounded<PB_Mail>(letter), letter);

    // A million bytes that are no letters are no text.
    PB_Mail broken;
    // 80 only continues a letter in UTF-8 and starts none. A count of letters might find nothing
    // to cut here, so the bytes need a limit as well: four for each letter, the most that UTF-8
    // takes.
    broken.set_content(std::string(1000000, '\x80'));
    EXPECT_TRUE(keepWithinBounds(broken));
    EXPECT_LE(broken.content().size(), 4 * kLongestText);

    SC11002 login;
    // Session id and token go back to the server as they came; neither their length nor their
    // newlines may be touched.
    login.set_sessionid(std::string(100000, '\n'));
    login.set_accesstoken(login.sessionid());
    const std::string whole = login.SerializeAsString();
    EXPECT_TRUE(keepWithinBounds(login));
    EXPECT_TRUE(login.SerializeAsString() == whole);
}

TEST(Bounds, LetAPlayerKeepWhatHeHas) {
    SC21010 entry;
    // A player's own lists may be ten times as long as others; the entry after that is refused.
    for (int i = 0; i < 10 * kLongestList; i++)
        entry.mutable_player()->add_itembag();
    EXPECT_TRUE(keepWithinBounds(entry));
    entry.mutable_player()->add_itembag();
    EXPECT_FALSE(keepWithinBounds(entry));

    SC21010 veteran;
    PB_JourneyStatusHistory& stages = *veteran.mutable_player()->mutable_journeyhistory()->add_status();
    for (int i = 0; i < 10 * kLongestInnerList; i++)
        stages.add_datalist();
    EXPECT_TRUE(keepWithinBounds(veteran));
    stages.add_datalist();
    EXPECT_FALSE(keepWithinBounds(veteran));
}

// Two bytes for each record: read, they would take a hundred times as much.
TEST(Bounds, AreKeptByMessagesThatAreStillBytes) {
    // Counts in the bytes alone, with the descriptor telling which fields are records.
    const auto passes = [](const google::protobuf::Message& message) {
        const std::string bytes = message.SerializeAsString();
        return canBeWithinBounds(bytes.data(), bytes.size(), *message.GetDescriptor());
    };
    SC21702 letters;
    for (int i = 0; i < kMostRecords; i++)
        letters.add_mails();
    // Fields that the schema does not know, one with bytes and one with a number, must not count
    // as records.
    letters.GetReflection()->MutableUnknownFields(&letters)->AddLengthDelimited(1000, "from later");
    letters.GetReflection()->MutableUnknownFields(&letters)->AddVarint(1001, 5);
    EXPECT_TRUE(passes(letters));
    // Records inside records count towards the same total, so one attachment is one too many.
    letters.mutable_mails(0)->add_attachments();
    EXPECT_FALSE(passes(letters));

    SC21010 entry;
    // What belongs to a player has a total of its own, kBelongings times as large.
    for (int i = 0; i < kMostRecords * kBelongings; i++)
        entry.mutable_player()->add_itembag();
    EXPECT_TRUE(passes(entry));
    entry.mutable_player()->add_itembag();
    EXPECT_FALSE(passes(entry));

    // What is damaged is for the parser to refuse.
    const std::string damaged(100000, '\xff');
    EXPECT_TRUE(canBeWithinBounds(damaged.data(), damaged.size(), *SC21702::descriptor()));
}

TEST(Bounds, RefuseListsThatNoServerSends) {
    SC21702 letters;
    for (int i = 0; i < kLongestList; i++)
        letters.add_mails();
    EXPECT_TRUE(keepWithinBounds(letters));
    letters.add_mails();
    EXPECT_FALSE(keepWithinBounds(letters));

    SC21702 rich;
    PB_Mail* letter = rich.add_mails();
    for (int i = 0; i < kLongestInnerList; i++)
        letter->add_attachments();
    EXPECT_TRUE(keepWithinBounds(rich));
    // Each inner list is as long as allowed, but together the attachments reach kMostRecords, and
    // the letters come on top.
    while (rich.mails_size() * kLongestInnerList < kMostRecords)
        *rich.add_mails() = *letter;
    EXPECT_FALSE(keepWithinBounds(rich));
    letter->add_attachments();
    // Leaves the first letter alone, so that this refusal can come from nothing but its own list,
    // now one too long.
    rich.mutable_mails()->DeleteSubrange(1, rich.mails_size() - 1);
    EXPECT_FALSE(keepWithinBounds(rich));
}
