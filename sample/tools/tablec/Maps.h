#pragma once

#include <map>
#include <string>

#include "sample/tools/Lines.h"

class PB_Map_DataPacket;

namespace tablec {

// The maps of battles: which layers they show and who stands where. In the sources they are written like
// rows:
//     map name=pier layers=1
//     map_fighter map=pier monster=1010103 x=700 y=120 object=1
//     map_effect map=pier effect=7203 x=400 y=300 layer=0
// The object's id tells the fighters of a map apart, "on" names the building that one stands on, and `what`
// is 0 a monster, 1 a building, 2 a sweeper, 3 somebody to protect.
class Maps {
public:
    Maps();
    ~Maps();

    static bool knows(const std::string& name);
    void add(const std::string& name, const lines::Line& line,
             const std::map<std::string, std::string>& cells);
    void clear();
    // As ".data" files below "ql_resource/mapdata".
    bool write(const std::string& folder) const;

private:
    std::map<std::string, PB_Map_DataPacket> m_maps;
};

}  // namespace tablec
