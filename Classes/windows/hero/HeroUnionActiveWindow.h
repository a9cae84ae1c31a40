#pragma once

#include <vector>

#include "ui/IWindow.h"

struct HeroUnionData;

// A new hero makes others stronger: this shows whom, one union at a time, until there are no more. When it
// closes, those who wait for it go on.
class HeroUnionActiveWindow : public IWindow {
public:
    HeroUnionActiveWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void open(int newHero);
    void showNext();
    void showHero(const std::string& icon, const std::string& name, int templateId) const;

    std::vector<const HeroUnionData*> m_unions;
    size_t m_next = 0;
    engine::Vec2 m_membersPlace;
};
