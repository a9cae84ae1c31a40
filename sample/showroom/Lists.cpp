// Everything that scrolls.
#include "Room.h"
#include "engine/Button.h"
#include "engine/Find.h"
#include "engine/ListView.h"
#include "engine/PageView.h"
#include "engine/TableView.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

// Fills five cards with things that scroll: a list, a table, pages, a shelf and a map. The list
// and the table share createRow and find the label in a row by its name, so that name ties them
// together. The list makes its 30 rows at once, whereas the table asks Ranking for a cell by its
// index and lets it use old cells again. playLists then drags at fixed points of the screen, which
// have to fit the order and size of the cards in fillLists.
const std::string kStyle = "ql_resource/ui/style/";

// A row with a gem and a name; code copies it.
Panel* createRow(float width) {
    Panel* row = Panel::create();
    row->setContentSize({width, 56});
    row->setBackgroundImage(kStyle + "panel-light.png");
    row->setBackgroundNineSlice(true, {14, 14, 20, 20});
    ImageView* gem = ImageView::create("gem/blue", TextureSource::Frame);
    gem->setScale(0.6f);
    gem->setPosition(36, 28);
    row->addChild(gem);
    Text* name = Text::create("", "", 19);
    name->setAnchorPoint({0, 0.5f});
    name->setPosition(68, 28);
    name->setName("name");
    row->addChild(name);
    return row;
}

void showList(Widget* stage) {
    ListView* list = ListView::create();
    list->setContentSize({stage->getContentSize().width - 24, stage->getContentSize().height - 14});
    list->setPosition(12, 4);
    list->setItemsMargin(6);
    list->setName("list");
    // The model takes its width from the list, whose size must therefore be set by now.
    list->setItemModel(createRow(list->getContentSize().width));
    for (int i = 1; i <= 30; ++i) {
        // Each copy is changed on its own; need finds the label by the name that createRow gave
        // it.
        Widget* row = list->pushBackDefaultItem();
        need<Text>(row, "name")->setString("Hero " + std::to_string(i));
        // The list takes the touch over as soon as the finger drags.
        row->setTouchEnabled(true);
        row->setTouchHandler([](Widget* sender, TouchPhase phase) {
            if (phase == TouchPhase::Ended)
                sender->runAction(sequence({fadeTo(0.1f, 80), fadeTo(0.3f, 255)}));
        });
    }
    stage->addChild(list);
}

// A table asks for its rows when they come into view: any number of them costs the same.
class Ranking : public Node, public TableSource {
public:
    static Ranking* create(Size size) { return make<Ranking>(size); }
    bool init(Size size) {
        m_table = TableView::create(this, size);
        m_table->setTopDown(true);
        // cellSize reads m_table, so the data may be loaded only after the field is set.
        m_table->reloadData();
        m_table->setName("table");
        addChild(m_table);
        return Node::init();
    }
    int numberOfCells(TableView*) override { return 10000; }
    Size cellSize(TableView*, int) override { return {m_table->getContentSize().width, 60}; }
    // Takes a cell that is out of use if there is one, and builds a new row only if not.
    TableCell* cellAt(TableView* table, int index) override {
        TableCell* cell = table->dequeueCell();
        if (!cell) {
            cell = TableCell::create();
            cell->addChild(createRow(table->getContentSize().width));
        }
        // Set for old cells too, which still show the rank they had before. Index 0 becomes Rank 1
        // and index 9999 becomes Rank 10000.
        need<Text>(cell, "name")->setString("Rank " + std::to_string(index + 1));
        return cell;
    }

private:
    Ref<TableView> m_table;
};

void showPages(Widget* stage) {
    PageView* pages = PageView::create();
    pages->setContentSize({stage->getContentSize().width - 24, 112});
    pages->setPosition(12, 34);
    pages->setName("pages");
    for (const char* gem : {"gem/red", "gem/green", "gem/blue", "gem/violet"}) {
        Panel* page = Panel::create();
        page->setContentSize(pages->getContentSize());
        page->setBackgroundImage(kStyle + "well.png");
        page->setBackgroundNineSlice(true, {14, 14, 20, 20});
        ImageView* picture = ImageView::create(gem, TextureSource::Frame);
        picture->setPosition(page->getMiddle());
        page->addChild(picture);
        pages->addPage(page);
    }
    stage->addChild(pages);

    // Dots below tell which page is in view.
    auto showDots = [stage](PageView* view) {
        // The first call makes the dots; later ones find them by name and only change their
        // pictures.
        for (int i = 0; i < view->getPageCount(); ++i) {
            std::string name = "dot " + std::to_string(i);
            auto* dot = find<ImageView>(stage, name);
            if (!dot) {
                dot = ImageView::create();
                dot->setName(name);
                // 1.5 is the middle of the indices 0 to 3, so the four dots stand at -39, -13, 13
                // and 39 from the centre. Another number of pages needs another middle.
                dot->setPosition(stage->getMiddle().x + (float(i) - 1.5f) * 26, 16);
                stage->addChild(dot);
            }
            dot->loadTexture(kStyle + (i == view->getCurrentIndex() ? "dot-on.png" : "dot.png"));
        }
    };
    // Called once here so that the dots are there before the first turn.
    showDots(pages);
    pages->setTurnHandler(showDots);
}

void showMap(Widget* stage) {
    ScrollView* view = ScrollView::create();
    view->setDirection(Direction::Both);
    view->setContentSize({stage->getContentSize().width - 24, 140});
    view->setPosition(12, 6);
    view->setInnerSize({800, 400});
    for (const char* picture : {"showroom/sky.png", "showroom/hills.png", "showroom/trees.png"}) {
        Sprite* layer = Sprite::create(picture);
        layer->setAnchorPoint({0, 0});
        // Makes every layer as wide as the inner area, whatever the size of its file: a picture
        // 400 wide would get scale 2.
        layer->setScale(800 / layer->getContentSize().width);
        view->addChild(layer);
    }
    // Starts inside the map rather than at its corner: 330 units to the left of the view and 40
    // below it are hidden.
    view->setInnerPosition({-330, -40});
    stage->addChild(view);
}

void showShelf(Widget* stage) {
    ListView* shelf = ListView::create();
    shelf->setDirection(Direction::Horizontal);
    shelf->setContentSize({stage->getContentSize().width - 24, 80});
    shelf->setPosition(12, 38);
    shelf->setItemsMargin(8);
    // Twelve slots of 80 and eleven gaps of 8 make a shelf 1048 units long.
    for (int i = 0; i < 12; ++i) {
        const char* const gems[] = {"gem/red", "gem/green", "gem/blue", "gem/violet"};
        ImageView* slot = ImageView::create(kStyle + "panel-gold.png");
        slot->setNineSlice(true, {14, 14, 20, 20});
        slot->setContentSize({80, 80});
        ImageView* gem = ImageView::create(gems[i % 4], TextureSource::Frame);
        gem->setPosition(slot->getMiddle());
        slot->addChild(gem);
        shelf->pushBackItem(slot);
    }
    stage->addChild(shelf);
}

}  // namespace

void fillLists(Board& board) {
    showList(board.card("A list with copies of one row", 2, 3));
    Widget* ranking = board.card("A table of 10,000 rows, of which only the visible ones exist", 2, 3);
    Size size = ranking->getContentSize();
    Ranking* table = Ranking::create({size.width - 24, size.height - 14});
    table->setPosition(12, 4);
    ranking->addChild(table);
    showPages(board.card("Pages that turn one by one", 2));
    showShelf(board.card("A list from left to right", 2));
    showMap(board.card("Scrolls in both directions", 2));
}

void playLists(Driver& player) {
    player.drag({150, 200}, {150, 420}, 0.15f);   // flings the list
    player.drag({560, 200}, {560, 330}, 0.3f);    // moves the table
    player.drag({1000, 500}, {850, 500}, 0.15f);  // turns a page
    player.wait(0.5f);
}

}  // namespace showroom
