/*
 * Fills a scroll view with icons of equipment, marks the pieces that would improve a hero, and
 * shows a panel about one piece. load() must come first, since it keeps the window, the callback
 * and the measures that the other methods use. show() builds the icons anew from a list of ids,
 * and showBetterOnes() then marks those same icons, so it has to be called again after each
 * show().
 */
#include "windows/hero/EquipBag.h"

#include "engine/ScrollView.h"
#include "state/EquipItemManager.h"
#include "state/HeroData.h"
#include "state/Texts.h"
#include "tables/EquipTables.h"
#include "windows/hero/EquipLabels.h"

using namespace engine;

static constexpr int kColumns = 4;
static constexpr int kTimes = 157;
static const char* const kBag = "ScrollView_herobag";
static const char* const kBetter = "equip_bag_up_tag";

void EquipBag::load(const Form& window, std::function<void(int64_t, Widget*)> onTap,
                    std::function<void()> onTapBeside) {
    m_window = window;
    m_detail = window.part("Image_equip_show");
    m_onTap = std::move(onTap);
    // The two nodes only lend their positions: the panel about a piece stands at one or the other.
    m_besideBag = window.find("Panel_dress_left_node")->getPosition();
    m_besideHero = window.find("Panel_dress_right_node")->getPosition();
    auto* bag = window.find<ScrollView>(kBag);
    // Taken before show() changes it. This is the size of an empty bag and the least height of a
    // full one.
    m_size = bag->getInnerSize();
    bag->setTouchHandler([onTapBeside](Widget*, TouchPhase phase) {
        if (phase == TouchPhase::Ended) onTapBeside();
    });
}

void EquipBag::unload() {
    m_equipIds.clear();
    m_icons.clear();
    m_onTap = nullptr;
}

void EquipBag::show(std::vector<int64_t> equipIds) {
    m_equipIds = std::move(equipIds);
    // The pointers go before the scroll view removes the icons behind them.
    m_icons.clear();
    m_window.setShownIfThere("Label_No_Equip", m_equipIds.empty());
    auto* bag = m_window.find<ScrollView>(kBag);
    bag->stopScrolling();
    bag->removeAllChildren();

    // m_icons grows in step with m_equipIds, so one index serves both. showBetterOnes() relies on
    // that.
    for (int64_t equipId : m_equipIds) {
        auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::Numbers,
                                              WidgetItemIconEx::OpensTip);
        icon->setItemContent(equipment().getEquipById(equipId));
        icon->setName("piece");
        icon->setTag(int(m_icons.size()));
        // Each icon holds its own copy of the callback, so unload() does not take it away from
        // icons that still exist.
        bindClick(icon, [onTap = m_onTap, equipId, icon] { onTap(equipId, icon); });
        m_icons.push_back(icon);
    }
    if (m_icons.empty()) return bag->setInnerSize(m_size);

    const Size icon = m_icons.front()->getContentSize();
    // The width left over is shared by five gaps, one on each side of every column: 500 wide with
    // icons of 110 gives (500 - 440) / 5 = 12.
    const float gap = (m_size.width - kColumns * icon.width) / (kColumns + 1);
    // Rounded up, so 9 pieces take 3 rows.
    const int rows = (int(m_icons.size()) + kColumns - 1) / kColumns;
    // Never lower than the layout had it, so that a few pieces still start at the top edge.
    const float height = std::max(m_size.height, float(rows + 1) * gap + float(rows) * icon.height);
    bag->setInnerSize({m_size.width, height});
    for (int i = 0; i < int(m_icons.size()); ++i) {
        // Positions are centers, and y counts from the bottom. With a gap of 12 and icons of 110,
        // the first one stands at x = 122 - 55 = 67 and 67 below the top.
        m_icons[size_t(i)]->setPosition(
            (gap + icon.width) * float(i % kColumns + 1) - icon.width / 2,
            height - float(i / kColumns + 1) * (gap + icon.height) + icon.height / 2);
        bag->addChild(m_icons[size_t(i)]);
    }
    bag->jumpToTop();
}

void EquipBag::showBetterOnes(const HeroData* hero, const std::function<bool(int64_t)>& isHigher,
                              const std::function<bool(int64_t)>& isStronger) const {
    const Vec2 kFromMiddle{37, 13};
    for (size_t i = 0; i < m_icons.size(); ++i) {
        // Takes off the mark of an earlier call, also when no hero is given, so calling with null
        // clears all marks.
        m_icons[i]->removeChildByName(kBetter);
        const EquipItem* equip = equipment().getEquipById(m_equipIds[i]);
        if (!hero || !equip || !equip->m_pTemplate) continue;
        const bool isWorn = hero->GetEquipIdByType(equip->m_pTemplate->m_nType) != -1;
        const char* picture = nullptr;
        // One mark at most, and isHigher goes first. It counts only if the hero wears something of
        // that type: for an empty place, -1, only isStronger is asked.
        if (isWorn && isHigher(m_equipIds[i]))
            picture = "ql_resource/image/common/tisheng_zizhi.png";
        else if (isStronger(m_equipIds[i]))
            picture = "ql_resource/image/common/tisheng_zhanli.png";
        if (!picture) continue;
        auto* mark = ImageView::create(picture);
        mark->setPosition(m_icons[i]->getMiddle() + kFromMiddle);
        m_icons[i]->addChild(mark, 10, kBetter);
    }
}

// The panel about a piece

void EquipBag::closeDetail() const {
    // The panel is missing until load() has run, and closing is allowed before that.
    if (m_detail.widget()) m_detail.widget()->setVisible(false);
}

void EquipBag::showDetail(const EquipItem* equip, bool isWorn) const {
    // A piece that is gone or has no template closes the panel rather than leaving the one before
    // on show.
    if (!equip || !equip->m_pTemplate) return closeDetail();
    m_detail.widget()->setVisible(true);
    // A worn piece is shown at the right node and one from the bag at the left, and the buttons
    // below change along with it.
    m_detail.widget()->setPosition(isWorn ? m_besideHero : m_besideBag);
    showEquipIcon(m_detail.find("Image_equip_select_iconbg"), equip, WidgetItemIconEx::Large);
    m_detail.setShown("Button_dress", !isWorn);
    m_detail.setShown("Button_undress", isWorn);
    showEquipName(m_detail, "Label_dress_equip_name", *equip);
    m_detail.setImage("Image_select_equip_type_icon", equipTypeIcon(equip->m_pTemplate->m_nType));
    m_detail.setText("Label_equip_show_zhi_value", equip->m_pTemplate->m_nAptitude);
    m_detail.setText("Label_equip_show_lv_value",
                     std::to_string(equip->m_nLevel) + "/" + std::to_string(equip->m_nLevelLimit));
    m_detail.setText("Label_equip_show_forge_lv", std::to_string(equip->m_nForgeLevel) + langText(kTimes));
    showPropertyLines(m_detail, "Label_equip_show_prop_", equip->m_mapProps);
}
