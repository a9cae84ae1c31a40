/*
 * Creates, ticks and destroys three counters, for network, rendering and logic. All of them count
 * ticks; the network one also keeps traffic figures and pushes an event at intervals, provided the
 * frame rate is shown and the event system exists.
 */
#include "systems/DebugerSystem.h"

#include "engine/Config.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/events/CommonEvents.h"

void NetDebuger::Tick() {
    IDebuger::Tick();
    // The interval is counted in ticks, not by a clock: at 30 frames a second 60 ticks must pass.
    // The base class has to count this tick first.
    if (GetTickCount() - m_lastReport < 2 * TimeSystem::GetFPS()) return;
    // Moves on even if no event is pushed, so the setting is looked at only once per interval.
    m_lastReport = GetTickCount();
    if (engine::Config::get().getBool(ConfigKey::kShowFrameRate) && EventSystem::m_pMySelf)
        EventSystem::m_pMySelf->PushEvent(EventId::kNetworkStatistics);
}

bool DebugerSystem::Init() {
    m_net = std::make_unique<NetDebuger>();
    m_render = std::make_unique<RenderDebuger>();
    m_logic = std::make_unique<LogicDebuger>();
    // Stops at the first failure. The objects remain until Destroy(), so GetNetDebuger() isn't
    // null even then.
    if (!m_net->Init() || !m_render->Init() || !m_logic->Init()) {
        LoggerSystem::LogFatal("Init DebugerSystem Failed\n");
        return false;
    }
    LoggerSystem::LogInfo("Init DebugerSystem Success\n");
    return true;
}

void DebugerSystem::Tick() {
    if (m_net) m_net->Tick();
    if (m_render) m_render->Tick();
    if (m_logic) m_logic->Tick();
}

void DebugerSystem::Destroy() {
    // The pointers are checked because Destroy() may come without Init(), or a second time.
    if (m_net) m_net->Destroy();
    if (m_render) m_render->Destroy();
    if (m_logic) m_logic->Destroy();
    m_net.reset();
    m_render.reset();
    m_logic.reset();
    LoggerSystem::LogInfo("Destroy DebugerSystem Success\n");
}
