/*
 * Binds the columns of the map tables to the fields of their rows and looks up the layers of
 * battle maps. AddRow files a layer under its map and layer id in an index of pointers, and the
 * lookups read that index rather than the rows. It has to be filled before they find anything and
 * emptied together with the rows.
 */
#include "tables/MapTables.h"

#include "tables/FieldText.h"

TABLE(WorldMapData, "worldmap_config") {
    COLUMN(m_nId);
    COLUMN(m_vecPicture).optional();
    COLUMN(m_vecSize).split(';', '|').optional();
}

TABLE(JourneyMapEffectData, "journeymap_effect") {
    COLUMN(m_nId);
    COLUMN(m_nJourneyType);
    COLUMN(m_nEffectId).link("effect");
    COLUMN(m_Position).split(';');
}

TABLE(MapWalkArea, "maplayer_walk_area") {
    COLUMN(m_nId).link("maplayer");
    COLUMN(m_nBottom);
    COLUMN(m_nTop);
}

// "object|monster;..."; the first monster of an object stays.
static bool readReplacements(MapMonsterGroupData& row, std::string_view text, int) {
    std::string_view entry, object, monster;
    while (fieldText::nextPiece(text, ';', entry)) {
        int64_t objectId = 0;
        int monsterId = 0;
        // An entry with a missing part or something that is no number is passed over without
        // refusing the row. "5|12;5|13;x|9" leaves just 12 for object 5.
        if (fieldText::nextPiece(entry, '|', object) && fieldText::nextPiece(entry, '|', monster) &&
            fieldText::number(object, objectId) && fieldText::number(monster, monsterId))
            row.m_mapMonster.emplace(objectId, monsterId);
    }
    return true;
}

TABLE(MapMonsterGroupData, "mapdata_monster_group") {
    COLUMN(m_nId);
    COLUMN(m_strMapData).size(1024).prefix("ql_resource/mapdata/");
    COLUMN_READ("monster", readReplacements, 0).link("monster", 1).optional();
}

TABLE(MapLayerItemData, "maplayer") {
    // A layer id may come back under another map. When the same pair comes twice, AddRow returns
    // false and the index keeps the first row.
    COLUMN(m_nMapId).key();
    COLUMN(m_nLayerId).key();
    COLUMN(m_fRatio);
    COLUMN(m_nTileCount);
    COLUMN(m_strTile).size(256);
    COLUMN(m_strEndTile).size(256).optional();
    COLUMN(m_Offset).split(';');
    COLUMN(m_strDescription).size(256).optional();
}

int MapLayerDataManager::GetMapIdByIndex(unsigned int index) const {
    // With maps 3, 7 and 12, index 1 gives 7. The iterator walks there step by step, so lookups by
    // id are the cheaper ones.
    return index < m_maps.size() ? std::next(m_maps.begin(), index)->first : -1;
}

const MapLayerDataManager::Layers* MapLayerDataManager::GetDataByIndex(unsigned int index) const {
    return index < m_maps.size() ? &std::next(m_maps.begin(), index)->second : nullptr;
}

const MapLayerDataManager::Layers* MapLayerDataManager::GetDataByID(int mapId) const {
    auto map = m_maps.find(mapId);
    return map == m_maps.end() ? nullptr : &map->second;
}

void MapLayerDataManager::Destroy() {
    // The index holds bare pointers to the rows, so it must not outlive them.
    m_maps.clear();
    TableRows::Destroy();
}
