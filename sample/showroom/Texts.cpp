// Texts: fonts, boxes, letters that are pictures, and texts made of pieces.
#include "Room.h"
#include "engine/RichText.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

const Color3B kGold(255, 210, 87);
const Color3B kLight(238, 241, 255);

// An action of one's own: counts the text that it runs on up to a number.
class CountTo : public IntervalAction {
public:
    static CountTo* create(float duration, int goal) { return make<CountTo>(duration, goal); }
    bool init(float duration, int goal) {
        m_goal = goal;
        return IntervalAction::init(duration);
    }
    // The fraction is cut off, so a goal of 1250 shows +625 at progress 0.5 and +1250 at 1. A
    // target that holds no text is left as it is.
    void update(float progress) override {
        auto* text = dynamic_cast<TextHolder*>(getTarget());  // written, or made of pictures
        if (text) text->setString("+" + std::to_string(int(progress * float(m_goal))));
    }

private:
    int m_goal = 0;
};

// The two lists are read side by side, so the boxes show top left, centre and bottom right, not
// all nine pairs. They start at 12, 130 and 248; the last ends at 358, inside the 364 points of a
// card that is two places wide.
void showAlignment(Widget* stage) {
    const HAlign sides[] = {HAlign::Left, HAlign::Center, HAlign::Right};
    const VAlign heights[] = {VAlign::Top, VAlign::Center, VAlign::Bottom};
    for (int i = 0; i < 3; ++i) {
        Panel* box = Panel::create();
        box->setContentSize({110, 110});
        box->setPosition(12 + float(i) * 118, 24);
        box->setBackgroundColor({0, 0, 0, 60});
        stage->addChild(box);
        Text* text = Text::create("two\nlines", "", 20);
        text->setTextArea({110, 110});
        text->setHorizontalAlignment(sides[i]);
        text->setVerticalAlignment(heights[i]);
        text->setPosition(box->getMiddle());
        box->addChild(text);
    }
}

// Letter by letter, in a frame that is as large as what stands there.
void showTyping(Widget* stage) {
    Sprite* frame = Sprite::create("ql_resource/ui/style/paper.png");
    frame->setNineSlice(true, {18, 18, 28, 28});
    frame->setPosition(stage->getMiddle());
    stage->addChild(frame);
    Text* text = Text::create("", "", 22);
    text->setColor({90, 52, 18});
    text->setPosition(stage->getMiddle());
    stage->addChild(text);
    // The timer runs on the stage that also holds the text and the frame whose pointers it copies.
    // The lambda is mutable because it carries its count of letters from tick to tick.
    stage->schedule(
        "type",
        [=, letters = size_t(0)](float) mutable {
            static const std::string kWords = "\"We ride at dawn,\nand nobody sleeps in the saddle.\"";
            // Past the end the count goes on while min() keeps the whole text standing, which
            // makes the pause.
            text->setString(kWords.substr(0, std::min(++letters, kWords.size())));
            // Measured after setString(), so that the frame fits the letters of this tick and not
            // those of the one before.
            frame->setContentSize({text->getContentSize().width + 44, text->getContentSize().height + 30});
            // 60 ticks of 0.04 seconds: the finished text stands for about 2.4 seconds before it
            // begins again with one letter.
            if (letters > kWords.size() + 60) letters = 0;
        },
        0.04f);
}

}  // namespace

// The cards take 18 places together and fill the board to the last one. For a new or a wider card
// another has to give way.
void fillTexts(Board& board) {
    Widget* sizes = board.card("Size and colour");
    // y goes down by the size and 12 more, so the three words stand at 130, 102 and 66. Only size
    // 36 is above 30 and gets the gold.
    float y = 130;
    for (float size : {16.0f, 24.0f, 36.0f}) {
        Text* text = Text::create("Heroes", "", size);
        text->setColor(size > 30 ? kGold : kLight);
        text->setPosition(sizes->getMiddle().x, y);
        y -= size + 12;
        sizes->addChild(text);
    }

    Text* outlined = Text::create("Level up!", "", 32);
    outlined->setColor(kGold);
    outlined->setOutline({90, 30, 20, 255}, 2);
    board.show("With an outline", outlined);

    showAlignment(board.card("Where the words stand in their box", 2));

    Text* story = Text::create(
        "Long texts break between words; scripts without blanks break between any two letters.", "", 18);
    story->setTextArea({340, 0});  // the height follows the words
    board.show("Wrapped at a width", story, 2);

    // Sizes are right as soon as a text is set, so that others can stand beside it.
    Widget* beside = board.card("Measured at once: the gem follows the name", 2);
    Text* name = Text::create("Sir Galant of the Lake", "", 22);
    // Anchored at its left edge, the name begins at 24 whatever its length, and its position plus
    // its width is where it ends. The place of the gem is reckoned from there.
    name->setAnchorPoint({0, 0.5f});
    name->setPosition(24, beside->getMiddle().y);
    beside->addChild(name);
    ImageView* gem = ImageView::create("gem/blue", TextureSource::Frame);
    gem->setScale(0.6f);
    gem->setPosition(name->getPositionX() + name->getContentSize().width + 26, name->getPositionY());
    beside->addChild(gem);

    BitmapText* ranks = BitmapText::create("abc", "showroom/numbers.fnt");
    board.show("Letters that are pictures", ranks);

    BitmapText* number = BitmapText::create("+0", "showroom/numbers.fnt");
    // The delay leaves the full number in view for a second before the count starts over.
    number->runAction(repeatForever(sequence({CountTo::create(1, 1250), delay(1)})));
    board.show("An action that sets the text", number);

    Text* link = Text::create("Touch me", "", 24);
    link->setTouchEnabled(true);
    link->setGrowsWhenPressed(true);
    board.show("Grows while it is held", link);

    Text* dimmed = Text::create("Locked", "", 24);
    dimmed->setColor(kGold);
    dimmed->setBright(false);
    board.show("Not bright", dimmed);

    // Pieces with looks of their own and pictures. What players write is shown as it stands.
    RichText* rich = RichText::create();
    rich->setContentSize({500, 0});
    rich->pushText(0, kLight, 255, "The knight found ", "", 20);
    rich->pushImage(0, {}, 255, "showroom/rank1.png");
    rich->pushText(0, kGold, 255, " a golden medal", "", 24);
    rich->pushText(0, kLight, 255, " and wrote home about it:", "", 20);
    rich->pushCustomNode(0, {}, 255, nullptr);  // a new line
    rich->pushText(0, {142, 224, 79}, 255, "\"<b>Dear mother</b>, 100% of it is gold!\"", "", 20);
    board.show("Pieces of text and pictures", rich, 3);
    showTyping(board.card("A frame that grows with its words", 3));
}

}  // namespace showroom
