/*
 * Checks the table of opcodes from both ends: a request leads to its reply and its channel, a
 * reply back to its requests, and a message type to its number and name.
 */
#include "protobuf/Opcodes.h"

#include <gtest/gtest.h>

#include "PBLoginMessage_1.pb.h"
#include "records/Common.pb.h"

TEST(Opcodes, PairRequestsWithTheirReplies) {
    struct {
        // A reply of 0 means that none is expected. Several requests may share one: 22311 and
        // 22315 both lead to 22312.
        unsigned request, reply;
        bool overPushChannel;
    } rows[] = {
        {11001, 11002, false}, {21001, 21002, false}, {22311, 22312, false}, {22315, 22312, false},
        {23603, 23604, false}, {23605, 23604, false}, {23615, 23604, false}, {23803, 23804, false},
        {21023, 0, true},      {21025, 0, true},      {23201, 23202, true},
    };
    for (const auto& row : rows) {
        const OpcodeInfo* info = findOpcode(row.request);
        ASSERT_TRUE(info) << row.request;
        EXPECT_EQ(info->reply, row.reply) << row.request;
        EXPECT_EQ(info->overPushChannel, row.overPushChannel) << row.request;
    }

    using Requests = std::vector<unsigned>;
    EXPECT_EQ(findOpcode(23604)->requests, (Requests{23603, 23605, 23615}));
    EXPECT_EQ(findOpcode(22312)->requests, (Requests{22311, 22315}));
    EXPECT_EQ(findOpcode(23804)->requests, (Requests{23803}));
    // Named for 23803 as well as 23804, because the reply to that request depends on the kind of
    // activity.
    EXPECT_EQ(findOpcode(23882)->requests, (Requests{23803}));
    EXPECT_EQ(findOpcode(20000)->requests, Requests{});
    EXPECT_EQ(findOpcode(22316), nullptr);
}

TEST(Opcodes, NameMessages) {
    EXPECT_EQ(opcodeName(21002), "SC21002");
    EXPECT_EQ(opcodeName(10001), "SC10000");  // the one message whose name is not its opcode
    EXPECT_EQ(opcodeName(5), "opcode 5");
    EXPECT_EQ(opcodeOf(SC10000()), 10001u);
    // 0 stands for a record that is no message of its own.
    EXPECT_EQ(opcodeOf(PB_Reward()), 0u);
}

TEST(Opcodes, ActivityDetailsAreAnsweredByKind) {
    EXPECT_EQ(activityDetailReply(13), 23816u);
    EXPECT_EQ(activityDetailReply(11), 23820u);
    EXPECT_EQ(activityDetailReply(0), 23804u);
    EXPECT_EQ(activityDetailReply(17), 23804u);
    // Kinds outside 1 to 16 fall back to 23804; those within must lead to a known opcode.
    for (int kind = 1; kind <= 16; ++kind)
        EXPECT_TRUE(findOpcode(activityDetailReply(kind))) << kind;
}
