#pragma once

#include <memory>

#include "logic/fighters/MoveableFighterObject.h"

class BossTopBar;
class MonsterAI;
class MonsterStateMachine;
struct MonsterItemData;

// The enemy of every mode. In the story and in the arena it guards its post, and may have habits of its own;
// elsewhere it marches. Bosses also have a bar at the top of the screen.
class MonsterObject : public MoveableFighterObject {
public:
    MonsterObject();
    ~MonsterObject() override;
    static MonsterObject* create(int monsterId, int64_t objectId) {
        return engine::make<MonsterObject>(monsterId, objectId);
    }
    bool init(int monsterId, int64_t objectId) { return Init(monsterId, objectId); }
    bool Init() override { return true; }
    bool Init(int monsterId, int64_t objectId) override;

    void Tick() override;
    using MoveableFighterObject::PushCommand;
    void PushCommand(int animationSlot, std::function<void()> done, bool flag) override;
    void TimeAttack(int64_t ticks) override;
    void BeAttacked(FighterObject* attacker, int amount, int damageType) override;
    void AddEnergy(int amount) override;
    void SetBlood(int64_t value) override;
    void SetBloodPercent(int percent) override;
    void SetScene(BaseScene* scene) override;
    void NotifyWinLose(int result) override;
    BaseAI* GetObjectAI() const override { return m_pObjectAI.get(); }
    BaseStateMachine* GetStateMachine() const override { return m_pStateMachine.get(); }

    virtual void playEnterEffect();

private:
    void makeMind();
    template <class AI, class Machine>
    AI& setMind(std::unique_ptr<AI> ai);
    void showBossLife(bool animate);

    const MonsterItemData* m_pRow = nullptr;
    std::unique_ptr<BaseAI> m_pObjectAI;  // null, as its machine, for habits that the mode doesn't know
    std::unique_ptr<BaseStateMachine> m_pStateMachine;
    // The same two in the story, where it guards its post; null elsewhere.
    MonsterAI* m_pGuardAI = nullptr;
    MonsterStateMachine* m_pGuardMachine = nullptr;
    engine::Weak<BossTopBar> m_pBossTopBar;
};
