/*
 * Runs the yard from one table of buildings: setUp, onTouch, light and Reminding all work from its
 * rows, so what sets one building apart is mostly its row. A touch goes from onTouch to light for
 * the pressed look, and once it has ended to the row's own action, which enters a place or sends a
 * request; the row without an action shows the notice again. The window's opening pushes an event
 * that it answers itself with a heartbeat, and two other events make it draw the red dots anew.
 * Whether this is the first visit is settled while loading and used again on leaving.
 */
#include "windows/social/CorpsLobbyWindow.h"

#include "engine/Actions.h"
#include "engine/Text.h"
#include "messages/Corps.pb.h"
#include "messages/Session.pb.h"
#include "state/CorpsDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/Places.h"
#include "state/RedDots.h"
#include "systems/Requests.h"
#include "systems/VariableSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"
#include "windows/social/CorpsLabels.h"

using namespace engine;

namespace {

constexpr int kGatesAreShut = 481;
constexpr int kNoticeBubble = 3044;
// Becomes false on the first visit. enterYard() changes it in memory only, and leave() has it
// saved.
constexpr VariableSystem::Setting kIsFirstVisit{VariableSystem::ConfigType::Account, "CorpsData",
                                                "bIsFirstOpen"};
const char* const kPlate = "Image_15";
const char* const kRedDot = "Image_16";
const char* const kLitPlate = "lit";
const Color3B kPlateWords(90, 206, 255), kLitWords(222, 254, 255);

// Read anew on each call, so a dot follows the flags as they are now and not as they were when the
// table was built.
const auto& news() {
    return localPlayer().getHeartUpdateTag().armyGroupTip;
}

// Either check ends the attempt: a frozen state first, then the countdown m_BattleOpen, which
// answers with a tip as long as it runs.
void enterTheDungeon() {
    if (tellIfFrozen()) return;
    if (corps().m_BattleOpen.isRunning()) return WidgetTip::ShowTip(kGatesAreShut);
    enter(Place::CorpsDungeon);
}

}  // namespace

// An empty enter marks the building that shows the notice and has no plate to light. An empty
// hasNews means that Reminding() leaves the red dot alone.
struct CorpsLobbyWindow::Building {
    const char* button;
    int effect;  // the next one is how it looks under a finger
    std::function<void()> enter;
    std::function<bool()> hasNews;
};

// The notice board has neither name nor news, and its notice stands over it.
const std::vector<CorpsLobbyWindow::Building>& CorpsLobbyWindow::buildings() {
    // Not the same as an empty hasNews: with this one the shop's dot is hidden at every
    // Reminding(). The table is static because the touch handlers keep references to its rows.
    const auto never = [] { return false; };
    static const std::vector<Building> all = {
        {"btn_Dungeon", 3015, enterTheDungeon, [] { return news().battleRewardTip; }},
        {"btn_Announce", 3017, nullptr, nullptr},
        {"btn_Union", 3019, [] { enter(Place::Corps); }, [] { return news().hallDonateTip; }},
        {"btn_MirrorSpace", 3021, [] { enterIfOpen(Place::MirrorSpace); },
         [] { return isDue(RedDot::MirrorSpace); }},
        {"btn_Goldmine", 3023,
         [] {
             if (!tellIfFrozen()) send(CS22829());
         },
         [] { return news().mineTip; }},
        {"btn_Shop", 3025, [] { enter(Place::CorpsShop); }, never},
        {"btn_Research", 3027,
         [] {
             if (!tellIfFrozen()) send(CS22835());
         },
         [] { return news().insDonateTip; }},
    };
    return all;
}

CorpsLobbyWindow::CorpsLobbyWindow() : IWindow("CorpsLobbyWindow") {
    fillScreen();
    handle({
        {EventId::kShowCorpsLobby, Opens, [] { PushEvent(EventId::kAskForReminders); }},
        {EventId::kCloseCorpsLobby, WhileOpen, [this] { Destroy(); }},
        {EventId::kCorpsRedDotsChanged, WhileOpen, [this] { Reminding(); }},
        {EventId::kRemindersChanged, WhileOpen, [this] { Reminding(); }},
        {EventId::kAskForReminders, WhileOpen,
         [] {
             // Runs for every kAskForReminders that comes while the window is open, whoever pushed
             // it, and not only for the one pushed on opening.
             CS21003 heartbeat;
             heartbeat.set_reqtype(1);
             send(heartbeat);
         }},
    });
}

// The windows that could stand over or beside the yard are told to close first. Label_14 is hidden
// because it serves only as a pattern: showNotice() clones it and makes the clone visible.
void CorpsLobbyWindow::onLoad() {
    for (int others : {EventId::kCloseCorpsPopUp, EventId::kCloseCorpsList, EventId::kCloseCorpsBoard})
        PushEvent(others);
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_biaoti_juntuan.png", [this] { leave(); }, WindowTopTitle::Diamonds,
        WindowTopTitle::Gold, WindowTopTitle::CorpsCoins);
    enterYard();
    setShown("Label_14", false);
    for (const Building& building : buildings())
        setUp(building);
    showNotice();
    Reminding();
    corps().m_bLobbyWindowOpen = true;
}

// Keeps the shared flag in step with the window, as onLoad() sets it last.
void CorpsLobbyWindow::onClose() {
    corps().m_bLobbyWindowOpen = false;
}

// The first time, the player is shown how far the yard reaches.
void CorpsLobbyWindow::enterYard() {
    // The visit counts as the first unless the stored setting says otherwise, hence the true
    // before the read. The false written when nothing is stored makes the next opening an ordinary
    // one, even before anything is saved.
    auto& settings = *VariableSystem::m_pMySelf;
    m_isFirstVisit = true;
    if (!settings.GetVariable(kIsFirstVisit, m_isFirstVisit))
        settings.SetVariableWithoutSave(kIsFirstVisit.kind, kIsFirstVisit.section, kIsFirstVisit.key, false);
    Widget* yard = find<ScrollView>("LobbyScroll")->getInnerContainer();
    // Both ways end at the same place: the first visit starts at 0, runs to -568 and comes back by
    // 243, which is the -325 where later visits start.
    yard->setPositionX(m_isFirstVisit ? 0 : -325);
    if (m_isFirstVisit) yard->runAction(sequence({moveBy(1, {-568, 0}), moveBy(0.8f, {243, 0})}));
}

// The setting is saved only after a first visit, since on later ones enterYard() has changed
// nothing.
void CorpsLobbyWindow::leave() {
    PushEvent(EventId::kShowLobby);
    returnThroughLink();
    if (m_isFirstVisit) VariableSystem::m_pMySelf->SaveConfigWithTypeByManually(kIsFirstVisit.kind);
}

// The buildings

void CorpsLobbyWindow::setUp(const Building& building) {
    // The button itself is made transparent and only takes the touches; the effects hung behind it
    // at -1 are what is seen.
    Widget* button = find(building.button);
    button->setTouchEnabled(true);
    button->setOpacity(0);
    button->setTouchHandler([this, &building](Widget*, TouchPhase phase) { onTouch(building, phase); });
    // The dungeon, for example, gets 3015 for its usual look and 3016 for the pressed one, which
    // starts hidden. The number doubles as the tag by which light() finds it. If an effect can't
    // be made, it is skipped, and light() falls back on the button's own picture.
    for (int effect : {building.effect, building.effect + 1}) {
        Node* body = CreateEffectEx(effect, -1, {0, 0});
        if (!body) continue;
        button->addChild(body, -1);
        body->setTag(effect);
        body->setVisible(effect == building.effect);
    }
    if (!building.enter) return;
    const Form plate = part(building.button);
    // The lit plate lies exactly where the usual one does, and light() swaps the two. It needs its
    // name, because light() looks it up by that.
    auto* lit = ImageView::create("ql_resource/image/diban_zhujiemian_04_on.png");
    lit->setName(kLitPlate);
    lit->setPosition(plate.find(kPlate)->getPosition());
    lit->setVisible(false);
    button->addChild(lit, -1);
}

// Every phase except Began puts the light out, so a touch that ends without entering doesn't leave
// the building lit. Only Ended acts.
void CorpsLobbyWindow::onTouch(const Building& building, TouchPhase phase) {
    if (phase == TouchPhase::Began) playClickSound();
    light(building, phase == TouchPhase::Began);
    if (phase != TouchPhase::Ended) return;
    if (building.enter)
        building.enter();
    else
        showNotice();
}

void CorpsLobbyWindow::light(const Building& building, bool isLit) const {
    Widget* button = find(building.button);
    button->setScale(isLit ? 0.97f : 1);
    // The usual effect stays visible under the pressed one. Without a pressed effect, the
    // transparent button is made opaque for as long as it is lit.
    if (Node* lit = button->getChildByTag(building.effect + 1))
        lit->setVisible(isLit);
    else
        button->setOpacity(isLit ? 255 : 0);
    if (!building.enter) return;
    const Form plate = part(building.button);
    plate.find(kPlate)->setOpacity(isLit ? 0 : 255);
    plate.setShown(kLitPlate, isLit);
    // The name is taken to be the first child added to the plate; a plate without children just
    // keeps its colours.
    const std::vector<Ref<Node>> words = plate.find(kPlate)->getAddedChildren();
    if (!words.empty()) words[0]->setColor(isLit ? kLitWords : kPlateWords);
}

// The mirror tip is brought up to date before any dot is read.
void CorpsLobbyWindow::Reminding() {
    mirrors().updateTip();
    for (const Building& building : buildings())
        if (building.hasNews) part(building.button).setShown(kRedDot, building.hasNews());
}

// What the leader has written floats over the board for a while.
void CorpsLobbyWindow::showNotice() {
    // At most one bubble stands over the board: pressing it again removes the old one, words
    // included, and starts from the beginning.
    if (m_notice) m_notice->removeFromParent();
    m_notice = nullptr;
    Widget* board = find("btn_Announce");
    Node* bubble = CreateEffectEx(kNoticeBubble, 10, {0, 0});
    if (!bubble) return;
    m_notice = bubble;
    board->addChild(bubble, 10);

    Widget* words = find("Label_14")->clone();
    const Size place = board->getContentSize();
    // With the anchor in its middle, the label starts 10 inside the board's right edge: for a
    // board of 100 and words of 200 the middle is at 190 and the left edge at 90.
    words->setPosition(place.width + words->getContentSize().width * 0.5f - 10, place.height * 0.8f);
    words->setVisible(true);
    words->setOpacity(0);
    if (auto* text = dynamic_cast<Text*>(words)) text->setString(corps().getCorpsBroad().m_strNotice);
    bubble->addChild(words);
    // The words wait 0.8 s for the bubble, then are gone after 7.9 s in all.
    words->runAction(sequence({delay(0.8f), fadeIn(0.1f), delay(6.2f), fadeOut(0.8f), hide()}));
}
