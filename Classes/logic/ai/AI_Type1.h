#pragma once

#include <cstdint>

#include "logic/ai/MonsterAI.h"

class MonsterStateMachine;
struct AiConfigData;

// A monster that flees after some time of fighting, vanishes, and waits for the heroes at the next of its
// points. After the last one it fights like others.
class AI_Type1 : public MonsterAI {
public:
    explicit AI_Type1(const AiConfigData& config) : m_config(config) {}
    void SetStateMachine(MonsterStateMachine* machine) { m_pMachine = machine; }

    void Tick() override;
    bool IsReadyEscape() const override { return m_bReadyEscape; }
    virtual void Escape();  // a step of the flight
    virtual void EscapeFinish();
    virtual void SetNewPosition();

private:
    const AiConfigData& m_config;
    MonsterStateMachine* m_pMachine = nullptr;  // off while the monster vanishes
    int64_t m_nFightFrames = 0;
    int64_t m_nEscapeFrames = 0;
    bool m_bReadyEscape = false;
    size_t m_nEscapeIndex = 0;  // the next point
};
