// A chat: every cell is as large as its words.
#include "Room.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/TextInput.h"

using namespace engine;

namespace showroom {

namespace {

const std::string kStyle = "ql_resource/ui/style/";
constexpr float kMargin = 14;

// The words are measured before anything is drawn; the bubble around them and the cell follow.
Widget* createCell(float width, const std::string& author, const std::string& words, bool isMine) {
    RichText* text = RichText::create();
    // The words wrap at seven tenths of the cell, at 280 for a width of 400, and the height is
    // left open.
    text->setContentSize({width * 0.7f, 0});
    if (!isMine) text->pushText(0, {255, 210, 87}, 255, author + ": ", "", 19);
    text->pushText(0, isMine ? Color3B(90, 52, 18) : Color3B(238, 241, 255), 255, words, "", 19);
    Size size(text->getWidestLine() + 2 * kMargin, text->getContentHeight() + 2 * kMargin - 8);

    Panel* cell = Panel::create();
    // The cell takes the full width whatever the size of the bubble, which leaves room to put it
    // on either side.
    cell->setContentSize({width, size.height});
    ImageView* bubble = ImageView::create(kStyle + (isMine ? "paper.png" : "panel-light.png"));
    bubble->setNineSlice(true, isMine ? Rect(18, 18, 28, 28) : Rect(14, 14, 20, 20));
    bubble->setContentSize(size);
    bubble->setAnchorPoint({0, 0});
    // Own words stand at the right edge: a bubble of 228 in a cell of 400 begins at 172.
    bubble->setPosition(isMine ? width - size.width : 0, 0);
    text->setAnchorPoint({0, 1});
    // Hung by its top left corner. In a bubble 44 high the top is at 34, so text 24 high has 10
    // free above and below.
    text->setPosition(kMargin, size.height - kMargin + 4);
    bubble->addChild(text);
    cell->addChild(bubble);
    return cell;
}

// The list lies above and the input box below. Typed words and those given by fillChat take the
// same way through say.
class Chat : public Node, public EditBoxDelegate {
public:
    static Chat* create(Size size) { return make<Chat>(size); }
    bool init(Size size) {
        m_list = ListView::create();
        // The box reaches from 12 to 62 and the list begins at 74, so the 86 leave a gap of 12
        // above the list as well.
        m_list->setContentSize({size.width - 40, size.height - 86});
        m_list->setPosition(20, 74);
        m_list->setItemsMargin(10);
        addChild(m_list);

        Sprite* frame = Sprite::create(kStyle + "field.png");
        frame->setNineSlice(true, {14, 14, 20, 20});
        m_box = EditBox::create({size.width - 40, 50}, frame);
        m_box->setAnchorPoint({0, 0});
        m_box->setPosition(20, 12);
        m_box->setPlaceHolder("Write, and press Enter");
        m_box->setInputMode(EditBox::InputMode::SingleLine);
        m_box->setMaxLength(200);
        m_box->setDelegate(this);
        // playChat finds the box by this name, so the two have to change together.
        m_box->setName("chat box");
        addChild(m_box);
        return Node::init();
    }

    void say(const std::string& author, const std::string& words) {
        // An empty author means the player himself: his cell stands on the right and carries no
        // name.
        m_list->pushBackItem(createCell(m_list->getContentSize().width, author, words, author.empty()));
        m_list->refresh();
        m_list->scrollToBottom(0.3f);
    }

    void editBoxReturn(EditBox* box) override {
        // Enter in an empty box adds no cell.
        if (box->getText().empty()) return;
        say("", box->getText());
        box->setText("");
    }

private:
    Ref<ListView> m_list;
    Ref<EditBox> m_box;
};

// Width 0 never wraps: the text runs through its window.
void showTicker(Widget* stage) {
    Panel* window = Panel::create();
    window->setContentSize({stage->getContentSize().width - 24, 40});
    window->setPosition(12, stage->getMiddle().y - 20);
    window->setBackgroundColor({0, 0, 0, 90});
    // Cuts off what is outside the window, where the text begins and ends its run.
    window->setClipping(true);
    stage->addChild(window);
    RichText* news = RichText::create();
    news->pushText(0, {255, 255, 255}, 255, "The tournament begins at noon. ", "", 20);
    news->pushImage(0, {}, 255, "showroom/rank1.png");
    news->pushText(0, {255, 210, 87}, 255, " Sir Galant has won three times in a row!", "", 20);
    news->setAnchorPoint({0, 0.5f});
    window->addChild(news);
    // The text starts just beyond the right edge and has to cover the window and its own length
    // before the last of it is gone on the left.
    float from = window->getContentSize().width, way = from + news->getWidestLine();
    news->setPosition(from, 20);
    // The time grows with the way, so the speed stays at 90 a second: a window of 300 and a text
    // of 600 make a way of 900 in 10 seconds. The move is relative, so without the jump back each
    // round would begin where the last one ended.
    news->runAction(repeatForever(sequence({moveBy(way / 90, {-way, 0}), place({from, 20})})));
}

}  // namespace

void fillChat(Board& board) {
    Widget* room = board.card("Cells that are as large as their words", 4, 3);
    Chat* chat = Chat::create(room->getContentSize());
    room->addChild(chat);
    chat->say("Elin", "Who comes along to the cave?");
    chat->say("Bram",
              "I do. But the last time the dragon was awake, and we ran all the way back to the village!");
    chat->say("", "Bring a shield then.");
    chat->say("Elin", "<font size=99>100% sure</font>");  // never read as markup
    chat->say(
        "", "So am I. We meet at the old bridge when the bells ring, and whoever is late carries the gold.");

    showTicker(board.card("A ticker", 2));

    RichText* note = RichText::create();
    note->setContentSize({320, 0});
    note->pushText(0, {238, 241, 255}, 255, "Words of any size, and pictures ", "", 18);
    note->pushImage(0, {}, 255, "showroom/rank2.png");
    note->pushText(0, {142, 224, 79}, 255, " flow ", "", 28);
    note->pushText(0, {238, 241, 255}, 255, "together and break where the view ends.", "", 18);
    board.show("The height follows the words", note, 2);

    Widget* tips = board.card("The same cell in less room", 2);
    // The wrapping follows the width handed in, so the same function serves a narrower place
    // without any change.
    Widget* tip = createCell(tips->getContentSize().width - 40, "Smith",
                             "Your sword is done. Mind the edge, it is sharp!", false);
    // Half its own height below the middle, since the height is known only once the words have
    // been measured.
    tip->setPosition(20, tips->getMiddle().y - tip->getContentSize().height / 2);
    tips->addChild(tip);
}

// Sends one line the way a player would, through the box and editBoxReturn. The second one gets no
// Enter and so stays in the box.
void playChat(Driver& player) {
    player.tap("chat box");
    player.type("Not me!");
    player.key(Key::Enter);
    player.wait(2.5f);
    player.tap("chat box");
    player.type("And bring some br");
}

}  // namespace showroom
