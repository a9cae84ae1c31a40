/*
 * Runs a fusion in two steps on one window: choose the quality to be made, then fill the pot from
 * the free pieces one quality below. m_kind drives both, as costs, bag and request derive their
 * quality from it. The request's local effects are held back until the success or failure event
 * arrives; then they are applied, an effect plays, and the result window opens behind a touch
 * mask. The mask stays until that window reports that it has been seen.
 */
#include "windows/hero/EquipFuseWindow.h"

#include "engine/ListView.h"
#include "messages/Equipment.pb.h"
#include "state/EquipItemManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/HeldBack.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/GrowthTables.h"
#include "tables/VipTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/GuideSystem.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"
#include "ui/WindowTopTitle.h"
#include "windows/hero/EquipLabels.h"

using namespace engine;

namespace {

enum TextId { kPiecesAreMissing = 162, kPotIsFull = 175, kFromVip = 412 };
enum Currency { kGold = 1, kDiamonds = 2 };
// Kinds run from 2 to 7, and list entry i stands for kind 2 + i. Kind 2 is made from pieces of
// quality 1.
constexpr int kFirstKind = 2, kKinds = 6;
constexpr size_t kPotSize = 6;
const EquipGrid kGrid{5, WidgetItemIconEx::Medium, {131, 120}, {72, 64}};
const char* const kChosen = "equip_fuse_select_tag";

// A VIP level without a table row counts as not allowed.
bool mayFuseForDiamonds() {
    const int vip = localPlayer().GetPlayerVIP();
    const VipData* row = TDataManager<VipData>::m_pMySelf->GetDataByID(vip);
    return row && row->m_bFuse;
}

// The more has been done to a piece, the later it is taken.
std::tuple<int, int, int> workOn(const EquipItem* equip) {
    // Tuples compare from the left, so refining outweighs forging, and forging outweighs level:
    // (0, 5, 40) comes before (1, 0, 1). An unknown piece counts as untouched.
    return equip ? std::tuple(equip->m_nRefineLevel, equip->m_nForgeLevel, equip->m_nLevel)
                 : std::tuple(0, 0, 0);
}

}  // namespace

EquipFuseWindow::EquipFuseWindow() : IWindow("EquipFuseWindow") {
    fillScreen();
    handle({
        {EventId::kShowEquipFuse, Opens, [this] { showKinds(); }},
        {EventId::kCloseEquipFuse, WhileOpen, [this] { Destroy(); }},
        {EventId::kEquipmentFused, WhileOpen, [this] { showSuccess(); }},
        {EventId::kEquipmentFuseFailed, WhileOpen, [this] { showFailure(); }},
        {EventId::kEquipmentFuseShown, WhileOpen,
         [this] {
             // Sent by the result window as it closes. This is what ends the mask that endFusing
             // put on.
             setMask("Panel_touch_mask", false);
             empty();
         }},
    });
}

void EquipFuseWindow::onLoad() {
    constexpr int kGlows[kKinds] = {1078, 1077, 1079, 1076, 1076, 1076};
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_zhuangbeihecheng.png", [this] { back(); }, WindowTopTitle::Diamonds,
        WindowTopTitle::Gold, WindowTopTitle::Energy);
    setMask("Panel_touch_mask", false);
    bindClick("Button_explanation", [] { PushEvent(EventId::kShowRules, 2); });
    bindClick("Button_gold_fuse", [this] { fuse(kGold); });
    bindClick("Button_vip_fuse", [this] { fuse(kDiamonds); });
    bindClick("Button_Auto_Select", [this] { fillUp(); });
    for (int i = 0; i < int(kPotSize); ++i)
        bindClick("Image_fuse_equip_material_" + std::to_string(i), [this, i] { takeOut(i); });

    auto* kinds = find<ListView>("ListView_EquipFuseSelectType");
    // The smaller count keeps the index inside both the list and kGlows.
    for (int i = 0; i < std::min(kinds->getItemCount(), kKinds); ++i) {
        Widget* entry = kinds->getItem(i);
        const int kind = kFirstKind + i;
        entry->setTag(kind);
        ::bindClick(entry, [this, kind] { chooseKind(kind); });
        CreateEffectBodyEx(kGlows[i], entry);
    }
    // The two best ones wait for the server's word.
    if (!equipment().isCheng2Fuse()) kinds->removeLastItem();
    // Of six entries, kind 7 goes when isCheng2Fuse is false, and kind 6 as well when both are
    // false. Removing from the end keeps entry i at kind 2 + i, on which showRedDots relies.
    if (!equipment().isCheng2Fuse() && !equipment().isCheng1Fuse()) kinds->removeLastItem();
}

// While the guide runs, each tick puts the bag back to its top, so the player cannot scroll the
// first pieces away.
void EquipFuseWindow::onTick() {
    if (GuideSystem::m_pMySelf->IsGuiding()) find<ScrollView>("ScrollView_equip_bag")->jumpToTop();
}

// m_pieces points to buttons that the view owns, so it is dropped together with the bag that it
// mirrors.
void EquipFuseWindow::onClose() {
    m_kind = 0;
    m_bag.clear();
    m_pieces.clear();
    m_pot.clear();
}

// Goes back one step at a time: from the pot to the kinds, and only from there out of the window,
// through the link that led here or else to the fusion page.
void EquipFuseWindow::back() {
    if (m_kind > 0) return showKinds();
    if (!returnThroughLink()) PushEvent(EventId::kShowFusion);
}

// What it is to become

void EquipFuseWindow::showKinds() {
    m_kind = 0;
    setShown("Panel_fuse_select_type", true);
    setShown("Panel_fuse_select_equip", false);
    showRedDots();
}

void EquipFuseWindow::chooseKind(int kind) {
    // Set first, because quality() is m_kind - 1 and the costs and the bag below are looked up
    // with it.
    m_kind = kind;
    setShown("Panel_fuse_select_type", false);
    setShown("Panel_fuse_select_equip", true);
    for (int i = 0; i < kKinds; ++i)
        setShown("Image_qulity_type_" + std::to_string(i), kFirstKind + i == kind);
    GuideSystem::m_pMySelf->Next();
    // The pot may still hold pieces of another quality, chosen before the player went back to the
    // kinds.
    empty();
    showCosts();
    showBag();
    // Cleared before the dots are drawn again, so that the choice just made is taken into account.
    equipment().clearEquipFuseRedTip(kind);
    showRedDots();
}

void EquipFuseWindow::showRedDots() const {
    auto* kinds = find<ListView>("ListView_EquipFuseSelectType");
    for (int i = 0; i < kinds->getItemCount(); ++i)
        Form(kinds->getItem(i)).setShown("Image_RedTip", equipment().isEquipCanFuse(kFirstKind + i));
}

void EquipFuseWindow::showCosts() const {
    constexpr float kRounding = 0.001f;  // 0.29f * 100 is 28.99
    auto show = [this](Currency currency, const char* cost, const char* rate) {
        // Without a row for this quality and currency, both the cost and the rate show as 0.
        const EquipFuseData* row = equipment().getFuseData(quality(), currency);
        setText(cost, row ? row->m_nCost : 0);
        setText(rate, std::to_string(row ? int(row->m_fSuccessRate * 100 + kRounding) : 0) + "%");
    };
    show(kGold, "Label_cost_gold_value", "Label_cost_gold_rate");
    show(kDiamonds, "Label_cost_diamond_value", "Label_cost_diamond_rate");
}

// What goes in

void EquipFuseWindow::showBag() {
    m_bag = equipment().getFreeEquipItemByQulity(quality());
    // Pieces with equal work keep the order in which the equipment state listed them. fillUp takes
    // them in this order too.
    std::stable_sort(m_bag.begin(), m_bag.end(), [](int64_t left, int64_t right) {
        return workOn(equipment().getEquipById(left)) < workOn(equipment().getEquipById(right));
    });
    setText("Label_frame_title_value", int(m_bag.size()));
    setShown("Label_equip_empty", m_bag.empty());
    setShown("ScrollView_equip_bag", !m_bag.empty());
    auto* view = find<ScrollView>("ScrollView_equip_bag");
    // m_pieces[i] belongs to m_bag[i]. showPot uses one index for both, so it must not run between
    // the change of the bag and this line.
    m_pieces = fillGrid(view, kGrid, m_bag, [this](int i) { tapPiece(i); });
    view->jumpToTop();
    // Every piece gets its mark now and showPot only switches it on or off. It looks the mark up
    // by name without a check, so the marks must exist before it is called.
    for (Button* piece : m_pieces) {
        auto* mark = ImageView::create("ql_resource/image/fragment/diban_zhuangbeihecheng_04.png");
        mark->setPosition(piece->getMiddle());
        piece->addChild(mark, 1, kChosen);
    }
    showPot();
}

// A second tap takes the piece out again. A full pot refuses only new pieces, so a chosen one can
// still be removed.
void EquipFuseWindow::tapPiece(int index) {
    const int64_t equipId = m_bag[size_t(index)];
    const auto chosen = std::find(m_pot.begin(), m_pot.end(), equipId);
    if (chosen == m_pot.end() && m_pot.size() >= kPotSize) return WidgetTip::ShowTip(kPotIsFull);
    if (chosen == m_pot.end())
        m_pot.push_back(equipId);
    else
        m_pot.erase(chosen);
    showPot();
    GuideSystem::m_pMySelf->Next();
}

void EquipFuseWindow::takeOut(int place) {
    // A tap on a place that is still empty does nothing. Otherwise the later pieces move up:
    // taking place 0 from A, B, C leaves B, C.
    if (place >= int(m_pot.size())) return;
    m_pot.erase(m_pot.begin() + place);
    showPot();
}

// Keeps what has been chosen and adds the least worked-on pieces up to the limit: with 2 in the
// pot, at most 4 more.
void EquipFuseWindow::fillUp() {
    for (int64_t equipId : m_bag)
        if (m_pot.size() < kPotSize && std::count(m_pot.begin(), m_pot.end(), equipId) == 0)
            m_pot.push_back(equipId);
    showPot();
}

void EquipFuseWindow::showPot() const {
    for (size_t i = 0; i < kPotSize; ++i) {
        Widget* place = find("Image_fuse_equip_material_" + std::to_string(i));
        place->removeAllChildren();
        if (i < m_pot.size())
            showEquipIcon(place, equipment().getEquipById(m_pot[i]), WidgetItemIconEx::Small);
    }
    for (size_t i = 0; i < m_pieces.size(); ++i)
        m_pieces[i]->getChildByName(kChosen)->setVisible(std::count(m_pot.begin(), m_pot.end(), m_bag[i]) >
                                                         0);
}

// Also removes the piece made last, so whoever wants to show a result has to call this before
// drawing it.
void EquipFuseWindow::empty() {
    find("Image_fuse_equip_icon_bg")->removeAllChildren();
    setShown("Panel_fuse_succes", false);
    m_pot.clear();
    showPot();
}

// Melting

void EquipFuseWindow::fuse(int currency) const {
    const EquipFuseData* row = equipment().getFuseData(quality(), currency);
    // The number needed comes from the table row, not from kPotSize. A missing row is refused with
    // the same tip.
    if (!row || int(m_pot.size()) < row->m_nPieces) return WidgetTip::ShowTip(kPiecesAreMissing);
    if (!(currency == kGold ? canPayGold(row->m_nCost) : canPayDiamonds(row->m_nCost))) return;
    if (currency == kDiamonds && !mayFuseForDiamonds())
        return WidgetTip::ShowTip(langText(kFromVip, equipment().getVipFuseLv()));
    CS21607 request;
    request.set_composetype(PB_EquipmentComposeType(quality()));
    request.set_crrencytype(PB_EquipmentComposeCurrencyType(currency));
    for (int64_t equipId : m_pot)
        request.add_equipmentstuffs(equipId);
    send(request);
    // After a failure some of them come back.
    whenAnswered([window = GetWindowName(), pieces = m_pot](bool hasCome) {
        if (!hasCome) return;
        holdBack(window, [pieces] {
            const std::vector<int64_t>& saved = equipment().getFuseBackEquips();
            // Only what the server did not save is deleted: if 2 of 6 pieces are saved, the other
            // 4 go.
            for (int64_t equipId : pieces)
                if (std::count(saved.begin(), saved.end(), equipId) == 0) equipment().deletaEquip(equipId);
        });
    });
}

void EquipFuseWindow::showSuccess() {
    constexpr int kSound = 1025, kEffect = 1081;
    // Has to come before endFusing, which fills the bag again; otherwise the melted pieces would
    // still be listed.
    applyHeldBack(GetWindowName());
    playSound(kSound, SoundSystem::kBattle);
    const EquipItem* made = equipment().getEquipById(equipment().getFuseNewEquip());
    // This clears the result panel and its icon, so the new piece can be shown only afterwards.
    endFusing(kEffect, EventId::kShowFuseSuccess);
    if (!made || !made->m_pTemplate) return;
    setShown("Panel_fuse_succes", true);
    showEquipName(*this, "Label_equip_name", *made);
    setText("Label_zizhi", made->m_pTemplate->m_nAptitude);
    setImage("Image_equip_type_icon", equipTypeIcon(made->m_pTemplate->m_nType));
    showEquipIcon(find("Image_fuse_equip_icon_bg"), made, WidgetItemIconEx::Small,
                  WidgetItemIconEx::NoNumbers);
}

void EquipFuseWindow::showFailure() {
    constexpr int kSound = 1026, kEffect = 1082;
    applyHeldBack(GetWindowName());
    playSound(kSound, SoundSystem::kBattle);
    endFusing(kEffect, EventId::kShowFuseFailure);
}

// Both outcomes end here: the pot is emptied, the effect plays, and resultEvent opens the result
// window after the pause. Costs, bag and red dots are drawn anew, as the fusion has changed what
// the player has.
void EquipFuseWindow::endFusing(int effect, int resultEvent) {
    constexpr int kOnTop = 9999;
    constexpr float kPause = 1;
    empty();
    Widget* place = find("Image_fuse_equip_icon_bg");
    // The effect hangs on the window and not on the icon's place, so the middle is converted
    // through world coordinates.
    const Vec2 middle = widget()->toLocal(place->toWorld(place->getMiddle()));
    if (Node* flash = CreateEffectEx(effect, kOnTop, middle, false, true)) widget()->addChild(flash, kOnTop);
    // Blocks touches during the pause and while the result is shown, until kEquipmentFuseShown
    // arrives.
    setMask("Panel_touch_mask", true);
    after(kPause, [resultEvent] { PushEvent(resultEvent); });
    showCosts();
    showBag();
    showRedDots();
}
