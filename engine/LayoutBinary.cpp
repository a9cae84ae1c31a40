/*
 * Packs a tree of JSON values into a compact byte string and reads it back. The bytes are a
 * four-letter mark, a version, a table of the distinct texts and then the tree, where a tag byte
 * starts each value and texts are numbers into the table. Encoder collects the table while it
 * writes the tree, so finish() joins the two in the other order. Decoder moves one cursor through
 * the bytes; its first failure stays in `bad` and sends the cursor to the end, so that open loops
 * stop.
 */
#include "engine/LayoutBinary.h"

namespace engine {
namespace layoutbinary {

namespace {

using rapidjson::Value;

constexpr char kMark[] = "QLAY";
constexpr char kVersion = 1;
// Decoder::value() calls itself for nested values, so this bounds the stack it uses. The root has
// depth 0.
constexpr int kDeepest = 200;

// These values are the bytes in the file: a new kind goes at the end, or existing files are
// misread.
enum Tag : uint8_t { Null, False, True, Natural, Negative, Float, Text, Array, Object };

class Encoder {
public:
    std::string body;

    void number(uint64_t value) { number(body, value); }
    void value(const Value& value) {
        if (value.IsNull()) return tag(Null);
        if (value.IsBool()) return tag(value.GetBool() ? True : False);
        if (value.IsString()) {
            tag(Text);
            return text(value);
        }
        if (value.IsArray()) {
            tag(Array);
            number(value.Size());
            for (const Value& item : value.GetArray())
                this->value(item);
            return;
        }
        if (value.IsObject()) {
            tag(Object);
            number(value.MemberCount());
            for (const auto& member : value.GetObject()) {
                text(member.name);
                this->value(member.value);
            }
            return;
        }
        // Only numbers are left here. Whole ones below four billion are stored exactly, with the
        // sign in the tag: -300 becomes Negative, 0xAC, 0x02. Others shrink to single precision,
        // so 0.1 comes back as about 0.1000000015.
        double exact = value.GetDouble();
        if (exact == std::floor(exact) && std::fabs(exact) < 4e9) {
            tag(exact < 0 ? Negative : Natural);
            return number(uint64_t(std::fabs(exact)));
        }
        tag(Float);
        float rounded = float(exact);
        uint32_t raw;
        std::memcpy(&raw, &rounded, sizeof raw);
        for (int shift = 0; shift < 32; shift += 8)
            body += char(raw >> shift);
    }

    std::string finish() const {
        std::string file(kMark, 4);
        file += kVersion;
        number(file, m_texts.size());
        for (const std::string& text : m_texts) {
            number(file, text.size());
            file += text;
        }
        return file + body;
    }

private:
    void tag(Tag tag) { body += char(tag); }
    void text(const Value& value) {
        std::string text(value.GetString(), value.GetStringLength());
        // For a known text emplace() changes nothing and yields the index it got first. Member
        // names share the table with text values.
        auto found = m_indexes.emplace(text, m_texts.size());
        if (found.second) m_texts.push_back(text);
        number(found.first->second);
    }
    // Seven bits in each byte, the lowest first; the eighth says that more follow.
    static void number(std::string& out, uint64_t value) {
        for (; value > 127; value >>= 7)
            out += char(value | 128);
        out += char(value);
    }

    std::vector<std::string> m_texts;
    std::unordered_map<std::string, size_t> m_indexes;
};

class Decoder {
public:
    // The mark is skipped without a look, so `bytes` must hold at least its four bytes: ask
    // isBinary() first.
    Decoder(const std::string& bytes, rapidjson::Document& document)
        : m_at(reinterpret_cast<const uint8_t*>(bytes.data()) + 4),
          m_end(m_at + bytes.size() - 4),
          m_allocator(document.GetAllocator()) {}

    const char* bad = nullptr;

    void readAll(Value& root) {
        if (byte() != kVersion) return fail("it is of another version");
        size_t texts = count(1);
        m_texts.reserve(texts);
        for (size_t i = 0; i < texts && !bad; ++i) {
            size_t length = count(1);
            // count() has made sure that `length` bytes are left. The view points into the
            // caller's bytes.
            m_texts.emplace_back(reinterpret_cast<const char*>(m_at), length);
            m_at += length;
        }
        value(root, 0);
    }

private:
    void fail(const char* cause) {
        // The first cause is kept, as later ones merely follow from the cursor standing at the
        // end.
        if (!bad) bad = cause;
        m_at = m_end;
    }
    uint8_t byte() {
        if (m_at < m_end) return *m_at++;
        fail("it ends too early");
        return 0;
    }
    uint64_t number() {
        uint64_t value = 0;
        // Nine bytes at most, thus 63 bits: the result fits into int64_t, also when negated.
        for (int shift = 0; shift < 63; shift += 7) {
            uint8_t next = byte();
            value |= uint64_t(next & 127) << shift;
            if (next < 128) return value;
        }
        fail("a number is too large");
        return 0;
    }
    // How many things follow, each of which takes at least `size` bytes.
    size_t count(size_t size) {
        uint64_t value = number();
        // Dividing what is left cannot overflow, as multiplying `value` could. The check comes
        // before callers reserve memory, so a damaged count cannot ask for more than the file
        // justifies: with 10 bytes left, at most 5 members of 2 bytes pass.
        if (value <= size_t(m_end - m_at) / size) return size_t(value);
        fail("it names more than it holds");
        return 0;
    }
    Value text() {
        uint64_t index = number();
        if (index < m_texts.size())
            return Value(rapidjson::StringRef(m_texts[index].data(), m_texts[index].size()));
        fail("it names a text that it does not hold");
        return Value("");
    }

    void value(Value& target, int depth) {
        if (depth > kDeepest) return fail("it is nested too deeply");
        switch (byte()) {
            // Also reached when byte() fails, since it then gives 0; `bad` tells the two apart.
            case Null:
                target.SetNull();
                return;
            case False:
            case True:
                target.SetBool(m_at[-1] == True);
                return;
            case Natural:
                target.SetInt64(int64_t(number()));
                return;
            case Negative:
                target.SetInt64(-int64_t(number()));
                return;
            case Float: {
                uint32_t raw = 0;
                for (int shift = 0; shift < 32; shift += 8)
                    raw |= uint32_t(byte()) << shift;
                float exact;
                std::memcpy(&exact, &raw, sizeof exact);
                if (!std::isfinite(exact)) return fail("a number is none");
                target.SetDouble(exact);
                return;
            }
            case Text:
                target = text();
                return;
            case Array: {
                size_t items = count(1);
                target.SetArray().Reserve(rapidjson::SizeType(items), m_allocator);
                for (size_t i = 0; i < items && !bad; ++i) {
                    Value item;
                    value(item, depth + 1);
                    target.PushBack(item, m_allocator);
                }
                return;
            }
            case Object: {
                // A member takes at least two bytes: the index of its name and the tag of its
                // value.
                size_t members = count(2);
                target.SetObject();
                for (size_t i = 0; i < members && !bad; ++i) {
                    Value name = text();
                    Value item;
                    value(item, depth + 1);
                    target.AddMember(name, item, m_allocator);
                }
                return;
            }
        }
        fail("it holds an unknown kind of value");
    }

    const uint8_t* m_at;
    const uint8_t* m_end;
    rapidjson::Document::AllocatorType& m_allocator;
    std::vector<std::string_view> m_texts;
};

}  // namespace

bool isBinary(const std::string& bytes) {
    // When `bytes` is shorter than the mark, compare() takes what there is, which then differs.
    return bytes.compare(0, 4, kMark) == 0;
}

std::string encode(const Value& value) {
    Encoder encoder;
    encoder.value(value);
    return encoder.finish();
}

const char* decode(const std::string& bytes, rapidjson::Document& document) {
    Decoder decoder(bytes, document);
    decoder.readAll(document);
    // The causes are literals, so the pointer outlives the decoder.
    return decoder.bad;
}

}  // namespace layoutbinary
}  // namespace engine
