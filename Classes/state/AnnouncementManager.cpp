#include "state/AnnouncementManager.h"

#include "systems/LoggerSystem.h"

AnnouncementManager::AnnouncementManager() {}
AnnouncementManager::~AnnouncementManager() = default;

void AnnouncementManager::LoadHeartbeat(const SC21004& reply) {
    LoggerSystem::LogWaring("AnnouncementManager::LoadHeartbeat is still to be written\n");
}

void AnnouncementManager::Tick() {}

void AnnouncementManager::OnURLFileDownLoadFailedHandler(int id, int errorCode) {
    LoggerSystem::LogWaring("AnnouncementManager::OnURLFileDownLoadFailedHandler is still to be written\n");
}

void AnnouncementManager::OnURLFileDownLoadSucceededHandler(int id, const std::string& content) {
    LoggerSystem::LogWaring(
        "AnnouncementManager::OnURLFileDownLoadSucceededHandler is still to be written\n");
}
