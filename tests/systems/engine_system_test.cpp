/*
 * Starts EngineSystem on folders of its own and checks what it does with downloads, animations and
 * shared pictures. Init() compares the version in the package with the one noted in the settings
 * and decides whether the downloads stay. Animations are built when they are first asked for, from
 * a description that the test provides. Settings, files and caches are written before the call
 * that reads them, and the caches are shared by the whole program.
 */
#include "systems/EngineSystem.h"

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "systems/SettingKeys.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"

using engine::Files;

namespace {

// The order of the members matters: downloads is built from root, and the driver and the settings
// outlive the system that works with them.
struct EngineSystemTest : testing::Test {
    std::string root = std::string(testpaths::kOutput) + "/start/";
    std::string downloads = root + "writable/download/";
    engine::Driver player;
    VariableSystem settings;
    EngineSystem system;
    LogLines log;

    EngineSystemTest() {
        // Removes what an earlier run has left, so that no old download or picture is found.
        Files::removeTree(root);
        Files::makeFolder(root + "package/pictures");
        Files::makeFolder(downloads);
        Files::get().setPackageRoot(root + "package");
        Files::get().setWritablePath(root + "writable");
    }
    // The body runs before the members are destroyed, so the settings and the driver still exist
    // here.
    ~EngineSystemTest() override { system.Destroy(); }

    std::string version() const {
        std::string text;
        settings.GetVariable(SettingKey::kVersion, text);
        return text;
    }
};

}  // namespace

// What was downloaded hides packaged files, unless the package is newer than that.
TEST_F(EngineSystemTest, StaleDownloadsAreThrownAway) {
    struct {
        const char *packaged, *original, *installed;  // null: not noted
        bool keeps;
        const char* expected;
    } cases[] = {
        {"1.0.5", "1.0.3", "1.0.3", false, "1.0.5"},
        {"1.0.5", "1.0.3", "1.0.7", true, "1.0.7"},
        {"1.0.9", "1.0.9", "1.0.10", true, "1.0.10"},
        {"1.0.10", "1.0.9", "1.0.9", false, "1.0.10"},
        {"1.0.5", "1.0.5", "1.0.5.0", true, "1.0.5.0"},
        {"1.0.5", nullptr, nullptr, false, "1.0.5"},  // the settings are lost, or it is the first start
    };
    for (const auto& start : cases) {
        SCOPED_TRACE(std::string(start.packaged) + " over " +
                     (start.installed ? start.installed : "nothing"));
        // The same settings serve all rounds, so all three are written anew. An empty text stands
        // for a version that isn't noted.
        settings.SetVariable(SettingKey::kPackageVersion, start.packaged);
        settings.SetVariable(SettingKey::kOriginalVersion, start.original ? start.original : "");
        settings.SetVariable(SettingKey::kVersion, start.installed ? start.installed : "");
        Files::makeFolder(downloads);
        Files::write(downloads + "old.txt", "downloaded");
        // An unfinished archive shares the fate of the downloads.
        Files::write(root + "writable/tempvemo.zip", "half an archive");
        ASSERT_TRUE(system.Init());
        EXPECT_EQ(Files::get().exists("old.txt"), start.keeps);
        // read() yields an optional, so the empty text asks for a value without content; no value
        // at all would fail.
        EXPECT_EQ(Files::get().read(root + "writable/tempvemo.zip"), start.keeps ? "half an archive" : "");
        EXPECT_EQ(version(), start.expected);
        // Without an original version the start counts as the first one.
        EXPECT_EQ(settings.GetVariable(SettingKey::kIsFirstEnter), !start.original);
        std::string original;
        settings.GetVariable(SettingKey::kOriginalVersion, original);
        // The packaged version is noted as the original in each case, also when the downloads
        // stay.
        EXPECT_EQ(original, start.packaged);
        Files::write(downloads + "new.txt", "");  // the folder is there for the next update
        EXPECT_TRUE(Files::get().exists("new.txt"));
    }
}

TEST_F(EngineSystemTest, AnimationsAreBuiltFromTheirSheets) {
    settings.SetVariable(SettingKey::kPackageVersion, "1.0.0");
    ASSERT_TRUE(system.Init());
    // White, with four bytes per pixel.
    engine::writePng(root + "package/pictures/run.png", 8, 8, std::vector<uint8_t>(8 * 8 * 4, 255));
    Files::write(root + "package/pictures/run.plist",
                 "<plist><dict><key>frames</key><dict><key>run_01.png</key><string>0 0 4 4</string>"
                 "<key>run_02.png</key><string>4 0 4 4</string></dict></dict></plist>");
    int asked = 0;
    // The provider fills in the sheet, the prefix of the frame names and their number, and its
    // return value says whether it knows the animation. With "run" and 3, the frames run_01.png to
    // run_03.png are looked for.
    system.ProvideAnimations([&](const std::string& name, EngineSystem::AnimationFrames& frames) {
        ++asked;
        frames = {"pictures/run.plist", "run", 3, 0.1f};
        return name == "run";
    });
    engine::FrameAnimation* run = system.GetAnimtionByName("run");
    ASSERT_TRUE(run);
    EXPECT_EQ(run->frames.size(), 2u);  // the third is missing
    EXPECT_TRUE(log.contain("run_03.png"));
    // The second request gets the same object, and the provider isn't asked again.
    EXPECT_EQ(system.GetAnimtionByName("run"), run);
    EXPECT_EQ(asked, 1);
    // The frames are filled in for this name too, but the provider returns false, and that
    // decides.
    EXPECT_FALSE(system.GetAnimtionByName("fly"));
    EXPECT_TRUE(log.contain("Missing Animation File[fly]"));
    engine::FrameAnimations::destroy();
}

TEST_F(EngineSystemTest, SharedPicturesOutliveATidyUp) {
    settings.SetVariable(SettingKey::kPackageVersion, "1.0.0");
    ASSERT_TRUE(system.Init());
    for (const char* name : {"kept.png", "sheet.png", "other.png"})
        engine::writePng(root + "package/pictures/" + name, 4, 4, std::vector<uint8_t>(4 * 4 * 4, 255));
    Files::write(root + "package/pictures/sheet.plist",
                 "<plist><dict><key>frames</key><dict><key>piece</key><string>0 0 4 4</string></dict></dict>"
                 "</plist>");
    engine::TextureCache& cache = engine::TextureCache::get();
    // The flag marks a sheet, whose pieces are loaded with it. A picture that doesn't exist must
    // not keep the others from loading.
    system.Init_Second({{"pictures/kept.png", false}, {"pictures/sheet.plist", true}, {"none.png", false}});
    // Loaded past the system, so nothing protects this one from the tidy-up.
    cache.load("pictures/other.png");
    player.frames();
    system.FreeMemory();
    EXPECT_TRUE(cache.find("pictures/kept.png") && engine::SpriteFrames::get().find("piece"));
    EXPECT_FALSE(cache.find("pictures/other.png"));
    // From here on the system holds the shared pictures no longer, so they leave the caches too.
    system.UnLoadSysResource();
    EXPECT_FALSE(cache.find("pictures/kept.png") || engine::SpriteFrames::get().find("piece"));
}
