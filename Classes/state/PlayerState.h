#pragma once

class PB_Player;
class SC21004;

// A part of what the game knows of its player. Each manager of such a part is one object for the whole game
// (Singleton) and stands in the list of StateManagers.cpp. When a player enters the game, all of them are
// made anew and then take what concerns them from his record: nothing of the player before is left, and
// nobody has to write a reset. So don't keep pointers to managers or into them over a frame; ask
// X::m_pMySelf.
class PlayerState {
public:
    virtual ~PlayerState() = default;

    // In the order of the list.
    virtual void LoadPlayer(const PB_Player& player) {}
    // The reply to a heartbeat. What is absent in it changes nothing, unless the manager says otherwise.
    virtual void LoadHeartbeat(const SC21004& reply) {}
    // Every frame. Not for countdowns: those run by themselves, see systems/Countdown.h.
    virtual void Tick() {}
};
