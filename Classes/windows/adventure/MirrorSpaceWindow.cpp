/*
 * Draws three mirrors from the progress in the shared mirror data and sends the player's wishes to
 * the server. onLoad hangs up the effects and binds the buttons once; after that update only
 * switches parts on and off, on opening and at the events that announce a change. Rewards for
 * helping take their own way: they are shown after a short delay, when the window opens or a fight
 * has been reported.
 */
#include "windows/adventure/MirrorSpaceWindow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "messages/MirrorSpace.pb.h"
#include "state/CorpsDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "systems/Requests.h"
#include "systems/SceneManager.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/RewardShowBox.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kGuards = 3;
constexpr int kAskedAlready = 327;
enum Effects {
    kClosedBox = 1147,
    kOpening = 1148,
    kBackground = 1153,
    kBoxRays = 1157,
    kChallenge = 1182,
    kOpenBox = 1200,
    kMirrorBack = 1205,
    kMirrorFront = 1206
};

// The same path leads from the window to a mirror's node and, within that node, to its parts.
const std::string kMirror = "pan_MirrorSpace/pan_Mirror/";

}  // namespace

MirrorSpaceWindow::MirrorSpaceWindow() : IWindow("MirrorSpaceWindow") {
    handle({
        {EventId::kShowMirrorSpace, Opens,
         [this] {
             update();
             showHelpRewards();
         }},
        {EventId::kRefreshMirrorSpace, WhileOpen, [this] { update(); }},
        {EventId::kRemindersChanged, WhileOpen, [this] { update(); }},
        {EventId::kMirrorSpaceFought, WhileOpen, [this] { showHelpRewards(); }},
        {EventId::kCloseMirrorSpace, WhileOpen, [this] { Destroy(); }},
    });
}

void MirrorSpaceWindow::onLoad() {
    const std::string menu = "pan_MirrorSpace/pan_menu/";
    bindClick("pan_MirrorSpace/back", [this] { leave(); });
    // Page 0 of the other window holds the rules. The two help buttons below only send a request;
    // nothing is opened here.
    bindClick("pan_MirrorSpace/readme", [] { PushEvent(EventId::kShowMirrorSpacePopUp, 0); });
    bindClick(menu + "helpForMe", [this] { askForHelp(); });
    bindClick(menu + "helpForOther", [] { send(CS23509()); });
    bindClick(menu + "helpRecord", [] { send(CS23511()); });
    bindClick(menu + "challenge", [] {
        CS23505 request;
        request.set_targetid(-1);
        send(request);
    });
    CreateEffectBodyEx(kChallenge, find(menu + "challenge"));
    CreateEffectBodyEx(kBackground, find("pan_MirrorSpace/bg"));
    for (int guard = 0; guard < kGuards; ++guard)
        addGuard(guard);
}

void MirrorSpaceWindow::addGuard(int guard) {
    const Form mirror = part(kMirror + numbered("node_", guard));
    // The middle of the lower edge: (100, 0) for a mirror 200 wide. The back effect has depth 0
    // and the front one 10, so that the characters, at 1, stand between them.
    const engine::Vec2 foot(mirror.widget()->getContentSize().width / 2, 0);
    CreateEffectNode(kMirrorBack, 0, mirror.widget(), foot);
    CreateEffectNode(kMirrorFront, 10, mirror.widget(), foot);
    engine::Widget* closed = mirror.find(kMirror + "mask/box_closed");
    engine::Widget* open = mirror.find(kMirror + "mask/box_open");
    // Takes away only the picture of the box itself; which box is visible is up to
    // setChallengeState.
    for (engine::Widget* box : {closed, open})
        box->setOpacity(0);  // the effects show it
    for (const char* character : {"nan", "nv"})
        mirror.find(kMirror + character)->setLocalZ(1);  // within the ring
    CreateEffectNode(kBoxRays, 1, closed);
    CreateEffectNode(kClosedBox, 2, closed);
    CreateEffectNode(kOpenBox, 1, open);
    ::bindClick(closed, [guard, closed] {
        // The opening plays at the click, before any answer. The open box takes the closed one's
        // place when update finds this position among the received ones.
        CreateEffectNode(kOpening, 2, closed, {}, false, true);
        CS23513 request;
        request.set_position(guard);
        send(request);
    });
}

void MirrorSpaceWindow::setChallengeState(int guard, bool isPassed, bool isTaken) {
    const Form mirror = part(kMirror + numbered("node_", guard));
    const bool isMan = localPlayer().GetPlayerType() == 1;
    // Three states: not passed shows the character and the challenge mark, passed shows the closed
    // box, taken the open one. Both boxes lie in the mask, so their own setting doesn't matter
    // before the guard is passed.
    mirror.setShown(kMirror + "mask", isPassed);
    mirror.setShown(kMirror + "mask/box_closed", !isTaken);
    mirror.setShown(kMirror + "mask/box_open", isTaken);
    mirror.setShown(kMirror + "nan", !isPassed && isMan);
    mirror.setShown(kMirror + "nv", !isPassed && !isMan);
    mirror.setShown(kMirror + "challenge", !isPassed);
    mirror.setShown(kMirror + "completed", isPassed);
}

void MirrorSpaceWindow::update() {
    const MSProgress& progress = mirrors().getProgress();
    const std::vector<int>& taken = progress.m_vecReceivedPosition;
    // The guards fall in order, so a count is enough: with 2 finished, guards 0 and 1 are passed
    // and guard 2 is not.
    for (int guard = 0; guard < kGuards; ++guard)
        setChallengeState(guard, progress.m_llFinishNum > guard,
                          std::find(taken.begin(), taken.end(), guard) != taken.end());
    // Without the check for a pending reply, a refresh in between would bring the mark back while
    // the request is still out.
    part("pan_MirrorSpace/pan_menu/helpForMe").setShown("Image_40", !mirrors().m_bInvited && !isWaiting());
    const std::string help = "pan_MirrorSpace/pan_menu/helpForOther/";
    setText(help + "timesValue", mirrors().m_nRemainAssistTimes);
    setShown(help + "tishi", corps().getRemindForFunctions(MirrorSpaceDataManager::kHelpReminder));
}

// What he has earned by fighting for somebody else, even if he goes back at once.
void MirrorSpaceWindow::showHelpRewards() {
    const auto show = [] {
        // Checked when the delay is over, not when it starts, since the rewards may have been
        // shown or a scene entered in the meantime.
        if (mirrors().m_vecAssistReward.empty()) return;         // none, or the hour's news has shown them
        if (SceneManager::m_pMySelf->GetCurrentScene()) return;  // he fights again: they wait for him here
        RewardShowBox::DoModal(mirrors().m_vecAssistReward, nullptr);
        // Emptied so that a second call, from the opening and the fight's event together, shows
        // nothing twice.
        mirrors().m_vecAssistReward.clear();
    };
    // Runs on the scene, and the lambda holds nothing of this window, so closing the window
    // doesn't stop it.
    engine::Director::get().getScene()->runAction(
        engine::sequence({engine::delay(0.5f), engine::call(show)}));
}

void MirrorSpaceWindow::askForHelp() {
    // Nothing to ask for once all three guards are beaten.
    if (mirrors().getProgress().m_llFinishNum >= kGuards) return;
    if (mirrors().m_bInvited) return WidgetTip::ShowTip(kAskedAlready);
    send(CS23503());
    // The mark goes before the answer is there. The callback given to waitForReply puts it back.
    part("pan_MirrorSpace/pan_menu/helpForMe").setShown("Image_40", false);
    waitForReply([this] { part("pan_MirrorSpace/pan_menu/helpForMe").setShown("Image_40", true); });
}

void MirrorSpaceWindow::leave() {
    // The result is not needed here: the window closes whether or not a link led to it.
    returnThroughLink();
    PushEvent(EventId::kCorpsRedDotsChanged);
    PushEvent(EventId::kCloseMirrorSpace);
}
