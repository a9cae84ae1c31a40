#pragma once

#include "windows/hero/LineUpWindow.h"

// The line-ups of the story, the arena and the ruins. Eight windows open it, each for a line-up of its own,
// and come back when the player leaves.
class FormationWindow : public LineUpWindow {
public:
    FormationWindow();

protected:
    void askFor(Operation operation, int64_t heroId) override;
    void leave() override;
    std::vector<int> leadSkills() const override;
    bool canFight(int64_t heroId) const override;

private:
    void open(int opener);
    void reopenOpener();

    int m_opener = -1;
};
