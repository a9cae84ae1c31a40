#pragma once

#include "logic/fighters/PlayerObject.h"
#include "logic/fighters/RivalRecord.h"

// The lead of a rival's line-up: nobody steers him, he always fights by himself.
class ArenaEnemyPlayerObject : public PlayerObject {
public:
    ArenaEnemyPlayerObject() { m_eFighterCamp = eFighterCamp_Enemy; }
    static ArenaEnemyPlayerObject* create(const PB_ArenaHero& hero) {
        return engine::make<ArenaEnemyPlayerObject>(hero);
    }
    bool init(const PB_ArenaHero& hero) { return Init(hero); }

    using PlayerObject::Init;
    virtual bool Init(const PB_ArenaHero& hero);

    void beginControl() override {}
    void endControl() override {}
    void moveToPoint(engine::Vec2) override {}
    bool onClick(int64_t heroId, int index) override;
    bool ActiveSkillAttack() override;
    void setControlButtonState(bool) override {}
    void addPlayerTargetEffect() override {}
    void addPlayerTargetEffect2() override {}

protected:
    void DetectPassiveSkillCDTime() override {}
    bool IsSkillUnlocked(int) const override { return true; }

private:
    void LoadFighterData();

    RivalRecord m_ArenaHero;
    static int64_t ms_llArenaPlayerUId;
};
