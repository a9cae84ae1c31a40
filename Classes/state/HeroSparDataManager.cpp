#include "state/HeroSparDataManager.h"

#include "PBGameModel_1.pb.h"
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
    auto value = m_mapProperty.find(property);
    return value == m_mapProperty.end() ? 0 : value->second;
}

const HeroSparData* HeroSparDataManager::GetItemById(int templateId) {
    return TDataManager<HeroSparData>::m_pMySelf->GetDataByID(templateId);
}

int HeroSparDataManager::GetMaxLevel(int templateId) {
    int level = 0;
    if (const auto* rows = HeroSparLevelUpDataManager::m_pMySelf->GetDataById(templateId))
        for (const HeroSparLevelUpData* row : *rows)
            level = std::max(level, row->m_nLevel);
    return level;
}

template <class Spar>
static void takeMessage(Spar& spar, const PB_Spar& message) {
    spar.m_nLevel = message.level();
    for (const PB_HeroProperty& property : message.sparproperties())
        spar.m_mapProperty[property.type()] = property.value();
}

template <class Spar>
static bool insertSpar(std::map<int64_t, Spar>& spars, const PB_Spar& message) {
    auto [place, isNew] = spars.try_emplace(message.sparid());
    if (!isNew) return false;
    Spar& spar = place->second;
    spar.m_llSparId = message.sparid();
    spar.m_nTemplateId = message.spartemplateid();
    spar.m_nMaxLevel = HeroSparDataManager::GetMaxLevel(spar.m_nTemplateId);
    takeMessage(spar, message);
    return true;
}

// Better ones first: by quality, by level, then by template.
static bool isBetter(const HeroSparInstanceData& left, const HeroSparInstanceData& right) {
    const HeroSparData* leftModel = left.getHeroSparModel();
    const HeroSparData* rightModel = right.getHeroSparModel();
    int leftQuality = leftModel ? leftModel->m_nQuality : 0;
    int rightQuality = rightModel ? rightModel->m_nQuality : 0;
    if (leftQuality != rightQuality) return leftQuality > rightQuality;
    if (left.m_nLevel != right.m_nLevel) return left.m_nLevel > right.m_nLevel;
    return left.m_nTemplateId < right.m_nTemplateId;
}

void HeroSparDataManager::LoadPlayer(const PB_Player& player) {
    InsertHeroSpars(player.sparbag());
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
    if (insertSpar(m_mapSpar, spar) && m_bBagSorted) m_vecBag.push_back(spar.sparid());
}

void HeroSparDataManager::InsertHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars) {
    for (const PB_Spar& spar : spars)
        InsertHeroSpar(spar);
}

void HeroSparDataManager::UpdateHeroSpar(const PB_Spar& message) {
    if (HeroSparInstanceData* spar = GetSparByUId(message.sparid())) takeMessage(*spar, message);
}

void HeroSparDataManager::DeleteHeroSpars(const std::vector<int64_t>& sparIds) {
    m_vecDeletedPosition.clear();
    for (int64_t sparId : sparIds) {
        auto place = std::find(m_vecBag.begin(), m_vecBag.end(), sparId);
        if (place != m_vecBag.end()) m_vecDeletedPosition.push_back(int(place - m_vecBag.begin()));
    }
    for (int64_t sparId : sparIds) {
        HeroSparInstanceData* spar = GetSparByUId(sparId);
        if (!spar) continue;
        if (HeroData* wearer = HeroDataManager::m_pMySelf->GetDataByUId(spar->m_llHeroId))
            wearer->TakeoffHeroSpar(sparId);
        DeleteHeroSparFromBag(sparId);
        m_mapSpar.erase(sparId);
    }
}

std::vector<int64_t> HeroSparDataManager::GetSparList() const {
    if (m_bBagSorted) return m_vecBag;
    m_vecBag.clear();
    for (auto& [sparId, spar] : m_mapSpar)
        if (spar.m_llHeroId == 0) m_vecBag.push_back(sparId);
    std::stable_sort(m_vecBag.begin(), m_vecBag.end(),
                     [this](int64_t a, int64_t b) { return isBetter(m_mapSpar.at(a), m_mapSpar.at(b)); });
    m_bBagSorted = true;
    return m_vecBag;
}

std::vector<int64_t> HeroSparDataManager::GetSparList_CanCompound() const {
    std::vector<int64_t> ids;
    for (int64_t sparId : GetSparList()) {
        const HeroSparData* model = m_mapSpar.at(sparId).getHeroSparModel();
        if (model && model->m_nQuality <= 5 && model->m_nKind != kUseless) ids.push_back(sparId);
    }
    return ids;
}

void HeroSparDataManager::ClearUnsortBagData() {
    m_bBagSorted = false;
}

void HeroSparDataManager::InsertHeroSparToBag(int64_t sparId) {
    if (!m_bBagSorted || !GetSparByUId(sparId)) return;
    bool isPlace = m_nWearSlot >= 0 && m_nWearSlot < int(m_vecBag.size());
    m_vecBag.insert(isPlace ? m_vecBag.begin() + m_nWearSlot : m_vecBag.end(), sparId);
}

void HeroSparDataManager::DeleteHeroSparFromBag(int64_t sparId) {
    m_vecBag.erase(std::remove(m_vecBag.begin(), m_vecBag.end(), sparId), m_vecBag.end());
}

// Red dots. Slots count from 0, positions from 1. The same questions are asked for heroes of the league, who
// choose from spars of their own.

namespace {

struct Wearer {
    const HeroData* hero;
    std::vector<const HeroSparInstanceData*> offered;  // spars that nobody wears
    std::function<const HeroSparInstanceData*(int64_t)> find;

    const HeroSparInstanceData* worn(int slot) const { return find(hero->GetHeroSparIdByPos(slot + 1)); }

    bool canFill(int slot) const {
        const auto* lock = TDataManager<HeroSparLockData>::m_pMySelf->GetDataByID(slot + 1);
        if (!lock || hero->GetIntProperty(HeroProperty::Level) < lock->m_nHeroLevel) return false;
        if (hero->GetHeroSparIdByPos(slot + 1) != -1) return false;
        std::set<int> wornTypes;
        for (int i = 0; i < kSlots; i++)
            if (const auto* spar = worn(i))
                if (const auto* model = spar->getHeroSparModel()) wornTypes.insert(model->m_nType);
        return std::any_of(offered.begin(), offered.end(), [&](const HeroSparInstanceData* spar) {
            const HeroSparData* model = spar->getHeroSparModel();
            return model && model->m_nKind != kUseless && !wornTypes.count(model->m_nType);
        });
    }
    bool hasBetterQuality(int slot) const {
        return hasBetter(slot, [](const auto&, const auto& model, const auto&, const auto& wornModel) {
            return model.m_nQuality > wornModel.m_nQuality;
        });
    }
    bool hasStronger(int slot) const {
        return hasBetter(slot, [](const auto& spar, const auto& model, const auto& worn,
                                  const auto& wornModel) {
            return model.m_nQuality >= wornModel.m_nQuality &&
                   spar.GetProperty(HeroProperty::Fighting) > int(worn.GetProperty(HeroProperty::Fighting));
        });
    }

private:
    template <class IsBetter>
    bool hasBetter(int slot, IsBetter isBetter) const {
        const HeroSparInstanceData* present = worn(slot);
        const HeroSparData* presentModel = present ? present->getHeroSparModel() : nullptr;
        if (!presentModel) return false;
        return std::any_of(offered.begin(), offered.end(), [&](const HeroSparInstanceData* spar) {
            const HeroSparData* model = spar->getHeroSparModel();
            return model && model->m_nType == presentModel->m_nType &&
                   isBetter(*spar, *model, *present, *presentModel);
        });
    }
};

template <class Check>
bool anySlot(Check check) {
    for (int slot = 0; slot < kSlots; slot++)
        if (check(slot)) return true;
    return false;
}

}  // namespace

template <class Check>
bool HeroSparDataManager::Ask(Question question, int64_t heroId, int slot, Check check) const {
    return m_answers.ask(
        [&] {
            const HeroData* hero = HeroDataManager::m_pMySelf->GetDataByUId(heroId);
            if (!hero || !UtilityHelpFunction::isFunctionOpen(FunctionId::Spars)) return false;
            Wearer wearer{hero, {}, [this](int64_t sparId) { return GetSparByUId(sparId); }};
            for (int64_t sparId : GetSparList())
                wearer.offered.push_back(GetSparByUId(sparId));
            return check(wearer);
        },
        int(question), heroId, slot);
}

bool HeroSparDataManager::IsSparCanUpgrade(int64_t heroId, int slot) const {
    return Ask(Question::Upgrade, heroId, slot, [slot](const Wearer& wearer) {
        const HeroSparInstanceData* spar = wearer.worn(slot);
        if (!spar || spar->m_nLevel >= spar->m_nMaxLevel) return false;
        const auto* step =
            HeroSparLevelUpDataManager::m_pMySelf->GetDataByIdAndLv(spar->m_nTemplateId, spar->m_nLevel);
        return step && LocalPlayerDataManager::m_pMySelf->GetPlayerHeroSpar() >= step->m_nCost;
    });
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
    return IsCanEquipEmptyCell(heroId, slot) || IsHaveHigherQuaSpar(heroId, slot) ||
           IsHaveHigherFightingSpar(heroId, slot) || IsSparCanUpgrade(heroId, slot);
}

bool HeroSparDataManager::IsHaveCanUpgradeSpar(int64_t heroId) const {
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
    return anySlot([&](int slot) { return IsHaveTip(heroId, slot); });
}

bool HeroSparDataManager::IsHaveTip() const {
    if (m_Charge.m_bFree) return true;
    const std::set<int64_t>& heroes =
        *FormationManager::m_pMySelf->GetFormationWithoutSort(FormationType::Main);
    return std::any_of(heroes.begin(), heroes.end(), [this](int64_t heroId) { return IsHaveTip(heroId); });
}

bool HeroSparDataManager::IsHaveTip_NotOnFormation() const {
    std::vector<int64_t> heroes = FormationManager::m_pMySelf->GetNotOnFormationVec(FormationType::Main);
    return std::any_of(heroes.begin(), heroes.end(), [this](int64_t heroId) { return IsHaveTip(heroId); });
}

// The league

void LeagueHeroSparData::EquipSpar(int formationType, BindInfo_t bind) {
    if (!m_mapBind.emplace(formationType, bind).second) return;
    HeroData* hero = HeroLeagueDataManager::m_pMySelf->GetLeagueHeroData(bind.m_llHeroId, formationType);
    if (hero) hero->m_mapSpar.emplace(bind.m_nPosition, m_llSparId);
}

void LeagueHeroSparData::TakeoffSpar(int formationType) {
    auto bind = m_mapBind.find(formationType);
    if (bind == m_mapBind.end()) return;
    HeroData* hero =
        HeroLeagueDataManager::m_pMySelf->GetLeagueHeroData(bind->second.m_llHeroId, formationType);
    if (hero && hero->GetHeroSparIdByPos(bind->second.m_nPosition) == m_llSparId)
        hero->m_mapSpar.erase(bind->second.m_nPosition);
    m_mapBind.erase(bind);
}

LeagueHeroSparData* HeroSparDataManager::GetLeagueSpar(int64_t sparId) {
    auto spar = m_mapLeagueSpar.find(sparId);
    return spar == m_mapLeagueSpar.end() ? nullptr : &spar->second;
}

void HeroSparDataManager::InsertLeagueHeroSpars(const google::protobuf::RepeatedPtrField<PB_Spar>& spars) {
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
bool HeroSparDataManager::AskLeague(int64_t heroId, int formationType, Check check) const {
    const HeroData* hero = HeroLeagueDataManager::m_pMySelf->GetLeagueHeroData(heroId, formationType);
    if (!hero) return false;
    Wearer wearer{hero, {}, [this](int64_t sparId) -> const HeroSparInstanceData* {
                      auto spar = m_mapLeagueSpar.find(sparId);
                      return spar == m_mapLeagueSpar.end() ? nullptr : &spar->second;
                  }};
    for (int64_t sparId : GetLeagueSparList(formationType))
        wearer.offered.push_back(&m_mapLeagueSpar.at(sparId));
    return check(wearer);
}

bool HeroSparDataManager::IsCanEquipEmptyCell_League(int64_t heroId, int slot, int formationType) const {
    return AskLeague(heroId, formationType, [slot](const Wearer& wearer) { return wearer.canFill(slot); });
}
bool HeroSparDataManager::IsHaveHigherQuaSpar_League(int64_t heroId, int slot, int formationType) const {
    return AskLeague(heroId, formationType,
                     [slot](const Wearer& wearer) { return wearer.hasBetterQuality(slot); });
}
bool HeroSparDataManager::IsHaveHigherFightingSpar_League(int64_t heroId, int slot, int formationType) const {
    return AskLeague(heroId, formationType,
                     [slot](const Wearer& wearer) { return wearer.hasStronger(slot); });
}
bool HeroSparDataManager::IsHaveTip_League(int64_t heroId, int slot, int formationType) const {
    return AskLeague(heroId, formationType, [slot](const Wearer& wearer) {
        return wearer.canFill(slot) || wearer.hasBetterQuality(slot) || wearer.hasStronger(slot);
    });
}
bool HeroSparDataManager::IsHaveTip_League(int64_t heroId, int formationType) const {
    return anySlot([&](int slot) { return IsHaveTip_League(heroId, slot, formationType); });
}

bool HeroSparDataManager::IsHaveTip_League(int formationType) const {
    return m_answers.ask(
        [&] {
            const std::set<int64_t>* heroes =
                FormationManager::m_pMySelf->GetFormationWithoutSort(formationType);
            return heroes && std::any_of(heroes->begin(), heroes->end(), [&](int64_t heroId) {
                       return IsHaveTip_League(heroId, formationType);
                   });
        },
        int(Question::League), 0, formationType);
}

bool HeroSparDataManager::IsHaveTip_League() const {
    return IsHaveTip_League(FormationType::League1) || IsHaveTip_League(FormationType::League2) ||
           IsHaveTip_League(FormationType::League3);
}
