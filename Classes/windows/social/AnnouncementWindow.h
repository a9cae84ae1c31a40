#pragma once

#include "state/AnnouncementManager.h"
#include "systems/events/CommonEvents.h"
#include "windows/social/NoticeTicker.h"

// The ticker for what the server and the game's makers have to say.
class AnnouncementWindow : public NoticeTicker {
public:
    AnnouncementWindow()
        : NoticeTicker(
              "AnnouncementWindow",
              {EventId::kPlayNotices, EventId::kShowNotice, EventId::kCloseNotices,
               &AnnouncementManager::GetCurrentAnnouncement, &AnnouncementManager::PopAnnouncement}) {}
};
