/*
 * Writes values into packets and memory nodes and reads them back, then drives each past its
 * limits. Writers and readers keep their own position and carry no type information, so a reader
 * must ask for the same types in the same order. A refused operation reports failure and leaves
 * the position alone. The pool test lends nodes out and takes them back, and expects a returned
 * node to be empty when it is lent again.
 */
#include "base/Packets.h"

#include <gtest/gtest.h>

#include "base/MemNode.h"

using namespace vestra_win;

TEST(Packets, ValuesComeBackAsWritten) {
    EPacket writer;
    // The literal's type decides how many bytes are written, and the text goes in without length
    // or closing zero.
    writer << 7 << 2.5f << uint16_t(60000) << true << 'x' << -9000000000LL << "abc";
    ASSERT_EQ(writer.size(), 4u + 4 + 2 + 1 + 1 + 8 + 3);
    EXPECT_EQ(std::string(writer.get_packet_buff(), 4), std::string("\x07\0\0\0", 4));  // little-endian

    DPacket reader(writer.get_packet_buff(), writer.size());
    int number = 0;
    float fraction = 0;
    uint16_t small = 0;
    bool flag = false;
    char letter = 0;
    long long large = 0;
    // Zeroed beforehand, because the three bytes read bring no terminator.
    char text[4] = "";
    reader >> number >> fraction >> small >> flag >> letter >> large;
    EXPECT_TRUE(reader.read(text, 3));
    EXPECT_TRUE(reader.good());
    EXPECT_EQ(number, 7);
    EXPECT_EQ(fraction, 2.5f);
    EXPECT_EQ(small, 60000);
    EXPECT_TRUE(flag);
    EXPECT_EQ(letter, 'x');
    EXPECT_EQ(large, -9000000000LL);
    EXPECT_STREQ(text, "abc");
}

// Stored files and network frames may be cut short anywhere.
TEST(Packets, ReadingBeyondTheEndFails) {
    DPacket reader("\x01\x02\x03\x04\x05\x06", 6);
    int number = 9;
    long long large = 9;
    // The int takes four of the six bytes. The long long needs eight and finds two, so it becomes
    // 0 and the position stays at 4.
    reader >> number >> large;
    EXPECT_EQ(number, 0x04030201);
    EXPECT_EQ(large, 0);
    EXPECT_FALSE(reader.good());
    EXPECT_EQ(reader.get_read_pos(), 4u);
    EXPECT_FALSE(reader.set_read_pos(7));
}

TEST(Packets, AFixedBufferIsNeverOverrun) {
    char buffer[9];
    // The writer is told of eight bytes, and the ninth is a guard. Four for the int and three for
    // the text make 7. The eighth stays reserved for a closing zero, so 'd' is refused, and so is
    // a write position of 8.
    EPacket2 writer(buffer, 8);
    buffer[8] = '!';
    writer << 1 << "abc";
    EXPECT_TRUE(writer.good());
    writer << 'd';
    EXPECT_FALSE(writer.good());
    EXPECT_EQ(writer.size(), 7u);
    EXPECT_STREQ(buffer + 4, "abc");
    EXPECT_EQ(buffer[8], '!');
    EXPECT_FALSE(writer.set_write_pos(8));
    writer.clear();
    EXPECT_EQ(buffer[0], 0);
}

TEST(MemNode, KeepsAZeroBehindWhatWasWritten) {
    MemNode node;
    EXPECT_FALSE(node.push("a", 1));
    node.init(512);
    EXPECT_EQ(node.size(), 512u);
    EXPECT_TRUE(node.push("hello", 5));
    EXPECT_TRUE(node.push(77u));
    EXPECT_EQ(node.get_write_pos(), 9u);
    EXPECT_EQ(node.get_buff()[9], 0);

    char text[6] = "";
    unsigned int number = 0;
    EXPECT_TRUE(node.pop(text, 5));
    EXPECT_TRUE(node.pop(reinterpret_cast<char*>(&number), 4));
    EXPECT_STREQ(text, "hello");
    EXPECT_EQ(number, 77u);
    EXPECT_FALSE(node.pop(text, 1));
}

TEST(MemNode, HoldsWhatFitsAndRefusesTheRest) {
    MemNode node;
    node.init(16);
    // The room is the requested size plus the slack, less one byte for the zero behind the
    // content. The push that is one byte too long must store nothing, or the fitting one after it
    // would fail.
    std::string bytes(16 + MemNode::kSlack - 1, 'x');
    EXPECT_FALSE(node.push(bytes.data(), bytes.size() + 1));
    EXPECT_TRUE(node.push(bytes.data(), bytes.size()));
    EXPECT_FALSE(node.push("y", 1));
    EXPECT_FALSE(node.set_write_pos(16 + MemNode::kSlack));
    EXPECT_FALSE(node.set_read_pos(node.get_write_pos() + 1));
    node.init(9999);  // the memory stays
    EXPECT_EQ(node.size(), 16u);
    EXPECT_EQ(node.get_write_pos(), 0u);
}

TEST(Allocator, HandsNodesOutAgain) {
    Allocator<512u, 4u> pool;
    pool.init_allocator(1);
    // A wish is rounded up to a node size of the pool, so 513 gets 1024. Above the largest, 2048,
    // the node is made exactly as large as asked.
    for (auto [wanted, given] :
         {std::pair{1u, 512u}, {512u, 512u}, {513u, 1024u}, {2048u, 2048u}, {2049u, 2049u}}) {
        MemNode* node = pool.query_node(wanted);
        EXPECT_EQ(node->size(), given);
        pool.recover_node(node);
    }

    MemNode* first = pool.query_node(100);
    MemNode* second = pool.query_node(100);  // the class is empty: a new one
    first->push("used", 4);
    pool.recover_node(first);
    pool.recover_node(second);
    // A wish for 300 is met by the same size as one for 100, so the node returned first comes
    // back, with its write position at 0 again.
    EXPECT_EQ(pool.query_node(300), first);
    EXPECT_EQ(first->get_write_pos(), 0u);
    pool.recover_node(first);
}
