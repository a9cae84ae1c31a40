// Written text: sizes, line breaks, rich text and letters that are pictures.
#include <SDL.h>

#include <thread>

#include "engine/Clock.h"
#include "engine/Font.h"
#include "engine/Loading.h"
#include "engine/RichText.h"
#include "engine/Text.h"
#include "tests/engine/LogLines.h"
#include "tests/engine/Screen.h"

using namespace engine;

namespace {

// The yardstick of these tests: one line in the default font at the default size, which is 20.
float widthOf(const std::string& text) {
    return Text::create(text)->getContentSize().width;
}

}  // namespace

TEST(Texts, AreMeasuredAsSoonAsTheyChange) {
    Driver player;
    Text* text = Text::create("88");
    float line = text->getContentSize().height;
    EXPECT_GT(text->getContentSize().width, 10);
    EXPECT_GE(line, 20);
    // Hidden, so that the new width can't come from drawing.
    text->setVisible(false);
    text->setString("8888");
    EXPECT_FLOAT_EQ(text->getContentSize().width, 2 * widthOf("88"));
    text->setFontSize(40);
    // Twice the letters at twice the default size make four times the width. Widths of letters
    // don't scale exactly, hence the tolerance.
    EXPECT_NEAR(text->getContentSize().width, 4 * widthOf("88"), 5);

    // Bytes that form no whole letter are left out of the measure. shownAs is the widest line
    // alone, and even an empty text is as high as one line.
    const struct {
        const char* text;
        const char* shownAs;
        int lines;
    } cases[] = {
        {"A\xE4\xB8", "A", 1},  // cut within its last letter
        {"\xF0\x9F", "", 1},
        {"A\x80\xC0Z", "AZ", 1},
        {"AAA\rA", "AAA", 2},  // the line break of language texts
        {"A\r\nAAA", "AAA", 2},
        {"AAA\n\nA", "AAA", 3},
        {"", "", 1},
    };
    for (const auto& c : cases) {
        text = Text::create(c.text);
        EXPECT_EQ(text->getLineCount(), c.lines) << c.text;
        EXPECT_FLOAT_EQ(text->getContentSize().width, widthOf(c.shownAs)) << c.text;
        EXPECT_FLOAT_EQ(text->getContentSize().height, line * float(c.lines)) << c.text;
    }
}

TEST(Texts, TakeTheDefaultFontForWhateverIsNoFont) {
    Driver player;
    Size size = Text::create("Hero 42")->getContentSize();
    // A path, the name of a font family, and a file that does exist but holds C++. The text is
    // measured in the default font but goes on giving the name it was asked for.
    for (const char* font : {"ql_resource/ui/fontGameRound.ttf", "Heiti SC", __FILE__}) {
        EXPECT_EQ(Text::create("Hero 42", font, 20)->getContentSize(), size) << font;
        EXPECT_EQ(Text::create("Hero 42", font, 20)->getFontName(), font);
    }
}

TEST(Texts, WrapBetweenWordsAndBetweenLettersOfScriptsWithoutBlanks) {
    Driver player;
    Font* font = Font::get("", 20);
    // The width is the room for the first line. "one two t" has room for the "t" but not for
    // "three", so the break comes after the blank. Blanks at the end need no room: "one" is wide
    // enough for "one   ". Two and a half Chinese letters give two, but only one if the full stop
    // would come next.
    const struct {
        const char* text;
        const char* firstLine;
        float width;
    } cases[] = {
        {"one two three", "one two ", font->measure("one two t")},
        {"one two", "one two", font->measure("one two")},
        {"one   two", "one   ", font->measure("one")},
        {"unbreakable", "unb", font->measure("unbr") - 1},
        {"W", "W", 1},  // at least one letter, or it would never end
        {"\xE4\xB8\xAD\xE6\x96\x87\xE5\xAD\x97", "\xE4\xB8\xAD\xE6\x96\x87",
         font->measure("\xE4\xB8\xAD") * 2.5f},
        // A full stop never begins a line.
        {"\xE4\xB8\xAD\xE6\x96\x87\xE3\x80\x82", "\xE4\xB8\xAD", font->measure("\xE4\xB8\xAD") * 2.5f},
    };
    // fit() returns a number of bytes, not of letters: two Chinese letters are six.
    for (const auto& c : cases)
        EXPECT_EQ(std::string(c.text, font->fit(c.text, c.width)), c.firstLine) << c.text;
    // With false as its last argument fit() doesn't cut a word, so it returns 0 even though "thr"
    // would have room.
    EXPECT_EQ(font->fit("three", font->measure("thr"), false), 0u);  // the word goes to the next line

    Text* text = Text::create("A text that takes several lines in its narrow box");
    // A height of 0 leaves the height to the text, while the content keeps the full 120 even if
    // its widest line is narrower.
    text->setTextArea({120, 0});
    EXPECT_GT(text->getLineCount(), 3);
    EXPECT_LE(text->getTextSize().width, 120);
    EXPECT_EQ(text->getContentSize(), Size(120, text->getTextSize().height));
}

// A worker fetches the font for letters that the game's own lacks. Texts that show some are arranged anew
// then.
TEST(Texts, GetLettersThatTheirFontLacks) {
    Driver player;
    Clock::setReal();
    letPicturesFollow();
    const char* zhe = "\xD0\x96";
    Text* text = Text::create(zhe, "/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", 40);
    Director::get().getScene()->addChild(text);
    // The text is done when it is exactly as wide as the same letter in the font that has it. That
    // width is the only sign the loop below waits for.
    const float width = Font::get("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 40)->measure(zhe);
    // Sleeps for two and a half seconds at most. The frames in between give the main thread its
    // chance to take over what the worker has fetched.
    for (int i = 0; i < 500 && text->getTextSize().width != width; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        player.frames();
    }
    EXPECT_EQ(text->getTextSize().width, width);
    // The switch is global, so it has to be turned off again for the tests that follow.
    letPicturesFollow(false);
}

struct TextPictures : Screen {
    // The box around everything that is brighter than the background.
    Rect lit() const {
        // The edges start crossed over, so that the first lit pixel sets all four. If nothing is
        // lit, width and height come out negative. Right and top lie one past the last pixel: a
        // single one at (5, 7) gives {5, 7, 1, 1}.
        int left = 1136, right = 0, bottom = 640, top = 0;
        for (int y = 0; y < 640; ++y)
            for (int x = 0; x < 1136; ++x) {
                // Only green is looked at, so this finds white text but not pure red or blue.
                if (at(x, y).g < 40) continue;
                left = std::min(left, x);
                right = std::max(right, x + 1);
                bottom = std::min(bottom, y);
                top = std::max(top, y + 1);
            }
        return {float(left), float(bottom), float(right - left), float(top - bottom)};
    }
};

TEST_F(TextPictures, StandAtTheSideTheyAreAlignedTo) {
    Text* text = Text::create("Hg", "", 40);
    text->setAnchorPoint({});
    text->setPosition(100, 100);
    text->setTextArea({400, 200});
    scene->addChild(text);
    Size size = text->getTextSize();
    // The area reaches from (100, 100) to (500, 300). A text at its top has its lower corner at
    // 300 minus its height, and a centred one lies half its size away from the middle at (300,
    // 200).
    const struct {
        HAlign horizontal;
        VAlign vertical;
        Vec2 corner;
    } cases[] = {
        {HAlign::Left, VAlign::Top, {100, 300 - size.height}},
        {HAlign::Center, VAlign::Center, {300 - size.width / 2, 200 - size.height / 2}},
        {HAlign::Right, VAlign::Bottom, {500 - size.width, 100}},
    };
    for (const auto& c : cases) {
        text->setHorizontalAlignment(c.horizontal);
        text->setVerticalAlignment(c.vertical);
        draw();
        // The letters fill their box but for the space around them, and nothing is cut.
        Rect box = lit();
        EXPECT_GE(box.x, c.corner.x);
        EXPECT_GE(box.y, c.corner.y);
        EXPECT_LE(box.right(), c.corner.x + size.width + 1);
        EXPECT_LE(box.top(), c.corner.y + size.height + 1);
        // The checks above would also pass for letters that are cut off, so these two ask for
        // nearly the full size.
        EXPECT_GT(box.width, size.width - 8);
        EXPECT_GT(box.height, 35);
    }
}

TEST_F(TextPictures, FollowColourAndOpacity) {
    // Blocks leave no gaps, so the pixel at 480, left of the seam at 500, has the plain colour of
    // the text.
    Text* text = Text::create("\xE2\x96\x88\xE2\x96\x88", "", 60);  // full blocks
    text->setPosition(500, 300);
    scene->addChild(text);
    text->setColor({255, 0, 0});
    draw();
    EXPECT_EQ(letter(480, 300), 'r');
    text->setOpacity(128);
    draw();
    // Half opaque red over a black background gives half the red.
    EXPECT_NEAR(at(480, 300).r, 128, 3);
    text->setOpacity(0);
    draw();
    EXPECT_EQ(letter(480, 300), '.');
}

TEST_F(TextPictures, StayWhereTheyAreInALargerWindow) {
    Text* text = Text::create("Hg42", "", 40);
    text->setPosition(500, 300);
    scene->addChild(text);
    RichText* rich = RichText::create();
    rich->pushText(0, {}, 255, "Hg42", "", 40);
    scene->addChild(rich);
    Size size = text->getContentSize();
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    // The first index is the size of the window, the second tells plain text from rich text.
    Rect places[2][2];
    for (int factor : {1, 2}) {
        // The window grows but the scene keeps its units, so only the letters get finer. Both
        // rounds have to find the text in the same place.
        SDL_SetWindowSize(window, 1136 * factor, 640 * factor);
        player.frames();  // letters are drawn anew, in that size
        for (bool isRich : {false, true}) {
            text->setVisible(!isRich);
            rich->setVisible(isRich);
            rich->setPosition(500, 300);
            draw();
            places[factor - 1][isRich] = lit();
        }
        EXPECT_EQ(text->getContentSize(), size);
        EXPECT_EQ(Font::pixelsPerPoint(), float(factor));
    }
    // Put back before the comparisons. An ASSERT further up would leave the test early and the
    // window large.
    SDL_SetWindowSize(window, 1136, 640);
    player.frames();
    for (bool isRich : {false, true}) {
        EXPECT_NEAR(places[0][isRich].x, places[1][isRich].x, 1);
        EXPECT_NEAR(places[0][isRich].y, places[1][isRich].y, 1);
        EXPECT_NEAR(places[0][isRich].width, places[1][isRich].width, 2);
        EXPECT_NEAR(places[0][isRich].height, places[1][isRich].height, 2);
    }
}

TEST_F(TextPictures, StayAsTheyAreWhenThereAreTooManyLetters) {
    writePicture("gem.png", {"gg", "gg"}, 10);
    const auto add = [&](Widget* text, Vec2 place) {
        text->setPosition(place);
        scene->addChild(text);
    };
    const std::string letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    // Sixty-two letters that fill the store of drawn letters quickly, since another size needs
    // pictures of its own.
    const auto large = [&letters](int size) { return Text::create(letters, "", float(size)); };
    add(Text::create("Hg42", "", 40), {500, 300});
    RichText* rich = RichText::create();
    rich->pushText(0, {255, 0, 0}, 255, "Hg42", "", 30);
    rich->pushImage(0, {}, 255, "gem.png");
    rich->pushText(0, {}, 255, "and more", "", 20);
    add(rich, {500, 500});
    // Made before the letters are thrown away but not in the scene at that time. The Ref keeps it,
    // and it has to find its letters again when it is added at last.
    Ref<Text> later = Text::create("later", "", 40);
    player.frames(100);
    draw();
    const std::vector<uint8_t> before = pixels;
    add(Text::create("later", "", 40), {500, 100});
    draw();
    // A fresh text at the place that later takes afterwards gives the picture to compare with. The
    // pixels are copied because the next draw() replaces them.
    const std::vector<uint8_t> beforeWithLater = pixels;
    scene->getChildren().back()->removeFromParent();

    // The epoch goes up by one whenever the drawn letters are thrown away and begun anew.
    const unsigned first = Font::epoch();
    for (int size = 295; size < 300; ++size)  // twenty megabytes each
        large(size);
    player.frames();
    EXPECT_EQ(Font::epoch(), first + 1);
    draw();
    // A plain comparison, since EXPECT_EQ would print the pixels when it fails.
    EXPECT_TRUE(pixels == before);
    add(later, {500, 100});
    draw();
    EXPECT_TRUE(pixels == beforeWithLater);

    // Of a long text only the lines that can be seen have any.
    player.frames(100);
    RichText* tall = RichText::create();
    for (int size = 295; size < 300; ++size) {
        tall->pushText(0, {}, 255, letters, "", float(size));
        tall->pushCustomNode(0, {}, 255, nullptr);
    }
    // The top left corner is at (0, 100), so the first line is partly on the screen and the other
    // four lie below it. Drawing all five would raise the epoch as the loop above did.
    tall->setAnchorPoint({0, 1});
    add(tall, {0, 100});
    player.frames(10);
    EXPECT_EQ(Font::epoch(), first + 1);

    // A screen that needs more by itself has them drawn anew once, not in every frame.
    for (int size = 295; size < 300; ++size)
        add(large(size), {500, 300});
    // Two hundred frames, and still only one step more than before.
    player.frames(200);
    EXPECT_EQ(Font::epoch(), first + 2);

    // What comes and goes right afterwards isn't what it needs.
    scene->removeAllChildren();
    // One new size per frame that nothing holds on to. Such letters have to be thrown away
    // repeatedly, here at least twice.
    for (int size = 280; size < 300; ++size) {
        large(size);
        player.frames();
    }
    EXPECT_GE(Font::epoch(), first + 4);
}

TEST(RichTexts, AreMeasuredBeforeTheyAreDrawn) {
    Driver player;
    float word = widthOf("word"), line = Text::create("word")->getContentSize().height;
    // The height set beforehand must not matter: the content decides it.
    for (Size before : {Size(0, 0), Size(0, 1), Size(0, 200)}) {
        RichText* view = RichText::create();
        view->setContentSize({word * 2.5f, before.height});
        view->pushText(0, {}, 255, "word word", "", 20);
        view->pushText(0, {255, 0, 0}, 255, " word", "", 20);
        // Two and a half words of room take "word word" on the first line. The red word goes to
        // the second, although it was pushed as a piece of its own.
        EXPECT_EQ(view->getContentSize(), Size(word * 2.5f, 2 * line));
        EXPECT_NEAR(view->getWidestLine(), widthOf("word word"), 0.01f);
        // The width stays, whatever is written.
        view->clear();
        view->pushText(0, {}, 255, "word", "", 20);
        EXPECT_EQ(view->getContentSize(), Size(word * 2.5f, line));
        EXPECT_NEAR(view->getWidestLine(), word, 0.01f);
    }
}

TEST(RichTexts, BreakOnlyAtMarksWhenTheyHaveNoWidth) {
    Driver player;
    std::string longText;
    for (int i = 0; i < 100; ++i)
        longText += "a ticker never wraps ";
    RichText* view = RichText::create();
    view->pushText(0, {}, 255, longText, "", 20);
    EXPECT_EQ(view->getLineCount(), 1);
    EXPECT_NEAR(view->getWidestLine(), widthOf(longText), 1);

    // A custom node is a line break and nothing else.
    Node* node = Node::create();
    // Large enough to show in the measures if it were laid out, but it neither widens the view nor
    // becomes its child.
    node->setContentSize({500, 500});
    view->pushCustomNode(0, {}, 255, node);
    view->pushText(0, {}, 255, "below", "", 20);
    EXPECT_EQ(view->getLineCount(), 2);
    EXPECT_NEAR(view->getWidestLine(), widthOf(longText), 1);
    EXPECT_EQ(view->getChildrenCount(), 0u);

    // What looks like markup is text.
    view->clear();
    // Neither the tag nor the percent signs may be interpreted, so the width is that of the
    // characters as written.
    view->pushText(0, {}, 255, "<a type=\"text\">%s%n</a>", "", 20);
    EXPECT_FLOAT_EQ(view->getWidestLine(), widthOf("<a type=\"text\">%s%n</a>"));
}

TEST_F(TextPictures, OfRichTextStartAtItsTopLeft) {
    writePicture("gem.png", {"gg", "gg"}, 10);
    RichText* view = RichText::create();
    view->setContentSize({300, 0});
    view->setAnchorPoint({0, 1});
    view->setPosition(200, 500);
    scene->addChild(view);
    view->pushImage(0, {}, 255, "gem.png");
    view->pushText(0, {255, 0, 0}, 255, "\xE2\x96\x88", "", 20);
    view->pushCustomNode(0, {}, 255, nullptr);
    view->pushText(0, {0, 0, 255}, 255, "\xE2\x96\x88", "", 20);
    draw();
    float line = Text::create("x")->getContentSize().height;
    // The gem covers 200 to 220 and the red block follows it. The null node breaks the line, so
    // blue starts at the left again, one line lower, with nothing to its right.
    EXPECT_EQ(letters({{202, 490}, {218, 490}, {225, 490}, {205, 490 - line}, {225, 490 - line}}), "ggrb.");
    view->setOpacity(0);
    draw();
    EXPECT_EQ(letters({{202, 490}, {225, 490}}), "..");
}

struct BitmapTexts : Screen {
    void write(const std::string& name, const std::string& content) { Files::write(root + name, content); }
};

TEST_F(BitmapTexts, WriteWithPictures) {
    writePicture("digits.png", {"rgb"}, 10);
    writePicture("rank.png", {"yy"}, 10);
    // A strip is divided evenly among its letters, so "0" is the red, "1" the green and "2" the
    // blue 10 pixels of digits.png.
    write("ranks.fnt", R"({"spacing": 2,
        "strips": [{"picture": "digits.png", "letters": "012"}],
        "letters": {"a": "rank.png", "中": {"picture": "rank.png", "width": 10, "advance": 5, "up": 3}}})");
    BitmapText* text = BitmapText::create("2a?0", "ranks.fnt");
    // The unknown "?" takes neither width nor spacing. The height is 13 in any text of this font,
    // because one letter of 10 is raised by 3.
    EXPECT_EQ(text->getContentSize(), Size(10 + 2 + 20 + 2 + 10, 13));
    text->setString("中0");
    // The advance of 5 counts here, not the width of 10.
    EXPECT_EQ(text->getContentSize(), Size(5 + 2 + 10, 13));

    text->setString("2a0");
    text->setAnchorPoint({});
    text->setPosition(100, 100);
    scene->addChild(text);
    draw();
    // Blue ends at 110 and a gap of 2 follows. Yellow goes from 112 to 132, and after another gap
    // red starts at 134.
    EXPECT_EQ(letters({{105, 105}, {111, 105}, {115, 105}, {130, 105}, {139, 105}}), "b.yyr");
    EXPECT_EQ(BitmapText::create()->getContentSize(), Size());
}

TEST_F(BitmapTexts, NameWhatIsWrongWithAFontAndKeepTheOldOne) {
    writePicture("digits.png", {"rgb"}, 10);
    write("good.fnt", R"({"strips": [{"picture": "digits.png", "letters": "012"}]})");
    BitmapText* text = BitmapText::create("012", "good.fnt");
    // For example, x 20 and width 11 end at 31, while digits.png is only 30 wide.
    const struct {
        const char* content;
        const char* cause;
    } cases[] = {
        {"{\"letters\": {", "line 1"},
        {"[]", "no JSON object"},
        {"{}", "no letters"},
        {R"({"letters": 3})", "has to be an object"},
        {R"({"letters": {"ab": "digits.png"}})", "\"ab\" is not one letter"},
        {R"({"letters": {"a": "absent.png"}})", "absent.png"},
        {R"({"letters": {"a": {"picture": "digits.png", "x": 20, "width": 11}}})", "outside its picture"},
        {R"({"letters": {"a": {"picture": "digits.png", "x": "5"}}})", "\"x\" has to be a number"},
        {R"({"letters": {"a": {"picture": "digits.png", "width": -5}}})", "outside its picture"},
        {R"({"letters": {"a": {"picture": "digits.png", "hight": 5}}})", "hight"},
        {R"({"strips": [{"picture": "digits.png", "letters": "00"}]})", "twice"},
        {R"({"strips": [{"picture": "digits.png", "letters": ""}]})", "no letters"},
        {R"({"height": "tall", "strips": [{"picture": "digits.png", "letters": "01"}]})", "\"height\""},
        {R"({"strip": []})", "\"strip\""},
    };
    for (const auto& c : cases) {
        write("bad.fnt", c.content);
        // Collects only what is logged from here on, so it has to be made anew for each font.
        LogLines log;
        EXPECT_FALSE(text->setFntFile("bad.fnt"));
        // An ASSERT, because the next line reads lines[0].
        ASSERT_EQ(log.lines.size(), 1u) << c.content;
        EXPECT_TRUE(log.contain("bad.fnt") && log.contain(c.cause)) << log.lines[0];
        // Three letters of the good font: neither the string nor the font has changed.
        EXPECT_EQ(text->getContentSize(), Size(30, 10));
    }
}
