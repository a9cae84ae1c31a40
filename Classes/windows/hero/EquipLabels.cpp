/*
 * Draws pieces of equipment for several windows: coloured names, icons, grids of buttons and lines
 * of properties. The functions keep no state; a caller passes the form or node to fill and keeps
 * whatever buttons it gets back. Grid and single icons share one helper, and the property lines
 * are built from the same list that other callers can ask for.
 */
#include "windows/hero/EquipLabels.h"

#include "state/EquipItemManager.h"
#include "state/HeroData.h"
#include "tables/EquipTables.h"
#include "ui/Texts.h"

using namespace engine;

static constexpr size_t kListed = 3;

void showEquipName(const Form& form, const std::string& label, const EquipItem& equip) {
    if (!equip.m_pTemplate) return form.setText(label, " ");
    const std::string refined = equip.m_nRefineLevel > 0 ? "+" + std::to_string(equip.m_nRefineLevel) : "";
    form.setFittingText(label, equip.m_pTemplate->m_strName + refined);
    form.setTextColor(label, qualityColor(equip.m_pTemplate->m_nQuality));
}

// Adds without clearing, which suits the new buttons of fillGrid. showEquipIcon empties the place
// first, so repeated calls do not pile up icons.
static WidgetItemIconEx* addIcon(Node* place, const EquipItem* equip, int size, int style) {
    auto* icon = WidgetItemIconEx::create(size, style, WidgetItemIconEx::OpensTip);
    icon->setItemContent(equip);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
    return icon;
}

WidgetItemIconEx* showEquipIcon(Node* place, const EquipItem* equip, int size, int style) {
    place->removeAllChildren();
    return addIcon(place, equip, size, style);
}

std::vector<Button*> fillGrid(ScrollView* view, const EquipGrid& grid, const std::vector<int64_t>& equipIds,
                              std::function<void(int)> onTap) {
    std::vector<Button*> pieces;
    view->stopScrolling();
    view->removeAllChildren();
    // Rounds up, so that a last row that is not full gets its height: 11 pieces in 5 columns need
    // (11 + 4) / 5 = 3 rows.
    const int rows = (int(equipIds.size()) + grid.columns - 1) / grid.columns;
    view->setInnerSize({0, float(rows) * grid.cell.height});
    // Heights count from the bottom, so rows are placed downwards from the inner size that the
    // view reports. With 5 columns, piece 7 stands in column 2 of row 1: two cells to the right of
    // the first and one below.
    const float top = view->getInnerSize().height;
    for (int i = 0; i < int(equipIds.size()); ++i) {
        auto* piece = Button::create(s_pszItemBkg[grid.iconSize]);
        piece->setName("piece");
        piece->setPosition(grid.first.x + float(i % grid.columns) * grid.cell.width,
                           top - grid.first.y - float(i / grid.columns) * grid.cell.height);
        addIcon(piece, equipment().getEquipById(equipIds[size_t(i)]), grid.iconSize,
                WidgetItemIconEx::Numbers);
        ::bindClick(piece, [onTap, i] { onTap(i); });
        view->addChild(piece);
        pieces.push_back(piece);
    }
    return pieces;
}

std::vector<ListedProperty> listedProperties(const std::map<int, double>& properties) {
    std::vector<ListedProperty> listed;
    // The map is sorted by property number, so the lowest three are taken. Fighting is skipped
    // without using up a place, and fractions are cut off: 12.9 becomes 12.
    for (const auto& [property, value] : properties)
        if (property != HeroProperty::Fighting && listed.size() < kListed)
            listed.push_back({property, getPropertyName(property), (long long)(value)});
    return listed;
}

void showPropertyLines(const Form& form, const std::string& labels, const std::map<int, double>& properties) {
    const std::vector<ListedProperty> listed = listedProperties(properties);
    for (size_t i = 0; i < kListed; ++i) {
        const std::string label = labels + std::to_string(i);
        // Labels beyond the list are hidden, so nothing remains of a piece with more properties.
        form.setShown(label, i < listed.size());
        if (i < listed.size()) form.setText(label, listed[i].name + " +" + std::to_string(listed[i].value));
    }
}
