/*
 * Adapts the player's fighter to the enemy side: the constructor sets the camp, and both ways of
 * initialising end in Init with a hero record. The overrides remove what only a steered player
 * needs, such as target marks and locked skills.
 */
#pragma once

#include "logic/fighters/PlayerObject.h"
#include "state/RivalHeroes.h"

// The lead of a rival's line-up: nobody steers him, he always fights by himself.
class ArenaEnemyPlayerObject : public PlayerObject {
public:
    ArenaEnemyPlayerObject() { m_eFighterCamp = eFighterCamp_Enemy; }
    static ArenaEnemyPlayerObject* create(const ArenaHero& hero) {
        return engine::make<ArenaEnemyPlayerObject>(hero);
    }
    bool init(const ArenaHero& hero) { return Init(hero); }

    using PlayerObject::Init;
    // The using line above keeps the inherited Init overloads visible, which this one would
    // otherwise hide.
    virtual bool Init(const ArenaHero& hero);

    // The hero id is ignored, since the index alone picks one of his own skills.
    bool onClick(int64_t heroId, int index) override { return UseSkill(index); }
    bool ActiveSkillAttack() override;
    void addPlayerTargetEffect() override {}
    void addPlayerTargetEffect2() override {}

protected:
    void InitPassiveSkill(const std::vector<int>& skillIds) override;
    bool IsSkillUnlocked(int) const override { return true; }

private:
    ArenaHero m_ArenaHero;
    static int64_t ms_llArenaPlayerUId;
};
