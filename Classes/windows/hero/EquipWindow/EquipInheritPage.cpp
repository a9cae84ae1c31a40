/*
 * Pairs an heir with a source, shows what the heir would become and for how much gold, and sends
 * the request. The ids of the pair live in EquipItemManager, where other code can set them too;
 * show decides which pair it is, and showPair only draws it. showInheriting plays the show in
 * timed steps and empties the pair at the last one.
 */
#include "windows/hero/EquipWindow/EquipInheritPage.h"

#include "messages/Equipment.pb.h"
#include "state/EquipItemManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/HeldBack.h"
#include "systems/Requests.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/GrowthTables.h"
#include "ui/FitText.h"
#include "ui/WidgetTip.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

using namespace engine;

namespace {

enum TextId { kChooseHeir = 419, kChooseSource = 420 };
const char* const kLeft = "Panel_inherit_equip_0";
const char* const kRight = "Panel_inherit_equip_1";
const char* const kIcon = "Image_qianghua_icon_bg";

// Null leaves it empty.
void showSide(const Form& side, const EquipItem* equip, const std::map<int, double>& properties) {
    // Everything is emptied first, so that a side without a piece keeps nothing of the former one.
    side.find(kIcon)->removeAllChildren();
    side.setText("Label_qianghua_equipname", " ");
    side.setShown("Label_no_equip_prop", !equip);
    const std::vector<ListedProperty> listed = listedProperties(properties);
    // There is room for three properties; further ones are not shown, and lines without one are
    // hidden.
    for (size_t i = 0; i < 3; ++i) {
        const std::string line = std::to_string(i);
        const bool isListed = equip && i < listed.size();
        side.setShown("Label_property_name_" + line, isListed);
        side.setShown("Label_property_value_" + line, isListed);
        if (!isListed) continue;
        side.setText("Label_property_name_" + line, listed[i].name);
        side.setText("Label_property_value_" + line, "+" + std::to_string(listed[i].value));
    }
    if (!equip) return;
    showEquipName(side, "Label_qianghua_equipname", *equip);
    showEquipIcon(side.find(kIcon), equip, WidgetItemIconEx::Large);
}

}  // namespace

void EquipInheritPage::onLoad() {
    auto choose = [] {
        // An heir has to be there before a source can be looked for; ids of 0 or less count as
        // none.
        if (equipment().getInheritLeftId() <= 0) return WidgetTip::ShowTip(kChooseHeir);
        IWindow::PushEvent(EventId::kShowInheritPartners);
    };
    part(kRight).bindClick(kIcon, choose);
    part(kRight).bindClick("Button_Add_Equip", choose);
    bindClick("Button_inherit", [this] { inherit(); });
}

void EquipInheritPage::show() {
    // The flag works once. When it is set, the pair of the manager stands and the window follows
    // its left piece; otherwise the window's piece becomes the left one and the right one is
    // emptied, so an old source does not stay.
    if (equipment().m_bInheritFromWear) {
        equipment().m_bInheritFromWear = false;
        m_window.setPiece(equipment().getInheritLeftId());
    } else {
        equipment().setInheritLeftId(m_window.equipId());
        equipment().setInheritRightId(-1);
    }
    showPair();
}

void EquipInheritPage::showPair() const {
    m_window.clearEffects();
    const EquipItem* heir = m_window.equip();
    const EquipItem* source = equipment().getEquipById(equipment().getInheritRightId());
    showSide(part(kLeft), heir, heir ? heir->m_mapProps : std::map<int, double>());
    // What the heir is going to be: he has no less than either of them.
    const auto result = heir && source ? equipment().getPropByData(
                                             heir->m_nTemplateId, std::max(heir->m_nLevel, source->m_nLevel),
                                             std::max(heir->m_nForgeLevel, source->m_nForgeLevel),
                                             std::max(heir->m_nRefineLevel, source->m_nRefineLevel))
                                       : std::map<int, double>();
    // Icon and name are those of the source, but the properties are the result's. While one of the
    // two is missing, the result is empty and no property is listed.
    showSide(part(kRight), source, result);
    part(kRight).setShown("Button_Add_Equip", !source);
    showCost();
}

void EquipInheritPage::showCost() const {
    const EquipItem* heir = m_window.equip();
    // The price depends on the heir's quality alone, so the choice of a source does not change it.
    // Without an heir or a row it shows 0.
    const EquipInheritCostData* cost =
        heir && heir->m_pTemplate
            ? TDataManager<EquipInheritCostData>::m_pMySelf->GetDataByID(heir->m_pTemplate->m_nQuality)
            : nullptr;
    setText("Label_gold_count", cost ? cost->m_nGold : 0);
    placeInRow({find("Image_gold_icon"), find("Label_gold_count")});
}

void EquipInheritPage::inherit() const {
    if (m_window.equipId() <= 0) return WidgetTip::ShowTip(kChooseHeir);
    if (equipment().getInheritRightId() <= 0) return WidgetTip::ShowTip(kChooseSource);
    CS21615 request;
    request.set_equipid(m_window.equipId());
    request.set_inheritequipid(equipment().getInheritRightId());
    send(request);
}

void EquipInheritPage::showInheriting() {
    constexpr float kStep = 0.5f;
    m_window.keepTouchesAway(true);
    m_window.flashOver(part(kRight).find(kIcon), 1274);
    // The source's id is read only now, after half a second, so the pair must not be cleared
    // before this step.
    m_window.later(kStep, [this] {
        applyHeldBack(m_window.GetWindowName());
        m_window.heroPart().flashPieces({equipment().getInheritRightId()}, {1012});
    });
    m_window.later(2 * kStep, [this] {
        // The pair and the selection go together; if only one were emptied, the window and the
        // manager would name different pieces.
        equipment().clearInheritData();
        m_window.setPiece(-1);
        m_window.finishShow();
    });
}
