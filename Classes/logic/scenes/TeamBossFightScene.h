#pragma once

#include "logic/scenes/SharedBossScene.h"

// The fight against a boss whom both teams hunt. It begins by telling the player why he is stronger than
// usual, and leads back to the board.
class TeamBossFightScene : public SharedBossScene {
public:
    TeamBossFightScene() : SharedBossScene(eSceneType_TeamBoss) {}
    static TeamBossFightScene* create(eSceneSubType subType) {
        return engine::make<TeamBossFightScene>(subType);
    }
    void FightBegin() override;
    void OnFinish() override;

protected:
    void OnEnter() override;
    void showOthersDamage(int64_t damage) override;  // to who has struck himself
    std::string othersNotice() const override { return "TeamBossFightAttackNotice.LayoutJson"; }
};
