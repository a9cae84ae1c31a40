#pragma once

#include <string>
#include <vector>

namespace google::protobuf {
class Message;
}

// What the schemas say about one opcode.
struct OpcodeInfo {
    unsigned opcode = 0;
    unsigned reply = 0;              // of a request: what the server answers; 0 when it answers nothing
    std::vector<unsigned> requests;  // of a reply: the requests that it answers; empty for the error replies
    bool overPushChannel = false;    // a request that travels over the push channel instead of HTTP
    const google::protobuf::Message* prototype = nullptr;  // prototype->New() makes an empty message
};

// Null for an opcode that no message has.
const OpcodeInfo* findOpcode(unsigned opcode);

// The opcode of a request or reply; 0 for a plain record.
unsigned opcodeOf(const google::protobuf::Message& message);

// The message's name for logs and tools, "SC21002"; "opcode 5" when no message has it.
std::string opcodeName(unsigned opcode);

// CS23803 asks for the details of a market activity; its reply depends on the activity's kind, the label's
// `handleType`. An unknown kind is answered like the first one.
unsigned activityDetailReply(int handleType);
