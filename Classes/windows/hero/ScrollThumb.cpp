/*
 * Fits the thumb to the view's current state at each call and remembers nothing between frames.
 */
#include "windows/hero/ScrollThumb.h"

#include <algorithm>

#include "engine/ScrollView.h"

void showScrollThumb(const Form& window, const std::string& track, const std::string& thumb,
                     const std::string& view) {
    auto* list = window.find<engine::ScrollView>(view);
    engine::Widget* mark = window.find(thumb);
    const float seen = list->getContentSize().height, all = list->getInnerSize().height;
    // A height of zero leaves the thumb as it was and keeps the division below sound.
    if (seen <= 0 || all <= 0) return;
    const float way = window.find(track)->getContentSize().height;
    const float length = way * std::min(1.0f, seen / all);
    const float hidden = all - seen;  // beyond the edges; the view's place runs from minus this to 0
    // With 300 of 900 in view, hidden is 600: a place of -600 gives 0, the top, and 0 gives 1.
    const float fromTop =
        hidden > 0 ? std::clamp((hidden + list->getInnerPosition().y) / hidden, 0.0f, 1.0f) : 0;
    mark->setContentSize({mark->getContentSize().width, length});
    mark->setPositionY(way - fromTop * (way - length) - length * (1 - mark->getAnchorPoint().y));
}
