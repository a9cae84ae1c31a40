#pragma once

#include <cstdint>
#include <vector>

#include "ui/IWindow.h"

class ArenaScene;

// After a fight against other players: what each hero of both sides has dealt and taken. It asks the battle
// itself, so its scene has to be there still.
class BattleDataDetailWindow : public IWindow {
public:
    BattleDataDetailWindow();

protected:
    void onLoad() override;

private:
    struct StruHeroDetailData {
        int64_t m_llFighterId = 0;
        int m_nTemplateId = 0;
        int m_nDamage = 0;  // dealt
        int m_nAfford = 0;  // taken
        int m_nLevel = 0;
        int m_nStar = 0;
    };
    void initData(const ArenaScene& battle);
    void addHero(std::vector<StruHeroDetailData>& side, StruHeroDetailData hero);
    Form addRow(const char* name, float x, int index) const;
    void showNumbers(const Form& row, const StruHeroDetailData& hero) const;
    void updateMineInfo();
    void updateEnemyInfo();

    std::vector<StruHeroDetailData> m_vecMine;
    std::vector<StruHeroDetailData> m_vecEnemy;
    int m_nMaxDamage = 0;  // of all, whom a full bar stands for
    int m_nMaxAfford = 0;
};
