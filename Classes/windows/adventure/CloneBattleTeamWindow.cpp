/*
 * Draws the places of the clone battle team, its reward and its boss, and sends what the player
 * decides. The team itself stays in the shared manager behind clones(), and kCloneTeamChanged
 * redraws the panel from there. Drawing the player's own row also sets the buttons he may use and
 * stores m_nMyRow, on which the question before quitting depends. Ticks are the clock for the wait
 * between invitations and for the regular request CS24203. onLoad must have taken out the picker's
 * cell before InitFormation clones it.
 */
#include "windows/adventure/CloneBattleTeamWindow.h"

#include <algorithm>

#include "engine/Actions.h"
#include "logic/frame/BaseScene.h"
#include "messages/CloneBattle.pb.h"
#include "messages/Journey.pb.h"
#include "state/CloneBattleManager.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "tables/HeroTables.h"
#include "tables/RoleTable.h"
#include "ui/Figures.h"
#include "ui/FitText.h"
#include "ui/IconRows.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/adventure/CloneLabels.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/ScrollThumb.h"

namespace {

constexpr int kPlaces = 5;
constexpr int kWorldChat = 1, kCorpsChat = 2;
const engine::Color3B kRed{218, 44, 105}, kYellow{216, 206, 44}, kGreen{72, 224, 25};
enum TextId {
    kNotice = 57,
    kReflectionOf = 440,
    kNotFought = 441,
    kFoughtSome = 442,
    kFoughtAll = 443,
    kLeaveAlone = 447,
    kLeaveOthers = 448,
    kLeave = 449,
    kHeroChanged = 450,
    kFewerThanFive = 451,
    kFull = 456,
    kJustCalled = 458
};

using Member = CloneBattleManager::_CloneBattleTeamHeroData_;

const std::vector<Member>& team() {
    return clones().getTeam();
}

bool isMe(const Member& member) {
    return member.m_llRoleId == localPlayer().GetPlayerId();
}

// Counted in ticks of onTick: at 30 frames a second this is 300.
int tenSeconds() {
    return int(battleFrameRate() * 10);
}

bool isLead(int templateId) {
    return RoleDataManager::CheckIsLeadingRole(templateId);
}

// A lead looks as he does when he has awakened so far.
int lookOf(const Member& member) {
    if (!isLead(member.m_nHeroId)) return member.m_nHeroId;
    // The id gives the role type, and type and awake level together give the row to draw; without
    // one his own id serves.
    const int type = RoleDataManager::GetRoleTypeByMainHeroId(member.m_nHeroId);
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(type, member.m_nAwakeLevel);
    return role ? role->m_nHeroId : member.m_nHeroId;
}

// The player's own hero who stands for him in the team.
const HeroData* chosenHero() {
    for (const Member& member : team()) {
        if (!isMe(member)) continue;
        return isLead(member.m_nHeroId) ? heroes().GetMainHero()
                                        : heroes().GetDataByIdFromBag(member.m_nHeroId);
    }
    // He has no row in the team. InitFormation and showHeroCell both cope with null.
    return nullptr;
}

}  // namespace

CloneBattleTeamWindow::CloneBattleTeamWindow() : IWindow("CloneBattleTeamWindow") {
    handle({
        {EventId::kShowCloneBattleTeam, Opens,
         [this] {
             showPurses(*this, "clonebattleteam");
             InitPanel();
         }},
        {EventId::kCloneTeamChanged, WhileOpen,
         [this](const Params& params) {
             InitPanel();
             UpdateTeamFormation();
             // The call button leaves the picker open; a first parameter of 1 closes it here.
             if (params.number(0) == 1) closeFormation();
         }},
        {EventId::kCloseCloneBattleTeam, WhileOpen, [this] { Destroy(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { showPurses(*this, "clonebattleteam"); }},
    });
}

void CloneBattleTeamWindow::onLoad() {
    // Starts as if the ten seconds had passed, so the first invitation is not held back.
    m_nInviteFrames = tenSeconds();
    bindPurses(*this, "clonebattleteam", GetWindowName());
    bindClick("clonebattleteam/back", [this] { leave(); });
    bindClick("clonebattleteam/info/quit", [this] { OnQuitTeamClick(); });
    bindClick("clonebattleteam/info/invite/world", [this] { invite(kWorldChat); });
    bindClick("clonebattleteam/info/invite/corps", [this] { invite(kCorpsChat); });
    bindClick("clonebattleteam/info/noquick", [this] { toggleJoining(); });
    bindClick("clonebattleteam/info/challenge", [this] { challenge(); });
    bindClick("clonebattleteam/info/sweep", [] { send(CS24225()); });
    bindClick("clonebattleteam/formation/panel", [this] { closeFormation(); });
    setShown("clonebattleteam/formation", false);
    m_pFormationCell = find("clonebattleteam/model/bg");
    // The reference in m_pFormationCell keeps the cell alive once it has left its parent, so it
    // must be stored first.
    m_pFormationCell->removeFromParent(false);
}

void CloneBattleTeamWindow::onClose() {
    m_pFormationCell = nullptr;
    m_nMyRow = -1;
    m_nRefreshFrames = 0;
}

void CloneBattleTeamWindow::onTick() {
    showScrollThumb(*this, "clonebattleteam/scrollbg", "clonebattleteam/scroll",
                    "clonebattleteam/formation/list");
    // Counts before the return below, so the wait between invitations runs on while
    // kCloneBattleSwept stops the polling.
    ++m_nInviteFrames;
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kCloneBattleSwept)) return;
    if (++m_nRefreshFrames < tenSeconds()) return;
    m_nRefreshFrames = 0;
    poll(CS24203());
}

// --- The team ---

void CloneBattleTeamWindow::InitPanel() {
    find("clonebattleteam/info/noquick")->setBright(clones().m_bAuto);
    for (int row = 0; row < kPlaces; ++row)
        showMember(row);
    showReward();
    showBoss();
}

void CloneBattleTeamWindow::showMember(int row) {
    const Form place = part(numbered("clonebattleteam/info/member/", row));
    const bool isTaken = row < int(team().size());
    engine::Widget* icon = place.find("hero");
    // Each redraw passes here, so the old icon must go or the new one would lie on top of it.
    icon->removeAllChildren();
    for (const char* part : {"name", "status", "formation"})
        place.setShown(part, isTaken);
    if (!isTaken) return;

    const Member& member = team()[size_t(row)];
    WidgetItemIconEx* picture = showIcon(icon, {PB_Reward::hero, lookOf(member), 1});
    if (picture) {
        picture->setName("heroIcon");
        addStars(picture, member.m_nStarLevel, picture->getMiddle() - engine::Vec2(0, 40));
        // The id is copied, because a reference to the member could dangle once the team is filled
        // anew.
        picture->setClickCallBack([id = member.m_llRoleId] {
            CS21417 request;
            request.set_roleid(id);
            request.set_formationtype(::main);
            send(request);
        });
    }
    place.setFittingText("name", member.m_strRoleName);
    const int allowed = clones().m_nMaxTarget;
    // With 3 allowed, 0 is red, 1 and 2 are yellow, 3 is green. With 0 allowed both flags are
    // true, and isNew wins because it is asked first.
    const bool isNew = member.m_nTimes == 0, isDone = member.m_nTimes == allowed;
    place.setText("status", isNew    ? langText(kNotFought)
                            : isDone ? langText(kFoughtAll)
                                     : langText(kFoughtSome, member.m_nTimes, allowed));
    place.setTextColor("status", isNew ? kRed : isDone ? kGreen : kYellow);
    place.setShown("formation", isMe(member));
    if (!isMe(member)) return;
    m_nMyRow = row;
    place.bindClick("formation", [this] { InitFormation(); });
    ::setEnabled(find("clonebattleteam/info/quit"), isNew);
    // Only a player in the first place, row 0, can turn the switch for joining; others just see
    // its state.
    find("clonebattleteam/info/noquick")->setTouchEnabled(row == 0);
    showOwnStatus(member.m_nTimes, allowed);
    // Narrows the setting above: with 3 allowed he can change his hero after 0, 1 or 2 fights, but
    // not after the third.
    place.setShown("formation", isNew || !isDone);
}

// With 3 allowed, 0 fights open the challenge, 1 or 2 show the sweep and 3 show the finish. The
// test fought > 0 keeps an allowance of 0 from counting as finished.
void CloneBattleTeamWindow::showOwnStatus(int fought, int allowed) {
    const bool isDone = fought > 0 && fought == allowed;
    setEnabled("clonebattleteam/info/challenge", fought == 0);
    setShown("clonebattleteam/info/sweep", fought > 0 && !isDone);
    setShown("clonebattleteam/info/finish", isDone);
}

void CloneBattleTeamWindow::showReward() {
    const std::vector<GoodsItem>& rewards = clones().m_vecReward;
    for (size_t i = 0; i < 2; ++i) {
        const std::string place = numbered("clonebattleteam/info/reward/", int(i));
        const std::string number = numbered("clonebattleteam/info/reward/num/", int(i));
        setShown(place, i < rewards.size());
        setShown(number, i < rewards.size());
        if (i >= rewards.size()) continue;
        showIcon(find(place), rewards[i], {WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers});
        setText(number, "x" + std::to_string(rewards[i].m_llAmount));
    }
    // Both texts get the same number; m_bRewardOk picks the description that is seen.
    setText("clonebattleteam/info/reward/people/notenough", clones().m_nRewardTarget);
    setText("clonebattleteam/info/reward/people/enough", clones().m_nRewardTarget);
    setShown("clonebattleteam/info/reward/des/enough", clones().m_bRewardOk);
    setShown("clonebattleteam/info/reward/des/notenough", !clones().m_bRewardOk);
}

void CloneBattleTeamWindow::showBoss() {
    engine::Widget* place = find("clonebattleteam/info/boss/skeleton");
    // A figure in place means the boss is drawn already. The title is built from its own present
    // text, so another pass would put the name in front twice. An empty team has no first member
    // to name.
    if (!place->getAddedChildren().empty() || team().empty()) return;
    const HeroItemData* boss = heroes().GetDataById(clones().m_nHeroId);
    showFigure(place, boss);
    auto* title = find<engine::Text>("clonebattleteam/info/teamname");
    showFitting(title, team()[0].m_strRoleName + title->getString());
    setText("clonebattleteam/info/boss/name", langText(kReflectionOf) + (boss ? boss->m_strName : ""));
}

// Tells of others who have taken another hero since.
void CloneBattleTeamWindow::UpdateTeamFormation() {
    for (const Member& member : team()) {
        const auto before = clones().getPreviousTeam().find(member.m_llRoleId);
        // The previous team is keyed by role id. Whoever is missing there has just joined and has
        // no earlier hero to compare.
        if (isMe(member) || before == clones().getPreviousTeam().end()) continue;
        if (before->second.m_nHeroId != member.m_nHeroId)
            WidgetTip::ShowTip(langText(kHeroChanged, member.m_strRoleName));
    }
}

// --- Choosing a hero ---

void CloneBattleTeamWindow::InitFormation() {
    setShown("clonebattleteam/formation", true);
    std::vector<int64_t> sorted = heroes().GetFightingSortHero();
    const HeroData* chosen = chosenHero();
    const auto place = std::find(sorted.begin(), sorted.end(), chosen ? chosen->GetId() : -1);
    // Brings the chosen hero to the front and keeps the order of the rest: A B C D with C chosen
    // becomes C A B D.
    if (place != sorted.end()) std::rotate(sorted.begin(), place, place + 1);

    auto* list = find<engine::ListView>("clonebattleteam/formation/list");
    list->removeAllItems();
    list->jumpToTop();
    Form row;
    for (size_t i = 0; i < sorted.size(); ++i) {
        const HeroData* hero = heroes().GetDataByUId(sorted[i]);
        // An even index clones a new row, the odd one after it fills its right half. With 5 heroes
        // the third row starts at index 4, and as 5 < 5 is false its right half is hidden.
        if (i % 2 == 0) {
            row = Form(m_pFormationCell->clone());
            row.widget()->setVisible(true);
            row.setShown("clonebattleteam/model/right", i + 1 < sorted.size());
            list->pushBackItem(row.widget());
        }
        if (hero)
            showHeroCell(row.part(i % 2 ? "clonebattleteam/model/right" : "clonebattleteam/model/left"),
                         *hero);
    }
}

void CloneBattleTeamWindow::showHeroCell(const Form& cell, const HeroData& hero) {
    const HeroItemData* row = hero.getHeroModel();
    showHeroName(cell, "clonebattleteam/model/name", &hero);
    if (row) cell.setImage("clonebattleteam/model/profession", professionIcon(row->m_nProfession));
    cell.setText("clonebattleteam/model/power", hero.GetIntProperty(HeroProperty::Fighting));
    engine::Widget* place = cell.find("clonebattleteam/model/icon");
    place->removeAllChildren();
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::NoInfo);
    icon->setItemContent(&hero);
    icon->setPosition(place->getMiddle());
    place->addChild(icon);
    // Compares addresses, so GetDataByUId and the lookups in chosenHero must return the same
    // object for the same hero.
    const bool isChosen = &hero == chosenHero();
    cell.setShown("clonebattleteam/model/call", !isChosen);
    if (isChosen) {
        engine::ImageView* mark = engine::ImageView::create("ql_resource/image/common/shangzhen.png");
        mark->setAnchorPoint({1, 1});
        mark->setPosition(icon->getContentSize().width, icon->getContentSize().height);
        icon->addChild(mark, 10);
    }
    cell.bindClick("clonebattleteam/model/call", [id = hero.GetId()] {
        CS24213 request;
        request.set_heroid(id);
        send(request);
    });
}

void CloneBattleTeamWindow::closeFormation() {
    engine::Widget* picker = find("clonebattleteam/formation");
    if (!picker->isVisible()) return;
    engine::Widget* box = findIfThere("clonebattleteam/formation/bg");
    if (!box) return picker->setVisible(false);
    // A second call while the box shrinks replaces the running animation.
    box->stopAllActions();
    box->runAction(
        engine::sequence({engine::easeBackIn(engine::scaleTo(0.28f, 0)), engine::call([picker, box] {
                              picker->setVisible(false);
                              // InitFormation does not touch the scale, so without this the box
                              // would reopen at size 0.
                              box->setScale(1);
                          })}));
}

// --- What the player does ---

void CloneBattleTeamWindow::OnQuitTeamClick() {
    // In the first place the question depends on whether others are in the team; any other row, or
    // -1, gets the plain one.
    const int question = m_nMyRow != 0 ? kLeave : team().size() == 1 ? kLeaveAlone : kLeaveOthers;
    WidgetMessageBox::DoModal(kNotice, question, MessageBoxType::ConfirmCancel, [] { send(CS24211()); });
}

void CloneBattleTeamWindow::invite(int channel) {
    if (team().size() >= kPlaces) return WidgetTip::ShowTip(kFull);
    // Both channels share the counter, so a call to the world also holds back one to the corps for
    // ten seconds.
    if (m_nInviteFrames < tenSeconds()) return WidgetTip::ShowTip(kJustCalled);
    m_nInviteFrames = 0;
    CS24223 request;
    request.set_type(channel);
    send(request);
}

void CloneBattleTeamWindow::toggleJoining() {
    const bool wanted = !clones().m_bAuto;
    // Shows the wanted state at once. After the wait m_bAuto decides, so a change that was not
    // accepted is undone on screen.
    find("clonebattleteam/info/noquick")->setBright(wanted);
    CS24221 request;
    request.set_isauto(wanted);
    send(request);
    waitForReply([this] { find("clonebattleteam/info/noquick")->setBright(clones().m_bAuto); });
}

void CloneBattleTeamWindow::challenge() {
    if (team().size() >= kPlaces) return send(CS24215());
    WidgetMessageBox::DoModal(kNotice, kFewerThanFive, MessageBoxType::ConfirmCancel,
                              [] { send(CS24215()); });
}

// This way out neither asks the quit question nor sends CS24211 itself; the event closes the
// window.
void CloneBattleTeamWindow::leave() {
    leaveClones({0, 1, 2, 3});
    PushEvent(EventId::kCloseCloneBattleTeam);
}
