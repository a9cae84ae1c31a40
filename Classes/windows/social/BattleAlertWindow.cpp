/*
 * Shows one of four pages about challenges in the arena and acts on the answer. kShowArenaAlert
 * brings the page's number and the price; showPage fills that page and hides the others. Paying
 * sends a request, while going on with a challenge already chosen is left to the ladder and its
 * auto entering. giveUp ends that auto entering, whereas close leaves it alone, so it matters
 * which of the two a button calls.
 */
#include "windows/social/BattleAlertWindow.h"

#include "engine/RichText.h"
#include "messages/Arena.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "ui/Purse.h"
#include "windows/social/ArenaLabels.h"

namespace {

// Pages count from 1 but kPages from 0, so page 3 is kPages[2]. Both must keep the same order.
enum Page { kNoTimesLeft = 1, kBestRank = 2, kBuyTimes = 3, kEndWait = 4 };
const char* const kPages[] = {"Image_nobuytimes", "Image_high_history", "Image_buy_times", "Image_clean_cd"};
enum TextId { kLeftToday = 210, kPay = 224, kForOneMore = 225, kToGoOn = 226 };

void close() {
    IWindow::PushEvent(EventId::kCloseArenaAlert);
}

// He has thought better of it: the next challenge that he buys isn't for the rival of this one.
void giveUp() {
    ladder().endAutoEntering();
    close();
}

// "Pay 20 (diamonds) for one more", in the right half of the page.
void showPrice(const Form& page, int cost, TextId purpose) {
    constexpr char kFont[] = "ql_resource/ui/font/GameRound.ttf";
    constexpr char kDiamond[] = "ql_resource/image/common/icon_zuanshi_2.png";
    constexpr char kName[] = "price";
    const engine::Color3B kWords{20, 208, 254}, kNumber{207, 242, 14};
    // A page can be shown again with another price. The old line is found by its name and would
    // otherwise lie under the new one.
    if (engine::Widget* old = page.findIfThere(kName)) old->removeFromParent();
    auto* line = engine::RichText::create();
    line->setContentSize({320, 100});
    line->setName(kName);
    line->pushText(0, kWords, 255, langText(kPay), kFont, 20);
    line->pushText(0, kNumber, 255, std::to_string(cost), kFont, 20);
    line->pushImage(0, {255, 255, 255}, 255, kDiamond);
    line->pushText(0, kWords, 255, langText(purpose), kFont, 20);
    line->setPosition(page.widget()->getMiddle() + engine::Vec2(150, 20));
    page.widget()->addChild(line);
}

// hadNone dates from the moment the page was shown, while the times left are read again at the
// click. Who still had some and wants more goes straight on to the payment.
void buyTimes(int cost, bool hadNone) {
    // A new day has brought free ones.
    if (hadNone && ladder().isAutoEntering() && ladder().getLeftTimes() > 0) {
        // Not giveUp, which would end the auto entering that is about to go on. Nothing is paid
        // here.
        close();
        return ladder().autoEnterArenaBattle(ArenaSceneDataManager::AsBefore);
    }
    if (localPlayer().GetPlayerGoldIngot() >= cost) return send(CS22405());
    askForRecharge();
    giveUp();
}

void endWait() {
    // The wait may run out while the page is open, so it is read again at the click. With nothing
    // left to wait for, no request goes out.
    if (ladder().getChallengeCD() > 0) return send(CS22409());
    close();  // it has ended by itself
    if (ladder().isAutoEntering()) ladder().autoEnterArenaBattle(ArenaSceneDataManager::AsBefore);
}

}  // namespace

BattleAlertWindow::BattleAlertWindow() : IWindow("BattleAlertWindow") {
    handle({
        {EventId::kShowArenaAlert, Opens, [this](const Params& params) { showPage(params); }},
        {EventId::kCloseArenaAlert, WhileOpen, [this] { BackInDestory(find("Panel_middle_root")); }},
        {EventId::kRemoveArenaAlert, WhileOpen, [this] { Destroy(); }},
    });
}

void BattleAlertWindow::onLoad() {
    bindClick("Panel_Alert", giveUp);
    bindClick("Btn_DiamondCharge", [] {
        PushEvent(EventId::kRemoveArenaAlert);
        askForRecharge();
        giveUp();
    });
    part(kPages[kBestRank - 1]).bindClick("Btn_ok", close);
    part(kPages[kEndWait - 1]).bindClick("Btn_ok", endWait);
}

void BattleAlertWindow::showPage(const Params& params) {
    const int shown = params.number(0), cost = params.number(1);
    // A number outside 1 to 4 hides all pages.
    for (int i = 0; i < int(std::size(kPages)); ++i)
        setShown(kPages[i], i + 1 == shown);
    if (shown == kBestRank) showBestRank(part(kPages[kBestRank - 1]));
    if (shown == kEndWait) showPrice(part(kPages[kEndWait - 1]), cost, kToGoOn);
    if (shown != kBuyTimes) return;
    const int bought = params.number(2), most = params.number(3);
    const Form page = part(kPages[kBuyTimes - 1]);
    showPrice(page, cost, kForOneMore);
    // With 2 bought of at most 5, the text gets 3 and 5.
    page.setText("Label_today_buy_times", langText(kLeftToday, most - bought, most));
    // Bound at each showing, because the price and hadNone belong to this one.
    page.bindClick("Btn_ok", [cost, hadNone = ladder().getLeftTimes() <= 0] { buyTimes(cost, hadNone); });
}

void BattleAlertWindow::showBestRank(const Form& page) {
    page.setText("Lbl_higt_history_ranking", ladder().getHistoryMaxRankding());
    page.setText("Lbl_current_ranking", ladder().getCurrentRanking());
    page.setText("Lbl_diamond_amount", ladder().getRankingDiamondReward());
    page.setImage("Image_history_Medal", arenaMedalSmall(ladder().getHistoryMaxGroup()));
    page.setImage("Image_current_Medal", arenaMedalSmall(ladder().getCurrentGroup()));
}
