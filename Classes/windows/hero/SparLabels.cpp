/*
 * Turns spars and rows of their level table into text and widgets for other windows. Both icon
 * functions go through one template and differ in the type of spar and in whether numbers are
 * drawn, so a change to size, place or tip belongs there.
 */
#include "windows/hero/SparLabels.h"

#include "state/HeroSparDataManager.h"
#include "tables/HeroStepTables.h"
#include "ui/Texts.h"
#include "ui/WidgetItemIconEx.h"

const HeroSparLevelUpData* levelOf(const HeroSparInstanceData& spar) {
    return HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(spar.m_nTemplateId, spar.m_nLevel);
}

std::string propertyLine(const HeroSparLevelUpData* level, size_t position) {
    // The position must lie within both lists: with three properties and two values, position 2
    // gives an empty text instead of a read past the end.
    if (!level || position >= level->m_vecProperty.size() || position >= level->m_vecValue.size()) return "";
    return getPropertyName(level->m_vecProperty[position]) + " +" +
           std::to_string(level->m_vecValue[position]);
}

void showSparName(const Form& window, const std::string& label, const HeroSparData& spar) {
    window.setFittingText(label, spar.m_strName);
    window.setTextColor(label, qualityColor(spar.m_nQuality));
}

template <class Spar>
static WidgetItemIconEx* showIcon(engine::Widget* place, const Spar* spar, int style) {
    // Cleared before the null check, so that null also removes an older icon.
    place->removeAllChildren();
    if (!spar) return nullptr;
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, style, WidgetItemIconEx::OpensTip);
    icon->setItemContent(spar);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
    return icon;
}

WidgetItemIconEx* showSparIcon(engine::Widget* place, const HeroSparInstanceData* spar) {
    return showIcon(place, spar, WidgetItemIconEx::Numbers);
}

WidgetItemIconEx* showSparIcon(engine::Widget* place, const HeroSparData* spar) {
    return showIcon(place, spar, WidgetItemIconEx::NoNumbers);
}
