/*
 * Copies a player's short record out of its message; a field absent there takes the message's
 * default, not the one in the header, so -1 marks only a RoleInfo made without a message.
 */
#include "state/RoleInfo.h"

#include "records/Common.pb.h"

RoleInfo::RoleInfo(const PB_SimpleCachedRoleInfo& message)
    : m_nRoleType(message.roletype()),
      m_llRoleId(message.roleid()),
      m_strRoleName(message.rolename()),
      m_nRoleLevel(message.rolelevel()),
      m_nOnline(message.online()),
      m_llOfflineTime(message.offlinetime()),
      m_llOnlineTime(message.onlinetime()),
      m_nFighting(message.fighting()),
      m_nStarLevel(message.starlevel()),
      m_nAwakeLevel(message.awakelevel()),
      m_nVipLevel(message.viplevel()) {}
