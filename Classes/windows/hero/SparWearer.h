#pragma once

#include <cstdint>
#include <string>

#include "windows/hero/SelectionLight.h"
#include "windows/hero/SparGrid.h"

class HeroData;
struct HeroSparInstanceData;

// A hero and the spars that he wears, beside the grid of those that nobody wears. The player touches one of
// them, reads what it does, and puts it on or takes it off. Beside one from the grid he sees the one that it
// would replace. The story's spar window has such a page, and the league's for each line-up: they know whose
// spars count, and whom to ask.
class SparWearer : public Form {
public:
    virtual ~SparWearer() = default;

    void load(const Form& window, SparGrid& grid, SelectionLight& light);
    void unload();

    void selectHero(int64_t heroId);
    void showHero();
    virtual void showRedDots() const;
    void showMarks() const;  // on spars in the grid that would be better for him
    void tapGrid(int index);
    void unselect();
    void hideInfo() const;
    void showSpar() const;  // the selected one, again

    // After the server's answers
    void onWorn(int position);
    void onTakenOff();  // many may come at once: the window shows him when all are there

protected:
    virtual const HeroData* hero() const = 0;                              // null as long as there is none
    virtual const HeroSparInstanceData* sparOf(int64_t sparId) const = 0;  // null for -1
    virtual bool hasTip(int cell) const = 0;
    virtual void ask(int operation, int64_t sparId) const = 0;  // a PB_SparOperation, -1 for all spars
    virtual void showGrowth(const HeroSparInstanceData&, bool) const {}  // whether it is of any use

    int64_t heroId() const { return m_heroId; }
    int64_t sparId() const { return m_sparId; }
    void tapCellAgain();

private:
    const HeroSparInstanceData* worn(int cell) const;           // null for an empty one
    const HeroSparInstanceData* rivalOf(int64_t sparId) const;  // the one of its kind that he wears
    SparGrid::Mark markFor(const HeroSparInstanceData& spar) const;
    void showCells();
    void tapCell(int cell, bool showsInfo);
    void placeInfo(const std::string& panel, const std::string& place) const;
    void showCard(const std::string& names, const HeroSparInstanceData& spar) const;
    void showButtons(const HeroSparInstanceData& spar) const;

    void wear() const;
    void takeOff() const;
    void takeAllOff() const;
    bool isBoxFull() const;

    SparGrid* m_grid = nullptr;
    SelectionLight* m_light = nullptr;
    int64_t m_heroId = -1;
    int64_t m_sparId = -1;  // selected
    int m_cell = -1;        // where: of the hero, 0 to 5,
    int m_gridIndex = -1;   // or in the grid
    int m_openCells = 0;
};
