#pragma once

#include <memory>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class DBSystem;
class LocalPlayerDataManager;
class PB_Player;
class SC21004;

// Owns all managers of the player's state: see PlayerState.
class StateManagers : public vestra_win::Singleton<StateManagers> {
public:
    StateManagers();
    ~StateManagers();

    // For the application, before the tables are loaded: has the managers made with them and ticked.
    static void ProvideTo(DBSystem& tables);

    void Reset();  // makes all anew but the local player, who keeps his login
    void LoadPlayer(const PB_Player& player);
    void LoadHeartbeat(const SC21004& reply);
    void Tick();

private:
    std::unique_ptr<LocalPlayerDataManager> m_localPlayer;
    std::vector<std::unique_ptr<PlayerState>> m_others;
};
