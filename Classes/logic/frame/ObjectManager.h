#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "base/Singleton.h"
#include "logic/fighters/FighterObject.h"

enum eAutoFighterMode { eAutoFighterMode_OwnCamp = 0, eAutoFighterMode_All = 1 };

// Knows everybody who takes part in the battle that is running: ticks them once a frame, finds them, destroys
// those who have become invalid. Keeps what is counted over a whole battle and the switches of automatic
// fighting. The application ticks it after the scene.
class ObjectManager : public vestra_win::Singleton<ObjectManager> {
public:
    using Camp = FighterObject::eFighterCamp;

    bool Init();
    void Destroy();
    // Fighters in the order in which they came, then skills. Whoever was marked invalid since the last tick
    // is destroyed.
    void Tick();

    void InsertObject(IObject* object);
    void DeleteObject(IObject* object);
    void DeleteAllObject();  // the battle is over: gives back pictures and figures as well

    void setAcivity(bool active) { m_bActivity = active; }  // nothing is ticked without it
    void PauseAllObject() { m_bPauseAll = true; }
    void ResumeAllObject() { m_bPauseAll = false; }
    void ActiveAllFighter(bool active);

    // Null for whoever isn't there any more. The second and the third know no traps; the third also answers
    // the dead one whose last skill still goes on.
    IObject* GetObjectById(int64_t id) const;
    FighterObject* GetPlayerFighterById(int64_t id) const;
    FighterObject* GetAliveFighterById(int64_t id) const;
    FighterObject* getMainHero() const;
    // The one farthest to the right among the player's living fighters, if need be without his lead.
    FighterObject* getRightmostFriend(bool withLead) const;
    // How far the player's line-up has come. 0 when nobody of it is there.
    int GetRightHeroPosX() const;

    // These replace what the list holds. The first has everything but skills; the second everybody who isn't
    // dead; alive is meant as above.
    const std::vector<engine::Ref<IObject>>& GetObjectList() const { return m_ObjectList; }
    void GetObjectList(std::vector<IObject*>& list, IObject::eObjectType type) const;
    void GetObjectList(std::vector<FighterObject*>& list, Camp camp) const;
    void GetAliveObjectList(std::vector<FighterObject*>& list, IObject::eObjectType type) const;
    void GetAliveObjectList(std::vector<FighterObject*>& list, Camp camp) const;
    // Everybody who can become a target.
    void GetFighterObjectList(std::vector<FighterObject*>& list) const { list = GetTargets(); }
    std::vector<FighterObject*> GetFighterObjectList() const { return GetTargets(); }
    // The same without a copy, for whoever only looks at them: as soon as one comes or dies it is another
    // list.
    const std::vector<FighterObject*>& GetTargets() const;
    void ForgetTargets() { m_bTargetsKnown = false; }  // somebody has become one, or is none any more
    // Whether anybody else of a camp isn't dead.
    bool IsAnybodyLeft(Camp camp, const FighterObject* but) const;
    unsigned int GetFighterNumber() const { return unsigned(m_FighterMap.size()); }

    // The living fighters of a formation. The first adds them to the list; the second fills it in the battles
    // of the story only.
    void GetSelfAliveObj(std::vector<FighterObject*>& list, int formationType) const;
    void GetCurrtSceneSelfAliveObj(std::vector<FighterObject*>& list) const;

    void SetIsAuto_MoveAndFight(bool on, eAutoFighterMode mode);
    void SetIsAuto_Move(bool on, eAutoFighterMode mode);
    void SetIsAuto_CommonFight(bool on, eAutoFighterMode mode);
    void SetIsAuto_ReleaseSkill(bool on, eAutoFighterMode mode);
    bool GetIsAuto_Move() const { return m_bAutoMove; }
    bool GetIsAuto_CommonFight() const { return m_bAutoCommonFight; }
    bool GetIsAuto_ReleaseSkill() const { return m_bAutoReleaseSkill; }

    void SetCanPlayerHpEnergyChanged(bool can);
    void NotifyPlayerWinorLose(int result);  // 0: the player has won. Everybody shows what he thinks of it
    void NotifyFighterDie(Camp camp);        // kills all of them; nobody counts them

    // The dead of a battle.
    void AddOwnCampDie() { ++m_nOwnCampDie; }
    void AddEnermyCampDie() { ++m_nEnemyCampDie; }
    void ResetCampDieNumber() { m_nOwnCampDie = m_nEnemyCampDie = 0; }
    int getKillNumByCamp(int camp) const {
        return camp == Camp::eFighterCamp_Own ? m_nOwnCampDie : m_nEnemyCampDie;
    }
    int getRunAwayNumByCamp(int camp) const { return 0; }  // nobody runs away for good

    // Whether somebody of the player's side is in a fight. Found out once a tick.
    void DetectFightState();
    bool IsInFightState() const { return m_bInFightState; }

    // What everybody has dealt and taken in this battle.
    void AddFighterDamage(int64_t id, int value) { m_DamageAffordMap[id].dealt += value; }
    void AddFighterAfford(int64_t id, int value) { m_DamageAffordMap[id].taken += value; }
    int GetFighterDamage(int64_t id) const;
    int GetFighterAfford(int64_t id) const;
    void ResetFighterDamageAfford() { m_DamageAffordMap.clear(); }

    // The companions of a tick take their places behind the lead one after the other, near and far fighters
    // in rows of their own.
    int m_nFollowSlotNear = 0;
    int m_nFollowSlotFar = 0;

    // Agreed with callers elsewhere
    bool GetObjectActiveState() const { return m_bObjectActiveState; }
    bool GetIsAuto_MoveAndFight() const { return m_bAutoMoveAndFight; }

private:
    struct DamageAfford {
        int64_t dealt = 0;
        int64_t taken = 0;
    };
    using Objects = std::vector<engine::Ref<IObject>>;
    void tickAll(Objects& objects);
    void forgetFighter(const IObject& object);
    void setAuto(bool on, eAutoFighterMode mode, void (FighterObject::*set)(bool));
    template <class Test>
    void collect(std::vector<FighterObject*>& list, Test test) const;

    Objects m_ObjectList;
    Objects m_SkillBufferList;
    std::unordered_map<int64_t, FighterObject*> m_FighterMap;  // they stand in m_ObjectList, too
    bool m_bObjectActiveState = false;
    bool m_bInFightState = false;
    bool m_bActivity = false;
    bool m_bPauseAll = false;
    int m_nOwnCampDie = 0;
    int m_nEnemyCampDie = 0;
    bool m_bAutoMoveAndFight = false;
    bool m_bAutoMove = false;
    bool m_bAutoCommonFight = false;
    bool m_bAutoReleaseSkill = false;
    std::unordered_map<int64_t, DamageAfford> m_DamageAffordMap;
    mutable std::vector<FighterObject*> m_Targets;  // made when somebody asks for it and it isn't known
    mutable bool m_bTargetsKnown = false;
};

inline ObjectManager& objects() {
    return *ObjectManager::m_pMySelf;
}
