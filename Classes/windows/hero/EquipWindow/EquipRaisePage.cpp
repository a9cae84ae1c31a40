/*
 * Shows what the next level of the selected piece gives and costs, and sends the requests for one
 * level, for several or for the whole hero. show and showPiece draw from the numbers that the
 * piece carries, and raise tests the same piece again at the click. flashRaised works on a list in
 * EquipItemManager that it empties afterwards.
 */
#include "windows/hero/EquipWindow/EquipRaisePage.h"

#include "messages/Equipment.pb.h"
#include "state/EquipItemManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/Purse.h"
#include "ui/WidgetTip.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

enum TextId { kChoosePiece = 121, kPlayerIsBehind = 122, kForgeFirst = 123 };
static constexpr int kMostLevels = 10;
static const char* const kLevelsAtOnce = "BitmapLabel_qianghua_maxtimes";

void EquipRaisePage::onLoad() {
    bindClick("Button_qianghua_1c", [this] { raise(false); });
    bindClick("Button_qianghua_10c", [this] { raise(true); });
}

void EquipRaisePage::show() {
    // Has to come before the base call, because showPiece overwrites it with the piece's own
    // count.
    setText(kLevelsAtOnce, kMostLevels);  // while nothing is chosen
    EquipGrowthPage::show();
}

void EquipRaisePage::showPiece(const EquipItem& equip) {
    const std::string level = std::to_string(equip.m_nLevel), next = std::to_string(equip.m_nLevel + 1);
    // Below its limit a piece keeps that limit, at the limit it needs the next one: 19/20 leads to
    // 20/20, and 20/20 leads to 21/30 if the next limit is 30.
    const int nextLimit =
        equip.m_nLevel < equip.m_nLevelLimit ? equip.m_nLevelLimit : equip.m_nNextLevelLimit;
    // Measured by the last limit of all, so a piece that has to be forged first still shows its
    // next step.
    const bool canGrow = equip.m_nLevel < equip.m_nMaxLevelLimit;
    setText(label("equip_lv_value"), level + "/" + std::to_string(equip.m_nLevelLimit));
    showProperties(equip, equipment().getEquipNextQHPropInc(&equip));
    showNextStep(canGrow);
    if (!canGrow) return;
    setText(label("equip_lv_upvalue"), next + "/" + std::to_string(nextLimit));
    setText(kLevelsAtOnce, equip.m_nMultiLevelUpCount);
    // The third value stands for the gold that the player owns. m_bGoldShort alone decides here:
    // for a cost of 500 it becomes 499 when gold is short, else 500.
    auto showCost = [&](const char* name, int64_t cost) {
        setCost(name, cost, equip.m_bGoldShort ? cost - 1 : cost);
    };
    showCost("Label_qianghua_gold_10c", equip.m_llMultiLevelUpCost);
    showCost("Label_qianghua_gold_1c", equip.m_llLevelUpCost);
}

void EquipRaisePage::raise(bool asFarAsPossible) const {
    GuideSystem::m_pMySelf->Next();
    const EquipItem* equip = m_window.equip();
    if (!equip) return WidgetTip::ShowTip(kChoosePiece);
    // Comes before the limit: when player, piece and limit are all at 20, the tip is about the
    // player, whom forging would not help.
    if (equip->m_nLevel >= localPlayer().GetPlayerLevel()) return WidgetTip::ShowTip(kPlayerIsBehind);
    if (equip->m_nLevel >= equip->m_nLevelLimit) return WidgetTip::ShowTip(kForgeFirst);
    if (!canPayGold(equip->m_llLevelUpCost)) return;
    CS21603 request;
    request.set_operation(EquipOperation::LEVEL_UP);
    request.set_heroid(m_window.heroId());
    request.set_equipmentid(equip->m_llEquipId);
    request.set_times(asFarAsPossible ? equip->m_nMultiLevelUpCount : 1);
    send(request);
}

void EquipRaisePage::raiseAll() const {
    GuideSystem::m_pMySelf->Next();
    CS21603 request;
    // Names the hero but no piece and no number of levels.
    request.set_operation(EquipOperation::ONE_KEY_LEVEL_UP);
    request.set_heroid(m_window.heroId());
    send(request);
}

void EquipRaisePage::flashRaised() const {
    EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    const std::vector<int64_t>& raised = equipment.getQiangHuaEquips();
    if (std::count(raised.begin(), raised.end(), m_window.equipId()) > 0) {
        // Cleaned once by hand, then both effects are added beside each other; in the default mode
        // the second would remove the first.
        cleanEffectOnNode(iconPlace());
        flash(iconPlace(), 1025, true);
        flash(iconPlace(), 1194, true);
    }
    // Emptied even if the selected piece is not among them, so that old entries do not flash on
    // the next call. The reference above must not be used after this.
    equipment.cleanQiangHuaEquips();
}
