/*
 * Collects rows about battle maps into one protobuf message per map name and writes each message
 * to its own file. A "map" row has to come first; rows of fighters and effects are then appended
 * to the message that it set up. A wrong row throws a Fault with its line, while trouble with the
 * disk only shows in the result of write.
 */
#include "Maps.h"

#include <filesystem>
#include <fstream>

#include "PBMapDataPacket.pb.h"

namespace tablec {

Maps::Maps() = default;
Maps::~Maps() = default;

static const std::map<std::string, std::set<std::string>> kColumns = {
    {"map", {"name", "layers", "weather"}},
    {"map_fighter", {"map", "monster", "x", "y", "object", "what", "on"}},
    {"map_effect", {"map", "effect", "x", "y", "layer"}}};

bool Maps::knows(const std::string& name) {
    return kColumns.count(name) > 0;
}

void Maps::add(const std::string& name, const lines::Line& line,
               const std::map<std::string, std::string>& cells) {
    for (const auto& [title, value] : cells)
        if (!kColumns.at(name).count(title)) throw lines::Fault(line, name + " has no \"" + title + "\"");
    auto number = [&](const char* title, double otherwise) {
        auto cell = cells.find(title);
        return cell == cells.end() ? otherwise : std::strtod(cell->second.c_str(), nullptr);
    };
    auto mapName = cells.find(name == "map" ? "name" : "map");
    if (mapName == cells.end()) throw lines::Fault(line, "the map has no name");

    PB_Map_DataPacket& map = m_maps[mapName->second];
    if (name == "map") {
        map.set_mapdatapacketid(int(number("layers", 1)));
        map.set_weathereffectid(int(number("weather", -1)));
        return;
    }
    // The lookup with [] has just made an entry for a new name, so the id that only a "map" row
    // sets tells whether the map was declared.
    if (!map.has_mapdatapacketid())
        throw lines::Fault(line, "there is no map \"" + mapName->second + "\" above");
    if (name == "map_effect") {
        PB_Map_EffectData& effect = *map.add_effectdata();
        effect.set_effectid(int(number("effect", -1)));
        effect.set_posx(float(number("x", 0)));
        effect.set_posy(float(number("y", 0)));
        effect.set_layer(int(number("layer", 0)));
        return;
    }
    PB_Map_MonsterData& fighter = *map.add_monsterdata();
    fighter.set_monsterid(int(number("monster", -1)));
    // The new fighter is already counted, so the first one without an id gets 1.
    fighter.set_objectid(int64_t(number("object", map.monsterdata_size())));
    fighter.set_subtype(int(number("what", 0)));
    fighter.set_ownerobjid(int64_t(number("on", -1)));
    fighter.set_posx(float(number("x", 0)));
    fighter.set_posy(float(number("y", 0)));
    // Only fighters read so far are searched, so a building's row stands above those on it:
    // object=5, then object=6 on=5, puts 6 into the list of 5.
    for (PB_Map_MonsterData& building : *map.mutable_monsterdata())
        if (building.objectid() == fighter.ownerobjid()) building.add_monserobjids(fighter.objectid());
}

void Maps::clear() {
    m_maps.clear();
}

bool Maps::write(const std::string& folder) const {
    const std::string maps = folder + "/ql_resource/mapdata/";
    std::error_code error;
    std::filesystem::create_directories(maps, error);
    bool written = true;
    for (const auto& [name, map] : m_maps) {
        std::string bytes = map.SerializeAsString();
        std::string length;
        // The length goes ahead of the message in four bytes, lowest first: 300 bytes give 44, 1,
        // 0, 0.
        for (int shift = 0; shift < 32; shift += 8)
            length += char(bytes.size() >> shift & 255);
        std::ofstream file(maps + name + ".data", std::ios::binary);
        file << length << bytes;
        // Flushing here shows a write error before the destructor closes the file. The remaining
        // maps are still written.
        written &= bool(file.flush());
    }
    return written;
}

}  // namespace tablec
