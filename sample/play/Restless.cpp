#include "sample/play/Restless.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Text.h"
#include "engine/Widget.h"

using namespace engine;

namespace {

constexpr float kWidth = 1136, kHeight = 640;

void collectTouchable(Node* node, std::vector<Widget*>& found) {
    if (!node || !node->isVisible()) return;
    auto* widget = dynamic_cast<Widget*>(node);
    if (widget && widget->isTouchEnabled()) found.push_back(widget);
    for (const Ref<Node>& child : node->getChildren())
        collectTouchable(child, found);
}

bool isOnScreen(Vec2 point) {
    return point.x > 0 && point.y > 0 && point.x < kWidth && point.y < kHeight;
}

std::string firstText(Node* node) {
    if (auto* text = dynamic_cast<TextHolder*>(node)) return text->getString();
    for (const Ref<Node>& child : node->getChildren()) {
        std::string text = firstText(child);
        if (!text.empty()) return text;
    }
    return "";
}

}  // namespace

Restless::Restless(Driver& player, unsigned seed) : m_player(player), m_random(seed) {}

std::string Restless::touchSomething() {
    std::vector<Widget*> all;
    collectTouchable(Director::get().getScene(), all);
    all.erase(std::remove_if(all.begin(), all.end(),
                             [](Widget* each) { return !isOnScreen(each->toWorld(each->getMiddle())); }),
              all.end());
    if (all.empty()) {
        m_player.tap(Vec2(float(m_random() % 1136), float(m_random() % 640)));
        m_player.wait(1);
        return "anywhere";
    }
    // What was drawn last lies on top, mostly.
    const size_t from = chance(60) ? all.size() - std::min<size_t>(all.size(), 25) : 0;
    Widget* widget = all[from + m_random() % (all.size() - from)];
    const Vec2 point = widget->toWorld(widget->getMiddle());
    const std::string what = widget->getName() + " \"" + firstText(widget) + "\"";
    if (chance(4)) {
        m_player.drag(point, point + Vec2(chance(50) ? -200 : 200, chance(50) ? -150 : 150));
        return "drag " + what;
    }
    m_player.tap(point);
    if (chance(10)) m_player.tap(point);
    constexpr float kPauses[] = {0.03f, 0.2f, 0.6f, 1.5f, 4};
    m_player.wait(kPauses[m_random() % 5]);
    return what;
}

std::string Restless::leave() {
    std::vector<Widget*> all, ways;
    collectTouchable(Director::get().getScene(), all);
    for (Widget* each : all) {
        if (!isOnScreen(each->toWorld(each->getMiddle()))) continue;
        std::string name = each->getName() + " " + firstText(each) + "\"";
        std::transform(name.begin(), name.end(), name.begin(), [](char c) { return char(std::tolower(c)); });
        for (const char* word : {"back", "close", "exit", "cancel", "leave", "on we go", "ok\"", "skip", "quit", "panel_bg"})
            if (name.find(word) != std::string::npos) {
                ways.push_back(each);
                break;
            }
    }
    if (ways.empty() || chance(20)) return touchSomething();
    Widget* widget = ways[chance(60) ? ways.size() - 1 : m_random() % ways.size()];
    const std::string what = "leaving by " + widget->getName() + " \"" + firstText(widget) + "\"";
    const Size size = widget->getContentSize();
    m_player.tap(widget->toWorld({size.width * (chance(30) ? 0.03f : 0.5f), size.height * (chance(30) ? 0.9f : 0.5f)}));
    m_player.wait(1);
    return what;
}

bool Restless::chance(unsigned percent) {
    return m_random() % 100 < percent;
}
