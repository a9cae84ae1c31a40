/*
 * Draws small pictures made of coloured squares and reads single pixels back as letters, so that a
 * whole drawing can be checked against a short string. A test writes its pictures as rows of
 * letters, places nodes in the scene, calls draw() and compares. In the results a dot means black,
 * which is also what the plain background gives, while a dash in a written picture is a
 * transparent pixel. Scene positions count from the bottom left, whereas rectangles inside
 * pictures count from the top left. The later tests also count draw calls and renew the drawing
 * context between pictures.
 */
#include "engine/DrawNodes.h"
#include "engine/Sprite.h"
#include "tests/engine/Screen.h"

using namespace engine;

namespace {

struct Drawing : Screen {
    // Four quarters: red and green above, blue and yellow below. 20 x 20 pixels.
    void writeQuarters() { writePicture("quarters.png", {"rg", "by"}, 10); }
    // The quarters of what is drawn around a point: top left, top right, bottom left, bottom right.
    std::string quartersAt(Vec2 c, float x = 5, float y = 5) {
        // Reads in the order of writing, top row first, so an unchanged picture gives "rgby". The
        // default offset of 5 hits the middle of each 10 x 10 quarter; stretched or narrower
        // sprites need another x.
        return letters({{c.x - x, c.y + y}, {c.x + x, c.y + y}, {c.x - x, c.y - y}, {c.x + x, c.y - y}});
    }
    Sprite* add(Sprite* sprite, Vec2 position) {
        sprite->setPosition(position);
        scene->addChild(sprite);
        return sprite;
    }
};

}  // namespace

// The expected strings follow from moving the quarters "rgby" by hand. A clockwise quarter turn
// brings the lower left to the upper left, which gives "bryg". Red tint multiplies the colours, so
// red and yellow come out red while green and blue become black, "r..r". The texture rectangle
// leaves the right half, only 10 wide, and is therefore read at an offset of 3.
TEST_F(Drawing, SpritesAreTurnedMirroredStretchedAndTinted) {
    writeQuarters();
    // The same picture in a sheet: turned clockwise, and with an edge cut away.
    writePicture("sheet.png", {"brrrr", "ygggg", "-----", "rg---", "by---"}, 10);
    // "turned" lies in the sheet as a clockwise quarter turn, and drawing must turn it back. "cut"
    // is 20 x 20 pixels of a 60 x 40 picture, 10 from its left and 0 from its top. With the
    // sprite's centre at 650, 600 the full picture starts at 620, 620, so the visible part is
    // centred on 640, 610. Mirrored about 750 it lands on 760, 610.
    Files::write(root + "sheet.plist",
                 "<plist><dict><key>frames</key><dict><key>turned</key><string>0 0 20 20 turned</string>"
                 "<key>cut</key><string>0 30 20 20 in 60 40 at 10 0</string></dict></dict></plist>");
    ASSERT_TRUE(SpriteFrames::get().add("sheet.plist"));

    add(Sprite::create("quarters.png"), {50, 600});
    add(Sprite::create("quarters.png"), {100, 600})->setFlipX(true);
    add(Sprite::create("quarters.png"), {150, 600})->setFlipY(true);
    add(Sprite::create("quarters.png"), {200, 600})->setRotation(90);
    add(Sprite::create("quarters.png"), {250, 600})->setScaleX(-1);
    add(Sprite::create("quarters.png"), {350, 600})->setContentSize({80, 20});
    add(Sprite::create("quarters.png"), {450, 600})->setColor({255, 0, 0});
    add(Sprite::create("quarters.png"), {500, 600})->setTextureRect({10, 0, 10, 20});
    add(Sprite::createWithFrame("turned"), {550, 600});
    Sprite* cut = add(Sprite::createWithFrame("cut"), {650, 600});
    add(Sprite::createWithFrame("cut"), {750, 600})->setFlipX(true);
    add(Sprite::create("quarters.png"), {850, 600})->setOpacity(0);
    draw();
    EXPECT_EQ(quartersAt({50, 600}), "rgby");
    EXPECT_EQ(quartersAt({100, 600}), "gryb");
    EXPECT_EQ(quartersAt({150, 600}), "byrg");
    EXPECT_EQ(quartersAt({200, 600}), "bryg");
    EXPECT_EQ(quartersAt({250, 600}), "gryb");
    EXPECT_EQ(quartersAt({350, 600}, 30), "rgby");
    EXPECT_EQ(quartersAt({450, 600}), "r..r");
    EXPECT_EQ(quartersAt({500, 600}, 3), "ggyy");
    EXPECT_EQ(quartersAt({550, 600}), "rgby");
    EXPECT_EQ(cut->getContentSize(), Size(60, 40));
    EXPECT_EQ(quartersAt({640, 610}), "rgby");
    EXPECT_EQ(quartersAt({760, 610}), "gryb");
    EXPECT_EQ(quartersAt({850, 600}), "....");
}

// Smoothing mixes neighbouring pixels, and that is where a hidden black or an adjacent frame could
// leak in. The flake is drawn on white, so black in its soft edge would show as grey somewhere
// along the row.
TEST_F(Drawing, ScaledEdgesTakeNoForeignColour) {
    // White in a transparent surrounding whose hidden colour is black; frames side by side without a gap.
    writePicture("flake.png", {"----", "-ww-", "-ww-", "----"});
    writePicture("tight.png", {"ggggg", "grrrg", "grrrg", "ggggg"}, 2);
    Files::write(root + "tight.plist",
                 "<plist><dict><key>frames</key><dict><key>red</key><string>2 2 6 4</string>"
                 "</dict></dict></plist>");
    ASSERT_TRUE(SpriteFrames::get().add("tight.plist"));
    add(Sprite::create("flake.png"), {100, 100})->setScale(20);
    Sprite* red = add(Sprite::createWithFrame("red"), {300, 100});
    // An odd scale, a rotation and, on the next sprite, a fractional position make the samples
    // fall between pixels.
    red->setScale(15.3f);
    red->setRotation(30);
    add(Sprite::createWithFrame("red"), {400.4f, 100.4f});
    draw({1, 1, 1, 1});
    for (int x = 50; x < 150; ++x)
        ASSERT_EQ(letter(x, 100), 'w') << x;
    // Red and the white background both have full red, green has none. A red value under 250
    // therefore means that green was mixed in, also at the half-covered edges.
    for (int x = 200; x < 500; ++x)
        for (int y = 20; y < 180; ++y)
            if (at(x, y).r < 250) FAIL() << "green shows at " << x << ", " << y;
}

// Borders keep their 4 pixels while the middle stretches. The frame spans 150 to 250 across, so
// red ends at 154 and x 160 is green; plain stretching by five would have kept it red up to 170.
TEST_F(Drawing, NineSliceKeepsItsBorders) {
    writePicture("frame.png", {"rrrrr", "rgggr", "rgggr", "rrrrr"}, 4);  // 20 x 16, borders of 4
    Sprite* frame = add(Sprite::create("frame.png"), {200, 200});
    frame->setNineSlice(true, {4, 4, 12, 8});
    frame->setContentSize({100, 60});
    Sprite* small = add(Sprite::create("frame.png"), {400, 200});
    small->setNineSlice(true, {4, 4, 12, 8});
    // Each border gets 2 of the 4 points, so the sprite covers 398 to 402 and both neighbours stay
    // empty.
    small->setContentSize({4, 60});  // narrower than its borders: they share the room
    writePicture("icon.png", {"rb"}, 10);  // takes the place of a frame, and keeps its shape
    Sprite* icon = add(Sprite::create("frame.png"), {600, 200});
    icon->setNineSlice(true, {4, 4, 12, 8});
    icon->setContentSize({60, 30});
    // After the change the new picture fills the 60 points from 570 to 630, with its two colours
    // meeting at 600.
    icon->setTexture("icon.png");
    draw();
    EXPECT_EQ(letters({{572, 200}, {595, 200}, {605, 200}, {628, 200}}), "rrbb");
    EXPECT_EQ(letters({{151, 200}, {152, 200}, {160, 200}, {200, 200}, {240, 200}, {248, 200}}), "rrgggr");
    EXPECT_EQ(letters({{200, 229}, {200, 227}, {200, 215}, {200, 185}, {200, 172}}), "rrggr");
    EXPECT_EQ(letters({{397, 200}, {398, 200}, {401, 200}, {402, 200}}), ".rr.");
}

// The picture is 30 wide and the rectangle starts 10 to its left, so the row begins with the last
// third, blue, and then repeats: the point at 85 reads 75, which is 15 in the third copy, green.
TEST_F(Drawing, PicturesRepeatAlsoWhenTheirSizeIsNoPowerOfTwo) {
    writePicture("beam.png", {"rgb"}, 10);
    Sprite* beam = add(Sprite::create("beam.png"), {0, 100});
    beam->setAnchorPoint({0, 0.5f});
    beam->getTexture()->setRepeat(true);
    beam->setTextureRect({-10, 0, 90, 10});
    draw();
    EXPECT_EQ(beam->getContentSize(), Size(90, 10));
    EXPECT_EQ(letters({{5, 100}, {15, 100}, {25, 100}, {35, 100}, {45, 100}, {85, 100}}), "brgbrg");
    // A million whole widths, so the row has to start at red again. A float of this size holds no
    // odd numbers any more; small offsets must still come out right.
    beam->setTextureRect({-30.0f * 1000000, 0, 90, 10});  // hours later
    draw();
    EXPECT_EQ(letters({{5, 100}, {15, 100}, {25, 100}, {35, 100}}), "rgbr");
}

// Drawn without a flip, a target's texture shows the quarters as "byrg"; setFlipY puts them
// upright. The badge and the curtain use the target's alpha in two ways: the badge lets the mask
// decide where a picture appears, and the curtain lets the same mask cut a hole.
TEST_F(Drawing, RenderTargetsAreUpsideDownAndKeepAlpha) {
    writeQuarters();
    writePicture("mask.png", {"-..-", "-..-"}, 5);  // black in the middle
    auto picture = Ref<Sprite>(Sprite::create("quarters.png")),
         mask = Ref<Sprite>(Sprite::create("mask.png"));
    picture->setPosition(10, 10);
    mask->setPosition(10, 10);
    mask->setContentSize({20, 20});
    // One and Zero replace what is in the target, alpha included, so the target takes on the
    // mask's own alpha.
    mask->setBlend({BlendFactor::One, BlendFactor::Zero});

    Ref<RenderTexture> plain = RenderTexture::create(20, 20), badge = RenderTexture::create(20, 20),
                       curtain = RenderTexture::create(1136, 640);
    plain->begin({0, 0, 0, 0});
    plain->draw(picture);
    plain->end();
    badge->begin({0, 0, 0, 0});
    badge->draw(mask);
    // The picture is weighted by the alpha already there and added to black, so it appears only in
    // the middle 10 columns. This is why the badge is read at an offset of 3.
    picture->setBlend({BlendFactor::DstAlpha, BlendFactor::One});
    badge->draw(picture);
    badge->end();
    // A dark curtain with a hole where the mask is opaque.
    mask->setPosition(500, 300);
    mask->setContentSize({200, 100});
    // Adds nothing and keeps the target where the mask is transparent. The opaque middle half,
    // from 450 to 550, is wiped to zero alpha.
    mask->setBlend({BlendFactor::Zero, BlendFactor::OneMinusSrcAlpha});
    curtain->begin({0, 0, 1, 0.5f});
    curtain->draw(mask);
    curtain->end();

    add(Sprite::createWithTexture(plain->getTexture()), {100, 100});
    add(Sprite::createWithTexture(plain->getTexture()), {200, 100})->setFlipY(true);
    add(Sprite::createWithTexture(badge->getTexture()), {300, 100})->setFlipY(true);
    add(Sprite::createWithTexture(curtain->getTexture()), {568, 320})->setFlipY(true);
    curtain = nullptr;  // the sprite keeps the texture
    // The curtain was added last. Behind the others it shows through the transparent parts of the
    // badge, at 292 and 308.
    scene->getChildren().back()->setLocalZ(-1);
    draw({1, 1, 1, 1});
    EXPECT_EQ(quartersAt({100, 100}), "byrg");
    EXPECT_EQ(quartersAt({200, 100}), "rgby");
    EXPECT_EQ(quartersAt({300, 100}, 3), "rgby");
    // Outside the badge's shape the curtain shows, half of its blue over white.
    for (Vec2 p : {Vec2(292, 100), Vec2(308, 100), Vec2(430, 300), Vec2(570, 300)}) {
        // Half of the white's red stays, 127, while blue is full in both the curtain and the
        // background.
        EXPECT_NEAR(at(int(p.x), int(p.y)).r, 127, 2) << p.x;
        EXPECT_EQ(at(int(p.x), int(p.y)).b, 255) << p.x;
    }
    EXPECT_EQ(letters({{455, 300}, {545, 300}, {500, 255}, {500, 345}}), "wwww");
}

// The points take the cases in turn: three inside the L, one in the L but above the window's 180,
// one outside the L, one in the middle of the hole, and one on the green layer, which no polygon
// cuts.
TEST_F(Drawing, ClipsCutAndNest) {
    // An L of two arms, moved by its node; a hole in it; and a rectangle around all.
    auto* corner = ClippingNode::create();
    corner->setPolygon({{0, 0}, {100, 0}, {100, 20}, {20, 20}, {20, 100}, {0, 100}});
    corner->setPosition(100, 100);
    auto* hole = ClippingNode::create();
    hole->setInverted(true);
    hole->setPolygon({{50, -10}, {60, 10}, {50, 30}, {40, 10}});
    auto* window = ClippingNode::create();
    window->setPolygon({{0, 0}, {200, 0}, {200, 180}, {0, 180}});
    scene->addChild(window);
    window->addChild(corner);
    corner->addChild(hole);
    hole->addChild(ColorLayer::create({255, 0, 0, 255}, 100, 100));
    scene->addChild(ColorLayer::create({0, 255, 0, 255}, 10, 10));
    const std::vector<Vec2> points = {{105, 105}, {195, 110}, {110, 170}, {110, 185},
                                      {160, 160}, {150, 110}, {5, 5}};
    draw();
    EXPECT_EQ(letters(points), "rrr...g");
    // Fingers reach what can be seen.
    int heard = 0;
    auto* listener = TouchListener::create();
    // Counts and accepts the touch. Only the three points that show red may get here, so clipping
    // applies to touches as to drawing.
    listener->began = [&](const Touch&) { return ++heard > 0; };
    hole->getChildren()[0]->addTouchListener(listener);
    for (Vec2 point : points)
        player.tap(point);
    EXPECT_EQ(heard, 3);

    // The same into a texture, which needs a stencil of its own.
    Ref<RenderTexture> target = RenderTexture::create(300, 300);
    target->begin({0, 0, 0, 1});
    target->draw(window);
    target->end();
    auto* copy = Sprite::createWithTexture(target->getTexture());
    copy->setFlipY(true);
    // The copy covers 0 to 300 both ways in opaque black, so it also hides the green square, and
    // the last point turns dark.
    add(copy, {150, 150});
    window->setVisible(false);
    draw();
    EXPECT_EQ(letters(points), "rrr....");
    scene->removeChild(copy);
    window->setVisible(true);

    corner->setPositionY(90);
    window->setPolygon({});  // nothing shows through no polygon
    draw();
    EXPECT_EQ(letters(points), "......g");
    window->removeChild(corner);
    corner->setPositionY(100);
    // Outside the window nothing cuts at 180 any more, so the fourth point becomes red, while the
    // hole remains.
    scene->addChild(corner, -1);
    draw();
    EXPECT_EQ(letters(points), "rrrr..g");
}

// The polygon has a notch reaching down to 20, 10, so the point at 20, 20 is empty although its
// neighbours to the left and right are filled.
TEST_F(Drawing, ShapesLinesStripsAndBars) {
    auto* shapes = DrawNode::create();
    shapes->setPosition(100, 100);
    shapes->polygon({{0, 0}, {40, 0}, {40, 40}, {20, 10}, {0, 40}}, {1, 0, 0, 1});
    shapes->line({60, 0}, {60, 40}, 1, {0, 1, 0, 1});
    shapes->line({70, 0}, {70, 40}, 2, {0, 1, 0, 1});
    scene->addChild(shapes);

    writePicture("bolt.png", {"r", "g"}, 3);
    auto* strip = StripNode::create("bolt.png");
    // The points come in pairs, lower then upper, and share edges with the next pair. Texture y
    // counts downwards, so 0 at the lower point puts red below and green above.
    strip->setPoints({{{0, 0}, {0, 0}},
                      {{0, 20}, {0, 1}},
                      {{50, 0}, {1, 0}},
                      {{50, 20}, {1, 1}},
                      {{100, 10}, {2, 0}},
                      {{100, 30}, {2, 1}}});
    strip->setPosition(300, 100);
    scene->addChild(strip);

    writePicture("bar.png", {"rg"}, 20);  // 40 x 20
    // Every bar is 40 x 20. The midpoint is where the filling starts and the rate is the axis
    // along which it grows: from the right at 25 percent only 30 to 40 is seen, "...g..". From the
    // centre at 50 percent it covers 10 to 30. Percentages of 1000 and -5 are held at 100 and 0.
    struct {
        Vec2 midpoint, rate;
        float percent;
        const char* seen;  // at 5, 15, 25 and 35, and above and below the middle of the first
    } const bars[] = {
        {{0, 0}, {1, 0}, 50, "rr..rr"},    {{0, 0}, {1, 0}, 75, "rrg.rr"},   {{1, 0}, {1, 0}, 25, "...g.."},
        {{0, 0}, {0, 1}, 50, "rrgg.r"},    {{0, 0}, {1, 0}, 1000, "rrggrr"}, {{0, 0}, {1, 0}, -5, "......"},
        {{0.5f, 0}, {1, 0}, 50, ".rg..."},
    };
    for (size_t i = 0; i < std::size(bars); ++i) {
        auto* bar = ProgressNode::create(Sprite::create("bar.png"));
        bar->setAnchorPoint({0, 0});
        bar->setPosition(float(i) * 50, 300);
        bar->setMidpoint(bars[i].midpoint);
        bar->setChangeRate(bars[i].rate);
        bar->setPercent(bars[i].percent);
        scene->addChild(bar);
    }
    draw();
    EXPECT_EQ(letters({{110, 110}, {120, 105}, {120, 120}, {103, 130}, {138, 130}}), "rr.rr");
    int thin = 0, thick = 0;
    // Each scan of ten pixels surrounds one line, so the count of green pixels is its width.
    for (int x = 155; x < 165; ++x) {
        thin += letter(x, 120) == 'g';
        thick += letter(x + 10, 120) == 'g';
    }
    EXPECT_EQ(thin, 1);
    EXPECT_EQ(thick, 2);
    EXPECT_EQ(letters({{310, 103}, {310, 117}, {340, 103}, {390, 112}, {390, 125}}), "rgrrg");
    for (size_t i = 0; i < std::size(bars); ++i) {
        float x = float(i) * 50;
        EXPECT_EQ(
            letters({{x + 5, 302}, {x + 15, 302}, {x + 25, 302}, {x + 35, 302}, {x + 5, 315}, {x + 5, 305}}),
            bars[i].seen)
            << i;
    }
}

// The layer's own position makes up for the part of the map's movement it should not share: 7 +
// 100 * (1 - 0.5) = 57, and 157 at -300. In the world it then stands at -300 + 157 = -143. No
// frame runs in between, so the setter itself has to do this. A removed layer is left where it
// was.
TEST_F(Drawing, ParallaxLayersStandRightInMidFrame) {
    auto* map = ParallaxNode::create();
    auto* far = Node::create();
    map->setPosition(-100, 0);
    map->addLayer(far, 1, {0.5f, 0}, {7, 3});
    EXPECT_EQ(far->getPosition(), Vec2(57, 3));
    map->setPositionX(-300);
    EXPECT_EQ(far->getPosition(), Vec2(157, 3));
    EXPECT_EQ(far->toWorld({0, 0}), Vec2(-143, 3));
    map->removeChild(far);
    map->setPosition(0, 0);
    EXPECT_EQ(far->getPosition(), Vec2(157, 3));
}

// Sprites that share a picture must go out together, whatever their rotation. Of the four added
// later only two count: one stands at y 2000, off the screen, and one is hidden. Two different
// pictures still fit into one call.
TEST_F(Drawing, OneSheetIsOneCallAndTheUnseenIsNotDrawn) {
    writeQuarters();
    writePicture("other.png", {"w"});
    Renderer& renderer = Director::get().renderer();
    for (int i = 0; i < 10000; ++i)
        add(Sprite::create("quarters.png"), {float(i % 1000), float(i / 20)})->setRotation(float(i));
    draw();
    EXPECT_EQ(renderer.getDrawCalls(), 1);
    EXPECT_EQ(renderer.getQuads(), 10000);

    add(Sprite::create("other.png"), {500, 500});
    add(Sprite::create("other.png"), {500, 2000});
    add(Sprite::create("other.png"), {500, 500})->setVisible(false);
    add(Sprite::create("quarters.png"), {500, 500});
    draw();
    EXPECT_EQ(renderer.getDrawCalls(), 1);
    EXPECT_EQ(renderer.getQuads(), 10002);

    Director::get().closeView();  // counted the same without a drawing context
    player.frames(1);
    EXPECT_EQ(renderer.getDrawCalls(), 1);
    EXPECT_EQ(renderer.getQuads(), 10002);
}

// The three sprites get their pixels in three ways: from a file, from a colour in memory, and from
// a target that was filled once and never drawn again. Each round ends with a new context, so the
// second and third rounds see only what was restored.
TEST_F(Drawing, PicturesComeBackAfterALostSurface) {
    writeQuarters();
    add(Sprite::create("quarters.png"), {100, 100});
    Texture2D* made = Texture2D::create(1, 1, {0, 255, 0, 255});
    add(Sprite::createWithTexture(made), {200, 100})->setScale(20);
    Ref<RenderTexture> target = RenderTexture::create(20, 20);
    target->begin({1, 0, 0, 1});
    target->end();
    add(Sprite::createWithTexture(target->getTexture()), {300, 100});
    for (int i = 0; i < 3; ++i) {
        draw();
        EXPECT_EQ(quartersAt({100, 100}), "rgby");
        EXPECT_EQ(letters({{200, 100}, {300, 100}}), "gr");
        ASSERT_TRUE(Director::get().getView()->renewContext());
    }
    const uint8_t blue[] = {0, 0, 255, 255};
    draw();
    // Written after a third renewal and a draw, so a restored texture must also accept new pixels.
    made->writePixels(0, 0, 1, 1, blue);
    draw();
    EXPECT_EQ(letter(200, 100), 'b');
}
