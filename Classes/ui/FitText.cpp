#include "ui/FitText.h"

#include <sstream>

static const float kSmallest = 12;  // still readable on a phone

static bool fits(const engine::Text* text, engine::Size place) {
    if (text->getContentSize().height > place.height) return false;
    // A word that is too long would be cut in two.
    engine::Font* font = engine::Font::get(text->getFontName(), text->getFontSize());
    std::istringstream words(text->getString());
    for (std::string word; words >> word;)
        if (font->measure(word) > place.width) return false;
    return true;
}

void showFitting(engine::Text* text, const std::string& words) {
    text->setString(words);
    engine::Size place = text->getTextArea();
    if (place.width <= 0 || place.height <= 0) return;
    text->setTextArea({place.width, 0});  // as high as the words need
    while (!fits(text, place) && text->getFontSize() > kSmallest)
        text->setFontSize(text->getFontSize() - 1);
    text->setTextArea(place);
}
