#pragma once

#include <climits>
#include <functional>
#include <map>
#include <vector>

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"

struct ItemData;

// The player's fragments of heroes, five in a row, from which he chooses how many of each go into something:
// a touch adds one, holding adds more, and the cross in the corner takes them out again.
class FragmentPicker {
public:
    struct Wishes {
        std::function<bool(const ItemData& item)> isListed;
        std::function<void()> onTouch = nullptr;           // before the first one is added
        std::function<void(bool isHeld)> onAdd = nullptr;  // one more has been chosen
        std::function<void()> onRemove = nullptr;          // one less
        std::function<void()> onTouchEnd = nullptr;        // he has lifted his finger from an item
        bool withNames = false;                            // of the heroes, below the icons
        float rowHeight = 120, margin = 60;
    };

    // For onLoad; the window calls show() when it knows what to list.
    void load(engine::ScrollView* list, Wishes wishes);
    void unload();  // for onClose

    void show();                               // anew, with nothing chosen
    void update();                             // after the amounts have changed: what is chosen stays chosen
    void setMost(int most) { m_most = most; }  // of all fragments together
    // Adds whatever else he has of an item. False when there is nothing.
    bool addAll(const ItemData& item);
    void jumpToTop();

    const std::vector<const ItemData*>& items() const { return m_items; }
    int64_t owned() const;                                         // of all that are listed
    int64_t total() const;                                         // chosen
    const std::map<int, int>& chosen() const { return m_chosen; }  // by item; entries may be 0

private:
    struct Cell {
        engine::Weak<engine::Button> button;
        engine::Weak<engine::ImageView> plate;
        engine::Weak<engine::Text> number;
    };
    void list();
    void addCell(const ItemData& item, engine::Vec2 position);
    void addRemover(const Cell& cell, int itemId);
    void showNumber(int itemId);
    void add(int itemId, bool isHeld);
    void remove(int itemId);
    void dropRemover(int itemId);

    engine::Weak<engine::ScrollView> m_list;
    Wishes m_wishes;
    int m_most = INT_MAX;
    std::vector<const ItemData*> m_items;
    std::map<int, int> m_chosen;
    std::map<int, Cell> m_cells;  // by item
};
