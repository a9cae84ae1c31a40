/*
 * Brings the lobby window's dots, optional buttons and effects in line with the data managers.
 * Reminding() is the way in: it goes through the menu, the buildings and the activities and then
 * has the buttons arranged anew. tickCountdowns() handles what changes with the clock, and it
 * calls Reminding() itself at the moment the team boss appears. The members that remember which
 * effect is on show, such as m_bossRunsShown, link the two paths.
 */
#include "PBGameMessage_1.pb.h"
#include "state/DiamondCatDataManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroSuiteManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/PayListDataManager.h"
#include "state/RedDots.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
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
constexpr int kToGo = 373, kBossIsHere = 374, kStillToCollect = 527;

const HeartUpdateTag& flags() {
    return LocalPlayerDataManager::m_pMySelf->getHeartUpdateTag();
}

// An offer that shows for seven days after the player has first seen it.
bool isVipGiftOffered(int vipLevel) {
    constexpr long long kSevenDays = 7 * 24 * 3600;
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    const auto kind = VariableSystem::ConfigType::Account;
    const std::string player = LocalPlayerDataManager::m_pMySelf->GetPlayerId_String();
    const std::string key = "VIP" + std::to_string(vipLevel) + "GiftShowTime";
    // Both start at the present, so when nothing is stored yet the difference is 0 and the offer
    // shows. That first question also starts the clock, so do not ask for an offer that cannot be
    // shown yet.
    long long now = TimeSystem::GetCurrentSecond(), first = now;
    if (!settings.GetVariable(kind, player.c_str(), key.c_str(), first))
        settings.SetVariable(kind, player.c_str(), key.c_str(), now);
    // With a stored time of 1000000 the offer holds up to 1604799 and is gone at 1604800.
    return now - first < kSevenDays;
}

}  // namespace

void LobbyWindow::Reminding() {
    // The steps below look up widgets and add effects, so they wait until the window has been
    // built.
    if (!m_uiReady) return;
    remindMenu();
    remindBuildings();
    remindActivities();
    // Comes last because the steps before it decide which buttons are visible.
    ReBtnPosition();
}

void LobbyWindow::remindMenu() {
    Widget* handbook = find("lobby/handbook");
    const bool canCall = isDue(RedDot::Handbook);
    // The light is recognised by its tag, so a second call with the same state neither adds
    // another nor restarts the one that burns.
    if (!canCall) handbook->removeChildByTag(kCanCallTag);
    if (canCall && !handbook->getChildByTag(kCanCallTag))
        if (Node* light = CreateEffectNode(kCanCall, 0, handbook)) light->setTag(kCanCallTag);
    const std::pair<const char*, RedDot> dots[] = {
        {"lobby/tishi/handbook", RedDot::Handbook},   {"lobby/tishi/itembag", RedDot::ItemBag},
        {"lobby/tishi/hero", RedDot::Heroes},         {"lobby/tishi/equipment", RedDot::Equipment},
        {"lobby/tishi/formation", RedDot::Formation}, {"lobby/tishi/herospar", RedDot::Spars},
        {"lobby/tishi/battle", RedDot::Journey},      {"lobby/tishi/fusion", RedDot::Fusion},
        {"Image_vip_level_tip", RedDot::VipGifts},
    };
    for (auto [widget, dot] : dots)
        setDot(widget, dot);
}

void LobbyWindow::remindBuildings() {
    bool bossRuns = TeamBossFightDataManager::m_pMySelf->m_bInMatch;
    // The effect is exchanged just when the state differs from the one on show, so a running
    // animation is not started over. While the building is closed m_bossRunsShown keeps its value,
    // and the difference is noticed once it opens.
    if (isFunctionOpen(FunctionId::TeamBoss) && isBuildingOpen(kTeamBoss) && bossRuns != m_bossRunsShown) {
        m_bossRunsShown = bossRuns;
        replaceEffect(m_bossEffect, m_buildings[kTeamBoss], bossRuns ? kBossRuns : kBossWaits, {0, 0});
    }
    showMail();

    setDot("lobby/scene/1/jingjichang/tishi", RedDot::Shops);
    setDot("lobby/tishi/allFunctions", RedDot::Expeditions);
    setDot("lobby/tishi/zhanyi", RedDot::Expeditions);
    const std::tuple<const char*, RedDot, Building> locked[] = {
        {"lobby/tishi/towerdefence", RedDot::TowerDefence, kTowerDefence},
        {"lobby/scene/1/shop/node/tishi", RedDot::Trials, kTrials},
        {"lobby/scene/1/kuafuzhan/tishi", RedDot::Corps, kCorps},
    };
    // A closed building hides its dot whatever the state behind it says.
    for (auto [widget, dot, building] : locked) {
        if (isBuildingOpen(building))
            setDot(widget, dot);
        else
            setShown(widget, false);
    }

    const PB_ActStrongView& doubled = LocalPlayerDataManager::m_pMySelf->getPbActStrongView();
    // A mark may be missing, hence the test for null.
    auto mark = [](Node* sign, bool isDoubled) {
        if (sign) sign->setVisible(isDoubled);
    };
    mark(m_sparMark, doubled.isspar());
    mark(m_buildings[kTowerDefence].doubleMark, doubled.istdspar());
    mark(m_buildings[kArena].doubleMark, doubled.isarena());
    // These two conditions are opposites, so one of the two lottery effects is visible at a time.
    if (m_lotteryEffect) m_lotteryEffect->setVisible(!doubled.isuit());
    if (m_lotterySuitEffect) m_lotterySuitEffect->setVisible(doubled.isuit());
}

void LobbyWindow::showMail() {
    // Unlike the boss effect this one is exchanged on every call, whether or not the mail has
    // changed.
    replaceEffect(m_mailEffect, m_buildings[kMail], m_unreadMail ? kLetterWaits : kNoMail, {-1, -1});
    setShown("lobby/tishi/mail", m_unreadMail);
    setShown("lobby/signin/tishi", m_signInReward);
}

void LobbyWindow::remindActivities() {
    setDot("lobby/daymiss/tishi", RedDot::Missions);
    setShown("lobby/achievement/tishi", false);
    setDot("lobby/welfare/tishi", RedDot::Welfare);
    showActivityEffect("lobby/welfare", isDue(RedDot::Welfare) ? kWelfareWaits : kWelfare);
    // While the function is closed the button's visibility is left untouched.
    if (isFunctionOpen(FunctionId::LoginReward)) setShown("lobby/loginReward", flags().openServerGiftIcon);
    setDot("lobby/loginReward/tishi", RedDot::LoginRewards);

    // Of a new server's targets: 1 there is something to take, 0 there is not; anything else: they are over.
    int targets = flags().fresherReward;
    setShown("lobby/fresher", targets == 0 || targets == 1);
    setDot("lobby/fresher/tishi", RedDot::Targets);
    setDot("lobby/marketActivity/tishi", RedDot::MarketActivity);

    // The names stand for the status values 0, 1 and 2 in this order. The button goes once the
    // reward is taken; with any other value neither it nor a VIP gift is shown.
    enum FirstRecharge { kNotYet, kCanTake, kTaken };
    int first = PayListDataManager::m_pMySelf->GetFirstRechargeStatus();
    setShown("lobby/firstrecharge", first == kNotYet || first == kCanTake);
    setDot("lobby/firstrecharge/tishi", RedDot::FirstRecharge);
    // Both are hidden first so that no gift from an earlier call remains; showVipGifts() brings
    // back one at most.
    setShown("lobby/vip4gift", false);
    setShown("lobby/vip6gift", false);
    if (first == kTaken) showVipGifts();

    DiamondCatDataManager& rolls = *DiamondCatDataManager::m_pMySelf;
    setShown("lobby/diamondcat", flags().specialActivity1);
    setDot("lobby/diamondcat/tishi", RedDot::DiamondCat);
    setShown("lobby/limitLottery", flags().drawScoreActOpen);
    setDot("lobby/limitLottery/tishi", RedDot::LimitedLottery);
    const HeroSuiteManager& suites = *HeroSuiteManager::m_pMySelf;
    setShown("lobby/herosuite", flags().specialActivity3);
    setDot("lobby/herosuite/tishi", RedDot::HeroSuites);
    showActivityEffect("lobby/herosuite", suites.IsHaveCacheHero() ? kSuiteNewHero : kSuite);
    setShown("lobby/rechargereturn", rolls.m_bHasRechargeReturnIcon);
    setDot("lobby/rechargereturn/tishi", RedDot::RechargeReturn);
}

// The second one is only offered to who has bought the first.
void LobbyWindow::showVipGifts() {
    // The order matters beyond the display, since isVipGiftOffered() starts the seven days on its
    // first call. Those of the second gift begin after the first is bought, and a first gift left
    // to lapse never leads to the second.
    const PayListDataManager& bought = *PayListDataManager::m_pMySelf;
    if (!bought.IsVipGiftBought(4))
        setShown("lobby/vip4gift", isVipGiftOffered(4));
    else if (!bought.IsVipGiftBought(6))
        setShown("lobby/vip6gift", isVipGiftOffered(6));
}

void LobbyWindow::tickCountdowns() {
    TeamBossFightDataManager& boss = *TeamBossFightDataManager::m_pMySelf;
    // The start time is in milliseconds and the clock in seconds. With 5400 seconds left the label
    // reads 01:30:00 followed by the text kToGo.
    int64_t untilBoss = boss.m_llNextMonsterStartTime / 1000 - TimeSystem::GetCurrentSecond();
    bool isComing = untilBoss > 0 && !boss.m_bInMatch;
    setText("lobby/scene/6/huodong/showLabel",
            isComing ? utility::time::to_format_time(int(untilBoss), "hh:mm:ss") + langText(kToGo)
                     : langText(kBossIsHere));
    // The difference is 0 for a whole second, that is for many ticks. m_bInMatch has to be set
    // before Reminding(), which reads it and, if the building is open, sets m_bossRunsShown; that
    // ends the repetition.
    if (untilBoss == 0 && !m_bossRunsShown) {
        boss.m_bInMatch = true;
        Reminding();
    }

    setDot("lobby/tishi/lottery", RedDot::Lottery);
    m_secondLotteryFree = LotteryDataManager::m_pMySelf->IsHaveTip(2);
    setDot("lobby/tishi/arena", RedDot::Arena);

    const DiamondCatDataManager& rolls = *DiamondCatDataManager::m_pMySelf;
    // From here on everything concerns the recharge return button, so countdowns for anything else
    // belong above this line.
    if (!rolls.m_bHasRechargeReturnIcon) return;
    // Three stages follow one another: the time that is left in white, then in green the word that
    // something is still to be collected, then no button. 3725 seconds read 01:02:05.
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
