#include <algorithm>
#include <cmath>

#include "logic/fighters/BufferObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/skills/BaseSkillObject.h"
#include "logic/skills/SkillFactory.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"

// What a fighter casts, from its beginning to its end, and what sets off skills besides his own wish.

// --- His cast ---

void FighterObject::BeginCast(BaseSkillObject& cast) {
    if (m_pCurSkill && m_pCurSkill != &cast) {
        // Else his normal attack would wait for an arm that never comes down.
        if (IsInCommonAttack()) m_pCurSkill->SetSkillBeBreak(true);
        m_pCurSkill->PushCommand(eCommand_AniEnd, nullptr);
        SetMaskTop(false);  // also if it hasn't listened: it had not begun to act
    }
    m_pCurSkill = &cast;
    cast.SetSource(this);
    cast.Run();
    m_pKillSkill = nullptr;
    if (m_pCurSkill != &cast || !cast.NeedsCaster()) return;
    m_bSkillCasting = !cast.IsNormalAttack();
    SetFighterState(eFighterState_Cast);
}

bool FighterObject::EndCast(BaseSkillObject& cast) {
    if (m_pCurSkill != &cast) return false;
    m_pCurSkill = nullptr;
    SetFighterState(eFighterState_Stand);
    OnSkillFinish(cast.GetSkillData());
    if (m_pCurSkill) return true;  // he has begun another one at once
    m_bSkillCasting = false;
    SetMaskTop(false);
    return true;
}

bool FighterObject::BreakCast() {
    const engine::Ref<BaseSkillObject> cast = m_pCurSkill.get();
    if (!cast) return false;
    cast->SetSkillBeBreak(true);
    cast->PushCommand(eCommand_AniEnd, nullptr);
    EndCast(*cast);  // one that had not begun to act doesn't listen
    PlayAnimation(GetAnimationName(AvatarData::Stand), true);
    SetFighterState(eFighterState_Stand);
    return true;
}

void FighterObject::BreakCastSoon(BaseSkillObject* skill) {
    m_pKillSkill = skill;
}

void FighterObject::SetMaskTop(bool on) {
    if (m_bMaskTop == on) return;
    m_bMaskTop = on;
    if (BaseScene* scene = currentBattle()) on ? scene->addMaskRef() : scene->releaseMaskRef();
}

bool FighterObject::LaunchSkill(const SkillData& skill, FighterObject* target, float range, int camp) {
    BaseSkillObject* cast = SkillFactory::CreateSkill(&skill);
    if (!cast) return false;
    cast->SetSkillCamp(camp);
    if (target) {
        cast->SetSkillTarget({target});
        cast->SetSkillTargetFixedRange(range);
    }
    if (cast->NeedsCaster()) {
        BeginCast(*cast);
    } else {
        cast->SetSource(this);
        cast->Run();
    }
    return true;
}

// --- What sets off skills ---

// The linked skill of the one that did it comes first, then his own that wait for such a moment.
bool FighterObject::FireTriggers(const TriggerEvent& event) {
    const engine::Ref<FighterObject> kept = this;
    bool launched = false;
    const auto launch = [&](const SkillData& skill, const SkillItemData& row) {
        launched |= LaunchSkill(skill, row.m_bLinkedAtTrigger ? event.other : nullptr, event.range);
    };
    const SkillItemData* cause = event.skill ? event.skill->m_pSkillItem : nullptr;
    if (cause && cause->m_bPassive && cause->m_nPassiveTrigger == event.trigger &&
        (event.trigger == SkillItemData::Strikes || IsSetOff(*cause, event)))
        launch({SkillDataManager::m_pMySelf->GetSkillById(cause->m_nLinkedSkillId), event.skill->m_nLevel},
               *cause);
    if (event.trigger == SkillItemData::StrikesMarked) return launched;  // only linked ones wait for this

    for (size_t i = 0; i < m_Prop.m_vecSkill.size(); ++i) {
        const SkillData skill = m_Prop.m_vecSkill[i];
        const SkillItemData* row = skill.m_pSkillItem;
        if (row && !row->m_bPassive && row->m_nPassiveTrigger == event.trigger && IsSetOff(*row, event))
            launch(skill, *row);
    }
    return launched;
}

// Draws for each of its triggers that is meant, until one says yes.
bool FighterObject::IsSetOff(const SkillItemData& row, const TriggerEvent& event) {
    const auto isMeant = [&](const SkillItemData::TriggerData& trigger) {
        switch (event.trigger) {
            case SkillItemData::Strikes:
                return trigger.m_nSkillId == event.skill->m_pSkillItem->m_nId;
            case SkillItemData::StrikesMarked:
                return event.other->m_pBufferManager->isHasBufferTemplateId(trigger.m_vecBuff);
            case SkillItemData::LosesLife:
                return event.lifeBefore >= trigger.m_fLifeShare && event.lifeAfter < trigger.m_fLifeShare &&
                       CountLifeShare(trigger.m_fLifeShare);
        }
        return true;
    };
    return std::any_of(row.m_vecTriggerSkill.begin(), row.m_vecTriggerSkill.end(), [&](const auto& trigger) {
        return isMeant(trigger) && rollChance(trigger.m_fChance);
    });
}

// Each share of his hit points counts once in a battle, whatever the draw says.
bool FighterObject::CountLifeShare(float share) {
    if (std::any_of(m_vecHpTriggered.begin(), m_vecHpTriggered.end(),
                    [share](float done) { return std::abs(done - share) < 1e-6f; }))
        return false;
    m_vecHpTriggered.push_back(share);
    return true;
}

void FighterObject::DetectPassiveSkillLessBloodTrigger(int damage) {
    if (m_Prop.m_nMaxHp <= 0) return;
    const auto share = [this](int64_t hp) { return float(double(hp) / double(m_Prop.m_nMaxHp)); };
    FireTriggers(
        {SkillItemData::LosesLife, nullptr, nullptr, 0, share(m_Prop.m_nHp), share(m_Prop.m_nHp - damage)});
}

// The last thing he does: any of his skills but the normal attack may be meant for it, also one that he uses
// in turn.
bool FighterObject::DetectPassiveSkillDieTrigger() {
    for (size_t i = 1; i < m_Prop.m_vecSkill.size(); ++i) {
        SkillData& skill = m_Prop.m_vecSkill[i];
        const SkillItemData* row = skill.m_pSkillItem;
        if (!row || row->m_nPassiveTrigger != SkillItemData::OwnerDies) continue;
        if (!IsSetOff(*row, {SkillItemData::OwnerDies})) continue;
        Attack(&skill);
        m_bDieSkillCast = true;
        return true;
    }
    return false;
}
