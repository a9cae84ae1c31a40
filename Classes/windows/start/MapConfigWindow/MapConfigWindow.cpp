/*
 * Runs the map editor. Touched list entries set what to add next, and the numbered labels go
 * through one command switch that adds, deletes, binds, zooms and opens the file panels. Whatever
 * is placed goes through add(), which hangs it under its parent node and hands it to m_items;
 * saving turns those lists into a protobuf message, and loading clears them and adds each row
 * again. The selected thing is shared state: touches set it, commands act on it, and each tick
 * redraws its marker and labels.
 */
#include "windows/start/MapConfigWindow/MapConfigWindow.h"

#include "PBMapDataPacket.pb.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/ListView.h"
#include "engine/Log.h"
#include "engine/TextInput.h"
#include "systems/events/StartEvents.h"
#include "tables/MapData.h"
#include "tables/MapTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "ui/WidgetTip.h"

using engine::Text;
using engine::TextField;
using engine::TouchPhase;
using engine::Vec2;

namespace {

constexpr int kWeather = 1000;
constexpr int kLowestLayer = -2;
constexpr size_t kLargestMap = 10240;  // bytes of the message

// The three table getters dereference the shared pointers unchecked, so the tables must exist
// before this window opens.
const MonsterDataManager& monsters() {
    return *MonsterDataManager::m_pMySelf;
}
const TDataManager<EffectData>& effects() {
    return *TDataManager<EffectData>::m_pMySelf;
}
const MapLayerDataManager& maps() {
    return *MapLayerDataManager::m_pMySelf;
}

void tellError() {
    WidgetTip::ShowTip("error");
}

Vec2 screenMiddle() {
    const engine::Size screen = engine::Director::get().getWinSize();
    return {screen.width / 2, screen.height / 2};
}

// Each number is followed by a comma, the last one too: 3 and 7 give "3,7,".
std::string numbersOf(const std::vector<MapItemObject*>& items) {
    std::string text;
    for (const MapItemObject* item : items)
        text += std::to_string(item->getObjectId()) + ",";
    return text;
}

void logInput(TextField::Event event) {
    // Indexed by the event's number, so the names must keep the order of TextField::Event.
    static const char* const kNames[] = {"TEXTFIELD_EVENT_ATTACH_WITH_IME", "TEXTFIELD_EVENT_DETACH_WITH_IME",
                                         "TEXTFIELD_EVENT_INSERT_TEXT", "TEXTFIELD_EVENT_DELETE_BACKWARD"};
    engine::log("%s", kNames[int(event)]);
}

// Battles look among the updates first, so that they read a saved map from then on. Before the file is there
// nothing of an older one is touched.
bool writeMap(const std::string& name, const std::string& message) {
    const std::string folder = engine::Files::get().writablePath() + "download/ql_resource/mapdata/";
    const std::string path = folder + name + ".data";
    const auto size = uint32_t(message.size());
    // The file begins with the message's length in four bytes, the lowest first: 300 bytes give
    // 44, 1, 0, 0. The message follows directly.
    const std::string content = {char(size), char(size >> 8), char(size >> 16), char(size >> 24)};
    bool isWritten = false;
    // The job holds references to this function's locals, so it has to be over before the function
    // returns.
    engine::Files::doLater([&] {
        isWritten = engine::Files::makeFolder(folder) && engine::Files::write(path, content + message);
    });
    // Only after this may isWritten be read; until the queued job has run it is still false.
    engine::Files::finishWriting();
    if (isWritten)
        engine::Files::get().gather();  // it may be new
    else
        engine::log("write file [%s] failed", path.c_str());
    return isWritten;
}

}  // namespace

MapConfigWindow::MapConfigWindow() : IWindow("MapConfigWindow") {
    handle({
        {EventId::kShowMapEditor, Opens},
        {EventId::kCloseMapEditor, WhileOpen, [this] { Destroy(); }},
    });
}

void MapConfigWindow::onLoad() {
    m_pFocus = engine::ImageView::create("ql_resource/image/mapconfig/fcous.png");
    // The anchors fit the use: this marker is placed by its bottom middle at the item's anchor,
    // the one for entries by its centre on the entry's middle.
    m_pFocus->setAnchorPoint({0.5f, 0});
    m_pFocus->setVisible(false);
    m_pLabelFocus = engine::ImageView::create("ql_resource/image/mapconfig/labelfcous.png");
    m_pLabelFocus->setAnchorPoint({0.5f, 0.5f});
    // The scene map has to exist before loadMapLayer, which uses it without a check.
    m_pSceneMap = FightingSceneMap::create();
    find("Panel_gamelayer")->addChild(m_pSceneMap, -1);
    loadMapLayer(1);

    find("Panel_bg")->setTouchEnabled(true);
    find("Panel_bg")->setTouchHandler([this](engine::Widget*, TouchPhase phase) { scroll(phase); });
    // The number in the label's name is the tag that command() switches on, so both must change
    // together.
    for (int tag = 1; tag <= 11; ++tag)
        bindClick(numbered("Label_", tag), [this, tag] { command(tag); });
    bindPanels();
    fillLists();
}

void MapConfigWindow::bindPanels() {
    for (const char* panel : {"Panel_save", "Panel_load", "Panel_changetemplateid"})
        setShown(panel, false);
    // Captures only this and is copied into both handlers, which outlive this method.
    auto toggle = [this](const char* panel) { setShown(panel, !find(panel)->isVisible()); };
    bindClick("Label_hide", [toggle] { toggle("Panel_Config"); });
    bindClick("Label_changetemplateid", [toggle] { toggle("Panel_changetemplateid"); });
    bindClick("Label_save_cancel", [this] { setShown("Panel_save", false); });
    bindClick("Label_save_ok", [this] { save(); });
    bindClick("Label_load_cancel", [this] { setShown("Panel_load", false); });
    bindClick("Label_load_ok", [this] { load(); });
    bindClick("Label_change_cancel", [this] { setShown("Panel_changetemplateid", false); });
    bindClick("Label_change_ok", [this] { changeTemplates(); });
    bindClick("Label_ChangeNormalToElit", [this] { changeToElite(); });
    find<TextField>("TextField_addmbyid")->setEventHandler([this](TextField*, TextField::Event event) {
        logInput(event);
        // Leaving the field is what confirms the number; there is no button for it.
        if (event == TextField::Event::Detach) addMonsterById();
    });
}

// Resets what belongs to this opening. The nodes in m_layers are plain pointers into the scene
// map, so they must not outlast it. Choice and binding mode go back to their first values, so that
// the next opening starts with nothing chosen.
void MapConfigWindow::onClose() {
    m_items.DeleteAllObject();
    m_layers.clear();
    m_pSelected = nullptr;
    m_pSceneMap = nullptr;
    m_pFocus = nullptr;
    m_pLabelFocus = nullptr;
    m_bBinding = false;
    m_adding = Nothing;
    m_nChosen = -1;
}

void MapConfigWindow::onTick() {
    m_items.Tick();
    // Selection is shown by asking anew each frame, so methods that change m_pSelected, an owner
    // or a template needn't refresh the labels themselves.
    showSelected();
}

// --- What there is to choose from ---

void MapConfigWindow::fillLists() {
    // Entries are known by their position in the table, not by id; addChosen looks the row up by
    // the same position later.
    fillList(
        "ListView_res", int(monsters().GetDataNumber()),
        [](int i) {
            const MonsterItemData* row = monsters().GetDataByPos(unsigned(i));
            return std::to_string(row->m_nId) + " lv:" + std::to_string(row->m_nLevel) + " " + row->m_strName;
        },
        [this](int i, Text* entry) { chooseForAdding(AddMonster, i, entry); });
    auto effectName = [](int i) { return effects().GetDataByPos(unsigned(i))->m_strName; };
    const int effectNumber = int(effects().GetDataNumber());
    fillList("ListView_effect_scene", effectNumber, effectName,
             [this](int i, Text* entry) { chooseForAdding(AddSceneEffect, i, entry); });
    fillList("ListView_effect_map", effectNumber, effectName,
             [this](int i, Text* entry) { chooseForAdding(AddMapEffect, i, entry); });
    fillList(
        "ListView_map", int(maps().GetDataNumber()),
        [](int i) {
            const auto& layers = *maps().GetDataByIndex(unsigned(i));
            // The description is taken from the map's first layer; a map without layers shows its
            // number alone.
            const std::string about = layers.empty() ? "" : layers.begin()->second->m_strDescription;
            return std::to_string(maps().GetMapIdByIndex(unsigned(i))) + about;
        },
        [this](int i, Text* entry) {
            loadMapLayer(maps().GetMapIdByIndex(unsigned(i)));
            markEntry(entry);
        });
}

void MapConfigWindow::fillList(const std::string& list, int count,
                               const std::function<std::string(int)>& text,
                               const std::function<void(int, Text*)>& choose) {
    constexpr float kFontSize = 18;
    auto* view = find<engine::ListView>(list);
    view->removeAllItems();
    for (int i = 0; i < count; ++i) {
        Text* entry = Text::create(text(i), "", kFontSize);
        entry->setTag(i);
        entry->setTouchEnabled(true);
        // The handler takes copies of choose, i and entry, because it is called long after this
        // method has returned.
        entry->setGrowsWhenPressed(true);
        ::bindClick(entry, [choose, i, entry] { choose(i, entry); });
        view->pushBackItem(entry);
    }
}

// The kind and the index are set together, since the index means a row of the monster table or of
// the effect table depending on the kind. The selection is dropped, so what is touched in a list
// and what is selected on the map aren't mixed up.
void MapConfigWindow::chooseForAdding(Adding what, int index, Text* entry) {
    m_adding = what;
    m_nChosen = index;
    setText("Label_item_name", entry->getString());
    m_pSelected = nullptr;
    markEntry(entry);
}

void MapConfigWindow::markEntry(Text* entry) {
    // A node has one parent at a time, so the marker leaves the old entry first. The window's own
    // reference keeps it alive in between.
    m_pLabelFocus->removeFromParent();
    entry->addChild(m_pLabelFocus, -1);
    m_pLabelFocus->setPosition(entry->getMiddle());
}

// --- The map ---

void MapConfigWindow::loadMapLayer(int mapId) {
    // What has been placed on the layers moves to those of the other map.
    const std::vector<MapItemObject*> placed = m_items.GetEffectObjectList();
    // They are taken off first because the nodes they hang on belong to the map that is about to
    // be replaced.
    for (MapItemObject* item : placed)
        item->removeFromParent(false);
    m_nMapId = mapId;
    m_pSceneMap->setMapId(mapId);
    m_layers.clear();
    const auto* layers = maps().GetDataByID(mapId);
    // For a map that the tables lack, m_layers stays empty and the effects stay without a parent.
    // The manager still lists them, so the next call tries to place them again.
    if (!layers) return;
    for (const auto& layer : *layers) {
        engine::Node* place = engine::Panel::create();
        // Only a layer that the scene map accepted is remembered, so layerOf never returns a node
        // that was refused.
        if (m_pSceneMap->addObjectToLayer(place, 0, 0, layer.first)) m_layers[layer.first] = place;
    }
    for (MapItemObject* item : placed)
        if (engine::Node* place = layerOf(item->getLayerId())) place->addChild(item);
}

void MapConfigWindow::zoom(float factor) {
    engine::Widget* layer = find("Panel_gamelayer");
    // Steps multiply: nearer twice gives 1.21, and nearer then farther gives 0.99 rather than 1.
    // Zero is the sign to go back to exactly 1.
    layer->setScale(factor == 0 ? 1 : layer->getScaleX() * factor);
}

void MapConfigWindow::scroll(TouchPhase phase) {
    engine::Widget* layer = find("Panel_gamelayer");
    const engine::Widget* ground = find("Panel_bg");
    if (phase == TouchPhase::Began) m_fScrollStart = layer->getPositionX();
    if (phase != TouchPhase::Moved) return;
    const float moved = ground->getTouchMovePosition().x - ground->getTouchBeganPosition().x;
    // Counted from where the drag began, not from the last event, so nothing adds up wrongly. The
    // position is capped at 0: a start at -100 and a move of 150 would give 50 and becomes 0.
    // There is no limit to the other side.
    layer->setPositionX(std::min(m_fScrollStart + moved, 0.0f));
}

void MapConfigWindow::command(int tag) {
    constexpr float kNearer = 1.1f, kFarther = 0.9f, kAsItIs = 0;
    switch (tag) {
        case 1:
            return addChosen();
        case 2:
            return deleteSelected();
        case 3:
        case 4:
            // 3 turns binding on and 4 turns it off.
            return bindStands(tag == 3);
        case 5:
            if (m_pSelected && m_pSelected->getSubItemType() == MapItemObject::PlainMonster)
                return m_pSelected->removeFromOwner();
            return tellError();
        case 6:
            return zoom(kNearer);
        case 7:
            return zoom(kFarther);
        case 8:
            return zoom(kAsItIs);
        case 9:
            // The selection goes before the things do, as in show().
            m_pSelected = nullptr;
            return m_items.DeleteAllObject();
        case 10:
            return setShown("Panel_load", true);
        // Reached by 11, the last tag that onLoad binds. The field is filled with the name of the
        // last map saved or loaded.
        default:
            setText("TextField_save_filename", m_strFileName);
            return setShown("Panel_save", true);
    }
}

// --- What stands on it ---

engine::Node* MapConfigWindow::layerOf(int layerId) const {
    const auto layer = m_layers.find(layerId);
    return layer == m_layers.end() ? nullptr : layer->second;
}

MapItemObject* MapConfigWindow::add(int templateId, int type, Vec2 position, int layerId) {
    // Three parents: scene effects have a panel of their own, map effects hang on a layer of the
    // map, and monsters stand on the game panel. The parent is settled before the item is made, so
    // a missing layer leaves nothing half built.
    engine::Node* parent =
        find(type == MapItemObject::SceneEffect ? "Panel_sceneeffectayer" : "Panel_gamelayer");
    if (type == MapItemObject::MapEffect) parent = layerOf(layerId);
    if (!parent) {
        engine::log("Map %d has no layer %d", m_nMapId, layerId);
        return nullptr;
    }
    MapItemObject* item = MapItemObject::create(templateId, type);
    if (!item) return nullptr;
    item->setName(numbered("item", templateId));
    item->setPosition(position);
    // Must come after create, which makes the label that shows the layer's number.
    item->setLayerId(layerId);
    item->setTouchEnabled(true);
    item->setTouchHandler([this](engine::Widget* touched, TouchPhase phase) {
        // The cast holds because this handler is set on the item itself and on nothing else.
        onItemTouch(static_cast<MapItemObject*>(touched), phase);
    });
    item->setLayerCallFun([this](MapItemObject* changed) { changeLayer(changed); });
    parent->addChild(item);
    // From here on the manager ticks it, lists it for saving and can delete it.
    m_items.InsertObject(item);
    return item;
}

void MapConfigWindow::addChosen() {
    // A choice of -1 means that no entry has been touched since the window opened.
    if (m_nChosen < 0) return;
    const Vec2 middle = screenMiddle();
    // Converted to the panel's own coordinates, so that the new thing appears in the middle of the
    // screen however far the map is scrolled or zoomed.
    const Vec2 onMap = find("Panel_gamelayer")->toLocal(middle);
    const auto index = unsigned(m_nChosen);
    if (m_adding == AddMonster)
        add(monsters().GetDataByPos(index)->m_nId, MapItemObject::Monster, onMap);
    else if (m_adding == AddMapEffect)
        add(effects().GetDataByPos(index)->m_nId, MapItemObject::MapEffect, onMap);
    else
        add(effects().GetDataByPos(index)->m_nId, MapItemObject::SceneEffect, middle);
}

void MapConfigWindow::addMonsterById() {
    // Text that is no number reads as 0, and an id that the table lacks adds nothing.
    const int id = std::atoi(find<TextField>("TextField_addmbyid")->getString().c_str());
    if (monsters().GetDataById(id))
        add(id, MapItemObject::Monster, find("Panel_gamelayer")->toLocal(screenMiddle()));
}

void MapConfigWindow::deleteSelected() {
    if (!m_pSelected) return;
    // Building and monster point at each other with plain pointers, so both sides are untied
    // before the item is deleted. The owner is checked first because removeFromOwner would show an
    // error for a monster that stands alone.
    if (m_pSelected->getSubItemType() == MapItemObject::Building)
        m_pSelected->removeAllStandMonset();
    else if (m_pSelected->getSubItemType() == MapItemObject::PlainMonster && m_pSelected->getOwner())
        m_pSelected->removeFromOwner();
    m_items.DeleteObject(m_pSelected);
    m_pSelected = nullptr;
}

void MapConfigWindow::bindStands(bool on) {
    // Turning it on needs a selected building; turning it off works at any time.
    if (on && (!m_pSelected || m_pSelected->getSubItemType() != MapItemObject::Building)) return tellError();
    m_bBinding = on;
    setText("Label_info", on ? "**************stand**************" : " ");
}

void MapConfigWindow::onItemTouch(MapItemObject* item, TouchPhase phase) {
    // While binding, touches neither select nor drag: the selected building stays selected, and
    // each plain monster on which a touch ends is put on it. Began and Moved are passed over, so
    // one touch counts once.
    if (m_bBinding) {
        if (phase != TouchPhase::Ended || !m_pSelected ||
            m_pSelected->getMapItemtype() != MapItemObject::Monster)
            return;
        if (item == m_pSelected || item->getSubItemType() != MapItemObject::PlainMonster) return tellError();
        return m_pSelected->addStandMonster(item);
    }
    m_pSelected = item;
    if (phase == TouchPhase::Began) m_dragStart = item->getPosition();
    if (phase != TouchPhase::Moved) return;
    // The finger moves in screen units and the item in those of the zoomed panel: at a scale of
    // 0.5 a move of 10 shifts it by 20.
    const float scale = find("Panel_gamelayer")->getScaleX();
    item->setPosition(m_dragStart +
                      (item->getTouchMovePosition() - item->getTouchBeganPosition()) * (1 / scale));
}

// From the ground to the layers behind it, and back.
void MapConfigWindow::changeLayer(MapItemObject* item) {
    // Goes 0, -1, -2 and then 0 again. A loaded effect on layer 3 comes down one step at a time
    // into that round.
    const int next = item->getLayerId() <= kLowestLayer ? 0 : item->getLayerId() - 1;
    engine::Node* place = layerOf(next);
    // Checked before anything is moved, so an effect whose next layer is missing stays where it
    // is.
    if (!place) return tellError();
    // Holds the item while it has no parent. The call comes from a touch on the item's own label,
    // so it must live until this is done.
    const engine::Ref<MapItemObject> kept = item;
    item->removeFromParent(false);
    place->addChild(item);
    item->setLayerId(next);
}

void MapConfigWindow::changeTemplates() {
    const std::string& from = find<TextField>("TextField_tf1")->getString();
    const std::string& to = find<TextField>("TextField_tf2")->getString();
    if (from.empty() || to.empty()) return;
    // Each monster decides for itself: changeTemplateId leaves one as it is when the new template
    // is missing or of another kind. The panel closes in either case.
    for (MapItemObject* monster : m_items.GetFighterObjectList())
        if (monster->getTemplateId() == std::atoi(from.c_str()))
            monster->changeTemplateId(std::atoi(to.c_str()));
    setShown("Panel_changetemplateid", false);
}

void MapConfigWindow::changeToElite() {
    // 1000001 becomes 2000001. Results lie above kLast, so a second press doesn't raise them
    // again.
    constexpr int kFirst = 1000001, kLast = 1999999, kToElite = 1000000;
    for (MapItemObject* monster : m_items.GetFighterObjectList())
        if (monster->getTemplateId() >= kFirst && monster->getTemplateId() <= kLast)
            monster->changeTemplateId(monster->getTemplateId() + kToElite);
}

void MapConfigWindow::showSelected() {
    const MapItemObject* item = m_pSelected;
    const bool isMonster = item && item->getMapItemtype() == MapItemObject::Monster;
    const int subType = item ? item->getSubItemType() : MapItemObject::NoSubType;
    // The sub type is found out first because getOwner shows an error tip for anything but a plain
    // monster, and this runs on every tick.
    const bool isPlain = subType == MapItemObject::PlainMonster;
    const bool isBuilding = subType == MapItemObject::Building;
    setShown("Label_template_id_pre", item);
    setShown("Label_object_id_pre", isMonster);
    setShown("Label_stand_info_pre", isPlain || isBuilding);
    m_pFocus->setVisible(item);
    if (!item) return;
    // The marker is hung anew only when the selection has changed. As a child of the item it
    // follows a drag without further work.
    if (m_pFocus->getParent() != item) {
        m_pFocus->removeFromParent();
        m_pSelected->addChild(m_pFocus);
        m_pFocus->setPosition(item->getAnchorPointInPoints());
    }
    setText("Label_template_id", item->getTemplateId());
    if (isMonster) setText("Label_object_id", item->getObjectId());
    if (isBuilding) {
        setText("Label_stand_info_pre", "own_ids:");
        setText("Label_stand_info", numbersOf(item->getStandVec()));
    } else if (isPlain) {
        const MapItemObject* owner = item->getOwner();
        setText("Label_stand_info_pre", "stand on:");
        setText("Label_stand_info", owner ? std::to_string(owner->getObjectId()) : "");
    }
}

// --- Files ---

void MapConfigWindow::describe(PB_Map_DataPacket& map) const {
    map.set_mapdatapacketid(m_nMapId);
    map.set_weathereffectid(kWeather);
    // The three kinds of row share no type here, only the names of these setters, hence the
    // generic parameter.
    auto place = [](auto& row, const MapItemObject& item) {
        row.set_posx(item.getPositionX());
        row.set_posy(item.getPositionY());
    };
    for (const MapItemObject* item : m_items.GetEffectObjectList()) {
        PB_Map_EffectData& row = *map.add_effectdata();
        row.set_effectid(item->getTemplateId());
        row.set_layer(item->getLayerId());
        place(row, *item);
    }
    for (const MapItemObject* item : m_items.GetSceneEffectObjectList()) {
        PB_Map_SceneEffectData& row = *map.add_sceneeffectdata();
        row.set_effectid(item->getTemplateId());
        place(row, *item);
    }
    for (const MapItemObject* item : m_items.GetFighterObjectList()) {
        PB_Map_MonsterData& row = *map.add_monsterdata();
        row.set_monsterid(item->getTemplateId());
        row.set_objectid(item->getObjectId());
        row.set_subtype(item->getSubItemType());
        const bool isPlain = item->getSubItemType() == MapItemObject::PlainMonster;
        // A bond is written on both sides: the monster's row names its building, and the
        // building's row names its monsters. show() rebuilds it from the building's side alone.
        if (const MapItemObject* owner = isPlain ? item->getOwner() : nullptr)
            row.set_ownerobjid(owner->getObjectId());
        for (const MapItemObject* guard : item->getStandVec())
            row.add_monserobjids(guard->getObjectId());
        place(row, *item);
    }
}

void MapConfigWindow::save() {
    const std::string name = find<TextField>("TextField_save_filename")->getString();
    if (name.empty()) return;
    // A slash is refused too, so the file lies directly in the folder for maps.
    if (!engine::Files::isSafeName(name) || name.find('/') != std::string::npos)
        return WidgetTip::ShowTip("This is no name for a map: " + name);
    m_items.Tick();  // the numbers are those of this moment
    PB_Map_DataPacket map;
    describe(map);
    const std::string message = map.SerializeAsString();
    // The four bytes of length in front aren't counted, and a message of exactly 10240 bytes still
    // passes.
    if (message.size() > kLargestMap)
        return WidgetTip::ShowTip("There is too much on this map. It has not been saved.");
    if (!writeMap(name, message)) return WidgetTip::ShowTip("The map could not be saved.");
    // Only a written map changes the remembered name; after a failure the panel stays open for
    // another try.
    m_strFileName = name;
    setShown("Panel_save", false);
}

void MapConfigWindow::load() {
    const std::string name = find<TextField>("TextField_load_filename")->getString();
    if (name.empty()) return;
    PB_Map_DataPacket map;
    // Read into a message of its own first, so a failure leaves the map on the screen and the
    // panel as they were.
    if (!UtilityHelpFunction::readMapdataPacket(name, map))
        return WidgetTip::ShowTip("There is no such map, or it is damaged.");
    setShown("Panel_load", false);
    m_strFileName = name;
    show(map);
}

void MapConfigWindow::show(const PB_Map_DataPacket& map) {
    m_pSelected = nullptr;
    m_items.DeleteAllObject();
    // Comes after the deletion, so no old effects are carried over, and before the rows, because
    // map effects need their layers.
    loadMapLayer(map.mapdatapacketid());
    for (const auto& row : map.monsterdata())
        if (MapItemObject* item = add(row.monsterid(), MapItemObject::Monster, {row.posx(), row.posy()}))
            item->setObjectId(row.objectid());
    // A second pass, because a building may name a monster whose row comes later: if row 5 lists
    // 9, then 9 must already stand on the map with its number.
    for (const auto& row : map.monsterdata()) {
        MapItemObject* building = m_items.getMapItemObject(row.objectid());
        if (!building || building->getSubItemType() != MapItemObject::Building) continue;
        // A number that finds nothing gives null, which addStandMonster answers with a tip.
        for (int64_t guard : row.monserobjids())
            building->addStandMonster(m_items.getMapItemObject(guard));
    }
    for (const auto& row : map.effectdata())
        add(row.effectid(), MapItemObject::MapEffect, {row.posx(), row.posy()}, row.layer());
    for (const auto& row : map.sceneeffectdata())
        add(row.effectid(), MapItemObject::SceneEffect, {row.posx(), row.posy()});
}
