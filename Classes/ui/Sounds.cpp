#include "ui/Sounds.h"

#include "systems/SoundSystem.h"
#include "tables/MediaTables.h"

static const int kClick = 6;

void playClickSound() {
    const TDataManager<SoundData>* sounds = TDataManager<SoundData>::m_pMySelf;
    const SoundData* click = sounds ? sounds->GetDataByID(kClick) : nullptr;
    if (click && SoundSystem::m_pMySelf)
        SoundSystem::m_pMySelf->PlayEffect(SoundSystem::kInterface, click->m_strFile);
}
