/*
 * Runs the chat panel, which slides in from the left and has a tab, a list and a red dot for each
 * channel. onTick moves waiting messages from the ChatManager into the lists as clones of hidden
 * templates, whichever tab is open. Choosing a tab leads through m_tabs to showTab, which sets
 * m_tab and renews the input line. sendMessage goes by m_tab, the chosen receiver and the pause.
 * Sliding out merely hides the window; it stays loaded until the event kClose.
 */
#include "windows/social/ChatWindow/ChatWindow.h"

#include "base/StringHelpers.h"
#include "engine/Actions.h"
#include "messages/Chat.pb.h"
#include "messages/CloneBattle.pb.h"
#include "messages/Journey.pb.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "systems/Requests.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ItemTables.h"
#include "ui/FitText.h"
#include "ui/GotoLinks.h"
#include "ui/Sounds.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "windows/lobby/LineBox.h"
#include "windows/social/ChatWindow/ChatCell.h"

using namespace engine;

namespace {

constexpr int kClose = 248;  // the event that unloads it
constexpr int kChat = 50;    // the function that lets him speak to everybody

constexpr int kMostCells = 50;  // of a list
constexpr int kMostCharacters = 1000;
constexpr int kPauseSeconds = 30;  // between messages to everybody
constexpr float kSlideSeconds = 0.3f;

constexpr int kBlockedLater = 311, kNobodyChosen = 322, kTooSoon = 323, kNothingTyped = 324;
constexpr int kNotice = 57, kUseLookingGlass = 445, kNeedsHero = 446;
constexpr int kLookingGlass = 2521;

// Indexed by m_tab, so the order has to be that of the ChatManager's tabs.
constexpr int kChannels[ChatManager::TabCount] = {chat_channel_world, chat_channel_army_group,
                                                  chat_channel_clone_team, chat_channel_personal,
                                                  chat_channel_system};

void joinTeam(int64_t teamId) {
    CS24209 request;
    request.set_teamid(teamId);
    send(request);
}

}  // namespace

ChatWindow::ChatWindow() : IWindow("ChatWindow") {
    // kShowChat loads the window and sets its dots without sliding it in; that takes kOpenChat.
    handle({
        {EventId::kShowChat, Loads, [this] { showRedDots(); }},
        {EventId::kOpenChat, Loads, [this](const Params& params) { open(params); }},
        {EventId::kChatTipsChanged, WhileOpen, [this] { showRedDots(); }},
        {kClose, WhileOpen, [this] { Destroy(); }},
        {EventId::kChatTeamChanged, WhileOpen, [this] { slideOut(); }},
    });
}

void ChatWindow::onLoad() {
    for (const char* way : {"chat/back", "chat/touch"})
        bindClick(way, [this] { slideOut(); });
    bindClick("chat/send", [this] { sendMessage(); });
    bindClick("chat/playerinfo/mask", [this] { setShown("chat/playerinfo/mask", false); });
    find("chat/bg")->setPosition(hiddenX(), 0);

    // Rows are copies of these, wherever in the layout they lie.
    for (const char* kind : chatcell::kTemplates) {
        // Kept by name, because addCell looks them up by what templateOf returns.
        m_templates[kind] = find(kind);
        m_templates[kind]->setVisible(false);
    }
    std::vector<std::string> buttons, lists;
    for (int tab = 0; tab < ChatManager::TabCount; ++tab) {
        buttons.push_back(numbered("chat/channel/", tab));
        lists.push_back(numbered("chat/list/", tab));
        m_lists[size_t(tab)] = find<ListView>(lists.back());
        // Its red dot may lie beside the tabs: over the highest of them.
        find(numbered("chat/channel/tip/", tab))->setLocalZ(ChatManager::TabCount + 2);
    }
    m_tabs = Tabs(*this, buttons, lists);
    // They overlap: the one under the finger lies over all others.
    for (int tab = 0; tab < ChatManager::TabCount; ++tab)
        find(buttons[size_t(tab)])->setTouchHandler([this, tab](Widget* button, TouchPhase phase) {
            if (phase == TouchPhase::Began) playClickSound();
            // A pressed button lies at TabCount + 1, above the rest, and goes back to TabCount -
            // tab when it is let go. The tab changes at the end of the touch, not at its
            // beginning.
            button->setLocalZ(ChatManager::TabCount + (button->isPressed() ? 1 : -tab));
            if (phase == TouchPhase::Ended) m_tabs.select(tab);
        });
    // Set before the first select, so that this one already runs showTab.
    m_tabs.onSelect([this](int tab) { showTab(tab); });
    m_tabs.select(ChatManager::System);
    showPause();
}

void ChatWindow::onClose() {
    m_templates.clear();
    m_tab = 0;
    m_isNew = {};
    m_isOpen = false;
    m_receiverId = 0;
    m_receiverName.clear();
    m_pause = {};
}

void ChatWindow::onTick() {
    takeMessages();
}

// Coming and going

void ChatWindow::open(const Params& params) {
    if (params.has(0)) {
        const int tab = params.number(0);
        // The receiver is stored before the tab changes, because showTab writes his name into the
        // caption. If the private tab is open already, no select follows, and talkTo itself
        // redraws the line.
        if (tab == ChatManager::Personal && params.has(1)) talkTo(params.id(1), params.text(2));
        if (tab != m_tab && tab >= 0 && tab < ChatManager::TabCount) m_tabs.select(tab);
    }
    showRedDots();
    slideIn();
}

// A panel 600 wide waits at -700, which leaves 100 to spare.
float ChatWindow::hiddenX() const {
    constexpr float kBehindEdge = 100;
    return -kBehindEdge - find("chat/bg")->getContentSize().width;
}

void ChatWindow::slideIn() {
    m_isOpen = true;
    Show(true);
    setShown("chat/touch", false);
    Widget* panel = find("chat/bg");
    // Ends a slide that is still running, and with it the last step of slideOut, which would hide
    // the window that has just been opened.
    panel->stopAllActions();
    panel->runAction(sequence({easeSineOut(moveTo(kSlideSeconds, {0, 0})), call([this] {
                                   // From now on a touch beside the panel closes it. The input
                                   // field is made anew, so what was typed before the panel closed
                                   // is gone.
                                   setShown("chat/touch", true);
                                   showInput();
                               })}));
}

void ChatWindow::slideOut() {
    // kChatTeamChanged may come while the panel is away already.
    if (!m_isOpen) return;
    m_isOpen = false;
    setShown("chat/touch", false);
    Widget* panel = find("chat/bg");
    panel->stopAllActions();
    panel->runAction(
        sequence({easeSineOut(moveTo(kSlideSeconds, {hiddenX(), 0})), call([this] { Show(false); })}));
    chat().ClearTipState();
}

// Channels

void ChatWindow::showTab(int tab) {
    const int previous = m_tab;
    m_tab = tab;
    for (int i = 0; i < ChatManager::TabCount; ++i)  // they overlap
        find(numbered("chat/channel/", i))->setLocalZ(ChatManager::TabCount - (i == tab ? 0 : i));
    // The bar goes first: with a receiver chosen it sets the width of the caption, from which
    // showInput takes the left edge of the field.
    showInputBar();
    showInput();
    showPause();
    // The channel that he leaves counts as read too. showRedDots passes over the open tab, so a
    // mark set in the meantime would light up as soon as he is elsewhere.
    for (int seen : {previous, tab}) {
        setShown(numbered("chat/channel/tip/", seen), false);
        chat().SetTipState(seen, false);
    }
}

void ChatWindow::showRedDots() {
    for (int tab = 0; tab < ChatManager::TabCount; ++tab)
        if (tab != m_tab) setShown(numbered("chat/channel/tip/", tab), chat().IsHaveTip(tab));
}

void ChatWindow::showInputBar() {
    const bool isPrivate = m_tab == ChatManager::Personal;
    const bool canWrite = m_tab != ChatManager::System;
    setShown("chat/text/bg", canWrite);
    setShown("chat/send", canWrite);
    setShown("Image_92", !canWrite);
    setShown("chat/text/siliao/to", isPrivate);
    if (!isPrivate || !m_receiverId) return;

    constexpr float kMargin = 16;
    setShown("chat/text/siliao/noselect", false);
    for (const char* part : {"chat/text/siliao/dui", "chat/text/siliao/name", "chat/text/siliao/shuo"})
        setShown(part, true);
    Widget* name = find("chat/text/siliao/name");
    Widget* end = find("chat/text/siliao/shuo");
    setText("chat/text/siliao/name", m_receiverName);
    placeBehind(find("chat/text/siliao/dui"), name);
    placeBehind(name, end, 0);
    Widget* caption = find("chat/text/siliao/to");
    // Reaches 16 beyond the last word: if that ends at 180, the caption becomes 196 wide.
    caption->setContentSize({end->getBoundingBox().right() + kMargin, caption->getContentSize().height});
}

// A new one for each channel: what was meant for a friend is not sent to everybody.
void ChatWindow::showInput() {
    constexpr float kMargin = 10, kLeastWidth = 100;
    Widget* place = find("Panel_124");
    // The old field goes on the system tab as well; m_input is null there, which sendMessage
    // checks for.
    if (m_input) m_input->removeFromParent();
    m_input = nullptr;
    if (m_tab == ChatManager::System) return;

    const Rect caption = find("chat/text/siliao/to")->getBoundingBox();
    const float left = kMargin + (m_tab == ChatManager::Personal ? caption.right() : 0);
    const Size size = place->getContentSize();
    // In a place 500 wide with a caption that ends at 196, left is 206 and the field gets 500 -
    // 206 - 20 = 274. In other channels left is 10 and the field 470 wide.
    m_input =
        createLineBox({std::max(size.width - left - 2 * kMargin, kLeastWidth), size.height}, kMostCharacters);
    m_input->getField()->setName("chat/text/input");
    m_input->setAnchorPoint({0, 0});
    m_input->setPosition(left, 0);
    place->addChild(m_input);
}

// Messages. One of each channel in a frame, so that many at once don't hold the game up.

void ChatWindow::takeMessages() {
    for (int tab = 0; tab < ChatManager::TabCount; ++tab) {
        ListView* list = m_lists[size_t(tab)];
        if (!list) continue;
        bool& isNew = m_isNew[size_t(tab)];
        // A row that was added in one call is scrolled to in the next. The list jumps even if he
        // has scrolled down to older messages.
        if (isNew) list->jumpToTop();
        isNew = false;
        if (!chat().IsHaveMsg(tab)) continue;
        // New rows come in at the top, so the last one is the oldest.
        if (list->getItemCount() >= kMostCells) list->removeLastItem();
        addCell(tab, chat().GetChatInfo(tab));
        isNew = true;
    }
}

void ChatWindow::addCell(int tab, const _ChatData_& message) {
    const std::string name = chatcell::templateOf(message);
    if (name.empty()) return;
    Widget* row = m_templates[name]->clone();
    row->setVisible(true);
    const Form cell(row);
    // Both actions hold a copy of the message, because they run at a later click, when the
    // reference may be gone.
    chatcell::fillIn(cell, message,
                     {[this, message] { showPerson(message); }, [this, message] { join(message); }});
    if (message.m_nMessageType == msg_Type_personal)
        cell.setTextColor("chat/info/info/name", find("chat/text/siliao/name")->getColor());
    m_lists[size_t(tab)]->insertItem(row, 0);
}

// Who doesn't have the hero that the team needs can take a looking glass along instead.
void ChatWindow::join(const _ChatData_& invitation) {
    // Parameter 0 is the team, parameter 1 the template of the hero that it needs. With fewer than
    // two the click does nothing.
    if (invitation.m_vecParam.size() < 2) return;
    const int64_t teamId = utility::to_longlong(invitation.m_vecParam[0]);
    const int heroTemplateId = utility::to_int(invitation.m_vecParam[1]);
    if (heroes().IsHaveHeroByTemplateId(heroTemplateId)) return joinTeam(teamId);
    if (items().GetItemAmount(kLookingGlass) <= 0) return WidgetTip::ShowTip(kNeedsHero);
    // Nothing is taken from his items here: once he agrees, the same request goes out as for
    // somebody who has the hero.
    WidgetMessageBox::DoModal(kNotice, kUseLookingGlass, MessageBoxType::ConfirmCancel,
                              [teamId] { joinTeam(teamId); });
}

// Other players

void ChatWindow::showPerson(const _ChatData_& message) {
    if (chatcell::isOwn(message)) return;
    setShown("chat/playerinfo/mask", true);
    // No action is passed, so the portrait on the card doesn't open the card again.
    chatcell::showPortrait(find("chat/playerinfo/icon"), message, nullptr);
    setText("chat/playerinfo/name", message.m_strSenderName);
    setText("chat/playerinfo/lv", message.m_nSenderLevel);
    // Bound again for each person, with his id copied into the action.
    bindClick("chat/playerinfo/view", [id = message.m_llSenderRoleId] {
        CS21417 request;
        request.set_roleid(id);
        request.set_formationtype(::main);
        send(request);
    });
    bindClick("chat/playerinfo/siliao",
              [this, id = message.m_llSenderRoleId, name = message.m_strSenderName] {
                  talkTo(id, name);
                  m_tabs.select(ChatManager::Personal);
                  setShown("chat/playerinfo/mask", false);
              });
    bindClick("chat/playerinfo/lahei", [] { WidgetTip::ShowTip(kBlockedLater); });
}

// On another tab the receiver is just stored; showTab draws him when the private one opens.
void ChatWindow::talkTo(int64_t roleId, const std::string& name) {
    m_receiverId = roleId;
    m_receiverName = name;
    if (m_tab != ChatManager::Personal) return;
    showInputBar();
    showInput();
}

// Speaking

void ChatWindow::sendMessage() {
    const bool isForAll = m_tab == ChatManager::World, isPrivate = m_tab == ChatManager::Personal;
    // The first check that fails ends it. The open function and the pause matter just for messages
    // to everybody, the receiver just for private ones.
    if (isForAll && !isOpenOrTell(kChat)) return;
    if (isPrivate && !m_receiverId) return WidgetTip::ShowTip(kNobodyChosen);
    if (isForAll && m_pause.isRunning()) return WidgetTip::ShowTip(kTooSoon);
    if (!m_input || m_input->getText().empty()) return WidgetTip::ShowTip(kNothingTyped);

    CS23201 request;
    PB_ChatMessage& message = *request.mutable_chatmessage();
    message.set_type(PB_ChatChannelType(kChannels[m_tab]));
    message.set_msgtype(isPrivate ? msg_Type_personal : msg_Type_normal);
    message.set_msg(m_input->getText());
    if (isPrivate) {
        message.mutable_chatreceiverinfo()->set_roleid(m_receiverId);
        message.mutable_chatreceiverinfo()->set_rolename(m_receiverName);
    }
    send(request);
    // A message that was turned down by the checks above stays in the field.
    m_input->setText("");
    if (!isForAll) return;
    // Set before countDown and showPause, which both go by it. When it has run out, showPause
    // brings the button's caption back.
    m_pause = Countdown::ofSeconds(kPauseSeconds);
    countDown(
        "chat/send/count", m_pause, [this](int seconds) { setText("chat/send/count", seconds); },
        [this] { showPause(); });
    showPause();
}

// Only everybody needs a rest from the player: elsewhere he goes on.
void ChatWindow::showPause() {
    const bool isPause = m_tab == ChatManager::World && m_pause.isRunning();
    setShown("chat/send/des", !isPause);
    setShown("chat/send/des/count", isPause);
    setShown("chat/send/count", isPause);
}
