#pragma once

#include <array>
#include <vector>

#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "ui/IWindow.h"
#include "windows/lobby/LobbyWindow/ButtonItem.h"

// The town to which the player returns between everything else. A wide scene scrolls from side to side, with
// buildings that lead to the parts of the game; over it lie his own panel, the menus, and a strip of buttons
// for whatever runs at the moment. The scene is in LobbyScene.cpp, the rest in LobbyMenu.cpp, the red dots in
// LobbyReminders.cpp, and LobbyGuides.cpp says which tutorial begins when.
class LobbyWindow : public IWindow {
public:
    LobbyWindow();

    // While it is closed: the next player does not begin where this one has been.
    void forgetPlace() { m_scrollX = -1136; }

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum Building {
        kExpeditions = 1,
        kLottery,
        kTrials,
        kTowerDefence,
        kArena,
        kTeamBoss,
        kMail,
        kShops,
        kCorps = 10,
        kRanking,
        kWays,          // never shown
        kAllFunctions,  // only its name is, on the expeditions
        kBuildings
    };

    // The scene
    void initScene();
    void initBuild();
    void initSceneEffect();
    void placeBuildings();
    void bindBuilding(Building which);
    void tickScene();
    void jumpToThen(int guideId);
    static void openTeamBoss();  // the building does, and the button for what has just opened
    void replaceEffect(engine::Node*& effect, const ButtonItem& building, int effectId,
                       engine::Vec2 position);

    // What lies over it
    void initUi();
    void initMenu();
    void initActivities();
    void showPlayer();
    void showActivityEffect(const std::string& button, int effectId);
    void ReBtnPosition();
    void tickMenu();
    void tickHint();
    void updateCurrentActivityOpenTime();
    void OnFunctionWillOpen();

    // Once the lobby is there: advert, red dots from the server, new functions, tutorials
    void initEnd();
    void showAdEnd();
    void askForState();
    void beginShowOpenFunction();
    void showOpenFunctionNext();
    void showOpenFunctionEnd();
    void showGuide();

    // Red dots
    void Reminding();
    void remindMenu();
    void remindBuildings();
    void remindActivities();
    void showMail();
    void showVipGifts();
    void tickCountdowns();
    bool isBuildingOpen(Building which) const { return !m_buildings[which].masked; }

    struct ActivityButton {
        engine::Widget* button;
        int tag;
    };

    std::array<ButtonItem, kBuildings> m_buildings;
    std::array<engine::Widget*, 15> m_layers = {};  // from 1
    engine::ScrollView* m_scroll = nullptr;
    int m_scrollX = -1416;  // where the player was last
    float m_sinceSpring = 0;
    engine::Node* m_mailEffect = nullptr;
    engine::Node* m_bossEffect = nullptr;
    engine::Node* m_lotteryEffect = nullptr;
    engine::Node* m_lotterySuitEffect = nullptr;
    bool m_bossRunsShown = false;

    std::vector<ActivityButton> m_activities;
    bool m_uiReady = false;
    bool m_entered = false;
    float m_sinceLoad = 0;
    int m_catFrame = 0;
    int m_arenaFrame = -1;

    engine::Node* m_sparMark = nullptr;  // as ButtonItem::doubleMark

    std::vector<int> m_newFunctions;
    engine::Weak<engine::Node> m_newFunctionEffect;
    int m_newFunction = -1;  // the next one to show; -1: none is shown
    float m_functionShown = 0;

    bool m_unreadMail = false;
    bool m_signInReward = false;
    bool m_secondLotteryFree = false;
};
