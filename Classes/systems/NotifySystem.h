#pragma once

#include "base/Singleton.h"

// Keeps the place of notifications that belong to the game itself. The phone's own, which call the player
// back, are registered by the application.
class NotifySystem : public vestra_win::Singleton<NotifySystem> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    void OnSystemEnterBackEventHandler() { RegisterAllNotification(); }
    void OnSystemEnterFrontEventHandler() { ClearAllNotification(); }

    void ClearAllNotification() {}
    void RegisterAllNotification() {}
};
