/*
 * Shows the corps' own figures, the buttons that suit the player's post, and a row for each
 * member. Rows may come in over time, so fillIn looks the member up by index in the current corps
 * data instead of keeping a reference. Leaving and dissolving go through a question first, while
 * the other buttons and the rows open pages of the corps pop-up by event.
 */
#include "windows/social/CorpsBroadWindow/CorpsMembersPage.h"

#include "messages/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "ui/IWindow.h"
#include "ui/WidgetMessageBox.h"
#include "windows/social/CorpsLabels.h"

namespace {

enum TextId { kTitle = 57, kPosts = 278, kLeave = 312, kDissolve = 475, kIsHere = 529 };
// The first parameter of kShowCorpsPopUp. kMember is followed by the member's index and kGifts by
// kHallGifts; kRules goes alone.
enum PopUpPage { kMember = 2, kRules = 3, kGifts = 4 };
constexpr int kHallGifts = 1;
// In the order of m_nPost, which fillIn compares with the index.
const char* const kPostMarks[] = {"Image_74", "Image_74_0", "Image_74_1"};

template <class Request>
void sendIfSure(int question) {
    // The request is made and sent in the callback, so nothing goes to the server before the
    // player has answered the box.
    WidgetMessageBox::DoModal(kTitle, question, MessageBoxType::ConfirmCancel, [] { send(Request()); });
}

void openGifts() {
    // tellIfFrozen comes first, and the gifts stay shut when it returns true.
    if (!tellIfFrozen()) IWindow::PushEvent(EventId::kShowCorpsPopUp, kGifts, kHallGifts);
}

}  // namespace

void CorpsMembersPage::load(const Form& window) {
    setRoot(window.find("pan_Info"));
    m_members = GrowingList(TemplateList(*this, "ListView_113"), {3, 2, 2});
    bindClick("Button_112", [] { IWindow::PushEvent(EventId::kShowCorpsPopUp, kRules); });
    bindClick("Button_112_0", [] { sendIfSure<CS22821>(kLeave); });
    bindClick("Button_112_1", openGifts);
    bindClick("Button_112_0_0", [] { sendIfSure<CS22853>(kDissolve); });
}

void CorpsMembersPage::show() {
    const CorpsData& own = corps().getCorpsBroad();
    showCorps(own);
    showButtons();
    m_members.fill(int(own.m_vecMember.size()), [this](const Form& row, int i) { fillIn(row, i); });
}

void CorpsMembersPage::showCorps(const CorpsData& own) {
    showBadge(find("Image_28"), own.m_nIconTemplateId);
    setText("Label_29", formatText("Lv.%d", own.m_nHallLevel));
    showName(*this, "Label_29_0", own.m_strName, "Label_29_0_1");
    setText("Label_29_uid", own.m_llSequence);
    setText("Label_29_member", formatText("%d/%d", own.m_vecMember.size(), own.m_nMaxMembers));
    setText("Label_29_fight", own.m_llFighting);
    setText("Label_29_progress", formatText("%d/%d", own.m_nHallExp, own.m_nHallMaxExp));
    // 30 of 120 gives 25. A maximum of 0 shows a full bar, which also avoids dividing by zero.
    setPercent("ProgressBar_99",
               own.m_nHallMaxExp > 0 ? 100 * float(own.m_nHallExp) / float(own.m_nHallMaxExp) : 100);
}

void CorpsMembersPage::showButtons() {
    // The leader gets the button to dissolve in place of the one to leave; nobody sees both.
    // Button_112, which opens the rules, is there for any post but Common.
    const int post = corps().getMySelf().m_nPost;
    setShown("Button_112", post != CorpsMemberData::Common);
    setShown("Button_112_0", post != CorpsMemberData::Leader);
    setShown("Button_112_0_0", post == CorpsMemberData::Leader);
}

void CorpsMembersPage::fillIn(const Form& row, int index) {
    const std::vector<CorpsMemberData>& all = corps().getCorpsBroad().m_vecMember;
    if (size_t(index) >= all.size()) return;  // he has gone since the list began to grow
    const CorpsMemberData& member = all[size_t(index)];
    getHeroIcon(row.find("Panel_117"), member.m_nRoleType, member.m_nRoleLevel, member.m_nStarLevel);
    row.setText("Label_29_0_1_2_3", formatText("Lv.%d", member.m_nRoleLevel));
    showName(row, "Label_29_0_1_2_3_4", member.m_strRoleName, "Image_74_1_0");
    row.setText("BitmapLabel_95", member.m_nVipLevel);
    // The names of the posts are consecutive texts from 278 on, so post 2 reads text 280. A new
    // post needs its text in that sequence.
    row.setText("Label_29_0_1_2_3_5", langText(kPosts + member.m_nPost));
    // One mark at most stays visible. The other two are hidden explicitly, and a post outside 0 to
    // 2 shows none.
    for (int post = 0; post < int(std::size(kPostMarks)); ++post)
        row.setShown(kPostMarks[post], post == member.m_nPost);
    row.setText("Label_29_0_1_2_3_4_0", member.m_nOnline ? langText(kIsHere) : member.m_strLastOnline);
    row.setText("Label_29_0_1_2_3_4_1", member.m_llContribution);
    ::bindClick(row.widget(), [index, id = member.m_llRoleId] {
        // The player's own row does nothing when touched. The pop-up is told the position in
        // m_vecMember, not the id.
        if (id != localPlayer().GetPlayerId()) IWindow::PushEvent(EventId::kShowCorpsPopUp, kMember, index);
    });
}
