/*
 * Walks through the built package and loads its windows, figures, effects and fonts with the
 * engine's own loaders, so the package has to be built before these tests run. SetUp points Files
 * at the package and TearDown takes that back, as Files is shared by the whole process. The files
 * method supplies the names to try, and LogLines collects what the engine complains about, so a
 * load that succeeds with complaints still fails its test.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

#include "engine/BitmapFont.h"
#include "engine/Driver.h"
#include "engine/EffectFile.h"
#include "engine/Files.h"
#include "engine/Layout.h"
#include "engine/Particles.h"
#include "engine/Skeleton.h"
#include "engine/SpriteFrames.h"
#include "engine/Text.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"

using namespace engine;

namespace {

// The package that the build makes, as the game sees it.
struct PackageTest : testing::Test {
    const std::filesystem::path root = std::filesystem::path(testpaths::kBinaries) / "package";
    Driver driver;

    void SetUp() override { Files::get().setPackageRoot(root.string()); }
    void TearDown() override { Files::get().setPackageRoot(""); }

    std::vector<std::string> files(const std::string& folder, const std::string& kind) {
        std::vector<std::string> result;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder))
            if (entry.path().extension() == kind)
                result.push_back(std::filesystem::relative(entry.path(), root).string());
        // Directories are walked in no fixed order, so sorting keeps failures in the same order on
        // every machine. The names are relative to the package root, as the loaders expect them. A
        // missing folder makes the iterator throw.
        std::sort(result.begin(), result.end());
        return result;
    }
};

}  // namespace

// The engine says so when a picture, font or animation of a window is missing.
TEST_F(PackageTest, WindowsHaveAllThatTheyShow) {
    for (const std::string& file : files("ql_resource/ui", ".LayoutJson")) {
        LogLines log;
        EXPECT_TRUE(layout::load(file)) << file;
        // The message after << is only evaluated when the check fails, and then there is a first
        // line to show.
        EXPECT_TRUE(log.lines.empty()) << file << ": " << log.lines[0];
        drainPool();
    }
}

TEST_F(PackageTest, FiguresMoveAsBattlesAskForIt) {
    const std::vector<std::string> bones = {"root", "st-1", "buff-m", "buff-t", "hand"};
    // What code names by itself; the rest stands in the table of looks.
    const std::vector<std::string> people = {"stand",   "move",     "attack", "skill", "cast",  "hit",
                                             "death",   "dizzy",    "win",    "fail",  "enter", "rush",
                                             "hit-fly", "floating", "fall",   "get-up"};
    const std::vector<std::string> buildings = {"stand", "attack", "hit", "death"};
    std::vector<std::string> all = files("ql_resource/skeleton", ".json");
    // With no figures at all the loop below would pass without having checked anything.
    ASSERT_FALSE(all.empty());
    for (const std::string& file : all) {
        LogLines log;
        // Cutting four letters drops "json" but keeps the dot, so a/b.json leads to a/b.plist
        // beside it.
        Ref<SkeletonAtlas> atlas = SkeletonAtlas::load(file.substr(0, file.size() - 4) + "plist");
        Ref<SkeletonData> data = atlas ? SkeletonData::load(file, atlas) : nullptr;
        // Loading can fail without a word in the log, so the message must not assume that there is
        // a first line.
        ASSERT_TRUE(data && log.lines.empty()) << file << ": " << (log.lines.empty() ? "" : log.lines[0]);
        Ref<Skeleton> figure = Skeleton::create(data);
        for (const std::string& bone : bones)
            EXPECT_TRUE(figure->findBone(bone)) << file << ": " << bone;
        // Whatever can move is held to the list for people, and anything else to the four
        // animations of buildings.
        bool walks = figure->hasAnimation("move");
        for (const std::string& animation : walks ? people : buildings)
            EXPECT_TRUE(figure->hasAnimation(animation)) << file << ": " << animation;
        // An attack without its moment hits nothing.
        std::set<std::string> hits;
        figure->setEventListener(
            [&](int, const std::string& animation, const std::string&) { hits.insert(animation); });
        std::vector<std::string> strokes = {"attack"};
        if (walks) strokes.insert(strokes.end(), {"attack2", "attack3", "skill", "cast"});
        for (const std::string& stroke : strokes) {
            figure->setAnimation(0, stroke, false);
            // Forty steps of 0.05 play two seconds; an event that comes later in the stroke counts
            // as missing.
            for (int i = 0; i < 40; ++i)
                figure->update(0.05f);
            EXPECT_TRUE(hits.count(stroke)) << file << ": " << stroke;
        }
    }
}

TEST_F(PackageTest, FilesThatTablesNameAreThere) {
    // A name needs at least one folder before it: ui/a.png is checked, a plain a.png is not. Being
    // static, the expression is built only once.
    static const std::regex name(R"([\w./-]+/[\w.-]+\.(png|plist|json|effect|wav|mp3|fnt))");
    int count = 0;
    for (const std::string& table : files("ql_resource/data", ".txt")) {
        // The matches point into this string, so it has to outlive the loop over them.
        std::string text = *Files::get().read(table);
        for (std::sregex_iterator it(text.begin(), text.end(), name), end; it != end; ++it, ++count)
            EXPECT_TRUE(Files::get().exists(it->str())) << table << ": " << it->str();
    }
    // Guards against tables or an expression that yield hardly any names, which would let the loop
    // pass unnoticed.
    EXPECT_GT(count, 100);
}

TEST_F(PackageTest, LettersThatTheFontLacksComeFromTheSystem) {
    const char* const word = "Привет, Ω!";
    Text* own = Text::create(word, "ql_resource/ui/font/GameRound.ttf", 30);
    Text* system = Text::create(word, "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 30);
    // Only the comma, the blank and the exclamation mark are its own.
    EXPECT_NEAR(own->getContentSize().width, system->getContentSize().width, 12);
    // Two texts without any letters would have equal widths too, so the width itself has to be
    // plausible.
    EXPECT_GT(own->getContentSize().width, 100);
    drainPool();
}

TEST_F(PackageTest, EffectsAndFontsAreComplete) {
    // One log serves both loops, and the check at the end covers effects and fonts alike.
    LogLines log;
    for (const std::string& file : files("ql_resource/effect", ".effect")) {
        Ref<EffectFile> effect = EffectFile::load(file);
        ASSERT_TRUE(effect && effect->complete) << file;
        for (const std::string& picture : effect->pictures())
            EXPECT_TRUE(Files::get().exists("ql_resource/effect/image/" + picture))
                << file << ": " << picture;
        EffectReader reader("ql_resource/effect/image/");
        // Effects may name a class that the reader cannot make by itself; a plain node is enough
        // to read them through.
        reader.registerClass("WidgetFightPowerTipEffect", [] { return Node::create(); });
        EXPECT_TRUE(reader.read(file)) << file;
    }
    for (const std::string& file : files("ql_resource", ".fnt"))
        EXPECT_TRUE(BitmapFont::load(file)) << file;
    EXPECT_TRUE(log.lines.empty()) << log.lines[0];
    drainPool();
}
