/*
 * Runs one buffer from its table data to its end. After init has found the values for the level,
 * acvity applies the shield, effects and avatar, Tick counts the time and gives a beat each
 * second, and Destroy takes back what acvity put on. A buffer never removes itself: it only
 * becomes invalid, and the manager's Tick then drops it from the list and calls Destroy.
 */
#include "logic/fighters/BufferObject.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/effects/EffectBreakSkill.h"
#include "logic/frame/ObjectManager.h"
#include "logic/frame/WholeNumber.h"
#include "logic/hud/BattleNumbers.h"
#include "logic/skills/BaseSkillObject.h"
#include "logic/skills/PassiveSkillObject.h"
#include "systems/TimeSystem.h"
#include "tables/SkillTable.h"

BufferObject::BufferObject() {
    SetObjectType(eObjectType_Buffer);
}

bool BufferObject::init(int bufferId, int level) {
    m_nId = bufferId;
    m_nLevel = level;
    // For an unknown id the data pointer is null and init fails; getBuffData dereferences that
    // pointer, so it may be used only after a successful init.
    m_FinalData = BufferLevelUpDataManager::m_pMySelf->getLevelUpFinalData(bufferId, level);
    if (m_FinalData.m_pBufferData) return true;
    engine::log("There is no buffer %d", bufferId);
    return false;
}

void BufferObject::setSourceId(int64_t id) {
    m_nSourceId = id;
    // The camp is noted now because the giver may be dead by the time a per-second skill needs it.
    // If he is not alive at this call, the camp keeps its former value, 0 at first.
    if (const FighterObject* source = objects().GetAliveFighterById(id))
        m_nSourceCamp = source->GetFighterCamp();
}

void BufferObject::setPassive(PassiveSkillObject* skill, int type) {
    m_pPassiveObj = skill;
    m_nPassiveBufferType = type;
}

float BufferObject::getLeftTime() const {
    return std::max(0.0f, m_fDuration - m_fElapsedTime);
}

int BufferObject::getHpShield(int damageType) const {
    const int type = getBuffData().m_nHpShieldType;
    // Shield type 3 stands against each damage type, another type only against its own; otherwise
    // the shield counts as 0.
    return type == damageType || type == 3 ? m_nLeftHpShieldValue : 0;
}

void BufferObject::acvity() {
    const BufferData& row = getBuffData();
    // Blows wear down this copy, while the level data keeps the full value.
    m_nLeftHpShieldValue = wholeNumber(m_FinalData.m_fHpShieldValue);
    m_fHpShieldRecoverPercent = m_FinalData.m_fHpShieldRecoverPercent;
    if (!row.m_szFlyOutPic.empty()) {
        engine::Node* picture = createFlyOutSp(row.m_szFlyOutPic);
        if (!picture) engine::log("buffer im effect file not fount: %s", row.m_szFlyOutPic.c_str());
        m_pOwner->ShowNumber(picture);
    }
    // The bone and mode lists may be shorter than the id list. Ids 12, 0, 15 with the single bone
    // "head" and no modes give 12 on "head" and 15 on "-1", both with mode 1; the 0 is skipped.
    for (size_t i = 0; i < row.m_vecEffectId.size(); ++i) {
        if (row.m_vecEffectId[i] <= 0) continue;
        const std::string bone = i < row.m_vecEffectBone.size() ? row.m_vecEffectBone[i] : "-1";
        const int mode = i < row.m_vecEffectMode.size() ? row.m_vecEffectMode[i] : 1;
        m_pOwner->m_pBufferManager->addBufferEffect(row.m_vecEffectId[i], bone, mode, row.m_bEffectOnAvatar);
    }
    // From here on Tick counts and Destroy has something to undo; a buffer that was never started
    // leaves the shared effects and the avatar alone.
    m_bActivity = true;
    if (row.m_bBreakSkill) EffectBreakSkill::Break(m_pOwner, true, true);
    if (row.m_nAvatarChangeId != -1) m_pOwner->ChangeAvatar(row.m_nAvatarChangeId);
}

void BufferObject::Tick() {
    if (!m_bActivity) return;
    m_fElapsedTime += TimeSystem::m_pMySelf->GetLastTickTime();
    if (m_fElapsedTime - m_fLastTriggerTime >= 1) {
        // Advancing by one second instead of to the elapsed time keeps the beats from drifting.
        // With ticks of 0.75 s they fall at 1.5, 2.25 and 3.0. A long tick still gives one beat,
        // and the rest follow in later ticks.
        m_fLastTriggerTime += 1;
        actEverySecond();
    }
    // Checked after the beat, so a buffer of 3 s still gives the beat due at its very end.
    if (isUsedUp() || m_fElapsedTime >= m_fDuration) SetIsValid(false);
}

bool BufferObject::isUsedUp() const {
    // Type -1 means no shield at all; without this test such buffers would count as used up at
    // once, having 0 left.
    return getBuffData().m_nHpShieldType != -1 && m_nLeftHpShieldValue < 1;
}

// The holder may lose his buffers by what this one does to him, or die of it: then it is over.
void BufferObject::actEverySecond() {
    const BufferData& row = getBuffData();
    const std::vector<float>& values = m_FinalData.m_vecPerSecondValue;
    // Validity is checked before each value because the one before may have ended this buffer.
    for (size_t i = 0; i < row.m_vecPerSecondKind.size() && i < values.size() && GetIsValid(); ++i) {
        const int value = wholeNumber(values[i]);
        if (row.m_vecPerSecondKind[i] == 1) m_pOwner->AddBlood(value, -1);
        if (row.m_vecPerSecondKind[i] == 2) m_pOwner->AddEnergy(value);
    }
    if (!GetIsValid() || m_pOwner->IsDead() || row.m_nPerSecondSkill != 1) return;
    SkillData skill;
    skill.m_pSkillItem = SkillDataManager::m_pMySelf->GetSkillById(row.m_nPerSecondSkillId);
    skill.m_nLevel = m_nLevel;
    // The holder launches the skill, but with the camp of the giver as kept by setSourceId.
    m_pOwner->LaunchSkill(skill, nullptr, 0, m_nSourceCamp);
}

void BufferObject::Destroy() {
    if (m_bActivity) {
        const BufferData& row = getBuffData();
        if (row.m_nAvatarChangeId != -1) m_pOwner->RecoverAvatar();
        for (int effectId : row.m_vecEffectId)
            if (effectId > 0) m_pOwner->m_pBufferManager->removeBufferEffect(effectId);
    }
    // Type 1 lies on somebody other than the skill's owner, so the skill must strike this holder
    // from its records. After forgetPassive neither this step nor the next one runs.
    if (m_pPassiveObj && m_nPassiveBufferType == 1) m_pPassiveObj->removeAttached(m_pOwner, false);
    // Whatever else took it away: only wear and, where it is meant so, a blow end it.
    if (m_pPassiveObj && m_nPassiveBufferType == 0 && !isUsedUp() && !getBuffData().m_bInjuredDel)
        m_pPassiveObj->renewOwn();
    IObject::Destroy();
}
