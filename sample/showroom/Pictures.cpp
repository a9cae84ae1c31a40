// Pictures: files, frames of sprite sheets, and what can be done with them.
#include "Room.h"
#include "engine/DrawNodes.h"
#include "engine/Sprite.h"

using namespace engine;

namespace showroom {

namespace {

// A picture that runs along a beam without end: the rectangle leaves the texture, which repeats.
class Beam : public Sprite {
public:
    static Beam* create() { return make<Beam>(); }
    bool init() override {
        if (!Sprite::init() || !setTexture("showroom/beam.png")) return false;
        getTexture()->setRepeat(true);
        return true;
    }
    void onEnter() override {
        Sprite::onEnter();
        scheduleUpdate();
    }
    void update(float dt) override {
        m_way += 200 * dt;
        setTextureRect({-m_way, 0, 300, 24});
    }

private:
    float m_way = 0;
};

// Layers that move at different speeds when the map moves.
Node* createView() {
    auto* window = ClippingNode::create();
    window->setPolygon({{-170, -70}, {170, -70}, {170, 70}, {-170, 70}});
    Sprite* sky = Sprite::create("showroom/sky.png");
    window->addChild(sky);

    auto* map = ParallaxNode::create();
    Sprite* hills = Sprite::create("showroom/hills.png");
    hills->setAnchorPoint({0, 0});
    map->addLayer(hills, 1, {0.4f, 1}, {-170, -70});
    Sprite* trees = Sprite::create("showroom/trees.png");
    trees->setAnchorPoint({0, 0});
    map->addLayer(trees, 2, {1, 1}, {-170, -80});
    map->runAction(
        repeatForever(sequence({easeSineInOut(moveTo(6, {-500, 0})), easeSineInOut(moveTo(6, {0, 0}))})));
    window->addChild(map);
    return window;
}

// Half-way the card is seen from its edge: there it gets its other side, mirrored since it is seen from
// behind.
Action* turnOver(Sprite* card, const std::string& otherSide) {
    return spawn({call([card] { card->setScaleX(1); }), orbit(0.6f, 0, 180),
                  sequence({delay(0.3f), call([card, otherSide] {
                                card->setScaleX(-1);
                                card->setFrame(otherSide);
                            })})});
}

}  // namespace

void fillPictures(Board& board) {
    board.show("A file", Sprite::create("showroom/star.png"));

    // The sheet is read once; its frames are known by their names from then on.
    SpriteFrames::get().add("showroom/things.plist");
    board.show("A frame of a sprite sheet", Sprite::createWithFrame("gem/green"));

    Sprite* turned = Sprite::createWithFrame("gem/red");
    turned->setRotation(30);
    turned->setScale(1.4f);
    board.show("Turned and scaled", turned);

    Sprite* tinted = Sprite::create("showroom/star.png");
    tinted->setColor({120, 220, 255});
    board.show("Tinted", tinted);

    Sprite* grey = Sprite::create("showroom/star.png");
    grey->setGray(true);
    board.show("Grey", grey);

    Sprite* clear = Sprite::create("showroom/star.png");
    clear->setOpacity(90);
    board.show("Half see-through", clear);

    // Borders of 14 pixels keep their size; what lies between them is stretched.
    Widget* frames = board.card("Nine-slice: one picture, any size", 2);
    for (Size size : {Size(60, 110), Size(130, 60), Size(48, 48)}) {
        Sprite* frame = Sprite::create("ql_resource/ui/style/panel-gold.png");
        frame->setNineSlice(true, {14, 14, 20, 20});
        frame->setContentSize(size);
        frame->setPosition(size.width == 60 ? 70 : size.width == 130 ? 190 : 300, frames->getMiddle().y);
        frames->addChild(frame);
    }

    std::vector<SpriteFrame*> pictures;
    for (int i = 1; i <= 6; ++i)
        pictures.push_back(SpriteFrames::get().find("coin_0" + std::to_string(i)));
    Sprite* coin = Sprite::create();
    coin->runAction(repeatForever(animate(FrameAnimation::create(pictures, 0.1f))));
    board.show("Frames one after the other", coin);

    // The light of the second picture is added to the first.
    Sprite* shining = Sprite::createWithFrame("gem/violet");
    Sprite* light = Sprite::create("showroom/spark.png");
    light->setBlend(Blend::additive());
    light->setPosition(shining->getMiddle());
    light->setScale(4);
    light->runAction(repeatForever(sequence({fadeTo(0.6f, 40), fadeTo(0.6f, 255)})));
    shining->addChild(light);
    board.show("Added light", shining);

    auto* filling = ProgressNode::create(Sprite::create("showroom/star.png"));
    filling->setChangeRate({0, 1});  // grows upwards
    filling->runAction(repeatForever(sequence({progressTo(1.5f, 100), delay(0.5f), progressTo(0.3f, 0)})));
    board.show("Shown in part", filling);

    Sprite* card = Sprite::createWithFrame("gem/blue");
    card->runAction(
        repeatForever(sequence({delay(1), turnOver(card, "gem/red"), delay(1), turnOver(card, "gem/blue")})));
    board.show("Turned like a card", card);

    board.show("A picture that repeats along a beam", Beam::create(), 2);
    board.show("Layers at different speeds", createView(), 2);

    // Many pieces of one picture are a single call to the graphics card.
    auto* tiles = SpriteBatch::create("showroom/things.png", 40);
    for (int i = 0; i < 40; ++i) {
        Sprite* tile = Sprite::createWithFrame(i % 3 ? "gem/green" : "gem/blue");
        tile->setScale(0.5f);
        tile->setPosition(float(i % 10 - 5) * 32 + 16, float(i / 10 - 2) * 32 + 16);
        tiles->addChild(tile);
    }
    board.show("Many pieces, drawn in one call", tiles, 2);
}

}  // namespace showroom
