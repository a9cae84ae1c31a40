#include "app/Steps.h"

#include "logic/ObjectManager.h"
#include "systems/EventSystem.h"
#include "systems/ProfSystem.h"
#include "systems/SoundSystem.h"

void steps::push(std::initializer_list<int> eventIds) {
    for (int id : eventIds)
        EventSystem::m_pMySelf->PushEvent(id);
}

void steps::clearBattle() {
    ObjectManager& objects = *ObjectManager::m_pMySelf;
    objects.ActiveAllFighter(false);
    objects.DeleteAllObject();
    objects.ResetFighterDamageAfford();
    objects.ResetCampDieNumber();
}

void steps::playMusic(const char* chunk, const char* file) {
    ProfChunk measured(chunk);
    SoundSystem::m_pMySelf->PlayBackgroundMusic(file);
}

void steps::stopMusic(const char* chunk) {
    ProfChunk measured(chunk);
    SoundSystem::m_pMySelf->StopBackgroundMusic();
}
