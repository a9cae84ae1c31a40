/*
 * Offers the pieces that can be inherited from and passes the chosen id on through the equipment
 * state. Opening fills the grid and chooses the first candidate, a tap moves the mark, and closing
 * stores the choice before announcing it. Both buttons close in the same way, so leaving also
 * confirms.
 */
#include "windows/hero/EquipPopBoxWindow.h"

#include "state/EquipItemManager.h"
#include "systems/events/HeroEvents.h"
#include "ui/AnimationEx.h"
#include "windows/hero/EquipLabels.h"

using namespace engine;

static constexpr int kMarkEffect = 1015;
static const EquipGrid kGrid{6, WidgetItemIconEx::Small, {109.4f, 106}, {61, 53}};

EquipPopBoxWindow::EquipPopBoxWindow() : IWindow("EquipPopBoxWindow") {
    handle({
        {EventId::kShowInheritPartners, Opens, [this] { open(); }},
        {EventId::kCloseInheritPartners, WhileOpen, [this] { close(); }},
    });
}

void EquipPopBoxWindow::onLoad() {
    // Remains 0 if there are no candidates, and that is what close() then stores.
    m_chosen = 0;
    for (const char* button : {"Panel_empty", "Button_ok"})
        bindClick(button, [] { PushEvent(EventId::kCloseInheritPartners); });
}

void EquipPopBoxWindow::open() {
    m_candidates = equipment().getInheritRightEquipList();
    setShown("Label_No_Equip", m_candidates.empty());
    setShown("ScrollView_Container", !m_candidates.empty());
    m_pieces =
        fillGrid(find<ScrollView>("ScrollView_Container"), kGrid, m_candidates, [this](int i) { choose(i); });
    // choose() reads m_pieces, so the grid has to be filled first.
    if (!m_candidates.empty()) choose(0);
}

void EquipPopBoxWindow::close() {
    // Stored before the event, so that whoever handles it finds the new id.
    equipment().setInheritRightId(m_chosen);
    PushEvent(EventId::kInheritPartnerChosen);
    BackInDestory();
}

void EquipPopBoxWindow::choose(int index) {
    m_chosen = m_candidates[size_t(index)];
    // The mark is a child of its piece and goes when the piece does, so it is held weakly and
    // checked here.
    if (m_mark) m_mark->removeFromParent();
    Button* piece = m_pieces[size_t(index)];
    m_mark = Widget::create();
    m_mark->setPosition(piece->getMiddle());
    piece->addChild(m_mark, 1);
    CreateEffectBodyEx(kMarkEffect, m_mark);
}
