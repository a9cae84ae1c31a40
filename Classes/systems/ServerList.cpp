/*
 * Turns a downloaded JSON text into a map of servers sorted by boNo, and keeps the chosen number
 * beside it. The choice is stored as a number, not as a pointer, so it is looked up anew on each
 * request and survives a change of the list. Choosing a server also writes its number and its
 * request URL into the settings. The area functions rely on the ascending order of the map.
 */
#include "systems/ServerList.h"

#include "PBLoginModel_1.pb.h"
#include "base/StringHelpers.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "protobuf/Bounds.h"
#include "systems/SettingKeys.h"

namespace {

using engine::json::Value;

// A member that is missing or of another type leaves the value as it was, so the defaults of
// StruServerInfo stand. A status sent as the text "3" therefore stays 1.
void read(const Value& server, const char* name, int& value) {
    auto member = server.FindMember(name);
    if (member != server.MemberEnd() && member->value.IsInt()) value = member->value.GetInt();
}

void read(const Value& server, const char* name, std::string& value) {
    auto member = server.FindMember(name);
    if (member != server.MemberEnd() && member->value.IsString()) value = engine::json::toText(member->value);
}

ServerList::StruServerInfo readServer(const Value& server) {
    ServerList::StruServerInfo info;
    read(server, "boNo", info.boNo);
    read(server, "expand", info.expand);
    read(server, "ip1", info.ip1);
    read(server, "ip2", info.ip2);
    read(server, "ip3", info.ip3);
    read(server, "port1", info.port1);
    read(server, "port2", info.port2);
    read(server, "port3", info.port3);
    read(server, "recommend", info.recommend);
    read(server, "serverId", info.serverId);
    read(server, "serverName", info.serverName);
    read(server, "status", info.status);
    return info;
}

}  // namespace

// Constructor and destructor stand here because the header only declares PB_AccountLoginHistory,
// and the vector of roles needs the whole type.
ServerList::ServerList() = default;
ServerList::~ServerList() = default;

ServerList& ServerList::get() {
    static ServerList list;
    return list;
}

bool ServerList::parseServerList(const std::string& text) {
    rapidjson::Document document;
    if (!engine::json::parse(text, "The downloaded list", "server list", document)) return false;
    std::map<int, StruServerInfo> servers;
    // A text that is no array, or one that is too long, leaves the map empty and so ends in the
    // same refusal as an empty list.
    if (document.IsArray() && document.Size() <= unsigned(kLongestList)) {
        for (const Value& server : document.GetArray()) {
            if (!server.IsObject()) continue;
            StruServerInfo info = readServer(server);
            cutAfterLetters(info.serverName, kLongestName, "A server's name");
            servers.emplace(info.boNo, std::move(info));  // the first one of a number stays
        }
    }
    if (servers.empty()) {
        engine::log("The downloaded server list names no server, or more than there can be");
        return false;
    }
    // Only now is the old list given up. Pointers that the getters answered before are invalid
    // from here on.
    m_servers = std::move(servers);

    int lastTime = 0;
    // The remembered number counts only if the new list still has it. With servers 3, 7 and 12, a
    // remembered 7 is chosen again, while a remembered 9 leads to 12, the last key of the map.
    bool isKnown = VariableSystem::m_pMySelf->GetVariable(SettingKey::kServerBoNo, lastTime) &&
                   getServerInfoByBoNo(lastTime);
    SetCurrentBoNo(isKnown ? lastTime : m_servers.rbegin()->first);
    return true;
}

// The chosen number stays, but getCurrentSelectServerInfo answers null until a list with that
// number is there again.
void ServerList::ClearServerList() {
    m_servers.clear();
}

void ServerList::SetCurrentBoNo(int boNo) {
    const StruServerInfo* server = getServerInfoByBoNo(boNo);
    if (!server) {
        engine::log("There is no server %d", boNo);
        return;
    }
    m_currentBoNo = boNo;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kServerBoNo, boNo);
    VariableSystem::m_pMySelf->SetVariable(
        SettingKey::kGameServerUrl, "http://" + server->ip1 + ":" + server->port1 + "/ql_game_server/r");
}

const ServerList::StruServerInfo* ServerList::getCurrentSelectServerInfo() const {
    return getServerInfoByBoNo(m_currentBoNo);
}

const ServerList::StruServerInfo* ServerList::getServerInfoByBoNo(int boNo) const {
    auto server = m_servers.find(boNo);
    return server == m_servers.end() ? nullptr : &server->second;
}

const ServerList::StruServerInfo* ServerList::getServerInfoByServerId(int serverId) const {
    for (const auto& [boNo, server] : m_servers)
        if (utility::to_int(server.serverId) == serverId) return &server;
    return nullptr;
}

// 10 gives 9 / 10 = 0 and 11 gives 10 / 10 = 1. Division rounds towards zero, so 0 would also land
// in area 0; the callers therefore leave out numbers below 1.
static int areaOf(int boNo) {
    return (boNo - 1) / 10;
}

std::vector<int> ServerList::GetServerListByArena(int area) const {
    std::vector<int> numbers;
    for (const auto& [boNo, server] : m_servers)
        if (boNo > 0 && areaOf(boNo) == area) numbers.push_back(boNo);
    return numbers;
}

std::vector<int> ServerList::getAreas() const {
    std::vector<int> areas;
    // Numbers come in ascending order, so those of one area are neighbours and a look at the last
    // entry is enough to avoid duplicates: 3, 7 and 25 give areas 0 and 2.
    for (const auto& [boNo, server] : m_servers)
        if (boNo > 0 && (areas.empty() || areas.back() != areaOf(boNo))) areas.push_back(areaOf(boNo));
    return areas;
}

void ServerList::setHistoryAccount(const google::protobuf::RepeatedPtrField<PB_AccountLoginHistory>& roles) {
    m_roles.assign(roles.begin(), roles.end());
}
