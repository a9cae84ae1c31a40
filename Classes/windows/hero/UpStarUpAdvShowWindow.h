#pragma once

#include <array>

#include "ui/IWindow.h"

class HeroData;
struct HeroItemData;

// What a step of growth means for a hero: a star, an advancement, or the lead's awakening. Before a star or
// an advancement it is a sheet that tells what the step would bring. After the step the hero steps aside, the
// sheet unrolls, and his properties count up to what they are now.
class UpStarUpAdvShowWindow : public IWindow {
public:
    UpStarUpAdvShowWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    enum Kind { Star, Advance, Awakening };
    static constexpr int kRows = 5;  // properties 1 to 5

    const HeroData* hero() const;  // null when he has left
    void show();
    void sizeSheet(const char* model);

    void showStar(const HeroData& hero);
    void showTalent(const HeroData& hero);
    void showAdvance(const HeroData& hero);
    void showNewSkill(const HeroData& hero);
    void showAwakening(const HeroData& hero);
    void colorByAwakening(const char* name, int awakeLevel) const;

    void animateStep(float pause, int frontEffect);
    void showFigure();
    void unroll();
    void animateAwakening();
    void countUp();
    Form row(int index) const;
    void close();

    int m_kind = Star;
    bool m_hasHappened = false;
    int64_t m_heroId = 0;
    std::array<int, kRows> m_before = {};
    bool m_isClosing = false;
};
