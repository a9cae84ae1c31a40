/*
 * Puts the selected hero's figure on the stage and plays his moves with their effects and sounds.
 * add() builds a figure and starts its idle state afresh, and show() does so when the hero has
 * changed. m_isActing is set when a move starts and cleared by the figure's complete listener,
 * which also brings back the standing animation; tick() counts idle frames only in between. During
 * a preview the real figure waits unseen in m_hidden, and endPreview() brings it back.
 */
#include "windows/hero/HeroWindow/HeroStage.h"

#include "engine/Actions.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "tables/MediaTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Sounds.h"
#include "windows/hero/HeroWindow/HeroWindow.h"

namespace {

constexpr float kSize = 1.52f;
constexpr int kIdleSeconds = 5;
constexpr int kSkills = 4;
constexpr int kMoves = 6;  // the skills, then winning and losing
constexpr int kStaysWhereHeIs = 2;
const char* const kPlace = "herobag/show/ani";
const char* const kBehind = "herobag/show/effect/back";
const char* const kInFront = "herobag/show/effect/front";

// The lead's template goes by how far he has awakened.
const HeroItemData* looksOf(const HeroData& hero, bool next) {
    // Only the lead has a next look. For other heroes, and for a lead without a matching role, the
    // hero's own model is used whatever next says.
    const RoleData* role = hero.IsMainHero()
                               ? RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
                                     localPlayer().GetPlayerType(),
                                     hero.GetIntProperty(HeroProperty::AwakeLevel) + (next ? 1 : 0))
                               : nullptr;
    return role ? heroes().GetDataById(role->m_nHeroId) : hero.getHeroModel();
}

void addEffect(engine::Node* place, int effectId) {
    // -1 stands for no effect.
    if (effectId == -1) return;
    engine::Node* effect = CreateEffectEx(effectId, 0, {}, false, true);
    if (!effect) return;
    effect->setScale(effect->getScale() * kSize);
    place->addChild(effect);
}

}  // namespace

void HeroStage::onLoad() {
    bindClick("herobag/show/touch", [this] { showNextMove(); });
}

void HeroStage::onClose() {
    // Forgetting the hero makes the next show() build a figure even if the same hero is selected
    // again.
    m_heroId = 0;
    m_isActing = false;
    m_idleFrames = 0;
    m_nextMove = 0;
}

void HeroStage::show() {
    if (m_window.heroId() == m_heroId) return;
    m_heroId = m_window.heroId();
    rest();
    // Both have to go: the player may select another hero while a preview hides the first one's
    // figure.
    for (const Actor& old : {m_actor, m_hidden})
        if (old.figure) old.figure->removeFromParent();
    m_hidden = {};
    m_actor = add(false);
}

HeroStage::Actor HeroStage::add(bool nextLook) {
    const HeroData* hero = m_window.hero();
    const HeroItemData* looks = hero ? looksOf(*hero, nextLook) : nullptr;
    engine::Skeleton* figure = createFigure(looks);
    if (!figure) return {};
    const AvatarData* avatar = TDataManager<AvatarData>::m_pMySelf->GetDataByID(looks->m_nAvatarId);
    const std::string standing = avatar->m_arrAnimation[AvatarData::Idle];
    // Moves are started as loops, so this is what ends them after one pass.
    figure->setCompleteListener([this, figure, standing](int, const std::string&) {
        m_isActing = false;
        figure->setAnimation(0, standing, true);
    });
    figure->setAnimation(0, avatar->m_arrAnimation[AvatarData::IdleShow], true);
    // The next look is also scaled by its own factor; the present one gets the stage's size alone.
    figure->setScale(nextLook ? kSize * looks->m_fScale : kSize);
    find(kPlace)->addChild(figure);
    m_isActing = false;
    m_idleFrames = 0;
    m_nextMove = 0;
    return {figure, avatar};
}

// What he does

bool HeroStage::play(int animation) {
    // False when there is no figure or the animation cannot be set, which lets callers pass over a
    // move.
    return m_actor.figure &&
           m_actor.figure->setAnimation(0, m_actor.avatar->m_arrAnimation[size_t(animation)], true);
}

void HeroStage::tick(bool isBusy) {
    if (m_isActing || isBusy) {
        // Acting or being busy starts the wait anew. At 60 frames a second he stretches after 5 *
        // 60 = 300 quiet frames in a row.
        m_idleFrames = 0;
    } else if (++m_idleFrames >= kIdleSeconds * TimeSystem::GetFPS()) {
        m_isActing = play(AvatarData::IdleShow);
        m_idleFrames = 0;
    }
}

void HeroStage::rest() {
    SoundSystem::m_pMySelf->StopEffect(SoundSystem::kBattle);
    for (const char* place : {kBehind, kInFront}) {
        // A delayed sound waits as an action on the front place, so without this it would still be
        // heard after its effect is gone.
        find(place)->stopAllActions();
        find(place)->removeAllChildren();
    }
}

void HeroStage::showNextMove() {
    rest();
    const std::vector<int> skills = m_window.skills();
    // One round at most, so the search ends even if no move can be played. A hero with two skills
    // goes through moves 0 and 1, passes over 2 and 3, then wins (4) and loses (5).
    for (int tries = 0; tries < kMoves; ++tries) {
        const int move = m_nextMove;
        m_nextMove = (m_nextMove + 1) % kMoves;
        const SkillItemData* skill = move < std::min(int(skills.size()), kSkills)
                                         ? SkillDataManager::m_pMySelf->GetSkillById(skills[size_t(move)])
                                         : nullptr;
        // Skills with a direct effect are passed over here, as they have no animation to play;
        // perform() shows just their effects.
        if (move < kSkills && (!skill || skill->m_bDirectEffect)) continue;
        m_isActing = play(skill ? animationOf(*skill) : AvatarData::Win + move - kSkills);
        if (!m_isActing) continue;
        if (skill) showEffects(*skill);
        return;
    }
}

void HeroStage::perform(const SkillItemData& skill) {
    rest();
    m_isActing = true;
    if (!skill.m_bDirectEffect) play(animationOf(skill));
    showEffects(skill);
}

void HeroStage::showEffects(const SkillItemData& skill) {
    // Only the first caster effect and its mode are looked at, and mode 2 leaves that effect out.
    const bool staysBehind =
        !skill.m_vecCasterEffectMode.empty() && skill.m_vecCasterEffectMode[0] == kStaysWhereHeIs;
    if (!skill.m_vecCasterEffect.empty() && !staysBehind)
        addEffect(find(kBehind), skill.m_vecCasterEffect[0]);
    addEffect(find(kInFront), skill.m_nExtraEffectId);
    if (skill.m_nEffectSound <= 0) return;
    auto play = [sound = skill.m_nEffectSound] { playSound(sound, SoundSystem::kBattle); };
    find(kInFront)->runAction(
        engine::sequence({engine::delay(skill.m_fEffectSoundDelay), engine::call(play)}));
}

// Awakening

void HeroStage::previewNextLook() {
    if (m_hidden.figure || !m_actor.figure) return;
    // Built before anything is hidden, so if it fails the present figure simply stays.
    const Actor next = add(true);
    if (!next.figure) return;
    rest();
    m_hidden = m_actor;
    m_hidden.figure->setVisible(false);
    m_actor = next;
}

void HeroStage::endPreview() {
    if (!m_hidden.figure) return;
    rest();
    if (m_actor.figure) m_actor.figure->removeFromParent();
    // The real figure was hidden, not removed, so it needs no rebuilding.
    m_actor = m_hidden;
    m_hidden = {};
    m_actor.figure->setVisible(true);
}

void HeroStage::takeNextLook() {
    // Puts the real figure back into m_actor first, so that one removal clears the stage and
    // m_hidden is empty.
    endPreview();
    if (m_actor.figure) m_actor.figure->removeFromParent();
    // Looks one awakening past the hero's data, so this must run while the data still holds the
    // old level.
    m_actor = add(true);
}

void HeroStage::flash(int frontEffect, int backEffect) {
    rest();
    CreateEffectBodyEx(frontEffect, find(kInFront), 0, {}, false, true);
    CreateEffectBodyEx(backEffect, find(kBehind), 0, {}, false, true);
}
