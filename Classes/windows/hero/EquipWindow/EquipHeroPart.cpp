/*
 * Draws the selected hero with his pieces and passes touches on: a slot goes to the window, the
 * three buttons to the dress page and the raise page. show renews the pieces, the buttons and the
 * red dots but not the figure, so another hero needs showFigure as well.
 */
#include "windows/hero/EquipWindow/EquipHeroPart.h"

#include "state/EquipItemManager.h"
#include "state/HeroDataManager.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

void EquipHeroPart::onLoad() {
    m_hero.load(widget(), [this](int type) { m_window.selectSlot(type); });
    bindClick("Button_auto_dress", [this] { m_window.dressPage().wearAll(); });
    bindClick("Button_auto_undress", [this] { m_window.dressPage().takeAllOff(); });
    bindClick("Button_auto_qianghua", [this] { m_window.raisePage().raiseAll(); });
}

void EquipHeroPart::showFigure() {
    m_hero.showFigure(m_window.hero());
}

void EquipHeroPart::show() {
    m_hero.show(m_window.hero());
    showButtons();
    showRedDots();
}

void EquipHeroPart::showButtons() const {
    constexpr int kSlots = 6;
    const EquipTab tab = m_window.tab();
    if (tab == EquipTab::None) return;
    // Null on the other tabs, which hides both dress buttons there. On the dress tab a hero with
    // five pieces gets the first button, one with six the second.
    const HeroData* hero = tab == EquipTab::Dress ? m_window.hero() : nullptr;
    const bool isDressed = hero && int(hero->GetEquips().size()) == kSlots;
    setShown("Button_auto_dress", hero && !isDressed);
    setShown("Button_auto_undress", isDressed);
    setShown("Button_auto_qianghua", tab == EquipTab::Raise);
}

void EquipHeroPart::showRedDots() const {
    m_hero.showRedDots([this](int type) {
        // The open tab is part of the question, so the dots have to be renewed when it changes.
        return m_window.hero() &&
               equipment().isHeroEquipNeedDoSomeThing(m_window.heroId(), int(m_window.tab()), type);
    });
}

void EquipHeroPart::flashPieces(const std::vector<int64_t>& equipIds,
                                std::initializer_list<int> effects) const {
    m_hero.flashPieces(m_window.hero(), equipIds, effects);
}
