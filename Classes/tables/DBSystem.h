#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "base/StreamCipher.h"
#include "systems/EventSystem.h"

class IDataManager;
class Table;
class UILayoutDataManager;
struct UIWindowItemData;

// The system that owns all static tables. The texts, the list of windows and what the first screens need are
// loaded at once (Init), everything else on the application's third frame (Init_SeconData), and all of it
// again when an update has brought new files. TableList.cpp names the tables.
//
// A table that is missing or damaged stops nothing: it is named in the log and through the error handler, and
// all others are loaded.
class DBSystem : public vestra_win::Singleton<DBSystem> {
public:
    // Scrambled files are read with `tableKey`; the game passes none and uses the key of the build.
    explicit DBSystem(const std::string& tableKey = GetEncryptionKey());
    ~DBSystem();

    // Some tables belong to managers of upper floors, and so do the managers of the player's state that are
    // made together with the tables. The application names them here before Init. State managers are made in
    // the order in which they were added, and live on when this system ends.
    using TableCreator = std::function<std::unique_ptr<IDataManager>(bool loadFromDB, bool encrypted)>;
    void ProvideTable(const std::string& name, TableCreator creator) {
        m_creators[name] = std::move(creator);
    }
    void ProvideState(std::function<void()> create) { m_states.push_back(std::move(create)); }
    // Called once, when the tables of the second phase are there.
    void CallWhenLoaded(std::function<void()> action) { m_whenLoaded.push_back(std::move(action)); }

    // Told after each phase and reload what was wrong with the tables, a line a fault, so that it can be
    // shown.
    using ErrorHandler = std::function<void(const std::vector<std::string>& errors)>;
    void SetErrorHandler(ErrorHandler handler) { m_errorHandler = std::move(handler); }
    const std::vector<std::string>& GetErrors() const { return m_errors; }  // of the last phase or reload

    // 0 when a table could not be loaded at all. Without those of the first phase the game can't go on;
    // faults in single rows and missing layouts are only reported.
    int Init();
    int Init_SeconData();
    void Tick();
    void Destroy();

    // For a manager without a table file, which no list names: it is loaded, ticked and destroyed with the
    // others of its phase. A state manager's creator may call this.
    void RegisterDataManager(std::unique_ptr<IDataManager> manager, bool firstPhase);
    void AddTickCallback(std::function<void()> callback) { m_tickCallbacks.push_back(std::move(callback)); }

    // The first layout registered for a window stays.
    void RegisterUILayoutDataManager(std::unique_ptr<UILayoutDataManager> manager);
    UILayoutDataManager* GetUILayoutDataManagerByName(const std::string& windowName) const;

    int GetDBSize() const;  // bytes, roughly

    // Whether rows and tables are checked for sense, not only for form.
    static bool IsNeedVerify();

    // From the settings of the build; they never lie in the source tree.
    static std::string GetEncryptionKey();  // tables and layouts

    // Turns a scrambled table file into its text. False for a file too short to be one.
    static bool CryptoBuffer(std::string& content);
    // Scrambles and unscrambles layouts.
    static void XORBuffer(const std::string& key, std::string& data);

    // Loads one more table or layout again, ahead of the event below, which then has less to do: so the
    // picture does not stand still for long. False when there is none left. Meanwhile some tables are old.
    bool ReloadNext();
    // Event 12: the update is over. Loads everything again when it has changed any file.
    static void OnVersionUpdateFinishedEventHandler(int event, const std::string& tag, EventParams& params);

    // Agreed with callers elsewhere
    static std::string GetLocalDataEncryptionKey();  // the player's data on this device
    // Packed tables and layouts don't exist in this build: always false.
    static bool LoadDBTable(const std::string& name, std::string& content) { return false; }
    static bool LoadUIDBTable(const std::string& name, std::string& content) { return false; }

private:
    struct Switches {
        bool loadFromDB;
        bool encrypted;
        bool verify;
        bool layoutEveryTime;
    };

    static Switches ReadSwitches();
    void CreateTables(bool firstPhase);
    void LoadLayouts();
    void LoadLayout(const UIWindowItemData& window);
    void Reload();
    // What these find wrong joins the errors. Load answers whether anything of the table is there.
    bool Load(IDataManager& manager, bool again);
    bool Load(const std::vector<std::unique_ptr<IDataManager>>& managers);
    void Verify(const std::vector<std::unique_ptr<IDataManager>>& managers);
    void ShowErrors();

    Crypt m_cipher;
    std::vector<std::unique_ptr<IDataManager>> m_firstPhase;
    std::vector<std::unique_ptr<IDataManager>> m_secondPhase;
    std::map<std::string, std::unique_ptr<UILayoutDataManager>> m_layouts;
    std::vector<std::function<void()>> m_tickCallbacks;

    std::map<std::string, TableCreator> m_creators;
    std::vector<std::function<void()>> m_states;
    std::vector<std::function<void()>> m_whenLoaded;
    ErrorHandler m_errorHandler;
    std::vector<std::string> m_errors;
    size_t m_reloaded = 0;  // by ReloadNext
    bool m_isReloadComplete = true;
};
