// Makes effect files from descriptions: docs/art.md.
#include <algorithm>
#include <cstdio>

#include "engine/EffectFile.h"
#include "engine/Files.h"
#include "sample/art/Script.h"
#include "sample/art/Sheet.h"

using engine::EffectFile;
using engine::EffectType;

namespace {

// The numbers of easings in effect files; see docs/effects.md.
const std::map<std::string, std::pair<int, float>> kEasings = {
    {"line", {0, 0}},  {"hold", {1, 0}},  {"in", {5, 2}},      {"out", {6, 2}},
    {"sine", {10, 0}}, {"back", {12, 0}}, {"bounce", {15, 0}}, {"elastic", {3, 0.4f}}};

// One row serves both spellings of a movement: "at=0,20" on a part's own line sets the property
// once, an "at" line below the part makes a track.
struct Movement {
    const char* property;
    EffectType type;
    size_t numbers;
};
const std::map<std::string, Movement> kMovements = {{"at", {"position", EffectType::Position, 2}},
                                                    {"size", {"scale", EffectType::Scale, 2}},
                                                    {"turn", {"rotation", EffectType::Degrees, 1}},
                                                    {"light", {"opacity", EffectType::Byte, 1}}};

// Numbers left out repeat the first one, so "size=0.5" gives 0.5 and 0.5, while a third number
// where two are wanted ends in a complaint.
std::vector<double> readNumbers(const art::Line& line, const std::string& text, size_t count) {
    std::vector<float> values;
    if (!art::numbers(text, {}, values) || values.size() > count)
        art::complain(line, "\"" + text + "\" should be " + std::to_string(count) + " numbers");
    while (values.size() < count)
        values.push_back(values[0]);
    return {values.begin(), values.end()};
}

// "size 0:0.5 0.3:1.2/back 1:1": the word behind a key says how the value gets there.
EffectFile::Track readTrack(const art::Line& line, const std::vector<art::Word>& words, float& seconds) {
    const Movement& movement = kMovements.at(words[0].text);
    EffectFile::Track track{0, movement.property, movement.type, {}};
    for (size_t i = 1; i < words.size(); ++i) {
        const std::string& word = words[i].text;
        // Without a '/' the slash stands at the end of the word, so the length of the value below
        // comes out right either way. In "0.3:1.2/back" the colon is at 3 and the slash at 7,
        // which leaves the three characters "1.2".
        size_t colon = word.find(':'), slash = std::min(word.find('/'), word.size());
        if (colon == std::string::npos) art::complain(line, "a key is TIME:VALUE, not \"" + word + "\"");
        EffectFile::Key key;
        key.time = std::strtof(word.c_str(), nullptr);
        key.value.numbers = readNumbers(line, word.substr(colon + 1, slash - colon - 1), movement.numbers);
        // The first key has none before it, so no easing is looked up for it. In "0:0.5
        // 0.3:1.2/back 1:1" the key at 0 gets the 12 of "back", the key at 0.3 gets the 10 of
        // "sine" because 1:1 names no way, and the last key keeps its default.
        if (!track.keys.empty()) {
            auto easing = kEasings.find(slash < word.size() ? word.substr(slash + 1) : "sine");
            if (easing == kEasings.end())
                art::complain(line, "there is no way called " + word.substr(slash + 1));
            // The file tells with each key how the value leaves it.
            track.keys.back().easing = easing->second.first;
            track.keys.back().easingParameter = easing->second.second;
        }
        // seconds is shared by all tracks of the effect, those of nested parts included, so the
        // latest key anywhere can stretch it.
        seconds = std::max(seconds, key.time);
        track.keys.push_back(key);
    }
    return track;
}

// "sprite star.png at=0,20 size=0.5 color=#ffcc00 add", with movements and other parts below it.
EffectFile::Part readPart(const art::Line& line, const art::Names& names, float& seconds) {
    std::vector<art::Word> words = art::words(line, names);
    EffectFile::Part part;
    static const std::map<std::string, std::string> classes = {
        {"sprite", "Sprite"}, {"node", "Node"}, {"particles", "Particles"}, {"effect", "Effect"}};
    auto known = classes.find(words[0].text);
    // complain must not come back from here: the next line reads known->second, which an unknown
    // word does not have.
    if (known == classes.end()) art::complain(line, "there is no part called " + words[0].text);
    part.className = known->second;
    for (size_t i = 1; i < words.size(); ++i) {
        const std::string& word = words[i].text;
        size_t sign = word.find('=');
        std::string key = word.substr(0, sign),
                    value = sign == std::string::npos ? "" : word.substr(sign + 1);
        auto movement = kMovements.find(key);
        art::Color color;
        if (sign == std::string::npos && word == "add") {
            part.properties.push_back({"blend", EffectType::Blend, 0, {{4, 1}, {}}});
        } else if (sign == std::string::npos && part.className == "Sprite") {
            part.properties.push_back({"picture", EffectType::Texture, 0, {{}, {word}}});
        } else if (sign == std::string::npos) {
            part.properties.push_back({"file", EffectType::SubFile, 0, {{}, {word}}});
        } else if (movement != kMovements.end()) {
            part.properties.push_back({movement->second.property,
                                       movement->second.type,
                                       0,
                                       {readNumbers(line, value, movement->second.numbers), {}}});
            // As a plain value these two carry a third number, 0, behind the two from the text.
            // Keys in a track stay at two.
            if (key == "at" || key == "size")
                part.properties.back().value.numbers.push_back(0);  // points, factors
        } else if (key == "color" && art::color(value, {}, color)) {
            part.properties.push_back(
                {"color", EffectType::Color, 0, {{color.r * 255.0, color.g * 255.0, color.b * 255.0}, {}}});
        } else if (key == "class") {
            // Bare words after this one are judged by the new class: a sprite's picture has to be
            // named before a "class=" with another class, or it goes into "file" instead of
            // "picture".
            part.className = value;
        } else if (key == "member") {  // whoever loads the effect is told of this node
            part.memberTarget = 1;
            part.memberName = value;
        } else {
            art::complain(line, "\"" + word + "\" is not understood");
        }
    }
    for (const art::Line& child : line.children) {
        std::vector<art::Word> own = art::words(child, names);
        // The first word of a child decides: a movement's name makes a track of this part, and
        // anything else is read as a part by this same function, to any depth.
        if (kMovements.count(own[0].text))
            part.tracks.push_back(readTrack(child, own, seconds));
        else
            part.children.push_back(readPart(child, names, seconds));
    }
    return part;
}

void writeEffect(const std::string& file, const art::Line& line, const std::vector<art::Word>& words,
                 const art::Names& names) {
    EffectFile effect;
    effect.root.className = "Node";
    // The sequence lasts as long as the largest of 0.05, the number on the effect's line and the
    // latest key below it: with 0.5 on the line and a key at 1 it lasts 1.
    float seconds = 0.05f;
    // The only sequence made below has the number 0, so "loop" names it as its own successor; -1
    // stands for no successor.
    int next = -1;
    for (size_t i = 2; i < words.size(); ++i) {
        const std::string& word = words[i].text;
        if (word == "loop")
            next = 0;
        else if (word.compare(0, 6, "class=") == 0)
            effect.root.className = word.substr(6);
        else
            seconds = std::max(seconds, std::strtof(word.c_str(), nullptr));
    }
    for (const art::Line& child : line.children)
        effect.root.children.push_back(readPart(child, names, seconds));
    // This has to come after the parts are read, as reading them is what stretches seconds.
    effect.sequences = {{seconds, "play", 0, next, {}, {}}};
    effect.autoPlayId = 0;
    // There is a '/' to find in file, as main puts one between the folder and the name.
    engine::Files::makeFolder(file.substr(0, file.rfind('/')));
    if (!engine::Files::write(file, effect.write())) throw art::Fault(file + ": cannot be written");
    art::wrote(file);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 4) {
        std::fputs(
            "effectc FOLDER RECORD SOURCE...\n"
            "  writes the effects that the sources describe below the folder, and remembers them in RECORD\n",
            stderr);
        return 2;
    }
    try {
        for (int i = 3; i < count; ++i)
            for (const art::Line& line : lines::readFile(arguments[i])) {
                // effect FILE [SECONDS] [loop]; the name may stand for several:
                // glow-{gold=#ffcc40,blue=#4080ff}
                std::vector<art::Word> words = art::words(line, {});
                if (words[0].text != "effect" || words.size() < 2)
                    art::complain(line, "an effect has a name");
                // Each variant becomes a file of its own from the same lines. Its names reach the
                // parts below, but not the words of the effect's own line, which were split before
                // without names.
                for (const art::Variant& variant : art::variants(words[1].text))
                    writeEffect(std::string(arguments[1]) + "/" + variant.text, line, words, variant.names);
            }
        // Reached only when all sources went through: a Fault on the way skips the record, though
        // effects already written stay on the disk.
        art::keepRecord(arguments[2]);
    } catch (const art::Fault& fault) {
        std::fprintf(stderr, "%s\n", fault.what());
        return 1;
    }
    return 0;
}
