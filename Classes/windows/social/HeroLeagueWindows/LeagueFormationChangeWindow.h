#pragma once

#include "windows/hero/LineUpWindow.h"

// Who stands in one of the three line-ups of the hero league.
class LeagueFormationChangeWindow : public LineUpWindow {
public:
    LeagueFormationChangeWindow();

protected:
    void askFor(Operation operation, int64_t heroId) override;
    void leave() override;
    std::vector<int> leadSkills() const override;
    void showStars(engine::Widget* place, int count) const override;

private:
    void open(int lineUp);
    const char* markOf(int64_t heroId) const;
};
