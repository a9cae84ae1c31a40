/*
 * Keeps a battle's objects in two lists, fighters and traps in one, skills and buffers in the
 * other, and beside them a map that finds a fighter by his id. InsertObject fills them; Tick runs
 * the fighters, checks whether the player's side is fighting, then runs the skills, and on the way
 * takes out what has become invalid. GetPlayerFighterById checks the map's entry, and the queries
 * built on it pass over anybody who is invalid or whose id now belongs to another. The list of
 * targets is made on demand and given up whenever a fighter comes or goes.
 */
#include "logic/frame/ObjectManager.h"

#include <algorithm>

#include "engine/Log.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/WholeNumber.h"
#include "logic/scenes/BattleModes.h"
#include "state/FormationManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/LoggerSystem.h"
#include "systems/SkeletonCache.h"

namespace {

// Relies on the order of eObjectType: everything below Skill, traps included, goes to
// m_ObjectList; Skill and Buffer go to m_SkillBufferList.
bool isFighter(const IObject& object) {
    return object.GetObjectType() < IObject::eObjectType_Skill;
}

// The cast is unchecked: only for objects from m_ObjectList.
FighterObject* asFighter(IObject* object) {
    return static_cast<FighterObject*>(object);
}

// Dead, but what he has begun is still under way.
bool isAlive(const FighterObject& fighter) {
    return fighter.GetIsValid() && (!fighter.IsDead() || fighter.GetCurSkill());
}

}  // namespace

bool ObjectManager::Init() {
    m_ObjectList.clear();
    m_SkillBufferList.clear();
    m_FighterMap.clear();
    ForgetTargets();
    LoggerSystem::LogInfo("Init ObjectManager Success\n");
    return true;
}

void ObjectManager::Destroy() {
    for (const auto& object : m_ObjectList)
        object->Destroy();
    m_ObjectList.clear();
    m_SkillBufferList.clear();
    m_FighterMap.clear();
    ForgetTargets();
    LoggerSystem::LogInfo("Destroy ObjectManager Success\n");
}

void ObjectManager::Tick() {
    if (m_bPauseAll || !m_bActivity) return;
    // The companions count their places anew in each tick, so both counters must be back at 0
    // before the first fighter moves.
    m_nFollowSlotNear = m_nFollowSlotFar = 0;
    tickAll(m_ObjectList);
    DetectFightState();
    tickAll(m_SkillBufferList);
}

// An object may end the battle in its tick, which empties the list: it is then walked as it was.
void ObjectManager::tickAll(Objects& objects) {
    // The copy also holds references, so an object taken out meanwhile still exists when its turn
    // comes. Whoever is added to this list during the walk waits for the next tick; a skill cast
    // by a fighter goes to the other list, which is copied later, and so runs in the same one.
    const Objects now = objects;
    for (const auto& object : now) {
        if (object->GetIsValid()) {
            object->Tick();
            continue;
        }
        const auto place = std::find(objects.begin(), objects.end(), object);
        // DeleteObject or DeleteAllObject has already called Destroy for it; a second call is
        // avoided.
        if (place == objects.end()) continue;  // destroyed meanwhile
        objects.erase(place);
        forgetFighter(*object);
        object->Destroy();
    }
}

void ObjectManager::forgetFighter(const IObject& object) {
    ForgetTargets();
    const auto entry = m_FighterMap.find(object.GetObjectId());
    // The entry may belong to somebody else with the same id. If B has replaced A under id 7,
    // removing A must leave B's entry alone, hence the comparison of pointers.
    if (entry != m_FighterMap.end() && entry->second == &object) m_FighterMap.erase(entry);
}

void ObjectManager::InsertObject(IObject* object) {
    if (!isFighter(*object)) {
        m_SkillBufferList.emplace_back(object);
        return;
    }
    m_ObjectList.emplace_back(object);
    ForgetTargets();
    if (object->GetObjectType() == IObject::eObjectType_Trap) return;
    // A new id gets a null entry here, which is why it is tested before use. With an id that is
    // taken, the newcomer gets the entry; the older one stays in m_ObjectList and is still ticked.
    FighterObject*& entry = m_FighterMap[object->GetObjectId()];
    if (entry && entry->GetIsValid())
        engine::log("Two fighters have the number %lld: %d isn't found any more, %d is",
                    static_cast<long long>(object->GetObjectId()), entry->m_Prop.m_nTemplateId,
                    asFighter(object)->m_Prop.m_nTemplateId);
    entry = asFighter(object);
}

void ObjectManager::DeleteObject(IObject* object) {
    // Erasing may drop the last other reference; this one keeps the object until Destroy has
    // returned. An object that is in neither list is left as it is.
    const engine::Ref<IObject> kept = object;
    for (Objects* objects : {&m_ObjectList, &m_SkillBufferList}) {
        const auto place = std::find(objects->begin(), objects->end(), kept);
        if (place == objects->end()) continue;
        objects->erase(place);
        forgetFighter(*object);
        object->Destroy();
        return;
    }
}

void ObjectManager::DeleteAllObject() {
    // The lists are emptied before anybody is destroyed, so a Destroy that calls back into the
    // registry finds nobody there instead of changing a list that is being walked.
    const Objects skills = std::move(m_SkillBufferList);
    const Objects fighters = std::move(m_ObjectList);
    m_SkillBufferList.clear();
    m_ObjectList.clear();
    m_FighterMap.clear();
    ForgetTargets();
    for (const auto& skill : skills)
        skill->Destroy();
    for (const auto& fighter : fighters)
        fighter->Destroy();
    SkeletonCache::m_pMySelf->RemoveRedundantData();
}

void ObjectManager::ActiveAllFighter(bool active) {
    for (const auto& object : m_ObjectList)
        object->SetIsActive(active);
    // Notes what was asked for, even if SetIsActive ignored it for some.
    m_bObjectActiveState = active;
}

// Goes through the list, so traps are found too. If two valid objects share an id, this answers
// the older one and GetPlayerFighterById the newer.
IObject* ObjectManager::GetObjectById(int64_t id) const {
    for (const auto& object : m_ObjectList)
        if (object->GetObjectId() == id && object->GetIsValid()) return object;
    return nullptr;
}

FighterObject* ObjectManager::GetPlayerFighterById(int64_t id) const {
    const auto entry = m_FighterMap.find(id);
    // Somebody marked invalid stays in the map until the next tick removes him, so validity is
    // checked here.
    return entry != m_FighterMap.end() && entry->second->GetIsValid() ? entry->second : nullptr;
}

FighterObject* ObjectManager::GetAliveFighterById(int64_t id) const {
    FighterObject* fighter = GetPlayerFighterById(id);
    return fighter && isAlive(*fighter) ? fighter : nullptr;
}

FighterObject* ObjectManager::getMainHero() const {
    return GetPlayerFighterById(localPlayer().GetMainHeroID());
}

FighterObject* ObjectManager::getRightmostFriend(bool withLead) const {
    std::vector<FighterObject*> friends;
    GetAliveObjectList(friends, Camp::eFighterCamp_Own);
    FighterObject* result = nullptr;
    // Starting at 0 means that only somebody with a positive x is found. Of several at the same
    // place the first to come is kept: with 120, 300 and 300 it is the second fighter.
    float rightmost = 0;
    for (FighterObject* fighter : friends) {
        if (!withLead && fighter->GetObjectId() == localPlayer().GetMainHeroID()) continue;
        if (fighter->getPositionX() <= rightmost) continue;
        rightmost = fighter->getPositionX();
        result = fighter;
    }
    return result;
}

int ObjectManager::GetRightHeroPosX() const {
    const BaseScene* battle = currentBattle();
    if (!battle) return 0;
    int result = 0;
    // Goes by the battle's party, not by camp, and doesn't ask whether somebody is dead: a fallen
    // fighter counts while he is valid. Positions are cut to whole numbers, 250.7 to 250.
    for (int64_t id : battle->getParty())
        if (const FighterObject* fighter = GetPlayerFighterById(id))
            result = std::max(result, int(fighter->getPositionX()));
    return result;
}

void ObjectManager::GetObjectList(std::vector<IObject*>& list, IObject::eObjectType type) const {
    list.clear();
    for (const auto& object : m_ObjectList)
        if (object->GetObjectType() == type) list.push_back(object);
}

// In the order in which they came, which makes a battle's course independent of their ids.
template <class Test>
void ObjectManager::collect(std::vector<FighterObject*>& list, Test test) const {
    list.clear();
    list.reserve(m_FighterMap.size());
    for (const auto& object : m_ObjectList) {
        FighterObject* fighter = asFighter(object);
        // Only the fighter to whom the map's entry leads passes, which leaves out traps, invalid
        // ones and those whose id was taken over.
        if (GetPlayerFighterById(fighter->GetObjectId()) == fighter && test(*fighter))
            list.push_back(fighter);
    }
}

void ObjectManager::GetObjectList(std::vector<FighterObject*>& list, Camp camp) const {
    collect(list, [camp](const FighterObject& one) { return one.GetFighterCamp() == camp && !one.IsDead(); });
}

void ObjectManager::GetAliveObjectList(std::vector<FighterObject*>& list, IObject::eObjectType type) const {
    collect(list, [type](const FighterObject& one) { return one.GetObjectType() == type && isAlive(one); });
}

void ObjectManager::GetAliveObjectList(std::vector<FighterObject*>& list, Camp camp) const {
    collect(list, [camp](const FighterObject& one) { return one.GetFighterCamp() == camp && isAlive(one); });
}

// Stops at the first match and builds no list. Unlike the alive queries it doesn't count a dead
// fighter whose skill still goes on.
bool ObjectManager::IsAnybodyLeft(Camp camp, const FighterObject* but) const {
    return std::any_of(m_ObjectList.begin(), m_ObjectList.end(), [this, camp, but](const auto& object) {
        const FighterObject* one = asFighter(object);
        return one != but && one->GetFighterCamp() == camp && !one->IsDead() &&
               GetPlayerFighterById(one->GetObjectId()) == one;
    });
}

const std::vector<FighterObject*>& ObjectManager::GetTargets() const {
    // Reads the flag and sets it in one step; a known list is returned as it is. Registering and
    // removing fighters reset the flag here, but dying, hiding or going home doesn't show in this
    // class: whoever changes that has to call ForgetTargets, or the old list is answered again.
    if (std::exchange(m_bTargetsKnown, true)) return m_Targets;
    m_Targets.clear();
    for (const auto& object : m_ObjectList) {
        if (object->GetObjectType() == IObject::eObjectType_Trap) continue;
        FighterObject* fighter = asFighter(object);
        if (fighter->IsDead() || fighter->GetFighterState() == FighterObject::eFighterState_Hidden) continue;
        if (!fighter->IsBackHome()) m_Targets.push_back(fighter);
    }
    return m_Targets;
}

// Adds in the order of the formation and skips ids without a living fighter. It doesn't clear the
// list, so the caller does.
void ObjectManager::GetSelfAliveObj(std::vector<FighterObject*>& list, int formationType) const {
    for (int64_t id : formations().GetFormationList(formationType))
        if (FighterObject* fighter = GetAliveFighterById(id)) list.push_back(fighter);
}

void ObjectManager::GetCurrtSceneSelfAliveObj(std::vector<FighterObject*>& list) const {
    list.clear();
    const BaseScene* battle = currentBattle();
    if (battle && battle->mode().isStory) GetSelfAliveObj(list, FormationType::Main);
}

// `set` is the FighterObject switch to be turned. It reaches only those registered now;
// InsertObject doesn't pass the settings on to later ones.
void ObjectManager::setAuto(bool on, eAutoFighterMode mode, void (FighterObject::*set)(bool)) {
    for (const auto& [id, fighter] : m_FighterMap)
        if (mode != eAutoFighterMode_OwnCamp || fighter->GetFighterCamp() == Camp::eFighterCamp_Own)
            (fighter->*set)(on);
}

void ObjectManager::SetIsAuto_MoveAndFight(bool on, eAutoFighterMode mode) {
    SetIsAuto_Move(on, mode);
    SetIsAuto_CommonFight(on, mode);
    SetIsAuto_ReleaseSkill(on, mode);
    // Remembers the last joint order only: the three single switches don't change it.
    m_bAutoMoveAndFight = on;
}

void ObjectManager::SetIsAuto_Move(bool on, eAutoFighterMode mode) {
    setAuto(on, mode, &FighterObject::SetAutoState_Move);
    m_bAutoMove = on;
}

void ObjectManager::SetIsAuto_CommonFight(bool on, eAutoFighterMode mode) {
    setAuto(on, mode, &FighterObject::SetAutoState_CommonFight);
    m_bAutoCommonFight = on;
}

void ObjectManager::SetIsAuto_ReleaseSkill(bool on, eAutoFighterMode mode) {
    setAuto(on, mode, &FighterObject::SetAutoState_ReleaseSkill);
    m_bAutoReleaseSkill = on;
}

void ObjectManager::SetCanPlayerHpEnergyChanged(bool can) {
    for (const auto& [id, fighter] : m_FighterMap)
        fighter->SetHpEnergyChangeState(can);
}

void ObjectManager::NotifyPlayerWinorLose(int result) {
    for (const auto& [id, fighter] : m_FighterMap)
        if (!fighter->IsDead()) fighter->NotifyWinLose(result != 0 ? 6 : 5);
}

void ObjectManager::NotifyFighterDie(Camp camp) {
    // Walks a list of its own rather than m_FighterMap, whose iterators could break if a death
    // changed the registry.
    std::vector<FighterObject*> fighters;
    GetObjectList(fighters, camp);
    for (FighterObject* fighter : fighters)
        fighter->Die(nullptr, true, nullptr);
}

void ObjectManager::DetectFightState() {
    m_bInFightState = std::any_of(m_FighterMap.begin(), m_FighterMap.end(), [](const auto& entry) {
        return entry.second->GetFighterCamp() == Camp::eFighterCamp_Own && entry.second->IsInFightState();
    });
}

// Looks up without creating an entry; 0 for somebody who has none. Sums are kept by id apart from
// the fighters, so they outlast a removed one until ResetFighterDamageAfford.
int ObjectManager::GetFighterDamage(int64_t id) const {
    const auto entry = m_DamageAffordMap.find(id);
    return entry == m_DamageAffordMap.end() ? 0 : wholeNumber(double(entry->second.dealt));
}

int ObjectManager::GetFighterAfford(int64_t id) const {
    const auto entry = m_DamageAffordMap.find(id);
    return entry == m_DamageAffordMap.end() ? 0 : wholeNumber(double(entry->second.taken));
}
