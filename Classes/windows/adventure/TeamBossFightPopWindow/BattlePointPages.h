#pragma once

#include "ui/TemplateList.h"

// How to come by more battle points: items that give some, and diamonds. How many the player wants stands in
// TeamBossFightDataManager::m_nSelectedBattlePoint.
class BattlePointPages {
public:
    void load(const Form& window);
    bool showItems();  // false when he has none
    // `isForFight`: he lacks them for a fight that he has chosen.
    static void showOffer(const Form& panel, bool isForFight);

private:
    TemplateList m_items;
};
