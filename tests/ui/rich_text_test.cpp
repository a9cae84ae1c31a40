/*
 * Checks how markup becomes a list of nodes and how CustomRichText lays it out in place of a Text.
 * The markup tests call the shared loader directly and compare its nodes. The layout tests keep a
 * Driver alive, put a Text into a holder, have it replaced and measure the view that took its
 * place.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "engine/Driver.h"
#include "ui/CustomRichText.h"
#include "ui/FitText.h"

using namespace engine;

namespace {

// A node in a few signs: its text, "|" for a break, its colour and size where it has any.
std::string describe(const std::list<_RICHTEXT_NODE_>& nodes) {
    std::string all;
    for (const _RICHTEXT_NODE_& node : nodes) {
        std::string text =
            node.isLineBreak ? "|" : node.text + node.imageName + node.buttonName + node.animationName;
        if (node.hasColor)
            text += "(" + std::to_string(node.color.r) + "," + std::to_string(node.color.g) + "," +
                    std::to_string(node.color.b) + ")";
        if (node.fontSize > 0) text += "@" + std::to_string(int(node.fontSize));
        all += "[" + text + "]";
    }
    return all;
}

}  // namespace

TEST(RichTextMarkup, BecomesNodes) {
    // Colours need their braces or brackets: 1,2,3 without them comes out as 0,0,0. Sizes are held
    // between 8 and 60, as 1 and 250 show, and 0 counts as none. Entities escaped twice are undone
    // twice. Pictures without a name and elements of unknown or missing type give no node.
    const struct {
        const char* markup;
        const char* nodes;
    } cases[] = {
        {"", ""},
        {"plain", "[plain]"},
        {"one\ntwo", "[one][|][two]"},
        {"one\n", "[one][|][]"},
        {R"(<a type="text" text="red" fontcolor="{255,0,0}" fontsize="30"></a>)", "[red(255,0,0)@30]"},
        {R"(<a type="text" text="g" fontcolor="[0,255,0]"></a> and <a type="text" text="b" fontcolor="1,2,3"></a>)",
         "[g(0,255,0)][ and ][b(0,0,0)]"},
        // Breaks inside a text count only where there is more than this element.
        {R"(x<a type="text" text="one<br>two<br>" fontsize="9"></a>)", "[x][one@9][|@9][two@9][|@9]"},
        {R"(<a type="text" text="one<br>two"></a>)", "[onetwo]"},
        {R"(<a type="text" text="it&amp;apos;s &amp;quot;so&amp;quot;"></a>)", "[it's \"so\"]"},
        {R"(<a type="image" imagename="a.png"></a><a type="image"></a><a type="?" text="x"></a><a text="x"></a>)",
         "[a.png]"},
        {R"(<a type="button" buttonname="ok"></a><a type="animation" animationname="run" animationcount="3"></a>)",
         "[ok][run]"},
        {R"(<a type="text" text="x"><a type="text" text="y"/><b><a type="text" text="z"/></b></a>)",
         "[x][y][z]"},
        // Letters have sizes that can be read.
        {R"(<a type="text" text="a" fontsize="1"></a><a type="text" text="b" fontsize="250"></a><a type="text" text="c" fontsize="0"></a>)",
         "[a@8][b@60][c]"},
        // What is broken ends the text, what came before it stays.
        {R"(before <a type="text" text="x" after)", "[before ]"},
        {R"(before <a type="text" text=x></a> after)", "[before ]"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(describe(RichTextLoader::sharedRichTextLoader()->loadFromBuffer(c.markup)), c.nodes)
            << c.markup;
}

TEST(RichTextMarkup, HasPicturesAndFontsWithinReason) {
    std::string markup;
    for (int i = 0; i < 70; ++i)
        markup += R"(<a type="image" imagename="a.png"></a>)";
    const auto load = [](const std::string& text) {
        return RichTextLoader::sharedRichTextLoader()->loadFromBuffer(text);
    };
    // 71 parts go in and 51 nodes come out, so the number of pictures is limited.
    EXPECT_EQ(load(markup + "end").size(), 51u);
    const std::string start = R"(<a type="text" text="a" fontname=")";
    EXPECT_EQ(load(start + R"(Heiti SC"></a>)").front().fontName, "Heiti SC");
    // A name of 5000 letters is dropped whole, not cut, and its node stays.
    EXPECT_EQ(load(start + std::string(5000, 'f') + R"("></a>)").front().fontName, "");
}

// A server may send as many as it likes. The time tells, and so does the memory limit of the checks.
TEST(RichTextMarkup, ManyBreaksTakeNoLongerThanTheirNumber) {
    constexpr size_t kBreaks = 200000;
    // The x in front makes the breaks count, as they do not in an element that stands alone. Each
    // break then gives one node, with no empty texts between, so x and 200000 breaks make 200001.
    std::string markup = "x<a type=\"text\" text=\"";
    for (size_t i = 0; i < kBreaks; ++i)
        markup += "<br>";
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(RichTextLoader::sharedRichTextLoader()->loadFromBuffer(markup + "\"></a>").size(), kBreaks + 1);
    // Work that grew with the square of the number would be 40 thousand million steps and miss
    // this limit.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST(RichTextMarkup, DescriptionsGrowDownwardsFromTheirText) {
    Driver driver;
    auto* holder = Node::create();
    auto* text = Text::create("old", "", 18);
    text->setTextArea({200, 60});
    // With the anchor at half height, the text of height 60 reaches from 70 to 130. The view must
    // keep that upper edge, and the left one at 20, for one line as for three.
    text->setAnchorPoint({0, 0.5f});
    text->setPosition(20, 100);
    holder->addChild(text);
    CustomRichText* view = CustomRichText::replaceFromTop(text);
    for (const char* words : {"one", "one<br>two<br>three"}) {
        view->setString(words);
        EXPECT_EQ(view->getBoundingBox().x, 20);
        EXPECT_EQ(view->getBoundingBox().top(), 130);
    }
}

TEST(RichTextMarkup, DescriptionsOfAllSizesFitIntoTheirText) {
    Driver driver;
    for (float fontSize : {10, 18, 32}) {
        auto* holder = Node::create();
        auto* text = Text::create("old", "", fontSize);
        text->setName("words");
        text->setTextArea({200, 60});
        holder->addChild(text);
        const Description description(text);
        auto* view = dynamic_cast<CustomRichText*>(holder->getChildByName("words"));
        ASSERT_NE(view, nullptr);
        for (const char* words :
             {"It floats.", "Somebody has bitten into it, and whoever it was has come back for the rest."}) {
            description.show(words);
            // A height above 0 makes sure that words were laid out at all, since an empty view
            // would fit too.
            EXPECT_GT(view->getContentHeight(), 0) << fontSize;
            EXPECT_LE(view->getContentHeight(), 60) << fontSize;
        }
    }
}

TEST(RichTextMarkup, TakesThePlaceOfATextInItsLooks) {
    Driver driver;
    auto* holder = Node::create();
    auto* text = Text::create("old", "", 18);
    text->setName("words");
    text->setTextArea({200, 0});
    text->setColor({120, 120, 120});
    holder->addChild(text);

    CustomRichText* view = CustomRichText::replace(text);
    EXPECT_EQ(holder->getChildByName("words"), view);
    EXPECT_EQ(holder->getChildrenCount(), 1u);
    // This is a backslash followed by an n, not a line feed, and still has to break the line. The
    // real line feed comes below.
    view->setString("first\\nsecond");
    EXPECT_EQ(view->getLineCount(), 2);
    float height = view->getContentHeight();
    view->setFontSize(36);
    view->setString("first\nsecond");
    // Twice the letter size should give about twice the height; 1.5 leaves some room.
    EXPECT_GT(view->getContentHeight(), height * 1.5f);

    const std::string written = R"(<a type="text" text="no markup"></a>)";
    // Plain text is not parsed, so the tags themselves are read back.
    view->setPlainText(written);
    EXPECT_EQ(view->getPlainText(), written);
}
