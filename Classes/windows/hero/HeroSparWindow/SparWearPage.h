#pragma once

#include "ui/HeroBagList.h"
#include "windows/hero/SparWearer.h"

// The first tab of the spar window: any of the player's heroes, and the spars that he wears. Here they can be
// raised as well.
class SparWearPage : public SparWearer {
public:
    void load(const Form& window, SparGrid& grid, SelectionLight& light);
    void fillHeroes();  // selects the first one
    void showRedDots() const override;
    void onRaised();

protected:
    const HeroData* hero() const override;
    const HeroSparInstanceData* sparOf(int64_t sparId) const override;
    bool hasTip(int cell) const override;
    void ask(int operation, int64_t sparId) const override;
    void showGrowth(const HeroSparInstanceData& spar, bool isUseful) const override;

private:
    void raise() const;

    engine::Weak<HeroBagList> m_heroes;
};
