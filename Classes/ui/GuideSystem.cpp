#include "ui/GuideSystem.h"

#include "engine/Log.h"

bool GuideSystem::Init() {
    engine::log("GuideSystem: there is no tutorial yet");
    return true;
}
