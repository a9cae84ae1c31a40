#pragma once

class BaseAI;
class FighterObject;

enum eBaseState {
    eBaseState_Idle = 0,
    eBaseState_Fight = 1,
    eBaseState_Move = 2,
    eBaseState_Discover = 3,
    eBaseState_Back = 4,
    eBaseState_Escape = 7,
    eBaseState_EscapeSkill = 8,
};

// Decides in every frame what a fighter does next. He owns it and ticks it.
class BaseStateMachine {
public:
    virtual ~BaseStateMachine() = default;

    void SetSource(FighterObject* source) { m_pSource = source; }
    void ChangeStateTo(eBaseState state);  // from the next tick on
    eBaseState GetCurrentState() const { return m_eCurrentState; }
    eBaseState GetPreState() const { return m_ePreState; }
    bool GetActiveState() const { return m_bActiveState; }
    void SetActiveState(bool active) { m_bActiveState = active; }

    virtual void Tick();
    virtual void HeroIdleState();  // he stands
    virtual void HeroFightState() {}
    virtual void HeroMoveState() {}
    virtual void HeroDiscoverState() {}

protected:
    bool isActive() const;    // itself, and the fighter lets it act
    bool isOccupied() const;  // he casts, or is in the air
    bool isOccupiedOrHit() const;
    bool canWalk() const;
    void stand();                     // from now on
    bool chooseTarget(BaseAI& ai);    // whom his skill would strike; false: nobody, he keeps the one he has
    bool fightIfInRange(BaseAI& ai);  // at once; false: nobody is in reach

    FighterObject* m_pSource = nullptr;
    eBaseState m_eCurrentState = eBaseState_Idle;
    eBaseState m_ePreState = eBaseState_Idle;
    bool m_bActiveState = true;
};
