/*
 * Small helpers for the corps windows that keep nothing between calls: they set up widgets of the
 * form they are given, or ask whether the corps is frozen.
 */
#include "windows/social/CorpsLabels.h"

#include "base/TextFormat.h"
#include "state/CorpsDataManager.h"
#include "ui/FitText.h"
#include "ui/WidgetTip.h"

void showName(const Form& form, const std::string& label, const std::string& name,
              const std::string& follower) {
    constexpr float kGap = 5;
    auto* text = form.find<engine::Text>(label);
    showFitting(text, name);
    engine::Widget* behind = form.find(follower);
    const bool isChild = behind->getParent() == text;
    // A position counts from the parent: a child of the name starts at 0, another widget at the
    // name's left edge. With a name at 100 that is 80 wide, the follower's left edge comes to 185,
    // wherever its anchor is.
    const float left = isChild ? 0 : text->getBoundingBox().x;
    behind->setPositionX(left + text->getTextSize().width + kGap + behind->getAnchorPointInPoints().x);
}

void showPages(const Form& panel, const PageButtons& buttons, int page, int count,
               std::function<void(int page)> ask) {
    panel.setText(buttons.label, formatText("%d/%d", page, count));
    panel.setShown(buttons.back, page > 1);
    panel.setShown(buttons.next, page < count);
    panel.bindClick(buttons.back, [ask, page] { ask(page - 1); });
    panel.bindClick(buttons.next, [ask, page] { ask(page + 1); });
}

void bindInput(const Form& form, const std::string& field, engine::Size room) {
    engine::Widget* input = form.find(field);
    input->setTouchEnabled(true);
    if (input->getContentSize().width < room.width) input->setContentSize(room);
}

bool tellIfFrozen() {
    constexpr int kFrozen = 482;
    if (!corps().m_Frozen.isRunning()) return false;
    WidgetTip::ShowTip(kFrozen);
    return true;
}
