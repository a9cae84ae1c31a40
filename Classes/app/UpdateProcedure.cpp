/*
 * Runs the resource update that comes before the login. Init creates UpdateSystem, announces the
 * window and the installed version through events, and asks for a version check. From then on Tick
 * drives the work, while two callbacks report failure or completion. Completion only sets a flag;
 * Tick acts on it once the files are gathered and the tables reloaded.
 */
#include "app/UpdateProcedure.h"

#include "app/GameData.h"
#include "engine/Files.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "systems/NetSystem.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"
#include "systems/SettingKeys.h"
#include "systems/UpdateSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/StartEvents.h"

static const int kConnectionLost = 1;  // the text

UpdateProcedure::UpdateProcedure() : IProcedure(2, "UpdateProcedure") {}

// Defined here because the header only declares UpdateSystem, and unique_ptr needs the complete
// type to delete it.
UpdateProcedure::~UpdateProcedure() = default;

void UpdateProcedure::Init() {
    {
        // The inner block ends the chunk before logEnter is called.
        ProfChunk chunk("UpdateProcedure::Init()");
        m_update = std::make_unique<UpdateSystem>([this] { UpdateFailed(); }, [this] { UpdateFinished(); });
        m_update->Init();
        EventSystem::m_pMySelf->PushEvent(EventId::kShowUpdate);
        std::string version;
        VariableSystem::m_pMySelf->GetVariable(SettingKey::kVersion, version);
        EventSystem::m_pMySelf->PushEvent(EventId::kInstalledVersion, version);
        m_update->CheckVersion();
    }
    logEnter();
    Platform::get().logEventRecord(EventRecord::kUpdateStarted);
}

void UpdateProcedure::Tick() {
    m_update->Tick();
    if (!m_isFinished || engine::Files::get().isGathering()) return;
    // Without an update the tables stay as they are and the reload is skipped. After one,
    // reloadSomeTables is called again in each Tick until it answers true.
    if (!m_update->IsHasUpdated() || reloadSomeTables()) ChangeToLoginProcedure();
}

void UpdateProcedure::UpdateFailed() {
    showMessageBox(langText(kConnectionLost), MessageBoxType::Confirm, [this] {
        // The player may confirm after Destroy has let go of m_update, hence the check. Otherwise
        // confirming simply tries again.
        if (m_update) m_update->CheckVersion();
    });
}

// What has come is read by a worker, before anything else happens.
void UpdateProcedure::UpdateFinished() {
    m_isFinished = true;
    if (m_update->IsHasUpdated()) engine::Files::get().gather();
}

void UpdateProcedure::ChangeToLoginProcedure() {
    // Cleared first, so that a further Tick does not ask for the change a second time.
    m_isFinished = false;
    EventSystem::m_pMySelf->PushEvent(EventId::kVersionUpdated, _to_event_param_(m_update->IsHasUpdated()));
    if (m_update->IsHasUpdated()) forgetOldPictures();
    SetActiveProcedure(Procedure::Login);
    LoggerSystem::LogInfo("LoginProcedure: ChangeToLoginProcedure\n");
}

void UpdateProcedure::Destroy() {
    {
        ProfChunk chunk("UpdateProcedure::Destroy()");
        EventSystem::m_pMySelf->PushEvent(EventId::kCloseUpdate);
        m_update->Destroy();
        m_update = nullptr;
    }
    logLeave();
}

void UpdateProcedure::OnNetNonConnectedEventHandler() {
    NetSystem::m_pMySelf->ClearLastHttpPacketMemNode();
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
    EventSystem::m_pMySelf->PushEvent(EventId::kGiveUpLostRequest);
}
