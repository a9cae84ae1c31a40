/*
 * Draws a hero's six cells and the details of a selected spar, and asks for it to be worn or taken
 * off. load() has to come first, since it binds the clicks and keeps the grid and the light that
 * the other methods use; selectHero() then draws the page. A tap on a filled cell or on the grid
 * sets m_sparId and one of m_cell and m_gridIndex, with the other at -1, and panels and buttons
 * follow from these three. The requests leave the cells as they are: they change after the answer,
 * through onWorn() or onTakenOff().
 */
#include "windows/hero/SparWearer.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroData.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "ui/Figures.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/SparLabels.h"

using namespace engine;

namespace {

enum TextId { kNoPlace = 267, kBoxIsFull = 269, kWearsNone = 387 };
constexpr int kCells = 6;
constexpr int kUseless = 2;  // a kind that can only be taken apart
const char* const kInfo = "herospar/iteminfo";
const char* const kRival = "herospar/iteminfo/simple";
const char* const kLeft = "herospar/iteminfo/node/left";
const char* const kRight = "herospar/iteminfo/node/right";

// Cells count from 0 in the code and from 1 in the layout: cell 0 is the widget that ends in "/1".
std::string cellName(int cell) {
    return "herospar/heroinfo/spar/" + std::to_string(cell + 1);
}

// -1 stands for an empty cell as well as for a spar without a model, so callers have to rule it
// out before they take two equal types for a match.
int typeOf(const HeroSparInstanceData* spar) {
    const HeroSparData* model = spar ? spar->getHeroSparModel() : nullptr;
    return model ? model->m_nType : -1;
}

int qualityOf(const HeroSparInstanceData& spar) {
    const HeroSparData* model = spar.getHeroSparModel();
    return model ? model->m_nQuality : 0;
}

}  // namespace

void SparWearer::load(const Form& window, SparGrid& grid, SelectionLight& light) {
    // The widget names below are looked up under this root, so it is set before the first
    // bindClick().
    setRoot(window.widget());
    m_grid = &grid;
    m_light = &light;
    for (int i = 0; i < kCells; ++i)
        bindClick(cellName(i), [this, i] { tapCell(i, true); });
    bindClick("herospar/iteminfo/equip", [this] { wear(); });
    bindClick("herospar/iteminfo/replace", [this] { wear(); });
    bindClick("herospar/iteminfo/down", [this] { takeOff(); });
    bindClick("herospar/heroinfo/autodown", [this] { takeAllOff(); });
    hideInfo();
}

void SparWearer::unload() {
    m_heroId = -1;
    m_openCells = 0;
    unselect();
}

// The hero's positions count from 1, so cell 0 asks for position 1. Without a hero all cells are
// empty.
const HeroSparInstanceData* SparWearer::worn(int cell) const {
    return hero() ? sparOf(hero()->GetHeroSparIdByPos(cell + 1)) : nullptr;
}

// Compares types, not ids, so for a spar that the hero already wears it finds that spar itself or
// an earlier one of its type.
const HeroSparInstanceData* SparWearer::rivalOf(int64_t sparId) const {
    const int type = typeOf(sparOf(sparId));
    for (int i = 0; i < kCells; ++i)
        if (type != -1 && typeOf(worn(i)) == type) return worn(i);
    return nullptr;
}

// The hero

void SparWearer::selectHero(int64_t heroId) {
    // -1 keeps the hero who was shown before.
    if (heroId == -1) return;
    m_heroId = heroId;
    showHero();
    showRedDots();
    showMarks();
    // Comes last, because showHero() may have filled the panel again for a cell that is still
    // selected.
    hideInfo();
}

void SparWearer::showHero() {
    const HeroData* hero = this->hero();
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    // Past this line hero() isn't null, which showCells() relies on when it reads the level.
    if (!model) return;
    showHeroName(*this, "herospar/heroinfo/name", hero);
    replacePicture(*this, "herospar/heroinfo/profession", professionIcon(model->m_nProfession));
    // The figure is added as a child, so the one of the former hero has to go first.
    find("herospar/heroinfo/hero")->removeAllChildren();
    showFigure(find("herospar/heroinfo/hero"), hero);
    setText("herospar/heroinfo/fighting", hero->GetIntProperty(HeroProperty::Fighting));
    const SparTuijianData* advice = TDataManager<SparTuijianData>::m_pMySelf->GetDataByID(model->m_nId);
    setText("herospar/heroinfo/tuijian", advice ? advice->m_strText : "");
    showCells();
    if (m_cell == -1)
        setShown(kInfo, false);
    else
        tapCell(m_cell, false);
}

void SparWearer::showCells() {
    // Counted afresh on each redraw, since the hero or his level may have changed; wear() compares
    // it with the number of spars he has.
    m_openCells = 0;
    // A light in the grid stays, because redrawing the hero doesn't move it. One on a cell goes
    // out here, and showHero() lights it again through tapCell().
    if (m_gridIndex == -1) m_light->hide();
    for (int i = 0; i < kCells; ++i) {
        Widget* cell = find(cellName(i));
        const HeroSparLockData* lock = TDataManager<HeroSparLockData>::m_pMySelf->GetDataByID(i + 1);
        // A cell without a row in the table stays locked. With needed levels of 10, 20 and 40, a
        // hero of level 30 opens the first two of these three.
        const bool isOpen = lock && hero()->GetIntProperty(HeroProperty::Level) >= lock->m_nHeroLevel;
        const Form form(cell);
        form.setShown("herospar/heroinfo/spar/lock/des", !isOpen);
        form.setText("herospar/heroinfo/spar/lock/lv", lock ? lock->m_nHeroLevel : 0);
        cell->setTouchEnabled(isOpen);
        m_openCells += isOpen;
        // worn() is null for an empty cell, and this call then clears the icon that was there.
        showSparIcon(placeIn(form, "herospar/heroinfo/spar/icon"), worn(i));
    }
}

// Red dots and marks

void SparWearer::showRedDots() const {
    for (int i = 0; i < kCells; ++i)
        showInFront(part(cellName(i)).find("herospar/heroinfo/spar/tishi"), hasTip(i));
}

void SparWearer::showMarks() const {
    for (int i = 0; i < m_grid->count(); ++i)
        if (const HeroSparInstanceData* spar = m_grid->sparAt(i)) m_grid->setMark(i, markFor(*spar));
}

// Quality is compared before strength: against a worn spar of quality 3 and strength 500, one of
// quality 4 and strength 400 is marked BetterQuality, and one of quality 3 and strength 600
// Stronger. A spar whose type he doesn't wear gets no mark.
SparGrid::Mark SparWearer::markFor(const HeroSparInstanceData& spar) const {
    for (int i = 0; i < kCells; ++i) {
        const HeroSparInstanceData* present = worn(i);
        if (!present || typeOf(present) != typeOf(&spar)) continue;
        if (qualityOf(*present) < qualityOf(spar)) return SparGrid::Mark::BetterQuality;
        if (spar.GetProperty(HeroProperty::Fighting) > present->GetProperty(HeroProperty::Fighting))
            return SparGrid::Mark::Stronger;
    }
    return SparGrid::Mark::None;
}

// What is selected

void SparWearer::unselect() {
    // Clears the selection but no widget; panels and light need their own calls.
    m_sparId = -1;
    m_cell = m_gridIndex = -1;
}

void SparWearer::hideInfo() const {
    setShown(kInfo, false);
    setShown(kRival, false);
}

// Moves the panel sideways only: x comes from the marker node, while y stays as it is.
void SparWearer::placeInfo(const std::string& panel, const std::string& place) const {
    Widget* widget = find(panel);
    widget->setPosition(find(place)->getPosition().x, widget->getPosition().y);
    widget->setVisible(true);
}

// The grid's selection ends here even if the cell is empty, and an empty cell closes both panels.
void SparWearer::tapCell(int cell, bool showsInfo) {
    m_cell = cell;
    m_gridIndex = -1;
    m_light->hide();
    setShown(kRival, false);
    const HeroSparInstanceData* spar = worn(cell);
    if (!spar) return setShown(kInfo, false);
    m_sparId = spar->m_llSparId;
    placeInfo(kInfo, kRight);
    showSpar();
    m_light->show(find(cellName(cell)));
    setShown("herospar/iteminfo/equiping", true);
    // showSpar() has filled the panel by now, so it can be opened later with the right contents.
    if (!showsInfo) setShown(kInfo, false);
}

void SparWearer::tapGrid(int index) {
    const HeroSparInstanceData* spar = m_grid->sparAt(index);
    if (!spar) return;
    m_gridIndex = index;
    m_cell = -1;
    m_sparId = spar->m_llSparId;
    setShown("herospar/iteminfo/equiping", false);
    // Looked up before the panels are placed, because it decides the side: alone the selected spar
    // stands on the left, beside a rival it moves to the right.
    const HeroSparInstanceData* rival = rivalOf(m_sparId);
    if (rival) {
        showCard(kRival, *rival);
        placeInfo(kRival, kLeft);
    }
    setShown(kRival, rival != nullptr);
    placeInfo(kInfo, rival ? kRight : kLeft);
    // Needs m_cell at -1 already, as showButtons() tells worn spars from those in the grid by it.
    showSpar();
    m_grid->scrollTo(index);
    m_light->show(m_grid->cellAt(index));
    GuideSystem::m_pMySelf->Next();
}

void SparWearer::showSpar() const {
    setShown("herospar/iteminfo/prop/panel", m_sparId != -1);
    setShown("herospar/iteminfo/nospar", m_sparId == -1);
    const HeroSparInstanceData* spar = sparOf(m_sparId);
    if (!spar) {
        find("herospar/iteminfo/item")->removeAllChildren();
        return setText("herospar/iteminfo/name", "");
    }
    // The card goes before the buttons: it hides the description of a spar at its highest level,
    // and showButtons() shows it again for a kind that is of no use to wear.
    showCard(kInfo, *spar);
    showButtons(*spar);
}

// Both panels say the same about their spars.
void SparWearer::showCard(const std::string& names, const HeroSparInstanceData& spar) const {
    const HeroSparData* model = spar.getHeroSparModel();
    if (!model) return;
    const bool canGrow = spar.m_nLevel < spar.m_nMaxLevel;
    showSparIcon(find(names + "/item"), model);
    showSparName(*this, names + "/name", *model);
    setText(names + "/lv", spar.m_nLevel);
    setText(names + "/spardes", model->m_strDescription);
    setText(names + "/tuijian", model->m_strRecommendation);
    // At the highest level there may be no such row; propertyLine() then gives empty texts, and
    // the panel around them is hidden below.
    const HeroSparLevelUpData* next =
        HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(spar.m_nTemplateId, spar.m_nLevel + 1);
    for (int line = 1; line <= 2; ++line) {
        const std::string number = std::to_string(line);
        setText(names + "/prop/" + number, propertyLine(levelOf(spar), size_t(line - 1)));
        setText(names + "/nextprop/" + number, propertyLine(next, size_t(line - 1)));
    }
    setShown(names + "/nextprop/panel", canGrow);
    setShown(names + "/maxlv", !canGrow);
    setShown(names + "/spardes", canGrow);
}

void SparWearer::showButtons(const HeroSparInstanceData& spar) const {
    const HeroSparData* model = spar.getHeroSparModel();
    const bool isUseful = model && model->m_nKind != kUseless;
    const bool isWorn = m_cell != -1;
    // For a worn spar this is true as well, since rivalOf() finds it in its own cell, so the
    // buttons below ask for isWorn too.
    const bool hasRival = rivalOf(spar.m_llSparId) != nullptr;
    showGrowth(spar, isUseful);
    setShown("herospar/iteminfo/down", isUseful && isWorn);
    setShown("herospar/iteminfo/equip", isUseful && !isWorn && !hasRival);
    setShown("herospar/iteminfo/replace", isUseful && !isWorn && hasRival);
    if (!isUseful) setShown("herospar/iteminfo/spardes", true);
}

// What is done with it

bool SparWearer::isBoxFull() const {
    const HeroSparBagSizeDataManager& sizes = *HeroSparBagSizeDataManager::m_pMySelf;
    // The limit grows with the player's level, not the hero's. A box that holds exactly its limit
    // counts as full.
    return m_grid->count() >= sizes.GetBagSizeByLevel(localPlayer().GetPlayerLevel());
}

void SparWearer::wear() const {
    if (!hero()) return;
    // A rival leaves its cell to the new spar. With three open cells and three spars worn, a
    // fourth is refused unless he wears one of its type.
    if (int(hero()->GetSpars().size()) >= m_openCells && !rivalOf(m_sparId))
        return WidgetTip::ShowTip(kNoPlace);
    spars().SetWearSlot(m_gridIndex);  // what he wore comes to its place
    ask(PB_SparOperation::wear_spar, m_sparId);
}

void SparWearer::takeOff() const {
    // A spar that is taken off needs a free place in the grid, so the request isn't sent when
    // there is none.
    if (isBoxFull()) return WidgetTip::ShowTip(kBoxIsFull);
    ask(PB_SparOperation::take_off_spar, m_sparId);
}

void SparWearer::takeAllOff() const {
    if (!hero() || !hero()->IsHaveSpar()) {
        WidgetTip::ShowTip(kWearsNone);
        return hideInfo();
    }
    if (isBoxFull()) return WidgetTip::ShowTip(kBoxIsFull);
    ask(PB_SparOperation::onekey_take_off_spar, -1);
    hideInfo();
}

void SparWearer::onWorn(int position) {
    // The answer counts positions from 1: position 3 selects cell 2. The selection thus follows
    // the spar from the grid to the hero.
    m_cell = position - 1;
    showHero();
}

// Draws nothing, so the caller has to call showHero() once the answers are in.
void SparWearer::onTakenOff() {
    m_cell = -1;
    m_gridIndex = -1;
}

void SparWearer::tapCellAgain() {
    if (m_cell != -1) tapCell(m_cell, true);
}
