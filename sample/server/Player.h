#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "PBGameModel_1.pb.h"

// What the server remembers of one account, as long as it runs.
struct Player {
    long long accountId = 0;
    std::string sessionId;  // of the last login
    PB_Player record;       // without playerId until the role is created
    int journeyId = 0;      // the stage whose battle is under way
    int goldBuyTimes = 0;
    long long energySince = 0;  // when the next point of energy began to grow; seconds
    std::map<std::string, std::pair<unsigned, std::string>> answered;  // reply opcode and bytes by sequence

    // Set by a handler that can't do what was asked: the player reads it instead of the reply, which isn't
    // sent.
    std::string refusal;

    // Properties: coins, level, energy. What changes is added to `changed`, which the reply brings.
    using Properties = google::protobuf::RepeatedPtrField<PB_RoleProperty>;
    long long amountOf(PB_RoleProperty::PB_RolePropertyType type) const;
    void change(PB_RoleProperty::PB_RolePropertyType type, long long difference, Properties* changed);
    // False, and a refusal, when he has too little.
    bool pay(PB_RoleProperty::PB_RolePropertyType type, long long price, Properties* changed);

    // Items; both answer what he has afterwards.
    PB_Item changeItem(int templateId, int difference);
    // A reward of coins or items reaches him, and the reply's result.
    void give(const PB_Reward& reward, PB_RewardsResult* result);
};

// Heroes, equipment, spars and items of a new role.
void addBelongings(PB_Player& player);

// Where a reply from its text file is not enough, a function stands beside it: it gets the request and the
// reply as the file has it, and changes both the player and the reply. Each module has a source of its own.
using Handler = std::function<void(Player& player, const google::protobuf::Message& request,
                                   google::protobuf::Message& reply)>;
using HandlerTable = std::map<unsigned, Handler>;  // by request opcode

template <class Request, class Reply>
std::pair<const unsigned, Handler> handledBy(void (*handler)(Player&, const Request&, Reply&)) {
    return {Request::PB_PackType, [handler](Player& player, const google::protobuf::Message& request,
                                            google::protobuf::Message& reply) {
                handler(player, static_cast<const Request&>(request), static_cast<Reply&>(reply));
            }};
}

// Null when the text file says it all.
const Handler* findHandler(unsigned requestOpcode);
