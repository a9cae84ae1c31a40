/*
 * Reads and writes settings as a small XML dialect: sections at the top level, and in them one
 * element per key with its text in the attribute "value". Reader cuts the text into tags, and
 * readSettings tells sections from keys by counting the depth. Writing escapes names and values so
 * that the reader gets them back through unescaped. Damaged text still yields the entries found
 * before the damage, together with a flag.
 */
#include "systems/SettingsFile.h"

namespace {

constexpr char kDeclaration[] = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";

bool isBlank(char c) {
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

struct Entity {
    const char* name;
    char character;
};
// Used in both directions: appendEntity searches it by name, escapedValue by character.
constexpr Entity kEntities[] = {{"quot", '"'}, {"amp", '&'}, {"apos", '\''}, {"lt", '<'}, {"gt", '>'}};

// Appends the code point as UTF-8, in one to four bytes. 0xE9 takes the second branch: 0xC0 | 3
// and 0x80 | 0x29 give the bytes C3 A9.
void appendCharacter(std::string& text, unsigned long code) {
    if (code < 0x80) {
        text += char(code);
    } else if (code < 0x800) {
        text += char(0xC0 | code >> 6);
        text += char(0x80 | (code & 0x3F));
    } else if (code < 0x10000) {
        text += char(0xE0 | code >> 12);
        text += char(0x80 | (code >> 6 & 0x3F));
        text += char(0x80 | (code & 0x3F));
    } else {
        text += char(0xF0 | code >> 18);
        text += char(0x80 | (code >> 12 & 0x3F));
        text += char(0x80 | (code >> 6 & 0x3F));
        text += char(0x80 | (code & 0x3F));
    }
}

// `name` is what stands between "&" and ";". False when it means nothing.
bool appendEntity(std::string& text, const std::string& name) {
    if (name[0] == '#') {
        bool hex = name[1] == 'x';
        char* end = nullptr;
        unsigned long code = std::strtoul(name.c_str() + (hex ? 2 : 1), &end, hex ? 16 : 10);
        // Rejects trailing characters as in "#12a", and also a bare "#", which converts to 0. The
        // upper limit is the last code point of Unicode; a number too big for strtoul comes back
        // as its maximum and fails here too.
        if (*end != 0 || code == 0 || code > 0x10FFFF) return false;
        appendCharacter(text, code);
        return true;
    }
    for (const Entity& entity : kEntities) {
        if (name != entity.name) continue;
        text += entity.character;
        return true;
    }
    return false;
}

// An "&" that begins no entity is an ordinary character.
std::string unescaped(const std::string& text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '&') {
            // Ten characters are enough for the longest useful forms, "#x10FFFF;" and "#1114111;".
            // The limit keeps a lone "&" from searching the whole rest of the text.
            std::string near = text.substr(i + 1, 10);
            size_t end = near.find(';');
            if (end != std::string::npos && appendEntity(result, near.substr(0, end))) {
                // Moves to the ";", and the loop steps past it. In "a&lt;b" i goes from 1 to 4, so
                // "b" comes next.
                i += end + 1;
                continue;
            }
        }
        result += text[i];
    }
    return result;
}

void appendNumber(std::string& text, char c) {
    text += "&#" + std::to_string(static_cast<unsigned char>(c)) + ";";
}

// Line breaks and other control characters become numbers, a newline "&#10;", because XML parsers
// may turn raw ones in attributes into blanks. Bytes of UTF-8 sequences pass unchanged, and so
// does a zero byte, for which appendEntity accepts no number.
std::string escapedValue(const std::string& value) {
    std::string result;
    for (char c : value) {
        const Entity* entity = std::find_if(std::begin(kEntities), std::end(kEntities),
                                            [c](const Entity& e) { return e.character == c; });
        if (entity != std::end(kEntities))
            result = result + "&" + entity->name + ";";
        else if (c > 0 && c < ' ')
            appendNumber(result, c);
        else
            result += c;
    }
    return result;
}

// Names must not hold what ends them.
std::string escapedName(const std::string& name) {
    std::string result;
    for (char c : name) {
        const auto byte = static_cast<unsigned char>(c);
        // A key "My Key" is written as "My&#32;Key", since the reader ends a name at a blank. "&"
        // is replaced as well, so a name that looks like an entity comes back as it was.
        if (std::isalnum(byte) || byte >= 0x80 || c == '_' || c == '-' || c == '.')
            result += c;
        else
            appendNumber(result, c);
    }
    return result;
}

// One "<...>".
struct Tag {
    std::string name;
    std::string value;  // of the attribute "value"
    bool opens = false;
    bool closes = false;  // an empty element does both; comments and the like do neither
};

// Moves forward through the text one tag per call of next and ignores what stands between tags. It
// holds only a reference, so the text must outlive it. Both the end and damage make next answer
// false; isDamaged tells them apart.
class Reader {
public:
    explicit Reader(const std::string& text) : m_text(text) {}

    // False at the end of the text.
    bool next(Tag& tag) {
        tag = {};
        m_position = m_text.find('<', m_position);
        if (m_position == std::string::npos) return false;
        // The longer marks are tested before "<!", or a ">" inside a comment or a CDATA section
        // would end it too early.
        if (startsWith("<!--")) return skip("-->");
        if (startsWith("<![CDATA[")) return skip("]]>");
        if (startsWith("<?") || startsWith("<!")) return skip(">");
        ++m_position;
        if (m_position < m_text.size() && m_text[m_position] == '/') {
            // The name of a closing tag is not read: nesting is followed by depth alone.
            tag.closes = true;
            return skip(">");
        }
        tag.opens = true;
        tag.name = unescaped(word("/>"));
        return readAttributes(tag);
    }

    bool isDamaged() const { return m_damaged; }

private:
    bool startsWith(const char* mark) const {
        return m_text.compare(m_position, std::strlen(mark), mark) == 0;
    }

    bool damaged() {
        m_damaged = true;
        return false;
    }

    bool skip(const char* end) {
        size_t found = m_text.find(end, m_position);
        if (found == std::string::npos) return damaged();
        m_position = found + std::strlen(end);
        return true;
    }

    // Up to a blank or one of the given characters.
    std::string word(std::string_view ends) {
        size_t start = m_position;
        while (m_position < m_text.size() && !isBlank(m_text[m_position]) &&
               ends.find(m_text[m_position]) == std::string_view::npos)
            ++m_position;
        return m_text.substr(start, m_position - start);
    }

    void skipBlanks() {
        while (m_position < m_text.size() && isBlank(m_text[m_position]))
            ++m_position;
    }

    bool readAttributes(Tag& tag) {
        while (true) {
            skipBlanks();
            if (m_position >= m_text.size()) return damaged();
            char c = m_text[m_position];
            if (c == '>' || c == '/') {
                ++m_position;
                if (c == '>') return true;
                // The ">" is still to come. For "<a/>" the next round finds it and returns a tag
                // that both opens and closes.
                tag.closes = true;
                continue;
            }
            std::string name = word("=/>");
            skipBlanks();
            // An attribute without "=" is passed over. Each round moves on by at least one
            // character, even for a stray "=", so the loop ends.
            if (m_position >= m_text.size() || m_text[m_position] != '=') continue;
            ++m_position;
            skipBlanks();
            if (m_position >= m_text.size()) return damaged();
            char quote = m_text[m_position];
            if (quote != '"' && quote != '\'') continue;
            // The value runs to the same kind of quote that began it, so it may hold ">", "/" and
            // the other quote.
            size_t end = m_text.find(quote, m_position + 1);
            if (end == std::string::npos) return damaged();
            if (name == "value") tag.value = unescaped(m_text.substr(m_position + 1, end - m_position - 1));
            m_position = end + 1;
        }
    }

    const std::string& m_text;
    size_t m_position = 0;
    bool m_damaged = false;
};

}  // namespace

std::vector<SettingsEntry> readSettings(const std::string& text, bool& damaged) {
    std::vector<SettingsEntry> entries;
    Reader reader(text);
    std::string section;
    int depth = 0;
    for (Tag tag; reader.next(tag);) {
        // The depth is tested before this tag changes it. In <A><b value="1"/></A>, A opens at 0
        // and names the section, b opens at 1 and becomes the entry A, b, "1", then raises and
        // lowers the depth again. Elements nested deeper are ignored.
        if (tag.opens && depth == 0) section = tag.name;
        if (tag.opens && depth == 1) entries.push_back({section, tag.name, tag.value});
        if (tag.opens) ++depth;
        if (tag.closes && depth > 0) --depth;
    }
    // An element left open counts as damage; a closing tag too many does not.
    damaged = reader.isDamaged() || depth > 0;
    return entries;
}

std::string writeSettings(const std::vector<SettingsEntry>& entries) {
    std::map<std::string, std::string> sections;
    for (const SettingsEntry& entry : entries) {
        // Entries of one section are gathered even when they come scattered, and keep their order
        // within it. The sections themselves come out sorted by name.
        sections[entry.section] +=
            "    <" + escapedName(entry.key) + " value=\"" + escapedValue(entry.value) + "\"/>\n";
    }
    std::string text = kDeclaration;
    for (const auto& [section, lines] : sections) {
        std::string name = escapedName(section);
        text += "<" + name + ">\n" + lines + "</" + name + ">\n";
    }
    return text;
}
