/*
 * Shows the board of targets that the server sends: a page for each day, tabs for the kinds of
 * targets, and a list of targets for the chosen tab. The board and the chosen day and tab live in
 * newServerTargets(), not in the window; an update reads them and draws pages, tabs, list and the
 * overall reward again. Clicks on a page or a reward only send requests, and the change event
 * brings the new picture. A small window inside this one shows what the number of finished targets
 * is worth, and offers that reward once the countdown has ended.
 */
#include "windows/shop/FresherRewardWindow.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "messages/NewServer.pb.h"
#include "state/FresherRewardDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/MissionTables.h"
#include "tables/WelfareTables.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/GotoLinks.h"
#include "ui/IconRows.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"

using namespace engine;
using Target = FresherBoardStruct::FresherAchieveDetail;
using Step = OpenServiceTargetRewardData;

namespace {

constexpr int kPages = 7;
constexpr float kBetweenTabs = 15;
constexpr float kOpenSeconds = 0.12f, kCloseSeconds = 0.28f;
enum Effects { kCanTake = 1169, kAllTargets = 1199 };
enum TextId { kAmountUnit = 159, kTargets = 366, kTimeLeft = 367, kOpensLater = 368 };

const Color3B kChosenPage(119, 56, 0), kOtherPage(201, 210, 244);
const Color3B kChosenTab(218, 226, 255), kOtherTab(131, 149, 216);
const Color3B kReached(248, 233, 108), kOpen(81, 237, 255);

const FresherBoardStruct& board() {
    return newServerTargets().getBoard();
}

std::string pageButton(int page) {
    return numbered("mainWindow/pageBtnLayer/pageBtn_", page);
}

// By position in the table, from 0, not by the day's own number. Null when the table has fewer
// rows than there are pages.
const OpenServiceDaysData* dayAt(int page) {
    return TDataManager<OpenServiceDaysData>::m_pMySelf->GetDataByPos(unsigned(page));
}

// What the number of finished targets is worth.
struct Steps {
    const Step* reached = nullptr;  // the last one
    const Step* next = nullptr;     // or the last of all
};
// Relies on the table being sorted by m_nId, which is the number of targets a step needs. With
// steps at 10, 20 and 30 and 25 finished, `reached` is 20 and `next` is 30; with 30 finished both
// are 30; with 5 `reached` stays null. An empty table leaves both null.
Steps stepsReached() {
    const auto& table = *TDataManager<Step>::m_pMySelf;
    Steps steps;
    for (unsigned i = 0; i < table.GetDataNumber(); ++i) {
        steps.next = table.GetDataByPos(i);
        if (board().m_nFinishedTargets < steps.next->m_nId) break;
        steps.reached = steps.next;
    }
    return steps;
}

// Only the first reward of a step counts. A missing step or one without rewards reads as 0, so
// callers may pass null.
std::string amountText(const Step* step) {
    const bool isThere = step && !step->m_vecReward.empty();
    return std::to_string(isThere ? step->m_vecReward[0].m_llAmount : 0) + langText(kAmountUnit);
}

// Each has a copy of the list's item. They stand in what holds the list.
void showRewards(const Form& row, const std::vector<GoodsItem>& rewards) {
    auto* list = row.find<ListView>("itemTemplate/rewardListView");
    // The Ref keeps the item alive when the list is emptied on the next line. Since the list has
    // no item afterwards, a second call for the same row would add nothing.
    const Ref<Widget> model(list->getItem(0));
    list->removeAllItems();
    // The first place stands at a fixed offset from the middle of the parent, the others to its
    // right with a tenth of a width between them: at a width of 100 they are 110 apart.
    Vec2 position = list->getParent()->getMiddle() - Vec2(318, 53);
    for (size_t i = 0; model && i < rewards.size(); ++i) {
        Widget* place = model->clone();
        place->setPosition(position);
        position.x += place->getContentSize().width * 1.1f;
        list->getParent()->addChild(place);
        fillPlace(showIcon(place, rewards[i]));
    }
}

// Needs three things at once: the countdown is over, the reward hasn't been taken, and at least
// the first step is reached. The tips and the button both ask here, so they agree.
bool canTakeAll() {
    return !board().m_End.isRunning() && !board().m_bAllRewardTaken && stepsReached().reached;
}

}  // namespace

FresherRewardWindow::FresherRewardWindow() : IWindow("FresherRewardWindow") {
    handle({
        {EventId::kShowNewServerTargets, Opens,
         [this] {
             showLocks();
             updateInfo();
         }},
        {EventId::kNewServerTargetsChanged, WhileOpen, [this] { updateInfo(); }},
        {EventId::kNewServerAllTargetsRewarded, WhileOpen, [this] { showAllGoalTip(); }},
        {EventId::kCloseFresherReward, WhileOpen, [this] { Destroy(); }},
        {EventId::kSaveDayMissions, WhileOpen, [this] { saveForReturn(LinkToSystem::kDayMissions); }},
        {EventId::kSaveForReturn, WhileOpen, [this] { saveForReturn(LinkToSystem::kLinkWindow); }},
        {EventId::kCloseDayMissions, WhileOpen, [this] { giveWay(); }},
        {EventId::kCloseLinkWindow, WhileOpen, [this] { giveWay(); }},
        // Links to gold and energy open boxes.
        {EventId::kShowBuyGold, WhileOpen, [this] { giveWay(); }},
        {EventId::kShowAlert, WhileOpen,
         [this](const Params& params) {
             // An alert carries a window's name as its text 1. Only one that names this window
             // makes it give way; others open over it.
             if (params.text(1) == GetWindowName()) giveWay();
         }},
    });
}

// The lobby opens it again: what the player does elsewhere may reach a target.
void FresherRewardWindow::saveForReturn(int slot) {
    // Tied to the lobby's event, so the jump is remembered under the slot of the window that is
    // about to open. giveWay() follows when that window closes.
    LinkToSystem::m_pMySelf->beginJump(slot, GetWindowName(), EventId::kShowLobby);
}

void FresherRewardWindow::giveWay() {
    // Set before Destroy(), and only on this way out: the exit button closes the window without
    // it.
    newServerTargets().setReOpend(true);
    Destroy();
}

void FresherRewardWindow::onLoad() {
    m_tab = find("mainWindow/tabLayer/tabTemplate");
    m_tabs = Widget::create();
    // Before the template is taken out, as it has no parent afterwards. The copies get a holder of
    // their own, so updateTabInfo() can remove them all without touching the rest of the layer.
    m_tab->getParent()->addChild(m_tabs);
    // m_tab holds a reference, so the template outlives its removal and can be cloned at each
    // update. False keeps its actions and callbacks from being cleaned up.
    m_tab->removeFromParent(false);
    m_targets = TemplateList(*this, "mainWindow/listView");
    bindClick("mainWindow/tittleLayer/exit", [] {
        returnThroughLink();
        PushEvent(EventId::kCloseFresherReward);
    });
    for (int page = 0; page < kPages; ++page) {
        const Form button = part(pageButton(page));
        button.find("mainWindow/pageBtnLayer/label")->setLocalZ(1);
        // Above the label, which it may cover.
        button.find("mainWindow/pageBtnLayer/lock")->setLocalZ(2);
        button.widget()->setVisible(dayAt(page) != nullptr);
        // A page without a day is hidden and gets no click handler. OnPageClick() counts on this
        // when it uses dayAt(page) without a check.
        if (!dayAt(page)) continue;
        button.setText("mainWindow/pageBtnLayer/label", dayAt(page)->m_strName);
        button.bindClick(pageButton(page), [this, page] { OnPageClick(page); });
    }

    // Type 1 gets the one picture and any other type the other, so exactly one is shown. Both are
    // bound and get the effect all the same.
    const bool isMale = localPlayer().GetPlayerType() == 1;
    setShown("mainWindow/allGoalForMale", isMale);
    setShown("mainWindow/allGoalForFemale", !isMale);
    for (const char* name : {"mainWindow/allGoalForMale", "mainWindow/allGoalForFemale"}) {
        bindClick(name, [this] { OnAllGoalClick(); });
        CreateEffectBodyEx(kAllTargets, find(name));
    }
    for (const char* name : {"allGoalWindow", "allGoalWindow/exit"})
        bindClick(name, [this] { OnAllGoalExitClick(); });
    bindClick("allGoalWindow/get", [] { send(CS23707()); });
    Widget* popUp = find("allGoalWindow");
    // Anchored at its middle and put at the middle of the screen, whatever its parent's place: for
    // a visible size of 1280 by 720 the point 640, 360 is turned into the parent's coordinates.
    popUp->setAnchorPoint({0.5f, 0.5f});
    const Size screen = Director::get().getVisibleSize();
    popUp->setPosition(popUp->getParent()->toLocal({screen.width / 2, screen.height / 2}));
}

void FresherRewardWindow::onClose() {
    // Lets go of the template, which no parent owns any more.
    m_tab = nullptr;
    PushEvent(EventId::kAskForReminders);
}

// The days

void FresherRewardWindow::updateInfo() {
    countDown(
        "left", board().m_End,
        [this](int seconds) {
            setShown("mainWindow/tittleLayer/countDown", seconds > 0);
            setShown("mainWindow/tittleLayer/over", seconds == 0);
            // Whole days, rounded down: 200000 seconds give 2, and less than a day gives 0.
            setText("mainWindow/tittleLayer/countDown/Label", seconds / 86400);
            setText("mainWindow/tittleLayer/countDown/time", clockText(seconds));
            setText("allGoalWindow/time", langText(kTimeLeft, seconds / 86400, clockText(seconds)));
        },
        [this] { showAllGoalTip(); });
    updatePageInfo();
    // Must come before updateAchieveInfo(): it brings the chosen tab into the range of the new
    // board, and the list is filled from that tab.
    updateTabInfo();
    updateAchieveInfo();
    showAllGoalTip();
}

void FresherRewardWindow::updatePageInfo() {
    for (int page = 0; page < kPages; ++page) {
        const Form button = part(pageButton(page));
        const bool isChosen = page == newServerTargets().m_nSelectedDay;
        button.setShown("mainWindow/pageBtnLayer/tishi", newServerTargets().isHasTipsByDays(page));
        // The chosen page can't be clicked, so it isn't asked for again.
        button.setEnabled(pageButton(page), !isChosen);
        button.setTextColor("mainWindow/pageBtnLayer/label", isChosen ? kChosenPage : kOtherPage);
    }
}

// Only the board says which day it is: answers about a day name that one.
void FresherRewardWindow::showLocks() {
    for (int page = 0; page < kPages; ++page)
        part(pageButton(page))
            .setShown("mainWindow/pageBtnLayer/lock", newServerTargets().IsOpenOfTheDay(page));
}

void FresherRewardWindow::OnPageClick(int page) {
    const int day = dayAt(page)->m_nId;
    // The lock on the button is the only record of which pages are closed; showLocks() sets it
    // when the window opens.
    const bool isLocked = part(pageButton(page)).find("mainWindow/pageBtnLayer/lock")->isVisible();
    if (isLocked) return WidgetTip::ShowTip(langText(kOpensLater, day));
    const int dayBefore = newServerTargets().m_nSelectedDay;
    const int tabBefore = newServerTargets().m_nSelectedTab;
    // The choice changes at once, because the answer leads to updateInfo(), which draws whatever
    // day is chosen by then. Nothing is drawn here. The tab goes back to the first, as another day
    // may have other tabs.
    newServerTargets().m_nSelectedDay = page;
    newServerTargets().m_nSelectedTab = 0;
    CS23703 request;
    request.set_openservicedays(day);
    send(request);
    // Puts the former day and tab back. It holds two plain numbers and not `this`, so it doesn't
    // depend on the window.
    waitForReply([dayBefore, tabBefore] {  // the page stays
        newServerTargets().m_nSelectedDay = dayBefore;
        newServerTargets().m_nSelectedTab = tabBefore;
    });
}

void FresherRewardWindow::updateTabInfo() {
    const std::vector<FresherBoardStruct::Tab>& tabs = board().m_vecTab;
    // A new board may have fewer tabs: with three, a choice of 5 becomes 2. The inner max keeps
    // the upper bound at 0 when there are none, since clamp must not get an upper bound below the
    // lower one.
    newServerTargets().m_nSelectedTab =
        std::clamp(newServerTargets().m_nSelectedTab, 0, std::max(int(tabs.size()) - 1, 0));
    m_tabs->removeAllChildren();
    for (int i = 0; i < int(tabs.size()); ++i) {
        Form tab(m_tab->clone());
        // Counted from the template, which keeps its position though it is no longer on the stage.
        // With a width of 120 the tabs stand 0, 135 and 270 to its right.
        tab.widget()->setPositionX(m_tab->getPositionX() +
                                   float(i) * (m_tab->getContentSize().width + kBetweenTabs));
        tab.widget()->setVisible(true);
        m_tabs->addChild(tab.widget());
        const auto* type = TDataManager<AchievementTypeData>::m_pMySelf->GetDataByID(tabs[size_t(i)].m_nType);
        const bool isChosen = i == newServerTargets().m_nSelectedTab;
        // A kind that the table doesn't know still gets its tab, with an empty name, so tab
        // numbers keep matching the board.
        tab.setText("tabName", type ? type->m_strName : "");
        tab.setTextColor("tabName", isChosen ? kChosenTab : kOtherTab);
        tab.setShown("tabTishi", newServerTargets().isHasTipsByTabs(i));
        tab.bindClick("mainWindow/tabLayer/tabTemplate", [this, i] {
            newServerTargets().m_nSelectedTab = i;
            updateTabInfo();
            updateAchieveInfo();
        });
        ::setEnabled(tab.widget(), !isChosen);
    }
}

// The targets

void FresherRewardWindow::updateAchieveInfo() {
    const size_t tab = size_t(newServerTargets().m_nSelectedTab);
    // Without a tab the count is 0 and no row is made. That is why insertIntoAchieveList() may
    // index the board without checks.
    const int count = tab < board().m_vecTab.size() ? int(board().m_vecTab[tab].m_vecDetail.size()) : 0;
    m_targets.fill(count, [this](const Form& row, int i) { insertIntoAchieveList(row, i); });
    m_targets.list()->jumpToTop();
}

void FresherRewardWindow::insertIntoAchieveList(const Form& row, int index) {
    const Target& target =
        board().m_vecTab[size_t(newServerTargets().m_nSelectedTab)].m_vecDetail[size_t(index)];
    // Three cases come out of one state. Disabled: not reached, so the link button shows. Enabled:
    // reached, and the reward can be taken. Anything else: reached, and the take button shows but
    // can't be pressed.
    const bool isReached = target.m_nRewardState != PB_AchieveDetail::achieve_reward_disable;
    const bool canTake = target.m_nRewardState == PB_AchieveDetail::achieve_reward_enable;
    // A target missing from the table skips name and rewards but keeps its buttons and progress,
    // which come from the board.
    if (const auto* data =
            TDataManager<OpenServiceAchieveData>::m_pMySelf->GetDataByID(target.m_nAchieveId)) {
        row.setFittingText("itemTemplate/name", data->m_strName);
        showRewards(row, data->m_vecReward);
    }
    row.setShown("itemTemplate/finishBg", isReached);
    row.setShown("itemTemplate/normalBg", !isReached);
    for (const char* text : {"itemTemplate/name", "itemTemplate/processValue"})
        row.setTextColor(text, isReached ? kReached : kOpen);
    row.setShown("itemTemplate/processValue", target.m_bShowsProgress && board().m_End.isRunning());
    // Capped at the goal: 7 of 5 is written as 5/5.
    row.setText("itemTemplate/processValue",
                formatText("%d/%d", std::min(target.m_nProcess, target.m_nTarget), target.m_nTarget));

    // The number is copied, as `target` refers into a board that may be replaced before the click.
    row.bindClick("itemTemplate/btnGet", [id = target.m_nAchieveId] {
        CS23705 request;
        request.set_achieveid(id);
        send(request);
    });
    row.setShown("itemTemplate/btnGet", isReached);
    row.setEnabled("itemTemplate/btnGet", canTake);
    if (canTake) CreateEffectBodyEx(kCanTake, row.find("itemTemplate/btnGet"));
    row.bindClick("itemTemplate/btnLeaveFor", [this, type = target.m_nType] { OnLeaveForClick(type); });
    row.setShown("itemTemplate/btnLeaveFor", !isReached);
    // A target that leads nowhere keeps its button, but it can't be pressed.
    row.setEnabled("itemTemplate/btnLeaveFor", !target.m_bNoLink);
}

void FresherRewardWindow::OnLeaveForClick(int achieveType) {
    // A kind that isn't in the table leads nowhere, and the click does nothing.
    if (const auto* type = TDataManager<AchievementTypeData>::m_pMySelf->GetDataByID(achieveType))
        followLink(type->m_nLinkId, kFromFresherReward);
}

// The reward for all targets

void FresherRewardWindow::showAllGoalTip() {
    // Called with every update, when the countdown ends and when the reward is given, so these
    // marks follow the board even while the small window is hidden.
    for (const char* name : {"mainWindow/allGoalForMale", "mainWindow/allGoalForFemale"})
        part(name).setShown("goalTip", canTakeAll());
    setShownIfThere("allGoalWindow/taken", board().m_bAllRewardTaken);
    setEnabled("allGoalWindow/get", canTakeAll());
}

void FresherRewardWindow::OnAllGoalClick() {
    // The small window is filled only here, when it opens; an update meanwhile changes its time,
    // button and mark, but not the amounts or the bar.
    const Steps steps = stepsReached();
    constexpr float kGap = 14;
    // Never negative, and the bar below avoids dividing by 0. With 30 of 120 finished it stands at
    // 25 percent.
    const int total = std::max(board().m_nTotalTargets, 0);
    part("allGoalWindow/current").setText("contentValue", amountText(steps.reached));
    setText("allGoalWindow/goal", langText(kTargets, steps.next ? steps.next->m_nId : 0));
    part("allGoalWindow/goal").setText("contentValue", amountText(steps.next));
    placeBehind(find("allGoalWindow/goal"), part("allGoalWindow/goal").find("contentValue"), kGap);
    setText("allGoalWindow/progress/value", formatText("%d/%d", board().m_nFinishedTargets, total));
    setPercent("allGoalWindow/progress/loadingBar",
               total > 0 ? 100.0f * float(board().m_nFinishedTargets) / float(total) : 0);

    const auto& table = *TDataManager<Step>::m_pMySelf;
    // The large icon is the first reward of the last step, the most there is to reach, and not
    // that of the next one.
    const Step* last = table.GetDataNumber() > 0 ? table.GetDataByPos(table.GetDataNumber() - 1) : nullptr;
    if (last && !last->m_vecReward.empty())
        fillPlace(showIcon(find("allGoalWindow/HeroIcon"), last->m_vecReward[0], {WidgetItemIconEx::Medium}));
    setShown("allGoalWindow", true);
    find("allGoalWindow")->setTouchEnabled(true);
    Widget* root = find("allGoalRoot");
    // A closing that still runs would go on shrinking the window and hide it at its end.
    root->stopAllActions();
    root->setScale(0);
    root->runAction(scaleTo(kOpenSeconds, 1));
}

void FresherRewardWindow::OnAllGoalExitClick() {
    // Touches on the window go off at once, but it is hidden only at the end of the sequence, so
    // that the shrinking can be seen. OnAllGoalClick() turns them on again.
    find("allGoalWindow")->setTouchEnabled(false);
    find("allGoalRoot")->runAction(sequence({easeBackIn(scaleTo(kCloseSeconds, 0)), call([this] {
                                                 setShown("allGoalWindow", false);
                                             })}));
}
