#pragma once

#include "logic/fighters/MoveableFighterObject.h"

// A sweeper: as long as the fight runs it walks to the right and kills everybody whom it reaches, friend and
// foe. Nothing can hurt it.
class BucketMonsterObject : public MoveableFighterObject {
public:
    BucketMonsterObject();
    static BucketMonsterObject* create(int monsterId, int64_t objectId) {
        return engine::make<BucketMonsterObject>(monsterId, objectId);
    }
    bool init(int monsterId, int64_t objectId) { return Init(monsterId, objectId); }
    bool Init() override { return true; }
    bool Init(int monsterId, int64_t objectId) override;

    void Tick() override;
    void TimeAttack(int64_t ticks) override {}
    void BeAttacked(FighterObject* attacker, int amount, int damageType) override {}
    void AddEnergy(int amount) override {}
    void NotifyWinLose(int result) override {}

private:
    void sweep();
};
