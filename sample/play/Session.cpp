#include "sample/play/Session.h"

#include "engine/Config.h"
#include "engine/Files.h"
#include "state/StateManagers.h"
#include "systems/EngineSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/NetSystem.h"
#include "systems/SceneManager.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/AnimationTable.h"
#include "tables/DBSystem.h"
#include "ui/UISystem.h"
#include "windows/WindowList.h"

struct Session::Systems {
    VariableSystem variables;
    LoggerSystem logger;
    TimeSystem time;
    EventSystem events;
    NetSystem net;
    EngineSystem engine;
    SoundSystem sound;
    DBSystem tables;
    SceneManager scenes;
    UISystem ui{allWindows()};
    LinkToSystem links;
};

Session::Session(const std::string& package) {
    engine::Files::get().setPackageRoot(package);
}

bool Session::applicationDidFinishLaunching() {
    engine::Config::get().load();
    m_systems = std::make_unique<Systems>();
    Systems& s = *m_systems;
    s.engine.ProvideAnimations([](const std::string& name, EngineSystem::AnimationFrames& frames) {
        const AnimationFileData* row = AnimationFileDataManager::m_pMySelf->GetAnimationByName(name);
        if (row) frames = {row->m_strSheet, row->m_strFrame, row->m_nFrameNumber, row->m_fDelay};
        return row != nullptr;
    });
    s.links.SetWindowProbe([](const std::string& name) {
        IWindow* window = WindowManager::m_pMySelf->GetWindowByName(name);
        return window && window->IsLoad();
    });
    StateManagers::ProvideTo(s.tables);
    bool started = s.variables.Init() && s.logger.Init() && s.time.Init() && s.events.Init() &&
                   s.net.Init() && s.engine.Init() && s.sound.Init();
    s.tables.Init();  // says itself what is missing
    s.tables.Init_SeconData();
    started = started && s.scenes.Init() && s.ui.Init() && s.links.Init();
    setRunningFlag(started);
    return started;
}

void Session::tick(float dt) {
    Systems& s = *m_systems;
    s.time.Tick(dt);
    s.net.Tick();
    s.events.Tick();
    s.tables.Tick();
    s.sound.Tick();
    s.ui.Tick();
    s.scenes.Tick();
    s.links.Tick();
}

Session::~Session() {
    if (!m_systems) return;
    Systems& s = *m_systems;
    setRunningFlag(false);
    s.ui.Destroy();
    s.scenes.Destroy();
    s.sound.Destroy();
    s.engine.Destroy();
    s.tables.Destroy();
    s.events.Destroy();
    s.net.Destroy();
}
