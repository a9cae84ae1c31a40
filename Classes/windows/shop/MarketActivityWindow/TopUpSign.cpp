/*
 * Shows a row of gifts for days of recharging, the contents of the current one and a large
 * treasure, and claims them from the server. SetData() writes the texts and then lets
 * showBackground(), showGifts() and showTreasure() each read the state afresh from
 * marketActivities(). The gift of the day and the treasure are both asked for through claim(),
 * which itself names no day. m_nCurrentDay is used as an index from 0.
 */
#include <algorithm>

#include "messages/MarketActivities.pb.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/ShopEvents.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/RewardPopBox.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

using namespace engine;

namespace {

constexpr int kGifts = 5;  // places for them
constexpr int kMakesADay = 60;
constexpr int kPreviewTitle = 405;
enum Effects { kBehindTreasure = 3100, kOverTreasure = 3101 };

// The first button has no number, so the others lag by one: place 1 has number 0, place 4 has
// number 3.
std::string giftButton(int place) {
    return place == 0 ? "Button_218" : numbered("Button_218_", place - 1);
}

}  // namespace

// Must stay static: it is passed on as a plain callback and called from a lambda that doesn't hold
// the page.
void MarketActivityWindow::TopUpSignActivityStruct::claim() {
    send(requestFor<CS23845>(marketActivities().m_TopUpSign));
}

void MarketActivityWindow::TopUpSignActivityStruct::onLoad() {
    bindClick("itemCharge", askForRecharge);
    bindClick("itemBuy", claim);
}

void MarketActivityWindow::TopUpSignActivityStruct::UpdateSubName() {
    setText("CountDownTimes", marketActivities().m_TopUpSign.GetShortCountdownText());
}

void MarketActivityWindow::TopUpSignActivityStruct::SetData() {
    const TopUpSignActivityDataStruct& sign = marketActivities().m_TopUpSign;
    for (const char* name : {"TodayTask_0", "Label_237", "Label_237_0"})
        setText(name, sign.m_nRechargeLimit);
    setText("TodayTask_2", kMakesADay);
    // Lines up the pieces of the sentence one behind the other. The numbers go in first, because
    // they change the widths.
    Widget* words = find("TodayTask");
    for (int i = 0; i < 4; ++i) {
        Widget* next = find(numbered("TodayTask_", i));
        placeBehind(words, next);
        words = next;
    }
    setShown("TodayTask", sign.m_nRechargeAmount == 0);
    setShown("plzGet", sign.m_nRechargeAmount != 0);
    // 2 days received of 5 give 40 percent.
    setPercent("ProgressBar_219", 100.0f * float(sign.m_nReceivedDays) / kGifts);
    UpdateSubName();
    showBackground();
    showGifts();
    showTreasure();
}

// The server may have a picture for the page.
void MarketActivityWindow::TopUpSignActivityStruct::showBackground() {
    Widget* place = find("Panel_215");
    const std::string& file = marketActivities().m_TopUpSign.m_strBackground;
    ImageView* picture = file.empty() ? nullptr : ImageView::create(file);
    // Without a file, or if it can't be loaded, what the panel already holds stays.
    if (!picture) return;
    place->removeAllChildren();
    picture->setAnchorPoint({1, 0});
    picture->setPosition(place->getContentSize().width, 0);
    place->addChild(picture);
}

// The one whose turn it is lies open; the others can be looked at.
void MarketActivityWindow::TopUpSignActivityStruct::showGifts() {
    const TopUpSignActivityDataStruct& sign = marketActivities().m_TopUpSign;
    for (int i = 0; i < kGifts; ++i) {
        const bool isThere = i < int(sign.m_vecDay.size());
        setShown(giftButton(i), isThere);
        if (!isThere) continue;
        const TopUpSignActivityDataStruct::Day& day = sign.m_vecDay[size_t(i)];
        // Holds its own copy of the gifts, so the preview doesn't depend on m_vecDay staying as it
        // is.
        bindClick(giftButton(i), [gifts = day.m_vecReward] {
            RewardPopBox::DoModal(gifts, kPreviewTitle, RewardGetState::NoButton);
        });
        setEnabled(giftButton(i), !day.m_bReceived);
    }

    // After the last one it stays there, taken.
    const int current = std::min(sign.m_nCurrentDay, int(sign.m_vecDay.size()) - 1);
    // With five days and m_nCurrentDay at 5 the index is 4. Without days it is -1: no contents are
    // shown and itemBuy is off.
    if (current >= 0) showContents(find("itemIcon"), sign.m_vecDay[size_t(current)].m_vecReward);
    setShown("itemCharge", sign.m_bDone);
    setShown("itemBuy", !sign.m_bDone);
    setEnabled("itemBuy", current >= 0 && !sign.m_vecDay[size_t(current)].m_bReceived);
}

// What the last gift begins with, in large. It can be taken once more when all five have been.
void MarketActivityWindow::TopUpSignActivityStruct::showTreasure() {
    const TopUpSignActivityDataStruct& sign = marketActivities().m_TopUpSign;
    Widget* place = find("itemTargerIcon");
    // SetData() may run again, so the icon from before has to go first.
    place->removeAllChildren();
    if (sign.m_vecDay.empty() || sign.m_vecDay.back().m_vecReward.empty()) return;
    WidgetItemIconEx* icon = showIcon(place, sign.m_vecDay.back().m_vecReward[0]);
    fillPlace(icon);
    if (sign.m_nReceivedDays != kGifts) return;
    Node* behind = CreateEffectNode(kBehindTreasure, -1, place);
    Node* over = CreateEffectNode(kOverTreasure, 1000, icon);
    // Works for one tap, as it removes itself in the end. The effects are held weakly, so the
    // callback neither keeps them alive nor touches them once they are gone.
    icon->setClickCallBack([icon, behind = Weak<Node>(behind), over = Weak<Node>(over)] {
        for (Node* effect : {behind.get(), over.get()})
            if (effect) effect->removeFromParent();
        claim();
        whenAnswered([](bool hasCome) {  // after a refusal it can be tried again
            if (!hasCome) EventSystem::m_pMySelf->PushEvent2(EventId::kMarketEntryChanged);
        });
        icon->setClickCallBack(nullptr);  // last: it ends this function
    });
}
