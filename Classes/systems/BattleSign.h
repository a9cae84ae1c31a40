#pragma once

namespace google::protobuf {
class Message;
}

// Signs the report of a battle's result: the last thing to do before it is sent. A server that knows the
// session can then tell that the report belongs to it and came as it was made. It can't tell whether the
// battle was fought honestly.
//
// To be signed are all reports of tower defence, corps dungeon, team boss and world boss, and those of won
// battles in the journey, the arena, the space ruins and the hero league. The others travel without a
// signature.
//
// The seal is the field `digitalSign.hmac`: HMAC-SHA-256 in small hexadecimal digits, with the session id as
// its key, over the opcode in decimal and the message as it is written without that field. It covers whatever
// else the battle has put into the signature.
void signBattleReport(google::protobuf::Message& report);
