/*
 * Builds skeleton figures from hero, monster or avatar rows and puts them into windows. The hero
 * and monster overloads only look up the avatar row and hand it to the one that builds. A listener
 * brings a figure back to idle after any other animation; keepPlaying and playToEnd take that
 * listener away.
 */
#include "ui/Figures.h"

#include "engine/Log.h"
#include "state/HeroData.h"
#include "systems/SkeletonCache.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "tables/SkillTable.h"

using engine::Skeleton;

static const AvatarData* avatarOf(int id) {
    return TDataManager<AvatarData>::m_pMySelf->GetDataByID(id);
}

Skeleton* createFigure(const AvatarData* avatar) {
    if (!avatar) {
        engine::log("A figure has no avatar");
        return nullptr;
    }
    engine::SkeletonData* data = SkeletonCache::m_pMySelf->GetSkeletonDataByID(avatar->m_nSkeletonId);
    Skeleton* figure = data ? Skeleton::create(data) : nullptr;
    if (!figure) return nullptr;
    if (!avatar->m_strSkin.empty()) figure->setSkin(avatar->m_strSkin);
    const std::string idle = avatar->m_arrAnimation[AvatarData::Idle];
    figure->setAnimation(0, idle, true);
    // Without the test, a finished round of idle would start idle anew. The name is copied into
    // the listener, which therefore does not depend on the avatar row.
    figure->setCompleteListener([figure, idle](int, const std::string& animation) {
        if (animation != idle) figure->setAnimation(0, idle, true);
    });
    return figure;
}

Skeleton* createFigure(const HeroItemData* hero) {
    return createFigure(hero ? avatarOf(hero->m_nAvatarId) : nullptr);
}

Skeleton* createFigure(const HeroData* hero) {
    return createFigure(hero ? hero->getHeroModel() : nullptr);
}

Skeleton* createFigure(const MonsterItemData* monster) {
    return createFigure(monster ? avatarOf(monster->m_nAvatarId) : nullptr);
}

Skeleton* showFigure(engine::Node* place, Skeleton* figure, float scale, engine::Vec2 position) {
    constexpr int kFigure = 10001;
    // The old figure goes even when there is no new one, so a missing row leaves the place empty.
    place->removeChildByTag(kFigure);
    if (!figure) return nullptr;
    figure->setScale(scale);
    figure->setPosition(position);
    place->addChild(figure, 1, kFigure);
    return figure;
}

void keepPlaying(Skeleton* figure, const std::string& animation) {
    // Otherwise the first finished round would bring idle back.
    figure->setCompleteListener(nullptr);
    figure->setAnimation(0, animation, true);
}

void playToEnd(Skeleton* figure, const std::string& animation) {
    figure->setCompleteListener(nullptr);
    figure->setAnimation(0, animation, false);
}

int animationOf(const SkillItemData& skill) {
    // Indexes 1 and 2 are swapped. From 3 to 11 the place is one less than the index: 3 gives
    // FirstSkill + 2, 11 gives FirstSkill + 10. Whatever lies outside 1 to 11 gives Idle.
    switch (skill.m_nAttackAniIndex) {
        case 1:
            return AvatarData::FirstSkill + 1;
        case 2:
            return AvatarData::FirstSkill;
        default:
            return skill.m_nAttackAniIndex > 2 && skill.m_nAttackAniIndex <= 11
                       ? AvatarData::FirstSkill + skill.m_nAttackAniIndex - 1
                       : AvatarData::Idle;
    }
}
