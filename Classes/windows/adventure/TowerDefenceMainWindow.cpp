/*
 * Runs the entrance to tower defence: it shows the line-up, the challenges left and the progress
 * of an unfinished run, and it starts, resumes or buys challenges. Loading builds the buttons,
 * effects and line-up, while the opening event refreshes the counters. Buttons push events for
 * other windows or send a request; the code here does not count a purchase itself but redraws the
 * number when the times-changed event comes. Whether a run is under way decides much of this: it
 * shows the progress, locks the line-up and lets a challenge skip its checks.
 */
#include "windows/adventure/TowerDefenceMainWindow.h"

#include "engine/Button.h"
#include "messages/TowerDefence.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/WidgetBagItemIcon.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

enum TextId {
    kNotice = 57,
    kStillFighting = 130,
    kNoneLeft = 133,
    kLineUpNotFull = 193,
    kReallyBuy = 411,
    kMoreWithVip = 520,
    kNothingToBuy = 521,
    kUseThemFirst = 522
};
enum Effects { kGlow = 1033, kFrame = 1034 };

bool isUnderWay() {
    return towerDefence().getSceneStatus() == td_continue_last;
}

// How many challenges a VIP level may buy on a day.
int allowance(int vipLevel) {
    // A level without a row counts as 0, just like one that allows nothing. Code that must tell
    // the two apart has to look up the row itself, as the loop in tellNothingToBuy does.
    const VipData* vip = TDataManager<VipData>::m_pMySelf->GetDataByID(vipLevel);
    return vip ? vip->m_nTowerDefenceTimes : 0;
}

// On a new day it begins with that again.
int firstPrice() {
    const auto* first = TDataManager<TowerDefenceBuyChallengeData>::m_pMySelf->GetDataByID(1);
    return first ? first->m_nPrice : 0;
}

void tellNothingToBuy(int vipLevel) {
    // Climbs to the first level that allows more, and stops at the first ID without a row, so
    // levels must be numbered without gaps. If levels 2, 3 and 4 allow 1, 1 and 3, a player at
    // level 2 is told of level 4 and 2 more.
    for (int better = vipLevel + 1; TDataManager<VipData>::m_pMySelf->GetDataByID(better); ++better)
        if (const int more = allowance(better) - allowance(vipLevel); more > 0)
            return WidgetTip::ShowTip(langText(kMoreWithVip, better, more));
    WidgetTip::ShowTip(kNothingToBuy);
}

// Its description is bright while a finger is on it.
void bindBright(const Form& window, const std::string& button, std::function<void()> action) {
    window.find(button)->setTouchEnabled(true);
    // The description is optional and held weakly, because the handler may run when it is missing
    // or gone.
    window.find(button)->setTouchHandler([words = Weak<Widget>(window.findIfThere(button + "/des")),
                                          action = std::move(action)](Widget* touched, TouchPhase phase) {
        if (words) words->setBright(touched->isPressed());
        if (phase == TouchPhase::Began) playClickSound();
        // A touch that begins but does not reach Ended has played its sound and does nothing more.
        if (phase == TouchPhase::Ended) action();
    });
}

}  // namespace

TowerDefenceMainWindow::TowerDefenceMainWindow() : IWindow("TowerDefenceMainWindow") {
    fillScreen();
    handle({
        {EventId::kShowTowerDefenceMain, Opens, [this] { showRun(); }},
        {EventId::kTowerDefenceTimesChanged, WhileOpen,
         [this] { setText("tdmain/challengetime", towerDefence().getRemainTimes()); }},
        {EventId::kCloseTowerDefenceMain, WhileOpen, [this] { Destroy(); }},
    });
}

void TowerDefenceMainWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_shouweizhan.png",
        [] {
            // The lobby is asked for only when no link has taken the player back.
            if (!returnThroughLink()) PushEvent(EventId::kShowLobby);
        },
        0, 1, 2, -1);

    // Makes a handler that opens a page and moves the guide on. The number belongs to the event:
    // with kShowTowerDefencePage, 1 is the wave rewards and 4 the rules, while the 4 sent with
    // kShowRanking is read by that event's own handler.
    const auto show = [](int event, int page) {
        return [event, page] {
            PushEvent(event, page);
            GuideSystem::m_pMySelf->Next();
        };
    };
    bindBright(*this, "tdmain/menu/rank", show(EventId::kShowRanking, 4));
    bindBright(*this, "tdmain/menu/reward", show(EventId::kShowTowerDefencePage, 1));
    bindClick("tdmain/menu/direction", show(EventId::kShowTowerDefencePage, 4));
    bindClick("tdmain/menu/formation", [this] { editLineUp(); });
    bindBright(*this, "tdmain/menu/challenge", [this] { challenge(); });
    bindClick("tdmain/challengetime/buy", [this] { buyTimes(); });

    auto* start = find("tdmain/menu/challenge");
    if (ImageView* twice = ImageView::create("ql_resource/image/marketactivity/icon_shuangbei11.png")) {
        // The flag is read on loading only; showRun does not refresh it.
        twice->setVisible(localPlayer().getPbActStrongView().istdspar());
        constexpr float kBelow = 45;
        twice->setPosition(start->getPositionX(),
                           start->getPositionY() - twice->getContentSize().height - kBelow);
        // The picture becomes a sibling of the button, which is why the button's own position
        // could be used to place it.
        start->getParent()->addChild(twice, 100);
    }
    for (const char* button : {"tdmain/menu/rank", "tdmain/menu/reward"})
        CreateEffectBodyEx(kGlow, find(button));
    CreateEffectBodyEx(kFrame, start);

    const TowerDefenceData* mode = TDataManager<TowerDefenceData>::m_pMySelf->GetDataByID(1);
    setText("tdmain/info/des", mode ? mode->m_strText : "");
    showLineUp();
}

void TowerDefenceMainWindow::showRun() {
    setText("tdmain/challengetime", towerDefence().getRemainTimes());
    setShown("tdmain/progress/bg", isUnderWay());
    // The wave that is being fought does not count yet: at wave 6 this shows 5. The lower bound
    // keeps a wave of 0 or -1 from showing as a negative number.
    setText("tdmain/progress", std::max(towerDefence().getWaveId() - 1, 0));
}

void TowerDefenceMainWindow::showLineUp() {
    constexpr float kStep = 120;
    const FormationManager& lineUps = formations();
    float x = 0;
    for (int64_t heroId : lineUps.GetFormationList(FormationType::TowerDefence)) {
        const HeroData* hero = heroes().GetDataByUId(heroId);
        // A hero who is not found leaves no gap, since x moves on only after an icon has been
        // placed.
        if (!hero) continue;
        auto* icon = WidgetBagItemIcon::create(hero, 1);
        icon->setPosition(x, 0);
        find("tdmain/formation/icon")->addChild(icon);
        x += kStep;
    }
    // The hint needs all three conditions. During a run editLineUp refuses any change, so pointing
    // at the line-up would lead nowhere.
    setShown("tdmain/tish/formation", lineUps.IsHaveCanEnterFormationHero(FormationType::TowerDefence) &&
                                          towerDefence().getRemainTimes() > 0 && !isUnderWay());
}

void TowerDefenceMainWindow::editLineUp() {
    if (isUnderWay()) return WidgetTip::ShowTip(kStillFighting);
    // The second event tells the line-up window how to bring this one back.
    PushEvent(EventId::kShowFormation, EventId::kShowTowerDefenceMain);
    GuideSystem::m_pMySelf->Next();
}

void TowerDefenceMainWindow::challenge() {
    // The same request resumes a run and starts a new one. It goes out before the other checks, so
    // a run can be resumed even with 0 challenges left.
    if (isUnderWay()) return send(CS21803());
    if (towerDefence().getRemainTimes() < 1) return WidgetTip::ShowTip(kNoneLeft);
    const auto heroes = formations().GetFormationList(FormationType::TowerDefence);
    // With 4 heroes and 5 open places the player is asked first; with 5 heroes the request goes
    // out at once.
    if (int(heroes.size()) < FormationManager::GetOpenFormationNum())
        WidgetMessageBox::DoModal(kNotice, kLineUpNotFull, MessageBoxType::ConfirmCancel,
                                  [] { send(CS21803()); });
    else
        send(CS21803());
}

void TowerDefenceMainWindow::buyTimes() {
    const int vipLevel = localPlayer().GetPlayerVIP();
    const int allowed = allowance(vipLevel), bought = towerDefence().getVipResetTimes(allowed);
    if (bought >= allowed) return tellNothingToBuy(vipLevel);
    // When today's count is lower than the stored one, the stored cost belongs to an earlier day
    // and the first price applies. With 0 today against 3 stored, the first price is asked; with 3
    // against 3, the current reset cost.
    const int price =
        bought < towerDefence().getVipResetTimes() ? firstPrice() : towerDefence().getResetCost();
    if (allowed < towerDefence().getRemainTimes()) return WidgetTip::ShowTip(kUseThemFirst);
    // Checked before the question, so that nobody is asked to confirm a price he cannot pay.
    if (!canPayDiamonds(price)) return;
    WidgetMessageBox::DoModal(kNotice, langText(kReallyBuy, price), MessageBoxType::ConfirmCancel,
                              [] { send(CS21813()); });
}
