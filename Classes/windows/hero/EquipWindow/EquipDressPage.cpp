/*
 * Connects the bag and its detail panel to the equipment window, which holds the selected hero and
 * piece. Taps change the selection there, and this page draws the detail for whatever the window
 * then has. Wearing and taking off are only requested from the server; nothing is changed here
 * when the request is sent.
 */
#include "windows/hero/EquipWindow/EquipDressPage.h"

#include "messages/Equipment.pb.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "ui/GuideSystem.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

// The operations on the whole hero leave equipId at -1, and the field then stays unset in the
// request.
static void ask(CS21601::EquipOperation operation, int64_t heroId, int64_t equipId = -1) {
    CS21601 request;
    request.set_heroid(heroId);
    if (equipId != -1) request.set_equipmentid(equipId);
    request.set_operation(operation);
    send(request);
}

void EquipDressPage::onLoad() {
    m_bag.load(
        m_window,
        [this](int64_t equipId, engine::Widget* icon) {
            m_window.selectPiece(equipId, icon);
            GuideSystem::m_pMySelf->Next();
        },
        [this] { closeDetail(); });
    m_window.bindClick("Panel_equip", [this] { closeDetail(); });
    const Form& detail = m_bag.detail();
    detail.bindClick("Button_dress", [this] { ask(CS21601::WEAR, m_window.heroId(), m_window.equipId()); });
    detail.bindClick("Button_undress",
                     [this] { ask(CS21601::TAKE_OFF, m_window.heroId(), m_window.equipId()); });
    detail.bindClick("Button_EquipLink", [this] {
        // Nothing may be selected, so the piece is checked before its template id is used.
        if (const EquipItem* equip = m_window.equip())
            m_window.showSources(GoodsType::Equip, equip->m_nTemplateId, LinkToSystem::kAnyAmount);
    });
}

void EquipDressPage::wearAll() const {
    ask(CS21601::ONE_KEY_WEAR, m_window.heroId());
}

void EquipDressPage::takeAllOff() const {
    ask(CS21601::ONE_KEY_TAKE_OFF, m_window.heroId());
}

// Which pieces are better depends on the hero, so the marks are worked out again, and the detail
// and frame of the last selection go.
void EquipDressPage::onHeroSelected() {
    showBetterOnes();
    closeDetail();
    m_window.removeFrame();
}

void EquipDressPage::onPieceSelected() {
    const EquipItem* equip = m_window.equip();
    // With no piece selected, showDetail gets null and closes the panel. A piece that is not free
    // counts as worn.
    m_bag.showDetail(equip, equip && !equip->IsFree());
}

void EquipDressPage::show() {
    closeDetail();
    m_window.clearEffects();
    // Type 0 lists all slots. It must be set before getShowData, as other windows share this
    // filter, and the marks come last because they belong to the pieces just shown.
    equipment().setShowData(0);
    m_bag.show(equipment().getShowData());
    showBetterOnes();
}

void EquipDressPage::showBetterOnes() const {
    const int64_t heroId = m_window.heroId();
    m_bag.showBetterOnes(
        m_window.hero(), [heroId](int64_t equipId) { return equipment().isHightAptitude(heroId, equipId); },
        [heroId](int64_t equipId) { return equipment().isHightFighting(heroId, equipId); });
}
