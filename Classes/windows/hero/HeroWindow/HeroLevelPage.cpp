/*
 * Offers up to six kinds of experience items and turns touches on them into requests for the
 * selected hero. onTouch() handles a press from start to end and decides whether it counts as
 * holding; tick() counts its calls as frames and, while holding lasts, sends growing amounts. Both
 * check the lead's level, the stock and whether the window still waits for a reply. A place means
 * the same item in m_items and m_buttons, so the two must stay in step.
 */
#include "windows/hero/HeroWindow/HeroLevelPage.h"

#include <cmath>

#include "messages/Items.pb.h"
#include "state/HeroDataManager.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/ItemTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Pictures.h"
#include "ui/Sounds.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"

using namespace engine;

namespace {

constexpr size_t kPlaces = 6;
constexpr int kGivesExperience = 10;  // an ItemData::m_nFuncType
constexpr int kMissing = 1053;
enum TextId { kNotAboveLead = 79, kNoneLeft = 80 };

std::string placeName(size_t place) {
    return "herobag/levelup/item_" + std::to_string(place + 1);
}

int64_t owned(const ItemData& item) {
    return items().GetItemAmount(item.m_nId);
}

// The longer an item is held, the more of it goes at once. Frames count from the first time.
int amountAfter(int frames) {
    // At 30 frames a second, frames 0 to 29 give 2, frames 30 to 59 give 5, and from frame 150 on
    // it stays at 40.
    constexpr int kSteps[] = {2, 5, 10, 20, 30, 40};
    const int second = frames / std::max(TimeSystem::GetFPS(), 1);
    return kSteps[std::min(second, int(std::size(kSteps)) - 1)];
}

}  // namespace

void HeroLevelPage::onLoad() {
    m_items = items().GetItemByFuncType(kGivesExperience);
    // The window has no room for more. The minimum also keeps resize() from adding null items when
    // there are fewer.
    m_items.resize(std::min(m_items.size(), kPlaces));
}

void HeroLevelPage::onClose() {
    m_items.clear();
    m_buttons.clear();
    // Without this a press that the closing cut off would go on in tick().
    m_isHolding = false;
    m_holdFrames = 0;
}

// The items

void HeroLevelPage::show() {
    // The places outlive a refresh, so buttons from the last one have to be removed from them.
    for (Button* button : m_buttons)
        button->removeFromParent();
    m_buttons.clear();
    for (size_t i = 0; i < kPlaces; ++i) {
        Widget* place = find(placeName(i));
        place->setVisible(i < m_items.size());
        // Just places behind the last item are skipped, so button i keeps belonging to item i.
        if (i >= m_items.size()) continue;
        auto* button = Button::create(s_pszItemBkg[0]);
        button->setTag(int(i));
        button->setOpacity(0);  // the icon covers it
        button->setPosition(place->getMiddle());
        button->setTouchEnabled(true);
        button->setTouchHandler([this, i](Widget*, TouchPhase phase) { onTouch(i, phase); });
        place->addChild(button);
        m_buttons.push_back(button);
        showItem(i);
    }
    showWhatIsMissing();
}

void HeroLevelPage::showItem(size_t place) {
    Button* button = m_buttons[place];
    const Form host = part(placeName(place));
    button->removeAllChildren();
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::OpensTip);
    // The icon is fitted to the width of its place: 80 wide in a place of 60, it is scaled by
    // 0.75.
    icon->setScale(host.widget()->getContentSize().width / icon->getContentSize().width);
    icon->setItemContent(m_items[place], -1);
    icon->setPosition(button->getMiddle());
    button->addChild(icon);
    host.setText("Label_364", "+" + std::to_string(m_items[place]->m_nUseParameter));
}

void HeroLevelPage::showWhatIsMissing() {
    for (size_t i = 0; i < m_buttons.size(); ++i) {
        // Cleaning first keeps effects from piling up and clears the mark of an item that has been
        // restocked.
        cleanEffectOnNode(m_buttons[i]);
        if (owned(*m_items[i]) <= 0) addEffectToNode(m_buttons[i], kMissing);
    }
}

void HeroLevelPage::onAmountsChanged() {
    for (size_t i = 0; i < m_buttons.size(); ++i)
        showItem(i);
    // showItem() empties the buttons, so the marks are put on after it.
    showWhatIsMissing();
}

// Feeding

bool HeroLevelPage::isBelowLead() const {
    const HeroData* hero = m_window.hero();
    const HeroData* lead = heroes().GetMainHero();
    // Equal levels already refuse food: the hero has to be strictly below the lead.
    return hero && lead &&
           hero->GetIntProperty(HeroProperty::Level) < lead->GetIntProperty(HeroProperty::Level);
}

void HeroLevelPage::feed(const ItemData& item, int amount, bool isQuiet) {
    CS21201 request;
    request.set_itemtemplateid(item.m_nId);
    request.add_param(m_window.heroId());
    // An amount of 0 leaves the field out of the request; the guided tap uses this.
    if (amount > 0) request.set_amount(amount);
    isQuiet ? sendQuietly(request) : send(request);
    m_window.waitForReply([this] { m_isHolding = false; });
}

void HeroLevelPage::onTouch(size_t place, TouchPhase phase) {
    if (phase == TouchPhase::Began) playClickSound();
    const ItemData& item = *m_items[place];
    const bool isTap = phase == TouchPhase::Ended;
    // Under guidance holding is off, and a finished tap is sent without the checks below.
    if (GuideSystem::m_pMySelf->IsGuiding()) {
        m_isHolding = false;
        if (!isTap) return;
        m_chosen = place;
        feed(item, 0);
        return;
    }
    m_chosen = place;
    if (m_window.isLead()) return;
    if (!isBelowLead()) {
        m_isHolding = false;
        // Tips and the purchase wait for the end of the tap, since this handler also runs when the
        // touch begins and moves.
        if (isTap) WidgetTip::ShowTip(kNotAboveLead);
        return;
    }
    if (owned(item) <= 0) {
        m_isHolding = false;
        if (isTap) IWindow::PushEvent(EventId::kShowBuyExp, item.m_nId);
        return;
    }
    const Button* button = m_buttons[place];
    const Vec2 finger = button->toLocalFromAnchor(button->getTouchMovePosition());
    const Size size = button->getContentSize();
    // The limit is half the size on either side: on a button 100 wide, a finger 51 from the anchor
    // is outside.
    const bool isOutside = std::abs(finger.x) > size.width / 2 || std::abs(finger.y) > size.height / 2;
    // Sliding off the button stops the feeding and sliding back resumes it. The end of the touch
    // makes this false in any case.
    m_isHolding = phase == TouchPhase::Began || (phase == TouchPhase::Moved && !isOutside);
    if (phase != TouchPhase::Ended && phase != TouchPhase::Cancelled) return;
    // One request at a time: while a reply is due, the tap shows the waiting instead of sending.
    if (m_window.isWaiting())
        m_window.showWaiting();
    else if (isTap)
        feed(item, 1);
}

void HeroLevelPage::tick() {
    if (!m_isHolding) {
        m_holdFrames = 0;
        return;
    }
    const int fps = std::max(TimeSystem::GetFPS(), 1);
    // At 30 frames a second the 15th call gives 0 and feeds first, then every 2nd one does. The
    // inner maximum avoids a remainder by zero below 15 frames.
    const int held = ++m_holdFrames - fps / 2;  // from the first half second on
    if (held < 0 || held % std::max(fps / 15, 1) != 0) return;
    if (m_window.isWaiting()) {
        // The next call arrives at the same count again, so the due step is delayed and not
        // skipped.
        --m_holdFrames;  // time stands still until the reply comes
        return;
    }
    const ItemData& item = *m_items[m_chosen];
    const int64_t left = owned(item);
    // Earlier steps of this hold may have raised the hero or used up the items since onTouch()
    // checked.
    if (!isBelowLead() || left < 1) {
        m_isHolding = false;
        WidgetTip::ShowTip(isBelowLead() ? kNoneLeft : kNotAboveLead);
        return;
    }
    // The stock limits the step: with 20 due and 7 left, 7 are sent.
    feed(item, int(std::min<int64_t>(amountAfter(held), left)), true);
}
