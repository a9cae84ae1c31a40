/*
 * Builds effects from a small package and checks their nodes, their running and their end. The
 * fixture writes the pictures, figures, particles and effect file first, then the table rows that
 * refer to them, and only then calls start(), which loads the tables. Tests make effects by the id
 * of their row, mostly inside box, and let frames pass to see them change, finish or leave.
 * Callbacks from end() add to the shared counter ended.
 */
#include "ui/AnimationEx.h"

#include "Stage.h"
#include "engine/Director.h"
#include "engine/EffectFile.h"
#include "engine/Particles.h"
#include "engine/Renderer.h"
#include "engine/Skeleton.h"
#include "engine/Sprite.h"
#include "engine/Widget.h"
#include "systems/EngineSystem.h"
#include "ui/EffectFileParseHelp.h"

using namespace engine;

namespace {

// The values are the ids in the first column of the effect table. kLost has a row whose file does
// not exist, and kUnknown has no row at all. kStraightFigure uses the same skeleton as kFigure,
// but its row does not let it be mirrored.
enum Effects { kPictures = 1, kFigure, kSparks, kFlash, kStraightFigure, kLost, kUnknown = 99 };

// One effect of each kind, half a second long.
struct EffectsTest : Stage {
    EngineSystem engine;
    Node* scene = Director::get().getScene();
    Node* box = Node::create();
    int ended = 0;

    EffectsTest() {
        std::vector<uint8_t> white(8 * 8 * 4, 255);
        writePng(package.folder + "sheet.png", 8, 8, white);
        package.file("sheet.plist", R"(<plist><dict><key>frames</key><dict>
            <key>burn_01.png</key><string>0 0 4 4</string><key>burn_02.png</key><string>4 4 4 4</string>
            <key>body</key><string>0 0 8 8</string></dict></dict></plist>)");
        package.file("figure.json",
                     R"({"bones": [{"name": "root"}], "parts": [{"name": "body", "bone": "root"}],
            "skins": {"plain": {"body": {"picture": "body"}}},
            "animations": {"usual": {"seconds": 0.5}, "special": {"seconds": 0.5}}})");
        package.file("sparks.plist", R"(<plist><dict><key>duration</key><string>0.3</string>
            <key>life</key><string>0.1</string></dict></plist>)");
        package.file("ql_resource/effect/image/flash.effect", makeFlash());
        package.table("animation", {"7\tburn\tburn\t2\t0.25\tsheet.plist"});
        package.table("skeleton", {"3\tfigure.json\tsheet.plist\tsheet.png"});
        package.table("effect",
                      {"1\t0\t7\t\t2\t1\tpictures", "2\t1\t3\tusual\t2\t1\tfigure",
                       "3\t2\t-1\tsparks.plist\t1\t1\tsparks", "4\t3\t-1\tflash.effect\t1\t1\tflash",
                       "5\t1\t3\tusual\t1\t0\tstraight figure", "6\t3\t-1\tlost.effect\t1\t1\tlost"});
        start();
        // Gives the same two burn pictures, a quarter of a second each, whatever name is asked
        // for.
        engine.ProvideAnimations([](const std::string&, EngineSystem::AnimationFrames& frames) {
            frames = {"sheet.plist", "burn", 2, 0.25f};
            return true;
        });
        // The size matters: effects placed in the middle of box are expected at 100, 50.
        box->setContentSize({200, 100});
        scene->addChild(box);
    }

    static std::string makeFlash() {
        EffectFile::Part picture;
        picture.className = "Sprite";
        picture.properties = {{"picture", EffectType::Texture, 0, {{}, {"a.png"}}}};
        EffectFile effect;
        effect.sequences = {{0.5f, "play", 0, -1, {}, {}}};
        effect.autoPlayId = 0;
        effect.root.className = "Node";
        // The same part twice, so the file names a.png twice. FilesTellTheirPictures relies on it.
        effect.root.children = {picture, picture};
        return effect.write();
    }
    // The callback holds this, so it must not be called after the fixture is gone.
    EffectEnd end() {
        return [this] { ++ended; };
    }
    // The empty position leaves the effect in the middle of box, and 3 is its local z.
    Node* make(int id, bool flip = false) { return CreateEffectNode(id, 3, box, {}, flip); }
};

}  // namespace

TEST_F(EffectsTest, EachKindIsItsOwnNode) {
    auto* pictures = dynamic_cast<Sprite*>(make(kPictures, true));
    ASSERT_TRUE(pictures);
    // The scale comes from the row, not from the call.
    EXPECT_EQ(pictures->getScale(), 2);
    EXPECT_TRUE(pictures->isFlipX());
    EXPECT_EQ(pictures->getPosition(), Vec2(100, 50));
    EXPECT_EQ(pictures->getLocalZ(), 3);
    frames(2);
    EXPECT_EQ(pictures->getTextureRect().x, 0);
    // With the two frames before, 11 frames or about 0.37 seconds have passed. That is beyond the
    // first picture's 0.25 and before the second ends at 0.5. The pictures start at x 0 and x 4 of
    // the sheet, which tells them apart.
    wait(0.3f);
    EXPECT_EQ(pictures->getTextureRect().x, 4);

    auto* figure = dynamic_cast<Skeleton*>(make(kFigure, true));
    ASSERT_TRUE(figure);
    EXPECT_TRUE(figure->isMirrored());
    // A flip is asked for here too, but the row has 0 where kFigure has 1.
    EXPECT_FALSE(dynamic_cast<Skeleton*>(make(kStraightFigure, true))->isMirrored());

    auto* sparks = dynamic_cast<ParticleSystem*>(CreateEffectBody(kSparks));
    ASSERT_TRUE(sparks);
    box->addChild(sparks);
    frames(3);
    EXPECT_EQ(sparks->getParticleCount(), 0);  // until the sequence is run
    EXPECT_TRUE(dynamic_cast<EffectNode*>(make(kFlash)));
}

TEST_F(EffectsTest, FiguresReturnToTheirUsualAnimation) {
    auto* figure = dynamic_cast<Skeleton*>(AnimationEx::CreateBuilderEffect(kFigure, "special"));
    ASSERT_TRUE(figure);
    box->addChild(figure);
    wait(0.3f);
    EXPECT_EQ(figure->getAnimation(), "special");
    // 0.7 seconds in all, past the half second of "special". The further second below is two
    // rounds of "usual", which must not bring "special" back.
    wait(0.4f);
    EXPECT_EQ(figure->getAnimation(), "usual");
    wait(1);
    EXPECT_EQ(figure->getAnimation(), "usual");
}

// What lies on maps and glows on buttons plays for ever, whatever it is made of.
TEST_F(EffectsTest, LastingOnesGoOnByThemselves) {
    auto* pictures = dynamic_cast<Sprite*>(AnimationEx::CreateBuilderEffect(kPictures));
    auto* sparks = dynamic_cast<ParticleSystem*>(AnimationEx::CreateBuilderEffect(kSparks));
    ASSERT_TRUE(pictures && sparks);
    box->addChild(pictures);
    box->addChild(sparks);
    std::set<float> shown;
    int most = 0;
    for (int i = 0; i < 60; ++i) {
        frames();
        // Only the second half counts: by then a single run of 0.5 seconds would be over and show
        // one picture at most.
        if (i >= 30) shown.insert(pictures->getTextureRect().x);
        most = std::max(most, sparks->getParticleCount());
    }
    EXPECT_GT(shown.size(), 1u);
    EXPECT_GT(most, 0);
}

TEST_F(EffectsTest, TheyLeaveAndAlwaysTellTheirEnd) {
    for (int id : {kPictures, kFigure, kSparks, kFlash, kLost, kUnknown}) {
        // Each effect is made twice: one that leaves when it is over and one that stays but
        // reports its end.
        CreateEffectBodyEx(id, box, 0, {}, false, true);
        CreateEffectBodyEx(id, box, 0, {}, false, false, end());
    }
    wait(1);
    // The end is told even for kLost and kUnknown, so code that waits for the callback does not
    // hang on a missing effect.
    EXPECT_EQ(ended, 6);
    // The second pictures, figure, sparks and flash. The lost and unknown ones leave no child
    // behind.
    EXPECT_EQ(box->getChildrenCount(), 4u);  // those that were not told to leave
    // Once for each of the two calls with kUnknown.
    EXPECT_EQ(logged("[ERROR] CreateEffectBody [99] didn't find"), 2);
    EXPECT_FALSE(CreateEffectBodyEx(kFlash, nullptr));
}

TEST_F(EffectsTest, StandInTheMiddleButNotOfPanels) {
    auto* panel = Panel::create();
    panel->setContentSize({200, 100});
    scene->addChild(panel);
    CreateEffectBodyEx(kFlash, panel);
    CreateEffectBodyEx(kFlash, box);
    // CreateEffectBodyEx leaves an effect at the corner of a Panel but centres it in a plain node.
    // CreateEffectNode below centres it in the Panel as well.
    EXPECT_EQ(panel->getChildren().back()->getPosition(), Vec2());
    EXPECT_EQ(box->getChildren().back()->getPosition(), Vec2(100, 50));
    EXPECT_EQ(CreateEffectNode(kFlash, 0, panel)->getPosition(), Vec2(100, 50));
}

TEST_F(EffectsTest, ThoseOfAWidgetGoTogether) {
    auto [root, first] = addEffectToNode(box, kFlash, true, false);
    // Without the last flag the new effect joins the first under the same root.
    addEffectToNode(box, kFlash, true, false);
    EXPECT_EQ(root->getChildrenCount(), 2u);
    EXPECT_EQ(root->getPosition(), Vec2(100, 50));
    // With the last flag the earlier effects are removed even though the unknown one yields
    // nothing to put in their place.
    EXPECT_EQ(addEffectToNode(box, kUnknown, true, true).second, nullptr);
    EXPECT_EQ(root->getChildrenCount(), 0u);
    addEffectToNode(box, kFlash);
    cleanEffectOnNode(box);
    // Cleaning empties the root but keeps it, so the pointer from the first call still names the
    // same node.
    EXPECT_EQ(getEffectRootNode(box), root);
    EXPECT_EQ(root->getChildrenCount(), 0u);
}

TEST_F(EffectsTest, FilesTellTheirPictures) {
    auto* list = EffectFileParseHelp::create("flash.effect", "ql_resource/effect/image/");
    // The folder is put before each name, and repeated names are kept.
    EXPECT_EQ(list->getResFileName(),
              std::vector<std::string>({"ql_resource/effect/image/a.png", "ql_resource/effect/image/a.png"}));
    // A file that cannot be found gives an empty list, not a null pointer.
    EXPECT_TRUE(EffectFileParseHelp::create("lost.effect", "")->getResFileName().empty());
}
