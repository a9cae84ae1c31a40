#include "ui/Sounds.h"

#include "tables/MediaTables.h"

static const int kClick = 6;

int playSound(int soundId, SoundSystem::Category category) {
    const TDataManager<SoundData>* sounds = TDataManager<SoundData>::m_pMySelf;
    const SoundData* sound = sounds ? sounds->GetDataByID(soundId) : nullptr;
    return sound && SoundSystem::m_pMySelf ? SoundSystem::m_pMySelf->PlayEffect(category, sound->m_strFile)
                                           : -1;
}

void playClickSound() {
    playSound(kClick);
}
