/*
 * Hands a loaded player's items, awakening and tower defence values to the managers that keep
 * them. The first two managers are shared instances, so making their state resets them, while
 * TowerDefenceState is itself the manager and starts fresh with each object.
 */
#include "state/TableStates.h"

#include "records/Player.pb.h"
#include "tables/AwakeTables.h"
#include "tables/ItemTables.h"

ItemState::ItemState() {
    // Without a manager there is nothing to clear, and the state can still be made.
    if (ItemDataManager::m_pMySelf) items().ResetData();
}

void ItemState::LoadPlayer(const PB_Player& player) {
    items().UpdateItemAmount(player.itembag());
}

AwakeState::AwakeState() {
    if (HeroAwakePropDataManager::m_pMySelf) awakening().ResetData();
}

void AwakeState::LoadPlayer(const PB_Player& player) {
    HeroAwakePropDataManager* awaking = HeroAwakePropDataManager::m_pMySelf;
    const PB_HeroAwakeBriefInfo& info = player.awakebriefinfo();
    awaking->m_nRemainChallengeTimes = info.remainchallengetimes();
    awaking->m_nAwakeLevel = info.awakelevel();
    awaking->SetAwakeProps(info.awakeproperties());
    awaking->UpdateAwakeFromationProps(player.awakeformationproperties());
}

void TowerDefenceState::LoadPlayer(const PB_Player& player) {
    setRemainTimes(player.tdremaintimes());
    setSceneStatus(player.tdscenestatus());
}
