#pragma once

#include <array>

#include "logic/fighters/HeroObject.h"
#include "logic/hud/RockerDelegate.h"

// The lead, whom the player steers with the joystick and whose skills have buttons of their own. He pays for
// each of them with a part of his energy. Without the player's hand he can walk, strike and use his skills by
// himself.
class PlayerObject : public HeroObject, public RockerDelegate {
public:
    PlayerObject();
    ~PlayerObject() override;
    static PlayerObject* create(const HeroData& hero, int64_t originalId = -1) {
        return engine::make<PlayerObject>(hero, originalId);
    }

    using HeroObject::Init;
    bool Init(const HeroData& hero) override;
    void Tick() override;
    void Destroy() override;
    void SetScene(BaseScene* scene) override;
    void SetFighterState(eFighterState state) override;
    BaseAI* GetObjectAI_TowerDefence() const override { return m_pObjectAI_TowerDefence.get(); }

    // The joystick.
    void beginControl() override;
    void endControl() override;
    void moveToPoint(engine::Vec2 offset) override;
    virtual void SetPlayerBeControlled(bool controlled);
    virtual void SetPlayerMovePoint(engine::Vec2 offset) { m_MovePoint = offset; }
    void OnMoveLRCommandHandler(void* payload) override;
    void OnMoveToCommandHandler(void* payload) override;

    // His buttons. A normal attack goes on, stroke after stroke, as long as it is asked for.
    bool onClick(int64_t heroId, int index) override;  // 1 to 3 a skill, 4 the role skill
    void onAttack(int64_t heroId) override;
    bool IsClickAttack() const { return m_bClickAttack; }
    void SetIsClickAttack(bool asked) { m_bClickAttack = asked; }
    bool IsInCommonAttack() const override { return m_bInCommonAttack; }
    void SetIsCommonAttack(bool striking) { m_bInCommonAttack = striking; }

    void TimeAttack(int64_t ticks) override;
    bool ActiveSkillAttack() override;
    bool PassiveSkillAttack(int index) override;  // the first call only prepares it; false then, too
    void OnSkillFinish(SkillData* skill) override;
    SkillData* GetCurrentSkillData() override;
    bool IsCanUseSkill() override { return FighterObject::IsCanUseSkill(); }

    void BeAttacked(FighterObject* attacker, int amount, int damageType) override;
    void AddEnergy(int amount) override;
    void Die(const SkillItemData* skill, bool uncounted, FighterObject* killer) override;
    void DeathClean() override;
    void addToControlList() override {}
    void removeFromCOntrolList() override {}
    void setControlButtonState(bool on) override;

    // The marks on whom he has chosen, and on whom he strikes.
    void addPlayerTargetEffect() override;
    virtual void addPlayerTargetEffect2();

    // For the scripted battle.
    bool m_bDemoHitDone = false;  // until then a blow begins a lesson
    bool m_bFirstSkillTaught = false;
    engine::Vec2 m_PinnedPosition = {-1, -1};  // he is held there, unless it is this

protected:
    void LoadFighterData(const HeroData& hero) override;
    void CreateAI(const BaseScene& scene) override;
    void DetectBuffState() override;
    void DetectFightState() override;
    bool UseSkill(int index);
    virtual bool AutoReleasePassiveSkill();  // whether he uses one
    virtual bool IsSkillUnlocked(int skillId) const;

private:
    void DetectPassiveSkillCDTime();
    void DetectOutsideScreen();
    void StartCombo();
    void Steer();
    void TickAI();
    bool IsAtFrontLine() const;  // he goes no farther
    void SetSkillReady(bool ready) { m_arrSkillReady.fill(ready); }
    void ForgetMarks();
    void PutMark(engine::Node* mark, int tag);
    void TakeStruckMark();

    // Lessons of the first battles.
    void DetectGuides();
    void DetectSkillGuides(const SkillData& skill);
    void DetectAttackGuide();
    bool IsStandingForGuide() const;
    void TeachFirstSkill();

    std::unique_ptr<BaseAI> m_pObjectAI_TowerDefence;
    std::unique_ptr<BaseStateMachine> m_pStateMachine_TowerDefence;
    bool m_bBeControlled = false;
    engine::Vec2 m_MovePoint;  // where the joystick points
    bool m_bClickAttack = false;
    bool m_bInCommonAttack = false;
    std::array<bool, 4> m_arrSkillReady = {true, true, true, true};  // the skills 1 to 3, the role skill
    int m_nCurrentSkillIndex = -1;                                   // 1 to 3: he casts it
    int m_nAutoSkillIndex = 0;                                       // he uses them in turn
    engine::Ref<engine::Node> m_pPlayerMarkEffect;
    engine::Weak<FighterObject> m_pMarkedTarget;
    engine::Ref<engine::Node> m_pTargetEffect2;  // goes from one to the next
    engine::Weak<FighterObject> m_pStruckTarget;
};
