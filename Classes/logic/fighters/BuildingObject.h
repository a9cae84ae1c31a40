#pragma once

#include <memory>

#include "logic/fighters/FighterObject.h"

// Stands in the way: nobody walks through it. It attacks whoever comes into its reach, and may carry
// fighters, who come down when it falls.
class BuildingObject : public FighterObject {
public:
    BuildingObject();
    ~BuildingObject() override;
    static BuildingObject* create(int monsterId, int64_t objectId) {
        return engine::make<BuildingObject>(monsterId, objectId);
    }
    bool init(int monsterId, int64_t objectId) { return Init(monsterId, objectId); }
    bool Init() override { return true; }
    bool Init(int monsterId, int64_t objectId) override;

    void Tick() override;
    void Die(const SkillItemData* skill, bool uncounted, FighterObject* killer) override;
    void SetFighterState(eFighterState state) override;  // it never runs or flies
    void SetFighterFace(eFighterFace face) override;
    void NotifyWinLose(int result) override;
    BaseAI* GetObjectAI() const override { return m_pBuildingAI.get(); }
    BaseStateMachine* GetStateMachine() const override { return m_pStateMachine.get(); }

    // Whoever is put on it also gets SetStandBuilding.
    virtual void AddStandHero(FighterObject* fighter) { m_StandHeroList.insert(fighter); }
    virtual void RemoveStandHero(FighterObject* fighter) { m_StandHeroList.erase(fighter); }
    virtual void DetectCollision();  // pushes out whoever has walked into it

private:
    void pushOut(FighterObject& fighter);

    std::unique_ptr<BaseAI> m_pBuildingAI;
    std::unique_ptr<BaseStateMachine> m_pStateMachine;
    FighterSet m_StandHeroList;
};
