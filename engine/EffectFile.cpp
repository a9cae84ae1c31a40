/*
 * Reads and writes binary effect files: sequences with timed callbacks and sounds, and a tree of
 * parts with keyframe tracks and properties. load() finds a file and caches it, parse() takes its
 * bytes apart with Reader, and write() builds them again with Writer. Both directions must keep
 * the same order of fields and share kValueForms, so a change on one side needs its twin on the
 * other. Texts stand in one table before the rest and are named by index. A failure in Reader ends
 * all loops, and what was read until then stays in the EffectFile.
 */
#include "engine/EffectFile.h"

#include "engine/FileCache.h"
#include "engine/Log.h"

namespace engine {

namespace {

// parse() refuses any other number, and write() puts this one into the file.
constexpr int kVersion = 5;
// Bounds the recursion of readPart(), so that a damaged file cannot use up the stack.
constexpr int kDeepest = 64;
// Texts are stored once and named by a byte or two: a small file could ask for any amount of memory.
constexpr size_t kMostText = 64 << 20;

// What a value consists of: f number, u unsigned and i signed integer, b yes or no, 8 a byte, s text.
const char* const kValueForms[] = {"ffu", "ffu", "ff", "ff",  "ffu",      "f",   "i",  "f", "ff", "b",
                                   "ss",  "s",   "8",  "888", "ffffffff", "bb",  "uu", "s", "s",  "s",
                                   "i",   "su",  "ss", "s",   "s",        "suu", "fu", "ff"};
// The number of an EffectType is its index in the table. Types from a file are compared with this
// before they are cast or used as an index.
constexpr size_t kTypes = std::size(kValueForms);

// What a keyframe stores, which can differ from what a property of the same type stores. With an
// empty form a key has a time and an easing but no value, and no bytes are read or written for
// one.
const char* keyForm(EffectType type) {
    switch (type) {
        case EffectType::Position:
        case EffectType::Scale:
        case EffectType::FloatPair:
            return "ff";
        case EffectType::Degrees:
        case EffectType::Check:
        case EffectType::SpriteFrame:
        case EffectType::Byte:
        case EffectType::Color:
            return kValueForms[int(type)];
        default:
            return "";
    }
}

// Reader and Writer both ask this. If they disagreed, the parameter would be read as the start of
// the key's value and everything after it would shift.
bool easingHasParameter(int easing) {
    return easing >= 2 && easing <= 7;
}

// Reads the parts of the file. After the first failure everything answers zero and `bad` names the cause.
class Reader {
public:
    // Keeps a reference, so the bytes must outlive the Reader.
    Reader(const std::string& bytes) : m_bytes(bytes) {}

    const char* bad = nullptr;

    // Keeps the first cause, as later failures only follow from it. Jumping to the end makes each
    // further byte() fail as well and count() answer 0.
    void fail(const char* cause) {
        if (!bad) bad = cause;
        m_at = m_bytes.size();
    }
    size_t left() const { return m_bytes.size() - m_at; }

    uint8_t byte() {
        if (m_at >= m_bytes.size()) {
            fail("it ends too early");
            return 0;
        }
        return uint8_t(m_bytes[m_at++]);
    }

    // An integer from 1 on: as many 0 bits as the number has bits behind its first one, then the number. Bits
    // are taken from the lowest of each byte on; the rest of the last byte is not used.
    uint32_t code() {
        // The number 5 is 101 in binary, so the bits are 0, 0, 1, 0, 1 and fill one byte with the
        // value 20.
        int zeros = 0;
        while (!bit()) {
            // Past the end byte() answers 0, so without this test the zeros would go on until the
            // limit. Answering 1 makes natural() and integer() give 0.
            if (bad) return 1;
            if (++zeros > 31) {
                fail("a number is too large");
                return 1;
            }
        }
        // The 1 that ended the loop is the first bit of the number; only the bits behind it are
        // still to come.
        uint32_t value = 1;
        for (int i = 0; i < zeros; ++i)
            value = value << 1 | uint32_t(bit());
        // Marks the current byte as used up, so that whatever comes next starts on a new byte.
        m_bit = 8;
        return bad ? 1 : value;
    }
    // A code cannot express 0, hence the shift by one.
    uint32_t natural() { return code() - 1; }
    // Odd codes are zero and above, even ones negative: 1, 2, 3, 4, 5 stand for 0, -1, 1, -2, 2.
    int integer() {
        uint32_t value = code();
        return value & 1 ? int(value / 2) : -int(value / 2);
    }
    // An id, or a code: larger ones than an int holds are damage.
    int small() {
        uint32_t value = natural();
        if (value > 0x7fffffff) fail("a number is too large");
        return bad ? 0 : int(value);
    }
    // How many things follow, each of which takes at least `size` bytes.
    int count(size_t size) {
        uint32_t value = natural();
        if (value > left() / size) fail("it names more than it holds");
        return bad ? 0 : int(value);
    }

    // The first byte tells the form: 0 to 3 are frequent values, 4 is followed by an integer, and
    // anything else by the four bytes of a float, lowest first.
    float number() {
        switch (byte()) {
            case 0:
                return 0;
            case 1:
                return 1;
            case 2:
                return -1;
            case 3:
                return 0.5f;
            case 4:
                return float(integer());
        }
        uint32_t raw = 0;
        for (int shift = 0; shift < 32; shift += 8)
            raw |= uint32_t(byte()) << shift;
        float value;
        std::memcpy(&value, &raw, sizeof value);
        // Infinity and not a number count as damage, so whoever uses the effect gets finite values
        // only.
        if (std::isfinite(value)) return value;
        fail("a number is none");
        return 0;
    }

    // Has to run before the first text(), which looks its index up here. Each length takes two
    // bytes, the high one first.
    void readTexts() {
        int number = count(2);
        for (int i = 0; i < number && !bad; ++i) {
            size_t length = size_t(byte()) << 8;
            length |= byte();
            if (length > left()) return fail("a text is longer than the file");
            m_texts.push_back(m_bytes.substr(m_at, length));
            m_at += length;
        }
    }
    std::string text() {
        uint32_t index = natural();
        if (bad) return "";
        if (index >= m_texts.size()) {
            fail("it names a text that it does not hold");
            return "";
        }
        // Counted at every use and not once per text, since every use makes a copy. A text of
        // 65535 bytes passes the limit at its 1025th use.
        m_textSize += m_texts[index].size();
        if (m_textSize > kMostText) {
            fail("its texts are too long");
            return "";
        }
        return m_texts[index];
    }

    // Walks through the form letter by letter and sorts the results into two lists: "su" gives one
    // text and one number. After a failure the lists can be shorter than the form, so callers keep
    // the value only while `bad` is unset.
    EffectFile::Value value(const char* form) {
        EffectFile::Value value;
        for (; *form && !bad; ++form) {
            if (*form == 's')
                value.texts.push_back(text());
            else
                value.numbers.push_back(number(*form));
        }
        return value;
    }

private:
    // A double holds every 32-bit integer exactly, signed or not, so one list serves all kinds of
    // number.
    double number(char form) {
        if (form == 'f') return number();
        if (form == 'u') return natural();
        if (form == 'i') return integer();
        uint8_t value = byte();
        return form == 'b' ? value != 0 : value;
    }

    // Fetches a new byte only when the eight bits of the last one are used.
    bool bit() {
        if (m_bit == 8) {
            m_current = byte();
            m_bit = 0;
        }
        return m_current >> m_bit++ & 1;
    }

    const std::string& m_bytes;
    size_t m_at = 0;
    uint8_t m_current = 0;
    int m_bit = 8;  // of m_current, 8: all used
    std::vector<std::string> m_texts;
    size_t m_textSize = 0;
};

// Entries are added before they are filled, so a damaged file can leave an incomplete last
// sequence.
void readSequences(Reader& in, EffectFile& data) {
    int number = in.count(6);
    for (int i = 0; i < number && !in.bad; ++i) {
        EffectFile::Sequence& sequence = data.sequences.emplace_back();
        sequence.duration = in.number();
        sequence.name = in.text();
        sequence.id = in.small();
        sequence.chainedId = in.integer();
        int callbacks = in.count(3);
        for (int k = 0; k < callbacks && !in.bad; ++k) {
            EffectFile::Callback& callback = sequence.callbacks.emplace_back();
            callback.time = in.number();
            callback.name = in.text();
            callback.type = in.small();
        }
        int sounds = in.count(5);
        for (int k = 0; k < sounds && !in.bad; ++k) {
            EffectFile::Sound& sound = sequence.sounds.emplace_back();
            sound.time = in.number();
            sound.file = in.text();
            sound.pitch = in.number();
            sound.pan = in.number();
            sound.gain = in.number();
        }
    }
    // After damage no sequence is read for this; -1 stands in its place.
    data.autoPlayId = in.bad ? -1 : in.integer();
}

// The file groups tracks by sequence. Here they become one flat list in which each track carries
// the id of its sequence.
void readTracks(Reader& in, EffectFile::Part& part) {
    int sequences = in.count(2);
    for (int i = 0; i < sequences && !in.bad; ++i) {
        int sequence = in.small();
        int properties = in.count(3);
        for (int k = 0; k < properties && !in.bad; ++k) {
            EffectFile::Track& track = part.tracks.emplace_back();
            track.sequence = sequence;
            track.property = in.text();
            int type = in.small();
            if (type >= int(kTypes)) return in.fail("a keyframe has an unknown type");
            track.type = EffectType(type);
            int keys = in.count(2);
            for (int n = 0; n < keys && !in.bad; ++n) {
                EffectFile::Key key;
                key.time = in.number();
                key.easing = in.small();
                if (easingHasParameter(key.easing)) key.easingParameter = in.number();
                key.value = in.value(keyForm(track.type));
                // Only whole keys are kept, because listPictures() indexes their texts directly.
                if (!in.bad) track.keys.push_back(std::move(key));
            }
        }
    }
}

void readProperties(Reader& in, std::vector<EffectFile::Property>& properties, int number) {
    for (int i = 0; i < number && !in.bad; ++i) {
        int type = in.small();
        // After a failure small() answers 0, which would pass as a valid type below.
        if (in.bad) return;
        if (type >= int(kTypes)) {
            log("Unexpected property type: '%d'!\n", type);
            return in.fail("a property has an unknown type");
        }
        EffectFile::Property property;
        property.type = EffectType(type);
        property.name = in.text();
        property.platform = in.byte();
        property.value = in.value(kValueForms[type]);
        if (!in.bad) properties.push_back(std::move(property));
    }
}

// The order of reading is the format itself and mirrors writePart(). The controller is there only
// in script-controlled files, and the member name only when the target is not 0.
void readPart(Reader& in, EffectFile::Part& part, bool scriptControlled, int depth) {
    if (depth > kDeepest) return in.fail("its nodes are nested too deeply");
    part.className = in.text();
    if (scriptControlled) part.controller = in.text();
    part.memberTarget = in.small();
    if (part.memberTarget != 0) part.memberName = in.text();
    readTracks(in, part);
    // Both counts stand before the first list, so they must be read together.
    int regular = in.count(4);
    int extra = in.count(4);
    readProperties(in, part.properties, regular);
    readProperties(in, part.extraProperties, extra);
    int children = in.count(6);
    // The reference to the new child stays valid during the call, since the recursion adds only to
    // the child's own lists.
    for (int i = 0; i < children && !in.bad; ++i)
        readPart(in, part.children.emplace_back(), scriptControlled, depth + 1);
}

// The opposite of Reader.
class Writer {
public:
    std::string bytes;

    void byte(int value) { bytes += char(uint8_t(value)); }
    // Takes values from 1 on. `zeros` becomes the number of bits behind the first one: for 5 that
    // is 2, so two zeros and then three bits are put.
    void code(uint32_t value) {
        int zeros = 0;
        while (value >> zeros > 1)
            ++zeros;
        int current = 0;
        int used = 0;
        auto put = [&](int bit) {
            current |= bit << used;
            if (++used < 8) return;
            byte(current);
            current = used = 0;
        };
        for (int i = 0; i < zeros; ++i)
            put(0);
        for (int i = zeros; i >= 0; --i)
            put(value >> i & 1);
        // Fills up the last byte with zero bits; a byte that was just completed has already been
        // written.
        if (used > 0) byte(current);
    }
    void natural(uint32_t value) { code(value + 1); }
    void integer(int value) {
        // 3 becomes 7, -3 becomes 6 and 0 becomes 1, as Reader::integer() expects.
        code(value > 0 ? uint32_t(value) * 2 + 1 : value < 0 ? uint32_t(-value) * 2 : 1);
    }
    // Picks a short form where there is one. The first bytes must agree with the cases in
    // Reader::number().
    void number(float value) {
        if (value == 0) return byte(0);
        if (value == 1) return byte(1);
        if (value == -1) return byte(2);
        if (value == 0.5f) return byte(3);
        // Below 4096 the code takes at most four bytes, so it is never longer than the raw float.
        if (value == std::floor(value) && std::fabs(value) < 4096) {
            byte(4);
            return integer(int(value));
        }
        byte(5);
        uint32_t raw;
        std::memcpy(&raw, &value, sizeof raw);
        for (int shift = 0; shift < 32; shift += 8)
            byte(int(raw >> shift));
    }
    void text(const std::string& text) {
        // emplace() leaves an existing entry alone, so a repeated text gets the index of its first
        // use. A new one gets the current size of m_texts, the very place where it is then stored.
        auto found = m_indexes.emplace(text, m_texts.size());
        if (found.second) m_texts.push_back(text);
        natural(uint32_t(found.first->second));
    }
    // Fills missing entries with an empty text or 0, so that the bytes always match the form and
    // the fields behind it can still be found.
    void value(const EffectFile::Value& value, const char* form) {
        size_t numbers = 0;
        size_t texts = 0;
        for (; *form; ++form) {
            if (*form == 's') {
                text(texts < value.texts.size() ? value.texts[texts] : "");
                ++texts;
                continue;
            }
            double next = numbers < value.numbers.size() ? value.numbers[numbers] : 0;
            ++numbers;
            if (*form == 'f')
                number(float(next));
            else if (*form == 'u')
                natural(uint32_t(next));
            else if (*form == 'i')
                integer(int(next));
            else
                byte(*form == 'b' ? next != 0 : int(next));
        }
    }

    // Called on the body but writes into another Writer, as the table belongs in front of the body
    // that refers to it.
    void writeTexts(Writer& target) const {
        target.natural(uint32_t(m_texts.size()));
        for (const std::string& text : m_texts) {
            // Two bytes hold the length, so a longer text is cut at 65535 bytes.
            size_t length = std::min<size_t>(text.size(), 0xffff);
            target.byte(int(length >> 8));
            target.byte(int(length));
            target.bytes.append(text, 0, length);
        }
    }

private:
    std::vector<std::string> m_texts;
    std::map<std::string, size_t> m_indexes;
};

// Does not write the number of properties; writePart() has put down both counts before.
void writeProperties(Writer& out, const std::vector<EffectFile::Property>& properties) {
    for (const EffectFile::Property& property : properties) {
        out.natural(uint32_t(property.type));
        out.text(property.name);
        out.byte(property.platform);
        out.value(property.value, kValueForms[int(property.type)]);
    }
}

void writePart(Writer& out, const EffectFile::Part& part, bool scriptControlled) {
    out.text(part.className);
    if (scriptControlled) out.text(part.controller);
    out.natural(uint32_t(part.memberTarget));
    if (part.memberTarget != 0) out.text(part.memberName);

    // Gathers the tracks of each sequence, as the file wants them, in rising order of id. Tracks
    // of the sequences 2, 1, 2 are written as 1, 2, 2, and those of one sequence keep their order.
    // The pointers lead into part.tracks, which does not change here.
    std::map<int, std::vector<const EffectFile::Track*>> tracks;
    for (const EffectFile::Track& track : part.tracks)
        tracks[track.sequence].push_back(&track);
    out.natural(uint32_t(tracks.size()));
    for (const auto& [sequence, properties] : tracks) {
        out.natural(uint32_t(sequence));
        out.natural(uint32_t(properties.size()));
        for (const EffectFile::Track* track : properties) {
            out.text(track->property);
            out.natural(uint32_t(track->type));
            out.natural(uint32_t(track->keys.size()));
            for (const EffectFile::Key& key : track->keys) {
                out.number(key.time);
                out.natural(uint32_t(key.easing));
                if (easingHasParameter(key.easing)) out.number(key.easingParameter);
                out.value(key.value, keyForm(track->type));
            }
        }
    }

    out.natural(uint32_t(part.properties.size()));
    out.natural(uint32_t(part.extraProperties.size()));
    writeProperties(out, part.properties);
    writeProperties(out, part.extraProperties);
    out.natural(uint32_t(part.children.size()));
    for (const EffectFile::Part& child : part.children)
        writePart(out, child, scriptControlled);
}

// Collects from keys, properties and then children. A sprite frame counts only if its first text
// is empty; the second then names the picture. Taking the texts by index relies on the reading
// functions having kept complete values only. Names used several times appear several times.
void listPictures(const EffectFile::Part& part, std::vector<std::string>& names) {
    for (const EffectFile::Track& track : part.tracks) {
        if (track.type != EffectType::SpriteFrame) continue;
        for (const EffectFile::Key& key : track.keys)
            if (key.value.texts[0].empty()) names.push_back(key.value.texts[1]);
    }
    for (const auto* properties : {&part.properties, &part.extraProperties}) {
        for (const EffectFile::Property& property : *properties) {
            const std::vector<std::string>& texts = property.value.texts;
            if (property.type == EffectType::Texture) names.push_back(texts[0]);
            if (property.type == EffectType::SpriteFrame && texts[0].empty() && !texts[1].empty())
                names.push_back(texts[1]);
        }
    }
    for (const EffectFile::Part& child : part.children)
        listPictures(child, names);
}

struct Named {
    std::string folder;  // in which it was looked for
    EffectFile* file;
};
// `files` owns the effects, while `named` has plain pointers to them and saves the search for the
// path. An entry in `named` is good only as long as its effect stays in `files`.
struct Cache {
    std::map<std::string, Ref<EffectFile>> files;  // by full path
    FileCache<Named> named;                        // the same, as they were asked for
};

Cache& cache() {
    static auto* cache = new Cache;  // outlives every other static object
    return *cache;
}

}  // namespace

// The first one with this id, or null. The pointer leads into `sequences` and lasts only until
// that list changes.
const EffectFile::Sequence* EffectFile::findSequence(int id) const {
    for (const Sequence& sequence : sequences)
        if (sequence.id == id) return &sequence;
    return nullptr;
}

EffectFile* EffectFile::load(const std::string& file, const std::string& folder) {
    const Named* named = cache().named.find(file);
    // The same name can lead to another file from another folder, so the shortcut holds only for
    // the folder it was found with.
    if (named && named->folder == folder) return named->file;
    std::string path = Files::get().fullPath(file);
    // The name alone goes first, the folder second. The two are joined as they are, so the folder
    // must bring its own separator.
    if (path.empty() && !folder.empty()) path = Files::get().fullPath(folder + file);
    if (path.empty()) {
        log("%s: there is no such effect file", file.c_str());
        return nullptr;
    }
    // Two names with the same path share one effect. If reading or parsing gives nothing, the
    // entry stays empty and the next call tries again. A damaged file that parse() returns is kept
    // like any other.
    Ref<EffectFile>& data = cache().files[path];
    if (!data) {
        std::optional<std::string> bytes = Files::get().read(path);
        if (bytes)
            data = parse(*bytes, file);
        else
            log("%s: the effect file cannot be read", path.c_str());
    }
    return data ? cache().named.add(file, {folder, data}).file : nullptr;
}

// Null for a wrong mark or version. Damage further on still gives an object, with `complete`
// false, so callers must look at that flag when they need the whole effect.
EffectFile* EffectFile::parse(const std::string& bytes, const std::string& file) {
    if (bytes.compare(0, 4, "efct") != 0) {
        log("%s: this is no effect file", file.c_str());
        return nullptr;
    }
    Reader in(bytes);
    // Steps over the mark that was just compared.
    for (int i = 0; i < 4; ++i)
        in.byte();
    uint32_t version = in.natural();
    if (version != kVersion) {
        log("WARNING! Incompatible effect file version (file: %d reader: %d)", int(version), kVersion);
        return nullptr;
    }
    EffectFile* data = new EffectFile;
    keepUntilFrameEnd(data);
    data->file = file;
    data->scriptControlled = in.byte() != 0;
    // The table of texts comes first, because sequences and parts refer to it.
    in.readTexts();
    readSequences(in, *data);
    readPart(in, data->root, data->scriptControlled, 0);
    data->complete = !in.bad;
    if (in.bad) log("%s: the effect file is damaged, %s", file.c_str(), in.bad);
    return data;
}

// Both go together, or `named` would keep pointers to effects that `files` has let go.
void EffectFile::clearCache() {
    cache().files.clear();
    cache().named.clear();
}

std::string EffectFile::write() const {
    // The body is written first, since the table of texts is complete only afterwards, although it
    // stands before the body in the file.
    Writer body;
    body.natural(uint32_t(sequences.size()));
    for (const Sequence& sequence : sequences) {
        body.number(sequence.duration);
        body.text(sequence.name);
        body.natural(uint32_t(sequence.id));
        body.integer(sequence.chainedId);
        body.natural(uint32_t(sequence.callbacks.size()));
        for (const Callback& callback : sequence.callbacks) {
            body.number(callback.time);
            body.text(callback.name);
            body.natural(uint32_t(callback.type));
        }
        body.natural(uint32_t(sequence.sounds.size()));
        for (const Sound& sound : sequence.sounds) {
            body.number(sound.time);
            body.text(sound.file);
            body.number(sound.pitch);
            body.number(sound.pan);
            body.number(sound.gain);
        }
    }
    body.integer(autoPlayId);
    writePart(body, root, scriptControlled);

    Writer file;
    // Mark, version, script flag, texts, body: the order in which parse() reads them.
    file.bytes = "efct";
    file.natural(kVersion);
    file.byte(scriptControlled);
    body.writeTexts(file);
    return file.bytes + body.bytes;
}

std::vector<std::string> EffectFile::pictures() const {
    std::vector<std::string> names;
    listPictures(root, names);
    return names;
}

}  // namespace engine
