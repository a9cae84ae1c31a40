#pragma once

#include "engine/Skeleton.h"

class HeroData;
struct AvatarData;
struct HeroItemData;
struct MonsterItemData;
struct SkillItemData;

// The figures of heroes and monsters in windows. They stand and breathe; whatever else they are told to do,
// they do once:
//     showFigure(find("Panel_heropos"), hero, 0.8f);
//
// Their files are shared, see systems/SkeletonCache.h. All of these answer null, and say so in the log, when
// a row or a file is missing.
engine::Skeleton* createFigure(const AvatarData* avatar);
engine::Skeleton* createFigure(const HeroItemData* hero);
engine::Skeleton* createFigure(const HeroData* hero);
engine::Skeleton* createFigure(const MonsterItemData* monster);

// Puts a figure into its place, instead of the one before. Its feet stand at the position.
engine::Skeleton* showFigure(engine::Node* place, engine::Skeleton* figure, float scale = 1,
                             engine::Vec2 position = {});
template <class Record>
engine::Skeleton* showFigure(engine::Node* place, const Record* record, float scale = 1,
                             engine::Vec2 position = {}) {
    return showFigure(place, createFigure(record), scale, position);
}

// From now on it does this and nothing else: again and again, or once, and stays as it is then.
void keepPlaying(engine::Skeleton* figure, const std::string& animation);
void playToEnd(engine::Skeleton* figure, const std::string& animation);

// The animation of an avatar in which a skill is struck: a place in AvatarData::m_arrAnimation.
int animationOf(const SkillItemData& skill);
