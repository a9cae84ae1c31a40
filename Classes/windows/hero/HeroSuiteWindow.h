#pragma once

#include "systems/events/CommonEvents.h"
#include "ui/IWindow.h"
#include "ui/TemplateList.h"

struct _HERO_SUITE_DATA_;

// Sets of heroes that earn a reward once the player has all of them, for as long as the offer lasts. What he
// can take comes first, then what he is closest to.
class HeroSuiteWindow : public IWindow {
public:
    HeroSuiteWindow();

protected:
    void onLoad() override;
    void onClose() override { PushEvent(EventId::kRemindersChanged); }

private:
    void show();
    void fill(const Form& row, const _HERO_SUITE_DATA_& suite);
    int fillHeroes(const Form& row, const _HERO_SUITE_DATA_& suite) const;  // answers how many he has

    TemplateList m_suites;
};
