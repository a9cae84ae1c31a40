#pragma once

// Handles the server messages of one opcode, replies and pushes alike. Most are made from a table row: see
// NetPacketFactory.h. Main thread only.
class IPacketFactory {
public:
    virtual ~IPacketFactory() = default;

    virtual unsigned int GetPacketType() = 0;  // the opcode

    // A message has come. Its bytes are lent for the length of the call.
    virtual void OnPacketHandler(const char* bytes, unsigned int length) = 0;

    // A request that waited for this opcode will not get it: another one came, whose handler has just run, or
    // the request was lost and is not worth sending again.
    virtual void OnExceptionHandler() = 0;

    // The transfer of such a request failed. True: dealt with; false: the current procedure decides.
    virtual bool OnConnectExceptionHandler() { return false; }
};
