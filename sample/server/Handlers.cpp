#include "PBGameMessage_1.pb.h"
#include "PBLoginMessage_1.pb.h"
#include "sample/server/Player.h"

namespace {

void onLogin(Player& player, const CS11001& request, SC11002& reply) {
    reply.set_accountid(player.accountId);
    reply.set_sessionid(player.sessionId);
    reply.set_platformaccountid(request.platformaccountid());
    if (player.record.has_playerid()) {
        PB_AccountLoginHistory& history = *reply.add_loginhistories();
        history.set_serverid(1);
        history.set_rolename(player.record.name());
    }
}

void onEnterGame(Player& player, const CS21001&, SC21002& reply) {
    // An account without a role is sent to create one.
    if (player.record.has_playerid()) *reply.mutable_player() = player.record;
}

void onCreateRole(Player& player, const CS21009& request, SC21010& reply) {
    PB_Player& record = *reply.mutable_player();
    record.set_playerid(1000 + player.accountId);
    record.set_name(request.newname());
    record.set_roletype(request.roletype());
    player.record = record;
}

template <class Request, class Reply>
std::pair<const unsigned, Handler> handledBy(void (*handler)(Player&, const Request&, Reply&)) {
    return {Request::PB_PackType, [handler](Player& player, const google::protobuf::Message& request,
                                            google::protobuf::Message& reply) {
                handler(player, static_cast<const Request&>(request), static_cast<Reply&>(reply));
            }};
}

const std::map<unsigned, Handler> kHandlers = {
    handledBy(onLogin),
    handledBy(onEnterGame),
    handledBy(onCreateRole),
};

}  // namespace

const Handler* findHandler(unsigned requestOpcode) {
    auto found = kHandlers.find(requestOpcode);
    return found == kHandlers.end() ? nullptr : &found->second;
}
