#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "tables/GoodsItem.h"

class PB_Reward;

// A reward that waits to be shown.
struct RewardShowItemData {
    bool m_bOwned = false;  // a hero that the player already had
    GoodsItem m_Reward;
};

// What the player has just won, prepared for the reward box. Heroes are shown one by one; one that he had
// already turns into his fragments. Who handles a reply fills this in before he opens the box.
class RewardShowDataManager : public PlayerState, public vestra_win::Singleton<RewardShowDataManager> {
public:
    // To be called before the rewards reach the player's state: it tells what is new by what he has now.
    void setRewardShowData(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards);
    void setRewardShowData(const PB_Reward& reward);
    // Adds a hero to those that wait to be shown; other rewards are passed over.
    void queueHero(const PB_Reward& reward);
    // Drops the closing action without calling it.
    void cleanRewardShowData();

    // Whether the reward is a hero that the player has.
    bool isHasOwn(const PB_Reward& reward) const;

    const std::vector<RewardShowItemData>& getRewardShowData() const { return m_rewards; }
    // For the box. Empty when the only reward is a new hero: then the hero alone is shown.
    const std::vector<GoodsItem>& getGoods() const { return m_goods; }
    // The box takes them from the front.
    std::deque<RewardShowItemData>& getHeroQueue() { return m_heroes; }
    bool hasHero() const { return m_hasHero; }
    bool isAllOwned() const { return m_allOwned; }  // no new hero among the rewards

    // Runs when the last reward has been shown.
    std::function<void()> m_fnClose;

private:
    void show(const std::vector<const PB_Reward*>& rewards);

    std::vector<RewardShowItemData> m_rewards;
    std::vector<GoodsItem> m_goods;
    std::deque<RewardShowItemData> m_heroes;
    bool m_hasHero = false;
    bool m_allOwned = false;
};
