/*
 * Switches between the pages and lends them two overlays, the choice of badges and the question.
 * An event brings the page's number and, for some, an argument; showPage() makes that page visible
 * and fills it. chooseIcon() and ask() each take a callback, which runs once the player has chosen
 * or agreed.
 */
#include "windows/social/CorpsPopWindow/CorpsPopWindow.h"

#include "state/CorpsDataManager.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/CorpsTables.h"
#include "ui/CorpsIcons.h"
#include "ui/FitText.h"

static constexpr int kIconsInRow = 5;

CorpsPopWindow::CorpsPopWindow() : IWindow("CorpsPopWindow") {
    handle({
        {EventId::kShowCorpsPopUp, Opens, [this](const Params& params) { showPage(params); }},
        {EventId::kCloseCorpsPopUp, WhileOpen, [this] { BackInDestory(); }},
    });
}

void CorpsPopWindow::onLoad() {
    for (const char* way : {"popWindow", "research_back"})
        bindClick(way, [] { PushEvent(EventId::kCloseCorpsPopUp); });
    m_icons = TemplateList(*this, "ListView_151");
    bindClick("pan_iconSelecter", [this] { setShown("pan_iconSelecter", false); });
    bindClick("Button_110", [this] { setShown("pan_tip", false); });
    // Both colours are read from the layout before ask() first changes them, as it may swap them
    // between the labels.
    m_nameColor = part("pan_tip").find("Label_111_0")->getColor();
    m_wordsColor = part("pan_tip").find("Label_111_1")->getColor();
    m_founding.load(*this);
    m_member.load(*this);
    m_rules.load(*this);
    m_gifts.load(*this);
}

// Called whichever page is open; the two pages check for themselves whether they are visible.
void CorpsPopWindow::onTick() {
    m_member.tick();
    m_gifts.tick();
}

void CorpsPopWindow::showPage(const Params& params) {
    const int page = params.number(0);
    // Overlays left from the page before are hidden first, so an old question can't stand over a
    // new page.
    for (const char* above : {"pan_iconSelecter", "pan_tip"})
        setShown(above, false);
    setShown("pan_create", page == Founding);
    setShown("pan_memberInfo", page == Member);
    setShown("pan_config", page == Rules);
    setShown("pan_research", page == Gifts);
    if (page == Founding) m_founding.show();
    if (page == Member) m_member.show(params.number(1));
    if (page == Rules) m_rules.show();
    if (page == Gifts) m_gifts.show(params.number(1));
}

// Icons are numbered from 1 on without a gap.
void CorpsPopWindow::chooseIcon(std::function<void(int)> onChosen) {
    m_onIconChosen = std::move(onChosen);
    const int count = int(TDataManager<CorpsIconData>::m_pMySelf->GetDataNumber());
    // Rounds up: 12 icons make (12 + 4) / 5 = 3 rows, and the last one starts with icon 11.
    m_icons.fill((count + kIconsInRow - 1) / kIconsInRow,
                 [this](const Form& row, int i) { fillIconRow(row, i * kIconsInRow + 1); });
    setShown("pan_iconSelecter", true);
}

void CorpsPopWindow::fillIconRow(const Form& row, int firstIcon) {
    for (int i = 0; i < kIconsInRow; ++i) {
        const int icon = firstIcon + i;
        const std::string place = "node_" + std::to_string(i);
        // With 12 icons the last row still has places for 13 to 15; the result of showBadge()
        // decides whether a place is shown.
        row.setShown(place, showBadge(row.find(place), icon));
        row.bindClick(place, [this, icon] {
            setShown("pan_iconSelecter", false);
            m_onIconChosen(icon);
        });
    }
}

void CorpsPopWindow::ask(const Question& question, std::function<void()> onYes) {
    const Form box = part("pan_tip");
    box.setText("Label_111_0", question.middle);
    box.setText("Label_111_1", question.end);
    // The name takes its colour along: if it stands last, the two labels swap theirs.
    box.setTextColor("Label_111_0", question.isNameLast ? m_wordsColor : m_nameColor);
    box.setTextColor("Label_111_1", question.isNameLast ? m_nameColor : m_wordsColor);
    placeInRow({box.find("Label_111"), box.find("Label_111_0"), box.find("Label_111_1")}, 0);
    // Bound again for each question, with a copy of its own onYes. The box is hidden before that
    // runs.
    box.bindClick("Button_109", [this, onYes] {
        setShown("pan_tip", false);
        onYes();
    });
    setShown("pan_tip", true);
}
