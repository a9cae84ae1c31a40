#pragma once

#include <map>

#include "tables/TDataManager.h"

// A sound effect or a piece of music.
struct SoundData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strFile;
};

// The file behind a number that code or data plays, "" for -1. One without a row is named once in the log.
std::string soundFile(int soundId);

// The files of a skeleton model.
struct SkeletonData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strSkeleton;  // bones and animations
    std::string m_strAtlas;     // many models may share one
    std::string m_strTexture;
};

// Something that flashes, burns or flies, by the number under which all other tables know it. One of its
// kinds is an effect file (engine::EffectFile). What a skill does to fighters has numbers of its own:
// eEffectType.
struct EffectData : IData {
    static const Table& table();
    enum Kind { FrameAnimation, Skeleton, Particles, EffectFile };
    int m_nId = -1;
    int m_nKind = 0;
    int m_nResourceId = 0;  // the frame animation or the skeleton model
    std::string m_strFile;  // the skeleton's animation, the particle file or the effect file
    float m_fScale = 0;
    bool m_bFlip = false;   // may be mirrored
    std::string m_strName;  // for the map editor
};

// The looks of a hero or monster.
struct AvatarData : IData {
    static const Table& table();
    // Places in m_arrAnimation.
    enum Animation {
        Idle = 0,
        IdleShow = 1,
        Stand = 2,
        Move = 3,
        Hit = 4,
        Death = 5,
        FirstSkill = 6,  // eleven of them
        DizzyStand = 17,
        SecondHit = 18,
        Win = 19,
        Fail = 20,
        Enter = 21,
        Rush = 22,
        AnimationCount = 23
    };
    int m_nId = -1;
    std::string m_strName;
    std::string m_strIcon;
    int m_nSkeletonId = -1;
    std::string m_strSkin;
    int m_nBodyWidth = 0;  // sizes in points at scale 1
    int m_nHitWidth = 0;
    int m_nBodyHeight = 0;
    int m_nGroundOffset = 0;  // buildings: where the band begins that nobody can pass
    std::array<std::string, AnimationCount> m_arrAnimation;
    int m_nAttackFrames = 0;  // how long the normal attack's animation is
    // Particle files that burn on bones as long as the figure lives.
    std::vector<std::string> m_vecEffectBone;
    std::map<std::string, std::string> m_mapBodyEffect;
    int m_nHitEffectId = -1;
    int m_nFrontEffectId = -1;
    int m_nBackEffectId = -1;
    std::string m_strText;
};
