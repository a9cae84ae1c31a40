#pragma once

#include <vector>

#include "engine/Button.h"
#include "windows/hero/HeroWindow/HeroPage.h"

struct ItemData;

// The page of the hero window where the selected hero is fed with experience: a tap gives him one thing,
// holding it more and more of them. Nobody grows beyond the lead, who learns in battle only.
class HeroLevelPage : public HeroPage {
public:
    using HeroPage::HeroPage;
    void onClose() override;

    void show();  // all items
    void onAmountsChanged();
    void tick();

protected:
    void onLoad() override;

private:
    void showItem(size_t place);
    void showWhatIsMissing();
    void onTouch(size_t place, engine::TouchPhase phase);
    bool isBelowLead() const;
    void feed(const ItemData& item, int amount, bool isQuiet = false);

    std::vector<const ItemData*> m_items;
    std::vector<engine::Button*> m_buttons;
    size_t m_chosen = 0;
    bool m_isHolding = false;
    int m_holdFrames = 0;
};
