/*
 * Turns a marked-up string into a list of nodes and builds the rich text view from that list.
 * setString() hands the string to the shared loader, which cuts it into plain stretches and "<a"
 * elements, parses each element by itself and splits texts at their breaks; show() then pushes the
 * nodes anew. setPlainText() goes round the loader. The factory functions make a view that takes
 * over the looks, or also the place, of an ordinary text.
 */
#include "ui/CustomRichText.h"

#include <tinyxml2.h>

#include "base/StringHelpers.h"
#include "engine/Director.h"

using namespace engine;
using Nodes = std::list<_RICHTEXT_NODE_>;

namespace {

constexpr char kBreak = '\r';

// A text may come from anywhere. Letters of every size stay in memory, every piece keeps the name of its
// font.
constexpr float kSmallestLetters = 8, kLargestLetters = 60;
constexpr size_t kLongestFontName = 255;
constexpr int kMostPictures = 50;

// `from` must not be empty, or the search would never move on. What has been put in is not
// searched again.
void replaceAll(std::string& text, const std::string& from, const std::string& to) {
    std::string result;
    size_t at = 0;
    for (size_t found; (found = text.find(from, at)) != std::string::npos; at = found + from.size())
        result.append(text, at, found - at).append(to);
    if (at > 0) text = result.append(text, at);
}

std::string attribute(const tinyxml2::XMLElement& element, const char* name) {
    const char* value = element.Attribute(name);
    return value ? value : "";
}

// Texts may hold what would end the attribute.
std::string words(const tinyxml2::XMLElement& element, const char* name) {
    // The parser has already decoded entities once, so the last two replacements catch those
    // escaped twice: "&amp;quot;" arrives here as "&quot;" and becomes a quotation mark.
    std::string text = attribute(element, name);
    replaceAll(text, "<br>", std::string(1, kBreak));
    replaceAll(text, "&apos;", "'");
    replaceAll(text, "&quot;", "\"");
    return text;
}

// "{255,200,0}" or "[255,200,0]"; anything else is black.
Color3B readColor(const std::string& value) {
    int red = 0, green = 0, blue = 0;
    const char* format = value[0] == '[' ? "[%d,%d,%d]" : "{%d,%d,%d}";
    if (!value.empty()) std::sscanf(value.c_str(), format, &red, &green, &blue);
    return {uint8_t(red), uint8_t(green), uint8_t(blue)};
}

void readLook(const tinyxml2::XMLElement& element, _RICHTEXT_NODE_& node) {
    node.fontName = attribute(element, "fontname");
    if (node.fontName == "GameRound") node.fontName = Director::get().getDefaultFont();
    // A name that is too long is dropped, not cut, so the piece falls back to the view's font.
    if (node.fontName.size() > kLongestFontName) node.fontName.clear();
    const float size = utility::to_float(attribute(element, "fontsize"));
    // 4 becomes 8 and 100 becomes 60. Zero or less leaves the node at 0, for which show() takes
    // the view's size.
    if (size > 0) node.fontSize = std::clamp(size, kSmallestLetters, kLargestLetters);
    node.hasColor = element.Attribute("fontcolor") != nullptr;
    if (node.hasColor) node.color = readColor(attribute(element, "fontcolor"));
}

void readNode(const tinyxml2::XMLElement& element, Nodes& nodes) {
    std::string type = attribute(element, "type");
    auto has = [&](const char* name) { return element.Attribute(name) != nullptr; };
    _RICHTEXT_NODE_ node;
    if (type == "text" && has("text")) {
        node.text = words(element, "text");
        readLook(element, node);
    } else if (type == "image" && has("imagename")) {
        node.type = _RICHTEXT_NODE_::Image;
        node.imageName = attribute(element, "imagename");
    } else if (type == "button" && has("buttonname")) {
        node.type = _RICHTEXT_NODE_::Button;
        node.buttonName = words(element, "buttonname");
        readLook(element, node);
    } else if (type == "animation" && has("animationname") && has("animationcount")) {
        node.type = _RICHTEXT_NODE_::Animation;
        node.animationName = attribute(element, "animationname");
        node.animationCount = utility::to_int(attribute(element, "animationcount"));
        if (has("animationinterval"))
            node.animationInterval = utility::to_float(attribute(element, "animationinterval"));
    } else {
        return;
    }
    nodes.push_back(node);
}

// Elements may stand inside others.
void readElement(const tinyxml2::XMLElement& element, Nodes& nodes) {
    if (std::strcmp(element.Name(), "a") == 0) readNode(element, nodes);
    for (auto* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
        readElement(*child, nodes);
}

void addPlain(std::string_view text, Nodes& nodes) {
    while (true) {
        size_t end = text.find('\n');
        _RICHTEXT_NODE_ node;
        // The newline stays with its piece: "ab\ncd" gives "ab\n" and "cd", and "ab\n" gives
        // "ab\n" and an empty piece. So a text with a newline makes at least two nodes, and
        // loadFromBuffer() sends it through separateBreaks().
        node.text = std::string(text.substr(0, end == std::string_view::npos ? end : end + 1));
        nodes.push_back(node);
        if (end == std::string_view::npos) return;
        text.remove_prefix(end + 1);
    }
}

// Every break becomes a node of its own, with the looks of the text that held it.
void separateBreaks(Nodes& nodes) {
    for (auto node = nodes.begin(); node != nodes.end(); ++node) {
        if (node->type != _RICHTEXT_NODE_::Text) continue;
        const std::string text = std::exchange(node->text, "");
        _RICHTEXT_NODE_ piece = *node;
        // "one\rtwo" becomes "one", a break and "two". A break's text is one character long, as is
        // what it replaces, so adding the piece's length lands on the next unread character.
        for (size_t at = 0; at < text.size(); at += piece.text.size()) {
            piece.isLineBreak = text[at] == kBreak || text[at] == '\n';
            const size_t end = std::min(text.find_first_of("\r\n", at), text.size());
            piece.text = piece.isLineBreak ? std::string(1, kBreak) : text.substr(at, end - at);
            // The first piece takes over the node itself. The others go in behind it, and `node`
            // moves along so that the outer loop does not split them again.
            if (at == 0)
                *node = piece;
            else
                node = nodes.insert(std::next(node), piece);
        }
    }
}

}  // namespace

RichTextLoader* RichTextLoader::sharedRichTextLoader() {
    static RichTextLoader loader;
    return &loader;
}

Nodes RichTextLoader::loadFromBuffer(const std::string& markup) {
    static const std::string kStart = "<a", kEnd = "</a>";
    Nodes nodes;
    bool isMarkup = false;
    for (size_t at = 0; at < markup.size();) {
        size_t start = markup.find(kStart, at);
        if (start != at) {
            addPlain(std::string_view(markup).substr(at, start == std::string::npos ? start : start - at),
                     nodes);
            at = std::min(start, markup.size());
            continue;
        }
        size_t end = markup.find(kEnd, at);
        if (end == std::string::npos) break;  // what never ends is not shown
        end += kEnd.size();
        tinyxml2::XMLDocument document;
        // A parse error ends the reading; the nodes gathered before it stay.
        if (document.Parse(markup.data() + at, end - at) != tinyxml2::XML_SUCCESS) break;
        if (document.RootElement()) readElement(*document.RootElement(), nodes);
        isMarkup = true;
        at = end;
    }
    int pictures = 0;
    // The count is captured by reference because the algorithm may copy the predicate. Surplus
    // pictures go, the text around them remains.
    nodes.remove_if([&pictures](const _RICHTEXT_NODE_& node) {
        return node.type == _RICHTEXT_NODE_::Image && ++pictures > kMostPictures;
    });
    // A break counts only beside other nodes: "a<br>b" in a lone element becomes "ab", but with a
    // second node it becomes "a", a break and "b".
    if (nodes.size() > 1)
        separateBreaks(nodes);
    else if (isMarkup && !nodes.empty())  // an element that stands alone is one line
        replaceAll(nodes.front().text, std::string(1, kBreak), "");
    return nodes;
}

CustomRichText* CustomRichText::create(float width, float height) {
    CustomRichText* view = create();
    view->setContentSize({width, height});
    return view;
}

CustomRichText* CustomRichText::create(Text* text) {
    CustomRichText* view = create();
    if (!text) return view;
    view->copyAllFrom(text);
    // copySpecialFrom() takes the size only from another CustomRichText, so it is read from the
    // text here.
    view->m_fontSize = text->getFontSize();
    return view;
}

CustomRichText* CustomRichText::replace(Text* text) {
    CustomRichText* view = create(text);
    Node* parent = text ? text->getParent() : nullptr;
    if (!parent) return view;
    parent->addChild(view, text->getLocalZ());
    text->removeFromParent();
    return view;
}

CustomRichText* CustomRichText::replaceFromTop(Text* text) {
    // Read before replace(), which takes the text off its parent. Unlike there, the text must not
    // be null.
    const float top = text->getBoundingBox().top();
    CustomRichText* view = replace(text);
    // With the anchor at 1, y is the upper edge, so a taller view reaches further down.
    view->setAnchorPoint({view->getAnchorPoint().x, 1});
    view->setPositionY(top);
    return view;
}

bool CustomRichText::init() {
    m_fontSize = Director::get().getDefaultFontSize();
    return RichText::init();
}

void CustomRichText::copySpecialFrom(const Widget* other) {
    RichText::copySpecialFrom(other);
    auto* view = dynamic_cast<const CustomRichText*>(other);
    if (!view) return;
    m_markup = view->m_markup;
    m_nodes = view->m_nodes;
    m_fontSize = view->m_fontSize;
}

void CustomRichText::setString(const std::string& markup) {
    m_markup = markup;
    std::string text = markup;
    // A backslash followed by n becomes a real newline before the loader looks for lines; m_markup
    // keeps the string as it was given.
    replaceAll(text, "\\n", "\n");
    m_nodes = RichTextLoader::sharedRichTextLoader()->loadFromBuffer(text);
    show();
}

void CustomRichText::setPlainText(const std::string& text) {
    m_markup = text;
    m_nodes.clear();
    // Nothing is parsed, so "<a" appears as letters. An empty text leaves no node and thus an
    // empty view.
    if (!text.empty()) m_nodes.emplace_back().text = text;
    show();
}

std::string CustomRichText::getPlainText() const {
    std::string text;
    for (const _RICHTEXT_NODE_& node : m_nodes)
        text += node.isLineBreak ? "\n" : node.text;
    return text;
}

void CustomRichText::show() {
    clear();
    for (const _RICHTEXT_NODE_& node : m_nodes) {
        // The tags run on from one text to the next instead of starting again at 0.
        int tag = m_lastTag++;
        if (node.isLineBreak)
            pushCustomNode(tag, {}, 255, nullptr);
        else if (node.type == _RICHTEXT_NODE_::Text)
            pushText(tag, node.hasColor ? node.color : getColor(), 255, node.text, node.fontName,
                     node.fontSize > 0 ? node.fontSize : m_fontSize);
        else if (node.type == _RICHTEXT_NODE_::Image)
            pushImage(tag, node.hasColor ? node.color : Color3B(), 255, node.imageName);
    }
    arrange();
}
