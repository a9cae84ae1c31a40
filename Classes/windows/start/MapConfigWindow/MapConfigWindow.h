#pragma once

#include <map>
#include <memory>

#include "logic/frame/SceneMap.h"
#include "ui/IWindow.h"
#include "windows/start/MapConfigWindow/MapItemObjectManager.h"

class PB_Map_DataPacket;

// The map editor: places monsters and effects on the map of a battle, and saves what battles then read. For
// those who make the game: the login window opens it where the package allows ("ShowMapEditor").
class MapConfigWindow : public IWindow {
public:
    MapConfigWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum Adding { Nothing = -1, AddMonster = 1, AddMapEffect = 2, AddSceneEffect = 3 };

    void bindPanels();
    void fillLists();
    void fillList(const std::string& list, int count, const std::function<std::string(int)>& text,
                  const std::function<void(int, engine::Text*)>& choose);
    void chooseForAdding(Adding what, int index, engine::Text* entry);
    void markEntry(engine::Text* entry);

    void loadMapLayer(int mapId);
    void command(int tag);
    void bindStands(bool on);
    void zoom(float factor);
    void scroll(engine::TouchPhase phase);

    void addChosen();
    void addMonsterById();
    // Null for a template that isn't there.
    MapItemObject* add(int templateId, int type, engine::Vec2 position, int layerId = 0);
    engine::Node* layerOf(
        int layerId) const;  // an effect's place on the map; null when the map lacks the layer
    void changeLayer(MapItemObject* item);
    void deleteSelected();
    void onItemTouch(MapItemObject* item, engine::TouchPhase phase);
    void changeTemplates();
    void changeToElite();
    void showSelected();

    void save();
    void load();
    void show(const PB_Map_DataPacket& map);
    void describe(PB_Map_DataPacket& map) const;

    MapItemObjectManager m_items;
    Adding m_adding = Nothing;
    int m_nChosen = -1;
    int m_nMapId = -1;
    engine::Ref<FightingSceneMap> m_pSceneMap;
    std::map<int, engine::Node*> m_layers;  // where effects hang, by the layer's id
    engine::Weak<MapItemObject> m_pSelected;
    bool m_bBinding = false;
    engine::Vec2 m_dragStart;
    float m_fScrollStart = 0;
    engine::Ref<engine::ImageView> m_pFocus;       // marks the selected thing
    engine::Ref<engine::ImageView> m_pLabelFocus;  // marks the chosen entry
    std::string m_strFileName;                     // stays when the window closes
};
