#include "ui/FitText.h"

static const float kSmallest = 12;  // still readable on a phone

void showFitting(engine::Text* text, const std::string& words) {
    text->setString(words);
    engine::Size place = text->getTextArea();
    if (place.width <= 0 || place.height <= 0) return;
    text->setTextArea({place.width, 0});  // as high as the words need
    while (text->getContentSize().height > place.height && text->getFontSize() > kSmallest)
        text->setFontSize(text->getFontSize() - 1);
    text->setTextArea(place);
}
