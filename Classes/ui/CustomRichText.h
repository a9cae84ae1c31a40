#pragma once

#include <list>
#include <string>

#include "engine/RichText.h"
#include "engine/Text.h"

// A piece of a marked-up text.
struct _RICHTEXT_NODE_ {
    enum Type { Text = 0, Button = 1, Image = 2, Animation = 3 };
    int type = Text;
    std::string fontName;  // empty: the view's
    float fontSize = 0;    // 0: the view's
    bool hasColor = false;
    engine::Color3B color;
    std::string text;
    std::string buttonName;
    std::string imageName;  // a file
    std::string animationName;
    int animationCount = 0;
    float animationInterval = 0.2f;
    bool isLineBreak = false;
};

// Reads the markup of game texts: plain text with elements such as
//     <a type="text" text="three stars" fontcolor="{255,200,0}" fontsize="24"></a>
//     <a type="image" imagename="ql_resource/image/common/xingxing_small.png"></a>
// Everything stands in the attributes; "<br>" in a text breaks the line. An element that is wrong shows
// nothing.
class RichTextLoader {
public:
    static RichTextLoader* sharedRichTextLoader();
    std::list<_RICHTEXT_NODE_> loadFromBuffer(const std::string& markup);
};

// Shows a marked-up text of the game. What players have written goes to setPlainText.
class CustomRichText : public engine::RichText {
public:
    static CustomRichText* create() { return engine::make<CustomRichText>(); }
    static CustomRichText* create(float width, float height = 0);
    // With the looks of a layout's text. The caller adds it to the parent and removes the text, or lets
    // replace() do both.
    static CustomRichText* create(engine::Text* text);
    static CustomRichText* replace(engine::Text* text);
    // For descriptions of any length: it grows downwards from the top of the text.
    static CustomRichText* replaceFromTop(engine::Text* text);
    bool init() override;

    virtual void setString(const std::string& markup);
    void setPlainText(const std::string& text);
    const std::string& getString() const { return m_markup; }
    std::string getPlainText() const;                           // as it can be read
    void setFontSize(const float& size) { m_fontSize = size; }  // for the next text, where it says no other

protected:
    engine::Widget* createEmpty() const override { return create(); }
    void copySpecialFrom(const engine::Widget* other) override;

private:
    void show();

    std::string m_markup;
    std::list<_RICHTEXT_NODE_> m_nodes;
    float m_fontSize = 0;
    int m_lastTag = 0;
};
