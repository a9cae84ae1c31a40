/*
 * Looks for the lead in two places, the player's own data and the heroes of FightDisplayManager,
 * which count only while that singleton exists. His skills depend on the mode of the running
 * battle.
 */
#include "logic/frame/Lead.h"

#include "logic/frame/BaseScene.h"
#include "logic/frame/FightDisplayManager.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/BattleModes.h"
#include "state/HeroData.h"
#include "state/LocalPlayerDataManager.h"

// -1 is refused before the comparison, so it can't match a main hero's id that is -1 as well.
bool isDemoLeadId(int64_t heroId) {
    const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
    return demo && heroId != -1 && heroId == demo->GetMainHeroID();
}

bool isLeadId(int64_t heroId) {
    return (heroId != -1 && heroId == localPlayer().GetMainHeroID()) || isDemoLeadId(heroId);
}

FighterObject* getLeadFighter() {
    if (FighterObject* lead = objects().getMainHero()) return lead;
    const FightDisplayManager* demo = FightDisplayManager::m_pMySelf;
    return demo ? objects().GetPlayerFighterById(demo->GetMainHeroID()) : nullptr;
}

bool isDemoFight() {
    return currentMode().isScripted;
}

std::array<int, 4> battleSkills(const HeroData& lead) {
    const BaseScene* battle = currentBattle();
    // A mode may leave skillGroup empty; then, as without a battle, the hero's current group
    // counts.
    const bool hasOwn = battle && battle->mode().skillGroup;
    return lead.GetSkillGroup(hasOwn ? battle->mode().skillGroup() : lead.GetCurrentSkillGroup());
}
