#pragma once

#include <array>
#include <set>

#include "ui/IWindow.h"

class TowerDefenceScene;
struct TowerDefencePrices;

// The break before a wave of tower defence. The player mends heroes and buildings and brings back those who
// have fallen, for the points that the waves have brought, or for diamonds when these are short. Then he
// begins the wave, or leaves the battle.
class TowerDefenceConfigWindow : public IWindow {
public:
    TowerDefenceConfigWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Currency { kNothing = 0, kPoints = 1, kDiamonds = 2 };
    struct _PriceInfo_ {
        Currency currency = kNothing;
        int price = 0;
    };
    // A hero or building as the last wave has left it.
    struct Patient {
        int64_t id = 0;
        bool isHero = false;
        int monsterId = 0;  // of a building
        int hp = 0;
        int maxHp = 0;
    };

    void showWave();
    void showHeroes();
    void showBuildings();
    void fill(const Form& cell, const Patient& patient);
    void addCell(engine::Widget* model, engine::Node* holder, engine::Vec2 position, const Patient& patient);
    static _PriceInfo_ priceOf(const Patient& patient);

    void askFor(const Patient& patient, const _PriceInfo_& price);
    void onHelped(int64_t id);
    void putUpBuildings();
    void beginWave();
    void quit();

    engine::Ref<engine::Widget> m_heroModel;
    engine::Ref<engine::Widget> m_buildingModel;
    std::array<engine::Vec2, 6> m_buildingPlaces;
    std::set<long long> m_unasked;  // accounts whose player doesn't want to be asked about diamonds again
};
