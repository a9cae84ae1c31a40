#pragma once

#include <map>
#include <string>
#include <vector>

#include "logic/fighters/FighterObject.h"
#include "tables/BuffTables.h"

class PassiveSkillObject;

// A state that a fighter is in for some time. Its manager makes it; whoever asked for it then sets the giver
// and the duration, and starts it with acvity().
class BufferObject : public IObject {
public:
    BufferObject();
    static BufferObject* create(int bufferId, int level) {  // null and a log line for an unknown id
        return engine::make<BufferObject>(bufferId, level);
    }
    bool init(int bufferId, int level);
    bool Init() override { return true; }

    void acvity();
    void Tick() override;
    void Destroy() override;

    int getId() const { return m_nId; }
    const BufferData& getBuffData() const { return *m_FinalData.m_pBufferData; }
    const BufferLevelUpFinalData& getBuffLevelUpFinalData() const { return m_FinalData; }
    void setDuration(float seconds) { m_fDuration = seconds; }
    float getLeftTime() const;
    void setSourceId(int64_t id);
    void setOwner(FighterObject* owner) { m_pOwner = owner; }
    FighterObject* getOwner() const { return m_pOwner; }  // null when he has left the battle
    // A passive skill keeps it: type 1 when it lies on others than the skill's owner.
    void setPassive(PassiveSkillObject* skill, int type);
    bool isPassive() const { return m_pPassiveObj != nullptr; }
    void forgetPassive() { m_pPassiveObj = nullptr; }
    int getHpShield(int damageType) const;  // what is left of it for such damage
    void setleftHpShieldValue(int value) { m_nLeftHpShieldValue = value; }
    float getHpShieldRecoverPercent() const { return m_fHpShieldRecoverPercent; }

    // Agreed with callers elsewhere
    int getLevel() const { return m_nLevel; }
    int64_t getSourceId() const { return m_nSourceId; }

private:
    void actEverySecond();
    bool isUsedUp() const;  // a shield of which nothing is left

    int m_nId = -1;
    int m_nLevel = 0;
    BufferLevelUpFinalData m_FinalData;
    PassiveSkillObject* m_pPassiveObj = nullptr;  // it takes its buffers back before it goes
    int m_nPassiveBufferType = 0;
    float m_fDuration = 0;
    float m_fLastTriggerTime = 0;
    float m_fElapsedTime = 0;
    int m_nLeftHpShieldValue = 0;
    float m_fHpShieldRecoverPercent = 0;
    int64_t m_nSourceId = -1;
    int m_nSourceCamp = 0;
    engine::Weak<FighterObject> m_pOwner;
    bool m_bActivity = false;
};

// The buffers of a fighter: what they allow him, what they add to his properties, how much of a blow they let
// through.
class BufferObjectManager {
public:
    explicit BufferObjectManager(FighterObject& fighter) : m_fighter(fighter) {}
    ~BufferObjectManager();

    void Tick();

    // Null when it misses him, he is immune, or there is no such buffer. hitType: SkillItemData::HitTest;
    // hitParam is the chance.
    BufferObject* addBuffer(int hitType, float hitParam, int bufferId, int level);
    BufferObject* addPassiveBuffer(int bufferId, int level, PassiveSkillObject* skill, int passiveType);
    void removeBuffer(BufferObject* buffer);
    void cleanAll();
    void cleanBuffByFriendType(int friendType);  // 1 blessings, 2 curses; those of passive skills stay
    void cleanInBuff() { cleanBuffByFriendType(1); }
    void cleanDebuff() { cleanBuffByFriendType(2); }

    bool isHasBufferTemplateId(int id) const;
    bool isHasBufferTemplateId(const std::vector<int>& ids) const;
    float getFixedAttr(int property) const;
    float getRatioAttr(int property) const;
    bool isImmunity(int bufferId) const;
    bool isHitRate(int type, float param, int buffLevel, int targetLevel) const;

    bool isCanUseSkill() const;
    bool isCanAttack() const;
    bool isCanAttacked() const;
    bool isCanInjured() const;
    bool isCanMove() const;
    bool isBeConfused() const;
    bool mustHit() const;
    bool mustCrit() const;
    bool mustArp() const;
    bool isDamageImmunity(int damageType) const;  // 1 physical, 2 magic
    int getPlayAction() const;                    // 1 dizzy, 2 frozen
    // What each of them wishes for: 0 to 255, or -1.
    const std::vector<int>& getBufferAlphaVec() const { return m_alphas; }
    const std::vector<engine::Color3B>& getBufferColorVec() const { return m_colors; }

    // A blow: what the shields would let through, then the blow itself, then what got through.
    int getCouldDamage(int damageType, int damage) const;
    void beHurt(FighterObject* attacker, int damageType, int damage);
    int getRealyDamage();
    void onAttact(int damageType, int damage);  // he has struck others: life steal

    // Bodies that several buffers may share.
    void addBufferEffect(int effectId, const std::string& bone, int mode, bool onAvatar);
    void removeBufferEffect(int effectId);

private:
    bool any(bool BufferData::*flag) const;
    bool every(bool BufferData::*flag) const;
    void add(BufferObject* buffer);
    void listLooks();
    BufferObject* getBufferObjectByType(int property) const;
    BufferObject* getLeastShieldBuffObj(int damageType) const;
    void onCleanBuffer();
    void onCounterattack(FighterObject* attacker, int damageType, int damage);
    void onShield(int damageType, int damage);
    void showHitEffect(int property, FighterObject& where) const;

    struct SharedEffect {
        int count = 0;
        engine::Ref<engine::Node> node;
    };
    FighterObject& m_fighter;
    std::vector<engine::Ref<BufferObject>> m_BufferList;
    std::vector<int> m_alphas;  // of each, as the colours: listed anew when one comes or goes
    std::vector<engine::Color3B> m_colors;
    std::map<int, SharedEffect> m_mapEffect;
    int m_nRealDamage = 0;
};
