/*
 * Writes small particle files, lets their systems run on the Screen fixture and compares pixels,
 * particle counts, parents and log lines. A test gives its file as "key:value" entries parted by
 * semicolons; write() makes a property list of them, and add() creates a system from it and puts
 * it into the scene. The player then lets time pass, and draw() renders what the checks on pixels
 * read.
 */
#include "engine/Particles.h"

#include "engine/DrawNodes.h"
#include "tests/engine/LogLines.h"
#include "tests/engine/Screen.h"

using namespace engine;

namespace {

struct Particles : Screen {
    int files = 0;

    // Each has a name of its own.
    std::string file(const std::string& entries) {
        const std::string name = "p" + std::to_string(++files) + ".plist";
        write(name, entries);
        return name;
    }
    void write(const std::string& name, const std::string& entries) {
        std::string text;
        std::istringstream in(entries);
        for (std::string line; std::getline(in, line, ';');) {
            // The first colon parts key and value, so "life:0.5" becomes the key life with the
            // string 0.5, and "amount:" gets an empty string. An entry without a colon would
            // become both key and value.
            size_t colon = line.find(':');
            text += "<key>" + line.substr(0, colon) + "</key><string>" + line.substr(colon + 1) + "</string>";
        }
        Files::write(root + name, "<plist><dict>" + text + "</dict></plist>");
    }
    // Steps of a thirtieth of a second.
    ParticleSystem* add(const std::string& entries, Vec2 position) {
        ParticleSystem* system = ParticleSystem::create(file(entries));
        EXPECT_TRUE(system);
        system->setPosition(position);
        scene->addChild(system);
        return system;
    }
};

}  // namespace

TEST_F(Particles, FlyAsTheirFileSays) {
    writePicture("dot.png", {"w"});
    // After one second at speed 30 the particle is at 130. With size 20 it covers 120 to 140, so
    // 110 and 150 are empty.
    add("picture:dot.png;amount:1;rate:1000;life:10;speed:30;direction:0;size:20;color:255 0 0 255",
        {100, 100});
    // Falls by half of 60 times one second squared: from 300 to 270.
    add("amount:1;rate:1000;life:10;gravity:0 -60;size:10;end size:10;color:0 255 0 255", {300, 300});
    // Halfway through its life of 2 s: the size is 30, so it covers 485 to 515, and the colour is
    // between red and blue. The colour moves by about 4 a frame, so a tolerance of 9 allows for
    // two frames.
    add("amount:1;rate:1000;life:2;size:10;end size:50;color:255 0 0 255;end color:0 0 255 255", {500, 100});
    player.wait(1);
    draw();
    EXPECT_NEAR(at(130, 100).r, 255, 1);
    EXPECT_EQ(letters({{110, 100}, {150, 100}, {300, 270}, {300, 300}}), "..g.");
    EXPECT_NEAR(at(500, 100).r, 127, 9);
    EXPECT_NEAR(at(513, 100).b, 127, 9);
    EXPECT_EQ(letter(520, 100), '.');
}

TEST_F(Particles, StayOrMoveWithWhatTheySay) {
    auto* map = Node::create();
    scene->addChild(map);
    const char* const moves[] = {"free", "relative", "grouped"};
    ParticleSystem* systems[3];
    for (int i = 0; i < 3; ++i) {
        systems[i] =
            add("amount:1;rate:1000;life:10;size:20;move:" + std::string(moves[i]), {100, 100.0f * (i + 1)});
        // add() has put it into the scene. Taken out without clean-up, it keeps running under its
        // new parent.
        systems[i]->removeFromParent(false);
        map->addChild(systems[i]);
    }
    // The particles must be there before anything moves, or they would start at the new places.
    player.frames(1);
    map->setPosition(200, 0);
    for (ParticleSystem* system : systems)
        system->setPositionX(150);
    draw();
    // The map moved by 200 and each system by 50. The free particle stays at 100, the relative one
    // goes with the map to 300, and the grouped one follows both to 350.
    EXPECT_EQ(letters({{100, 100}, {300, 200}, {350, 300}}), "www");
}

TEST_F(Particles, StopStartAndRemoveThemselves) {
    // Stopped before the first frame: waits, and is not taken for finished.
    Ref<ParticleSystem> system = add("amount:5;life:0.5;duration:1", {100, 100});
    system->stopSystem();
    system->setRemoveWhenFinished(true);
    player.wait(1);
    EXPECT_EQ(system->getParticleCount(), 0);
    ASSERT_TRUE(system->getParent());
    system->resetSystem();
    player.wait(0.9f);
    EXPECT_EQ(system->getParticleCount(), 5);
    EXPECT_TRUE(system->isActive());
    // 1.2 s after the restart the duration of 1 s is over, but the last particles live up to 0.5 s
    // longer. The system may leave only after them, which the next wait allows for.
    player.wait(0.3f);
    EXPECT_FALSE(system->isActive());
    EXPECT_GT(system->getParticleCount(), 0);
    player.wait(0.5f);
    EXPECT_FALSE(system->getParent());
}

TEST_F(Particles, ChangeWithAnUpdate) {
    write("same.plist", "amount:1;rate:1000");
    Ref<ParticleSystem> before = ParticleSystem::create("same.plist");
    write("same.plist", "amount:3;rate:1000");
    // Without this the name could still lead to what was read before. The first system keeps the
    // data it was created with.
    Files::get().purgeResolvedPaths();
    Ref<ParticleSystem> after = ParticleSystem::create("same.plist");
    for (ParticleSystem* system : {before.get(), after.get()})
        scene->addChild(system);
    player.frames(3);
    EXPECT_EQ(before->getParticleCount(), 1);
    EXPECT_EQ(after->getParticleCount(), 3);
}

TEST_F(Particles, BadFilesGiveOneLineAndNothing) {
    // A key nobody knows, like "colour", is refused and not skipped, and so is nan, which a number
    // parser may well accept.
    for (const char* entries :
         {"amount:", "amount:many", "amount:0", "amount:1000000", "life:0", "life:1 +-", "life:1 2",
          "life:1 +- 2 3", "color:1 2 3", "blend:glow", "colour:1 2 3 4", "speed:nan"}) {
        // A new one for each file, so that one line is counted per failure.
        LogLines log;
        EXPECT_EQ(ParticleSystem::create(file(entries)), nullptr) << entries;
        EXPECT_EQ(log.lines.size(), 1u) << entries;
    }
    LogLines log;
    EXPECT_EQ(ParticleSystem::create(file("picture:gone.png")), nullptr);
    EXPECT_EQ(ParticleSystem::create("gone.plist"), nullptr);
    EXPECT_EQ(log.lines.size(), 2u);
}
