/*
 * Keeps the buffers of one fighter and answers questions about him by going through that list.
 * Buffers enter through add and are merely marked invalid when they should go; Tick takes them
 * out, so they count in sums and flags until then. A blow goes through beHurt, which wakes the
 * holder, strikes back and wears down shields, and leaves the remainder in m_nRealDamage for
 * getRealyDamage to fetch. Effect bodies are shared by id and counted, so that equal buffers show
 * only one.
 */
#include <algorithm>

#include "engine/Log.h"
#include "logic/effects/EffectDrinkBlood.h"
#include "logic/fighters/BufferObject.h"
#include "logic/frame/WholeNumber.h"
#include "logic/hud/BattleNumbers.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"

namespace {

constexpr int kPhysical = SkillItemData::Physical;
constexpr int kMagic = SkillItemData::Magic;

template <class T>
bool contains(const std::vector<T>& list, T value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

// Sum of the values of a property: a buffer may name it several times.
float sumOf(const std::vector<int>& properties, const std::vector<float>& values, int property) {
    float sum = 0;
    // The shorter list sets the limit. Properties 3, 5, 3 with values 10, 20, 5 give 15 for
    // property 3.
    for (size_t i = 0; i < properties.size() && i < values.size(); ++i)
        if (properties[i] == property) sum += values[i];
    return sum;
}

}  // namespace

BufferObjectManager::~BufferObjectManager() {
    // A buffer may be referenced elsewhere for longer than the manager lives, so it must not keep
    // pointing to the fighter. Destroy is not called here, and nothing is undone on him.
    for (const auto& buffer : m_BufferList)
        buffer->setOwner(nullptr);
}

// Buffers hurt their holder, and being hurt may take buffers away.
void BufferObjectManager::Tick() {
    // The copy keeps the buffers alive and the loop valid when a beat leads to cleanAll, which
    // erases from the real list. Buffers added meanwhile get their first tick in the next call.
    const auto now = m_BufferList;
    for (const auto& buffer : now)
        if (buffer->GetIsValid()) buffer->Tick();
    // Each removal may change the list again through Destroy, so the search starts afresh every
    // time instead of keeping an iterator.
    for (;;) {
        const auto place = std::find_if(m_BufferList.begin(), m_BufferList.end(),
                                        [](const auto& buffer) { return !buffer->GetIsValid(); });
        if (place == m_BufferList.end()) return;
        // Erasing may drop the last reference, and the buffer is still needed for Destroy.
        const engine::Ref<BufferObject> buffer = *place;
        // Read before the erase, while the buffer's bonus still counts, so that FollowMaxHp can
        // compare the old maximum with the new one.
        const float maxHp = m_fighter.GetCommonProp(FighterObject::eProp_MaxHp);
        m_BufferList.erase(place);
        listLooks();
        m_fighter.FollowMaxHp(maxHp);
        // Comes last, so that whatever it sets off, such as a passive skill renewing its buffer,
        // finds a list and looks already without this one.
        buffer->Destroy();
    }
}

BufferObject* BufferObjectManager::addBuffer(int hitType, float hitParam, int bufferId, int level) {
    // The buffer's level is measured against the fighter's own. The draw comes before the immunity
    // test, so a miss is reported even for someone immune.
    if (!isHitRate(hitType, hitParam, level, m_fighter.m_Prop.m_nLevel)) {
        engine::log("buffer is miss");
        return nullptr;
    }
    if (isImmunity(bufferId)) {
        engine::log("buffer is immunity");
        return nullptr;
    }
    BufferObject* buffer = BufferObject::create(bufferId, level);
    // The list holds the reference; the caller gets a plain pointer and still has to start the
    // buffer.
    if (buffer) add(buffer);
    return buffer;
}

BufferObject* BufferObjectManager::addPassiveBuffer(int bufferId, int level, PassiveSkillObject* skill,
                                                    int passiveType) {
    // A passive skill's buffer is subject to neither the hit draw nor immunity.
    BufferObject* buffer = BufferObject::create(bufferId, level);
    if (!buffer) return nullptr;
    buffer->setPassive(skill, passiveType);
    add(buffer);
    return buffer;
}

void BufferObjectManager::add(BufferObject* buffer) {
    // Taken before the buffer joins the list, for the same reason as in Tick.
    const float maxHp = m_fighter.GetCommonProp(FighterObject::eProp_MaxHp);
    buffer->setOwner(&m_fighter);
    m_BufferList.emplace_back(buffer);
    listLooks();
    m_fighter.FollowMaxHp(maxHp);
}

void BufferObjectManager::removeBuffer(BufferObject* buffer) {
    // Only marks it, so this may be called while the list is being walked; the next Tick takes it
    // out.
    if (buffer) buffer->SetIsValid(false);
}

void BufferObjectManager::cleanAll() {
    for (const auto& buffer : m_BufferList)
        buffer->SetIsValid(false);
    // Empties the list at once. No buffer gets a beat, all being invalid by now, but Destroy runs
    // for each, and there a passive skill may be asked to renew its own.
    Tick();
}

void BufferObjectManager::cleanBuffByFriendType(int friendType) {
    for (const auto& buffer : m_BufferList)
        if (!buffer->isPassive() && buffer->getBuffData().m_nFriendType == friendType)
            buffer->SetIsValid(false);
}

bool BufferObjectManager::isHasBufferTemplateId(int id) const {
    // Buffers of passive skills are not counted, even when the id matches.
    return std::any_of(m_BufferList.begin(), m_BufferList.end(),
                       [id](const auto& buffer) { return !buffer->isPassive() && buffer->getId() == id; });
}

bool BufferObjectManager::isHasBufferTemplateId(const std::vector<int>& ids) const {
    return std::any_of(ids.begin(), ids.end(), [this](int id) { return isHasBufferTemplateId(id); });
}

float BufferObjectManager::getFixedAttr(int property) const {
    float sum = 0;
    for (const auto& buffer : m_BufferList)
        sum += sumOf(buffer->getBuffData().m_vecFixedAttr, buffer->getBuffLevelUpFinalData().m_vecFixedValue,
                     property);
    return sum;
}

// Ratios are added up, not multiplied: 0.25 and 0.5 give 0.75.
float BufferObjectManager::getRatioAttr(int property) const {
    float sum = 0;
    for (const auto& buffer : m_BufferList)
        sum += sumOf(buffer->getBuffData().m_vecRatioAttr, buffer->getBuffLevelUpFinalData().m_vecRatioValue,
                     property);
    return sum;
}

// The first buffer in the list with a positive total for the property, fixed or ratio; one that
// lowers it is passed over.
BufferObject* BufferObjectManager::getBufferObjectByType(int property) const {
    for (const auto& buffer : m_BufferList) {
        const BufferData& row = buffer->getBuffData();
        const BufferLevelUpFinalData& values = buffer->getBuffLevelUpFinalData();
        if (sumOf(row.m_vecFixedAttr, values.m_vecFixedValue, property) > 0 ||
            sumOf(row.m_vecRatioAttr, values.m_vecRatioValue, property) > 0)
            return buffer;
    }
    return nullptr;
}

// A buffer that is weaker than its target may miss: a tenth for every level that it lacks, at most half.
bool BufferObjectManager::isHitRate(int type, float param, int buffLevel, int targetLevel) const {
    // A whole number from 0 to 999, so a limit of 800 means a chance of 80 percent.
    const long draw = lrand48() % 1000;
    if (type == SkillItemData::ByLevel)
        return buffLevel >= targetLevel || draw < std::max(500, 1000 - (targetLevel - buffLevel) * 100);
    // A chance of 0.25 hits on draws below 250. The limit is at least 1, so even a chance of 0
    // hits once in a thousand. Any type other than these two misses.
    return type == SkillItemData::ByChance && draw < std::max(1.0f, param * 1000);
}

bool BufferObjectManager::isImmunity(int bufferId) const {
    const BufferData* row = TDataManager<BufferData>::m_pMySelf->GetDataByID(bufferId);
    // An unknown id is not called immune; addBuffer then fails at create, which logs the id.
    if (!row) return false;
    // One match is enough, either of the friend type or of the group.
    const auto refuses = [row](const std::vector<int>& friendTypes, const std::vector<int>& groups) {
        return contains(friendTypes, row->m_nFriendType) || contains(groups, row->m_nBuffGroup);
    };
    // Immunities from the fighter's own record count only for those who are not heroes; those
    // given by buffers count for everybody.
    if (m_fighter.GetObjectType() != IObject::eObjectType_Hero &&
        refuses(m_fighter.m_Prop.m_vecImmuneBuffKind, m_fighter.m_Prop.m_vecImmuneBuffGroup))
        return true;
    return std::any_of(m_BufferList.begin(), m_BufferList.end(), [&refuses](const auto& buffer) {
        return refuses(buffer->getBuffData().m_vecImmuneFriendType, buffer->getBuffData().m_vecImmuneGroup);
    });
}

bool BufferObjectManager::any(bool BufferData::*flag) const {
    // False for an empty list, so special states need a buffer that grants them.
    return std::any_of(m_BufferList.begin(), m_BufferList.end(),
                       [flag](const auto& buffer) { return buffer->getBuffData().*flag; });
}

bool BufferObjectManager::every(bool BufferData::*flag) const {
    // True for an empty list: a fighter without buffers may do everything, and a single buffer
    // with the flag off forbids it.
    return std::all_of(m_BufferList.begin(), m_BufferList.end(),
                       [flag](const auto& buffer) { return buffer->getBuffData().*flag; });
}

bool BufferObjectManager::isCanUseSkill() const {
    return every(&BufferData::m_bCanUseSkill);
}

bool BufferObjectManager::isCanAttack() const {
    return every(&BufferData::m_bCanAttack);
}

bool BufferObjectManager::isCanAttacked() const {
    return every(&BufferData::m_bCanAttacked);
}

bool BufferObjectManager::isCanInjured() const {
    return every(&BufferData::m_bCanInjured);
}

bool BufferObjectManager::isCanMove() const {
    return every(&BufferData::m_bCanMove);
}

bool BufferObjectManager::isBeConfused() const {
    return any(&BufferData::m_bConfused);
}

bool BufferObjectManager::mustHit() const {
    return any(&BufferData::m_bMustHit);
}

bool BufferObjectManager::mustCrit() const {
    return any(&BufferData::m_bMustCrit);
}

bool BufferObjectManager::mustArp() const {
    return any(&BufferData::m_bMustArp);
}

bool BufferObjectManager::isDamageImmunity(int damageType) const {
    // Damage that is neither physical nor magic gets past both immunities.
    return (damageType == kPhysical && any(&BufferData::m_bPhysicalImmunity)) ||
           (damageType == kMagic && any(&BufferData::m_bMagicImmunity));
}

int BufferObjectManager::getPlayAction() const {
    int action = 0;
    for (const auto& buffer : m_BufferList)
        action = std::max(action, buffer->getBuffData().m_nPlayAction);
    return action;
}

void BufferObjectManager::listLooks() {
    m_alphas.clear();
    m_colors.clear();
    for (const auto& buffer : m_BufferList) {
        const float alpha = buffer->getBuffData().m_fAlpha;
        // The table holds a share, so 0.5 becomes 127; -1 is passed on as "no wish". Both lists
        // get an entry per buffer, which keeps their indexes equal.
        m_alphas.push_back(alpha == -1 ? -1 : int(alpha * 255));
        m_colors.push_back(buffer->getBuffData().m_Color);
    }
}

int BufferObjectManager::getCouldDamage(int damageType, int damage) const {
    // Shields stop only physical and magic damage.
    if (damageType != kPhysical && damageType != kMagic) return std::max(0, damage);
    // Wide enough that many large shields cannot overflow. A blow of 100 against shields of 30 and
    // 50 leaves 20; the shields themselves are not worn here.
    int64_t left = damage;
    for (const auto& buffer : m_BufferList)
        left -= buffer->getHpShield(damageType);
    return int(std::max<int64_t>(0, left));
}

void BufferObjectManager::beHurt(FighterObject* attacker, int damageType, int damage) {
    // Goes first and even for a blow of 0. Waking clears the shields as well, so those no longer
    // take part in this blow.
    onCleanBuffer();
    if (damage <= 0) return;
    // Strikes back by the full blow, before the shields take their share.
    if (attacker) onCounterattack(attacker, damageType, damage);
    onShield(damageType, damage);
}

int BufferObjectManager::getRealyDamage() {
    // Reading resets it to 0, so the same blow cannot be counted twice.
    return std::exchange(m_nRealDamage, 0);
}

// Whoever is woken by a blow loses everything else that was on him, too.
void BufferObjectManager::onCleanBuffer() {
    if (any(&BufferData::m_bInjuredDel)) cleanAll();
}

void BufferObjectManager::onCounterattack(FighterObject* attacker, int damageType, int damage) {
    // Traps and the dead are not struck back.
    if (attacker->GetObjectType() == IObject::eObjectType_Trap || attacker->IsDead()) return;
    if (damageType != kPhysical && damageType != kMagic) return;
    const int property =
        damageType == kPhysical ? FighterObject::eProp_Rebound : FighterObject::eProp_MagicRebound;
    const float rate = m_fighter.GetCommonProp(property);
    if (rate <= 0) return;
    // A rate of 0.25 on a blow of 200 costs the attacker 50. A tiny share still costs him 1.
    attacker->AddBlood(-std::max(1, wholeNumber(double(rate) * damage)), m_fighter.GetObjectId());
    showHitEffect(property, *attacker);
}

void BufferObjectManager::onAttact(int damageType, int damage) {
    if (damageType != kPhysical && damageType != kMagic) return;
    const int property =
        damageType == kPhysical ? FighterObject::eProp_Bloodsucking : FighterObject::eProp_MagicBloodsucking;
    // Calculated in double because a float cannot hold every large whole number exactly.
    const double amount = double(m_fighter.GetCommonProp(property)) * damage;
    if (amount <= 0) return;
    EffectDrinkBlood::DrinkBlood(&m_fighter, wholeNumber(amount), -1);
    showHitEffect(property, m_fighter);
}

// The buffer that gave him the property shows that it works.
void BufferObjectManager::showHitEffect(int property, FighterObject& where) const {
    // Null when the property does not come from a buffer in the list, and then nothing is shown.
    const BufferObject* buffer = getBufferObjectByType(property);
    if (!buffer || buffer->getBuffData().m_nHitEffectId <= 0) return;
    engine::Action* play = nullptr;
    engine::Node* body = CreateEffectBody(buffer->getBuffData().m_nHitEffectId, false, &play, true);
    if (!body) return;
    // The size follows the holder of the buffer, even when the effect is shown on the attacker.
    body->setScale(body->getScale() * m_fighter.m_Prop.m_fEffectScale);
    where.AddEffect(body, buffer->getBuffData().m_szHitEffectBone, buffer->getBuffData().m_nHitEffectMode,
                    true);
    if (play) body->runAction(play);
}

BufferObject* BufferObjectManager::getLeastShieldBuffObj(int damageType) const {
    BufferObject* result = nullptr;
    for (const auto& buffer : m_BufferList)
        if (buffer->getHpShield(damageType) > 0 && (!result || buffer->getLeftTime() < result->getLeftTime()))
            result = buffer;
    return result;
}

void BufferObjectManager::onShield(int damageType, int damage) {
    int absorbed = 0;
    // A blow of 100 meets shields of 30 with 2 s left and 50 with 5 s left: they take 30 and then
    // 50, 80 is shown as absorbed and 20 remains. Each round either empties a shield or covers the
    // rest of the blow.
    while (damage > absorbed && (damageType == kPhysical || damageType == kMagic)) {
        BufferObject* buffer = getLeastShieldBuffObj(damageType);
        if (!buffer) break;
        const int shield = buffer->getHpShield(damageType);
        const int part = std::min(shield, damage - absorbed);
        buffer->setleftHpShieldValue(shield - part);
        absorbed += part;

        // The recovery shares of all buffers are added, not just that of the shield being worn:
        // 0.25 and 0.25 on a part of 30 heal by about 15.
        float recovered = 0;
        for (const auto& one : m_BufferList)
            recovered += one->getHpShieldRecoverPercent();
        const int healing = wholeNumber(double(recovered) * part);
        if (healing >= 1) m_fighter.AddBlood(healing, -1);
    }
    // Set even when nothing was absorbed, so other kinds of damage arrive here in full.
    m_nRealDamage = damage - absorbed;
    if (absorbed > 0) m_fighter.ShowNumber(createBattleNum(eBattleNum_Absorb, absorbed), 100);
}

void BufferObjectManager::addBufferEffect(int effectId, const std::string& bone, int mode, bool onAvatar) {
    SharedEffect& effect = m_mapEffect[effectId];
    // Only the first user creates the body, and its bone and mode stay in force for the later
    // ones.
    if (++effect.count > 1) return;
    engine::Action* play = nullptr;
    effect.node = CreateEffectBody(effectId, false, &play);
    // The count stays even without a body, so that each later removal still matches its addition.
    if (!effect.node) {
        engine::log("create effect id %d failed", effectId);
        return;
    }
    effect.node->setScale(effect.node->getScale() * m_fighter.m_Prop.m_fEffectScale);
    m_fighter.AddEffect(effect.node, bone, mode, onAvatar);
    playOnAndOn(effect.node, play);
}

void BufferObjectManager::removeBufferEffect(int effectId) {
    const auto entry = m_mapEffect.find(effectId);
    // With two buffers on one effect, the end of the first lowers the count to 1 and the body
    // stays; the end of the second removes it.
    if (entry == m_mapEffect.end() || --entry->second.count > 0) return;
    if (entry->second.node) entry->second.node->removeFromParent();
    m_mapEffect.erase(entry);
}
