#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// The player's last fights in the arena: against whom, how they ended, and what became of his rank.
class ArenaChallengeHistoryWindow : public IWindow {
public:
    ArenaChallengeHistoryWindow();

protected:
    void onLoad() override;
    void onClose() override { m_battles.clear(); }

private:
    GrowingList m_battles;
};
