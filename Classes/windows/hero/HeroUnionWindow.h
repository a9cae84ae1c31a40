#pragma once

#include <cstdint>

#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "ui/WidgetItemIconEx.h"

// The unions of a hero: which friends make him stronger, for the lead which equipment. What the selected one
// gives at each level stands beside them. The window lies over the hero window or over a hero's card, whose
// buttons stay free; they close it.
class HeroUnionWindow : public IWindow {
public:
    HeroUnionWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void open(const Params& params);
    void show();
    void select(int place);

    int templateId() const;
    bool isLead() const;

    void showHeroUnions();
    void showEquipUnions();
    void showHeroLevels();
    void showEquipLevels();
    void addIcon(engine::Widget* place, WidgetItemIconEx* icon) const;

    TemplateList m_unions;
    int64_t m_heroId = 0;  // or a template
    int m_selected = 0;
    bool m_hasLinks = true;
    bool m_staysAway = false;  // links don't lead back
    int64_t m_savedHero = -1;  // while the player is away through a link
    int m_savedPlace = -1;
};
