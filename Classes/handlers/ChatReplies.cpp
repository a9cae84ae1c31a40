#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Chat.pb.h"
#include "state/ChatManager.h"

static void onChatMessage(const SC23202& reply) {
    chat().InsertChatInfo(reply.chatmessage());
}

const PacketFactoryTable kChatReplies = {handledQuietly<onChatMessage>};
