/*
 * A HeroObject that joins the enemy camp on construction and keeps a copy of its ArenaHero record
 * for setting up passive skills later.
 */
#pragma once

#include "logic/fighters/HeroObject.h"
#include "state/RivalHeroes.h"

// A hero of a rival's line-up.
class ArenaEnemyHeroObject : public HeroObject {
public:
    ArenaEnemyHeroObject() { m_eFighterCamp = eFighterCamp_Enemy; }
    static ArenaEnemyHeroObject* create(const ArenaHero& hero) {
        return engine::make<ArenaEnemyHeroObject>(hero);
    }
    bool init(const ArenaHero& hero) { return Init(hero); }

    using HeroObject::Init;
    // Without the using line above, this overload would hide those of HeroObject.
    virtual bool Init(const ArenaHero& hero);

protected:
    void InitPassiveSkill(const std::vector<int>& skillIds) override;

private:
    ArenaHero m_ArenaHero;
    // Shared by all these heroes, so each Init takes the next number.
    static int64_t ms_llArenaHeroUId;
};
