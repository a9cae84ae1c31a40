/*
 * Tries out the drawing language, the patterns and rules for picture names, the record of written
 * files and the tunes, with small sources written on the spot. Most sources go through store into
 * a file and through lines::readFile into lines, which then feed a Painter, StandIns or makeTune.
 * The tests share one output folder that is not emptied between them, so storing a name again
 * replaces the earlier text.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "sample/art/Draw.h"
#include "sample/art/Figures.h"
#include "sample/art/Sheet.h"
#include "sample/art/StandIns.h"
#include "sample/art/Tune.h"
#include "tests/TestPaths.h"

using namespace art;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct ArtTest : testing::Test {
    const std::string folder = std::string(testpaths::kOutput) + "/art/";

    std::string store(const std::string& name, const std::string& text) {
        std::filesystem::create_directories(folder);
        std::ofstream(folder + name) << text;
        return folder + name;
    }

    // Ten points wide and high, a point for each pixel.
    Layer draw(const std::string& text) {
        Painter painter;
        painter.names = {{"red", "#ff0000"}, {"blue", "#0000ff"}};
        std::vector<Line> lines;
        // Indented lines come inside the line above them, so this loop sees only the outermost
        // ones. A part is kept under its second word, "dot" for "part dot tone".
        for (Line& line : lines::readFile(store("test.art", text)))
            if (line.text.compare(0, 5, "part ") == 0)
                painter.parts[words(line, {})[1].text] = line;
            else
                lines.push_back(line);
        return painter.picture(lines, 10, 10, 1, {});
    }
};

float red(const Layer& layer, int x, int y) {
    return layer.row(y)[x].r;
}
float blue(const Layer& layer, int x, int y) {
    return layer.row(y)[x].b;
}

}  // namespace

TEST_F(ArtTest, ShapesCoverWhatTheyShouldAndHoldTheirDetails) {
    Layer layer = draw(
        "part dot tone\n"
        "  box 0,0 2,2 tone flat\n"
        "box -2.5,0 4,6 red flat\n"
        "  box 0,3 20,2 blue flat\n"
        "dot blue at=3,-3 mirror\n");
    EXPECT_FLOAT_EQ(red(layer, 1, 5), 1);       // inside
    // The box is 4 wide around -2.5 and spans -4.5 to -0.5. With 0 in the middle of ten pixels,
    // its left edge lies at 0.5 and halves pixel 0.
    EXPECT_NEAR(red(layer, 0, 5), 0.5f, 0.01);  // half covered
    EXPECT_FLOAT_EQ(red(layer, 5, 5), 0);
    // Rows count down while y counts up. The stripe spans y 2 to 4 but its box ends at 3, which
    // leaves only row 5 - 3 = 2.
    EXPECT_FLOAT_EQ(blue(layer, 2, 2), 1);  // a detail, as far as its shape reaches
    EXPECT_FLOAT_EQ(blue(layer, 7, 2), 0);
    EXPECT_FLOAT_EQ(blue(layer, 8, 8), 1);  // the part, and its mirror image
    EXPECT_FLOAT_EQ(blue(layer, 1, 8), 1);
}

TEST_F(ArtTest, MistakesAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"circle 0,0 3 red\nbox 0,0 4,4 rde", "test.art:2: \"rde\" is no colour"},
        {"circle 0,0 3", "test.art:1: a colour is missing"},
        {"house red", "no shape or part called \"house\""},
        {"part a x\n  box 0,0 x,x red\na", "test.art:3: a needs x"},
        {"part a\n  a\na", "parts that hold themselves"},
        {"box 0,0 4,4 red colour=3", "there is no \"colour\""},
        {"text 0,0 9 \"open", "a quote is not closed"},
    };
    for (const auto& [source, message] : cases) {
        try {
            draw(source);
            ADD_FAILURE() << source;
        } catch (const Fault& fault) {
            EXPECT_THAT(fault.what(), HasSubstr(message)) << source;
        }
    }
}

TEST_F(ArtTest, OneLineStandsForManyPictures) {
    std::vector<std::string> names;
    // Text before = goes into the name and text after it into $1; gem has no = and serves as both.
    // A range keeps its leading zero in the name but not in $2, so 08 gives 8.
    for (const Variant& variant : variants("{gold=coin yellow,gem}-{08..10}.png"))
        names.push_back(variant.text + ":" + variant.names.at("$1") + ":" + variant.names.at("$2"));
    EXPECT_THAT(names, ElementsAre("gold-08.png:coin yellow:8", "gold-09.png:coin yellow:9",
                                   "gold-10.png:coin yellow:10", "gem-08.png:gem:8", "gem-09.png:gem:9",
                                   "gem-10.png:gem:10"));
}

TEST_F(ArtTest, PicturesThatSomebodyAsksForAreFoundAndDrawnAfterTheirNames) {
    store(
        "ask.cpp",
        "// \"remark/none.png\"\n"
        "load(\"ui/zi_jinbi_72.png\"); load(format(\"ui/frame_%d_90.png\")); load(kFolder + \"_72.png\");\n");
    store("ask.ui", "image A image=item/thing.png\nbutton B images=a/x.png,a/y.png\n");
    // The remark, the name with %d and the bare ending "_72.png" must not be taken for pictures.
    // The set is sorted, which fixes the order to expect.
    std::set<std::string> asked = askedPictures({folder});
    EXPECT_THAT(asked, ElementsAre("a/x.png", "a/y.png", "item/thing.png", "ui/zi_jinbi_72.png"));

    StandIns standIns;
    for (const Line& line : lines::readFile(store("rules.art",
                                                  "word jinbi,gold \"Gold\" coin\n"
                                                  "word shop \"Shop\" bag\n"
                                                  "rule zi 200x44 : words \"$words\"\n"
                                                  "rule * 90x90 : $sign\n")))
        standIns.add(line);
    StandIns::Plan title = standIns.plan("ui/zi_shop_jinbi.png"),
                   icon = standIns.plan("item/goldshop_72.png");
    EXPECT_EQ(title.drawing.text + title.names.at("$words"), "words \"$words\"Shop Gold");
    // gold is a second spelling of jinbi, and is found although nothing parts it from shop.
    EXPECT_EQ(icon.names.at("$sign"), "coin");
    EXPECT_EQ(icon.width, 72);
}

TEST_F(ArtTest, WhatIsNotDescribedAnyMoreIsGoneFromThePackage) {
    std::string old = store("old.png", ""), kept = store("kept.png", "");
    std::string record = store("record", old + "\n" + kept + "\n");
    // The call of wrote has to come before keepRecord, which deletes what the old record lists and
    // nobody has reported as written.
    wrote(kept);
    keepRecord(record);
    EXPECT_FALSE(std::filesystem::exists(old));
    EXPECT_TRUE(std::filesystem::exists(kept));
}

TEST_F(ArtTest, VoicesOfATuneEndTogether) {
    auto length = [&](const char* voices) {
        return makeTune(lines::readFile(store("tune.art", std::string("tune x tempo=120\n") + voices))[0])
            .size();
    };
    // At 120 beats a minute four beats last two seconds, with 22050 values to a second. The harp
    // has 2 + 1 + 1 beats, the drums eight signs of half a beat.
    EXPECT_EQ(length("  harp c4:2 [e4 g4]:1 -:1\n  drums o-x-s-x-\n"), 22050u * 2);
    EXPECT_THROW(length("  harp c4:2\n  bass c2:3\n"), Fault);
    // Parts in their order; what follows the chords lasts as long as they do.
    const std::string parts =
        "  part a\n    chords c am:2 g7:2\n    bass 1:1\n    drums o-s-\n"
        "  part b\n    flute c5:4\n";
    // A chord without a length lasts four beats, so part a has 4 + 2 + 2 = 8 beats or 4 seconds,
    // and part b has 2 seconds: 4 + 2 + 4 = 10. Bass and drums repeat until the chords end.
    EXPECT_EQ(length((parts + "  play a b a\n").c_str()), 22050u * 10);
    EXPECT_THROW(length((parts + "  play a c\n").c_str()), Fault);
    EXPECT_THROW(length("  part a\n    chords c x\n  play a\n"), Fault);
    EXPECT_THROW(length("  part a\n    chords c\n    bass 1:3 1:3\n  play a\n"), Fault);
}
