/*
 * Presents the rewards of a hero draw and then offers the next draw. begin() hands the rewards to
 * m_show, which calls finish() at its end, and from there showMenu() picks the buttons.
 * drawAgain() sends a new request, whose reply closes this window. A series of five is counted in
 * lottery().m_nFiveDrawStep, shared with the lottery window, so the count outlives the separate
 * results.
 */
#include "windows/shop/LotteryResultWindow.h"

#include "messages/Heroes.pb.h"
#include "records/Lotteries.pb.h"
#include "state/HeroCommentDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/LotteryDataManager.h"
#include "systems/HeldBack.h"
#include "systems/Requests.h"
#include "systems/SkeletonCache.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "windows/shop/Draws.h"

using namespace engine;

namespace {

constexpr int kBottle = 1019;  // the sound
enum Effects { kBackground = 1073, kGoOn = 3082 };
constexpr int kAfterLottery = 10;        // a tutorial
constexpr float kUntilDrawAgain = 0.8f;  // nobody draws by mistake

// showMenu() picks by index: 0 for one, 1 for ten, 2 for five.
const char* const kAgain[] = {"lotteryresult/again/1", "lotteryresult/again/10", "lotteryresult/again/5"};

}  // namespace

LotteryResultWindow::LotteryResultWindow() : IWindow("LotteryResultWindow") {
    handle({
        {EventId::kShowLotteryResult, Opens, [this] { begin(); }},
        {EventId::kLotteryDrawn, WhileOpen, [this] { Destroy(); }},
        {EventId::kShowNextNewHero, WhileOpen, [this] { m_show.friendsKnow(); }},
        {EventId::kHeroCommentsClosed, WhileOpen, [this] { m_show.hold(false); }},
    });
}

void LotteryResultWindow::onLoad() {
    // The event closes this window and makes the lottery visible again. The advert follows if a
    // hero was recorded, and the step of -1 ends any count of five.
    bindClick("lotteryresult/ok", [] {
        GuideSystem::m_pMySelf->Next();
        PushEvent(EventId::kLotteryDrawn);
        if (suites().GetLotteryRecordHero() != -1) PushEvent(EventId::kShowHeroSuiteAdvert);
        lottery().m_nFiveDrawStep = -1;
    });
    bindClick("lotteryresult/touch", [this] { m_show.skipHero(); });
    bindClick("lotteryresult/hero/comment", [this] { readComments(); });
    for (const char* button : kAgain)
        bindClick(button, [this] { drawAgain(); });
    bindClick("lotteryresult/effect/five", [this] { drawAgain(); });
    CreateEffectBodyEx(kBackground, find("letteryresult/effect/back"));
}

void LotteryResultWindow::onTick() {
    m_show.tick();
    setShown("lotteryresult/touch", m_show.isHeroLeaving());
}

void LotteryResultWindow::onClose() {
    m_show.clear();
    if (SkeletonCache::m_pMySelf) SkeletonCache::m_pMySelf->RemoveRedundantData();
}

void LotteryResultWindow::begin() {
    playSound(kBottle, SoundSystem::kReward);
    DrawShow::Stage stage;
    stage.window = *this;
    stage.isSeries = lottery().m_nLastDrawMode == draw_series;
    stage.middle = find(stage.isSeries ? "lotteryresult/item" : "letteryresult/effect/back");
    stage.from = find("lotteryresult/item/from");
    stage.shinesFrom = 5;
    // The activity has six fixed places, 0 to 5; index 7 would share place 5. A place's corner is
    // converted through world coordinates into those of the item widget, because the two may have
    // different parents.
    if (lottery().m_nLastDrawType == kActivityDraw)
        stage.placeOf = [this](int index) {
            Widget* place = find("lotteryresult/item/" + std::to_string(std::min(index, 5)));
            return find("lotteryresult/item")->toLocal(place->toWorldFromAnchor({}));
        };
    m_show.begin(stage, lottery().m_vecLastRewards, [this] { finish(); });
}

// Kept apart from showMenu(), which also runs after a request without a reply, when neither the
// tutorial nor the held-back things should start again.
void LotteryResultWindow::finish() {
    GuideSystem::m_pMySelf->StartGuide(kAfterLottery);
    applyHeldBack(GetWindowName());
    showMenu();
}

void LotteryResultWindow::showMenu() {
    const int type = lottery().m_nLastDrawType, step = lottery().m_nFiveDrawStep;
    // The step counts down from 5 and tells how many series remain, the one on the screen
    // included. At 5 to 2 another one follows, at 1 the fifth is being shown, and at -1 there is
    // no such count.
    const bool isOnce = lottery().m_nLastDrawMode == draw_once;
    // A draw of five goes on at a touch.
    const bool goesOn = type == kActivityDraw && step > 1;
    setShown("lotteryresult/menu", !goesOn);
    setShown("lotteryresult/effect/five", goesOn);
    if (goesOn) {
        Widget* next = find("lotteryresult/effect/five");
        next->removeAllChildren();
        CreateEffectNode(kGoOn, 1, next, next->getMiddle() - Vec2(0, 200));
        return;
    }
    // After the fifth series the button for another five appears, after a lone activity draw the
    // one for a single draw. Other types follow the last mode.
    const char* shown = type == kActivityDraw ? kAgain[step == 1 ? 2 : 0] : kAgain[isOnce ? 0 : 1];
    // This compares pointers, which works because shown was itself taken from kAgain.
    for (const char* button : kAgain)
        setShown(button, button == shown);
    find(shown)->setTouchEnabled(false);
    after(kUntilDrawAgain, [this, shown] { find(shown)->setTouchEnabled(true); });
    setShown("lotteryresult/again/icon/gold", type == kGoldDraw);
    setShown("lotteryresult/again/icon/diamond", type != kGoldDraw);
    setText("lotteryresult/again/price", priceOfDraw(type, !isOnce, step == 1));
}

void LotteryResultWindow::readComments() {
    // The request needs the hero on show, so it is made just while one is leaving. The show is
    // then held until kHeroCommentsClosed lets it go on.
    if (!m_show.isHeroLeaving()) return;
    heroComments().InitParams();
    CS21913 request;
    request.set_herotemplateid(m_show.hero());
    request.set_pagenum(1);
    request.set_pagesize(10);
    request.set_ordertype(0);
    send(request);
    m_show.hold(true);
}

void LotteryResultWindow::drawAgain() {
    SkeletonCache::m_pMySelf->RemoveRedundantData();
    const int type = lottery().m_nLastDrawType, step = lottery().m_nFiveDrawStep;
    const bool isSeries = lottery().m_nLastDrawMode != draw_once;
    const bool isPaidAlready = type == kActivityDraw && step > 1;  // the player had enough for all five
    // A free draw spares the payment for a single draw, not for a series. At step 1 the price
    // asked is that of a whole new five.
    if (!isPaidAlready && (isSeries || !isDrawFree(type)) &&
        !canPayDraw(type, priceOfDraw(type, isSeries, step == 1)))
        return;
    if (step >= 0) {
        setShown("lotteryresult/effect/five", false);
        // Set before asking, so the next result finds its own step. The steps run 5, 4, 3, 2, 1,
        // and another touch at 1 starts a paid five at 5 again.
        lottery().m_nFiveDrawStep = step == 1 ? 5 : step - 1;
    }
    askForDraw(type, isSeries);
    // The reply closes this window. Without one a series of five ends here.
    waitForReply([this] {
        // With the count gone, showMenu() leaves the touch-to-continue effect hidden and offers a
        // normal draw.
        lottery().m_nFiveDrawStep = -1;
        showMenu();
    });
}
