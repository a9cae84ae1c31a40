/*
 * Turns a written tune into samples that can be played in a circle. makeTune() reads the parts,
 * and each Part turns its voices into notes timed in beats. The parts are laid one after the other
 * in playing order, then addNote() and addDrum() mix each note into the result; what sounds past
 * the end is added at the beginning. The room follows, and the volume comes last because it
 * measures the finished mix.
 */
#include "Tune.h"

#include <algorithm>
#include <cmath>

#include "Raster.h"

namespace art {

namespace {

constexpr float kRate = kSoundRate;
constexpr float kTurn = 2 * float(M_PI);

// The first of the overtones is the note itself. Attack must be above 0, since addNote() divides
// by it.
struct Instrument {
    const char* name;
    float attack, decay;  // seconds until it is loud, and until it has faded to a third; 0: sounds on
    float release;        // seconds after its end
    float overtones[6];
    float tremble;  // depth of a slow wobble
    float volume;
};
const Instrument kInstruments[] = {
    {"harp", 0.004f, 0.45f, 0.3f, {1, 0.5f, 0.25f, 0.12f, 0.06f, 0}, 0, 0.34f},
    {"lute", 0.003f, 0.24f, 0.12f, {1, 0.75f, 0.5f, 0.35f, 0.2f, 0.1f}, 0, 0.2f},
    {"box", 0.002f, 0.6f, 0.5f, {1, 0, 0.12f, 0.3f, 0, 0.1f}, 0, 0.62f},
    {"squeezebox", 0.05f, 0, 0.08f, {1, 0.7f, 0.5f, 0.35f, 0.2f, 0.12f}, 0.12f, 0.3f},
    {"flute", 0.06f, 0, 0.12f, {1, 0.25f, 0.08f, 0, 0, 0}, 0.08f, 0.46f},
    {"fiddle", 0.05f, 0, 0.06f, {1, 0.6f, 0.45f, 0.3f, 0.25f, 0.15f}, 0.1f, 0.38f},
    {"horn", 0.07f, 0, 0.14f, {1, 0.85f, 0.5f, 0.22f, 0.1f, 0.04f}, 0.04f, 0.32f},
    {"pad", 0.5f, 0, 0.7f, {1, 0.35f, 0.16f, 0.06f, 0, 0}, 0.05f, 0.15f},
    {"bass", 0.01f, 0.7f, 0.08f, {1, 0.45f, 0.15f, 0, 0, 0}, 0, 0.44f},
};

// The instrument points into kInstruments, so notes can be copied freely. Drums leave frequency
// and length at 0, because addDrum() knows its own lengths.
struct Note {
    const Instrument* instrument;  // null: a drum
    char drum;
    float frequency;
    float start, length;  // in beats
    float volume;
};

struct Chord {
    int root = 0;  // semitones above c
    // A seventh of 12 means that the chord has none: tone 7 then plays the root an octave higher.
    int third = 4, fifth = 7, seventh = 12;
    float start = 0;  // in beats
};

// "c", "f#", "bb": semitones above c, and how many letters that took. -1 for what is no note.
int semitone(const std::string& text, size_t& letters) {
    // The place in this text is the number of semitones: c is 0, e 4, f 5, b 11. Blanks are the
    // raised notes, which is why a blank is refused before the search.
    static const std::string steps = "c d ef g a b";
    size_t step = text.empty() || text[0] == ' ' ? std::string::npos : steps.find(text[0]);
    if (step == std::string::npos) return -1;
    letters = 1;
    if (text.size() == 1 || (text[1] != '#' && text[1] != 'b')) return int(step);
    letters = 2;
    // Going down one is written as 11 up within the octave, which avoids negative numbers: "bb" is
    // (11 + 11) % 12 = 10.
    return (int(step) + (text[1] == '#' ? 1 : 11)) % 12;
}

float frequencyOf(int semitones) {  // above c0
    // Number 57 is a4 with 440 Hz, as 4 * 12 + 9; twelve more double the frequency.
    return 440 * std::pow(2.0f, float(semitones - 57) / 12);
}

// "c4", "f#3"; 0 for what is no note.
float pitch(const std::string& text) {
    size_t letters = 0;
    const int step = semitone(text, letters);
    // Exactly one digit from 0 to 8 must follow the name. "f#3" is 6 + 36 = 42, about 185 Hz.
    if (step < 0 || text.size() != letters + 1 || text[letters] < '0' || text[letters] > '8') return 0;
    return frequencyOf(step + 12 * (text[letters] - '0'));
}

// "d", "f#m", "a7", "bo" (diminished), with ":2" for another length than a bar.
std::vector<Chord> readChords(const Line& line, float bar, float& end) {
    std::vector<Chord> result;
    const std::vector<Word> all = words(line, {});
    for (size_t i = 1; i < all.size(); ++i) {
        const std::string& text = all[i].text;
        if (text == "|") continue;
        // Without a colon this is the length of the text, so the cuts below work in both cases.
        const size_t colon = std::min(text.find(':'), text.size());
        size_t letters = 0;
        Chord chord;
        chord.root = semitone(text.substr(0, colon), letters);
        chord.start = end;
        const std::string kind = text.substr(letters, colon - letters);
        if (kind == "m" || kind == "o" || kind == "m7") chord.third = 3;
        if (kind == "o") chord.fifth = 6;
        if (kind == "7" || kind == "m7") chord.seventh = 10;
        static const char* const kinds[] = {"", "m", "o", "7", "m7"};
        // A wrong root shows only here: semitone() then leaves `letters` at 0, and the whole text
        // has become the kind.
        if (chord.root < 0 || std::find(std::begin(kinds), std::end(kinds), kind) == std::end(kinds))
            complain(line, "\"" + text + "\" is no chord");
        // "a7:2" lasts two beats, "a7" a bar.
        end += colon < text.size() ? std::strtof(text.c_str() + colon + 1, nullptr) : bar;
        result.push_back(chord);
    }
    return result;
}

// The frequency of a chord's tone: 1, 3, 5, 7 or, an octave higher, 8, 10 and 12. Tones that are played
// together lie closely around the same place, whatever the chord; in a run they rise from the root.
float chordTone(const Chord& chord, int tone, bool isTogether, bool isBass) {
    int above = 0;
    switch (tone) {
        case 3:
            above = chord.third;
            break;
        case 5:
            above = chord.fifth;
            break;
        case 7:
            above = chord.seventh;
            break;
        case 8:
            above = 12;
            break;
        case 10:
            above = 12 + chord.third;
            break;
        case 12:
            above = 12 + chord.fifth;
            break;
        // Tone 1 and numbers not listed play the root.
        default:
            break;
    }
    constexpr int kBassFrom = 24, kRunsFrom = 31, kChordsFrom = 41;  // c2, g2, f3
    // The lowest tone of the same name that is not below `lowest`. The second % is needed because
    // the first can be negative: c above 41 is -41 % 12 = -5, then 7, then 48, which is c4.
    const auto from = [](int step, int lowest) { return lowest + ((step - lowest) % 12 + 12) % 12; };
    // Each tone is moved by itself into the octave from f3, so together 1 and 8 sound the same. In
    // a run only the root is moved, and the others keep their distance above it.
    if (isTogether) return frequencyOf(from(chord.root + above, kChordsFrom));
    return frequencyOf(from(chord.root, isBass ? kBassFrom : kRunsFrom) + above);
}

// A stretch of a tune: all its voices begin and end together.
class Part {
public:
    Part(const std::vector<Line>& lines, float bar) : m_bar(bar) {
        // The chords come first, wherever their line stands, because reading the voices needs them
        // and their length.
        for (const Line& line : lines)
            if (words(line, {})[0].text == "chords") m_chords = readChords(line, bar, m_length);
        const bool hasChords = m_length > 0;
        // The key is the full first word. "lute.1" and "lute.2" therefore both begin at 0 and
        // sound together, on the same instrument.
        std::map<std::string, float> ends;  // lines of the same voice follow each other
        for (const Line& line : lines) {
            const std::string name = words(line, {})[0].text;
            if (name == "chords") continue;
            readVoice(line, ends[name]);
            // Without chords the longest voice sets the length.
            if (!hasChords) m_length = std::max(m_length, ends[name]);
        }
        for (const auto& [name, end] : ends)
            if (std::abs(end - m_length) > 0.01f)
                complain(lines[0], name + " has " + std::to_string(int(std::lround(end))) +
                                       " beats, others " + std::to_string(int(std::lround(m_length))));
    }

    float length() const { return m_length; }  // in beats
    const std::vector<Note>& notes() const { return m_notes; }

private:
    // From this time on, which moves to the line's end.
    void readVoice(const Line& line, float& time) {
        const std::vector<Word> all = words(line, {});
        const std::string voice = all[0].text.substr(0, all[0].text.find('.'));
        const Instrument* instrument = nullptr;
        for (const Instrument& known : kInstruments)
            if (voice == known.name) instrument = &known;
        if (!instrument && voice != "drums") complain(line, "there is no instrument " + voice);
        const float volume = option(all, "volume", 1);
        const int times = int(option(all, "times", 0));
        // What follows the chords goes on to the end of the part, unless it says how often.
        const bool goesOn = times == 0 && !m_chords.empty() && (!instrument || hasChordTones(all));
        // A last round is not cut off. If it goes beyond the chords, the constructor complains
        // about the length.
        for (int round = 0; round < std::max(times, 1) || (goesOn && time < m_length - 0.01f); ++round) {
            const float before = time;
            if (instrument)
                readNotes(line, all, *instrument, volume, time);
            else
                readStrokes(all, volume, time);
            // A round that takes no time would repeat without end.
            if (time <= before) complain(line, "an empty line");
        }
    }

    static bool hasChordTones(const std::vector<Word>& all) {
        return std::any_of(all.begin() + 1, all.end(), [](const Word& word) {
            // The comparison serves as an index: 1 behind an opening bracket, otherwise 0.
            return std::isdigit(static_cast<unsigned char>(word.text[word.text[0] == '[']));
        });
    }

    static bool isOption(const Word& word) {
        return word.text == "|" || word.text.find('=') != std::string::npos;
    }

    // Each character takes half a beat and "-" is a pause, so "o-x-" fills two beats.
    void readStrokes(const std::vector<Word>& all, float volume, float& time) {
        for (size_t i = 1; i < all.size(); ++i) {
            if (isOption(all[i])) continue;
            for (char stroke : all[i].text) {
                if (stroke != '-') m_notes.push_back({nullptr, stroke, 0, time, 0, volume * accent(time)});
                time += 0.5f;
            }
        }
    }

    void readNotes(const Line& line, const std::vector<Word>& all, const Instrument& instrument, float volume,
                   float& time) {
        // A factor for the frequency: octave=-1 halves it, 0 leaves it.
        const float octave = std::pow(2.0f, option(all, "octave", 0));
        std::vector<float> together;
        bool isInside = false;  // the notes of a chord stand in brackets; its length follows the last one
        for (size_t i = 1; i < all.size(); ++i) {
            std::string text = all[i].text;
            if (isOption(all[i])) continue;
            if (text[0] == '[') {
                isInside = true;
                text.erase(0, 1);
            }
            // Remembered before a closing bracket ends the group, so that its last note still
            // counts as one played together.
            const bool isTogether = isInside;
            const size_t colon = std::min(text.find(':'), text.size());
            const float length = colon < text.size() ? std::strtof(text.c_str() + colon + 1, nullptr) : 1;
            std::string note = text.substr(0, colon);
            // In "[1 3 5]:2" the last word is "5]:2": the length 2 is already cut off, and
            // removing the bracket leaves tone 5.
            if (!note.empty() && note.back() == ']') {
                isInside = false;
                note.pop_back();
            }
            // Names like "c4" read as 0 and go to pitch(). So do numbers without chords, which
            // pitch() refuses.
            const int tone = std::atoi(note.c_str());
            const bool isBass = std::string(instrument.name) == "bass";
            const float frequency = tone > 0 && !m_chords.empty()
                                        ? chordTone(chordAt(time), tone, isTogether, isBass)
                                        : pitch(note);
            if (note != "-" && frequency <= 0) complain(line, "\"" + note + "\" is no note");
            if (note != "-") together.push_back(frequency * octave);
            // Inside the brackets time stands still; lengths given there have no effect.
            if (isInside) continue;
            for (float each : together)
                m_notes.push_back({&instrument, 0, each, time, length * 0.96f, volume * accent(time)});
            together.clear();
            time += length;
        }
    }

    // Needs at least one chord, in order of their starts. Past the last start the last chord goes
    // on; the tolerance catches beats that rounding has put just before a change.
    const Chord& chordAt(float time) const {
        size_t i = m_chords.size() - 1;
        while (i > 0 && m_chords[i].start > time + 0.01f)
            --i;
        return m_chords[i];
    }

    // Who plays leans on the first beat, and lightly passes over what lies between beats.
    float accent(float time) const {
        // Adding 0.01 lets 3.999 count as beat 4. In a bar of 4, beat 4 gives 1, beat 5 gives 0.88
        // and 5.5 gives 0.76.
        if (std::fmod(time + 0.01f, m_bar) < 0.02f) return 1;
        return std::fmod(time + 0.01f, 1.0f) < 0.02f ? 0.88f : 0.76f;
    }

    float m_bar;
    float m_length = 0;
    std::vector<Chord> m_chords;
    std::vector<Note> m_notes;
};

void addNote(std::vector<float>& out, const Note& note, size_t first, float length) {
    const Instrument& instrument = *note.instrument;
    // The release sounds on after the note's length, so notes overlap the ones that follow.
    const size_t count = size_t((length + instrument.release) * kRate);
    int heard = 0;  // overtones that this rate can hold
    // Stops at 0.45 of the rate, about 9922 Hz: beyond half the rate an overtone would come back
    // as a wrong, lower tone. Silent ones in between are kept, because the calculation below has
    // to pass through them.
    for (int k = 0; k < 6; ++k)
        if (instrument.overtones[k] > 0 && note.frequency * float(k + 1) < kRate * 0.45f) heard = k + 1;
    const bool wobbles = instrument.tremble > 0;
    const float loudness = note.volume * instrument.volume * 0.5f;
    for (size_t i = 0; i < count; ++i) {
        const float t = float(i) / kRate;
        float volume = std::min(1.0f, t / instrument.attack) * loudness;
        if (instrument.decay > 0) volume *= std::exp(-t / instrument.decay);
        // Falls in a straight line from the volume at the note's end to nothing.
        if (t > length) volume *= 1 - (t - length) / instrument.release;
        float turns = note.frequency * t;
        if (wobbles) {
            // Shifts the wave by a small part of a turn, five times a second, which bends the
            // pitch slightly up and down.
            turns += 0.006f * std::sin(kTurn * 5 * t);
            volume *= 1 - instrument.tremble * (0.5f + 0.5f * std::sin(kTurn * 4.6f * t));
        }
        // Each overtone's sine follows from the two before it.
        const float angle = kTurn * (turns - std::floor(turns)), twice = 2 * std::cos(angle);
        float value = 0, before = 0, sine = std::sin(angle);
        for (int k = 0; k < heard; ++k) {
            value += instrument.overtones[k] * sine;
            const float next = twice * sine - before;
            before = sine;
            sine = next;
        }
        // Wraps round the end, so a last note fades out over the beginning and the tune can repeat
        // without a gap.
        out[(first + i) % out.size()] += value * volume;
    }
}

void addDrum(std::vector<float>& out, const Note& note, size_t first, unsigned& seed) {
    const size_t count = size_t((note.drum == 'x' ? 0.05f : 0.24f) * kRate);
    float low = 0;
    for (size_t i = 0; i < count; ++i) {
        float t = float(i) / kRate, hiss = chance(seed) * 2 - 1, value = 0;
        // Follows the noise slowly and keeps its dull part; "x" subtracts this and is left with
        // the bright one.
        low += 0.35f * (hiss - low);
        if (note.drum == 'o')
            value = 0.8f * std::sin(kTurn * (52 * t + 3.2f * (1 - std::exp(-t * 26)))) * std::exp(-t * 13);
        if (note.drum == 's') value = (0.4f * low + 0.2f * std::sin(kTurn * 190 * t)) * std::exp(-t * 20);
        if (note.drum == 'x') value = 0.16f * (hiss - low) * std::exp(-t * 90);
        out[(first + i) % out.size()] += value * note.volume;
    }
}

// A room: late and softer repetitions, which go round as well.
void addRoom(std::vector<float>& samples, float amount) {
    // The echoes are taken from a copy. Read from the mix itself, they would repeat one another.
    std::vector<float> dry = samples;
    const std::pair<float, float> echoes[] = {
        {0.083f, 0.5f}, {0.127f, 0.42f}, {0.191f, 0.34f}, {0.277f, 0.24f}, {0.389f, 0.15f}};
    for (const auto& [delay, volume] : echoes) {
        size_t by = size_t(delay * kRate);
        for (size_t i = 0; i < dry.size(); ++i)
            samples[(i + by) % samples.size()] += dry[i] * volume * amount;
    }
}

// Tunes of the same volume sound equally loud, however hard their drums are struck.
void level(std::vector<float>& samples, float volume) {
    float most = 0;
    // Double, because a float would lose small squares in a sum of so many.
    double power = 0;
    for (float value : samples) {
        most = std::max(most, std::abs(value));
        power += double(value) * value;
    }
    constexpr float kLoudest = 0.95f, kUsual = 0.17f;
    const float usual = float(std::sqrt(power / double(samples.size())));
    const float scale =
        std::min(volume * kUsual / std::max(usual, 0.0001f), kLoudest / std::max(most, 0.0001f));
    for (float& value : samples)
        value *= scale;
}

}  // namespace

std::vector<float> makeTune(const Line& line) {
    const std::vector<Word> head = words(line, {});
    // Seconds for a beat: tempo 100 gives 0.6.
    const float beat = 60 / option(head, "tempo", 100), bar = option(head, "bar", 4);
    std::map<std::string, Part> parts;
    std::vector<std::string> order;
    std::vector<Line> own;  // a short tune needs no parts
    for (const Line& child : line.children) {
        const std::vector<Word> all = words(child, {});
        if (all[0].text == "play") {
            for (size_t i = 1; i < all.size(); ++i)
                order.push_back(all[i].text);
        } else if (all[0].text == "part") {
            if (all.size() != 2 || child.children.empty()) complain(child, "a part has a name and voices");
            // emplace() leaves the first part of that name in place and reports the second as not
            // inserted.
            if (!parts.emplace(all[1].text, Part(child.children, bar)).second)
                complain(child, all[1].text + " is there twice");
        } else {
            own.push_back(child);
        }
    }
    // Voices outside any part form one without a name, which is played once before all that "play"
    // lists.
    if (!own.empty()) parts.emplace("", Part(own, bar));
    if (!own.empty()) order.insert(order.begin(), "");

    std::vector<Note> notes;
    float length = 0;
    for (const std::string& name : order) {
        const auto part = parts.find(name);
        if (part == parts.end()) complain(line, "there is no part " + name);
        // A copy, since a part can be played several times and its own notes must keep their
        // times.
        for (Note note : part->second.notes()) {
            note.start += length;
            notes.push_back(note);
        }
        length += part->second.length();
    }
    // Holds exactly the written beats; there is no extra room for fading, because late sounds go
    // round to the beginning.
    std::vector<float> result(size_t(length * beat * kRate));
    if (result.empty()) complain(line, "an empty tune");
    // Fixed, so that the same tune gives the same samples each time.
    unsigned seed = 5;
    for (Note& note : notes) {
        // Nobody strikes twice at exactly the same moment, or equally hard.
        constexpr float kLatest = 0.007f;
        // Up to 7 milliseconds late, never early, so the first note cannot start before the
        // beginning.
        const size_t first = size_t((note.start * beat + kLatest * chance(seed)) * kRate);
        note.volume *= 0.92f + 0.08f * chance(seed);
        if (note.instrument)
            addNote(result, note, first, note.length * beat);
        else
            addDrum(result, note, first, seed);
    }
    // Before the volume, since the echoes raise both peaks and power.
    addRoom(result, option(head, "room", 0.5f));
    level(result, option(head, "volume", 0.5f));
    return result;
}

}  // namespace art
