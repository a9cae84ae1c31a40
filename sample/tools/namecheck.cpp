// Looks for widgets that code asks for and layouts lack: namecheck [--tell] LAYOUTS SOURCES
//
// A window finds its widgets by name while it runs, some of them only after a rare reply. This reads the
// names in the sources instead: what stands in quotes behind find, setText and the like, and what is written
// like the name of a widget ("Button_7", "wantedmission/back"). Where code adds a number, a name has to begin
// like that; where code adds the words to a beginning, a name has to hold them. With --tell it says what is
// missing and does not fail.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

namespace fs = std::filesystem;
using Names = std::set<std::string>;

static std::string read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::ostringstream text;
    text << in.rdbuf();
    return text.str();
}

static Names namesIn(const fs::path& layout) {
    static const std::regex name(R"re("name":\s*"([^"]*)")re");
    const std::string text = read(layout);
    Names names;
    for (std::sregex_iterator it(text.begin(), text.end(), name), end; it != end; ++it)
        names.insert((*it)[1]);
    return names;
}

static bool has(const Names& names, const std::string& name, bool isBeginning) {
    auto next = names.lower_bound(name);
    return next != names.end() && (isBeginning ? next->compare(0, name.size(), name) == 0 : *next == name);
}

static bool anyHolds(const Names& names, const std::string& part) {
    return std::any_of(names.begin(), names.end(),
                       [&](const std::string& name) { return name.find(part) != std::string::npos; });
}

// Those of the source's window; a window with several files is a folder. What many windows share may ask for
// anything that one of them has.
static Names layoutsOf(const fs::path& source, const std::string& text, const fs::path& layouts) {
    Names names;
    auto add = [&](const std::string& window) {
        fs::path layout = layouts / (window + ".LayoutJson");
        if (fs::exists(layout)) names.merge(namesIn(layout));
    };
    auto addNamed = [&](const std::string& code) {
        static const std::regex file(R"(/(\w+)\.LayoutJson)");
        for (std::sregex_iterator it(code.begin(), code.end(), file), end; it != end; ++it)
            add((*it)[1]);
    };
    add(source.stem());
    addNamed(text);
    const fs::path folder = source.parent_path();
    add(folder.filename());
    if (fs::exists(layouts / (folder.filename().string() + ".LayoutJson")))
        for (const auto& entry : fs::directory_iterator(folder))
            addNamed(read(entry.path()));
    if (names.empty())
        for (const auto& entry : fs::directory_iterator(layouts))
            names.merge(namesIn(entry.path()));
    return names;
}

static bool isName(const std::string& before, const std::string& words) {
    // Layouts may leave these out, or code makes the widget itself.
    static const std::regex exempt(R"(IfThere|setMark\(|placeIn\(|setName\(|addChild\(|#include|//)");
    static const std::regex asks(
        R"(\b(find(<[^()]*>)?|part|set((Fitting)?Text|Cost|TextColor|Image|Percent|Shown|Enabled)|)"
        R"(bind(Click|Hold))\($)");
    static const std::regex likeName(
        R"((Panel|Image|Img|Label|Lbl|Text|Button|Btn|ListView|ScrollView|PageView|CheckBox)_\w*|[a-z]\w*(/\w+)+/?)");
    if (std::regex_search(before, exempt) || words.find("ql_") != std::string::npos) return false;
    if (words.find('%') != std::string::npos) return false;  // looked for in a text
    return std::regex_search(before, asks) || std::regex_match(words, likeName);
}

static int check(const fs::path& source, const fs::path& layouts) {
    static const std::regex quoted(R"re("((?:[^"\\]|\\.)*)"(\s*\+)?)re");
    const std::string text = read(source);
    const Names names = layoutsOf(source, text, layouts);
    std::istringstream lines(text);
    int missing = 0, number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        for (std::sregex_iterator it(line.begin(), line.end(), quoted), end; it != end; ++it) {
            const std::string words = (*it)[1];
            const std::string before = line.substr(0, size_t(it->position()));
            if (words.empty() || !isName(before, words)) continue;
            bool isBeginning = (*it)[2].matched || words.back() == '_' || words.back() == '/';
            const bool isAdded = before.size() > 2 && before.compare(before.size() - 2, 2, "+ ") == 0;
            if (isAdded ? anyHolds(names, words) : has(names, words, isBeginning)) continue;
            std::printf("%s:%d: the layout has no \"%s\"\n", source.c_str(), number, words.c_str());
            ++missing;
        }
    }
    return missing;
}

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    bool onlyTells = !words.empty() && words[0] == "--tell";
    if (onlyTells) words.erase(words.begin());
    if (words.size() < 2) {
        std::fputs("namecheck [--tell] LAYOUTS SOURCES...\n", stderr);
        return 2;
    }
    std::vector<fs::path> sources;
    for (size_t i = 1; i < words.size(); ++i)
        for (const auto& entry : fs::recursive_directory_iterator(words[i]))
            if (entry.path().extension() == ".cpp") sources.push_back(entry.path());
    std::sort(sources.begin(), sources.end());
    int missing = 0;
    for (const fs::path& source : sources)
        missing += check(source, words[0]);
    return missing > 0 && !onlyTells;
}
