#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/Particles.h"
#include "logic/fighters/FighterSet.h"
#include "logic/frame/IObject.h"
#include "logic/skills/SkillData.h"

class BaseAI;
class BaseScene;
class BaseSkillObject;
class BaseStateMachine;
class BufferObjectManager;
class BuildingObject;
class FighterTopBar;
class PassiveSkillObjectManager;
struct AvatarData;
struct BattleMode;

// Everybody who fights: heroes, the player's lead, monsters, buildings, people to be protected, traps. A
// fighter has a body, properties, a side, a list of skills that he uses in turn, and energy for his active
// skill.
//
// His state machine and his AI decide what he does and give him commands; the callbacks of his figure drive
// the skill that he casts; effects strike, heal and push him; his buffers say what he may do. Everything
// happens on the main thread, and times are counted in frames.
class FighterObject : public IObject {
public:
    enum eFighterCamp { eFighterCamp_None = 0, eFighterCamp_Own = 1, eFighterCamp_Enemy = 2 };
    enum eFighterFace { eFighterFace_None = 0, eFighterFace_Left = 1, eFighterFace_Right = 2 };
    enum eFighterState {
        eFighterState_Stand = 1,
        eFighterState_Cast = 2,
        eFighterState_Wait = 3,   // between two attacks
        eFighterState_BeHit = 4,  // until the animation ends
        eFighterState_Move = 5,
        eFighterState_InAir = 6,  // knocked up; he gets up by himself
        eFighterState_Held = 7,
        eFighterState_Dead = 8,     // for good
        eFighterState_Hidden = 10,  // nobody's target until his animation ends
        eFighterState_End = 11,     // shows that he has won or lost
    };
    // What PushCommand takes, with its payload.
    enum eFighterCommand {
        eCommand_Move = 1,    // int: 1 left, 2 right (BaseMoveController::eDirecton)
        eCommand_MoveTo = 2,  // engine::Vec2
        eCommand_Attack = 3,
        eCommand_Win = 4,
        eCommand_Fail = 5,
        eCommand_Play = 6,  // AnimationOrder
        // To a skill, from its caster's figure.
        eCommand_AniStart = 7,  // const char*, the animation's name
        eCommand_AniEnd = 8,    // also: stop, the caster does something else
        eCommand_AniComplete = 9,
        eCommand_AniEvent = 10,  // const char*, the event's name
    };
    struct AnimationOrder {
        std::string name;
        bool loop = false;
    };

    struct FighterProp {
        int m_nTemplateId = 0;  // a hero's or a monster's row
        std::string m_strName;
        int m_nQuality = 0;
        int m_nLevel = 0;
        int m_nStar = 0;
        int m_nAdvance = 0;  // opens skills
        int m_nProfession = 0;
        int m_nAvatarId = 0;
        float m_fModelScale = 0;
        float m_fEffectScale = 1;  // of what buffers and bullets show on him
        float m_fExistTime = 0;    // seconds until he dies by himself; 0 never
        engine::Vec2 m_InitPos{-1, -1};
        int64_t m_nHp = 0;
        int64_t m_nMaxHp = 0;
        int m_nEnergy = 0;
        int m_nMaxEnergy = 0;
        std::map<int, float> m_mapProp;  // by PB_HeroPropertyType: ask GetCommonProp, which adds the buffers
        int m_nDiscoverRange = 0;
        int m_nChaseRange = 0;  // this and the next one: monsters
        int m_nHomeRange = 0;
        int m_nBodyHeight = 0;  // points, as the next three
        int m_nBodyWidth = 0;
        int m_nHitWidth = 0;         // who is nearer than half of it touches him; bullets hit this width
        int m_nGroundOffset = 0;     // buildings: where the band begins that nobody can pass
        int m_nNumberHeight = -1;    // of floating numbers above his feet, unless -1
        bool m_bShowEnergy = false;  // buildings
        SkillData m_ActiveSkill;     // costs energy
        std::vector<SkillData> m_vecSkill;  // the first is the normal attack; no row: not open yet
        // Places in m_vecSkill: first once in this order, then this one again and again. -1: none.
        std::vector<int> m_vecOpeningOrder;
        std::vector<int> m_vecLoopOrder;
        std::vector<int> m_vecImmuneBuffKind;   // friend types and
        std::vector<int> m_vecImmuneBuffGroup;  // groups of buffers that he can't get
        std::vector<int> m_vecKnockResist;      // 1: can't be knocked back, away, up, made to float
    };

    // Numbers of PB_HeroPropertyType that battles ask for; FighterPropMapping.h knows their percentages.
    enum eProperty {
        eProp_MaxHp = 1,
        eProp_Attack = 2,
        eProp_MagicAttack = 3,
        eProp_Defend = 4,
        eProp_MagicDefend = 5,
        eProp_Hit = 6,
        eProp_Dodge = 7,
        eProp_Crit = 8,
        eProp_Tenacity = 9,
        eProp_Sunder = 10,
        eProp_Parry = 11,
        eProp_AttackSpeed = 12,  // attacks per second
        eProp_MoveSpeed = 13,    // points per second, at least 10
        eProp_CritTimes = 14,
        eProp_CritValue = 15,
        eProp_ExtraDamage = 16,
        eProp_DamageReduction = 17,
        eProp_DamageIncreaseShare = 18,
        eProp_DamageReduceShare = 19,
        eProp_EnergyGain = 22,
        eProp_Penetrate = 24,
        eProp_MagicPenetrate = 25,
        eProp_Bloodsucking = 26,
        eProp_MagicBloodsucking = 27,
        eProp_Rebound = 28,
        eProp_MagicRebound = 29,
        eProp_Treatment = 30,
        eProp_Treated = 31,
        eProp_TreatmentCrit = 32,
        eProp_TreatedCrit = 33,
        eProp_TreatmentCritTimes = 34,
    };

    FighterObject();
    ~FighterObject() override;

    // Makes his parts and registers him, unless the id is -1.
    virtual bool Init(int templateId, int64_t objectId);
    void Tick() override;
    void Destroy() override;
    void SetIsActive(bool active) override;

    // --- What he is ---
    float GetCommonProp(int property) const;  // with what his buffers add
    void SetCommonProp(int property, float value);
    void ScaleCommonProp(int property, float share);  // his own part of it: buffers come on top
    // A buffer has changed what maximum of hit points he has: it was `before`. He keeps his share of it.
    void FollowMaxHp(float before);
    const AvatarData* GetAvatarData() const;              // null when the tables lack it
    const std::string& GetAnimationName(int slot) const;  // AvatarData::Animation; empty without one
    eFighterCamp GetFighterCamp() const { return m_eFighterCamp; }
    void SetFighterCamp(eFighterCamp camp);
    eFighterFace GetFighterFace() const { return m_eFighterFace; }
    virtual void SetFighterFace(eFighterFace face);
    eFighterState GetFighterState() const { return m_eFighterState; }
    virtual void SetFighterState(eFighterState state);
    bool IsDead() const { return m_eFighterState == eFighterState_Dead; }
    bool IsRolePlayer() const { return m_bRolePlayer; }
    BaseScene* GetScene() const;
    const BattleMode& GetBattleMode() const;  // what kind of battle he is in
    virtual void SetScene(BaseScene* scene);  // puts him into it
    using engine::Node::setPosition;
    void setPosition(engine::Vec2 position) override;
    engine::Rect getCollisionArea() const;  // in the scene's world
    void SetExistTime(float seconds) { m_Prop.m_fExistTime = seconds; }

    // --- Commands ---
    void PushCommand(int command, void* payload) override;
    void PlayAnimation(const std::string& name, bool loop);  // eCommand_Play
    void PlayStand();                                        // or the dizzy one; goes on if it plays already
    // A script moves him: plays an animation of his avatar, then calls back.
    virtual void PushCommand(int animationSlot, std::function<void()> done, bool flag);
    virtual void PushCommand_FightDisplay(std::function<void()> done, bool flag);
    virtual void OnAttackCommandHandler(void* payload);
    virtual void OnPlaySkeletonAniCommandHandler(void* payload);
    virtual void OnWinCommandHandler(void* payload);
    virtual void OnFailedCommandHandler(void* payload);

    // --- Looks ---
    virtual void CreateSkeletonAnimation(engine::Ref<engine::Skeleton>& slot, int avatarId, bool fromCache);
    virtual void ChangeAvatar(int avatarId);
    virtual void RecoverAvatar();
    bool IsHaveSkeletonAnimation(const std::string& name) const;
    void SetSkeletonTimeScale(float scale);
    const engine::Skeleton::Bone* FindBones(const std::string& name) const;
    engine::Vec2 FindBonesPosition(const std::string& name) const;  // beside his own place; mirrored as he is
    // Puts a node on a bone ("-1" is the root): mode 0 behind him, 1 before him. On the avatar it moves with
    // his body.
    virtual void AddEffect(engine::Node* node, const std::string& bone, int mode, bool onAvatar);
    // Where numbers begin to fly: above his head, in the scene's map.
    engine::Vec2 GetNumberPosition() const;
    void ShowNumber(engine::Node* number, int zOrder = 2000);  // there, into the scene; null is ignored
    virtual void HitShake();
    virtual void HitChangeColor();
    void RemoveBodyEffect();
    void CleanBodyEffect();
    void AdjustBodyEffect();
    void JumpFlyCallback();  // a knock-up has landed, or an animation has ended on the way

    // --- His cast ---
    // He casts one skill at a time, and nobody but he keeps a note of it. What he begins takes the place of
    // what he is doing; a cast that doesn't need him (BaseSkillObject::NeedsCaster) leaves him free.
    void BeginCast(BaseSkillObject& cast);
    // The cast tells him that his part in it is over. False when he has long been doing something else.
    bool EndCast(BaseSkillObject& cast);
    // Breaks off whatever he casts: he stands there and is free. False when it was nothing.
    bool BreakCast();
    // The same with the next tick, if he still casts this skill by then: there is nobody left to strike.
    void BreakCastSoon(BaseSkillObject* skill);
    // Something has set off a skill. He casts it if it needs him, else it works beside what he does. `camp`
    // is the side that it takes, -1 his own. False when there is no such skill.
    bool LaunchSkill(const SkillData& skill, FighterObject* target, float range = 0, int camp = -1);
    // Launches every skill that waits for this. Answers whether there was one.
    bool FireTriggers(const TriggerEvent& event);
    BaseSkillObject* GetCurSkill() const { return m_pCurSkill; }
    // He casts something else than his normal attack: that has to wait.
    bool IsSkillCasting() const { return m_bSkillCasting; }
    // He stands before the dark, as during a great skill.
    bool IsMaskTop() const { return m_bMaskTop; }
    void SetMaskTop(bool on);

    // --- Fighting ---
    virtual void TimeAttack(int64_t ticks);
    virtual void Attack(SkillData* skill, bool inTurn = false);
    virtual bool ActiveSkillAttack();                             // false: not now
    virtual bool PassiveSkillAttack(int index) { return false; }  // the lead's
    virtual void OnSkillFinish(SkillData* skill);                 // the cast is over
    virtual SkillData* GetCurrentSkillData();                     // what he would use now; null for nothing
    virtual void CastNextSkill();
    virtual bool IsCanUseSkill();
    virtual bool IsInCommonAttack() const { return false; }  // a lead who strikes stroke after stroke
    virtual bool onClick(int64_t heroId, int index);         // his button: whether it was of any use
    virtual void onAttack(int64_t heroId) {}                 // the button of the normal attack: the lead's
    void InsertAttackMeTarget(FighterObject* attacker);
    bool IsHaveAttackMeTarget() const { return !m_setAttackMe.empty(); }
    bool IsBackHome() const { return m_bBackHome; }  // walks back to his place: nobody aims at him
    void SetBackHome(bool on);

    // --- Hit points and energy; blows, healing and energy are lost while IsCanHpEnergyChange() is false ---
    virtual void BeAttacked(FighterObject* attacker, int amount, int damageType);  // never kills
    virtual void AddBlood(int amount, int64_t attackerId, int unused = 0);         // kills at 0
    virtual void SetBlood(int64_t value);
    virtual void SetBloodPercent(int percent);
    virtual void AddEnergy(int amount);
    void SetEnergy(int energy);

    // --- The end ---
    virtual void Die(const SkillItemData* skill, bool uncounted, FighterObject* killer);
    virtual void PassiveSkillDie();
    virtual void CommonDie();
    virtual void SmashScreenDie();
    virtual void KnockBackDie(int distance, FighterObject* killer);
    virtual void KnockFlyDie(int distance, FighterObject* killer);
    virtual void DeathClean();
    void AvatarClean() { SetIsValid(false); }
    void RemoveFighter();
    virtual void NotifyWinLose(int result);  // 5 he has won, 6 lost

    // --- Switches ---
    bool GetIsAniCtrl() const { return m_bIsAniCtrl; }
    virtual void SetIsAniCtrl(bool scripted) { m_bIsAniCtrl = scripted; }
    bool IsAuto_Move() const { return m_bAutoMove; }
    bool IsAuto_CommonFight() const { return m_bAutoCommonFight; }
    bool IsAuto_ReleaseSkill() const { return m_bAutoReleaseSkill; }
    virtual void SetAutoState_Move(bool on) { m_bAutoMove = on; }
    virtual void SetAutoState_CommonFight(bool on) { m_bAutoCommonFight = on; }
    virtual void SetAutoState_ReleaseSkill(bool on) { m_bAutoReleaseSkill = on; }
    bool IsCanHpEnergyChange() const { return m_bHpEnergyChange; }
    virtual void SetHpEnergyChangeState(bool can) { m_bHpEnergyChange = can; }
    bool IsActiveStateMachine() const { return m_bStateMachineActive; }
    virtual void SetStateMachineState(bool active) { m_bStateMachineActive = active; }
    bool GetIsCalledFighter() const { return m_bIsCalledFighter; }
    virtual void SetIsCalledFighter(bool called) { m_bIsCalledFighter = called; }
    bool IsEnterMap() const { return m_bEnterMap; }
    bool IsInFightState() const { return m_bInFightState; }
    virtual void SetIsInFightState(bool in) { m_bInFightState = in; }
    bool IsInGhostState() const { return m_bInGhostState; }
    virtual void SetIsInGhostState(bool in) { m_bInGhostState = in; }
    bool IsFollowOverEdge() const { return m_bFollowOverEdge; }
    virtual void SetFollowOverEdge(bool over) { m_bFollowOverEdge = over; }
    BuildingObject* GetStandBuilding() const;
    virtual void SetStandBuilding(BuildingObject* building);
    virtual void OnStandBuildingDestory();

    // What moves him; null for whom nothing does.
    virtual BaseAI* GetObjectAI() const { return nullptr; }
    virtual BaseStateMachine* GetStateMachine() const { return nullptr; }
    virtual void addPlayerTargetEffect() {}  // the player's lead marks whom he attacks

    // The hero's button on the control layer.
    virtual void addToControlList() {}
    virtual void removeFromCOntrolList() {}
    virtual void setControlButtonState(bool on) {}

    // --- What skills, effects, buffers and AIs read and change ---
    FighterProp m_Prop;
    engine::Weak<FighterObject> m_pTarget;
    std::vector<engine::Weak<FighterObject>> m_vecSkillTarget;  // for his next skill
    FighterSet m_setContact;                                    // who touches him; both know it
    FighterSet m_setAttackMe;                                   // who has hurt him
    std::unique_ptr<BufferObjectManager> m_pBufferManager;      // there from Init to Destroy, as the next one
    std::unique_ptr<PassiveSkillObjectManager> m_pPassiveSkillManager;
    engine::Ref<FighterTopBar> m_pTopBar;  // may be null

    // Taken over from his buffers in every tick.
    bool m_bCanAttack = true;
    bool m_bCanBeAttacked = true;
    bool m_bCanInjured = true;
    bool m_bCanMove = true;
    bool m_bCanUseSkill = true;
    bool m_bConfused = false;
    bool m_bFrozen = false;
    bool m_bDizzy = false;

    bool m_bOnBuilding = false;
    bool m_bRolePlayer = false;             // the player's lead, or a rival's
    bool m_bShowProtagonistEnergy = false;  // the control layer shows his energy
    int m_nJumpFlyCount = 0;                // bounces that are still to come
    bool m_bJumpFlyUp = false;
    bool m_bActiveSkillPending = false;  // cast in the next tick, as the next one
    bool m_bPassiveSkillPending = false;
    int m_nPendingPassiveIndex = -1;
    engine::Ref<engine::Node> m_pTargetMarkBottom;  // the lead's marks on his target
    engine::Ref<engine::Node> m_pTargetMarkTop;

    // Agreed with callers elsewhere
    void DeleteAttackMeTarget(FighterObject* attacker) { m_setAttackMe.erase(attacker); }
    void ResetAttackMeTarget() { m_setAttackMe.clear(); }
    void SetEnergyercent(float percent);
    FighterObject* GetLockedHolder() const { return m_pLockedHolder; }
    void SetLockedHolder(FighterObject* holder) { m_pLockedHolder = holder; }

protected:
    // What he can do besides his skills: `skillIds` are those of his row, some of which are never cast.
    virtual void InitPassiveSkill(const std::vector<int>& skillIds);
    void AddPassiveSkills(const std::vector<int>& skillIds);
    void AddOpenedSkills(const std::vector<int>& skillIds);  // by advancements and stars
    virtual void DetectBuffState();
    virtual void DetectFightState() {}
    virtual void DetectExistTime();
    virtual void DetectStateMachine();
    virtual void AniStartListener(engine::Skeleton* figure, const std::string& animation);
    virtual void AniEndListener(engine::Skeleton* figure);
    virtual void AniCompleteListener(engine::Skeleton* figure);
    virtual void AniEventListener(engine::Skeleton* figure, const std::string& event);
    virtual void _TickAttack();
    virtual void _HitShake();
    virtual void _HitChangeColorTick();
    int GetAttackInterval() const;                   // frames
    std::vector<FighterObject*> TakeSkillTargets();  // m_vecSkillTarget, which is empty then
    // NotifyWinLose hears how the player has done: what that means on his side.
    int ResultOfCamp(int result) const {
        if (m_eFighterCamp != eFighterCamp_Enemy) return result;
        return result == 5 ? 6 : 5;
    }

    engine::Ref<engine::Skeleton> m_pBodySkeleton;
    engine::Ref<engine::Skeleton> m_pChangedSkeleton;  // hides his own while it is there
    int m_nSavedAvatarId = -1;
    engine::Ref<engine::Node> m_pBackEffectNode;
    engine::Ref<engine::Node> m_pFrontEffectNode;
    engine::Weak<BaseScene> m_pScene;
    engine::Weak<FighterObject> m_pLockedHolder;
    engine::Weak<FighterObject> m_pStandBuilding;
    int m_nOpeningPos = 0;
    int m_nLoopPos = 0;
    int64_t m_nExistFrames = 0;
    int64_t m_nHeroId = -1;  // whose skills he has: his own number, or that of the hero whom he copies
    eFighterCamp m_eFighterCamp = eFighterCamp_None;
    eFighterState m_eFighterState = eFighterState_Stand;
    eFighterFace m_eFighterFace = eFighterFace_None;
    bool m_bInAttack = false;
    bool m_bEnergyFull = false;     // heroes: the button of the active skill is offered
    bool m_bSkillButtonOn = false;  // and can be used
    bool m_bDeathCleaned = false;
    bool m_bEnterMap = false;
    bool m_bAutoMove = false;
    bool m_bAutoCommonFight = false;
    bool m_bAutoReleaseSkill = false;
    bool m_bHpEnergyChange = true;
    bool m_bStateMachineActive = true;
    bool m_bInFightState = false;
    bool m_bFollowOverEdge = false;
    bool m_bInGhostState = false;
    bool m_bIsCalledFighter = false;
    int m_nJumpFlyPhase = 0;  // 0 falls, 1 lies, 2 gets up
    bool m_bDieUncounted = false;
    bool m_bShaking = false;
    int m_nShakeCount = 0;
    int m_nShakeFrames = 0;
    bool m_bShakeFlip = false;
    int m_nColorTicks = 0;
    bool m_bDieSkillCast = false;  // his death has set off a skill
    std::vector<float> m_vecHpTriggered;
    std::map<std::string, engine::Ref<engine::ParticleSystem>> m_mapBodyEffect;  // by bone
    bool m_bIsAniCtrl = false;
    std::function<void()> m_fnAniComplete;

private:
    engine::Weak<BaseSkillObject> m_pCurSkill;
    engine::Weak<BaseSkillObject> m_pKillSkill;  // see BreakCastSoon
    bool m_bSkillCasting = false;
    bool m_bMaskTop = false;
    bool m_bBackHome = false;

    void ActiveTick();
    void AdjustVisibility();
    void AdjustDrawOrder();
    void AdjustAnimationSpeed();
    void AdjustSkillButton();
    void PlayForScript(const std::string& animation, std::function<void()> done);

    void CreateBodyEffect(const AvatarData& avatar);
    void RemoveFigure(engine::Ref<engine::Skeleton>& figure);
    void SetBodyColor(engine::Color3B color);
    void SetBodyOpacity(uint8_t opacity);
    void PlayJumpFly(const std::string& animation);
    static int GetShakeFrames();

    bool IsReadyForActiveSkill() const;
    bool IsAttackAllowed();
    void DetectPassiveSkillLessBloodTrigger(int damage);
    bool DetectPassiveSkillDieTrigger();
    bool IsSetOff(const SkillItemData& row, const TriggerEvent& event);
    bool CountLifeShare(float share);
    static bool IsPassiveSkill(int id);  // never cast, see PassiveSkillObject
    void ShowBlood(bool animate);
    void ShowHitEffect();

    void PlayDeath(int kind, int parameter, FighterObject* killer);
    engine::Node* GetBody() const;             // what moves and fades when he dies
    engine::Action* CleanAction();             // the last one: he leaves the battle
    bool TurnToKiller(FighterObject* killer);  // whether he is thrown to the right
};
