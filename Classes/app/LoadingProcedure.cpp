#include "app/LoadingProcedure.h"

#include "engine/Log.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/NetSystem.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"
#include "systems/SettingKeys.h"

void LoadingProcedure::loadingExplore(int subType) {
    m_subType = subType;
    engine::log("LoadingProcedure: the battle's pictures are not loaded in advance yet");
    SetActiveProcedure(Procedure::Loading);
}

void LoadingProcedure::Init() {
    {
        ProfChunk chunk("LoadingProcedure::Init()");
        EventSystem::m_pMySelf->PushEvent(EventId::kShowLoading);
        EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
        EventSystem::m_pMySelf->PushEvent(EventId::kLoadingProgress, "1", "1");
        m_isComplete = true;
    }
    logEnter();
}

void LoadingProcedure::Tick() {
    if (m_isComplete) LoadingComplete();
    m_isComplete = false;
}

void LoadingProcedure::LoadingComplete() {
    if (m_subType == kFightDisplay) {
        SetActiveProcedure(Procedure::FightDisplay);
        LoggerSystem::LogInfo("LoadingProcedure: ChangeTo FightDisplayProcedure\n");
        return;
    }
    // The player may have lost the server meanwhile; then only the login helps.
    bool isInGame = VariableSystem::m_pMySelf->GetVariable(SettingKey::kConnectGameServer);
    SetActiveProcedure(isInGame ? Procedure::Explore : Procedure::Login);
    LoggerSystem::LogInfo("LoadingProcedure: ChangeTo %s\n",
                          isInGame ? "ExploreProcedure" : "LoginProcedure");
}

void LoadingProcedure::Destroy() {
    logLeave();
}

void LoadingProcedure::OnNetNonConnectedEventHandler() {
    NetSystem::m_pMySelf->ClearLastHttpPacketMemNode();
    EventSystem::m_pMySelf->PushEvent(EventId::kGiveUpLostRequest);
}
