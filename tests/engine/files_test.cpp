#include <gtest/gtest.h>

#include <fstream>

#include "engine/Config.h"
#include "engine/Files.h"
#include "tests/TestPaths.h"

using engine::Config;
using engine::Files;

namespace {

struct FilesTest : testing::Test {
    std::string root = std::string(testpaths::kOutput) + "/files/";

    void SetUp() override {
        Files::removeTree(root);
        Files::makeFolder(root + "package/ui");
        Files::makeFolder(root + "download/ui");
        Files::get().setPackageRoot(root + "package");
    }
    void TearDown() override { Files::get().setSearchPaths({}); }
};

}  // namespace

TEST_F(FilesTest, DownloadedFilesHidePackagedOnes) {
    Files::write(root + "package/ui/a.txt", "packaged");
    EXPECT_EQ(Files::get().read("ui/a.txt"), "packaged");
    Files::get().setSearchPaths({root + "download"});
    EXPECT_EQ(Files::get().read("ui/a.txt"), "packaged");
    Files::write(root + "download/ui/a.txt", "newer");
    Files::get().purgeResolvedPaths();
    EXPECT_EQ(Files::get().read("ui/a.txt"), "newer");
    EXPECT_FALSE(Files::get().read("ui/none.txt"));
}

TEST_F(FilesTest, NamesFromOutsideStayInside) {
    EXPECT_TRUE(Files::isSafeName("ql_resource/ui/a..b.png"));
    for (const char* name : {"", "/etc/passwd", "a/../../b", "..", "a\\b", "http://x/y"})
        EXPECT_FALSE(Files::isSafeName(name)) << name;
}

TEST_F(FilesTest, ConfigurationValuesHaveTypesAndDefaults) {
    Files::write(
        root + "package/config.plist",
        "<plist><dict><key>ShowFPS</key><true/><key>fighter.shaketime</key><real>0.25</real>"
        "<key>MaxEffectSound</key><integer>18</integer><key>odd</key><string>x</string></dict></plist>");
    Config config;
    ASSERT_TRUE(config.load());
    EXPECT_TRUE(config.getBool("ShowFPS"));
    EXPECT_FLOAT_EQ(config.getFloat("fighter.shaketime"), 0.25f);
    EXPECT_EQ(config.getInt("MaxEffectSound"), 18);
    EXPECT_EQ(config.getInt("odd", 7), 7);
    EXPECT_EQ(config.getString("absent"), "");
    Files::write(root + "package/config.plist", "<plist><dict>");
    EXPECT_FALSE(config.load());
    EXPECT_EQ(config.getInt("MaxEffectSound"), 18);
}

// The newest content counts, whoever asks and whenever it reaches the disk.
TEST(Files, WritesBehindTheGame) {
    const std::string path = std::string(testpaths::kOutput) + "/later.txt";
    for (int i = 0; i < 200; ++i) {
        Files::writeLater(path, std::to_string(i));
        EXPECT_EQ(Files::get().read(path), std::to_string(i));
    }
    Files::finishWriting();
    std::string onDisk;
    std::getline(std::ifstream(path), onDisk);
    EXPECT_EQ(onDisk, "199");
}
