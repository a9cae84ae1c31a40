#pragma once

#include <memory>

#include "logic/fighters/MoveableFighterObject.h"

class BaseAI;
class BaseStateMachine;
class HeroAI_Follow;
class HeroData;
class IControlLayer;
struct ArenaHero;
struct HeroItemData;

// A hero in battle. He acts by himself, as the scene asks for: he follows the lead through a stage of the
// story, guards his post in tower defence, and seeks his enemies everywhere else. The player only says when
// he uses his active skill: its button comes when he has the energy.
class HeroObject : public MoveableFighterObject {
public:
    HeroObject();
    ~HeroObject() override;
    // `originalId` names whom he copies; -1 nobody.
    static HeroObject* create(const HeroData& hero, int64_t originalId = -1) {
        return engine::make<HeroObject>(hero, originalId);
    }
    bool init(const HeroData& hero, int64_t originalId) {
        m_nHeroId = originalId;
        return Init(hero);
    }

    using FighterObject::Init;
    bool Init() override { return true; }
    virtual bool Init(const HeroData& hero);
    void Tick() override;
    void Destroy() override;

    // Null outside of scenes.
    BaseAI* GetObjectAI() const override { return m_pHeroAI.get(); }
    BaseStateMachine* GetStateMachine() const override { return m_pStateMachine.get(); }
    virtual BaseAI* GetObjectAI_TowerDefence() const { return m_pHeroAI.get(); }

    void OnSkillFinish(SkillData* skill) override;
    void AddEnergy(int amount) override;
    void NotifyWinLose(int result) override;
    bool IsCanUseSkill() override;
    void addToControlList() override;
    void removeFromCOntrolList() override;
    void setControlButtonState(bool on) override;
    bool onClick(int64_t heroId, int index) override;

protected:
    static constexpr int kHeroEnergy = 100;
    static constexpr int kLeadEnergy = 150;

    bool InitRival(const ArenaHero& hero, int64_t objectId, eFighterFace face);
    void AddRivalPassiveSkills(const std::vector<int>& skillIds, const ArenaHero& hero);
    virtual void LoadFighterData(const HeroData& hero);
    void LoadTemplate(const HeroItemData& row);  // what all heroes of this template have in common
    void LoadProperties(const std::map<int, float>& properties);
    void LoadNormalAttack(const HeroItemData& row, int level);
    void ShowUp(const HeroItemData& row, int barType, eFighterFace face);
    virtual void CreateAI(const BaseScene& scene);
    void DetectFightState() override;
    void ForgetDeadAttackers();
    void StayLeftOfBoss();
    IControlLayer* GetControlLayer() const;  // null when the scene has none, and for rivals

    std::unique_ptr<BaseAI> m_pHeroAI;
    std::unique_ptr<BaseStateMachine> m_pStateMachine;

private:
    void LoadRivalSkills(const HeroItemData& row, const ArenaHero& hero);
    HeroAI_Follow* GetFollowAI() const;
    int GetActiveSkillId() const;
    void DetectDemoGuide();

    int m_nGuideSkillId = -1;  // the tutorial waits until he uses it
};
