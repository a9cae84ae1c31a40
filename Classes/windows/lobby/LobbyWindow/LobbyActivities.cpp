/*
 * Sets up, places and refreshes the lobby's strip of activity buttons. load has to run first: it
 * walks kActivities, tags the widgets and fills m_buttons, which arrange matches by tag against
 * the layout table. remind takes visibility and red dots from the player's data, and tick follows
 * the countdowns and the race. Whenever one of them may have changed what is visible, arrange runs
 * afterwards to close the gaps. The button for the hour of the day stands outside that list and is
 * handled by showOpeningHour and openWhatHasOpened.
 */
#include "windows/lobby/LobbyWindow/LobbyActivities.h"

#include "engine/Actions.h"
#include "messages/NewServer.pb.h"
#include "state/ActivityOpenTimeDataManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/FresherRewardDataManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroSuiteManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/PayListDataManager.h"
#include "state/Places.h"
#include "state/RankingDataManager.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/ShopEvents.h"
#include "tables/ScreenTables.h"
#include "tables/WelfareTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/IWindow.h"
#include "ui/Purse.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LobbyWindow/LobbyScene.h"

using namespace engine;
using UtilityHelpFunction::isFunctionOpen;

namespace {

enum Effects {
    kWelfare = 1171,
    kWelfareWaits = 1172,
    kRecharge = 1237,  // shines on the button's own picture
    kSuite = 1251,
    kSuiteNewHero = 1263,
    kPaw = 1273
};
enum TextId { kToGo = 373, kStillToCollect = 527 };

// What the buttons do

// Missions and achievements share a window.
void openMissions() {
    constexpr int kToDo = 48;
    // This first check tells the player when nothing is open yet. After it missions win over
    // achievements, which open the shared window at tab 1. The tip at the end is for the case that
    // the entry is open but neither of the two is.
    if (!isOpenOrTell(kToDo)) return;
    if (isFunctionOpen(FunctionId::DailyMissions)) return enter(Place::Missions);
    if (isFunctionOpen(FunctionId::Achievements)) return IWindow::PushEvent(EventId::kShowMissionTabs, 1);
    WidgetTip::ShowTip(TDataManager<FunctionOpenData>::m_pMySelf->GetDataByID(kToDo)->m_strLockTip);
}

void openTargets() {
    // The stored day and the requested one are both set to the first, so the selection matches the
    // answer.
    newServerTargets().m_nSelectedDay = 0;
    LobbyActivities::askForTargets(0);
}

void openSignIn() {
    if (!isOpenOrTell(Place::SignIn)) return;
    // The tutorial moves on only after the lock check, so a tap on a closed place does not advance
    // it.
    GuideSystem::m_pMySelf->Next();
    enter(Place::SignIn);
}

void openFirstRecharge() {
    IWindow::PushEvent(EventId::kFirstRechargeChanged);
}

// Makes a plain function out of a place, since the table holds bare function pointers that can
// capture nothing.
template <Place place>
void go() {
    enterIfOpen(place);
}

// With their tags in the table of places. An effect stands for the button where there is one.
struct Activity {
    const char* name;
    int tag;
    // 0 keeps the button's own picture, as load then adds no effect.
    int effect;
    void (*tapped)();
    bool (*isShown)();
};
bool always() {
    return true;
}
// Its address is a mark too: remind compares isShown with it and leaves such buttons to its own
// rules, instead of hiding them again.
bool later() {  // what the server says decides
    return false;
}
template <Place place>
bool whenOpen() {
    return isOpen(place);
}
// The order here does not decide where a button stands; arrange goes by the tag. Tags must be
// unique, because it takes the first button that matches.
const Activity kActivities[] = {
    {"lobby/daymission", 2, 0, openMissions,
     [] { return isFunctionOpen(FunctionId::DailyMissions) || isFunctionOpen(FunctionId::Achievements); }},
    {"lobby/welfare", 4, kWelfare, go<Place::Welfare>, whenOpen<Place::Welfare>},
    {"lobby/loginReward", 5, 1261, go<Place::LoginRewards>, whenOpen<Place::LoginRewards>},
    {"lobby/fresher", 10, 1197, openTargets, always},
    {"lobby/marketActivity", 6, 1233, go<Place::MarketActivity>, always},
    {"lobby/achievement", 3, 0, [] {}, later},
    {"lobby/signin", 1, 0, openSignIn, whenOpen<Place::SignIn>},
    {"lobby/recharge", 7, kRecharge, askForRecharge, always},
    {"lobby/firstrecharge", 8, 1238, openFirstRecharge, later},
    {"lobby/vip4gift", 14, 3085, [] { enterVipGifts(4); }, later},
    {"lobby/vip6gift", 15, 3086, [] { enterVipGifts(6); }, later},
    {"lobby/diamondcat", 12, 1240, go<Place::DiamondCat>, always},
    {"lobby/limitLottery", 13, 3079, go<Place::LimitedLottery>, always},
    {"lobby/RankActivity", 11, 1245, go<Place::RankActivity>, [] { return rankings().isBtShow(); }},
    {"lobby/herosuite", 9, kSuite, go<Place::HeroSuites>, always},
    {"lobby/rechargereturn", 16, 3093, go<Place::RechargeReturn>, always},
};

const std::pair<const char*, RedDot> kDots[] = {
    {"lobby/daymiss/tishi", RedDot::Missions},
    {"lobby/welfare/tishi", RedDot::Welfare},
    {"lobby/loginReward/tishi", RedDot::LoginRewards},
    {"lobby/fresher/tishi", RedDot::Targets},
    {"lobby/marketActivity/tishi", RedDot::MarketActivity},
    {"lobby/firstrecharge/tishi", RedDot::FirstRecharge},
    {"lobby/diamondcat/tishi", RedDot::DiamondCat},
    {"lobby/limitLottery/tishi", RedDot::LimitedLottery},
    {"lobby/herosuite/tishi", RedDot::HeroSuites},
    {"lobby/rechargereturn/tishi", RedDot::RechargeReturn},
};

// An offer that shows for seven days after the player has first seen it.
bool isVipGiftOffered(int vipLevel) {
    constexpr long long kSevenDays = 7 * 24 * 3600;
    // Asking has a side effect: the first call for a player and level stores the present time and
    // so starts the seven days. Call it only when the offer is really due, as showVipGifts does
    // for level 6 once level 4 is bought.
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    const auto kind = VariableSystem::ConfigType::Account;
    const std::string player = localPlayer().GetPlayerId_String();
    const std::string key = "VIP" + std::to_string(vipLevel) + "GiftShowTime";
    // first begins as now, so an offer without a stored time has an age of 0 and shows. It ends
    // when the age reaches 604800 seconds.
    long long now = TimeSystem::GetCurrentSecond(), first = now;
    if (!settings.GetVariable(kind, player.c_str(), key.c_str(), first))
        settings.SetVariable(kind, player.c_str(), key.c_str(), now);
    return now - first < kSevenDays;
}

}  // namespace

void LobbyActivities::askForTargets(int day) {
    // day is a position counted from 0, while the request carries the id of the row there. A
    // negative day is caught before the cast would turn it into a huge position, and without a row
    // nothing is sent.
    const OpenServiceDaysData* row =
        day < 0 ? nullptr : TDataManager<OpenServiceDaysData>::m_pMySelf->GetDataByPos(unsigned(day));
    if (!row) return;
    CS23701 request;
    request.set_day(row->m_nId);
    send(request);
}

void LobbyActivities::load(Widget* root) {
    setRoot(root);
    find("Image_FunctionWillOpenIconBg")->setTag(-1);  // the layout's own tag may be an activity's number
    for (const Activity& activity : kActivities) {
        Widget* button = find(activity.name);
        button->setTag(activity.tag);
        button->setVisible(activity.isShown());
        m_buttons.push_back({button, activity.tag});
        bindClick(activity.name, activity.tapped);
        if (activity.effect) showEffect(activity.name, activity.effect);
    }
    for (const char* name :
         {"lobby/RankActivity/tishi", "lobby/achievement/tishi", "Image_FunctionWillOpenIconBg"})
        setShown(name, false);
    find("lobby/rechargereturn/time")->setLocalZ(1);  // in front of the effect that stands for its button
    bindClick("Image_FunctionWillOpenIconBg", [this] { openWhatHasOpened(); });
    // Comes after the loop, because hidden buttons are left out of the layout.
    arrange();
}

void LobbyActivities::showEffect(const std::string& button, int effectId) const {
    Widget* widget = find(button);
    // The picture is made transparent, not hidden, as hiding the widget would hide the effect on
    // it too.
    if (effectId != kRecharge) widget->setOpacity(0);
    auto [root, effect] = addEffectToNode(widget, effectId, effectId != kRecharge);
    if (root) root->setUserData(effectId);
}

// Fills the places of the table row by row, so that hidden buttons leave no gap. A place without a height of
// its own lies to the left of the one before it.
void LobbyActivities::arrange() {
    constexpr int kRows = 3;
    constexpr float kTop = 422;  // the table counts from the bottom of the screen, the strip from here
    const auto& table = *TDataManager<MainbuttonLayoutData>::m_pMySelf;
    std::vector<std::vector<const MainbuttonLayoutData*>> rows;
    for (unsigned i = 0; i < table.GetDataNumber(); i++) {
        const MainbuttonLayoutData* place = table.GetDataByPos(i);
        // Relies on a table sorted by row and numbered from 1. For the rows 1, 1, 2 the first
        // entry opens a row, the second joins it, and the third differs from the count of 1 and
        // opens the next.
        if (rows.empty() || place->m_nRow != int(rows.size())) rows.emplace_back();
        rows.back().push_back(place);
    }
    for (size_t r = 0; r < rows.size() && r < kRows; r++) {
        float x = 0, previousWidth = 0;
        size_t placed = 0;
        // Two entries are in play: wanted gives the tag and width, and rows[r][placed] gives the
        // position. If the second of three buttons is hidden, the third takes the second position
        // but keeps its own width.
        for (const MainbuttonLayoutData* wanted : rows[r]) {
            auto button = std::find_if(m_buttons.begin(), m_buttons.end(),
                                       [&](const Button& each) { return each.tag == wanted->m_nTag; });
            if (button == m_buttons.end() || !button->widget->isVisible()) continue;
            Vec2 position = rows[r][placed]->m_Position;
            float width = float(wanted->m_nWidth);
            // Half of both widths makes the edges touch: after a button at 600 that is 100 wide,
            // one of 80 goes to 600 - 90 = 510, and both edges meet at 550. The height comes from
            // the first place of the row.
            if (position.y == -1) position = {x - (previousWidth + width) / 2, rows[r][0]->m_Position.y};
            x = position.x;
            previousWidth = width;
            button->widget->setPosition(position.x, position.y - kTop);
            placed++;
        }
    }
}

void LobbyActivities::remind() {
    const HeartUpdateTag& flags = localPlayer().getHeartUpdateTag();
    // These general rules run first, because the flags below overrule some of them; lobby/fresher,
    // for one, passes as always shown here.
    for (const Activity& activity : kActivities)
        if (activity.isShown != later) setShown(activity.name, activity.isShown());
    for (auto [widget, dot] : kDots)
        setDot(widget, dot);
    showEffect("lobby/welfare", isDue(RedDot::Welfare) ? kWelfareWaits : kWelfare);
    // If the place is closed, the loop above has already hidden the button.
    if (isOpen(Place::LoginRewards)) setShown("lobby/loginReward", flags.openServerGiftIcon);
    // 1 there is something to take, 0 there is not; anything else: they are over.
    setShown("lobby/fresher", flags.fresherReward == 0 || flags.fresherReward == 1);

    enum FirstRecharge { kNotYet, kCanTake, kTaken };
    const int first = payList().GetFirstRechargeStatus();
    setShown("lobby/firstrecharge", first == kNotYet || first == kCanTake);
    // Both are hidden first because showVipGifts sets at most one of them and leaves the other
    // alone.
    setShown("lobby/vip4gift", false);
    setShown("lobby/vip6gift", false);
    if (first == kTaken) showVipGifts();

    setShown("lobby/diamondcat", flags.specialActivity1);
    setShown("lobby/limitLottery", flags.drawScoreActOpen);
    setShown("lobby/herosuite", flags.specialActivity3);
    showEffect("lobby/herosuite", suites().IsHaveCacheHero() ? kSuiteNewHero : kSuite);
    setShown("lobby/rechargereturn", diamondCat().m_bHasRechargeReturnIcon);
    // Last, when the visibility of the whole strip is settled.
    arrange();
}

// The second one is only offered to who has bought the first.
void LobbyActivities::showVipGifts() const {
    if (!payList().IsVipGiftBought(4))
        setShown("lobby/vip4gift", isVipGiftOffered(4));
    else if (!payList().IsVipGiftBought(6))
        setShown("lobby/vip6gift", isVipGiftOffered(6));
}

// Every frame

void LobbyActivities::tick() {
    tickRechargeReturn();
    showOpeningHour();
    Widget* race = find("lobby/RankActivity");
    // Compared first, so that the strip is laid out again only on a change and not in every frame.
    if (race->isVisible() != rankings().isBtShow()) {
        race->setVisible(!race->isVisible());
        arrange();
    }
    // Counts calls, not time: at 60 frames a second every 360th call adds a paw. It removes itself
    // after 5 seconds, before the next one is due.
    if (++m_catFrame % (6 * TimeSystem::GetFPS()) != 0) return;
    if (Node* paw = CreateEffectNode(kPaw, 0, find("lobby/diamondcat")))
        paw->runAction(sequence({delay(5), removeSelf()}));
}

void LobbyActivities::tickRechargeReturn() {
    const DiamondCatDataManager& returned = diamondCat();
    if (!returned.m_bHasRechargeReturnIcon) return;
    // Three stages follow each other: the countdown runs, then a text stays while something is
    // left to collect, then the button goes. The last step checks visibility so that arrange runs
    // once. remind goes by the icon flag alone and may show the button again, until the next tick
    // hides it.
    if (returned.m_RechargeReturnIconEnd.isRunning()) {
        const auto left = utility::time::convertDayTime(int(returned.m_RechargeReturnIconEnd.seconds()));
        setText("lobby/rechargereturn/time",
                formatText("%02d:%02d:%02d", left.hours, left.minutes, left.seconds));
        setTextColor("lobby/rechargereturn/time", {255, 255, 255});
    } else if (returned.m_bHasRechargeReturnTip) {
        setText("lobby/rechargereturn/time", langText(kStillToCollect));
        setTextColor("lobby/rechargereturn/time", {47, 255, 57});
    } else if (Widget* button = find("lobby/rechargereturn"); button->isVisible()) {
        button->setVisible(false);
        arrange();
    }
}

// What opens at an hour of the day

void LobbyActivities::showOpeningHour() const {
    const ActivityOpenTime* activity = openingHours().getCurrentActivityOpenTimeData();
    const FunctionOpenTimeData* row =
        activity ? TDataManager<FunctionOpenTimeData>::m_pMySelf->GetDataByID(activity->m_nId) : nullptr;
    const bool isOpen = activity && activity->m_eState == ActivityOpenTime::Open;
    // A row exists only if there is an activity, so testing row first also guards the access to
    // its state. An activity without a row stays hidden even when it is open.
    const bool isShown = row && (isOpen || activity->m_eState == ActivityOpenTime::Announced);
    setShown("Image_FunctionWillOpenIconBg", isShown);
    if (!isShown) return;
    Widget* button = find("Image_FunctionWillOpenIconBg");
    // The tag remembers whose icon is loaded, so the picture is set only when the activity
    // changes. The -1 from load makes the first one count as a change.
    if (button->getTag() != activity->m_nId) setImage("Image_FunctionWillOpenIcon", row->m_strIcon);
    button->setTag(activity->m_nId);
    setText("Label_FunctionWillOpenTime",
            isOpen
                ? row->m_strOpenText
                : utility::time::to_format_time(int(activity->m_llRemaining), "hh:mm:ss") + langText(kToGo));
}

void LobbyActivities::openWhatHasOpened() {
    ActivityOpenTime* activity = openingHours().getCurrentActivityOpenTimeData();
    if (!activity || activity->m_eState != ActivityOpenTime::Open) return;
    // Changes the shared record before anything is entered. The state is then neither open nor
    // announced, so showOpeningHour hides the button on the next tick and a second tap does
    // nothing. An id without a case below is merely dismissed.
    activity->m_eState = ActivityOpenTime::Dismissed;
    switch (activity->m_nId) {
        case ActivityId::Shop:
        case ActivityId::SecondShop:
            enter(Place::LimitedShop);
            break;
        case ActivityId::WorldBoss:
            enterIfOpen(Place::WorldBoss);
            break;
        case ActivityId::TeamBossMonsters:
        case ActivityId::TeamBoss:
            LobbyScene::openTeamBoss();
            break;
        case ActivityId::LeagueSignUp:
        case ActivityId::LeagueMatch:
            enterIfOpen(Place::HeroLeague);
            break;
    }
    arrange();
}
