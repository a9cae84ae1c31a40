#pragma once

#include <vector>

#include "engine/Skeleton.h"
#include "ui/Form.h"

struct BossPlusData;

// Who matters in the present period: the heroes in form, who do more than usual, and the one who can be won.
class PeriodHeroes {
public:
    void load(const Form& window);
    void show(const BossPlusData* period);  // null: nobody is there
    void flyIn();                           // a new team has entered

private:
    void addCard(int heroId, float bonus, engine::Vec2 place);
    void showPrize(int heroId);

    Form m_window;
    std::vector<engine::Weak<engine::Widget>> m_cards;
    engine::Weak<engine::Skeleton> m_prize;
};
