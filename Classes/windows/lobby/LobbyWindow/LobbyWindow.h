#pragma once

#include "ui/IWindow.h"
#include "windows/lobby/LobbyWindow/LobbyActivities.h"
#include "windows/lobby/LobbyWindow/LobbyMenu.h"
#include "windows/lobby/LobbyWindow/LobbyNews.h"
#include "windows/lobby/LobbyWindow/LobbyScene.h"

// The town to which the player returns between everything else. This class is the frame: what is built when,
// and what happens when he enters. The town itself, the menus over it, the strip of activities and the news
// are the parts in this folder; LobbyGuides.cpp says which tutorial begins when.
class LobbyWindow : public IWindow {
public:
    LobbyWindow();

    // While it is closed: the next player does not begin where this one has been.
    void forgetPlace() { m_scrollX = -1136; }
    void stopNews();  // they were for a player who has left

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void addMenus();
    void remind();
    void showMail();
    void enterTown();
    void greet();
    void bringTargetsBack();

    // New for each opening
    struct Parts {
        LobbyScene scene;
        LobbyMenu menu;
        LobbyActivities activities;
        LobbyNews news;
        bool isComplete = false;  // all of them are there
        bool isEntered = false;
        // These wait until nothing lies over the town.
        bool hasAdvert = false;
        bool hasNews = false;
    };
    Parts m_parts;

    int m_level = 0;        // of the player when locks and buttons were last looked at
    int m_scrollX = -1416;  // where the player was last
    bool m_unreadMail = false;
    bool m_signInReward = false;
};
