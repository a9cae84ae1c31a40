/*
 * Makes words fit their place by shrinking or cutting them, and lines widgets up by their real
 * edges. Shrinking tries one size after the other and measures each time. The size a layout gave
 * is kept on the text itself, so that shorter words later get their large letters back. Rows are
 * built from left to right, each widget placed behind the one before.
 */
#include "ui/FitText.h"

#include <sstream>

#include "engine/Utf8.h"

namespace {

constexpr float kSmallest = 12;  // still readable on a phone

// The size that the layout gave the letters: the next words may be short again.
struct UsualSize : engine::Object {
    explicit UsualSize(float size) : size(size) {}
    const float size;
};

// The first call stores the current size, so it has to come before any shrinking; later calls
// answer that stored size, however small the letters are by then.
float usualSize(engine::Text* text) {
    if (!dynamic_cast<UsualSize*>(text->getUserObject()))
        text->setUserObject(new UsualSize(text->getFontSize()));
    return dynamic_cast<UsualSize*>(text->getUserObject())->size;
}

bool fits(const engine::Text* text, engine::Size place) {
    if (text->getContentSize().height > place.height) return false;
    // A word that is too long would be cut in two.
    engine::Font* font = engine::Font::get(text->getFontName(), text->getFontSize());
    std::istringstream words(text->getString());
    for (std::string word; words >> word;)
        for (size_t end = 0; !word.empty(); word.erase(0, end)) {
            // Each pass drops the part of the word that fits the width; 0 means that not even a
            // first part does.
            end = font->fit(word, place.width, false);
            if (end == 0) return false;
        }
    return true;
}

}  // namespace

void showFitting(engine::Text* text, const std::string& words) {
    text->setString(words);
    engine::Size place = text->getTextArea();
    if (place.width <= 0 || place.height <= 0) return;
    text->setFontSize(usualSize(text));
    text->setTextArea({place.width, 0});  // as high as the words need
    // Stops at 12 even if the words are still too high: from 20 that is at most 8 steps.
    while (!fits(text, place) && text->getFontSize() > kSmallest)
        text->setFontSize(text->getFontSize() - 1);
    text->setTextArea(place);
}

void showFitting(CustomRichText* text, const std::string& markup, float fontSize, float height) {
    // The first size is tried in any case, even one below the smallest.
    do {
        text->setFontSize(fontSize);
        text->setString(markup);
    } while (text->getContentHeight() > height && --fontSize >= kSmallest);
}

Description::Description(engine::Text* text)
    : m_fontSize(text->getFontSize()), m_height(text->getTextArea().height) {
    // The size and height are read in the initialisers, before the layout's text is replaced here.
    m_text = CustomRichText::replaceFromTop(text);
}

void Description::show(const std::string& markup) const {
    if (!m_text) return;
    if (m_height > 0)
        showFitting(m_text, markup, m_fontSize, m_height);
    else
        m_text->setString(markup);
}

void showShortened(engine::Text* text, const std::string& words, float width) {
    const engine::Font* font = engine::Font::get(text->getFontName(), text->getFontSize());
    if (font->measure(words) <= width) return text->setString(words);
    std::string fitting;
    // Grows the beginning by whole characters, measured with its dots. If "Ann..." fits and
    // "Anna..." does not, "Ann..." is shown; if not even one character fits with its dots, the
    // text becomes empty.
    for (size_t end = 0; engine::utf8::next(words, end);) {
        const std::string longer = words.substr(0, end) + "...";
        if (font->measure(longer) > width) break;
        fitting = longer;
    }
    text->setString(fitting);
}

void placeBehind(engine::Widget* words, engine::Widget* widget, float gap) {
    // A child is placed in the coordinates of the words, where their right edge is their width; a
    // neighbour in those of the common parent.
    bool isChild = widget->getParent() == words;
    float right = isChild ? words->getContentSize().width : words->getBoundingBox().right();
    // Moves by the distance between the wanted and the present left edge, so the anchor does not
    // matter. With right 120, gap 5, box at 80 and position 100, the position becomes 145 and the
    // left edge 125.
    widget->setPositionX(widget->getPositionX() + right + gap - widget->getBoundingBox().x);
}

void placeInRow(const std::vector<engine::Widget*>& widgets, float gap) {
    if (widgets.empty() || !widgets[0]->getParent()) return;
    placeInRowAt(widgets, gap, widgets[0]->getParent()->getMiddle().x);
}

void placeInRowAt(const std::vector<engine::Widget*>& widgets, float gap, float middle) {
    if (widgets.empty()) return;
    // Starts at minus one gap because the loop adds one too many: widths 40, 60 and 50 with gap 5
    // give 160. Around a middle of 200 the first left edge is then at 120.
    float width = -gap;
    for (engine::Widget* widget : widgets)
        width += widget->getBoundingBox().width + gap;
    engine::Widget* first = widgets[0];
    first->setPositionX(first->getPositionX() + middle - width / 2 - first->getBoundingBox().x);
    for (size_t i = 1; i < widgets.size(); ++i)
        placeBehind(widgets[i - 1], widgets[i], gap);
}
