/*
 * Shows corps by pages in two tabs, one for all and one for a search. Both draw the same list from
 * corps().getCorpsList(), which holds whatever was asked for last. m_isSearching therefore decides
 * which panel shows it, and m_hasSearched whether it may appear as a result of the search.
 * Requests go out from the buttons, and when the list changes UpdateList() draws it anew. m_number
 * and m_name keep the search, so that turning its pages does not depend on what is in the field by
 * then.
 */
#include "windows/social/CorpsListWindow.h"

#include "engine/TextInput.h"
#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "ui/GotoLinks.h"
#include "ui/Tabs.h"
#include "ui/WindowTopTitle.h"
#include "windows/social/CorpsLabels.h"

namespace {

enum TextId { kHallLevel = 198, kFromLevel = 273, kNobodyYet = 296, kNothingFound = 297 };
constexpr int kLongestName = 12;  // characters
const char* const kAll = "Panel_75";
const char* const kSearch = "Panel_86";
const engine::Color3B kTooHigh(196, 44, 8), kHighEnough(20, 208, 254);

const CorpsListData& corpsList() {
    return corps().getCorpsList();
}

void askFor(int page) {
    CS22801 request;
    request.set_pageindex(page);
    send(request);
}

void apply(int64_t corpsId) {
    CS22805 request;
    request.set_armygroupid(corpsId);
    send(request);
}

// Signs and blanks count as letters here: "-5" and "12 " are names, and so is an empty text.
bool isNumber(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}

}  // namespace

CorpsListWindow::CorpsListWindow() : IWindow("CorpsListWindow") {
    fillScreen();
    handle({
        {EventId::kShowCorpsList, Opens, [this] { UpdateList(); }},
        {EventId::kCorpsListChanged, WhileOpen, [this] { UpdateList(); }},
        {EventId::kCloseCorpsList, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsListWindow::onLoad() {
    PushEvent(EventId::kCloseCorpsPopUp);
    PushEvent(EventId::kCloseCorpsBoard);
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_biaoti_juntuan.png",
        [] {
            PushEvent(EventId::kShowLobby);
            returnThroughLink();
        },
        WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::CorpsCoins);
    m_all = TemplateList(part(kAll), "ListView_14");
    m_found = TemplateList(part(kSearch), "ListView_14");

    bindClick("btn_join", [this] {
        const bool wasSearching = m_isSearching;
        chooseTab(false);
        askFor(0);
        // chooseTab() marks the tab at once, but the panels change only in UpdateList(). The
        // callback returns to the tab that was chosen before, so that the mark fits the panel
        // still in view.
        waitForReply([this, wasSearching] { chooseTab(wasSearching); });
    });
    bindClick("btn_search", [this] {
        chooseTab(true);
        // The shared list may still hold the corps of the other tab. Until a search is made, this
        // keeps them from being shown as its results.
        m_hasSearched = false;
        UpdateList();
    });
    bindClick("Button_46", [] { PushEvent(EventId::kShowCorpsPopUp, 0); });
    bindClick("Button_46_0", [] { send(CS22855()); });
    bindClick("Button_88", [this] { search(); });
    part(kSearch).find<engine::TextField>("TextField_50")->setMaxLength(kLongestName);
    bindInput(part(kSearch), "TextField_50", {400, 44});
    chooseTab(false);
}

void CorpsListWindow::onClose() {
    // The next time, the window starts with the list of all again.
    m_isSearching = m_hasSearched = false;
}

void CorpsListWindow::chooseTab(bool isSearching) {
    m_isSearching = isSearching;
    showTab(*this, "btn_join", "Image_79", "Image_80", !isSearching);
    showTab(*this, "btn_search", "Image_81", "Image_82", isSearching);
}

void CorpsListWindow::UpdateList() {
    setShown(kAll, !m_isSearching);
    setShown(kSearch, m_isSearching);
    const int page = corpsList().m_nPageIndex, count = corpsList().m_nMaxPage;
    const bool isEmpty = corpsList().m_vecCorps.empty();
    const Form panel = part(m_isSearching ? kSearch : kAll);
    // In the search tab an empty list means that nothing was found only after a search. Before it,
    // no words are shown.
    panel.setShown("Label_139", isEmpty && (!m_isSearching || m_hasSearched));
    panel.setText("Label_139", langText(m_isSearching ? kNothingFound : kNobodyYet));
    if (!m_isSearching) {
        showRows(panel, m_all);
        showPages(panel, {"Button_52", "Button_52_0", "Label_55"}, page, count, askFor);
        return;
    }
    panel.setShown("Label_55", m_hasSearched);
    panel.setShown("Image_51_0", m_hasSearched && !isEmpty);
    if (m_hasSearched) {
        showRows(panel, m_found);
        showPages(panel, {"Button_52_1", "Button_52_0_0", "Label_55"}, page, count,
                  [this](int wanted) { askForFound(wanted); });
        return;
    }
    // Before a search showPages() is not called, so its buttons are hidden here, and rows of an
    // earlier search are removed.
    m_found.clear();
    for (const char* button : {"Button_52_1", "Button_52_0_0"})
        panel.setShown(button, false);
}

void CorpsListWindow::showRows(const Form& panel, TemplateList& list) {
    const std::vector<CorpsData>& all = corpsList().m_vecCorps;
    list.fill(int(all.size()), [&](const Form& row, int i) { fillIn(row, all[size_t(i)]); });
}

void CorpsListWindow::fillIn(const Form& row, const CorpsData& corps) {
    const bool isFull = corps.m_nMemberCount == corps.m_nMaxMembers;
    const bool hasApplied = corps.m_nRoleStatus == CorpsData::Applied;
    // The level asked for is itself enough: at 30 a player of level 29 is turned away, one of
    // level 30 is not.
    const bool isTooHigh = localPlayer().GetPlayerLevel() < corps.m_nApplyLevel;
    row.setText("BitmapLabel_83", corps.m_strRank);
    showBadge(row.find("Image_124"), corps.m_nIconTemplateId);
    row.setText("Label_22", langText(kHallLevel, corps.m_nHallLevel));
    // This comes before showName(), which places the label by its anchor in points, and that
    // depends on how large the words make it.
    row.setText("Label_20", formatText("(%lld)", corps.m_llSequence));
    showName(row, "Label_19", corps.m_strName, "Label_20");
    row.setText("Label_19_0", formatText("%d/%d", corps.m_nMemberCount, corps.m_nMaxMembers));
    row.setText("Label_19_0_2", langText(kFromLevel, corps.m_nApplyLevel));
    row.setTextColor("Label_19_0_2", isTooHigh ? kTooHigh : kHighEnough);
    row.setText("Label_34", corps.m_strDeclaration);

    row.setShown("Image_39_0", isFull);
    row.setShown("Image_39_1", hasApplied);
    row.setShown("Image_39_2", isTooHigh);
    // The marks above do not exclude each other; a corps can be full and too high at once. The
    // button needs all three to be absent.
    row.setShown("Button_35", !isFull && !hasApplied && !isTooHigh);
    // The number is copied into the handler, since the entry belongs to a list that the next reply
    // may replace.
    row.bindClick("Button_35", [id = corps.m_llId] { apply(id); });
}

// Digits alone are the number of a corps. One that is too large for a number belongs to nobody.
void CorpsListWindow::search() {
    const std::string words = part(kSearch).find<engine::TextField>("TextField_50")->getString();
    // One of the two stays empty: "123" gives the number 123 and no name, "Red7" gives 0 and the
    // name.
    m_number = isNumber(words) ? utility::to_int(words) : 0;
    m_name = isNumber(words) ? "" : words;
    m_hasSearched = true;
    askForFound(1);
}

void CorpsListWindow::askForFound(int page) const {
    CS22807 request;
    // 0 stands for a search by name. The number is sent in either case, the name only when there
    // is no number.
    if (m_number == 0) request.set_armygroupname(m_name);
    request.set_armygroupsequence(m_number);
    request.set_pageindex(page);
    send(request);
}
