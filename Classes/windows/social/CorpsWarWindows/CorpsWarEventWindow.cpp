/*
 * Lays four days out as a line of hour nodes, cloned from one template, and lets a mark run along
 * it at the pace of the clock. onLoad() reads the time once, layOut() places the nodes and finds
 * the spot of the present minute, and setAction() starts the movement from there. Afterwards the
 * clock is not read again, so the position rests on the running actions alone.
 */
#include "windows/social/CorpsWarWindows/CorpsWarEventWindow.h"

#include "engine/Actions.h"
#include "engine/ScrollView.h"
#include "state/Texts.h"
#include "systems/TimeSystem.h"
#include "systems/events/SocialEvents.h"

using namespace engine;

namespace {

constexpr int kDays = 4, kToday = 2, kHours = 24;
constexpr int kWideHours = 4, kEarlyMinutes = 25;  // until then the hour before is wide, too
constexpr float kStart = 60, kNarrow = 90, kWide = 180, kHeight = 384;

// Examples: something happens at noon and in the evening, but not on the last day.
bool hasEvent(int day, int hour) {
    return day < kDays && (hour == 12 || hour == 20);
}

}  // namespace

CorpsWarEventWindow::CorpsWarEventWindow() : IWindow("CorpsWarEventWindow") {
    handle({
        {EventId::kShowCorpsWarEvents, Opens},
        {EventId::kCloseCorpsWarEvents, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsWarEventWindow::onLoad() {
    part("pan_preview").bindClick("back", [] { PushEvent(EventId::kCloseCorpsWarEvents); });
    // The Ref holds the template, which leaves its parent here but is still needed as the source
    // of the clones.
    Ref<Widget> model(find("eventNode"));
    model->removeFromParent();
    const std::tm now = TimeSystem::GetCurrentLocalDate();
    layOut(model, now.tm_hour, now.tm_min);
}

void CorpsWarEventWindow::layOut(Widget* model, int hour, int minute) {
    auto* view = find<ScrollView>("ScrollView_85");
    Widget* bar = find("Image_86");
    // Early in an hour the wide stretch starts one hour sooner: at 14:10 the hours 13 to 16 are
    // wide, at 14:40 the hours 14 to 17.
    const int firstWide = minute < kEarlyMinutes ? hour - 1 : hour;
    float x = kStart, line = 0, nextHour = 0;
    for (int day = 1; day <= kDays; ++day)
        for (int h = 0; h < kHours; ++h) {
            const bool isWide = day == kToday && h >= firstWide && h < firstWide + kWideHours;
            // The width is the distance from the hour before, so the first wide hour already
            // stands 180 from its neighbour. The very first node gets no step and stays at kStart.
            if (day > 1 || h > 0) x += isWide ? kWide : kNarrow;
            if (day == kToday && h == hour) line = nextHour = x;
            if (day == kToday && h == hour + 1) nextHour = x;
            const Form node(model->clone());
            node.setText("Label_89", clockText(h * 3600).substr(0, 5));
            for (const char* sign : {"eventNodeBg", "Button_90"})
                node.setShown(sign, hasEvent(day, h));
            node.widget()->setAnchorPoint({0.5f, 0.5f});
            node.widget()->setPosition(x, bar->getPositionY());
            view->addChild(node.widget());
        }
    bar->setContentSize({x + kNarrow, 30});
    // Has to follow setContentSize(), since the anchor in points depends on the size. It brings
    // the bar's left edge to 0.
    bar->setPositionX(bar->getAnchorPointInPoints().x);
    view->setInnerSize({x + kNarrow, kHeight});
    // The minute becomes a share of the way to the next hour: with line at 1000, nextHour at 1180
    // and minute 20, the mark starts at 1060.
    setAction(line + (nextHour - line) * float(minute) / 60, x, minute);
}

// First through the wide hours, then through the narrow ones, until half a day before the end.
void CorpsWarEventWindow::setAction(float line, float end, int minute) {
    auto* view = find<ScrollView>("ScrollView_85");
    Widget *mark = find("line"), *inner = view->getInnerContainer();
    mark->setPositionX(line);
    // Brings the mark to the middle of the view: with a view 800 wide and the mark at 1000, the
    // content starts at -600.
    inner->setPositionX(view->getContentSize().width / 2 - line);
    const float wideHours = float(60 - minute) / 60 + (minute < kEarlyMinutes ? 2 : 1);
    const float wideWay = wideHours * kWide;
    // Kept from falling below zero, because a negative way would also give the second movement a
    // negative duration.
    const float rest = std::max(end - 12 * kNarrow - line - wideWay, 0.0f);
    // A narrow hour of 90 units takes 3600 seconds, so a rest of 450 units takes 18000.
    const float seconds = wideHours * 3600, restSeconds = rest / kNarrow * 3600;
    // Both sequences have the same durations and opposite ways. They must be changed together, or
    // the mark drifts out of the middle.
    mark->runAction(sequence({moveBy(seconds, {wideWay, 0}), moveBy(restSeconds, {rest, 0})}));
    inner->runAction(sequence({moveBy(seconds, {-wideWay, 0}), moveBy(restSeconds, {-rest, 0})}));
}
