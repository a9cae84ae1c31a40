#pragma once

#include <memory>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_FightingRankActTime;
class PB_Player;
class SC23302;
class SC23304;
class SC23306;
class SC23308;
class SC23310;
class SC23312;
class SC23314;
class SC23316;

// The leaderboards as the server last sent them, for the windows that show them.
class RankingDataManager : public PlayerState, public vestra_win::Singleton<RankingDataManager> {
public:
    RankingDataManager();
    ~RankingDataManager() override;

    // The first three boards come in pages. Page 1 begins a board anew and the next page joins it; any other
    // page, or a reply without one, leaves the board empty.
    void updateRankingDada(const SC23302& level);
    void updateRankingDada(const SC23304& totalPower);
    void updateRankingDada(const SC23306& playerPower);
    void updateRankingDada(const SC23308& arena);
    void updateRankingDada(const SC23310& towerDefence);
    void updateRankingDada(const SC23312& corps);
    void updateRankingDada(const SC23314& activity);
    void updateRankingDada(const SC23316& heroLeague);

    const SC23302& getLevelData() const;
    const SC23304& getTotalPowerData() const;
    const SC23306& getPlayerPowerData() const;
    const SC23308& getArenaData() const;
    const SC23310& getTDData() const;
    const SC23312& getCorpsData() const;
    const SC23314& getActivityRankData() const;
    const SC23316& getHeroLagueRankData() const;

    // Empties all boards but that of the hero league.
    void cleanData();

    // When the activity around fighting power runs; the lobby has a button for it as long.
    void updateBtTime(const PB_FightingRankActTime& time);
    bool isBtShow() const;

    void LoadPlayer(const PB_Player& player) override;

private:
    struct Boards;
    std::unique_ptr<Boards> m_boards;
};

inline RankingDataManager& rankings() {
    return *RankingDataManager::m_pMySelf;
}
