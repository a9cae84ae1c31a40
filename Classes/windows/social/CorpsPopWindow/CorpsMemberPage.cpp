/*
 * Shows one member and offers what the player's own post allows. show() finds him by his index,
 * keeps his id, lets showRights() lay out the buttons and bindActions() tie them to requests, the
 * weighty ones behind the window's question. tick() compares the count of member changes and, when
 * it has moved on, looks him up by id and shows him afresh.
 */
#include "windows/social/CorpsPopWindow/CorpsMemberPage.h"

#include "messages/Corps.pb.h"
#include "state/ChatManager.h"
#include "state/CorpsDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/CorpsIcons.h"
#include "windows/social/ArenaLabels.h"
#include "windows/social/CorpsPopWindow/CorpsPopWindow.h"

namespace {

enum TextId { kHasToLeave = 284, kBecomesOfficer = 285, kIsNoOfficer = 286, kTheCorpsGoesTo = 313 };
const char* const kDismiss = "Button_tick";
const char* const kPromote = "Button_up";
const char* const kDemote = "Button_down";
const char* const kHandOver = "Button_tranfer";

void setPost(int64_t member, CS22809::PB_JobOp operation) {
    CS22809 request;
    request.set_armymemberid(member);
    request.set_jopop(operation);
    send(request);
}

// The buttons come in order from top to bottom, as showRights() places them. Only a lower post
// gives rights over a member; equals and superiors yield an empty list.
std::vector<const char*> rightsOver(int memberPost) {
    const int own = corps().getMySelf().m_nPost;
    if (own == CorpsMemberData::Leader && memberPost == CorpsMemberData::Officer)
        return {kDemote, kHandOver, kDismiss};
    if (own == CorpsMemberData::Leader && memberPost == CorpsMemberData::Common) return {kPromote, kDismiss};
    if (own == CorpsMemberData::Officer && memberPost == CorpsMemberData::Common) return {kDismiss};
    return {};
}

}  // namespace

void CorpsMemberPage::load(const Form& window) {
    setRoot(window.find("pan_memberInfo"));
    // Measured here, before showRights() has ever stretched the frame; all later heights are
    // reckoned from it.
    m_frame = find("Image_146")->getContentSize();
}

void CorpsMemberPage::show(int index) {
    const std::vector<CorpsMemberData>& all = corps().getCorpsBroad().m_vecMember;
    // Also the way out for tick(), which passes -1 when the member has left the corps.
    if (index < 0 || index >= int(all.size())) return IWindow::PushEvent(EventId::kCloseCorpsPopUp);
    const CorpsMemberData& member = all[size_t(index)];
    m_memberId = member.m_llRoleId;
    m_shownChange = corps().getMemberChanges();
    getHeroIcon(find("Panel_133"), member.m_nRoleType, member.m_nRoleLevel, member.m_nStarLevel, 0.8f);
    setText("Label_111", formatText("Lv.%d", member.m_nRoleLevel));
    setFittingText("Label_111_1", member.m_strRoleName);
    showRights(member.m_nPost);
    bindActions(member);
}

void CorpsMemberPage::tick() {
    if (!widget()->isVisible() || m_shownChange == corps().getMemberChanges()) return;
    // Searched by id, as a change may have moved him to another index.
    const std::vector<CorpsMemberData>& all = corps().getCorpsBroad().m_vecMember;
    const auto member = std::find_if(
        all.begin(), all.end(), [this](const CorpsMemberData& one) { return one.m_llRoleId == m_memberId; });
    // Noted here as well as in show(), which returns before noting it when the member is gone;
    // otherwise each tick would push the closing event again.
    m_shownChange = corps().getMemberChanges();
    m_window.takeBackQuestion();  // it may be about a right that he has no more
    show(member == all.end() ? -1 : int(member - all.begin()));
}

// The frame grows by a step for each further button, and stays in the middle. What stands in it keeps to its
// upper edge.
void CorpsMemberPage::showRights(int memberPost) {
    constexpr float kStep = 64, kLowerEdge = 46;
    const std::vector<const char*> rights = rightsOver(memberPost);
    for (const char* button : {kDismiss, kPromote, kDemote, kHandOver})
        setShown(button, false);
    engine::Widget* frame = find("Image_146");
    // Three rights add 192 to the height. The growth is measured from the present height, not the
    // original, so going from three rights to one gives -128 and showing the page repeatedly adds
    // up to nothing.
    const float height = m_frame.height + kStep * float(rights.size());
    const float growth = height - frame->getContentSize().height;
    const float middle = frame->getBoundingBox().center().y;
    frame->setContentSize({m_frame.width, height});
    // Comparing the middle before and after the resize keeps the frame in place whatever its
    // anchor is.
    frame->setPositionY(frame->getPositionY() + middle - frame->getBoundingBox().center().y);
    // Children are placed from the lower edge, so they have to rise by the growth to keep their
    // distance from the upper one. The buttons of the rights get their own places only afterwards.
    for (const engine::Ref<engine::Node>& child : frame->getAddedChildren())
        child->setPositionY(child->getPositionY() + growth);
    for (size_t i = 0; i < rights.size(); ++i) {
        // The first right stands highest: three of them get the heights 174, 110 and 46.
        const size_t below = rights.size() - 1 - i;
        find(rights[i])->setPosition(m_frame.width / 2, kLowerEdge + kStep * float(below));
        setShown(rights[i], true);
    }
}

void CorpsMemberPage::bindActions(const CorpsMemberData& member) {
    // Copied, since the handlers run later, when the list that holds the member may have changed.
    const int64_t id = member.m_llRoleId;
    const std::string name = member.m_strRoleName;
    bindClick("Button_look", [id] {
        lookOver(id);
        IWindow::PushEvent(EventId::kCloseCorpsPopUp);
    });
    bindClick("Button_talk",
              [id, name] { IWindow::PushEvent(EventId::kOpenChat, int(ChatManager::Personal), id, name); });
    bindClick(kDismiss, [this, id, name] {
        m_window.ask({name, langText(kHasToLeave)}, [id] {
            CS22811 request;
            request.set_armymemberid(id);
            send(request);
        });
    });
    bindClick(kPromote, [this, id, name] {
        m_window.ask({name, langText(kBecomesOfficer)}, [id] { setPost(id, CS22809::up); });
    });
    bindClick(kDemote, [this, id, name] {
        m_window.ask({name, langText(kIsNoOfficer)}, [id] { setPost(id, CS22809::down); });
    });
    bindClick(kHandOver, [this, id, name] {
        // Here the name comes second, and the true tells ask() to colour that part.
        m_window.ask({langText(kTheCorpsGoesTo), name, true}, [id] {
            CS22823 request;
            request.set_newleaderid(id);
            send(request);
        });
    });
}
