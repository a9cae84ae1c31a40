/*
 * Keeps the player's spars and those of the hero league, and works out what a hero could do with
 * the ones nobody wears. Messages fill two maps by spar id; the list of unworn spars is sorted
 * when first asked for and then patched in place until ClearUnsortBagData calls for a new sort.
 * For a red dot, the unworn spars are gathered into an Offer, the hero is wrapped with it in a
 * Wearer, and a small check is run on that. The league takes the same path with its own map, where
 * a spar can be bound once in each formation. Every id in the bag list must also be in the map,
 * since the list is read back with at(), which throws for an unknown id.
 */
#include "state/HeroSparDataManager.h"

#include "records/Player.pb.h"
#include "state/FormationManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"

static constexpr int kSlots = 6;
static constexpr int kUseless = 2;  // of this kind: neither worn nor made into others

const HeroSparData* HeroSparInstanceData::getHeroSparModel() const {
    return HeroSparDataManager::GetItemById(m_nTemplateId);
}

float HeroSparInstanceData::GetProperty(int property) const {
    // A property that the spar doesn't have reads as 0, so callers can compare without asking
    // first.
    auto value = m_mapProperty.find(property);
    return value == m_mapProperty.end() ? 0 : value->second;
}

const HeroSparData* HeroSparDataManager::GetItemById(int templateId) {
    return TDataManager<HeroSparData>::m_pMySelf->GetDataByID(templateId);
}

int HeroSparDataManager::GetMaxLevel(int templateId) {
    // The highest level among the template's rows. Without rows it stays 0, and canUpgrade then
    // finds the spar at its limit.
    int level = 0;
    if (const auto* rows = HeroSparLevelUpDataManager::m_pMySelf->GetDataById(templateId))
        for (const HeroSparLevelUpData* row : *rows)
            level = std::max(level, row->m_nLevel);
    return level;
}

template <class Spar>
static void takeMessage(Spar& spar, const PB_Spar& message) {
    // Properties that the message doesn't name keep their old values. Template and highest level
    // aren't touched, as they are set only on insertion.
    spar.m_nLevel = message.level();
    for (const PB_HeroProperty& property : message.sparproperties())
        spar.m_mapProperty[property.type()] = property.value();
}

template <class Spar>
static bool insertSpar(std::map<int64_t, Spar>& spars, const PB_Spar& message) {
    // A spar that is already there stays as it is, level and properties included; changes come
    // through UpdateHeroSpar. The result tells the caller whether to put the id into the bag, so a
    // repeated message doesn't list it twice.
    auto [place, isNew] = spars.try_emplace(message.sparid());
    if (!isNew) return false;
    Spar& spar = place->second;
    spar.m_llSparId = message.sparid();
    spar.m_nTemplateId = message.spartemplateid();
    // Kept with the spar, so that the upgrade check needn't go through the template's rows each
    // time.
    spar.m_nMaxLevel = HeroSparDataManager::GetMaxLevel(spar.m_nTemplateId);
    takeMessage(spar, message);
    return true;
}

// Better ones first: by quality, by level, then by template.
static bool isBetter(const HeroSparInstanceData& left, const HeroSparInstanceData& right) {
    const HeroSparData* leftModel = left.getHeroSparModel();
    const HeroSparData* rightModel = right.getHeroSparModel();
    // A spar whose template has no row counts as quality 0 and is sorted by level and template
    // like the others.
    int leftQuality = leftModel ? leftModel->m_nQuality : 0;
    int rightQuality = rightModel ? rightModel->m_nQuality : 0;
    if (leftQuality != rightQuality) return leftQuality > rightQuality;
    if (left.m_nLevel != right.m_nLevel) return left.m_nLevel > right.m_nLevel;
    return left.m_nTemplateId < right.m_nTemplateId;
}

void HeroSparDataManager::LoadPlayer(const PB_Player& player) {
    // Spars that are held already are left alone, while the charge data below is overwritten each
    // time.
    InsertHeroSpars(player.sparbag());
    m_Charge.m_bFree = player.hasfreesparchargetimes();
    m_Charge.m_nCost = player.sparchargecost();
}

HeroSparInstanceData* HeroSparDataManager::GetSparByUId(int64_t sparId) {
    auto spar = m_mapSpar.find(sparId);
    return spar == m_mapSpar.end() ? nullptr : &spar->second;
}

const HeroSparInstanceData* HeroSparDataManager::GetSparByUId(int64_t sparId) const {
    auto spar = m_mapSpar.find(sparId);
    return spar == m_mapSpar.end() ? nullptr : &spar->second;
}

void HeroSparDataManager::InsertHeroSpar(const PB_Spar& spar) {
    // insertSpar stands first because it has to run in either case. A new spar goes to the end of
    // a sorted bag, not to its rank. While the bag isn't sorted, the next GetSparList picks it up
    // from the map.
    if (insertSpar(m_mapSpar, spar) && m_bBagSorted) m_vecBag.push_back(spar.sparid());
}

void HeroSparDataManager::InsertHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars) {
    for (const PB_Spar& spar : spars)
        InsertHeroSpar(spar);
}

void HeroSparDataManager::UpdateHeroSpar(const PB_Spar& message) {
    // An unknown id is ignored. The bag keeps its order even when the level changes, until a new
    // sort is called for.
    if (HeroSparInstanceData* spar = GetSparByUId(message.sparid())) takeMessage(*spar, message);
}

void HeroSparDataManager::DeleteHeroSpars(const std::vector<int64_t>& sparIds) {
    // All positions are taken before anything is removed, so they fit the bag as it was. Deleting
    // 11 and 13 from 11, 12, 13 gives 0 and 2; taken along the way, the second would be 1. A spar
    // that isn't in the bag has no position.
    m_vecDeletedPosition.clear();
    for (int64_t sparId : sparIds) {
        auto place = std::find(m_vecBag.begin(), m_vecBag.end(), sparId);
        if (place != m_vecBag.end()) m_vecDeletedPosition.push_back(int(place - m_vecBag.begin()));
    }
    for (int64_t sparId : sparIds) {
        HeroSparInstanceData* spar = GetSparByUId(sparId);
        if (!spar) continue;
        // The order matters: the wearer lets go while the spar can still be looked up, then the id
        // leaves the bag, and the map entry goes last, because spar points into it.
        if (HeroData* wearer = heroes().GetDataByUId(spar->m_llHeroId)) wearer->TakeoffHeroSpar(sparId);
        DeleteHeroSparFromBag(sparId);
        m_mapSpar.erase(sparId);
    }
}

std::vector<int64_t> HeroSparDataManager::GetSparList() const {
    // The caller gets a copy and can change it freely. The list is rebuilt only after
    // ClearUnsortBagData or on first use.
    if (m_bBagSorted) return m_vecBag;
    m_vecBag.clear();
    for (auto& [sparId, spar] : m_mapSpar)
        if (spar.m_llHeroId == 0) m_vecBag.push_back(sparId);
    // The ids come out of the map in rising order and the sort is stable, so spars equal in
    // quality, level and template stay ordered by id.
    std::stable_sort(m_vecBag.begin(), m_vecBag.end(),
                     [this](int64_t a, int64_t b) { return isBetter(m_mapSpar.at(a), m_mapSpar.at(b)); });
    m_bBagSorted = true;
    return m_vecBag;
}

std::vector<int64_t> HeroSparDataManager::GetSparList_CanCompound() const {
    std::vector<int64_t> ids;
    for (int64_t sparId : GetSparList()) {
        const HeroSparData* model = m_mapSpar.at(sparId).getHeroSparModel();
        // Keeps the order of the bag. Spars without a template row are left out, as are those
        // above quality 5.
        if (model && model->m_nQuality <= 5 && model->m_nKind != kUseless) ids.push_back(sparId);
    }
    return ids;
}

void HeroSparDataManager::ClearUnsortBagData() {
    // Only the flag is dropped. The old ids stay in the list until the next GetSparList builds it
    // anew.
    m_bBagSorted = false;
}

void HeroSparDataManager::InsertHeroSparToBag(int64_t sparId) {
    // An unsorted bag needs no entry, since it will be rebuilt from the map. An id that isn't in
    // the map must not get in, or the lookups with at() would throw.
    if (!m_bBagSorted || !GetSparByUId(sparId)) return;
    // The spar takes the place named by m_nWearSlot if the bag has one there. In a bag of five, 2
    // puts it at index 2, while -1 or 5 puts it at the end.
    bool isPlace = m_nWearSlot >= 0 && m_nWearSlot < int(m_vecBag.size());
    m_vecBag.insert(isPlace ? m_vecBag.begin() + m_nWearSlot : m_vecBag.end(), sparId);
}

void HeroSparDataManager::DeleteHeroSparFromBag(int64_t sparId) {
    m_vecBag.erase(std::remove(m_vecBag.begin(), m_vecBag.end(), sparId), m_vecBag.end());
}

// Red dots. Slots count from 0, positions from 1. The same questions are asked for heroes of the league, who
// choose from spars of their own.

namespace {

// Spars that nobody wears.
struct Offer {
    std::map<int, std::vector<const HeroSparInstanceData*>> byType;
    std::set<int> usefulTypes;

    void add(const HeroSparInstanceData& spar) {
        const HeroSparData* model = spar.getHeroSparModel();
        // Everything in byType therefore has a template row, and hasBetter relies on that when it
        // follows the pointer untested.
        if (!model) return;
        byType[model->m_nType].push_back(&spar);
        // A type counts as useful once one unworn spar of it is of another kind than kUseless.
        // byType takes them all.
        if (model->m_nKind != kUseless) usefulTypes.insert(model->m_nType);
    }
};

// One hero with the spars he can choose from. It holds references, so it mustn't outlive the check
// it is made for. find says in which map his spar ids are looked up, and that is all that tells
// the league's heroes from the player's own here.
struct Wearer {
    const HeroData& hero;
    const Offer& offer;
    std::function<const HeroSparInstanceData*(int64_t)> find;

    const HeroSparInstanceData* worn(int slot) const { return find(hero.GetHeroSparIdByPos(slot + 1)); }

    bool canUpgrade(int slot) const {
        const HeroSparInstanceData* spar = worn(slot);
        if (!spar || spar->m_nLevel >= spar->m_nMaxLevel) return false;
        // The cost stands in the row of the present level, not of the one to be reached.
        const auto* step =
            HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(spar->m_nTemplateId, spar->m_nLevel);
        return step && localPlayer().GetPlayerHeroSpar() >= step->m_nCost;
    }
    // An empty slot that the hero's level has opened can be filled if there is a useful spar of a
    // type he doesn't wear yet.
    bool canFill(int slot) const {
        const auto* lock = TDataManager<HeroSparLockData>::m_pMySelf->GetDataByID(slot + 1);
        if (!lock || hero.GetIntProperty(HeroProperty::Level) < lock->m_nHeroLevel) return false;
        if (hero.GetHeroSparIdByPos(slot + 1) != -1) return false;
        std::set<int> types = offer.usefulTypes;
        // A type worn in any slot is out for this one too. With useful types 1, 2 and 3 and a hero
        // who wears 1 and 3, type 2 is left and the slot can be filled; if he wears 2 as well, it
        // can't.
        for (int i = 0; i < kSlots; i++)
            if (const auto* spar = worn(i))
                if (const auto* model = spar->getHeroSparModel()) types.erase(model->m_nType);
        return !types.empty();
    }
    // Spars are compared only within the type of the worn one, since another type would be no
    // replacement for it.
    bool hasBetterQuality(int slot) const {
        return hasBetter(slot, [](const auto&, const auto& model, const auto&, const auto& wornModel) {
            return model.m_nQuality > wornModel.m_nQuality;
        });
    }
    bool hasStronger(int slot) const {
        return hasBetter(slot, [](const auto& spar, const auto& model, const auto& worn,
                                  const auto& wornModel) {
            // More fighting doesn't make up for a lower quality.
            return model.m_nQuality >= wornModel.m_nQuality &&
                   spar.GetProperty(HeroProperty::Fighting) > int(worn.GetProperty(HeroProperty::Fighting));
        });
    }
    bool canChange(int slot) const { return canFill(slot) || hasBetterQuality(slot) || hasStronger(slot); }

private:
    template <class IsBetter>
    bool hasBetter(int slot, IsBetter isBetter) const {
        const HeroSparInstanceData* present = worn(slot);
        const HeroSparData* presentModel = present ? present->getHeroSparModel() : nullptr;
        // An empty slot has no model and ends up at end(), so the answer is no and the pointers
        // below aren't followed. Empty slots are left to canFill.
        auto offered = presentModel ? offer.byType.find(presentModel->m_nType) : offer.byType.end();
        return offered != offer.byType.end() &&
               std::any_of(offered->second.begin(), offered->second.end(), [&](const auto* spar) {
                   return isBetter(*spar, *spar->getHeroSparModel(), *present, *presentModel);
               });
    }
};

template <class Check>
bool anySlot(Check check) {
    for (int slot = 0; slot < kSlots; slot++)
        if (check(slot)) return true;
    return false;
}

bool canChangeAny(const Wearer& wearer) {
    return anySlot([&](int slot) { return wearer.canChange(slot); });
}
// Upgrades count only for the player's own heroes. The league's questions use canChangeAny.
bool canImproveAny(const Wearer& wearer) {
    return anySlot([&](int slot) { return wearer.canChange(slot) || wearer.canUpgrade(slot); });
}

}  // namespace

// A check as a question about hero ids. What is on offer is worked out once for all heroes that it is asked
// for.
template <class Check>
std::function<bool(int64_t heroId)> HeroSparDataManager::ForHeroes(Check check) const {
    // Comes before the bag is read, so nothing is sorted while the function is closed.
    if (!UtilityHelpFunction::isFunctionOpen(FunctionId::Spars)) return [](int64_t) { return false; };
    Offer offer;
    for (int64_t sparId : GetSparList())
        offer.add(m_mapSpar.at(sparId));
    // The function owns its Offer, and each Wearer refers to that one. The move is harmless to the
    // pointers inside, which lead to the spars in the map.
    return [this, check, offer = std::move(offer)](int64_t heroId) {
        const HeroData* hero = heroes().GetDataByUId(heroId);
        return hero && check(Wearer{*hero, offer, [this](int64_t sparId) { return GetSparByUId(sparId); }});
    };
}

template <class Check>
bool HeroSparDataManager::Ask(Question question, int64_t heroId, int slot, Check check) const {
    // The Offer is built inside the work, so the bag is gone through only when the answer has to
    // be worked out.
    return m_answers.ask([&] { return ForHeroes(check)(heroId); }, int(question), heroId, slot);
}

bool HeroSparDataManager::IsSparCanUpgrade(int64_t heroId, int slot) const {
    return Ask(Question::Upgrade, heroId, slot,
               [slot](const Wearer& wearer) { return wearer.canUpgrade(slot); });
}
bool HeroSparDataManager::IsCanEquipEmptyCell(int64_t heroId, int slot) const {
    return Ask(Question::Fill, heroId, slot, [slot](const Wearer& wearer) { return wearer.canFill(slot); });
}
bool HeroSparDataManager::IsHaveHigherQuaSpar(int64_t heroId, int slot) const {
    return Ask(Question::Quality, heroId, slot,
               [slot](const Wearer& wearer) { return wearer.hasBetterQuality(slot); });
}
bool HeroSparDataManager::IsHaveHigherFightingSpar(int64_t heroId, int slot) const {
    return Ask(Question::Fighting, heroId, slot,
               [slot](const Wearer& wearer) { return wearer.hasStronger(slot); });
}
bool HeroSparDataManager::IsHaveTip(int64_t heroId, int slot) const {
    // One question covers all that the slot's dot stands for, kept apart from the four single ones
    // by its own key.
    return Ask(Question::Slot, heroId, slot,
               [slot](const Wearer& wearer) { return wearer.canChange(slot) || wearer.canUpgrade(slot); });
}

bool HeroSparDataManager::IsHaveCanUpgradeSpar(int64_t heroId) const {
    // Asks slot by slot, so each answer is shared with the dots of the single slots.
    return anySlot([&](int slot) { return IsSparCanUpgrade(heroId, slot); });
}
bool HeroSparDataManager::IsCanEquipEmptyCell(int64_t heroId) const {
    return anySlot([&](int slot) { return IsCanEquipEmptyCell(heroId, slot); });
}
bool HeroSparDataManager::IsHaveHigherQuaSpar(int64_t heroId) const {
    return anySlot([&](int slot) { return IsHaveHigherQuaSpar(heroId, slot); });
}
bool HeroSparDataManager::IsHaveHigherFightingSpar(int64_t heroId) const {
    return anySlot([&](int slot) { return IsHaveHigherFightingSpar(heroId, slot); });
}
bool HeroSparDataManager::IsHaveTip(int64_t heroId) const {
    // Slot 0 is a filler here. Question::Hero keeps this answer apart from those about the real
    // slot 0.
    return Ask(Question::Hero, heroId, 0, canImproveAny);
}

bool HeroSparDataManager::AnyHeroHasTip(bool isOnFormation) const {
    return m_answersForAll.ask(
        [&] { return heroes().AnyHero(FormationType::Main, isOnFormation, ForHeroes(canImproveAny)); },
        isOnFormation);
}
bool HeroSparDataManager::IsHaveTip() const {
    // The free charge belongs to no hero. It counts here and not in the question about heroes off
    // the formation.
    return m_Charge.m_bFree || AnyHeroHasTip(true);
}
bool HeroSparDataManager::IsHaveTip_NotOnFormation() const {
    return AnyHeroHasTip(false);
}

// The league

void LeagueHeroSparData::EquipSpar(int formationType, BindInfo_t bind) {
    // A spar has one place in each formation. If it is already bound in this one, nothing changes;
    // TakeoffSpar has to come first. The bind is kept even when the hero can't be found.
    if (!m_mapBind.emplace(formationType, bind).second) return;
    HeroData* hero = league().GetLeagueHeroData(bind.m_llHeroId, formationType);
    if (hero) hero->m_mapSpar.emplace(bind.m_nPosition, m_llSparId);
}

void LeagueHeroSparData::TakeoffSpar(int formationType) {
    // Ends the bind in this formation only; those in others stay.
    auto bind = m_mapBind.find(formationType);
    if (bind == m_mapBind.end()) return;
    HeroData* hero = league().GetLeagueHeroData(bind->second.m_llHeroId, formationType);
    // Another spar may hold the position by now, and it mustn't be taken off along with this one.
    if (hero && hero->GetHeroSparIdByPos(bind->second.m_nPosition) == m_llSparId)
        hero->m_mapSpar.erase(bind->second.m_nPosition);
    // Last, since the hero and the position are read through this iterator.
    m_mapBind.erase(bind);
}

LeagueHeroSparData* HeroSparDataManager::GetLeagueSpar(int64_t sparId) {
    auto spar = m_mapLeagueSpar.find(sparId);
    return spar == m_mapLeagueSpar.end() ? nullptr : &spar->second;
}

void HeroSparDataManager::InsertLeagueHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars) {
    // Spars that are known already keep their level and their binds. No bag has to be patched, as
    // the league's list is made anew at each call.
    for (const PB_Spar& spar : spars)
        insertSpar(m_mapLeagueSpar, spar);
}

std::vector<int64_t> HeroSparDataManager::GetLeagueSparList(int formationType) const {
    std::vector<int64_t> ids;
    for (auto& [sparId, spar] : m_mapLeagueSpar)
        if (!spar.m_mapBind.count(formationType)) ids.push_back(sparId);
    std::stable_sort(ids.begin(), ids.end(), [this](int64_t a, int64_t b) {
        return isBetter(m_mapLeagueSpar.at(a), m_mapLeagueSpar.at(b));
    });
    return ids;
}

template <class Check>
std::function<bool(int64_t heroId)> HeroSparDataManager::ForLeagueHeroes(int formationType,
                                                                         Check check) const {
    // What is on offer depends on the formation, so the function returned is good for heroes of
    // that formation only.
    Offer offer;
    for (int64_t sparId : GetLeagueSparList(formationType))
        offer.add(m_mapLeagueSpar.at(sparId));
    return [this, formationType, check, offer = std::move(offer)](int64_t heroId) {
        const HeroData* hero = league().GetLeagueHeroData(heroId, formationType);
        // The hero's spar ids are looked up among the league's spars, not in the player's bag.
        auto find = [this](int64_t sparId) -> const HeroSparInstanceData* {
            auto spar = m_mapLeagueSpar.find(sparId);
            return spar == m_mapLeagueSpar.end() ? nullptr : &spar->second;
        };
        return hero && check(Wearer{*hero, offer, find});
    };
}

bool HeroSparDataManager::IsCanEquipEmptyCell_League(int64_t heroId, int slot, int formationType) const {
    // The league's questions about one slot or one hero are worked out at each call, with a new
    // Offer every time. Only the one about a whole formation goes through m_answers.
    return ForLeagueHeroes(formationType,
                           [slot](const Wearer& wearer) { return wearer.canFill(slot); })(heroId);
}
bool HeroSparDataManager::IsHaveHigherQuaSpar_League(int64_t heroId, int slot, int formationType) const {
    return ForLeagueHeroes(formationType,
                           [slot](const Wearer& wearer) { return wearer.hasBetterQuality(slot); })(heroId);
}
bool HeroSparDataManager::IsHaveHigherFightingSpar_League(int64_t heroId, int slot, int formationType) const {
    return ForLeagueHeroes(formationType,
                           [slot](const Wearer& wearer) { return wearer.hasStronger(slot); })(heroId);
}
bool HeroSparDataManager::IsHaveTip_League(int64_t heroId, int slot, int formationType) const {
    return ForLeagueHeroes(formationType,
                           [slot](const Wearer& wearer) { return wearer.canChange(slot); })(heroId);
}
bool HeroSparDataManager::IsHaveTip_League(int64_t heroId, int formationType) const {
    return ForLeagueHeroes(formationType, canChangeAny)(heroId);
}

bool HeroSparDataManager::IsHaveTip_League(int formationType) const {
    return m_answers.ask(
        [&] {
            const std::set<int64_t>* heroes = formations().GetFormationWithoutSort(formationType);
            // A formation that doesn't exist has no dot. any_of takes the function once, so one
            // Offer serves all heroes in it.
            return heroes &&
                   std::any_of(heroes->begin(), heroes->end(), ForLeagueHeroes(formationType, canChangeAny));
        },
        int(Question::League), 0, formationType);
}

bool HeroSparDataManager::IsHaveTip_League() const {
    // Stops at the first formation with a dot, so the later ones may not be looked at.
    return IsHaveTip_League(FormationType::League1) || IsHaveTip_League(FormationType::League2) ||
           IsHaveTip_League(FormationType::League3);
}
