#pragma once

#include "tables/RowGroups.h"
#include "tables/TDataManager.h"

// What a skill does to its targets: SkillItemData::m_vecEffectId. logic/effects has a class for each.
enum eEffectType {
    eEffectType_DirectHurt = 1,     // the damage of a stroke
    eEffectType_EnergyAttack = 2,   // gives or takes energy
    eEffectType_Cure = 3,           // heals
    eEffectType_Buff = 4,           // puts buffers on fighters
    eEffectType_DrinkBlood = 5,     // heals who acts by a part of the damage
    eEffectType_Ejection = 6,       // jumps from one to the next
    eEffectType_Sacrifice = 7,      // spends own hit points to take those of others
    eEffectType_HpPercentHurt = 8,  // takes a share of the hit points
    eEffectType_CallMonster = 9,    // calls others into the battle
    eEffectType_ClearBuff = 10,     // takes blessings or curses off
    eEffectType_BreakSkill = 11,    // interrupts what others cast
    eEffectType_KnockBack = 12,     // pushes back, throws up or away
    eEffectType_Shake = 13,         // shakes the screen
    eEffectType_Splash = 21,        // strikes the neighbours; only direct damage makes it
};

enum eCallMonsterMode {
    eCallMonsterMode_Monster = 1,
    eCallMonsterMode_Hero = 2,  // a copy of one of the player's
};

// An active skill of heroes, of the player's lead and of monsters.
//
// A caster strikes at certain moments of his animation, the phases of the skill. A list "per phase" has an
// entry for each of them. -1 stands for no effect, sound or skill.
struct SkillItemData : IData {
    static const Table& table();

    // What the numbers of the columns mean: a field's remark names the group.
    enum SkillType { ReachesAll = 2 };                                         // also who can't be attacked
    enum Side { OwnSide = 1, OtherSide = 2, BothSides = 3, SideOfSkill = 4 };  // the last one for buffs only
    enum TargetRule {
        CasterHimself = 1,
        AtRandom = 2,
        ScreenPoint = 3,  // the parameter is its share of the screen, seen from the left
        PointAhead = 4,   // the parameter is the distance
        LowestProperty = 5,
        HighestProperty = 6,
        OfProfession = 7,
        Near = 8,
        InTheMiddle = 9,
        Far = 10,
        MainHero = 11,
    };
    enum TargetKind {  // any other number: the target that the skill has struck
        Source = 1,
        MonsterTarget = 2,  // it, if it is a monster
        Everybody = 3,
        AllButSource = 4,
        AroundTarget = 5,
        AroundSource = 6,
    };
    enum Shape { Circle = 1, BoxAhead = 2, BoxAround = 3 };  // ahead of the source, around the centre
    enum DamageType { Physical = 1, Magic = 2 };
    enum DeathKind { DeathCommon = 1, DeathSmashScreen = 2, DeathKnockBack = 3, DeathKnockFly = 4 };
    enum HitTest { ByLevel = 1, ByChance = 2 };
    enum Trigger {
        OwnerDies = 1,
        IsStruck = 2,  // by a skill that is used in turn
        Strikes = 3,
        LosesLife = 4,
        PiercesArmour = 6,
        StrikesCritically = 7,
        KnocksBack = 8,
        Kills = 9,
        StrikesMarked = 10,  // somebody with a certain buff
    };
    enum CasterEffectMode { WhereCasterStood = 2 };  // any other is one of FighterObject::AddEffect
    enum ExtraEffectMode { OnCaster = 1, OnTargets = 2, AtAimPoint = 3 };
    enum HitEffectZMode { BehindAll = 1, BeforeAll = 2, BehindTarget = 3, BeforeTarget = 4 };
    enum HitAct { NamedHit = 1, SecondHit = 2 };  // of m_vecAttackHitAct; the struck one's second for it
    enum TrackType { Straight = 1, InACurve = 2, FromAbove = 3 };
    enum Link { Flash = 1, Line = 2, Missile = 3 };  // the last one only from one target to the next
    enum LinkEnd { AfterItsTime = 1, WithTarget = 2 };
    enum CallPlace { FromSource = 1, OnMap = 2, AtFirstTarget = 3 };
    enum SacrificeMode { KeepsOneHitPoint = 1 };

    // Whom an effect reaches.
    struct TargetSelectData {
        int m_nCampRelation = 0;   // Side
        int m_nTargetKind = 0;     // TargetKind
        int m_nRangeShape = 0;     // Shape
        float m_fRangeWidth = 0;   // radius, or how far the box reaches from its lower to its upper edge
        float m_fRangeLength = 0;  // from its left to its right edge
    };

    // How likely a trigger sets off the skill, and on what condition.
    struct TriggerData {
        float m_fChance = 0;           // from 0 to 1
        int m_nSkillId = -1;           // Strikes: with this skill
        float m_fLifeShare = 0;        // LosesLife: below this share of his hit points
        std::vector<int> m_vecBuff{};  // StrikesMarked: somebody with one of these
    };

    // What grows with the level.
    enum UpProp {
        KnockBackChance = 0,  // the first five per phase; -1 first: never
        KnockFlyChance = 1,
        KnockDistance = 2,
        KnockUpChance = 3,
        FloatChance = 4,
        HurtFactor = 5,  // of the attack
        HurtBefore = 6,  // joins the attack before the defence is taken off
        HurtAfter = 7,   // joins the damage at last
        HitBonus = 8,    // this and the next two in ten thousandths
        CritBonus = 9,
        ArpBonus = 10,
        TargetEnergy = 11,
        SourceEnergy = 12,
        CureFactor = 15,  // of the magic attack
        CureValue = 16,
        CureCritBonus = 17,
        CureLifeShare = 18,  // of the target's maximum hit points
        BuffHitValue = 19,   // this and the next two per buff
        BuffId = 20,
        BuffDuration = 21,
        DrinkShare = 22,  // of the damage, as hit points for the source
        BounceCount = 23,
        BounceDecay = 24,     // what each bounce takes from the damage, a share
        SacrificeShare = 25,  // of the source's maximum hit points
        SacrificeFactor = 26,
        CallMonsterId = 27,  // or, by m_nCallMode, a position of the formation; 0 any
        CallTime = 28,       // seconds that a called fighter stays
        BreakPower = 29,
        LostLifeBonus = 30,    // more damage, the more hit points the source has lost
        CritTargetBonus = 31,  // more damage to those who are always struck critically
        UpPropCount = 33
    };
    // The values at level 1. Empty for an unknown kind.
    const std::vector<float>& GetSkillUpPropVec(int kind) const;

    bool reachesAll() const { return m_nSkillType == ReachesAll; }
    bool aimsAtPoint() const {
        return m_nTargetSelectType == ScreenPoint || m_nTargetSelectType == PointAhead;
    }

    int m_nId = -1;
    int m_nLevel = -1;  // of what it does when no fighter's own level counts
    std::string m_strName;
    std::string m_strIcon;
    std::string m_strDescription;  // ready to be shown
    int m_nSkillType = -1;         // SkillType

    // Start
    std::vector<int> m_vecCasterEffect;      // on the caster; of an alert skill the marks on the ground
    std::vector<int> m_vecCasterEffectMode;  // CasterEffectMode
    int m_nStartSound = -1;
    int m_nAttackAniIndex = -1;   // 1 to 11
    int m_nExtraEffectMode = -1;  // ExtraEffectMode
    int m_nExtraEffectId = -1;
    int m_nEffectSound = -1;
    float m_fEffectSoundDelay = 0;  // seconds

    // Strike
    std::vector<int> m_vecHitEffect;
    std::vector<int> m_vecHitEffectZMode;
    int m_nHitSound = -1;
    bool m_bAttackAlert = false;  // marks the places first, then strikes there

    // Bullets, per phase
    bool m_bTrackBullet = false;
    int m_nTrackType = -1;    // TrackType
    float m_fTrackSpeed = 0;  // points in a second
    std::vector<int> m_vecTrackEffect;
    int m_nTrackSound = -1;
    bool m_bTrackRectHit = false;  // strikes on its way whom its rectangle touches
    int m_nTrackRectHeight = 0;
    int m_nTrackRectWidth = 0;

    // A flash or a line from the caster to his targets
    int m_nLinkEffectType = -1;  // Link
    std::string m_strLinkEffectFile;
    int m_nLineFinishMode = -1;   // LinkEnd
    float m_fLinkEffectTime = 0;  // seconds

    // What a struck fighter shows
    int m_nHitActType = -1;             // HitAct
    std::vector<int> m_vecHitEffectId;  // per phase, on the bone of m_vecTargetBone
    int m_nHitSoundId = -1;
    int m_nDeathKind = -1;  // DeathKind; the common one leaves it to him

    // Choice of targets
    float m_fAttackRange = 0;
    int m_nTargetCamp = -1;           // Side
    int m_nTargetSelectType = -1;     // TargetRule
    float m_fTargetSelectParam = -1;  // share of the screen, distance, property or profession
    int m_nTargetNum = -1;            // at most
    float m_fEnergyCost = 0;          // for the player's lead

    // Kinds of skill of their own
    bool m_bRush = false;  // the caster runs through his enemies
    int m_nRushDistance = -1;
    int m_nRushSpeed = -1;
    int m_nRushHitHeight = -1;
    bool m_bAttract = false;  // pulls the enemies near
    int m_nAttractRadius = -1;
    float m_fAttractTime = 0;
    int m_nAttractInnerRadius = -1;  // who is as near as this stays where he is
    bool m_bDirectEffect = false;    // works at once, without any action of the caster

    // Triggers. A passive skill launches its linked one when it sets off the trigger; any other skill with a
    // trigger is launched itself.
    bool m_bPassive = false;
    int m_nPassiveTrigger = -1;  // Trigger
    // In the file "skill,chance;" or "share of hit points,chance;" as often as it takes, "buff,buff;chance;"
    // or just "chance".
    std::vector<TriggerData> m_vecTriggerSkill;
    int m_nLinkedSkillId = -1;
    bool m_bLinkedAtTrigger = false;  // aimed at the fighter that set off the trigger

    // Per phase
    std::vector<float> m_vecSkillHurtRatio;
    std::vector<std::string> m_vecCasterBone;  // where bullets and lines start
    std::vector<std::string> m_vecTargetBone;  // where they end and hit effects burn
    std::vector<std::string> m_vecAttackHitAct;
    std::vector<int> m_vecShakePhase;  // the scene shakes, unless 0; -1 first: never

    // Effects
    int m_nDamageType = -1;          // DamageType
    std::vector<int> m_vecEffectId;  // eEffectType: what it does to its targets, in order
    TargetSelectData m_stTargetSelect;

    // Damage
    std::vector<int> m_vecCritTargetBuffs;  // always critical against those with such a buff,
    std::vector<int> m_vecCritSelfBuffs;    // when the source has such a one,
    float m_fLowLifeRatio = 0;              // or against those with a smaller share of their hit points
    bool m_bMustHit = false;
    bool m_bMustCrit = false;
    bool m_bMustArp = false;  // pierces armour
    bool m_bSplash = false;   // what is struck, strikes its neighbours
    int m_nSplashShape = -1;  // Shape
    float m_fSplashWidth = 0;
    float m_fSplashLength = 0;
    float m_fSplashRatio = 0;   // of the damage
    int m_nSacrificeMode = -1;  // SacrificeMode
    float m_fLifePercent = 0;   // share of the target's maximum hit points

    // Buffs
    std::vector<TargetSelectData> m_vecBuffTargetSelect;  // per buff; SideOfSkill: as m_stTargetSelect
    std::vector<int> m_vecBuffHitType;                    // per buff: HitTest
    bool m_bClearInBuff = false;
    bool m_bClearDebuff = false;

    int m_nDrinkEffectId = -1;

    // Bounces from one to the next
    int m_nEjectionMode = -1;     // Link
    std::string m_szEjectionRes;  // picture, or the effect's id
    int m_nBounceRange = -1;
    int m_nEjectionSpeed = -1;
    float m_fBounceInterval = 0;  // seconds

    // Called fighters; the lists per fighter
    int m_nCallMode = -1;               // eCallMonsterMode
    std::vector<int> m_vecCallPosMode;  // CallPlace
    std::vector<engine::Vec2> m_vecCallOffset;
    int m_nCallY = -1;               // for all, unless -1
    std::vector<int> m_vecCallCamp;  // OwnSide, else the other one
    float m_fCallLifeScale = 0;      // of a copy's hit points
    int m_nCallFace = -1;            // 1 left, 2 right
    int m_nCallStoryId = -1;         // told when a boss comes
    float m_fCallStoryDelay = 0;

    // Interrupting others
    bool m_bCanBreak = false;
    int m_nBreakMode = -1;      // HitTest
    bool m_bBreakable = false;  // others can interrupt this one

    std::array<std::vector<float>, UpPropCount> m_vecUpProp;
};

class SkillDataManager : public TDataManager<SkillItemData>, public vestra_win::Singleton<SkillDataManager> {
public:
    using TDataManager<SkillItemData>::TDataManager;
    using vestra_win::Singleton<SkillDataManager>::m_pMySelf;

    // Null for passive skills and combos as well.
    const SkillItemData* GetSkillById(int id) const { return GetDataByID(id); }
    unsigned int GetSkillNumber() const { return GetDataNumber(); }
    // SkillItemData::m_bDirectEffect, known without making the row.
    bool IsDirectEffect(int id) const {
        const auto skill = m_directEffects.find(id);
        return skill != m_directEffects.end() && skill->second;
    }

    // Whether a hero of this advancement level can use the skill in a slot (0 to 3). The player's main hero
    // always can.
    static bool IsSkillOpen(int advanceLevel, int slot, int64_t heroId);

    // What a skill can do at a level; `kind` is an UpProp. 0 and nothing where the table has no such value.
    float GetSkillLevelUpProp(int skillId, int level, int kind, int index) const;
    static float GetSkillLevelUpProp(const SkillItemData& skill, int level, int kind, int index);
    std::vector<float> GetSkillLevelUpPropVec(int skillId, int level, int kind) const;

    // Describes a skill at a level. Mode 0 in the words for the present level; any other in those for the
    // next one, and 1 also with its values. False for a skill without a description, which leaves the text
    // empty, and for one with a placeholder that doesn't end.
    bool GetActualDes(int skillId, int level, std::string& description, int mode) const;

    int LoadData(char* line, unsigned int length) override;
    void Destroy() override;

private:
    std::unordered_map<int, bool> m_directEffects;  // by skill
};

// How a skill grows up to a level. The rows of a skill follow each other by their levels.
struct SkillLevelUpData : IData {
    static const Table& table();
    // What every level adds. Buffs and called monsters are replaced instead.
    const std::vector<float>& GetSkillUpPropVec(int kind) const;

    int m_nId = -1;
    int m_nSkillId = -1;
    int m_nMaxLevel = -1;
    std::string m_strDescription;      // for the present level; placeholders as ParserSkillDes knows them
    std::string m_strNextDescription;  // for the next one
    std::array<std::vector<float>, SkillItemData::UpPropCount> m_vecUpProp;
};

class SkillLevelUpDataManager : public RowGroups<SkillLevelUpData>,
                                public vestra_win::Singleton<SkillLevelUpDataManager> {
public:
    using RowGroups::RowGroups;

    // Empty for a skill that doesn't grow.
    const Group& GetSkillLevelUpById(int skillId) const { return GetGroup(skillId); }
    unsigned int GetSkillNumber() const { return GetGroupNumber(); }
};
