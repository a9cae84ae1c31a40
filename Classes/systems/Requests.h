#pragma once

#include <functional>

namespace google::protobuf {
class Message;
}

// Sends a request to the server and shows the waiting window until it has ended: answered, refused or given
// up. Both opcodes come from the message itself. The few messages of the push channel go there; they have no
// reply, so nobody waits for one.
void send(const google::protobuf::Message& request);

// The same for a request whose reply depends on more than its type: CS23803, with activityDetailReply(kind).
void send(const google::protobuf::Message& request, unsigned replyOpcode);

// For requests that the game makes by itself while the player goes on playing: reports from a battle, what he
// has seen. No waiting window, unless one is lost and has to be sent again.
void sendQuietly(const google::protobuf::Message& request);

// For what the game asks again and again: is there anything new? The same, and the answer brings news to what
// is open, wherever the player is by then: it opens no window and closes none, leads nowhere and ends no
// battle. The floors that do these things see to it; a handler needs answersPoll() for the rest only.
void poll(const google::protobuf::Message& request);
bool answersPoll();       // while such an answer is handled
bool answersHeartbeat();  // of every minute
// The heartbeat of every minute, at once: red dots, what is open today, what has grown since.
void pollHeartbeat();

// The same for what an open window shows. Its answer knows nothing of what the player has asked for himself
// since: a gift that he has taken, a page that he has turned to. No handler gets it then.
void pollForWindow(const google::protobuf::Message& request);
// Whether that has happened since this was asked the last time: the window still shows what was.
bool isNewsMissing();

// Hears once how the request that was sent last ends: its reply has come and will now be handled, or it never
// will, since the server has refused or cannot be reached. Windows call waitForReply() instead.
void whenAnswered(std::function<void(bool hasCome)> ended);

// Each request has a number of its own; by it the server knows one that comes twice, and the game whose
// answer has come. That of the request that was sent last, 0 when nothing will answer it:
long long lastRequest();
bool isOpen(long long request);
// The player waits for it from now on. `event` opens the waiting window.
void awaitReply(long long request, int event);
bool isReplyAwaited();  // he waits for any

// Whose answer is being handled; 0 for what nobody has asked for.
long long answeredRequest();

// For who delivers answers. While one of these lives, whatever is handled answers that request.
class AnswerTo {
public:
    explicit AnswerTo(long long request);
    ~AnswerTo();
    AnswerTo(const AnswerTo&) = delete;
    AnswerTo& operator=(const AnswerTo&) = delete;

private:
    const long long m_before;
    const bool m_wasPoll;
};
// The request that is being answered has ended, if this is the reply that it waits for. Where nobody has said
// which one that is, it is the oldest that waits for this reply. Replies that answer nothing are quiet: they
// end nobody's waiting. False when the reply is not to be handled: see pollForWindow().
bool endRequest(unsigned replyOpcode, bool hasCome, bool isQuiet = false);

// For the network system: a request begins; the player's session ends, and whoever waits is forgotten.
long long openRequest(unsigned replyOpcode);
void forgetRequests();

// Tests look at requests with it: they go to `sink` instead of the network. An empty function ends that.
using RequestSink = std::function<void(const google::protobuf::Message& request, unsigned replyOpcode)>;
void setRequestSink(RequestSink sink);
