/*
 * Shows the next refine level of the selected piece, its material, two optional gems and the
 * chance of success, then sends the request and plays the result. The ticks of the gems are kept
 * in EquipItemManager. showChances turns them and the rates of the piece into m_luckyGemHelps and
 * m_saveGemHelps, which refine and showRefining rely on, so it has to run after each change of
 * piece or tick. showRefining reads the result from the manager and ends with finishShow.
 */
#include "windows/hero/EquipWindow/EquipRefinePage.h"

#include "engine/Button.h"
#include "messages/Equipment.pb.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/EquipTables.h"
#include "tables/ItemTables.h"
#include "tables/VipTables.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

using namespace engine;

namespace {

enum TextId {
    kChoosePiece = 121,
    kIsFinished = 125,
    kMaterialIsMissing = 162,
    kFinest = 350,
    kNoLuckyGem = 362,
    kNoSaveGem = 363
};
constexpr int kLuckyGem = 911, kSaveGem = 921;
constexpr int kPlus = 3069;
const char* const kMaterial = "Image_refining_main_material_bg";
const char* const kLucky = "Image_refining_gem_luck_bg";
const char* const kSave = "Image_refining_gem_save_bg";
const char* const kMaterialButton = "Button_refining_Material_icon";
const char* const kGemButton = "Button_refining_gem_icon";
const char* const kGemTick = "CheckBox_refining_gem";

bool has(int itemId) {
    return items().GetItemAmount(itemId) > 0;
}

// What the player's VIP level adds to the chance of success.
float vipBonus() {
    const int vip = localPlayer().GetPlayerVIP();
    const VipData* row = TDataManager<VipData>::m_pMySelf->GetDataByID(vip);
    // A level without a row adds nothing. The bonus is a share of 1, so 0.05 means five points of
    // percent.
    return row ? row->m_fRefineBonus : 0;
}

}  // namespace

void EquipRefinePage::onLoad() {
    bindClick("Button_refining", [this] { refine(); });
    bindClick(kMaterialButton, [this] {
        if (const EquipRefiningData* step = nextStep())
            m_window.showSources(GoodsType::Item, step->m_nItemId, step->m_nItemCount);
    });
    part(kLucky).bindClick(kGemButton, [this] { m_window.showSources(GoodsType::Item, kLuckyGem, 1); });
    part(kSave).bindClick(kGemButton, [this] { m_window.showSources(GoodsType::Item, kSaveGem, 1); });
    // The wish is stored first, because showChances reads it back from the manager. A tick changes
    // only the gems and the chance, so the rest of the page is not drawn again.
    part(kLucky).find<CheckBox>(kGemTick)->setSelectedHandler([this](CheckBox*, bool isWanted) {
        playClickSound();
        equipment().setIsUseLuckyGem(isWanted);
        showChances();
    });
    part(kSave).find<CheckBox>(kGemTick)->setSelectedHandler([this](CheckBox*, bool isWanted) {
        playClickSound();
        equipment().setIsUseSaveGem(isWanted);
        showChances();
    });
}

// The row depends on the next level and on type and quality of the piece. Null without a piece or
// its template, or when there is no such row.
const EquipRefiningData* EquipRefinePage::nextStep() const {
    const EquipItem* equip = m_window.equip();
    return equip && equip->m_pTemplate
               ? EquipRefiningDataManager::m_pMySelf->GetDataById(
                     equip->m_nRefineLevel + 1, equip->m_pTemplate->m_nType, equip->m_pTemplate->m_nQuality)
               : nullptr;
}

void EquipRefinePage::showPiece(const EquipItem& equip) {
    const bool canGrow = equip.m_nRefineLevel < equip.m_nMaxRefineLevel;
    setText(label("equip_lv_value"),
            canGrow ? "+" + std::to_string(equip.m_nRefineLevel) : langText(kFinest));
    showProperties(equip, equipment().getEquipNextRefingPropInc(&equip));
    showNextStep(canGrow);
    // Emptied before the return below, so that a finished piece does not show the material of the
    // one selected before.
    for (Widget* button :
         {find(kMaterialButton), part(kLucky).find(kGemButton), part(kSave).find(kGemButton)})
        button->removeAllChildren();
    if (!canGrow) return;
    setText(label("equip_lv_upvalue"), "+" + std::to_string(equip.m_nRefineLevel + 1));
    setCost("Label_refining_gold", equip.m_llRefineCost, localPlayer().GetPlayerGold());
    if (const EquipRefiningData* step = nextStep())
        showMaterial(find(kMaterialButton), step->m_nItemId, step->m_nItemCount, WidgetItemIconEx::Large,
                     kPlus);
    showChances();
}

void EquipRefinePage::showGem(const char* place, int itemId, bool isWanted) const {
    part(place).find<CheckBox>(kGemTick)->setSelected(isWanted);
    // One gem is needed at most, so the plus appears only when the player has none.
    showMaterial(part(place).find(kGemButton), itemId, 1, WidgetItemIconEx::Large, kPlus);
}

void EquipRefinePage::showChances() {
    const EquipItem* equip = m_window.equip();
    if (!equip) return;
    const EquipItemManager& wishes = equipment();
    // With rates of 0.6 and 0.8 and a bonus of 0.05 the chance is 0.65, or 0.85 with the lucky gem
    // ticked.
    const float bonus = vipBonus(), plainRate = equip->m_fRefineRate + bonus;
    const float rate = wishes.getIsUseLuckyGem() ? equip->m_fRefineLuckyRate + bonus : plainRate;
    // A certain success cannot cost a level, so a lucky gem that lifts the rate to 1 makes the
    // other gem needless.
    const float lossRate = rate >= 1 ? 0 : equip->m_fRefineDropRate;
    // Judged by the rate without the gem; otherwise a ticked gem that brings the rate to 1 would
    // hide itself, and its tick could not be taken away.
    m_luckyGemHelps = plainRate < 1;
    m_saveGemHelps = m_luckyGemHelps && lossRate > 0;
    showGem(kLucky, kLuckyGem, wishes.getIsUseLuckyGem());
    showGem(kSave, kSaveGem, wishes.getIsUseSaveGem());

    // As many as there are stand around the middle.
    const std::string layout = "Panel_type_" + std::to_string(m_luckyGemHelps + m_saveGemHelps) + "_pos_";
    // Counts only what is shown, so no position stays empty: the material and the lucky gem alone
    // use Panel_type_1_pos_0 and _1, all three use Panel_type_2_pos_0 to _2.
    int place = 0;
    for (auto [name, isShown] :
         {std::pair(kMaterial, true), std::pair(kLucky, m_luckyGemHelps), std::pair(kSave, m_saveGemHelps)}) {
        setShown(name, isShown);
        if (isShown) find(name)->setPosition(find(layout + std::to_string(place++))->getPosition());
    }
    // Warns only while a failure can cost a level and the save gem is not ticked.
    setShown("Image_failed_may_demote", m_saveGemHelps && !wishes.getIsUseSaveGem());
    constexpr float kRounding = 0.001f;  // 0.29f * 100 is 28.99
    // The bonus can lift the sum above 1, so 0.95 and 0.1 show 100% instead of 105%.
    setText("Label_refining_success_rate_value",
            std::to_string(std::min(int(rate * 100 + kRounding), 100)) + "%");
}

void EquipRefinePage::refine() const {
    const EquipItem* equip = m_window.equip();
    if (!equip) return WidgetTip::ShowTip(kChoosePiece);
    if (equip->m_nRefineLevel >= equip->m_nMaxRefineLevel) return WidgetTip::ShowTip(kIsFinished);
    if (!canPayGold(equip->m_llRefineCost)) return;
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    // A tick counts only while its gem helps. The wish outlives the piece it was made for, and
    // without this test a piece with a certain success would ask for a gem.
    const bool usesLuckyGem = m_luckyGemHelps && equipment.getIsUseLuckyGem();
    const bool usesSaveGem = m_saveGemHelps && equipment.getIsUseSaveGem();
    if (usesLuckyGem && !has(kLuckyGem)) return WidgetTip::ShowTip(kNoLuckyGem);
    if (usesSaveGem && !has(kSaveGem)) return WidgetTip::ShowTip(kNoSaveGem);
    if (!equipment.isRefingMeterailOk(equip->m_llEquipId)) return WidgetTip::ShowTip(kMaterialIsMissing);
    CS21609 request;
    request.set_equipmentid(equip->m_llEquipId);
    request.set_useluckystone(usesLuckyGem);
    request.set_useaegis(usesSaveGem);
    send(request);
}

void EquipRefinePage::showRefining() {
    constexpr float kStep = 0.5f;
    constexpr int kPourIn = 1091;
    constexpr int kSuccessSound = 1015, kFailureSound = 1016;
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    // Taken once and copied into the later steps, so that sound and effects agree even if the
    // manager's result changes meanwhile.
    const bool isSuccess = equipment.getRefiningResoult() == SC21610::refine_success;
    playSound(isSuccess ? kSuccessSound : kFailureSound, SoundSystem::kReward);
    m_window.keepTouchesAway(true);
    flash(find(kMaterialButton), kPourIn);
    // The same conditions as in refine decide which gems pour in.
    if (m_luckyGemHelps && equipment.getIsUseLuckyGem()) flash(part(kLucky).find(kGemButton), kPourIn);
    if (m_saveGemHelps && equipment.getIsUseSaveGem()) flash(part(kSave).find(kGemButton), kPourIn);
    // The steps follow each other by half a second: pouring in at once, the two effects of the
    // result at 0.5 s and 1 s, the end at 1.5 s.
    m_window.later(kStep, [this, isSuccess] { m_window.flashOver(iconPlace(), isSuccess ? 1092 : 1093); });
    m_window.later(2 * kStep,
                   [this, isSuccess] { m_window.flashOver(iconPlace(), isSuccess ? 1191 : 1192); });
    m_window.later(3 * kStep, [this] { m_window.finishShow(); });
}
