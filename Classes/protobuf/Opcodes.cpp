/*
 * Builds one table from opcode to message type out of the generated protobuf descriptors, and
 * answers the lookups from it. Messages that carry an opcode of their own become entries; then the
 * requests of the push channel are marked, and each reply learns which requests it answers. The
 * table is made at the first lookup and never changed afterwards, so pointers from findOpcode stay
 * good while the program runs.
 */
#include "protobuf/Opcodes.h"

#include <google/protobuf/descriptor.h>

#include "messages/MarketActivities.pb.h"

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FileDescriptor;
using google::protobuf::Message;
using google::protobuf::MessageFactory;

namespace {

const std::pair<PB_OpeActHandleType, unsigned> kActivityDetailReplies[] = {
    {continuous_login, 23804},
    {double_rewards, 23806},
    {discount, 23806},
    {common_time_limit_shop, 23810},
    {times_target, 23808},
    {journey_drop, 23806},
    {item_exchange, 23814},
    {hero_recruit, 23812},
    {day7Shop, 23832},
    {vipShop, 23834},
    {continuous_recharge, 23820},
    {consume_total, 23840},
    {daily_recharge, 23816},
    {image_ad, 23818},
    {single_recharge, 23880},
    {sign_recharge, 23882},
};

// The login of the push channel, its heartbeat and chat.
const unsigned kPushChannelRequests[] = {21023, 21025, 23201};

// PB_PackType is a message's own opcode, PB_PackRetType the one of its reply.
unsigned packetType(const Descriptor* message, const char* name) {
    // Finds values of enums nested in the message. A record has no such value, and 0 then stands
    // for "no opcode".
    const auto* value = message->FindEnumValueByName(name);
    return value ? value->number() : 0;
}

using Table = std::unordered_map<unsigned, OpcodeInfo>;

// Also those of the modules into which the schema is divided.
void addMessages(const FileDescriptor* file, Table& table) {
    // Goes down through public imports first. A file reached by two ways only writes the same
    // entries again.
    for (int i = 0; i < file->public_dependency_count(); ++i)
        addMessages(file->public_dependency(i), table);
    for (int i = 0; i < file->message_type_count(); ++i) {
        const Descriptor* type = file->message_type(i);
        OpcodeInfo info;
        info.opcode = packetType(type, "PB_PackType");
        if (!info.opcode) continue;  // a record
        info.reply = packetType(type, "PB_PackRetType");
        // The factory owns the prototype, so nobody may delete it.
        info.prototype = MessageFactory::generated_factory()->GetPrototype(type);
        table[info.opcode] = info;
    }
}

Table readSchemas() {
    Table table;
    for (const char* schema : {"PBGameMessage_1.proto", "PBLoginMessage_1.proto"})
        addMessages(DescriptorPool::generated_pool()->FindFileByName(schema), table);

    // at() throws for an opcode that no message has, so whatever is listed above must exist in the
    // schemas.
    for (unsigned request : kPushChannelRequests)
        table.at(request).overPushChannel = true;

    // A set, because several kinds share a reply: 23806 stands three times in the list, but gets
    // CS23803 as its request once.
    std::set<std::pair<unsigned, unsigned>> answers;  // request, reply
    for (const auto& [opcode, info] : table)
        if (info.reply) answers.insert({opcode, info.reply});
    for (auto [kind, reply] : kActivityDetailReplies)
        answers.insert({CS23803::PB_PackType, reply});
    for (auto [request, reply] : answers)
        table.at(reply).requests.push_back(request);
    return table;
}

const Table& opcodes() {
    static const Table table = readSchemas();
    return table;
}

}  // namespace

const OpcodeInfo* findOpcode(unsigned opcode) {
    auto it = opcodes().find(opcode);
    return it == opcodes().end() ? nullptr : &it->second;
}

unsigned opcodeOf(const Message& message) {
    return packetType(message.GetDescriptor(), "PB_PackType");
}

std::string opcodeName(unsigned opcode) {
    const OpcodeInfo* info = findOpcode(opcode);
    return info ? info->prototype->GetTypeName() : "opcode " + std::to_string(opcode);
}

unsigned activityDetailReply(int handleType) {
    for (auto [kind, reply] : kActivityDetailReplies)
        if (kind == handleType) return reply;
    return SC23804::PB_PackType;
}
