#pragma once

#include "ui/IWindow.h"
#include "windows/adventure/TeamBossFightWindow/PeriodHeroes.h"
#include "windows/adventure/TeamBossFightWindow/RankTab.h"
#include "windows/adventure/TeamBossLabels.h"

struct TBF_BossActivityTeam;

// The way into the team boss: two teams compete for some days, and whoever hunts more wins. Shows the duel,
// who stands where, which heroes are in form and what can be won, and leads to the bosses.
class TeamBossFightWindow : public IWindow {
public:
    TeamBossFightWindow();

protected:
    void onLoad() override;
    void onTick() override { m_header.tick(); }
    void onClose() override;

private:
    void bindButtons();
    void begin();
    void update();

    void showState();
    void showTeams();
    void showTeam(const std::string& who, const std::string& points, const TBF_BossActivityTeam& team);
    void showTeamRanks();
    void showPersonalRanks();
    void showLastRanking();

    // A new team presents itself before the window's own things come.
    void introduceTeam();
    void stepIn(int step);
    void showEverything(bool shown);
    void endEntry();
    void invite();

    void lookAtTeam(int camp);
    void askForMatch();
    void leave();

    TeamBossHeader m_header;
    RankTab m_teamRanks;
    RankTab m_personalRanks;
    PeriodHeroes m_heroes;
    Countdown m_pause;  // before the next touch opens a list of rewards
    bool m_isEntering = false;
};
