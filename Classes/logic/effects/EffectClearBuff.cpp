/*
 * Asks the target's buffer manager to drop blessings, curses, both or neither; the row's two flags
 * work independently.
 */
#include "logic/effects/EffectClearBuff.h"

#include "logic/effects/EffectFactory.h"
#include "logic/fighters/BufferObject.h"

int EffectClearBuff::GetEffectType() const {
    return eEffectType_ClearBuff;
}

void EffectClearBuff::Hurt(FighterObject& target) {
    if (row().m_bClearInBuff) target.m_pBufferManager->cleanInBuff();
    if (row().m_bClearDebuff) target.m_pBufferManager->cleanDebuff();
}
