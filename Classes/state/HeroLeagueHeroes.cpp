// The player's heroes in the hero league, and what they wear there.
#include "records/HeroLeague.pb.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/EquipTables.h"
#include "tables/HeroTables.h"
#include "tables/RoleTable.h"

// Keeps the player's league heroes and who wears which piece in which line-up. updateLeaguePlayer
// rebuilds it all from one message, and the lists, red dots and battle positions are worked out
// from that state. m_mapHero holds the heroes by formation type and id. What is worn is stored
// twice, as slot to piece in the hero and as formation type to hero in m_mapEquip, and
// bindEquipId_HeroLeague and releaseEquipId_HeroLeague change both sides together. Equipment and
// spars have to be listed before heroes are inserted, because inserting a hero binds his things.
static constexpr int kNoFormation = -1;
static constexpr int kAnyFormation = -2;
// The order here is also the order in which the other line-ups follow in the hero bag.
static constexpr int kLeagueFormations[] = {FormationType::League1, FormationType::League2,
                                            FormationType::League3};
// Slot types run from 1 to 6; 0 is kept for "all slots" in getEquipVecByType.
static constexpr int kSlots = 6;

static int64_t leadId() {
    return localPlayer().GetMainHeroID();
}

// Heroes

void HeroLeagueDataManager::updateLeaguePlayer(const PB_LeaguePlayer& player) {
    // Everything is emptied and the equipment and spars are listed anew before the first hero goes
    // in. InsertHero looks his pieces and spars up in those lists, and a piece that is not listed
    // would only be logged and not worn. The player's equipment therefore has to be loaded before
    // this message is handled.
    m_bHasLeaguePlayer = true;
    m_mapHero.clear();
    initLeagueEquipData();
    spars().ClearLeagueSparData();
    spars().InsertLeagueHeroSpars(player.sparbag());
    formations().ResetLeagueFormationData();
    for (const PB_LeagueHero& hero : player.mainheroes())
        InsertHero(hero);
    for (const PB_LeagueHero& hero : player.herobag())
        InsertHero(hero);
}

void HeroLeagueDataManager::InsertHero(const PB_LeagueHero& message) {
    const PB_Hero& hero = message.hero();
    int formationType = message.formationtype();
    // An entry that is already there is kept: if a hero came twice for one formation type, the
    // record from the main heroes would stay, as they are inserted first. He has to be in the map
    // before the loop below, since binding searches for him there.
    m_mapHero[formationType].try_emplace(hero.heroid(),
                                         LeagueHerodata{HeroData(hero), message.nakedfighting()});
    if (formationType != kNoFormation) formations().InsertFormationHero(hero.heroid(), formationType);
    // Heroes in no line-up go through this as well, so their pieces are bound under -1 just as
    // others are under their line-up.
    for (int64_t equipId : hero.equipments())
        bindEquipId_HeroLeague(hero.heroid(), equipId, formationType);
    for (const PB_HeroSpar& worn : hero.spars())
        if (LeagueHeroSparData* spar = spars().GetLeagueSpar(worn.sparid()))
            spar->EquipSpar(formationType, {hero.heroid(), worn.herosparposition()});
}

// Prefers the copy of the line-up asked for, else gives the first one found in ascending order of
// formation type. Callers that need him in exactly this line-up can't tell the two cases apart by
// the result.
const HeroData* HeroLeagueDataManager::GetLeagueHeroData(int64_t heroId, int formationType) const {
    const HeroData* elsewhere = nullptr;
    for (auto& [type, heroes] : m_mapHero) {
        auto hero = heroes.find(heroId);
        if (hero == heroes.end()) continue;
        if (type == formationType) return &hero->second.m_Hero;
        if (!elsewhere) elsewhere = &hero->second.m_Hero;
    }
    return elsewhere;
}

HeroData* HeroLeagueDataManager::GetLeagueHeroData(int64_t heroId, int formationType) {
    // as_const selects the const overload; without it this method would call itself forever.
    // Casting the const away is allowed because this object is not const here.
    return const_cast<HeroData*>(std::as_const(*this).GetLeagueHeroData(heroId, formationType));
}

std::vector<int64_t> HeroLeagueDataManager::GetFormationHero(int formationType) const {
    std::vector<int64_t> ids;
    auto heroes = m_mapHero.find(formationType);
    if (heroes == m_mapHero.end()) return ids;
    for (auto& [heroId, hero] : heroes->second)
        ids.push_back(heroId);
    return ids;
}

// Moves his record to another formation type. Nothing happens if he is already there or isn't
// found at fromType. The wearers in m_mapEquip and the lists in formations() are not changed here.
void HeroLeagueDataManager::moveHeroFormation(int64_t heroId, int toType, int fromType) {
    // Creates the line-up if nobody has stood in it yet. The reference stays valid through the
    // loop, as map nodes don't move.
    auto& target = m_mapHero[toType];
    if (target.count(heroId)) return;
    for (auto& [type, heroes] : m_mapHero) {
        if (fromType != kAnyFormation && fromType != type) continue;
        // extract hands over the node itself, so the hero isn't copied and pointers to him stay
        // valid after the move. Where he isn't found the handle is empty and the search goes on.
        if (auto hero = heroes.extract(heroId)) {
            target.insert(std::move(hero));
            return;
        }
    }
}

void HeroLeagueDataManager::UpdateHeroProp(int64_t heroId, const PB_HeroProperty& property,
                                           int formationType) {
    if (HeroData* hero = GetLeagueHeroData(heroId, formationType))
        hero->SetProperty(property.type(), property.value());
}

void HeroLeagueDataManager::UpdateHeroProps(
    const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes, int formationType) {
    for (const PB_HeroPropertyNotify& change : changes) {
        HeroData* hero = GetLeagueHeroData(change.heroid(), formationType);
        if (!hero) continue;
        for (const PB_HeroProperty& property : change.herochangedproperties())
            hero->SetProperty(property.type(), property.value());
        // Comes after the loop so that it works on the complete set of new properties. The event
        // too is pushed once for each changed hero, not for each property.
        hero->UpdateMaxExp();
        EventSystem::m_pMySelf->PushEvent(EventId::kHeroChanged);
    }
}

static bool HeroSortCompare_Leagre(const HeroLeagueDataManager::LeagueHerodata& left,
                                   const HeroLeagueDataManager::LeagueHerodata& right) {
    const HeroItemData* leftModel = left.m_Hero.getHeroModel();
    const HeroItemData* rightModel = right.m_Hero.getHeroModel();
    // Heroes without a model go last. Two of them count as equal, which keeps the order consistent
    // for the sort.
    if (!leftModel || !rightModel) return leftModel && !rightModel;
    // Greater goes first: aptitude decides, then fighting without equipment, then the sort text.
    return std::tie(leftModel->m_nAptitude, left.m_nNakedFighting, leftModel->m_strSort) >
           std::tie(rightModel->m_nAptitude, right.m_nNakedFighting, rightModel->m_strSort);
}

// Builds the bag in sections: the lead of this line-up, its other heroes, the other line-ups, and
// last those in none. For League2 that is League2, League1, League3, then -1. If -1 itself is
// asked for, it comes first and is not added again.
std::vector<int64_t> HeroLeagueDataManager::GetHerobagDefaultList_League(int formationType) const {
    std::vector<int64_t> ids;
    auto add = [&](int type) {
        auto found = m_mapHero.find(type);
        if (found == m_mapHero.end()) return;
        const auto& heroes = found->second;
        // Marks where this section begins, so that only its own ids are sorted. The earlier ones
        // belong to other maps, and heroes.at would throw for them.
        size_t first = ids.size();
        for (auto& [heroId, hero] : heroes)
            if (heroId != leadId()) ids.push_back(heroId);
        std::stable_sort(ids.begin() + first, ids.end(), [&](int64_t left, int64_t right) {
            return HeroSortCompare_Leagre(heroes.at(left), heroes.at(right));
        });
    };
    // Each line-up has a lead of its own: those of the others can't come here.
    auto here = m_mapHero.find(formationType);
    if (here != m_mapHero.end() && here->second.count(leadId())) ids.push_back(leadId());
    add(formationType);
    for (int type : kLeagueFormations)
        if (type != formationType) add(type);
    if (formationType != kNoFormation) add(kNoFormation);
    return ids;
}

std::vector<int> HeroLeagueDataManager::getPlayerSkillListOrder(int formationType) const {
    std::vector<int> order;
    const HeroData* lead = GetLeagueHeroData(leadId(), formationType);
    if (!lead) return order;
    // The skill groups of the three line-ups follow one another like the formation types, so
    // League2 reads group League1 + 1. Other types have no stored order and go straight to the
    // skills of the role.
    if (formationType >= FormationType::League1 && formationType <= FormationType::League3)
        for (int skillId : lead->GetSkillGroup(SkillGroup::League1 + formationType - FormationType::League1))
            if (skillId != -1) order.push_back(skillId);
    const RoleData* role = RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(
        RoleDataManager::GetRoleTypeByMainHeroId(lead->GetTemplateId()),
        lead->GetIntProperty(HeroProperty::AwakeLevel));
    if (!role) return order;
    // Skills that the player has not placed follow in the order of the role. A stored order of 7,
    // -1, 3 and role skills 3, 5, 7 give 7, 3, 5.
    for (const auto& skill : role->m_vecSkill)
        if (!std::count(order.begin(), order.end(), skill.m_nSkillId)) order.push_back(skill.m_nSkillId);
    return order;
}

std::map<int64_t, engine::Vec2> HeroLeagueDataManager::getMineStandPos() const {
    std::vector<StandingHero> heroes;
    // Heroes whose record isn't found are left out, so the positions are worked out only for those
    // who are there.
    for (int64_t heroId : formations().GetFormationList(m_nCurrentFormation))
        if (const HeroData* hero = GetLeagueHeroData(heroId, m_nCurrentFormation))
            heroes.push_back({heroId, hero->GetTemplateId()});
    return arenaStandPositions(heroes, Side::Own);
}

std::map<int64_t, engine::Vec2> HeroLeagueDataManager::getEnemyStandPos() const {
    return arenaStandPositions(standingHeroes(m_vecEnemyHero), Side::Enemy);
}

// Equipment

// Null for a piece that is gone, or of an unknown kind.
static const EquipItem* findEquip(int64_t equipId) {
    const EquipItem* equip = equipment().getEquipById(equipId);
    return equip && equip->m_pTemplate ? equip : nullptr;
}

// Lists every piece the player has now, with no wearers. Pieces he gets later are missing until
// this runs again, and binding them would fail. The heroes' own slots are not touched here.
void HeroLeagueDataManager::initLeagueEquipData() {
    m_mapEquip.clear();
    for (auto& [equipId, equip] : equipment().getAllEquipDatas())
        m_mapEquip[equipId].m_llEquipId = equipId;
}

bool HeroLeagueDataManager::LeagueEquipData::IsFree(int formationType) const {
    // Free is meant for one line-up: a piece worn in League1 is still free for League2.
    return !m_mapHero.count(formationType);
}

const HeroLeagueDataManager::LeagueEquipData* HeroLeagueDataManager::getLeagueEquipById(
    int64_t equipId) const {
    auto equip = m_mapEquip.find(equipId);
    return equip == m_mapEquip.end() ? nullptr : &equip->second;
}

std::vector<int64_t> HeroLeagueDataManager::getEquipVecByType(int slotType, int formationType) const {
    std::vector<int64_t> ids;
    for (auto& [equipId, equip] : m_mapEquip) {
        // Pieces that are gone or have no template are left out. The callers count on this: they
        // dereference findEquip for the returned ids without a check.
        const EquipItem* item = findEquip(equipId);
        if (item && equip.IsFree(formationType) && (slotType == 0 || item->m_pTemplate->m_nType == slotType))
            ids.push_back(equipId);
    }
    return ids;
}

// Puts a piece on a hero and first frees whatever is in the way. If he wears 11 in the slot and 12
// is on somebody else in this line-up, then 12 is released there, 11 is released here, and 12 is
// entered on both sides. The checks come before the first change, so an unknown piece or hero
// leaves everything as it was.
void HeroLeagueDataManager::bindEquipId_HeroLeague(int64_t heroId, int64_t equipId, int formationType) {
    auto equip = m_mapEquip.find(equipId);
    const EquipItem* item = findEquip(equipId);
    if (equip == m_mapEquip.end() || !item) {
        LoggerSystem::LogError("error: equip id: %lld not find!\n", (long long)equipId);
        return;
    }
    HeroData* hero = GetLeagueHeroData(heroId, formationType);
    if (!hero) return;
    std::map<int, int64_t>& wearers = equip->second.m_mapHero;
    if (wearers.count(formationType)) {
        LoggerSystem::LogWaring(
            "warning: equip id: %lld has been bind by other hero %lld, auto release, please check\n",
            (long long)equipId, (long long)wearers[formationType]);
        releaseEquipId_HeroLeague(equipId, formationType);
    }
    int slotType = item->m_pTemplate->m_nType;
    // Read only after the release above: if he wore this very piece, the slot is empty by now. -1
    // stands for an empty slot.
    int64_t present = hero->GetEquipIdByType(slotType);
    if (present != -1) releaseEquipId_HeroLeague(present, formationType);
    hero->m_mapEquip[slotType] = equipId;
    wearers[formationType] = heroId;
}

// Takes a piece off in one line-up only; what is worn in the others stays. It doesn't need the
// piece's template, so it also works for one that equipment() no longer has.
void HeroLeagueDataManager::releaseEquipId_HeroLeague(int64_t equipId, int formationType) {
    auto equip = m_mapEquip.find(equipId);
    if (equip == m_mapEquip.end()) {
        LoggerSystem::LogError("error: equip id: %lld not find!\n", (long long)equipId);
        return;
    }
    std::map<int, int64_t>& wearers = equip->second.m_mapHero;
    auto wearer = wearers.find(formationType);
    if (wearer == wearers.end()) {
        LoggerSystem::LogWaring("warning: equip id: %lld has not bind hero, do not need release\n",
                                (long long)equipId);
        return;
    }
    // Copied before the erase, which makes the iterator invalid.
    int64_t heroId = wearer->second;
    wearers.erase(wearer);
    if (HeroData* hero = GetLeagueHeroData(heroId, formationType)) {
        // Searches by piece and not by slot, and returns right after the erase because the
        // iterator can't be used any more. If the hero or the piece on him isn't found, the wearer
        // is removed all the same and only the warning follows.
        for (auto worn = hero->m_mapEquip.begin(); worn != hero->m_mapEquip.end(); ++worn) {
            if (worn->second != equipId) continue;
            hero->m_mapEquip.erase(worn);
            return;
        }
    }
    LoggerSystem::LogWaring(
        "warning: equip id: %lld has not bind on hero %lld, do not need release , please check\n",
        (long long)equipId, (long long)heroId);
}

void HeroLeagueDataManager::setShowData_HeroLeague(int slotType, int formationType) {
    m_vecShow = getEquipVecByType(slotType, formationType);
    std::stable_sort(m_vecShow.begin(), m_vecShow.end(), [](int64_t left, int64_t right) {
        return sortEquip(*findEquip(left), *findEquip(right));
    });
}

bool HeroLeagueDataManager::isHeroEquipNeedDoSomeThing_HeroLeague(int64_t heroId, int slotType,
                                                                  int formationType) const {
    auto isBetterFree = [&] {
        const HeroData* hero = GetLeagueHeroData(heroId, formationType);
        if (!hero) return false;
        // Null for an empty slot, and then any free piece of this kind is better.
        const EquipItem* worn = findEquip(hero->GetEquipIdByType(slotType));
        std::vector<int64_t> free = getEquipVecByType(slotType, formationType);
        return std::any_of(free.begin(), free.end(), [worn](int64_t equipId) {
            const EquipItem& equip = *findEquip(equipId);
            // Aptitude counts before level: aptitude 12 at level 1 beats aptitude 11 at level 50.
            // A piece equal in both is not better, so the dot doesn't show for a mere swap.
            return !worn || std::tie(equip.m_pTemplate->m_nAptitude, equip.m_nLevel) >
                                std::tie(worn->m_pTemplate->m_nAptitude, worn->m_nLevel);
        });
    };
    // The key has to name everything the answer is asked for: hero, slot and line-up. Leaving one
    // out would give one hero's answer to another.
    return m_answers.ask(isBetterFree, heroId, slotType, formationType);
}

bool HeroLeagueDataManager::isHeroEquipNeedDoSomeThing_HeroLeague(int64_t heroId, int formationType) const {
    // Begins at 1, as slot 0 would mix the pieces of all slots.
    for (int slotType = 1; slotType <= kSlots; slotType++)
        if (isHeroEquipNeedDoSomeThing_HeroLeague(heroId, slotType, formationType)) return true;
    return false;
}

bool HeroLeagueDataManager::isHeroEquipNeedDoSomeThing_HeroLeague(int formationType) const {
    auto isAny = [&] {
        const std::set<int64_t>* heroes = formations().GetFormationWithoutSort(formationType);
        return heroes && std::any_of(heroes->begin(), heroes->end(), [&](int64_t heroId) {
                   return isHeroEquipNeedDoSomeThing_HeroLeague(heroId, formationType);
               });
    };
    // Shares the memory with the answers for single slots. Those are asked above with slots from 1
    // on, so 0 for hero and slot marks the answer for the whole line-up.
    return m_answers.ask(isAny, 0, 0, formationType);
}

bool HeroLeagueDataManager::isHeroEquipNeedDoSomeThing_HeroLeague() const {
    return std::any_of(std::begin(kLeagueFormations), std::end(kLeagueFormations),
                       [this](int type) { return isHeroEquipNeedDoSomeThing_HeroLeague(type); });
}

// Whether a piece is better, by `value`, than what the hero wears in its place.
template <class Value>
static bool isHigher(const HeroLeagueDataManager& league, int64_t heroId, int64_t equipId, int formationType,
                     Value value) {
    const EquipItem* equip = findEquip(equipId);
    const HeroData* hero = league.GetLeagueHeroData(heroId, formationType);
    if (!equip || !hero) return false;
    const EquipItem* worn = findEquip(hero->GetEquipIdByType(equip->m_pTemplate->m_nType));
    // With nothing worn in the slot the piece counts as higher at once, before its value or its
    // wearers are looked at.
    if (!worn) return true;
    const auto* wearers = league.getLeagueEquipById(equipId);
    // The value must be strictly greater, so the piece he already wears is never higher than
    // itself. A better piece counts only if nobody in this line-up wears it.
    return value(*equip) > value(*worn) && wearers && wearers->IsFree(formationType);
}

bool HeroLeagueDataManager::isHightAptitude_HeroLeague(int64_t heroId, int64_t equipId,
                                                       int formationType) const {
    return isHigher(*this, heroId, equipId, formationType,
                    [](const EquipItem& equip) { return equip.m_pTemplate->m_nAptitude; });
}

bool HeroLeagueDataManager::isHightFighting_HeroLeague(int64_t heroId, int64_t equipId,
                                                       int formationType) const {
    return isHigher(*this, heroId, equipId, formationType,
                    [](const EquipItem& equip) { return equip.GetProperty(HeroProperty::Fighting); });
}
