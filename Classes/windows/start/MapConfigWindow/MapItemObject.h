#pragma once

#include <functional>
#include <vector>

#include "engine/Text.h"
#include "engine/Widget.h"

class FighterObject;

// A thing that the map editor has put on a map: a monster with its living figure, or an effect, which belongs
// to a layer of the map or lies over the whole scene. Buildings know who stands on them.
class MapItemObject : public engine::ImageView {
public:
    enum MapItemType { Monster = 0, MapEffect = 1, SceneEffect = 2 };
    enum SubItemType { NoSubType = -1, PlainMonster = 0, Building = 1, Bucket = 2, Protected = 3 };

    // Null for a monster that the tables lack.
    static MapItemObject* create(int templateId, int mapItemType) {
        return engine::make<MapItemObject>(templateId, mapItemType);
    }
    bool init(int templateId, int mapItemType);
    MapItemObject();
    ~MapItemObject() override;

    void setObjectId(int64_t id) { m_nObjectId = id; }
    int64_t getObjectId() const { return m_nObjectId; }
    int getTemplateId() const { return m_nTemplateId; }
    int getMapItemtype() const { return m_nMapItemType; }
    int getSubItemType() const { return m_nSubItemType; }
    void setLayerId(int id);
    int getLayerId() const { return m_nLayerId; }
    // Who moves an effect to another layer when its "ChangeLayer" is touched.
    void setLayerCallFun(std::function<void(MapItemObject*)> change) { m_changeLayer = std::move(change); }

    // Of those who stand on buildings. What can't be is refused with a tip.
    MapItemObject* getOwner() const;
    void setOwner(MapItemObject* building);
    static bool isOnBuilding(const MapItemObject& monster) { return monster.getOwner() != nullptr; }
    void addStandMonster(MapItemObject* monster);
    void removeStandMonset(MapItemObject* monster);
    void removeFromOwner();
    void removeAllStandMonset();
    std::vector<MapItemObject*> getStandVec() const { return m_standing; }

    void changeTemplateId(int templateId);  // only to a monster of the same kind

    void Tick();
    void Destroy();
    void setIsValid(bool valid);  // whatever is said: it goes, if it is on the screen

private:
    bool addMonster();
    void addEffect();
    engine::Text* addLabel(const char* text, engine::Vec2 position);
    void endFighter();

    int m_nTemplateId = 0;
    int m_nMapItemType = Monster;
    int m_nSubItemType = NoSubType;
    int64_t m_nObjectId = -1;
    int m_nLayerId = 0;
    engine::Ref<FighterObject> m_pFighter;
    MapItemObject* m_pOwner = nullptr;  // the manager keeps both until they are deleted
    std::vector<MapItemObject*> m_standing;
    engine::Text* m_pLayerLabel = nullptr;
    std::function<void(MapItemObject*)> m_changeLayer;
};
