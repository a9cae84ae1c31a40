/*
 * Reads the roles with their skills and finds a role by its type and awakening level. Five columns
 * build the list of skills together, so their order in the table counts: the ids make the entries,
 * the next three fill them in, and the folder goes in front of the pictures at the end.
 */
#include "tables/RoleTable.h"

#include "tables/FieldText.h"

// The skills come in four columns, each with one piece for every skill. The first column makes them; a
// shorter one leaves the rest as they are, a longer one is cut.
enum SkillColumn { Ids, Advances, Icons, Masks };

static bool readSkills(RoleData& row, std::string_view text, int column) {
    std::string_view piece;
    for (size_t i = 0; fieldText::nextPiece(text, ';', piece); i++) {
        if (column == Ids) row.m_vecSkill.emplace_back();
        // This can't happen in the column of ids, which has just added entry i.
        if (i == row.m_vecSkill.size()) break;
        RoleData::struRoleSkillData& skill = row.m_vecSkill[i];
        if (column == Ids) fieldText::number(piece, skill.m_nSkillId);
        if (column == Advances) fieldText::number(piece, skill.m_nOpenAdvance);
        if (column == Icons) skill.m_strIcon = fieldText::trim(piece);
        if (column == Masks) skill.m_strMask = fieldText::trim(piece);
    }
    return true;
}

static bool readFolder(RoleData& row, std::string_view text, int) {
    row.m_strSkillFolder = text;
    // Icons and masks must have been read by now, or the folder would stand alone. Nothing is put
    // between the two parts: "ui/skill/" and "a.png" give "ui/skill/a.png".
    for (RoleData::struRoleSkillData& skill : row.m_vecSkill) {
        skill.m_strIcon = row.m_strSkillFolder + skill.m_strIcon;
        skill.m_strMask = row.m_strSkillFolder + skill.m_strMask;
    }
    return true;
}

TABLE(RoleData, "role") {
    COLUMN(m_nRoleType).key();
    COLUMN(m_nAwakeLevel).key();
    COLUMN(m_nHeroId).link("hero");
    COLUMN(m_nIconSet);
    COLUMN(m_nSkeletonId).link("skeleton");
    COLUMN(m_strHead);
    COLUMN(m_strPicture);
    COLUMN_READ("skillId", readSkills, Ids).link("skill,skill_passivity,skill_combo");
    COLUMN_READ("skillOpenAdvance", readSkills, Advances);
    COLUMN_READ("skillIcon", readSkills, Icons);
    COLUMN_READ("skillMask", readSkills, Masks);
    COLUMN_READ("skillFolder", readFolder, 0);
    COLUMN(m_strAttackButton).size(1024);
    COLUMN(m_strAttackButtonPressed).size(1024);
}

const RoleData* RoleDataManager::GetDataByTypeAndAwakeLv(int roleType, int awakeLevel) const {
    auto role = m_roles.find({roleType, awakeLevel});
    return role == m_roles.end() ? nullptr : role->second;
}

void RoleDataManager::Destroy() {
    // The map points into the rows, so it is emptied before they go.
    m_roles.clear();
    TableRows::Destroy();
}
