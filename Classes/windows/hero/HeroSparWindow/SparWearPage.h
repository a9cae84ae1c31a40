#pragma once

#include <cstdint>
#include <string>

#include "ui/HeroBagList.h"
#include "windows/hero/HeroSparWindow/SparGrid.h"

class HeroData;
struct HeroSparInstanceData;

// The first tab of the spar window: a hero and the spars he wears. The player touches one of them or one in
// the grid, reads what it does, and raises it, puts it on or takes it off. Beside one from the grid he sees
// the one that it would replace.
class SparWearPage : public Form {
public:
    void load(const Form& window, SparGrid& grid, SelectionLight& light);
    void unload();

    void fillHeroes();  // selects the first one
    void showHero();
    void showRedDots() const;
    void showMarks() const;  // on spars in the grid that would be better for him
    void tapGrid(int index);
    void unselect();
    void hideInfo() const;
    void showSpar() const;  // the selected one, again

    // After the server's answers
    void onWorn(int position);
    void onTakenOff();
    void onRaised();

private:
    const HeroData* hero() const;
    const HeroSparInstanceData* worn(int cell) const;           // null for an empty one
    const HeroSparInstanceData* rivalOf(int64_t sparId) const;  // the one of its kind that he wears
    SparGrid::Mark markFor(const HeroSparInstanceData& spar) const;
    void selectHero(int64_t heroId);
    void showCells();
    void tapCell(int cell, bool showsInfo);
    void placeInfo(const std::string& panel, const std::string& place) const;
    void showCard(const std::string& names, const HeroSparInstanceData& spar) const;
    void showButtons(const HeroSparInstanceData& spar) const;

    void raise() const;
    void wear() const;
    void takeOff() const;
    void takeAllOff() const;
    bool isBoxFull() const;

    SparGrid* m_grid = nullptr;
    SelectionLight* m_light = nullptr;
    engine::Weak<HeroBagList> m_heroes;
    int64_t m_heroId = -1;
    int64_t m_sparId = -1;  // selected
    int m_cell = -1;        // where: of the hero, 0 to 5,
    int m_gridIndex = -1;   // or in the grid
    int m_openCells = 0;
};
