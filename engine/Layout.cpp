#include "engine/Layout.h"

#include "engine/Button.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/LayoutAnimations.h"
#include "engine/LayoutBinary.h"
#include "engine/ListView.h"
#include "engine/Log.h"
#include "engine/PageView.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "engine/TextInput.h"

namespace engine {

namespace {

using Json = json::Value;
using json::readColor;
using json::readNumber;
using json::readNumbers;
using json::toText;
using json::view;

constexpr int kDeepest = 64;

struct Picture {
    std::string name;
    TextureSource source = TextureSource::File;
};

// A file, or "frame:" and the name of a frame from a sprite sheet.
bool readPicture(const Json& value, Picture& picture) {
    if (!value.IsString()) return false;
    constexpr std::string_view kFrame = "frame:";
    std::string_view text = view(value);
    if (text.substr(0, kFrame.size()) == kFrame) {
        picture.source = TextureSource::Frame;
        text.remove_prefix(kFrame.size());
    }
    picture.name = text;
    return true;
}

// What the value of a property has to be.
enum class Kind { Flag, Number, Whole, Pair, Rect, Text, Color, Picture, Pictures };
const char* const kKindNames[] = {"true or false", "a number",     "a whole number",
                                  "two numbers",   "four numbers", "a text",
                                  "a colour",      "a picture",    "a list of up to three pictures"};

struct Value {
    float n[4] = {0, 0, 0, 0};
    int whole = 0;
    bool flag = false;
    std::string text;
    Color4B color;
    Picture pictures[3];

    Size size() const { return {n[0], n[1]}; }
    Rect rect() const { return {n[0], n[1], n[2], n[3]}; }
    Color3B rgb() const { return {color.r, color.g, color.b}; }
};

bool readValue(const Json& json, Kind kind, Value& value) {
    switch (kind) {
        case Kind::Flag:
            value.flag = json.IsTrue();
            return json.IsBool();
        case Kind::Number:
            return readNumber(json, value.n[0]);
        case Kind::Whole:
            if (json.IsInt()) value.whole = json.GetInt();
            return json.IsInt();
        case Kind::Pair:
            return readNumbers(json, value.n, 2);
        case Kind::Rect:
            return readNumbers(json, value.n, 4);
        case Kind::Text:
            if (json.IsString()) value.text = view(json);
            return json.IsString();
        case Kind::Color:
            return readColor(json, value.color);
        case Kind::Picture:
            return readPicture(json, value.pictures[0]);
        case Kind::Pictures:
            if (!json.IsArray() || json.Size() > std::size(value.pictures)) return false;
            for (unsigned i = 0; i < json.Size(); ++i)
                if (!readPicture(json[i], value.pictures[i])) return false;
            return true;
    }
    return false;
}

HAlign toHAlign(const std::string& text) {
    return text == "left" ? HAlign::Left : text == "right" ? HAlign::Right : HAlign::Center;
}

VAlign toVAlign(const std::string& text) {
    return text == "top" ? VAlign::Top : text == "bottom" ? VAlign::Bottom : VAlign::Center;
}

// Calls a function with the widget if it is a T; answers whether it is.
template <class T, class Function>
bool with(Widget* widget, Function function) {
    T* wanted = dynamic_cast<T*>(widget);
    if (wanted) function(*wanted);
    return wanted != nullptr;
}

template <class Function>
bool always(Function function) {
    function();
    return true;
}

struct Property {
    const char* name;
    Kind kind;
    // False when this class of widgets has no such property.
    bool (*apply)(Widget* widget, const Value& value);
};

// In the order in which they are applied: pictures before the sizes that stretch them, and texts behind all
// that would arrange their letters anew.
const Property kProperties[] = {
    {"image", Kind::Picture,
     [](Widget* w, const Value& v) {
         const Picture& picture = v.pictures[0];
         return with<ImageView>(w, [&](ImageView& i) { i.loadTexture(picture.name, picture.source); }) ||
                with<LoadingBar>(w, [&](LoadingBar& b) { b.loadTexture(picture.name, picture.source); }) ||
                with<Panel>(w, [&](Panel& p) { p.setBackgroundImage(picture.name, picture.source); });
     }},
    {"images", Kind::Pictures,
     [](Widget* w, const Value& v) {
         const Picture* pictures = v.pictures;
         return with<Button>(w,
                             [&](Button& b) {
                                 if (!pictures[0].name.empty())
                                     b.loadTextureNormal(pictures[0].name, pictures[0].source);
                                 if (!pictures[1].name.empty())
                                     b.loadTexturePressed(pictures[1].name, pictures[1].source);
                                 if (!pictures[2].name.empty())
                                     b.loadTextureDisabled(pictures[2].name, pictures[2].source);
                             }) ||
                with<CheckBox>(w, [&](CheckBox& b) {
                    b.loadTextures(pictures[0].name, pictures[1].name, pictures[0].source);
                });
     }},
    {"track", Kind::Picture,
     [](Widget* w, const Value& v) {
         const Picture& picture = v.pictures[0];
         return with<LoadingBar>(w, [&](LoadingBar& b) { b.loadTrack(picture.name, picture.source); });
     }},
    {"insets", Kind::Rect,
     [](Widget* w, const Value& v) {
         return with<ImageView>(w, [&](ImageView& i) { i.setNineSlice(true, v.rect()); }) ||
                with<Button>(w, [&](Button& b) { b.setNineSlice(true, v.rect()); }) ||
                with<LoadingBar>(w, [&](LoadingBar& b) { b.setNineSlice(true, v.rect()); }) ||
                with<Panel>(w, [&](Panel& p) { p.setBackgroundNineSlice(true, v.rect()); });
     }},
    {"background", Kind::Color,
     [](Widget* w, const Value& v) {
         return with<Panel>(w, [&](Panel& p) { p.setBackgroundColor(v.color); });
     }},
    {"clip", Kind::Flag,
     [](Widget* w, const Value& v) { return with<Panel>(w, [&](Panel& p) { p.setClipping(v.flag); }); }},
    {"font", Kind::Text,
     [](Widget* w, const Value& v) {
         return with<Text>(w, [&](Text& t) { t.setFontName(v.text); }) ||
                with<BitmapText>(w, [&](BitmapText& t) { t.setFntFile(v.text); }) ||
                with<TextField>(w, [&](TextField& t) { t.setFontName(v.text); }) ||
                with<Button>(w, [&](Button& b) { b.getTitleText()->setFontName(v.text); });
     }},
    {"fontSize", Kind::Number,
     [](Widget* w, const Value& v) {
         return with<Text>(w, [&](Text& t) { t.setFontSize(v.n[0]); }) ||
                with<TextField>(w, [&](TextField& t) { t.setFontSize(v.n[0]); }) ||
                with<Button>(w, [&](Button& b) { b.getTitleText()->setFontSize(v.n[0]); });
     }},
    {"align", Kind::Text,
     [](Widget* w, const Value& v) {
         return with<Text>(w, [&](Text& t) { t.setHorizontalAlignment(toHAlign(v.text)); }) ||
                with<TextField>(w, [&](TextField& t) { t.setHorizontalAlignment(toHAlign(v.text)); });
     }},
    {"verticalAlign", Kind::Text,
     [](Widget* w, const Value& v) {
         return with<Text>(w, [&](Text& t) { t.setVerticalAlignment(toVAlign(v.text)); });
     }},
    {"titleColor", Kind::Color,
     [](Widget* w, const Value& v) { return with<Button>(w, [&](Button& b) { b.setTitleColor(v.rgb()); }); }},
    {"outline", Kind::Color,
     [](Widget* w, const Value& v) { return with<Text>(w, [&](Text& t) { t.setOutline(v.color, 2); }); }},
    {"growsWhenPressed", Kind::Flag,
     [](Widget* w, const Value& v) {
         return with<Text>(w, [&](Text& t) { t.setGrowsWhenPressed(v.flag); });
     }},
    {"size", Kind::Pair,
     [](Widget* w, const Value& v) { return always([&] { w->setContentSize(v.size()); }); }},
    {"text", Kind::Text,
     [](Widget* w, const Value& v) {
         return with<TextHolder>(w, [&](TextHolder& t) { t.setString(v.text); });
     }},
    {"placeholder", Kind::Text,
     [](Widget* w, const Value& v) {
         return with<TextField>(w, [&](TextField& t) { t.setPlaceholder(v.text); });
     }},
    {"placeholderColor", Kind::Color,
     [](Widget* w, const Value& v) {
         return with<TextField>(w, [&](TextField& t) { t.setPlaceholderColor(v.rgb()); });
     }},
    {"maxLength", Kind::Whole,
     [](Widget* w, const Value& v) {
         return with<TextField>(w, [&](TextField& t) { t.setMaxLength(v.whole); });
     }},
    {"password", Kind::Flag,
     [](Widget* w, const Value& v) {
         return with<TextField>(w, [&](TextField& t) { t.setPasswordMode(v.flag); });
     }},
    {"multiLine", Kind::Flag,
     [](Widget* w, const Value& v) {
         return with<TextField>(w, [&](TextField& t) { t.setMultiLine(v.flag); });
     }},
    {"percent", Kind::Number,
     [](Widget* w, const Value& v) {
         return with<LoadingBar>(w, [&](LoadingBar& b) { b.setPercent(v.n[0]); });
     }},
    {"fromRight", Kind::Flag,
     [](Widget* w, const Value& v) {
         return with<LoadingBar>(w, [&](LoadingBar& b) {
             b.setDirection(v.flag ? LoadingBar::Direction::RightToLeft : LoadingBar::Direction::LeftToRight);
         });
     }},
    {"selected", Kind::Flag,
     [](Widget* w, const Value& v) {
         return with<CheckBox>(w, [&](CheckBox& b) { b.setSelected(v.flag); });
     }},
    {"direction", Kind::Text,
     [](Widget* w, const Value& v) {
         return with<ScrollView>(w, [&](ScrollView& s) {
             s.setDirection(v.text == "horizontal" ? Direction::Horizontal
                            : v.text == "both"     ? Direction::Both
                                                   : Direction::Vertical);
         });
     }},
    {"bounce", Kind::Flag,
     [](Widget* w, const Value& v) {
         return with<ScrollView>(w, [&](ScrollView& s) { s.setBounce(v.flag); });
     }},
    {"inner", Kind::Pair,
     [](Widget* w, const Value& v) {
         return with<ScrollView>(w, [&](ScrollView& s) { s.setInnerSize(v.size()); });
     }},
    {"margin", Kind::Number,
     [](Widget* w, const Value& v) {
         return with<ListView>(w, [&](ListView& l) { l.setItemsMargin(v.n[0]); });
     }},

    {"name", Kind::Text, [](Widget* w, const Value& v) { return always([&] { w->setName(v.text); }); }},
    {"tag", Kind::Whole, [](Widget* w, const Value& v) { return always([&] { w->setTag(v.whole); }); }},
    {"z", Kind::Whole, [](Widget* w, const Value& v) { return always([&] { w->setLocalZ(v.whole); }); }},
    {"anchor", Kind::Pair,
     [](Widget* w, const Value& v) { return always([&] {
                                         w->setAnchorPoint({v.n[0], v.n[1]});
                                     }); }},
    {"position", Kind::Pair,
     [](Widget* w, const Value& v) { return always([&] { w->setPosition(v.n[0], v.n[1]); }); }},
    {"scale", Kind::Pair,
     [](Widget* w, const Value& v) { return always([&] { w->setScale(v.n[0], v.n[1]); }); }},
    {"rotation", Kind::Number,
     [](Widget* w, const Value& v) { return always([&] { w->setRotation(v.n[0]); }); }},
    {"color", Kind::Color, [](Widget* w, const Value& v) { return always([&] { w->setColor(v.rgb()); }); }},
    {"opacity", Kind::Whole,
     [](Widget* w, const Value& v) {
         return always([&] { w->setOpacity(uint8_t(std::clamp(v.whole, 0, 255))); });
     }},
    {"cascade", Kind::Flag,  // colour and opacity reach the children
     [](Widget* w, const Value& v) {
         return always([&] {
             w->setCascadeOpacity(v.flag);
             w->setCascadeColor(v.flag);
         });
     }},
    {"visible", Kind::Flag, [](Widget* w, const Value& v) { return always([&] { w->setVisible(v.flag); }); }},
    {"touch", Kind::Flag,
     [](Widget* w, const Value& v) { return always([&] { w->setTouchEnabled(v.flag); }); }},
    {"swallow", Kind::Flag,
     [](Widget* w, const Value& v) { return always([&] { w->setSwallowTouches(v.flag); }); }},
    {"passTouches", Kind::Flag,
     [](Widget* w, const Value& v) { return always([&] { w->setPassTouchesToParents(v.flag); }); }},
    {"bright", Kind::Flag, [](Widget* w, const Value& v) { return always([&] { w->setBright(v.flag); }); }},
};
constexpr size_t kPropertyCount = std::size(kProperties);

int findProperty(std::string_view name) {
    static const auto* indexes = [] {
        auto* map = new std::unordered_map<std::string_view, int>;
        for (size_t i = 0; i < kPropertyCount; ++i)
            map->emplace(kProperties[i].name, int(i));
        return map;
    }();
    auto found = indexes->find(name);
    return found == indexes->end() ? -1 : found->second;
}

Widget* createWidget(std::string_view className) {
    struct Class {
        std::string_view name;
        Widget* (*create)();
    };
    // A new kind of widget is a class with createEmpty() and copySpecialFrom(), and
    //   a line here, and its properties above;
    //   its word in layouts: kKinds in sample/tools/layoutc/Source.cpp, and how its size follows from its
    //     content in Write.cpp;
    //   its row in docs/layouts.md;
    //   a sight of it in sample/showroom/Widgets.cpp.
    // What shows words is a TextHolder: windows and play scripts then know how to fill and read it.
    static const Class kClasses[] = {
        {"Panel", [] { return (Widget*)Panel::create(); }},
        {"Text", [] { return (Widget*)Text::create(); }},
        {"ImageView", [] { return (Widget*)ImageView::create(); }},
        {"Button", [] { return (Widget*)Button::create(); }},
        {"BitmapText", [] { return (Widget*)BitmapText::create(); }},
        {"LoadingBar", [] { return (Widget*)LoadingBar::create(); }},
        {"CheckBox", [] { return (Widget*)CheckBox::create(); }},
        {"TextField", [] { return (Widget*)TextField::create(); }},
        {"ScrollView", [] { return (Widget*)ScrollView::create(); }},
        {"ListView", [] { return (Widget*)ListView::create(); }},
        {"PageView", [] { return (Widget*)PageView::create(); }},
        {"Widget", [] { return Widget::create(); }},
    };
    for (const Class& known : kClasses)
        if (known.name == className) return known.create();
    return nullptr;
}

// Makes the widgets of one file. The first damage ends it, with one log line.
class Builder {
public:
    Builder(const std::string& path) : m_path(path), m_animations(std::make_shared<LayoutAnimations>()) {}

    Widget* build(const Json& file) {
        if (!file.IsObject() || !file.HasMember("root")) return failed("it has no \"root\"");
        if (file.HasMember("animations") && !readAnimations(file["animations"])) return nullptr;
        Widget* root = buildWidget(file["root"], 0);
        if (!root) return nullptr;
        m_animations->root = root;
        if (!m_animations->animations.empty()) LayoutAnimations::add(m_path, m_animations);
        return root;
    }

private:
    bool fail(const std::string& cause) {
        log("%s: the layout is damaged, %s", m_path.c_str(), cause.c_str());
        return false;
    }
    Widget* failed(const std::string& cause) {
        fail(cause);
        return nullptr;
    }

    // "animations": {"Animation0": {"seconds": 0.3, "loop": true}}
    bool readAnimations(const Json& list) {
        if (!list.IsObject()) return fail("\"animations\" has to be an object");
        for (const auto& member : list.GetObject()) {
            LayoutAnimations::Animation& animation = m_animations->animations.emplace_back();
            animation.name = toText(member.name);
            if (!member.value.IsObject()) return fail("animation " + animation.name + " is no object");
            for (const auto& setting : member.value.GetObject()) {
                Value value;
                if (view(setting.name) == "seconds" && readValue(setting.value, Kind::Number, value))
                    animation.seconds = value.n[0];
                else if (view(setting.name) == "loop" && readValue(setting.value, Kind::Flag, value))
                    animation.loop = value.flag;
                else
                    return fail("animation " + animation.name + " has a wrong " + toText(setting.name));
            }
        }
        return true;
    }

    Widget* buildWidget(const Json& json, int depth) {
        if (!json.IsObject()) return failed("a widget is no object");
        if (depth > kDeepest) return failed("its widgets are nested too deeply");
        const Json* values[kPropertyCount] = {};
        const Json* children = nullptr;
        const Json* animations = nullptr;
        std::string_view className = "Panel";
        for (const auto& member : json.GetObject()) {
            std::string_view key = view(member.name);
            int property = findProperty(key);
            if (property >= 0)
                values[property] = &member.value;
            else if (key == "children")
                children = &member.value;
            else if (key == "animations")
                animations = &member.value;
            else if (key == "class" && member.value.IsString())
                className = view(member.value);
            else
                log("%s: no widget has a property \"%s\"", m_path.c_str(), toText(member.name).c_str());
        }

        Widget* widget = createWidget(className);
        if (!widget) {
            log("%s: there are no widgets of the class %s", m_path.c_str(), std::string(className).c_str());
            widget = Widget::create();
        }
        for (size_t i = 0; i < kPropertyCount; ++i) {
            if (!values[i]) continue;
            const Property& property = kProperties[i];
            Value value;
            if (!readValue(*values[i], property.kind, value))
                return failed(std::string("\"") + property.name + "\" of " + describe(json) + " has to be " +
                              kKindNames[int(property.kind)]);
            if (!property.apply(widget, value))
                log("%s: a %s has no property \"%s\"", m_path.c_str(), std::string(className).c_str(),
                    property.name);
        }
        if (children && !addChildren(widget, *children, json, depth)) return nullptr;
        if (animations && !addTracks(widget, *animations, json)) return nullptr;
        return widget;
    }

    bool addChildren(Widget* widget, const Json& children, const Json& json, int depth) {
        if (!children.IsArray()) return fail("the children of " + describe(json) + " are no list");
        ListView* list = dynamic_cast<ListView*>(widget);
        PageView* pages = dynamic_cast<PageView*>(widget);
        for (const Json& item : children.GetArray()) {
            Widget* child = buildWidget(item, depth + 1);
            if (!child) return false;
            if (list)
                list->pushBackItem(child);
            else if (pages)
                pages->addPage(child);
            else
                widget->addChild(child);
        }
        if (list) list->refresh();
        return true;
    }

    // "animations": {"Animation0": {"position": [[0, 100, 50], [0.3, 100, 200, "backOut"]]}}
    bool addTracks(Widget* widget, const Json& animations, const Json& json) {
        if (!animations.IsObject()) return fail("the animations of " + describe(json) + " are no object");
        for (const auto& member : animations.GetObject()) {
            auto animation = std::find_if(m_animations->animations.begin(), m_animations->animations.end(),
                                          [&](const auto& known) { return known.name == view(member.name); });
            if (animation == m_animations->animations.end() || !member.value.IsObject())
                return fail(describe(json) + " moves in an unknown animation " + toText(member.name));
            for (const auto& moved : member.value.GetObject()) {
                LayoutAnimations::Track track;
                track.widget = widget;
                if (!readTrack(moved.name, moved.value, track))
                    return fail("the \"" + toText(moved.name) + "\" keys of " + describe(json) + " in " +
                                animation->name + " are wrong");
                animation->seconds = std::max(animation->seconds, track.keys.back().time);
                animation->tracks.push_back(std::move(track));
            }
        }
        return true;
    }

    // Each key is [time, values..., how it gets there].
    static bool readTrack(const Json& name, const Json& keys, LayoutAnimations::Track& track) {
        using Moves = LayoutAnimations::Moves;
        struct Form {
            std::string_view name;
            Moves moves;
            unsigned numbers;
        };
        static const Form kForms[] = {{"position", Moves::Position, 2},
                                      {"scale", Moves::Scale, 2},
                                      {"rotation", Moves::Rotation, 1},
                                      {"opacity", Moves::Opacity, 1},
                                      {"color", Moves::Color, 1}};
        const Form* form = std::find_if(std::begin(kForms), std::end(kForms),
                                        [&](const Form& known) { return known.name == view(name); });
        if (form == std::end(kForms) || !keys.IsArray() || keys.Empty()) return false;
        track.moves = form->moves;
        for (const Json& json : keys.GetArray()) {
            unsigned size = 1 + form->numbers;
            if (!json.IsArray() || json.Size() < size || json.Size() > size + 1) return false;
            LayoutAnimations::Key key;
            if (!readNumber(json[0], key.time)) return false;
            if (key.time < 0 || (!track.keys.empty() && key.time <= track.keys.back().time)) return false;
            Color4B color;
            if (form->moves == Moves::Color) {
                if (!readColor(json[1], color)) return false;
                key.numbers[0] = color.r;
                key.numbers[1] = color.g;
                key.numbers[2] = color.b;
            }
            for (unsigned i = 0; i < form->numbers && form->moves != Moves::Color; ++i) {
                if (!readNumber(json[i + 1], key.numbers[i])) return false;
            }
            if (json.Size() > size && (!json[size].IsString() || !findEasing(toText(json[size]), key.easing)))
                return false;
            track.keys.push_back(key);
        }
        return true;
    }

    static std::string describe(const Json& widget) {
        auto name = widget.FindMember("name");
        bool named = name != widget.MemberEnd() && name->value.IsString();
        return named ? "\"" + toText(name->value) + "\"" : "a widget without a name";
    }

    const std::string& m_path;
    std::shared_ptr<LayoutAnimations> m_animations;
};

}  // namespace

namespace layout {

Widget* load(const std::string& path) {
    std::optional<std::string> bytes = Files::get().read(path);
    if (bytes) return loadFromBytes(*bytes, path);
    log("%s: there is no such layout", path.c_str());
    return nullptr;
}

Widget* loadFromBytes(const std::string& bytes, const std::string& path) {
    rapidjson::Document document;
    if (layoutbinary::isBinary(bytes)) {
        if (const char* cause = layoutbinary::decode(bytes, document)) {
            log("%s: the layout is damaged, %s", path.c_str(), cause);
            return nullptr;
        }
    } else if (!json::parse(bytes, path, "layout", document)) {
        return nullptr;
    }
    return Builder(path).build(document);
}

std::string toBinary(const std::string& text, const std::string& path) {
    rapidjson::Document document;
    return json::parse(text, path, "layout", document) ? layoutbinary::encode(document) : "";
}

}  // namespace layout

}  // namespace engine
