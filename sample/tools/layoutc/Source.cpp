/*
 * Turns the text of a layout and its styles into a tree of items. splitAll() first cuts the lines
 * into words and puts inserted parts in their place; Builder then makes items, fills in ranges and
 * applies words and styles, and of two words for the same thing the later one wins. At the end the
 * root gets its usual animation and touch setting. Faults go to Messages, which remembers that
 * there was one: the cutting goes on to find more, while building stops before the next line of
 * the top level. Styles must have been read before the layout.
 */
#include "Source.h"

#include <functional>

#include "sample/tools/Lines.h"

namespace layoutc {

namespace {

// The fourth column is written in the language of the layouts: makeItem() applies these words
// first, so styles and lines can override them. Items keep pointers into this table.
const Kind kKinds[] = {
    {"screen", "Panel", true, "1136x640 margin=24 gap=16", {}},
    {"popup", "Panel", true, "1136x640 touch stack", {}},
    {"window", "Panel", true, "margin=28 gap=14 touch", {}},  // what stands inside a popup
    {"panel", "Panel", true, "", {60, 40}},
    {"row", "Panel", true, "row", {60, 40}},
    {"column", "Panel", true, "column", {60, 40}},
    {"grid", "Panel", true, "grid", {60, 40}},
    {"stack", "Panel", true, "stack", {60, 40}},
    {"list", "ListView", true, "column grow clip touch margin=0", {200, 120}},
    {"scroll", "ScrollView", true, "column grow clip touch top", {200, 120}},
    {"pages", "PageView", true, "stack grow clip touch", {200, 120}},
    {"mask", "Panel", true, "at=fill touch hidden", {}},
    {"holder", "Panel", false, "stack", {60, 60}},  // a point for what code hangs there
    {"space", "", false, "", {20, 20}},
    {"image", "ImageView", false, "stack", {72, 72}},
    {"button", "Button", false, "stack touch", {150, 52}},
    {"text", "Text", false, "stack", {100, 28}},
    {"digits", "BitmapText", false, "stack", {80, 30}},
    {"bar", "LoadingBar", false, "stack", {240, 24}},
    {"check", "CheckBox", false, "stack touch", {40, 40}},
    {"input", "TextField", false, "touch grow left", {}},
    {"field", "Panel", true, "row margin=8", {260, 44}},  // the frame around an input
};

struct Line {
    int number = 0;
    std::vector<Word> words;
    std::vector<Line> children;
};

// "\n" begins a new line; "\[" stays until ranges have been filled in.
std::string unescaped(const std::string& text) {
    std::string result;
    for (size_t at = 0; at < text.size(); ++at) {
        // Before other characters the backslash is dropped, at the very end it stays. "\[" keeps
        // it because findRange() and fillIn() still have to tell the bracket from a range.
        const bool isEscape = text[at] == '\\' && at + 1 < text.size() && text[at + 1] != '[';
        if (isEscape) ++at;
        result += isEscape && text[at] == 'n' ? '\n' : text[at];
    }
    return result;
}

std::vector<Word> split(const std::string& text, const lines::Line& line, Messages& messages) {
    std::vector<Word> words;
    try {
        for (const lines::Word& read : lines::words(text, line)) {
            // A quoted value with a key is not marked as quoted, so that it reaches applyValue()
            // and isn't taken for a caption. A comma after a word, as in "A, B", sets more, by
            // which build() knows that another name follows.
            Word word{unescaped(read.whole()), read.quoted && read.key.empty(), read.comma};
            if (!read.quoted && word.text.back() == ',') {
                word.more = true;
                word.text.pop_back();
            }
            words.push_back(word);
        }
    } catch (const lines::Fault& fault) {
        // The words read until then are returned, maybe none. readSource() asks failed() before it
        // builds, since such a line may lack even its first word.
        messages.error(line.file, line.number, fault.problem);
    }
    return words;
}

std::vector<Line> splitAll(const std::vector<lines::Line>& tree, Messages& messages);

// "insert NAME": what several layouts have in common. Its faults are told at this line.
std::vector<Line> insertPart(const lines::Line& line, const std::string& name, Messages& messages) {
    // "ui/Shop.ui" with "insert Head" reads "ui/parts/Head.ui". Without a slash rfind() gives
    // npos, and npos + 1 is 0, so the folder is empty.
    const std::string folder = line.file.substr(0, line.file.rfind('/') + 1);
    std::vector<Line> part;
    try {
        part = splitAll(lines::readFile(folder + "parts/" + name + ".ui"), messages);
    } catch (const lines::Fault& fault) {
        messages.error(line.file, line.number, fault.problem);
    }
    // Builder reports with the name of the layout, where numbers from the part would point at the
    // wrong lines. The std::function lets the lambda call itself for the children.
    std::function<void(std::vector<Line>&)> place = [&](std::vector<Line>& inserted) {
        for (Line& each : inserted) {
            each.number = line.number;
            place(each.children);
        }
    };
    place(part);
    return part;
}

std::vector<Line> splitAll(const std::vector<lines::Line>& tree, Messages& messages) {
    std::vector<Line> result;
    for (const lines::Line& line : tree) {
        const std::vector<Word> words = split(line.text, line, messages);
        if (words.size() == 2 && words[0].text == "insert")
            for (Line& inserted : insertPart(line, words[1].text, messages))
                result.push_back(std::move(inserted));
        else
            result.push_back({line.number, words, splitAll(line.children, messages)});
    }
    return result;
}

// "Image_[0-2]" stands for three widgets; "[]" repeats the number, also in the lines below. "\[" is a plain
// bracket.
bool findRange(const std::string& text, int& first, int& last) {
    for (size_t at = text.find('['); at != std::string::npos; at = text.find('[', at + 1)) {
        int length = 0;
        if (at > 0 && text[at - 1] == '\\') continue;
        // %n is stored only when the closing bracket has matched too, and it isn't counted in the
        // 2. "[]" leaves first and last as the caller set them, which build() relies on.
        if (std::sscanf(text.c_str() + at, "[%d-%d]%n", &first, &last, &length) == 2 && length > 0)
            return true;
    }
    return false;
}

// Puts the number in place of ranges and of "[]": with 1 both "Image_[0-2]" and "Image_[]" become
// "Image_1". It may run only once on a text, as "\[" loses its backslash and could pass for a
// range the next time.
std::string fillIn(const std::string& text, int number) {
    std::string result;
    for (size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '\\' && at + 1 < text.size() && text[at + 1] == '[') {
            result += text[++at];
            continue;
        }
        int first, last, length = 0;
        bool isRange = std::sscanf(text.c_str() + at, "[%d-%d]%n", &first, &last, &length) == 2 && length > 0;
        if (text.compare(at, 2, "[]") == 0) length = 2;
        if (text[at] != '[' || (!isRange && length != 2)) {
            result += text[at];
            continue;
        }
        result += std::to_string(number);
        at += size_t(length) - 1;
    }
    return result;
}

// Takes "100x50" or one side alone: "x40" sets the height and leaves the width as it was, "50%x"
// makes the width a share of 0.5. Both halves are read before anything is stored, so a word that
// fails changes nothing.
bool isSize(const std::string& word, Length& width, Length& height) {
    auto read = [](const char* from, const char* to, Length& length) {
        if (from == to) return true;
        char* end = nullptr;
        float value = std::strtof(from, &end);
        if (end == from) return false;
        length.kind = *end == '%' ? Length::Share : Length::Points;
        length.value = *end == '%' ? value / 100 : value;
        // The half must be used up to its end: "1.2.3x4" is refused because strtof() stops after
        // 1.2.
        return end + (*end == '%') == to;
    };
    size_t x = word.find('x');
    // Keeps out words that merely contain an x, such as "box", which may be the name of a style.
    if (x == std::string::npos || word.size() < 2 ||
        word.find_first_not_of("0123456789.%x") != std::string::npos)
        return false;
    const char* text = word.c_str();
    Length w, h;
    if (!read(text, text + x, w) || !read(text + x + 1, text + word.size(), h)) return false;
    if (w.kind != Length::FromContent) width = w;
    if (h.kind != Length::FromContent) height = h;
    return true;
}

class Builder {
public:
    Builder(const std::string& file, const Styles& styles, Messages& messages)
        : m_file(file), m_styles(styles), m_messages(messages) {}

    // number is what "[]" stands for, handed down from the widget around. A name with a range of
    // its own replaces it for its widgets and their children.
    void build(const Line& line, int number, std::vector<Item>& items) {
        const std::string& kindName = line.words[0].text;
        const Kind* kind = findKind(kindName);
        if (!kind) return m_messages.error(m_file, line.number, "there is no kind \"" + kindName + "\"");
        // "popup Shade, Window" names one popup and the window in it, not two popups, so the list
        // of names below doesn't apply.
        if (kindName == "popup" && line.words.size() > 2 && line.words[1].more)
            return addItem(line, *kind, line.words[1].text, number, items);
        size_t next = 1;
        // Each name gets items of its own, with the same words and newly built children: "image
        // A_[0-2], B" makes four.
        for (bool more = true; more && next < line.words.size(); ++next) {
            more = line.words[next].more;
            const std::string& name = line.words[next].text;
            int first = number, last = number;
            findRange(name, first, last);
            if (last < first || last - first > 1000) {
                m_messages.error(m_file, line.number, "a wrong range in " + name);
                last = first;
            }
            for (int n = first; n <= last; ++n)
                addItem(line, *kind, name == "-" && !line.words[next].quoted ? "" : fillIn(name, n), n,
                        items);
        }
        if (next == 1) m_messages.error(m_file, line.number, "a name is missing; - stands for none");
    }

private:
    void addItem(const Line& line, const Kind& kind, const std::string& name, int number,
                 std::vector<Item>& items) {
        bool isPopup = std::string(kind.name) == "popup", isInput = std::string(kind.name) == "input";
        // The reference holds because nothing else is added to items in this method: the children
        // gather in a vector of their own.
        Item& item =
            items.emplace_back(makeItem(isInput ? "field" : kind.name, isInput ? "" : name, line.number));
        // A popup is a shade with a window in it that grows and shrinks, an input stands in a frame: the line
        // describes the inner one.
        const std::string& window = isPopup && line.words[1].more ? line.words[2].text : "root";
        if (isPopup) item.children.push_back(makeItem("window", window, line.number));
        if (isInput) item.children.push_back(makeItem("input", name, line.number));
        // For a popup or an input this points into item.children, which must not grow from here
        // on.
        Item& inner = isPopup || isInput ? item.children[0] : item;

        size_t next = 1;
        while (line.words[next].more)
            ++next;
        bool hasTitle = std::any_of(line.words.begin() + long(next) + 1, line.words.end(),
                                    [](const Word& word) { return word.quoted; });
        // Comes before the line's own words, so that these can override it. A missing "titled" is
        // no error.
        if (isPopup && hasTitle) applyStyle(inner, "titled");
        for (++next; next < line.words.size(); ++next) {
            Word word = line.words[next];
            word.text = fillIn(word.text, number);
            if (word.quoted && std::string(inner.kind->className) == "Panel")
                addTitle(inner, word.text);
            else
                apply(inner, word);
        }
        if (isInput) {  // but its place is that of the frame
            // The loop above gave the line's size and at= to the input. The exchange hands them to
            // the frame, and the input takes what the frame had from its kind and style.
            std::swap(item.look.width, inner.look.width);
            std::swap(item.look.height, inner.look.height);
            std::swap(item.look.at, inner.look.at);
        }
        std::vector<Item> children;
        // Set aside, so that below the flag tells only of the children. Afterwards both are
        // joined: a close button deep in a row is still known to the popup around it.
        const bool hadClose = std::exchange(m_hasClose, false);
        for (const Line& child : line.children) {
            if (child.words[0].text == "animation")
                addAnimation(inner, child, number);
            else
                build(child, number, children);
        }
        if (isPopup && !m_hasClose) addClose(children, line.number);
        m_hasClose = m_hasClose || hadClose;
        inner.children.insert(inner.children.end(), std::make_move_iterator(children.begin()),
                              std::make_move_iterator(children.end()));
    }

    // The X of a popup that has none of its own. The game shows it where the shade closes the window.
    void addClose(std::vector<Item>& children, int line) {
        Item close = makeItem("button", "popup/close", line);
        // Where the styles have no "close", the popup goes without a button.
        if (!applyStyle(close, "close")) return;
        apply(close, {"hidden"});
        children.push_back(std::move(close));
    }

    // The weakest settings come first: the words of the kind, then the style with the kind's name,
    // if there is one. Callers apply the line's own words after that. kind must be in kKinds, as
    // the pointer is used at once.
    Item makeItem(const char* kind, const std::string& name, int line) {
        Item item;
        item.kind = findKind(kind);
        item.name = name;
        item.line = line;
        for (const Word& word : split(item.kind->words, {}, m_messages))
            apply(item, word);
        applyStyle(item, kind);
        return item;
    }

    void addTitle(Item& holder, const std::string& text) {
        Item title = makeItem("text", "", holder.line);
        applyStyle(title, "title");
        // Set after the style, so that the style can't change it, and so is the text. The title
        // stands before the line's children, which addItem() appends later.
        title.look.ownLine = true;
        title.look.properties["text"] = text;
        holder.children.push_back(std::move(title));
    }

    void addAnimation(Item& item, const Line& line, int number) {
        AnimationLine animation;
        animation.line = line.number;
        for (size_t i = 1; i < line.words.size(); ++i)
            animation.words.push_back(fillIn(line.words[i].text, number));
        if (animation.words.size() < 2)
            return m_messages.error(m_file, line.number, "an animation needs a name and what it does");
        // "animation Animation0 pop in" becomes the name Animation0 with the words "pop" and "in".
        animation.name = animation.words[0];
        animation.words.erase(animation.words.begin());
        item.animations.push_back(std::move(animation));
    }

    bool applyStyle(Item& item, const std::string& name) {
        auto style = m_styles.find(name);
        if (style == m_styles.end()) return false;
        if (name == "close") m_hasClose = true;
        // Styles may name other styles, for which apply() comes back here. One that names itself
        // would never end, so the ninth level is an error. The result is still true, as the style
        // exists and apply() need not complain as well.
        if (++m_depth > 8)
            m_messages.error(m_file, item.line, "the style " + name + " contains itself");
        else
            for (const Word& word : style->second)
                apply(item, word);
        --m_depth;
        return true;
    }

    // The meanings are tried in a fixed order: quoted, size, key=value, known word, style. A style
    // named like a known word, say "row", is thus not reached from a line, only by makeItem() for
    // the kind of that name.
    void apply(Item& item, const Word& word) {
        Look& look = item.look;
        const std::string& text = word.text;
        if (word.quoted) {
            look.properties[std::string(item.kind->name) == "input" ? "placeholder" : "text"] = text;
            return;
        }
        if (isSize(text, look.width, look.height)) return;
        size_t equals = text.find('=');
        if (equals != std::string::npos)
            return applyValue(item, text.substr(0, equals), text.substr(equals + 1));

        // Opposites write the same field, so the last one wins: "left right" ends at the right.
        // "notouch" takes back what a kind or style gave.
        static const std::map<std::string, void (*)(Look&)> kWords = {
            {"flow", [](Look& l) { l.arrangement = Arrangement::Flow; }},
            {"row", [](Look& l) { l.arrangement = Arrangement::Row; }},
            {"column", [](Look& l) { l.arrangement = Arrangement::Column; }},
            {"grid", [](Look& l) { l.arrangement = Arrangement::Grid; }},
            {"stack", [](Look& l) { l.arrangement = Arrangement::Stack; }},
            {"left", [](Look& l) { l.horizontal = -1; }},
            {"center", [](Look& l) { l.horizontal = 0; }},
            {"right", [](Look& l) { l.horizontal = 1; }},
            {"top", [](Look& l) { l.vertical = 1; }},
            {"middle", [](Look& l) { l.vertical = 0; }},
            {"bottom", [](Look& l) { l.vertical = -1; }},
            {"grow", [](Look& l) { l.grow = 1; }},
            {"spread", [](Look& l) { l.spread = true; }},
            {"line", [](Look& l) { l.ownLine = true; }},
            {"wrap", [](Look& l) { l.wrap = true; }},
            {"hidden", [](Look& l) { l.properties["visible"] = "false"; }},
            {"touch", [](Look& l) { l.properties["touch"] = "true"; }},
            {"notouch", [](Look& l) { l.properties.erase("touch"); }},
            {"dim", [](Look& l) { l.properties["bright"] = "false"; }},
            {"clip", [](Look& l) { l.properties["clip"] = "true"; }},
            {"selected", [](Look& l) { l.properties["selected"] = "true"; }},
            {"password", [](Look& l) { l.properties["password"] = "true"; }},
            {"horizontal",
             [](Look& l) {
                 l.properties["direction"] = "horizontal";
                 l.arrangement = Arrangement::Row;
             }},
        };
        auto known = kWords.find(text);
        if (known != kWords.end())
            known->second(look);
        else if (!applyStyle(item, text))
            m_messages.error(m_file, item.line, "\"" + text + "\" is neither a word nor a style");
    }

    void applyValue(Item& item, const std::string& key, const std::string& value) {
        Look& look = item.look;
        if (key == "at") {
            look.at = value;
            return;
        }
        struct Number {
            const char* key;
            float* target;
        };
        // Look keeps columns as an int, so the number is read here first. 3 stays 3, and 0 leaves
        // the setting as it was.
        float columns = 0;
        for (const Number& own : {Number{"grow", &look.grow}, Number{"margin", &look.margin},
                                  Number{"gap", &look.gap}, Number{"columns", &columns}}) {
            if (key != own.key) continue;
            char* end = nullptr;
            *own.target = std::strtof(value.c_str(), &end);
            // strtof() makes 0 of an empty text and ends at its end, so only the first test finds
            // a missing value.
            if (value.empty() || *end || *own.target < 0)
                m_messages.error(m_file, item.line, key + " takes a number, not \"" + value + "\"");
            if (columns > 0) look.columns = int(columns);
            return;
        }
        // Lets a line take back what a style set: after insets=none the property is gone, not
        // empty.
        if (value == "none")
            look.properties.erase(key);
        else
            look.properties[key] = value;
    }

    const std::string& m_file;
    const Styles& m_styles;
    Messages& m_messages;
    int m_depth = 0;
    bool m_hasClose = false;  // something in the present widget wears the style of that name
};

bool hasAnimation(const Item& item, const std::string& name) {
    for (const AnimationLine& animation : item.animations)
        if (animation.name == name) return true;
    for (const Item& child : item.children)
        if (hasAnimation(child, name)) return true;
    return false;
}

// Most windows play "Animation0" when they are shown: every file has one.
void addUsualAnimation(Item& root) {
    if (hasAnimation(root, "Animation0")) return;
    // addItem() gives a popup its window as first child. The animation goes there, and the shade
    // stays out of it.
    if (std::string(root.kind->name) == "popup")
        root.children[0].animations.push_back({"Animation0", {"pop", "in"}, root.line});
    else
        root.animations.push_back({"Animation0", {"still"}, root.line});
}

// Nobody touches what he can't see: a screen that hides what lies below keeps touches from it, too.
void keepTouches(Item& root) {
    auto& properties = root.look.properties;
    const auto background = properties.find("background");
    // Nine characters are # and eight digits, the last two for alpha: "#102030ff" is opaque. This
    // runs after all words have been applied, so "notouch" doesn't help on such a screen.
    const bool isOpaque = background != properties.end() && background->second.size() == 9 &&
                          background->second.substr(7) == "ff";
    if (std::string(root.kind->name) == "screen" && isOpaque) properties["touch"] = "true";
}

}  // namespace

void Messages::error(const std::string& file, int line, const std::string& text) {
    std::fprintf(stderr, "%s:%d: error: %s\n", file.c_str(), line, text.c_str());
    m_failed = true;
}

void Messages::remark(const std::string& file, int line, const std::string& text) {
    std::fprintf(stderr, "%s:%d: %s\n", file.c_str(), line, text.c_str());
}

// An unknown name gives null. Other results point into the table and stay good for the whole run.
const Kind* findKind(const std::string& name) {
    for (const Kind& kind : kKinds)
        if (name == kind.name) return &kind;
    return nullptr;
}

Styles readStyles(const std::string& text, const std::string& file, Messages& messages) {
    Styles styles;
    for (const lines::Line& line : lines::read(text, file)) {
        const std::vector<Word> words = split(line.text, line, messages);
        if (words.empty()) continue;
        if (words[0].text != "style" || words.size() < 2) {
            messages.error(file, line.number, "a line of a style file is: style NAME words...");
            continue;
        }
        // Lines with the same name add up: "style a row" and "style a gap=4" make one style of two
        // words. Whether the words mean anything shows only when a widget wears the style.
        auto& style = styles[words[1].text];
        style.insert(style.end(), words.begin() + 2, words.end());
    }
    return styles;
}

Item readSource(const std::string& text, const std::string& file, const Styles& styles, Messages& messages) {
    std::vector<Item> items;
    Builder builder(file, styles, messages);
    for (const Line& line : splitAll(lines::read(text, file), messages))
        if (!messages.failed()) builder.build(line, 0, items);
    // A list or range of names at the top makes several items and is refused, as is an empty file.
    // The item returned then is blank, so callers have to ask failed().
    if (items.size() != 1) {
        messages.error(file, 1, "a file describes one widget that holds all others");
        return {};
    }
    addUsualAnimation(items[0]);
    keepTouches(items[0]);
    // An element of a vector isn't moved by itself on return: without std::move the whole tree
    // would be copied.
    return std::move(items[0]);
}

}  // namespace layoutc
