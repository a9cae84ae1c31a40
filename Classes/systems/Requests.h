#pragma once

#include <functional>

namespace google::protobuf {
class Message;
}

// Sends a request to the server and shows the waiting window, which the reply's handler takes away again.
// Both opcodes come from the message itself. The few messages of the push channel go there; they have no
// reply, so nobody waits for one.
void send(const google::protobuf::Message& request);

// The same for a request whose reply depends on more than its type: CS23803, with activityDetailReply(kind).
void send(const google::protobuf::Message& request, unsigned replyOpcode);

// For requests that the game makes by itself while the player goes on playing: heartbeats, reports from a
// battle. No waiting window.
void sendQuietly(const google::protobuf::Message& request);

// Hears once how the request that was sent last ends: its reply has come and will now be handled, or it never
// will, since the server has refused or cannot be reached. Windows call waitForReply() instead.
void whenAnswered(std::function<void(bool hasCome)> ended);
// Who handles replies says so, and who ends the player's session: whoever waits then is forgotten.
void endRequest(unsigned replyOpcode, bool hasCome);
void forgetRequests();

// Tests look at requests with it: they go to `sink` instead of the network. An empty function ends that.
using RequestSink = std::function<void(const google::protobuf::Message& request, unsigned replyOpcode)>;
void setRequestSink(RequestSink sink);
