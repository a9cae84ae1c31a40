/*
 * Builds effect files in memory, writes them as bytes, and checks the way back: parsing, building
 * nodes, and playing their sequences. describe() fills the model that most tests start from,
 * store() writes it to the fixture's file, and show() reads that file into the scene with handlers
 * that note what they hear. smallFile() is written out by hand, so the byte format is also checked
 * against something other than the writer. Parsed files are cached and the package root is global,
 * so the fixture clears both. Several tests feed cut or contradictory files and expect a log line
 * and an orderly end.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Driver.h"
#include "engine/EffectFile.h"
#include "engine/Files.h"
#include "engine/Find.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "tests/TestPaths.h"
#include "tests/engine/LogLines.h"

using namespace engine;

namespace {

const std::string kRoot = std::string(testpaths::kOutput) + "/effects/";
const std::string kPictures = "effect/image/";

using Heard = std::vector<std::string>;

EffectFile::Property property(const char* name, EffectType type, std::vector<double> numbers,
                              std::vector<std::string> texts = {}) {
    return {name, type, 0, {std::move(numbers), std::move(texts)}};
}

EffectFile::Key key(float time, std::vector<double> numbers, std::vector<std::string> texts = {},
                    int easing = 0) {
    return {time, easing, 0, {std::move(numbers), std::move(texts)}};
}

// A star that moves and grows in sequence 1, blinks in sequence 2, and is called "star".
void describe(EffectFile& effect) {
    EffectFile::Part star;
    star.className = "Sprite";
    star.memberTarget = 2;
    star.memberName = "mStar";
    star.properties = {property("name", EffectType::String, {}, {"star"}),
                       property("picture", EffectType::Texture, {}, {"star.png"}),
                       property("position", EffectType::Position, {7, -9.25, 0}),
                       property("opacity", EffectType::Byte, {200})};
    star.tracks = {
        {1, "position", EffectType::Position, {key(0, {0, 0}), key(1, {100, 50}), key(1.5f, {0, 0})}},
        {1, "scale", EffectType::Scale, {key(0, {0, 0}, {}, 1), key(0.5f, {2, 2})}},
        {2, "picture", EffectType::SpriteFrame, {key(0, {}, {"", "a.png"}), key(0.5f, {}, {"", "b.png"})}},
        {2, "opacity", EffectType::Byte, {key(0, {0}), key(1, {100})}}};
    effect.sequences = {
        {2, "show", 1, 2, {{0, "begin", 0}, {1, "middle", 0}, {2, "over", 0}}, {{1, "bang.ogg"}}},
        {1, "blink", 2, -1, {}, {}},
        {0.5f, "wait", 3, 3, {}, {}}};
    effect.autoPlayId = 1;
    effect.root.className = "Node";
    effect.root.children = {star};
}

// A frame is 0.05 s, so 20 frames are one second. The star picture is 4 x 8 and the other two are
// 4 x 6, which lets a sprite's size tell which kind is showing.
struct EffectTest : testing::Test {
    Driver driver{0.05f};
    Heard heard;

    void SetUp() override {
        Files::makeFolder(kRoot + kPictures);
        Files::makeFolder(kRoot + "effect/ui");
        Files::get().setPackageRoot(kRoot);
        writePng(kRoot + kPictures + "star.png", 4, 8, std::vector<uint8_t>(4 * 8 * 4, 255));
        for (const char* name : {"a.png", "b.png"})
            writePng(kRoot + kPictures + name, 4, 6, std::vector<uint8_t>(4 * 6 * 4, 255));
        store(describe);
    }
    void TearDown() override {
        EffectFile::clearCache();
        Files::get().setPackageRoot("");
    }

    void store(const std::function<void(EffectFile&)>& fill) {
        EffectFile effect;
        fill(effect);
        Files::write(kRoot + "effect/ui/star.effect", effect.write());
        // The file keeps its name while its content changes; without this the next read would
        // return the earlier content from the cache.
        EffectFile::clearCache();
    }

    // Returns null when the file cannot be read, so no handler is set on nothing. The reader is a
    // temporary and gone by the end of its line, so the node must play without it. "completed " is
    // put in front to tell an end from a callback of the same name.
    EffectNode* show(const std::string& file = "effect/ui/star.effect") {
        EffectNode* effect = EffectReader(kPictures).read(file);
        if (!effect) return nullptr;
        effect->setCompletedHandler(
            [this](const std::string& name) { heard.push_back("completed " + name); });
        effect->setCallbackHandler([this](const std::string& name) { heard.push_back(name); });
        effect->setSoundHandler([this](const std::string& name) { heard.push_back(name); });
        Director::get().getScene()->addChild(effect);
        return effect;
    }
};

// "efct" 5, not scripted; texts "Sprite", "picture", "x.png"; no sequences, auto-play -1; one sprite with one
// texture. Every number is a byte of its own: n + 1 with its bits reversed behind the zeros.
std::string smallFile() {
    // For 5 the rule goes: 6 is 110, two zeros in front give 00110, and reversed that is 01100.
    // The same byte 0b010 serves as -1 for auto-play and as 1 for the property count, so the field
    // decides which is meant. Each text has its length in front, in two bytes with the high one
    // first.
    const unsigned char bytes[] = {
        'e',       'f',   'c', 't', 0b01100,                      // 5: 6 is 110, behind two zeros
        0,                                                        // not scripted
        0b00100,                                                  // 3 texts: 4 is 100
        0,         6,     'S', 'p', 'r',     'i', 't', 'e',       //
        0,         7,     'p', 'i', 'c',     't', 'u', 'r', 'e',  //
        0,         5,     'x', '.', 'p',     'n', 'g',            //
        1,                                                        // no sequences: 1 is 1
        0b010,                                                    // -1: 2 is 10, behind one zero
        1,                                                        // class: text 0
        1,         1,                                             // no member, nothing moves
        0b010,     1,                                             // one property, no extra ones
        0b0011000, 0b010, 0,  // type 11: 12 is 1100; name: text 1; platform
        0b110,                // text 2: 3 is 11
        1,                    // no children
    };
    // The length is given because the bytes contain zeros, which would otherwise end the string
    // early.
    return std::string(reinterpret_cast<const char*>(bytes), sizeof bytes);
}

}  // namespace

TEST_F(EffectTest, ReadsTheBytes) {
    EffectFile* data = EffectFile::parse(smallFile(), "small");
    ASSERT_TRUE(data);
    EXPECT_TRUE(data->complete);
    EXPECT_EQ(data->autoPlayId, -1);
    EXPECT_EQ(data->root.className, "Sprite");
    EXPECT_EQ(data->pictures(), Heard({"x.png"}));
    // Writing must give the same bytes again, which checks the writer against the bytes above.
    EXPECT_EQ(data->write(), smallFile());
}

// The first write drops what a type has no room for, so the model itself may differ from what is
// read. What must be stable is the second generation: parsed and written again, the bytes are the
// same.
TEST_F(EffectTest, WritesWhatItReads) {
    EffectFile effect;
    describe(effect);
    effect.scriptControlled = true;
    for (int type = 0; type <= 27; ++type) {
        // More than any type takes: the writer stores what belongs there.
        EffectFile::Property all{"p" + std::to_string(type), EffectType(type), 3, {}};
        all.value.numbers = {1, 2, 0.5, -1, 100000, -2.75, 3, 4};
        // A single large negative number, which takes far more bits than the small ones.
        if (EffectType(type) == EffectType::Integer) all.value.numbers = {-2000000};
        all.value.texts = {"one", "two"};
        effect.root.extraProperties.push_back(all);
    }
    std::string bytes = effect.write();
    EffectFile* again = EffectFile::parse(bytes, "again");
    ASSERT_TRUE(again && again->complete);
    EXPECT_EQ(again->write(), bytes);
    const auto& extra = again->root.extraProperties;
    ASSERT_EQ(extra.size(), 28u);
    // Type 0 keeps three numbers and the last without its fraction, so 0.5 becomes 0. Type 14
    // below takes all eight.
    EXPECT_EQ(extra[0].value.numbers, (std::vector<double>{1, 2, 0}));
    EXPECT_EQ(extra[6].value.numbers, std::vector<double>{-2000000});
    EXPECT_EQ(extra[14].value.numbers, (std::vector<double>{1, 2, 0.5, -1, 100000, -2.75, 3, 4}));
    EXPECT_EQ(extra[22].value.texts, Heard({"one", "two"}));
    EXPECT_EQ(again->sequences[0].sounds[0].gain, 1);
    EXPECT_EQ(again->root.children[0].memberName, "mStar");
}

// For one part the pictures of its tracks come first, then those of its properties, then its
// children's. A frame out of a sheet is left out, and repeated names stay, so "star.png" is listed
// twice.
TEST_F(EffectTest, ListsPicturesInTreeOrder) {
    EffectFile effect;
    describe(effect);
    EffectFile::Part& star = effect.root.children[0];
    star.properties.push_back(property("p", EffectType::SpriteFrame, {}, {"sheet.plist", "in-sheet.png"}));
    star.properties.push_back(property("p", EffectType::SpriteFrame, {}, {"", "frame.png"}));
    star.properties.push_back(property("p", EffectType::SpriteFrame, {}, {"", ""}));
    star.children.resize(1);
    star.children[0].properties = {property("p", EffectType::Texture, {}, {"star.png"}),
                                   property("p", EffectType::Texture, {}, {""})};
    EXPECT_EQ(effect.pictures(), Heard({"a.png", "b.png", "star.png", "frame.png", "star.png", ""}));
}

TEST_F(EffectTest, DamageEndsTheReadWithWhatCameBefore) {
    EffectFile effect;
    describe(effect);
    std::string bytes = effect.write();
    // Every possible cut is tried, from no bytes to all but the last. Each must log one line and
    // give either nothing or a result marked as incomplete.
    for (size_t length = 0; length < bytes.size(); ++length) {
        LogLines log;
        EffectFile* data = EffectFile::parse(bytes.substr(0, length), "cut");
        EXPECT_EQ(log.lines.size(), 1u) << length;
        EXPECT_TRUE(!data || !data->complete) << length;
    }
    EXPECT_EQ(EffectFile::parse(bytes.substr(0, bytes.size() - 1), "cut")->pictures(),
              Heard({"a.png", "b.png", "star.png"}));
    // Any other damage may go unnoticed, but never leaves the bytes.
    for (size_t at = 4; at < bytes.size(); ++at) {
        for (int value : {0, 1, 0x7f, 0x80, 0xff}) {
            std::string broken = bytes;
            broken[at] = char(value);
            LogLines log;
            if (EffectFile* data = EffectFile::parse(broken, "broken")) data->pictures();
        }
    }
    LogLines log;
    EXPECT_FALSE(EffectFile::parse("PNG", "picture"));
    std::string old = smallFile();
    // 5 is 101, with two zeros 00101, reversed 10100. It fits into the one byte that held the 5.
    old[4] = 0b10100;  // 4
    EXPECT_FALSE(EffectFile::parse(old, "old"));
    // Index 1, because the text without a signature before it has already logged a line.
    EXPECT_EQ(log.lines[1], "WARNING! Incompatible effect file version (file: 4 reader: 5)");
    std::string unknown = smallFile();
    // Behind the type come four bytes: name, platform, the text's number and the count of
    // children.
    size_t type = unknown.size() - 5;
    // The number takes nine bits and needs a second byte, so one byte is replaced by two.
    unknown.replace(type, 1, "\x70\x01");  // 28: 29 is 11101, behind four zeros
    EffectFile::parse(unknown, "unknown");
    EXPECT_TRUE(log.contain("Unexpected property type: '28'!"));
}

// Follows the clock through both sequences. After 8 frames, 0.4 s, x is 40; after 12 the scale has
// jumped; after 38, 1.9 s, the middle and the sound have come but not the end. At 2.1 s "blink" is
// running, and values it has no track for are back at the file's own. It ends at 3 s, and the last
// opacity stays.
TEST_F(EffectTest, PlaysItsSequencesAndReportsTheEnd) {
    EffectNode* effect = show();
    ASSERT_TRUE(effect);
    Sprite* star = find<Sprite>(effect, "star");
    ASSERT_TRUE(star);
    EXPECT_EQ(star->getContentSize(), Size(4, 8));
    EXPECT_EQ(star->getOpacity(), 200);
    EXPECT_EQ(star->getScale(), 0);  // right from the start, before any frame
    driver.frames(8);
    EXPECT_NEAR(star->getPositionX(), 40, 0.01f);
    EXPECT_EQ(star->getScale(), 0);  // holds until its next key
    driver.frames(4);
    EXPECT_EQ(star->getScale(), 2);
    EXPECT_EQ(heard, Heard({"begin"}));
    driver.frames(26);
    EXPECT_EQ(heard, Heard({"begin", "middle", "bang.ogg"}));
    driver.frames(4);  // the next sequence: what it does not move is as the file says
    EXPECT_EQ(heard.back(), "over");
    EXPECT_EQ(effect->getRunningSequence(), 2);
    EXPECT_EQ(star->getPosition(), Vec2(7, -9.25f));
    EXPECT_EQ(star->getScale(), 1);
    EXPECT_EQ(star->getContentSize(), Size(4, 6));
    driver.frames(20);
    EXPECT_EQ(heard.back(), "completed blink");
    EXPECT_EQ(star->getOpacity(), 100);
    EXPECT_EQ(effect->getRunningSequence(), -1);
}

// Whoever waits for an effect needs exactly one report, even from a loop or a broken chain. The
// seconds are when it is due: a loop reports after its first round, 0.5 s, and the circle after 2
// + 1 = 3. The test looks 0.11 s before and 0.1 s after that moment, then 10 s later for a second
// report.
TEST_F(EffectTest, TheEndComesWhateverTheFileSays) {
    struct Case {
        const char* what;
        std::function<void(EffectFile&)> change;
        float seconds;
    };
    const Case cases[] = {
        {"a loop", [](EffectFile& e) { e.autoPlayId = 3; }, 0.5f},
        {"a circle of two", [](EffectFile& e) { e.sequences[1].chainedId = 1; }, 3},
        {"no length", [](EffectFile& e) { e.sequences[0].duration = e.sequences[1].duration = 0; }, 0.1f},
        {"a loop without length", [](EffectFile& e) { e.autoPlayId = 3, e.sequences[2].duration = 0; }, 0.1f},
        {"an unknown sequence", [](EffectFile& e) { e.autoPlayId = 77; }, 0.1f},
        {"no next one", [](EffectFile& e) { e.sequences[0].chainedId = 55; }, 2},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        store([&](EffectFile& effect) {
            describe(effect);
            one.change(effect);
        });
        heard.clear();
        int ends = 0;
        EffectNode* effect = show();
        // Takes the place of the handler set by show(). It refers to a local counter, so the
        // effect is removed before the round ends.
        effect->setCompletedHandler([&](const std::string&) { ++ends; });
        driver.wait(one.seconds - 0.11f);
        EXPECT_EQ(ends, 0);
        driver.wait(0.21f);
        EXPECT_EQ(ends, 1);
        driver.wait(10);
        EXPECT_EQ(ends, 1);
        effect->removeFromParent();
    }
    // A file that ends in its sequences shows nothing, but whoever waits goes on.
    std::string bytes = *Files::get().read("effect/ui/star.effect");
    // The texts stand before the sequences in the file, so a cut 30 bytes behind "blink" keeps the
    // names but loses part of the sequences.
    Files::write(kRoot + "effect/ui/cut.effect", bytes.substr(0, bytes.find("blink") + 30));
    heard.clear();
    ASSERT_TRUE(show("effect/ui/cut.effect"));
    driver.frames(4);
    EXPECT_EQ(heard, Heard({"completed "}));
}

// The same handler serves callbacks, sounds and the end, and removes the effect at the moment
// under test. Weak turns empty when the node is gone, and last must still hold that moment, which
// shows that nothing was reported afterwards.
TEST_F(EffectTest, HandlersMayDeleteTheEffect) {
    for (const char* moment : {"begin", "middle", "bang.ogg", "completed"}) {
        SCOPED_TRACE(moment);
        Weak<EffectNode> effect = show();
        std::string last;
        auto handler = [&](const std::string& what) {
            last = what;
            // The end is reported with the name of the last sequence, so for "completed" the word
            // to wait for is "blink".
            if (what == moment || (std::string(moment) == "completed" && what == "blink"))
                effect->removeFromParent();
        };
        effect->setCallbackHandler(handler);
        effect->setSoundHandler(handler);
        effect->setCompletedHandler(handler);
        // One step of 30 s is far longer than both sequences together, so the handlers are called
        // while the effect is still working through a single update.
        Director::get().step(30, false);
        Director::get().step(30, false);
        EXPECT_FALSE(effect);
        EXPECT_EQ(last, std::string(moment) == "completed" ? "blink" : moment);
    }
}

// At half speed 20 frames are 0.5 s of the effect, half the way to 100. With a scale of 0 ten
// seconds pass without ending the one-second sequence. runSequence takes an id or a name and
// starts from the beginning: 20 frames later x is 100.
TEST_F(EffectTest, SequencesCanBeRunByHandAndAtAnotherSpeed) {
    EffectNode* effect = show();
    effect->setTimeScale(0.5f);
    driver.frames(20);
    EXPECT_NEAR(find(effect, "star")->getPositionX(), 50, 0.01f);
    effect->runSequence(2);
    EXPECT_EQ(find(effect, "star")->getPositionX(), 7);  // at once
    EXPECT_EQ(effect->getRunningSequence(), 2);
    effect->setTimeScale(0);
    driver.frames(200);
    EXPECT_EQ(effect->getRunningSequence(), 2);
    effect->setTimeScale(1);
    effect->runSequence("show");
    driver.frames(20);
    EXPECT_NEAR(find(effect, "star")->getPositionX(), 100, 0.01f);
}

TEST_F(EffectTest, OwnersProvideClassesAndHearOfMembers) {
    struct Tip : Node {
        Ref<Sprite> number;
        bool loaded = false;
    };
    store([](EffectFile& effect) {
        describe(effect);
        effect.root.className = "Tip";
    });
    Tip* tip = nullptr;
    EffectReader reader(kPictures);
    // read() calls this when it meets the class name, so tip is set during the read and must not
    // be used before.
    reader.registerClass("Tip", [&] { return tip = make<Tip>(); });
    // The answer tells whether the member was taken. Number 2 and "mStar" are what describe() put
    // into the part.
    reader.setMemberHandler([&](int target, const std::string& name, Node* node) {
        if (target != 2 || name != "mStar") return false;
        tip->number = dynamic_cast<Sprite*>(node);
        return true;
    });
    // True only if the member was handed over before the loaded handler is called, so the order of
    // the two is checked as well.
    reader.setLoadedHandler([&](Node* node) { tip->loaded = node == tip && tip->number; });
    // Tables name effects from the pictures' folder. Each file is read once.
    Files::write(kRoot + kPictures + "own.effect", *Files::get().read("effect/ui/star.effect"));
    EffectFile* data = EffectFile::load("own.effect", kPictures);
    // The short name with its folder and the full path must lead to the same cached object, not
    // merely to equal content.
    EXPECT_EQ(EffectFile::load(kPictures + "own.effect"), data);
    ASSERT_TRUE(reader.read("own.effect"));
    ASSERT_TRUE(tip);
    EXPECT_TRUE(tip->loaded);

    LogLines log;
    EXPECT_FALSE(reader.read("missing.effect"));
    EXPECT_EQ(log.lines.size(), 1u);
}

// A property may have another type at rest than where it moves, and files may contain each other.
TEST_F(EffectTest, DamagedFilesEnd) {
    store([](EffectFile& effect) {
        describe(effect);
        EffectFile::Part& star = effect.root.children[0];
        // In sequence 1 the scale track works with two numbers while the value at rest has one,
        // and in sequence 2 the picture track works with texts while the value at rest is a
        // number. Going from one sequence to the next returns to such values.
        star.properties.push_back(property("scale", EffectType::Degrees, {5}));
        star.properties.push_back(property("picture", EffectType::Integer, {5}));
        // With 20 copies of itself in each file the nodes would grow to 20, 400, 8000 and so on,
        // so a limit on depth alone would come too late.
        for (int i = 0; i < 20; ++i) {
            EffectFile::Part& again = star.children.emplace_back();
            again.className = "Effect";
            again.properties = {property("file", EffectType::SubFile, {0}, {"effect/ui/star.effect"})};
        }
    });
    LogLines log;
    EffectNode* effect = show();
    EXPECT_EQ(log.count("too many nodes"), 1);
    // Long enough for "show" and "blink", 2 s and 1 s, so the change between them is included.
    driver.wait(3);  // from sequence to sequence
    effect->removeFromParent();
    // Reading again must work, so the count of nodes may not carry over from the read before.
    EXPECT_TRUE(show());
}

TEST_F(EffectTest, EveryClassTakesItsProperties) {
    store([](EffectFile& effect) {
        // Names each part after its class, which is how find() gets at it below. The reference is
        // used only until the next part is added, since the vector may move its elements then.
        auto add = [&](const char* className, std::vector<EffectFile::Property> properties) {
            EffectFile::Part& part = effect.root.children.emplace_back();
            part.className = className;
            part.properties = std::move(properties);
            part.properties.push_back(property("name", EffectType::String, {}, {className}));
        };
        add("Text",
            {property("text", EffectType::Text, {}, {"Power"}), property("fontSize", EffectType::Float, {30}),
             property("anchor", EffectType::Point, {0, 1}), property("z", EffectType::Integer, {7})});
        add("ColorLayer",
            {property("size", EffectType::Size, {30, 20, 0}),
             property("color", EffectType::Color, {255, 128, 0}), property("visible", EffectType::Check, {0}),
             property("tag", EffectType::Integer, {5})});
        add("Sprite",
            {property("flip", EffectType::Flip, {1, 0}), property("blend", EffectType::Blend, {4, 1}),
             property("picture", EffectType::Texture, {}, {"missing.png"})});
        // A class that nobody registered still yields a node, found by its name, so the rest of
        // the tree is not lost. It accounts for two of the three log lines.
        add("Gauge", {property("fontSize", EffectType::Text, {}, {"large"})});
    });
    LogLines log;
    EffectNode* effect = show();
    auto* text = find<Text>(effect, "Text");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->getString(), "Power");
    EXPECT_EQ(text->getFontSize(), 30);
    EXPECT_EQ(text->getAnchorPoint(), Vec2(0, 1));
    EXPECT_EQ(text->getLocalZ(), 7);
    auto* layer = find<ColorLayer>(effect, "ColorLayer");
    ASSERT_TRUE(layer);
    EXPECT_EQ(layer->getContentSize(), Size(30, 20));
    EXPECT_EQ(layer->getColor(), Color3B(255, 128, 0));
    EXPECT_FALSE(layer->isVisible());
    EXPECT_EQ(layer->getTag(), 5);
    auto* sprite = find<Sprite>(effect, "Sprite");
    ASSERT_TRUE(sprite);
    EXPECT_TRUE(sprite->isFlipX() && !sprite->isFlipY());
    EXPECT_EQ(sprite->getBlend(), Blend::additive());
    EXPECT_TRUE(find(effect, "Gauge"));
    EXPECT_EQ(log.lines.size(), 3u);  // the picture, the class, its property
}

// Here the file is its own root, a chain without branches in contrast to the twenty copies above.
// It must stop with a single log line and still return a node.
TEST_F(EffectTest, FilesThatHoldEachOtherEndSomewhere) {
    store([](EffectFile& effect) {
        effect.root.className = "Effect";
        effect.root.properties = {property("file", EffectType::SubFile, {}, {"effect/ui/star.effect"})};
    });
    LogLines log;
    EXPECT_TRUE(show());
    EXPECT_EQ(log.lines.size(), 1u);
}
