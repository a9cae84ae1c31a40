#pragma once

#include <cstdint>
#include <vector>

#include "windows/hero/SparGrid.h"

// The tab where six spars of one colour melt into a better one. The first that the player touches decides the
// colour; what doesn't go with those he has chosen lies in the shade.
class SparCompoundPage : public Form {
public:
    void load(const Form& window, SparGrid& grid);
    void unload() { clear(); }

    void clear();            // nothing is chosen
    void show();             // the six places and what it costs
    void showMarks() const;  // in the grid, after it has been filled
    void tapGrid(int index);

    // While the player is away through a link
    void save() { m_saved = m_chosen; }
    void restore();

private:
    bool isFull() const;
    int quality() const;  // of the chosen ones; -1 as long as there are none
    bool has(int64_t sparId) const;
    void drop(size_t place);
    void choose();  // as many as it takes, the poorest first
    void melt() const;

    SparGrid* m_grid = nullptr;
    std::vector<int64_t> m_chosen;
    std::vector<int64_t> m_saved;
};
