#pragma once

#include <vector>

#include "engine/Text.h"
#include "ui/CustomRichText.h"

// Shows words that may be longer than their place: the letters get smaller until all of them fit. Only texts
// that have a size of their own in the layout have such a place.
void showFitting(engine::Text* text, const std::string& words);
// The same for marked-up words: the size they begin with, and the height that they have to get along with.
void showFitting(CustomRichText* text, const std::string& markup, float fontSize, float height);

// A marked-up description of any length. It takes the place of a layout's text, from its top on, and begins
// with letters of its size. Where the text has no height, they keep it.
class Description {
public:
    Description() = default;
    explicit Description(engine::Text* text);
    void show(const std::string& markup) const;

private:
    engine::Weak<CustomRichText> m_text;
    float m_fontSize = 0;
    float m_height = 0;
};

// For a text that has no such place, since it stands in a row or above somebody's head: what would make it
// wider is cut, and dots tell so.
void showShortened(engine::Text* text, const std::string& words, float width);

// Puts a widget behind the words that it belongs to, when these have changed. It may be their child.
void placeBehind(engine::Widget* words, engine::Widget* widget, float gap = 5);
// The same for several side by side: together they stand in the middle of the first one's parent.
void placeInRow(const std::vector<engine::Widget*>& widgets, float gap = 5);
// Or around a point of it: its origin, whatever size a layout gives it.
void placeInRowAt(const std::vector<engine::Widget*>& widgets, float gap, float middle = 0);
