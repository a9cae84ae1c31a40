#pragma once

#include <cstdint>
#include <set>

#include "windows/hero/SelectionLight.h"
#include "windows/hero/SparGrid.h"

// The tab where spars are taken apart into energy: the one that the player touches, or all of the colours
// that he has ticked. Before good ones go he is asked.
class SparDecomposePage : public Form {
public:
    void load(const Form& window, SparGrid& grid, SelectionLight& light);
    void unload();

    void tapGrid(int index);
    void show(int64_t sparId);  // -1: none is selected
    void onRemoved();           // the grid shows what is left

private:
    void tapColour(int quality);
    void decompose() const;
    void decomposeColours() const;

    SparGrid* m_grid = nullptr;
    SelectionLight* m_light = nullptr;
    int64_t m_sparId = -1;
    std::set<int> m_colours;  // the ticked ones, 1 to 4
};
