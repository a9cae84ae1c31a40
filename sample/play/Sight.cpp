/*
 * Finds the nodes a script names in the running scene and tells what a player would see of them.
 * The searches share collect(), which doesn't go into hidden nodes, so whatever lies in a hidden
 * window can't be found. isCovered() compares drawn pictures instead of rectangles, and for that
 * it hides nodes for a moment and shows them again. reveal() changes the scene for good, by
 * scrolling.
 */
#include "sample/play/Sight.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Input.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "ui/CustomRichText.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"

using namespace engine;

namespace {

constexpr int kWindows = 2;  // stand so many steps below the scene

// Everything a player could see, the topmost window first, each window from its first widget on.
void collect(Node* node, int depth, std::vector<Node*>& found) {
    if (!node || !node->isVisible()) return;
    found.push_back(node);
    const std::vector<Ref<Node>>& children = node->getChildren();
    // The scene has depth 0, its layers 1 and the windows 2. Above the windows the children are
    // walked backwards, because later ones are drawn over earlier ones; from a window inwards
    // their own order holds.
    if (depth < kWindows)
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            collect(*child, depth + 1, found);
    else
        for (const Ref<Node>& child : children)
            collect(child, depth + 1, found);
}

// The node shows if at least one pixel changes when it is hidden. It must be visible on entry,
// since it is left visible. Without a picture the answer is true, so isCovered() reports nothing
// as covered then.
bool isInPicture(Node* node) {
    const std::vector<uint8_t> with = Director::get().capturePixels();
    node->setVisible(false);
    const std::vector<uint8_t> without = Director::get().capturePixels();
    node->setVisible(true);
    return with.empty() || with != without;
}

// What is drawn after the window of this node: windows of its layer, and layers.
std::vector<Node*> shownOver(Node* node) {
    std::vector<Node*> path;
    for (; node; node = node->getParent())
        path.push_back(node);
    std::vector<Node*> over;
    // The path runs from the node to the scene, so the window is third from its end. With six
    // entries, up takes 3 (the window) and 4 (the layer) and stops before the scene, which has no
    // siblings.
    for (size_t up = path.size() - std::min<size_t>(path.size(), 3); up + 1 < path.size(); ++up) {
        const std::vector<Ref<Node>>& siblings = path[up + 1]->getChildren();
        const auto own = std::find(siblings.begin(), siblings.end(), path[up]);
        for (auto later = own; later != siblings.end(); ++later)
            if (later != own && (*later)->isVisible()) over.push_back(later->get());
    }
    return over;
}

}  // namespace

std::string textOf(Node* node) {
    if (auto* text = dynamic_cast<TextHolder*>(node)) return text->getString();
    if (auto* text = dynamic_cast<CustomRichText*>(node)) return text->getPlainText();
    return "";
}

Vec2 middleOf(Node* node) {
    return node->toWorld(node->getMiddle());
}

Node* find(const Target& target) {
    // A holder is looked up first, by the same rules. If it can't be found, collect() gets null
    // and the result is null too. The holder itself is the first candidate in its own search.
    Node* from = target.holder.empty() ? Director::get().getScene() : find(target.holder[0]);
    std::vector<Node*> visible;
    collect(from, target.holder.empty() ? 0 : kWindows, visible);
    // Every pass starts counting from target.which again. If the second "ok" is wanted and just
    // one node has that name, the passes over the texts follow, each looking for its own second
    // match.
    auto pick = [&](auto fits) -> Node* {
        int left = target.which;
        for (Node* node : visible)
            if (fits(node) && --left == 0) return node;
        return nullptr;
    };
    if (Node* named = pick([&](Node* node) { return node->getName() == target.word; })) return named;
    // A button's title is a text of its own: the button comes first.
    if (Node* exact = pick([&](Node* node) { return textOf(node) == target.word; })) return exact;
    return pick([&](Node* node) { return textOf(node).find(target.word) != std::string::npos; });
}

int countVisible(const std::string& name) {
    std::vector<Node*> visible;
    collect(Director::get().getScene(), 0, visible);
    return int(
        std::count_if(visible.begin(), visible.end(), [&](Node* node) { return node->getName() == name; }));
}

bool isCovered(Node* node) {
    // A node that shows nothing may also be empty or scrolled away. Only if it appears once the
    // windows and layers above are hidden were they what hid it. shownOver() returns visible nodes
    // only, so showing all of them again restores the state from before.
    const std::vector<Node*> over = shownOver(node);
    if (over.empty() || isInPicture(node)) return false;
    for (Node* other : over)
        other->setVisible(false);
    const bool isThere = isInPicture(node);
    for (Node* other : over)
        other->setVisible(true);
    return isThere;
}

std::string openWindows() {
    std::string names;
    // The manager's index order need not be the drawing order, so the layer's children set the
    // order and the window belonging to each is looked up. A null window ends the inner loop.
    for (const Ref<Node>& root : UISystem::m_pMySelf->GetUILayer()->getChildren())
        for (unsigned i = 0; const IWindow* window = WindowManager::m_pMySelf->GetWindowByIndex(i); ++i)
            if (window->GetRootNode() == root && window->IsVisible()) names += " " + window->GetWindowName();
    return names;
}

std::string describeScreen() {
    std::vector<Node*> visible;
    collect(Director::get().getScene(), 0, visible);
    std::string text = "There is:";
    constexpr size_t kEnough = 1200;
    for (Node* node : visible) {
        // The length is checked before a node is added, so the text can end somewhat beyond the
        // limit.
        if (text.size() > kEnough) return text + " ...";
        std::string said = textOf(node);
        // A button's title is a child with the same words as the button, which would otherwise be
        // quoted twice.
        bool isTitle = dynamic_cast<Button*>(node->getParent()) != nullptr;
        if (!node->getName().empty()) text += " " + node->getName();
        if (!said.empty() && !isTitle) text += " \"" + said + "\"";
    }
    return text;
}

void reveal(Node* node) {
    for (Node* around = node->getParent(); around; around = around->getParent()) {
        auto* view = dynamic_cast<ScrollView*>(around);
        if (!view) continue;
        // The content moves against the shift: with the view's middle at y 200 and the node at
        // -50, the shift is -250 and the content goes up by 250. The node's middle is taken anew
        // for each view, so an outer one reckons with what an inner one has moved.
        Vec2 shift = view->toLocal(middleOf(node)) - view->getMiddle();
        Vec2 position = view->getInnerPosition();
        if (view->getDirection() != Direction::Horizontal) position.y -= shift.y;
        if (view->getDirection() != Direction::Vertical) position.x -= shift.x;
        if (!view->hitTest(middleOf(node))) view->setInnerPosition(position);
    }
}

// What takes no touches itself leaves them to what is around it or in it.
bool isTouched(Node* node) {
    TouchDispatcher& touches = Director::get().touches();
    if (touches.holds(0, node)) return true;
    auto* widget = dynamic_cast<Widget*>(node);
    // A widget that takes touches itself but doesn't hold this one was missed, even if something
    // around it has caught the finger.
    if (widget && widget->isTouchEnabled()) return false;
    for (Node* around = node->getParent(); around; around = around->getParent())
        if (touches.holds(0, around)) return true;
    std::vector<Node*> below;
    collect(node, kWindows, below);
    return std::any_of(below.begin(), below.end(), [&](Node* part) { return touches.holds(0, part); });
}
