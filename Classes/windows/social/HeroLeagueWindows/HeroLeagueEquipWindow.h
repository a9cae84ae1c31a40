#pragma once

#include "ui/IWindow.h"
#include "windows/hero/EquipBag.h"
#include "windows/hero/EquippedHero.h"
#include "windows/hero/SelectionLight.h"

class HeroData;

// The equipment of a hero in one league line-up: a piece can be worn once in each of them. It is a page of
// HeroLeagueEquipSparWindow, which says which hero.
class HeroLeagueEquipWindow : public IWindow {
public:
    HeroLeagueEquipWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void open(int lineUp, int64_t heroId);
    void selectHero(int64_t heroId);
    void selectPiece(int64_t equipId, engine::Widget* place);
    void showHero();
    void showBag();
    void showBetterOnes() const;
    void closeDetail() const;
    void ask(int operation, int64_t equipId = -1) const;
    const HeroData* hero() const;

    int m_lineUp = -1;
    int64_t m_heroId = -1;
    int64_t m_equipId = -1;  // the piece that he has touched
    EquippedHero m_hero;
    EquipBag m_bag;
    SelectionLight m_light;
};
