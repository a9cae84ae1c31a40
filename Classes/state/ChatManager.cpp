/*
 * Sorts chat messages into one queue per tab, from which GetChatInfo takes them out oldest first.
 * Beside the queues each tab has a tip flag that is independent of them: taking messages out
 * doesn't clear it. Messages cached with the player record go through the same InsertChatInfo as
 * others, so the same limits and tip rules apply to them. InsertChatInfo and ClearTipState
 * announce flag changes by an event, SetTipState and ClearAllChatInfo don't.
 */
#include "state/ChatManager.h"

#include "records/Player.pb.h"
#include "state/CloneBattleManager.h"
#include "systems/EventSystem.h"
#include "systems/TimeSystem.h"
#include "systems/events/LobbyEvents.h"

static const size_t kMostMessages = 200;       // of a tab
static const int64_t kNewFor = 6 * 60 * 1000;  // milliseconds
static const int kMostParameters = 2;          // of an invitation; no other message has any

// The messages of a battle's channels are shown nowhere.
static int tabOf(int channel) {
    switch (channel) {
        case chat_channel_world:
            return ChatManager::World;
        case chat_channel_army_group:
            return ChatManager::Corps;
        case chat_channel_clone_team:
            return ChatManager::CloneTeam;
        case chat_channel_personal:
            return ChatManager::Personal;
        case chat_channel_system:
            return ChatManager::System;
        default:
            // InsertChatInfo drops such a message before the value could serve as an index.
            return -1;
    }
}

static _ChatData_ toChatData(const PB_ChatMessage& message) {
    _ChatData_ data;
    data.m_nChannel = message.type();
    // Nobody speaks in the name of the game.
    const bool isPlayer = message.chatsenderinfo().roleid() != 0;
    // A message of system type with a sender's role id becomes a normal one; with role id 0 it
    // keeps its type.
    data.m_nMessageType =
        isPlayer && message.msgtype() == msg_Type_system ? msg_Type_normal : message.msgtype();
    data.m_llSendTime = message.sendtime();
    data.m_strMessage = message.msg();
    data.m_nSenderRoleType = message.chatsenderinfo().roletype();
    data.m_llSenderRoleId = message.chatsenderinfo().roleid();
    data.m_strSenderName = message.chatsenderinfo().rolename();
    data.m_nSenderLevel = message.chatsenderinfo().rolelevel();
    data.m_nSenderAwakeLevel = message.chatsenderinfo().awakelevel();
    data.m_nSenderVipLevel = message.chatsenderinfo().viplevel();
    data.m_llReceiverRoleId = message.chatreceiverinfo().roleid();
    data.m_strReceiverName = message.chatreceiverinfo().rolename();
    // The smaller number also keeps the range below inside the list: of 5 parameters 2 are taken,
    // of 1 just that one.
    const int parameters = std::min(message.param_size(), kMostParameters);
    data.m_vecParam.assign(message.param().begin(), message.param().begin() + parameters);
    return data;
}

void ChatManager::InsertChatInfo(const PB_ChatMessage& message) {
    int tab = tabOf(message.type());
    if (tab < 0) return;
    m_arrQueue[tab].push_back(toChatData(message));
    // Removing one is enough, since messages come in singly: the 201st pushes out the first.
    if (m_arrQueue[tab].size() > kMostMessages) m_arrQueue[tab].pop_front();
    // The world tab leaves before the flags, and SetTipState refuses it too, so its tip is never
    // lit.
    if (tab == World) return;

    bool isOfGroup = tab == Corps || tab == CloneTeam;
    if (isOfGroup && clones().m_bInTeam) return;  // the team's window shows them
    // Both sides are milliseconds. At 10:00:00 a group message of 09:54:00 still lights the tip,
    // one of 09:53:59 doesn't. Personal and system messages light it at any age.
    bool isNew = message.sendtime() >= TimeSystem::GetCurrentSecond() * 1000 - kNewFor;
    if (!isOfGroup || isNew) m_arrTip[tab] = true;
    EventSystem::m_pMySelf->PushEvent(EventId::kChatTipsChanged);
}

bool ChatManager::IsHaveMsg(int tab) const {
    return tab >= 0 && tab < TabCount && !m_arrQueue[tab].empty();
}

_ChatData_ ChatManager::GetChatInfo(int tab) {
    if (!IsHaveMsg(tab)) return {};
    // Moved out before pop_front destroys the element.
    _ChatData_ data = std::move(m_arrQueue[tab].front());
    m_arrQueue[tab].pop_front();
    return data;
}

bool ChatManager::IsHaveTip() const {
    return std::count(m_arrTip.begin(), m_arrTip.end(), true) > 0;
}

bool ChatManager::IsHaveTip(int tab) const {
    return tab >= 0 && tab < TabCount && m_arrTip[tab];
}

void ChatManager::SetTipState(int tab, bool value) {
    if (tab > World && tab < TabCount) m_arrTip[tab] = value;
}

void ChatManager::ClearTipState() {
    m_arrTip = {};
    EventSystem::m_pMySelf->PushEvent(EventId::kChatTipsChanged);
}

void ChatManager::ClearAllChatInfo() {
    m_arrQueue = {};
    m_arrTip = {};
}

void ChatManager::LoadPlayer(const PB_Player& player) {
    for (const PB_CachedChatMessage& channel : player.cachedchatmessages())
        for (const PB_ChatMessage& message : channel.msglist())
            InsertChatInfo(message);
}
