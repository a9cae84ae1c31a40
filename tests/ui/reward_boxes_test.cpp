/*
 * Opens the reward boxes with made-up goods and checks pages, turns and answers. gold() makes the
 * goods, icons() counts what is on show, and touch() moves on by a page or closes the box. The
 * callbacks from say() add to said, so its order tells which box was closed when.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Find.h"
#include "engine/Text.h"
#include "records/Shops.pb.h"
#include "state/Goods.h"
#include "state/RewardShowDataManager.h"
#include "state/Screen.h"
#include "systems/EventIds.h"
#include "ui/RewardPopBox.h"
#include "ui/RewardShowBox.h"

using testing::ElementsAre;

namespace {

struct RewardBoxTest : Stage {
    RewardBoxTest() {
        useSample();
        package.table("syslang", {"1\t144\tRewards", "1\t61\tGold"});
        start();
    }
    static std::vector<GoodsItem> gold(int count) {
        return std::vector<GoodsItem>(size_t(count), {1, -1, 50});
    }
    // The icons of the open panel.
    int icons() const {
        int count = 0;
        // Panels that are missing or hidden add nothing, so the result is 0 where no box is open.
        for (int type = 0; type < 5; ++type) {
            engine::Node* panel = player.findVisible("Image_type_" + std::to_string(type));
            if (panel) count += int(engine::findNode(panel, "Panel_reward_panel")->getChildrenCount());
        }
        return count;
    }
    void touch() {
        wait(0.6f);  // a mask lies over the box while it moves
        player.tap(engine::Vec2(20, 20));
        wait(0.6f);
    }
    std::function<void()> say(const std::string& word) {
        return [this, word] { said.push_back(word); };
    }
    std::vector<std::string> said;
};

}  // namespace

TEST_F(RewardBoxTest, ShowsSixOnAPage) {
    RewardShowBox::DoModal(gold(9), say("closed"));
    EXPECT_EQ(icons(), 6);
    touch();
    EXPECT_EQ(icons(), 3);
    // Turning the page must not report the box as closed.
    EXPECT_THAT(said, ElementsAre());
    touch();
    EXPECT_FALSE(isVisible("Panel_bg"));
    EXPECT_THAT(said, ElementsAre("closed"));

    // Without goods a box still opens and takes one touch to close.
    RewardShowBox::DoModal(std::vector<GoodsItem>());
    EXPECT_TRUE(isVisible("Image_type_0"));
    touch();
    EXPECT_FALSE(isVisible("Panel_bg"));
}

TEST_F(RewardBoxTest, BoxesTakeTurns) {
    // The first box's callback asks for the third while the second is already waiting, so the
    // third must queue behind it. The counts 2, 3 and 4 tell the boxes apart.
    RewardShowBox::DoModal(gold(2), [this] {
        said.push_back("first");
        Screen::get().ShowRewards(gold(4), say("third"));
    });
    RewardShowBox::DoModalTowerDefenceEnterReward(gold(3), 27, 120, say("second"));
    EXPECT_EQ(icons(), 2);
    touch();
    EXPECT_EQ(icons(), 3);
    EXPECT_TRUE(isVisible("Image_type_2"));
    EXPECT_FALSE(isVisible("Image_type_0"));
    touch();
    EXPECT_EQ(icons(), 4);
    touch();
    EXPECT_THAT(said, ElementsAre("first", "second", "third"));
    EXPECT_FALSE(isVisible("Panel_bg"));
}

TEST_F(RewardBoxTest, HeroesPresentThemselvesFirst) {
    // Static, so that the handler can reach it without a capture. It outlives the test and is
    // therefore set anew at the start.
    static std::string hero;
    hero = "nobody";
    events.RegisterEventHandler(EventId::kShowNewHero, [](int, const std::string&, EventParams& params) {
        hero = params[0] + " " + params[1];
    });
    google::protobuf::RepeatedPtrField<PB_Reward> rewards;
    rewards.Add()->set_type(PB_Reward::hero);
    rewards[0].set_rewardvalue(1020);
    rewards.Add()->set_type(PB_Reward::gold);
    RewardShowDataManager* data = RewardShowDataManager::m_pMySelf;
    data->setRewardShowData(rewards);
    // With a hero among the rewards no box opens yet. The event names him, and the callback waits
    // in m_fnClose until the box opened below is closed.
    RewardShowBox::ShowGain(toGoods(rewards), say("closed"));
    frames(2);
    EXPECT_EQ(hero, "1020 0");
    EXPECT_FALSE(isVisible("Panel_bg"));
    EXPECT_TRUE(data->getHeroQueue().empty());

    // What his window does at the end.
    RewardShowBox::DoModal(data->getGoods(), data->m_fnClose);
    EXPECT_EQ(icons(), 2);
    touch();
    EXPECT_THAT(said, ElementsAre("closed"));
    EXPECT_FALSE(data->hasHero());
}

TEST_F(RewardBoxTest, WithoutALayoutNobodyWaitsForIt) {
    package.file("ql_resource/ui/RewardShowBox.LayoutJson", "damaged");
    // The callback runs at once, without another frame, so a caller who waits for the end can go
    // on.
    RewardShowBox::DoModal(gold(1), say("closed"));
    EXPECT_THAT(said, ElementsAre("closed"));
}

TEST_F(RewardBoxTest, OffersWhatIsReady) {
    auto title = [this] {
        return engine::find<engine::Text>(player.find("Image_bg0"), "Label_title")->getString();
    };
    // An empty title falls back to row 144 of syslang. The tap on a button that is not ready
    // leaves the box open.
    RewardPopBox::DoModal(gold(2), "", RewardGetState::NotYet, say("taken"));
    EXPECT_EQ(title(), "Rewards");
    wait(0.4f);
    player.tap("Button_get");
    EXPECT_TRUE(isVisible("Button_get"));

    RewardPopBox::DoModal(gold(9), "Ten stars", RewardGetState::NoButton, say("taken"));
    EXPECT_EQ(title(), "Ten stars");
    EXPECT_FALSE(isVisible("Button_get"));
    touch();
    EXPECT_FALSE(isVisible("Panel_bg"));

    RewardPopBox::DoModal(gold(1), "", RewardGetState::Ready, say("taken"));
    wait(0.4f);
    player.tap("Button_get");
    // A second tap while the box is closing must not take the goods again. The list also covers
    // the two boxes above, which must not have reported anything.
    player.tap("Button_get");
    EXPECT_THAT(said, ElementsAre("taken"));
    wait(0.4f);
    EXPECT_FALSE(isVisible("Panel_bg"));
}
