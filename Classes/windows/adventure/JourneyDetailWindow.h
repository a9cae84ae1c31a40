#pragma once

#include "ui/IWindow.h"
#include "windows/adventure/StagePanel.h"

struct JourneySingleData;

// A stage of the story before its battle: who waits there, what it brings, and how its stars are earned. The
// player fights from here, or sweeps a stage that he has mastered.
class JourneyDetailWindow : public IWindow {
public:
    JourneyDetailWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void show(int stageId);
    void initPanelInfo();
    void updateInfo();

    bool canFight();
    void OnChalange();
    void beginChallange();
    void OnFast1t();
    void Onfast10t();
    void OnRest();

    const JourneySingleData& stage() const;

    StagePanel m_panel{StagePanel::Story};
    int m_stageId = -1;       // stays when the window closes: a link may lead back to it
    bool m_isFilled = false;  // since it was opened
};
