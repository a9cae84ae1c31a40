/*
 * Turns a tree of placed widgets into the JSON text of a layout, and measures single widgets by
 * letting the engine load such a text. write() needs places and shrink factors already set:
 * describe() walks down the tree, gives the widgets their properties, anchors, sizes, positions
 * and tracks, and collects the animation names. naturalSize() takes the shorter way through
 * writeAlone(), which uses no places, and remembers sizes by that text. Both ways share
 * addProperties(), so for the same shrink a widget is measured with the font size it is written
 * with.
 */
#include <rapidjson/document.h>
#include <rapidjson/prettywriter.h>

#include "Arrange.h"
#include "engine/Layout.h"

namespace layoutc {

namespace {

using engine::Rect;
using engine::Size;
using engine::Vec2;
using rapidjson::Value;

constexpr float kSmallestText = 0.6f;  // as a share of its size: below it nobody can read it

// Turns placed widgets into the values of a layout file.
class Writer {
public:
    // Keeps references only, so the file name and the messages must outlive the Writer. One Writer
    // makes one document: a second call would add "root" again. The document has to become an
    // object before members can be added.
    Writer(const std::string& file, Messages& messages) : m_file(file), m_messages(messages) {
        m_document.SetObject();
    }

    std::string write(const Item& root) {
        // Comes first because describe() fills m_animations on its way down, and the loop below
        // reads it.
        Value widget = describe(root, nullptr, false);
        Value animations(rapidjson::kObjectType);
        for (const auto& [name, loops] : m_animations) {
            Value settings(rapidjson::kObjectType);
            if (loops) add(settings, "loop", Value(true));
            add(animations, name, std::move(settings));
        }
        add(m_document, "animations", std::move(animations));
        add(m_document, "root", std::move(widget));
        return toText();
    }

    std::string writeAlone(const Item& item, float width, float shrink) {
        Value widget(rapidjson::kObjectType);
        addProperties(widget, item, shrink);
        if (width > 0) add(widget, "size", numbers({width, 0}));
        add(m_document, "root", std::move(widget));
        return toText();
    }

private:
    // Whole numbers come out without decimals because number() stored them as integers; the others
    // get two decimals at most.
    std::string toText() {
        rapidjson::StringBuffer buffer;
        rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(buffer);
        writer.SetIndent(' ', 1);
        writer.SetFormatOptions(rapidjson::kFormatSingleLineArray);
        writer.SetMaxDecimalPlaces(2);
        m_document.Accept(writer);
        return buffer.GetString() + std::string("\n");
    }

    // The name is copied into the document's allocator; the value is moved in, so nothing here
    // refers to the caller's strings.
    void add(Value& object, const std::string& name, Value value) {
        object.AddMember(text(name), value, m_document.GetAllocator());
    }
    Value text(const std::string& text) {
        return Value(text.data(), rapidjson::SizeType(text.size()), m_document.GetAllocator());
    }
    // The limit keeps the conversion within the range of int: 12.0 becomes 12, while 0.5 stays a
    // float.
    Value number(float number) {
        return number == std::floor(number) && std::fabs(number) < 1e9f ? Value(int(number)) : Value(number);
    }
    Value numbers(const std::vector<float>& list) {
        Value array(rapidjson::kArrayType);
        for (float n : list)
            array.PushBack(number(n), m_document.GetAllocator());
        return array;
    }

    // Properties are given as words; what they look like says what they are.
    Value convert(const std::string& key, const std::string& word) {
        // These stay text whatever they look like, so a label "100" or "true" doesn't turn into a
        // number or a truth value.
        if (key == "text" || key == "placeholder" || key == "font") return text(word);
        if (word == "true" || word == "false") return Value(word == "true");
        std::vector<std::string> pieces;
        // Runs up to and including the end of the word, so "1," gives "1" and an empty piece, and
        // an empty word gives one empty piece.
        for (size_t at = 0; at <= word.size();) {
            size_t end = std::min(word.find(',', at), word.size());
            pieces.push_back(word.substr(at, end - at));
            at = end + 1;
        }
        // Becomes a list even when there is only one name.
        if (key == "images") {
            Value array(rapidjson::kArrayType);
            for (const std::string& piece : pieces)
                array.PushBack(text(piece), m_document.GetAllocator());
            return array;
        }
        std::vector<float> list;
        for (const std::string& piece : pieces) {
            char* end = nullptr;
            list.push_back(std::strtof(piece.c_str(), &end));
            // One piece that isn't wholly a number makes the entire word text again: "12px" and
            // "1,,2" are kept as written, "1,2" becomes [1, 2].
            if (piece.empty() || *end) return text(word);
        }
        // A single factor counts for both axes: "2" becomes [2, 2].
        if (key == "scale" && list.size() == 1) list.push_back(list[0]);
        return list.size() == 1 ? number(list[0]) : numbers(list);
    }

    void addProperties(Value& widget, const Item& item, float shrink) {
        add(widget, "class", text(item.kind->className));
        if (!item.name.empty()) add(widget, "name", text(item.name));
        // The map is sorted by key, so equal properties give equal text, which naturalSize()
        // relies on to find a known size again.
        for (const auto& [key, word] : item.look.properties) {
            Value value = convert(key, word);
            // Size 30 becomes 24 at a shrink of 0.8, but at 0.5 the floor of 0.6 applies and it
            // becomes 18.
            if (key == "fontSize" && value.IsNumber())
                value = number(std::round(value.GetFloat() * std::max(shrink, kSmallestText)));
            add(widget, key, std::move(value));
        }
    }

    // The result lives in this document's allocator. "fades" says whether a widget further up
    // fades; it is passed on to the children, together with this widget's own fading.
    Value describe(const Item& item, const Item* holder, bool fades) {
        const std::string className = item.kind->className;
        const Look& look = item.look;
        bool isText = className == "Text", isDigits = className == "BitmapText";
        bool isHolder = std::string(item.kind->name) == "holder";
        // Here, in turns() and in move() the first word is read unchecked, so an animation line
        // must have at least one.
        for (const AnimationLine& animation : item.animations)
            fades = fades || animation.words[0] == "fade";
        Value widget(rapidjson::kObjectType);
        addProperties(widget, item, item.shrink);

        // A text that grows with its words keeps to the side where it stands.
        Vec2 anchor(0.5f, 0.5f);
        // A text has a box of its own if it wraps or if both width and height are given; with only
        // one of them it still grows with its words.
        bool hasBox = isText && (look.wrap || (look.width.kind != Length::FromContent &&
                                               look.height.kind != Length::FromContent));
        if (isText || className == "TextField") {
            const char* const kSides[] = {"left", "center", "right"};
            // The index needs horizontal to be -1, 0 or 1.
            if (look.horizontal != 0 || isText) add(widget, "align", text(kSides[look.horizontal + 1]));
            if (hasBox && !look.wrap && !look.properties.count("verticalAlign"))
                add(widget, "verticalAlign", text("center"));
        }
        // Left, centre and right give 0, 0.5 and 1. A right-aligned text at x 100 with width 60 is
        // thus pinned at 160 and grows to the left.
        if ((isText && !hasBox) || isDigits) anchor.x = (1 + float(look.horizontal)) / 2;
        bool isPanel = item.kind->holds || isHolder;
        // Panels are placed by their lower-left corner, unless they turn or grow and need the
        // middle.
        if (isPanel && !turns(item)) anchor = {};
        // Written only where it differs from 0 for panels and from 0.5 for the rest.
        if (isPanel ? anchor.x > 0 : anchor.x != 0.5f) add(widget, "anchor", numbers({anchor.x, anchor.y}));

        Rect place = item.place;
        // Shrinks to a point in the middle of its place, so the position below is that middle
        // whatever the anchor is.
        if (isHolder) place = {place.center(), Size()};
        if (isText && look.wrap)
            add(widget, "size", numbers({place.width, 0}));
        else if (isPanel || hasBox || (!isText && !isDigits))
            add(widget, "size", numbers({place.width, place.height}));
        // Children of these two get no position of their own.
        bool isListed = holder && (std::string(holder->kind->className) == "ListView" ||
                                   std::string(holder->kind->className) == "PageView");
        Vec2 position(place.x + place.width * anchor.x, place.y + place.height * anchor.y);
        if (!isListed && position != Vec2()) add(widget, "position", numbers({position.x, position.y}));
        if (className == "ListView" && look.gap > 0)
            add(widget, "margin", number(std::round(look.gap * item.shrink)));
        if (className == "ScrollView") add(widget, "inner", numbers({item.inner.width, item.inner.height}));
        if (fades && (!item.children.empty() || !item.animations.empty()))
            add(widget, "cascade", Value(true));

        Value tracks(rapidjson::kObjectType);
        for (const AnimationLine& animation : item.animations) {
            // The position already includes the anchor, so slides end exactly where the widget
            // stands. The root has no holder and slides by its own size.
            Value track = move(item, animation, position, holder ? holder->place : item.place);
            bool isKnown = tracks.HasMember(animation.name.c_str());
            if (!isKnown) {
                add(tracks, animation.name, std::move(track));
                continue;
            }
            // Several lines may describe one animation: a fade and a slide of the same name put
            // "opacity" and "position" side by side under it.
            for (auto& moved : track.GetObject())
                tracks[animation.name.c_str()].AddMember(moved.name, moved.value, m_document.GetAllocator());
        }
        if (tracks.MemberCount() > 0) add(widget, "animations", std::move(tracks));

        Value children(rapidjson::kArrayType);
        for (const Item& child : item.children)
            if (*child.kind->className)
                children.PushBack(describe(child, &item, fades), m_document.GetAllocator());
        if (!children.Empty()) add(widget, "children", std::move(children));
        return widget;
    }

    // What grows or turns does so about its middle; code shrinks the "root" of pop-ups.
    static bool turns(const Item& item) {
        return item.name == "root" || std::any_of(item.animations.begin(), item.animations.end(),
                                                  [](const AnimationLine& animation) {
                                                      const std::string& what = animation.words[0];
                                                      return what == "pop" || what == "pulse" ||
                                                             what == "spin";
                                                  });
    }

    // "pop in", "pop out", "fade in", "fade out", "slide in left", "slide out bottom", "pulse", "spin" or
    // "still", then seconds, "after=SECONDS" and "loop"; "from=0.8" for a pop that doesn't begin with
    // nothing.
    Value move(const Item& item, const AnimationLine& animation, Vec2 place, Rect holder) {
        // Returns one list of keys for each animated property. "place" is where the widget rests,
        // and the size of "holder" is how far a slide goes. Words that don't fit are reported, and
        // the rest of the line still counts.
        const std::string& what = animation.words[0];
        bool out = false, loop = false;
        float seconds = 0, after = 0, smallest = 0;
        Vec2 away;
        bool isSlide = what == "slide";
        for (size_t i = 1; i < animation.words.size(); ++i) {
            const std::string& word = animation.words[i];
            char* end = nullptr;
            float value = std::strtof(word.c_str(), &end);
            // A bare number must be above 0; a later one replaces an earlier one.
            if (!word.empty() && !*end && value > 0)
                seconds = value;
            else if (word == "in" || word == "out")
                out = word == "out";
            else if (word == "loop")
                loop = true;
            else if (std::sscanf(word.c_str(), "after=%f", &value) == 1 && value >= 0)
                after = value;
            else if (what == "pop" && std::sscanf(word.c_str(), "from=%f", &value) == 1 && value >= 0)
                smallest = value;
            else if (isSlide && (word == "left" || word == "right"))
                away.x = word == "left" ? -holder.width : holder.width;
            else if (isSlide && (word == "bottom" || word == "top"))
                away.y = word == "bottom" ? -holder.height : holder.height;
            else
                m_messages.error(m_file, animation.line,
                                 "\"" + word + "\" says nothing about how to " + what);
        }
        // The name is entered even when it doesn't loop; one line with "loop" makes the animation
        // loop for the whole layout.
        m_animations[animation.name] |= loop;

        Value tracks(rapidjson::kObjectType);
        // A key is the time, then the values, then the easing. The first key gets no easing, as
        // nothing leads up to it.
        auto track = [&](const char* property, const std::vector<std::vector<float>>& keys,
                         const char* easing) {
            Value list(rapidjson::kArrayType);
            for (const std::vector<float>& key : keys) {
                Value entry = numbers(key);
                if (&key != &keys[0] && easing) entry.PushBack(text(easing), m_document.GetAllocator());
                list.PushBack(entry, m_document.GetAllocator());
            }
            add(tracks, property, std::move(list));
        };
        // Seconds are a duration, not an end: "pop in 0.3 after=0.5" runs from 0.5 to 0.8. Without
        // seconds the usual duration counts.
        auto last = [&](float usual) { return after + (seconds > 0 ? seconds : usual); };
        if (what == "pop") {
            float from = out ? 1 : smallest, to = out ? smallest : 1, end = last(0.28f);
            track("scale", {{after, from, from}, {end, to, to}}, out ? "backIn" : "backOut");
        } else if (what == "fade") {
            track("opacity", {{after, out ? 255.0f : 0.0f}, {last(0.3f), out ? 0.0f : 255.0f}}, nullptr);
        } else if (isSlide) {
            if (away == Vec2())
                m_messages.error(m_file, animation.line, "slide needs a side: left, right, top or bottom");
            // Sliding in from the left, with a holder 800 wide and a resting x of 100, goes from
            // -700 to 100; sliding out goes the other way.
            Vec2 from = out ? place : place + away, to = out ? place + away : place;
            track("position", {{after, from.x, from.y}, {last(0.3f), to.x, to.y}},
                  out ? "sineIn" : "sineOut");
        } else if (what == "pulse") {
            float end = last(1);
            track("scale", {{after, 1, 1}, {(after + end) / 2, 1.06f, 1.06f}, {end, 1, 1}}, "sineInOut");
        } else if (what == "spin") {
            // Without easing the turn keeps one speed, and 360 meets 0 again when it loops.
            track("rotation", {{after, 0}, {last(2), 360}}, nullptr);
        } else if (what != "still") {
            // "still" passes without a message and gives an empty set of tracks under its name.
            m_messages.error(m_file, animation.line, "there is no animation \"" + what + "\"");
        }
        return tracks;
    }

    const std::string& m_file;
    Messages& m_messages;
    rapidjson::Document m_document;
    std::map<std::string, bool> m_animations;  // by name: does it loop?
};

}  // namespace

// Problems go to the messages; the text is returned even if there were some.
std::string write(const Item& root, const std::string& file, Messages& messages) {
    return Writer(file, messages).write(root);
}

// A width above 0 is written as the widget's width, with a height of 0, as describe() does for
// wrapped texts. Kinds without a class take no room.
Size naturalSize(const Item& item, float width, float shrink) {
    if (!*item.kind->className) return {};
    Messages messages;
    std::string description = Writer("", messages).writeAlone(item, width, shrink);
    static std::map<std::string, Size> known;
    // The description is the key, so equal widgets are loaded once per run. The entry starts as an
    // empty size and keeps it if loading gives no widget, so a failure isn't tried again.
    auto found = known.emplace(description, Size());
    if (found.second) {
        engine::Widget* widget = engine::layout::loadFromBytes(description, "a widget alone");
        if (widget) found.first->second = widget->getContentSize();
    }
    Size size = found.first->second;
    // Pictures shrink with everything else; texts have a smallest size of their own and were measured with
    // it.
    bool isText = std::string(item.kind->className) == "Text";
    // A picture of 200 by 100 at a shrink of 0.5 counts as 100 by 50; for a text the shrink is
    // already in the font size and must not be applied twice.
    return isText ? size : Size(size.width * shrink, size.height * shrink);
}

}  // namespace layoutc
