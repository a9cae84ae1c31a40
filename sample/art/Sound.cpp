/*
 * Builds short noises from described waves and writes samples as WAV files. makeSound() adds up
 * one wave or noise for each child line, at its own time and with its own fade, and finally scales
 * the mix. option() finds KEY=NUMBER among a line's words and serves tunes as well. saveWave()
 * hands its bytes to writeText(), so sound files enter the record of written files too.
 */
#include "Sound.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Sheet.h"

namespace art {

namespace {

constexpr float kRate = kSoundRate;
constexpr float kTurn = 2 * float(M_PI);

// `turns` counts whole periods and may grow without end. Unknown names sound as a sine.
float wave(const std::string& shape, float turns) {
    float t = turns - std::floor(turns);
    if (shape == "square") return t < 0.5f ? 0.6f : -0.6f;
    if (shape == "saw") return 1.4f * t - 0.7f;
    if (shape == "triangle") return 4 * std::abs(t - 0.5f) - 1;
    // Takes `turns` and not its fraction: 2.76 and 5.4 are no whole multiples, so starting again
    // at each period would make the wave jump.
    if (shape == "bell")  // overtones that do not quite fit
        return 0.6f * std::sin(kTurn * turns) + 0.3f * std::sin(kTurn * turns * 2.76f) +
               0.2f * std::sin(kTurn * turns * 5.4f);
    return std::sin(kTurn * turns);
}

void level(std::vector<float>& samples, float loudest) {
    // Not zero, so that silence can be divided by it.
    float most = 0.001f;
    for (float value : samples)
        most = std::max(most, std::abs(value));
    for (float& value : samples)
        value *= loudest / most;
}

}  // namespace

float option(const std::vector<Word>& all, const char* key, float otherwise) {
    // With the "=" in it, "at" does not match "attack=0.1". The first match wins, and text that is
    // no number reads as 0.
    std::string start = std::string(key) + "=";
    for (const Word& word : all)
        if (word.text.compare(0, start.size(), start) == 0)
            return std::strtof(word.text.c_str() + start.size(), nullptr);
    return otherwise;
}

std::vector<float> makeSound(const Line& line) {
    // sound FILE [volume=0.8], below it: SHAPE FROM>TO at=SECONDS for=SECONDS volume=0.5
    std::vector<float> result;
    // A fixed beginning, so that the same description gives the same noise.
    unsigned seed = 11;
    for (const Line& child : line.children) {
        std::vector<Word> all = words(child, {});
        const std::string& shape = all[0].text;
        static const std::set<std::string> shapes = {"sine", "square", "saw", "triangle", "bell", "noise"};
        if (!shapes.count(shape) || all.size() < 2) complain(child, "a sound is made of waves and noise");
        // Reading stops at the ">", so "880>440" gives 880 here and 440 below; without an arrow
        // the pitch stays.
        float from = std::strtof(all[1].text.c_str(), nullptr), to = from;
        size_t arrow = all[1].text.find('>');
        if (arrow != std::string::npos) to = std::strtof(all[1].text.c_str() + arrow + 1, nullptr);
        float start = option(all, "at", 0), length = option(all, "for", 0.2f),
              volume = option(all, "volume", 0.5f);
        float attack = option(all, "attack", 0.004f), wobble = option(all, "wobble", 0);
        size_t first = size_t(start * kRate), count = size_t(length * kRate);
        // Lines may overlap or leave gaps: the sound reaches to the latest end, and samples are
        // added up.
        if (result.size() < first + count) result.resize(first + count);
        float turns = 0, low = 0;
        for (size_t i = 0; i < count; ++i) {
            float t = float(i) / float(count), seconds = float(i) / kRate;
            // Slides by equal ratios in equal times: 880>220 is at 440 halfway.
            float frequency =
                from * std::pow(to / from, t) * (1 + 0.04f * wobble * std::sin(kTurn * 7 * seconds));
            // Summed step by step, since frequency times time would make the wave jump while the
            // pitch slides.
            turns += frequency / kRate;
            float value;
            if (shape == "noise") {  // the number says how bright it is
                // A low-pass whose limit is the pitch. From about 3509, a 2π-th of the rate, the
                // factor is 1 and the noise passes unchanged.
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
    // The loudest sample ends at this volume, so the volumes of the child lines only matter
    // relative to each other.
    level(result, option(words(line, {}), "volume", 0.7f));
    return result;
}

void saveWave(const std::vector<float>& samples, const std::string& file) {
    std::string data;
    // Lowest byte first, as WAV wants it.
    auto number = [&](unsigned value, int bytes) {
        for (int i = 0; i < bytes; ++i)
            data += char(value >> (8 * i) & 255);
    };
    unsigned size = unsigned(samples.size()) * 2, rate = unsigned(kRate);
    data = "RIFF";
    // What follows the first 8 bytes: the other 36 of the header and the samples. One second has
    // 44100 bytes of samples and gives 44136.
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
