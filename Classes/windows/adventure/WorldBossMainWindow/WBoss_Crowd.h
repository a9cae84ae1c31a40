#pragma once

#include <vector>

#include "engine/Skeleton.h"
#include "state/WorldBossSceneDataManager.h"
#include "windows/adventure/WorldBossMainWindow/WBoss_Fighter.h"

struct AvatarData;

// The figures on the world boss's beach: she herself and the other players. They stand in the running scene
// and go with it, whoever ends first.
class WBoss_Crowd {
public:
    void gather();  // everybody anew, as the server has named them
    void tick(float dt, bool isFightOpen);
    void setPlayersShown(bool shown);

    // She falls, or goes home when the time is over; then the players go, one after the other.
    void endWithDeath();
    void endWithFarewell();
    void clear();  // at once

private:
    struct Player {
        WBoss_Fighter fighter;
        engine::Weak<engine::Skeleton> figure;
        const AvatarData* avatar;
        int animation = -1;
    };
    void addBoss();
    void addPlayer(const WorldBossSceneDataManager::Robot& robot, const WorldBossRobotData& rules);
    void show(Player& player) const;
    void sendPlayersHome();

    engine::Weak<engine::Skeleton> m_boss;
    std::string m_bossDeath;  // the animation
    std::vector<Player> m_players;
};
