/*
 * Shows the day's digging from the shared board(): the buttons, the next prizes, the heap and its
 * running number. A press only sends a request. When the board changes, updateBoard() renews
 * labels and buttons at once, while the heap, the prizes and the number wait for the end of the
 * digging effect. m_isDigging marks that time, so that opening the window again does not give the
 * result away. m_shownTotal holds the number last aimed at, from which the next count starts.
 */
#include "windows/social/CorpsGoldmineWindow.h"

#include "engine/Actions.h"
#include "engine/Text.h"
#include "messages/Corps.pb.h"
#include "records/Shops.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/CorpsTables.h"
#include "ui/AnimationEx.h"
#include "ui/RewardShowBox.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

enum TextId { kFreeDigs = 452, kMoreGold = 453, kDig = 454 };
enum Effects { kCave = 3034, kDigging = 3035, kIdle = 3041, kLucky = 3052, kCollected = 3053 };

// The heap grows with every dig. Places count from the middle of the picture.
struct Pile {
    int effect;
    Vec2 place;
};
// The order is that in which the pieces appear: after three digs the first three are seen. There
// are ten places, so digs beyond the tenth do not change the picture.
const Pile kPiles[] = {{3036, {164, -206}},  {3038, {370, -124}}, {3038, {-280, -144}}, {3037, {-250, -200}},
                       {3036, {272, -164}},  {3037, {-192, -84}}, {3038, {211, -109}},  {3037, {250, -90}},
                       {3037, {-352, -124}}, {3038, {-302, -199}}};

const char* const kFirstDig = "Button_74";
const char* const kNextDig = "Button_74_1_0";
const char* const kPaidDig = "Button_74_1";
const char* const kCollect = "Button_74_0";
const char* const kCollectAll = "Button_74_2";
const char* const kPrizes = "Image_55";

CorpsGoldmineBoardData& board() {
    return corps().getCorpsGoldmineBoard();
}
// The rules are the first row of their table. An empty row stands in when the table has none, so
// callers need no check; level() does the same for a level without a row.
const CorpsGoldmineConfigData& rules() {
    static const CorpsGoldmineConfigData none;
    const CorpsGoldmineConfigData* row = TDataManager<CorpsGoldmineConfigData>::m_pMySelf->GetDataByPos(0);
    return row ? *row : none;
}
const CorpsGoldmineData& level() {
    static const CorpsGoldmineData none;
    const int level = corps().getCorpsBroad().m_Goldmine.m_nLevel;
    const CorpsGoldmineData* row = TDataManager<CorpsGoldmineData>::m_pMySelf->GetDataByID(level);
    return row ? *row : none;
}
// The base number of free digs is read from m_nId of the rules, and the mine's level adds to it: 5
// and 2 make 7.
int freeDigs() {
    return rules().m_nId + level().m_nFreeTimes;
}

}  // namespace

CorpsGoldmineWindow::CorpsGoldmineWindow() : IWindow("CorpsGoldmineWindow") {
    fillScreen();
    handle({
        {EventId::kShowCorpsGoldmine, Opens,
         [this] {
             updateBoard();
             if (m_isDigging) return;  // he sees next what it brings
             ShowGoldEffect();
             showPrizes();
             // On opening, the number is set at once. It runs up only after a dig.
             m_shownTotal = board().m_llTotalAmount;
             setText("Label_52_1_2_3", m_shownTotal);
         }},
        {EventId::kCorpsGoldmineChanged, WhileOpen,
         [this](const Params& params) {
             updateBoard();
             // Once the day is finished there is no dig to play, and ShowGoldEffect() takes the
             // heap away.
             if (board().m_bFinished)
                 ShowGoldEffect();
             else
                 playAnimation();
             // A parameter in the event, whatever its value, marks that the heap was collected.
             if (params.count() > 0) onCollected();
         }},
        {EventId::kCloseCorpsGoldmine, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsGoldmineWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsList);
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_biaoti_juntuanjinkuang.png",
        [] { PushEvent(EventId::kShowCorpsLobby); }, WindowTopTitle::Diamonds, WindowTopTitle::Gold,
        WindowTopTitle::CorpsCoins);
    initBoard();
}

void CorpsGoldmineWindow::initBoard() {
    m_isDigging = false;
    Widget* cave = find("bg");
    setImage("bg", "ql_resource/image/corps_goldmine_bg.png");
    cave->setScale(1);
    cave->setOpacity(255);
    CreateEffectNode(kCave, 0, cave);
    m_idle = CreateEffectNode(kIdle, 1, cave);
    // The pieces keep the order of kPiles, and one whose effect could not be made still takes its
    // place. Index i thus belongs to dig i + 1, and ShowGoldEffect() tests each piece before it
    // uses it.
    m_piles.clear();
    for (const Pile& pile : kPiles)
        m_piles.push_back(CreateEffectNode(pile.effect, 2, cave, cave->getMiddle() + pile.place));
    // The dig buttons send the same empty request, which does not say whether the dig is a free or
    // a paid one. The two collect buttons share theirs as well.
    for (const char* button : {kFirstDig, kNextDig, kPaidDig})
        bindClick(button, [] { send(CS22831()); });
    for (const char* button : {kCollect, kCollectAll})
        bindClick(button, [] { send(CS22833()); });
}

void CorpsGoldmineWindow::ShowGoldEffect() {
    // Free and paid digs count alike: 3 free and 1 paid show the first four pieces. A finished day
    // shows none.
    const int digs = board().m_bFinished ? 0 : board().m_nFreeTimes + board().m_nAdvancedTimes;
    for (int i = 0; i < int(m_piles.size()); ++i)
        if (Node* pile = m_piles[size_t(i)]) pile->setVisible(i < digs);
}

void CorpsGoldmineWindow::updateBoard() {
    setText("BitmapLabel_76", corps().getCorpsBroad().m_Goldmine.m_nLevel);
    part("Image_47").setText("Label_52", langText(kFreeDigs, level().m_nFreeTimes));
    // The rate is rounded and not cut, so one that lies a hair below 0.15 still reads 15 and not
    // 14.
    part("Image_47_0").setText("Label_52", langText(kMoreGold, int(std::lround(level().m_fRate * 100))));
    setShown("Image_47_1", board().m_bFinished);
    part("Image_47_1").setText("Label_49_0", board().m_llTotalAmount);
    showButtons();
}

// Free digs first, then the paid ones. The heap can be taken home when no free dig is left.
void CorpsGoldmineWindow::showButtons() {
    const CorpsGoldmineBoardData& day = board();
    const int paidDigs = int(rules().m_fAdvancedTimes);
    const bool isOpen = !day.m_bFinished;
    const bool hasFree = day.m_nFreeTimes < freeDigs(), hasPaid = day.m_nAdvancedTimes < paidDigs;
    // Where no free dig is left or none was given, the day counts as begun, so the prizes are
    // shown before a paid dig too.
    const bool hasBegun = day.m_nFreeTimes > 0 || !hasFree;
    setShown(kPrizes, isOpen && hasBegun);
    // With 2 of 5 free digs used, kFirstDig and kNextDig are shown. With all 5 used and paid ones
    // left, it is kPaidDig and kCollect; when those are used up too, kCollectAll alone.
    setShown(kFirstDig, isOpen && hasFree);
    setShown(kNextDig, isOpen && hasFree && hasBegun);
    setShown(kPaidDig, isOpen && !hasFree && hasPaid);
    setShown(kCollect, isOpen && !hasFree && hasPaid);
    setShown(kCollectAll, isOpen && !hasFree && !hasPaid);

    part(kFirstDig).setText("Label_75", langText(kDig, freeDigs() - day.m_nFreeTimes, freeDigs()));
    // The price table goes by the number of the paid dig: after two of them, row 3 has the next
    // price. The cap keeps to the last paid dig once all are used, when the button is hidden
    // anyway.
    const int next = std::min(day.m_nAdvancedTimes + 1, paidDigs);
    if (const auto* price = TDataManager<CorpsGoldmineExploitData>::m_pMySelf->GetDataByID(next))
        part(kPaidDig).setText("Label_75", price->m_nPrice);
}

// What the next dig makes of the heap.
void CorpsGoldmineWindow::showPrizes() {
    // As a float, 1.3 is a little less, and would cost a coin.
    const auto heapTimes = [](float factor) {
        // Rounding to thousandths turns the float back into the factor that was meant. A heap of
        // 10 at 1.3 gives 10 * 1300 / 1000 = 13; without it the product lies just below 13 and is
        // cut to 12.
        return int64_t(double(board().m_llTotalAmount) * std::round(double(factor) * 1000) / 1000);
    };
    part("Image_57").setText("Label_52_1", heapTimes(rules().m_fMultiplier));
    part("Image_57_0").setText("Label_52_1", heapTimes(rules().m_fLuckyMultiplier));
}

void CorpsGoldmineWindow::onCollected() {
    CreateEffectBodyEx(kCollected, widget(), 10, {568, 320}, false, true);
    // The amount is read when the box opens, 0.8 seconds later, and not when the event comes.
    after(0.8f, [] {
        GoodsItem gold;
        gold.m_nType = PB_Reward::gold;
        gold.m_llAmount = board().m_llTotalAmount;
        RewardShowBox::DoModal(gold);
    });
}

// A dig

void CorpsGoldmineWindow::playAnimation() {
    m_isDigging = true;
    setMask("MaskLayer", true);
    if (m_idle) m_idle->setVisible(false);
    const EffectEnd end = [this] { AnimationCallback(); };
    // AnimationCallback() takes off the mask and ends the dig. If the effect cannot be made,
    // nothing would call it, and the mask would stay.
    if (!CreateEffectNode(kDigging, 3, find("bg"), {}, false, true, end)) AnimationCallback();
}

void CorpsGoldmineWindow::AnimationCallback() {
    m_isDigging = false;
    if (m_idle) m_idle->setVisible(true);
    setMask("MaskLayer", false);
    ShowGoldEffect();
    showPrizes();
    const EffectEnd count = [this] { updateTotalAnimal(board().m_llTotalAmount); };
    // Reading the flag also clears it on the shared board, so the lucky effect plays once. The
    // number starts to run when that effect ends, or at once if there is none.
    const bool isLucky = std::exchange(board().m_bLucky, false);
    if (!isLucky || !CreateEffectNode(kLucky, 10, widget(), {568, 400}, false, true, count)) count();
}

// The heap's number runs up to what it is now, in half a second.
void CorpsGoldmineWindow::updateTotalAnimal(int64_t to) {
    constexpr int kSteps = 15;
    // From 100 to 150 a step is 50 / 15 = 3: the number goes 103, 106 and on to 142, and the last
    // step sets 150 itself, so the lost remainder does no harm. m_shownTotal has the goal from the
    // start, and a count that is broken off does not falsify the next one.
    const int64_t from = std::exchange(m_shownTotal, to), step = (to - from) / kSteps;
    auto* total = find<Text>("Label_52_1_2_3");
    total->stopAllActions();
    // A growth that was stopped halfway would otherwise leave the number too large.
    total->setScale(1);
    std::vector<Action*> steps;
    for (int i = 1; i <= kSteps; ++i) {
        const int64_t value = i == kSteps ? to : from + step * i;
        steps.push_back(call([this, value] { setText("Label_52_1_2_3", value); }));
        steps.push_back(delay(1 / 30.f));
    }
    total->runAction(sequence(steps));
    total->runAction(sequence({scaleTo(0.1f, 1.3f), delay(0.3f), scaleTo(0.1f, 1)}));
    showGain(to - from, from == 0 ? 20 : total->getContentSize().width / 2);
}

void CorpsGoldmineWindow::showGain(int64_t gain, float left) {
    auto* total = find<Text>("Label_52_1_2_3");
    auto* words = Text::create(formatText("+%lld", gain), total->getFontName(), total->getFontSize());
    words->setScale(0.85f);
    words->setTextColor({80, 255, 46});
    words->setOpacity(0);
    const float height = words->getContentSize().height;
    words->setPosition(left, height);
    // As a child of the number, the gain grows and shrinks with it. It starts unseen and removes
    // itself after 0.5 + 0.1 + 0.5 + 0.1 = 1.2 seconds.
    total->addChild(words);
    words->runAction(
        sequence({delay(0.5f), fadeIn(0.1f), moveBy(0.5f, {0, height}), fadeOut(0.1f), removeSelf()}));
}
