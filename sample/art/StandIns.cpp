/*
 * Finds the picture names that files mention and invents a drawing for a name that has none.
 * askedPictures() searches texts for ".png" and collects what stands before it. StandIns first
 * takes in "word" and "rule" lines through add(); plan() then cuts a name into known words,
 * derives a caption, a sign and a colour from them, and hands these to the first rule that fits.
 * The order of the rules therefore matters.
 */
#include "StandIns.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace art {

namespace {

bool belongsToName(char letter) {
    // The cast is needed because isalnum() is undefined for negative characters.
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_' || letter == '-' ||
           letter == '/' || letter == '.';
}

void searchFile(const std::filesystem::path& file, std::set<std::string>& found) {
    static const std::set<std::string> kinds = {".h", ".cpp", ".ui", ".style", ".txt", ".json", ".cfg"};
    if (!kinds.count(file.extension().string())) return;
    std::stringstream content;
    content << std::ifstream(file, std::ios::binary).rdbuf();
    std::string text = content.str();
    for (size_t at = 0; (at = text.find(".png", at)) != std::string::npos; at += 4) {
        // Walks back from the ending to where the name begins: in "ui/gem.png" it stops behind the
        // quote.
        size_t start = at;
        while (start > 0 && belongsToName(text[start - 1]))
            --start;
        // In the first line rfind() finds nothing, and npos + 1 is 0, the beginning of the text.
        // The blank in "// " keeps the slashes of a web address from passing for a remark.
        size_t line = text.rfind('\n', start) + 1;  // remarks ask for nothing
        if (text.substr(line, start - line).find("// ") != std::string::npos) continue;
        // "%s_01.png" and "_90.png" are only the end of a name.
        bool isPart =
            start == at || text[start] == '_' || text[start] == '/' || text[start] == '.' ||
            (start > 0 && (text[start - 1] == '%' || text[start - 1] == '}' || text[start - 1] == ']'));
        if (!isPart) found.insert(text.substr(start, at + 4 - start));
    }
}

std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> result;
    std::stringstream stream(text);
    for (std::string piece; std::getline(stream, piece, separator);)
        result.push_back(piece);
    return result;
}

}  // namespace

// A place that is no folder is read as a file. Names asked for repeatedly are there once.
std::set<std::string> askedPictures(const std::vector<std::string>& places) {
    std::set<std::string> found;
    for (const std::string& place : places) {
        if (!std::filesystem::is_directory(place)) {
            searchFile(place, found);
            continue;
        }
        for (const auto& entry : std::filesystem::recursive_directory_iterator(place))
            if (entry.is_regular_file()) searchFile(entry.path(), found);
    }
    return found;
}

void StandIns::add(const Line& line) {
    Line head = line;  // what is drawn is read when somebody needs it
    head.text = line.text.substr(0, line.text.find(" : "));
    std::vector<Word> all = words(head, {});
    if (all.size() < 2) complain(line, "something is missing");
    if (all[0].text == "rule") {  // rule KEY,KEY 90x90 : drawing
        // The whole line is kept; its size and drawing are read in plan(), once the rule is
        // chosen.
        m_rules.push_back({split(all[1].text, ','), line});
        return;
    }
    // word KEY,KEY "English" drawing
    Meaning meaning;
    size_t quote = line.text.find('"'), end = line.text.find('"', quote + 1);
    if (quote == std::string::npos || end == std::string::npos)
        complain(line, "a word needs its English in quotes");
    meaning.english = line.text.substr(quote + 1, end - quote - 1);
    // Skips the quote and the blank after it. Without a drawing the sign stays empty and plan()
    // chooses one.
    if (end + 2 < line.text.size()) meaning.sign = line.text.substr(end + 2);
    // A key that comes again replaces its earlier meaning.
    for (const std::string& key : split(all[1].text, ','))
        m_words[key] = meaning;
}

StandIns::Plan StandIns::plan(const std::string& name) const {
    std::string stem = name.substr(name.rfind('/') + 1);
    // The name needs an ending with a dot, otherwise resize() throws.
    stem.resize(stem.rfind('.'));
    std::transform(stem.begin(), stem.end(), stem.begin(),
                   [](unsigned char c) { return char(std::tolower(c)); });

    // Words stand side by side or run into each other: the longest known one counts.
    std::vector<std::string> parts;
    std::string english, sign;
    auto isLetter = [&](size_t at) {
        return at < stem.size() && std::isalpha(static_cast<unsigned char>(stem[at]));
    };
    for (size_t at = 0; at < stem.size();) {
        size_t end = at;
        while (isLetter(end))
            ++end;
        if (end == at) {
            ++at;
            continue;
        }
        size_t length = end - at;
        auto known = m_words.end();
        // Tries the longest piece first and shortens it letter by letter. With "dark" and "sword"
        // known, "darksword2" gives both; the digit only separates.
        for (; length > 0; --length) {
            std::string piece = stem.substr(at, length);
            // Short ones must stand alone.
            if (length < 4 && at + length != end) continue;
            known = m_words.find(piece);
            if (known != m_words.end()) break;
        }
        // If nothing is known here, the whole rest of the run becomes one part. Rules can name
        // such a part as well.
        parts.push_back(stem.substr(at, length > 0 ? length : end - at));
        if (known != m_words.end()) {
            const Meaning& meaning = known->second;
            // A meaning that the caption already contains is not repeated; the first sign found
            // stays.
            if (!meaning.english.empty() && english.find(meaning.english) == std::string::npos)
                english += (english.empty() ? "" : " ") + meaning.english;
            if (sign.empty()) sign = meaning.sign;
        }
        at = length > 0 ? at + length : end;
    }
    // Depends on the name alone, so a picture looks the same in each run. Overflow simply wraps
    // for unsigned numbers.
    unsigned hash = 7;
    for (char letter : stem)
        hash = hash * 31 + static_cast<unsigned char>(letter);
    static const char* const signs[] = {"star-sign", "gem",  "anchor", "shield",
                                        "orb",       "leaf", "scroll", "crystal"};
    static const char* const tones[] = {"seagreen", "blue",  "coral",  "purple",
                                        "teal",     "brown", "orange", "navy"};
    // Sign and colour use different digits of the hash, so one does not fix the other: 83 gives 83
    // % 8 = 3, "shield", and 83 / 8 % 8 = 2, "coral".
    if (sign.empty()) sign = signs[hash % 8];
    if (english.empty()) {
        // Without any known meaning the last part serves as the caption: "foo_bar" becomes "Bar".
        english = parts.empty() ? stem : parts.back();
        english[0] = char(std::toupper(static_cast<unsigned char>(english[0])));
    }

    for (const Rule& rule : m_rules) {
        // "*" fits everything and counts only as the first key. Rules after such a one are not
        // reached.
        bool fits = rule.keys[0] == "*";
        for (const std::string& key : rule.keys)
            fits |= std::find(parts.begin(), parts.end(), key) != parts.end() ||
                    name.find("/" + key + "/") != std::string::npos;
        if (!fits) continue;
        Plan plan;
        size_t colon = rule.line.text.find(" : ");
        if (colon == std::string::npos) complain(rule.line, "a rule ends with a drawing");
        plan.drawing = rule.line;
        plan.drawing.text = rule.line.text.substr(colon + 3);
        Line head = rule.line;
        head.text.resize(colon);
        for (const Word& word : words(head, {})) {
            // A word like "90x90" sets both numbers; one that does not begin with a number leaves
            // them alone.
            std::sscanf(word.text.c_str(), "%dx%d", &plan.width, &plan.height);
            if (word.text == "pixels") plan.pixels = true;
        }
        // "icon_90.png" says how large it wants to be.
        size_t last = stem.find_last_not_of("0123456789");
        int size = std::atoi(stem.c_str() + last + 1);
        if (size >= 40 && size <= 256 && plan.width == plan.height) plan.width = plan.height = size;
        plan.names = {{"$words", english}, {"$sign", sign}, {"$tone", tones[hash / 8 % 8]}};
        return plan;
    }
    throw Fault(name + ": no rule fits");
}

}  // namespace art
