#pragma once

#include <cstdint>

#include "ui/GrowingList.h"

// Who has done how much damage to the world boss: the player's own place, and below it the board of all,
// which folds.
class WBoss_RankBroad {
public:
    void load(const Form& window);
    void update();  // the player's own place and damage, and the rows while it is open
    void open();
    void close();
    bool isOpen() const { return m_isOpen; }

private:
    void unfold(bool isOpen);
    void fillRows();

    Form m_window;
    GrowingList m_rows;
    bool m_isOpen = false;
};
