#pragma once

#include "protobuf/RepeatedPtrField.h"
#include "tables/TDataManager.h"

class PB_Item;

// Whatever lies in the player's bag by numbers: materials, fragments of heroes, chests, food.
struct ItemData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strName;
    int m_nQuality = 0;
    int m_nType = 0;  // a page of the bag; 1: the fragment of the hero with the same id
    int m_nSort = 0;  // the lowest comes first in the bag
    // What using it does: 4 and 5 take the item m_nUseParameter with it, 7 can only be sold, 10 gives hero
    // experience, 11 battle points.
    int m_nFuncType = 0;
    int m_nUseParameter = 0;  // for example the experience that it gives, or an item that is used up with it
    int m_nUseKind = 0;       // 0 can't be used, 1 is used up, 2 leads to a function of the game
    int m_nSellPrice = 0;     // below 1 it can't be sold
    int m_nFragmentEnergy = 0;  // what a fragment melts into
    std::string m_strIcon;      // which of the two is shown, says RoleData::m_nIconSet
    std::string m_strIcon2;
    std::string m_strDescription;
    int m_nJumpKind = -1;  // the function, and what it needs to know
    std::string m_strJumpParameter;
};

// The items, and beside them how many of each the player has. Only UpdateItemAmount changes that. It outlasts
// a reload of the table.
class ItemDataManager : public TDataManager<ItemData>, public vestra_win::Singleton<ItemDataManager> {
public:
    using TDataManager<ItemData>::TDataManager;
    using vestra_win::Singleton<ItemDataManager>::m_pMySelf;

    const ItemData* GetItemById(int id) const { return GetDataByID(id); }
    int64_t GetItemAmount(int id) const;
    // What he has of a type, of all for type 0, in the order of the bag.
    std::vector<const ItemData*> GetItemByType(int type) const;
    // Everything with such a use, whether he has it or not, by ids.
    std::vector<const ItemData*> GetItemByFuncType(int funcType) const;
    int GetItemKindAmount() const;  // how many different ones he has

    void ResetData() { m_mapAmount.clear(); }
    // Sets, not adds. Pushes the event of changed amounts once, whatever the number of items.
    void UpdateItemAmount(const PB_Item& item);
    void UpdateItemAmount(const google::protobuf::RepeatedPtrField<PB_Item>& items);

private:
    std::unordered_map<int, int64_t> m_mapAmount;
};

inline ItemDataManager& items() {
    return *ItemDataManager::m_pMySelf;
}

// A way to get something: a function of the game, with what it needs to know to show the right place.
struct _ITEM_LINK_ {
    int m_nFunctionId = 0;
    std::string m_strParameter;
};

// Where an item comes from.
struct ItemLinkData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<_ITEM_LINK_> m_vecLink;
};

// Where a piece of equipment comes from.
struct EquipLinkData : IData {
    static const Table& table();
    int m_nId = -1;
    std::vector<_ITEM_LINK_> m_vecLink;
};

// The picture beside a way to such a function (the id).
struct ItemLinkIconData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strIcon;
};
