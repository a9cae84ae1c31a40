/*
 * Shows what the next forge step of the selected piece brings and costs, sends the request for it
 * and plays the show that follows. showPiece fills the page and leaves the material icons in
 * m_materials. forge looks at the piece, the step, the gold and the material, in that order, and
 * sends only when none of them is lacking. showForging lets the icons that showPiece left fly into
 * the piece, and finishForging ends the show once the last one has landed.
 */
#include "windows/hero/EquipWindow/EquipForgePage.h"

#include "engine/Actions.h"
#include "messages/Equipment.pb.h"
#include "records/Shops.pb.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/EquipTables.h"
#include "ui/AnimationEx.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

using namespace engine;

namespace {

enum TextId { kChoosePiece = 121, kIsFinished = 124, kTimes = 157, kMaterialIsMissing = 162 };
constexpr int kMaterials = 4;
constexpr int kPlus = 1053;
constexpr float kFlight = 0.3f;

}  // namespace

void EquipForgePage::onLoad() {
    bindClick("Button_duanzao", [this] { forge(); });
    for (int i = 0; i < kMaterials; ++i)
        ::bindClick(materialButton(i), [this, i] {
            // Looked up at the click, since the buttons are bound once while the selected piece
            // changes. A place beyond the cost list does nothing.
            const EquipForgeLevelUp* step = nextStep();
            if (!step || i >= int(step->m_vecCost.size())) return;
            const GoodsItem& material = step->m_vecCost[size_t(i)];
            m_window.showSources(GoodsType::Item, int(material.m_llValue), int(material.m_llAmount));
        });
}

Widget* EquipForgePage::materialButton(int place) const {
    return find("Button_duanzao_Material_" + std::to_string(place));
}

// The row is that of the level after the present one: a piece at 2 of 5 asks for level 3. No
// selected piece or a finished one gives null too.
const EquipForgeLevelUp* EquipForgePage::nextStep() const {
    const EquipItem* equip = m_window.equip();
    return equip && equip->m_nForgeLevel < equip->m_nMaxForgeLevel
               ? EquipForgeLevelUpDataManager::m_pMySelf->GetDataByID_ForgetLevel(equip->m_nTemplateId,
                                                                                  equip->m_nForgeLevel + 1)
               : nullptr;
}

void EquipForgePage::showPiece(const EquipItem& equip) {
    const bool canGrow = equip.m_nForgeLevel < equip.m_nMaxForgeLevel;
    setText(label("equip_lv_value"), std::to_string(equip.m_nForgeLevel) + langText(kTimes));
    setText(label("equip_lv_limit_value"), equip.m_nLevelLimit);
    showProperties(equip, equipment().getEquipNextForgePropInc(&equip));
    showNextStep(canGrow);
    setShown("Image_duanzao_levellimit_upicon", canGrow);
    setShown("Label_duanzao_levellimit_upvalue", canGrow);
    showMaterials(canGrow);
    // Both upvalue labels are hidden by now, so a finished piece needs no texts for them.
    if (!canGrow) return;
    setText(label("equip_lv_upvalue"), std::to_string(equip.m_nForgeLevel + 1) + langText(kTimes));
    setText("Label_duanzao_levellimit_upvalue", equip.m_nNextLevelLimit);
    setCost("Label_duanzao_gold", equip.m_llForgeCost, localPlayer().GetPlayerGold());
}

void EquipForgePage::showMaterials(bool canGrow) {
    // Emptied before the buttons lose their children: the list only points to icons that hang on
    // the buttons.
    m_materials.clear();
    const EquipForgeLevelUp* step = nextStep();
    for (int i = 0; i < kMaterials; ++i) {
        Widget* button = materialButton(i);
        const bool isUsed = step && i < int(step->m_vecCost.size());
        button->removeAllChildren();
        button->setVisible(canGrow);
        // With two materials the four tags are 0, 1, -1 and -1.
        button->setTag(isUsed ? i : -1);
        if (!isUsed) continue;
        const GoodsItem& material = step->m_vecCost[size_t(i)];
        // An item that the table lacks gives no icon, so the list can be shorter than the costs
        // and its index need not be the button's place.
        if (auto* icon = showMaterial(button, int(material.m_llValue), material.m_llAmount,
                                      WidgetItemIconEx::Small, kPlus))
            m_materials.push_back(icon);
    }
}

void EquipForgePage::forge() const {
    const EquipItem* equip = m_window.equip();
    if (!equip) return WidgetTip::ShowTip(kChoosePiece);
    const EquipForgeLevelUp* step = nextStep();
    if (!step) return WidgetTip::ShowTip(kIsFinished);
    if (!canPayGold(equip->m_llForgeCost)) return;
    // Asks about the level that is aimed at, not the one that the piece has.
    if (!equipment().isForgeMaterialOk(equip->m_nTemplateId, step->m_nForgeLevel))
        return WidgetTip::ShowTip(kMaterialIsMissing);
    CS21603 request;
    request.set_operation(EquipOperation::FORGE);
    request.set_heroid(m_window.heroId());
    request.set_equipmentid(equip->m_llEquipId);
    request.set_times(1);
    send(request);
}

// The page still shows the piece as it was, with the material that is gone.
void EquipForgePage::showForging() {
    constexpr int kInFront = 30;
    m_window.keepTouchesAway(true);
    // Kept in world coordinates, because every icon moves in the space of its own button and
    // converts the target there.
    const Vec2 target = iconPlace()->toWorld(iconPlace()->getMiddle());
    const int count = int(m_materials.size());
    for (int i = 0; i < count; ++i) {
        WidgetItemIconEx* icon = m_materials[size_t(i)];
        Node* button = icon->getParent();
        // Without this the fade would not reach the parts that the icon is made of.
        icon->setCascadeOpacity(true);
        // The icons take turns: the third waits 0.6 s and lands at 0.9 s. Its button rises only
        // when the flight starts, each one above those before it, so that the icon passes over its
        // neighbours.
        icon->runAction(sequence({
            delay(float(i) * kFlight),
            call([button, i] { button->setLocalZ(kInFront + i); }),
            spawn({fadeOut(kFlight), moveTo(kFlight, button->toLocal(target))}),
        }));
        // The last landing gets no flash of its own, as finishForging runs at that moment. Three
        // icons flash at 0.3 s and 0.6 s and finish at 0.9 s.
        if (i < count - 1) m_window.later(float(i + 1) * kFlight, [this] { flash(iconPlace(), 1061); });
    }
    // Without any icon the show still lasts one flight.
    m_window.later(float(std::max(count, 1)) * kFlight, [this] { finishForging(); });
}

void EquipForgePage::finishForging() {
    // Takes back the raised order that showForging gave to the buttons.
    for (int i = 0; i < kMaterials; ++i)
        materialButton(i)->setLocalZ(0);
    m_window.finishShow();  // first: it clears all effects
    flash(iconPlace(), 1060);
    for (int effect : {1190, 3090})
        CreateEffectNode(effect, 999, m_window.find("Panel_Center_EffectRoot"), {}, false, true);
}
