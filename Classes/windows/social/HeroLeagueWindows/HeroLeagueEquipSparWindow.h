#pragma once

#include "ui/HeroBagList.h"
#include "ui/Tabs.h"
#include "windows/social/HeroLeagueWindows/LeaguePage.h"

// What the heroes of one league line-up wear. This window has the heroes and two tabs; equipment and spars
// are windows of their own, which it opens and closes.
class HeroLeagueEquipSparWindow : public LeaguePage {
public:
    HeroLeagueEquipSparWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Page { Equipment, Spars };

    void open(int lineUp);
    void showPage(int page);
    void showTips() const;
    void selectHero(int64_t heroId);

    int m_lineUp = -1;
    int64_t m_heroId = -1;
    Tabs m_pages;
    engine::Weak<HeroBagList> m_heroes;
};
