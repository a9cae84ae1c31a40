#pragma once

#include "ui/FitText.h"
#include "ui/IWindow.h"

// Explains what stands on an icon: a touch on nearly any icon opens it. Kinds of goods share five panels.
class ItemTipWindow : public IWindow {
public:
    ItemTipWindow();

private:
    enum Panel { Item, Equip, Monster, Text, Properties, PanelCount };

    void onLoad() override;
    void explain(int kind, int64_t id);
    bool fill(int kind, int id);
    bool showCurrency(int kind);
    bool showHero(int id);
    bool showItem(int id);
    bool showEquip(int id);
    bool showSpar(int id);
    bool showMonster(int id);

    // Shows the panel with icon and name.
    const Form& open(Panel panel, int kind, int id, const std::string& name);

    Form m_panels[PanelCount];
    Description m_descriptions[PanelCount];
    engine::Color3B m_plainName;
};
