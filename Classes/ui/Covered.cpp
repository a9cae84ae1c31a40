/*
 * Walks the scene's tree in depth, notes when it has passed the window, and from there on looks
 * for a visible widget that would take a touch in the middle of the screen.
 */
#include "ui/Covered.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Widget.h"

using namespace engine;

// Looks at everything in the order in which it is drawn. `isBehind` turns true with the window.
static bool isTouchTaken(Node* from, const Node* window, Vec2 place, bool& isBehind) {
    // Returns without entering the window, so its own buttons do not count as covering it.
    if (from == window) {
        isBehind = true;
        return false;
    }
    // A hidden node hides everything below it. If the window itself is in there, it is never
    // reached and counts as not covered.
    if (!from->isVisible()) return false;
    const auto* widget = dynamic_cast<const Widget*>(from);
    if (isBehind && widget && widget->isTouchEnabled() && widget->hitTest(place)) return true;
    const std::vector<Ref<Node>>& children = from->getChildren();
    // isBehind is shared by the whole walk, so it stays true for later siblings and their
    // children. The search stops at the first hit.
    return std::any_of(children.begin(), children.end(),
                       [&](const Ref<Node>& child) { return isTouchTaken(child, window, place, isBehind); });
}

bool isCovered(const Widget* window) {
    const Size screen = Director::get().getVisibleSize();
    bool isBehind = false;
    return isTouchTaken(Director::get().getScene(), window, {screen.width / 2, screen.height / 2}, isBehind);
}
