#include "ui/WayOut.h"

#include "engine/Director.h"

using namespace engine;

namespace {

// What a touch beside a pop-up reaches: it covers the screen, and the pop-up stands in it or in front of it.
Widget* shadeOf(Node* popup, const Node* layout) {
    const Size screen = Director::get().getVisibleSize();
    const auto isShade = [&](Node* node) {
        auto* widget = dynamic_cast<Widget*>(node);
        const Size size = node->getContentSize();
        return widget && widget->hasTouchHandler() && size.width >= screen.width &&
               size.height >= screen.height;
    };
    for (Node* node = popup; node != layout && node->getParent(); node = node->getParent()) {
        for (const Ref<Node>& other : node->getParent()->getChildren()) {
            if (other == node) break;
            if (isShade(other)) return static_cast<Widget*>(other.get());
        }
        if (isShade(node->getParent())) return static_cast<Widget*>(node->getParent());
    }
    return nullptr;
}

// Depth first. The list survives whatever is done to the nodes.
void collect(Node* from, std::vector<Ref<Widget>>& crosses) {
    for (const Ref<Node>& child : from->getChildren()) {
        auto* widget = child->getName() == "popup/close" ? dynamic_cast<Widget*>(child.get()) : nullptr;
        if (widget) crosses.emplace_back(widget);
        collect(child, crosses);
    }
}

}  // namespace

void showWaysOut(Node* layout) {
    std::vector<Ref<Widget>> crosses;
    collect(layout, crosses);
    for (const Ref<Widget>& cross : crosses) {
        if (shadeOf(cross, layout)) cross->setVisible(true);
        cross->setTouchHandler([layout = Weak<Node>(layout)](Widget* touched, TouchPhase phase) {
            Widget* shade = layout ? shadeOf(touched, layout) : nullptr;
            if (shade && shade->isTouchEnabled()) shade->trigger(phase);
        });
    }
}
