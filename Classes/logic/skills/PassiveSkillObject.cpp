/*
 * Keeps the buffers of a fighter's passive skills where they belong. A skill gives its owner his
 * buffer when it is made; with each tick it compares the living fighters of one side with its list
 * of attached buffers, adds what is missing and takes back what is no longer deserved. The buffers
 * are handed a pointer to their skill, so Destroy() has to cut these links before the skill is
 * freed; the manager, which owns the skills, sees to that.
 */
#include "logic/skills/PassiveSkillObject.h"

#include <algorithm>

#include "logic/fighters/BufferObject.h"
#include "logic/frame/ObjectManager.h"
#include "logic/skills/BaseSkillObject.h"
#include "tables/PassiveSkillTables.h"
#include "ui/AnimationEx.h"

namespace {

enum eRangeType {
    eRangeType_Self = 1,
    eRangeType_Friends = 2,  // gets them once; they keep it
    eRangeType_Everybody = 3,
    eRangeType_Enemies = 4,
};
constexpr float kWholeBattle = 2147483648.0f;  // seconds

}  // namespace

PassiveSkillObject::PassiveSkillObject(FighterObject& owner, int id, int level)
    : m_owner(owner), m_pData(TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(id)), m_nLevel(level) {
    if (!m_pData) return;
    // The level adds to the range of the row: 200 with a growth of 50 reaches 250.
    m_nRange = m_pData->m_nRange +
               PassiveSkillLevelUpDataManager::m_pMySelf->getLevelUpFinalData(id, level).m_nRange;
    giveOwn();
    showBodies();  // the others get theirs with the first tick: by then his side is known
}

void PassiveSkillObject::giveOwn() {
    // Cleared before the attempt: if no buffer comes of it, the next tick doesn't try again.
    m_bOwesOwn = false;
    const bool isForSelf =
        m_pData->m_nRangeType == eRangeType_Self || m_pData->m_nRangeType == eRangeType_Everybody;
    if (isForSelf && m_pData->m_nSelfBuffer > 0)
        m_pSelfBuffer = addBuffer(m_owner, m_pData->m_nSelfBuffer, 0);
}

void PassiveSkillObject::showBodies() {
    const auto& ids = m_pData->m_vecBodyEffect;
    for (size_t i = 0; i < ids.size(); ++i) {
        engine::Action* play = nullptr;
        engine::Node* body = ids[i] > 0 ? CreateEffectBody(ids[i], false, &play) : nullptr;
        if (!body) continue;
        body->setScale(body->getScale() * m_owner.getScale());
        // The lists for bone and mode may be shorter than that of the effects: a second effect
        // with only one bone listed gets "-1".
        m_owner.AddEffect(body, entryOr(m_pData->m_vecBodyEffectBone, int(i), "-1"),
                          entryOr(m_pData->m_vecBodyEffectMode, int(i), 1), m_pData->m_bBodyEffectFlag);
        playOnAndOn(body, play);
        m_effects.emplace_back(body);
    }
}

void PassiveSkillObject::Tick() {
    if (!m_pData) return;
    if (m_bOwesOwn) giveOwn();
    checkRange();
}

void PassiveSkillObject::checkRange() {
    const int type = m_pData->m_nRangeType;
    if (type != eRangeType_Friends && type != eRangeType_Everybody && type != eRangeType_Enemies) return;
    const bool forEnemies = type == eRangeType_Enemies;
    const int bufferId = forEnemies ? m_pData->m_nEnemyBuffer : m_pData->m_nFriendBuffer;
    const bool isOwn = m_owner.GetFighterCamp() == FighterObject::eFighterCamp_Own;
    std::vector<FighterObject*> fighters;
    // Picks the side as seen by the owner. Own owner, buffer for enemies: true != true is false,
    // so the enemy camp; enemy owner, buffer for enemies: false != true, so the own camp.
    objects().GetAliveObjectList(
        fighters, isOwn != forEnemies ? FighterObject::eFighterCamp_Own : FighterObject::eFighterCamp_Enemy);
    for (FighterObject* one : fighters) {
        // The owner is left out because giveOwn() serves him. Distance counts for enemies only;
        // friends get theirs wherever they stand.
        const bool deserves = one != &m_owner && !one->IsDead() && (!forEnemies || isInRange(*one));
        if (deserves && !isInAttachedList(*one))
            attach(*one, bufferId);
        else if (!deserves && type != eRangeType_Friends)
            removeAttached(one, true);
    }
}

bool PassiveSkillObject::isInRange(const FighterObject& fighter) const {
    // The edge belongs to the range: with 250, a distance of exactly 250 still counts.
    return m_owner.getPosition().distance(fighter.getPosition()) <= float(m_nRange);
}

bool PassiveSkillObject::isInAttachedList(const FighterObject& fighter) const {
    return std::any_of(m_listAttached.begin(), m_listAttached.end(),
                       [&fighter](const auto& buffer) { return buffer && buffer->getOwner() == &fighter; });
}

void PassiveSkillObject::attach(FighterObject& fighter, int bufferId) {
    if (bufferId <= 0) return;
    // Buffers that have ended by themselves leave empty entries; without this the list would grow
    // with every renewal.
    m_listAttached.remove_if([](const auto& gone) { return !gone; });
    if (BufferObject* buffer = addBuffer(fighter, bufferId, 1)) m_listAttached.emplace_back(buffer);
}

BufferObject* PassiveSkillObject::addBuffer(FighterObject& fighter, int bufferId, int type) {
    BufferObject* buffer = fighter.m_pBufferManager->addPassiveBuffer(bufferId, m_nLevel, this, type);
    if (!buffer) return nullptr;
    buffer->setSourceId(m_owner.GetObjectId());
    buffer->setDuration(kWholeBattle);
    buffer->acvity();
    return buffer;
}

// His buffers go with the next tick of their fighter, when this skill may be gone.
void PassiveSkillObject::takeBack(BufferObject* buffer) {
    buffer->forgetPassive();
    FighterObject* fighter = buffer->getOwner();
    if (fighter && fighter->m_pBufferManager) fighter->m_pBufferManager->removeBuffer(buffer);
}

void PassiveSkillObject::removeAttached(FighterObject* fighter, bool remove) {
    const auto place =
        std::find_if(m_listAttached.begin(), m_listAttached.end(),
                     [fighter](const auto& buffer) { return buffer && buffer->getOwner() == fighter; });
    if (place == m_listAttached.end()) return;
    // The list holds weak pointers only, so this reference keeps the buffer alive while its entry
    // is erased and it is taken back.
    const engine::Ref<BufferObject> buffer = place->get();
    m_listAttached.erase(place);
    if (remove) takeBack(buffer);
}

void PassiveSkillObject::Destroy() {
    for (const auto& effect : m_effects)
        effect->removeFromParent();
    m_effects.clear();
    // Works on a list of its own: should taking back a buffer lead to removeAttached(), that finds
    // the member empty and can't disturb this loop. A second call of Destroy() finds nothing left
    // to do.
    const auto attached = std::move(m_listAttached);
    m_listAttached.clear();
    for (const auto& buffer : attached)
        if (buffer) takeBack(buffer);
    if (m_pSelfBuffer) takeBack(m_pSelfBuffer);
    m_pSelfBuffer = nullptr;
}

PassiveSkillObjectManager::~PassiveSkillObjectManager() {
    cleanAll();
}

void PassiveSkillObjectManager::addPassiveSkillObject(int id, int level) {
    const PassiveSkillData* row = TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(id);
    if (!row || row->m_bNoObject) return;
    m_skills.push_back(std::make_unique<PassiveSkillObject>(m_owner, id, level));
}

void PassiveSkillObjectManager::Tick() {
    for (const auto& skill : m_skills)
        skill->Tick();
}

void PassiveSkillObjectManager::cleanAll() {
    // The skills are freed when this local list goes out of scope, after the loop has called
    // Destroy() for all of them. They have no destructor that would do it.
    const auto skills = std::move(m_skills);
    m_skills.clear();
    for (const auto& skill : skills)
        skill->Destroy();
}
