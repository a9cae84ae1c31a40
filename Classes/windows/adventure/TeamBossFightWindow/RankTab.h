#pragma once

#include <string>
#include <vector>

#include "state/TeamBossFightDataManager.h"
#include "ui/Form.h"

// One of the two tabs at the lower edge. Pushed in it tells how the player stands; pulled out it lists who is
// ahead of him, with the ways to the rewards.
class RankTab {
public:
    struct Look {
        std::string panel;
        std::string title;             // the button that pulls and pushes
        std::string arrow;             // the place of its sign
        std::string row;               // in the names of its three rows' widgets
        std::vector<std::string> in;   // shown while it is pushed in
        std::vector<std::string> out;  // and while it is pulled out
    };
    struct Entry {
        TBF_RoleInfo role;
        int64_t points = 0;
    };

    void load(const Form& window, const Look& look);
    void showBest(const std::vector<Entry>& best);  // the first three of them

private:
    void slide();
    void showState(bool isIn);

    Form m_panel;
    Look m_look;
};
