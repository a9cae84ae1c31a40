/*
 * Shows both line-ups before a fight in the arena and leads over into it. The challenge button
 * sends a request; kArenaBattleGranted then starts the leaving effect and, a second later, the
 * arena procedure. kArenaBattleEntered plays the opening animation, at whose end the fight begins
 * and the window asks to be closed. Until then it stays open and covers the change behind it.
 */
#include "windows/social/ArenaVsWindow.h"

#include "logic/frame/BaseScene.h"
#include "messages/Arena.pb.h"
#include "records/TeamBoss.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/FormationManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/RedDots.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/AnimationEx.h"
#include "windows/social/ArenaLabels.h"

namespace {

enum Effects { kClash = 1112, kOff = 1113 };
constexpr int kAttackSkills = 10;

// Sends group and rank of both sides as they are known here, along with the rival's id.
void challenge() {
    const ArenaSceneDataManager& arena = ladder();
    const struChallengeItem& rival = arena.getEnemyChallengeItem();
    CS22415 request;
    // Whoever isn't in the list that he has seen asks with what he knows of himself.
    const struChallengeItem* own = arena.getMineChallengeItem();
    request.set_attgroup(PB_ArenaGroup(own ? own->m_nGroup : arena.getCurrentGroup()));
    request.set_attrank(own ? own->m_nRank : arena.getCurrentRanking());
    request.set_defid(rival.m_llId);
    request.set_defgroup(PB_ArenaGroup(rival.m_nGroup));
    request.set_defrank(rival.m_nRank);
    send(request);
}

}  // namespace

ArenaVsWindow::ArenaVsWindow() : IWindow("ArenaVsWindow") {
    fillScreen();
    handle({
        {EventId::kShowArenaOpponent, Opens, [this] { enterAction(); }},
        {EventId::kArenaBattleGranted, WhileOpen, [this] { vsLeaveAction(); }},
        {EventId::kArenaBattleEntered, WhileOpen, [this] { raiseCurtain(); }},
        {EventId::kCloseArenaOpponent, WhileOpen, [this] { Destroy(); }},
    });
}

void ArenaVsWindow::onLoad() {
    bindClick("Button_back", [] { PushEvent(EventId::kShowArenaList); });
    bindClick("Button_layout_formation_attack",
              [] { PushEvent(EventId::kShowFormation, EventId::kShowArenaOpponent); });
    bindClick("Button_layout_skill_attack", [] { PushEvent(EventId::kShowBattleSkills, kAttackSkills); });
    bindClick("Button_challenge", challenge);
    setDot("Image_RedTip_0", RedDot::Formation);
    // Starts without effects in the panel; enterAction and vsLeaveAction put theirs in here.
    find("Panel_action_root")->removeAllChildren();

    const struChallengeItem& enemy = ladder().getEnemyChallengeItem();
    // The rival's side is taken as it stands in his challenge item, while the player's own is
    // worked out from his main formation at this moment.
    showSide("Panel_enermy", enemy.m_strName, enemy.m_llFighting, enemy.m_vecHero);
    showSide("Panel_my", localPlayer().GetPlayerName(),
             formations().GetFormationFighting(FormationType::Main), ownLineUp(FormationType::Main));
}

void ArenaVsWindow::showSide(const char* panel, const std::string& name, int64_t power,
                             const std::vector<HeroView>& heroes) {
    const Form side = part(panel);
    side.setFittingText("Label_plaery_name", name);
    side.setText("Label_power_value", power);
    showLineUp(side, heroes);
}

void ArenaVsWindow::enterAction() {
    // The mask stays until Animation0 is over, so that no button is pressed while things still
    // move.
    setMask("Panel_touch_mask", true);
    playAnimation("Animation0", [this] { setMask("Panel_touch_mask", false); });
    after(0.5f, [this] { CreateEffectBodyEx(kClash, find("Panel_action_root")); });
}

void ArenaVsWindow::vsLeaveAction() {
    // The mask isn't lifted again here: the challenge has been granted, and a second one mustn't
    // follow.
    setMask("Panel_touch_mask", true);
    find("Panel_action_root")->removeAllChildren();
    CreateEffectBodyEx(kOff, find("Panel_action_root"));
    // Gives the effect a second before the procedure changes.
    after(1, [] { SetActiveProcedure(Procedure::Arena); });
}

void ArenaVsWindow::raiseCurtain() {
    // The fight waits for the end of the animation, so that nothing of it is missed behind the
    // window. Without a battle the window closes all the same.
    playAnimation("Animation1", [] {
        if (BaseScene* battle = currentBattle()) battle->FightBegin();
        PushEvent(EventId::kCloseArenaOpponent);
    });
}
