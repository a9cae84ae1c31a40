#pragma once

#include "ui/IWindow.h"
#include "windows/hero/SparWearer.h"

// The spars of a hero in one league line-up: each can be worn once in each of them. It is a page of
// HeroLeagueEquipSparWindow, which says which hero.
class HeroSparLeagueWindow : public IWindow {
public:
    HeroSparLeagueWindow();
    void OnEventHandler(int id, EventParams& params) override;

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    struct Wearer : SparWearer {
        int lineUp = -1;

    protected:
        const HeroData* hero() const override;
        const HeroSparInstanceData* sparOf(int64_t sparId) const override;
        bool hasTip(int cell) const override;
        void ask(int operation, int64_t sparId) const override;
    };
    void open(int lineUp, int64_t heroId);
    void showBag();

    SparGrid m_grid;
    SelectionLight m_light;
    Wearer m_wearer;
    // Notes of the events of a frame: each is acted on once.
    bool m_hasHeard = false;
    bool m_hasTakenOff = false;
};
