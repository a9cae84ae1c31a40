#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Geometry.h"

// Compact layout sources (".ui"): one line for each widget, indented below the one that holds it. The
// language is described in docs/layouts.md.
namespace layoutc {

// A width or height as the author wrote it.
struct Length {
    enum Kind { FromContent, Points, Share } kind = FromContent;
    float value = 0;
};

enum class Arrangement { Flow, Row, Column, Grid, Stack };

// How a widget is to be shown: its styles and its own line together.
struct Look {
    std::map<std::string, std::string> properties;  // of the layout format, as they were written
    Arrangement arrangement = Arrangement::Flow;
    Length width, height;
    float grow = 0;
    float margin = 0;
    float gap = 10;
    int columns = 0;
    int horizontal = 0;    // where the content stands: -1 left, 0 centre, 1 right
    int vertical = 0;      // 1 top, 0 middle, -1 bottom
    bool spread = false;   // free space goes between the children
    bool ownLine = false;  // nothing stands beside it
    bool wrap = false;     // text breaks at the width
    std::string at;        // stands here and not among the others
};

// "animation Animation0 pop in 0.3": what the widget above does in it.
struct AnimationLine {
    std::string name;
    std::vector<std::string> words;
    int line = 0;
};

// Widgets that hold others fill the room that their holder has for them; the rest keep their size.
struct Kind {
    const char* name;
    const char* className;
    bool holds;
    const char* words;       // what its lines start with
    engine::Size emptySize;  // without picture, words or children
};
const Kind* findKind(const std::string& name);

struct Item {
    const Kind* kind = nullptr;
    std::string name;
    int line = 0;
    Look look;
    std::vector<AnimationLine> animations;
    std::vector<Item> children;

    // Set by arrange(): the place in the holder, from its lower-left corner; by how much everything in it was
    // made smaller to fit; and for scroll views the size of what scrolls.
    engine::Rect place;
    float shrink = 1;
    engine::Size inner;
};

// Errors and remarks, each with its file and line.
class Messages {
public:
    void error(const std::string& file, int line, const std::string& text);
    void remark(const std::string& file, int line, const std::string& text);
    void fail() { m_failed = true; }
    bool failed() const { return m_failed; }

private:
    bool m_failed = false;
};

struct Word {
    std::string text;
    bool quoted = false;
    bool more = false;  // a comma follows: another name comes
};
using Styles = std::map<std::string, std::vector<Word>>;

// "style NAME words..." lines; a style named like a kind belongs to every widget of that kind.
Styles readStyles(const std::string& text, const std::string& file, Messages& messages);

// The one widget that the file describes.
Item readSource(const std::string& text, const std::string& file, const Styles& styles, Messages& messages);

}  // namespace layoutc
