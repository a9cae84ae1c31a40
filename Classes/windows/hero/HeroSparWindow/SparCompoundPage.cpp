/*
 * Gathers six spars of one colour out of the shared grid and sends the request to melt them. The
 * chosen ids stand in the order of the six places, and the colour of the first one rules the rest.
 * Taps, drops and the automatic choice change that list and then redraw both the marks in the grid
 * and the places with the price. The grid is handed over on loading, so that has to come first.
 * Sending the request leaves the choice as it is.
 */
#include "windows/hero/HeroSparWindow/SparCompoundPage.h"

#include "messages/Spars.pb.h"
#include "state/Goods.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/ItemTables.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetItemIconEx.h"
#include "ui/WidgetTip.h"
#include "windows/hero/SparLabels.h"

using namespace engine;

namespace {

constexpr size_t kNeeded = 6;
constexpr int kBest = 5;  // the best colour that melts
enum TextId { kNotEnoughGold = 120, kNotEnough = 463 };

const HeroSparInstanceData* sparOf(int64_t sparId) {
    return spars().GetSparByUId(sparId);
}

// Answers -1 when the spar or its model can't be found, the same value that quality() has for an
// empty choice.
int qualityOf(int64_t sparId) {
    const HeroSparInstanceData* spar = sparOf(sparId);
    const HeroSparData* model = spar ? spar->getHeroSparModel() : nullptr;
    return model ? model->m_nQuality : -1;
}

// What has been spent on it since it was new.
int investedIn(int64_t sparId) {
    const HeroSparInstanceData* spar = sparOf(sparId);
    if (!spar) return 0;
    const HeroSparLevelUpData* now = levelOf(*spar);
    const HeroSparLevelUpData* first =
        HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(spar->m_nTemplateId, 1);
    // The difference of two table values: with 100 at level 1 and 340 now, 240 has been spent. A
    // spar still at level 1 gives 0, as does one whose level has no entry.
    return now && first ? now->m_nEnergy - first->m_nEnergy : 0;
}

const SparCompoundData* recipeFor(int quality) {
    return TDataManager<SparCompoundData>::m_pMySelf->GetDataByID(quality);
}

}  // namespace

void SparCompoundPage::load(const Form& window, SparGrid& grid) {
    setRoot(window.widget());
    m_grid = &grid;
    bindClick("herospar/compound/autoput", [this] { choose(); });
    bindClick("herospar/compound/compound", [this] { melt(); });
}

void SparCompoundPage::clear() {
    m_chosen.clear();
}

// Some may have gone meanwhile.
void SparCompoundPage::restore() {
    m_chosen.clear();
    // Each id is looked up again, and a spar that a hero wears by now is left out too. Nothing is
    // redrawn here, so show and showMarks have to follow.
    for (int64_t sparId : m_saved)
        if (const HeroSparInstanceData* spar = sparOf(sparId))
            if (spar->m_llHeroId == 0) m_chosen.push_back(sparId);
    m_saved.clear();
}

bool SparCompoundPage::isFull() const {
    return m_chosen.size() >= kNeeded;
}

int SparCompoundPage::quality() const {
    return m_chosen.empty() ? -1 : qualityOf(m_chosen.front());
}

bool SparCompoundPage::has(int64_t sparId) const {
    return std::count(m_chosen.begin(), m_chosen.end(), sparId) > 0;
}

// What is seen

void SparCompoundPage::showMarks() const {
    for (int i = 0; i < m_grid->count(); ++i) {
        const int64_t sparId = m_grid->spars()[size_t(i)];
        const bool isChosen = has(sparId);
        // With three spars of colour 2 chosen, the others of colour 2 stay open and the rest is
        // locked. The sixth locks whatever isn't chosen itself.
        const bool fits = m_chosen.empty() || (qualityOf(sparId) == quality() && !isFull());
        m_grid->setChosen(i, isChosen);
        m_grid->setLocked(i, !isChosen && !fits);
    }
}

void SparCompoundPage::show() {
    int energy = 0;
    for (size_t i = 0; i < kNeeded; ++i) {
        Widget* place = find("herospar/compound/spar/" + std::to_string(i));
        // Places behind the last chosen spar are given null; m_chosen[i] is read further down only
        // after an icon has come back.
        auto* icon = showSparIconAt(place, i < m_chosen.size() ? sparOf(m_chosen[i]) : nullptr);
        if (!icon) continue;
        energy += investedIn(m_chosen[i]);
        icon->setTouchEnabled(true);
        icon->setClickCallBack([this, i] { drop(i); });
    }
    setText("herospar/compound/sparenergy", energy);

    const SparCompoundData* recipe = recipeFor(quality());
    setText("herospar/compound/cost", recipe ? recipe->m_nGold : 0);
    // An item id of -1 stands for a recipe that takes no item.
    const bool needsItem = recipe && recipe->m_nItemId != -1;
    setShown("herospar/compound/item/bg", needsItem);
    if (!needsItem) return;
    Widget* place = find("herospar/compound/item");
    place->removeAllChildren();
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Large, WidgetItemIconEx::OwnedAndNeeded,
                                          WidgetItemIconEx::OpensSources);
    icon->setItemContent(recipe->m_nItemId, GoodsType::Item, recipe->m_nItemCount, -1);
    icon->setTouchEnabled(true);
    place->addChild(icon);
}

// Choosing

void SparCompoundPage::tapGrid(int index) {
    const HeroSparInstanceData* spar = m_grid->sparAt(index);
    if (!spar) return;
    auto chosen = std::find(m_chosen.begin(), m_chosen.end(), spar->m_llSparId);
    // A second tap takes the spar out again, and drop does the redrawing itself.
    if (chosen != m_chosen.end()) return drop(size_t(chosen - m_chosen.begin()));
    m_chosen.push_back(spar->m_llSparId);
    showMarks();
    show();
    GuideSystem::m_pMySelf->Next();
}

void SparCompoundPage::drop(size_t place) {
    if (place >= m_chosen.size()) return;
    // Those behind move up by one. The click handlers hold place numbers, so show has to make them
    // anew after this.
    m_chosen.erase(m_chosen.begin() + int(place));
    showMarks();
    show();
}

// Colours of which there are enough take turns; a choice that is not full yet is filled up first.
void SparCompoundPage::choose() {
    const std::vector<int64_t>& spars = m_grid->spars();
    auto hasEnough = [&spars](int colour) {
        return std::count_if(spars.begin(), spars.end(), [colour](int64_t sparId) {
                   return qualityOf(sparId) == colour;
               }) >= long(kNeeded);
    };
    int colour = quality();
    if (colour == -1 || isFull() || !hasEnough(colour)) {
        const int last = std::max(colour, 0);
        colour = -1;
        // Starts with the colour after the present one and comes back to that one last: after 2 it
        // tries 3, 4, 5, 1 and 2. With nothing chosen, last is 0 and the order is 1 to 5.
        for (int i = 0; i < kBest && colour == -1; ++i)
            if (hasEnough((last + i) % kBest + 1)) colour = (last + i) % kBest + 1;
        if (colour == -1) return;
        m_chosen.clear();
    }
    // Runs from the back of the grid's list. The check with has() keeps a spar of a half-filled
    // choice from going in twice.
    for (auto sparId = spars.rbegin(); sparId != spars.rend() && !isFull(); ++sparId)
        if (qualityOf(*sparId) == colour && !has(*sparId)) m_chosen.push_back(*sparId);
    showMarks();
    show();
}

void SparCompoundPage::melt() const {
    if (!isFull()) return WidgetTip::ShowTip(kNotEnough);
    const SparCompoundData* recipe = recipeFor(quality());
    if (recipe && recipe->m_nItemId != -1) {
        if (items().GetItemAmount(recipe->m_nItemId) < recipe->m_nItemCount)
            return WidgetTip::ShowTip(kNotEnough);
        if (localPlayer().GetPlayerGold() < recipe->m_nGold) return WidgetTip::ShowTip(kNotEnoughGold);
    }
    CS22613 request;
    for (int64_t sparId : m_chosen)
        request.add_sparids(sparId);
    send(request);
}
