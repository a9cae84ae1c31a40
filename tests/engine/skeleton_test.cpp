/*
 * Writes a small figure, made of a picture, an atlas and a JSON text, and plays it to check
 * listeners, bones, sharing of data, error lines and finally pixels. The fixture loads the figure
 * anew for each test and its listeners write what they hear into one list; take() returns that
 * list and empties it, so a check sees what came since the last one. Time passes through a driver
 * with frames of 0.05 s or through single long steps of the Director. The tests without the
 * fixture write the files themselves first.
 */
#include "engine/Skeleton.h"

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"

using namespace engine;

namespace {

// Positions add up along the parents: the body stands at 0, 60 and the hand at 20, 60, with the
// fist 5 further out. In "attack" the body turns to 90 degrees and back within a second, while
// "turn" holds one key from the start. DamageIsOneLineThatNamesIt looks for pieces of this text,
// so a change of spacing or order here has to be made there too.
const char* const kFigure = R"({
    "height": 120,
    "bones": [
        {"name": "root", "at": [0, 10]},
        {"name": "body", "parent": "root", "at": [0, 50]},
        {"name": "hand", "parent": "body", "at": [20, 0]}
    ],
    "parts": [{"name": "chest", "bone": "body"}, {"name": "fist", "bone": "hand"}],
    "skins": {
        "plain": {"chest": {"picture": "red"}, "fist": {"picture": "green", "at": [5, 0]}},
        "royal": {"chest": {"picture": "blue"}, "fist": null}
    },
    "animations": {
        "stand": {"seconds": 1},
        "attack": {"bones": {"body": {"rotation": [[0, 0], [0.5, 90], [1, 0]]}},
                   "events": [[0, "xuli"], [0.4, "hit"], [1, "last"]]},
        "turn": {"bones": {"body": {"rotation": [[0, 90]], "at": [[0, 5, 0]]}}}
    }
})";

// A turned picture is given by its upright size. Blue is 20 by 40 but lies in the file as 40 by
// 20, just as writeFigure() paints it.
const char* const kAtlas = R"(<plist><dict>
    <key>picture</key><string>figure.png</string>
    <key>frames</key><dict>
        <key>red</key><string>0 0 20 40</string>
        <key>green</key><string>20 0 10 10</string>
        <key>blue</key><string>20 10 20 40 turned</string>
    </dict>
</dict></plist>)";

// Asking for the path also lets files be read from there, so no test has to do that on its own.
std::string folder() {
    const std::string path = std::string(testpaths::kOutput) + "/skeleton/";
    Files::get().alsoReadFrom(path);
    return path;
}

void writeFigure() {
    Files::makeFolder(folder());
    // All white to begin with, so reading beyond the edge of a part would show a colour that no
    // part has.
    std::vector<uint8_t> pixels(64 * 64 * 4, 255);
    auto fill = [&](int x, int y, int width, int height, Color4B color) {
        for (int row = y; row < y + height; ++row)
            for (int column = x; column < x + width; ++column)
                std::memcpy(&pixels[size_t(row * 64 + column) * 4], &color, 4);
    };
    fill(0, 0, 20, 40, {255, 0, 0, 255});
    fill(20, 0, 10, 10, {0, 255, 0, 255});
    fill(20, 10, 40, 20, {0, 0, 255, 255});
    writePng(folder() + "figure.png", 64, 64, pixels);
    Files::write(folder() + "figure.atlas", kAtlas);
    Files::write(folder() + "figure.json", kFigure);
}

struct SkeletonTest : testing::Test {
    // Runs before the first fixture is made, which matters because the figure is loaded while the
    // fixture's members are set up.
    static void SetUpTestSuite() { writeFigure(); }

    Driver driver{0.05f};
    Ref<Skeleton> figure = Skeleton::create(folder() + "figure.json", folder() + "figure.atlas");
    std::vector<std::string> heard;

    void SetUp() override {
        // A fatal failure here keeps the test body from running, so no test goes on with a null
        // figure.
        ASSERT_TRUE(figure);
        Director::get().getScene()->addChild(figure);
        figure->setStartListener([this](int, const std::string& name) { heard.push_back("start " + name); });
        figure->setEndListener([this](int, const std::string& name) { heard.push_back("end " + name); });
        figure->setCompleteListener(
            [this](int, const std::string& name) { heard.push_back("complete " + name); });
        figure->setEventListener([this](int, const std::string& name, const std::string& event) {
            heard.push_back(name + ": " + event);
        });
    }
    std::vector<std::string> take() { return std::exchange(heard, {}); }
};

using Heard = std::vector<std::string>;

}  // namespace

TEST_F(SkeletonTest, SettingAnAnimationEndsTheOldOneFirst) {
    EXPECT_TRUE(figure->setAnimation(0, "stand", true));
    EXPECT_EQ(take(), Heard({"start stand"}));
    // A refused call leaves the running animation alone and tells nobody: "stand" goes on, and the
    // next list begins with its end.
    EXPECT_FALSE(figure->setAnimation(0, "", false));
    EXPECT_FALSE(figure->setAnimation(0, "no such thing", false));
    EXPECT_FALSE(figure->setAnimation(-1, "stand", false));
    EXPECT_EQ(figure->getAnimation(), "stand");
    EXPECT_TRUE(figure->setAnimation(0, "attack", false));
    EXPECT_EQ(take(), Heard({"end stand", "start attack"}));

    // Whoever sets another one when the old one ends has the last word.
    figure->setEndListener([this](int, const std::string& name) {
        heard.push_back("end " + name);
        figure->setEndListener({});
        figure->setAnimation(0, "turn", false);
    });
    figure->setAnimation(0, "stand", true);
    EXPECT_EQ(take(), Heard({"end attack", "start turn"}));
    EXPECT_EQ(figure->getAnimation(), "turn");
}

TEST_F(SkeletonTest, EventsComeInOrderAndBeforeTheEnd) {
    figure->setAnimation(0, "attack", false);
    take();
    // 0.3 s, short of the hit at 0.4. The event at time 0 comes with the first frame and not from
    // setAnimation(), whose messages were taken before.
    driver.frames(6);
    EXPECT_EQ(take(), Heard({"attack: xuli"}));
    // Two more seconds. An event at the very end comes before the completion, and without a loop
    // both come once.
    driver.frames(40);
    EXPECT_EQ(take(), Heard({"attack: hit", "attack: last", "complete attack"}));
    EXPECT_EQ(figure->getAnimation(), "attack");  // its last pose stays

    // One long frame holds a whole pass and a half of a loop.
    figure->setAnimation(0, "attack", true);
    take();
    Director::get().step(1.5f, false);
    EXPECT_EQ(take(), Heard({"attack: xuli", "attack: hit", "attack: last", "complete attack", "attack: xuli",
                             "attack: hit"}));
}

TEST_F(SkeletonTest, AQueuedAnimationFollowsTheEnd) {
    figure->setAnimation(0, "attack", true);
    // Due 0.25 s after the end of the pass, at 1.25 s.
    figure->addAnimation(0, "stand", true, 0.25f);
    take();
    driver.wait(1.2f);
    // Something waits in the queue, so the loop doesn't begin again after its first second: at 1.2
    // s no second "xuli" has followed.
    EXPECT_EQ(take().back(), "complete attack");
    driver.wait(0.1f);
    EXPECT_EQ(take(), Heard({"end attack", "start stand"}));
    figure->clearTrack(0);
    EXPECT_EQ(take(), Heard({"end stand"}));
    EXPECT_EQ(figure->getAnimation(), "");
}

TEST_F(SkeletonTest, ListenersMayChangeOrRemoveTheFigure) {
    driver.frames(1);
    figure->setEventListener([this](int, const std::string&, const std::string& event) {
        heard.push_back(event);
        // Changes the track while one long step is still handing out events. The rest of the old
        // animation must be dropped, or "last" would come after "start stand".
        if (event == "hit") figure->setAnimation(0, "stand", true);
    });
    figure->setAnimation(0, "attack", false);
    take();
    Director::get().step(3, false);
    EXPECT_EQ(take(), Heard({"xuli", "hit", "end attack", "start stand"}));  // no "last", no complete

    // Doesn't keep the figure alive, so it shows below whether the figure is really gone.
    Weak<Skeleton> weak = figure;
    figure->setCompleteListener([this](int, const std::string&) {
        heard.push_back("gone");
        figure->removeFromParent();
        // Drops the last reference from inside the figure's own update. The figure has to last
        // until that is done, and no further completion may come although the step holds several
        // passes.
        figure = nullptr;
    });
    Director::get().step(5, false);
    EXPECT_EQ(take(), Heard({"gone"}));
    EXPECT_FALSE(weak);
}

TEST_F(SkeletonTest, BonesMoveWithTheAnimation) {
    EXPECT_FALSE(figure->findBone("buff-m"));
    const Skeleton::Bone* hand = figure->findBone("hand");
    ASSERT_TRUE(hand);
    EXPECT_EQ(Vec2(hand->x, hand->y), Vec2(20, 0));
    EXPECT_EQ(Vec2(hand->worldX, hand->worldY), Vec2());  // before the first update
    driver.frames(1);
    // 0 + 0 + 20 across and 10 + 50 + 0 upwards.
    EXPECT_EQ(Vec2(hand->worldX, hand->worldY), Vec2(20, 60));
    figure->setAnimation(0, "turn", false);
    driver.frames(1);
    // The body has moved 5 to the right and stands at 5, 60. Turned by 90 degrees, the hand's 20
    // to the right become 20 down, which gives 5, 40.
    EXPECT_NEAR(hand->worldX, 5, 0.001f);  // the body turned clockwise: the hand points down
    EXPECT_NEAR(hand->worldY, 40, 0.001f);
    EXPECT_NEAR(hand->worldRotation, 90, 0.001f);

    // A second track moves what it names and leaves the rest alone.
    figure->setAnimation(1, "attack", false);
    // After 0.5 s the second track is at its peak of 90, the same angle that the first one holds.
    driver.frames(10);
    EXPECT_NEAR(hand->worldRotation, 90, 0.001f);
    driver.frames(20);
    EXPECT_NEAR(hand->worldRotation, 0, 0.001f);
    // "attack" ends at 0 degrees but has no position for the body, so the 5 from "turn" stay: 5 +
    // 20.
    EXPECT_NEAR(hand->worldX, 25, 0.001f);
}

TEST_F(SkeletonTest, FrozenOrInSlowMotion) {
    figure->setTimeScale(0);
    figure->setAnimation(0, "attack", false);
    take();
    driver.wait(3);
    // At a scale of 0 not even the event at time 0 comes.
    EXPECT_EQ(take(), Heard());
    figure->setTimeScale(0.5f);
    Director::get().scheduler().setTimeScale(0.5f);
    driver.wait(1.5f);  // 0.375 s for the figure
    EXPECT_EQ(take(), Heard({"attack: xuli"}));
    // Both scales multiply, so these 0.2 s are 0.05 s for the figure: 0.425 s in all, just past
    // the hit at 0.4.
    driver.wait(0.2f);
    EXPECT_EQ(take(), Heard({"attack: hit"}));
}

TEST_F(SkeletonTest, DataIsSharedAndFreedByItsLastOwner) {
    Ref<Skeleton> other = Skeleton::create(folder() + "figure.json", folder() + "figure.atlas");
    // The same two files give the same data object, not a copy.
    EXPECT_EQ(other->getData(), figure->getData());
    Weak<SkeletonData> data = figure->getData();
    EXPECT_EQ(data->getHeight(), 120);
    EXPECT_EQ(data->getDuration("attack"), 1);
    EXPECT_LT(data->getDuration("?"), 0);
    other = nullptr;
    // The scene and the fixture both hold the figure, so both have to let go before its data can
    // be freed.
    figure->removeFromParent();
    figure = nullptr;
    driver.frames(1);
    EXPECT_FALSE(data);

    SkeletonAtlas* atlas = SkeletonAtlas::load(folder() + "figure.atlas");
    // The scale applies to all lengths: the height of 120 becomes 60, and the hand stands at 10
    // instead of 20.
    SkeletonData* small = SkeletonData::load(folder() + "figure.json", atlas, 0.5f);
    Ref<Skeleton> half = Skeleton::create(small);
    EXPECT_EQ(small->getHeight(), 60);
    // Works out the world positions without letting time pass; before a first update they are
    // zero.
    half->update(0);
    EXPECT_EQ(half->findBone("hand")->worldX, 10);
}

TEST(SkeletonFiles, DamageIsOneLineThatNamesIt) {
    writeFigure();
    SkeletonAtlas* atlas = SkeletonAtlas::load(folder() + "figure.atlas");
    ASSERT_TRUE(atlas);
    struct Case {
        const char* was;
        const char* is;
        const char* said;
    };
    // Each row puts one mistake into the good text and names what the log must say. The lost comma
    // is noticed on the line after it, the third. A parent has to stand before its children, so
    // "hand" can't be the parent of "body". A key at 1.5 would come after the next one at 1.
    const Case cases[] = {
        {"\"height\": 120,", "\"height\": 120", "line 3"},
        {"\"height\": 120", "\"height\": \"tall\"", "\"height\""},
        {"\"parent\": \"root\"", "\"parent\": \"hand\"", "parent of bone \"body\""},
        {"\"name\": \"hand\"", "\"name\": \"body\"", "a bone has no name of its own"},
        {"\"bone\": \"hand\"", "\"bone\": \"foot\"", "part \"fist\""},
        {"\"fist\": null", "\"foot\": null", "\"foot\""},
        {"[0, 90]], \"at\"", "[0]], \"at\"", "\"rotation\" keys of \"body\""},
        {"[0.5, 90]", "[1.5, 90]", "\"rotation\" keys of \"body\""},
        {"[0.4, \"hit\"]", "[1.4, \"hit\"]", "an event"},
        {"\"body\": {\"rotation\"", "\"leg\": {\"rotation\"", "bone \"leg\""},
    };
    for (const Case& broken : cases) {
        SCOPED_TRACE(broken.is);
        std::string text = kFigure;
        // Replaces the first place where the piece is found. If kFigure no longer held it, find()
        // would return npos and replace() would throw.
        text.replace(text.find(broken.was), std::strlen(broken.was), broken.is);
        Files::write(folder() + "broken.json", text);
        LogLines log;
        EXPECT_FALSE(SkeletonData::load(folder() + "broken.json", atlas));
        // Fatal, because the message of the next check reads the first line.
        ASSERT_EQ(log.lines.size(), 1u);
        EXPECT_TRUE(log.contain("broken.json") && log.contain(broken.said)) << log.lines[0];
    }
    LogLines log;
    EXPECT_FALSE(Skeleton::create("missing.json", folder() + "figure.atlas"));
    EXPECT_FALSE(Skeleton::create(folder() + "figure.json", "missing.atlas"));
    EXPECT_EQ(log.lines.size(), 2u);
}

TEST(SkeletonFiles, TheDocumentedExampleWorks) {
    writeFigure();
    Files::get().alsoReadFrom(testpaths::kSource);
    std::string page = *Files::get().read(std::string(testpaths::kSource) + "/docs/skeletons.md");
    // The opening fence with its language name and line break is 8 characters long, so the example
    // starts right behind it and goes on to the closing fence.
    size_t from = page.find("```json\n") + 8;
    Files::write(folder() + "documented.json", page.substr(from, page.find("```", from) - from));
    std::string atlas = kAtlas;
    // The example asks for pictures by other names, so the regions of the test atlas are renamed
    // to suit it. This relies on the first find of each colour being its key.
    for (const auto& [was, is] : {std::pair("red", "chest"), {"green", "arm"}, {"blue", "chest-golden"}})
        atlas.replace(atlas.find(was), std::strlen(was), is);
    Files::write(folder() + "documented.atlas", atlas);
    LogLines log;
    Skeleton* figure = Skeleton::create(folder() + "documented.json", folder() + "documented.atlas");
    ASSERT_TRUE(figure);
    EXPECT_TRUE(figure->setSkin("golden") && figure->setAnimation(0, "attack", false));
    // A part of the example that the loader complains about would leave a line here, even if the
    // figure still came out.
    EXPECT_EQ(log.lines.size(), 0u);
}

TEST(SkeletonPicture, SkinsMirrorsAndFades) {
    if (!Director::get().openView("test")) GTEST_SKIP() << "no drawing context";
    writeFigure();
    Driver driver;
    // Returns the figure, already in the scene, so that a call can change the one thing it is
    // there to show.
    auto show = [&](Vec2 position) {
        Skeleton* figure = Skeleton::create(folder() + "figure.json", folder() + "figure.atlas");
        figure->setPosition(position);
        Director::get().getScene()->addChild(figure);
        return figure;
    };
    show({100, 100});
    show({200, 100})->setMirrored(true);
    show({300, 100})->setSkin("royal");
    EXPECT_FALSE(show({400, 100})->setSkin("none"));
    show({500, 100})->setOpacity(128);
    show({600, 100})->setAnimation(0, "turn", false);
    show({700, 100})->setColor({0, 0, 0});
    driver.frames(4);
    driver.capture(folder() + "figures.png");
    std::vector<uint8_t> pixels = Director::get().renderer().readPixels(1136, 640);
    auto colorAt = [&](int x, int y) {
        // The rows come from the top while the scene counts upwards, so y is turned around: 160 is
        // row 479. The alpha is set to 255, so the checks compare colour alone.
        const uint8_t* p = &pixels[(size_t(639 - y) * 1136 + size_t(x)) * 4];
        return Color4B(p[0], p[1], p[2], 255);
    };
    const Color4B red(255, 0, 0, 255), green(0, 255, 0, 255), blue(0, 0, 255, 255), nothing(0, 0, 0, 255);
    EXPECT_EQ(colorAt(100, 160), red);
    // The hand's 20 and the fist's 5 to the right of 100. In the mirrored figure at 200 it is at
    // 175 instead of 225.
    EXPECT_EQ(colorAt(125, 160), green);
    EXPECT_EQ(colorAt(175, 160), green);
    EXPECT_EQ(colorAt(225, 160), nothing);
    // Upright, the chest reaches from 140 to 180. Left lying as it is in the file it would end at
    // 170, so this point shows that the picture was turned back.
    EXPECT_EQ(colorAt(300, 175), blue);
    // The royal skin has null for the fist, which means no picture and not the one of the plain
    // skin.
    EXPECT_EQ(colorAt(325, 160), nothing);
    // A skin that doesn't exist is refused and the figure keeps the one it had.
    EXPECT_EQ(colorAt(400, 160), red);
    EXPECT_NEAR(colorAt(500, 160).r, 128, 2);
    EXPECT_EQ(colorAt(622, 160), red);  // lies on its side
    // The body stands at 605, 160 and the hand 20 below it. The fist's 5 now point down as well,
    // to 135.
    EXPECT_EQ(colorAt(605, 135), green);
    // Tinted with black, the red chest can't be told from the background.
    EXPECT_EQ(colorAt(700, 160), nothing);
}
