#pragma once

#include <vector>

#include "base/Singleton.h"
#include "windows/start/MapConfigWindow/MapItemObject.h"

// Everything that the map editor has put on its map, in the order in which it came. Monsters are numbered in
// it from 0 on: by these numbers a saved map names who stands on which building.
class MapItemObjectManager : public vestra_win::Singleton<MapItemObjectManager> {
public:
    static constexpr int64_t kNoNumber = 2147483647;  // of effects

    void InsertObject(MapItemObject* item) { m_items.push_back(item); }
    void DeleteObject(MapItemObject* item);
    void DeleteAllObject();
    void Destroy() { DeleteAllObject(); }
    void Tick();

    MapItemObject* getMapItemObject(int64_t objectId) const;  // a monster; null for nobody
    std::vector<MapItemObject*> GetFighterObjectList() const { return listOf(MapItemObject::Monster); }
    std::vector<MapItemObject*> GetEffectObjectList() const { return listOf(MapItemObject::MapEffect); }
    std::vector<MapItemObject*> GetSceneEffectObjectList() const {
        return listOf(MapItemObject::SceneEffect);
    }

private:
    std::vector<MapItemObject*> listOf(int type) const;

    std::vector<engine::Ref<MapItemObject>> m_items;
};
