/*
 * Checks how the story's map loads and drops its tiles and when it reports that a chapter is
 * reached. A small world is written into the tables, then a map is made for a given device model.
 * On one model the map slides and gathers its tiles over time; on the other it jumps and holds
 * just the tile in view. Arrivals come through the callback given to the map and are collected in
 * order.
 */
#include "windows/adventure/JourneyWindow/WorldMap.h"

#include "engine/Director.h"
#include "state/JourneySceneDataManager.h"
#include "systems/AppServices.h"
#include "tables/JourneyGroupTables.h"
#include "tables/JourneyTables.h"
#include "tables/MapTables.h"
#include "tests/ui/SmallGame.h"
#include "ui/GuideSystem.h"

namespace {

// Four tiles in a row, each as wide as the screen; a chapter on the first, the second and the fourth. The
// last tile shows the same picture as the first.
struct MapOfFour : SmallGame, testing::Test {
    GuideSystem guides;
    std::vector<int> arrivals;

    MapOfFour() : SmallGame("world_map_test") {
        useSample();
        row(WorldMapData::table(),
            {{"id", "1"},
             {"picture", "foreshore.png;wreck-roads.png;wreck-roads.png;foreshore.png"},
             {"size", "1136|640;1136|640;1136|640;1136|640"}});
        // Chapters stand at 0, 1136 and 3408, which is three times 1136: the third tile has no
        // chapter, and the third chapter is on the fourth tile.
        for (const auto& [chapter, x] : {std::pair("1", "0"), std::pair("2", "1136"), std::pair("3", "3408")})
            row(JourneyGroupData::table(), {{"id", chapter},
                                            {"name", "Chapter"},
                                            {"description", "Chapter"},
                                            {"stageId", "1"},
                                            {"diamondReward", "2|0|50"},
                                            {"chapter", chapter},
                                            {"mapPosition", std::string(x) + ";0"},
                                            {"diamondPosition", "0;0"}});
        row(JourneySingleData::table(), {{"id", "1"}, {"name", "Pier"}, {"heroPosition", "0,0"}});
        start();
        journey().setCurrentJourneyType(JourneyType::Normal);
    }
    WorldMap* show(const char* device) {
        // The model has to be set before the map is made, as it decides how the map behaves.
        AppServices::get().m_strDeviceModel = device;
        WorldMap* map = WorldMap::create(1, [this](int chapter) { arrivals.push_back(chapter); });
        engine::Director::get().getScene()->addChild(map);
        return map;
    }
    // The map's first child holds the tiles.
    static size_t tilesOf(WorldMap* map) { return map->getChildren()[0]->getChildrenCount(); }
};

}  // namespace

TEST_F(MapOfFour, TilesComeOneByOne) {
    for (int visit : {1, 2}) {  // the second time all pictures are known already
        WorldMap* map = show("Android");
        EXPECT_EQ(tilesOf(map), 1u) << visit;
        // The way to the third chapter leads over the second tile, which therefore has to be there
        // at once.
        map->moveToThe(3);
        EXPECT_EQ(tilesOf(map), 2u) << "nobody looks at a hole";
        // He is called back before he gets to the third chapter, so that one is never reported.
        map->moveToThe(2);
        wait(0.5f);
        EXPECT_EQ(tilesOf(map), 4u) << visit;
        // The map moves left by the chapter's place, so the second chapter at 1136 gives -1136.
        EXPECT_EQ(map->getPositionX(), -1136);
        map->removeFromParent();
    }
    EXPECT_EQ(arrivals, (std::vector<int>{1, 2, 1, 2})) << "he never arrived at the third";
}

TEST_F(MapOfFour, FastDevicesKeepWhatCanBeSeen) {
    WorldMap* map = show("iPhone9,1");
    frames(5);
    EXPECT_EQ(tilesOf(map), 1u);
    // No frame runs after this call: the arrival and the change of tiles are already done when it
    // returns.
    map->moveToThe(2);
    EXPECT_EQ(arrivals, (std::vector<int>{1, 2}));
    EXPECT_EQ(tilesOf(map), 1u);
    // The first tile's picture leaves the cache along with it, even though the fourth tile would
    // use it again.
    EXPECT_EQ(engine::TextureCache::get().find("ql_resource/image/worldmap/foreshore.png"), nullptr);
}
