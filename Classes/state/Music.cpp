/*
 * Starts and stops the tune that belongs to the current procedure, if there is a sound system.
 */
#include "state/Music.h"

#include "state/Places.h"
#include "systems/SoundSystem.h"

void music::play(const std::string& file) {
    if (SoundSystem::m_pMySelf) SoundSystem::m_pMySelf->PlayBackgroundMusic(file);
}

void music::playOfPlace() {
    if (const char* tune = tuneOf(GetRunningProcedure()))
        play(tune);
    else if (SoundSystem::m_pMySelf)
        SoundSystem::m_pMySelf->StopBackgroundMusic();
}

void music::leavePlace() {
    const char* next = tuneOf(GetActiveProcedure());
    // Compares pointers, not text: places share a tune only if their rows name the same array.
    if (SoundSystem::m_pMySelf && (!next || next != tuneOf(GetRunningProcedure())))
        SoundSystem::m_pMySelf->StopBackgroundMusic();
}
