/*
 * Keeps the player's heroes by id, and beside them an index from template to ids that has to
 * change together with the bag. Inserting, deleting and the awakening of the lead keep the two in
 * step, and the look-ups by template rely on it. Equipment and spars are bound when a hero comes
 * and freed before he goes. What raising or converting has brought can wait here until a caller,
 * the timer or a window applies it. The lists of owned heroes are worked out anew at each call,
 * without those whose template is unknown.
 */
#include "state/HeroDataManager.h"

#include "messages/Heroes.pb.h"
#include "records/Player.pb.h"
#include "state/EquipItemManager.h"
#include "state/FormationManager.h"
#include "state/HeroSparDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/Countdown.h"
#include "systems/EventSystem.h"
#include "systems/HeldBack.h"
#include "systems/events/HeroEvents.h"
#include "tables/ItemTables.h"

// What a reply has brought and the player is to see a little later.
struct HeroDataManager::Messages {
    // Null when nothing waits; the countdown means something only while there is a reply.
    std::unique_ptr<SC21902> raise;
    Countdown raiseShow;
    std::unique_ptr<PB_RewardsResult> converted;
};

HeroDataManager::HeroDataManager() : m_messages(std::make_unique<Messages>()) {}
// Stands here and not in the header because the unique_ptr needs the complete Messages to delete
// it.
HeroDataManager::~HeroDataManager() = default;

void HeroDataManager::LoadPlayer(const PB_Player& player) {
    // Spars must be with their manager by now: EquipHeroSpar does nothing for one that it can't
    // find. The suites are told last, after InsertHero has reported each hero of the login to
    // them.
    InsertHeros(player.herobag());
    suites().SetLoginHeroesKnown();
}

const HeroItemData* HeroDataManager::GetDataById(int templateId) const {
    const auto* heroes = TDataManager<HeroItemData>::m_pMySelf;
    return heroes ? heroes->GetDataByID(templateId) : nullptr;
}

const HeroItemData* HeroDataManager::GetDataBySoulId(int itemId) const {
    const auto& heroes = *TDataManager<HeroItemData>::m_pMySelf;
    // Walks through the whole table and takes the first match, so it costs more than a look-up by
    // id.
    for (unsigned i = 0; i < heroes.GetDataNumber(); i++)
        if (heroes.GetDataByPos(i)->m_nSoulId == itemId) return heroes.GetDataByPos(i);
    return nullptr;
}

// The bag

HeroData* HeroDataManager::GetDataByUId(int64_t heroId) {
    auto hero = m_mapHero.find(heroId);
    return hero == m_mapHero.end() ? nullptr : &hero->second;
}

const HeroData* HeroDataManager::GetDataByUId(int64_t heroId) const {
    auto hero = m_mapHero.find(heroId);
    return hero == m_mapHero.end() ? nullptr : &hero->second;
}

HeroData* HeroDataManager::GetDataByIdFromBag(int templateId) {
    auto hero = m_mapByTemplate.find(templateId);
    return hero == m_mapByTemplate.end() ? nullptr : GetDataByUId(hero->second);
}

bool HeroDataManager::IsHaveHeroByTemplateId(int templateId) const {
    return m_mapByTemplate.count(templateId) > 0;
}

int64_t HeroDataManager::GetMainHeroID() const {
    return localPlayer().GetMainHeroID();
}

HeroData* HeroDataManager::GetMainHero() {
    // Null as long as the lead isn't in the bag.
    return GetDataByUId(GetMainHeroID());
}

void HeroDataManager::InsertHero(const PB_Hero& message) {
    // A hero is built only if his id is new. One who is there already stays as he is, and the
    // message is ignored, so changes have to come through UpdateHeroProp.
    auto [place, isNew] = m_mapHero.try_emplace(message.heroid(), message);
    if (!isNew) return;
    HeroData& hero = place->second;
    suites().InsertNewHero(hero.GetTemplateId());
    // The template is asked of the hero and not of the message, since the constructor may have
    // changed it for an awakened lead. The index would otherwise hold him under a template that
    // ForgetTemplate doesn't look under later.
    m_mapByTemplate.emplace(hero.GetTemplateId(), hero.GetId());
    for (int64_t equipId : message.equipments())
        equipment().bindEquipId(hero.GetId(), equipId);
    for (const PB_HeroSpar& spar : message.spars())
        hero.EquipHeroSpar(spar.herosparposition(), spar.sparid());
    // The constructor fills in the skill levels silently, so their events are sent here, once he
    // is in the bag with his things bound.
    for (const PB_HeroSkill& skill : message.skills())
        EventSystem::m_pMySelf->PushEvent(EventId::kHeroSkillChanged,
                                          _to_event_param_(skill.skilltemplateid()));
}

void HeroDataManager::InsertHeros(const google::protobuf::RepeatedPtrField<PB_Hero>& heroes) {
    for (const PB_Hero& hero : heroes)
        InsertHero(hero);
}

void HeroDataManager::DeleteHero(int64_t heroId) {
    HeroData* hero = GetDataByUId(heroId);
    if (!hero) return;
    // What he still wears is free again.
    for (auto& [slotType, equipId] : std::map<int, int64_t>(hero->GetEquips()))
        equipment().releaseEquipId(equipId);
    // Goes over a copy, because TakeoffHeroSpar erases from the hero's own map, and the loop would
    // be left with an invalid iterator.
    for (auto& [position, sparId] : std::map<int, int64_t>(hero->GetSpars()))
        hero->TakeoffHeroSpar(sparId);
    // Must come before the hero is erased: the pointer is dead afterwards, and his template
    // couldn't be read any more.
    ForgetTemplate(hero->GetTemplateId(), heroId);
    m_mapHero.erase(heroId);
}

void HeroDataManager::DeleteHeros(const std::vector<int64_t>& heroIds) {
    for (int64_t heroId : heroIds)
        DeleteHero(heroId);
}

void HeroDataManager::ForgetTemplate(int templateId, int64_t heroId) {
    // Several heroes may share a template, so only the entry with this id goes. With 7 leading to
    // heroes 100 and 101, forgetting 101 leaves 7 to 100; erasing by the key would lose both.
    auto [entry, end] = m_mapByTemplate.equal_range(templateId);
    while (entry != end && entry->second != heroId)
        ++entry;
    if (entry != end) m_mapByTemplate.erase(entry);
}

void HeroDataManager::UpdateHeroProp(int64_t heroId, const PB_HeroProperty& property) {
    HeroData* hero = GetDataByUId(heroId);
    if (!hero) return;
    // Remembered before the change, since the old template is the key under which the index still
    // has him.
    const int oldTemplateId = hero->GetTemplateId();
    hero->SetProperty(property.type(), property.value());
    if (hero->GetTemplateId() == oldTemplateId) return;
    ForgetTemplate(oldTemplateId, heroId);  // an awakened lead has another one
    m_mapByTemplate.emplace(hero->GetTemplateId(), heroId);
}

void HeroDataManager::UpdateHeroProp(const PB_HeroPropertyNotify& change) {
    HeroData* hero = GetDataByUId(change.heroid());
    if (!hero) return;
    PlayerChanges::Handling handling;  // windows apply such changes too, at the end of a show
    for (const PB_HeroProperty& property : change.herochangedproperties())
        UpdateHeroProp(change.heroid(), property);
    // Comes after all the properties, as the level may be among them in any place. The whole
    // notification then makes one event, however many properties it brings.
    hero->UpdateMaxExp();
    EventSystem::m_pMySelf->PushEvent(EventId::kHeroChanged);
}

void HeroDataManager::UpdateHeroProps(
    const google::protobuf::RepeatedPtrField<PB_HeroPropertyNotify>& changes) {
    for (const PB_HeroPropertyNotify& change : changes)
        UpdateHeroProp(change);
}

void HeroDataManager::HoldBackRaise(const SC21902& reply) {
    // A reply that still waits is applied first; storing the new one over it would lose its
    // values.
    ApplyHeldBackRaise();
    m_messages->raise = std::make_unique<SC21902>(reply);
    m_messages->raiseShow = Countdown(1500);
}

void HeroDataManager::ApplyHeldBackRaise() {
    // Taken out before it is applied, so each reply counts once: a second call, from the timer or
    // a caller, finds nothing and returns.
    std::unique_ptr<SC21902> reply = std::move(m_messages->raise);
    if (!reply) return;
    PlayerChanges::Handling handling;
    localPlayer().UpdatePlayerProperty(reply->roleproperties());
    for (const PB_HeroProperty& property : reply->heroproperties())
        UpdateHeroProp(reply->heroid(), property);
    UpdateHeroProps(reply->heropropertynotify());
}

void HeroDataManager::Tick() {
    // The time-out that applies a raise which nobody has asked for.
    if (m_messages->raise && !m_messages->raiseShow.isRunning()) ApplyHeldBackRaise();
}

void HeroDataManager::SetConvertResult(const PB_RewardsResult& result) {
    ApplyConvertResult();  // of one whose show was cut short
    m_messages->converted = std::make_unique<PB_RewardsResult>(result);
    // The callback captures nothing and fetches the manager when it runs. If the result has been
    // applied in the meantime, it does nothing.
    holdBack("HeroFragmentDecomposeWindow", [] { heroes().ApplyConvertResult(); });
}

void HeroDataManager::ApplyConvertResult() {
    // As with a raise, moving the result out first keeps its rewards from being added twice.
    std::unique_ptr<PB_RewardsResult> result = std::move(m_messages->converted);
    if (result) localPlayer().LoadRewardsResultData(*result);
}

void HeroDataManager::SaveCurrentHeroBagCache() {
    // Built from nothing each time, so templates of heroes who have left are dropped. Several
    // heroes of one template make a single entry.
    m_setBagCache.clear();
    for (auto& [templateId, heroId] : m_mapByTemplate)
        m_setBagCache.insert(templateId);
}

// Lists

bool HeroSortCompare(const HeroData& left, const HeroData& right) {
    const HeroItemData* leftModel = left.getHeroModel();
    const HeroItemData* rightModel = right.getHeroModel();
    // Unknown templates go to the end, and two of them count as equal. Sorting needs this: an
    // answer of true both ways round would break it.
    if (!leftModel || !rightModel) return leftModel && !rightModel;
    // Aptitude outweighs power: 13 with a power of 900 stands before 12 with 5000. Power decides
    // between equal aptitudes, and the sort string, the greater first, between equal powers.
    if (leftModel->m_nAptitude != rightModel->m_nAptitude)
        return leftModel->m_nAptitude > rightModel->m_nAptitude;
    int leftPower = left.GetIntProperty(HeroProperty::Fighting);
    int rightPower = right.GetIntProperty(HeroProperty::Fighting);
    if (leftPower != rightPower) return leftPower > rightPower;
    return leftModel->m_strSort > rightModel->m_strSort;
}

bool HeroSortCompare_t(const HeroItemData& left, const HeroItemData& right) {
    // The same order without power, which a template doesn't have.
    if (left.m_nAptitude != right.m_nAptitude) return left.m_nAptitude > right.m_nAptitude;
    return left.m_strSort > right.m_strSort;
}

// Servers may be newer than the tables: who is of an unknown kind stays in the bag, and windows pass over
// him.
static std::vector<int64_t> knownHeroes(const std::map<int64_t, HeroData>& bag) {
    std::vector<int64_t> ids;
    for (auto& [heroId, hero] : bag)
        if (hero.getHeroModel()) ids.push_back(heroId);
    return ids;
}

std::vector<int64_t> HeroDataManager::GetFightingSortHero() const {
    std::vector<int64_t> ids = knownHeroes(m_mapHero);
    auto power = [this](int64_t heroId) {
        const HeroData& hero = m_mapHero.at(heroId);
        // Other heroes reach 1e9 at most, where GetIntProperty cuts off, so nobody can draw level
        // with the lead. Those of equal power stay in the order of their ids, as the map gave
        // them.
        return hero.IsMainHero() ? INT64_MAX : int64_t(hero.GetIntProperty(HeroProperty::Fighting));
    };
    std::stable_sort(ids.begin(), ids.end(), [&](int64_t a, int64_t b) { return power(a) > power(b); });
    return ids;
}

std::vector<int64_t> HeroDataManager::GetBagHeroByProfession(int profession) const {
    std::vector<int64_t> ids;
    // Filtering keeps the order by power. The lead is in the list only if his own profession fits.
    for (int64_t heroId : GetFightingSortHero()) {
        const HeroItemData* model = m_mapHero.at(heroId).getHeroModel();
        if (model && model->m_nProfession == profession) ids.push_back(heroId);
    }
    return ids;
}

std::vector<int64_t> HeroDataManager::GetHerobagDefaultList(int) const {
    std::vector<int64_t> ids = knownHeroes(m_mapHero);
    auto group = [this](int64_t heroId) {
        // Lower groups stand first: the lead, then the main formation, then the rest.
        // HeroSortCompare decides only within a group, so a strong hero outside the formation
        // still comes after a weak one inside it.
        return heroId == GetMainHeroID() ? 0 : isOnFormation(FormationType::Main, heroId) ? 1 : 2;
    };
    std::stable_sort(ids.begin(), ids.end(), [&](int64_t a, int64_t b) {
        if (group(a) != group(b)) return group(a) < group(b);
        return HeroSortCompare(m_mapHero.at(a), m_mapHero.at(b));
    });
    return ids;
}

std::vector<int64_t> HeroDataManager::GetHerobagDefaultList_HigherThanBlue() const {
    const int kBlue = 3;
    std::vector<int64_t> ids;
    for (int64_t heroId : GetHerobagDefaultList()) {
        const HeroItemData* model = m_mapHero.at(heroId).getHeroModel();
        // Qualities from 4 on pass, and the lead whatever his quality is.
        if (heroId == GetMainHeroID() || (model && model->m_nQuality > kBlue)) ids.push_back(heroId);
    }
    return ids;
}

bool HeroDataManager::isOnFormation(int formationType, int64_t heroId) const {
    return formations().IsOnFormation(heroId, formationType);
}

bool HeroDataManager::AnyHero(int formationType, bool isInside,
                              const std::function<bool(int64_t heroId)>& check) const {
    return std::any_of(m_mapHero.begin(), m_mapHero.end(), [&](const auto& entry) {
        // The check is called only for heroes on the side that was asked for, and no more after
        // the first success. Heroes of an unknown template are not left out here, so it has to
        // cope with them.
        return isOnFormation(formationType, entry.first) == isInside && check(entry.first);
    });
}

std::vector<const HeroItemData*> HeroDataManager::GetMissingHeroes(bool canCall) const {
    // Collected from the bag itself, under the templates that the heroes have now.
    std::set<int> owned;
    for (auto& [heroId, hero] : m_mapHero)
        owned.insert(hero.GetTemplateId());
    std::vector<const HeroItemData*> missing;
    const auto& heroes = *TDataManager<HeroItemData>::m_pMySelf;
    for (unsigned i = 0; i < heroes.GetDataNumber(); i++) {
        const HeroItemData* hero = heroes.GetDataByPos(i);
        if (!hero->m_bCallable || owned.count(hero->m_nId)) continue;
        bool hasFragments = items().GetItemAmount(hero->m_nSoulId) >= hero->m_nSoulCount;
        // Splits the missing heroes in two, each being in exactly one list. If 30 fragments are
        // needed, 30 put him among those who can be called, and 29 among the others.
        if (hasFragments == canCall) missing.push_back(hero);
    }
    std::stable_sort(missing.begin(), missing.end(), [](const HeroItemData* left, const HeroItemData* right) {
        return HeroSortCompare_t(*left, *right);
    });
    return missing;
}

static std::vector<const HeroItemData*> ofProfession(std::vector<const HeroItemData*> heroes,
                                                     int profession) {
    // Removing this way keeps the order in which GetMissingHeroes has sorted them.
    heroes.erase(std::remove_if(heroes.begin(), heroes.end(),
                                [=](const HeroItemData* hero) { return hero->m_nProfession != profession; }),
                 heroes.end());
    return heroes;
}

std::vector<const HeroItemData*> HeroDataManager::GetCanCallHero() const {
    return GetMissingHeroes(true);
}

std::vector<const HeroItemData*> HeroDataManager::GetNotCallHero() const {
    return GetMissingHeroes(false);
}

std::vector<const HeroItemData*> HeroDataManager::GetCanCallHeroByProfession(int profession) const {
    return ofProfession(GetCanCallHero(), profession);
}

std::vector<const HeroItemData*> HeroDataManager::GetNotCallHeroByProfession(int profession) const {
    return ofProfession(GetNotCallHero(), profession);
}

// For the tables

int HeroDataManager::GetStar(int templateId) const {
    auto hero = m_mapByTemplate.find(templateId);
    // 0 means that he isn't owned. Here at() would throw for an id that the bag doesn't have, so
    // the index must never outlive a hero.
    return hero == m_mapByTemplate.end() ? 0
                                         : m_mapHero.at(hero->second).GetIntProperty(HeroProperty::StarLevel);
}

bool HeroDataManager::IsHaveEquipment(int templateId, int equipId) const {
    auto hero = m_mapByTemplate.find(templateId);
    return hero != m_mapByTemplate.end() && m_mapHero.at(hero->second).IsHaveEquipment(equipId);
}

bool HeroDataManager::IsOnMainFormation(int templateId) const {
    // Looks at all heroes of the template, as it may be the second one who stands in the
    // formation.
    auto [hero, end] = m_mapByTemplate.equal_range(templateId);
    return std::any_of(
        hero, end, [this](const auto& entry) { return isOnFormation(FormationType::Main, entry.second); });
}

std::vector<int> HeroDataManager::GetHeroIds() const {
    std::vector<int> ids;
    // One entry for each hero, so a template appears twice if two heroes share it. The order is
    // that of the default list, the lead first.
    for (int64_t heroId : GetHerobagDefaultList())
        ids.push_back(m_mapHero.at(heroId).GetTemplateId());
    return ids;
}
