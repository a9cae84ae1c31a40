#pragma once

#include "engine/Widget.h"
#include "logic/scenes/ModeScene.h"
#include "logic/scenes/ModeSceneLogic.h"

class FighterObject;

// A boss whom many players fight at the same time, each in a scene of his own. The mode's row says who he is,
// what others have left of him and how damage is reported. A mode derives for its opening, and for an end
// that is shown in another way.
class SharedBossScene : public ModeScene {
public:
    using ModeScene::ModeScene;

    bool Init(eSceneSubType subType) override;  // false when no table knows the boss
    void changeMonsterHpValue(long long life) override;
    void onDamageReportLost() override;
    void ShowFailed() override;  // also while they fight: the server may end it for everybody

protected:
    SceneLogic* AddSceneLogic() override;
    void LoadMonsterData() override { loadBoss(); }
    void LoadHeroData() override { loadParty(); }
    void LogicTick(float dt) override;
    // The server's answer has cost him this much more than the player knew of: the notice says so.
    virtual void showOthersDamage(int64_t damage);
    virtual std::string othersNotice() const { return ""; }  // its layout, where a mode has one

private:
    engine::Ref<engine::Widget> m_pOthersNotice;  // null until others have struck
};

// His referee. Every few seconds he reports what the player has done to the boss so far, and the server
// answers with what is left of him after everybody's blows. One report is on its way at a time: the last one,
// with which the battle ends, waits for the answer to the one before.
class SharedBossLogic : public ModeSceneLogic {
public:
    using ModeSceneLogic::ModeSceneLogic;

    void SetActivity(bool active) override;
    void Tick(float dt) override;
    void fightWin(int how) override { end(true, m_llBossId, 0, true); }
    void fightFailed(int how) override { end(false, -1, 1, true); }

    int64_t takeAnswer(int64_t life);  // answers what others have done since the report
    void loseAnswer();                 // the report was refused
    int64_t getReportedDamage() const { return m_llReportedDamage; }

protected:
    void sendResult(bool won) override;

private:
    FighterObject* getBoss() const;  // null when he has fallen
    int64_t getDamage() const;       // the player's own
    void sendHeldBackResult();

    int64_t m_llBossId = 0;
    int64_t m_llStartLife = 0;
    int64_t m_llOthersDamage = 0;
    int64_t m_llReportedDamage = 0;  // the player's own, with the last report
    int64_t m_llReportedLife = 0;    // what he had when the report on its way was made
    long long m_llReport = 0;        // the request
    float m_fSinceReport = 0;
    bool m_bReporting = false;
    bool m_bResultWaits = false;
    bool m_bWon = false;
};
