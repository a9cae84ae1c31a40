/*
 * Works out how far a hero reaches and where each hero of a side stands. For the positions, heroes
 * are sorted into three rows by their templates, the row sizes are evened out to three at most,
 * and each place is then looked up among the nine points of the side. Arena and space ruins share
 * this path and differ only in the table that supplies the points.
 */
#include "state/LineUp.h"

#include "state/FormationManager.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "state/RivalHeroes.h"
#include "tables/HeroTables.h"
#include "tables/ModeTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

static const HeroItemData* findHero(int templateId) {
    const auto* heroes = TDataManager<HeroItemData>::m_pMySelf;
    return heroes ? heroes->GetDataByID(templateId) : nullptr;
}

int attackDistance(int heroTemplateId) {
    const HeroItemData* hero = findHero(heroTemplateId);
    if (!hero) return 0;
    int skillId = hero->m_arrSkillId[0];
    const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    if (!skill) {
        const SkillComboData* phase = SkillComboDataManager::m_pMySelf->GetDataByIdAndPhases(skillId, 1);
        if (phase) skill = SkillDataManager::m_pMySelf->GetSkillById(phase->m_nSkillId);
    }
    // The cast drops the fraction, so ranges of 2.2 and 2.9 both count as 2 and tie in the ordered
    // lists.
    return skill ? int(skill->m_fAttackRange) : 0;
}

static constexpr int kRows = 3;
static constexpr int kPlaces = 3;  // of a row

// Moves what a row has above three to another row. The target may become too full itself, which
// the next call has to settle.
static void spill(std::array<int, kRows>& counts, int from, int to) {
    if (counts[from] <= kPlaces) return;
    counts[to] += counts[from] - kPlaces;
    counts[from] = kPlaces;
}

// `points` are those of a side, row by row.
static std::map<int64_t, engine::Vec2> standPositions(const std::vector<StandingHero>& heroes,
                                                      const std::vector<engine::Vec2>& points) {
    std::array<std::vector<int64_t>, kRows> rows;
    for (const StandingHero& hero : heroes) {
        const HeroItemData* model = findHero(hero.m_nTemplateId);
        int row = model ? model->m_nFormationRow : 0;
        // A hero with an unknown template or a row outside 1 to 3 is left out, so the result can
        // lack keys of the list.
        if (row >= 1 && row <= kRows) rows[row - 1].push_back(hero.m_llKey);
    }
    std::array<int, kRows> counts;
    // Spilling changes only the counts. The heroes stay in row order here and are dealt out from
    // the front, so the rows fill without gaps in the sequence.
    std::vector<int64_t> order;
    for (int i = 0; i < kRows; i++) {
        counts[i] = int(rows[i].size());
        order.insert(order.end(), rows[i].begin(), rows[i].end());
    }
    // The surplus runs to the last row and then back to the first. Counts of 5, 3, 1 become 3, 3,
    // 3, and 0, 2, 6 become 0, 5, 3 and then 2, 3, 3. Up to nine heroes always fit.
    spill(counts, 0, 1);
    spill(counts, 1, 2);
    spill(counts, 2, 1);
    spill(counts, 1, 0);

    // One stands in the middle of his row, two beside it.
    static const std::vector<int> places[] = {{}, {1}, {0, 2}, {0, 1, 2}};
    std::map<int64_t, engine::Vec2> positions;
    auto next = order.begin();
    for (int row = 0; row < kRows; row++) {
        // With more than nine heroes the first row can still be above three; the limit keeps the
        // index inside `places`, and the last heroes get no position.
        for (int place : places[std::min(counts[row], kPlaces)]) {
            size_t point = row * kPlaces + place;
            // `next` moves on even if the point is missing, so the other heroes keep their places.
            if (point < points.size()) positions.emplace(*next, points[point]);
            ++next;
        }
    }
    return positions;
}

// The first nine rows of the table are the places of the own side, the next nine those of the enemy.
template <class Place>
static std::vector<engine::Vec2> pointsOf(Side side) {
    std::vector<engine::Vec2> points;
    const auto* table = TDataManager<Place>::m_pMySelf;
    unsigned int first = side == Side::Own ? 0 : kRows * kPlaces;
    for (unsigned int i = first; table && i < first + kRows * kPlaces; i++)
        if (const Place* place = table->GetDataByIndex(i)) points.push_back(place->m_Position);
    return points;
}

std::map<int64_t, engine::Vec2> arenaStandPositions(const std::vector<StandingHero>& heroes, Side side) {
    return standPositions(heroes, pointsOf<ArenaHeroPosData>(side));
}

std::map<int64_t, engine::Vec2> spaceRuinsStandPositions(const std::vector<StandingHero>& heroes, Side side) {
    return standPositions(heroes, pointsOf<SpaceRuinesHeroPosData>(side));
}

std::vector<StandingHero> ownStandingHeroes(int formationType) {
    std::vector<StandingHero> result;
    for (int64_t heroId : formations().GetFormationList(formationType))
        if (const HeroData* hero = heroes().GetDataByUId(heroId))
            result.push_back({heroId, hero->GetTemplateId()});
    return result;
}

std::vector<StandingHero> standingHeroes(const std::vector<ArenaHero>& heroes) {
    std::vector<StandingHero> result;
    for (size_t i = 0; i < heroes.size(); i++)
        result.push_back({int64_t(i), heroes[i].m_nTemplateId});
    return result;
}
