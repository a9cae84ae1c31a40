/*
 * Takes spars apart in two ways: the single one that was tapped in the grid, or those of the
 * ticked colours. Each way builds its request as a function first, which is run at once for poor
 * colours and handed to a message box for good ones. The selected id and the set of ticked colours
 * are the state that both ways read. After a removal the page plays a puff on the cells concerned
 * and drops the selection.
 */
#include "windows/hero/HeroSparWindow/SparDecomposePage.h"

#include "messages/Spars.pb.h"
#include "state/HeroSparDataManager.h"
#include "systems/Requests.h"
#include "tables/HeroStepTables.h"
#include "ui/AnimationEx.h"
#include "ui/GuideSystem.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/hero/SparLabels.h"

using namespace engine;

namespace {

enum TextId {
    kNotice = 57,
    kPurpleWord = 262,
    kOrangeWord = 263,
    kSparsWord = 264,
    kReally = 265,
    kNoColour = 268,
    kNoneOfColour = 270
};
constexpr int kPurple = 4;  // from here on he is asked
constexpr int kPuff = 1144;
constexpr int kPuffOrder = 10;

// A missing spar counts as 0, which is below the colours that can be ticked and so never matches
// one of them.
int qualityOf(const HeroSparInstanceData* spar) {
    const HeroSparData* model = spar ? spar->getHeroSparModel() : nullptr;
    return model ? model->m_nQuality : 0;
}

void askAbout(int quality, std::function<void()> action) {
    const std::string spars = langText(quality == kPurple ? kPurpleWord : kOrangeWord) + langText(kSparsWord);
    WidgetMessageBox::DoModal(kNotice, langText(kReally, spars), MessageBoxType::ConfirmCancel,
                              std::move(action));
}

}  // namespace

void SparDecomposePage::load(const Form& window, SparGrid& grid, SelectionLight& light) {
    setRoot(window.widget());
    m_grid = &grid;
    m_light = &light;
    for (int quality = 1; quality <= kPurple; ++quality)
        bindClick("herospar/autoresove/color/" + std::to_string(quality),
                  [this, quality] { tapColour(quality); });
    bindClick("herospar/autoresove", [this] { decomposeColours(); });
    bindClick("herospar/decompound/decompound", [this] { decompose(); });
}

void SparDecomposePage::unload() {
    m_sparId = -1;
    m_colours.clear();
}

void SparDecomposePage::tapGrid(int index) {
    const HeroSparInstanceData* spar = m_grid->sparAt(index);
    if (!spar) return;
    show(spar->m_llSparId);
    m_light->show(m_grid->cellAt(index));
    GuideSystem::m_pMySelf->Next();
}

void SparDecomposePage::show(int64_t sparId) {
    // The id is kept even if no spar is found for it; the panel then shows an empty name, level 0
    // and energy 0.
    m_sparId = sparId;
    const HeroSparInstanceData* spar = spars().GetSparByUId(sparId);
    const HeroSparData* model = spar ? spar->getHeroSparModel() : nullptr;
    const HeroSparLevelUpData* level = spar ? levelOf(*spar) : nullptr;
    showSparIconAt(find("herospar/decompound/info/icon"), model);
    if (model)
        showSparName(*this, "herospar/decompound/info/name", *model);
    else
        setText("herospar/decompound/info/name", "");
    setText("herospar/decompound/info/level", spar ? spar->m_nLevel : 0);
    setText("herospar/decompound/info/prop", propertyLine(level, 0));
    setText("herospar/decompound/info/get", level ? level->m_nEnergy : 0);
}

void SparDecomposePage::onRemoved() {
    for (int place : spars().GetDeletedPositions()) {
        Widget* cell = m_grid->cellAt(place);
        // The first position without a cell ends the loop, and the positions after it get no puff.
        if (!cell) break;
        CreateEffectNode(kPuff, kPuffOrder, cell, {}, false, true);
    }
    show(-1);
}

// One

void SparDecomposePage::decompose() const {
    if (m_sparId == -1) return;
    // The id is copied into the function, since the answer to the box may come after m_sparId has
    // changed.
    auto order = [sparId = m_sparId] {
        CS22605 request;
        request.set_sparid(sparId);
        send(request);
    };
    const int quality = qualityOf(spars().GetSparByUId(m_sparId));
    // Colours 1 to 3 go at once; from 4 on the request waits for the player's consent.
    quality < kPurple ? order() : askAbout(quality, order);
}

// All of some colours

void SparDecomposePage::tapColour(int quality) {
    // insert tells whether the colour was new, which makes each tap a toggle: the first tap on 2
    // ticks it, the second removes it. A ticked button is the one that is not bright.
    const bool isNew = m_colours.insert(quality).second;
    if (!isNew) m_colours.erase(quality);
    find("herospar/autoresove/color/" + std::to_string(quality))->setBright(!isNew);
}

void SparDecomposePage::decomposeColours() const {
    if (m_colours.empty()) return WidgetTip::ShowTip(kNoColour);
    bool isThere = false;
    for (int i = 0; i < m_grid->count(); ++i)
        isThere = isThere || m_colours.count(qualityOf(m_grid->sparAt(i))) > 0;
    if (!isThere) return WidgetTip::ShowTip(kNoneOfColour);

    auto order = [colours = m_colours] {
        CS22607 request;
        // A set is sorted upwards, so walking it backwards names the best colour first: 1 and 3
        // ticked are sent as 3, 1.
        for (auto quality = colours.rbegin(); quality != colours.rend(); ++quality)
            request.add_sparqualities(PB_Quality(*quality));
        send(request);
    };
    // 4 is the best colour that can be ticked, so asking about that one is enough.
    m_colours.count(kPurple) > 0 ? askAbout(kPurple, order) : order();
}
