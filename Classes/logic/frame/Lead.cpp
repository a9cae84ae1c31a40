#include "logic/frame/Lead.h"

#include "logic/frame/FightDisplayManager.h"
#include "logic/frame/ObjectManager.h"
#include "state/HeroData.h"
#include "state/HeroLeagueDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"

bool isDemoLeadId(int64_t heroId) {
    const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
    return demo && heroId != -1 && heroId == demo->GetMainHeroID();
}

bool isLeadId(int64_t heroId) {
    return (heroId != -1 && heroId == LocalPlayerDataManager::m_pMySelf->GetMainHeroID()) ||
           isDemoLeadId(heroId);
}

FighterObject* getLeadFighter() {
    if (FighterObject* lead = ObjectManager::m_pMySelf->getMainHero()) return lead;
    const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
    return demo ? ObjectManager::m_pMySelf->GetPlayerFighterById(demo->GetMainHeroID()) : nullptr;
}

bool isDemoFight() {
    return VariableSystem::m_pMySelf->GetVariable(SettingKey::kDemoFightRunning);
}

std::array<int, 4> battleSkills(const HeroData& lead) {
    const IScene* scene = SceneManager::m_pMySelf->GetCurrentScene();
    const auto subType = scene ? scene->getSceneSubType() : IScene::eSceneSubType_None;
    if (subType == IScene::eSceneSubType_Arena) return lead.GetSkillGroup(SkillGroup::ArenaAttack);
    if (subType == IScene::eSceneSubType_HeroLeague)
        return lead.GetSkillGroup(SkillGroup::League1 +
                                  HeroLeagueDataManager::m_pMySelf->m_nCurrentFormation - 101);
    return lead.GetSkillGroup(lead.GetCurrentSkillGroup());
}
