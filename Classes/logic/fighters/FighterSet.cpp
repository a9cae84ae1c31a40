/*
 * Keeps weak entries that turn null once their fighter is gone, so readers skip nulls and the set
 * keeps nobody alive.
 */
#include "logic/fighters/FighterSet.h"

#include <algorithm>

#include "logic/fighters/FighterObject.h"

void FighterSet::insert(FighterObject* fighter) {
    if (fighter && !contains(fighter)) m_fighters.emplace_back(fighter);
}

void FighterSet::erase(const FighterObject* fighter) {
    // Entries that have turned null go out in the same pass.
    m_fighters.erase(std::remove_if(m_fighters.begin(), m_fighters.end(),
                                    [fighter](const auto& one) { return !one || one.get() == fighter; }),
                     m_fighters.end());
}

bool FighterSet::contains(const FighterObject* fighter) const {
    return fighter && std::any_of(m_fighters.begin(), m_fighters.end(),
                                  [fighter](const auto& one) { return one.get() == fighter; });
}

bool FighterSet::empty() const {
    // The vector's size wouldn't do, as it may hold nothing but null entries.
    return std::none_of(m_fighters.begin(), m_fighters.end(), [](const auto& one) { return bool(one); });
}

// A separate list lets callers erase while they walk it, as HeroObject::ForgetDeadAttackers does.
std::vector<FighterObject*> FighterSet::all() const {
    std::vector<FighterObject*> result;
    for (const auto& fighter : m_fighters)
        if (fighter) result.push_back(fighter);
    return result;
}
