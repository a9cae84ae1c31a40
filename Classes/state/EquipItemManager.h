#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Remembered.h"
#include "tables/GoodsItem.h"

class PB_Equipment;
class PB_Player;
struct EquipData;
struct EquipFuseData;

// A piece of equipment that somebody has, with what the next steps cost.
struct EquipItem {
    int64_t m_llEquipId = 0;
    int64_t m_llHeroId = -1;  // who wears it; 0 and below nobody
    int m_nTemplateId = 0;
    int m_nLevel = 0;
    int m_nLevelLimit = 0;       // at this forge level,
    int m_nNextLevelLimit = 0;   // at the next one,
    int m_nShownLevelLimit = 0;  // the one that counts now,
    int m_nMaxLevelLimit = 0;    // and at the last one
    int64_t m_llLevelUpCost = 0;
    int64_t m_llMultiLevelUpCost = 0;  // of several levels at once,
    int m_nMultiLevelUpCount = 0;      // as many as he can pay, at most 10
    bool m_bGoldShort = false;         // he can't pay a single one; the two above then tell of all
    int m_nForgeLevel = 0;
    int64_t m_llForgeCost = 0;
    int m_nMaxForgeLevel = 0;
    int m_nForgeNeedLevel = 0;
    int m_nRefineLevel = 0;
    int m_nMaxRefineLevel = 0;
    int64_t m_llRefineCost = 0;
    float m_fRefineRate = 0;  // chances of success, plain and with the lucky gem, and of losing a level
    float m_fRefineLuckyRate = 0;
    float m_fRefineDropRate = 0;
    const EquipData* m_pTemplate = nullptr;  // null for an unknown one
    std::map<int, double> m_mapProps;        // see HeroProperty

    double GetProperty(int property) const;  // 0 for one that it doesn't give
    bool IsFree() const { return m_llHeroId <= 0; }
};

// The order of equipment in lists: whether the left piece stands before the right one.
bool sortEquip(const EquipItem& left, const EquipItem& right);

// The player's equipment: what he has, who wears it, what can be done with it. Pieces keep their place in
// memory until they are gone; lists hold ids. Slots (types) are 1 to 6.
class EquipItemManager : public PlayerState, public vestra_win::Singleton<EquipItemManager> {
public:
    // A new piece joins the bag, a known one is updated in place and stays with its wearer.
    void setEquipData(const PB_Equipment& equipment);
    void setEquipData(const google::protobuf::RepeatedPtrField<PB_Equipment>& equipments);
    void deletaEquip(int64_t equipId);         // also from who wears it
    EquipItem* getEquipById(int64_t equipId);  // null when the player doesn't have it
    const EquipItem* getEquipById(int64_t equipId) const;
    const std::map<int64_t, EquipItem>& getAllEquipDatas() const { return m_mapEquips; }
    int getEquipAmontByTemplateId(int templateId) const;

    // Pieces that nobody wears, by ids
    std::vector<int64_t> getFreeEquipItem() const;
    std::vector<int64_t> getEquipVecByType(int slotType) const;
    std::vector<int64_t> getFreeEquipItemByQulity(int quality) const;
    std::vector<int64_t> getFreeZeroEquipItemByQulity(int quality) const;  // hardly grown: good for fusing
    void setShowData(int slotType);                                        // 0 all
    const std::vector<int64_t>& getShowData() const { return m_vecShow; }  // of the last call, best first

    // Wearing. A hero wears one piece in each slot, and a piece has one wearer: what stands in the way is
    // released first.
    void bindEquipId(int64_t heroId, int64_t equipId);
    void releaseEquipId(int64_t equipId);

    // Costs and limits, which change with the player's gold and level
    void updateEquipItemData(EquipItem* equip);
    void refreshEquipData();
    int getCurrentForgeLevelLimit(const EquipItem* equip) const;
    int getNextForgeLevelLimit(const EquipItem* equip) const;
    int getNextForgetLevelLimit_Ex(const EquipItem* equip) const;
    int getNextMaxForgeLevelLimit(const EquipItem* equip) const;
    int getMaxForgeLevel() const;
    int getCurrentForgetNextNeedLevel(const EquipItem* equip) const;
    int64_t getCurrentForgetCost(const EquipItem* equip) const;
    bool isForgeMaterialOk(int templateId, int forgeLevel) const;
    bool isRefingMeterailOk(int64_t equipId) const;
    const EquipFuseData* getFuseData(int composeType, int currencyType) const;

    // What the next step adds, by property; empty at the end
    using Properties = std::map<int, double>;
    Properties getEquipNextQHPropInc(const EquipItem* equip) const;
    Properties getEquipNextForgePropInc(const EquipItem* equip) const;
    Properties getEquipNextRefingPropInc(const EquipItem* equip) const;
    Properties getPropByData(int templateId, int level, int forgeLevel, int refineLevel) const;

    // Red dots
    enum Advice { Change, LevelUp, Forge, Refine, Inherit };
    bool isHeroEquipNeedChange(int64_t heroId, int slotType) const;
    bool isHeroEquipNeedLvUp(int64_t heroId, int slotType) const;
    bool isHeroEquipNeedForge(int64_t heroId, int slotType) const;
    bool isHeroEquipNeedRefing(int64_t heroId, int slotType) const;
    bool isHeroEquipNeedInherit(int64_t heroId, int slotType) const;
    bool isHeroEquipNeedDoSomeThing(int64_t heroId, int advice, int slotType) const;
    bool isHeroEquipNeedDoSomeThing(int64_t heroId, int advice) const;
    bool isHeroEquipNeedDoSomeThing(int64_t heroId) const;
    bool isHeroEquipNeedDoSomeThing() const;  // anybody in the main formation
    bool isEquipCanLvUp(int formationType, bool onFormation) const;
    bool isEquipCanForge(int formationType, bool onFormation) const;
    bool isEquipCanRefing(int formationType, bool onFormation) const;
    bool isHightAptitude(int64_t heroId, int64_t equipId) const;  // better than what he wears there
    bool isHightFighting(int64_t heroId, int64_t equipId) const;
    bool isEquipCanFuse(int pos) const;  // 2 to 7
    bool isEquipCanFuse() const;
    void resetEquipFuseRedTip(int pos);  // the dot may come back,
    void clearEquipFuseRedTip(int pos);  // or was seen

    // Handing growth on: left receives, right gives; 0 none.
    bool isEquipCanInherit(int64_t toId, int64_t fromId, bool checkGold) const;
    std::vector<int64_t> getInheritRightEquipList() const;
    int64_t getInheritEquip(int64_t heroId) const;  // of what he wears; -1 none
    int64_t getInheritEquip(int64_t heroId, int slotType) const;
    int64_t getInheritLeftId() const { return m_llInheritLeftId; }
    void setInheritLeftId(int64_t value) { m_llInheritLeftId = value; }
    int64_t getInheritRightId() const { return m_llInheritRightId; }
    void setInheritRightId(int64_t value) { m_llInheritRightId = value; }
    void clearInheritData() { m_llInheritLeftId = m_llInheritRightId = 0; }
    bool m_bInheritFromWear = false;  // he accepted the offer after dressing a hero

    // What the last reply did, for the shows of the windows
    const std::vector<int64_t>& getDressEquips() const { return m_vecDressEquips; }
    void setDressEquips(std::vector<int64_t> ids) { m_vecDressEquips = std::move(ids); }
    void cleanDressEquips() { m_vecDressEquips.clear(); }
    const std::vector<int64_t>& getQiangHuaEquips() const { return m_vecQiangHuaEquips; }
    void setQiangHuaEquips(std::vector<int64_t> ids) { m_vecQiangHuaEquips = std::move(ids); }
    void cleanQiangHuaEquips() { m_vecQiangHuaEquips.clear(); }
    const std::vector<int64_t>& getFuseBackEquips() const { return m_vecFuseBackEquips; }
    void setFuseBackEquips(std::vector<int64_t> ids) { m_vecFuseBackEquips = std::move(ids); }
    int64_t getFuseNewEquip() const { return m_llFuseNewEquip; }
    void setFuseNewEquip(int64_t value) { m_llFuseNewEquip = value; }
    const std::vector<GoodsItem>& getFuseBackMaterial() const { return m_vecFuseBack; }
    void setFuseBackMaterial(std::vector<GoodsItem> goods) { m_vecFuseBack = std::move(goods); }
    const std::vector<GoodsItem>& getDecomposeBackMaterial() const { return m_vecDecomposeBack; }
    void setDecomposeBackMaterial(std::vector<GoodsItem> goods) { m_vecDecomposeBack = std::move(goods); }
    int getRefiningResoult() const { return m_nRefiningResoult; }  // an SC21610_RefineState
    void setRefiningResoult(int value) { m_nRefiningResoult = value; }

    // What the player has chosen and unlocked
    bool getIsUseLuckyGem() const { return m_bUseLuckyGem; }
    void setIsUseLuckyGem(bool value) { m_bUseLuckyGem = value; }
    bool getIsUseSaveGem() const { return m_bUseSaveGem; }
    void setIsUseSaveGem(bool value) { m_bUseSaveGem = value; }
    int getVipFuseLv() const;                            // the VIP level that may fuse for diamonds, 0 none
    bool isCheng1Fuse() const { return m_bCheng1Fuse; }  // the two highest kinds
    void setCheng1Fuse(bool value) { m_bCheng1Fuse = value; }
    bool isCheng2Fuse() const { return m_bCheng2Fuse; }
    void setCheng2Fuse(bool value) { m_bCheng2Fuse = value; }

    void LoadPlayer(const PB_Player& player) override;

    // Agreed with callers elsewhere
    void removeEquipData(const google::protobuf::RepeatedPtrField<PB_Equipment>& equipments);
    void cleanFuseBackEquips() { m_vecFuseBackEquips.clear(); }

private:
    std::vector<int64_t> FreeOnes(const std::function<bool(const EquipItem&)>& isWanted) const;
    const EquipItem* Worn(int64_t heroId, int slotType) const;
    bool Needs(int64_t heroId, int advice, int slotType) const;
    bool AnyHero(int formationType, bool onFormation, int firstAdvice, int lastAdvice) const;
    // Red dots are asked for in every frame: see systems/Remembered.h.
    Remembered<bool, int64_t, int, int> m_answers;
    Remembered<bool, int, bool, int, int> m_answersForAll;

    std::map<int64_t, EquipItem> m_mapEquips;
    std::vector<int64_t> m_vecShow;
    std::vector<int64_t> m_vecDressEquips;
    std::vector<int64_t> m_vecQiangHuaEquips;
    std::vector<int64_t> m_vecFuseBackEquips;
    std::vector<GoodsItem> m_vecFuseBack;
    std::vector<GoodsItem> m_vecDecomposeBack;
    int64_t m_llFuseNewEquip = 0;
    int m_nRefiningResoult = 1;
    std::array<bool, 8> m_arrFuseTipCleared = {};
    bool m_bUseLuckyGem = false;
    bool m_bUseSaveGem = false;
    int64_t m_llInheritLeftId = 0;
    int64_t m_llInheritRightId = 0;
    bool m_bCheng1Fuse = false;
    bool m_bCheng2Fuse = false;
};

inline EquipItemManager& equipment() {
    return *EquipItemManager::m_pMySelf;
}

namespace UtilityHelpFunction {
std::map<int, double> addProp(std::map<int, double> sum, const std::map<int, double>& added);
}
