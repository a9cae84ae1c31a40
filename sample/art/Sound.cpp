#include "Sound.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Sheet.h"

namespace art {

namespace {

constexpr float kRate = 22050;
constexpr float kTurn = 2 * float(M_PI);

float option(const std::vector<Word>& all, const char* key, float otherwise) {
    std::string start = std::string(key) + "=";
    for (const Word& word : all)
        if (word.text.compare(0, start.size(), start) == 0)
            return std::strtof(word.text.c_str() + start.size(), nullptr);
    return otherwise;
}

float wave(const std::string& shape, float turns) {
    float t = turns - std::floor(turns);
    if (shape == "square") return t < 0.5f ? 0.6f : -0.6f;
    if (shape == "saw") return 1.4f * t - 0.7f;
    if (shape == "triangle") return 4 * std::abs(t - 0.5f) - 1;
    if (shape == "bell")  // overtones that do not quite fit
        return 0.6f * std::sin(kTurn * turns) + 0.3f * std::sin(kTurn * turns * 2.76f) +
               0.2f * std::sin(kTurn * turns * 5.4f);
    return std::sin(kTurn * turns);
}

// What the instruments of the tunes are like.
struct Instrument {
    const char* name;
    float attack, decay;  // seconds until it is loud, and until it has faded to a third; 0: sounds on
    float release;        // seconds after its end
    float overtones[6];
    float tremble;  // depth of a slow wobble
    float volume;
};
const Instrument kInstruments[] = {
    {"harp", 0.004f, 0.45f, 0.3f, {1, 0.5f, 0.25f, 0.12f, 0.06f, 0}, 0, 0.5f},
    {"box", 0.002f, 0.6f, 0.5f, {1, 0, 0.12f, 0.3f, 0, 0.1f}, 0, 0.42f},
    {"squeezebox", 0.05f, 0, 0.08f, {1, 0.7f, 0.5f, 0.35f, 0.2f, 0.12f}, 0.12f, 0.2f},
    {"flute", 0.06f, 0, 0.12f, {1, 0.25f, 0.08f, 0, 0, 0}, 0.08f, 0.34f},
    {"fiddle", 0.05f, 0, 0.06f, {1, 0.6f, 0.45f, 0.3f, 0.25f, 0.15f}, 0.1f, 0.2f},
    {"pad", 0.5f, 0, 0.7f, {1, 0.35f, 0.16f, 0.06f, 0, 0}, 0.05f, 0.16f},
    {"bass", 0.01f, 0.7f, 0.08f, {1, 0.45f, 0.15f, 0, 0, 0}, 0, 0.62f},
};

// "c4", "f#3"; false for what is no note.
bool pitch(const std::string& text, float& frequency) {
    static const std::string letters = "c d ef g a b";
    size_t step = text.empty() ? std::string::npos : letters.find(text[0]);
    if (step == std::string::npos || text[0] == ' ' || text.size() < 2) return false;
    int semitone = int(step);
    if (text[1] == '#') ++semitone;
    if (text[1] == 'b') --semitone;
    int octave = text.back() - '0';
    if (octave < 0 || octave > 8) return false;
    frequency = 440 * std::pow(2.0f, float(semitone - 9 + (octave - 4) * 12) / 12);
    return true;
}

// Tunes go round: what sounds on at the end is heard at the beginning.
void addNote(std::vector<float>& out, const Instrument& instrument, float frequency, float start,
             float length) {
    size_t first = size_t(start * kRate), count = size_t((length + instrument.release) * kRate);
    for (size_t i = 0; i < count; ++i) {
        float t = float(i) / kRate;
        float volume = std::min(1.0f, t / instrument.attack);
        if (instrument.decay > 0) volume *= std::exp(-t / instrument.decay);
        if (t > length) volume *= 1 - (t - length) / instrument.release;
        float turns =
            frequency * t + 0.006f * std::sin(kTurn * 5 * t) * (instrument.tremble > 0 ? 1.0f : 0.0f);
        float value = 0;
        for (int k = 0; k < 6; ++k)
            if (instrument.overtones[k] > 0 && frequency * float(k + 1) < kRate * 0.45f)
                value += instrument.overtones[k] * std::sin(kTurn * turns * float(k + 1));
        volume *= 1 - instrument.tremble * (0.5f + 0.5f * std::sin(kTurn * 4.6f * t));
        out[(first + i) % out.size()] += value * volume * instrument.volume * 0.5f;
    }
}

void addDrum(std::vector<float>& out, char kind, float start, unsigned& seed) {
    size_t first = size_t(start * kRate), count = size_t((kind == 'x' ? 0.05f : 0.24f) * kRate);
    float low = 0;
    for (size_t i = 0; i < count; ++i) {
        float t = float(i) / kRate, hiss = chance(seed) * 2 - 1, value = 0;
        low += 0.35f * (hiss - low);
        if (kind == 'o')
            value = 0.8f * std::sin(kTurn * (52 * t + 3.2f * (1 - std::exp(-t * 26)))) * std::exp(-t * 13);
        if (kind == 's') value = (0.4f * low + 0.2f * std::sin(kTurn * 190 * t)) * std::exp(-t * 20);
        if (kind == 'x') value = 0.16f * (hiss - low) * std::exp(-t * 90);
        out[(first + i) % out.size()] += value;
    }
}

// A room: late and softer repetitions, which go round as well.
void addRoom(std::vector<float>& samples, float amount) {
    std::vector<float> dry = samples;
    const std::pair<float, float> echoes[] = {
        {0.083f, 0.5f}, {0.127f, 0.42f}, {0.191f, 0.34f}, {0.277f, 0.24f}, {0.389f, 0.15f}};
    for (const auto& [delay, volume] : echoes) {
        size_t by = size_t(delay * kRate);
        for (size_t i = 0; i < dry.size(); ++i)
            samples[(i + by) % samples.size()] += dry[i] * volume * amount;
    }
}

void level(std::vector<float>& samples, float loudest) {
    float most = 0.001f;
    for (float value : samples)
        most = std::max(most, std::abs(value));
    for (float& value : samples)
        value *= loudest / most;
}

}  // namespace

std::vector<float> makeSound(const Line& line) {
    // sound FILE [volume=0.8], below it: SHAPE FROM>TO at=SECONDS for=SECONDS volume=0.5
    std::vector<float> result;
    unsigned seed = 11;
    for (const Line& child : line.children) {
        std::vector<Word> all = words(child, {});
        const std::string& shape = all[0].text;
        static const std::set<std::string> shapes = {"sine", "square", "saw", "triangle", "bell", "noise"};
        if (!shapes.count(shape) || all.size() < 2) complain(child, "a sound is made of waves and noise");
        float from = std::strtof(all[1].text.c_str(), nullptr), to = from;
        size_t arrow = all[1].text.find('>');
        if (arrow != std::string::npos) to = std::strtof(all[1].text.c_str() + arrow + 1, nullptr);
        float start = option(all, "at", 0), length = option(all, "for", 0.2f),
              volume = option(all, "volume", 0.5f);
        float attack = option(all, "attack", 0.004f), wobble = option(all, "wobble", 0);
        size_t first = size_t(start * kRate), count = size_t(length * kRate);
        if (result.size() < first + count) result.resize(first + count);
        float turns = 0, low = 0;
        for (size_t i = 0; i < count; ++i) {
            float t = float(i) / float(count), seconds = float(i) / kRate;
            float frequency =
                from * std::pow(to / from, t) * (1 + 0.04f * wobble * std::sin(kTurn * 7 * seconds));
            turns += frequency / kRate;
            float value;
            if (shape == "noise") {  // the number says how bright it is
                low += std::min(1.0f, kTurn * frequency / kRate) * (chance(seed) * 2 - 1 - low);
                value = low * 1.6f;
            } else {
                value = wave(shape, turns);
            }
            float fade = (1 - t) * (1 - t);
            result[first + i] += value * volume * fade * std::min(1.0f, seconds / attack);
        }
    }
    if (result.empty()) complain(line, "an empty sound");
    level(result, option(words(line, {}), "volume", 0.7f));
    return result;
}

std::vector<float> makeTune(const Line& line) {
    // tune FILE tempo=100, below it: INSTRUMENT c4:1 [c4 e4 g4]:2 -:1 ... in beats; drums o-x-s-x- in half
    // beats
    std::vector<Word> head = words(line, {});
    float beat = 60 / option(head, "tempo", 100), longest = 0;
    struct Note {
        const Instrument* instrument;
        char drum;
        float frequency, start, length;
    };
    std::vector<Note> notes;
    std::map<std::string, float> ends;  // lines of the same instrument follow each other
    for (const Line& child : line.children) {
        std::vector<Word> all = words(child, {});
        std::string name = all[0].text, voice = name.substr(0, name.find('.'));
        const Instrument* instrument = nullptr;
        for (const Instrument& known : kInstruments)
            if (voice == known.name) instrument = &known;
        if (!instrument && voice != "drums") complain(child, "there is no instrument " + voice);
        float& time = ends[name];
        std::vector<float> chord;
        bool inChord = false;
        int times = int(option(all, "times", 1));
        for (int round = 0; round < times; ++round)
            for (size_t i = 1; i < all.size(); ++i) {
                std::string text = all[i].text;
                if (text == "|" || text.find('=') != std::string::npos) continue;
                if (voice == "drums") {
                    for (char stroke : text) {
                        if (stroke != '-') notes.push_back({nullptr, stroke, 0, time, 0});
                        time += beat / 2;
                    }
                    continue;
                }
                // The notes of a chord stand in brackets; its length follows the last one.
                if (text[0] == '[') {
                    inChord = true;
                    text.erase(0, 1);
                }
                size_t colon = std::min(text.find(':'), text.size());
                float length = colon < text.size() ? std::strtof(text.c_str() + colon + 1, nullptr) : 1;
                std::string note = text.substr(0, colon);
                if (!note.empty() && note.back() == ']') {
                    inChord = false;
                    note.pop_back();
                }
                float frequency = 0;
                if (note != "-" && !pitch(note, frequency)) complain(child, "\"" + note + "\" is no note");
                if (frequency > 0) chord.push_back(frequency);
                if (inChord) continue;
                for (float tone : chord)
                    notes.push_back({instrument, 0, tone, time, length * beat * 0.96f});
                chord.clear();
                time += length * beat;
            }
        longest = std::max(longest, time);
    }
    for (const auto& [name, end] : ends)
        if (std::abs(end - longest) > 0.01f)
            complain(line, name + " has " + std::to_string(int(std::lround(end / beat))) + " beats, others " +
                               std::to_string(int(std::lround(longest / beat))));
    std::vector<float> result(size_t(longest * kRate));
    if (result.empty()) complain(line, "an empty tune");
    unsigned seed = 5;
    for (const Note& note : notes) {
        if (note.instrument)
            addNote(result, *note.instrument, note.frequency, note.start, note.length);
        else
            addDrum(result, note.drum, note.start, seed);
    }
    addRoom(result, option(head, "room", 0.5f));
    level(result, option(head, "volume", 0.6f));
    return result;
}

void saveWave(const std::vector<float>& samples, const std::string& file) {
    std::string data;
    auto number = [&](unsigned value, int bytes) {
        for (int i = 0; i < bytes; ++i)
            data += char(value >> (8 * i) & 255);
    };
    unsigned size = unsigned(samples.size()) * 2, rate = unsigned(kRate);
    data = "RIFF";
    number(36 + size, 4);
    data += "WAVEfmt ";
    number(16, 4);
    number(1, 2);  // plain numbers
    number(1, 2);  // one channel
    number(rate, 4);
    number(rate * 2, 4);
    number(2, 2);
    number(16, 2);
    data += "data";
    number(size, 4);
    for (float value : samples)
        number(unsigned(int(std::clamp(value, -1.0f, 1.0f) * 32767)) & 0xffff, 2);
    writeText(file, data);
}

}  // namespace art
