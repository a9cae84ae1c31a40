#pragma once

#include <google/protobuf/message.h>

#include <functional>
#include <map>
#include <string>

#include "PBGameModel_1.pb.h"

// What the server remembers of one account, as long as it runs.
struct Player {
    long long accountId = 0;
    std::string sessionId;  // of the last login
    PB_Player record;       // without playerId until the role is created
    std::map<std::string, std::pair<unsigned, std::string>> answered;  // reply opcode and bytes by sequence
};

// Where a reply from its text file is not enough, a function stands beside it: it gets the request and the
// reply as the file has it, and changes both the player and the reply. See Handlers.cpp, one function an
// opcode.
using Handler = std::function<void(Player& player, const google::protobuf::Message& request,
                                   google::protobuf::Message& reply)>;

// Null when the text file says it all.
const Handler* findHandler(unsigned requestOpcode);
