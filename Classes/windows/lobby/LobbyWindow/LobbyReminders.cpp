#include "PBGameMessage_1.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/CorpsDataManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/PayListDataManager.h"
#include "state/ShopDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "state/WantedMissionManager.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "ui/AnimationEx.h"
#include "ui/Times.h"
#include "windows/lobby/LobbyWindow/LobbyWindow.h"

using namespace engine;
using UtilityHelpFunction::isFunctionOpen;

// Red dots, and the buttons and effects that come and go with what the server says. All of it is read from
// the player's state: showing it twice changes nothing.

namespace {

enum Effects {
    kCanCall = 3007,
    kBossWaits = 1026,
    kBossRuns = 1115,
    kLetterWaits = 1103,
    kNoMail = 1104,
    kWelfare = 1171,
    kWelfareWaits = 1172,
    kSuite = 1251,
    kSuiteNewHero = 1263
};
constexpr int kCanCallTag = 976431;
constexpr int kMainFormation = 1;
constexpr int kGoodQuality = 4;
constexpr int kToGo = 373, kBossIsHere = 374, kStillToCollect = 527;

const HeartUpdateTag& flags() {
    return LocalPlayerDataManager::m_pMySelf->getHeartUpdateTag();
}

bool canCallGoodHero() {
    for (const HeroItemData* hero : HeroDataManager::m_pMySelf->GetCanCallHero())
        if (hero->m_nQuality >= kGoodQuality) return true;
    return false;
}

// Something in the bag that can be used at once: chests want their keys.
bool hasUsableItem() {
    const ItemDataManager& items = *ItemDataManager::m_pMySelf;
    for (int use : {3, 12, 6})
        for (const ItemData* item : items.GetItemByFuncType(use))
            if (items.GetItemAmount(item->m_nId) > 0) return true;
    for (int use : {4, 5})
        for (const ItemData* item : items.GetItemByFuncType(use))
            if (items.GetItemAmount(item->m_nId) > 0 && items.GetItemAmount(item->m_nUseParameter) > 0)
                return true;
    return false;
}

bool canRaiseHero() {
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    if (heroes.IsCanAwake() || heroes.IsCanAwakeChallenge()) return true;
    for (int64_t id : FormationManager::m_pMySelf->GetFormationList(kMainFormation))
        if (heroes.IsCanLevelUp(id) || heroes.IsSkillCanLevelUp(id) || heroes.IsCanUpStar(id) ||
            heroes.IsCanUpAdv(id))
            return true;
    return false;
}

// An offer that shows for seven days after the player has first seen it.
bool isVipGiftOffered(int vipLevel) {
    constexpr long long kSevenDays = 7 * 24 * 3600;
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    const auto kind = VariableSystem::ConfigType::Account;
    const std::string player = LocalPlayerDataManager::m_pMySelf->GetPlayerId_String();
    const std::string key = "VIP" + std::to_string(vipLevel) + "GiftShowTime";
    long long now = TimeSystem::GetCurrentSecond(), first = now;
    if (!settings.GetVariable(kind, player.c_str(), key.c_str(), first))
        settings.SetVariable(kind, player.c_str(), key.c_str(), now);
    return now - first < kSevenDays;
}

}  // namespace

void LobbyWindow::Reminding() {
    if (!m_uiReady) return;
    remindMenu();
    remindBuildings();
    remindActivities();
    ReBtnPosition();
}

void LobbyWindow::remindMenu() {
    Widget* handbook = find("lobby/handbook");
    bool canCall = canCallGoodHero();
    if (!canCall) handbook->removeChildByTag(kCanCallTag);
    if (canCall && !handbook->getChildByTag(kCanCallTag))
        if (Node* light = CreateEffectNode(kCanCall, 0, handbook)) light->setTag(kCanCallTag);
    setShown("lobby/tishi/handbook", canCall);
    setShown("lobby/tishi/itembag", hasUsableItem());
    setShown("lobby/tishi/hero", canRaiseHero());
    setShown("lobby/tishi/equipment", EquipItemManager::m_pMySelf->isHeroEquipNeedDoSomeThing());
    setShown("lobby/tishi/formation",
             FormationManager::m_pMySelf->IsHaveCanEnterFormationHero(kMainFormation));
    setShown("lobby/tishi/herospar",
             isFunctionOpen(FunctionId::Spars) && HeroSparDataManager::m_pMySelf->IsHaveTip());
    setShown("lobby/tishi/battle", JourneySceneDataManager::m_pMySelf->getJourneyTip());
    setShown("lobby/tishi/fusion", HeroDataManager::m_pMySelf->IsCanHeroFragmentDescompose() ||
                                       EquipItemManager::m_pMySelf->isEquipCanFuse());
    setShown("Image_vip_level_tip", flags().hasUnpurchasedGift);
}

void LobbyWindow::remindBuildings() {
    const TowerDefenceSceneDataManager& lamps = *TowerDefenceSceneDataManager::m_pMySelf;
    constexpr int kWaveToFight = 2;
    setShown("lobby/tishi/towerdefence",
             isBuildingOpen(kTowerDefence) &&
                 (lamps.getRemainTimes() >= 1 || lamps.getSceneStatus() == kWaveToFight));

    bool bossRuns = TeamBossFightDataManager::m_pMySelf->m_bInMatch;
    if (isFunctionOpen(FunctionId::TeamBoss) && isBuildingOpen(kTeamBoss) && bossRuns != m_bossRunsShown) {
        m_bossRunsShown = bossRuns;
        replaceEffect(m_bossEffect, m_buildings[kTeamBoss], bossRuns ? kBossRuns : kBossWaits, {0, 0});
    }
    showMail();

    setShown("lobby/scene/1/jingjichang/tishi", ShopDataManager::m_pMySelf->getTip());
    setShown("lobby/scene/1/shop/node/tishi", flags().hasShiLian && isBuildingOpen(kTrials));
    setShown("lobby/scene/1/kuafuzhan/tishi",
             CorpsDataManager::m_pMySelf->getAllRemind() && isBuildingOpen(kCorps));
    bool hasExpedition =
        (isBuildingOpen(kExpeditions) && SpaceRuinsDataManager::m_pMySelf->getRemainTimes() > 0) ||
        flags().hasWorldBoss || (flags().battleClone && isFunctionOpen(FunctionId::CloneBattle)) ||
        WantedMissionManager::m_pMySelf->IsHaveTip();
    setShown("lobby/tishi/allFunctions", hasExpedition);
    setShown("lobby/tishi/zhanyi", hasExpedition);

    const PB_ActStrongView& doubled = LocalPlayerDataManager::m_pMySelf->getPbActStrongView();
    auto mark = [](Node* sign, bool isDoubled) {
        if (sign) sign->setVisible(isDoubled);
    };
    mark(m_sparMark, doubled.isspar());
    mark(m_buildings[kTowerDefence].doubleMark, doubled.istdspar());
    mark(m_buildings[kArena].doubleMark, doubled.isarena());
    if (m_lotteryEffect) m_lotteryEffect->setVisible(!doubled.isuit());
    if (m_lotterySuitEffect) m_lotterySuitEffect->setVisible(doubled.isuit());
}

void LobbyWindow::showMail() {
    replaceEffect(m_mailEffect, m_buildings[kMail], m_unreadMail ? kLetterWaits : kNoMail, {-1, -1});
    setShown("lobby/tishi/mail", m_unreadMail);
    setShown("lobby/signin/tishi", m_signInReward);
}

void LobbyWindow::remindActivities() {
    setShown("lobby/daymiss/tishi", flags().hasDayMissions || flags().hasAchievement);
    setShown("lobby/achievement/tishi", false);
    bool hasWelfare = flags().getHasWelfreard();
    setShown("lobby/welfare/tishi", hasWelfare);
    showActivityEffect("lobby/welfare", hasWelfare ? kWelfareWaits : kWelfare);
    if (isFunctionOpen(FunctionId::LoginReward)) setShown("lobby/loginReward", flags().openServerGiftIcon);
    setShown("lobby/loginReward/tishi", flags().hasOpenerServerReward);

    // Of a new server's targets: 1 there is something to take, 0 there is not; anything else: they are over.
    int targets = flags().fresherReward;
    setShown("lobby/fresher", targets == 0 || targets == 1);
    setShown("lobby/fresher/tishi", targets == 1);
    setShown("lobby/marketActivity/tishi",
             flags().hasMarketActivity || MarketActivityDataManager::m_pMySelf->GetTips());

    enum FirstRecharge { kNotYet, kCanTake, kTaken };
    int first = PayListDataManager::m_pMySelf->GetFirstRechargeStatus();
    setShown("lobby/firstrecharge", first == kNotYet || first == kCanTake);
    setShown("lobby/firstrecharge/tishi", first == kCanTake);
    setShown("lobby/vip4gift", false);
    setShown("lobby/vip6gift", false);
    if (first == kTaken) showVipGifts();

    DiamondCatDataManager& rolls = *DiamondCatDataManager::m_pMySelf;
    setShown("lobby/diamondcat", flags().specialActivity1);
    setShown("lobby/diamondcat/tishi", rolls.IsHaveTip());
    setShown("lobby/limitLottery", flags().drawScoreActOpen);
    setShown("lobby/limitLottery/tishi", flags().freeOnceDraw || flags().hasDrawScoreRewards);
    const HeroSuiteManager& suites = *HeroSuiteManager::m_pMySelf;
    setShown("lobby/herosuite", flags().specialActivity3);
    setShown("lobby/herosuite/tishi", suites.IsHaveCanGetHeroSuite());
    showActivityEffect("lobby/herosuite", suites.IsHaveCacheHero() ? kSuiteNewHero : kSuite);
    setShown("lobby/rechargereturn", rolls.m_bHasRechargeReturnIcon);
    setShown("lobby/rechargereturn/tishi", rolls.m_bHasRechargeReturnTip);
}

// The second one is only offered to who has bought the first.
void LobbyWindow::showVipGifts() {
    const PayListDataManager& bought = *PayListDataManager::m_pMySelf;
    if (!bought.IsVipGiftBought(4))
        setShown("lobby/vip4gift", isVipGiftOffered(4));
    else if (!bought.IsVipGiftBought(6))
        setShown("lobby/vip6gift", isVipGiftOffered(6));
}

void LobbyWindow::tickCountdowns() {
    TeamBossFightDataManager& boss = *TeamBossFightDataManager::m_pMySelf;
    int64_t untilBoss = boss.m_llNextMonsterStartTime / 1000 - TimeSystem::GetCurrentSecond();
    bool isComing = untilBoss > 0 && !boss.m_bInMatch;
    setText("lobby/scene/6/huodong/showLabel",
            isComing ? utility::time::to_format_time(int(untilBoss), "hh:mm:ss") + langText(kToGo)
                     : langText(kBossIsHere));
    if (untilBoss == 0 && !m_bossRunsShown) {
        boss.m_bInMatch = true;
        Reminding();
    }

    const LotteryDataManager& lottery = *LotteryDataManager::m_pMySelf;
    setShown("lobby/tishi/lottery", lottery.IsHaveTip());
    m_secondLotteryFree = lottery.IsHaveTip(2);
    setShown("lobby/tishi/arena", ArenaSceneDataManager::m_pMySelf->isArenaHasRedTip());

    const DiamondCatDataManager& rolls = *DiamondCatDataManager::m_pMySelf;
    if (!rolls.m_bHasRechargeReturnIcon) return;
    if (rolls.m_RechargeReturnIconEnd.isRunning()) {
        utility::time::DayTime left =
            utility::time::convertDayTime(int(rolls.m_RechargeReturnIconEnd.seconds()));
        setText("lobby/rechargereturn/time",
                formatText("%02d:%02d:%02d", left.hours, left.minutes, left.seconds));
        setTextColor("lobby/rechargereturn/time", {255, 255, 255});
    } else if (rolls.m_bHasRechargeReturnTip) {
        setText("lobby/rechargereturn/time", langText(kStillToCollect));
        setTextColor("lobby/rechargereturn/time", {47, 255, 57});
    } else if (Widget* button = find("lobby/rechargereturn"); button->isVisible()) {
        button->setVisible(false);
        ReBtnPosition();
    }
}
