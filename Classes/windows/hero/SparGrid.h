#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/ScrollView.h"
#include "ui/Form.h"

struct HeroSparInstanceData;

// The spars that nobody wears, in four columns. The tabs of the spar window share it, each with marks of its
// own, and the league has one as well.
class SparGrid {
public:
    enum class Mark { None, BetterQuality, Stronger };

    using Find = std::function<const HeroSparInstanceData*(int64_t sparId)>;
    // `rowsInView`: how many the layout has room for before the grid scrolls.
    void load(const Form& window, std::function<void(int index)> onTap, Find find, float rowsInView = 3.3f);
    void unload();

    // Again whenever they have changed: marks are gone then, and the player stays where he has scrolled to.
    void show(const std::vector<int64_t>& spars);
    const std::vector<int64_t>& spars() const { return m_spars; }
    int count() const { return int(m_spars.size()); }
    const HeroSparInstanceData* sparAt(int index) const;  // null beyond the ends
    engine::Widget* cellAt(int index) const;              // null beyond the ends

    void jumpToTop() const;
    void scrollTo(int index) const;  // only when it isn't wholly in view

    void setMark(int index, Mark mark) const;  // what it would be for a hero
    void setChosen(int index, bool isChosen) const;
    void setLocked(int index, bool isLocked) const;  // lies in the shade and can't be touched

private:
    void addCell();
    void arrange();

    std::function<void(int)> m_onTap;
    Find m_find;
    engine::Weak<engine::ScrollView> m_view;
    engine::Vec2 m_origin;  // of the first cell, in the view as the layout has it
    float m_column = 0;
    float m_row = 0;
    float m_rowsInView = 0;
    float m_height = 0;  // of the view's content as the layout has it
    std::vector<int64_t> m_spars;
    std::vector<engine::Weak<engine::Widget>> m_cells;
};
