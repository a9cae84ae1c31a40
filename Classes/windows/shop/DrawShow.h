#pragma once

#include <functional>
#include <set>
#include <vector>

#include "tables/GoodsItem.h"
#include "ui/Form.h"

// Shows what a draw has brought: one thing after the other flies to its place. A hero presents himself first;
// whom the player has already leaves his fragments. A window of draws owns one and ticks it. What has come
// stays on the stage until the next draw.
class DrawShow {
public:
    struct Stage {
        Form window;                       // where heroes present themselves; without it they only fly
        engine::Widget* middle = nullptr;  // places count from here; a single thing ends there
        engine::Widget* from = nullptr;    // where things come from
        bool isSeries = false;
        std::function<engine::Vec2(int index)> placeOf = inRowsOfFive;  // for a series
        int shinesFrom = 4;                                             // the quality of what is celebrated
        bool landsOnStage = false;  // puffs and stars lie behind all things, not on the one that lands
    };
    static engine::Vec2 inRowsOfFive(int index);

    void begin(const Stage& stage, const std::vector<GoodsItem>& rewards, std::function<void()> onEnd);
    void tick();
    void clear();    // also when the window closes
    void showAll();  // the rest of a series at once, heroes included

    // The hero who presents himself: his template, -1 when there is none.
    int hero() const { return m_hero; }
    // He leaves by himself soon. Not while his friends are told of him.
    bool isHeroLeaving() const { return m_hero != -1 && m_wait == Wait::Hero; }
    void skipHero();
    void friendsKnow();
    void hold(bool isHeld) { m_isHeld = isHeld; }  // he stays while the player reads about him

private:
    enum class Wait { Nothing, NextThing, Hero };

    void next();
    void present(int hero);
    void endEntrance();
    void setTouchable(bool isTouchable);
    bool isKnown(int hero) const;
    GoodsItem leave(const GoodsItem& reward);
    engine::Widget* put(const GoodsItem& thing);
    void fly(const GoodsItem& thing);
    void land(engine::Widget* icon, const GoodsItem& thing);
    void flash(int effect, engine::Widget* icon);

    Stage m_stage;
    std::vector<GoodsItem> m_rewards;
    std::function<void()> m_onEnd;
    std::vector<engine::Weak<engine::Node>> m_shown;  // icons, and what lies behind them
    std::set<int> m_newHeroes;                        // of this draw
    size_t m_next = 0;
    int m_hero = -1;
    Wait m_wait = Wait::Nothing;
    int m_frames = 0;
    bool m_isHeld = false;
};
