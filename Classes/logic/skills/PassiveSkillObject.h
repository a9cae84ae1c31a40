#pragma once

#include <list>
#include <memory>
#include <vector>

#include "engine/Node.h"

class BufferObject;
class FighterObject;
struct PassiveSkillData;

// A skill that is never cast: as long as its owner lives it keeps buffers on himself, on his friends or on
// the enemies within its range.
class PassiveSkillObject {
public:
    PassiveSkillObject(FighterObject& owner, int id, int level);
    void Tick();
    void Destroy();  // takes its buffers back

    // The fighter's buffer of this skill is forgotten, and taken off him as well if `remove`.
    void removeAttached(FighterObject* fighter, bool remove);
    // The owner has lost his own one; with the next tick he has it again.
    void renewOwn() { m_bOwesOwn = true; }

private:
    void giveOwn();
    void checkRange();
    bool isInRange(const FighterObject& fighter) const;
    bool isInAttachedList(const FighterObject& fighter) const;
    void attach(FighterObject& fighter, int bufferId);
    BufferObject* addBuffer(FighterObject& fighter, int bufferId, int type);  // as BufferObject::setPassive
    static void takeBack(BufferObject* buffer);
    void showBodies();

    FighterObject& m_owner;
    const PassiveSkillData* m_pData = nullptr;
    int m_nLevel = 1;
    int m_nRange = 0;
    engine::Weak<BufferObject> m_pSelfBuffer;
    bool m_bOwesOwn = false;
    std::list<engine::Weak<BufferObject>> m_listAttached;
    std::vector<engine::Ref<engine::Node>> m_effects;
};

// The passive skills of a fighter.
class PassiveSkillObjectManager {
public:
    explicit PassiveSkillObjectManager(FighterObject& owner) : m_owner(owner) {}
    ~PassiveSkillObjectManager();

    void addPassiveSkillObject(int id, int level);  // ids that are no passive skill are ignored
    void Tick();
    void cleanAll();

private:
    FighterObject& m_owner;
    std::list<std::unique_ptr<PassiveSkillObject>> m_skills;
};
