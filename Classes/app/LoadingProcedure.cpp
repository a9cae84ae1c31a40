/*
 * Loads a battle's pictures and skeletons, reports the progress and moves on once both are there.
 * The kind of battle is set on the way in and decides what is gathered and where the game goes
 * next. The work is spread over frames: the second starts the loading, and from the third on each
 * frame checks whether it is finished.
 */
#include "app/LoadingProcedure.h"

#include "app/BattlePictures.h"
#include "engine/Texture2D.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/NetSystem.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"
#include "systems/SettingKeys.h"
#include "systems/SkeletonCache.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/StartEvents.h"

void LoadingProcedure::loadingExplore(int subType) {
    // Stored before the switch, since loading and leaving both depend on it.
    m_subType = subType;
    SetActiveProcedure(Procedure::Loading);
}

void LoadingProcedure::Init() {
    {
        ProfChunk chunk("LoadingProcedure::Init()");
        EventSystem::m_pMySelf->PushEvent(EventId::kShowLoading);
        EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
        m_frames = 0;
        ++m_run;
    }
    logEnter();
}

// Gathering takes a moment: the player sees the loading screen first.
void LoadingProcedure::Tick() {
    if (++m_frames == 2) loadPictures();
    // In the first frame the two counts are equal although nothing has been asked for, so the
    // check has to wait. A battle without pictures passes with 0 of 0 from the third frame on,
    // once the skeletons are ready.
    if (m_frames > 2 && m_loaded == m_total && !SkeletonCache::m_pMySelf->IsGettingReady()) LoadingComplete();
}

void LoadingProcedure::loadPictures() {
    const BattlePictures battle =
        m_subType == kFightDisplay ? BattlePictures::ofDemoFight() : BattlePictures::ofStage();
    const std::vector<std::string>& pictures = battle.files();
    SkeletonCache::m_pMySelf->GetReady(battle.models());
    // Set before the first request, so that a picture that arrives at once is counted properly.
    m_total = pictures.size();
    m_loaded = 0;
    for (const std::string& picture : pictures) {
        engine::TextureCache::get().loadAsync(picture, [this, run = m_run](engine::Texture2D*) {
            // Init and Destroy both raise the number. A picture asked for in run 1 that arrives
            // after leaving finds 2, or 3 in the next stay, and is not counted.
            if (run != m_run) return;
            ++m_loaded;
            showProgress();
        });
    }
    // No picture will report, so the bar is filled here.
    if (pictures.empty()) EventSystem::m_pMySelf->PushEvent(EventId::kLoadingProgress, "1", "1");
}

void LoadingProcedure::showProgress() {
    EventSystem::m_pMySelf->PushEvent(EventId::kLoadingProgress, _to_event_param_(m_loaded),
                                      _to_event_param_(m_total));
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
    if (!isInGame) EventSystem::m_pMySelf->PushEvent(EventId::kCloseLoading);
    LoggerSystem::LogInfo("LoadingProcedure: ChangeTo %s\n",
                          isInGame ? "ExploreProcedure" : "LoginProcedure");
}

void LoadingProcedure::Destroy() {
    ++m_run;
    logLeave();
}

void LoadingProcedure::OnNetNonConnectedEventHandler() {
    // Drops the lost request instead of sending it again as the base class does.
    NetSystem::m_pMySelf->ClearLastHttpPacketMemNode();
    EventSystem::m_pMySelf->PushEvent(EventId::kGiveUpLostRequest);
}
