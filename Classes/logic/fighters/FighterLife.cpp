/*
 * Changes hit points and energy and passes the result on to the bar above the fighter. Damage and
 * healing share one path: AddBlood turns the sign round and hands the amount to BeAttacked, and
 * afterwards looks whether he has to die. Energy runs through SetEnergy, which also offers a
 * hero's skill button or takes it away.
 */
#include <algorithm>

#include "engine/Actions.h"
#include "logic/fighters/BufferObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/BattleNumbers.h"
#include "logic/hud/FighterTopBar.h"
#include "tables/MediaTables.h"
#include "ui/AnimationEx.h"

// A fighter's hit points and his energy.

void FighterObject::BeAttacked(FighterObject* attacker, int amount, int damageType) {
    if (!m_bHpEnergyChange) return;
    if (amount > 0) {
        objects().AddFighterAfford(m_nObjectId, amount);
        m_pBufferManager->beHurt(attacker, damageType, amount);
        // beHurt works out what is left of the blow, so the result can be read only after it. When
        // nothing is left, the reactions below are skipped.
        amount = m_pBufferManager->getRealyDamage();
    }
    if (amount > 0) {
        // This runs while m_nHp still holds the value from before the blow.
        DetectPassiveSkillLessBloodTrigger(amount);
        InsertAttackMeTarget(attacker);
        if (m_pScene) m_pScene->onHurt(*this, amount);
    }
    // A negative amount heals: at 950 of 1000, -100 gives 1000, not 1050. There is no lower bound,
    // so 20 less 50 leaves -30, and death is for the caller to test.
    m_Prop.m_nHp = std::min(m_Prop.m_nHp - amount, m_Prop.m_nMaxHp);
    ShowBlood(true);
    if (amount > 0) ShowHitEffect();
}

void FighterObject::ShowHitEffect() {
    const AvatarData* avatar = GetAvatarData();
    if (!avatar || avatar->m_nHitEffectId < 1) return;
    engine::Action* play = nullptr;
    engine::Node* effect = CreateEffectBody(avatar->m_nHitEffectId, false, &play);
    if (!effect) return;
    AddEffect(effect, "st-1", 1, true);
    if (play) effect->runAction(play);
    effect->runAction(engine::sequence({engine::delay(4), engine::removeSelf()}));
}

void FighterObject::ShowBlood(bool animate) {
    if (!m_pTopBar) return;
    const double share = m_Prop.m_nMaxHp > 0 ? double(m_Prop.m_nHp) / double(m_Prop.m_nMaxHp) : 0;
    m_pTopBar->setHpPercentage(float(share * 100), animate);
}

void FighterObject::AddBlood(int amount, int64_t attackerId, int unused) {
    if (!m_bHpEnergyChange) return;
    if (amount < 0 && attackerId != -1) objects().AddFighterDamage(attackerId, -amount);
    BeAttacked(nullptr, -amount, -1);
    ShowNumber(createBattleNum(eBattleNum_Normal, amount));
    if (m_Prop.m_nHp < 1) Die(nullptr, false, objects().GetPlayerFighterById(attackerId));
}

void FighterObject::SetBlood(int64_t value) {
    m_Prop.m_nHp = std::clamp<int64_t>(value, 0, std::max<int64_t>(m_Prop.m_nMaxHp, 0));
    ShowBlood(false);
}

void FighterObject::SetBloodPercent(int percent) {
    percent = std::clamp(percent, 0, 100);
    m_Prop.m_nHp = m_Prop.m_nMaxHp * percent / 100;
    // The division rounds down: 1 percent of 50 would be 0, so he is left with 1.
    if (percent > 0) m_Prop.m_nHp = std::max<int64_t>(m_Prop.m_nHp, 1);
    if (m_pTopBar) m_pTopBar->setHpPercentage(float(percent), false);
}

void FighterObject::AddEnergy(int amount) {
    SetEnergy(m_Prop.m_nEnergy + amount);
}

void FighterObject::SetEnergyercent(float percent) {
    SetEnergy(int(float(m_Prop.m_nMaxEnergy) * std::clamp(percent, 0.0f, 100.0f) / 100));
}

void FighterObject::SetEnergy(int energy) {
    if (IsDead() || !m_bHpEnergyChange) return;
    const int full = m_Prop.m_nMaxEnergy;
    m_Prop.m_nEnergy = std::clamp(energy, 0, std::max(full, 0));
    const bool isFull = full > 0 && m_Prop.m_nEnergy == full;
    // Acts only when he becomes full or stops being so; otherwise the button would be added again
    // with every change of energy.
    if (m_eObjectType == eObjectType_Hero && isFull != m_bEnergyFull) {
        m_bEnergyFull = m_bSkillButtonOn = isFull;
        isFull ? addToControlList() : removeFromCOntrolList();
    }
    if (m_pTopBar && full > 0)
        m_pTopBar->setEnergPercentage(float(m_Prop.m_nEnergy) * 100 / float(full), false);
    if (m_bShowProtagonistEnergy && m_pScene && m_pScene->getControlLayer())
        m_pScene->getControlLayer()->setProtagonistEnergy(m_Prop.m_nEnergy);
}
