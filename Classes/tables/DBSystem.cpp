/*
 * Creates, loads, checks, reloads and ends the managers of all static tables in two phases, and
 * keeps one layout manager per window. Init must run first, since layouts are found through the
 * window list that its tables bring; Init_SeconData adds the rest and starts listening for
 * updates. Each load passes through Load, which gathers faults in m_errors, and each phase or
 * reload ends by handing them to the error handler. A reload works on the existing managers and
 * can be spread over many calls of ReloadNext before Reload finishes it.
 */
#include "tables/DBSystem.h"

#include "engine/Config.h"
#include "engine/Log.h"
#include "systems/LoggerSystem.h"
#include "systems/events/CommonEvents.h"
#include "tables/IDataManager.h"
#include "tables/TableList.h"
#include "tables/WindowTables.h"

// Bytes before the text of a scrambled file.
static const size_t kScrambledHeader = 16;

DBSystem::DBSystem(const std::string& tableKey) {
    m_cipher.Init(reinterpret_cast<const unsigned char*>(tableKey.data()), tableKey.size());
}

DBSystem::~DBSystem() = default;

// Read afresh at each use, so a changed setting counts from the next load on. Verifying takes two
// settings: both the general one and the one for the pass after loading must be on.
DBSystem::Switches DBSystem::ReadSwitches() {
    const engine::Config& config = engine::Config::get();
    return {config.getBool("DataLoadFromDB"), config.getBool("DataEncryptioned"),
            IsNeedVerify() && config.getBool("DataVarifyAfterLoadAll"),
            config.getBool("UILayoutLoadEveryTime")};
}

bool DBSystem::IsNeedVerify() {
    return engine::Config::get().getBool("IsDataNeedVerify");
}

// Needs a living DBSystem, whose cipher it uses. The header is cut off first, so decoding starts
// at the first byte of the text. A file of exactly 16 bytes becomes an empty text and counts as
// success; a shorter one is left as it was.
bool DBSystem::CryptoBuffer(std::string& content) {
    if (!m_pMySelf || content.size() < kScrambledHeader) return false;
    content.erase(0, kScrambledHeader);
    m_pMySelf->m_cipher.tDecode(reinterpret_cast<unsigned char*>(content.data()), content.size());
    return true;
}

// Applying the same key twice gives the data back, so one function serves both directions. The key
// repeats: with three bytes, data[4] meets key[1]. An empty key changes nothing and must return
// early, as the remainder by zero is undefined.
void DBSystem::XORBuffer(const std::string& key, std::string& data) {
    if (key.empty()) return;
    for (size_t i = 0; i < data.size(); i++)
        data[i] ^= key[i % key.size()];
}

int DBSystem::Init() {
    m_errors.clear();
    CreateTables(true);
    bool complete = Load(m_firstPhase);
    LoadLayouts();
    // Comes after all loading, because rows may refer to tables further down the list. What it
    // finds is reported but doesn't change the result.
    Verify(m_firstPhase);
    if (complete) LoggerSystem::LogInfo("Init DBSystem Success, DBSystemSize=%d\n", GetDBSize());
    ShowErrors();
    return complete;
}

int DBSystem::Init_SeconData() {
    engine::log("DBSystem::Init_SeconData DBSystem Begin xxxxxxxxxxxxxxxxxxxxxxxx\n");
    m_errors.clear();
    engine::log("DBSystem::Init_SeconData RegisterDataManager xxxxxxxxxxxxxxxxxxxxxxxx\n");
    CreateTables(false);
    // Must stand before the load: a state's creator may register a manager for this phase, which
    // is then loaded with the others.
    for (auto& create : m_states)
        create();
    bool complete = Load(m_secondPhase);
    Verify(m_secondPhase);
    // These run even when a table failed, so an action can't take every table for granted.
    for (auto& action : m_whenLoaded)
        action();

    // Registered last, so an update event can't start a reload before the second phase is loaded.
    EventSystem::m_pMySelf->RegisterEventHandler(EventId::kVersionUpdated,
                                                 OnVersionUpdateFinishedEventHandler);
    if (complete) LoggerSystem::LogInfo("Init_SeconData DBSystem Success\n");
    ShowErrors();
    return complete;
}

void DBSystem::CreateTables(bool firstPhase) {
    Switches switches = ReadSwitches();
    for (const TableEntry& entry : firstPhase ? firstTables() : secondTables()) {
        // A creator named by the application wins over the one in the list. With neither, the
        // table is logged and passed over, and the other tables still get their managers.
        auto provided = m_creators.find(entry.describe().name());
        if (provided != m_creators.end())
            RegisterDataManager(provided->second(switches.loadFromDB, switches.encrypted), firstPhase);
        else if (entry.create)
            RegisterDataManager(entry.create(switches.loadFromDB, switches.encrypted), firstPhase);
        else
            LoggerSystem::LogError("Nobody provides the manager of the table %s\n", entry.describe().name());
    }
}

void DBSystem::LoadLayouts() {
    const UIWindowDataManager* windows = UIWindowDataManager::m_pMySelf;
    for (unsigned int i = 0; windows && i < windows->GetWindowNumber(); i++)
        LoadLayout(*windows->GetWindowByPos(i));
}

void DBSystem::LoadLayout(const UIWindowItemData& window) {
    if (window.m_bNotCreated) return;
    const std::string& name = window.m_strName;
    // A known layout is loaded again in place, so pointers given out by
    // GetUILayoutDataManagerByName stay valid.
    if (UILayoutDataManager* known = GetUILayoutDataManagerByName(name)) {
        Load(*known, true);
        return;
    }
    Switches switches = ReadSwitches();
    bool scrambled = UIWindowDataManager::m_pMySelf->IsXmlWindow(name);
    auto layout = std::make_unique<UILayoutDataManager>(
        scrambled && switches.loadFromDB, scrambled && switches.encrypted, name, switches.layoutEveryTime);
    // The result is ignored: a layout that fails is registered all the same, and its fault is in
    // m_errors.
    Load(*layout, false);
    RegisterUILayoutDataManager(std::move(layout));
}

bool DBSystem::Load(IDataManager& manager, bool again) {
    std::string name = manager.GetName();
    LoggerSystem::LogTrace(again ? "Start ReLoad Table=%s\n" : "Start Load Table=%s\n", name.c_str());
    bool complete = again ? manager.Reload() : manager.Init();
    const std::vector<std::string>& errors = manager.GetErrors();
    // Copied on success too, since a table can load as a whole and still have faulty rows.
    m_errors.insert(m_errors.end(), errors.begin(), errors.end());
    if (complete) {
        if (!again) LoggerSystem::LogTrace("END Load Table=%s\n", name.c_str());
        return true;
    }

    // Makes sure that a failed table is named to the error handler even when its manager gave no
    // reason.
    if (errors.empty()) m_errors.push_back(name + ": not loaded");
    LoggerSystem::LogFatal(
        again ? "Reload DBSystem Failed, DBTable=%s\n" : "Init DBSystem Failed, DBTable=%s\n", name.c_str());
    // A failed load still counts as loaded when the manager holds anything, for instance rows that
    // a failed reload left in place.
    return manager.GetSize() > 0;
}

bool DBSystem::Load(const std::vector<std::unique_ptr<IDataManager>>& managers) {
    // The &= below doesn't stop at the first failure, so every manager gets its turn and every
    // fault is collected.
    bool complete = true;
    for (auto& manager : managers)
        complete &= Load(*manager, false);
    return complete;
}

void DBSystem::Verify(const std::vector<std::unique_ptr<IDataManager>>& managers) {
    if (!ReadSwitches().verify) return;
    for (auto& manager : managers) {
        if (manager->VarifyAfterLoadAll()) continue;
        m_errors.push_back(manager->GetName() + ": its rows don't fit each other");
        LoggerSystem::LogFatal("Varify DBSystem Failed, DBTable=%s\n", manager->GetName().c_str());
    }
}

void DBSystem::ShowErrors() {
    if (!m_errors.empty() && m_errorHandler) m_errorHandler(m_errors);
}

void DBSystem::OnVersionUpdateFinishedEventHandler(int event, const std::string& tag, EventParams& params) {
    // The first parameter is a number as text; "0", or text that doesn't begin with a number,
    // reloads nothing.
    if (m_pMySelf && !params.empty() && atoi(params[0].c_str()) != 0) m_pMySelf->Reload();
}

// Tables in the order of the first loading, then layouts.
bool DBSystem::ReloadNext() {
    // A new round begins: faults and result of the last one go. Later steps add to both.
    if (m_reloaded == 0) {
        m_errors.clear();
        m_isReloadComplete = true;
    }
    // Counts through the first phase, the second and then the windows. With 3 and 5 tables and
    // m_reloaded at 9, it falls to 6 and then to 1, the second window.
    size_t next = m_reloaded;
    for (const auto* phase : {&m_firstPhase, &m_secondPhase}) {
        if (next < phase->size()) {
            m_isReloadComplete &= Load(*(*phase)[next], true);
            m_reloaded++;
            return true;
        }
        next -= phase->size();
    }
    const UIWindowDataManager* windows = UIWindowDataManager::m_pMySelf;
    // The counter stays at the end, so further calls answer false until Reload sets it back.
    if (!windows || next >= windows->GetWindowNumber()) return false;
    LoadLayout(*windows->GetWindowByPos(unsigned(next)));
    m_reloaded++;
    return true;
}

void DBSystem::Reload() {
    // Goes on where earlier calls of ReloadNext stopped, and does the whole round if there were
    // none.
    while (ReloadNext()) {
    }
    m_reloaded = 0;
    // Only now are all tables new; checked midway, new rows would be compared with old ones.
    Verify(m_firstPhase);
    Verify(m_secondPhase);
    if (m_isReloadComplete) LoggerSystem::LogInfo("Reload DBSystem Success, DBSystemSize=%d\n", GetDBSize());
    ShowErrors();
}

void DBSystem::Tick() {
    for (auto& manager : m_firstPhase)
        manager->Tick();
    for (auto& manager : m_secondPhase)
        manager->Tick();
    for (auto& callback : m_tickCallbacks)
        callback();
}

void DBSystem::Destroy() {
    // Every manager is told to end while all the others still exist; only then are the objects
    // deleted.
    for (auto& manager : m_firstPhase)
        manager->Destroy();
    for (auto& manager : m_secondPhase)
        manager->Destroy();
    m_firstPhase.clear();
    m_secondPhase.clear();
    m_layouts.clear();
    m_tickCallbacks.clear();
    // The event system may already be gone when this one ends.
    if (EventSystem::m_pMySelf)
        EventSystem::m_pMySelf->UnRegisterEventHandler(EventId::kVersionUpdated,
                                                       OnVersionUpdateFinishedEventHandler);
    LoggerSystem::LogInfo("Destroy DBSystem Success\n");
}

void DBSystem::RegisterDataManager(std::unique_ptr<IDataManager> manager, bool firstPhase) {
    (firstPhase ? m_firstPhase : m_secondPhase).push_back(std::move(manager));
}

void DBSystem::RegisterUILayoutDataManager(std::unique_ptr<UILayoutDataManager> manager) {
    std::string name = manager->GetWindowName();
    // When the name is taken, emplace keeps the old entry and the new manager is destroyed, so
    // callers must not hold on to a pointer to it.
    m_layouts.emplace(name, std::move(manager));
}

// Null for an unknown window. The map keeps ownership, and the pointer holds until Destroy.
UILayoutDataManager* DBSystem::GetUILayoutDataManagerByName(const std::string& windowName) const {
    auto layout = m_layouts.find(windowName);
    return layout == m_layouts.end() ? nullptr : layout->second.get();
}

int DBSystem::GetDBSize() const {
    int size = 0;
    for (auto& manager : m_firstPhase)
        size += manager->GetSize();
    for (auto& manager : m_secondPhase)
        size += manager->GetSize();
    for (auto& [name, layout] : m_layouts)
        size += layout->GetSize();
    return size;
}
