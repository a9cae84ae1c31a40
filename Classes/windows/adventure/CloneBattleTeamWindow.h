#pragma once

#include "engine/ListView.h"
#include "ui/IWindow.h"

class HeroData;

// The player's team for the clone battle: who is in it, with which hero, and how often each has fought. From
// here he chooses his hero, calls others, fights, or is paid for what he has fought before.
class CloneBattleTeamWindow : public IWindow {
public:
    CloneBattleTeamWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void InitPanel();
    void showMember(int row);
    void showOwnStatus(int fought, int allowed);
    void showReward();
    void showBoss();
    void UpdateTeamFormation();

    void InitFormation();  // the player's heroes to choose from
    void showHeroCell(const Form& cell, const HeroData& hero);
    void closeFormation();

    void OnQuitTeamClick();
    void invite(int channel);
    void toggleJoining();
    void challenge();
    void leave();

    engine::Ref<engine::Widget> m_pFormationCell;
    int m_nMyRow = -1;
    int m_nRefreshFrames = 0;
    int m_nInviteFrames = 0;
};
