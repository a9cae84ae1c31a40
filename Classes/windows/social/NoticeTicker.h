#pragma once

#include "ui/IWindow.h"

class AnnouncementManager;
class PB_Notice;

// A line of notices that runs over the screen, one behind the other, until none is left. Heartbeats bring
// notices of two kinds; each kind has a ticker and a queue of its own.
class NoticeTicker : public IWindow {
protected:
    struct Queue {
        int playEvent;
        int arrivedEvent;
        int closeEvent;
        const PB_Notice* (AnnouncementManager::*first)() const;  // null when it is empty
        void (AnnouncementManager::*pop)();
    };
    NoticeTicker(const std::string& name, const Queue& queue);

private:
    void onClose() override {
        m_isPlaying = false;
        m_running = 0;
    }
    void update();
    void play();
    void PlayAnnouncement();
    void PlayAnnouncementFinish();

    const Queue m_queue;
    bool m_isPlaying = false;
    int m_running = 0;  // texts
};
