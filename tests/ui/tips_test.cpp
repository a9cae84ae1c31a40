/*
 * Shows tips and checks where they stand, how large they are and when they go. tips() gathers them
 * afresh from the scene, oldest first. It gives plain pointers that do not keep a tip alive, so
 * the tests ask again after a wait.
 */
#include "Stage.h"
#include "engine/Director.h"
#include "engine/EffectFile.h"
#include "engine/Text.h"
#include "ui/WidgetFightPowerTip.h"
#include "ui/WidgetTip.h"

using engine::Node;

namespace {

struct TipTest : Stage {
    TipTest() {
        useSample();
        start();
    }
    // From the oldest to the newest.
    std::vector<Node*> tips() {
        std::vector<Node*> result;
        // Tips hang below scene children with a z order of 4500; other children are passed over.
        for (const auto& child : scene()->getChildren())
            if (child->getLocalZ() == 4500)
                for (const auto& tip : child->getChildren())
                    result.push_back(tip);
        return result;
    }
    static Node* scene() { return engine::Director::get().getScene(); }
    static std::string words(Node* tip) {
        return dynamic_cast<engine::Text&>(*tip->getChildren()[0]).getString();
    }
};

}  // namespace

TEST_F(TipTest, MakeRoomForEachOtherAndGo) {
    float start = engine::Director::get().getVisibleSize().height / 6;
    for (const char* text : {"one", "two", "three", "four"}) {
        WidgetTip::ShowTip(text);
        wait(0.2f);
    }
    ASSERT_EQ(tips().size(), 4u);
    EXPECT_FALSE(tips()[0]->isVisible());
    for (size_t i = 1; i < 4; ++i) {
        EXPECT_TRUE(tips()[i]->isVisible());
        // The newest stands at a sixth of the height, the older ones 50 higher each: start + 100,
        // + 50 and + 0 for i = 1, 2, 3. The oldest is hidden but still in the tree.
        EXPECT_NEAR(tips()[i]->getPositionY(), start + 50 * float(3 - i), 0.1f);
    }
    EXPECT_EQ(words(tips()[3]), "four");
    wait(1.7f);
    // About 2.5 seconds have passed since the first tip. The third is 2.1 seconds old and gone,
    // the fourth at 1.9 is still there; 0.3 later it is gone too.
    EXPECT_EQ(tips().size(), 1u);
    wait(0.3f);
    EXPECT_TRUE(tips().empty());
    WidgetTip::ShowTip("again");
    EXPECT_EQ(tips().size(), 1u);
}

TEST_F(TipTest, ThePlateIsAsLargeAsTheWords) {
    auto plateOf = [this](const std::string& text) {
        WidgetTip::ShowTip(text);
        engine::Text& words = dynamic_cast<engine::Text&>(*tips().back()->getChildren()[0]);
        engine::Size plate = tips().back()->getContentSize();
        EXPECT_LT(words.getContentSize().width, plate.width + 1);
        EXPECT_LT(words.getContentSize().height, plate.height);
        return plate;
    };
    engine::Size usual = plateOf("x");
    engine::Size wide = plateOf("Nobody has ever seen as much gold as that.");
    // A longer line widens the plate at the same height; the story below makes it higher.
    EXPECT_EQ(wide.width, 650);
    EXPECT_EQ(wide.height, usual.height);
    std::string story;
    for (int i = 0; i < 30; ++i)
        story += "and then ";
    EXPECT_GT(plateOf(story).height, usual.height);

    WidgetTip::ShowTip("");
    // The empty tip is logged and not shown, so the count stays at the three from above.
    EXPECT_EQ(tips().size(), 3u);
    EXPECT_EQ(logged("conten is empty"), 1);
}

TEST_F(TipTest, RisenPowerStandsInItsEffect) {
    engine::EffectFile effect;
    engine::EffectFile::Part number;
    number.className = "Sprite";
    number.memberTarget = 1;
    number.memberName = "mFighterNumSprite";
    effect.root.className = "WidgetFightPowerTipEffect";
    effect.root.children = {number};
    package.file("ql_resource/effect/ui/public_zhanlitisheng_01.effect", effect.write());
    package.file("ql_resource/ui/font/zhandouli_shuzi.png",
                 *engine::Files::get().read("ql_resource/ui/style/button.png"));

    WidgetFightPowerTip::ShowTip(0);
    EXPECT_TRUE(tips().empty());
    WidgetFightPowerTip::ShowTip(1111);
    WidgetFightPowerTip::ShowTip(20);
    ASSERT_EQ(tips().size(), 2u);
    // Two more digits make the picture 24 wider, which is 12 for each digit and 32 besides: 4 x 12
    // + 32 = 80, and 2 x 12 + 32 = 56.
    EXPECT_EQ(tips()[0]->getChildren()[0]->getChildren()[0]->getContentSize(), engine::Size(80, 36));
    EXPECT_EQ(tips()[1]->getChildren()[0]->getChildren()[0]->getContentSize(), engine::Size(56, 36));
    wait(1.8f);
    EXPECT_TRUE(tips().empty());
}
