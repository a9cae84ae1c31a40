/*
 * Shows the pieces of one type in a grid, previews what the chosen one would give back and has the
 * server take it apart once the player confirms. A tab fills the bag and selects its first piece;
 * selecting wipes the old preview, draws the piece and asks for a new one. The answers arrive as
 * events without data: the returns are read from the equipment state, which the preview, the
 * question and the final reward box all share.
 */
#include "windows/hero/EquipDecomposeWindow.h"

#include "messages/Equipment.pb.h"
#include "state/EquipItemManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "ui/IconRows.h"
#include "ui/RewardShowBox.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/hero/EquipLabels.h"

using namespace engine;

namespace {

enum TextId { kNotice = 57, kChoosePiece = 121, kNothingBack = 346, kReallyApart = 347 };
// One tab for each value from 0 to 6. The same number ends the button's name and goes to
// setShowData as the filter.
constexpr int kTypes = 7;
constexpr int kReturnColumns = 3;
const EquipGrid kGrid{5, WidgetItemIconEx::Medium, {128, 128}, {60, 62}};

}  // namespace

EquipDecomposeWindow::EquipDecomposeWindow() : IWindow("EquipDecomposeWindow") {
    fillScreen();
    handle({
        {EventId::kShowEquipDecompose, Opens, [this] { m_types.select(0); }},
        {EventId::kCloseEquipDecompose, WhileOpen, [this] { Destroy(); }},
        {EventId::kEquipmentDecomposePreview, WhileOpen, [this] { showReturns(); }},
        {EventId::kEquipmentDecomposed, WhileOpen, [this] { showResult(); }},
    });
}

void EquipDecomposeWindow::onLoad() {
    bindClick("Button_Back", [] { PushEvent(EventId::kShowFusion); });
    bindClick("Button_HowToPlay", [] { PushEvent(EventId::kShowRules, 3); });
    bindClick("Button_Equip_Decompose", [this] { askAndDecompose(); });
    m_returns = TemplateList(*this, "List_Equip_Decompose_Container", {"Panel_Equip_Row_Template"});
    std::vector<std::string> buttons;
    for (int type = 0; type < kTypes; ++type)
        buttons.push_back("Button_Equip_Type_" + std::to_string(type));
    m_types = Tabs(*this, buttons);
    // An empty bag selects 0, which clears the piece panel and the returns and sends nothing.
    m_types.onSelect([this](int type) {
        showBag(type);
        select(m_bag.empty() ? 0 : m_bag.front());
    });
    for (const char* ornament : {"Animation1", "Animation2", "Animation3"})
        playAnimation(ornament);
}

void EquipDecomposeWindow::showBag(int type) {
    // The filter has to be set first, because getShowData answers for the type set last.
    equipment().setShowData(type);
    m_bag = equipment().getShowData();
    setShownIfThere("Label_No_Equip", m_bag.empty());
    // The tap hands over a position in m_bag, so the bag and the grid must be replaced together,
    // as here.
    fillGrid(find<ScrollView>("List_Equip_Bag"), kGrid, m_bag, [this](int i) { select(m_bag[size_t(i)]); });
}

// What would come back is known with the server's answer.
void EquipDecomposeWindow::select(int64_t equipId) {
    m_equipId = equipId;
    // Wiped before anything is drawn, so that the last piece's returns are not shown for this one.
    // While the list is empty, askAndDecompose refuses.
    equipment().setDecomposeBackMaterial({});
    showPiece();
    showReturns();
    // Stops 0, from an empty bag, and -1, after a piece has come apart. Both still had to pass
    // through the lines above to clear the window.
    if (m_equipId <= 0) return;
    CS21613 request;
    request.set_equipid(m_equipId);
    send(request);
}

void EquipDecomposeWindow::showPiece() const {
    const EquipItem* equip = equipment().getEquipById(m_equipId);
    // A piece without its template counts as unknown, since the name, type and aptitude come from
    // there.
    const bool isKnown = equip && equip->m_pTemplate;
    Widget* small = find("Image_Equip_Select_Iconbg");
    Widget* large = find("Image_Current_Decompose_Equip");
    small->removeAllChildren();
    large->removeAllChildren();
    setShownIfThere("Panel_Chosen_Equip", isKnown);
    for (const char* label :
         {"Label_Select_Equip_Name", "Image_Select_Equip_Type_Icon", "Label_Equip_Show_Zhi_Value",
          "Label_equip_show_lv_value", "Label_equip_show_lv_limit_value"})
        setShown(label, isKnown);
    // An empty map hides the property lines of the piece shown before.
    showPropertyLines(*this, "Label_equip_show_prop_", isKnown ? equip->m_mapProps : std::map<int, double>());
    if (!isKnown) return;
    showEquipIcon(small, equip, WidgetItemIconEx::Small);
    showEquipIcon(large, equip, WidgetItemIconEx::Medium);
    showEquipName(*this, "Label_Select_Equip_Name", *equip);
    setImage("Image_Select_Equip_Type_Icon", equipTypeIcon(equip->m_pTemplate->m_nType));
    setText("Label_Equip_Show_Zhi_Value", equip->m_pTemplate->m_nAptitude);
    setText("Label_equip_show_lv_value", equip->m_nLevel);
    setText("Label_equip_show_lv_limit_value", equip->m_nLevelLimit);
}

void EquipDecomposeWindow::showReturns() {
    const std::vector<GoodsItem>& returns = equipment().getDecomposeBackMaterial();
    const int count = int(returns.size());
    // The division rounds up: 7 returns give (7 + 2) / 3 = 3 rows, and the last row takes min(3, 7
    // - 6) = 1 icon.
    m_returns.fill((count + kReturnColumns - 1) / kReturnColumns, [&](const Form& row, int number) {
        for (int i = 0; i < std::min(kReturnColumns, count - number * kReturnColumns); ++i) {
            // A copy, because the click comes later, when the list in the equipment state may have
            // been replaced.
            const GoodsItem goods = returns[size_t(number * kReturnColumns + i)];
            ::bindClick(showIcon(row.find("Panel_Equip_Row_Item_" + std::to_string(i)), goods),
                        [goods] { PushEvent(EventId::kShowItemTip, goods.m_nType, goods.m_llValue); });
        }
    });
}

void EquipDecomposeWindow::showResult() {
    // The reward box must get the returns before select(-1) wipes them.
    RewardShowBox::DoModal(equipment().getDecomposeBackMaterial());
    // Refills the same tab without going through its handler, so no other piece is selected and no
    // preview is requested.
    showBag(m_types.selected());
    select(-1);
}

void EquipDecomposeWindow::askAndDecompose() const {
    if (m_equipId <= 0) return WidgetTip::ShowTip(kChoosePiece);
    // Also holds while the preview is still on its way.
    if (equipment().getDecomposeBackMaterial().empty()) return WidgetTip::ShowTip(kNothingBack);
    // The id is fixed when the question is asked, so the answer applies to that piece whatever
    // m_equipId becomes meanwhile.
    WidgetMessageBox::DoModal(kNotice, kReallyApart, MessageBoxType::ConfirmCancel, [equipId = m_equipId] {
        CS21611 request;
        request.add_equipments(equipId);
        send(request);
    });
}
