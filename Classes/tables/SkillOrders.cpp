/*
 * Tells whether an id is a known skill and finds skills that have no business in a fighter's
 * orders. Both questions go to the managers of the skill tables; one that doesn't exist counts as
 * knowing no skill, so those tables must be loaded before.
 */
#include "tables/SkillOrders.h"

#include <set>

#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

static bool isPassive(int skillId) {
    const auto* passives = TDataManager<PassiveSkillData>::m_pMySelf;
    return passives && passives->HasData(skillId);
}

bool isKnownSkill(int skillId, bool orCombo) {
    if (isPassive(skillId)) return true;
    const SkillDataManager* skills = SkillDataManager::m_pMySelf;
    if (skills && skills->HasData(skillId)) return true;
    const SkillComboDataManager* combos = SkillComboDataManager::m_pMySelf;
    return orCombo && combos && !combos->GetDataById(skillId).empty();
}

std::vector<std::string> checkSkillOrders(const std::string& who, const std::vector<int>& skillIds,
                                          const std::vector<int>& openingOrder,
                                          const std::vector<int>& loopOrder) {
    // A set, so that a place used in both orders is reported once: {1} and {0, 1, 1} leave 0 and
    // 1.
    std::set<int> places(openingOrder.begin(), openingOrder.end());
    places.insert(loopOrder.begin(), loopOrder.end());
    std::vector<std::string> faults;
    for (int place : places) {
        if (place < 0 || size_t(place) >= skillIds.size()) continue;
        int skillId = skillIds[place];
        const char* kind = nullptr;
        // Passive comes first: a skill that is both gets this message alone.
        if (isPassive(skillId))
            kind = ", passiveSkill = ";
        else if (SkillDataManager::m_pMySelf && SkillDataManager::m_pMySelf->IsDirectEffect(skillId))
            kind = ", ignorAction skill = ";
        if (kind) faults.push_back(who + kind + std::to_string(skillId) + " can not be used in skillLoop");
    }
    return faults;
}
