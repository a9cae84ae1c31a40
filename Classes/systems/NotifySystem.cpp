/*
 * Runs the same two steps as the switches between background and foreground do: clearing on the
 * way in, registering on the way out.
 */
#include "systems/NotifySystem.h"

#include "systems/LoggerSystem.h"

bool NotifySystem::Init() {
    ClearAllNotification();
    LoggerSystem::LogInfo("Init NotifySystem Success\n");
    return true;
}

void NotifySystem::Destroy() {
    ClearAllNotification();
    RegisterAllNotification();
    LoggerSystem::LogInfo("Destroy NotifySystem Success\n");
}
