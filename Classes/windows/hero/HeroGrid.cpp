#include "windows/hero/HeroGrid.h"

#include "engine/Button.h"
#include "state/HeroDataManager.h"
#include "ui/WidgetBagItemIcon.h"
#include "windows/hero/ScrollThumb.h"

using namespace engine;

static constexpr int kColumns = 5;
static constexpr int kProfessions = 6;  // the first stands for all
static constexpr float kCell = 128;

void HeroGrid::load(const Form& window, const std::string& windowName, Wishes wishes) {
    m_window = window;
    m_name = windowName;
    m_wishes = std::move(wishes);
    m_list = window.find<ScrollView>(windowName + "/list");
    std::vector<std::string> buttons;
    for (int i = 0; i < kProfessions; ++i)
        buttons.push_back(windowName + "/bag/filter/" + std::to_string(i));
    m_professions = Tabs(window, buttons);
    m_professions.select(0);
    m_professions.onSelect([this](int) {
        show();
        if (m_list) m_list->jumpToTop();
    });
}

void HeroGrid::unload() {
    m_heroes.clear();
    m_marks.clear();
    m_wishes = {};
}

void HeroGrid::show() {
    if (!m_list) return;
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    const int profession = m_professions.selected();
    m_heroes = profession > 0 ? heroes.GetBagHeroByProfession(profession) : heroes.GetFightingSortHero();
    if (!m_wishes.withLead && !m_heroes.empty() && m_heroes.front() == heroes.GetMainHeroID())
        m_heroes.erase(m_heroes.begin());

    m_list->removeAllChildren();
    m_marks.clear();
    const int rows = (int(m_heroes.size()) + kColumns - 1) / kColumns;
    m_list->setInnerSize({0, float(rows) * kCell});
    for (int i = 0; i < int(m_heroes.size()); ++i)
        addCell(i);
    showMarks();
}

void HeroGrid::addCell(int position) {
    const int64_t heroId = m_heroes[size_t(position)];
    auto* cell = Button::create("ql_resource/image/widgeticon/dikuang_hero_90.png");
    cell->setName("hero");
    const Size size = cell->getContentSize();
    cell->setPosition(float(position % kColumns) * kCell + 60,
                      m_list->getInnerSize().height - float(position / kColumns) * kCell - 62);
    // The window may fill the grid anew, or close.
    ::bindClick(cell, [select = m_wishes.onSelect, heroId] { select(heroId); });

    const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(heroId);
    auto* icon = WidgetBagItemIcon::create(hero, WidgetItemIcon::Medium);
    icon->setPosition(cell->getMiddle());
    cell->addChild(icon);
    Sprite* mark = Sprite::create("ql_resource/image/common/shangzhen.png");
    if (mark) {
        mark->setAnchorPoint({1, 1});
        mark->setPosition(size.width, size.height);
        cell->addChild(mark, 1);
    }
    m_marks.emplace_back(mark);
    if (m_wishes.dress) m_wishes.dress(cell, heroId);
    m_list->addChild(cell);
}

void HeroGrid::showMarks() {
    for (size_t i = 0; i < m_marks.size(); ++i)
        if (m_marks[i]) m_marks[i]->setVisible(m_wishes.isMarked(m_heroes[i]));
}

void HeroGrid::tick() {
    if (m_list) showScrollThumb(m_window, m_name + "/bag/scrollbg", m_name + "/bag/scroll", m_name + "/list");
}
