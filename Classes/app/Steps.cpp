/*
 * Shared steps for procedures: posting events, emptying the battlefield, starting or stopping
 * music inside a profiling chunk, and loading pictures early.
 */
#include "app/Steps.h"

#include "engine/Texture2D.h"
#include "logic/frame/ObjectManager.h"
#include "state/Music.h"
#include "systems/EventSystem.h"
#include "systems/ProfSystem.h"

void steps::push(const std::vector<int>& eventIds) {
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

void steps::playMusic(const char* chunk) {
    ProfChunk measured(chunk);
    music::playOfPlace();
}

void steps::stopMusic(const char* chunk) {
    ProfChunk measured(chunk);
    music::leavePlace();
}

void steps::loadAhead(const std::vector<std::string>& pictures) {
    static std::vector<engine::Ref<engine::Texture2D>> kept;
    static int calls = 0;
    kept.clear();
    ++calls;
    for (const std::string& picture : pictures) {
        // The lambda copies the number of its own call but reads the static counter when the
        // picture arrives. If call 2 has begun meanwhile, a late picture of call 1 compares 1 with
        // 2 and is not kept.
        engine::TextureCache::get().loadAsync(picture, [call = calls](engine::Texture2D* texture) {
            if (call == calls) kept.emplace_back(texture);
        });
    }
}
