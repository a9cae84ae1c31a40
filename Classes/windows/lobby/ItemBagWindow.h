#pragma once

#include <vector>

#include "ui/FitText.h"
#include "ui/IWindow.h"
#include "ui/Tabs.h"

struct ItemData;

// The bag: what the player has, in five pages, and what he can do with each thing. He uses it, is led to
// where it is used, sells it, or looks where to get more of it. Red dots say what can be opened right now.
class ItemBagWindow : public IWindow {
public:
    ItemBagWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void savePlace();
    void showPage(int chosenId = -1);  // stays chosen where it lies now; without one, the place does
    void addCell(int position, const ItemData& item, float top);
    void select(int position);
    void showDetails(const ItemData& item);
    void showRedDots();

    const ItemData* selected() const;  // null on an empty page
    void use();
    void showSources();

    Tabs m_pages;
    std::vector<int> m_items;  // ids, as they lie on the page
    int m_position = -1;       // of the selected one
    engine::Weak<engine::Node> m_glow;
    Description m_description;

    // Where the player was when he followed a link.
    int m_savedPage = 0;
    int m_savedPosition = -1;
};
