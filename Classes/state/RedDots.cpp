/*
 * Decides which red dots shine, from one table of rows. isDue looks for a row of the dot that
 * holds; holds either asks the row's own rule or calls isDue for the dot the row stands for, so an
 * answer can pass through several dots. explain walks the same rows but gathers words for the log.
 * Nothing is remembered here: each call asks the managers anew. canGrow and canBeOpened judge a
 * single hero or item and also serve as rules of the table.
 */
#include "state/RedDots.h"

#include <optional>

#include "engine/Log.h"
#include "state/ArenaSceneDataManager.h"
#include "state/ChatManager.h"
#include "state/CorpsDataManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/PayListDataManager.h"
#include "state/Places.h"
#include "state/ShopDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "state/WantedMissionManager.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/TowerDefenceSceneDataManager.h"

namespace {

const HeartUpdateTag& flags() {
    return localPlayer().getHeartUpdateTag();
}

// Heroes below quality 4 don't light the dot, even if they can be called.
bool canCallGoodHero() {
    constexpr int kGoodQuality = 4;
    const auto callable = heroes().GetCanCallHero();
    return std::any_of(callable.begin(), callable.end(),
                       [](const HeroItemData* hero) { return hero->m_nQuality >= kGoodQuality; });
}

// Goes by canBeOpened, as the dot on a single item does, so the bag and its contents agree.
bool hasSomethingToOpen() {
    const auto owned = items().GetItemByType(0);
    return std::any_of(owned.begin(), owned.end(), [](const ItemData* item) { return canBeOpened(*item); });
}

// Supplies what canGrow leaves to its caller: only heroes of the main line-up are asked, so one
// outside it can't light the dot.
bool canSomebodyGrow() {
    const auto lineUp = formations().GetFormationList(FormationType::Main);
    return std::any_of(lineUp.begin(), lineUp.end(), canGrow);
}

bool canFightTowerDefence() {
    constexpr int kWaveToFight = 2;
    const TowerDefenceSceneDataManager& lamps = towerDefence();
    // One of the two is enough: with no times remaining, a scene status of 2 still counts as a
    // fight.
    return lamps.getRemainTimes() >= 1 || lamps.getSceneStatus() == kWaveToFight;
}

bool canSearchRuins() {
    return ruins().getRemainTimes() > 0;
}

bool hasCorpsNews() {
    const auto& news = flags().armyGroupTip;
    // One tip of the four is enough. Mirrors aren't among them; they reach the Corps dot by a row
    // of their own.
    return news.mineTip || news.hallDonateTip || news.insDonateTip || news.battleRewardTip;
}

// The mirrors stand in the hall of his corps, and only in one that has grown enough. How far it has, the game
// learns when he first looks in.
bool canUseMirrors() {
    constexpr int kHallLevel = 3;
    const int level = corps().getCorpsBroad().m_nHallLevel;
    // A negative level means that it isn't known yet and doesn't stand in the way: -1 and 3 pass,
    // 0 to 2 don't.
    const bool isTooSmall = level >= 0 && level < kHallLevel;
    return !localPlayer().getArmyName().empty() && !isTooSmall &&
           corps().getRemindForFunctions(MirrorSpaceDataManager::kReminder);
}

// True as soon as one of the five places is open. The Expeditions row for the ruins asks this
// instead of whether the ruins themselves are open, so it can shine while they are still closed.
bool isExpeditionOpen() {
    return isOpen(Place::SpaceRuins) || isOpen(Place::WorldBoss) || isOpen(Place::MirrorSpace) ||
           isOpen(Place::WantedMissions) || isOpen(Place::CloneBattle);
}

bool isFirstRechargeReady() {
    constexpr int kCanTake = 1;
    // Any status other than 1 leaves the dot dark.
    return payList().GetFirstRechargeStatus() == kCanTake;
}

// A dot shines when one of its rows holds. A row has a condition of its own or stands for another dot.
struct Row {
    Row(RedDot dot, const char* words, bool (*rule)()) : dot(dot), words(words), rule(rule) {}
    // For a rule that counts only while a place is open. The constructor without a place leaves
    // Place::Town, and that is what holds checks then.
    Row(RedDot dot, const char* words, Place place, bool (*rule)())
        : dot(dot), words(words), place(place), rule(rule) {}
    // Leaves words and rule null, so whoever reads a row has to look at behind before using
    // either.
    Row(RedDot dot, RedDot behind) : dot(dot), behind(behind) {}

    RedDot dot;
    const char* words = nullptr;  // for the log
    Place place = Place::Town;    // has to be open
    bool (*rule)() = nullptr;
    std::optional<RedDot> behind;
};

// Several rows of one dot are alternatives. Their order sets which rule is asked first and how the
// reasons follow each other in the log. A dot without a row stays dark. Rows that stand for
// another dot must not lead back to their own, or isDue and reasonsOf would call themselves
// without end.
const Row kRows[] = {
    {RedDot::Handbook, "a good hero can be called", canCallGoodHero},
    {RedDot::ItemBag, "something in the bag can be opened", hasSomethingToOpen},
    {RedDot::Heroes, "a hero of the line-up can grow", canSomebodyGrow},
    {RedDot::Equipment, "equipment of the line-up can be changed or raised",
     [] { return equipment().isHeroEquipNeedDoSomeThing(); }},
    {RedDot::Formation, "the line-up has a free place",
     [] { return formations().IsHaveCanEnterFormationHero(FormationType::Main); }},
    {RedDot::Spars, "spars can be worn or raised", Place::Spars, [] { return spars().IsHaveTip(); }},
    {RedDot::FragmentDecompose, "there are many fragments",
     [] { return heroes().IsCanHeroFragmentDescompose(); }},
    {RedDot::EquipFuse, "equipment can be fused", [] { return equipment().isEquipCanFuse(); }},
    {RedDot::Fusion, RedDot::FragmentDecompose},
    {RedDot::Fusion, RedDot::EquipFuse},
    {RedDot::HeroSuites, "a set of heroes is complete", [] { return suites().IsHaveCanGetHeroSuite(); }},

    {RedDot::Journey, "a new stage is open", [] { return journey().getJourneyTip(); }},
    {RedDot::TowerDefence, "a wave can be fought", Place::TowerDefence, canFightTowerDefence},
    {RedDot::Trials, "a trial waits", [] { return flags().hasShiLian; }},
    {RedDot::WorldBoss, "the world boss is here", Place::WorldBoss, [] { return flags().hasWorldBoss; }},
    {RedDot::SpaceRuins, "the ruins can be searched", Place::SpaceRuins, canSearchRuins},
    {RedDot::WantedMissions, "bounties are left", Place::WantedMissions,
     [] { return wantedMissions().IsHaveTip(); }},
    {RedDot::CloneBattle, "clones can be fought", Place::CloneBattle, [] { return flags().battleClone; }},
    // The lobby tells of the boss and of bounties before they are open to the player.
    {RedDot::Expeditions, "the ruins can be searched", [] { return canSearchRuins() && isExpeditionOpen(); }},
    {RedDot::Expeditions, "the world boss is here", [] { return flags().hasWorldBoss; }},
    {RedDot::Expeditions, "bounties are left", [] { return wantedMissions().IsHaveTip(); }},
    {RedDot::Expeditions, RedDot::CloneBattle},

    {RedDot::Arena, "fights, records or a free place in the line-up",
     [] { return ladder().isArenaHasRedTip(); }},
    {RedDot::ArenaRecords, "somebody has challenged the player",
     [] { return localPlayer().getHasArenaHistoryChange(); }},
    {RedDot::MirrorSpace, "a mirror can be fought or a friend helped", Place::MirrorSpace, canUseMirrors},
    {RedDot::Corps, "the corps has something to do", hasCorpsNews},
    {RedDot::Corps, RedDot::MirrorSpace},
    {RedDot::Chat, "there are new words", [] { return chat().IsHaveTip(); }},

    {RedDot::DailyMissions, "a reward of daily missions is ready", [] { return flags().hasDayMissions; }},
    {RedDot::Achievements, "a reward of achievements is ready", [] { return flags().hasAchievement; }},
    {RedDot::Missions, RedDot::DailyMissions},
    {RedDot::Missions, RedDot::Achievements},
    {RedDot::Welfare, "a gift is ready", [] { return flags().getHasWelfreard(); }},
    {RedDot::LoginRewards, "a reward is ready", [] { return flags().hasOpenerServerReward; }},
    {RedDot::Targets, "a reward is ready", [] { return flags().fresherReward == 1; }},
    {RedDot::MarketActivity, "a reward is ready", [] { return flags().hasMarketActivity; }},
    {RedDot::MarketActivity, "one of them is new", [] { return marketActivities().GetTips(); }},
    {RedDot::FirstRecharge, "its reward is ready", isFirstRechargeReady},
    {RedDot::RechargeReturn, "a reward is ready", [] { return diamondCat().m_bHasRechargeReturnTip; }},

    {RedDot::Shops, "a shop has new goods", [] { return shops().getTip(); }},
    {RedDot::Lottery, "a draw is free", [] { return lottery().IsHaveTip(); }},
    {RedDot::LimitedLottery, "a draw is free", [] { return flags().freeOnceDraw; }},
    {RedDot::LimitedLottery, "a reward is ready", [] { return flags().hasDrawScoreRewards; }},
    {RedDot::DiamondCat, "the player can pay it", [] { return diamondCat().IsHaveTip(); }},
    {RedDot::VipGifts, "one has not been bought", [] { return flags().hasUnpurchasedGift; }},
};

// The place comes first, so the rule of a closed function isn't asked at all. For a row that
// stands for another dot, the places of that dot's own rows are checked in the nested isDue.
bool holds(const Row& row) {
    if (!isOpen(row.place)) return false;
    return row.behind ? isDue(*row.behind) : row.rule();
}

// Unlike isDue it doesn't stop at the first row that holds, so the log shows what is lacking too.
// Rows of a dot behind are written out in place: Fusion may read "no: there are many fragments,
// yes: equipment can be fused".
std::string reasonsOf(RedDot dot) {
    std::string reasons;
    for (const Row& row : kRows) {
        if (row.dot != dot) continue;
        if (!reasons.empty()) reasons += ", ";
        reasons +=
            row.behind ? reasonsOf(*row.behind) : (holds(row) ? "yes: " : "no: ") + std::string(row.words);
        // A closed place makes holds false whatever the rule would say. The lock's number tells
        // this "no" from one that the rule itself gave.
        if (!isOpen(row.place))
            reasons += " (function " + std::to_string(rowOf(row.place).lock) + " is closed)";
    }
    return reasons;
}

}  // namespace

// Stops at the first row that holds; the rules after it aren't called.
bool isDue(RedDot dot) {
    return std::any_of(std::begin(kRows), std::end(kRows),
                       [dot](const Row& row) { return row.dot == dot && holds(row); });
}

void explain(RedDot dot, const std::string& where) {
    // The rules are asked again here, so the words tell the state at the time of logging, which
    // may differ from that when the dot was drawn.
    engine::log("red dot %s: %s", where.c_str(), reasonsOf(dot).c_str());
}

bool canGrow(int64_t heroId) {
    // The local name hides the function heroes(), which is why the manager is taken directly.
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    if (heroes.IsCanLevelUp(heroId) || heroes.IsSkillCanLevelUp(heroId) || heroes.IsCanUpStar(heroId) ||
        heroes.IsCanUpAdv(heroId))
        return true;
    // The two questions about awakening take no hero, so the id has to be compared first. Without
    // that, every hero would get a dot when the lead can awake.
    return heroId == heroes.GetMainHeroID() && (heroes.IsCanAwake() || heroes.IsCanAwakeChallenge());
}

// Chests want their keys.
bool canBeOpened(const ItemData& item) {
    switch (item.m_nFuncType) {
        case 3:
        case 6:
        case 12:
            return true;
        case 4:
        case 5:
            // Here m_nUseParameter is the id of another item, and one piece of it is enough. The
            // types above open without anything else.
            return items().GetItemAmount(item.m_nUseParameter) > 0;
        default:
            return false;
    }
}
