/*
 * Declares a movable fighter on the player's side that owns its AI and state machine and is built
 * from a monster id and an object id.
 */
#pragma once

#include <memory>

#include "logic/fighters/MoveableFighterObject.h"

// Somebody whom the player's heroes bring safely to the other end of the map.
class ProtectedNPCObject : public MoveableFighterObject {
public:
    ProtectedNPCObject();
    ~ProtectedNPCObject() override;
    static ProtectedNPCObject* create(int monsterId, int64_t objectId) {
        return engine::make<ProtectedNPCObject>(monsterId, objectId);
    }
    bool init(int monsterId, int64_t objectId) { return Init(monsterId, objectId); }
    // Does no work; the setup is in the overload with the two ids.
    bool Init() override { return true; }
    bool Init(int monsterId, int64_t objectId) override;

    void Tick() override;
    void NotifyWinLose(int result) override;
    BaseAI* GetObjectAI() const override { return m_pObjectAI.get(); }
    BaseStateMachine* GetStateMachine() const override { return m_pStateMachine.get(); }

private:
    std::unique_ptr<BaseAI> m_pObjectAI;
    // Declared after the AI it refers to, so it is destroyed before it.
    std::unique_ptr<BaseStateMachine> m_pStateMachine;
};
