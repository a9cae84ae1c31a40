#pragma once

#include "windows/social/HeroLeagueWindows/LeaguePage.h"

struct H_PlayerData;
struct StruHeroLeagueLittleTeam;

// The last sixteen in their four groups, and who has won each of them.
class HeroLeagueVsRoadMap16Window : public LeaguePage {
public:
    HeroLeagueVsRoadMap16Window();

protected:
    void onLoad() override;

private:
    void showGroups();
    void showGroup(int group, const StruHeroLeagueLittleTeam& team);
};
