#pragma once

#include <string>

#include "engine/Actions.h"
#include "engine/Driver.h"
#include "engine/Widget.h"

// The show room has a page for each kind of thing that the engine does. The sources of the pages are
// examples: look up here how something is done. Their pictures and files are described in this folder, too.
namespace showroom {

// The cards of a page, six side by side in three rows. New ones take the first place that is free.
class Board {
public:
    explicit Board(engine::Node* page) : m_page(page) {}

    // A card that covers so many places, with a caption at its foot. Answers the part above that.
    engine::Widget* card(const std::string& caption, int columns = 1, int rows = 1);
    // The same with something in its middle.
    engine::Widget* show(const std::string& caption, engine::Node* node, int columns = 1, int rows = 1);

private:
    engine::Node* m_page;
    bool m_taken[3][6] = {};
};

struct Page {
    const char* name;
    void (*fill)(Board& board);
    // What a player does before a picture of the page is taken.
    void (*play)(engine::Driver& player) = nullptr;
};

void fillPictures(Board& board);
void fillTexts(Board& board);
void fillWidgets(Board& board);
void playWidgets(engine::Driver& player);
void fillLists(Board& board);
void playLists(engine::Driver& player);
void fillWindow(Board& board);
void fillFighters(Board& board);
void playFighters(engine::Driver& player);
void fillChat(Board& board);
void playChat(engine::Driver& player);
void fillMotion(Board& board);
void fillEffects(Board& board);
void playEffects(engine::Driver& player);
void fillDrawing(Board& board);

// The file of the flash that shows a hit. It is written when somebody asks for it first.
std::string hitEffect();

}  // namespace showroom
