/*
 * Builds a hero for battle, either from the player's own data or from an arena rival's, and then
 * runs him tick by tick. Both ways in fill m_Prop first and end in ShowUp, which makes the figure,
 * the AI with its state machine and the bar from those values. In a tick the state machine acts
 * only while no active skill is pending or being cast. The button methods and the guide of the
 * scripted battle work on the same active skill and energy in m_Prop.
 */
#include "logic/fighters/HeroObject.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/ai/HeroAI.h"
#include "logic/ai/HeroAI_Follow.h"
#include "logic/ai/HeroAI_TowerDefence.h"
#include "logic/ai/HeroStateMachine.h"
#include "logic/ai/HeroStateMachine_Follow.h"
#include "logic/ai/HeroStateMachine_TowerDefence.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/hud/FighterTopBar.h"
#include "logic/scenes/BattleModes.h"
#include "state/HeroDataManager.h"
#include "state/RivalHeroes.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"
#include "ui/GuideSystem.h"

HeroObject::HeroObject() {
    m_eObjectType = eObjectType_Hero;
    m_eFighterCamp = eFighterCamp_Own;
}
HeroObject::~HeroObject() = default;

bool HeroObject::Init(const HeroData& hero) {
    const HeroItemData* row = hero.getHeroModel();
    if (!row) {
        engine::log("there is no hero %d", hero.GetTemplateId());
        return false;
    }
    if (!Init(hero.GetTemplateId(), hero.GetId())) return false;
    LoadFighterData(hero);
    // ShowUp goes last because it reads the avatar, height and scale that LoadFighterData has put
    // into m_Prop.
    ShowUp(*row, m_bRolePlayer ? FighterTopBar::eType_Lead : int(m_eFighterCamp), eFighterFace_Right);
    return true;
}

bool HeroObject::InitRival(const ArenaHero& hero, int64_t objectId, eFighterFace face) {
    const HeroItemData* row = heroes().GetDataById(hero.m_nTemplateId);
    if (!row) {
        engine::log("there is no hero %d for a rival", hero.m_nTemplateId);
        return false;
    }
    if (!Init(hero.m_nTemplateId, objectId)) return false;
    // The template goes first: LoadProperties names m_nTemplateId in its log, and the choice of
    // skills adds to the same m_Prop.
    LoadTemplate(*row);
    LoadProperties(hero.m_mapProperty);
    LoadRivalSkills(*row, hero);
    ShowUp(*row, m_eFighterCamp, face);
    return true;
}

void HeroObject::AddRivalPassiveSkills(const std::vector<int>& skillIds, const ArenaHero& hero) {
    AddPassiveSkills(skillIds);
    for (const ArenaHero::Skill& skill : hero.m_vecAdvSkill)
        AddOpenedSkills({skill.m_nSkillId});
}

// What comes after the values: figure, passive skills, mind, bar.
void HeroObject::ShowUp(const HeroItemData& row, int barType, eFighterFace face) {
    CreateSkeletonAnimation(m_pBodySkeleton, m_Prop.m_nAvatarId, true);
    InitPassiveSkill({row.m_arrSkillId.begin(), row.m_arrSkillId.end()});
    BaseScene* scene = currentBattle();
    // Without a running battle he gets neither AI nor state machine, which is why Tick tests
    // m_pStateMachine before using it.
    if (scene) CreateAI(*scene);
    SetFighterFace(face);

    m_pTopBar = FighterTopBar::create(barType, true, 0.5f);
    m_pTopBar->setEnergPercentage(0, false);
    m_pTopBar->setHpPercentage(100, false);
    m_pTopBar->setPosition(0, float(m_Prop.m_nBodyHeight) * m_Prop.m_fModelScale);
    m_pAvatarNode->addChild(m_pTopBar, 101);
    SetScene(scene);
}

// The state machine is built on a reference to the AI. Moving the unique_ptr into m_pHeroAI leaves
// the object where it is, so the reference holds as long as m_pHeroAI keeps that AI. Both members
// are therefore set together and must be replaced together.
void HeroObject::CreateAI(const BaseScene& scene) {
    const BattleMode::Minds minds = scene.mode().heroes;
    if (minds == BattleMode::Minds::Story) {
        auto ai = std::make_unique<HeroAI_Follow>();
        m_pStateMachine = std::make_unique<HeroStateMachine_Follow>(*ai);
        m_pHeroAI = std::move(ai);
    } else if (minds == BattleMode::Minds::Defence) {
        auto ai = std::make_unique<HeroAI_TowerDefence>();
        m_pStateMachine = std::make_unique<HeroStateMachine_TowerDefence>(*ai);
        m_pHeroAI = std::move(ai);
    } else {
        auto ai = std::make_unique<HeroAI>();
        m_pStateMachine = std::make_unique<HeroStateMachine>(*ai);
        m_pHeroAI = std::move(ai);
    }
    m_pHeroAI->SetAIHolder(this);
    m_pStateMachine->SetSource(this);
}

void HeroObject::LoadTemplate(const HeroItemData& row) {
    m_Prop.m_nTemplateId = row.m_nId;
    m_Prop.m_strName = row.m_strName;
    m_Prop.m_nQuality = row.m_nQuality;
    m_Prop.m_nProfession = row.m_nProfession;
    m_Prop.m_nAvatarId = row.m_nAvatarId;
    m_Prop.m_fModelScale = row.m_fScale;
    m_Prop.m_nDiscoverRange = row.m_nDiscoverRange;
    m_Prop.m_nEnergy = 0;
    // AddEnergy compares this maximum with kHeroEnergy to decide whether he gains energy, so the
    // value is more than an upper bound.
    m_Prop.m_nMaxEnergy = m_bRolePlayer ? kLeadEnergy : kHeroEnergy;
    m_Prop.m_vecOpeningOrder = row.m_vecOpeningOrder;
    m_Prop.m_vecLoopOrder = row.m_vecLoopOrder;
    // Sizes are cut to whole numbers after scaling: a width of 55 at a scale of 1.5 becomes 82.
    // Without avatar data the three sizes keep what they held.
    if (const AvatarData* avatar = GetAvatarData()) {
        m_Prop.m_nBodyWidth = int(float(avatar->m_nBodyWidth) * row.m_fScale);
        m_Prop.m_nHitWidth = int(float(avatar->m_nHitWidth) * row.m_fScale);
        m_Prop.m_nBodyHeight = int(float(avatar->m_nBodyHeight) * row.m_fScale);
    }
}

void HeroObject::LoadProperties(const std::map<int, float>& properties) {
    // A missing property counts as 0, and the bounds keep the casts below within their types: a
    // star level of 250 becomes 100, one of -3 becomes 0.
    const auto valueOf = [&properties](int property, float largest) {
        const auto entry = properties.find(property);
        return entry == properties.end() ? 0 : std::clamp(entry->second, 0.0f, largest);
    };
    m_Prop.m_nLevel = int(valueOf(HeroProperty::Level, 1e6f));
    m_Prop.m_nStar = int(valueOf(HeroProperty::StarLevel, 100));
    m_Prop.m_nAdvance = int(valueOf(HeroProperty::AdvLevel, 100));
    m_Prop.m_nHp = m_Prop.m_nMaxHp = int64_t(valueOf(HeroProperty::MaxHp, 1e18f));
    if (m_Prop.m_nMaxHp == 0)
        engine::log("hero %d comes into the battle with a greatest health of 0", m_Prop.m_nTemplateId);
    // The map is kept as it came, so it can hold a value that the fields above have clamped.
    m_Prop.m_mapProp = properties;
}

// A lead's is a combo, which stands in his list with its first stroke.
void HeroObject::LoadNormalAttack(const HeroItemData& row, int level) {
    int id = row.m_arrSkillId[0];
    if (const SkillComboData* stroke = SkillComboDataManager::m_pMySelf->GetDataByIdAndPhases(id, 1))
        id = stroke->m_nSkillId;
    // assign throws away the whole list, so this has to run before other skills are appended.
    m_Prop.m_vecSkill.assign(1, {SkillDataManager::m_pMySelf->GetSkillById(id), level});
}

void HeroObject::LoadRivalSkills(const HeroItemData& row, const ArenaHero& hero) {
    // The level is looked up under the id in the row, before a combo is swapped for its first
    // stroke.
    LoadNormalAttack(row, hero.getSkillLevelById(row.m_arrSkillId[0]));
    // Slot 0 becomes the active skill and slots 1 to 3 follow the normal attack, so slot i stands
    // at index i of m_vecSkill. A rival with two skills still gets all the places: slots 2 and 3
    // hold a null skill at level 1.
    for (int i = 0; i < 4; ++i) {
        SkillData skill{nullptr, 1, i == 0, i};
        if (i < int(hero.m_vecSkill.size())) {
            skill.m_pSkillItem = SkillDataManager::m_pMySelf->GetSkillById(hero.m_vecSkill[i].m_nSkillId);
            skill.m_nLevel = hero.m_vecSkill[i].m_nLevel;
        }
        if (i == 0)
            m_Prop.m_ActiveSkill = skill;
        else
            m_Prop.m_vecSkill.push_back(skill);
    }
}

// The row is used without a test, so the caller must have checked getHeroModel, as Init does.
void HeroObject::LoadFighterData(const HeroData& hero) {
    const HeroItemData& row = *hero.getHeroModel();
    const SkillDataManager& skills = *SkillDataManager::m_pMySelf;
    LoadTemplate(row);
    LoadProperties(hero.GetProperties());
    // Has to follow LoadTemplate, which sets the width from the avatar.
    m_Prop.m_nHitWidth = 0;  // the player's heroes pass through each other
    m_Prop.m_ActiveSkill = {skills.GetSkillById(row.m_nRoleSkillId), hero.GetSkillLevel(row.m_nRoleSkillId),
                            true};
    m_Prop.m_vecSkill.clear();
    for (int i = 0; i < int(row.m_arrSkillId.size()); ++i) {
        const int id = row.m_arrSkillId[i];
        // The first skill is open from the start; the others depend on m_nAdvance, which
        // LoadProperties must have set by now. A closed skill keeps its place with a null item, so
        // the indices still match m_arrSkillId.
        const bool isOpen = i == 0 || SkillDataManager::IsSkillOpen(m_Prop.m_nAdvance, i, hero.GetId());
        m_Prop.m_vecSkill.push_back(
            {isOpen ? skills.GetSkillById(id) : nullptr, hero.GetSkillLevel(id), false, i});
    }
}

void HeroObject::Tick() {
    MoveableFighterObject::Tick();
    if (IsDead() || !m_bIsActive) return;
    DetectDemoGuide();
    if (!m_bActiveSkillPending && !IsSkillCasting() && m_pStateMachine) m_pStateMachine->Tick();
    // Comes after the state machine so that a step taken in this tick is held back too.
    StayLeftOfBoss();
}

void HeroObject::StayLeftOfBoss() {
    // A limit of 0 or less means none. With 900, a hero at 940 is put back to 900 and one at 880
    // stays.
    const float limit = GetBattleMode().heroesUpTo;
    if (limit > 0 && getPositionX() > limit) setPositionX(limit);
}

void HeroObject::Destroy() {
    MoveableFighterObject::Destroy();
    // The state machine goes before the AI it refers to.
    m_pStateMachine.reset();
    m_pHeroAI.reset();
}

void HeroObject::ForgetDeadAttackers() {
    // all() returns a list of its own, so erasing from the set doesn't disturb the loop.
    for (FighterObject* attacker : m_setAttackMe.all())
        if (attacker->IsDead()) m_setAttackMe.erase(attacker);
}

// Companions who have lost the lead go back to him, whoever strikes them.
void HeroObject::DetectFightState() {
    // Done for every hero, before the tests that only let companions go on.
    ForgetDeadAttackers();
    HeroAI_Follow* companion = GetFollowAI();
    if (!companion || IsDead() || m_eFighterState == eFighterState_InAir || companion->IsInMovableField())
        return;
    // No null test is needed: a companion's AI exists only together with the state machine that
    // CreateAI made for it.
    m_pStateMachine->ChangeStateTo(eBaseState_Back);
    m_setAttackMe.clear();
}

// Null for whom isn't a companion of the lead in the story.
HeroAI_Follow* HeroObject::GetFollowAI() const {
    // CreateAI doesn't look at the camp, so a rival in a story battle would have this AI as well;
    // the camp test keeps him out. The cast gives null for the other AIs and for none at all.
    return m_eFighterCamp == eFighterCamp_Own ? dynamic_cast<HeroAI_Follow*>(m_pHeroAI.get()) : nullptr;
}

bool HeroObject::IsCanUseSkill() {
    HeroAI_Follow* companion = GetFollowAI();
    // A companion must also be in his fight state; for others the base class alone decides.
    return (!companion || companion->IsInFightState()) && FighterObject::IsCanUseSkill();
}

void HeroObject::OnSkillFinish(SkillData* skill) {
    // The base class doesn't hear of the finish if he has died or may no longer use skills, such
    // as a companion who has left his fight state.
    if (!IsDead() && IsCanUseSkill()) MoveableFighterObject::OnSkillFinish(skill);
}

void HeroObject::AddEnergy(int amount) {
    if (m_Prop.m_nMaxEnergy == kHeroEnergy) MoveableFighterObject::AddEnergy(amount);
}

void HeroObject::NotifyWinLose(int result) {
    MoveableFighterObject::NotifyWinLose(ResultOfCamp(result));
}

// --- His button ---

IControlLayer* HeroObject::GetControlLayer() const {
    // Rivals and heroes without a scene get null, which turns the three methods below into no-ops.
    return m_pScene && m_eFighterCamp == eFighterCamp_Own ? m_pScene->getControlLayer() : nullptr;
}

void HeroObject::addToControlList() {
    if (IControlLayer* controls = GetControlLayer()) controls->setHeroSkillEnabled(m_nObjectId, true);
}

void HeroObject::removeFromCOntrolList() {
    if (IControlLayer* controls = GetControlLayer()) controls->setHeroSkillEnabled(m_nObjectId, false);
}

void HeroObject::setControlButtonState(bool on) {
    if (IControlLayer* controls = GetControlLayer()) controls->setHeroSkillState(m_nObjectId, on);
}

// The scripted battle teaches the active skills of three heroes when they have the energy.
void HeroObject::DetectDemoGuide() {
    // Waits for full energy and for any running guide to end, so two guides don't overlap.
    if (m_Prop.m_nEnergy < m_Prop.m_nMaxEnergy || !isDemoFight() || GuideSystem::m_pMySelf->IsGuiding())
        return;
    const int skillId = GetActiveSkillId();
    // Active skill 60021 starts guide 65, for example; an id not listed here, or the -1 of a hero
    // without an active skill, starts none.
    const int guide = skillId == 60017 ? 64 : skillId == 60021 ? 65 : skillId == 60025 ? 66 : -1;
    // The skill is remembered only if the guide did start, and onClick then waits for that hero's
    // button.
    if (guide != -1 && GuideSystem::m_pMySelf->StartGuide(guide)) m_nGuideSkillId = skillId;
}

bool HeroObject::onClick(int64_t heroId, int index) {
    // The test against -1 matters because GetActiveSkillId also returns -1 without an active
    // skill, and the two would match.
    if (isDemoFight() && GuideSystem::m_pMySelf->IsGuiding() && m_nGuideSkillId != -1 &&
        m_nGuideSkillId == GetActiveSkillId()) {
        // Forgotten before the guide moves on, so a second click doesn't push it a step further.
        m_nGuideSkillId = -1;
        GuideSystem::m_pMySelf->Next();
    }
    // The click goes on to the attack whether or not it answered a guide.
    return ActiveSkillAttack();
}

int HeroObject::GetActiveSkillId() const {
    const SkillItemData* skill = m_Prop.m_ActiveSkill.m_pSkillItem;
    return skill ? skill->m_nId : -1;
}
