#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/HeroData.h"
#include "state/PlayerState.h"
#include "systems/Remembered.h"
#include "tables/GoodsItem.h"
#include "tables/HeroTables.h"
#include "tables/PlayerHeroes.h"

class PB_Hero;
class PB_HeroProperty;
class PB_HeroPropertyNotify;
class PB_Player;
class PB_RewardsResult;
class SC21902;

// The player's heroes, and the look-ups of the hero table. Heroes keep their place in memory until they leave
// the bag; lists hold ids.
class HeroDataManager : public PlayerState,
                        public PlayerHeroes,
                        public vestra_win::Singleton<HeroDataManager> {
public:
    // Templates
    const HeroItemData* GetDataById(int templateId) const override;  // null for an unknown one
    const HeroItemData* GetDataBySoulId(int itemId) const;           // whose fragment the item is

    // The bag
    HeroData* GetDataByUId(int64_t heroId);  // null when he isn't the player's
    const HeroData* GetDataByUId(int64_t heroId) const;
    bool IsHaveHeroByUId(int64_t heroId) const { return m_mapHero.count(heroId) > 0; }
    HeroData* GetDataByIdFromBag(int templateId);  // the first of several
    bool IsHaveHeroByTemplateId(int templateId) const;
    int GetBagHeroNumber() const { return int(m_mapHero.size()); }
    HeroData* GetMainHero();
    void InsertHero(const PB_Hero& hero);
    void InsertHeros(const google::protobuf::RepeatedPtrField<PB_Hero>& heroes);
    void DeleteHero(int64_t heroId);
    void DeleteHeros(const std::vector<int64_t>& heroIds);
    void UpdateHeroProp(int64_t heroId, const PB_HeroProperty& property);  // without an event
    void UpdateHeroProp(const PB_HeroPropertyNotify& change);
    void UpdateHeroProps(const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes) override;

    // What raising a hero brings shows a moment later than the reply comes: the hero window plays its effect
    // first. Whoever needs the values calls it at once; a time-out does so anyway.
    void HoldBackRaise(const SC21902& reply);
    void ApplyHeldBackRaise();

    // Lists, the lead first
    std::vector<int64_t> GetFightingSortHero() const;                   // by power
    std::vector<int64_t> GetBagHeroByProfession(int profession) const;  // likewise
    std::vector<int64_t> GetHerobagDefaultList(int unused = 0) const;   // then who is in the main formation
    std::vector<int64_t> GetHerobagDefaultList_HigherThanBlue() const;
    bool isOnFormation(int formationType, int64_t heroId) const;
    // Whether something is so for one of the heroes inside a line-up, or outside it.
    bool AnyHero(int formationType, bool isInside, const std::function<bool(int64_t heroId)>& check) const;
    // Heroes that the player doesn't have, by whether he has the fragments to call them.
    std::vector<const HeroItemData*> GetCanCallHero() const;
    std::vector<const HeroItemData*> GetNotCallHero() const;
    std::vector<const HeroItemData*> GetCanCallHeroByProfession(int profession) const;
    std::vector<const HeroItemData*> GetNotCallHeroByProfession(int profession) const;

    // Red dots: something can be done for this hero, for one in the main formation, for one outside it.
    bool IsCanLevelUp(int64_t heroId) const;
    bool IsSkillCanLevelUp(int64_t heroId) const;
    bool IsSkillCanLevelUp() const;
    bool IsSkillCanLevelUp_NotOnFormation() const;
    bool IsCanUpStar(int64_t heroId) const;
    bool IsCanUpStar() const;
    bool IsCanUpStar_NotOnFormation() const;
    bool IsCanUpAdv(int64_t heroId) const;
    bool IsCanUpAdv() const;
    bool IsCanUpAdv_NotOnFormation() const;
    bool IsCanAwake() const;
    bool IsCanAwakeChallenge() const;
    bool IsCanBlueHeroCompound() const;
    bool IsCanPurpleHeroCompound() const;
    bool IsCanOrangeHeroCompound() const;
    bool IsCanHeroCompound() const;
    bool SetOrangeHeroCompoundClick();  // seen: the dot goes. Answers whether it was there
    bool IsCanHeroFragmentDescompose() const;
    bool SetHeroFragmentDecompseClick();  // likewise

    // The lead's skills: their places in his role's list, -1 for none; and all of them, those of a group
    // first, of the chosen one without a group.
    int getPlayerSkillOriginalIdx(int skillId) const;
    std::vector<int> getPlayerSkillListOrder() const;
    std::vector<int> getPlayerSkillListOrder(int group) const;

    // Templates that the player has been shown. Windows tell by it which heroes are new.
    void SaveCurrentHeroBagCache() override;
    void InserHeroToBagHeroCache(int templateId) { m_setBagCache.insert(templateId); }
    bool IsHaveHeroFromCacheBag(int templateId) const { return m_setBagCache.count(templateId) > 0; }
    std::set<int> GetHeroBagCache() const override { return m_setBagCache; }

    // Decomposing: what the next one would bring, and the hero who stays. Converting fragments: what it has
    // brought, to be applied by the window that shows it.
    std::vector<GoodsItem> m_vecDecomposeReturn;
    int64_t m_llKeptHeroId = -1;
    std::vector<GoodsItem> m_vecConvertReward;
    void SetConvertResult(const PB_RewardsResult& result);
    void ApplyConvertResult();

    // For the tables: see there.
    int64_t GetMainHeroID() const override;
    bool IsHaveHero(int templateId) const override { return IsHaveHeroByTemplateId(templateId); }
    int GetStar(int templateId) const override;
    bool IsHaveEquipment(int templateId, int equipId) const override;
    bool IsOnMainFormation(int templateId) const override;
    std::vector<int> GetHeroIds() const override;

    HeroDataManager();
    ~HeroDataManager() override;
    void LoadPlayer(const PB_Player& player) override;
    void Tick() override;

    // Agreed with callers elsewhere
    void DeleteHeroFromHeroBagCache(int templateId) { m_setBagCache.erase(templateId); }

private:
    struct Messages;

    void ForgetTemplate(int templateId, int64_t heroId);
    std::vector<const HeroItemData*> GetMissingHeroes(bool canCall) const;

    // Red dots are asked for in every frame: see systems/Remembered.h.
    enum class Question { LevelUp, Skill, Star, Advance, Awake, Compound, Decompose };
    bool Ask(Question question, int64_t heroId, const std::function<bool()>& workOut) const;
    bool AskAll(Question question, bool isOnFormation, bool (HeroDataManager::*check)(int64_t) const) const;
    Remembered<bool, int, int64_t> m_answers;
    Remembered<bool, int, bool> m_answersForAll;

    std::map<int64_t, HeroData> m_mapHero;
    std::multimap<int, int64_t> m_mapByTemplate;  // in the order in which they came
    std::set<int> m_setBagCache;
    std::unique_ptr<Messages> m_messages;
};

inline HeroDataManager& heroes() {
    return *HeroDataManager::m_pMySelf;
}

namespace UtilityHelpFunction {
// Whether the lead has advanced far enough for one of his role's skills. Without a lead all are open.
bool isPlayerSkillOpen(int skillId);
}  // namespace UtilityHelpFunction

// The order of heroes in lists: whether the left one stands before the right one.
bool HeroSortCompare(const HeroData& left, const HeroData& right);
bool HeroSortCompare_t(const HeroItemData& left, const HeroItemData& right);
