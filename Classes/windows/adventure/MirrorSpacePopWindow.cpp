/*
 * Shows one of three pages: the rules, those who have helped, or those who ask for help. The
 * number in the opening event picks the page; showPage hides the others and fills the page's list
 * from the shared mirror data. Each row looks up its record by index when it is filled. Clicks
 * that close the window push an event, and its handler destroys it.
 */
#include "windows/adventure/MirrorSpacePopWindow.h"

#include "messages/MirrorSpace.pb.h"
#include "state/MirrorSpaceDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/events/AdventureEvents.h"
#include "ui/CorpsIcons.h"
#include "ui/WidgetMessageBox.h"

namespace {

constexpr int kGuards = 3;
enum TextId { kLevel = 198, kHelpedTimes = 325, kGuardsLeft = 326, kNothingForIt = 336 };
// In the order of the enum Page, whose values serve as indices here.
const char* const kPages[] = {"pan_readme", "pan_record", "pan_help"};

void help(int64_t roleId) {
    const auto go = [roleId] {
        CS23515 request;
        request.set_targetid(roleId);
        send(request);
    };
    // With helps left the request goes out at once; with none left the player is asked first, and
    // the same step is handed to the box. It holds its own copy of the id, so it doesn't depend on
    // the row.
    if (mirrors().m_nRemainAssistTimes > 0) return go();
    WidgetMessageBox::DoModal("", kNothingForIt, MessageBoxType::ConfirmCancel, go);
}

}  // namespace

MirrorSpacePopWindow::MirrorSpacePopWindow() : IWindow("MirrorSpacePopWindow") {
    handle({
        {EventId::kShowMirrorSpacePopUp, Opens,
         [this](const Params& params) { showPage(params.number(0, -1)); }},
        {EventId::kCloseMirrorSpacePop, WhileOpen, [this] { Destroy(); }},
    });
}

void MirrorSpacePopWindow::onLoad() {
    bindClick("MirrorSpacePopWindow", [] { PushEvent(EventId::kCloseMirrorSpacePop); });
    for (const char* page : kPages)
        setShown(page, false);
    for (const char* page : {"pan_record", "pan_help"})
        part(page).bindClick("back", [] { PushEvent(EventId::kCloseMirrorSpacePop); });
    // Both pages name their list alike, so each one is looked up within its own page.
    m_records = GrowingList(TemplateList(part("pan_record"), "ListView_57"), {});
    m_invitations = GrowingList(TemplateList(part("pan_help"), "ListView_57"), {});
}

void MirrorSpacePopWindow::showPage(int page) {
    // An event without a number gives -1 and ends here, with the pages left as they are.
    if (page < Rules || page > Invitations) return;
    for (int i = Rules; i <= Invitations; ++i)
        setShown(kPages[i], i == page);
    if (page == HelpGiven)
        m_records.fill(int(mirrors().getHelpRecords().size()),
                       [this](const Form& row, int i) { showRecord(row, i); });
    if (page != Invitations) return;
    m_invitations.clear();  // its rows have a label of the same name
    part("pan_help").setText("Label_54_value", mirrors().m_nRemainAssistTimes);
    m_invitations.fill(int(mirrors().getInviteRecords().size()),
                       [this](const Form& row, int i) { showInvitation(row, i); });
}

void MirrorSpacePopWindow::showRole(const Form& row, const RoleInfo& role) const {
    getHeroIcon(row.find("pan_icon"), role.m_nRoleType, role.m_nRoleLevel, role.m_nStarLevel);
    row.setText("Label_54_0", langText(kLevel, role.m_nRoleLevel));
    row.setFittingText("Label_54_0_1", role.m_strRoleName);
}

void MirrorSpacePopWindow::showRecord(const Form& row, int index) const {
    // The count was taken when the list was filled, the record is read now; an index past the end
    // leaves the row untouched.
    if (index >= int(mirrors().getHelpRecords().size())) return;
    const MirrorSpaceHelpRecord& record = mirrors().getHelpRecords()[size_t(index)];
    showRole(row, record);
    row.setText("Label_54_value", langText(kHelpedTimes, record.m_nAssistTotalTimes));
    // The record holds milliseconds, the clock seconds: 90500 becomes 90, and at second 150 that
    // is 60 seconds ago. If the clock is behind the record, the result is raised to 0.
    const long long ago = TimeSystem::GetCurrentSecond() - record.m_llAssistTime / 1000;
    row.setText("recordTime", UtilityHelpFunction::formatTime_0(std::max(ago, 0LL)));
}

void MirrorSpacePopWindow::showInvitation(const Form& row, int index) const {
    if (index >= int(mirrors().getInviteRecords().size())) return;
    const MirrorSpaceInvitationRecord& invitation = mirrors().getInviteRecords()[size_t(index)];
    showRole(row, invitation);
    // With one guard beaten, 3 - 1 = 2 are left.
    row.setText("Label_54_value", langText(kGuardsLeft, kGuards - invitation.m_Progress.m_llFinishNum));
    // Copies the id, since the reference into the list need not outlast this call.
    row.bindClick("Button_64", [id = invitation.m_llRoleId] { help(id); });
}
