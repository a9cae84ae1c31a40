#pragma once

#include <array>

#include "engine/ScrollView.h"
#include "ui/Form.h"
#include "windows/lobby/LobbyWindow/ButtonItem.h"

// The town itself: a wide scene that scrolls from side to side, with buildings that lead to the parts of the
// game.
class LobbyScene : public Form {
public:
    // Slow devices do these three one after the other.
    void load(engine::Widget* root, int scrollX);
    void addBuildings();
    void addEffects();

    void tick();
    void tickBuildings();      // once the menus are there, too
    int scrollX() const;       // where the player looks
    void jumpTo(int guideId);  // for a step of the tutorial

    void remind();  // red dots, and what else the player's state says
    void showMail(bool isUnread);

    static void openTeamBoss();  // the building does, and the button for what has just opened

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
    struct Row;
    static const Row kRows[];

    void addTrees();
    void placeBuildings();
    void bind(const Row& row);
    void decorate(const Row& row);
    void enliven(const Row& row);
    void unlock();
    void touch(Building which, engine::TouchPhase phase);
    void springBack();
    void showBossTime();
    static void replace(engine::Node*& effect, const ButtonItem& building, int effectId,
                        engine::Vec2 position);

    std::array<ButtonItem, kBuildings> m_buildings;
    std::array<engine::Widget*, 15> m_layers = {};  // from 1
    engine::ScrollView* m_scroll = nullptr;
    float m_sinceSpring = 0;
    engine::Node* m_mailEffect = nullptr;
    engine::Node* m_bossEffect = nullptr;
    engine::Node* m_lotteryEffect = nullptr;
    engine::Node* m_lotterySuitEffect = nullptr;
    bool m_bossRunsShown = false;
    int m_arenaFrame = -1;
};
