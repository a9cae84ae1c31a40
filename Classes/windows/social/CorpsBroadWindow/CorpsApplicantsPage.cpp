/*
 * Shows who asks to join the corps and sends the player's answer for a row. What it shows comes
 * from the corps data, so an answer changes nothing here by itself; the list is filled anew when
 * show runs again. load has to come before show, because it sets the page's root and builds the
 * list.
 */
#include "windows/social/CorpsBroadWindow/CorpsApplicantsPage.h"

#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/CorpsIcons.h"
#include "windows/social/ArenaLabels.h"
#include "windows/social/CorpsLabels.h"

static void answer(int64_t applicant, PB_ApplyOp operation) {
    CS22815 request;
    request.set_armymemberid(applicant);
    request.set_applyop(operation);
    send(request);
}

void CorpsApplicantsPage::load(const Form& window) {
    m_window = window;
    setRoot(window.find("pan_Apply"));
    m_applicants = GrowingList(TemplateList(*this, "ListView_14"), GrowingList::kRarelyLong);
}

// Nobody can be taken in while the corps is full.
void CorpsApplicantsPage::show() {
    // Text ids for the hint, which explains why the list is empty.
    constexpr int kIsFull = 294, kNobody = 295;
    const CorpsData& corps = CorpsDataManager::m_pMySelf->getCorpsBroad();
    const bool isFull = int(corps.m_vecMember.size()) >= corps.m_nMaxMembers;
    // This is a copy, and the row callback holds its own, because rows may still be coming in
    // after show has returned and the corps data may have changed by then.
    const auto applicants = isFull ? std::vector<CorpsMemberData>() : corps.m_vecApplicant;
    m_applicants.fill(int(applicants.size()),
                      [this, applicants](const Form& row, int i) { fillIn(row, applicants[size_t(i)]); });
    // The hint belongs to the window and not to this page's panel. A full corps, say 30 of 30,
    // gets an empty list and so the hint, even when applicants are waiting.
    m_window.setShown("Label_138", applicants.empty());
    m_window.setText("Label_138", langText(isFull ? kIsFull : kNobody));
}

void CorpsApplicantsPage::fillIn(const Form& row, const CorpsMemberData& applicant) {
    getHeroIcon(row.find("Panel_28"), applicant.m_nRoleType, applicant.m_nRoleLevel, applicant.m_nStarLevel);
    row.setText("Label_19_0", formatText("Lv.%d", applicant.m_nRoleLevel));
    showName(row, "Label_19", applicant.m_strRoleName, "Image_73");
    row.setText("BitmapLabel_84", applicant.m_nVipLevel);
    row.setText("Label_19_0_1", applicant.m_nFighting);
    // The buttons keep the id alone, so a click doesn't depend on the applicant's entry still
    // being there.
    row.bindClick("Button_35_0", [id = applicant.m_llRoleId] { answer(id, army_group_agree); });
    row.bindClick("Button_35_1", [id = applicant.m_llRoleId] { answer(id, army_group_reject); });
    row.bindClick("Button_35_0_0", [id = applicant.m_llRoleId] { lookOver(id); });
}
