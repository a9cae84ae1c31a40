/*
 * Draws small textures that share pages on the graphics card and reads the pixels back, to show
 * that the sharing saves draw calls without being seen. Sprites go into the scene of the Screen
 * fixture, draw() renders it, and at() or letters() look at single points. Further tests follow
 * the life of a page's room: it is used again when textures die, handed on when files are updated,
 * and avoided by a texture that must repeat. The last one checks that an unchanged frame is
 * recognised as such.
 */
#include <random>
#include <thread>

#include "engine/DrawNodes.h"
#include "engine/Loading.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "tests/engine/Screen.h"

using namespace engine;

namespace {

// Small pictures lie side by side on the graphics card, and nobody may see that.
struct Pages : Screen {
    SharedPages& pages = SharedPages::get();

    static Texture2D* plain(int width, int height, Color4B color) {
        std::vector<uint8_t> pixels;
        for (int i = 0; i < width * height; ++i)
            pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
        return Texture2D::create(width, height, pixels);
    }
    Sprite* add(Texture2D* texture, Vec2 position) {
        Sprite* sprite = Sprite::createWithTexture(texture);
        sprite->setPosition(position);
        scene->addChild(sprite);
        return sprite;
    }
    // The number belongs to the frame drawn last, so a fresh one is drawn first.
    int calls() {
        draw();
        return Director::get().renderer().getDrawCalls();
    }
};

}  // namespace

TEST_F(Pages, NoNeighbourShowsAtTheEdges) {
    // Black ones all around a white one, which is drawn larger, smaller and turned on white.
    std::vector<Ref<Texture2D>> around;
    for (int i = 0; i < 200; ++i)
        around.emplace_back(plain(9, 9, i == 100 ? Color4B(255, 255, 255, 255) : Color4B(0, 0, 0, 255)));
    // All of them have to be drawn to be in use. Centred on -4, a picture of 9 reaches just over
    // the corner, in the strip that the count of dark pixels leaves out.
    for (const Ref<Texture2D>& texture : around)
        add(texture, {-4, -4});
    int i = 0;
    // Five scales and three turns give 15 sprites in rows of five. The .3 and .7 in their
    // positions keep them off whole pixels, where neighbours would show first.
    for (float scale : {0.37f, 1.0f, 1.9f, 7.3f, 20.0f})
        for (float turn : {0.0f, 30.0f, 90.0f}) {
            Sprite* sprite = add(around[100], {100.3f + float(i % 5) * 200, 100.7f + float(i / 5) * 200});
            sprite->setScale(scale);
            sprite->setRotation(turn);
            ++i;
        }
    // In a window of this size, in a larger one and in one of another shape.
    for (Vec2 window : {Vec2(1136, 640), Vec2(1704, 960), Vec2(1000, 640)}) {
        Renderer& renderer = Director::get().renderer();
        Ref<RenderTexture> target = RenderTexture::create(int(window.x), int(window.y));
        // Stretches the scene to the window: 1704 by 960 is 1.5 both ways, 1000 by 640 is 0.88
        // across and 1 upwards.
        scene->setScale(window.x / 1136, window.y / 640);
        target->begin({1, 1, 1, 1});
        target->draw(scene);
        const std::vector<uint8_t> seen = renderer.readPixels(int(window.x), int(window.y));
        target->end();
        int dark = 0;
        for (size_t pixel = 0; pixel < seen.size(); pixel += 4) {
            const size_t x = pixel / 4 % size_t(window.x), y = pixel / 4 / size_t(window.x);
            // Red alone tells black from white here. The left columns and the last rows are left
            // out because the black pictures were put in that corner.
            if (seen[pixel] < 254 && (x > 30 && y < size_t(window.y) - 30)) ++dark;
        }
        EXPECT_EQ(dark, 0) << window.x;
    }
}

TEST_F(Pages, WhatLooksAlikeIsOneCallAndTheOrderStays) {
    // Each round has a picture, a plain layer and an additive picture of other sizes, so sixty
    // things with alternating blends have to fit into one call.
    for (int i = 0; i < 20; ++i) {
        add(plain(20 + i, 30, {255, 0, 0, 255}), {100, 100});
        scene->addChild(ColorLayer::create({0, 0, 255, 255}, 50, 50));
        add(plain(10, 10 + i, {0, 50, 0, 255}), {100, 100})->setBlend(Blend::additive());
    }
    Text* text = Text::create("Letters", "", 20);
    text->setPosition(300, 300);
    scene->addChild(text);
    EXPECT_EQ(calls(), 1);
    EXPECT_EQ(letters({{25, 25}, {109, 109}}), "br");
    EXPECT_EQ(at(100, 100).r, 255);
    // Shows the order: each red picture covers the green added before it, so one green of 50 is
    // left. With all the greens drawn after the reds they would add up to 255.
    EXPECT_EQ(at(100, 100).g, 50);

    // A large one in between costs two more where it covers something, and one where it doesn't.
    Sprite* large = add(plain(600, 600, {0, 255, 0, 255}), {400, 320});
    add(plain(10, 10, {255, 0, 0, 255}), {1000, 100});
    EXPECT_EQ(calls(), 2);
    add(plain(10, 10, {255, 0, 0, 255}), {400, 320});
    EXPECT_EQ(calls(), 3);
    EXPECT_EQ(letters({{400, 320}, {380, 320}, {1000, 100}, {300, 300}}), "rgrg");
    // Now it ends at -700, off the screen. It costs no call and no longer parts the others.
    large->setPosition(-1000, 0);
    EXPECT_EQ(calls(), 1);
}

TEST_F(Pages, RoomIsUsedAgain) {
    const int before = pages.count();
    std::mt19937 chance(1);
    std::vector<Ref<Texture2D>> living(100);
    std::vector<Color4B> colors(100);
    int most = 0;
    for (int i = 0; i < 700; ++i) {
        const size_t which = chance() % living.size();
        colors[which] = {uint8_t(chance() | 1), uint8_t(chance()), uint8_t(chance()), 255};
        living[which] = plain(int(1 + chance() % 250), int(1 + chance() % 250), colors[which]);
        living[which]->prepare();
        // Room comes back when a texture is really gone, so pending references are let go before
        // the pages are counted.
        drainPool();
        most = std::max(most, pages.count() - before);
    }
    EXPECT_LE(most, 2);  // a hundred fill a third of a page, all of them nearly three
    // The pictures are shrunk to 10 by 10 and stand side by side, centres at 5, 15, 25 and so on.
    // Room given to two living textures would show the wrong colour at one of these points.
    for (size_t i = 0; i < living.size(); ++i)
        add(living[i], {float(5 + i * 10), 5})->setContentSize({10, 10});
    draw();
    for (size_t i = 0; i < living.size(); ++i)
        ASSERT_EQ(at(int(5 + i * 10), 5), colors[i]) << i;
    // Sprites hold their textures just as the list does, so both have to let go before the count
    // can fall back.
    scene->removeAllChildren();
    living.clear();
    drainPool();
    EXPECT_EQ(pages.count(), before);
}

// Their room on a page may be taken by others meanwhile.
TEST_F(Pages, AnUpdateRenewsOnlyWhatItHasReplaced) {
    Files& files = Files::get();
    // Gathering goes on in the background. Waiting for its end makes the checks see either the old
    // state or the new one, not something between.
    const auto gather = [&files] {
        files.gather();
        while (files.isGathering())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    const auto show = [this] {
        scene->removeAllChildren();
        float x = 0;
        // x moves on only for a picture that loads, so a missing one pulls the next to the left
        // and changes the letters.
        for (const char* name : {"changed.png", "hidden.png", "kept.png"})
            if (Texture2D* texture = TextureCache::get().load(name)) add(texture, {x += 100, 100});
        draw();
        return letters({{100, 100}, {200, 100}, {300, 100}});
    };
    Files::makeFolder(root + "download");
    // The download folder goes before the root: a picture written there later hides the one of the
    // same name in the root.
    files.setSearchPaths({root + "download"});
    writePicture("download/changed.png", {"r"}, 10);
    writePicture("hidden.png", {"g"}, 10);
    writePicture("kept.png", {"b"}, 10);
    writePicture("download/gone.png", {"c"}, 10);
    gather();
    EXPECT_TRUE(TextureCache::get().load("gone.png"));
    EXPECT_EQ(show(), "rgb");
    // Held to compare the object itself later. An equal picture loaded again would be a different
    // one.
    const Ref<Texture2D> kept = TextureCache::get().find("kept.png");

    // Twice as wide and high as the old one, so it can't simply take over the same room.
    writePicture("download/changed.png", {"yy", "yy"}, 10);
    writePicture("download/hidden.png", {"m"}, 10);
    Files::removeTree(root + "download/gone.png");
    EXPECT_EQ(show(), "rgb") << "the old ones hold until everything is there";
    gather();
    // Comes after the gathering, since what has been replaced is known only then.
    forgetReplacedPictures();
    EXPECT_EQ(show(), "ymb");
    EXPECT_EQ(TextureCache::get().find("kept.png"), kept);
    // Four had been loaded. The entry of gone.png went with its file.
    EXPECT_EQ(TextureCache::get().count(), 3u);
}

TEST_F(Pages, WhatGoesBeyondItsEdgeHasATextureOfItsOwn) {
    writePicture("half.png", {"rg"}, 10);
    // The picture is 20 wide and centred on 100, so it covers 90 to 110: red up to 100, green from
    // there on.
    const std::vector<Vec2> points = {{80, 100}, {90, 100}, {100, 100}, {110, 100}, {120, 100}};
    Sprite* sprite = add(TextureCache::get().load("half.png"), {100, 100});
    // A blue neighbour, whose colour could come in if reading beyond the edge went on into a
    // shared page.
    add(plain(20, 10, {0, 0, 255, 255}), {500, 500});
    draw();
    EXPECT_EQ(letters(points), ".rg..");
    // The sprite now covers 75 to 125 and starts 10 before the picture. The point 80 reads column
    // -5, which takes the red edge, and 110 reads column 25, which takes the green one.
    sprite->setTextureRect({-10, 0, 50, 10});  // goes on with its edge
    draw();
    EXPECT_EQ(letters(points), "rrggg");
    // The same columns now wrap around at 20: -5 becomes 15, which is green, and 25 becomes 5,
    // which is red.
    sprite->getTexture()->setRepeat(true);
    draw();
    EXPECT_EQ(letters(points), "grgrg");
}

// What is on the screen already is not drawn again.
TEST_F(Pages, AStillPictureIsDrawnOnce) {
    Renderer& renderer = Director::get().renderer();
    Ref<Texture2D> texture = plain(10, 10, {255, 0, 0, 255});
    Sprite* sprite = add(texture, {100, 100});
    // Builds a frame without draw(), so that the renderer itself decides whether it differs from
    // the last one.
    const auto isNew = [&] {
        renderer.beginFrame({0, 0, 1136, 640}, {1136, 640}, {});
        scene->visit(renderer);
        return renderer.endFrameIfNew();
    };
    EXPECT_TRUE(isNew());
    EXPECT_FALSE(isNew());
    draw();  // somebody takes a picture
    EXPECT_FALSE(isNew());
    sprite->setOpacity(200);
    EXPECT_TRUE(isNew());
    EXPECT_FALSE(isNew());
    // 10 by 10 pixels of 4 bytes, all white. The scene is untouched, so the change of the texture
    // alone has to count.
    texture->replacePixels(std::vector<uint8_t>(400, 255));
    EXPECT_TRUE(isNew());
    EXPECT_FALSE(isNew());
    renderer.forgetFrame();
    EXPECT_TRUE(isNew());
    // A new context holds nothing of what was drawn before, so even an unchanged scene must be
    // drawn again.
    ASSERT_TRUE(Director::get().getView()->renewContext());
    EXPECT_TRUE(isNew());
    EXPECT_FALSE(isNew());
}
