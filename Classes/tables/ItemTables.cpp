/*
 * Describes the columns of the item tables and answers what the player owns. The small readers
 * handle fields that need more than a plain conversion. ItemDataManager keeps the amounts in a map
 * of its own, by item id: questions about the bag start from that map and look up the rows, and
 * UpdateItemAmount writes it and then pushes an event.
 */
#include "tables/ItemTables.h"

#include "records/Common.pb.h"
#include "systems/EventSystem.h"
#include "systems/events/CommonEvents.h"
#include "tables/FieldText.h"

// "500,20": the first number counts.
static bool readParameter(ItemData& row, std::string_view text, int) {
    return fieldText::number(text, row.m_nUseParameter);
}

// "-1" is none.
static bool readJumpParameter(ItemData& row, std::string_view text, int) {
    if (text != "-1") row.m_strJumpParameter = text;
    return true;
}

TABLE(ItemData, "item") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_nQuality);
    COLUMN(m_nType);
    COLUMN(m_nSort);
    COLUMN(m_nFuncType);
    COLUMN_READ("useParameter", readParameter, 0);
    SKIPPED_NUMBER("unused1");
    COLUMN(m_nUseKind);
    COLUMN(m_nSellPrice);
    COLUMN(m_nFragmentEnergy);
    COLUMN(m_strIcon);
    COLUMN(m_strIcon2);
    COLUMN(m_strDescription).size(512);
    SKIPPED("unused2");
    COLUMN(m_nJumpKind);
    COLUMN_READ("jumpParameter", readJumpParameter, 0).optional();
}

int64_t ItemDataManager::GetItemAmount(int id) const {
    auto amount = m_mapAmount.find(id);
    return amount == m_mapAmount.end() ? 0 : amount->second;
}

// Walks the amounts, not the table. An id without a row is skipped, and so is an amount of 0,
// since such entries stay in the map.
std::vector<const ItemData*> ItemDataManager::GetItemByType(int type) const {
    std::vector<const ItemData*> items;
    for (auto [id, amount] : m_mapAmount) {
        const ItemData* item = GetItemById(id);
        if (item && amount != 0 && (type == 0 || item->m_nType == type)) items.push_back(item);
    }
    // The map has no order to rely on. The id decides between equal m_nSort: the pairs (2, 5), (1,
    // 9), (1, 7) of sort and id come out as ids 7, 9, 5.
    std::sort(items.begin(), items.end(), [](const ItemData* a, const ItemData* b) {
        return std::pair(a->m_nSort, a->m_nId) < std::pair(b->m_nSort, b->m_nId);
    });
    return items;
}

std::vector<const ItemData*> ItemDataManager::GetItemByFuncType(int funcType) const {
    std::vector<const ItemData*> items;
    for (unsigned int i = 0; i < GetDataNumber(); i++)
        if (GetDataByIndex(i)->m_nFuncType == funcType) items.push_back(GetDataByIndex(i));
    return items;
}

int ItemDataManager::GetItemKindAmount() const {
    return int(GetItemByType(0).size());
}

void ItemDataManager::UpdateItemAmount(const PB_Item& item) {
    m_mapAmount[item.templateid()] = item.amount();
    EventSystem::m_pMySelf->PushEvent(EventId::kItemAmountsChanged);
}

void ItemDataManager::UpdateItemAmount(const google::protobuf::RepeatedPtrField<PB_Item>& items) {
    for (const PB_Item& item : items)
        m_mapAmount[item.templateid()] = item.amount();
    // Pushed after the loop, so that nobody is told while only a part of the amounts is set. If an
    // id occurs twice, its last amount stays.
    EventSystem::m_pMySelf->PushEvent(EventId::kItemAmountsChanged);
}

// "function|parameter;..."; -1 is no parameter.
template <class Row>
static bool readLinks(Row& row, std::string_view text, int) {
    std::string_view entry, function, parameter;
    bool read = true;
    while (fieldText::nextPiece(text, ';', entry)) {
        _ITEM_LINK_& link = row.m_vecLink.emplace_back();
        // With &= a bad function id is remembered while the later entries are still read.
        // "12|3;7|-1" gives function 12 with parameter "3" and function 7 with an empty one.
        read &= fieldText::nextPiece(entry, '|', function) && fieldText::number(function, link.m_nFunctionId);
        if (fieldText::nextPiece(entry, '|', parameter) && parameter != "-1") link.m_strParameter = parameter;
    }
    return read;
}

TABLE(ItemLinkData, "item_link") {
    COLUMN(m_nId).link("item");
    COLUMN_READ("link", readLinks<ItemLinkData>, 0);
}

TABLE(EquipLinkData, "equipment_link") {
    COLUMN(m_nId).link("equipment");
    COLUMN_READ("link", readLinks<EquipLinkData>, 0);
}

TABLE(ItemLinkIconData, "item_link_icon") {
    COLUMN(m_nId);
    COLUMN(m_strIcon);
}
