#pragma once

#include "ui/IWindow.h"
#include "windows/hero/HeroWindow/HeroAdvancePage.h"
#include "windows/hero/HeroWindow/HeroAwakePage.h"
#include "windows/hero/HeroWindow/HeroBag.h"
#include "windows/hero/HeroWindow/HeroLevelPage.h"
#include "windows/hero/HeroWindow/HeroSheet.h"
#include "windows/hero/HeroWindow/HeroSkillGroups.h"
#include "windows/hero/HeroWindow/HeroSkillPage.h"
#include "windows/hero/HeroWindow/HeroStage.h"
#include "windows/hero/HeroWindow/HeroStarPage.h"

// The player's heroes. He selects one at the bottom, who appears in the middle with his properties beside
// him, and opens a tab to raise him: panels slide in from the sides and out again. This class is the frame:
// which hero, which tab, and where the panels are. What they hold is in the other files of this folder.
class HeroWindow : public IWindow {
public:
    HeroWindow();
    void OnEventHandler(int id, EventParams& params) override;

    // For the parts of the window
    int64_t heroId() const { return m_heroId; }  // the selected one
    HeroData* hero() const;                      // null as long as nobody is selected
    bool isLead() const;
    HeroTab tab() const { return m_tab; }
    std::vector<int> skills() const;  // of the hero, as windows list them

    void showHero(int64_t heroId);
    void onHeroTapped(int64_t heroId);
    void showRedDots() const;
    void showButtons() const;  // that depend on hero and tab
    void keepTouchesAway(bool isAway) const { setMask("Panel_touchmask", isAway); }

    HeroStage& stage() { return m_stage; }
    HeroSheet& sheet() { return m_sheet; }
    HeroBag& bag() { return m_bag; }
    HeroSkillPage& skillPage() { return m_skillPage; }
    HeroSkillGroups& groups() { return m_groups; }

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    std::array<HeroPage*, 9> parts();
    void bindTabs();
    void open(int tab);
    void returnTo(HeroTab tab);
    void openAwakeChallenge();

    void tapTab(HeroTab tab);
    void showTab(HeroTab tab);
    void closeTab();
    void back();
    void arrange() const;
    void slide(const char* panel, engine::Vec2 position, bool isIn) const;

    void leaveLostHero();
    void onItemsChanged();
    void onGrown();

    HeroStage m_stage{*this};
    HeroSheet m_sheet{*this};
    HeroBag m_bag{*this};
    HeroLevelPage m_levelPage{*this};
    HeroSkillPage m_skillPage{*this};
    HeroSkillGroups m_groups{*this};
    HeroStarPage m_starPage{*this};
    HeroAdvancePage m_advancePage{*this};
    HeroAwakePage m_awakePage{*this};

    int64_t m_heroId = 0;
    HeroTab m_tab = HeroTab::None;
    HeroTab m_tabBehindUnions = HeroTab::None;  // comes back when the unions are left
    bool m_isAwakeReady = false;                // its state is up to date
    bool m_wantsAwakening = false;              // its tab opens as soon as that is so, and with later news

    // Where the player was when he followed a link.
    HeroTab m_savedTab = HeroTab::None;
    HeroBag::Place m_savedPlace;
};
