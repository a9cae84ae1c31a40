#pragma once

#include <vector>

#include "engine/ScrollView.h"
#include "windows/hero/HeroWindow/HeroPage.h"

// The player's heroes along the bottom of the hero window, all of them or those of a profession. A tap on one
// selects him for the whole window.
class HeroBag : public HeroPage {
public:
    // What the player sees of it, for when he comes back.
    struct Place {
        int profession = 0;
        int64_t heroId = 0;
        float scroll = 0;
    };

    using HeroPage::HeroPage;
    void onClose() override;

    void fill();  // all heroes, the first one selected
    Place place() const;
    void restore(const Place& place);
    void tap(int index);  // nothing behind the last hero

    void showHero(int64_t heroId) const;  // after he has changed
    void showFirstHeroes() const;         // those who lead the list: a line-up
    void showRedDots() const;
    void scrollToFirst() const;

protected:
    void onLoad() override;

private:
    struct Cell {
        int64_t heroId;
        engine::Widget* button;
    };
    void list(int profession);
    void add(int64_t heroId);
    void frame(int64_t heroId);
    void select(int64_t heroId);
    void tapFilter(int profession);
    void spreadFilters();
    void chooseFilter(int profession);

    engine::ScrollView* m_list = nullptr;
    engine::Ref<engine::ImageView> m_frame;  // around the selected one
    std::vector<Cell> m_cells;
    std::vector<engine::Widget*> m_filters;
    engine::Vec2 m_filterHome;
    int m_profession = 0;
    bool m_filtersSpread = false;
};
