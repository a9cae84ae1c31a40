/*
 * Ties the common ticker to a queue of its own: its events and the two AnnouncementManager methods
 * that read and remove a notice are handed to NoticeTicker, which does the rest.
 */
#pragma once

#include "state/AnnouncementManager.h"
#include "systems/events/CommonEvents.h"
#include "windows/social/NoticeTicker.h"

// The second ticker, for notices of the third type.
class AnnouncementNBWindow : public NoticeTicker {
public:
    AnnouncementNBWindow()
        : NoticeTicker(
              "AnnouncementNBWindow",
              {EventId::kPlayUrgentNotices, EventId::kShowUrgentNotice, EventId::kCloseUrgentNotices,
               &AnnouncementManager::GetCurrentAnnouncement_NB, &AnnouncementManager::PopAnnouncement_NB}) {}
};
