/*
 * Turns a sound number into a file name and plays it if a sound system exists.
 */
#include "ui/Sounds.h"

#include "tables/MediaTables.h"

static const int kClick = 6;

int playSound(int soundId, SoundSystem::Category category) {
    return SoundSystem::m_pMySelf ? SoundSystem::m_pMySelf->PlayEffect(category, soundFile(soundId)) : -1;
}

void playClickSound() {
    playSound(kClick);
}
