/*
 * Stands in for the player's heroes with plain public data that a test fills in directly. The
 * queries look heroes up in that list through find(), and a hero who is not there gives false or 0
 * instead of an error.
 */
#pragma once

#include "protobuf/RepeatedPtrField.h"
#include "tables/PlayerHeroes.h"

// A declaration is enough, as the messages are only passed on by reference.
class PB_HeroPropertyNotify;

// The heroes of a player who exists for a test only.
class FakeHeroes : public PlayerHeroes {
public:
    // Hero{7, 3} is a hero of three stars who is on the formation and has no equipment.
    struct Hero {
        int id;
        int star;
        bool onFormation = true;
        std::set<int> equipment = {};
    };

    int64_t GetMainHeroID() const override { return mainHero; }
    bool IsHaveHero(int heroId) const override { return find(heroId); }
    int GetStar(int heroId) const override { return find(heroId) ? find(heroId)->star : 0; }
    bool IsHaveEquipment(int heroId, int equipId) const override {
        return find(heroId) && find(heroId)->equipment.count(equipId) > 0;
    }
    bool IsOnMainFormation(int heroId) const override { return find(heroId) && find(heroId)->onFormation; }
    std::vector<int> GetHeroIds() const override {
        std::vector<int> ids;
        for (const Hero& hero : heroes)
            ids.push_back(hero.id);
        return ids;
    }
    std::set<int> GetHeroBagCache() const override { return shown; }
    // Changes nothing in heroes; a test that wants to see the changes sets onUpdate.
    void UpdateHeroProps(const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes) override {
        if (onUpdate) onUpdate(changes);
    }

    int64_t mainHero = 0;
    std::vector<Hero> heroes;
    std::set<int> shown;
    std::function<void(const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>&)> onUpdate;

private:
    // The first hero with the id wins. The pointer leads into heroes and is good only until that
    // list changes.
    const Hero* find(int heroId) const {
        for (const Hero& hero : heroes)
            if (hero.id == heroId) return &hero;
        return nullptr;
    }
};
