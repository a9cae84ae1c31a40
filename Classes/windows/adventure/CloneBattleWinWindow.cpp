/*
 * Lets the player open up to two boxes and flies the rewards out of them. A touch stores the side
 * and sends the request; the event kCloneBoxOpened then runs openBox, which counts the opening,
 * swaps the effects and hands over to flyRewards. m_bRightChosen joins the two halves, so it must
 * not change between touch and reply. A mask is up from the opening until the last reward has
 * landed.
 */
#include "windows/adventure/CloneBattleWinWindow.h"

#include "engine/Actions.h"
#include "messages/CloneBattle.pb.h"
#include "state/CloneBattleManager.h"
#include "state/Places.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "ui/AnimationEx.h"
#include "ui/Purse.h"
#include "ui/WidgetItemIconEx.h"

namespace {

enum Effects { kClosedBox = 1149, kOpening = 1150, kGlow = 3039, kRays = 3040 };

// Indexed by m_bRightChosen: false is 0, the left box, and true is 1, the right one.
const char* const kSides[] = {"clonebattlewin/box/left", "clonebattlewin/box/right"};

}  // namespace

CloneBattleWinWindow::CloneBattleWinWindow() : IWindow("CloneBattleWinWindow") {
    handle({
        {EventId::kShowCloneWin, Opens},
        {EventId::kCloneBoxOpened, WhileOpen, [this] { openBox(); }},
        {EventId::kCloseCloneWin, WhileOpen, [this] { Destroy(); }},
    });
}

void CloneBattleWinWindow::onLoad() {
    m_nOpenCount = m_nRewardSlot = 0;
    for (const char* hidden :
         {"clonebattlewin/mask", "clonebattlewin/ok", "clonebattlewin/reward/des",
          "clonebattlewin/box/left/diamond", "clonebattlewin/box/right/diamond",
          "clonebattlewin/box/left/diamond/icon", "clonebattlewin/box/right/diamond/icon"})
        setShown(hidden, false);
    bindClick("clonebattlewin/box/left/touch", [this] { touchBox(false); });
    bindClick("clonebattlewin/box/right/touch", [this] { touchBox(true); });
    bindClick("clonebattlewin/ok", [this] { leave(); });
    engine::Widget* shine = find("clonebattlewin/effect");
    CreateEffectBodyEx(kRays, shine, 2);
    // Rays come at once, the glow after 0.25 seconds and the closed boxes 0.5 seconds later, at
    // 0.75.
    after(0.25f, [this, shine] {
        CreateEffectBodyEx(kGlow, shine, 1);
        after(0.5f, [this] {
            for (const char* side : kSides)  // a quick player has opened one already
                if (m_nOpenCount == 0 || side != kSides[m_bRightChosen])
                    CreateEffectBodyEx(kClosedBox, find(side));
        });
    });
}

// The reply leads on. Without one he stands in the town: from a battle its scene brings him there.
void CloneBattleWinWindow::leave() {
    enter(Place::CloneBattle);
    waitForReply([this] {
        Destroy();
        if (GetRunningProcedure() != Procedure::Lobby) return;
        // In the lobby the team window has to be closed as well before the lobby is shown.
        PushEvent(EventId::kCloseCloneBattleTeam);
        PushEvent(EventId::kShowLobby);
    });
}

void CloneBattleWinWindow::onClose() {
    // While this is set the team window does not poll; clearing it lets the polling start again.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCloneBattleSwept, false);
}

std::string CloneBattleWinWindow::box(const char* what) const {
    return std::string(kSides[m_bRightChosen]) + what;
}

void CloneBattleWinWindow::touchBox(bool right) {
    // A second touch before the reply could turn m_bRightChosen, and openBox would open the wrong
    // box.
    if (isWaiting()) return;
    m_bRightChosen = right;
    // The first box costs nothing. The number sent is 1 or 2 by the order of opening, not by the
    // side.
    if (m_nOpenCount == 1 && !canPayDiamonds(clones().m_nOpenBoxCost)) return;
    CS24219 request;
    request.set_boxnum(m_nOpenCount + 1);
    send(request);
    waitForReply();
}

void CloneBattleWinWindow::openBox() {
    // The count is raised first, so it is 1 inside the first opening; a third event ends here.
    if (++m_nOpenCount > 2) return;
    setMask("clonebattlewin/mask", true);
    setShown("clonebattlewin/reward/des", true);
    engine::Widget* chest = find(box());
    chest->removeAllChildren();
    CreateEffectBodyEx(kOpening, chest);
    setShown(box("/touch"), false);
    if (m_nOpenCount == 1) {
        const std::string other = kSides[!m_bRightChosen];
        setShown(other + "/diamond/icon", true);
        setShown(other + "/diamond", true);
        setText(other + "/diamond", "x" + std::to_string(clones().m_nOpenBoxCost));
    }
    flyRewards();
}

// One after the other they spin out of the box into their places.
void CloneBattleWinWindow::flyRewards() {
    constexpr float kFlight = 0.25f;
    engine::Widget* panel = find("clonebattlewin/reward/panel");
    const engine::Vec2 start = find(box("/pos"))->getPosition();
    std::vector<engine::Action*> flights;
    for (const GoodsItem& reward : clones().m_vecBoxReward) {
        // m_nRewardSlot runs on over both boxes: if the first filled places 0 and 1, the second
        // starts at 2.
        const engine::Widget* place = findIfThere(numbered("clonebattlewin/reward/", m_nRewardSlot));
        if (!place) break;  // what has no place is in the bag all the same
        ++m_nRewardSlot;
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(reward);
        icon->setScale(0.8f);
        icon->setVisible(false);
        icon->setPosition(start);
        panel->addChild(icon);
        flights.push_back(engine::call([icon, to = place->getPosition()] {
            icon->setVisible(true);
            icon->runAction(engine::spawn({engine::moveTo(kFlight, to), engine::rotateBy(kFlight, 360)}));
        }));
        // Twice the flight's 0.25 seconds, so starts lie 0.5 apart: with three rewards they leave
        // at 0, 0.5 and 1, and the mask goes at 1.5. Without rewards it goes at once.
        flights.push_back(engine::delay(2 * kFlight));
    }
    flights.push_back(engine::call([this] {
        setMask("clonebattlewin/mask", false);
        setShown("clonebattlewin/ok", true);
    }));
    panel->runAction(engine::sequence(flights));
}
