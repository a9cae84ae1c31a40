/*
 * Writes three small models that share one atlas into an output folder and checks how a cache
 * loads, keeps and frees their skeleton data. The fixture gives the cache two callbacks: one turns
 * an id into file paths, the other tells which ids are still needed. Tests then delete or replace
 * the files, so that an answer can only have come from memory or from a fresh read. Whether data
 * has been freed is seen through weak references, after frames have passed.
 */
#include "systems/SkeletonCache.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/Clock.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"

using engine::Files;
using engine::Ref;
using engine::Skeleton;
using engine::Weak;

namespace {

// The skin's picture "chest" has to be a frame of kAtlas, and "stand" is the animation that
// FreesWhatNobodyShows plays.
constexpr char kFigure[] = R"({"bones": [{"name": "root"}], "parts": [{"name": "chest", "bone": "root"}],
    "skins": {"plain": {"chest": {"picture": "chest"}}}, "animations": {"stand": {"seconds": 1}}})";
constexpr char kAtlas[] = R"(<plist><dict><key>picture</key><string>figures.png</string>
    <key>frames</key><dict><key>chest</key><string>0 0 4 4</string></dict></dict></plist>)";

struct SkeletonCacheTest : testing::Test {
    std::string folder = std::string(testpaths::kOutput) + "/models/";
    engine::Driver player;
    std::set<int> needed;
    SkeletonCache cache;

    // Models 1 to 3 share an atlas.
    SkeletonCacheTest() {
        Files::makeFolder(folder);
        Files::get().alsoReadFrom(folder);
        // 4 x 4 pixels of 4 bytes each make 64 bytes, and the frame in kAtlas covers just this
        // picture.
        engine::writePng(folder + "figures.png", 4, 4, std::vector<uint8_t>(4 * 4 * 4, 255));
        Files::write(folder + "figures.atlas", kAtlas);
        for (const char* name : {"1.json", "2.json", "3.json"})
            Files::write(folder + name, kFigure);
        // Ids 4 to 9 get paths although the fixture writes no files for them; from 10 on the id
        // itself is refused. The tests use both kinds of failure.
        cache.ProvideFiles([this](int id, SkeletonCache::Files& files) {
            files = {folder + std::to_string(id) + ".json", folder + "figures.atlas"};
            return id < 10;
        });
        // The set is read anew at each call, so a test can change it between two clean-ups.
        cache.ProvideNeeded([this] { return needed; });
    }
    ~SkeletonCacheTest() override { cache.Destroy(); }
};

}  // namespace

TEST_F(SkeletonCacheTest, ReadsEachFileOnce) {
    engine::SkeletonData* first = cache.GetSkeletonDataByID(1);
    ASSERT_TRUE(first);
    // With the folder gone, the second request can only be answered from memory.
    Files::removeTree(folder);
    player.frames();
    EXPECT_EQ(cache.GetSkeletonDataByID(1), first);

    // Neither the atlas nor its picture is written again, so models 2 and 3 load only if the cache
    // has kept the atlas.
    Files::makeFolder(folder);
    for (const char* name : {"2.json", "3.json"})
        Files::write(folder + name, kFigure);
    EXPECT_TRUE(cache.GetSkeletonDataByID(2));  // whose atlas is known
    EXPECT_TRUE(cache.RemoveDataByID(1));
    EXPECT_FALSE(cache.RemoveDataByID(1));
    player.frames();
    EXPECT_TRUE(cache.GetSkeletonDataByID(3));  // it is still there for 2
}

TEST_F(SkeletonCacheTest, GetsModelsReadyOneByOne) {
    engine::Clock::setReal();  // with a worker
    LogLines log;
    // One of the models asked for below is loaded already.
    cache.GetSkeletonDataByID(3);
    cache.GetReady({1, 2, 3, 4, 10});           // 4 has no files, 10 is unknown
    EXPECT_TRUE(cache.GetSkeletonDataByID(2));  // somebody does not wait
    // At most 2000 rounds of 5 ms, so a cache that never gets ready fails the test after some ten
    // seconds instead of hanging it.
    for (int i = 0; i < 2000 && cache.IsGettingReady(); ++i) {
        cache.Tick();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_FALSE(cache.IsGettingReady());
    EXPECT_EQ(log.lines.size(), 1u);  // about 4
    // Model 1 was only ever asked for through GetReady, so it must have been loaded before its
    // file went.
    Files::removeTree(folder);
    EXPECT_TRUE(cache.GetSkeletonDataByID(1));

    // Neither 5 nor 6 has files, and only 5 is needed. After the clean-up a single Tick must leave
    // nothing under way.
    needed = {5};
    cache.GetReady({5, 6});
    cache.RemoveRedundantData();
    cache.Tick();
    EXPECT_FALSE(cache.IsGettingReady());
}

TEST_F(SkeletonCacheTest, FreesWhatNobodyShows) {
    Weak<engine::SkeletonData> needy = cache.GetSkeletonDataByID(1);
    Weak<engine::SkeletonData> idle = cache.GetSkeletonDataByID(2);
    Weak<engine::SkeletonData> shown = cache.GetSkeletonDataByID(3);
    // From here on the figure uses the data of model 3, which is not in the needed set and must
    // survive the clean-up all the same.
    Ref<Skeleton> figure = Skeleton::create(shown.get());
    needed = {1};
    cache.RemoveRedundantData();
    player.frames();
    EXPECT_TRUE(needy);
    EXPECT_FALSE(idle);
    ASSERT_TRUE(shown);
    EXPECT_TRUE(figure->setAnimation(0, "stand", true));
    EXPECT_EQ(cache.GetSkeletonDataByID(3), shown.get());  // one more of them

    needed.clear();
    cache.RemoveRedundantData();
    // The figure goes after the clean-up and no other clean-up follows, so model 3 is freed only
    // if the cache holds nothing of it by then.
    figure = nullptr;
    player.frames();
    EXPECT_FALSE(needy || shown);
}

TEST_F(SkeletonCacheTest, AMissingModelIsNoFigure) {
    LogLines log;
    EXPECT_FALSE(cache.GetSkeletonDataByID(10));
    EXPECT_FALSE(cache.GetSkeletonDataByID(4));
    // The refused id is logged by its number, the absent file by its name.
    EXPECT_TRUE(log.contain("model 10") && log.contain("4.json"));
    EXPECT_FALSE(cache.RemoveDataByID(4));
    // A failure is not remembered: once the file is there, the same id loads.
    Files::write(folder + "4.json", kFigure);
    EXPECT_TRUE(cache.GetSkeletonDataByID(4));
}

// An update replaces files: figures made from then on are the new ones.
TEST_F(SkeletonCacheTest, AnUpdateBringsOtherFigures) {
    Ref<engine::SkeletonData> old = cache.GetSkeletonDataByID(1);
    Files::write(folder + "1.json", R"({"height": 7, "bones": [{"name": "root"}]})");
    // Writing over the file changes nothing yet. Only after the resolved paths are purged does the
    // next request read the new file, whose height is 7.
    EXPECT_EQ(cache.GetSkeletonDataByID(1), old);
    Files::get().purgeResolvedPaths();
    ASSERT_TRUE(cache.GetSkeletonDataByID(1));
    EXPECT_EQ(cache.GetSkeletonDataByID(1)->getHeight(), 7);
}
