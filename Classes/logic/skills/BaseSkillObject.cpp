/*
 * Carries a skill from the cast to the end of its last effect. Run starts it on the caster, whose
 * animation reports back through PushCommand; strokes call strike, which creates the effects
 * listed in the table. Two things must be over before the skill becomes invalid: the animation,
 * marked by m_bSkeletonAniFinished, and the effects, counted by OnEffectFinish. They may end in
 * either order, so finishWhenOver is asked after each. Targets are chosen beforehand by
 * SkillSelectTarget, which may settle on a point instead of a fighter.
 */
#include "logic/skills/BaseSkillObject.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "logic/effects/EffectFactory.h"
#include "logic/effects/IEffect.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/skills/SkillManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/MediaTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"
#include "ui/Sounds.h"

namespace {

// A screen ratio or range up to this counts as not set.
constexpr float kTiny = 1e-6f;
constexpr int kCasterEffectTag = 5001;  // an interruption takes these two away at once
constexpr int kExtraEffectTag = 5002;
constexpr int kCastMark = 1110;
constexpr int kStrikeEnergy = 10;
const char* const kEffectSound = "effect sound";

}  // namespace

BaseSkillObject::BaseSkillObject() {
    SetObjectType(eObjectType_Skill);
    setRunning(true);  // stands outside the scene, but its sound has to wait
}

BaseSkillObject::~BaseSkillObject() = default;

bool BaseSkillObject::Init(const SkillData& skill) {
    m_SkillData = skill;
    return true;
}

void BaseSkillObject::Tick() {
    // Ticking over a copy keeps the loop valid when strike adds to m_vecEffect meanwhile.
    const auto effects = m_vecEffect;  // an effect may launch others
    for (const auto& effect : effects)
        effect->Tick();
    // The animation has to have started by the first Tick; otherwise the cast is ended here.
    if (m_bStarted || m_bSkeletonAniFinished) return;
    // Nobody would ever tell that the animation is over, and the caster would stand there for good.
    engine::log("Skill %d: its caster %d has no animation for it",
                m_SkillData.m_pSkillItem ? GetRow()->m_nId : -1,
                m_pSource ? m_pSource->m_Prop.m_nTemplateId : -1);
    // Both flags are needed: OnSkeletonAniFinish does nothing while the second is down, and with
    // the first up this branch isn't taken again.
    m_bStarted = m_bSkeletonAniFinished = true;
    passTurnWithoutStroke();
    OnSkeletonAniFinish();
}

void BaseSkillObject::Destroy() {
    // The list is emptied before the effects go, so that anything they call back finds no
    // half-destroyed list.
    const auto effects = std::move(m_vecEffect);
    m_vecEffect.clear();
    for (const auto& effect : effects)
        effect->Destory();
    IObject::Destroy();
}

void BaseSkillObject::PushCommand(int command, void* payload) {
    const engine::Ref<BaseSkillObject> kept = this;  // a stroke may end the battle
    switch (command) {
        case FighterObject::eCommand_AniStart:
            return OnSkeletonStartCommandHandler(payload);
        case FighterObject::eCommand_AniEnd:
            return OnSkeletonEndCommandHandler(payload);
        case FighterObject::eCommand_AniComplete:
            return OnSkeletonCompleteCommandHandler(payload);
        case FighterObject::eCommand_AniEvent:
            return OnSkeletonEventCommandHandler(payload);
    }
}

bool BaseSkillObject::Run() {
    // The mask stays up until the animation's own event takes it down in
    // OnSkeletonEventCommandHandler.
    if (isGreatSkill()) m_pSource->SetMaskTop(true);
    // Slot 0, role skills and role players get no cast mark.
    if (m_SkillData.m_nSlotIndex != 0 && !m_SkillData.m_bRoleSkill && !m_pSource->IsRolePlayer())
        if (engine::Node* mark = makeEffectNode(kCastMark)) m_pSource->AddEffect(mark, "st-1", 1, false);
    if (isDemoFight()) showDemoPicture();
    return true;
}

bool BaseSkillObject::IsNormalAttack() const {
    return m_SkillData.m_nSlotIndex == 0 && !m_SkillData.m_bRoleSkill && GetRow() && GetRow()->m_bPassive;
}

int BaseSkillObject::GetSide() const {
    // -1 means that no camp was set for the skill, and the caster's own counts.
    return m_eSkillCamp != -1 ? m_eSkillCamp : m_pSource->GetFighterCamp();
}

int BaseSkillObject::GetSideInMind() const {
    // As GetSide, but without a set camp it takes the one the caster has in mind. The search for
    // targets uses this one.
    return m_eSkillCamp != -1 ? m_eSkillCamp : campInMind(*m_pSource);
}

// Decides by who casts. The demo lead has a fixed range of ids, both ends included; anyone but the
// player's lead needs to be a hero with a role skill; for the lead himself the skill must be in
// the list of his role.
bool BaseSkillObject::isGreatSkill() const {
    const int64_t caster = m_pSource->GetObjectId();
    const int skillId = GetRow()->m_nId;
    if (isDemoLeadId(caster)) return skillId >= 60007 && skillId <= 60014;
    if (!isLeadId(caster)) return m_SkillData.m_bRoleSkill && m_pSource->GetObjectType() == eObjectType_Hero;

    const HeroData* hero = heroes().GetDataByUId(caster);
    // The list depends on the awake level, which counts as 0 when the hero has no data.
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
        localPlayer().GetPlayerType(), hero ? int(hero->GetProperty(HeroProperty::AwakeLevel)) : 0);
    return role && std::any_of(role->m_vecSkill.begin(), role->m_vecSkill.end(),
                               [skillId](const auto& skill) { return skill.m_nSkillId == skillId; });
}

void BaseSkillObject::showDemoPicture() {
    // Stays -1 for other skills, and makeEffectNode then returns null, so no picture is shown.
    int picture = -1;
    switch (GetRow()->m_nId) {
        case 60017:
            picture = 3003;
            break;
        case 60021:
            picture = 3005;
            break;
        case 60025:
            picture = 3004;
            break;
    }
    BaseScene* scene = currentBattle();
    engine::Node* node = scene ? makeEffectNode(picture) : nullptr;
    if (!node) return;
    const engine::Size screen = engine::Director::get().getVisibleSize();
    node->setPosition(screen.width / 2, screen.height / 2);
    scene->AddSceneFrontEffectChild(node);
}

void BaseSkillObject::SetSkillTarget(const std::vector<FighterObject*>& targets) {
    m_vecTarget.assign(targets.begin(), targets.end());
}

std::vector<FighterObject*> BaseSkillObject::targets() const {
    std::vector<FighterObject*> result;
    // Targets that have gone since they were chosen are left out, so the result may be shorter
    // than the stored list, or empty.
    for (const auto& target : m_vecTarget)
        if (target) result.push_back(target);
    return result;
}

bool BaseSkillObject::SkillSelectTarget() {
    // Targets set beforehand are kept, and the caster isn't turned. False comes back only when a
    // search finds nobody; skills aimed at a point succeed without a target, and findAimPoint
    // works the point out later.
    if (!targets().empty()) return true;
    const SkillItemData& row = *GetRow();
    const int x = int(m_pSource->getPositionX());
    if (row.m_nTargetSelectType == SkillItemData::ScreenPoint) {
        if (m_eSkillCamp == FighterObject::eFighterCamp_Own) m_fScreenRatio = row.m_fTargetSelectParam;
        // Mirrored for the other camp: 0.3 means 30 percent from the left for the player's side
        // and 70 percent for the enemy.
        if (m_eSkillCamp == FighterObject::eFighterCamp_Enemy) m_fScreenRatio = 1 - row.m_fTargetSelectParam;
        const float screenX = engine::Director::get().getWinSize().width * m_fScreenRatio;
        const BaseScene* scene = currentBattle();
        // The ratio refers to the screen, the caster's position to the map, so the point is
        // converted before the two are compared.
        const int aimX = int(scene ? scene->getNodeMapPosition({screenX, 0}).x : screenX);
        m_pSource->SetFighterFace(x < aimX ? FighterObject::eFighterFace_Right
                                           : FighterObject::eFighterFace_Left);
        return true;
    }
    if (row.m_nTargetSelectType == SkillItemData::PointAhead) {
        m_fTargetFixedRange = row.m_fTargetSelectParam;
        return true;
    }
    const auto found = SkillManager::m_pMySelf->SelectTarget(m_pSource, &m_SkillData, GetSideInMind());
    SetSkillTarget(found);
    if (found.empty()) return false;
    // Aimed at himself, he has no reason to turn.
    if (row.m_nTargetSelectType == SkillItemData::CasterHimself) return true;

    const auto gap = [this](const FighterObject* one) {
        return std::fabs(one->getPositionX() - m_pSource->getPositionX());
    };
    const FighterObject* nearest =
        *std::min_element(found.begin(), found.end(),
                          [gap](const FighterObject* a, const FighterObject* b) { return gap(a) < gap(b); });
    // Compared in whole points: at 100 against 100.6 both are 100, and he keeps the way he faces.
    const int nearestX = int(nearest->getPositionX());
    if (nearestX > x) m_pSource->SetFighterFace(FighterObject::eFighterFace_Right);
    if (nearestX < x) m_pSource->SetFighterFace(FighterObject::eFighterFace_Left);
    return true;
}

// The screen ratio goes before the fixed range; the height is the caster's own. With a range of
// 200, a caster at 500 who faces left aims at 300. If neither is set, the point is zeroed and
// false tells the caller not to use it.
bool BaseSkillObject::findAimPoint(engine::Vec2& point) const {
    point = m_pSource->getPosition();
    const BaseScene* scene = currentBattle();
    if (m_fScreenRatio > kTiny && scene) {
        const float screenX = engine::Director::get().getWinSize().width * m_fScreenRatio;
        point.x = scene->getNodeMapPosition({screenX, 0}).x;
        return true;
    }
    if (m_fTargetFixedRange > kTiny) {
        const bool isLeft = m_pSource->GetFighterFace() == FighterObject::eFighterFace_Left;
        point.x += isLeft ? -m_fTargetFixedRange : m_fTargetFixedRange;
        return true;
    }
    point = {};
    return false;
}

// The first two animations have changed places in the tables.
void BaseSkillObject::SkillAttackAniOrder() {
    const int index = GetRow()->m_nAttackAniIndex;
    // Index 1 gives place 1, 2 gives 0, and from 3 on it is one less, so 3 gives 2 and 11 gives
    // 10. Anything outside 1 to 11 plays an empty name.
    const int place = index == 1 ? 1 : index == 2 ? 0 : index - 1;
    const bool isKnown = index >= 1 && index <= 11;
    m_pSource->PlayAnimation(isKnown ? m_pSource->GetAnimationName(AvatarData::FirstSkill + place) : "",
                             false);
}

// The node comes back without a parent, so the caller has to attach it. Null means there was no
// effect to make, either because the id is -1 or because no body was created.
engine::Node* BaseSkillObject::makeEffectNode(int effectId, bool removeSelf) {
    if (effectId == -1) return nullptr;
    engine::Action* play = nullptr;
    engine::Node* node = CreateEffectBody(effectId, false, &play, removeSelf);
    if (!node) return nullptr;
    if (play) node->runAction(play);
    AddEffectNode(node);
    return node;
}

void BaseSkillObject::mirror(engine::Node* node, bool mirrored) {
    // Starting from the absolute width makes repeated calls harmless: -1.5 unmirrored becomes 1.5,
    // and stays so.
    const float width = std::fabs(node->getScaleX());
    node->setScaleX(mirrored ? -width : width);
}

void BaseSkillObject::setHitEffectZ(engine::Node* node, int mode, const FighterObject* target) {
    if (mode == SkillItemData::BehindAll) node->setLocalZ(0);
    if (mode == SkillItemData::BeforeAll) node->setLocalZ(1136);
    // Without a target these two modes leave the depth as it was.
    if (mode == SkillItemData::BehindTarget && target) node->setLocalZ(target->getLocalZ() - 1);
    if (mode == SkillItemData::BeforeTarget && target) node->setLocalZ(target->getLocalZ() + 1);
}

void BaseSkillObject::showCasterEffects() {
    const SkillItemData& row = *GetRow();
    for (size_t i = 0; i < row.m_vecCasterEffect.size(); ++i) {
        engine::Node* node = makeEffectNode(row.m_vecCasterEffect[i]);
        if (!node) continue;
        node->setTag(kCasterEffectTag);
        // The list of modes may be shorter than that of the effects; the rest get mode 1.
        const int mode = entryOr(row.m_vecCasterEffectMode, int(i), 1);
        if (mode != SkillItemData::WhereCasterStood) {
            m_pSource->AddEffect(node, "root", mode, false);
            continue;
        }
        // This one hangs on the caster's parent, not on him, and so stays behind when he moves. It
        // has to be placed and mirrored by hand.
        node->setPosition(m_pSource->getPosition());
        mirror(node, m_pSource->GetFighterFace() == FighterObject::eFighterFace_Right);
        if (m_pSource->getParent()) m_pSource->getParent()->addChild(node);
    }
}

void BaseSkillObject::showExtraEffectOnCaster(int mode) {
    engine::Node* node = makeEffectNode(GetRow()->m_nExtraEffectId);
    if (!node) return;
    node->setTag(kExtraEffectTag);
    m_pSource->AddEffect(node, "-1", mode, true);
}

void BaseSkillObject::startSounds() {
    playBattleSound(GetRow()->m_nStartSound);
    scheduleOnce(
        kEffectSound, [this](float) { OnBeginEffectSound(); }, GetRow()->m_fEffectSoundDelay);
}

void BaseSkillObject::playBattleSound(int soundId) {
    if (soundId != -1) playSound(soundId, SoundSystem::kBattle);
}

void BaseSkillObject::OnBeginEffectSound() {
    // The id is kept so that OnSkeletonAniFinish can stop the sound when the cast ends.
    if (GetRow()->m_nEffectSound != -1)
        m_nEffectSoundId = playSound(GetRow()->m_nEffectSound, SoundSystem::kBattle);
}

void BaseSkillObject::gainEnergy() {
    // The gain is added to a base of one: 0.5 gives 15, and 0.25 gives 12 because the fraction is
    // dropped.
    m_pSource->AddEnergy(
        int((m_pSource->GetCommonProp(FighterObject::eProp_EnergyGain) + 1) * kStrikeEnergy));
}

void BaseSkillObject::passTurn() {
    // Lowered before the next cast, so that passTurnWithoutStroke can't hand the turn on a second
    // time. The caster must still exist; callers check that.
    m_bInTurn = false;
    if (GetRow()->m_bPassive) m_pSource->CastNextSkill();
}

void BaseSkillObject::passTurnWithoutStroke() {
    // For a cast that ends without a stroke. The exchange reads and clears the flag in one step,
    // so this hands on the turn once at most.
    if (std::exchange(m_bInTurn, false) && m_pSource) m_pSource->CastNextSkill();
}

void BaseSkillObject::strike(FighterObject* target, engine::Vec2 point, int phase) {
    // A strong reference, because an effect may remove the caster while the loop still needs him.
    const engine::Ref<FighterObject> caster = m_pSource.get();
    if (!caster) return;
    const bool wasDead = caster->IsDead();  // the last skill of the dead strikes nevertheless
    for (int type : GetRow()->m_vecEffectId) {
        // If he dies from one of his own effects, the remaining ones don't happen.
        if (caster->IsDead() && !wasDead) return;
        IEffect* effect = EffectFactory::CreateEffect(type);
        if (!effect) continue;
        // Listed before Activate: an effect that is over at once reports to OnEffectFinish, and
        // must already be part of the total it is compared with.
        m_vecEffect.emplace_back(effect);
        effect->SetEffectSource(caster);
        effect->SetSkill(this);
        if (target)
            effect->SetEffectTarget(target);
        else
            effect->SetEffectPosition(point);
        effect->SetEffectPhases(phase);
        effect->Activate();
    }
}

void BaseSkillObject::endStrikes() {
    --m_nStriking;
    finishWhenOver();
}

void BaseSkillObject::finishWhenOver() {
    // Of two effects the first may end inside its own Activate, when 1 of 1 is finished;
    // m_nStriking then holds the skill until the second has been created. A skill without effects
    // passes with 0 of 0 as soon as its animation is over.
    if (m_bSkeletonAniFinished && m_nStriking == 0 && m_nFinishedEffectNum >= int(m_vecEffect.size()))
        OnSkillFinish();
}

void BaseSkillObject::OnEffectFinish() {
    ++m_nFinishedEffectNum;
    finishWhenOver();
}

void BaseSkillObject::OnSkeletonAniFinish() {
    if (!m_bSkeletonAniFinished) return;
    // The sound is stopped only if EndCast returns true, and its id is then forgotten.
    if (m_pSource && m_pSource->EndCast(*this)) {
        if (m_nEffectSoundId > 0) SoundSystem::m_pMySelf->StopEffctByID(m_nEffectSoundId);
        m_nEffectSoundId = -1;
    }
    finishWhenOver();
}

void BaseSkillObject::OnSkeletonEndCommandHandler(void*) {
    // An end reported before the start isn't taken for the end of this skill's animation.
    if (!m_bStarted) return;
    m_bSkeletonAniFinished = true;
    // After an interruption the two tagged kinds of effect vanish at once; other nodes stay until
    // OnSkillFinish clears them.
    if (m_bSkillBeBreak) {
        const auto isMarked = [](const engine::Ref<engine::Node>& node) {
            return node->getTag() == kCasterEffectTag || node->getTag() == kExtraEffectTag;
        };
        for (const auto& node : m_vecEffectNode)
            if (isMarked(node)) node->removeFromParent();
        // They leave the list as well, so that OnSkillFinish doesn't start an action on nodes
        // already removed.
        m_vecEffectNode.erase(std::remove_if(m_vecEffectNode.begin(), m_vecEffectNode.end(), isMarked),
                              m_vecEffectNode.end());
    }
    OnSkeletonAniFinish();
}

// The caster has gathered his strength: the scene is bright again before he strikes.
void BaseSkillObject::OnSkeletonEventCommandHandler(void* payload) {
    const char* event = static_cast<const char*>(payload);
    if (event && std::strcmp(event, "xuli") == 0 && !isDemoFight() && m_pSource &&
        m_pSource->GetObjectType() == eObjectType_Hero)
        m_pSource->SetMaskTop(false);
}

void BaseSkillObject::OnSkillFinish() {
    // What is still to be seen may play on for 5 seconds and then removes itself; the skill no
    // longer keeps track of it.
    for (const auto& node : m_vecEffectNode)
        node->runAction(engine::sequence({engine::delay(5), engine::removeSelf()}));
    m_vecEffectNode.clear();
    SetIsValid(false);
}

void BaseSkillObject::DetectPassiveSkill(int trigger, const std::vector<FighterObject*>& targets,
                                         float range) {
    for (FighterObject* target : targets)
        DetectPassiveSkill(trigger, target, range);
}

void BaseSkillObject::DetectPassiveSkill(int trigger, FighterObject* target, float range) {
    // Skills whose row isn't passive set off no triggers, nor does one whose caster has gone.
    if (GetRow()->m_bPassive && m_pSource) m_pSource->FireTriggers({trigger, &m_SkillData, target, range});
}
