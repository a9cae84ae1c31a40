/*
 * Checks how pictures get from files into sprites: loading at once or in the background, sharing
 * through one cache, purging, and sheets that cut a picture into named frames. The tests write
 * small pictures and damaged files into a folder of their own, then compare sizes, pointers, log
 * lines or drawn pixels. What the caches drop depends on who still holds a reference, so the tests
 * drain the pool before they purge. Background loads are answered only while frames run, which the
 * tests do by hand. The last test opens up the case in which pictures arrive after their sizes.
 */
#include <thread>

#include "engine/Clock.h"
#include "engine/DrawNodes.h"
#include "engine/Loading.h"
#include "engine/Sprite.h"
#include "engine/Texture2D.h"
#include "tests/engine/LogLines.h"
#include "tests/engine/Screen.h"

using namespace engine;

namespace {

// Without a window: sizes must be right all the same.
struct Textures : Screen {
    // A letter stands for a square of 10 pixels, so a.png is 30 by 20. The first 60 bytes of a PNG
    // include its whole header, so broken.png still tells its size but lacks its pixels.
    Textures() {
        Director::get().closeView();
        writePicture("a.png", {"rgb", "byr"}, 10);
        writePicture("b.png", {"r"});
        Files::write(root + "broken.png", Files::get().read("a.png")->substr(0, 60));
        Files::write(root + "text.png", "no picture at all");
    }
    TextureCache& cache = TextureCache::get();
};

}  // namespace

TEST_F(Textures, AreKnownByTheirFullPathAndSize) {
    Texture2D* texture = cache.load("a.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getSize(), Size(30, 20));
    // The short name and the full path lead to the same object, which is why the count below stays
    // 1.
    EXPECT_EQ(cache.load(root + "a.png"), texture);
    EXPECT_EQ(cache.find("a.png"), texture);
    EXPECT_EQ(Sprite::create("a.png")->getContentSize(), Size(30, 20));
    EXPECT_EQ(cache.count(), 1u);
}

TEST_F(Textures, BadFilesGiveOneLineAndLeaveASpriteAsItWas) {
    Sprite* sprite = Sprite::create("a.png");
    for (const char* name : {"missing.png", "broken.png", "text.png"}) {
        LogLines log;
        EXPECT_EQ(Sprite::create(name), nullptr);
        EXPECT_EQ(log.count(name), 1);
        EXPECT_FALSE(sprite->setTexture(name));
        EXPECT_FALSE(sprite->setFrame(name));
        // Both attempts have failed by now, and the sprite still shows the picture it had.
        EXPECT_EQ(sprite->getTexture(), cache.find("a.png"));
    }
}

// Small files that would take for ever, or all memory, or are of a kind that nobody uses.
TEST_F(Textures, DangerousFilesAreRefusedBeforeTheyAreDecoded) {
    using namespace std::string_literals;
    // The suffix s keeps the zero bytes, at which a plain literal would end.
    const std::string png = "\x89PNG\r\n\x1a\n\0\0\0\x0DIHDR"s;
    const std::string whole = *Files::get().read("a.png");
    // Width and height take up bytes 16 to 23 of a PNG. Only these are exchanged, so that the size
    // alone is what's wrong.
    auto sized = [&](const std::string& size) { return whole.substr(0, 16) + size + whole.substr(24); };
    const std::pair<const char*, std::string> files[] = {
        {"ends in a chunk", png + "\0\0\0\1\0\0\0\1\x08\0\0\0\0\x3a\x7e\x9b\x55\0\0\0\4gAMA"s},
        {"a chunk beyond its end", whole.substr(0, 33) + "\xFF\xFF\xFF\xFFIDAT"s + whole.substr(41)},
        {"wide", sized("\0\0\x10\1\0\0\0\1"s)},
        {"high", sized("\0\0\0\1\0\0\xEA\x60"s)},
        {"gif", "GIF89a\1\0\1\0\x80\0\0\0\0\0\xFF\xFF\xFF,\0\0\0\0\1\0\1\0\0\2\2D\1\0;"s},
        {"bmp",
         "BM\x3a\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\1\0\0\0\1\0\0\0\1\0\x18\0"s + std::string(28, '\0')},
        {"xpm", "/* XPM */ static char* a[] = {\"1 1 1 1\", \". c #FF0000\", \".\"};"},
    };
    for (const auto& [what, bytes] : files) {
        Files::write(root + "bad.png", bytes);
        // The name is the same in every round, so an earlier result must not answer for the new
        // bytes.
        cache.clear();
        EXPECT_EQ(cache.load("bad.png"), nullptr) << what;
    }
}

TEST_F(Textures, PurgesLeaveWhatSomebodyHolds) {
    Ref<Texture2D> held = cache.load("a.png");
    cache.load("b.png");
    // Fresh objects are held by the pool until it is drained. Without this b.png would still count
    // as used.
    drainPool();
    cache.removeUnused();
    EXPECT_TRUE(cache.find("a.png"));
    EXPECT_FALSE(cache.find("b.png"));
    held = nullptr;
    cache.removeUnused();
    EXPECT_EQ(cache.count(), 0u);

    // What was used last may stay for a while, as far as there is room.
    constexpr size_t kRoom = 30 * 20 * 4;
    cache.load("a.png");
    drainPool();
    cache.removeUnused(kRoom);
    EXPECT_TRUE(cache.find("a.png"));
    cache.load("b.png");
    drainPool();
    cache.removeUnused(kRoom);
    EXPECT_TRUE(cache.find("b.png"));
    EXPECT_FALSE(cache.find("a.png"));
}

TEST_F(Textures, EveryRequestIsAnsweredOnceInALaterFrame) {
    cache.load("b.png");
    std::map<std::string, int> answers;
    for (const char* name : {"a.png", "a.png", "b.png", "missing.png", "broken.png", "missing.png"}) {
        // The name is captured by value because the loop variable is gone when the answer comes.
        cache.loadAsync(name, [&, name](Texture2D* texture) {
            ++answers[name];
            bool good = name == std::string("a.png") || name == std::string("b.png");
            EXPECT_EQ(texture != nullptr, good) << name;
            EXPECT_EQ(texture, cache.find(name));
            // Asking again from inside an answer is a new request.
            if (answers[name] == 1) cache.loadAsync(name, [&, name](Texture2D*) { ++answers[name]; });
        });
    }
    cache.load("a.png");  // at once, while the worker reads it too
    cache.clear();
    // No answer may come from inside loadAsync, not even for b.png, which was loaded already. The
    // requests also outlive the clearing of the cache.
    EXPECT_TRUE(answers.empty());
    player.frames(5);
    // As many answers as requests, plus one for the request made inside the first answer: "a.png"
    // has 2 + 1, "b.png" 1 + 1.
    const std::map<std::string, int> expected = {
        {"a.png", 3}, {"b.png", 2}, {"missing.png", 3}, {"broken.png", 2}};
    EXPECT_EQ(answers, expected);
}

TEST_F(Textures, SheetsComeAndGo) {
    SpriteFrames& frames = SpriteFrames::get();
    auto sheet = [](const std::string& entries) {
        return "<plist><dict><key>picture</key><string>a.png</string><key>frames</key><dict>" + entries +
               "</dict></dict></plist>";
    };
    Files::write(root + "one.plist", sheet("<key>x/1</key><string>0 0 10 10</string>"
                                           "<key>x/2</key><string>10 0 10 20</string>"));
    Files::write(root + "two.plist", sheet("<key>x/2</key><string>0 0 5 5</string>"));
    EXPECT_EQ(frames.namesIn("one.plist"), (std::vector<std::string>{"x/1", "x/2"}));
    // namesIn() only reads the sheet and adds none of its frames.
    EXPECT_EQ(frames.find("x/1"), nullptr);
    ASSERT_TRUE(frames.add("one.plist"));
    SpriteFrame* first = frames.find("x/1");
    ASSERT_TRUE(frames.add(root + "one.plist"));
    EXPECT_EQ(frames.find("x/1"), first);

    // The newer sheet's frame counts, until the older one is asked for again.
    ASSERT_TRUE(frames.add("two.plist"));
    EXPECT_EQ(frames.find("x/2")->originalSize, Size(5, 5));
    ASSERT_TRUE(frames.add("one.plist"));
    EXPECT_EQ(frames.find("x/2")->originalSize, Size(10, 20));
    EXPECT_EQ(frames.find("x/1"), first);

    // Only "x/1" is held, so the purge takes "x/2" away. Adding the sheet again brings it back,
    // while removeSheet() takes even the held frame out of the cache.
    Ref<SpriteFrame> held = first;
    drainPool();
    frames.removeUnused();
    EXPECT_EQ(frames.find("x/1"), held.get());
    EXPECT_EQ(frames.find("x/2"), nullptr);
    ASSERT_TRUE(frames.add("one.plist"));
    EXPECT_TRUE(frames.find("x/2"));
    frames.removeSheet("one.plist");
    EXPECT_EQ(frames.find("x/1"), nullptr);

    // Measured against a picture of 30 by 20: "25 0 10 10" would end at 35. The turned frame lies
    // on its side there, 20 wide and 10 high. In "in 12 12 at 5 0" the frame would end at 15
    // within a size of 12.
    for (const char* entry :
         {"0 0 10", "0 0 10 ten", "-1 0 10 10", "25 0 10 10", "0 0 0 10", "0 0 10 10 turn",
          "0 0 10 20 turned", "0 0 10 10 in 12 12 at 5 0", "0 0 10 10 in 12 12", "0 0 1e30 1"}) {
        Files::write(root + "bad.plist", sheet(std::string("<key>x</key><string>") + entry + "</string>"));
        LogLines log;
        frames.clear();
        // A turned frame of this size fits; everything else is refused as a whole.
        EXPECT_EQ(frames.add("bad.plist"), entry == std::string("0 0 10 20 turned")) << entry;
        EXPECT_LE(log.count("bad.plist"), 1);
    }
    for (const char* text :
         {"", "<plist>", "<plist><dict/></plist>", "<plist><dict><key>frames</key></dict></plist>",
          "<plist><dict><key>frames</key><string>x</string></dict></plist>"}) {
        Files::write(root + "bad.plist", text);
        LogLines log;
        frames.clear();
        EXPECT_FALSE(frames.add("bad.plist")) << text;
        EXPECT_EQ(log.count("bad.plist"), 1);
    }
}

TEST_F(Textures, AnimationsSurviveTheEndOfTheirCache) {
    SpriteFrame* frame = SpriteFrame::create(cache.load("a.png"), {0, 0, 10, 10});
    FrameAnimations::get().add("walk", FrameAnimation::create({frame, nullptr, frame}, 0.1f));
    Ref<FrameAnimation> walk = FrameAnimations::get().find("walk");
    // The null among the three frames is left out.
    EXPECT_EQ(walk->frames.size(), 2u);
    FrameAnimations::destroy();
    // get() starts a new, empty cache after destroy(), while the Ref keeps the animation itself
    // alive.
    EXPECT_EQ(FrameAnimations::get().find("walk"), nullptr);
    FrameAnimations::get().add("walk", walk);
    EXPECT_EQ(FrameAnimations::get().find("walk"), walk.get());
    FrameAnimations::destroy();
}

// A player's frames do not wait: the size is there at once, the picture follows, also on what was purged from
// the cache meanwhile. What turns out to be damaged stays invisible.
TEST_F(Screen, PicturesFollowWhenAPlayerWatches) {
    writePicture("red.png", {"r"}, 40);
    writePicture("green.png", {"g"}, 40);
    Files::write(root + "cut.png", Files::get().read("green.png")->substr(0, 60));
    Clock::setReal();
    letPicturesFollow();
    LogLines log;
    int x = 20;
    for (const char* name : {"red.png", "green.png", "cut.png"}) {
        Sprite* sprite = Sprite::create(name);
        ASSERT_TRUE(sprite) << name;
        EXPECT_EQ(sprite->getContentSize(), Size(40, 40));
        sprite->setPosition(float(x += 40), 60);
        scene->addChild(sprite);
    }
    const std::vector<Vec2> places = {{60, 60}, {100, 60}, {140, 60}};
    draw();
    // Sizes are known but no pixels have come yet, so the places are still empty.
    EXPECT_EQ(letters(places), "...");
    // What is drawn into a texture stays as it is: it can't follow.
    writePicture("blue.png", {"b"}, 40);
    Ref<RenderTexture> copy = RenderTexture::create(40, 40);
    copy->begin({0, 0, 0, 0});
    Sprite* blue = Sprite::create("blue.png");
    blue->setPosition(20, 20);
    copy->draw(blue);
    copy->end();
    Sprite* shown = Sprite::createWithTexture(copy->getTexture());
    shown->setPosition(200, 60);
    scene->addChild(shown);
    draw();
    EXPECT_EQ(letter(200, 60), 'b');
    // The green sprite holds its texture itself, so its picture has to arrive although the cache
    // has forgotten it.
    TextureCache::get().remove("green.png");
    int answers = 0;
    // An answer promises a picture that can be drawn, so it checks the red sprite at that very
    // moment.
    TextureCache::get().loadAsync("red.png", [&](Texture2D* texture) {
        draw();
        answers += texture && letter(60, 60) == 'r';
    });
    for (int i = 0; i < 1000 && letters(places) != "rg."; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        player.frames();
        draw();
    }
    // A damaged picture looks the same before and after it was read, so the loop may end too early
    // for it. These frames leave time for its log line.
    player.frames(3);
    draw();
    EXPECT_EQ(letters(places), "rg.");
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(log.count("cut.png"), 1);
    letPicturesFollow(false);
}
