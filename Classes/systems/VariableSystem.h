#pragma once

#include <map>
#include <mutex>
#include <string>

#include "base/Singleton.h"

// The store of named settings: small typed values, each found by its kind, its section and its key. Sections
// are compared without regard to letter case, keys exactly. Settings that several files use are named in
// systems/SettingKeys.h; those names can stand in place of the three parts.
class VariableSystem : public vestra_win::Singleton<VariableSystem> {
public:
    enum class ConfigType : int {
        System = 1,          // packaged with the resources; changes stay in memory
        Account = 2,         // "account.xml" among the writable files, rewritten at every change
        Memory = 3,          // lasts as long as the program: flags that its parts leave for each other
        MarketActivity = 4,  // "marketActivity.xml", likewise rewritten at every change
    };

    struct Setting {
        ConfigType kind;
        const char* section;
        const char* key;
    };

    ~VariableSystem();

    bool Init();  // a file that is missing or damaged only leaves its settings out
    void Tick() {}
    void Destroy();

    // False, and the value stays as it was, when the setting is absent, empty or of another type: set the
    // default first. The text buffer gets at most size - 1 bytes and a terminating zero.
    bool GetVariable(ConfigType kind, const char* section, const char* key, bool& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, int& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, long& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, long long& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, float& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, char& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, std::string& value) const;
    bool GetVariable(ConfigType kind, const char* section, const char* key, char* buffer,
                     unsigned int size) const;
    template <class T>
    bool GetVariable(const Setting& setting, T& value) const {
        return GetVariable(setting.kind, setting.section, setting.key, value);
    }

    // The setting as a flag, false when absent.
    bool GetVariable(ConfigType kind, const char* section, const char* key) const;
    bool GetVariable(const Setting& setting) const {
        return GetVariable(setting.kind, setting.section, setting.key);
    }

    // Always true. A worker writes the file of the kind at once; the game does not wait for the disk.
    bool SetVariable(ConfigType kind, const char* section, const char* key, bool value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, int value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, long value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, long long value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, double value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, char value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, const char* value);
    bool SetVariable(ConfigType kind, const char* section, const char* key, const std::string& value);
    template <class T>
    bool SetVariable(const Setting& setting, const T& value) {
        return SetVariable(setting.kind, setting.section, setting.key, value);
    }

    // For several changes in a row: the file is only written by SaveConfigWithTypeByManually, or by the next
    // SetVariable of that kind.
    bool SetVariableWithoutSave(ConfigType kind, const char* section, const char* key, bool value);
    bool SetVariableWithoutSave(ConfigType kind, const char* section, const char* key, int value);
    bool SetVariableWithoutSave(ConfigType kind, const char* section, const char* key, long value);
    bool SetVariableWithoutSave(ConfigType kind, const char* section, const char* key, long long value);
    void SaveConfigWithTypeByManually(ConfigType kind) { SaveConfigByType(kind); }

    // Only MarketActivity can be cleared: its settings are gone, and its file is empty.
    void ClearConfigByType(ConfigType kind);
    void ClearConfigFile(ConfigType kind, const std::string& path);

    // Forgets what a section holds, in memory and in the file.
    void ClearSection(ConfigType kind, const char* section);

    // Replaces the settings of a kind by those of a file, and remembers the file's name.
    bool LoadConfigByType(ConfigType kind, const std::string& fileName);
    bool LoadConfigFile(ConfigType kind, const std::string& name);

    void SaveConfigByType(ConfigType kind);
    void SaveConfigFile(ConfigType kind, const std::string& path);

    // Agreed with callers elsewhere
    void UnLoadConfigByType(ConfigType kind) {}        // settings last as long as the program
    const char* GetConfigName(ConfigType kind) const;  // null for a kind never loaded

private:
    struct Variable {
        ConfigType kind;
        std::string section;
        std::string value;
    };

    const Variable* find(ConfigType kind, const char* section, const char* key) const;
    bool read(ConfigType kind, const char* section, const char* key, std::string& text) const;
    bool store(ConfigType kind, const char* section, const char* key, const std::string& text, bool save);
    // All settings of the kind, or those of one section. False when there are none.
    bool forget(ConfigType kind, const char* section = nullptr);

    std::map<ConfigType, std::string> m_fileNames;
    std::multimap<std::string, Variable> m_variables;  // by key; equal keys in the order they came
    mutable std::recursive_mutex m_mutex;              // the phone's side asks from its own threads
};
