#pragma once

#include <cstdint>
#include <string>

#include "engine/Node.h"
#include "engine/Skeleton.h"

// Everything that takes part in a battle: fighters, the skills they cast, the buffers they are under. Whoever
// makes one registers it with ObjectManager, which ticks it from then on. Nobody deletes an object: it is
// marked invalid, and the next tick of the registry destroys it.
class IObject : public engine::Node {
public:
    enum eObjectType {
        eObjectType_None = 0,
        eObjectType_Hero = 1,
        eObjectType_Monster = 2,
        eObjectType_Building = 3,  // also people to be protected
        eObjectType_Trap = 4,      // also the sweeper
        eObjectType_Skill = 5,
        eObjectType_Buffer = 6,
    };

    int64_t GetObjectId() const { return m_nObjectId; }
    void SetObjectType(int type) { m_eObjectType = eObjectType(type); }
    eObjectType GetObjectType() const { return m_eObjectType; }
    void SetIsValid(bool valid) { m_bIsValid = valid; }
    bool GetIsValid() const { return m_bIsValid; }
    bool GetIsActive() const { return m_bIsActive; }
    void SetIsVisible(bool visible);

    // The part that carries the picture, and the figure that is shown now: a changed one hides his own.
    engine::Node* GetAvatarNode() const { return m_pAvatarNode; }
    engine::Skeleton* GetAvatar() const { return m_pAvatar; }
    engine::Vec2 GetAvatarPos() const;

    // Whether it fights. Ignored while a scripted stage holds everybody but the one it points at.
    virtual void SetIsActive(bool active);
    virtual bool Init() = 0;
    virtual void Tick() {}
    // The last call: ends actions and schedules. The node leaves the scene here or before.
    virtual void Destroy();
    virtual void PushCommand(int command, void* payload) {}

    // Agreed with callers elsewhere
    void SetObjectId(int64_t id) { m_nObjectId = id; }
    bool GetIsVisible() const { return m_bIsVisible; }
    void SetAvatarPos(engine::Vec2 position);
    virtual void PlaySound(const std::string& file);

protected:
    int64_t m_nObjectId = -1;
    eObjectType m_eObjectType = eObjectType_None;
    bool m_bIsValid = true;
    bool m_bIsActive = false;
    bool m_bIsVisible = true;
    engine::Ref<engine::Node> m_pAvatarNode;
    engine::Ref<engine::Skeleton> m_pAvatar;
    int64_t m_llTickCount = 0;  // frames since a fighter's last attack
};
