#pragma once

#include <vector>

#include "tables/GoodsItem.h"
#include "ui/Form.h"

struct JourneySingleData;

// What the windows of a stage share, in the story as in the trials: who waits there, what it brings, how its
// stars are earned. The rest is the window's own.
class StagePanel : public Form {
public:
    enum Kind { Story, Trial };  // in the story bosses stand out, and activities double rewards
    explicit StagePanel(Kind kind) : m_kind(kind) {}

    void load(engine::Widget* root);
    void clear() { m_drops.clear(); }

    void show(const JourneySingleData& stage);
    int64_t gold() const { return m_gold; }  // that the stage brings
    void addReward(const GoodsItem& goods);  // behind the others, as long as there is room
    // A player who has come through a link needs something: below its icon stands how much is still missing.
    void markWantedDrops() const;

private:
    struct Drop {
        GoodsItem goods;
        engine::Widget* place;  // of its icon
    };

    void showMonsters(const JourneySingleData& stage) const;
    void showRewards(const JourneySingleData& stage);
    void showStars(const JourneySingleData& stage) const;
    void take(const GoodsItem& goods, bool isDrop);

    const Kind m_kind;
    std::vector<Drop> m_drops;  // those that are shown
    size_t m_rewards = 0;
    int m_doubledType = 0;  // of the journey whose rewards an activity may double; 0: none
    int64_t m_exp = 0;
    int64_t m_gold = 0;
};

// The requests of these windows, which have asked whether the player may.
void askForBattle(const JourneySingleData& stage);
void sweepOnce(const JourneySingleData& stage);
void sweepAll(const JourneySingleData& stage);  // or a tip says which VIP level it takes
