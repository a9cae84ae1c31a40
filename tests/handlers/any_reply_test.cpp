#include "tests/handlers/RandomMessage.h"
#include "tests/handlers/TestServer.h"

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/common_interface_defs.h>
#endif

// What is handled when a sanitizer ends the program.
static char g_handled[100];
extern "C" void __ubsan_on_report() {
    std::fprintf(stderr, "\nIt happened with %s\n", g_handled);
}

namespace {

// Whatever a server sends, whole, cut off or damaged, in any order and in any scene: the game goes on.
// RUNS=100 tries longer, SEED=5 begins elsewhere.
int setting(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

class AnyReply : public testing::Test {
protected:
    AnyReply() : m_seed(setting("SEED", 1)), m_messages(m_seed) {
        m_server.fillTables(6);
        m_server.start();
#if defined(__SANITIZE_ADDRESS__)
        __sanitizer_set_death_callback(__ubsan_on_report);
#endif
    }

    void handle(const char* what, const OpcodeInfo& info, const std::string& bytes) {
        std::snprintf(g_handled, sizeof g_handled, "%s %s, SEED=%d", what, opcodeName(info.opcode).c_str(),
                      m_seed);
        m_server.receive(info.opcode, bytes);
        if (m_messages.below(4) == 0) m_server.confirm();
        if (m_messages.below(4) == 0) m_server.closeRewards();
        StateManagers::m_pMySelf->Tick();
        m_server.diary.clear();
    }

    const int m_seed;
    TestServer m_server;
    RandomMessage m_messages;
};

}  // namespace

TEST(EveryReply, HasItsHandler) {
    TestServer server;
    // Nobody sends the requests of these.
    const std::set<unsigned> unused = {10002, 21028, 21606, 23416, 24302, 24304};
    for (unsigned opcode = 10000; opcode < 25000; opcode++) {
        bool isReply = opcodeName(opcode).substr(0, 2) == "SC";
        EXPECT_EQ(server.handles(opcode), isReply && !unused.count(opcode)) << opcode;
    }
}

TEST_F(AnyReply, LeavesTheGameWhole) {
    std::vector<const OpcodeInfo*> replies;
    for (unsigned opcode = 10000; opcode < 25000; opcode++)
        if (m_server.handles(opcode)) replies.push_back(findOpcode(opcode));
    ASSERT_GT(replies.size(), 30u);

    for (int run = setting("RUNS", 12); run > 0; run--) {
        m_server.runScene(IScene::eSceneSubType(m_messages.below(16)));
        std::shuffle(replies.begin(), replies.end(), std::mt19937(m_seed + run));
        for (const OpcodeInfo* info : replies) {
            std::unique_ptr<google::protobuf::Message> reply(info->prototype->New());
            handle("an empty", *info, "");
            m_messages.fill(*reply);
            std::string bytes = reply->SerializeAsString();
            handle("a whole", *info, bytes);
            if (bytes.empty()) continue;
            handle("a cut", *info, bytes.substr(0, m_messages.below(int(bytes.size()))));
            for (int i = 0; i < 3; i++)
                bytes[m_messages.below(int(bytes.size()))] = char(m_messages.below(256));
            handle("a damaged", *info, bytes);
            m_server.miss(info->opcode);
        }
    }
}
