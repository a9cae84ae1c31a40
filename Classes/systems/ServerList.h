#pragma once

#include <map>
#include <string>
#include <vector>

#include "protobuf/RepeatedPtrField.h"

class PB_AccountLoginHistory;

// The game servers that a player can choose from, his choice, and the roles that he already has on them.
class ServerList {
public:
    struct StruServerInfo {
        int boNo = 0;        // the server's number, by which it is known everywhere
        std::string expand;  // for the phone's side, when the game is entered
        std::string ip1, ip2, ip3;
        std::string port1;  // of ip1: where requests go
        std::string port2;  // of ip1: the push channel
        std::string port3;
        int recommend = 1;
        std::string serverId;  // a number as well: the one that earlier roles name
        std::string serverName;
        int status = 1;  // from 2 on it can be entered; the number chooses its mark
        bool isOpen() const { return status >= 2; }
    };

    static ServerList& get();

    // Replaces the list by a downloaded one and chooses a server: that of the last time, or the newest.
    // False, one log line and no change when the text is no list or an empty one.
    bool parseServerList(const std::string& text);
    void ClearServerList();

    // Requests go there from now on, and the device remembers it. An unknown number is only logged.
    void SetCurrentBoNo(int boNo);
    const StruServerInfo* getCurrentSelectServerInfo() const;  // null without a choice

    const StruServerInfo* getServerInfoByBoNo(int boNo) const;          // null when unknown
    const StruServerInfo* getServerInfoByServerId(int serverId) const;  // the first one with that id
    // Ten numbers make an area: 1 to 10 are area 0. Gaps are left out.
    std::vector<int> GetServerListByArena(int area) const;
    std::vector<int> getAreas() const;  // those that have servers

    void setHistoryAccount(const google::protobuf::RepeatedPtrField<PB_AccountLoginHistory>& roles);
    const std::vector<PB_AccountLoginHistory>& getHistoryAccountInfo() const { return m_roles; }

private:
    ServerList();
    ~ServerList();

    std::map<int, StruServerInfo> m_servers;
    int m_currentBoNo = 0;
    std::vector<PB_AccountLoginHistory> m_roles;
};
