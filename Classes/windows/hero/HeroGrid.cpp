/*
 * Fills a scroll list with one button per hero, five to a row, and hands each touch to the
 * window's onSelect. show() chooses the heroes by profession or league line-up, builds the cells
 * anew and ends with showMarks(), which can also be called alone to change only the corner
 * pictures. m_heroes and m_cells are filled in the same order, and an index means the same hero in
 * both. load() has to come first, since it finds the list and takes the wishes.
 */
#include "windows/hero/HeroGrid.h"

#include <algorithm>

#include "engine/Button.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroInLineUp.h"
#include "state/HeroLeagueDataManager.h"
#include "ui/WidgetBagItemIcon.h"
#include "windows/hero/ScrollThumb.h"

using namespace engine;

static constexpr int kColumns = 5;
static constexpr int kProfessions = 6;  // the first stands for all
static constexpr float kCell = 128;
static const char* const kMark = "line-up";

void HeroGrid::load(const Form& window, const std::string& windowName, Wishes wishes) {
    m_window = window;
    m_name = windowName;
    m_wishes = std::move(wishes);
    m_list = window.find<ScrollView>(windowName + "/list");
    // A league line-up brings its own list of heroes, so the profession buttons are left unbound.
    if (m_wishes.leagueLineUp != -1) return;
    std::vector<std::string> buttons;
    for (int i = 0; i < kProfessions; ++i)
        buttons.push_back(windowName + "/bag/filter/" + std::to_string(i));
    m_professions = Tabs(window, buttons);
    m_professions.select(0);
    // The handler is bound after the first selection, so loading doesn't fill the grid by itself.
    m_professions.onSelect([this](int) {
        show();
        if (m_list) m_list->jumpToTop();
    });
}

void HeroGrid::unload() {
    m_heroes.clear();
    m_cells.clear();
    // This also lets go of the callbacks and of whatever they have captured from the window.
    m_wishes = {};
}

std::vector<int64_t> HeroGrid::chooseHeroes() const {
    if (m_wishes.leagueLineUp != -1) return league().GetHerobagDefaultList_League(m_wishes.leagueLineUp);
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    const int profession = m_professions.selected();
    std::vector<int64_t> chosen =
        profession > 0 ? heroes.GetBagHeroByProfession(profession) : heroes.GetFightingSortHero();
    // The lead is left out only where he stands first in the list.
    if (!m_wishes.withLead && !chosen.empty() && chosen.front() == heroes.GetMainHeroID())
        chosen.erase(chosen.begin());
    return chosen;
}

void HeroGrid::show() {
    if (!m_list) return;
    m_heroes = chooseHeroes();
    m_list->removeAllChildren();
    m_cells.clear();
    // Rounded up to whole rows: 11 heroes give (11 + 4) / 5 = 3 rows, 384 high.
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
    // Heights count from the bottom, so the first row lies at the top of the inner size, which
    // must be set before. With three rows, position 7 is column 2 of row 1: x = 2 * 128 + 60 =
    // 316, y = 384 - 128 - 62 = 194.
    cell->setPosition(float(position % kColumns) * kCell + 60,
                      m_list->getInnerSize().height - float(position / kColumns) * kCell - 62);
    // The window may fill the grid anew, or close.
    ::bindClick(cell, [select = m_wishes.onSelect, heroId] { select(heroId); });

    const HeroData* hero = heroInLineUp(heroId, m_wishes.leagueLineUp);
    auto* icon = WidgetBagItemIcon::create(hero, WidgetItemIcon::Medium);
    icon->setPosition(cell->getMiddle());
    cell->addChild(icon);
    m_cells.emplace_back(cell);
    if (m_wishes.dress) m_wishes.dress(cell, heroId);
    m_list->addChild(cell);
}

void HeroGrid::showMarks() {
    for (size_t i = 0; i < m_cells.size(); ++i) {
        Widget* cell = m_cells[i];
        // The list owns the cells, and one that is gone leaves an empty reference behind; its
        // index is still kept for the others.
        if (!cell) continue;
        cell->removeChildByName(kMark);
        const char* picture = m_wishes.markOf(m_heroes[i]);
        Sprite* mark = picture ? Sprite::create(picture) : nullptr;
        if (!mark) continue;
        // A league sign may take up 62% of the cell's width and is never enlarged: in a cell 100
        // wide, a sign of 124 is scaled to 0.5, and one of 50 keeps its size.
        const Size size = cell->getContentSize();
        mark->setAnchorPoint({1, 1});
        mark->setPosition(size.width, size.height);
        // The league's signs are wide, and his level stands in the other corner.
        if (m_wishes.leagueLineUp != -1)
            mark->setScale(std::min(1.0f, 0.62f * size.width / mark->getContentSize().width));
        cell->addChild(mark, 1, kMark);
    }
}

void HeroGrid::tick() {
    if (m_list) showScrollThumb(m_window, m_name + "/bag/scrollbg", m_name + "/bag/scroll", m_name + "/list");
}
