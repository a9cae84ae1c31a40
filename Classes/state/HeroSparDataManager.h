#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <unordered_map>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Remembered.h"
#include "tables/GoodsItem.h"
#include "tables/HeroTables.h"

class PB_Player;
class PB_Spar;

// A spar that somebody has.
struct HeroSparInstanceData {
    const HeroSparData* getHeroSparModel() const;  // its template; null for an unknown one
    float GetProperty(int property) const;         // see HeroProperty; 0 for one that it doesn't give

    int64_t m_llSparId = 0;
    int m_nTemplateId = 0;
    int m_nLevel = 0;
    int m_nMaxLevel = 0;
    std::unordered_map<int, float> m_mapProperty;
    int64_t m_llHeroId = 0;  // who wears it, 0 nobody
    int m_nPosition = 0;     // 1 to 6 while it is worn
};

// Its copy for the hero league: one hero in each formation can wear it.
struct LeagueHeroSparData : HeroSparInstanceData {
    struct BindInfo_t {
        int64_t m_llHeroId = 0;
        int m_nPosition = 0;
    };
    void EquipSpar(int formationType, BindInfo_t bind);
    void TakeoffSpar(int formationType);

    std::unordered_map<int, BindInfo_t> m_mapBind;  // by formation type
};

// The player's spars: gems that heroes wear in six positions. Positions count from 1, slots from 0.
class HeroSparDataManager : public PlayerState, public vestra_win::Singleton<HeroSparDataManager> {
public:
    static const HeroSparData* GetItemById(int templateId);
    static int GetMaxLevel(int templateId);  // 0 for an unknown one

    HeroSparInstanceData* GetSparByUId(int64_t sparId);  // null when the player doesn't have it
    const HeroSparInstanceData* GetSparByUId(int64_t sparId) const;
    void InsertHeroSpar(const PB_Spar& spar);
    void InsertHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars);
    void UpdateHeroSpar(const PB_Spar& spar);
    void DeleteHeroSpars(const std::vector<int64_t>& sparIds);
    const std::vector<int>& GetDeletedPositions() const { return m_vecDeletedPosition; }  // by the last call

    // Spars that nobody wears, best first. A worn one that is taken off comes back to the place of the one
    // that replaced it: the window says before which place that is, -1 at the end.
    std::vector<int64_t> GetSparList() const;
    std::vector<int64_t> GetSparList_CanCompound() const;
    void ClearUnsortBagData();  // sorts the lists again
    void SetWearSlot(int place) { m_nWearSlot = place; }
    void InsertHeroSparToBag(int64_t sparId);
    void DeleteHeroSparFromBag(int64_t sparId);

    // Red dots of a hero's slot, of a hero, of the main formation.
    bool IsSparCanUpgrade(int64_t heroId, int slot) const;
    bool IsCanEquipEmptyCell(int64_t heroId, int slot) const;
    bool IsCanEquipEmptyCell(int64_t heroId) const;
    bool IsHaveHigherQuaSpar(int64_t heroId, int slot) const;
    bool IsHaveHigherQuaSpar(int64_t heroId) const;
    bool IsHaveHigherFightingSpar(int64_t heroId, int slot) const;
    bool IsHaveHigherFightingSpar(int64_t heroId) const;
    bool IsHaveTip(int64_t heroId, int slot) const;
    bool IsHaveTip(int64_t heroId) const;
    bool IsHaveTip() const;
    bool IsHaveTip_NotOnFormation() const;

    // The hero league
    LeagueHeroSparData* GetLeagueSpar(int64_t sparId);  // null when the player doesn't have it
    void InsertLeagueHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars);
    void ClearLeagueSparData() { m_mapLeagueSpar.clear(); }
    std::vector<int64_t> GetLeagueSparList(int formationType) const;  // not worn there, best first
    bool IsHaveTip_League(int64_t heroId, int slot, int formationType) const;
    bool IsHaveTip_League(int64_t heroId, int formationType) const;
    bool IsHaveTip_League(int formationType) const;
    bool IsHaveTip_League() const;

    // Charging, the lottery of spars
    struct Charge {
        int m_nFreeTimes = 0;
        int m_nMaxFreeTimes = 0;
        int m_nAdvFreeTimes = 0;
        int m_nMaxAdvFreeTimes = 0;
        int m_nCost = 0;
        int m_nTenCost = 0;
        int m_nAdvCost = 0;
        int m_nTenAdvCost = 0;
        int m_nOldAdvCost = 0;
        bool m_bFree = false;  // any of the free ones is left
    } m_Charge;
    int m_nChargeMode = 0;                     // a PB_SparChargeMode: of the last charge,
    std::vector<GoodsItem> m_vecChargeReward;  // and what it has brought

    void LoadPlayer(const PB_Player& player) override;

    // Agreed with callers elsewhere
    bool IsHaveCanUpgradeSpar(int64_t heroId) const;
    bool IsCanEquipEmptyCell_League(int64_t heroId, int slot, int formationType) const;
    bool IsHaveHigherQuaSpar_League(int64_t heroId, int slot, int formationType) const;
    bool IsHaveHigherFightingSpar_League(int64_t heroId, int slot, int formationType) const;

private:
    // Red dots are asked for in every frame: see systems/Remembered.h.
    enum class Question { Upgrade, Fill, Quality, Fighting, Slot, Hero, League };
    template <class Check>
    bool Ask(Question question, int64_t heroId, int slot, Check check) const;
    template <class Check>
    std::function<bool(int64_t heroId)> ForHeroes(Check check) const;
    template <class Check>
    std::function<bool(int64_t heroId)> ForLeagueHeroes(int formationType, Check check) const;
    bool AnyHeroHasTip(bool isOnFormation) const;
    Remembered<bool, int, int64_t, int> m_answers;
    Remembered<bool, bool> m_answersForAll;

    std::map<int64_t, HeroSparInstanceData> m_mapSpar;
    mutable std::vector<int64_t> m_vecBag;  // of no use until it is sorted
    mutable bool m_bBagSorted = false;
    std::vector<int> m_vecDeletedPosition;
    int m_nWearSlot = -1;
    std::map<int64_t, LeagueHeroSparData> m_mapLeagueSpar;
};

inline HeroSparDataManager& spars() {
    return *HeroSparDataManager::m_pMySelf;
}
