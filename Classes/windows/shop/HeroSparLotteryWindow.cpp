/*
 * Sells spars in four draws, one or ten for gold or for diamonds, and shows what came. A table
 * ties each draw to its mode, its button and its cost. A click sends the mode; the answer starts
 * the DrawShow, which onTick() drives, and its end brings the menu with the button to draw again.
 * Costs, free draws, the last mode and the rewards are all read from spars(), so the window itself
 * keeps nothing but the running show.
 */
#include "windows/shop/HeroSparLotteryWindow.h"

#include "messages/Spars.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Purse.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

enum Effects { kWaits = 3066, kOne = 3067, kTen = 3068 };
constexpr float kUntilDrawAgain = 0.8f;

// What the server calls the four draws, and the buttons for them.
struct Draw {
    int mode;
    // Also the beginning of the names of its price, icon and times, which showInfo() puts
    // together.
    const char* button;
    bool isForDiamonds;
    bool isTen;
    // Points to a member, not to a value, so the table can be constant and each use reads the cost
    // of the moment.
    int HeroSparDataManager::Charge::*cost;
};
constexpr Draw kDraws[] = {
    {normal_spar_charge, "herosparlottery/gold/1", false, false, &HeroSparDataManager::Charge::m_nCost},
    {advanced_spar_charge, "herosparlottery/diamond/1", true, false,
     &HeroSparDataManager::Charge::m_nAdvCost},
    {auto_normal_spar_charge, "herosparlottery/gold/10", false, true,
     &HeroSparDataManager::Charge::m_nTenCost},
    {auto_advanced_spar_charge, "herosparlottery/diamond/10", true, true,
     &HeroSparDataManager::Charge::m_nTenAdvCost},
};

const Draw& drawOf(int mode) {
    // A mode that isn't in the table is treated as the single draw for gold, so callers always get
    // a draw.
    for (const Draw& draw : kDraws)
        if (draw.mode == mode) return draw;
    return kDraws[0];
}

int freeOnes(const Draw& draw) {
    // Only single draws can be free. This is what makes a ten always cost its price in draw() and
    // showMenu().
    if (draw.isTen) return 0;
    return draw.isForDiamonds ? spars().m_Charge.m_nAdvFreeTimes : spars().m_Charge.m_nFreeTimes;
}

int64_t owned(const Draw& draw) {
    const LocalPlayerDataManager& player = localPlayer();
    return draw.isForDiamonds ? player.GetPlayerGoldIngot() : player.GetPlayerGold();
}

}  // namespace

HeroSparLotteryWindow::HeroSparLotteryWindow() : IWindow("HeroSparLotteryWindow") {
    fillScreen();
    handle({
        {EventId::kShowSparCharge, Opens, [this] { showInfo(); }},
        {EventId::kSparCharged, WhileOpen, [this] { showResult(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { showInfo(); }},
        {EventId::kCloseSparCharge, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroSparLotteryWindow::onLoad() {
    CreateEffectBodyEx(kWaits, find("herosparlottery/effect/back"));
    // The reference stays good after the loop, because it points into the constant table.
    for (const Draw& draw : kDraws)
        bindClick(draw.button, [this, &draw] { this->draw(draw.mode); });
    const Form ten = part("herosparlottery/diamond/10");
    ten.setMark("herosparlottery/diamond/10/cheaper", localPlayer().getPbActStrongView().isspar(),
                "ql_resource/image/marketactivity/bazhe.png", {0, ten.widget()->getContentSize().height},
                {0, 1});
    // Both repeat the mode of the last draw, whichever button it is; showMenu() shows the one that
    // fits.
    for (const char* again : {"herosparlottery/again/1", "herosparlottery/again/10"})
        bindClick(again, [this] { draw(spars().m_nChargeMode); });
    bindClick("herosparlottery/ok", [this] {
        // Back to the four draws: the buttons return, and the things that came leave the stage.
        setShown("herosparlottery/lottery", true);
        setShown("herosparlottery/menu", false);
        m_show.clear();
        GuideSystem::m_pMySelf->Next();
    });
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_jingshi.png",
        [] {
            PushEvent(EventId::kShowHeroSpar);
            GuideSystem::m_pMySelf->Next();
        },
        WindowTopTitle::SparEnergy, WindowTopTitle::Gold, WindowTopTitle::Diamonds);
}

void HeroSparLotteryWindow::onTick() {
    m_show.tick();
}

void HeroSparLotteryWindow::onClose() {
    m_show.clear();
}

// Runs on opening, after a draw and whenever the player changes, so a price turns red or back as
// his gold or diamonds do.
void HeroSparLotteryWindow::showInfo() {
    const auto& charge = spars().m_Charge;
    for (const Draw& draw : kDraws) {
        const std::string name = draw.button;
        const int cost = charge.*draw.cost, free = freeOnes(draw);
        setText(name + "/price", cost);
        setTextColor(name + "/price", owned(draw) < cost ? Color3B(250, 45, 45) : Color3B(245, 242, 229));
        // A ten has only a price. For a single draw the free mark replaces icon and price: with 2
        // of 5 left it shows "(2/5)" and no price.
        if (draw.isTen) continue;
        setShown(name + "/free", free > 0);
        setShown(name + "/icon", free <= 0);
        setShown(name + "/price", free <= 0);
        const int most = draw.isForDiamonds ? charge.m_nMaxAdvFreeTimes : charge.m_nMaxFreeTimes;
        setText(name + "/times", "(" + std::to_string(free) + "/" + std::to_string(most) + ")");
    }
}

void HeroSparLotteryWindow::showResult() {
    // First, so that the free draws and prices behind the show are already those after this draw.
    showInfo();
    setShown("herosparlottery/menu", false);
    setShown("herosparlottery/lottery", false);
    // Both stages are emptied, as the last draw may have been of the other size.
    for (const char* things : {"herosparlottery/fly/1/item", "herosparlottery/fly/10/item"})
        find(things)->removeAllChildren();
    // No window is given, so nothing presents itself and things only fly. A ten lies in the
    // default rows of five, and a single one ends at the middle.
    DrawShow::Stage stage;
    stage.isSeries = drawOf(spars().m_nChargeMode).isTen;
    stage.middle = find(stage.isSeries ? "herosparlottery/fly/10/item" : "herosparlottery/fly/1/item");
    stage.from = find(stage.isSeries ? "herosparlottery/fly/10/from" : "herosparlottery/fly/1/from");
    CreateEffectBodyEx(stage.isSeries ? kTen : kOne, find("herosparlottery/effect/back"), 0, {}, false, true);
    // The menu waits for the end of the show, so nobody can draw again while things still fly.
    m_show.begin(stage, spars().m_vecChargeReward, [this] { showMenu(); });
}

void HeroSparLotteryWindow::showMenu() {
    const Draw& draw = drawOf(spars().m_nChargeMode);
    const bool isFree = freeOnes(draw) > 0;
    const char* again = draw.isTen ? "herosparlottery/again/10" : "herosparlottery/again/1";
    setShown("herosparlottery/menu", true);
    setShown("herosparlottery/again/1", !draw.isTen);
    setShown("herosparlottery/again/10", draw.isTen);
    // Blocked for 0.8 seconds, so that a tap meant for the show doesn't buy another draw. Only the
    // button that is shown is blocked.
    find(again)->setTouchEnabled(false);
    after(kUntilDrawAgain, [this, again] { find(again)->setTouchEnabled(true); });
    setShown("herosparlottery/again/free", isFree);
    setShown("herosparlottery/again/price", !isFree);
    setShown("herosparlottery/again/icon/gold", !isFree && !draw.isForDiamonds);
    setShown("herosparlottery/again/icon/diamond", !isFree && draw.isForDiamonds);
    // Set even when hidden by a free draw. It is the price of the same draw again, a ten's for a
    // ten.
    setText("herosparlottery/again/price", spars().m_Charge.*draw.cost);
}

void HeroSparLotteryWindow::draw(int mode) {
    const Draw& draw = drawOf(mode);
    const int cost = spars().m_Charge.*draw.cost;
    // The purse is asked only when no free draw is left, as it tells the player when he has too
    // little. With one free draw and no gold the request still goes out.
    if (freeOnes(draw) <= 0 && !(draw.isForDiamonds ? canPayDiamonds(cost) : canPayGold(cost))) return;
    CS22611 request;
    request.set_chargemode(PB_SparChargeMode(draw.mode));
    send(request);
}
