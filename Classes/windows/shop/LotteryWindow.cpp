/*
 * Shows the cards for gold, diamond and activity draws, turns them over and asks for draws. Events
 * lead to refresh(), which rewrites the player's means and the cards, while onTick() keeps the
 * countdowns and the layout current. The window stays open but invisible while a result is shown
 * and returns on kLotteryDrawn. For five activity series it sets lottery().m_nFiveDrawStep, and
 * the result window counts on from there.
 */
#include "windows/shop/LotteryWindow.h"

#include "engine/Actions.h"
#include "records/SpecialEvents.pb.h"
#include "state/Goods.h"
#include "state/HeroSuiteManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/LotteryDataManager.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/MissionTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/TemplateList.h"
#include "ui/Texts.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HowToPanel.h"
#include "windows/shop/Draws.h"

using namespace engine;

namespace {

enum Texts {
    kFree = 172,
    kFreeIn = 173,
    kNoneFree = 174,
    kEndsIn = 382,
    kIsOver = 393,
    kWaitForFree = 523,
};
enum Effects { kGoldCard = 1074, kDiamondCard = 1075, kMainHero = 3087 };

// Indexed by draw type minus one, in card(), flip() and the bindings, so the order must follow the
// types.
const char* const kCardNames[] = {"lottery/card/left", "lottery/card/right", "lottery/card/activity"};
constexpr int kHotHeroes = 3;  // beside the main one
constexpr int kHeroesInRow = 6;

constexpr IconWish kHeroIcon = {WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                WidgetItemIconEx::OpensTip};

// The frame is added with order -1, so it lies behind the icon at the same position. The icon is
// returned because callers differ in how it should treat touches.
WidgetItemIconEx* showHero(Widget* place, int hero) {
    WidgetItemIconEx* icon = showIcon(place, {GoodsType::Hero, hero, 1}, kHeroIcon);
    auto* frame = ImageView::create("ql_resource/image/common/dikuang_01_07.png");
    frame->setPosition(icon->getPosition());
    place->addChild(frame, -1);
    return icon;
}

// Touching one of the heroes who may come shows all about him.
void showPreviewHero(Widget* point, int hero) {
    showIconAt(point, {GoodsType::Hero, hero, 1}, kHeroIcon)->setClickCallBack([hero] {
        constexpr int kOfAnybody = 3;
        IWindow::PushEvent(EventId::kShowHeroView, hero, kOfAnybody);
    });
}

}  // namespace

LotteryWindow::LotteryWindow() : IWindow("LotteryWindow") {
    fillScreen();
    handle({
        {EventId::kShowLottery, Opens,
         [this](const Params& params) {
             // He may have come anew since the game has asked.
             if (params.has(0) && !answersPoll()) lottery().m_bIsLink = params.flag(0);
             refresh();
         }},
        {EventId::kPlayerChanged, WhileOpen, [this] { refresh(); }},
        {EventId::kCloseLottery, WhileOpen, [this] { Destroy(); }},
        // Away while a draw is shown
        {EventId::kShowLotteryResult, WhileOpen,
         [this] {
             // Refreshed before hiding, so what was paid is already up to date when the window
             // comes back.
             refresh();
             GetRootNode()->setVisible(false);
         }},
        {EventId::kLotteryDrawn, WhileOpen,
         [this] {
             refresh();
             GetRootNode()->setVisible(true);
         }},
    });
}

// The type must be 1 to 3. The Form limits lookups to one card, which matters because the cards
// use the same names for their parts.
Form LotteryWindow::card(int type) const {
    return part(kCardNames[type - 1]);
}

void LotteryWindow::onLoad() {
    bindClick("lottery/back", [this] { leave(); });
    bindClick("lottery/menu/energy", [] { askForEnergy("LotteryWindow"); });
    bindClick("lottery/menu/gold", askForGold);
    bindClick("lottery/menu/diamond", askForRecharge);
    CreateEffectBodyEx(1248, find("lottery/menu/energy"), 10, {32, 30});
    CreateEffectBodyEx(1249, find("lottery/menu/gold"), 10, {28, 30});
    CreateEffectBodyEx(1250, find("lottery/menu/diamond"), 10, {29, 30});

    // The card as a whole turns on a click, while its buy buttons have handlers of their own. The
    // activity offers five where the others offer ten, hence the different button name.
    for (int type : {kGoldDraw, kDiamondDraw, kActivityDraw}) {
        const Form card = this->card(type);
        bindClick(kCardNames[type - 1], [this, type] { flip(type); });
        card.bindClick("lottery/card/buy/1", [this, type] { drawOnce(type); });
        card.bindClick(type == kActivityDraw ? "lottery/card/buy/5" : "lottery/card/buy/10",
                       [this, type] { drawMany(type); });
        CreateEffectBodyEx(type == kGoldDraw ? kGoldCard : kDiamondCard, card.find("lottery/card/effect"), 1);
    }
    bindHowToPanel(*this, "lottery/card/preview", "lottery/diamond/preview/",
                   [this] { find<ListView>("lottery/diamond/preview/list")->jumpToTop(); });
    bindHowToPanel(*this, "lottery/card/preview/act", "lottery/activity/preview/",
                   [this] { showActivityPreview(); });
    setImage("lottery/diamond/first/panel", "ql_resource/ui/lottery/lottery_diban_choujiang_14.png");
    showDiamondPreview();
    // Forgets the hero recorded by earlier draws, so the result window won't advertise a suite for
    // him.
    suites().ClearLotteryRecordHero();
}

// Countdowns move without an event, and an activity may appear or end while the window is open, so
// both times and places are renewed here. A type without data is skipped.
void LotteryWindow::onTick() {
    placeCards();
    for (int type = 1; type <= kCards; ++type)
        if (const _LOTTERY_DATA_* draw = lottery().GetDataByType(type)) showTimes(*draw);
}

void LotteryWindow::onClose() {
    // The flags live in the window and not in the widgets, so they are reset to match cards that
    // start with their front showing.
    std::fill(std::begin(m_isFlipped), std::end(m_isFlipped), false);
    // The manager may be gone when the window closes. Otherwise the link mark and the count of
    // five are dropped, so a later visit doesn't inherit them.
    if (LotteryDataManager::m_pMySelf) {
        lottery().m_bIsLink = false;
        lottery().m_nFiveDrawStep = -1;
    }
    PushEvent(EventId::kAskForReminders);
}

// Means and cards are rewritten together, since a change of the player can alter both.
void LotteryWindow::refresh() {
    setText("lottery/info/energy", std::to_string(localPlayer().GetPlayerEnergy()) + "/" +
                                       std::to_string(localPlayer().GetPlayerMaxEnergy()));
    setText("lottery/info/gold", getFormatGold(localPlayer().GetPlayerGold(), 1));
    setFittingText("lottery/info/diamond", std::to_string(localPlayer().GetPlayerGoldIngot()));
    for (int type = 1; type <= kCards; ++type)
        if (const _LOTTERY_DATA_* draw = lottery().GetDataByType(type)) showCard(*draw);
    placeCards();
}

// Fills both faces, whichever is showing, so a card can turn without being refreshed. What comes
// after the test for the diamond type exists on that card alone.
void LotteryWindow::showCard(const _LOTTERY_DATA_& draw) {
    const int type = draw.m_nDrawType;
    const Form card = this->card(type);
    card.setText("lottery/card/info/price", draw.m_nDrawConsume);
    card.setText("lottery/card/price/1", draw.m_nDrawConsume);
    card.setText(type == kActivityDraw ? "lottery/card/price/5" : "lottery/card/price/10",
                 priceOfDraw(type, true, true));
    showTimes(draw);
    if (type == kActivityDraw) showHotHeroes(draw);
    if (type != kDiamondDraw) return;

    const Form ten = card.part("lottery/card/buy/10");
    // The mark for a cheaper ten follows the flag in the player's data. Its position is the
    // button's upper left corner, and it is anchored by its own upper left corner.
    ten.setMark("lottery/card/buy/10/cheaper", localPlayer().getPbActStrongView().isdiamondtendraw(),
                "ql_resource/image/marketactivity/bazhe.png", {0, ten.widget()->getContentSize().height},
                {0, 1});
    const int left = draw.m_nOrangeRewardCount;  // draws until an orange hero comes for sure
    // A count of zero means the sure hero comes with the current draw, so the text for that
    // replaces the number and its label.
    card.setShown("lottery/card/lefttime/big/des", left != 0);
    card.setShown("lottery/card/lefttime/big", left != 0);
    card.setShown("lottery/card/lefttime/big/current", left == 0);
    card.setText("lottery/card/lefttime/big", left);
}

void LotteryWindow::showHotHeroes(const _LOTTERY_DATA_& draw) {
    const Form card = this->card(draw.m_nDrawType);
    Widget* portrait = card.find("lottery/card/touxiang");
    // Refreshing comes back here often, so the old portrait is removed before a new one is added.
    portrait->removeAllChildren();
    if (ImageView* picture = ImageView::create(draw.m_strHeroPic)) portrait->addChild(picture);

    // Three heroes beside the main one, then the main one as the last step. With two in the list,
    // steps 0 and 1 show them, step 2 is hidden, and step 3 puts the main hero into reward place 4
    // and the hot icon.
    for (int i = 0; i <= kHotHeroes; ++i) {
        const bool isMain = i == kHotHeroes;
        const std::string number = std::to_string(i + 1);
        Widget* reward = card.find("lottery/card/reward/" + number);
        Widget* icon = card.find(isMain ? "lottery/card/icon/hot" : "lottery/card/icon/subhot/" + number);
        const bool isThere = isMain || i < int(draw.m_vecHotHeros.size());
        reward->setVisible(isThere);
        icon->setVisible(isThere);
        if (!isThere) continue;
        const int hero = isMain ? draw.m_nMainHotHero : draw.m_vecHotHeros[size_t(i)];
        showHero(reward, hero)->setTouchEnabled(false);  // on the front a touch turns the card
        // On the icon places a touch is for the icon's tip, so it mustn't reach the card, which
        // would turn over.
        showHero(icon, hero)->setPassTouchesToParents(false);
        if (isMain) CreateEffectNode(kMainHero, 3, reward);
    }
}

// Without an activity the two other cards take the places meant for a pair, and the third is
// hidden. The first two names must therefore be those of the cards that don't depend on an
// activity.
void LotteryWindow::placeCards() {
    const bool hasActivity = lottery().GetDataByType(kActivityDraw);
    const char* const withActivity[] = {"lottery/pos/3/left", "lottery/pos/3/center", "lottery/pos/3/right"};
    const char* const without[] = {"lottery/pos/2/left", "lottery/pos/2/right"};
    for (int i = 0; i < (hasActivity ? 3 : 2); ++i)
        find(kCardNames[i])->setPosition(find(hasActivity ? withActivity[i] : without[i])->getPosition());
    setShown("lottery/card/activity", hasActivity);
}

void LotteryWindow::showTimes(const _LOTTERY_DATA_& draw) {
    const Form card = this->card(draw.m_nDrawType);
    // Both faces have a label for the time and get the same words.
    const auto showTime = [&card](const std::string& words) {
        card.setText("lottery/card/info/times", words);
        card.setText("lottery/card/time", words);
    };
    // The activity shows its end instead of free draws. It returns here, so the labels for free
    // draws below aren't touched on its card.
    if (draw.m_nDrawType == kActivityDraw) {
        const Countdown& end = draw.m_ActDrawCountdown;
        const int seconds = int(end.seconds());
        return showTime(end.isRunning() ? langText(kEndsIn, utility::time::convertDayTime(seconds).text)
                                        : langText(kIsOver));
    }

    // A running countdown wins over the number left: with two free draws remaining, the draw still
    // isn't free until the wait is over.
    const bool waits = draw.m_FreeDrawCountdown.isRunning();
    const bool isFree = !waits && draw.m_nRemainFreeDrawTimes > 0;
    if (isFree) {
        showTime(langText(kFree, draw.m_nRemainFreeDrawTimes, draw.m_nMaxFreeDrawTimes));
    } else if (!waits) {
        showTime(langText(kNoneFree));
    } else if (draw.m_nDrawType == kDiamondDraw) {
        showTime(langText(kWaitForFree));
    } else {
        // Split into hours, minutes and seconds: 3725 gives 1, 2 and 5.
        const int64_t seconds = draw.m_FreeDrawCountdown.seconds();
        showTime(langText(kFreeIn, seconds / 3600, seconds % 3600 / 60, seconds % 60));
    }
    for (const char* name : {"lottery/card/info/price/free", "lottery/card/price/free"})
        card.setShown(name, isFree);
    for (const char* face : {"lottery/card/front", "lottery/card/back"})
        card.part(face).setShown("lottery/tishi", isFree);
    for (const char* name : {"lottery/card/info/price", "lottery/card/price/1", "lottery/card/buy/icon"})
        card.setShown(name, !isFree);
    // The panel and its mark lie outside the card, so they are set on the window. A free draw
    // hides them even while m_bDailyHalfDraw is set, as it is the better offer.
    if (draw.m_nDrawType != kDiamondDraw) return;
    setShown("lottery/diamond/first/panel", !isFree && draw.m_bDailyHalfDraw);
    setShown("lottery/diamon/first/btn/tishi", !isFree && draw.m_bDailyHalfDraw);
}

// Two actions run side by side: one turns the card by 180 degrees in 0.6 seconds, the other swaps
// the faces after 0.3, when the card is seen from its edge. The mask stays on until the turn is
// done.
void LotteryWindow::flip(int type) {
    constexpr float kSeconds = 0.6f;
    Widget* widget = card(type).widget();
    // The last turn left the card at 180 degrees with a scale of -1, which looks the same as 0 and
    // 1. Going back to these lets the next turn start from 0 without a visible jump.
    widget->setTurn(0);
    widget->setScaleX(1);
    card(type).setMask("lottery/card/mask", true);
    widget->runAction(sequence({orbit(kSeconds, 0, 180), call([this, type] {
                                    card(type).setMask("lottery/card/mask", false);
                                    // Turning the activity card isn't a step of the tutorial.
                                    if (type != kActivityDraw) GuideSystem::m_pMySelf->Next();
                                })}));
    // Seen from its edge it becomes the other face, which would be mirrored from behind.
    widget->runAction(sequence({delay(kSeconds / 2), call([this, type, widget] {
                                    bool& isFlipped = m_isFlipped[type - 1];
                                    isFlipped = !isFlipped;
                                    widget->setScaleX(-1);
                                    card(type).setShown("lottery/card/front", !isFlipped);
                                    card(type).setShown("lottery/card/back", isFlipped);
                                })}));
}

void LotteryWindow::drawOnce(int type) {
    // Payment is checked unless the draw is free; a refusal leaves the count of five as it was.
    if (!isDrawFree(type) && !canPayDraw(type, priceOfDraw(type, false))) return;
    // Marks a lone draw, so the result window offers its menu instead of going on with a series.
    lottery().m_nFiveDrawStep = -1;
    askForDraw(type, type == kActivityDraw);  // which always brings six things
}

// Ten at once, or five series of the activity: LotteryResultWindow asks for the other four.
void LotteryWindow::drawMany(int type) {
    // The price of the whole lot is checked before the first series. The result window relies on
    // this and doesn't check again for the other four.
    if (!canPayDraw(type, priceOfDraw(type, true, true))) return;
    lottery().m_nFiveDrawStep = type == kActivityDraw ? 5 : -1;
    askForDraw(type, true);
}

void LotteryWindow::showDiamondPreview() {
    // Indices into the templates given to the list below, so both must keep the same order.
    enum Row { kHead, kHeroes, kBlock };
    const auto& groups = *TDataManager<LotteryDiamondPreviewData>::m_pMySelf;
    TemplateList list(*this, "lottery/diamond/preview/list",
                      {"lottery/diamond/preview/model/des/panel", "lottery/diamond/preview/model/hero/panel",
                       "lottery/diamond/preview/model/block"});
    // A block stands before the first group and another after the last.
    list.add(kBlock);
    for (unsigned i = 0; i < groups.GetDataNumber(); ++i) {
        const std::vector<int>& heroes = groups.GetDataByIndex(i)->m_vecHeroId;
        // The headings are numbered from 1, the groups from 0. Parts the layout doesn't have for a
        // number are passed over.
        const std::string number = std::to_string(i + 1);
        const Form head = list.add(kHead);
        for (const char* name :
             {"lottery/diamond/preview/model/des/", "lottery/diamond/preview/model/des/bg/"})
            head.setShownIfThere(name + number, true);
        Form row;
        for (size_t k = 0; k < heroes.size(); ++k) {
            // A new row begins at every sixth hero. Eight heroes fill places 0 to 5 of the first
            // row and 0 and 1 of the second.
            if (k % kHeroesInRow == 0) {
                row = list.add(kHeroes);
                row.setShown("lottery/diamond/preview/bg", true);
            }
            showPreviewHero(row.find("lottery/diamond/preview/hero/" + std::to_string(k % kHeroesInRow)),
                            heroes[k]);
            // The frame's top goes to the row with the group's first hero, its bottom to the row
            // with the last. Two to six heroes have both on one row.
            if (k == 0)
                row.setShown("lottery/diamond/preview/bg/frame/top", true);
            else if (k + 1 == heroes.size())
                row.setShown("lottery/diamond/preview/bg/frame/bottom", true);
        }
    }
    list.add(kBlock);
}

// Filled when the panel is opened rather than while loading, because the heroes come with the
// activity's data, which may arrive later or be absent.
void LotteryWindow::showActivityPreview() {
    const _LOTTERY_DATA_* draw = lottery().GetDataByType(kActivityDraw);
    if (!draw) return;
    showPreviewHero(find("lottery/activity/preview/nbhero/0"), draw->m_nMainHotHero);
    // Heroes for whom the layout has no place are left out.
    for (size_t i = 0; i < draw->m_vecHotHeros.size(); ++i)
        if (Widget* place = findIfThere("lottery/activity/preview/hero/" + std::to_string(i)))
            showPreviewHero(place, draw->m_vecHotHeros[i]);
}

void LotteryWindow::leave() {
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    // Both marks are read before the event goes out, since onClose() clears m_bIsLink. The setting
    // is reset just for a visit by link; otherwise it stays as it was.
    const bool wentElsewhere = settings.GetVariable(SettingKey::kLinkToLottery);
    const bool isLink = lottery().m_bIsLink;
    if (isLink && wentElsewhere) settings.SetVariable(SettingKey::kLinkToLottery, false);
    // The window merely closes if the player came by link, hasn't gone elsewhere since and the
    // link state matches. In the other cases the lobby is shown.
    const bool isLedBack = isLink && !wentElsewhere && LinkToSystem::m_pMySelf->isLinkState(-1);
    PushEvent(isLedBack ? EventId::kCloseLottery : EventId::kShowLobby);
    returnThroughLink();
    GuideSystem::m_pMySelf->Next();
}
