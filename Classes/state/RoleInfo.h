#pragma once

#include <cstdint>
#include <string>

class PB_SimpleCachedRoleInfo;

// Another player in a few words, as lists show him.
struct RoleInfo {
    RoleInfo() = default;
    explicit RoleInfo(const PB_SimpleCachedRoleInfo& message);

    int m_nRoleType = 1;
    int64_t m_llRoleId = -1;
    std::string m_strRoleName;
    int m_nRoleLevel = -1;
    int m_nOnline = 0;
    int64_t m_llOfflineTime = 0;  // milliseconds since the epoch, as the next one
    int64_t m_llOnlineTime = 0;
    int m_nFighting = 0;
    int m_nStarLevel = 0;
    int m_nAwakeLevel = 0;
    int m_nVipLevel = 0;
};
