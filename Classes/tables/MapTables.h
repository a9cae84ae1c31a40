#pragma once

#include <map>

#include "tables/TDataManager.h"

// A strip of the world map: pictures laid side by side, with their sizes. The strips follow each other in the
// order of their ids.
struct WorldMapData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<std::string> m_vecPicture;
    std::vector<engine::Vec2> m_vecSize;  // width and height
};

// Something that moves on the world map.
struct JourneyMapEffectData : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nJourneyType = 0;  // on the map of this type
    int m_nEffectId = -1;
    engine::Vec2 m_Position;
};

// Between which heights fighters walk on a battle map (the id).
struct MapWalkArea : IData {
    static const Table& table();
    int m_nId = -1;
    int m_nBottom = 0;
    int m_nTop = 0;
};

// A battle map with other monsters than it was drawn with.
struct MapMonsterGroupData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strMapData;
    std::map<int64_t, int> m_mapMonster;  // by the object's id on the map
};

// A layer of a battle map: a picture repeated side by side, and another one at the end.
struct MapLayerItemData : IData {
    static const Table& table();
    int m_nMapId = -1;
    int m_nLayerId = 0;  // 0 is the ground
    float m_fRatio = 0;  // how much of the camera's movement it takes part in
    int m_nTileCount = 0;
    std::string m_strTile;
    std::string m_strEndTile;
    engine::Vec2 m_Offset;
    std::string m_strDescription;
};

class MapLayerDataManager : public TableRows<MapLayerItemData>,
                            public vestra_win::Singleton<MapLayerDataManager> {
public:
    using TableRows::TableRows;
    using Layers = std::map<int, const MapLayerItemData*>;  // by layer id

    // Maps count in the order of their ids. Null or -1 for a map that isn't there.
    unsigned int GetDataNumber() const { return unsigned(m_maps.size()); }
    int GetMapIdByIndex(unsigned int index) const;
    const Layers* GetDataByIndex(unsigned int index) const;
    const Layers* GetDataByID(int mapId) const;

    void Destroy() override;

private:
    bool AddRow(MapLayerItemData& row) override {
        return m_maps[row.m_nMapId].emplace(row.m_nLayerId, &row).second;
    }

    std::map<int, Layers> m_maps;
};
