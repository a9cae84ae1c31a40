#pragma once

#include <cstdint>

class BaseScene;
struct BattleMode;

// The referee of a battle: counts its time and decides who has won. Each mode has its own.
class SceneLogic {
public:
    explicit SceneLogic(BaseScene* scene) : m_pScene(scene) {}  // the scene owns it
    virtual ~SceneLogic() = default;

    virtual void Tick(float dt);  // while the fight runs
    virtual void SetActivity(bool active) { m_bActivity = active; }
    bool isActive() const { return m_bActivity; }   // from the fight's begin to its end, pauses included
    virtual void DeadCallFun(int64_t fighterId) {}  // somebody has died
    virtual float getGoneTime() const { return m_fGoneTime; }
    virtual float getLeftTime() const;  // the largest number when there is no limit
    virtual void giveUp() {}            // the player has lost; nothing where he can't
    virtual void skip() {}              // the player has won here before and doesn't want to see it again

protected:
    const BattleMode& mode() const;

    BaseScene* m_pScene;
    float m_fGoneTime = 0;
    bool m_bActivity = false;
};
