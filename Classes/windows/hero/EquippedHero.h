#pragma once

#include <functional>
#include <initializer_list>
#include <vector>

#include "ui/Form.h"

class HeroData;

// A hero among the six pieces that he wears, in the story's equipment window and in the league's. Types of
// pieces count from 1.
class EquippedHero : public Form {
public:
    void load(engine::Widget* part, std::function<void(int type)> onTap);

    void showFigure(const HeroData* hero) const;  // who he is
    void show(const HeroData* hero) const;        // what changes with his equipment
    void showRedDots(const std::function<bool(int type)>& hasDot) const;
    // Over those of the pieces that he wears.
    void flashPieces(const HeroData* hero, const std::vector<int64_t>& equipIds,
                     std::initializer_list<int> effects) const;

    engine::Widget* slot(int type) const;
};
