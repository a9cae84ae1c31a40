/*
 * Fills a strip with one cell for each hero of a list, keeps one of them framed and tells the
 * owner which. The ids are read once in init(); CreateHeroBag() picks those of a profession from
 * them and replaces the old cells with new ones. select() only moves the frame, while
 * SetSelectHero() also calls the owner, so a rebuild has to be followed by SetSelectHero() if the
 * owner is to hear of the new selection. The line-up type decides where the ids and hero data come
 * from, who gets a badge and which check lights a red dot.
 */
#include "ui/HeroBagList.h"

#include "engine/Actions.h"
#include "engine/Button.h"
#include "engine/Layout.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroInLineUp.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "ui/AnimationEx.h"
#include "ui/WidgetBagItemIcon.h"

using namespace engine;

namespace {

const char* const kLayout = "ql_resource/ui/HeroBottomList.LayoutJson";
constexpr int kGlow = 3081;
constexpr int kFilters = 6;  // all, and five professions
constexpr float kSlide = 0.1f;
// The frame enters a cell after its red dot; the lower order keeps it beneath the dot all the
// same.
constexpr int kFrameOrder = 9, kTipOrder = 10, kChosenFilterOrder = 10;

bool isLeague(int formationType) {
    return FormationManager::getFormationPBTypeByTag(formationType) != -1;
}

}  // namespace

bool HeroBagList::init(Select onSelect, long long heroId, int formationType) {
    if (!Widget::init()) return false;
    m_onSelect = std::move(onSelect);
    m_formationType = formationType;
    // Read only here: a later change of profession sifts the same ids, so heroes gained meanwhile
    // get no cell. init() runs on the finished object, so a subclass's override answers.
    m_heroes = initHeroList();
    Widget* root = layout::load(kLayout);
    if (!root) return false;
    root->setUserObject(new LayoutOrigin(kLayout));
    addChild(root);
    setRoot(root);
    decorate();
    m_list = find<ListView>("ListView_Hero");
    m_frame = Sprite::create("ql_resource/image/common/dikuang_01_05.png");
    // The number in the widget's name is also the profession handed to CreateHeroBag():
    // Image_type_0 shows all, Image_type_3 those whose m_nProfession is 3.
    for (int i = 0; i < kFilters; ++i) {
        m_filters.push_back(find("Image_type_" + std::to_string(i)));
        ::bindClick(m_filters.back(), [this, i] { OnFilterButtonClick(i); });
    }
    m_filterHome = m_filters[0]->getPosition();
    // This frames the first hero without telling the owner; the next line does that, using the
    // first hero for a heroId of 0 or below. An empty strip leaves m_selected at -1, and the owner
    // hears nothing.
    CreateHeroBag(0);
    SetSelectHero(heroId > 0 ? heroId : m_selected);
    return true;
}

void HeroBagList::decorate() {
    CreateEffectBodyEx(kGlow, find("Image_BottomBg"), 1000);
}

std::vector<int64_t> HeroBagList::initHeroList() const {
    if (isLeague(m_formationType)) return formations().GetFormationList(m_formationType);
    return heroes().GetHerobagDefaultList();
}

std::vector<int64_t> HeroBagList_HigherThanBlue::initHeroList() const {
    return heroes().GetHerobagDefaultList_HigherThanBlue();
}

// The cells

void HeroBagList::CreateHeroBag(int profession) {
    // OnFilterButtonClick() needs it later: the filter in use is the one that stays in place when
    // the others spread.
    m_filter = profession;
    m_cells.clear();
    m_selected = -1;
    // The frame leaves its cell before the cells go. The Ref keeps it alive until select() gives
    // it a new parent.
    if (m_frame) m_frame->removeFromParent();
    m_list->removeAllItems();
    for (int64_t heroId : m_heroes) {
        // Ids without hero data or without a model are passed over, so m_cells can be shorter than
        // m_heroes even for profession 0.
        const HeroData* hero = heroInLineUp(heroId, m_formationType);
        const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
        if (model && (profession == 0 || model->m_nProfession == profession)) addCell(heroId);
    }
    if (!m_cells.empty()) select(m_cells.front());
    // Each rebuild comes back to the equipment dots, so a window about spars has to call
    // UpdateTipByHeroSpar() after it.
    UpdateTipByEquip();
}

void HeroBagList::addCell(int64_t heroId) {
    auto* place = Button::create("ql_resource/image/widgeticon/dikuang_hero_90.png");
    Size size = place->getContentSize();
    place->setName("hero");
    Vec2 middle = place->getMiddle();
    ::bindClick(place, [this, heroId] { SetSelectHero(heroId); });

    auto* icon = make<WidgetBagItemIcon>(WidgetBagItemIcon::Medium);
    icon->setStarsWide();
    icon->setItemContent(heroInLineUp(heroId, m_formationType));
    icon->setPosition(middle);
    place->addChild(icon);

    Cell cell{heroId, place, icon, nullptr};
    if (formations().IsOnFormation(heroId, m_formationType)) {
        if (Sprite* badge = Sprite::create("ql_resource/image/common/shangzhen.png")) {
            badge->setAnchorPoint({1, 1});
            badge->setPosition(size.width, size.height);
            place->addChild(badge);
        }
        if (Sprite* tip = Sprite::createWithFrame("tishi.png")) {
            tip->setPosition(middle + Vec2(48, 48));
            place->addChild(tip, kTipOrder, "Image_tip");
            cell.tip = tip;
        }
    }
    m_list->pushBackItem(place);
    m_cells.push_back(cell);
}

void HeroBagList::select(const Cell& cell) {
    m_selected = cell.heroId;
    if (!m_frame) return;
    m_frame->removeFromParent();
    m_frame->setPosition(cell.place->getMiddle());
    cell.place->addChild(m_frame, kFrameOrder);
}

void HeroBagList::SetSelectHero(long long heroId) {
    for (const Cell& cell : m_cells) {
        if (cell.heroId != heroId) continue;
        select(cell);
        // The owner may rebuild the strip from here, which empties m_cells. So the loop ends at
        // once and cell isn't touched again.
        m_onSelect(heroId);
        return;
    }
}

// Refills the icons in place with newly fetched hero data. Cells, badges, dots and the selection
// stay, so a changed line-up takes CreateHeroBag() to show.
void HeroBagList::UpdateHeroProperty() {
    for (const Cell& cell : m_cells)
        cell.icon->setItemContent(heroInLineUp(cell.heroId, m_formationType));
}

// Red dots

void HeroBagList::showTips(const std::function<bool(int64_t)>& hasTip) {
    // hasTip isn't even asked about a hero without a dot.
    for (const Cell& cell : m_cells)
        if (cell.tip) cell.tip->setVisible(hasTip(cell.heroId));
}

void HeroBagList::UpdateTipByEquip() {
    showTips([this](int64_t heroId) {
        if (!isLeague(m_formationType)) return equipment().isHeroEquipNeedDoSomeThing(heroId);
        return league().isHeroEquipNeedDoSomeThing_HeroLeague(heroId, m_formationType);
    });
}

void HeroBagList::UpdateTipByHeroSpar() {
    showTips([this](int64_t heroId) {
        const HeroSparDataManager& spars = *HeroSparDataManager::m_pMySelf;
        return isLeague(m_formationType) ? spars.IsHaveTip_League(heroId, m_formationType)
                                         : spars.IsHaveTip(heroId);
    });
}

void HeroBagList::UpdateTipByUnion() {
    showTips([](int64_t) { return false; });
}

// The professions lie on top of each other, the chosen one in front, until a touch spreads them to the left.

void HeroBagList::OnFilterButtonClick(int profession) {
    // One touch opens the row, the next one picks and closes it. On opening, profession serves for
    // the width alone.
    m_filtersOpen = !m_filtersOpen;
    Widget* chosen = m_filters[size_t(profession)];
    float shift = 0;
    for (int i = 0; i < kFilters; ++i) {
        Widget* filter = m_filters[size_t(i)];
        // With m_filter 2 and a width of 60, filters 0, 1, 3, 4 and 5 go 60, 120, 180, 240 and 300
        // to the left. The shift grows only for those that move, so 2 leaves no gap.
        bool spreads = m_filtersOpen && i != m_filter;
        if (spreads) shift += chosen->getContentSize().width;
        // A quick second touch can cut a slide short. The targets count from m_filterHome and not
        // from the present position, so no offset remains.
        filter->stopAllActions();
        filter->runAction(moveTo(kSlide, m_filterHome - Vec2(spreads ? shift : 0, 0)));
        if (!m_filtersOpen) filter->setLocalZ(filter == chosen ? kChosenFilterOrder : 0);
    }
    if (m_filtersOpen) return;
    CreateHeroBag(profession);
    SetSelectHero(m_selected);
}
