/*
 * Builds the skeleton that shows a fighter, swaps it for another one and back, and ties its
 * callbacks to the rest of him. m_pAvatar points at the figure in use, and callbacks from a
 * different figure are ignored. Start, end and event callbacks go to the skill that he casts; a
 * completed animation can also call back a script or end a state. Body effects hang in the scene
 * and not on the figure, so they have to be placed anew in every tick. Shaking and the colour of a
 * blow run on counters that the ticks move.
 */
#include <cmath>

#include "engine/Actions.h"
#include "engine/Config.h"
#include "engine/Log.h"
#include "logic/fighters/FighterObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/skills/BaseSkillObject.h"
#include "systems/SkeletonCache.h"
#include "systems/TimeSystem.h"
#include "tables/MediaTables.h"

// A fighter's figure: how it is made and changed, what it tells him, and what burns on it.

namespace {

// How a blow shows on whoever is struck, as the package has it.
struct BlowLook {
    // shakeSeconds is the time from one jerk to the next, not that of the whole shaking;
    // shakeWidth is how far a jerk goes to the side.
    float shakeSeconds = 0, shakeWidth = 0;
    int shakes = 0;
    int colorFrames = 0;
    engine::Color3B color;
};

// Looked up again only after the settings have changed: fights ask in every frame.
const BlowLook& blowLook() {
    static BlowLook s_look;
    static unsigned s_foundIn = 0;
    const engine::Config& config = engine::Config::get();
    // The exchange stores the new generation and hands back the old one, so this line both tests
    // for a change and notes that it has been seen.
    if (std::exchange(s_foundIn, config.generation()) == config.generation()) return s_look;
    s_look.shakeSeconds = config.getFloat("fighter.shaketime");
    s_look.shakeWidth = config.getFloat("fighter.shakeoffset");
    s_look.shakes = config.getInt("fighter.shaketimes");
    s_look.colorFrames = config.getInt("fighter.colorchangetick");
    s_look.color = {uint8_t(config.getInt("fighter.colorchange.r")),
                    uint8_t(config.getInt("fighter.colorchange.g")),
                    uint8_t(config.getInt("fighter.colorchange.b"))};
    return s_look;
}

}  // namespace

void FighterObject::CreateSkeletonAnimation(engine::Ref<engine::Skeleton>& slot, int avatarId,
                                            bool fromCache) {
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(avatarId);
    if (!avatar) return engine::log("fighter %d: there is no avatar %d", m_Prop.m_nTemplateId, avatarId);

    engine::Skeleton* figure = nullptr;
    if (fromCache) {
        figure =
            engine::Skeleton::create(SkeletonCache::m_pMySelf->GetSkeletonDataByID(avatar->m_nSkeletonId));
        if (figure) figure->setScale(m_Prop.m_fModelScale);
    } else if (const SkeletonData* files =
                   TDataManager<SkeletonData>::m_pMySelf->GetDataByID(avatar->m_nSkeletonId)) {
        figure = engine::Skeleton::create(files->m_strSkeleton, files->m_strAtlas, m_Prop.m_fModelScale);
    }
    if (!figure) return engine::log("fighter %d: avatar %d has no figure", m_Prop.m_nTemplateId, avatarId);

    figure->setSkin(avatar->m_strSkin);
    // The listeners hold plain pointers to him and to the figure and must not outlive either:
    // RemoveFigure takes them off before it lets a figure go.
    figure->setStartListener(
        [this, figure](int, const std::string& name) { AniStartListener(figure, name); });
    figure->setEndListener([this, figure](int, const std::string&) { AniEndListener(figure); });
    figure->setCompleteListener([this, figure](int, const std::string&) { AniCompleteListener(figure); });
    figure->setEventListener([this, figure](int, const std::string&, const std::string& event) {
        AniEventListener(figure, event);
    });
    // m_pAvatar doesn't point at this figure yet, so a start callback that comes out of this call
    // doesn't reach the current skill.
    figure->setAnimation(0, avatar->m_arrAnimation[AvatarData::Stand], true);
    m_pAvatarNode->addChild(figure, 99);
    slot = figure;
    m_pAvatar = figure;
    CreateBodyEffect(*avatar);
}

void FighterObject::RemoveFigure(engine::Ref<engine::Skeleton>& figure) {
    if (!figure) return;
    figure->setStartListener(nullptr);
    figure->setEndListener(nullptr);
    figure->setCompleteListener(nullptr);
    figure->setEventListener(nullptr);
    figure->removeFromParent();
    figure = nullptr;
}

void FighterObject::ChangeAvatar(int avatarId) {
    if (avatarId == -1) return;
    BreakCast();
    SetFighterState(eFighterState_Stand);
    // The new figure is made in a local slot first. If that fails he keeps his figure and his
    // avatar id, though his cast is already broken off.
    engine::Ref<engine::Skeleton> changed;
    CreateSkeletonAnimation(changed, avatarId, false);
    if (!changed) return;

    // Only the first change saves the id: after going from 10 to 20 to 30 it is still 10, so
    // RecoverAvatar leads back to his own figure and not to the one before.
    if (m_nSavedAvatarId == -1) m_nSavedAvatarId = m_Prop.m_nAvatarId;
    m_Prop.m_nAvatarId = avatarId;
    RemoveFigure(m_pChangedSkeleton);
    m_pChangedSkeleton = changed;
    if (m_pBodySkeleton) {
        m_pBodySkeleton->removeAllChildren();
        m_pBodySkeleton->setVisible(false);
    }
    // The new figure has not been turned yet, so his present direction is applied to it.
    SetFighterFace(m_eFighterFace);
}

void FighterObject::RecoverAvatar() {
    if (!m_pChangedSkeleton) return;
    m_Prop.m_nAvatarId = m_nSavedAvatarId;
    m_nSavedAvatarId = -1;
    RemoveFigure(m_pChangedSkeleton);
    // This has to come before the state is set: standing plays an animation on whatever m_pAvatar
    // points at, which would otherwise be the figure just removed.
    m_pAvatar = m_pBodySkeleton;
    if (m_pBodySkeleton) m_pBodySkeleton->setVisible(true);
    SetFighterState(eFighterState_Stand);
    SetFighterFace(m_eFighterFace);
    CleanBodyEffect();
    if (const AvatarData* avatar = GetAvatarData()) CreateBodyEffect(*avatar);
}

void FighterObject::SetFighterFace(eFighterFace face) {
    m_eFighterFace = face;
    // None is remembered, but figure and effects stay turned as they were.
    if (face == eFighterFace_None) return;
    const bool toTheLeft = face == eFighterFace_Left;
    if (m_pAvatar) m_pAvatar->setMirrored(toTheLeft);
    m_pBackEffectNode->setScaleX(toTheLeft ? -1 : 1);
    m_pFrontEffectNode->setScaleX(toTheLeft ? -1 : 1);
}

// --- What the figure tells ---

void FighterObject::AniStartListener(engine::Skeleton* figure, const std::string& animation) {
    if (figure != m_pAvatar || !m_pCurSkill) return;
    // The text belongs to the listener's argument, so the skill may use the pointer only during
    // this call.
    m_pCurSkill->PushCommand(eCommand_AniStart, const_cast<char*>(animation.c_str()));
}

void FighterObject::AniEndListener(engine::Skeleton* figure) {
    if (figure == m_pAvatar && m_pCurSkill) m_pCurSkill->PushCommand(eCommand_AniEnd, nullptr);
}

void FighterObject::AniEventListener(engine::Skeleton* figure, const std::string& event) {
    if (figure != m_pAvatar || !m_pCurSkill) return;
    m_pCurSkill->PushCommand(eCommand_AniEvent, const_cast<char*>(event.c_str()));
}

void FighterObject::AniCompleteListener(engine::Skeleton* figure) {
    if (figure != m_pAvatar) return;
    if (m_bIsAniCtrl) {
        // The callback is taken out before it runs, so it can order the next animation and leave a
        // new callback without having it wiped afterwards.
        const std::function<void()> done = std::exchange(m_fnAniComplete, nullptr);
        if (done) done();
        return;
    }
    // Hidden and End are over here without a word to the skill; the states below let it hear of
    // the completed animation as well.
    if (m_eFighterState == eFighterState_Hidden) return SetFighterState(eFighterState_Stand);
    if (m_eFighterState == eFighterState_End) return PlayStand();

    if (m_eFighterState == eFighterState_BeHit) SetFighterState(eFighterState_Stand);
    // By now he has left BeHit, so the skill finds him standing.
    if (m_pCurSkill) m_pCurSkill->PushCommand(eCommand_AniComplete, nullptr);
    if (m_eFighterState == eFighterState_InAir && m_nJumpFlyCount == 0) JumpFlyCallback();
}

// Back from the air he falls, lies and gets up: an animation for each, and its end leads to the next one.
void FighterObject::JumpFlyCallback() {
    if (m_eFighterState != eFighterState_InAir) {
        m_nJumpFlyCount = 0;
        m_bJumpFlyUp = false;
        return;
    }
    switch (m_nJumpFlyPhase) {
        case 0:
            // Each landing takes one bounce off: with 2, the first leaves 1 and he stays in the
            // air, the second leaves 0 and he begins to fall.
            if (--m_nJumpFlyCount > 0) return;
            m_nJumpFlyCount = 0;
            m_bJumpFlyUp = false;
            m_nJumpFlyPhase = 1;
            return PlayJumpFly("fall");
        case 1:
            m_nJumpFlyPhase = 2;
            return PlayJumpFly("get-up");
        default:
            m_nJumpFlyPhase = 0;
            return SetFighterState(eFighterState_Stand);
    }
}

// A figure that can't do this must not stay on the ground for ever.
void FighterObject::PlayJumpFly(const std::string& animation) {
    // The phase has already moved on when this is called, so the two functions can't call each
    // other for ever: with both animations missing he goes straight through to standing.
    IsHaveSkeletonAnimation(animation) ? PlayAnimation(animation, false) : JumpFlyCallback();
}

// --- Bones, and what is put on them ---

bool FighterObject::IsHaveSkeletonAnimation(const std::string& name) const {
    return m_pAvatar && m_pAvatar->hasAnimation(name);
}

void FighterObject::SetSkeletonTimeScale(float scale) {
    if (m_pAvatar) m_pAvatar->setTimeScale(scale);
}

const engine::Skeleton::Bone* FighterObject::FindBones(const std::string& name) const {
    return m_pAvatar ? m_pAvatar->findBone(name) : nullptr;
}

engine::Vec2 FighterObject::FindBonesPosition(const std::string& name) const {
    const engine::Skeleton::Bone* bone = FindBones(name);
    if (!bone) {
        engine::log("%s is not exist, id = %d", name.c_str(), m_Prop.m_nTemplateId);
        return {};
    }
    // A bone with both world coordinates at about 0 counts as not posed yet, and its own x and y
    // are used in their place.
    const bool isPosed = std::abs(bone->worldX) >= 1e-6f || std::abs(bone->worldY) >= 1e-6f;
    const float scale = m_pAvatar->getScale();
    const engine::Vec2 place(scale * (isPosed ? bone->worldX : bone->x),
                             scale * (isPosed ? bone->worldY : bone->y));
    // At scale 0.5 a bone at (40, 120) gives (20, 60), and (-20, 60) when he looks to the left.
    // Buildings keep the sign whichever way they face.
    const bool isMirrored = m_eFighterFace == eFighterFace_Left && m_eObjectType != eObjectType_Building;
    return isMirrored ? engine::Vec2(-place.x, place.y) : place;
}

void FighterObject::AddEffect(engine::Node* node, const std::string& bone, int mode, bool onAvatar) {
    if (!node || (mode != 0 && mode != 1)) return;
    engine::Vec2 place = FindBonesPosition(bone == "-1" ? "root" : bone);
    if (onAvatar) {
        // The figure lies at 99 in this node, so 50 is behind it and 100 before it.
        m_pAvatarNode->addChild(node, mode == 0 ? 50 : 100);
    } else {
        engine::Node* parent = mode == 0 ? m_pBackEffectNode : m_pFrontEffectNode;
        parent->addChild(node);
        // FindBonesPosition has turned x already: -20 times -1 gives 20, which the mirrored parent
        // shows at -20 again. Without this the effect would land on the wrong side.
        place.x *= parent->getScaleX();  // it mirrors what is on it
    }
    node->setPosition(place);
}

engine::Vec2 FighterObject::GetNumberPosition() const {
    // Without a height of its own the number starts 30 above the body, so 150 gives 180; a set
    // height of 200 gives 220.
    const int height = m_Prop.m_nNumberHeight == -1 ? m_Prop.m_nBodyHeight + 30 : m_Prop.m_nNumberHeight + 20;
    return getPosition() + engine::Vec2(0, float(height));
}

void FighterObject::ShowNumber(engine::Node* number, int zOrder) {
    if (!number || !m_pScene) return;
    number->setPosition(GetNumberPosition());
    m_pScene->AddObject(number, getLocalZ() + zOrder);
}

void FighterObject::CreateBodyEffect(const AvatarData& avatar) {
    CleanBodyEffect();
    for (const auto& [bone, file] : avatar.m_mapBodyEffect) {
        engine::ParticleSystem* effect = engine::ParticleSystem::create(file);
        if (!effect) continue;
        effect->setPositionType(engine::ParticleSystem::PositionType::Relative);
        m_mapBodyEffect[bone] = effect;
        // With no scene yet the effects only wait in the map; SetScene adds them later.
        if (m_pScene) m_pScene->AddObject(effect);
    }
    AdjustBodyEffect();
}

void FighterObject::RemoveBodyEffect() {
    for (const auto& [bone, effect] : m_mapBodyEffect)
        effect->removeFromParent();
}

void FighterObject::CleanBodyEffect() {
    RemoveBodyEffect();
    m_mapBodyEffect.clear();
}

void FighterObject::AdjustBodyEffect() {
    for (const auto& [bone, effect] : m_mapBodyEffect) {
        // An effect whose bone this figure lacks is left where it is.
        if (!FindBones(bone)) continue;
        effect->setPosition(getPosition() + GetAvatarPos() + FindBonesPosition(bone));
        effect->setLocalZ(getLocalZ() + 1);
    }
}

// --- Colour, speed and shaking ---

void FighterObject::SetBodyColor(engine::Color3B color) {
    // Both figures are coloured, also the hidden one, so that a change back doesn't bring up an
    // old colour.
    for (engine::Skeleton* figure : {m_pBodySkeleton.get(), m_pChangedSkeleton.get()})
        if (figure) figure->setColor(color);
}

void FighterObject::SetBodyOpacity(uint8_t opacity) {
    for (engine::Skeleton* figure : {m_pBodySkeleton.get(), m_pChangedSkeleton.get()})
        if (figure) figure->setOpacity(opacity);
}

// The animation of a normal attack fits between two attacks.
void FighterObject::AdjustAnimationSpeed() {
    float speed = m_bFrozen ? 0 : 1;
    if (!m_bFrozen && m_pCurSkill && m_pCurSkill->GetSkillData()->m_nSlotIndex == 0) {
        const AvatarData* avatar = GetAvatarData();
        const float frames = avatar ? float(avatar->m_nAttackFrames) : 0;
        // An animation of 45 frames with 30 between attacks plays at 1.5. With 60 between them it
        // would be 0.75, but it is never slowed below 1. The inner maximum keeps an interval of 0
        // from dividing by zero.
        speed = std::max(1.0f, frames / float(std::max(1, GetAttackInterval())));
    }
    SetSkeletonTimeScale(speed);
    // DetectBuffState sets the opacity anew in each active tick, so the ghost's has to be put on
    // after it.
    if (m_bInGhostState) SetBodyOpacity(180);
}

int FighterObject::GetShakeFrames() {
    // Parts of a frame are cut off: 0.05 seconds at 30 frames per second make 1.
    return int(blowLook().shakeSeconds * float(TimeSystem::GetFPS()));
}

void FighterObject::HitShake() {
    m_bShaking = true;
    m_nShakeCount = 0;
    // Starting with a full count makes the first jerk come with the next tick instead of one
    // interval later.
    m_nShakeFrames = GetShakeFrames();
}

void FighterObject::_HitShake() {
    m_nShakeFrames = 0;
    m_bShakeFlip = !m_bShakeFlip;
    // With shakes at 3, the first two calls push the figure to opposite sides and the third ends
    // it and puts the figure back at 0.
    m_bShaking = ++m_nShakeCount < blowLook().shakes;
    const float offset = blowLook().shakeWidth;
    if (m_pAvatar) m_pAvatar->setPositionX(!m_bShaking ? 0 : m_bShakeFlip ? -offset : offset);
}

void FighterObject::HitChangeColor() {
    // Heroes don't take on the colour of a blow.
    if (m_eObjectType != eObjectType_Hero) m_nColorTicks = blowLook().colorFrames;
}

void FighterObject::_HitChangeColorTick() {
    if (m_nColorTicks <= 0) return;
    --m_nColorTicks;
    // In ActiveTick this follows DetectBuffState, so for these frames the blow's colour covers
    // that of the buffers.
    SetBodyColor(blowLook().color);
}
