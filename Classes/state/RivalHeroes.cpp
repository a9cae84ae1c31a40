/*
 * Turns messages about other players' heroes into plain structs: short views for line-ups that are
 * looked at, and full heroes with properties and skills for battle. The results own their data and
 * don't refer to the messages.
 */
#include "state/RivalHeroes.h"

#include "records/Arena.pb.h"
#include "tables/RoleTable.h"

using google::protobuf::RepeatedPtrField;

std::vector<HeroView> toHeroViews(const RepeatedPtrField<PB_ArenaFormationHeroView>& heroes) {
    std::vector<HeroView> views;
    for (const PB_ArenaFormationHeroView& hero : heroes) {
        // The values go in by position, so they must keep the order of the fields in HeroView.
        HeroView view = {hero.herotemplateid(), hero.herolevel(), hero.herostarlevel(), hero.heroadvlevel(),
                         hero.heroawakelevel(), hero.mainhero(),  hero.roletype()};
        if (!view.m_bMainHero) {
            views.push_back(view);
            continue;
        }
        const RoleData* role =
            RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(view.m_nRoleType, view.m_nAwakeLevel);
        // Without a matching role the id from the message stays.
        if (role) view.m_nTemplateId = role->m_nHeroId;
        // Heroes A, lead, B come out as lead, A, B.
        views.insert(views.begin(), view);
    }
    return views;
}

static std::vector<ArenaHero::Skill> toSkills(const RepeatedPtrField<PB_HeroSkill>& messages) {
    std::vector<ArenaHero::Skill> skills;
    for (const PB_HeroSkill& skill : messages)
        skills.push_back({skill.skilltemplateid(), skill.level(), skill.configtype()});
    return skills;
}

// Searches m_vecSkill alone; a skill found only in m_vecAdvSkill gives 0.
int ArenaHero::getSkillLevelById(int skillId) const {
    for (const Skill& skill : m_vecSkill)
        if (skill.m_nSkillId == skillId) return skill.m_nLevel;
    return 0;
}

ArenaHero toArenaHero(const PB_ArenaHero& hero) {
    ArenaHero result;
    result.m_nTemplateId = hero.herotemplateid();
    for (const PB_HeroProperty& property : hero.heroproperties())
        result.m_mapProperty.emplace(property.type(), property.value());
    result.m_vecSkill = toSkills(hero.skills());
    result.m_vecAdvSkill = toSkills(hero.advskills());
    result.m_bMainHero = hero.mainhero();
    return result;
}

std::vector<ArenaHero> toArenaHeroes(const RepeatedPtrField<PB_ArenaHero>& heroes) {
    std::vector<ArenaHero> result;
    for (const PB_ArenaHero& hero : heroes)
        result.push_back(toArenaHero(hero));
    return result;
}
