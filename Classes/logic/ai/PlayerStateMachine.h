#pragma once

#include "logic/ai/HeroStateMachine.h"

class PlayerAI;

// The lead's, while nobody steers him: he strikes who comes into reach, and walks to enemies only as far as
// the player lets him.
class PlayerStateMachine : public HeroStateMachine {
public:
    explicit PlayerStateMachine(PlayerAI& ai);

    void HeroIdleState() override;
    void HeroFightState() override;
    void HeroMoveState() override;

private:
    PlayerAI& m_playerAI;
};
