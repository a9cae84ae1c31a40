/*
 * Start and end only write to the log, and Init reports success every time.
 */
#include "logic/ObjectManager.h"

#include "engine/Log.h"
#include "systems/LoggerSystem.h"

bool ObjectManager::Init() {
    engine::log("ObjectManager: there are no battles yet");
    return true;
}

void ObjectManager::Destroy() {
    LoggerSystem::LogInfo("Destroy ObjectManager Success\n");
}
