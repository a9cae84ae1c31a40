#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_ChatMessage;
class PB_Player;

struct _ChatData_ {
    int m_nChannel = 0;  // a PB_ChatChannelType
    int m_nMessageType = 0;
    int64_t m_llSendTime = 0;  // milliseconds since the epoch
    std::string m_strMessage;
    int m_nSenderRoleType = 0;
    int64_t m_llSenderRoleId = 0;
    std::string m_strSenderName;
    int m_nSenderLevel = 0;
    int m_nSenderAwakeLevel = 0;
    int m_nSenderVipLevel = 0;
    int64_t m_llReceiverRoleId = 0;
    std::string m_strReceiverName;
    std::vector<std::string> m_vecParam;
};

// Messages that the chat window hasn't taken yet, by its tabs; of too many the oldest go.
class ChatManager : public PlayerState, public vestra_win::Singleton<ChatManager> {
public:
    enum Tab { World, Corps, CloneTeam, Personal, System, TabCount };

    void InsertChatInfo(const PB_ChatMessage& message);
    bool IsHaveMsg(int tab) const;
    _ChatData_ GetChatInfo(int tab);  // the oldest, which leaves the queue; an empty one when there is none

    bool IsHaveTip() const;
    bool IsHaveTip(int tab) const;
    void SetTipState(int tab, bool value);  // all tabs but the world's
    void ClearTipState();

    void LoadPlayer(const PB_Player& player) override;

    // Agreed with callers elsewhere
    void ClearAllChatInfo();

private:
    std::array<std::deque<_ChatData_>, TabCount> m_arrQueue;
    std::array<bool, TabCount> m_arrTip = {};
};

inline ChatManager& chat() {
    return *ChatManager::m_pMySelf;
}
