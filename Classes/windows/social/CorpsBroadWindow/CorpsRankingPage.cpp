/*
 * Lists the corps one page at a time, as the server sends them. ask requests a page, and show
 * draws whatever list the corps data holds then, together with its page number. The paging buttons
 * use the same ask, so turning a page is again a request and not a local change.
 */
#include "windows/social/CorpsBroadWindow/CorpsRankingPage.h"

#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/CorpsIcons.h"
#include "windows/social/CorpsLabels.h"

// Static, so that it can be handed to showPages as a plain callback and called by the window
// without a page object. Pages count from 1 for the window's first request.
void CorpsRankingPage::ask(int page) {
    CS22819 request;
    request.set_pageindex(page);
    send(request);
}

void CorpsRankingPage::load(const Form& window) {
    setRoot(window.find("pan_List"));
    m_all = TemplateList(*this, "ListView_14");
}

void CorpsRankingPage::show() {
    const CorpsListData& list = corps().getCorpsList();
    // Unlike the growing lists, this callback captures by reference and counts on the rows being
    // filled within this call.
    m_all.fill(int(list.m_vecCorps.size()),
               [&](const Form& row, int i) { fillIn(row, list.m_vecCorps[size_t(i)]); });
    showPages(*this, {"Button_52", "Button_52_0", "Label_55"}, list.m_nPageIndex, list.m_nMaxPage, ask);
}

void CorpsRankingPage::fillIn(const Form& row, const CorpsData& corps) {
    constexpr int kHallLevel = 198;
    row.setText("BitmapLabel_83", corps.m_strRank);
    showBadge(row.find("Image_124"), corps.m_nIconTemplateId);
    row.setText("Label_22", langText(kHallLevel, corps.m_nHallLevel));
    row.setText("Label_20", formatText("(%lld)", corps.m_llSequence));
    showName(row, "Label_19", corps.m_strName, "Label_20");
    row.setText("Label_19_0_2", corps.m_llFighting);
    row.setText("Label_19_0", corps.m_strCreatorName);
    row.setText("Label_34", corps.m_strDeclaration);
}
