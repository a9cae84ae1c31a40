/*
 * Keeps a set of hero ids for each line-up type and answers who stands where, in what order and
 * how strong they are together. Login data fills the sets through InitFormation; later server
 * results go through UpdateFormation, which moves heroes in and out and then hands changed
 * properties to the managers that own them. The sets hold ids alone, so hero data is looked up
 * through heroInLineUp, and an id without data counts as zero or is passed over.
 */
#include "state/FormationManager.h"

#include "records/HeroLeague.pb.h"
#include "records/Player.pb.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/HeroInLineUp.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LineUp.h"
#include "state/LocalPlayerDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "systems/LoggerSystem.h"
#include "systems/SkeletonCache.h"
#include "tables/MediaTables.h"

static bool isLeague(int type) {
    return type >= FormationType::League1 && type <= FormationType::League3;
}

// A league type is looked up with the line-up as well as the id; the other types share the bag's
// data. Callers check the result for null.
const HeroData* heroInLineUp(int64_t heroId, int formationType) {
    if (isLeague(formationType)) return league().GetLeagueHeroData(heroId, formationType);
    return heroes().GetDataByUId(heroId);
}

// operator[] creates an empty set for each type. Insert and delete use find and ignore a type
// without an entry, so a new line-up type must be added here before it can hold anybody.
FormationManager::FormationManager() {
    for (int type :
         {FormationType::Main, FormationType::TowerDefence, FormationType::ArenaDefence,
          FormationType::SpaceRuins, FormationType::League1, FormationType::League2, FormationType::League3})
        m_mapFormation[type];
}

// InitFormation must come first, since GetFormationList reads the sets it fills. Hero data must be
// there by then too: a hero not found is skipped, and his skeleton is not asked for.
void FormationManager::LoadPlayer(const PB_Player& player) {
    InitFormation(player.formations());
    // The lobby shows the main formation.
    std::set<int> models;
    for (int64_t heroId : GetFormationList(FormationType::Main)) {
        const HeroData* hero = heroInLineUp(heroId, FormationType::Main);
        const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
        const AvatarData* avatar =
            model ? TDataManager<AvatarData>::m_pMySelf->GetDataByID(model->m_nAvatarId) : nullptr;
        if (avatar) models.insert(avatar->m_nSkeletonId);
    }
    if (SkeletonCache::m_pMySelf) SkeletonCache::m_pMySelf->GetReady(models);
}

// Points to the live set, ordered by id. Copy it before deleting heroes in a loop over it, as
// erasing the current one invalidates the iterator.
const std::set<int64_t>* FormationManager::GetFormationWithoutSort(int type) const {
    auto formation = m_mapFormation.find(type);
    if (formation != m_mapFormation.end()) return &formation->second;
    LoggerSystem::LogWaring("no foramtion %d\n", type);
    return nullptr;
}

std::vector<int64_t> FormationManager::GetFormationList(int type) const {
    std::vector<int64_t> list;
    auto formation = m_mapFormation.find(type);
    if (formation == m_mapFormation.end()) return list;
    int64_t leadId = localPlayer().GetMainHeroID();
    auto distance = [&](int64_t heroId) {
        const HeroData* hero = heroInLineUp(heroId, type);
        return hero ? attackDistance(hero->GetTemplateId()) : 0;
    };
    for (int64_t heroId : formation->second)
        if (heroId != leadId) insertByAttackDistance(list, heroId, distance);
    // The lead was left out of the sorting above, so he goes to the front whatever his distance,
    // but only if he belongs to this line-up.
    if (formation->second.count(leadId)) list.insert(list.begin(), leadId);
    return list;
}

std::vector<int64_t> FormationManager::GetNotOnFormationVec(int type) const {
    std::vector<int64_t> ids;
    for (int64_t heroId : heroes().GetHerobagDefaultList())
        if (!IsOnFormation(heroId, type)) ids.push_back(heroId);
    return ids;
}

bool FormationManager::IsOnFormation(int64_t heroId, int type) const {
    auto formation = m_mapFormation.find(type);
    return formation != m_mapFormation.end() && formation->second.count(heroId);
}

bool FormationManager::IsOnAnyFormation(int64_t heroId) const {
    return IsOnFormation(heroId, FormationType::Main) || IsOnFormation(heroId, FormationType::TowerDefence) ||
           IsOnFormation(heroId, FormationType::ArenaDefence);
}

bool FormationManager::IsOnFormationExceptMain(int64_t heroId) const {
    return IsOnAnyFormation(heroId) && !IsOnFormation(heroId, FormationType::Main);
}

int64_t FormationManager::GetFormationFighting(int type) const {
    int64_t fighting = 0;
    auto formation = m_mapFormation.find(type);
    if (formation == m_mapFormation.end()) return 0;
    for (int64_t heroId : formation->second)
        if (const HeroData* hero = heroInLineUp(heroId, type))
            fighting += int64_t(hero->GetProperty(HeroProperty::Fighting));
    return fighting;
}

// One place is there from the start, and each open function adds one, since true counts as 1. With
// places 2 and 3 open and 4 and 5 closed the result is 3. The ids must stay consecutive for the
// loop.
int FormationManager::GetOpenFormationNum() {
    int places = 1;
    for (int function = FunctionId::FormationPlace2; function <= FunctionId::FormationPlace5; function++)
        places += UtilityHelpFunction::isFunctionOpen(function);
    return places;
}

bool FormationManager::IsHaveCanEnterFormationHero(int type) const {
    constexpr int kNoLineUp = -1;
    auto formation = m_mapFormation.find(type);
    int members = formation == m_mapFormation.end() ? 0 : int(formation->second.size());
    if (members >= GetOpenFormationNum()) return false;
    // In the league, who stands in one line-up is missing in the others.
    if (isLeague(type)) return !league().GetFormationHero(kNoLineUp).empty();
    // With 3 members, 5 places and 3 living heroes nobody is left to add, so the answer is false;
    // a fourth living hero makes it true.
    return members < GetAliveCount(type);
}

int FormationManager::GetAliveCount(int type) const {
    int count = heroes().GetBagHeroNumber();
    if (type != FormationType::SpaceRuins) return count;
    // IsDead counts as 1 for a fallen hero and 0 for the others. A hero without a status in the
    // ruins is taken as alive.
    for (int64_t heroId : heroes().GetFightingSortHero())
        count -= IsDead(heroId, type);
    return count;
}

bool FormationManager::IsDead(int64_t heroId, int) const {
    const auto* status = ruins().getSelfHeroDataById(heroId);
    return status && status->m_nHp < 1;
}

float FormationManager::GetEneryPercent(int64_t heroId, int) const {
    const auto* status = ruins().getSelfHeroDataById(heroId);
    if (!status || status->m_nHp < 1) return 0;
    bool isLead = heroId == localPlayer().GetMainHeroID();
    // The lead's full bar is 150 and the others' 100, so 75 energy is 50 percent for him and 75
    // for another hero.
    return float(status->m_nEnergy) / (isLead ? 150 : 100) * 100;
}

void FormationManager::InsertFormationHero(int64_t heroId, int type) {
    auto formation = m_mapFormation.find(type);
    if (formation != m_mapFormation.end()) formation->second.insert(heroId);
    PlayerChanges::note();
}

void FormationManager::DeleteFormationHero(int64_t heroId, int type) {
    auto formation = m_mapFormation.find(type);
    if (formation != m_mapFormation.end()) formation->second.erase(heroId);
    PlayerChanges::note();
}

void FormationManager::ClearFormation(int type) {
    if (type == FormationType::SpaceRuins) m_mapFormation[type].clear();
}

void FormationManager::ResetLeagueFormationData() {
    for (int type = FormationType::League1; type <= FormationType::League3; type++)
        m_mapFormation[type].clear();
}

void FormationManager::InitFormation(const PB_HeroFormation& formation) {
    // A message without cells changes nothing, not even the space ruins line-up, because the
    // return comes before the clearing.
    if (formation.cells().empty()) return;
    ClearFormation(formation.formationtype());
    for (const PB_HeroFormationCell& cell : formation.cells())
        InsertFormationHero(cell.heroid(), formation.formationtype());
}

void FormationManager::InitFormation(const google::protobuf::RepeatedPtrField<PB_HeroFormation>& formations) {
    for (const PB_HeroFormation& formation : formations)
        InitFormation(formation);
}

// By a single key the recalled leave before the others come, who may be the same ones.
template <class Result, class Move>
static void moveHeroes(const Result& result, bool isOneKey, Move move) {
    // By a single key the passes are {false, true}, recalled then dispatched; otherwise {true,
    // false}. A hero 7 in both lists therefore ends inside the line-up by a single key and outside
    // it otherwise.
    for (bool isComing : {!isOneKey, isOneKey})
        for (int64_t heroId : isComing ? result.dispatchedheroid() : result.recalledheroid())
            move(heroId, isComing);
}

void FormationManager::UpdateFormation(const PB_FormationOperateResult& result, bool isOneKey) {
    const int type = result.formationtype();
    moveHeroes(result, isOneKey, [&](int64_t heroId, bool isComing) {
        isComing ? InsertFormationHero(heroId, type) : DeleteFormationHero(heroId, type);
    });
    // Without this check a message that carries no properties would pass a default one on to the
    // player.
    if (result.has_changedproperties()) localPlayer().UpdatePlayerProperty(result.changedproperties());
    heroes().UpdateHeroProps(result.heropropertynotify());
}

void FormationManager::UpdateFormation(
    const google::protobuf::RepeatedPtrField<PB_FormationOperateResult>& results) {
    for (const PB_FormationOperateResult& result : results)
        UpdateFormation(result);
}

void FormationManager::UpdateFormation(const PB_LeagueFormationOperateResult& result, bool isOneKey) {
    HeroLeagueDataManager& league = *HeroLeagueDataManager::m_pMySelf;
    int type = result.formationtype();
    // Each move is made both in the set here and in the league manager, and the two must agree:
    // IsHaveCanEnterFormationHero takes the free heroes from there but the number of members from
    // the set.
    moveHeroes(result, isOneKey, [&](int64_t heroId, bool isComing) {
        isComing ? InsertFormationHero(heroId, type) : DeleteFormationHero(heroId, type);
        isComing ? league.moveHeroFormation(heroId, type, -2) : league.moveHeroFormation(heroId, -1, type);
    });
    for (int64_t sparId : result.tookoffspars())
        if (LeagueHeroSparData* spar = spars().GetLeagueSpar(sparId)) spar->TakeoffSpar(type);
    for (int64_t equipId : result.tookoffequipments())
        league.releaseEquipId_HeroLeague(equipId, type);
    league.UpdateHeroProps(result.heropropertynotifies(), type);
}

// Fills the lists for the window and leaves the sets alone, which are UpdateFormation's to change.
// Both lists are cleared first, so a second dispatch replaces the first instead of adding to it.
void FormationManager::SetOneKeyDispatch(int type, const std::vector<int64_t>& dispatched,
                                         const std::vector<int64_t>& recalled) {
    auto distance = [type](int64_t heroId) {
        const HeroData* hero = heroInLineUp(heroId, type);
        return hero ? attackDistance(hero->GetTemplateId()) : 0;
    };
    m_nOneKeyFormationType = type;
    m_vecOneKeyRecalled.clear();
    m_vecOneKeyDispatched.clear();
    for (int64_t heroId : recalled)
        insertByAttackDistanceDescending(m_vecOneKeyRecalled, heroId, distance);
    for (int64_t heroId : dispatched)
        insertByAttackDistance(m_vecOneKeyDispatched, heroId, distance);
}

int FormationManager::getFormationPBTypeByTag(int tag) {
    return isLeague(tag) ? tag : -1;
}

int FormationManager::getFormationTagByPbType(int leagueFormationType) {
    return isLeague(leagueFormationType) ? leagueFormationType : -1;
}
