#pragma once

#include <set>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"
#include "tables/GoodsItem.h"

class PB_Player;
class PB_SpeActHeroSuit;

// A set of heroes that earns a reward when the player has all of them.
struct _HERO_SUITE_DATA_ {
    int m_nId = 0;
    std::vector<int> m_vecHeroId;  // templates
    GoodsItem m_Reward;
    int m_nStatus = 0;  // 1 it can be taken, 2 it was taken
    std::string m_strText;
};

// The hero suites on offer. Remembers on this device which of their heroes are new and still to be shown.
class HeroSuiteManager : public PlayerState, public vestra_win::Singleton<HeroSuiteManager> {
public:
    const std::vector<_HERO_SUITE_DATA_>& GetSuites() const { return m_vecSuite; }
    void InitHeroSuiteData(const google::protobuf::RepeatedPtrField<PB_SpeActHeroSuit>& suites);
    void SetRewardTaken(int suiteId);
    Countdown m_CloseCountdown;

    bool IsSuiteHero(int templateId) const { return m_setHeroId.count(templateId) > 0; }
    bool IsSuiteHeroNotinBag(int templateId) const;
    bool IsHaveCanGetHeroSuite() const;  // all heroes of one whose reward wasn't taken
    int GetMaxHeroNumNotGet() const;     // the most heroes that he has of such a suite

    // A hero is about to come into the bag. Those that come with the login, or that stay while others are
    // decomposed, aren't new.
    void InsertNewHero(int templateId);
    void SetSkipTemplate(int templateId) { m_nSkipTemplate = templateId; }  // -1 none
    std::vector<int> GetCahceHeroData() const;
    bool IsInSuiteHeroCache(int templateId) const;
    bool IsHaveCacheHero() const;
    void ClearSuiteHeroCache();
    int GetLotteryRecordHero() const { return m_nLotteryHero; }  // the last new one, -1 none
    void ClearLotteryRecordHero() { m_nLotteryHero = -1; }
    int GetLotteryRecordHeroSuiteGroupId() const;  // his suite's place in the list

    void LoadPlayer(const PB_Player& player) override;
    void SetLoginHeroesKnown() { m_bLoading = false; }  // from now on heroes are new

private:
    std::vector<_HERO_SUITE_DATA_> m_vecSuite;
    std::set<int> m_setHeroId;
    int m_nSkipTemplate = -1;
    int m_nLotteryHero = -1;
    bool m_bLoading = true;  // until the login's heroes are in the bag
};

inline HeroSuiteManager& suites() {
    return *HeroSuiteManager::m_pMySelf;
}
