#pragma once

#include <string>

class PB_Map_DataPacket;

namespace UtilityHelpFunction {

// The map of a battle, as the map editor has saved it. A bare name is looked for among the map data; ".data"
// may be left out. Empty, with a line in the log, when the file can't be read.
PB_Map_DataPacket loadMapdataPacket(std::string name);
// The same for who must know: false, and the packet stays as it was, when there is no such file or it is
// damaged.
bool readMapdataPacket(std::string name, PB_Map_DataPacket& packet);

}  // namespace UtilityHelpFunction
