/*
 * Shows one page of the rules at a time. The opening event carries the index of the page, and a
 * tap on the background goes through the close event too, so closing has one path.
 */
#include "windows/common/HowToPlayWindow.h"

#include "systems/events/CommonEvents.h"

static const char* const kPages[] = {"ScrollView_Arena", "ScrollView_SpaceRuins", "ScrollView_EquipFuse",
                                     "ScrollView_EquipDes"};

HowToPlayWindow::HowToPlayWindow() : IWindow("HowToPlayWindow") {
    handle({
        {EventId::kShowRules, Opens, [this](const Params& params) { showPage(params.number(0)); }},
        {EventId::kCloseRules, WhileOpen, [this] { BackInDestory(find("Panel_center_bg")); }},
    });
}

void HowToPlayWindow::onLoad() {
    bindClick("Panel_bg", [] { PushEvent(EventId::kCloseRules); });
}

// An index outside 0 to 3 matches no page and hides them all.
void HowToPlayWindow::showPage(int page) {
    for (int i = 0; i < int(std::size(kPages)); ++i)
        setShown(kPages[i], i == page);
}
