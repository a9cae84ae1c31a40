/*
 * Holds counted references to the map's items, marks an item invalid when it leaves the list, and
 * gives out the numbers anew at every Tick.
 */
#include "windows/start/MapConfigWindow/MapItemObjectManager.h"

#include <algorithm>

void MapItemObjectManager::DeleteObject(MapItemObject* item) {
    const auto found = std::find(m_items.begin(), m_items.end(), item);
    if (found == m_items.end()) return;
    // Marked first, because erasing drops the list's reference, which may be the last one.
    item->setIsValid(false);
    m_items.erase(found);
}

void MapItemObjectManager::DeleteAllObject() {
    for (const auto& item : m_items)
        item->setIsValid(false);
    m_items.clear();
}

void MapItemObjectManager::Tick() {
    int64_t number = 0;
    for (const auto& item : m_items) {
        // Items without a subtype use up no number: subtype, none, subtype gives 0, kNoNumber, 1.
        // After a deletion the later numbers move down at the next Tick.
        item->setObjectId(item->getSubItemType() == MapItemObject::NoSubType ? kNoNumber : number++);
        item->Tick();
    }
}

MapItemObject* MapItemObjectManager::getMapItemObject(int64_t objectId) const {
    for (const auto& item : m_items)
        if (item->getMapItemtype() == MapItemObject::Monster && item->getObjectId() == objectId) return item;
    return nullptr;
}

std::vector<MapItemObject*> MapItemObjectManager::listOf(int type) const {
    std::vector<MapItemObject*> list;
    for (const auto& item : m_items)
        if (item->getMapItemtype() == type) list.push_back(item);
    return list;
}
