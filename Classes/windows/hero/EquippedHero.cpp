/*
 * Draws a hero's figure, power and worn pieces into a part of a window that load() is given.
 * load() has to come first, because the other methods look up their widgets below the root it
 * sets. The hero is passed at each call and not kept, so the caller decides when to redraw.
 */
#include "windows/hero/EquippedHero.h"

#include "state/EquipItemManager.h"
#include "state/HeroData.h"
#include "tables/HeroTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/Pictures.h"
#include "ui/WidgetItemIconEx.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

static constexpr int kTypes = 6;
static constexpr int kEffectOrder = 20;  // above icons
static const char* const kPiece = "heroequipwidgetname";

void EquippedHero::load(Widget* part, std::function<void(int)> onTap) {
    setRoot(part);
    for (int type = 1; type <= kTypes; ++type) {
        slot(type)->setTag(type);
        ::bindClick(slot(type), [onTap, type] { onTap(type); });
    }
}

Widget* EquippedHero::slot(int type) const {
    // Types count from 1 but the widgets' names from 0: type 1 is Image_heroequip_0, type 6 is
    // Image_heroequip_5.
    return find("Image_heroequip_" + std::to_string(type - 1));
}

void EquippedHero::showFigure(const HeroData* hero) const {
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    // Cleared before the check for a model, so that no hero leaves an empty place and not the
    // former figure.
    find("Panel_heropos")->removeAllChildren();
    showHeroName(*this, "Label_name", hero);
    if (!model) return;
    ::showFigure(find("Panel_heropos"), model, 0.8f, {-5, 10});
    setText("Label_zizhi", model->m_nAptitude);
}

void EquippedHero::show(const HeroData* hero) const {
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    setText("Label_power", hero ? hero->GetIntProperty(HeroProperty::Fighting) : 0);
    if (model) setImage("Image_zhiye_icon", professionIcon(model->m_nProfession));
    for (int type = 1; type <= kTypes; ++type) {
        // Only the icon goes, by its name, since the slot has other children such as the red dot.
        // Without a hero or a piece the slot then stays empty.
        slot(type)->removeChildByName(kPiece);
        const EquipItem* equip = equipment().getEquipById(hero ? hero->GetEquipIdByType(type) : -1);
        if (!equip) continue;
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(equip);
        icon->setName(kPiece);
        icon->setPosition(slot(type)->getMiddle());
        slot(type)->addChild(icon);
    }
}

void EquippedHero::showRedDots(const std::function<bool(int)>& hasDot) const {
    for (int type = 1; type <= kTypes; ++type)
        showInFront(Form(slot(type)).find("Image_tip"), hasDot(type));
}

void EquippedHero::flashPieces(const HeroData* hero, const std::vector<int64_t>& equipIds,
                               std::initializer_list<int> effects) const {
    if (!hero) return;
    for (auto [type, equipId] : hero->GetEquips()) {
        if (std::count(equipIds.begin(), equipIds.end(), equipId) == 0) continue;
        // Cleaned once before the inner loop, so that several effects on one piece play together
        // and do not remove each other.
        cleanEffectOnNode(slot(type));
        for (int effect : effects)
            addEffectToNode(slot(type), effect, true, false, kEffectOrder, 0, true, false, true);
    }
}
