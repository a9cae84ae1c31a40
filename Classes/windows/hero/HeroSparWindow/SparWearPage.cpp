/*
 * Fits the general page for worn spars to the player's own heroes: it looks up heroes and spars in
 * the local data and turns the operations into requests. It adds the list of heroes, whose choice
 * selects the wearer, and the button that raises a spar. Requests change nothing here by
 * themselves.
 */
#include "windows/hero/HeroSparWindow/SparWearPage.h"

#include "messages/Spars.pb.h"
#include "state/HeroDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/Requests.h"
#include "tables/HeroStepTables.h"
#include "ui/AnimationEx.h"
#include "windows/hero/SparLabels.h"

void SparWearPage::load(const Form& window, SparGrid& grid, SelectionLight& light) {
    SparWearer::load(window, grid, light);
    bindClick("herospar/iteminfo/up", [this] { raise(); });
}

const HeroData* SparWearPage::hero() const {
    return heroes().GetDataByUId(heroId());
}

const HeroSparInstanceData* SparWearPage::sparOf(int64_t sparId) const {
    return spars().GetSparByUId(sparId);
}

void SparWearPage::fillHeroes() {
    // The list of an earlier call goes first, or two would lie in the same place.
    if (m_heroes) m_heroes->removeFromParent();
    auto* heroes = HeroBagList::create([this](long long heroId) { selectHero(heroId); }, -1, 1);
    if (!heroes) return;
    m_heroes = heroes;
    find("herospar/bottom")->addChild(heroes);
    heroes->UpdateTipByHeroSpar();
}

bool SparWearPage::hasTip(int cell) const {
    return spars().IsHaveTip(heroId(), cell);
}

void SparWearPage::showRedDots() const {
    if (m_heroes) m_heroes->UpdateTipByHeroSpar();
    setShown("herospar/bottom/charge/tishi", spars().m_Charge.m_bFree);
    SparWearer::showRedDots();
}

void SparWearPage::showGrowth(const HeroSparInstanceData& spar, bool isUseful) const {
    const HeroSparLevelUpData* level = levelOf(spar);
    setText("herospar/iteminfo/upspar", level ? level->m_nCost : 0);
    // The button needs room to grow: at level 9 of 10 it can show, at 10 of 10 it is hidden.
    setShown("herospar/iteminfo/up", isUseful && spar.m_nLevel < spar.m_nMaxLevel);
}

void SparWearPage::ask(int operation, int64_t sparId) const {
    CS22601 request;
    request.set_operation(PB_SparOperation(operation));
    request.set_heroid(heroId());
    // -1 means that the operation names no spar, and the field then stays unset.
    if (sparId != -1) request.set_sparid(sparId);
    send(request);
}

void SparWearPage::raise() const {
    CS22603 request;
    request.set_sparid(sparId());
    send(request);
}

void SparWearPage::onRaised() {
    constexpr int kRaisedEffect = 1193;
    CreateEffectBodyEx(kRaisedEffect, find("herospar/effect"), 0, {}, false, true);
    tapCellAgain();
}
