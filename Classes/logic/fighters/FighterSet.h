#pragma once

#include <vector>

#include "engine/Object.h"

class FighterObject;

// Fighters that somebody remembers, each of them once, in the order in which they came. Whoever has left the
// battle meanwhile is no longer in it.
class FighterSet {
public:
    void insert(FighterObject* fighter);
    void erase(const FighterObject* fighter);
    void clear() { m_fighters.clear(); }
    bool contains(const FighterObject* fighter) const;
    bool empty() const;
    std::vector<FighterObject*> all() const;

private:
    std::vector<engine::Weak<FighterObject>> m_fighters;
};
