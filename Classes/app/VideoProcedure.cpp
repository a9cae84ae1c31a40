/*
 * Has the platform play the opening video and chooses what follows. Init starts the video; its end
 * is reported from outside through videoPlayEnd, which goes on either to the update or to the demo
 * fight.
 */
#include "app/VideoProcedure.h"

#include "engine/Config.h"
#include "engine/SpriteFrames.h"
#include "logic/frame/FightDisplayManager.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/JourneySceneDataManager.h"
#include "state/Music.h"
#include "systems/AppServices.h"
#include "systems/EventSystem.h"
#include "systems/NetSystem.h"
#include "systems/Procedures.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"

static const int kDemoStage = 8000;
static const int kDemoFight = 2;

void VideoProcedure::Init() {
    music::playOfPlace();  // silence
    Platform::get().logEventRecord(EventRecord::kVideoStarted);
    Platform::get().playVideo();
    logEnter();
}

void VideoProcedure::videoPlayEnd() {
    // The phone's side may tell it twice.
    if (GetActiveProcedure() != Procedure::Video || GetRunningProcedure() != Procedure::Video) return;
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    bool isWanted = engine::Config::get().getInt("fightdisplay.open") != 0;
    // A configured value of 0 switches the demo fight off for everybody; the setting skips it for
    // those who have seen it.
    if (!isWanted || settings.GetVariable(SettingKey::kDemoFightSeen)) {
        SetActiveProcedure(Procedure::Update);
        return;
    }
    // The running flag, the manager and the stage are all in place before loadingExplore is
    // called.
    settings.SetVariable(SettingKey::kDemoFightRunning, true);
    if (!FightDisplayManager::m_pMySelf) new FightDisplayManager;  // the demo fight's procedure ends it
    journey().setJourneySingleId(kDemoStage);
    AppServices::get().loadingExplore(kDemoFight);
}

void VideoProcedure::Destroy() {
    engine::FrameAnimations::destroy();
    music::leavePlace();
    Platform::get().logEventRecord(EventRecord::kVideoLeft);
    logLeave();
}

void VideoProcedure::OnNetNonConnectedEventHandler() {
    NetSystem::m_pMySelf->ClearLastHttpPacketMemNode();
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
    EventSystem::m_pMySelf->PushEvent(EventId::kGiveUpLostRequest);
}
