#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

class PB_Hero;
struct HeroItemData;

// The properties of a hero, numbered as the server does. 1 to 34 and 101 to 113 are for the fight.
namespace HeroProperty {
constexpr int MaxHp = 1;
constexpr int Attack = 2;
constexpr int Level = 201;
constexpr int StarLevel = 202;
constexpr int AdvLevel = 203;
constexpr int Exp = 204;
constexpr int AwakeLevel = 205;
constexpr int MaxExp = 301;  // of his level; the only one that the game works out itself
constexpr int Fighting = 901;
}  // namespace HeroProperty

// Which of a lead's skill groups, numbered as the server does. Each has four skills.
namespace SkillGroup {
constexpr int First = 0;  // the hero window offers three
constexpr int ArenaAttack = 10;
constexpr int ArenaDefence = 11;
constexpr int League1 = 21;  // to 23, one for each league formation
}  // namespace SkillGroup

// A hero that somebody has: the player's own, his copy for the league, or one of another player. What he is
// without being anybody's stands in his template, HeroItemData.
class HeroData {
public:
    HeroData() = default;
    explicit HeroData(
        const PB_Hero& message);  // everything but equipment and spars, which their managers bind

    int64_t GetId() const { return m_llId; }
    void SetId(int64_t id) { m_llId = id; }  // of a copy that is somebody else
    int GetTemplateId() const { return m_nTemplateId; }
    const HeroItemData* getHeroModel() const;  // his template; null for an unknown one
    void setHeroModel(int templateId) { m_nTemplateId = templateId; }
    std::string GetName() const;  // the lead bears the player's
    bool IsMainHero() const;      // the player's lead

    float GetProperty(int property) const;   // 0 for one that he doesn't have
    int GetIntProperty(int property) const;  // without what stands behind the point
    // The lead looks different when he awakens: his template changes with that level.
    void SetProperty(int property, float value);
    void UpdateMaxExp();  // after his level has changed
    const std::map<int, float>& GetProperties() const { return m_mapProperty; }

    int GetSkillLevel(int skillId) const;  // 1 for an unknown one
    void SetSkillLevel(int skillId, int level);
    int GetCurrentSkillGroup() const { return m_nSkillGroup; }
    void SetCurrentSkillGroup(int group);
    using SkillCells = std::array<int, 4>;  // skill ids, -1 none
    const SkillCells& GetSkillGroup(int group) const;
    void SetSkillGroup(int group, const SkillCells& skills);

    // Equipment by slot, 1 to 6, and spars by position, 1 to 6; -1 none.
    int64_t GetEquipIdByType(int slotType) const;
    const std::map<int, int64_t>& GetEquips() const { return m_mapEquip; }
    bool IsHaveEquipment(int equipTemplateId) const;
    int64_t GetHeroSparIdByPos(int position) const;
    const std::map<int, int64_t>& GetSpars() const { return m_mapSpar; }
    bool IsHaveSpar() const { return !m_mapSpar.empty(); }

    // A spar leaves the bag for him, or goes back. What was there before goes back first.
    void EquipHeroSpar(int position, int64_t sparId);
    void TakeoffHeroSpar(int64_t sparId);

private:
    // They keep both sides of "who wears what" alike.
    friend class EquipItemManager;
    friend class HeroLeagueDataManager;
    friend class HeroSparDataManager;
    friend class LookOverPlayerDataManager;
    friend struct LeagueHeroSparData;

    int64_t m_llId = 0;
    int m_nTemplateId = 0;
    std::map<int, float> m_mapProperty;
    std::map<int, int> m_mapSkillLevel;
    int m_nSkillGroup = 0;
    std::map<int, SkillCells> m_mapSkillGroup;
    std::map<int, int64_t> m_mapEquip;
    std::map<int, int64_t> m_mapSpar;
};
