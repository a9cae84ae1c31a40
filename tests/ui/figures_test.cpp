/*
 * Puts a hero's skeleton figure into a place twice and checks that the second replaces the first,
 * plays the avatar's idle animation and falls back to it after another one. A hero whose avatar
 * has no row gets no figure but a log line.
 */
#include "ui/Figures.h"
#include "Stage.h"
#include "engine/Director.h"
#include "systems/SkeletonCache.h"
#include "tables/HeroTables.h"
#include "tables/MediaTables.h"

TEST_F(Stage, FiguresGoBackToTheirRest) {
    useSample();
    row(AvatarData::table(), {{"id", "1"}, {"skeletonId", "5"}, {"idle", "stand"}});
    row(HeroItemData::table(), {{"id", "1020"}, {"avatarId", "1"}, {"followTolerance", "0"}});
    row(HeroItemData::table(), {{"id", "1030"}, {"avatarId", "9"}, {"followTolerance", "0"}});
    start();
    SkeletonCache cache;
    cache.ProvideFiles([](int id, SkeletonCache::Files& files) {
        files = {"ql_resource/skeleton/pim.json", "ql_resource/skeleton/pim.plist"};
        return id == 5;
    });
    engine::Node* place = engine::Node::create();
    engine::Director::get().getScene()->addChild(place);
    place->addChild(engine::Node::create());  // what the layout has there stays
    const auto* heroes = TDataManager<HeroItemData>::m_pMySelf;
    showFigure(place, heroes->GetDataByID(1020));
    engine::Skeleton* figure = showFigure(place, heroes->GetDataByID(1020), 0.8f, {5, 10});
    ASSERT_TRUE(figure);
    EXPECT_EQ(place->getChildrenCount(), 2u);
    EXPECT_EQ(figure->getAnimation(), "stand");
    // Even with the loop flag set, "attack" gives way: it still plays after 0.4 s and "stand" is
    // back by 1.4 s.
    figure->setAnimation(0, "attack", true);
    wait(0.4f);
    EXPECT_EQ(figure->getAnimation(), "attack");
    wait(1);
    EXPECT_EQ(figure->getAnimation(), "stand");

    // The old figure goes too, so only the layout's own child remains.
    EXPECT_EQ(showFigure(place, heroes->GetDataByID(1030)), nullptr);
    EXPECT_EQ(place->getChildrenCount(), 1u);
    EXPECT_EQ(logged("has no avatar"), 1);
}
