#include "ui/Sounds.h"

#include "tables/MediaTables.h"

static const int kClick = 6;

void playSound(int soundId, SoundSystem::Category category) {
    const TDataManager<SoundData>* sounds = TDataManager<SoundData>::m_pMySelf;
    const SoundData* sound = sounds ? sounds->GetDataByID(soundId) : nullptr;
    if (sound && SoundSystem::m_pMySelf) SoundSystem::m_pMySelf->PlayEffect(category, sound->m_strFile);
}

void playClickSound() {
    playSound(kClick);
}
