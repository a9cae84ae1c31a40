/*
 * Checks how names are resolved to files, which names are refused, how typed configuration values
 * are read, and how gathered or delayed content stands in for the disk. The tests work on real
 * folders below the test output directory, while the lookup state sits in one shared Files object.
 * The fixture therefore builds its folders and sets the package root before a test and resets the
 * search paths after it. Within a test the order of writing, gathering and purging decides which
 * content a read returns.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include "engine/Config.h"
#include "engine/Files.h"
#include "tests/TestPaths.h"

using engine::Config;
using engine::Files;

namespace {

struct FilesTest : testing::Test {
    std::string root = std::string(testpaths::kOutput) + "/files/";

    void SetUp() override {
        // The old tree goes first, so that files left by an earlier test or run cannot answer a
        // lookup.
        Files::removeTree(root);
        Files::makeFolder(root + "package/ui");
        Files::makeFolder(root + "download/ui");
        Files::get().setPackageRoot(root + "package");
    }
    void TearDown() override { Files::get().setSearchPaths({}); }  // which forgets what was gathered
};

}  // namespace

TEST_F(FilesTest, DownloadedFilesHidePackagedOnes) {
    Files::write(root + "package/ui/a.txt", "packaged");
    EXPECT_EQ(Files::get().read("ui/a.txt"), "packaged");
    Files::get().setSearchPaths({root + "download"});
    // The download folder is searched now but has no such file yet, so the lookup falls through to
    // the package.
    EXPECT_EQ(Files::get().read("ui/a.txt"), "packaged");
    Files::write(root + "download/ui/a.txt", "newer");
    // The name was already resolved to the packaged file; purging makes the next read search the
    // folders again.
    Files::get().purgeResolvedPaths();
    EXPECT_EQ(Files::get().read("ui/a.txt"), "newer");
    EXPECT_FALSE(Files::get().read("ui/none.txt"));
}

TEST_F(FilesTest, NamesFromOutsideStayInside) {
    // Two dots within a component are accepted; ".." standing as a whole component is refused.
    EXPECT_TRUE(Files::isSafeName("ql_resource/ui/a..b.png"));
    for (const char* name : {"", "/etc/passwd", "a/../../b", "..", "a\\b", "http://x/y"})
        EXPECT_FALSE(Files::isSafeName(name)) << name;

    // This lies one level above the package root. From there "ui/../../secret.txt" goes down one
    // folder and up two, which ends exactly here.
    Files::write(root + "secret.txt", "secret");
    Files::write(root + "package/ui/a.txt", "packaged");
    Files& files = Files::get();
    // The last entry is inside the package but is a folder, and folders do not count as files.
    for (const std::string& name :
         {root + "secret.txt", root + "package/../secret.txt", std::string("ui/../../secret.txt"),
          std::string("/proc/self/pagemap"), std::string("/proc/self/status"), root + "package/ui"}) {
        EXPECT_FALSE(files.exists(name)) << name;
        EXPECT_FALSE(files.read(name)) << name;
        EXPECT_EQ(files.pictureSize(name), engine::Size()) << name;
    }
    EXPECT_EQ(files.read(root + "package/ui/a.txt"), "packaged");
    // The full path refused in the loop is answered once its folder has been added.
    files.alsoReadFrom(root);
    EXPECT_EQ(files.read(root + "secret.txt"), "secret");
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
    // The value is there but is text, so the caller's default of 7 comes back.
    EXPECT_EQ(config.getInt("odd", 7), 7);
    EXPECT_EQ(config.getString("absent"), "");
    // A failed load leaves the earlier values alone, hence the 18 below.
    Files::write(root + "package/config.plist", "<plist><dict>");
    EXPECT_FALSE(config.load());
    EXPECT_EQ(config.getInt("MaxEffectSound"), 18);
}

// What was gathered answers without the disk: the files may even be gone. An update's files count as soon as
// they are gathered, not before.
TEST_F(FilesTest, GatheredFilesNeedNoDisk) {
    Files& files = Files::get();
    const std::string large(300000, 'x');
    // The picture headers hold zero bytes, so the length is given; from the pointer alone the
    // string would end at the first zero.
    const std::string jpeg("\xFF\xD8\xFF\xE0\0\4ab\xFF\xC0\0\x0B\x08\0\x28\0\x50\1\1\x11\0\xFF\xD9padding",
                           30);
    const std::string webp("RIFF\x16\0\0\0WEBPVP8L\x0A\0\0\0\x2F\x4F\xC0\x09\0\0\0\0\0\0", 30);
    const std::string png("\x89PNG\r\n\x1a\n\0\0\0\x0DIHDR\0\0\0\x50\0\0\0\x28\x08\6\0\0\0", 30);
    // All three pictures are named .png whatever their format, so their size has to come from the
    // bytes and not from the ending.
    const std::map<std::string, std::string> contents = {
        {"ui/a.txt", "packaged"}, {"ui/large.json", large},     {"empty", ""},
        {"short", "RIF"},         {"ui/jpeg.png", jpeg},        {"ui/webp.png", webp},
        {"ui/png.png", png},      {"tune.ogg", "OggS and more"}};
    for (const auto& [name, content] : contents)
        Files::write(root + "package/" + name, content);
    files.setSearchPaths({root + "download"});
    // Gathering goes on in the background, so the test polls until it is over.
    auto gather = [&] {
        files.gather();
        while (files.isGathering())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    gather();
    Files::write(root + "download/ui/a.txt", "newer");
    Files::removeTree(root + "package");
    for (const char* name : {"ui/a.txt", "ui/large.json", "empty", "short"}) {
        EXPECT_EQ(files.read(name), contents.at(name)) << name;
        EXPECT_EQ(files.read(root + "package/" + name), contents.at(name)) << name;
        EXPECT_EQ(files.fullPath(name), root + "package/" + name);
    }
    EXPECT_EQ(files.read("ui//./a.txt"), "packaged");
    for (const char* name : {"ui/jpeg.png", "ui/webp.png", "ui/png.png"})
        EXPECT_EQ(files.pictureSize(name), engine::Size(80, 40)) << name;
    EXPECT_FALSE(files.read("tune.ogg"));  // sounds stay on the disk
    EXPECT_FALSE(files.exists("ui/none.txt"));

    // Only a change of the number is checked, not its direction.
    const unsigned before = files.generation();
    gather();
    EXPECT_NE(files.generation(), before);
    // The package folder is gone by now, so the second gathering finds the downloaded file alone
    // and forgets the large one.
    EXPECT_EQ(files.read("ui/a.txt"), "newer");
    EXPECT_FALSE(files.exists("ui/large.json"));
}

// The newest content counts, whoever asks and whenever it reaches the disk.
TEST(Files, WritesBehindTheGame) {
    const std::string path = std::string(testpaths::kOutput) + "/later.txt";
    Files::get().setWritablePath(testpaths::kOutput);
    for (int i = 0; i < 200; ++i) {
        Files::writeLater(path, std::to_string(i));
        // The write may still be pending, yet the read has to return the value just handed over.
        EXPECT_EQ(Files::get().read(path), std::to_string(i));
    }
    // After this the file is read with a plain stream, past Files, so that only what reached the
    // disk counts.
    Files::finishWriting();
    std::string onDisk;
    std::getline(std::ifstream(path), onDisk);
    EXPECT_EQ(onDisk, "199");
}
