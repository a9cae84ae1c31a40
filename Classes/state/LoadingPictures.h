#pragma once

#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Player;

// The picture behind the loading bar: one that the server has set for this time, or one of the package's.
class LoadingPictures : public PlayerState, public vestra_win::Singleton<LoadingPictures> {
public:
    void LoadPlayer(const PB_Player& player) override;

    // Another one each time; empty when there is none. Also works before there is a player.
    static std::string getLoadingPic();

private:
    struct Scheduled {
        long long openTime;  // seconds
        long long closeTime;
        std::vector<std::string> pictures;
    };
    std::vector<Scheduled> m_schedule;
};
