/*
 * Lays the heroes out as a row of buttons, filtered by profession, and keeps them in m_cells in
 * the order shown. A single frame image moves from button to button to mark the selected hero,
 * while the selection itself is kept by the window, which is told of each change. Each listing
 * rebuilds all buttons, so pointers in m_cells hold until the next list() or onClose().
 */
#include "windows/hero/HeroWindow/HeroBag.h"

#include "engine/Actions.h"
#include "engine/Button.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/RedDots.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetBagItemIcon.h"
#include "windows/hero/HeroWindow/HeroWindow.h"

using namespace engine;

namespace {

constexpr int kGlow = 3081;
constexpr int kFilters = 6;  // all, and five professions
constexpr float kSlide = 0.1f;
// Hero i stands at 64 + 120 * i. Three heroes stand at 64, 184 and 304, and the row becomes 3 *
// 120 + 4 = 364 wide.
constexpr float kStep = 120, kMargin = 4, kFirst = 64, kHeight = 63;
constexpr int kIconTag = 10004;
const char* const kDot = "10005";
// Within a button the frame lies over icon and badge but below the red dot. The chosen filter's 10
// is above the others, which reach 6 at most.
enum Order { kIcon = 1, kBadge = 2, kFrame = 9, kDotOrder = 10, kChosenFilter = 10, kGlowOrder = 1000 };

bool isInLineUp(int64_t heroId) {
    return formations().IsOnFormation(heroId, FormationType::Main);
}

}  // namespace

void HeroBag::onLoad() {
    m_list = find<ScrollView>("herobag/bag/list");
    // The reference held here keeps the frame alive while it hangs on no button.
    m_frame = ImageView::create("ql_resource/image/common/dikuang_01_05.png");
    CreateEffectBodyEx(kGlow, find("herobag/bag/bg"), kGlowOrder);
    m_filters.clear();
    for (int i = 0; i < kFilters; ++i) {
        m_filters.push_back(find("herobag/bag/filter/" + std::to_string(i)));
        m_filters.back()->setTag(i);
        ::bindClick(m_filters.back(), [this, i] { tapFilter(i); });
    }
    // All filters fold back to where the first one lies in the layout.
    m_filterHome = m_filters[0]->getPosition();
}

void HeroBag::onClose() {
    if (m_frame) m_frame->removeFromParent();
    m_frame = nullptr;
    m_cells.clear();
    m_profession = 0;
    m_filtersSpread = false;
}

// The heroes

void HeroBag::fill() {
    chooseFilter(0);
    list(0);
    if (!m_cells.empty()) select(m_cells.front().heroId);
}

void HeroBag::list(int profession) {
    // The frame sits inside one of the buttons, so it is taken out before they are removed. It
    // stays without a parent until frame() finds its hero.
    m_frame->removeFromParent();
    m_list->removeAllChildren();
    m_cells.clear();
    for (int64_t heroId : heroes().GetHerobagDefaultList(FormationType::Main)) {
        const HeroItemData* model = heroes().GetDataByUId(heroId)->getHeroModel();
        // Profession 0 lets everybody in, even a hero without a model; the others need the model
        // to compare.
        if (profession == 0 || (model && model->m_nProfession == profession)) add(heroId);
    }
    m_list->setInnerSize({kStep * float(m_cells.size()) + kMargin, 0});
}

void HeroBag::add(int64_t heroId) {
    // The index must equal the place that push_back() gives the hero below, since tap() looks him
    // up by it.
    const int index = int(m_cells.size());
    auto* button = Button::create("ql_resource/image/widgeticon/dikuang_hero_90.png");
    button->setName("hero");
    button->setTag(index);
    button->setPosition(kStep * float(index) + kFirst, kHeight);
    const Size size = button->getContentSize();

    auto* icon = WidgetBagItemIcon::create(heroes().GetDataByUId(heroId), WidgetItemIcon::Medium);
    icon->setPosition(button->getMiddle());
    button->addChild(icon, kIcon, kIconTag);

    auto* badge = ImageView::create("ql_resource/image/common/shangzhen.png");
    badge->setAnchorPoint({1, 1});
    badge->setPosition(button->getMiddle() + icon->getMiddle());
    badge->setVisible(isInLineUp(heroId));
    button->addChild(badge, kBadge);

    auto* dot = ImageView::create("tishi.png", TextureSource::Frame);
    dot->setPosition(size.width - 10, size.height - 10);
    // The dot exists on each button, visible or not, so that showRedDots() can find it by name and
    // just switch it.
    dot->setVisible(isInLineUp(heroId) && canGrow(heroId));
    button->addChild(dot, kDotOrder, kDot);

    ::bindClick(button, [this, index] { tap(index); });
    m_list->addChild(button);
    m_cells.push_back({heroId, button});
}

void HeroBag::tap(int index) {
    // Callers may pass an index that the current list doesn't have, for instance 0 when it is
    // empty.
    if (index < 0 || index >= int(m_cells.size())) return;
    const int64_t heroId = m_cells[size_t(index)].heroId;
    frame(heroId);
    m_window.onHeroTapped(heroId);
}

// For choices made by the bag itself. A tap goes to onHeroTapped() instead, so the window can tell
// the two apart.
void HeroBag::select(int64_t heroId) {
    frame(heroId);
    m_window.showHero(heroId);
}

void HeroBag::frame(int64_t heroId) {
    for (const Cell& cell : m_cells) {
        // If the hero isn't listed, the frame stays where it was.
        if (cell.heroId != heroId) continue;
        m_frame->removeFromParent();
        m_frame->setPosition(cell.button->getMiddle());
        cell.button->addChild(m_frame, kFrame);
    }
}

void HeroBag::showHero(int64_t heroId) const {
    for (const Cell& cell : m_cells)
        if (cell.heroId == heroId)
            static_cast<WidgetBagItemIcon*>(cell.button->getChildByTag(kIconTag))
                ->setItemContent(heroes().GetDataByUId(heroId));
}

void HeroBag::showFirstHeroes() const {
    constexpr size_t kLineUp = 5;
    for (size_t i = 0; i < std::min(m_cells.size(), kLineUp); ++i)
        showHero(m_cells[i].heroId);
}

void HeroBag::scrollToFirst() const {
    m_list->jumpToLeft();
}

// Coming back

HeroBag::Place HeroBag::place() const {
    return {m_profession, m_window.heroId(), m_list->getInnerPosition().x};
}

void HeroBag::restore(const Place& place) {
    chooseFilter(place.profession);
    list(place.profession);
    const bool isThere = std::any_of(m_cells.begin(), m_cells.end(),
                                     [&](const Cell& cell) { return cell.heroId == place.heroId; });
    // He stays selected over a profession that has nobody.
    select(isThere || m_cells.empty() ? place.heroId : m_cells.front().heroId);
    // The scroll position comes last, after list() has set the width of the row. Only x is taken
    // from the place.
    m_list->setInnerPosition({place.scroll, m_list->getInnerPosition().y});
}

// Red dots

void HeroBag::showRedDots() const {
    for (const Cell& cell : m_cells)
        cell.button->getChildByName(kDot)->setVisible(isInLineUp(cell.heroId) && canGrow(cell.heroId));
}

// The professions lie on top of each other, the chosen one in front. A touch spreads them to the left, the
// next one chooses.

void HeroBag::tapFilter(int profession) {
    // While the filters are folded, a tap opens them whichever one it hits.
    if (!m_filtersSpread) return spreadFilters();
    list(profession);
    if (!m_cells.empty()) select(m_cells.front().heroId);
    m_window.showRedDots();
    chooseFilter(profession);
}

void HeroBag::spreadFilters() {
    m_filtersSpread = true;
    float shift = 0;
    for (int i = 0; i < kFilters; ++i) {
        if (i == m_profession) continue;
        // The shift grows by each width: filters of 50 end up 50, 100, 150, 200 and 250 to the
        // left, with the current one staying at home.
        shift += m_filters[size_t(i)]->getContentSize().width;
        m_filters[size_t(i)]->runAction(moveTo(kSlide, m_filterHome - Vec2(shift, 0)));
    }
}

void HeroBag::chooseFilter(int profession) {
    for (int i = 0; i < kFilters; ++i) {
        Widget* filter = m_filters[size_t(i)];
        // A slide that is still running would otherwise pull against the new one.
        filter->stopAllActions();
        filter->runAction(moveTo(kSlide, m_filterHome));
        // m_profession is still the former choice here, which goes to the back. Changing from 0 to
        // 3 gives filter 3 order 10, filter 0 order 0 and filters 1, 2, 4, 5 the orders 2, 3, 5,
        // 6.
        filter->setLocalZ(i == profession ? kChosenFilter : i == m_profession ? 0 : i + 1);
    }
    m_profession = profession;
    m_filtersSpread = false;
}
