/*
 * Checks how a list of rewards is split for display into goods and a queue of heroes. A fake
 * PlayerHeroes answers which heroes the player has and what a second copy turns into. It isn't
 * passed to RewardShowDataManager, so it has to be constructed first and stay alive while the
 * manager is used. One manager gets two lists in a row and is then cleaned, which also shows that
 * nothing of an earlier list is left.
 */
#include "state/RewardShowDataManager.h"

#include <gtest/gtest.h>

#include "records/Common.pb.h"
#include "tables/HeroTables.h"
#include "tables/PlayerHeroes.h"

// A player who has hero 21, whose second one turns into 30 pieces of item 121.
class OneHero : public PlayerHeroes {
public:
    OneHero() {
        m_row.m_nSoulId = 121;
        m_row.m_nSoulCount = 30;
    }
    int64_t GetMainHeroID() const override { return 0; }
    bool IsHaveHero(int heroId) const override { return heroId == 21; }
    int GetStar(int) const override { return 0; }
    bool IsHaveEquipment(int, int) const override { return false; }
    bool IsOnMainFormation(int) const override { return false; }
    std::vector<int> GetHeroIds() const override { return {21}; }
    std::set<int> GetHeroBagCache() const override { return {}; }
    // Counts the calls, so that the test can see whether the manager had the cache saved.
    void SaveCurrentHeroBagCache() override { saved++; }
    // The pointer leads into this object and is good as long as the object lives. Heroes other
    // than 21 have no row.
    const HeroItemData* GetDataById(int heroId) const override { return heroId == 21 ? &m_row : nullptr; }
    void UpdateHeroProps(const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>&) override {}

    int saved = 0;

private:
    HeroItemData m_row;
};

// Each triple holds type, value and amount, in this order; for heroes and items the value is their
// number.
static google::protobuf::RepeatedPtrField<PB_Reward> rewards(std::vector<std::array<int, 3>> list) {
    google::protobuf::RepeatedPtrField<PB_Reward> all;
    for (const std::array<int, 3>& values : list) {
        PB_Reward* reward = all.Add();
        reward->set_type(PB_Reward::PB_RewardType(values[0]));
        reward->set_rewardvalue(values[1]);
        reward->set_amount(values[2]);
    }
    return all;
}

TEST(RewardShow, NewHeroesAreShownAloneAndKnownOnesAsFragments) {
    OneHero heroes;
    RewardShowDataManager show;

    show.setRewardShowData(rewards({{PB_Reward::hero, 22, 1}}));
    // Taking in one list saves the hero bag cache once.
    EXPECT_EQ(heroes.saved, 1);
    EXPECT_TRUE(show.getGoods().empty());
    ASSERT_EQ(show.getHeroQueue().size(), 1u);
    EXPECT_FALSE(show.getHeroQueue()[0].m_bOwned);
    EXPECT_TRUE(show.hasHero());
    EXPECT_FALSE(show.isAllOwned());

    // Hero 21 is already there, so he becomes 30 of item 121 among the goods. With the gold and
    // the plain item 21 that makes three goods, in the order of the list.
    show.setRewardShowData(
        rewards({{PB_Reward::gold, 0, 500}, {PB_Reward::hero, 21, 1}, {PB_Reward::item, 21, 1}}));
    ASSERT_EQ(show.getGoods().size(), 3u);
    EXPECT_EQ(show.getGoods()[0].m_llAmount, 500);
    EXPECT_EQ(show.getGoods()[1].m_nType, PB_Reward::item);
    EXPECT_EQ(show.getGoods()[1].m_llValue, 121);
    EXPECT_EQ(show.getGoods()[1].m_llAmount, 30);
    // The known hero is in the queue as well, marked as owned. He stands at index 0, so hero 22 of
    // the first list is gone.
    EXPECT_TRUE(show.getHeroQueue()[0].m_bOwned);
    EXPECT_TRUE(show.hasHero() && show.isAllOwned());
    EXPECT_TRUE(show.getRewardShowData()[1].m_bOwned);
    EXPECT_FALSE(show.getRewardShowData()[2].m_bOwned);  // an item with the hero's number

    bool closed = false;
    // Cleaning has to drop this callback without calling it; closed would tell of a call.
    show.m_fnClose = [&] { closed = true; };
    show.cleanRewardShowData();
    EXPECT_FALSE(closed || show.m_fnClose || show.hasHero());
    EXPECT_TRUE(show.getGoods().empty() && show.getHeroQueue().empty());
}
