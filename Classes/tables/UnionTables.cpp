/*
 * Reads the tables of the unions and works out which unions of a hero are active. The union rows
 * are grouped by hero, and each names a group in a second table that describes the gain. The
 * answers are computed anew from PlayerHeroes on each call, so they show the moment of the call
 * and don't follow later changes. They point to the table rows instead of copying them.
 */
#include "tables/UnionTables.h"

#include "tables/PlayerHeroes.h"

// The first heroes of the table are the forms of the player's lead.
static const int kFirstUnionHero = 20;
// Where the search for the lowest star begins, so it must not be below the most stars a hero can
// have.
static const int kMostStars = 7;

// A column that nobody reads, but a row without it is refused.
static void addUnread(Table& table, const char* title) {
    table.add(Column(title));
}

TABLE(HeroUnionData, "hero_union") {
    COLUMN(m_nHeroId).key().link("hero");
    COLUMN(m_nGroupId).key().link("hero_union_define");
    COLUMN(m_vecMember).link("hero");
    COLUMN(m_strName).size(32);
}

TABLE(HeroUnionGroupData, "hero_union_define") {
    COLUMN(m_nGroupId).key();
    // A group has a row for each star, so the star is a key beside the group id, although no field
    // keeps it.
    table.add(Column("star", Column::Type::SkippedInt)).key();
    addUnread(table, "property");  // the server knows what a union raises, and by how much
    addUnread(table, "value");
    COLUMN(m_strDescription).size(64);
}

TABLE(HeroEquipUnionData, "hero_equipment_union") {
    COLUMN(m_nHeroId).key().link("hero");
    COLUMN(m_nGroupId).key().link("hero_equipment_union_define");
    COLUMN(m_strName).size(32);
}

TABLE(HeroEquipUnionGroupData, "hero_equipment_union_define") {
    COLUMN(m_nGroupId).key();
    COLUMN(m_nEquipId).key().link("equipment");
    addUnread(table, "property");
    addUnread(table, "value");
    COLUMN(m_strDescription).size(64);
}

template <class Union>
static void sortByGroup(std::vector<Union>& unions) {
    // Stable, so unions with the same group id keep the order in which they were collected.
    std::stable_sort(unions.begin(), unions.end(), [](const Union& a, const Union& b) {
        return a.m_pData->m_nGroupId < b.m_pData->m_nGroupId;
    });
}

std::vector<tHeroUnionData> HeroUnionDataManager::GetHeroUnionById(int heroId, bool shown) const {
    const PlayerHeroes* heroes = PlayerHeroes::get();
    std::set<int> cache;
    // Without PlayerHeroes the set stays empty, and a union that has members comes out as
    // inactive.
    if (heroes && shown) cache = heroes->GetHeroBagCache();

    std::vector<tHeroUnionData> unions;
    for (const HeroUnionData* row : GetGroup(heroId)) {
        tHeroUnionData& entry = unions.emplace_back();
        // Starts as active with the highest star, and the members can only lower that. Members
        // with 5, 3 and 6 stars give 3. A missing member makes the union inactive, but the star
        // still comes from those that are there.
        entry = {row, true, kMostStars};
        for (int member : row->m_vecMember) {
            // When shown is false, the else branch is reached only if heroes isn't null, which is
            // why it can use the pointer unchecked.
            if (!(shown ? cache.count(member) > 0 : heroes && heroes->IsHaveHero(member)))
                entry.m_bActive = false;
            else
                entry.m_nStar = shown ? 1 : std::min(entry.m_nStar, heroes->GetStar(member));
        }
    }
    sortByGroup(unions);
    return unions;
}

std::vector<int> HeroUnionDataManager::GetCanActiveUnionHeroList(int heroId, bool shown) const {
    std::vector<int> result;
    const PlayerHeroes* heroes = PlayerHeroes::get();
    if (!heroes) return result;
    std::vector<int> candidates;
    if (shown) {
        std::set<int> cache = heroes->GetHeroBagCache();
        candidates.assign(cache.begin(), cache.end());
    } else {
        candidates = heroes->GetHeroIds();
    }
    for (int candidate : candidates) {
        if (candidate == heroId || candidate < kFirstUnionHero) continue;
        // A hero that the player owns must stand in the main formation. One that he doesn't own
        // passes, which matters for shown, where the candidates come from the cache.
        if (heroes->IsHaveHero(candidate) && !heroes->IsOnMainFormation(candidate)) continue;
        for (const tHeroUnionData& entry : GetHeroUnionById(candidate, shown)) {
            const std::vector<int>& members = entry.m_pData->m_vecMember;
            // No break here: a candidate with two active unions that include heroId is listed
            // twice.
            if (entry.m_bActive && std::count(members.begin(), members.end(), heroId) > 0)
                result.push_back(candidate);
        }
    }
    return result;
}

bool HeroUnionDataManager::IsCanHeroUnionActive(int heroId) const {
    // Looks first at the unions of others that heroId completes, then at his own. Both use the
    // shown heroes, so the new hero has to be in the cache before this is called.
    if (!GetCanActiveUnionHeroList(heroId, true).empty()) return true;
    std::vector<tHeroUnionData> unions = GetHeroUnionById(heroId, true);
    return std::any_of(unions.begin(), unions.end(),
                       [](const tHeroUnionData& entry) { return entry.m_bActive; });
}

std::vector<tHeroEquipUnionData> HeroEquipUnionDataManager::GetHeroEquipUnionById(int heroId) const {
    const PlayerHeroes* heroes = PlayerHeroes::get();
    std::vector<tHeroEquipUnionData> unions;
    for (const HeroEquipUnionData* row : GetGroup(heroId)) {
        const auto* groups = HeroEquipUnionGroupDataManager::m_pMySelf;
        const auto* pieces = groups ? groups->GetItemById(row->m_nGroupId) : nullptr;
        // A union whose group has no rows is left out, since there is no piece to show for it.
        if (!pieces) continue;
        // The first worn piece in the group's order decides, even if the hero wears several.
        auto worn = std::find_if(pieces->begin(), pieces->end(), [&](const HeroEquipUnionGroupData* piece) {
            return heroes && heroes->IsHaveEquipment(heroId, piece->m_nEquipId);
        });
        bool active = worn != pieces->end();
        // An inactive union still names a piece and its description, those of the group's first
        // row, so a window can show what is needed.
        const HeroEquipUnionGroupData* piece = active ? *worn : pieces->front();
        unions.push_back({row, active, piece->m_nEquipId, piece->m_strDescription});
    }
    sortByGroup(unions);
    return unions;
}
