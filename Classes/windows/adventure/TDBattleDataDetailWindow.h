#pragma once

#include "ui/IWindow.h"

// What each hero and each building has dealt and taken in a tower defence run. All bars have one scale.
class TDBattleDataDetailWindow : public IWindow {
public:
    TDBattleDataDetailWindow();

protected:
    void onLoad() override;

private:
    struct StruHeroDetailData {
        int64_t id = 0;
        int modelId = 0;  // of a building, as its level
        int level = 0;
        int damage = 0;
        int hurt = 0;
    };
    void showData();
    void showRow(const StruHeroDetailData& data, engine::Vec2 offset, int mostDamage, int mostHurt);
};
