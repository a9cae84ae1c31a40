/*
 * Joins the suites from the login message with their table rows and answers which of them are
 * complete and how near the others are. Ownership isn't stored here: it is asked of heroes() anew
 * each time, so the answers follow the bag. The new heroes live in the account settings as text
 * such as "12;15;", which is parsed again whenever it is needed. InsertNewHero has to run before
 * the hero reaches the bag, because an owned hero doesn't count as new.
 */
#include "state/HeroSuiteManager.h"

#include "records/Player.pb.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/VariableSystem.h"
#include "tables/ParseString.h"
#include "tables/WelfareTables.h"

static constexpr int kTaken = 2;
static constexpr const char* kNewHeroes = "SuiteHero";  // in the player's section of the account settings

static std::string playerSection() {
    return localPlayer().GetPlayerId_String();
}

static bool isOwned(int templateId) {
    return heroes().IsHaveHeroByTemplateId(templateId);
}

// A template listed twice in a suite counts twice, which keeps the result comparable with
// m_vecHeroId.size().
static int countOwned(const _HERO_SUITE_DATA_& suite) {
    return int(std::count_if(suite.m_vecHeroId.begin(), suite.m_vecHeroId.end(), isOwned));
}

void HeroSuiteManager::LoadPlayer(const PB_Player& player) {
    InitHeroSuiteData(player.logicparam().herosuitentries());
}

// Replaces the whole list, so a second call doesn't pile up suites. An id without a table row is
// dropped, which can leave fewer suites than the message has.
void HeroSuiteManager::InitHeroSuiteData(
    const google::protobuf::RepeatedPtrField<PB_SpeActHeroSuit>& suites) {
    m_vecSuite.clear();
    m_setHeroId.clear();
    for (const PB_SpeActHeroSuit& message : suites) {
        const HeroSuiteData* row = TDataManager<HeroSuiteData>::m_pMySelf->GetDataByID(message.id());
        if (!row) continue;
        GoodsItem reward = row->m_vecReward.empty() ? GoodsItem() : row->m_vecReward[0];
        m_vecSuite.push_back({row->m_nId, row->m_vecHeroId, reward, message.rewardstatus(), row->m_strText});
        m_setHeroId.insert(row->m_vecHeroId.begin(), row->m_vecHeroId.end());
    }
}

void HeroSuiteManager::SetRewardTaken(int suiteId) {
    for (_HERO_SUITE_DATA_& suite : m_vecSuite)
        if (suite.m_nId == suiteId) suite.m_nStatus = kTaken;
}

bool HeroSuiteManager::IsSuiteHeroNotinBag(int templateId) const {
    return IsSuiteHero(templateId) && !isOwned(templateId);
}

bool HeroSuiteManager::IsHaveCanGetHeroSuite() const {
    return std::any_of(m_vecSuite.begin(), m_vecSuite.end(), [](const _HERO_SUITE_DATA_& suite) {
        // A status of 1 isn't required: the bag decides, so a suite completed since the login
        // counts at once.
        return suite.m_nStatus != kTaken && countOwned(suite) == int(suite.m_vecHeroId.size());
    });
}

// With 2 of 3 heroes in one suite and 1 of 4 in another, both not yet taken, it gives 2.
int HeroSuiteManager::GetMaxHeroNumNotGet() const {
    int most = 0;
    for (const _HERO_SUITE_DATA_& suite : m_vecSuite)
        if (suite.m_nStatus != kTaken) most = std::max(most, countOwned(suite));
    return most;
}

// New heroes that are still to be shown

void HeroSuiteManager::InsertNewHero(int templateId) {
    if (m_bLoading || templateId == m_nSkipTemplate) return;
    // A hero who is already on the list is left alone, so m_nLotteryHero doesn't change for him
    // either.
    if (!IsSuiteHeroNotinBag(templateId) || IsInSuiteHeroCache(templateId)) return;
    // The setting is written as a whole: 101 and 105 with a new 108 become "101;105;108;".
    std::string list;
    for (int known : GetCahceHeroData())
        list += std::to_string(known) + ";";
    list += std::to_string(templateId) + ";";
    VariableSystem::m_pMySelf->SetVariable(VariableSystem::ConfigType::Account, playerSection().c_str(),
                                           kNewHeroes, list.c_str());
    m_nLotteryHero = templateId;
}

std::vector<int> HeroSuiteManager::GetCahceHeroData() const {
    std::string list;
    VariableSystem::m_pMySelf->GetVariable(VariableSystem::ConfigType::Account, playerSection().c_str(),
                                           kNewHeroes, list);
    std::vector<int> heroes;
    utilityFun::ParseString(list, ";", heroes);
    return heroes;
}

bool HeroSuiteManager::IsInSuiteHeroCache(int templateId) const {
    std::vector<int> known = GetCahceHeroData();
    return std::count(known.begin(), known.end(), templateId) > 0;
}

bool HeroSuiteManager::IsHaveCacheHero() const {
    return !GetCahceHeroData().empty();
}

// Leaves m_nLotteryHero as it is; ClearLotteryRecordHero resets that one.
void HeroSuiteManager::ClearSuiteHeroCache() {
    VariableSystem::m_pMySelf->SetVariable(VariableSystem::ConfigType::Account, playerSection().c_str(),
                                           kNewHeroes, "");
}

int HeroSuiteManager::GetLotteryRecordHeroSuiteGroupId() const {
    if (m_nLotteryHero == -1) return -1;
    // There is no early exit: a hero in the suites at places 0 and 2 gives 2.
    int group = 0;
    for (size_t i = 0; i < m_vecSuite.size(); i++) {
        const std::vector<int>& heroes = m_vecSuite[i].m_vecHeroId;
        if (std::count(heroes.begin(), heroes.end(), m_nLotteryHero)) group = int(i);
    }
    return group;
}
