/*
 * Keeps one player's copy of a shared boss in step with the server. SharedBossLogic reports the
 * player's damage at intervals, and the scene passes each answer or refusal back to it through
 * changeMonsterHpValue and onDamageReportLost. An answer takes the damage of others off the local
 * boss and releases a final result that was held back meanwhile. Reports and result both use
 * getDamage, so the start life and the others' total must be right before either goes out.
 */
#include "logic/scenes/SharedBossScene.h"

#include <algorithm>
#include <limits>

#include "engine/Layout.h"
#include "engine/Log.h"
#include "logic/fighters/FighterObject.h"
#include "logic/frame/ObjectManager.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "tables/MonsterTables.h"
#include "ui/AnimationEx.h"
#include "ui/Form.h"

bool SharedBossScene::Init(eSceneSubType subType) {
    // Looked up by the argument, as the base Init has not run yet.
    const BattleMode& mode = battleMode(subType);
    const int boss = mode.boss ? mode.boss().monsterId : 0;
    if (!MonsterDataManager::m_pMySelf->GetDataById(boss)) {
        engine::log("SharedBossScene: there is no boss %d", boss);
        return false;
    }
    return ModeScene::Init(subType);
}

SceneLogic* SharedBossScene::AddSceneLogic() {
    return new SharedBossLogic(this);
}

void SharedBossScene::LogicTick(float dt) {
    ModeScene::LogicTick(dt);
    bossTopBarTick();
}

void SharedBossScene::changeMonsterHpValue(long long life) {
    // The cast is unchecked: a derived scene that overrides AddSceneLogic must still make a
    // SharedBossLogic.
    const int64_t damage = static_cast<SharedBossLogic&>(*m_pSceneLogic).takeAnswer(life);
    if (damage > 0 && IsSceneActivity()) showOthersDamage(damage);
}

void SharedBossScene::onDamageReportLost() {
    static_cast<SharedBossLogic&>(*m_pSceneLogic).loseAnswer();
}

void SharedBossScene::ShowFailed() {
    // A fight that is still running is stopped first, so that its referee neither decides it nor
    // reports again.
    if (m_pSceneLogic->isActive()) {
        m_pSceneLogic->SetActivity(false);
        stopFighters();
        EventSystem::m_pMySelf->PushEvent(EventId::kJumpOverGuide);
        EventSystem::m_pMySelf->PushEvent(EventId::kFightEnded);
    }
    ModeScene::ShowFailed();
}

void SharedBossScene::showOthersDamage(int64_t damage) {
    constexpr int kFlash = 1100;
    const std::string layout = othersNotice();
    if (layout.empty()) return;
    if (!m_pOthersNotice) {
        m_pOthersNotice = engine::layout::load("ql_resource/ui/" + layout);
        if (!m_pOthersNotice) return;
        AddUIChild(m_pOthersNotice);
    }
    const Form notice(m_pOthersNotice);
    notice.setText("BitmapLabel_4", damage);
    engine::layout::play(layout, "Animation0");
    engine::Widget* sign = notice.find("Image_1");
    CreateEffectBodyEx(kFlash, sign, 0, sign->getMiddle(), false, true);
}

// --- The referee ---

void SharedBossLogic::SetActivity(bool active) {
    ModeSceneLogic::SetActivity(active);
    // The start life is taken once. Activating again after a pause must not replace it, or damage
    // done before would be lost.
    if (!active || m_llBossId) return;
    m_llBossId = mode().boss().fighterId;
    if (const FighterObject* boss = getBoss()) m_llStartLife = boss->m_Prop.m_nHp;
}

FighterObject* SharedBossLogic::getBoss() const {
    return objects().GetAliveFighterById(m_llBossId);
}

int64_t SharedBossLogic::getDamage() const {
    const FighterObject* boss = getBoss();
    const int64_t left = boss ? boss->m_Prop.m_nHp : 0;
    // With 1000 at the start, 600 left and 150 from others, the player has done 250. A fallen boss
    // counts as 0 left.
    return std::max<int64_t>(m_llStartLife - left - m_llOthersDamage, 0);
}

void SharedBossLogic::Tick(float dt) {
    constexpr float kReportAfter = 5;
    ModeSceneLogic::Tick(dt);
    if (!m_bActivity || !mode().reportDamage) return;
    m_fSinceReport += dt;
    const FighterObject* boss = getBoss();
    // The time keeps adding up while an answer is out, so the next report may follow in the first
    // Tick after it.
    if (m_fSinceReport < kReportAfter || m_bReporting || !boss) return;
    m_fSinceReport = 0;
    m_bReporting = true;
    m_llReportedLife = boss->m_Prop.m_nHp;
    m_llReportedDamage = getDamage();
    mode().reportDamage(m_llReportedDamage);
    // Must come straight after the report, before another request becomes the last one.
    m_llReport = lastRequest();
}

int64_t SharedBossLogic::takeAnswer(int64_t life) {
    if (!m_bReporting) return 0;
    m_bReporting = false;
    // Compared with the life at the time of the report, not now, as the player has struck since.
    // If he had 600 then and the answer is 550, others have done 50.
    const int64_t others = std::max<int64_t>(m_llReportedLife - std::max<int64_t>(life, 0), 0);
    m_llOthersDamage += others;
    FighterObject* boss = getBoss();
    if (boss && others > 0) {
        // He takes it as a blow, which his skills may answer. What is more than a blow can be, or comes while
        // the battle stands still, he just loses.
        const int64_t most = boss->IsCanHpEnergyChange() ? std::numeric_limits<int>::max() : 0;
        // Of 3000000000, a blow carries 2147483647 and SetBlood takes the other 852516353
        // beforehand.
        const int64_t blow = std::min(others, most);
        boss->SetBlood(boss->m_Prop.m_nHp - (others - blow));
        boss->BeAttacked(nullptr, int(blow), -1);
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
    // With a report still open, the result stays held until takeAnswer or loseAnswer sends it.
    if (!m_bReporting) return sendHeldBackResult();
    if (isOpen(m_llReport)) awaitReply(m_llReport, EventId::kRequestSent);
}

void SharedBossLogic::sendHeldBackResult() {
    if (!m_bResultWaits) return;
    // Cleared before sending, so each result goes out once.
    m_bResultWaits = false;
    mode().reportBoss(m_bWon, getDamage());
}
