#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/Callback.h"
#include "engine/ListView.h"
#include "ui/Form.h"

class WidgetBagItemIcon;

// The player's heroes in a strip at the bottom of a window that is about one hero at a time: equipment,
// spars. He touches one, or shows those of one profession only; the window hears who is selected.
//     find("Panel_equip")->addChild(HeroBagList::create([this](long long heroId) { showHero(heroId); }, -1));
class HeroBagList : public engine::Widget, public Form {
public:
    using Select = std::function<void(long long heroId)>;

    // Selects that hero, or the first one for 0 and below, and says so at once. The line-up is the main one
    // or one of the league's, whose heroes then are the only ones. Null without a layout.
    static HeroBagList* create(Select onSelect, long long heroId, int formationType = 1) {
        return engine::make<HeroBagList>(std::move(onSelect), heroId, formationType);
    }
    bool init(Select onSelect, long long heroId, int formationType);

    void SetSelectHero(long long heroId);  // as if he had been touched; nothing when he isn't shown
    void CreateHeroBag(int profession);    // 0: all
    void UpdateHeroProperty();             // after heroes have changed

    // What the red dots of those in the line-up are about.
    void UpdateTipByEquip();
    void UpdateTipByHeroSpar();

    // Agreed with callers elsewhere
    void UpdateTipByUnion();  // nothing

protected:
    virtual std::vector<int64_t> initHeroList() const;
    virtual void decorate();

private:
    struct Cell {
        int64_t heroId;
        engine::Widget* place;
        WidgetBagItemIcon* icon;
        engine::Node* tip;  // null for those who aren't in the line-up
    };
    void addCell(int64_t heroId);
    void select(const Cell& cell);
    void showTips(const std::function<bool(int64_t heroId)>& hasTip);
    void OnFilterButtonClick(int profession);

    engine::Callback<void(long long)> m_onSelect;
    int m_formationType = 1;
    std::vector<int64_t> m_heroes;
    std::vector<Cell> m_cells;  // those of the profession
    int64_t m_selected = -1;
    engine::Ref<engine::Sprite> m_frame;  // around the selected one
    engine::ListView* m_list = nullptr;
    std::vector<engine::Widget*> m_filters;
    engine::Vec2 m_filterHome;
    int m_filter = 0;
    bool m_filtersOpen = false;
};

// Without heroes below purple quality, except for the lead.
class HeroBagList_HigherThanBlue : public HeroBagList {
public:
    static HeroBagList_HigherThanBlue* create(Select onSelect, long long heroId) {
        return engine::make<HeroBagList_HigherThanBlue>(std::move(onSelect), heroId, 1);
    }

protected:
    std::vector<int64_t> initHeroList() const override;
    void decorate() override {}
};
