/*
 * Builds the menu of events from one table, kEntries: each entry names its button, where it leads,
 * its title picture and, where it has them, a red dot and a check for doubled gold. onLoad dresses
 * the buttons once, in an order that matters, because the dark mask copies what is already on
 * them. The dots are drawn apart from that, whenever kAllFunctionsTeamChanged arrives, and onLoad
 * pushes that event itself for the first time.
 */
#include "windows/lobby/AllFunctionsWindow.h"

#include <optional>

#include "engine/Text.h"
#include "records/Shops.pb.h"
#include "records/SpecialEvents.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/RedDots.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "ui/GuideSystem.h"
#include "ui/Pictures.h"
#include "ui/WindowTopTitle.h"

using namespace engine;

namespace {

// A shade lies 100 above the widget it copies, and the lock is lifted over the shades.
constexpr int kOverlay = 100, kLock = 9999;  // drawing order in a button

// An entry without isDoubled gets no badge at all; one whose check says no gets a hidden badge. An
// empty dot makes showReminders pass the button by.
struct Entry {
    const char* button;
    Place place;
    const char* title;
    std::optional<RedDot> dot;
    bool (*isDoubled)() = nullptr;  // an activity doubles its gold
};

// The table lives as long as the program, which lets the click handlers in onLoad hold references
// to its entries.
const Entry kEntries[] = {
    {"Button_4", Place::WorldBoss, "zi_huodong_shijieboss_shuoming.png", RedDot::WorldBoss,
     [] { return localPlayer().getPbActStrongView().isbossgold(); }},
    {"Button_4_0", Place::SpaceRuins, "zi_huodong_xukongyiji_shuoming.png", RedDot::SpaceRuins,
     [] { return localPlayer().getPbActStrongView().isexpegold(); }},
    {"Button_4_1", Place::MirrorSpace, "zi_huodong_jingxiangkongjian_shuoming.png", std::nullopt},
    {"Button_4_2", Place::WantedMissions, "zi_huodong_xuanshang.png", RedDot::WantedMissions},
    {"Button_4_3", Place::CloneBattle, "zi_huodong_cloning.png", RedDot::CloneBattle},
};

// The badge sits left of and below the button's middle: on one of 200 by 100 it lands at (30, 12).
// The gold icon is its child, so one visibility flag rules both.
void addGoldBadge(Widget* button, bool isShown) {
    const Size size = button->getContentSize();
    auto* badge = ImageView::create("ql_resource/image/marketactivity/icon_shuangbei10.png");
    badge->setVisible(isShown);
    badge->setPosition(size.width * (0.5f - 0.35f), size.height * (0.5f - 0.38f));
    auto* gold = ImageView::create(g_szMoneyIcon[1]);
    gold->setPosition(badge->getMiddle() - Vec2(0, 9));
    gold->setScale(0.9f);
    badge->addChild(gold);
    button->addChild(badge);
}

// Dark copies of everything on the button, and the lock over them. The mirror space is for members of a
// corps.
void addMaskForButton(Widget* button, Place place) {
    // An empty corps name means that the player belongs to none; the mirror space then looks
    // locked even if it is open.
    const bool needsCorps = place == Place::MirrorSpace && localPlayer().getArmyName().empty();
    if (isOpen(place) && !needsCorps) return;
    for (const Ref<Node>& child : button->getAddedChildren()) {
        auto* widget = dynamic_cast<Widget*>(child.get());
        if (!widget) continue;
        if (widget->getName() == "Image_RedTip") {
            widget->setVisible(false);
        } else if (widget->getName() == "Image_lock") {
            widget->setVisible(true);
            widget->setLocalZ(kLock);
        } else {
            // The original stays underneath. Its copy is black at 180 of 255, about 71 percent,
            // and the cascade flags carry colour and opacity down to the copy's children.
            Widget* shade = widget->clone();
            shade->setCascadeColor(true);
            shade->setCascadeOpacity(true);
            shade->setColor({0, 0, 0});
            shade->setOpacity(180);
            button->addChild(shade, widget->getLocalZ() + kOverlay);
        }
    }
}

}  // namespace

AllFunctionsWindow::AllFunctionsWindow() : IWindow("AllFunctionsWindow") {
    fillScreen();
    handle({
        {EventId::kShowAllFunctions, Opens},
        {EventId::kAllFunctionsTeamChanged, WhileOpen, [this] { showReminders(); }},
        {EventId::kCloseAllFunctions, WhileOpen, [this] { Destroy(); }},
    });
}

void AllFunctionsWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/PvpMainWindow_zi_huodong_biaoti.png",
        [] { PushEvent(EventId::kShowLobby); }, WindowTopTitle::Diamonds, WindowTopTitle::Gold,
        WindowTopTitle::Energy);
    // Must come before the masks: a dark copy made earlier would keep the layout's text instead of
    // the hours.
    showBossHours();
    const Form buttons = part("MainWindow");
    for (const Entry& entry : kEntries) {
        // A closed place stops here, before the tutorial moves on or anything is entered. The
        // mirror space is entered without advancing the tutorial.
        buttons.bindClick(entry.button, [&entry] {
            if (!isOpenOrTell(entry.place)) return;
            if (entry.place != Place::MirrorSpace) GuideSystem::m_pMySelf->Next();
            enter(entry.place);
        });
        const Form button = buttons.part(entry.button);
        button.widget()->setVisible(true);
        button.setImage("Image_Readme", std::string("ql_resource/image/allfunctions/") + entry.title);
        // Added before the mask, so that on a locked button the badge is there to be darkened with
        // the rest.
        if (entry.isDoubled) addGoldBadge(button.widget(), entry.isDoubled());
        addMaskForButton(button.widget(), entry.place);
    }
    PushEvent(EventId::kAllFunctionsTeamChanged);
}

// While a tutorial points at a button, what lies around it hears the touch as well.
void AllFunctionsWindow::onTick() {
    // Written on each tick with the current answer, so the buttons stop passing touches on as soon
    // as the tutorial ends.
    for (const Entry& entry : kEntries)
        find(entry.button)->setPassTouchesToParents(GuideSystem::m_pMySelf->IsGuiding());
}

void AllFunctionsWindow::showBossHours() {
    if (localPlayer().getWorldBossSceneEntryTime() <= 0) return;  // nobody has said when
    // The server's times are in milliseconds and the clock wants seconds; the division drops the
    // rest, so 90,500 becomes 90.
    auto hour = [](int64_t milliseconds) {
        return timeOfDayText(TimeSystem::GetLocalDateBySecond(milliseconds / 1000));
    };
    const std::string hours = hour(localPlayer().getWorldBossSceneEntryTime()) + "-" +
                              hour(localPlayer().getWorldBossSceneExitTime());
    const Form button = part("Button_4");
    button.part("Image_48").setText("Label_49_0", hours);
    // The lock darkens them, and may show them once more.
    if (Text* onLock = button.part("Image_lock").findIfThere<Text>("Label_49_0")) onLock->setString(hours);
}

void AllFunctionsWindow::showReminders() {
    for (const Entry& entry : kEntries)
        if (entry.dot) part(entry.button).setDot("Image_RedTip", *entry.dot);
}
