#pragma once

#include "protobuf/Bounds.h"
#include "protobuf/ParseMessage.h"
#include "systems/EventSystem.h"
#include "systems/NetSystem.h"
#include "systems/PacketFactoryManager.h"
#include "systems/Remembered.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"

// The handler of one reply message, made from a table row. A module's source holds a function for each reply
// and, at its end, the table that the handlers' floor hands in:
//     static void onUseItem(const SC21202& reply) { ... }
//     static void onHeartbeat(const SC21004& reply) { ... }
//     const PacketFactoryTable kItemReplies = {
//         handledBy<onUseItem, useFailed>,
//         handledQuietly<onHeartbeat>,
//     };
// The function gets whole messages only, whose lists and numbers lie within protobuf/Bounds.h: a damaged one
// counts as lost and changes nothing. The second
// function, where there is one, runs when the request will not get this reply.
//
// The request has ended before the handler runs, and with it the waiting, unless the player waits for another
// one as well: a request that the handler sends shows the waiting window again.
template <class Reply>
class NetPacketFactory : public IPacketFactory {
public:
    using Handler = void (*)(const Reply& reply);
    using ExceptionHandler = void (*)();

    explicit NetPacketFactory(Handler handler, ExceptionHandler exceptionHandler = nullptr,
                              bool isQuiet = false)
        : m_handler(handler), m_exceptionHandler(exceptionHandler), m_isQuiet(isQuiet) {}

    unsigned int GetPacketType() override { return Reply::PB_PackType; }

    void OnPacketHandler(const char* bytes, unsigned int length) override {
        PlayerChanges::Handling handling;
        Reply reply;
        if (canBeWithinBounds(bytes, length, *Reply::descriptor()) && parseMessage(bytes, length, reply) &&
            keepWithinBounds(reply)) {
            if (endRequest(Reply::PB_PackType, true, m_isQuiet)) m_handler(reply);
            return;
        }
        if (!m_isQuiet && EventSystem::m_pMySelf)
            EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
        if (NetSystem::m_pMySelf) NetSystem::m_pMySelf->RejectReply();
    }

    void OnExceptionHandler() override {
        PlayerChanges::Handling handling;
        endRequest(Reply::PB_PackType, false, m_isQuiet);
        if (m_exceptionHandler) m_exceptionHandler();
    }

private:
    Handler m_handler;
    ExceptionHandler m_exceptionHandler;
    bool m_isQuiet;
};

template <auto handler, void (*exceptionHandler)() = nullptr>
std::unique_ptr<IPacketFactory> handledBy() {
    return std::make_unique<decltype(NetPacketFactory(handler))>(handler, exceptionHandler);
}

template <auto handler>
std::unique_ptr<IPacketFactory> handledQuietly() {
    return std::make_unique<decltype(NetPacketFactory(handler))>(handler, nullptr, true);
}
