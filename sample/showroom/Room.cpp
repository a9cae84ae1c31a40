/*
 * Finds room for cards on a page and builds them. card() searches the grid of places row by row,
 * marks what it takes in m_taken and hangs a panel with its caption into the page. show() goes
 * through card() and centres a node in the part above the caption. The order of the calls
 * therefore decides where a card lands.
 */
#include "Room.h"

#include "engine/Log.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

constexpr int kColumns = 6;
constexpr int kRows = 3;
constexpr float kWidth = 178;
constexpr float kHeight = 183;
constexpr float kGap = 8;
// The lower left corner of a card. Rows count from the top while y grows upwards, so the lowest
// row that is covered decides: column 2, row 0, one row high gives 14 + 2 * 186 = 386 and 10 + 2 *
// 191 = 392.
Vec2 corner(int column, int row, int rows) {
    return {14 + float(column) * (kWidth + kGap), 10 + float(kRows - row - rows) * (kHeight + kGap)};
}

}  // namespace

Widget* Board::card(const std::string& caption, int columns, int rows) {
    auto isFree = [&](int column, int row) {
        for (int y = row; y < row + rows; ++y)
            for (int x = column; x < column + columns; ++x)
                if (y >= kRows || x >= kColumns || m_taken[y][x]) return false;
        return true;
    };
    int place = 0;
    while (place < kRows * kColumns && !isFree(place % kColumns, place / kColumns))
        ++place;
    // place is 18 then, which makes column 0 and row 3: nothing is marked, and the card is still
    // built, but below the page at y = 10 - rows * 191.
    if (place == kRows * kColumns) log("%s: the board is full", caption.c_str());
    int column = place % kColumns, row = place / kColumns;
    for (int y = row; y < std::min(row + rows, kRows); ++y)
        std::fill_n(&m_taken[y][column], std::min(columns, kColumns - column), true);

    Panel* card = Panel::create();
    card->setContentSize({float(columns) * (kWidth + kGap) - kGap, float(rows) * (kHeight + kGap) - kGap});
    card->setPosition(corner(column, row, rows));
    card->setBackgroundImage("ql_resource/ui/style/panel.png");
    card->setBackgroundNineSlice(true, {14, 14, 20, 20});
    m_page->addChild(card);

    Text* words = Text::create(caption, "", 15);
    words->setTextArea({card->getContentSize().width - 16, 0});
    words->setAnchorPoint({});
    words->setPosition(8, 7);
    words->setColor({202, 222, 232});
    card->addChild(words, 1);

    Widget* stage = Widget::create();
    float foot = 7 + words->getContentSize().height;
    stage->setContentSize({card->getContentSize().width, card->getContentSize().height - foot});
    stage->setPosition(0, foot);
    card->addChild(stage);
    return stage;
}

Widget* Board::show(const std::string& caption, Node* node, int columns, int rows) {
    Widget* stage = card(caption, columns, rows);
    if (node) node->setPosition(stage->getMiddle());
    stage->addChild(node);
    return stage;
}

}  // namespace showroom
