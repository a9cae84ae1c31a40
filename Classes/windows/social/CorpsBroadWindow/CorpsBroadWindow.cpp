/*
 * Runs the corps board as a tabbed window over four pages that share the window's widgets.
 * Touching a tab lights it and sends a request; the page itself changes when kCorpsPageChanged
 * arrives and showPage runs. m_tab is therefore the page on view, not the last tab touched.
 * Between events, onTick watches the counter of member changes and draws the current page again
 * when it moves.
 */
#include "windows/social/CorpsBroadWindow/CorpsBroadWindow.h"

#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Places.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/WindowTopTitle.h"

namespace {

// In the order of Tab, since showPage uses the same index for both.
const char* const kPanels[] = {"pan_Info", "pan_Apply", "pan_List", "pan_Log"};
const engine::Color3B kTabWords(63, 98, 128), kChosenWords(98, 235, 255);

std::string tabName(int tab) {
    return "tab_" + std::to_string(tab);
}

bool mayAnswer() {
    return corps().getMySelf().m_nPost != CorpsMemberData::Common;
}

}  // namespace

CorpsBroadWindow::CorpsBroadWindow() : IWindow("CorpsBroadWindow") {
    fillScreen();
    handle({
        {EventId::kShowCorpsBoard, Opens, [this] { showPage(Members); }},
        {EventId::kCorpsPageChanged, WhileOpen,
         [this](const Params& params) {
             // With a second parameter of 0 the corps pop-up closes as well: (1, 0) closes it and
             // shows the applicants, while (1) alone leaves it open.
             if (params.count() == 2 && params.number(1) == 0) PushEvent(EventId::kCloseCorpsPopUp);
             showPage(params.number(0));
         }},
        {EventId::kCloseCorpsBoard, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsBroadWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsList);
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_biaoti_juntuandating.png",
        [] { PushEvent(EventId::kShowCorpsLobby); }, WindowTopTitle::Diamonds, WindowTopTitle::Gold,
        WindowTopTitle::CorpsCoins);
    // The pages look up their panels in the loaded window, so this has to happen before any of
    // them is shown.
    m_members.load(*this);
    m_applicants.load(*this);
    m_ranking.load(*this);
    m_log.load(*this);

    for (int tab = 0; tab < Count; ++tab)
        bindClick(tabName(tab), [this, tab] { ask(tab); });
    corps().m_bBoardWindowOpen = true;
}

void CorpsBroadWindow::onClose() {
    corps().m_bBoardWindowOpen = false;
}

// The tab lights up at once. When the server refuses, the one whose page is still there does again.
void CorpsBroadWindow::ask(int tab) {
    // m_tab stays as it is here. If it changed now, a refusal would have no earlier tab to go back
    // to.
    light(tab);
    if (tab == Members) enter(Place::Corps);
    if (tab == Applicants) send(CS22813());
    if (tab == Ranking) CorpsRankingPage::ask(1);
    if (tab == Log) send(CS22825());
    waitForReply([this] { light(m_tab); });
}

void CorpsBroadWindow::light(int chosen) {
    for (int tab = 0; tab < Count; ++tab) {
        const bool isChosen = tab == chosen;
        setImage(
            tabName(tab),
            isChosen ? "CorpsWindow_anniu_juntuan_yeqian02.png" : "CorpsWindow_anniu_juntuan_yeqian01.png",
            engine::TextureSource::Frame);
        // The chosen tab lies on top at 100. The rest go down from left to right, from 99 for
        // Members to 96 for Log, so that where two overlap the earlier one covers the later.
        find(tabName(tab))->setLocalZ(isChosen ? 100 : 99 - tab);
        part(tabName(tab)).setTextColor("Label_79", isChosen ? kChosenWords : kTabWords);
    }
}

void CorpsBroadWindow::onTick() {
    // showPage notes the counter, so one change leads to one redraw and not to one in each tick.
    // The redraw also catches a change of the player's own post.
    if (m_shownChange != corps().getMemberChanges()) showPage(m_tab);
}

void CorpsBroadWindow::showPage(int tab) {
    // The number comes from an event and is used as an index, so anything outside 0 to 3 leaves
    // the page as it is.
    if (tab < 0 || tab >= Count) return;
    if (tab == Applicants && !mayAnswer()) tab = Members;  // he is no officer any more
    m_tab = tab;
    m_shownChange = corps().getMemberChanges();
    for (int i = 0; i < Count; ++i)
        setShown(kPanels[i], i == tab);
    // The hint lies outside the panels and would stay when the page changes. The applicants' page,
    // shown after this, turns it on again if it needs it.
    setShown("Label_138", false);
    if (tab == Members) m_members.show();
    if (tab == Applicants) m_applicants.show();
    if (tab == Ranking) m_ranking.show();
    if (tab == Log) m_log.show();
    light(tab);
    UpdateTab();
}

// Only leader and officers hear who wants to come in. Behind the first tab, those that he may see stand side
// by side.
void CorpsBroadWindow::UpdateTab() {
    setShown(tabName(Members), true);
    // The step is added before use, so the first tab stands at 14, then 202 and 390. A common
    // member has no Applicants tab, and Log moves up to 202.
    float x = -174;
    for (int tab : {Ranking, Applicants, Log}) {
        const bool isShown = tab != Applicants || mayAnswer();
        setShown(tabName(tab), isShown);
        if (isShown) find(tabName(tab))->setPosition(x += 188, 524);
    }
}
