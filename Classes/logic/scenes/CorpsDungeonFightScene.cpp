#include "logic/scenes/CorpsDungeonFightScene.h"

#include "systems/EventSystem.h"
#include "systems/events/AdventureEvents.h"

namespace {

// Nobody has lost there: when the time is over, the heroes take the pose of those who have done their part.
class Referee : public SharedBossLogic {
public:
    using SharedBossLogic::SharedBossLogic;
    void fightFailed(int how) override { end(false, -1, 0, true); }
};

}  // namespace

SceneLogic* CorpsDungeonFightScene::AddSceneLogic() {
    return new Referee(this);
}

void CorpsDungeonFightScene::OnEnter() {
    SharedBossScene::OnEnter();
    EventSystem::m_pMySelf->PushEvent(EventId::kShowExplore, "4");  // its window has the clock only
    FightBegin();
}

void CorpsDungeonFightScene::FightBegin() {
    SharedBossScene::FightBegin();
    EventSystem::m_pMySelf->PushEvent(EventId::kFightBegins);
}
