#include "systems/CrashReportSystem.h"

#include "engine/Log.h"

// The logger comes later in the order of the systems: these lines go to the engine's log.

bool CrashReportSystem::Init() {
    engine::log("CrashReportSystem Init Success\n");
    return true;
}

void CrashReportSystem::Destroy() {
    engine::log("CrashReportSystem Destroy Success\n");
}
