/*
 * Adds the team boss's opening, notices and way out to the shared boss battle. OnEnter starts the
 * fight directly, and FightBegin announces the bonuses shortly afterwards from the team boss data.
 * The setting kTeamBossSceneLeft is false from OnEnter until OnFinish sets it again.
 */
#include "logic/scenes/TeamBossFightScene.h"

#include "engine/Actions.h"
#include "state/HeroDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "tables/HeroTables.h"
#include "tables/TeamBossTables.h"
#include "ui/WidgetTip.h"

namespace {

enum TextId { kBattlePointBonus = 213, kSerialHitBonus = 214, kHeroBonus = 215 };
const engine::Color3B kYellow{255, 255, 0}, kGreen{35, 255, 40}, kCyan{0, 255, 255};

void push(int event, const char* parameter) {
    EventSystem::m_pMySelf->PushEvent(event, parameter);
}

// The first of the party with this template who has a bonus of his own.
void tellBonusOf(int templateId) {
    for (int64_t heroId : currentMode().getParty()) {
        const HeroData* hero = heroes().GetDataByUId(heroId);
        if (!hero || hero->GetTemplateId() != templateId) continue;
        const auto bonus = teamBoss().m_mapHeroPlus.find(heroId);
        if (bonus != teamBoss().m_mapHeroPlus.end())
            WidgetTip::ShowTip(langText(kHeroBonus, hero->GetName(), bonus->second.m_nFixPlus), kCyan);
        // The search stops at the first hero with this template, whether or not he has a bonus, so
        // each template gives one tip at most.
        return;
    }
}

void tellBonuses() {
    // Without any hero bonus the two general tips are left out as well.
    if (teamBoss().m_mapHeroPlus.empty()) return;
    WidgetTip::ShowTip(langText(kBattlePointBonus, teamBoss().m_nBpPlus), kYellow);
    WidgetTip::ShowTip(langText(kSerialHitBonus, teamBoss().m_nSerialHitPlus), kGreen);
    const BossPlusData* period =
        TDataManager<BossPlusData>::m_pMySelf->GetDataByID(teamBoss().GetCurrentPeriodId());
    // The general tips are already out by now; an unknown period only drops those of single
    // heroes.
    if (!period) return;
    for (int templateId : period->m_vecHeroId)
        tellBonusOf(templateId);
}

}  // namespace

void TeamBossFightScene::OnEnter() {
    SharedBossScene::OnEnter();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTeamBossSceneLeft, false);
    push(EventId::kShowExplore, "2");  // its window has the clock only
    FightBegin();
}

void TeamBossFightScene::showOthersDamage(int64_t damage) {
    // The notice is held back while the last report carried no damage of the player's own. The
    // boss has lost the life all the same, since takeAnswer runs before this.
    if (static_cast<SharedBossLogic&>(*m_pSceneLogic).getReportedDamage() != 0)
        SharedBossScene::showOthersDamage(damage);
}

void TeamBossFightScene::FightBegin() {
    SharedBossScene::FightBegin();
    EventSystem::m_pMySelf->PushEvent(EventId::kFightBegins);
    runAction(engine::sequence({engine::delay(0.8f), engine::call(tellBonuses)}));
}

void TeamBossFightScene::OnFinish() {
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTeamBossSceneLeft, true);
    // The base sets the place and the next procedure first; the two windows are asked for after
    // that.
    SharedBossScene::OnFinish();
    EventSystem::m_pMySelf->PushEvent(EventId::kShowTeamBossChallenge);
    push(EventId::kShowTeamBossPopUp, "1");  // the points that it has brought
}
