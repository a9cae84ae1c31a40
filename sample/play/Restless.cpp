/*
 * Picks random widgets from the running scene and taps or drags them through the driver. Both ways
 * to play collect the touchable widgets anew at each call, in drawing order, so the end of the
 * list lies on top. Every choice comes from one seeded generator, so adding, dropping or
 * reordering a draw changes what a seed plays from there on.
 */
#include "sample/play/Restless.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Text.h"
#include "engine/Widget.h"

using namespace engine;

namespace {

constexpr float kWidth = 1136, kHeight = 640;

// By these names and words one leaves a window, a battle or the login screen.
constexpr const char* kWaysOut[] = {"back",       "close",     "exit",     "cancel",  "leave",
                                    "on we go",   "ok\"",      "skip",     "quit",    "begin",
                                    "climb down", "that's me", "fetch it", "panel_bg"};

// Searches depth first. A text holder ends the search in its own branch even when its text is
// empty; the search then goes on with its siblings.
std::string firstText(Node* node) {
    if (auto* text = dynamic_cast<TextHolder*>(node)) return text->getString();
    for (const Ref<Node>& child : node->getChildren()) {
        std::string text = firstText(child);
        if (!text.empty()) return text;
    }
    return "";
}

std::string describe(Widget* widget) {
    return widget->getName() + " \"" + firstText(widget) + "\"";
}

Vec2 pointOf(Widget* widget, float right, float up) {
    const Size size = widget->getContentSize();
    return widget->toWorld({size.width * right, size.height * up});
}

// What could be touched if nothing lay over it, in the order in which it is drawn.
void collectTouchable(Node* node, std::vector<Widget*>& found) {
    // A hidden node hides its whole branch. One that is merely not touchable, or has its middle
    // off the screen, still has its children looked at.
    if (!node || !node->isVisible()) return;
    auto* widget = dynamic_cast<Widget*>(node);
    if (widget && widget->isTouchEnabled()) {
        const Vec2 middle = pointOf(widget, 0.5f, 0.5f);
        if (middle.x > 0 && middle.y > 0 && middle.x < kWidth && middle.y < kHeight) found.push_back(widget);
    }
    for (const Ref<Node>& child : node->getChildren())
        collectTouchable(child, found);
}

// Looks in name and text together, in lower case, so the words in kWaysOut must be lower case too.
// The quote in one of them ties it to the end of the text: a button "OK" gives ok" and matches,
// "Okay" doesn't.
bool leadsOut(Widget* widget) {
    std::string name = describe(widget);
    std::transform(name.begin(), name.end(), name.begin(),
                   [](unsigned char c) { return char(std::tolower(c)); });
    return std::any_of(std::begin(kWaysOut), std::end(kWaysOut),
                       [&](const char* word) { return name.find(word) != std::string::npos; });
}

}  // namespace

Restless::Restless(Driver& player, unsigned seed) : m_player(player), m_random(seed) {}

std::string Restless::touchSomething() {
    std::vector<Widget*> all;
    collectTouchable(Director::get().getScene(), all);
    if (all.empty()) {  // a story wants to be touched anywhere
        m_player.tap(Vec2(float(draw(unsigned(kWidth))), float(draw(unsigned(kHeight)))));
        m_player.wait(1);
        return "anywhere";
    }
    constexpr size_t kOnTop = 25;  // of the widgets, more or less
    constexpr float kPauses[] = {0.03f, 0.2f, 0.6f, 1.5f, 4};
    // Of 40 widgets, 60 times in 100 only those from index 15 on can be drawn; otherwise all 40
    // can.
    const size_t from = chance(60) && all.size() > kOnTop ? all.size() - kOnTop : 0;
    Widget* widget = all[from + draw(unsigned(all.size() - from))];
    const Vec2 point = pointOf(widget, 0.5f, 0.5f);
    // Described before the touch, since the tap may close the window and the widget be gone
    // afterwards.
    const std::string what = describe(widget);
    if (chance(4)) {
        m_player.drag(point, point + Vec2(chance(50) ? -200 : 200, chance(50) ? -150 : 150));
        return "drag " + what;
    }
    m_player.tap(point);
    if (chance(10)) m_player.tap(point);
    m_player.wait(kPauses[draw(std::size(kPauses))]);
    return what;
}

std::string Restless::leave() {
    std::vector<Widget*> ways;
    collectTouchable(Director::get().getScene(), ways);
    ways.erase(std::remove_if(ways.begin(), ways.end(), [](Widget* each) { return !leadsOut(each); }),
               ways.end());
    // Now and then he touches just anything although there is a way out, so he doesn't repeat the
    // same failing way forever.
    if (ways.empty() || chance(20)) return touchSomething();
    // The last one is drawn on top, so it most likely belongs to the foremost window.
    Widget* widget = chance(60) ? ways.back() : ways[draw(unsigned(ways.size()))];
    const std::string what = describe(widget);
    // A shade closes its window where nothing lies on it.
    m_player.tap(pointOf(widget, chance(30) ? 0.03f : 0.5f, chance(30) ? 0.9f : 0.5f));
    m_player.wait(1);
    return "leaving by " + what;
}

bool Restless::chance(unsigned percent) {
    // draw(100) gives 0 to 99, so chance(4) holds for 0 to 3, chance(0) never and chance(100)
    // always.
    return draw(100) < percent;
}
