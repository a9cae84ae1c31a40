// Effects: particles, and effect files with their sequences.
#include "Room.h"
#include "engine/EffectFile.h"
#include "engine/Files.h"
#include "engine/Particles.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

EffectFile::Property picture(const char* file) {
    return {"picture", EffectType::Texture, 0, {{}, {file}}};
}

// A value from a time on; the easing says how it goes on to the next one. Its codes stand in docs/effects.md.
constexpr int kPowerOut = 6;
EffectFile::Key key(float time, std::vector<double> value, int easing = 0, float exponent = 0) {
    return {time, easing, exponent, {value, {}}};
}

// Effect files are written by programs: describe the nodes and what moves them, and store the bytes.
void writeHit(const std::string& path) {
    EffectFile::Part slash;
    slash.className = "Sprite";
    slash.properties = {picture("slash.png")};
    slash.tracks = {
        {0, "scale", EffectType::Scale, {key(0, {0.2, 0.2}, kPowerOut, 2), key(0.15f, {0.9, 0.9})}},
        {0, "opacity", EffectType::Byte, {key(0.15f, {255}), key(0.35f, {0})}}};
    EffectFile::Part ring;
    ring.className = "Sprite";
    ring.properties = {picture("ring.png")};
    ring.tracks = {{0, "scale", EffectType::Scale, {key(0.05f, {0, 0}, kPowerOut, 2), key(0.4f, {0.9, 0.9})}},
                   {0, "opacity", EffectType::Byte, {key(0.05f, {230}), key(0.4f, {0})}}};

    EffectFile hit;
    hit.sequences = {{0.45f, "hit", 0, -1, {}, {}}};  // seconds, name, id, none follows
    hit.autoPlayId = 0;
    hit.root.className = "Node";
    hit.root.children = {ring, slash};
    Files::write(path, hit.write());
}

// A sign with a place for a number, which whoever loads the effect fills in.
void writePower(const std::string& path) {
    EffectFile::Part star;
    star.className = "Sprite";
    star.properties = {picture("star.png"), {"position", EffectType::Position, 0, {{-95, 0, 0}, {}}}};
    star.tracks = {{1, "rotation", EffectType::Degrees, {key(0, {0}), key(1.5f, {360})}}};
    EffectFile::Part number;
    number.className = "BitmapText";
    number.memberTarget = 2;  // the owner
    number.memberName = "number";
    number.properties = {{"font", EffectType::BitmapFont, 0, {{}, {"numbers.fnt"}}}};
    number.tracks = {
        {1, "position", EffectType::Position, {key(0, {20, -40}), key(0.5f, {20, 0})}},
        {1, "opacity", EffectType::Byte, {key(0, {0}), key(0.3f, {255}), key(1.2f, {255}), key(1.5f, {0})}}};

    EffectFile power;
    power.sequences = {{1.5f, "rise", 1, 1, {}, {}}};  // follows itself: a loop
    power.autoPlayId = 1;
    power.root.className = "Node";
    power.root.children = {star, number};
    Files::write(path, power.write());
}

ParticleSystem* particles(const char* file, Vec2 position) {
    ParticleSystem* system = ParticleSystem::create(file);
    if (system) system->setPosition(position);
    return system;
}

}  // namespace

std::string hitEffect() {
    static const std::string path = [] {
        std::string file = Files::get().writablePath() + "hit.effect";
        writeHit(file);
        return file;
    }();
    return path;
}

void fillEffects(Board& board) {
    Widget* fountain = board.card("Sparks: showroom/sparks.plist", 2, 2);
    fountain->addChild(particles("showroom/sparks.plist", {fountain->getMiddle().x, 60}));

    Widget* winter = board.card("Snow: area and spin", 2, 2);
    winter->addChild(particles("showroom/snow.plist", {winter->getMiddle().x, 300}));

    // Grouped particles move with their system.
    Widget* whirl = board.card("Drawn to the middle, and moved with it", 2, 2);
    ParticleSystem* magic = particles("showroom/whirl.plist", whirl->getMiddle());
    magic->runAction(repeatForever(
        sequence({easeSineInOut(moveBy(1.5f, {70, 0})), easeSineInOut(moveBy(1.5f, {-70, 0}))})));
    whirl->addChild(magic);

    // The end of an effect always comes, and may remove it.
    Widget* stage = board.card("An effect file that is played again and again", 3);
    auto strike = [stage](float) {
        EffectNode* effect = EffectReader("showroom/").read(hitEffect());
        if (!effect) return;
        effect->setPosition(stage->getMiddle());
        effect->setCompletedHandler([effect](const std::string&) { effect->removeFromParent(); });
        stage->addChild(effect);
    };
    stage->schedule("strike", strike, 0.7f);

    std::string file = Files::get().writablePath() + "power.effect";
    writePower(file);
    EffectReader reader("showroom/");
    reader.setMemberHandler([](int, const std::string& name, Node* node) {
        auto* text = dynamic_cast<TextHolder*>(node);
        if (name != "number" || !text) return false;
        text->setString("+1250");
        return true;
    });
    board.show("Its owner fills in the number", reader.read(file), 3);
}

void playEffects(Driver& player) {
    player.wait(4.8f);  // until there is snow everywhere
}

}  // namespace showroom
