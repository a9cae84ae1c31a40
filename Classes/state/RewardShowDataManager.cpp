/*
 * Prepares won rewards in three forms: as they came with a mark for heroes already owned, as goods
 * for the box, and as a queue of heroes to present. Both setters go through show, which builds all
 * three anew, while queueHero can add further heroes afterwards. Ownership is read during the
 * call.
 */
#include "state/RewardShowDataManager.h"

#include "records/Common.pb.h"
#include "state/Goods.h"
#include "tables/HeroTables.h"
#include "tables/PlayerHeroes.h"

void RewardShowDataManager::setRewardShowData(const google::protobuf::RepeatedPtrField<PB_Reward>& rewards) {
    std::vector<const PB_Reward*> list;
    for (const PB_Reward& reward : rewards)
        list.push_back(&reward);
    show(list);
}

void RewardShowDataManager::setRewardShowData(const PB_Reward& reward) {
    show({&reward});
}

void RewardShowDataManager::show(const std::vector<const PB_Reward*>& rewards) {
    PlayerHeroes* heroes = PlayerHeroes::get();
    if (heroes) heroes->SaveCurrentHeroBagCache();
    m_rewards.clear();
    m_goods.clear();
    m_heroes.clear();
    m_hasHero = false;
    // Stays true until queueHero meets a new hero, so rewards without heroes count as all owned
    // too.
    m_allOwned = true;
    for (const PB_Reward* reward : rewards) {
        GoodsItem goods = toGoods(*reward);
        bool owned = isHasOwn(*reward);
        m_rewards.push_back({owned, goods});
        queueHero(*reward);
        // An owned reward implies that heroes isn't null, as isHasOwn checks that.
        const HeroItemData* hero = owned ? heroes->GetDataById(reward->rewardvalue()) : nullptr;
        // Only the goods change; m_rewards and the queue keep the hero.
        if (hero) goods = {PB_Reward::item, hero->m_nSoulId, hero->m_nSoulCount};
        m_goods.push_back(goods);
    }
    // An owned hero has become an item above and so doesn't match.
    if (m_goods.size() == 1 && m_goods[0].m_nType == PB_Reward::hero) m_goods.clear();
}

void RewardShowDataManager::queueHero(const PB_Reward& reward) {
    if (reward.type() != PB_Reward::hero) return;
    bool owned = isHasOwn(reward);
    m_heroes.push_back({owned, toGoods(reward)});
    m_hasHero = true;
    if (!owned) m_allOwned = false;
}

// show leaves m_fnClose alone; it is dropped here.
void RewardShowDataManager::cleanRewardShowData() {
    m_rewards.clear();
    m_goods.clear();
    m_heroes.clear();
    m_hasHero = false;
    m_allOwned = false;
    m_fnClose = nullptr;
}

bool RewardShowDataManager::isHasOwn(const PB_Reward& reward) const {
    PlayerHeroes* heroes = PlayerHeroes::get();
    return heroes && reward.type() == PB_Reward::hero && heroes->IsHaveHero(reward.rewardvalue());
}
