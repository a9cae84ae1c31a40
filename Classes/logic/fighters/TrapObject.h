#pragma once

#include <memory>

#include "logic/fighters/FighterObject.h"

// Lies on the ground and snaps at whoever comes near, the first time after a while. Nobody can aim at it.
class TrapObject : public FighterObject {
public:
    TrapObject();
    ~TrapObject() override;
    static TrapObject* create(int monsterId, int64_t objectId) {
        return engine::make<TrapObject>(monsterId, objectId);
    }
    bool init(int monsterId, int64_t objectId) { return Init(monsterId, objectId); }
    bool Init() override { return true; }
    bool Init(int monsterId, int64_t objectId) override;

    void Tick() override;
    void DeathClean() override;
    void OnAttackCommandHandler(void* payload) override;
    void BeAttacked(FighterObject* attacker, int amount, int damageType) override {}
    void AddEnergy(int amount) override {}
    void SetFighterState(eFighterState state) override;  // it never runs or flies
    void SetFighterFace(eFighterFace face) override;
    void NotifyWinLose(int result) override {}
    BaseAI* GetObjectAI() const override { return m_pObjectAI.get(); }
    BaseStateMachine* GetStateMachine() const override { return m_pStateMachine.get(); }

private:
    std::unique_ptr<BaseAI> m_pObjectAI;
    std::unique_ptr<BaseStateMachine> m_pStateMachine;
    int m_nAttackCommandCount = 0;
    int m_nArmingFrames = 0;  // so many attacks come to nothing but the last of them
};
