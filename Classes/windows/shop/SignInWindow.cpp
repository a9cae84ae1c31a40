/*
 * Draws the month's sign-in gifts in rows of five, with the gift for signing in on many days
 * beside them, and sends the requests that collect both. Opening the window and the event that a
 * reward has come run the same three steps, which read everything anew from signIn(), so that
 * nothing of the state is kept here. A press on the day that waits opens a small window, whose
 * button leads to collect(). Collecting changes nothing on the calendar by itself: that is left to
 * the reward event.
 */
#include "windows/shop/SignInWindow.h"

#include "messages/SignIn.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"

using namespace engine;

namespace {

// The row template has to hold as many cells, named item_0 to item_4.
constexpr int kDaysInRow = 5;
constexpr int kTitle = 274;
enum Effects { kToday = 1130, kGoalReached = 3009 };

bool hasSignedToday() {
    return signIn().getSignState() == PB_SignRewardPanel::sign_reward_vip_not_received ||
           signIn().getSignState() == PB_SignRewardPanel::sign_reward_received;
}

// The number of the day that is signed today or was signed today. With 6 days signed and nothing
// taken yet it is 7; once the server counts 7, it is still 7, since nothing is added any more.
int today() {
    return signIn().getSignDays() + (hasSignedToday() ? 0 : 1);
}

// A day that gives way while it is pressed.
void bindDay(Widget* cell, std::function<void()> action) {
    cell->setTouchEnabled(true);
    cell->setTouchHandler([action = std::move(action)](Widget* touched, TouchPhase phase) {
        bool isPressed = phase == TouchPhase::Began || phase == TouchPhase::Moved;
        // Every phase but Began and Moved brings back the full size, while just Ended runs the
        // action. A touch that finishes in another way therefore leaves no cell shrunk and opens
        // nothing.
        touched->setScale(isPressed ? 0.95f : 1);
        if (phase == TouchPhase::Began) playClickSound();
        if (phase == TouchPhase::Ended) action();
    });
}

}  // namespace

SignInWindow::SignInWindow() : IWindow("SignInWindow") {
    auto show = [this] {
        showMonth();
        showDays();
        showGoal();
    };
    handle({
        {EventId::kShowSignIn, Opens, show},
        {EventId::kSignInRewarded, WhileOpen, show},
        {EventId::kCloseSignIn, WhileOpen, [this] { Destroy(); }},
    });
}

void SignInWindow::onLoad() {
    m_rows = TemplateList(*this, "ListView_14");
    for (const char* name : {"Panel_94", "back"})
        bindClick(name, [] {
            GuideSystem::m_pMySelf->Next();
            PushEvent(EventId::kCloseSignIn);
        });
    bindClick("root", [this] { closePopUps(); });
    bindClick("Button_161", [this] { collect(fetch_sign_rewards); });
    bindClick("Button_12", [this] { collect(fetch_continue_sign_rewards); });
    bindClick("Button_180", [this] {
        closePopUps();
        askForRecharge();
    });
}

void SignInWindow::onClose() {
    PushEvent(EventId::kAskForReminders);
}

// getMonth() counts from 1, the pictures from 0. October gives 9 and still uses Image_80, November
// gives 10 and is the first to use Image_80_0.
void SignInWindow::showMonth() {
    const int shown = signIn().getMonth() - 1;
    setText("Label_4", langText(kTitle, signIn().getMonth()));
    for (int month = 0; month < 12; ++month)
        setShown("Image_81_" + std::to_string(month), month == shown);
    setShown("Image_80", shown < 10);
    setShown("Image_80_0", shown >= 10);
}

void SignInWindow::showDays() {
    const std::vector<SignDayGoods> days = SignInDataManager::GetGoodsVecByMonth(signIn().getMonth());
    const int count = int(days.size());
    // Rounded up, so that a started row counts: 31 days give 35 / 5 = 7 rows, 30 days give 34 / 5
    // = 6. The cells left over in the last row are hidden below.
    m_rows.fill((count + kDaysInRow - 1) / kDaysInRow, [&](const Form& cells, int row) {
        for (int i = 0; i < kDaysInRow; ++i) {
            const int day = row * kDaysInRow + i;
            const std::string cell = "item_" + std::to_string(i);
            cells.setShown(cell, day < count);
            if (day < count) showDay(cells.part(cell), days[size_t(day)], day + 1);
        }
    });
    // Without days there is no row to scroll to, and std::clamp must not get an upper bound below
    // its lower one.
    if (count == 0) return;
    // Today's row on top, the days to come below it.
    ListView* list = m_rows.list();
    // The clamp keeps the row inside the list when today() runs past the last gift. Day 12 has
    // index 11 and so stands in row 11 / 5 = 2, the third.
    Rect row = m_rows.row(std::clamp(today() - 1, 0, count - 1) / kDaysInRow).widget()->getBoundingBox();
    // Moves the content until the row's top meets the list's top: in a list 400 high, a row whose
    // top is at 900 needs the content at -500.
    list->setInnerPosition({0, list->getContentSize().height - row.top()});
}

// A cell is in one of four states: still to come, waiting for the sign-in, waiting for its VIP
// part, or taken. If today is 7 and not signed, days 1 to 6 are taken, 7 waits and 8 shows no
// mark.
void SignInWindow::showDay(const Form& cell, const SignDayGoods& day, int number) {
    const bool hasVipPart = day.m_nVipLevel > 0;
    const bool isToday = number == today();
    const bool waits = isToday && !hasSignedToday();
    const bool vipPartWaits =
        isToday && signIn().getSignState() == PB_SignRewardPanel::sign_reward_vip_not_received;
    const bool isTaken = number <= today() && !waits && !vipPartWaits;

    cell.setShown("Image_31", hasVipPart);
    cell.setText("BitmapLabel_32", formatText("v%d", day.m_nVipLevel));
    cell.setShown("Image_29", waits);
    cell.setShown("Image_28", vipPartWaits);
    cell.setShown("Image_30", isTaken);
    cell.setShown("mask", isTaken && !hasVipPart);
    cell.setShown("maskVip", isTaken && hasVipPart);

    WidgetItemIconEx* icon = showIcon(cell.find("Panel_18"), day.m_Goods);
    if (!waits && !vipPartWaits) return;
    // The icon gives up its own touches, so that a press on the open day belongs to the whole
    // cell.
    icon->setTouchEnabled(false);
    if (waits) CreateEffectBodyEx(kToday, icon);
    // The day is copied because the handler outlives the list in showDays(). The VIP level is
    // checked just when the VIP part alone is left; a day not signed yet opens for everybody.
    bindDay(cell.widget(), [this, day, vipPartWaits] {
        if (vipPartWaits && localPlayer().GetPlayerVIP() < day.m_nVipLevel)
            showVipNeeded(day.m_nVipLevel);
        else
            showToday(day);
    });
}

void SignInWindow::showGoal() {
    const bool canCollect = signIn().getHasContinueSignReward();
    const int days = signIn().getSignDays(), month = signIn().getMonth();
    // The one that he has reached waits for him, also when he has signed once more since.
    SignContinueGoal goal = canCollect ? SignInDataManager::GetReachedGoal(month, days) : SignContinueGoal();
    // Reached when no reward waits, or when no goal was found for the one that does. In the first
    // case the search starts from the next day, so that a goal already reached and collected is
    // not offered again.
    if (goal.m_vecGoods.empty())
        goal = SignInDataManager::GetGoodsVecAndGoalByContinue(month, canCollect ? days : days + 1, false);
    // Has to be noted before the next line fills the goal again, as the stamps, the count and the
    // button's surroundings depend on it.
    const bool isPassed = goal.m_vecGoods.empty();
    if (isPassed) goal = SignInDataManager::GetGoodsVecAndGoalByContinue(month, days, true);

    auto* gifts = find<ListView>("ListView_153");
    gifts->removeAllItems();
    for (const GoodsItem& gift : goal.m_vecGoods) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(gift);
        icon->setTouchEnabled(true);
        icon->setScale(0.85f);
        gifts->pushBackItem(icon);
        if (!isPassed) continue;
        auto* stamp = ImageView::create("SignInWindow_zi_yilingqu.png", TextureSource::Frame);
        stamp->setPosition(icon->getMiddle());
        icon->addChild(stamp, 10);
    }
    setShown("Label_8_0", true);
    // The count stops at the goal: 5 days towards 7 read 5/7, and 9 days read 7/7 rather than 9/7.
    setText("Label_8_0",
            formatText("%d/%d", isPassed ? goal.m_nDays : std::min(days, goal.m_nDays), goal.m_nDays));

    setShownIfThere("goalTaken", isPassed && !canCollect);
    setEnabled("Button_12", canCollect);
    // This runs again after each reward, so the old effect goes first; otherwise effects would
    // pile up on the button, or stay when nothing is left to collect.
    cleanEffectOnNode(find("Button_12"));
    if (canCollect) addEffectToNode(find("Button_12"), kGoalReached);
}

void SignInWindow::showToday(const SignDayGoods& day) {
    GuideSystem::m_pMySelf->Next();
    const bool hasVipPart = day.m_nVipLevel > 0;
    setShown("root", true);
    setShown("Panel_155", true);
    // In the middle of what holds its place, a little higher with the words for VIPs
    Widget* place = find("Panel_160");
    place->setPosition({-45, hasVipPart ? -34.0f : -45.0f});
    showIcon(place, day.m_Goods)->setPosition(place->getParent()->getMiddle() + place->getMiddle());
    setShown("Label_157", !hasVipPart);
    setShown("Label_157_0", hasVipPart);
    setText("Label_162", formatText("VIP %d ", day.m_nVipLevel));
    placeInRow({find("Label_162"), find("Label_162_0")});
}

void SignInWindow::showVipNeeded(int vipLevel) {
    setShown("root", true);
    setShown("Panel_167", true);
    setText("Label_171_0_1", formatText("VIP %d ", vipLevel));
    placeInRow({find("Label_171_0"), find("Label_171_0_1"), find("Label_171_0_1_2")});
}

void SignInWindow::closePopUps() {
    for (const char* name : {"root", "Panel_155", "Panel_167"})
        setShown(name, false);
}

// Serves the daily gift and the goal alike; the mode tells the server which is meant. The small
// windows close at once, without waiting for the reply.
void SignInWindow::collect(int mode) {
    GuideSystem::m_pMySelf->Next();
    CS22703 request;
    request.set_fetchsignrewardmode(PB_FetchSignRewardMode(mode));
    send(request);
    closePopUps();
}
