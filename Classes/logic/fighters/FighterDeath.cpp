/*
 * Takes fighters out of the battle. Die stops whatever he does, then either his last skill runs or
 * PlayDeath picks a way to fall, and a timed chain of actions on his body ends in AvatarClean.
 * DeathClean removes marks, passive skills and buffs apart from that, and RemoveFighter does
 * everything at once. Those who live to the end go through NotifyWinLose instead.
 */
#include <cstdlib>

#include "engine/Actions.h"
#include "logic/fighters/BufferObject.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/hud/BattleNumbers.h"
#include "logic/hud/FighterTopBar.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/PassiveSkillObject.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "tables/SkillTable.h"

// How a fighter dies and leaves the battle, and what he does when it is over and he lives.

namespace {

// A whole number below the limit, with either sign.
int scatter(int limit) {
    // The limit must be above zero. A limit of 30 gives -29 to 29.
    const int size = int(lrand48() % limit);
    return lrand48() % 2 == 0 ? size : -size;
}

}  // namespace

void FighterObject::Die(const SkillItemData* skill, bool uncounted, FighterObject* killer) {
    if (IsDead()) return;
    m_bDieUncounted = uncounted;
    if (BuildingObject* building = GetStandBuilding()) building->RemoveStandHero(this);
    if (m_pTopBar) m_pTopBar->setHpPercentage(0, true);
    RecoverAvatar();
    // Has to come before the last skill is drawn, or it would break off that one.
    BreakCast();
    SetSkeletonTimeScale(1);  // he may have been frozen
    if (m_eObjectType == eObjectType_Hero && m_bEnergyFull) {
        if (m_bSkillButtonOn) setControlButtonState(false);
        removeFromCOntrolList();
        m_bEnergyFull = m_bSkillButtonOn = false;
    }

    // His last skill takes the place of a death animation.
    const bool strikesBack = !uncounted && DetectPassiveSkillDieTrigger();
    if (strikesBack) PassiveSkillDie();
    SetFighterState(eFighterState_Dead);
    if (m_pScene) m_pScene->DeadCallFun(m_nObjectId);
    if (!strikesBack) {
        const MonsterItemData* monster =
            m_eObjectType == eObjectType_Monster
                ? MonsterDataManager::m_pMySelf->GetDataById(m_Prop.m_nTemplateId)
                : nullptr;
        // A special kind in the killing skill goes before the monster's own. The distance is known
        // only from the monster's row, so a skill passes 0.
        if (skill && skill->m_nDeathKind != SkillItemData::DeathCommon)
            PlayDeath(skill->m_nDeathKind, 0, killer);
        else if (monster)
            PlayDeath(monster->m_nDeathKind, monster->m_nDeathParam, killer);
        else
            CommonDie();
    }
    // Contact is noted on both sides, so he is taken out of the others' sets before his own is
    // emptied.
    for (FighterObject* neighbour : m_setContact.all())
        neighbour->m_setContact.erase(this);
    m_setContact.clear();
}

void FighterObject::PlayDeath(int kind, int parameter, FighterObject* killer) {
    switch (kind) {
        case SkillItemData::DeathCommon:
            return CommonDie();
        case SkillItemData::DeathSmashScreen:
            return SmashScreenDie();
        case SkillItemData::DeathKnockBack:
            return KnockBackDie(parameter, killer);
        case SkillItemData::DeathKnockFly:
            return KnockFlyDie(parameter, killer);
        default:
            return;
    }
}

engine::Node* FighterObject::GetBody() const {
    return m_pAvatar ? static_cast<engine::Node*>(m_pAvatar.get()) : m_pAvatarNode.get();
}

engine::Action* FighterObject::CleanAction() {
    // The action runs seconds later and he may be gone by then, so it holds him only weakly.
    return engine::call([self = engine::Weak<FighterObject>(this)] {
        if (self) self->AvatarClean();
    });
}

void FighterObject::PassiveSkillDie() {
    if (m_pTopBar) m_pTopBar->fadeOut(1.5f, 1);
    // The four seconds leave his last skill time to play before the body is cleaned.
    GetBody()->runAction(engine::sequence({engine::delay(4), CleanAction()}));
}

void FighterObject::CommonDie() {
    PlayAnimation(GetAnimationName(AvatarData::Death), false);
    if (m_pTopBar) m_pTopBar->fadeOut(1.5f, 1);
    constexpr int64_t kDemoBoss = 87654321;  // his body stays for the end of the scripted battle
    // Returning here means that no fading and no cleaning is ever queued for this body.
    if (m_nObjectId == kDemoBoss && GetBattleMode().isScripted) return;
    // The body is cleaned 5.5 seconds after the death: 1.5 lying, 1 fading, 3 unseen.
    GetBody()->runAction(
        engine::sequence({engine::delay(1.5f), engine::fadeOut(1), engine::delay(3), CleanAction()}));
}

void FighterObject::SmashScreenDie() {
    if (m_eObjectType == eObjectType_Building) CommonDie();
    if (m_pTopBar) m_pTopBar->fadeOut(0, 1);
    GetBody()->runAction(engine::sequence({createDeathFlySeq(GetBody()), CleanAction()}));
}

// True when the blow came from the left, so the body has to go to the right. Without a killer it
// comes from one point in front of him, so he keeps his face and falls backwards. A killer at the
// same x counts as standing on the right.
bool FighterObject::TurnToKiller(FighterObject* killer) {
    const float from = killer ? killer->getPositionX()
                              : getPositionX() + (m_eFighterFace == eFighterFace_Left ? -1.0f : 1.0f);
    const bool isFromLeft = from < getPositionX();
    SetFighterFace(isFromLeft ? eFighterFace_Left : eFighterFace_Right);
    return isFromLeft;
}

void FighterObject::KnockBackDie(int distance, FighterObject* killer) {
    const bool toTheRight = TurnToKiller(killer);
    runAction(engine::moveBy(0.15f, {float(toTheRight ? distance : -distance), 0}));
    // Breaking a cast plays the stand animation, so it must come before CommonDie starts the death
    // animation.
    BreakCast();
    CommonDie();
}

void FighterObject::KnockFlyDie(int distance, FighterObject* killer) {
    BreakCast();
    const int way = distance + scatter(30);
    const int height = 150 + scatter(30);
    const int drift = scatter(40);
    // Half the way takes 0.1 seconds and the other half 0.3, so he is thrown off fast and then
    // slows down. A distance of 200 becomes 171 to 229.
    const float half = float(TurnToKiller(killer) ? way : -way) / 2;
    runAction(engine::sequence({engine::moveBy(0.1f, {half, 0}), engine::moveBy(0.3f, {half, 0})}));
    runAction(engine::moveBy(0.4f, {0, float(drift)}));
    // The jump moves only the avatar inside him, so his own position stays on the ground. It lasts
    // 0.4 seconds, as long as the moves above.
    m_pAvatarNode->runAction(engine::jumpBy(0.4f, {0, 0}, float(height), 1));
    CommonDie();
}

void FighterObject::DeathClean() {
    if (m_pTargetMarkBottom) m_pTargetMarkBottom->removeFromParent();
    if (m_pTargetMarkTop) m_pTargetMarkTop->removeFromParent(false);  // the lead puts it on others
    m_pTargetMarkBottom = m_pTargetMarkTop = nullptr;
    if (m_pPassiveSkillManager) m_pPassiveSkillManager->cleanAll();
    // Marks and passive skills are cleaned at every call, buffs only at the first.
    if (std::exchange(m_bDeathCleaned, true)) return;
    if (m_pBufferManager) m_pBufferManager->cleanAll();
}

void FighterObject::RemoveFighter() {
    // For somebody already dead this returns at once, and the two cleanings still follow.
    Die(nullptr, true, nullptr);
    DeathClean();
    AvatarClean();
}

void FighterObject::NotifyWinLose(int result) {
    if (IsDead()) return;
    RecoverAvatar();
    BreakCast();
    SetSkeletonTimeScale(1);
    // Set after BreakCast, which leaves him standing when it had a cast to break.
    SetFighterState(eFighterState_End);
    PushCommand(result == 5 ? eCommand_Win : eCommand_Fail, nullptr);
}
