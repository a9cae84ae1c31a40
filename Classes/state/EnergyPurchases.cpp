#include "state/EnergyPurchases.h"

#include "PBGameModel_1.pb.h"

void EnergyPurchases::LoadPlayer(const PB_Player& player) {
    m_count = player.energybuytimes();
}
