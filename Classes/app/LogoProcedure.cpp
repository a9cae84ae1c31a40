/*
 * Counts frames to time the two logos, then hands over to the video procedure. The count rests at
 * -1 until AppInitEnd sets it to 0, so the ticks after Init change nothing. Three things must come
 * together before the handover: the count has run out, the files are gathered and the hosts are
 * known. The hosts may come first, since their flag simply stays set until Tick reads it.
 */
#include "app/LogoProcedure.h"

#include "app/Steps.h"
#include "engine/Files.h"
#include "platform/Platform.h"
#include "state/Texts.h"
#include "systems/EventSystem.h"
#include "systems/MessageBox.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/PictureList.h"
#include "windows/start/LoginWindow.h"
#include "windows/start/LogoWindow.h"

static const int kGameLogoFrame = 30;
static const int kLastFrame = 60;
static const int kPatience = 10;       // seconds
static const int kConnectionLost = 1;  // the text

void LogoProcedure::Init() {
    ProfChunk chunk("LogoProcedure::Init()");
    EventSystem::m_pMySelf->PushEvent(EventId::kShowLogo, "-1");
    logEnter();
}

// The next screens open without waiting for the disk.
void LogoProcedure::AppInitEnd() {
    m_nLogoFrame = 0;
    PictureList pictures;
    LogoWindow::addPictures(pictures);
    pictures.addWindow("UpdateExWindow");
    LoginWindow::addPictures(pictures);
    steps::loadAhead(pictures.files());
}

void LogoProcedure::Tick() {
    // At -1 the increment is skipped, so nothing counts before AppInitEnd or after the last frame.
    // From 0, the 30th tick shows the game's logo and the 60th ends the count.
    if (m_nLogoFrame != -1 && ++m_nLogoFrame == kGameLogoFrame)
        EventSystem::m_pMySelf->PushEvent(EventId::kShowGameLogo);
    if (m_nLogoFrame == kLastFrame) {
        m_bLogoDone = true;
        m_nLogoFrame = -1;
    }
    // From here on no frame waits for the disk.
    if (!m_bLogoDone || engine::Files::get().isGathering()) return;
    if (!m_bHostSuccess) {
        waitForHosts();
        return;
    }
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
    m_bHostSuccess = m_bLogoDone = false;
    SetActiveProcedure(Procedure::Video);
}

// Without a network the phone's side may have nothing to say.
void LogoProcedure::waitForHosts() {
    if (++m_nWaitFrames == 1) EventSystem::m_pMySelf->PushEvent(EventId::kRequestSent);
    // Compared for equality, so that one wait opens one box: at a steady 30 frames per second that
    // is tick 300. Confirming sets the count back to 0 and a full wait begins again.
    if (m_nWaitFrames != kPatience * TimeSystem::GetFPS()) return;
    showMessageBox(langText(kConnectionLost), MessageBoxType::Confirm, [this] {
        m_nWaitFrames = 0;
        Platform::get().initAppEnd();  // asks for them again
    });
}

void LogoProcedure::Destroy() {
    {
        ProfChunk chunk("LOGINWINDOW::Destroy()");
        EventSystem::m_pMySelf->PushEvent(EventId::kCloseLogo);
    }
    logLeave();
}
