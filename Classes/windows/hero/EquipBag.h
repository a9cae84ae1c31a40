#pragma once

#include <functional>
#include <vector>

#include "ui/Form.h"
#include "ui/WidgetItemIconEx.h"

class HeroData;
struct EquipItem;

// The pieces of equipment that nobody wears, in four columns, and a panel about the one that the player has
// touched, in this bag or on the hero. The story's equipment window has it, and the league's.
class EquipBag {
public:
    void load(const Form& window, std::function<void(int64_t equipId, engine::Widget* icon)> onTap,
              std::function<void()> onTapBeside);
    void unload();

    void show(std::vector<int64_t> equipIds);
    // Marks on those that would improve the hero.
    void showBetterOnes(const HeroData* hero, const std::function<bool(int64_t equipId)>& isHigher,
                        const std::function<bool(int64_t equipId)>& isStronger) const;

    const Form& detail() const { return m_detail; }
    void showDetail(const EquipItem* equip, bool isWorn) const;  // closes it for null
    void closeDetail() const;

private:
    Form m_window;
    Form m_detail;
    std::function<void(int64_t, engine::Widget*)> m_onTap;
    engine::Vec2 m_besideBag;
    engine::Vec2 m_besideHero;
    engine::Size m_size;
    std::vector<int64_t> m_equipIds;
    std::vector<WidgetItemIconEx*> m_icons;  // of these
};
