#pragma once

#include <map>

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// What the player's character is and can do, for a role type and the awakening level of his main hero.
struct RoleData : IData {
    static const Table& table();

    struct struRoleSkillData {
        int m_nSkillId = -1;
        int m_nOpenAdvance = 0;  // the advancement level from which the skill can be used
        std::string m_strIcon;
        std::string m_strMask;  // lies over the icon while the skill cools down
    };

    int m_nRoleType = -1;  // 1 or 2
    int m_nAwakeLevel = -1;
    int m_nHeroId = -1;   // stands for the role in icons and lists
    int m_nIconSet = -1;  // 1: items show their first icon, else the second
    int m_nSkeletonId = -1;
    std::string m_strHead;  // portrait
    std::string m_strPicture;
    std::vector<struRoleSkillData> m_vecSkill;
    std::string m_strSkillFolder;
    std::string m_strAttackButton;  // pictures of the button for the normal attack
    std::string m_strAttackButtonPressed;
};

class RoleDataManager : public TableRows<RoleData>, public vestra_win::Singleton<RoleDataManager> {
public:
    using TableRows::TableRows;

    // Null when the table has no such role.
    const RoleData* GetDataByTypeAndAwakeLv(int roleType, int awakeLevel) const;

    static bool CheckIsLeadingRole(int heroId) { return heroId <= 50; }
    static int GetRoleTypeByMainHeroId(int heroId) { return heroId >= 11 && heroId <= 20 ? 2 : 1; }

    void Destroy() override;

private:
    bool AddRow(RoleData& row) override {
        return m_roles.emplace(std::pair(row.m_nRoleType, row.m_nAwakeLevel), &row).second;
    }

    std::map<std::pair<int, int>, const RoleData*> m_roles;
};
