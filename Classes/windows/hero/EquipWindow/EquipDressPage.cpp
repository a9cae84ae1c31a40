#include "windows/hero/EquipWindow/EquipDressPage.h"

#include "PBGameMessage_1.pb.h"
#include "engine/ScrollView.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "tables/EquipTables.h"
#include "ui/GuideSystem.h"
#include "windows/hero/EquipWindow/EquipWindow.h"

using namespace engine;

namespace {

constexpr int kColumns = 4;
constexpr int kTimes = 157;
const char* const kBag = "ScrollView_herobag";
const char* const kBetter = "equip_bag_up_tag";

void ask(CS21601::EquipOperation operation, int64_t heroId, int64_t equipId = -1) {
    CS21601 request;
    request.set_heroid(heroId);
    if (equipId != -1) request.set_equipmentid(equipId);
    request.set_operation(operation);
    send(request);
}

}  // namespace

void EquipDressPage::onLoad() {
    m_detail = m_window.part("Image_equip_show");
    m_besideBag = m_window.find("Panel_dress_left_node")->getPosition();
    m_besideHero = m_window.find("Panel_dress_right_node")->getPosition();
    auto* bag = find<ScrollView>(kBag);
    m_bagSize = bag->getInnerSize();
    bag->setTouchHandler([this](Widget*, TouchPhase phase) {
        if (phase == TouchPhase::Ended) closeDetail();
    });
    m_window.bindClick("Panel_equip", [this] { closeDetail(); });
    m_detail.bindClick("Button_dress", [this] { ask(CS21601::WEAR, m_window.heroId(), m_window.equipId()); });
    m_detail.bindClick("Button_undress",
                       [this] { ask(CS21601::TAKE_OFF, m_window.heroId(), m_window.equipId()); });
    m_detail.bindClick("Button_EquipLink", [this] {
        constexpr int kAnyAmount = 99123456;
        if (const EquipItem* equip = m_window.equip())
            m_window.showSources(GoodsType::Equip, equip->m_nTemplateId, kAnyAmount);
    });
}

void EquipDressPage::onClose() {
    m_bag.clear();
    m_icons.clear();
}

void EquipDressPage::wearAll() const {
    ask(CS21601::ONE_KEY_WEAR, m_window.heroId());
}

void EquipDressPage::takeAllOff() const {
    ask(CS21601::ONE_KEY_TAKE_OFF, m_window.heroId());
}

void EquipDressPage::onHeroSelected() {
    showBetterOnes();
    closeDetail();
    m_window.removeFrame();
}

void EquipDressPage::onPieceSelected() {
    showDetail();
}

// The bag

void EquipDressPage::show() {
    closeDetail();
    m_window.clearEffects();
    EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    equipment.setShowData(0);
    m_bag = equipment.getShowData();
    m_icons.clear();
    setShown("Label_No_Equip", m_bag.empty());
    auto* bag = find<ScrollView>(kBag);
    bag->stopScrolling();
    bag->removeAllChildren();

    for (int64_t equipId : m_bag) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(equipment.getEquipById(equipId));
        icon->setName("piece");
        icon->setTag(int(m_icons.size()));
        icon->setTouchEnabled(true);
        icon->setClickCallBack([this, equipId, icon] {
            m_window.selectPiece(equipId, icon);
            GuideSystem::m_pMySelf->Next();
        });
        m_icons.push_back(icon);
    }
    if (m_icons.empty()) return bag->setInnerSize(m_bagSize);

    const Size icon = m_icons.front()->getContentSize();
    const float gap = (m_bagSize.width - kColumns * icon.width) / (kColumns + 1);
    const int rows = (int(m_icons.size()) + kColumns - 1) / kColumns;
    const float height = std::max(m_bagSize.height, float(rows + 1) * gap + float(rows) * icon.height);
    bag->setInnerSize({m_bagSize.width, height});
    for (int i = 0; i < int(m_icons.size()); ++i) {
        m_icons[size_t(i)]->setPosition(
            (gap + icon.width) * float(i % kColumns + 1) - icon.width / 2,
            height - float(i / kColumns + 1) * (gap + icon.height) + icon.height / 2);
        bag->addChild(m_icons[size_t(i)]);
    }
    bag->jumpToTop();
    showBetterOnes();
}

void EquipDressPage::showBetterOnes() const {
    const Vec2 kFromMiddle{37, 13};
    const EquipItemManager& equipment = *EquipItemManager::m_pMySelf;
    const int64_t heroId = m_window.heroId();
    const HeroData* hero = m_window.hero();
    for (size_t i = 0; i < m_icons.size(); ++i) {
        m_icons[i]->removeChildByName(kBetter);
        const EquipItem* equip = equipment.getEquipById(m_bag[i]);
        if (!hero || !equip || !equip->m_pTemplate) continue;
        const bool isWorn = hero->GetEquipIdByType(equip->m_pTemplate->m_nType) != -1;
        const char* picture = nullptr;
        if (isWorn && equipment.isHightAptitude(heroId, m_bag[i]))
            picture = "ql_resource/image/common/tisheng_zizhi.png";
        else if (equipment.isHightFighting(heroId, m_bag[i]))
            picture = "ql_resource/image/common/tisheng_zhanli.png";
        if (!picture) continue;
        auto* mark = ImageView::create(picture);
        mark->setPosition(m_icons[i]->getMiddle() + kFromMiddle);
        m_icons[i]->addChild(mark, 10, kBetter);
    }
}

// The panel about a piece

void EquipDressPage::closeDetail() const {
    if (m_detail.widget()) m_detail.widget()->setVisible(false);
}

void EquipDressPage::showDetail() const {
    const EquipItem* equip = m_window.equip();
    if (!equip || !equip->m_pTemplate) return closeDetail();
    m_detail.widget()->setVisible(true);
    m_detail.widget()->setPosition(equip->IsFree() ? m_besideBag : m_besideHero);
    showEquipIcon(m_detail.find("Image_equip_select_iconbg"), equip, WidgetItemIconEx::Large);
    m_detail.setShown("Button_dress", equip->IsFree());
    m_detail.setShown("Button_undress", !equip->IsFree());
    showEquipName(m_detail, "Label_dress_equip_name", *equip);
    m_detail.setImage("Image_select_equip_type_icon", equipTypeIcon(equip->m_pTemplate->m_nType));
    m_detail.setText("Label_equip_show_zhi_value", equip->m_pTemplate->m_nAptitude);
    m_detail.setText("Label_equip_show_lv_value",
                     std::to_string(equip->m_nLevel) + "/" + std::to_string(equip->m_nLevelLimit));
    m_detail.setText("Label_equip_show_forge_lv", std::to_string(equip->m_nForgeLevel) + langText(kTimes));
    showPropertyLines(m_detail, "Label_equip_show_prop_", equip->m_mapProps);
}
