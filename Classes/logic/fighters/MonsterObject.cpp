/*
 * Builds an enemy from its table row and runs it in battle. Init loads the properties, then the
 * looks, then an AI and its state machine chosen by the battle mode, and at last the bars. In a
 * frame the body moves first, then the machine and the AI think. In the story a second pair of
 * pointers leads to the same two objects, and their being set is what makes it walk home and
 * answer blows.
 */
#include "logic/fighters/MonsterObject.h"

#include "engine/DrawNodes.h"
#include "logic/ai/AI_Type1.h"
#include "logic/ai/AI_Type4.h"
#include "logic/ai/MonsterAI_TowerDefence.h"
#include "logic/ai/MonsterStateMachine_AI_Type1.h"
#include "logic/ai/MonsterStateMachine_AI_Type4.h"
#include "logic/ai/MonsterStateMachine_TowerDefence.h"
#include "logic/fighters/MonsterRecord.h"
#include "logic/frame/BaseScene.h"
#include "logic/hud/BossTopBar.h"
#include "logic/hud/FighterTopBar.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/SkillManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LoggerSystem.h"
#include "tables/MediaTables.h"

MonsterObject::MonsterObject() {
    m_eObjectType = eObjectType_Monster;
    m_eFighterCamp = eFighterCamp_Enemy;
}

MonsterObject::~MonsterObject() = default;

bool MonsterObject::Init(int monsterId, int64_t objectId) {
    // Has to come first: the skeleton, the skills, the mind and SetScene all read the row or what
    // it filled in. For an unknown id Init fails here with nothing built.
    m_pRow = LoadFighterData(m_Prop, monsterId);
    if (!m_pRow || !MoveableFighterObject::Init(monsterId, objectId)) return false;
    if (localPlayer().getCollisionAreaViable()) {
        const float side = float(m_Prop.m_nBodyWidth);
        auto* area = engine::ColorLayer::create({200, 200, 200, 200}, side, side);
        area->setPosition(-side / 2, -side / 2);
        addChild(area);
    }
    CreateSkeletonAnimation(m_pBodySkeleton, m_Prop.m_nAvatarId, m_pRow->m_bSkeletonFlag);
    InitPassiveSkill(m_pRow->m_vecSkillId);
    makeMind();
    SetFighterFace(eFighterFace_Left);
    addMonsterTopBar(*this);
    // After the bar over its head exists, because for a boss SetScene hides that one and asks the
    // scene for the big one.
    SetScene(currentBattle());
    return true;
}

template <class AI, class Machine>
AI& MonsterObject::setMind(std::unique_ptr<AI> ai) {
    // Taken before the move below, which leaves `ai` empty; the object itself stays where it is,
    // so what the machine was given remains valid.
    AI& mind = *ai;
    mind.SetAIHolder(this);
    m_pStateMachine = std::make_unique<Machine>(mind);
    m_pStateMachine->SetSource(this);
    m_pObjectAI = std::move(ai);
    return mind;
}

void MonsterObject::makeMind() {
    const BaseScene* battle = currentBattle();
    if (!battle) return;
    const AiConfigData* config = getAiConfig(*m_pRow);
    // No config gives -1, the plain guard of the story. A config with, say, type 2 gets no mind
    // there: the line is logged, both pairs of pointers stay null and Tick ends before thinking.
    const int type = config ? config->m_nAiType : -1;
    switch (battle->mode().monsters) {
        case BattleMode::Minds::Story:
            if (type == -1) {
                m_pGuardAI = &setMind<MonsterAI, MonsterStateMachine>(std::make_unique<MonsterAI>());
            } else if (type == 1) {
                auto& ai =
                    setMind<AI_Type1, MonsterStateMachine_AI_Type1>(std::make_unique<AI_Type1>(*config));
                ai.SetStateMachine(static_cast<MonsterStateMachine*>(m_pStateMachine.get()));
                m_pGuardAI = &ai;
            } else if (type == 4) {
                m_pGuardAI =
                    &setMind<AI_Type4, MonsterStateMachine_AI_Type4>(std::make_unique<AI_Type4>(*config));
            } else {
                LoggerSystem::LogError("MonsterId: %d, SceneType: eSceneType_Fight, AiType: %d\n",
                                       m_Prop.m_nTemplateId, type);
                return;
            }
            // The story branches that get here have made a MonsterStateMachine or a kind of it, so
            // the cast holds. It is set together with m_pGuardAI, which is why Tick tests just the
            // AI before it uses the machine.
            m_pGuardMachine = static_cast<MonsterStateMachine*>(m_pStateMachine.get());
            return;
        case BattleMode::Minds::Duel:
            // The same mind as the story's plain guard, but without the guard pointers: Tick
            // doesn't send it home and a blow doesn't wake it through BeAttacked.
            setMind<MonsterAI, MonsterStateMachine>(std::make_unique<MonsterAI>());
            return;
        case BattleMode::Minds::Defence:
            setMind<MonsterAI_TowerDefence, MonsterStateMachine_TowerDefence>(
                std::make_unique<MonsterAI_TowerDefence>(type == 3));
    }
}

void MonsterObject::Tick() {
    MoveableFighterObject::Tick();
    if (m_pGuardAI && !IsDead() && m_eFighterState != eFighterState_InAir && !m_pGuardAI->IsInHomeRange())
        m_pGuardMachine->ChangeStateTo(eBaseState_Back);
    if (IsDead() || !m_bIsActive) return;
    if (m_eFighterState == eFighterState_Hidden) {
        setLocalZ(getLocalZ() + MapLayerEx::kMaskZ);
        return;
    }
    if (!m_pStateMachine) return;
    m_pStateMachine->Tick();
    m_pObjectAI->Tick();
}

void MonsterObject::PushCommand(int animationSlot, std::function<void()> done, bool flag) {
    if (!GetIsAniCtrl()) return;
    MoveableFighterObject::PushCommand(animationSlot, std::move(done), flag);
    constexpr int kWithEntrance = 2;
    // Kind 1 is a boss as well and gets the bar in SetScene, but this effect is for kind 2 alone.
    if (animationSlot == AvatarData::Enter && m_pRow->m_nBossKind == kWithEntrance) playEnterEffect();
}

void MonsterObject::playEnterEffect() {
    if (m_pRow->m_nEnterEffectId <= 0) return;
    if (engine::Node* effect = CreateEffectFromCache(m_pRow->m_nEnterEffectId))
        AddEffect(effect, "-1", 1, true);
}

void MonsterObject::TimeAttack(int64_t ticks) {
    if (!m_bIsActive || (m_pGuardAI && m_pGuardAI->IsReadyEscape())) return;
    MoveableFighterObject::TimeAttack(ticks);
}

// Whoever is struck in the story answers, also when the attacker is too far away to be discovered.
void MonsterObject::BeAttacked(FighterObject* attacker, int amount, int damageType) {
    MoveableFighterObject::BeAttacked(attacker, amount, damageType);
    // Blows of 0 don't wake it, nor does a blow on the way home: Tick would send it back again in
    // the next frame while it is out of range, and it would waver between the two.
    if (m_pGuardMachine && amount > 0 && !m_pGuardMachine->IsInFightState() &&
        m_pGuardMachine->GetCurrentState() != eBaseState_Back && m_eFighterState != eFighterState_InAir) {
        m_pGuardMachine->SetIsInFightState(true);
        m_pGuardMachine->ChangeStateTo(eBaseState_Fight);
    }
    showBossLife(true);
}

void MonsterObject::SetBlood(int64_t value) {
    MoveableFighterObject::SetBlood(value);
    showBossLife(false);
}

void MonsterObject::SetBloodPercent(int percent) {
    MoveableFighterObject::SetBloodPercent(percent);
    showBossLife(false);
}

void MonsterObject::showBossLife(bool animate) {
    if (m_pBossTopBar) m_pBossTopBar->setCurrentHp(m_Prop.m_nHp, animate);
}

void MonsterObject::AddEnergy(int amount) {
    if (IsDead()) return;
    MoveableFighterObject::AddEnergy(amount);
    if (m_pBossTopBar)
        m_pBossTopBar->setEnergPercentage(float(m_Prop.m_nEnergy) * 100 / float(m_Prop.m_nMaxEnergy), true);
}

void MonsterObject::SetScene(BaseScene* scene) {
    MoveableFighterObject::SetScene(scene);
    const bool isBoss = m_pRow->m_nBossKind == 1 || m_pRow->m_nBossKind == 2;
    if (!scene || !isBoss || m_eFighterCamp != eFighterCamp_Enemy) return;
    if (m_pTopBar) m_pTopBar->setVisible(false);
    m_pBossTopBar = scene->addBossTopBar(m_nObjectId);
}

void MonsterObject::NotifyWinLose(int result) {
    MoveableFighterObject::NotifyWinLose(ResultOfCamp(result));
}
