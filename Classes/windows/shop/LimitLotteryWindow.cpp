/*
 * Shows a lottery whose draws earn points, with prize boxes along a progress bar, a ranking and an
 * overlay for what a draw brought. The state lives in limitLottery(); this window reads it afresh
 * on its events and sends requests. showPanel() fills the main panel, and kLimitLotteryDrawn leads
 * to showResult(), which refreshes prices, boxes and ranking before it starts m_show. When the
 * show is over it calls showMenu(), where the player may draw again. m_show has to be ticked while
 * the window is open and cleared when the overlay or the window goes.
 */
#include "windows/shop/LimitLotteryWindow.h"

#include <algorithm>

#include "messages/LimitedLottery.pb.h"
#include "state/HeroDataManager.h"
#include "state/LimitLotteryManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/HeldBack.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/SkeletonCache.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/CustomRichText.h"
#include "ui/Figures.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/Times.h"
#include "windows/hero/HowToPanel.h"

using namespace engine;

namespace {

// Compared with m_nStatus as a number, so the order counts: 0 is closed, 1 is ready, and any other
// value is treated as taken.
enum BoxStatus { kClosed, kReady };  // and whatever is taken
enum Effects { kBoxReady = 3077, kOneBottle = 3078, kTenBottles = 3080 };
constexpr int kBottle = 1019;  // the sound
constexpr int kAfterLottery = 10;
constexpr float kUntilDrawAgain = 0.8f;

// Pictures that only the server names, in their own size.
void showPicture(Widget* place, const std::string& file, Vec2 anchor) {
    // Callers come here repeatedly for the same place, so the old picture has to go first or they
    // would pile up. If the file yields no picture, the place stays empty.
    place->removeAllChildren();
    ImageView* picture = ImageView::create(file);
    if (!picture) return;
    picture->setAnchorPoint(anchor);
    place->addChild(picture);
}

}  // namespace

LimitLotteryWindow::LimitLotteryWindow() : IWindow("LimitLotteryWindow") {
    handle({
        {EventId::kLimitLotteryChanged, Opens, [this] { showPanel(); }},
        {EventId::kLimitLotteryDrawn, WhileOpen, [this] { showResult(); }},
        {EventId::kLimitLotteryRankChanged, WhileOpen, [this] { showRanking(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { showPlayer(); }},
        {EventId::kShowNextNewHero, WhileOpen, [this] { m_show.friendsKnow(); }},
        {EventId::kCloseLimitLottery, WhileOpen, [this] { Destroy(); }},
    });
}

void LimitLotteryWindow::onLoad() {
    // A click on the window itself or on the back button closes it. Whether a link led here is
    // read once, while loading, and kept in the closure, so links followed later don't change
    // where the player returns to.
    for (Widget* way : {widget(), find("limitlottery/back")})
        ::bindClick(way, [cameByLink = LinkToSystem::m_pMySelf->hasLedHere()] {
            if (cameByLink) returnThroughLink();
            PushEvent(EventId::kCloseLimitLottery);
        });
    bindClick("limitlottery/btn/1", [this] { draw(false); });
    bindClick("limitlottery/btn/10", [this] { draw(true); });
    bindClick("limitlottery/rank/refresh", [] { send(CS24503()); });
    bindClick("limitlottery/reward/hero/touch", [] {
        constexpr int kOfAnybody = 3;
        PushEvent(EventId::kShowHeroView, limitLottery().m_nPrizeHeroTemplateId, kOfAnybody);
    });
    bindHowToPanel(*this, "limitlottery");
    for (const char* name :
         {"limitlottery/boxshow", "limitlottery/boxshow/back", "limitlottery/boxshow/close"})
        bindClick(name, [this] { setShown("limitlottery/boxshow", false); });
    m_rankRewards = TemplateList(*this, "limitlottery/rankreward/list", {"limitlottery/rankreward/model"});
    m_ranking = GrowingList(TemplateList(*this, "limitlottery/rank/list", {"limitlottery/rank/model"}),
                            GrowingList::kRarelyLong);

    bindClick("lotteryresult", [this] { m_show.showAll(); });
    bindClick("lotteryresult/touch", [this] { m_show.skipHero(); });
    bindClick("lotteryresult/ok", [this] {
        setShown("lotteryresult", false);
        m_show.clear();
    });
    // Both buttons repeat the mode of the last draw, whichever of them was touched; showMenu()
    // shows the one that fits that mode.
    for (const char* again : {"lotteryresult/again/1", "lotteryresult/again/10"})
        bindClick(again, [this] { draw(limitLottery().m_nLastDrawMode == draw_series); });
}

void LimitLotteryWindow::onTick() {
    m_show.tick();
    // Follows the tick, so it reflects the state the show has just reached. The widget that calls
    // skipHero() is visible just while a hero is leaving.
    setShown("lotteryresult/touch", m_show.isHeroLeaving());
}

// The show is cleared before the cache is told to drop what is redundant. The cache pointer is
// tested, so the window can close without a cache too.
void LimitLotteryWindow::onClose() {
    m_show.clear();
    PushEvent(EventId::kRemindersChanged);
    if (SkeletonCache::m_pMySelf) SkeletonCache::m_pMySelf->RemoveRedundantData();
}

void LimitLotteryWindow::showPanel() {
    countDown("end", limitLottery().m_ActivityEndCountdown, [this](int seconds) {
        setText("limitlottery/time/day", utility::time::convertDayTime(seconds).days);
        setText("limitlottery/time/left", clockText(seconds));
    });
    // The place of the figure serves as the mark that the prize was built. Later changes of the
    // lottery come through here as well and leave the hero and his pictures as they are, instead
    // of building them again.
    if (find("limitlottery/reward/hero")->getAddedChildren().empty()) showPrizeHero();
    showPrices();
    showBoxes();
    showRanking();
    showPlayer();
    const std::vector<std::string>& rewards = limitLottery().m_vecRankRewardText;
    // The first row alone has the background. The texts are captured by reference, which holds as
    // long as fill() calls back before this method returns.
    m_rankRewards.fill(int(rewards.size()), [&](const Form& row, int i) {
        row.setShown("limitlottery/rankreward/model/bg", i == 0);
        CustomRichText::replace(row.find<Text>("limitlottery/rankreward/model/content"))
            ->setString(rewards[size_t(i)]);
    });
    // A refresh that answers a poll leaves an opened box on the screen, so the player isn't
    // interrupted while looking at it. Other refreshes close it, since its contents were set by
    // openBox() and aren't updated here.
    if (!answersPoll()) setShown("limitlottery/boxshow", false);
}

// The anchors decide from which corner or edge a picture of unknown size spreads: {0, 0} from the
// lower left, {0, 1} from the upper left, {0.5, 1} from the middle of the top. A hero that isn't
// found is passed on as null with scale 1.
void LimitLotteryWindow::showPrizeHero() {
    showPicture(find("limitlottery/reward/title"), limitLottery().m_strTitleImg, {0, 0});
    showPicture(find("limitlottery/reward/heroname"), limitLottery().m_strPrizeHeroDescImg, {0, 1});
    showPicture(find("limitlottery/howtoplay/content"), limitLottery().m_strHowToPlay, {0.5f, 1});
    const HeroItemData* hero = heroes().GetDataById(limitLottery().m_nPrizeHeroTemplateId);
    showFigure(find("limitlottery/reward/hero"), hero, hero ? hero->m_fScale : 1);
}

// A free draw swaps the icon and the price of a single draw for the free label. The price of ten
// stays visible, because draw() asks for payment of ten even then.
void LimitLotteryWindow::showPrices() {
    const bool isFree = limitLottery().m_bFreeDraw;
    setShown("limitlottery/price/free", isFree);
    setShown("limitlottery/price/icon", !isFree);
    setShown("limitlottery/price/1", !isFree);
    setText("limitlottery/price/1", limitLottery().m_nDrawCost);
    setText("limitlottery/price/10", limitLottery().m_nSeriesDrawCost);
    showPicture(find("limitlottery/btn/10/type"), limitLottery().m_strSeriesDrawTipImg, {0, 0});
}

// Boxes

// They stand at equal distances between two marks, and the bar below them reaches as far as the player's
// points.
void LimitLotteryWindow::showBoxes() {
    const std::vector<RewardBoxStruct>& boxes = limitLottery().m_vecRewardBoxes;
    Widget* model = find("limitlottery/reward/box");
    Widget *first = find("limitlottery/reward/box/l"), *last = find("limitlottery/reward/box/r");
    const float way = last->getPositionX() - first->getPositionX();
    std::vector<float> places;
    for (size_t i = 0; i < boxes.size(); ++i) {
        // With marks at 100 and 500, five boxes stand at 100, 200, 300, 400 and 500. A single box
        // stands at the left mark; the test for i > 0 keeps it from dividing by zero.
        places.push_back(first->getPositionX() + (i > 0 ? way * float(i) / float(boxes.size() - 1) : 0));
        const std::string name = "box/" + std::to_string(i);
        // Boxes are cloned from the model when their index first occurs and found by name from
        // then on. The click handler is therefore bound once and holds the index rather than the
        // reward, which openBox() looks up when touched.
        Widget* box = findIfThere(name);
        if (!box) {
            box = model->clone();
            box->setName(name);
            model->getParent()->addChild(box);
            ::bindClick(box, [this, i] { openBox(int(i)); });
        }
        box->setVisible(true);
        box->setPosition({places[i], first->getPositionY()});
        showBox(Form(box), boxes[i]);
    }
    // If there are fewer rewards than before, the surplus clones are hidden and kept for reuse.
    // Names run without gaps, so the first one missing ends the search.
    for (size_t i = boxes.size(); Widget* old = findIfThere("box/" + std::to_string(i)); ++i)
        old->setVisible(false);

    Widget* bar = find("limitlottery/reward/process");
    // The width is the distance from the bar's own position to the end of the progress. It is held
    // at zero or more in case that end lies to the left of the bar.
    bar->setContentSize(
        {std::max(progressEnd(places) - bar->getPositionX(), 0.f), bar->getContentSize().height});
}

// The score is written to both labels, of which one is visible: dark while the box is closed,
// light once it has been reached. A taken box also loses its brightness.
void LimitLotteryWindow::showBox(const Form& box, const RewardBoxStruct& reward) {
    const bool isClosed = reward.m_nStatus == kClosed, isReady = reward.m_nStatus == kReady;
    for (const char* label : {"limitlottery/reward/box/score/light", "limitlottery/reward/box/score/dark"})
        box.setText(label, reward.m_nMinScore);
    box.setShown("limitlottery/reward/box/score/light", !isClosed);
    box.setShown("limitlottery/reward/box/score/dark", isClosed);
    // This runs again after draws and changes, so the old effect is removed before a ready box
    // gets one. Otherwise effects would add up, and a box just taken would go on glowing.
    cleanEffectOnNode(box.widget());
    if (isReady) addEffectToNode(box.widget(), kBoxReady);
    box.widget()->setBright(isClosed || isReady);
}

// Finds the x at which the bar ends, interpolating between the last box reached and the next one.
// With the start at 0, boxes at 100, 200 and 300 that need 10, 30 and 60, and a score of 20, the
// first box is passed and the result is 100 + 100 * (20 - 10) / (30 - 10) = 150. It expects one
// place for each box, with the boxes in rising order of points.
float LimitLotteryWindow::progressEnd(const std::vector<float>& places) const {
    const std::vector<RewardBoxStruct>& boxes = limitLottery().m_vecRewardBoxes;
    const int score = limitLottery().m_nScore;
    float from = find("limitlottery/reward/box/start")->getPositionX();
    int reached = 0;
    for (size_t i = 0; i < boxes.size(); ++i) {
        const int needed = boxes[i].m_nMinScore;
        // A box needing exactly the player's score counts as reached. So reached is at most the
        // score, which is less than needed, and the divisor can't be zero.
        if (needed > score)
            return from + (places[i] - from) * float(score - reached) / float(needed - reached);
        from = places[i];
        reached = needed;
    }
    // No box is left to reach, or there are none: the bar goes to the right mark.
    return find("limitlottery/reward/box/r")->getPositionX();
}

void LimitLotteryWindow::openBox(int index) {
    // The index comes from a clone that may have been made for a longer list.
    if (index >= int(limitLottery().m_vecRewardBoxes.size())) return;
    const RewardBoxStruct& box = limitLottery().m_vecRewardBoxes[size_t(index)];
    const bool isClosed = box.m_nStatus == kClosed, isReady = box.m_nStatus == kReady;
    setShown("limitlottery/boxshow", true);
    // A closed box offers the close button and the mark for not yet reached. A ready one offers
    // the get button without either mark, and a taken one shows that button disabled beside the
    // mark for taken.
    setShown("limitlottery/boxshow/close", isClosed);
    setShown("limitlottery/boxshow/get", !isClosed);
    setShown("limitlottery/boxshow/getted/no", isClosed);
    setShown("limitlottery/boxshow/getted/yes", !isClosed && !isReady);
    // Points beyond the need are cut off: 130 points for a box of 100 read as 100/100.
    setText("limitlottery/boxshow/process",
            std::to_string(std::min(limitLottery().m_nScore, box.m_nMinScore)) + "/" +
                std::to_string(box.m_nMinScore));
    showIconRowAt(find("limitlottery/boxshow/item"), box.m_vecRewards, 120,
                  {WidgetItemIconEx::Large, WidgetItemIconEx::Numbers, WidgetItemIconEx::OpensTip});
    // Bound anew at each opening, because the one button serves whichever box is shown. The id is
    // copied into the closure, so the request doesn't depend on the list of boxes staying as it
    // is.
    bindClick("limitlottery/boxshow/get", [id = box.m_nEntryId] {
        CS24505 request;
        request.set_stagerewardentryid(id);
        send(request);
    });
    setEnabled("limitlottery/boxshow/get", isReady);
}

// Points

void LimitLotteryWindow::showRanking() {
    // Both this list and the closure hold copies, so rows filled after this method has returned
    // would still see the ranking they were counted from.
    const std::vector<RankViewStruct> best = limitLottery().m_vecRankViews;
    m_ranking.fill(int(best.size()), [best](const Form& row, int i) {
        row.setShown("limitlottery/rank/model/bg", i == 0);
        // The first three rows show a medal, the others their number: row 2 gets medal 3, row 3
        // gets the number 4.
        for (int medal = 1; medal <= 3; ++medal)
            row.setShown("limitlottery/rank/model/rank/" + std::to_string(medal), medal == i + 1);
        row.setShown("limitlottery/rank/model/rank", i >= 3);
        row.setText("limitlottery/rank/model/rank", i + 1);
        row.setFittingText("limitlottery/rank/model/name", best[size_t(i)].m_strName);
        row.setText("limitlottery/rank/model/score", best[size_t(i)].m_llValue);
    });
    showPlayer();
}

// A rank of zero or less means the player isn't ranked, and a label replaces the number.
void LimitLotteryWindow::showPlayer() {
    const int rank = limitLottery().m_nRank;
    setFittingText("limitlottery/myinfo/diamond", std::to_string(localPlayer().GetPlayerGoldIngot()));
    setShown("limitlottery/myinfo/rank", rank > 0);
    setShown("limitlottery/myinfo/rank/no", rank <= 0);
    setText("limitlottery/myinfo/rank", rank);
    setText("limitlottery/myinfo/score", limitLottery().m_nScore);
}

// Draws

void LimitLotteryWindow::draw(bool isTen) {
    // The free draw covers a single one. Ten at once must be affordable even while it is
    // available; if canPayDiamonds() refuses, nothing is sent.
    const int cost = isTen ? limitLottery().m_nSeriesDrawCost : limitLottery().m_nDrawCost;
    if ((isTen || !limitLottery().m_bFreeDraw) && !canPayDiamonds(cost)) return;
    CS24507 request;
    request.set_drawmode(isTen ? draw_series : draw_once);
    send(request);
}

void LimitLotteryWindow::showResult() {
    // The menu belongs to the end of the show and may still be visible from the draw before, when
    // the player has drawn again from it.
    setShown("lotteryresult/menu", false);
    showPrices();
    showBoxes();
    showRanking();
    setShown("lotteryresult", true);
    DrawShow::Stage stage;
    stage.window = *this;
    stage.isSeries = limitLottery().m_nLastDrawMode == draw_series;
    // A series is laid out around the item place and lands there, while a single reward is centred
    // on the effect's place.
    stage.middle = find(stage.isSeries ? "lotteryresult/item" : "letteryresult/effect/back");
    stage.from = find("lotteryresult/item/from");
    stage.landsOnStage = stage.isSeries;
    CreateEffectBodyEx(stage.isSeries ? kTenBottles : kOneBottle, find("lotteryresult/taizi"), 0, {}, false,
                       true);
    playSound(kBottle, SoundSystem::kReward);
    m_show.begin(stage, limitLottery().m_vecLastRewards, [this] { showMenu(); });
}

// Runs as the callback given to m_show.begin(). The tutorial and whatever was held back for this
// window start here, so they don't cover the rewards while these are being shown.
void LimitLotteryWindow::showMenu() {
    GuideSystem::m_pMySelf->StartGuide(kAfterLottery);
    applyHeldBack(GetWindowName());
    const bool isTen = limitLottery().m_nLastDrawMode == draw_series;
    const char* again = isTen ? "lotteryresult/again/10" : "lotteryresult/again/1";
    setShown("lotteryresult/menu", true);
    setShown("lotteryresult/again/1", !isTen);
    setShown("lotteryresult/again/10", isTen);
    // The button appears where the player may still be tapping to hurry the show, so it ignores
    // touches for 0.8 seconds.
    find(again)->setTouchEnabled(false);
    after(kUntilDrawAgain, [this, again] { find(again)->setTouchEnabled(true); });
    setText("lotteryresult/again/price",
            isTen ? limitLottery().m_nSeriesDrawCost : limitLottery().m_nDrawCost);
}
