#include "app/LogoProcedure.h"

#include "systems/EventSystem.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"

static const int kGameLogoFrame = 30;
static const int kLastFrame = 60;

void LogoProcedure::Init() {
    ProfChunk chunk("LogoProcedure::Init()");
    EventSystem::m_pMySelf->PushEvent(EventId::kShowLogo, "-1");
    logEnter();
}

void LogoProcedure::Tick() {
    if (m_nLogoFrame != -1 && ++m_nLogoFrame == kGameLogoFrame)
        EventSystem::m_pMySelf->PushEvent(EventId::kShowGameLogo);
    if (m_nLogoFrame == kLastFrame) {
        m_bLogoDone = true;
        m_nLogoFrame = -1;
    }
    if (!m_bHostSuccess || !m_bLogoDone) return;
    m_bHostSuccess = m_bLogoDone = false;
    SetActiveProcedure(Procedure::Video);
}

void LogoProcedure::Destroy() {
    {
        ProfChunk chunk("LOGINWINDOW::Destroy()");
        EventSystem::m_pMySelf->PushEvent(EventId::kCloseLogo);
    }
    logLeave();
}
