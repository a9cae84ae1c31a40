#include "PBGameMessage_1.pb.h"
#include "engine/Clock.h"
#include "engine/Layout.h"
#include "engine/Log.h"
#include "state/ActivityOpenTimeDataManager.h"
#include "state/FresherRewardDataManager.h"
#include "state/FunctionOpen.h"
#include "state/FunctionProphecy.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RankingDataManager.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/DeviceGrade.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/RoleTable.h"
#include "tables/ScreenTables.h"
#include "tables/WelfareTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Places.h"
#include "ui/Purse.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LobbyWindow/LobbyWindow.h"

using namespace engine;
using UtilityHelpClass::FunctionProphecy;
using UtilityHelpFunction::isFunctionOpen;

namespace {

constexpr int kEnoughEnergy = 168;
constexpr int kTensOfThousands = 251;
constexpr int kToGo = 373;
constexpr float kFunctionSeconds = 4;
constexpr float kHintAfter = 5;
constexpr int kHintLevel = 40;  // nobody needs it from here on
constexpr int kHintTag = 1010302;

const FunctionOpenData* function(int id) {
    return TDataManager<FunctionOpenData>::m_pMySelf->GetDataByID(id);
}

void next() {
    GuideSystem::m_pMySelf->Next();
}

template <int event, bool isGuided = true>
void open() {
    IWindow::PushEvent(event);
    if (isGuided) next();
}

template <Place place>
void go() {
    enter(place);
}

void openJourney() {
    SetActiveProcedure(Procedure::Journey);
    log("android log:OnJourneyClick %s: %d", "OnJourneyClick",
        GuideSystem::m_pMySelf->GetCurrentGuidingStep());
    next();
}

void buyEnergy() {
    if (localPlayer().GetPlayerEnergy() < localPlayer().getPbLogicParam().maxbuyenergy())
        IWindow::PushEvent(EventId::kShowAlert, 2, "LobbyWindow");
    else
        WidgetTip::ShowTip(kEnoughEnergy);
}

// Missions and achievements share a window.
void openMissions() {
    constexpr int kToDo = 48;
    if (!isOpenOrTell(kToDo)) return;
    if (!isFunctionOpen(FunctionId::DailyMissions) && !isFunctionOpen(FunctionId::Achievements))
        return WidgetTip::ShowTip(function(kToDo)->m_strLockTip);
    if (!isFunctionOpen(FunctionId::DailyMissions)) return IWindow::PushEvent(EventId::kShowMissionTabs, 1);
    enter(Place::Missions);
}

void openWelfare() {
    if (isOpenOrTell(FunctionId::Welfare)) IWindow::PushEvent(EventId::kShowWelfarePage, 1);
}

void openLoginRewards() {
    if (isOpenOrTell(FunctionId::LoginReward)) enter(Place::LoginRewards);
}

void openTargets() {
    const auto& days = *TDataManager<OpenServiceDaysData>::m_pMySelf;
    FresherRewardDataManager::m_pMySelf->m_nSelectedDay = 0;
    if (days.GetDataNumber() == 0) return;
    CS23701 request;
    request.set_day(days.GetDataByPos(0)->m_nId);
    send(request);
}

void openSignIn() {
    if (!isOpenOrTell(FunctionId::SignIn)) return;
    next();
    enter(Place::SignIn);
}

void openSpars() {
    if (isOpenOrTell(FunctionId::Spars)) open<EventId::kShowHeroSpar>();
}

struct MenuButton {
    const char* name;
    void (*tapped)();
};
const MenuButton kMenu[] = {
    {"lobby/formation",
     [] {
         IWindow::PushEvent(EventId::kShowFormation, int(EventId::kShowLobby));
         next();
     }},
    {"lobby/herobag", open<EventId::kShowHeroes>},
    {"lobby/itembag", open<EventId::kShowItemBag>},
    {"lobby/equipment", open<EventId::kShowEquip>},
    {"lobby/handbook", open<EventId::kShowHandbook, false>},
    {"lobby/herospar", openSpars},
    {"lobby/system", open<EventId::kShowSettings, false>},
    {"lobby/top/icon/bg", open<EventId::kShowPlayerSettings, false>},
    {"lobby/battle", openJourney},
    {"lobby/chat", open<EventId::kOpenChat, false>},
    {"lobby/Fusion",
     [] {
         next();
         IWindow::PushEvent(EventId::kShowFusion);
     }},
    {"lobby/top/energy", buyEnergy},
    {"lobby/top/gold", askForGold},
    {"lobby/top/diamond", askForRecharge},
    {"Button_vip_level", [] { enterVipGifts(-1); }},
};

// The strip of buttons for what runs at the moment, with their tags in the table of places. An effect stands
// for the button where there is one.
struct Activity {
    const char* name;
    int tag;
    int effect;
    void (*tapped)();
    bool (*isShown)();
};
bool always() {
    return true;
}
bool later() {  // red dots decide
    return false;
}
const Activity kActivities[] = {
    {"lobby/daymission", 2, 0, openMissions,
     [] { return isFunctionOpen(FunctionId::DailyMissions) || isFunctionOpen(FunctionId::Achievements); }},
    {"lobby/welfare", 4, 1171, openWelfare, [] { return isFunctionOpen(FunctionId::Welfare); }},
    {"lobby/loginReward", 5, 1261, openLoginRewards, [] { return isFunctionOpen(FunctionId::LoginReward); }},
    {"lobby/fresher", 10, 1197, openTargets, always},
    {"lobby/marketActivity", 6, 1233, go<Place::MarketActivity>, always},
    {"lobby/achievement", 3, 0, [] {}, later},
    {"lobby/signin", 1, 0, openSignIn, [] { return isFunctionOpen(FunctionId::SignIn); }},
    {"lobby/recharge", 7, 1237, askForRecharge, always},
    {"lobby/firstrecharge", 8, 1238, open<EventId::kFirstRechargeChanged, false>, later},
    {"lobby/vip4gift", 14, 3085, [] { enterVipGifts(4); }, later},
    {"lobby/vip6gift", 15, 3086, [] { enterVipGifts(6); }, later},
    {"lobby/diamondcat", 12, 1240, go<Place::DiamondCat>, always},
    {"lobby/limitLottery", 13, 3079, go<Place::LimitedLottery>, always},
    {"lobby/RankActivity", 11, 1245, open<EventId::kShowRankActivity, false>,
     [] { return RankingDataManager::m_pMySelf->isBtShow(); }},
    {"lobby/herosuite", 9, 1251, go<Place::HeroSuites>, always},
    {"lobby/rechargereturn", 16, 3093, go<Place::RechargeReturn>, always},
};

// The last stage of the normal journey that the player has passed, for what opens with the journey.
int journeyProgress() {
    const JourneySceneDataManager& journey = *JourneySceneDataManager::m_pMySelf;
    return journey.getPreSingleIdInMap(journey.getMaxJourneyId(1), 1);
}

}  // namespace

// Building it

void LobbyWindow::initUi() {
    const char* const file = "ql_resource/ui/lobby_UI.LayoutJson";
    int64_t start = Clock::microseconds();
    Widget* layer = layout::load(file);
    log("load and analysis json file: %s cost time: %f", "UI", double(Clock::microseconds() - start) / 1e6);
    int grade = UtilityHelpFunction::getOptimizeGrade();
    if (grade == 1 || grade == 2) after(0, [this] { initSceneEffect(); });
    if (!layer) return;
    widget()->addChild(layer);

    initMenu();
    initActivities();
    for (const char* name : {"Image_Function_Prophecy", "Panel_Function_Prophecy_bg", "Panel_Function_Open",
                             "Image_FunctionWillOpenIconBg"})
        setShown(name, false);
    bindClick("Button_Function_Prophecy", [this] {
        setShown("Panel_Function_Prophecy_bg", true);
        const FunctionOpenData* row =
            function(FunctionProphecy::getInstance()->getNextFunctionProphecyId(journeyProgress()));
        if (!row) return;
        setImage("Image_Function_Prophecy_Icon", row->m_strIcon);
        setText("Label_Function_Prophecy_Des", row->m_strDescription);
        setText("Label_Function_Prophecy_Condition", row->m_strLockTip);
    });
    bindClick("Panel_Function_Prophecy_bg", [this] { setShown("Panel_Function_Prophecy_bg", false); });
    bindClick("Panel_Function_Open", [this] {
        if (m_functionShown > 0.6f) showOpenFunctionNext();  // not by a tap that came before it
    });
    bindClick("Image_FunctionWillOpenIconBg", [this] { OnFunctionWillOpen(); });

    ReBtnPosition();
    m_uiReady = true;
    PushEvent(EventId::kLobbyPlayerChanged);
    Reminding();
}

void LobbyWindow::initMenu() {
    for (const MenuButton& button : kMenu)
        bindClick(button.name, button.tapped);
    setText("lobby/top/left/vipNum", localPlayer().GetPlayerVIP());
    setDot("lobby/chat/tip", RedDot::Chat);

    CreateEffectBodyEx(1248, find("lobby/top/energy"), 10, {32, 30});
    CreateEffectBodyEx(1249, find("lobby/top/gold"), 10, {28, 30});
    CreateEffectBodyEx(1250, find("lobby/top/diamond"), 10, {30, 30});

    const HeroData* lead = HeroDataManager::m_pMySelf->GetMainHero();
    int awakeLevel = lead ? int(lead->GetProperty(HeroProperty::AwakeLevel)) : 0;
    if (const RoleData* role =
            RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), awakeLevel))
        find("lobby/touxiang")->addChild(ImageView::create(role->m_strHead));

    Widget* spars = find("lobby/herospar");
    if (ImageView* mark = ImageView::create("ql_resource/image/marketactivity/icon_shuangbei01.png")) {
        Size size = spars->getContentSize();
        m_sparMark = mark;
        mark->setPosition(size.width / 2 - 33, size.height / 2 - mark->getContentSize().height / 2 - 6);
        spars->addChild(mark);
    }
    auto* battle = find<Button>("lobby/battle");
    battle->setOpacity(0);
    Vec2 centre = battle->getMiddle();
    battle->getNormalSprite()->addChild(CreateEffectEx(3001, 0, centre));
    battle->getPressedSprite()->addChild(CreateEffectEx(3002, 0, centre));
}

void LobbyWindow::initActivities() {
    for (const Activity& activity : kActivities) {
        Widget* button = find(activity.name);
        button->setTag(activity.tag);
        button->setVisible(activity.isShown());
        m_activities.push_back({button, activity.tag});
        bindClick(activity.name, activity.tapped);
        if (activity.effect) showActivityEffect(activity.name, activity.effect);
    }
    setShown("lobby/RankActivity/tishi", false);
}

void LobbyWindow::showActivityEffect(const std::string& button, int effectId) {
    static constexpr int kRecharge = 1237;  // shines on the button's own picture
    Widget* widget = find(button);
    if (effectId != kRecharge) widget->setOpacity(0);
    auto [root, effect] = addEffectToNode(widget, effectId, effectId != kRecharge);
    if (root) root->setUserData(effectId);
}

// Fills the places of the table row by row, so that hidden buttons leave no gap. A place without a height of
// its own lies to the left of the one before it.
void LobbyWindow::ReBtnPosition() {
    constexpr int kRows = 3;
    constexpr float kTop = 422;  // the table counts from the bottom of the screen, the strip from here
    const auto& table = *TDataManager<MainbuttonLayoutData>::m_pMySelf;
    std::vector<std::vector<const MainbuttonLayoutData*>> rows;
    for (unsigned i = 0; i < table.GetDataNumber(); i++) {
        const MainbuttonLayoutData* place = table.GetDataByPos(i);
        if (rows.empty() || place->m_nRow != int(rows.size())) rows.emplace_back();
        rows.back().push_back(place);
    }
    for (size_t r = 0; r < rows.size() && r < kRows; r++) {
        float x = 0, previousWidth = 0;
        size_t placed = 0;
        for (const MainbuttonLayoutData* wanted : rows[r]) {
            auto button =
                std::find_if(m_activities.begin(), m_activities.end(),
                             [&](const ActivityButton& each) { return each.tag == wanted->m_nTag; });
            if (button == m_activities.end() || !button->button->isVisible()) continue;
            Vec2 position = rows[r][placed]->m_Position;
            float width = float(wanted->m_nWidth);
            if (position.y == -1) position = {x - (previousWidth + width) / 2, rows[r][0]->m_Position.y};
            x = position.x;
            previousWidth = width;
            button->button->setPosition(position.x, position.y - kTop);
            placed++;
        }
    }
}

void LobbyWindow::showPlayer() {
    if (!m_uiReady) return;
    int64_t gold = localPlayer().GetPlayerGold();
    setText("lobby/name", localPlayer().GetPlayerName());
    setText("lobby/level", localPlayer().GetPlayerLevel());
    setText("BitmapLabel_28", localPlayer().GetPlayerCombatPower());
    setText("lobby/energy", std::to_string(localPlayer().GetPlayerEnergy()) + "/" +
                                std::to_string(localPlayer().GetPlayerMaxEnergy()));
    setText("lobby/gold", gold < 100000 ? std::to_string(gold) : langText(kTensOfThousands, gold / 10000));
    setText("lobby/goldingot", localPlayer().GetPlayerGoldIngot());
    setText("lobby/top/left/vipNum", localPlayer().GetPlayerVIP());
}

// New functions

void LobbyWindow::beginShowOpenFunction() {
    if (!m_uiReady) return;
    m_newFunctions = FunctionProphecy::getInstance()->getFunctionProphecyId_NeedPop(journeyProgress());
    m_newFunction = 0;
    showOpenFunctionNext();
}

void LobbyWindow::showOpenFunctionNext() {
    if (m_newFunctionEffect) m_newFunctionEffect->removeFromParent();
    if (m_newFunction < 0 || m_newFunction >= int(m_newFunctions.size())) return showOpenFunctionEnd();

    setShown("Panel_Function_Open", true);
    int id = m_newFunctions[size_t(m_newFunction)];
    m_newFunctionEffect = CreateEffectNode(1083, 100, find("Panel_Function_Open_Center_Root"));
    Widget* place = find("mFunctionOpenIconBg");
    place->removeAllChildren();
    const FunctionOpenData* row = function(id);
    if (ImageView* icon = row ? ImageView::create(row->m_strIcon) : nullptr) {
        icon->setScale(1.4f);
        icon->setPosition(place->getAnchorPointInPoints());
        place->addChild(icon);
    }
    if (row) setText("Label_Function_Open_Name", row->m_strName);
    FunctionProphecy::getInstance()->setThisPassed(id);
    m_newFunction++;
    m_functionShown = 0;
}

void LobbyWindow::showOpenFunctionEnd() {
    m_newFunction = -1;
    m_functionShown = 0;
    setShown("Panel_Function_Open", false);
    const FunctionOpenData* coming =
        function(FunctionProphecy::getInstance()->getNextFunctionProphecyId(journeyProgress()));
    setShown("Image_Function_Prophecy", coming != nullptr);
    if (coming) {
        auto* button = find<Button>("Button_Function_Prophecy");
        button->loadTextureNormal(coming->m_strIcon);
        button->loadTexturePressed(coming->m_strPressedIcon);
    }
    showGuide();
}

// What opens at an hour of the day

void LobbyWindow::updateCurrentActivityOpenTime() {
    const ActivityOpenTime* activity =
        ActivityOpenTimeDataManager::m_pMySelf->getCurrentActivityOpenTimeData();
    const FunctionOpenTimeData* row =
        activity ? TDataManager<FunctionOpenTimeData>::m_pMySelf->GetDataByID(activity->m_nId) : nullptr;
    bool isShown = row && (activity->m_eState == ActivityOpenTime::Announced ||
                           activity->m_eState == ActivityOpenTime::Open);
    setShown("Image_FunctionWillOpenIconBg", isShown);
    if (!isShown) return;
    Widget* button = find("Image_FunctionWillOpenIconBg");
    if (button->getTag() != activity->m_nId) setImage("Image_FunctionWillOpenIcon", row->m_strIcon);
    button->setTag(activity->m_nId);
    bool isOpen = activity->m_eState == ActivityOpenTime::Open;
    setText("Label_FunctionWillOpenTime",
            isOpen
                ? row->m_strOpenText
                : utility::time::to_format_time(int(activity->m_llRemaining), "hh:mm:ss") + langText(kToGo));
}

void LobbyWindow::OnFunctionWillOpen() {
    ActivityOpenTime* activity = ActivityOpenTimeDataManager::m_pMySelf->getCurrentActivityOpenTimeData();
    if (!activity || activity->m_eState != ActivityOpenTime::Open) return;
    activity->m_eState = ActivityOpenTime::Dismissed;
    switch (activity->m_nId) {
        case ActivityId::Shop:
        case ActivityId::SecondShop:
            enter(Place::LimitedShop);
            break;
        case ActivityId::WorldBoss:
            if (!isOpenOrTell(FunctionId::WorldBoss)) return;
            enter(Place::WorldBoss);
            break;
        case ActivityId::TeamBossMonsters:
        case ActivityId::TeamBoss:
            openTeamBoss();
            break;
        case ActivityId::LeagueSignUp:
        case ActivityId::LeagueMatch:
            if (!isOpenOrTell(FunctionId::HeroLeague)) return;
            enter(Place::HeroLeague);
            break;
    }
    ReBtnPosition();
}

// Every frame

void LobbyWindow::tickMenu() {
    updateCurrentActivityOpenTime();
    Widget* race = find("lobby/RankActivity");
    if (race->isVisible() != RankingDataManager::m_pMySelf->isBtShow()) {
        race->setVisible(!race->isVisible());
        ReBtnPosition();
    }
    if (++m_catFrame % (6 * TimeSystem::GetFPS()) == 0)
        if (Node* paw = CreateEffectNode(1273, 0, find("lobby/diamondcat")))
            paw->runAction(sequence({delay(5), removeSelf()}));
    tickHint();
    if (m_newFunction < 0) return;
    m_functionShown += TimeSystem::m_pMySelf->GetLastTickTime();
    if (m_functionShown > kFunctionSeconds) showOpenFunctionNext();
}

// A word of advice beside the battle button for who lingers.
void LobbyWindow::tickHint() {
    Widget* battle = find("lobby/battle");
    if (m_sinceLoad <= kHintAfter || localPlayer().GetPlayerLevel() >= kHintLevel ||
        battle->getChildByTag(kHintTag) || GuideSystem::m_pMySelf->IsGuiding())
        return;
    const auto& tips = *TDataManager<FightTipsData>::m_pMySelf;
    ImageView* bubble = ImageView::create("ql_resource/image/icon_zhujiemian_chuzheng_banzi.png");
    if (!bubble || tips.GetDataNumber() == 0) return;
    Text* words =
        Text::create(tips.GetDataByPos(unsigned(lrand48()) % tips.GetDataNumber())->m_strText, "", 20);
    words->setColor({92, 27, 27});
    words->setAnchorPoint({1, 0.5f});
    bubble->setNineSlice(true, {51, 25, 1, 1});
    bubble->setContentSize({words->getContentSize().width + 14, 50});
    bubble->setAnchorPoint({1, 0.5f});
    bubble->setPosition(battle->getContentSize().width / 2 + 20, battle->getContentSize().height / 2 + 80);
    words->setPosition(bubble->getContentSize().width - 8, bubble->getContentSize().height / 2 + 6);
    bubble->addChild(words);
    battle->addChild(bubble, 1, kHintTag);
}
