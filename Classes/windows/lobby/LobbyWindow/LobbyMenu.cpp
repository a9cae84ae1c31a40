/*
 * Fills the lobby's fixed panel with the player's figures and turns taps on its buttons into
 * events, procedure changes or entered places. load() has to run first: it sets the root under
 * which the other methods look up widgets by name, and it creates the mark that remind() shows or
 * hides. showPlayer() and remind() then copy the current state into the widgets and may be called
 * again whenever that state changes. tick() adds up time and, after a delay, hangs a hint beside
 * the battle button.
 */
#include "windows/lobby/LobbyWindow/LobbyMenu.h"

#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "records/Shops.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/Procedures.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/RoleTable.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/IWindow.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"

using namespace engine;

namespace {

constexpr int kTensOfThousands = 251;  // the text
// Measured against the sum of the tick times in m_sinceLoad, which nothing here sets back.
constexpr float kHintAfter = 5;
constexpr int kHintLevel = 40;  // nobody needs it from here on
// The tag is how tickHint() finds a bubble that already hangs on the battle button, so that no
// second one is added.
constexpr int kHintTag = 1010302;

// Event and flag are template arguments so that each instance is a plain function without
// parameters, as MenuButton::tapped demands. With isGuided false a tap leaves the tutorial where
// it is.
template <int event, bool isGuided = true>
void open() {
    IWindow::PushEvent(event);
    if (isGuided) GuideSystem::m_pMySelf->Next();
}

// Separate from open() because this event carries an argument.
void openFormation() {
    IWindow::PushEvent(EventId::kShowFormation, int(EventId::kShowLobby));
    GuideSystem::m_pMySelf->Next();
}

// Here Next() runs before the event is pushed, the reverse of open(), so whatever handles
// kShowFusion runs after the tutorial has been told.
void openFusion() {
    GuideSystem::m_pMySelf->Next();
    IWindow::PushEvent(EventId::kShowFusion);
}

void openJourney() {
    SetActiveProcedure(Procedure::Journey);
    // Logged before Next(), so the line names the step during which the tap came.
    log("android log:OnJourneyClick %s: %d", "OnJourneyClick",
        GuideSystem::m_pMySelf->GetCurrentGuidingStep());
    GuideSystem::m_pMySelf->Next();
}

void openSpars() {
    // A closed place ends the tap here, and the tutorial does not move on.
    if (!isOpenOrTell(Place::Spars)) return;
    enter(Place::Spars);
    GuideSystem::m_pMySelf->Next();
}

void buyEnergy() {
    askForEnergy("LobbyWindow");
}

// Plain function pointers cannot capture, so no entry can reach the LobbyMenu object; what a tap
// needs has to come from global state.
struct MenuButton {
    const char* name;
    void (*tapped)();
};
// load() binds whatever stands here, so a new button needs just a row with its widget path and a
// function. The lambda at the end captures nothing and therefore converts to the pointer type.
const MenuButton kMenu[] = {
    {"lobby/formation", openFormation},
    {"lobby/herobag", open<EventId::kShowHeroes>},
    {"lobby/itembag", open<EventId::kShowItemBag>},
    {"lobby/equipment", open<EventId::kShowEquip>},
    {"lobby/handbook", open<EventId::kShowHandbook, false>},
    {"lobby/herospar", openSpars},
    {"lobby/system", open<EventId::kShowSettings, false>},
    {"lobby/top/icon/bg", open<EventId::kShowPlayerSettings, false>},
    {"lobby/battle", openJourney},
    {"lobby/chat", open<EventId::kOpenChat, false>},
    {"lobby/Fusion", openFusion},
    {"lobby/top/energy", buyEnergy},
    {"lobby/top/gold", askForGold},
    {"lobby/top/diamond", askForRecharge},
    {"Button_vip_level", [] { enterVipGifts(-1); }},
};

const std::pair<const char*, RedDot> kDots[] = {
    {"lobby/tishi/handbook", RedDot::Handbook},   {"lobby/tishi/itembag", RedDot::ItemBag},
    {"lobby/tishi/hero", RedDot::Heroes},         {"lobby/tishi/equipment", RedDot::Equipment},
    {"lobby/tishi/formation", RedDot::Formation}, {"lobby/tishi/herospar", RedDot::Spars},
    {"lobby/tishi/battle", RedDot::Journey},      {"lobby/tishi/fusion", RedDot::Fusion},
    {"Image_vip_level_tip", RedDot::VipGifts},    {"lobby/chat/tip", RedDot::Chat},
};

}  // namespace

void LobbyMenu::load(Widget* root) {
    setRoot(root);
    for (const MenuButton& button : kMenu)
        bindClick(button.name, button.tapped);

    CreateEffectBodyEx(1248, find("lobby/top/energy"), 10, {32, 30});
    CreateEffectBodyEx(1249, find("lobby/top/gold"), 10, {28, 30});
    CreateEffectBodyEx(1250, find("lobby/top/diamond"), 10, {30, 30});

    // Without a main hero the picture for awake level 0 is taken; without a matching row in the
    // role table no picture is added.
    const HeroData* lead = heroes().GetMainHero();
    const int awakeLevel = lead ? int(lead->GetProperty(HeroProperty::AwakeLevel)) : 0;
    if (const RoleData* role =
            RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), awakeLevel))
        find("lobby/touxiang")->addChild(ImageView::create(role->m_strHead));
    addMarks();
}

void LobbyMenu::addMarks() {
    Widget* spars = find("lobby/herospar");
    if (ImageView* mark = ImageView::create("ql_resource/image/marketactivity/icon_shuangbei01.png")) {
        // Stays null if the picture could not be created, which is why remind() tests it.
        m_sparMark = mark;
        // A mark 40 high ends up at (-33, -26) from the middle of the button.
        mark->setPosition(spars->getMiddle() - Vec2(33, mark->getContentSize().height / 2 + 6));
        spars->addChild(mark);
    }
    auto* battle = find<Button>("lobby/battle");
    // The button itself turns transparent and the two effects hang on its normal and pressed
    // sprites, so the button's state still decides which effect belongs to it.
    battle->setOpacity(0);
    battle->getNormalSprite()->addChild(CreateEffectEx(3001, 0, battle->getMiddle()));
    battle->getPressedSprite()->addChild(CreateEffectEx(3002, 0, battle->getMiddle()));
}

void LobbyMenu::setVisible(bool isVisible) const {
    for (const char* part : {"lobby/top", "lobby/menu"})
        setShown(part, isVisible);
}

void LobbyMenu::showPlayer() const {
    const int64_t gold = localPlayer().GetPlayerGold();
    setFittingText("lobby/name", localPlayer().GetPlayerName());
    setText("lobby/level", localPlayer().GetPlayerLevel());
    setText("BitmapLabel_28", localPlayer().GetPlayerCombatPower());
    setText("lobby/energy", std::to_string(localPlayer().GetPlayerEnergy()) + "/" +
                                std::to_string(localPlayer().GetPlayerMaxEnergy()));
    // Integer division drops the rest: 99999 is written out, 100000 becomes 10 and 123456 becomes
    // 12, put into the text for tens of thousands.
    setText("lobby/gold", gold < 100000 ? std::to_string(gold) : langText(kTensOfThousands, gold / 10000));
    setFittingText("lobby/goldingot", std::to_string(localPlayer().GetPlayerGoldIngot()));
    setText("lobby/top/left/vipNum", localPlayer().GetPlayerVIP());
}

void LobbyMenu::remind() const {
    constexpr int kCanCall = 3007, kCanCallTag = 976431;
    for (auto [widget, dot] : kDots)
        setDot(widget, dot);
    Widget* handbook = find("lobby/handbook");
    const bool canCall = isDue(RedDot::Handbook);
    // The tagged child is the sole record that the light is on. Looking for it before adding one
    // keeps repeated calls from stacking lights.
    if (!canCall) handbook->removeChildByTag(kCanCallTag);
    if (canCall && !handbook->getChildByTag(kCanCallTag))
        if (Node* light = CreateEffectNode(kCanCall, 0, handbook)) light->setTag(kCanCallTag);
    if (m_sparMark) m_sparMark->setVisible(localPlayer().getPbActStrongView().isspar());
}

void LobbyMenu::tick() {
    m_sinceLoad += TimeSystem::m_pMySelf->GetLastTickTime();
    if (m_sinceLoad > kHintAfter) tickHint();
}

// A word of advice beside the battle button for who lingers.
void LobbyMenu::tickHint() const {
    Widget* battle = find("lobby/battle");
    // After the delay this runs on every tick, so the usual outcome is to leave here: the player
    // is experienced, the bubble hangs already or a tutorial is running.
    if (localPlayer().GetPlayerLevel() >= kHintLevel || battle->getChildByTag(kHintTag) ||
        GuideSystem::m_pMySelf->IsGuiding())
        return;
    const auto& tips = *TDataManager<FightTipsData>::m_pMySelf;
    ImageView* bubble = ImageView::create("ql_resource/image/icon_zhujiemian_chuzheng_banzi.png");
    // An empty table has to be caught before the modulo below, which would divide by zero.
    if (!bubble || tips.GetDataNumber() == 0) return;
    Text* words =
        Text::create(tips.GetDataByPos(unsigned(lrand48()) % tips.GetDataNumber())->m_strText, "", 20);
    words->setColor({92, 27, 27});
    words->setAnchorPoint({1, 0.5f});
    bubble->setNineSlice(true, {51, 25, 1, 1});
    // The words are anchored at their right edge. Words 100 wide give a bubble of 114; they end at
    // 106 and begin at 6, which leaves 8 free on the right and 6 on the left.
    bubble->setContentSize({words->getContentSize().width + 14, 50});
    bubble->setAnchorPoint({1, 0.5f});
    bubble->setPosition(battle->getMiddle() + Vec2(20, 80));
    words->setPosition(bubble->getContentSize().width - 8, bubble->getContentSize().height / 2 + 6);
    bubble->addChild(words);
    battle->addChild(bubble, 1, kHintTag);
}
