#pragma once

#include "logic/scenes/FightScene.h"
#include "logic/scenes/FightSceneLogic.h"

// The battle before a new player's first login. It is a stage like those of the story, but its party comes
// one by one: the lead fights alone until a boss enters whom he can't beat, then three friends join him in
// the dark. It can't be lost, and it is shown once on a device.
class FightDisplayScene : public FightScene {
public:
    FightDisplayScene() : FightScene(eSceneType_FightDisplay) {}
    static FightDisplayScene* create(eSceneSubType subType) {
        return engine::make<FightDisplayScene>(subType);
    }

    void AddHero();  // the next one of the party
    void ShakeSceneUpDown();

    bool bossEnter(int64_t objectId, std::function<void()> onEntered) override;
    void FightBegin() override;
    void FightPause() override;
    void FightResume() override;
    void FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone) override;
    void DoSlowMotion(std::function<void()> done) override;
    void ShowWin() override;
    void ShowFailed() override;
    void DeadCallFun(int64_t fighterId) override;

protected:
    void InitSceneData() override;
    void InitMapEffect() override;
    SceneLogic* AddSceneLogic() override;
    IControlLayer* AddControlLayer() override;
    void LoadHeroData() override;

private:
    FighterObject* createNextHero();  // null when all are there
    void callBoss();
    void introduceBoss(int64_t objectId, bool wasActive);
    void darken();
    void lighten();

    size_t m_nHeroIndex = 0;
    int m_nFallen = 0;  // of those whose deaths call the boss
    engine::Ref<engine::Node> m_pDark;
    engine::Ref<engine::Node> m_pDarkEffect;
    engine::Ref<engine::Node> m_pAttackHint;
};

// Its referee: only the player can win.
class FightDisplaySceneLogic : public FightSceneLogic {
public:
    explicit FightDisplaySceneLogic(FightDisplayScene& scene) : FightSceneLogic(scene), m_scene(scene) {}

protected:
    void isFighterCanBeEnd() override;

private:
    FightDisplayScene& m_scene;
    bool m_bTargetSeen = false;  // the one who must be beaten, where a stage wants that
};
