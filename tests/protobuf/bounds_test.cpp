#include "protobuf/Bounds.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "messages/Awakening.pb.h"
#include "messages/Mail.pb.h"
#include "messages/Session.pb.h"

namespace {

template <class Message>
std::string bounded(const std::string& text) {
    Message message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return keepWithinBounds(message) ? message.ShortDebugString() : "refused";
}

}  // namespace

TEST(Bounds, BringNumbersBackToWhatAGameHas) {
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
    EXPECT_EQ(bounded<SC22308>("starLevel: 2000000000 journeyId: 2147483647"),
              "starLevel: 30 journeyId: 2147483647");
    EXPECT_EQ(bounded<PB_Reward>("rewardValue: -2147483648 amount: 2147483647"),
              "rewardValue: -1000000000 amount: 1000000000");
}

// They have a meaning of their own.
TEST(Bounds, LeaveCodesAndIdsAlone) {
    for (const char* value : {"-1", "-2", "-3", "-1000", "99123456"}) {
        const std::string text = std::string("rewardValue: ") + value + " amount: " + value;
        EXPECT_EQ(bounded<PB_Reward>(text), text);
    }
    for (const char* hero : {"heroId: 9223372036854775807", "heroId: -9223372036854775808"})
        EXPECT_EQ(bounded<PB_HeroPropertyNotify>(hero), hero);
    EXPECT_EQ(bounded<PB_HeroProperty>("type: level value: -1"), "type: level value: -1");
}

TEST(Bounds, LetAPlayerKeepWhatHeHas) {
    SC21010 entry;
    for (int i = 0; i < 10 * kLongestList; i++)
        entry.mutable_player()->add_itembag();
    EXPECT_TRUE(keepWithinBounds(entry));
    entry.mutable_player()->add_itembag();
    EXPECT_FALSE(keepWithinBounds(entry));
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
    while (rich.mails_size() * kLongestInnerList < kMostRecords)
        *rich.add_mails() = *letter;
    EXPECT_FALSE(keepWithinBounds(rich));
    letter->add_attachments();
    rich.mutable_mails()->DeleteSubrange(1, rich.mails_size() - 1);
    EXPECT_FALSE(keepWithinBounds(rich));
}
