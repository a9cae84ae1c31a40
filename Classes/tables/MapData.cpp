/*
 * Reads a battle map from a file that holds a four-byte length and then the message. The loading
 * form hands an empty packet to the reading form and drops its result, so a failure leaves that
 * packet empty.
 */
#include "tables/MapData.h"

#include "PBMapDataPacket.pb.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "protobuf/ParseMessage.h"

namespace UtilityHelpFunction {

PB_Map_DataPacket loadMapdataPacket(std::string name) {
    PB_Map_DataPacket packet;
    readMapdataPacket(std::move(name), packet);
    return packet;
}

bool readMapdataPacket(std::string name, PB_Map_DataPacket& packet) {
    if (name.find('/') == std::string::npos) name = "ql_resource/mapdata/" + name;
    if (name.find(".data") == std::string::npos) name += ".data";

    // The length of the message in four bytes, the lowest first, then the message.
    static const size_t kHeader = 4;
    std::optional<std::string> content = engine::Files::get().read(name);
    if (!content || content->size() < kHeader) {
        engine::log("get file data [%s] failed", name.c_str());
        return false;
    }
    const auto* bytes = reinterpret_cast<const unsigned char*>(content->data());
    // The bytes 2C 01 00 00 give 44 + 256 = 300. The last byte is widened before its shift,
    // because from 128 on the result would not fit an int.
    size_t length = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | size_t(bytes[3]) << 24;
    PB_Map_DataPacket map;
    // The subtraction can't wrap, since contents shorter than the header were turned away above.
    // Parsing goes into a packet of its own, so that a damaged message leaves the caller's
    // untouched.
    if (length > content->size() - kHeader || !parseMessage(bytes + kHeader, length, map)) {
        engine::log("get file data [%s] failed: it is damaged", name.c_str());
        return false;
    }
    packet = std::move(map);
    return true;
}

}  // namespace UtilityHelpFunction
