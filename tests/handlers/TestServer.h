#pragma once

#include "handlers/Replies.h"
#include "systems/EventIds.h"
#include "tests/state/TestGame.h"

// The game with the handlers of all server messages.
//     TestServer server;
//     server.start();
//     server.receive<SC21204>("itemSellResult { roleProperties { type: gold value: 150 } }");
//     EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 1", "tip 50", "event 308"));
class TestServer : public TestGame {
public:
    TestServer() {
        m_factories.Init();
        provideReplyHandlers();
        EventSystem::m_pMySelf->PushEvent(EventId::kVersionUpdated, "0");
    }
    ~TestServer() override { m_factories.Destroy(); }

    template <class Reply>
    void receive(const std::string& text = "") {
        receive(Reply::PB_PackType, message<Reply>(text).SerializeAsString());
    }
    void receive(unsigned opcode, const std::string& bytes) {
        IPacketFactory* handler = m_factories.GetPacketFactoryByType(opcode);
        ASSERT_NE(handler, nullptr) << opcode;
        handler->OnPacketHandler(bytes.data(), bytes.size());
    }
    // The request will not get this reply.
    template <class Reply>
    void miss() {
        miss(Reply::PB_PackType);
    }
    void miss(unsigned opcode) { m_factories.GetPacketFactoryByType(opcode)->OnExceptionHandler(); }
    bool handles(unsigned opcode) const { return m_factories.GetPacketFactoryByType(opcode) != nullptr; }

private:
    PacketFactoryManager m_factories;
};
