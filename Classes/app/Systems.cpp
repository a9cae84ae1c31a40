/*
 * Holds the ordered table from which the application starts its systems, and ends them again in an
 * order written out separately. Most entries use the start template; tables, skills and windows
 * have functions of their own because they need arguments, preparation or no Init. Errors reported
 * by the tables gather in g_tableErrors, which is emptied by whoever shows them.
 */
#include "app/Systems.h"

#include "app/GameData.h"
#include "engine/View.h"
#include "logic/frame/ObjectManager.h"
#include "logic/skills/SkillManager.h"
#include "systems/CrashReportSystem.h"
#include "systems/DebugerSystem.h"
#include "systems/EngineSystem.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"
#include "systems/NetSystem.h"
#include "systems/NotifySystem.h"
#include "systems/ProfSystem.h"
#include "systems/SceneManager.h"
#include "systems/SkeletonCache.h"
#include "systems/SoundSystem.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"
#include "tables/DBSystem.h"
#include "ui/GuideSystem.h"
#include "ui/UISystem.h"
#include "windows/WindowList.h"

namespace {

// The pointer is not kept here; end() reaches the object through the static m_pMySelf.
template <class System>
bool start() {
    return (new System)->Init();
}

template <class System>
void end() {
    // After a start-up that broke off, the later systems do not exist and are passed over.
    if (!System::m_pMySelf) return;
    System::m_pMySelf->Destroy();
    delete System::m_pMySelf;
}

constexpr size_t kShownErrors = 6;  // a box holds no more

std::vector<std::string> g_tableErrors;

// Taking the errors also clears them, so none is shown twice. Eight errors give six lines and a
// closing "...".
std::string takeTableErrors() {
    std::string text;
    for (size_t i = 0; i < g_tableErrors.size() && i < kShownErrors; ++i)
        text += (i ? "\n" : "") + g_tableErrors[i];
    if (g_tableErrors.size() > kShownErrors) text += "\n...";
    g_tableErrors.clear();
    return text;
}

bool startTables() {
    DBSystem& tables = *new DBSystem;
    // Set before Init, so that errors met while loading reach the list. Several reports add up
    // until somebody takes them.
    tables.SetErrorHandler([](const std::vector<std::string>& errors) {
        g_tableErrors.insert(g_tableErrors.end(), errors.begin(), errors.end());
    });
    provideGameData(tables);
    if (tables.Init()) return true;
    // UISystem starts only after the tables, so this failure is shown through the engine's box and
    // not through a window of the game.
    engine::showSystemBox("Quillon cannot start", takeTableErrors());
    return false;
}

bool startSkills() {
    new SkillManager;
    return true;
}

bool startWindows() {
    return (new UISystem(allWindows()))->Init();
}

// Entries up to ProfSystem have no chunk, because the profiler does not run before its own start
// is done.
const std::vector<SystemEntry> kSystems = {
    {nullptr, nullptr, start<CrashReportSystem>},
    {"VariableSystem", nullptr, start<VariableSystem>},
    {"LoggerSystem", nullptr, start<LoggerSystem>},
    {"ProfSystem", nullptr, start<ProfSystem>},
    {"TimeSystem", "TimeSystem::Init()", start<TimeSystem>},
    {"EventSystem", "EventSystem::Init()", start<EventSystem>},
    {"NetSystem", "NetSystem::Init()", start<NetSystem>},
    {"EngineSystem", "EngineSystem::Init()", start<EngineSystem>},
    {"SoundSystem", "SoundSystem::Init()", start<SoundSystem>},
    {"DBSystem", "DBSystem::Init()", startTables},
    {"ArenaProcedure", "ArenaProcedure::Init SceneManager", start<SceneManager>},
    {"UISystem", "UISystem::Init()", startWindows},
    {"GuideSystem", "GuideSystem::Init()", start<GuideSystem>},
    {"NotifySystem", "NotifySystem::Init()", start<NotifySystem>},
    {"DebugerSystem", "DebugerSystem::Init()", start<DebugerSystem>},
    {"LinkToSystem", "LinkToSystem::Init()", start<LinkToSystem>},
    {"ObjectManager", "ObjectManager::Init()", start<ObjectManager>},
    {nullptr, nullptr, startSkills},
    {"SkeletonCache", "SkeletonCache::Init()", start<SkeletonCache>},
};

}  // namespace

const std::vector<SystemEntry>& systemsToStart() {
    return kSystems;
}

void showTableErrors() {
    // Without the check an empty box would appear every frame.
    if (!g_tableErrors.empty()) showMessageBox(takeTableErrors(), MessageBoxType::Confirm);
}

// Roughly the reverse of the start, with exceptions: DBSystem outlives SoundSystem and
// EngineSystem, EventSystem goes before NetSystem, and LinkToSystem stays until just before
// LoggerSystem. A system added to kSystems needs its own line here too.
void endSystems() {
    end<SkeletonCache>();
    // Matches startSkills, which calls no Init. Deleting a null pointer does nothing, so no check
    // is needed.
    delete SkillManager::m_pMySelf;
    end<ObjectManager>();
    end<DebugerSystem>();
    end<NotifySystem>();
    end<GuideSystem>();
    end<UISystem>();
    end<SceneManager>();
    end<SoundSystem>();
    end<EngineSystem>();
    end<DBSystem>();
    end<EventSystem>();
    end<NetSystem>();
    end<TimeSystem>();
    end<VariableSystem>();
    end<ProfSystem>();
    end<LinkToSystem>();
    end<LoggerSystem>();
    end<CrashReportSystem>();
}
