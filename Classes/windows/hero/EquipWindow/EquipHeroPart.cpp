#include "windows/hero/EquipWindow/EquipHeroPart.h"

#include "state/EquipItemManager.h"
#include "state/HeroDataManager.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "windows/hero/EquipWindow/EquipWindow.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

static constexpr int kSlots = 6;
static const char* const kPiece = "heroequipwidgetname";

Widget* EquipHeroPart::slot(int type) const {
    return find("Image_heroequip_" + std::to_string(type - 1));
}

void EquipHeroPart::onLoad() {
    for (int type = 1; type <= kSlots; ++type) {
        slot(type)->setTag(type);
        ::bindClick(slot(type), [this, type] { m_window.selectSlot(type); });
    }
    bindClick("Button_auto_dress", [this] { m_window.dressPage().wearAll(); });
    bindClick("Button_auto_undress", [this] { m_window.dressPage().takeAllOff(); });
    bindClick("Button_auto_qianghua", [this] { m_window.raisePage().raiseAll(); });
}

void EquipHeroPart::showFigure() {
    const HeroData* hero = m_window.hero();
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    find("Panel_heropos")->removeAllChildren();
    showHeroName(*this, "Label_name", hero);
    if (!model) return;
    ::showFigure(find("Panel_heropos"), model, 0.8f, {-5, 10});
    setText("Label_zizhi", model->m_nAptitude);
}

void EquipHeroPart::show() {
    const HeroData* hero = m_window.hero();
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    setText("Label_power", hero ? hero->GetIntProperty(HeroProperty::Fighting) : 0);
    if (model) setImage("Image_zhiye_icon", professionIcon(model->m_nProfession));
    for (int type = 1; type <= kSlots; ++type) {
        slot(type)->removeChildByName(kPiece);
        const int64_t equipId = hero ? hero->GetEquipIdByType(type) : -1;
        const EquipItem* equip = EquipItemManager::m_pMySelf->getEquipById(equipId);
        if (!equip) continue;
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(equip);
        icon->setName(kPiece);
        icon->setPosition(slot(type)->getMiddle());
        slot(type)->addChild(icon);
    }
    showButtons();
    showRedDots();
}

void EquipHeroPart::showButtons() const {
    const EquipTab tab = m_window.tab();
    if (tab == EquipTab::None) return;
    const HeroData* hero = tab == EquipTab::Dress ? m_window.hero() : nullptr;
    const bool isDressed = hero && int(hero->GetEquips().size()) == kSlots;
    setShown("Button_auto_dress", hero && !isDressed);
    setShown("Button_auto_undress", isDressed);
    setShown("Button_auto_qianghua", tab == EquipTab::Raise);
}

void EquipHeroPart::showRedDots() const {
    for (int type = 1; type <= kSlots; ++type)
        Form(slot(type))
            .setShown("Image_tip", m_window.hero() && EquipItemManager::m_pMySelf->isHeroEquipNeedDoSomeThing(
                                                          m_window.heroId(), int(m_window.tab()), type));
}

void EquipHeroPart::flashPieces(const std::vector<int64_t>& equipIds,
                                std::initializer_list<int> effects) const {
    const HeroData* hero = m_window.hero();
    if (!hero) return;
    for (auto [type, equipId] : hero->GetEquips()) {
        if (std::count(equipIds.begin(), equipIds.end(), equipId) == 0) continue;
        cleanEffectOnNode(slot(type));
        for (int effect : effects)
            flash(slot(type), effect, true);
    }
}
