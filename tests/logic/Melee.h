#pragma once

#include "tests/logic/Battlefield.h"

// Heroes and monsters of many kinds in a fight in which everybody acts by himself and nobody dies.
struct Melee : Battlefield {
    void TestBody() override {}

    explicit Melee(int fighters, long seed = 1) {
        srand48(seed);
        begin();
        const int heroes[] = {1010, 1020, 1030, 1040, 1050, 1060, 1070, 1080};
        const int monsters[] = {8008, 8010, 1010203, 1010301};
        for (int i = 0; i < fighters; ++i) {
            const float y = 90 + 20 * float(i / 2 % 9);
            const float far = 30 * float(i / 2 % 7);
            add(i % 2 == 0 ? hero(heroes[i / 2 % 8], 500 - far, y)
                           : monster(monsters[i / 2 % 4], 600 + far, y));
        }
        objects.SetIsAuto_MoveAndFight(true, eAutoFighterMode_All);
        fight();
    }
    // Another text as soon as one of them stands elsewhere or has lost more.
    std::string whereTheyStand() const {
        uint64_t hash = 14695981039346656037u;
        const auto mix = [&hash](int64_t value) { hash = (hash ^ uint64_t(value)) * 1099511628211u; };
        for (const auto& one : everybody) {
            mix(int64_t(one->getPositionX() * 100));
            mix(int64_t(one->getPositionY() * 100));
            mix(one->m_Prop.m_nHp);
        }
        char text[17];
        std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash));
        return text;
    }
    std::vector<engine::Ref<FighterObject>> everybody;

private:
    void add(FighterObject* fighter) {
        fighter->m_Prop.m_nHp = fighter->m_Prop.m_nMaxHp = 100000000;
        everybody.emplace_back(fighter);
    }
};
