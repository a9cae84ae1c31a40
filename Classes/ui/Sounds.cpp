#include "ui/Sounds.h"

#include "engine/Audio.h"
#include "systems/SettingKeys.h"
#include "tables/MediaTables.h"

static const int kClick = 6;

void playClickSound() {
    const SoundData* sound = TDataManager<SoundData>::m_pMySelf
                                 ? TDataManager<SoundData>::m_pMySelf->GetDataByID(kClick)
                                 : nullptr;
    if (sound) playSoundFile(sound->m_strFile);
}

void playSoundFile(const std::string& file) {
    if (file.empty()) return;
    if (VariableSystem::m_pMySelf && VariableSystem::m_pMySelf->GetVariable(SettingKey::kEffectMute)) return;
    engine::Audio::get().playEffect(file);
}
