#pragma once

#include "ui/HeroBagList.h"
#include "ui/IWindow.h"
#include "windows/hero/EquipWindow/EquipDressPage.h"
#include "windows/hero/EquipWindow/EquipForgePage.h"
#include "windows/hero/EquipWindow/EquipHeroPart.h"
#include "windows/hero/EquipWindow/EquipInheritPage.h"
#include "windows/hero/EquipWindow/EquipRaisePage.h"
#include "windows/hero/EquipWindow/EquipRefinePage.h"

class HeroData;

// The pages, by the tags of their buttons; also what red dots advise.
enum class EquipTab { None = -1, Dress, Raise, Forge, Refine, Inherit };

// The equipment of one hero at a time. The player selects him at the bottom, and one of his pieces around
// him; the pages at the right are about that piece. This class is the frame: which hero, which piece, which
// page, and what the server's replies show.
class EquipWindow : public IWindow {
public:
    EquipWindow();

    // For the parts of the window
    EquipTab tab() const { return m_tab; }
    int64_t heroId() const { return m_heroId; }
    HeroData* hero() const;                        // null as long as nobody is selected
    int64_t equipId() const { return m_equipId; }  // -1 none
    const EquipItem* equip() const;                // with what the next steps cost now; null for none
    void setPiece(int64_t equipId) { m_equipId = equipId; }
    void selectSlot(int type);
    void selectPiece(int64_t equipId, engine::Widget* place);  // with the frame around its place
    void removeFrame();

    EquipHeroPart& heroPart() { return m_heroPart; }
    EquipDressPage& dressPage() { return m_dressPage; }
    EquipRaisePage& raisePage() { return m_raisePage; }

    void showSources(int kind, int id, int count) const;
    // Shows of what a reply has done. Nothing can be touched meanwhile; the end refreshes the window and
    // tells how much stronger the player is.
    void keepTouchesAway(bool isAway) const { setMask("Panel_touchmask", isAway); }
    void later(float seconds, std::function<void()> action) { after(seconds, std::move(action)); }
    void finishShow();
    void flashOver(engine::Widget* widget, int effectId) const;
    void clearEffects() const { find("Panel_Center_EffectRoot")->removeAllChildren(); }

protected:
    void onLoad() override;
    void onClose() override;

private:
    void open(int tab);
    void reopen();
    void back();
    void showHeroes(int64_t heroId);
    void onHeroSelected(int64_t heroId);

    EquipPage* page(EquipTab tab);  // null for None
    void tapTab(int tab);
    void showTab(int tab);
    void showTabs() const;
    void showHero();
    void showCosts();
    void frame(engine::Widget* place);
    int64_t choosePiece();

    EquipHeroPart m_heroPart{*this};
    EquipDressPage m_dressPage{*this};
    EquipRaisePage m_raisePage{*this};
    EquipForgePage m_forgePage{*this};
    EquipRefinePage m_refinePage{*this};
    EquipInheritPage m_inheritPage{*this};
    engine::Weak<HeroBagList> m_heroes;
    engine::Weak<engine::Widget> m_frame;

    // They outlive the closing, for the way back through a link.
    EquipTab m_tab = EquipTab::None;
    int64_t m_heroId = -1;
    int64_t m_equipId = -1;
};
