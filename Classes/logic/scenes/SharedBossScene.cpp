#include "logic/scenes/SharedBossScene.h"

#include <algorithm>

#include "logic/fighters/FighterObject.h"
#include "logic/frame/ObjectManager.h"

SceneLogic* SharedBossScene::AddSceneLogic() {
    return new SharedBossLogic(this);
}

void SharedBossScene::LogicTick(float dt) {
    ModeScene::LogicTick(dt);
    bossTopBarTick();
}

void SharedBossScene::changeMonsterHpValue(long long life) {
    const int64_t damage = static_cast<SharedBossLogic&>(*m_pSceneLogic).takeAnswer(life);
    if (damage > 0 && IsSceneActivity()) showOthersDamage(damage);
}

void SharedBossScene::onDamageReportLost() {
    static_cast<SharedBossLogic&>(*m_pSceneLogic).loseAnswer();
}

// --- The referee ---

void SharedBossLogic::SetActivity(bool active) {
    ModeSceneLogic::SetActivity(active);
    if (!active || m_llBossId) return;
    m_llBossId = mode().boss().fighterId;
    if (const FighterObject* boss = getBoss()) m_llStartLife = boss->m_Prop.m_nHp;
}

FighterObject* SharedBossLogic::getBoss() const {
    return ObjectManager::m_pMySelf->GetAliveFighterById(m_llBossId);
}

int64_t SharedBossLogic::getDamage() const {
    const FighterObject* boss = getBoss();
    const int64_t left = boss ? boss->m_Prop.m_nHp : 0;
    return std::max<int64_t>(m_llStartLife - left - m_llOthersDamage, 0);
}

void SharedBossLogic::Tick(float dt) {
    constexpr float kReportAfter = 5;
    ModeSceneLogic::Tick(dt);
    if (!m_bActivity || !mode().reportDamage) return;
    m_fSinceReport += dt;
    const FighterObject* boss = getBoss();
    if (m_fSinceReport < kReportAfter || m_bReporting || !boss) return;
    m_fSinceReport = 0;
    m_bReporting = true;
    m_llReportedLife = boss->m_Prop.m_nHp;
    mode().reportDamage(getDamage());
}

int64_t SharedBossLogic::takeAnswer(int64_t life) {
    if (!m_bReporting) return 0;
    m_bReporting = false;
    FighterObject* boss = getBoss();
    const int64_t others = std::max<int64_t>(m_llReportedLife - life, 0);
    if (boss && others > 0) {
        m_llOthersDamage += std::min(others, boss->m_Prop.m_nHp);
        boss->SetBlood(boss->m_Prop.m_nHp - others);
        if (boss->m_Prop.m_nHp < 1) boss->Die(nullptr, false, nullptr);
    }
    sendHeldBackResult();
    return others;
}

void SharedBossLogic::loseAnswer() {
    m_bReporting = false;
    sendHeldBackResult();
}

void SharedBossLogic::sendResult(bool won) {
    m_bWon = won;
    m_bResultWaits = true;
    if (!m_bReporting) sendHeldBackResult();
}

void SharedBossLogic::sendHeldBackResult() {
    if (!m_bResultWaits) return;
    m_bResultWaits = false;
    mode().reportBoss(m_bWon, getDamage());
}
