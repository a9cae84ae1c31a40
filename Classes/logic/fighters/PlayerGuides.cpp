#include "engine/Actions.h"
#include "logic/fighters/PlayerObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/ControlLayer.h"
#include "logic/scenes/BattleModes.h"
#include "state/JourneySceneDataManager.h"
#include "systems/SoundSystem.h"
#include "tables/JourneyTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"

// The lead's part in the lessons of the scripted battle and of the first two stages. They are numbered as in
// the table of guides.

namespace {

enum Guide { Walk = 3, FirstSkill = 4, SecondSkill = 5, ThirdSkill = 6, RoleSkill = 7, Farewell = 8 };

bool isGuide(int type, int step) {
    const GuideSystem& guides = *GuideSystem::m_pMySelf;
    return guides.GetCurrentGuidingType() == type && guides.GetCurrentGuidingStep() == step;
}

// The player fights this stage as the newest one.
bool isCurrentAndMaxBattle(int stage) {
    const JourneySceneDataManager& story = journey();
    const JourneySingleData* row = story.getJourneySingleData();
    if (stage < 0 || !row || row->m_nId != stage) return false;
    const int type = row->m_Group.m_nType;
    return (type == JourneyType::Normal || type == JourneyType::Elite) &&
           story.isNextJourneyIdAndJourneyType(stage, type);
}

}  // namespace

void PlayerObject::DetectGuides() {
    if (getPositionX() > 215 && isGuide(Walk, 0)) GuideSystem::m_pMySelf->Next();
    if (IsStandingForGuide()) moveToPoint({});
}

// He waits for the player to use another button.
bool PlayerObject::IsStandingForGuide() const {
    const int type = GuideSystem::m_pMySelf->GetCurrentGuidingType();
    return (isGuide(Walk, 1) || (type >= FirstSkill && type <= RoleSkill)) && isDemoFight();
}

void PlayerObject::DetectAttackGuide() {
    if (isGuide(Walk, 1)) GuideSystem::m_pMySelf->Next();
}

bool PlayerObject::onClick(int64_t heroId, int index) {
    const int type = GuideSystem::m_pMySelf->GetCurrentGuidingType();
    if (type >= SecondSkill && type <= RoleSkill && (isCurrentAndMaxBattle(1) || isCurrentAndMaxBattle(2)))
        objects().setAcivity(true);
    if (isDemoFight() && type == FirstSkill) {
        if (m_pScene) m_pScene->FightResume();
        SoundSystem::m_pMySelf->RecordBackgroundMusic();
        SoundSystem::m_pMySelf->FadeoutBackgroundMusic(1);
    }
    GuideSystem::m_pMySelf->Next();
    return UseSkill(index);
}

void PlayerObject::DetectSkillGuides(const SkillData& skill) {
    if (!m_pScene) return;
    if (GetBattleMode().isScripted && skill.m_bRoleSkill) GuideSystem::m_pMySelf->StartGuide(Farewell);
    if (!GetBattleMode().isStory || skill.m_nSlotIndex != 2 || !isCurrentAndMaxBattle(1)) return;
    // The stroke that wins the battle teaches nothing more: the lesson would lie over the result.
    if (m_pScene->GetFightState() != BaseScene::eFightState_fighting) return;
    if (!GuideSystem::m_pMySelf->StartGuide(ThirdSkill)) return;
    SetEnergy(kLeadEnergy);
    objects().setAcivity(false);
    setControlButtonState(true);
}

void PlayerObject::BeAttacked(FighterObject* attacker, int amount, int damageType) {
    HeroObject::BeAttacked(attacker, amount, damageType);
    const bool isTaught = GuideSystem::m_pMySelf->GetCurrentGuidingType() == FirstSkill;
    if (amount > 0 && !m_bDemoHitDone && !isTaught && isDemoFight()) TeachFirstSkill();
}

// Everybody stops, and the button of his first skill appears. Later blows charge it again.
void PlayerObject::TeachFirstSkill() {
    auto* controls = dynamic_cast<ControlLayer*>(GetControlLayer());
    if (!controls) return;
    SetEnergy(80);
    if (std::exchange(m_bFirstSkillTaught, true)) return controls->GetPlayerSkillBtn(0)->setEnabledEx(true);
    objects().ActiveAllFighter(false);
    for (int i = 0; i < 4; ++i)
        controls->GetPlayerSkillBtn(i)->setTouchEnabled(false);
    PlayerSkillBt* button = controls->GetPlayerSkillBtn(0);
    button->setVisible(true);
    CreateEffectBodyEx(1230, button, 0, {}, false, true);
    button->runAction(engine::callWithNode([](engine::Node* first) {
        GuideSystem& guides = *GuideSystem::m_pMySelf;
        if (!guides.StartGuide(FirstSkill) && !guides.IsGuiding())
            objects().ActiveAllFighter(true);  // there are no lessons: the fight goes on
        static_cast<PlayerSkillBt*>(first)->setTouchEnabled(true);
    }));
}
