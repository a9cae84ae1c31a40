#pragma once

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "systems/DailyCount.h"

// How often the player has bought energy today.
class EnergyPurchases : public PlayerState, public vestra_win::Singleton<EnergyPurchases> {
public:
    int doneOf(int daily) const { return m_count.doneOf(daily); }
    void set(int times) { m_count = times; }  // as a reply names it

    void LoadPlayer(const PB_Player& player) override;

private:
    DailyCount m_count;
};

inline EnergyPurchases& energyPurchases() {
    return *EnergyPurchases::m_pMySelf;
}
