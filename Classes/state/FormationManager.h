#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"

class PB_FormationOperateResult;
class PB_HeroFormation;
class PB_LeagueFormationOperateResult;
class PB_Player;

// The player's line-ups, numbered as the server does.
namespace FormationType {
constexpr int Main = 1;
constexpr int TowerDefence = 2;
constexpr int ArenaDefence = 8;
constexpr int SpaceRuins = 9;
constexpr int League1 = 101;
constexpr int League2 = 102;
constexpr int League3 = 103;
}  // namespace FormationType

// Which heroes stand in which line-up. An unknown type has nobody.
class FormationManager : public PlayerState, public vestra_win::Singleton<FormationManager> {
public:
    FormationManager();

    const std::set<int64_t>* GetFormationWithoutSort(int type) const;  // null for an unknown type
    std::vector<int64_t> GetFormationList(
        int type) const;  // as they stand: the lead, then by attack distance
    std::vector<int64_t> GetNotOnFormationVec(int type) const;
    bool IsOnFormation(int64_t heroId, int type) const;
    bool IsOnAnyFormation(int64_t heroId) const;         // but for space ruins and league
    bool IsOnFormationExceptMain(int64_t heroId) const;  // in another of these, and not in the main one
    int64_t GetFormationFighting(int type) const;
    static int GetOpenFormationNum();                  // places
    bool IsHaveCanEnterFormationHero(int type) const;  // a place is free, and somebody for it
    int GetAliveCount(int type) const;

    // In the space ruins heroes keep their wounds.
    bool IsDead(int64_t heroId, int type) const;
    float GetEneryPercent(int64_t heroId, int type) const;

    // Local changes, without a word to the server.
    void InsertFormationHero(int64_t heroId, int type);
    void DeleteFormationHero(int64_t heroId, int type);
    void ClearFormation(int type);  // of the space ruins; others stay
    void ResetLeagueFormationData();

    void InitFormation(const PB_HeroFormation& formation);
    void InitFormation(const google::protobuf::RepeatedPtrField<PB_HeroFormation>& formations);
    void UpdateFormation(const PB_FormationOperateResult& result, bool isOneKey = false);
    void UpdateFormation(const google::protobuf::RepeatedPtrField<PB_FormationOperateResult>& results);
    void UpdateFormation(const PB_LeagueFormationOperateResult& result, bool isOneKey = false);

    // The heroes whom the server has moved by a single key. The line-up is already as it will be; the window
    // moves them one by one, these first, from the front of the lists.
    int m_nOneKeyFormationType = 0;
    std::vector<int64_t> m_vecOneKeyRecalled;
    std::vector<int64_t> m_vecOneKeyDispatched;
    void SetOneKeyDispatch(int type, const std::vector<int64_t>& dispatched,
                           const std::vector<int64_t>& recalled);

    // The same number for a league line-up, -1 for anything else.
    static int getFormationPBTypeByTag(int tag);
    static int getFormationTagByPbType(int leagueFormationType);

    void LoadPlayer(const PB_Player& player) override;

private:
    std::map<int, std::set<int64_t>> m_mapFormation;
};

inline FormationManager& formations() {
    return *FormationManager::m_pMySelf;
}
