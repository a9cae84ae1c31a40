// Those who have fought, at the end of a battle.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Widget.h"
#include "windows/adventure/BattleHeroes.h"

TEST(BattleHeroes, StandAroundTheMiddleHoweverManyThereAre) {
    // The first one's place is in the middle of five, and the others' are around it.
    const float rows[][5] = {{300, 200, 400, 100, 500}, {100, 200, 300, 400, 500}};
    for (const float* row : rows) {
        for (int count = 1; count <= 5; ++count) {
            engine::Ref<engine::Panel> window = engine::Panel::create();
            float left = 1000, right = 0;
            for (int i = 0; i < 5; ++i) {
                engine::Panel* place = engine::Panel::create();
                place->setName(numbered("Image_hero_bg_", i));
                place->setPosition(row[i], 20);
                place->setVisible(i < count);
                window->addChild(place);
            }
            centreBattleHeroes(Form(window.get()));
            for (int i = 0; i < count; ++i) {
                const float x = Form(window.get()).find(numbered("Image_hero_bg_", i))->getPosition().x;
                left = std::min(left, x);
                right = std::max(right, x);
            }
            EXPECT_FLOAT_EQ((left + right) / 2, 300) << count;
        }
    }
}
