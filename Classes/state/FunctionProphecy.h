#pragma once

#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Player;
struct FunctionOpenData;

namespace UtilityHelpClass {

// Announces the functions of the game that open as the player advances: which one comes next, and which open
// ones have still to be presented to him. What he has seen is remembered on the device and by the server.
// `progress` is the last stage of the normal journey that he has passed.
class FunctionProphecy : public PlayerState, public vestra_win::Singleton<FunctionProphecy> {
public:
    static FunctionProphecy* getInstance() { return m_pMySelf; }

    // The next one to open, by the smallest number of levels that the player still lacks; -1 none.
    int getNextFunctionProphecyId(int progress) const;
    // The first that is open and wants to be presented in the lobby right after a battle; -1 none.
    int getFunctionProphecyNeedBackToLobbyId(int progress) const;
    // The player is on his way there for it. What has no pop-up counts as presented now: it takes him there
    // once.
    void presentOnReturn(int progress);
    // Those that are open and wait for their pop-up in the lobby.
    std::vector<int> getFunctionProphecyId_NeedPop(int progress) const;

    bool isThisPassed(int id) const;  // he has seen it
    void setThisPassed(int id);       // tells the server as well
    void saveToLocalPassed(int id);
    // The device forgets what he has seen. For the makers of the game: it counts from the next login on.
    void resetLocalData();

    // What the server and the device know becomes one; the server hears what it lacks.
    void initLocalData(const std::vector<int>& knownToServer);
    void LoadPlayer(const PB_Player& player) override;

private:
    bool isNew(const FunctionOpenData& function) const;

    std::vector<int> m_passed;
};

}  // namespace UtilityHelpClass
