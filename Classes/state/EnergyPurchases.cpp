/*
 * Takes the number of energy purchases from the player's loaded record.
 */
#include "state/EnergyPurchases.h"

#include "records/Player.pb.h"

void EnergyPurchases::LoadPlayer(const PB_Player& player) {
    m_count = player.energybuytimes();
}
