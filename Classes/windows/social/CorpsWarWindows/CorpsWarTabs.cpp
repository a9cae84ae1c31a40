/*
 * Gives the war windows their tab names, the look of the chosen tab, and example fighters worked
 * out from a number alone, so that equal numbers give equal fighters.
 */
#include "windows/social/CorpsWarWindows/CorpsWarTabs.h"

std::string warTab(int tab) {
    return "tab_" + std::to_string(tab);
}

void showWarTab(const Form& window, int count, int chosen) {
    for (int tab = 0; tab < count; ++tab) {
        window.setImage(
            warTab(tab),
            tab == chosen ? "anniu_juntuanzhan_biaoqian_selected.png" : "anniu_juntuanzhan_biaoqian.png",
            engine::TextureSource::Frame);
        // The others lie lower the higher their number: with tab 1 of three chosen, the depths are
        // 99, 100 and 97.
        window.find(warTab(tab))->setLocalZ(tab == chosen ? 100 : 99 - tab);
    }
}

// The number must not be negative, as the remainders serve as array indices. Number 8 gives Bo of
// Crab with role 1, level 36 and power 8096. Up to 94 the seconds stay within one day.
WarExample warExample(int number) {
    static const char* const names[] = {"Ada", "Bo", "Cleo", "Dov", "Edda", "Finn", "Greta"};
    static const char* const corps[] = {"Anchor", "Bell", "Crab"};
    return {names[number % 7],
            corps[number % 3],
            1 + number % 2,
            20 + (number * 7) % 20,
            13000 - (number * 613) % 9000,
            28800 + number * 611};
}
