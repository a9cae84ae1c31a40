#pragma once

#include "protobuf/ParseMessage.h"
#include "systems/NetSystem.h"
#include "systems/PacketFactoryManager.h"

// The handler of one reply message, made from a table row. A module's source holds a function for each reply
// and, at its end, the table that the handlers' floor hands in:
//     static void onEnterGame(const SC21002& reply) { ... }
//     const PacketFactoryTable kSessionReplies = {
//         handledBy<onEnterGame, requestFailed>,
//         handledBy<onHeartbeat>,
//     };
// The second function, where there is one, runs when the request will not get this reply.
template <class Reply>
class NetPacketFactory : public IPacketFactory {
public:
    using Handler = void (*)(const Reply& reply);
    using ExceptionHandler = void (*)();

    explicit NetPacketFactory(Handler handler, ExceptionHandler exceptionHandler = nullptr)
        : m_handler(handler), m_exceptionHandler(exceptionHandler) {}

    unsigned int GetPacketType() override { return Reply::PB_PackType; }

    void OnPacketHandler(const char* bytes, unsigned int length) override {
        Reply reply;
        if (parseMessage(bytes, length, reply)) {
            m_handler(reply);
        } else if (NetSystem::m_pMySelf) {
            NetSystem::m_pMySelf->RejectReply();
        }
    }

    void OnExceptionHandler() override {
        if (m_exceptionHandler) m_exceptionHandler();
    }

private:
    Handler m_handler;
    ExceptionHandler m_exceptionHandler;
};

template <auto handler, void (*exceptionHandler)() = nullptr>
std::unique_ptr<IPacketFactory> handledBy() {
    return std::make_unique<decltype(NetPacketFactory(handler))>(handler, exceptionHandler);
}
