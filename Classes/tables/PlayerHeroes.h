#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "protobuf/RepeatedPtrField.h"

class PB_HeroPropertyNotify;
struct HeroItemData;

// What the tables ask about the player's own heroes, and tell them. Whoever keeps the heroes, on a floor
// above, implements it. Heroes go by the ids of their rows in the hero table; a player has at most one of
// each.
class PlayerHeroes {
public:
    // Null as long as there is none; the tables then answer for a player without heroes.
    static PlayerHeroes* get() { return s_current; }

    virtual int64_t GetMainHeroID() const = 0;  // the only question about a unique id

    virtual bool IsHaveHero(int heroId) const = 0;
    virtual int GetStar(int heroId) const = 0;
    virtual bool IsHaveEquipment(int heroId, int equipId) const = 0;  // whether he wears it
    virtual bool IsOnMainFormation(int heroId) const = 0;
    virtual std::vector<int> GetHeroIds() const = 0;  // in the order in which they are shown

    // The heroes that the player has been shown. While a reward is unwrapped these are fewer than he has.
    virtual std::set<int> GetHeroBagCache() const = 0;
    // From now on these are all he has.
    virtual void SaveCurrentHeroBagCache() {}

    // A row of the hero table, or null.
    virtual const HeroItemData* GetDataById(int heroId) const { return nullptr; }

    virtual void UpdateHeroProps(
        const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes) = 0;

protected:
    PlayerHeroes() { s_current = this; }
    virtual ~PlayerHeroes() {
        if (s_current == this) s_current = nullptr;
    }
    PlayerHeroes(const PlayerHeroes&) = delete;
    PlayerHeroes& operator=(const PlayerHeroes&) = delete;

private:
    static inline PlayerHeroes* s_current = nullptr;
};
