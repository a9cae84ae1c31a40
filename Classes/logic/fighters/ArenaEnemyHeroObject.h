#pragma once

#include "logic/fighters/HeroObject.h"
#include "logic/fighters/RivalRecord.h"

// A hero of a rival's line-up.
class ArenaEnemyHeroObject : public HeroObject {
public:
    ArenaEnemyHeroObject() { m_eFighterCamp = eFighterCamp_Enemy; }
    static ArenaEnemyHeroObject* create(const PB_ArenaHero& hero) {
        return engine::make<ArenaEnemyHeroObject>(hero);
    }
    bool init(const PB_ArenaHero& hero) { return Init(hero); }

    using HeroObject::Init;
    virtual bool Init(const PB_ArenaHero& hero);

private:
    void LoadFighterData();

    RivalRecord m_ArenaHero;
    static int64_t ms_llArenaHeroUId;
};
