/*
 * Holds settings of four kinds side by side as text in one multimap and converts them to and from
 * typed values at the border. A getter looks the text up, copies it and then lets a parser read
 * the type asked for; a setter formats its value and hands it to one common routine, which changes
 * memory first and may then rewrite the file. Loading fills the same map from settings files, and
 * saving gathers the entries of one kind again and queues the text for a later write. One
 * recursive mutex guards the map, so that a locked method can call another that locks. Init must
 * come before the first lookup in a file's settings, and Destroy empties the map.
 */
#include "systems/VariableSystem.h"

#include <filesystem>
#include <optional>

#include "base/CWString.h"
#include "base/FileLoader.h"
#include "base/Parser.h"
#include "base/TextFormat.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "systems/SettingsFile.h"

using vestra_win::CWString;
using vestra_win::Parser;

namespace {

constexpr char kAccountFile[] = "account.xml";
constexpr char kMarketActivityFile[] = "marketActivity.xml";
constexpr char kSystemFile[] = "ql_resource/config/system.xml";
constexpr size_t kNameLength = 255;

using Kind = VariableSystem::ConfigType;

// Decides where a kind is read from: the writable folder or the resources. SaveConfigByType names
// the same two kinds by itself, so another kept kind has to be added in both places.
bool isKeptInFile(Kind kind) {
    return kind == Kind::Account || kind == Kind::MarketActivity;
}

// Longer names are cut, wherever they come from, so that a setting is found under the name it was given.
std::string shortName(const char* name) {
    return std::string(name, fittingLength(name, kNameLength));
}

// The whole stored text is one field.
Parser fieldOf(const std::string& text) {
    return Parser(text.c_str(), static_cast<unsigned int>(text.size()), '\0');
}

// Empty for a file that does not exist yet, nothing for one that is there but cannot be read.
std::optional<std::string> readOwnFile(const std::string& path) {
    std::error_code error;
    // With an error code, exists reports trouble by returning false instead of throwing. A path
    // that cannot be examined therefore counts as a missing file and gives empty text.
    if (!std::filesystem::exists(path, error)) return "";
    vestra_win::FileLoader file;
    // Loaded only to learn whether the file can be read; the text that is returned comes from the
    // call below.
    if (!file.load(path.c_str(), vestra_win::FileLoader::kRead)) return std::nullopt;
    return ReadTxTContent(path.c_str());
}

// The text is made at once, while the caller holds the lock, and only the writing is put off.
// Changes that follow do not get into a write that is already queued.
void writeFile(const std::string& path, const std::vector<SettingsEntry>& entries) {
    engine::Files::writeLater(path, writeSettings(entries));
}

}  // namespace

// Also covers writes that were queued after Destroy, or when Destroy was not called.
VariableSystem::~VariableSystem() {
    engine::Files::finishWriting();
}

bool VariableSystem::Init() {
    LoadConfigByType(ConfigType::Account, kAccountFile);
    LoadConfigByType(ConfigType::MarketActivity, kMarketActivityFile);
    LoadConfigByType(ConfigType::System, kSystemFile);
    // This kind has no file. The empty name makes GetConfigName answer "" for it instead of null.
    m_fileNames[ConfigType::Memory] = "";
    engine::log("VariableSystem Init Success\n");
    return true;
}

void VariableSystem::Destroy() {
    std::lock_guard guard(m_mutex);
    // Picks up account changes made with SetVariableWithoutSave. It has to come before the map is
    // cleared, since saving collects its entries from there and would otherwise write an empty
    // file.
    SaveConfigByType(ConfigType::Account);
    engine::Files::finishWriting();
    m_variables.clear();
    m_fileNames.clear();
    engine::log("VariableSystem Destroy Success\n");
}

bool VariableSystem::LoadConfigByType(ConfigType kind, const std::string& fileName) {
    std::lock_guard guard(m_mutex);
    // The map accepts equal keys, and find takes the first match. Without this, the old values
    // would stay in front of the newly loaded ones and hide them.
    forget(kind);
    m_fileNames[kind] = fileName;
    // The result is not passed on: after a failed read the kind is empty, its name is noted, and
    // the caller still gets true.
    LoadConfigFile(kind, fileName);
    return true;
}

// A null section matches the whole kind. Takes no lock itself, so the caller must hold it.
bool VariableSystem::forget(ConfigType kind, const char* section) {
    const size_t before = m_variables.size();
    for (auto it = m_variables.begin(); it != m_variables.end();) {
        const Variable& variable = it->second;
        bool isMeant = variable.kind == kind &&
                       (!section || CWString::compare(variable.section.c_str(), section, false));
        // erase invalidates the iterator but returns the next one, which is why the loop header
        // does not advance.
        it = isMeant ? m_variables.erase(it) : std::next(it);
    }
    return m_variables.size() < before;
}

// Only adds settings. Called by itself for a kind that is already loaded, it leaves the earlier
// entries in front, and find goes on returning those; LoadConfigByType clears them first.
bool VariableSystem::LoadConfigFile(ConfigType kind, const std::string& name) {
    std::lock_guard guard(m_mutex);
    engine::log("LoadConfigFile begin xxxxxxxxxxxxxx");
    std::string path = isKeptInFile(kind) ? engine::Files::get().writablePath() + name : name;
    std::optional<std::string> text =
        isKeptInFile(kind) ? readOwnFile(path) : engine::Files::get().read(name);
    if (!text) {
        engine::log("VariableSystem::LoadConfigFile---------------- find file error %s", path.c_str());
        return false;
    }
    engine::log("LoadConfigFile end xxxxxxxxxxxxxx");

    bool damaged = false;
    for (SettingsEntry& entry : readSettings(*text, damaged)) {
        // Without the value, which may be nobody else's business: the account's name, for one.
        engine::log("xxxxxxxxxxxxxx[%s]:[%s]\n", entry.section.c_str(), entry.key.c_str());
        // Equal keys are kept side by side: "volume" in section "music" and "volume" in section
        // "speech" are two entries under one key, told apart by find.
        m_variables.emplace(shortName(entry.key.c_str()),
                            Variable{kind, shortName(entry.section.c_str()), std::move(entry.value)});
    }
    if (damaged) engine::log("%s: damaged, the settings behind the damage are lost", path.c_str());
    return true;
}

// The pointer leads into m_fileNames. It holds only until the kind is loaded under another name or
// Destroy clears the names, so copy the text to keep it.
const char* VariableSystem::GetConfigName(ConfigType kind) const {
    std::lock_guard guard(m_mutex);
    auto found = m_fileNames.find(kind);
    return found == m_fileNames.end() ? nullptr : found->second.c_str();
}

// Narrows by key through the map, then goes through the equal keys for kind and section; the
// earliest match wins. The result points into the map, so the caller must hold the lock for as
// long as it uses it.
const VariableSystem::Variable* VariableSystem::find(ConfigType kind, const char* section,
                                                     const char* key) const {
    std::string wanted = shortName(section);
    auto [first, last] = m_variables.equal_range(shortName(key));
    for (auto it = first; it != last; ++it) {
        const Variable& variable = it->second;
        if (variable.kind == kind && CWString::compare(variable.section.c_str(), wanted.c_str(), false))
            return &variable;
    }
    return nullptr;
}

// An empty value counts as none.
bool VariableSystem::read(ConfigType kind, const char* section, const char* key, std::string& text) const {
    // Held until the text is copied, because another thread could erase the entry that find points
    // to. Parsing then works on the copy, without the lock.
    std::lock_guard guard(m_mutex);
    const Variable* variable = find(kind, section, key);
    if (!variable || variable->value.empty()) return false;
    text = variable->value;
    return true;
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key, bool& value) const {
    std::string text;
    // The parser is only reached when there is text, so an absent setting leaves the caller's
    // default alone. The typed getters below work the same way.
    return read(kind, section, key, text) && fieldOf(text).parser_bool_value(value);
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key, int& value) const {
    std::string text;
    return read(kind, section, key, text) && fieldOf(text).parser_int_value(value);
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key, long& value) const {
    long long number = 0;
    if (!GetVariable(kind, section, key, number)) return false;
    // Assigned only after the wider read has succeeded, which keeps the default otherwise.
    value = long(number);
    return true;
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key,
                                 long long& value) const {
    std::string text;
    return read(kind, section, key, text) && fieldOf(text).parser_int64_value(value);
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key, float& value) const {
    std::string text;
    return read(kind, section, key, text) && fieldOf(text).parser_float_value(value);
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key, char& value) const {
    std::string text;
    return read(kind, section, key, text) && fieldOf(text).parser_char_value(value);
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key,
                                 std::string& value) const {
    return read(kind, section, key, value);
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key, char* buffer,
                                 unsigned int size) const {
    std::string text;
    if (!read(kind, section, key, text)) return false;
    // A text too long for the buffer is cut and still counts as found.
    CWString::copy(buffer, text.c_str(), size);
    return true;
}

bool VariableSystem::GetVariable(ConfigType kind, const char* section, const char* key) const {
    bool value = false;
    // The result is ignored on purpose: the flag starts as false and stays so when nothing usable
    // is stored. An absent setting and a stored "0" look alike here; the overload with a value
    // tells them apart.
    GetVariable(kind, section, key, value);
    return value;
}

bool VariableSystem::store(ConfigType kind, const char* section, const char* key, const std::string& text,
                           bool save) {
    std::lock_guard guard(m_mutex);
    // Searched first because emplace would add a second entry instead of replacing. Only the value
    // changes, so a section first stored as "Sound" keeps that spelling when it is set again as
    // "sound".
    if (const Variable* variable = find(kind, section, key))
        const_cast<Variable*>(variable)->value = text;
    else
        m_variables.emplace(shortName(key), Variable{kind, shortName(section), text});
    // Still under the lock, so the file's text includes this change. Does nothing for System and
    // Memory.
    if (save) SaveConfigByType(kind);
    return true;
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, bool value) {
    return store(kind, section, key, value ? "1" : "0", true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, int value) {
    return store(kind, section, key, std::to_string(value), true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, long value) {
    return store(kind, section, key, std::to_string(value), true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, long long value) {
    return store(kind, section, key, std::to_string(value), true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, double value) {
    // Gives six digits after the point: 0.5 is stored as "0.500000", and 0.0000004 as "0.000000".
    return store(kind, section, key, std::to_string(value), true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, char value) {
    return store(kind, section, key, std::string(1, value), true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key, const char* value) {
    // Becomes a std::string on the way, so the value must not be null.
    return store(kind, section, key, value, true);
}

bool VariableSystem::SetVariable(ConfigType kind, const char* section, const char* key,
                                 const std::string& value) {
    return store(kind, section, key, value, true);
}

bool VariableSystem::SetVariableWithoutSave(ConfigType kind, const char* section, const char* key,
                                            bool value) {
    return store(kind, section, key, value ? "1" : "0", false);
}

bool VariableSystem::SetVariableWithoutSave(ConfigType kind, const char* section, const char* key,
                                            int value) {
    return store(kind, section, key, std::to_string(value), false);
}

bool VariableSystem::SetVariableWithoutSave(ConfigType kind, const char* section, const char* key,
                                            long value) {
    return store(kind, section, key, std::to_string(value), false);
}

bool VariableSystem::SetVariableWithoutSave(ConfigType kind, const char* section, const char* key,
                                            long long value) {
    return store(kind, section, key, std::to_string(value), false);
}

// Kinds other than these two fall through without a write. The target comes from the constants,
// not from the name that LoadConfigByType noted.
void VariableSystem::SaveConfigByType(ConfigType kind) {
    const std::string& folder = engine::Files::get().writablePath();
    if (kind == ConfigType::Account) SaveConfigFile(kind, folder + kAccountFile);
    if (kind == ConfigType::MarketActivity) SaveConfigFile(kind, folder + kMarketActivityFile);
}

void VariableSystem::SaveConfigFile(ConfigType kind, const std::string& path) {
    std::lock_guard guard(m_mutex);
    std::vector<SettingsEntry> entries;
    // Writes the whole kind anew, in the order of the map: sorted by key, not grouped by section.
    for (const auto& [key, variable] : m_variables) {
        if (variable.kind == kind) entries.push_back({variable.section, key, variable.value});
    }
    writeFile(path, entries);
}

void VariableSystem::ClearConfigByType(ConfigType kind) {
    if (kind == ConfigType::MarketActivity)
        ClearConfigFile(kind, engine::Files::get().writablePath() + kMarketActivityFile);
}

void VariableSystem::ClearSection(ConfigType kind, const char* section) {
    std::lock_guard guard(m_mutex);
    // The name is cut as it was when stored; a section name of 300 bytes would otherwise never
    // match its shortened form. When nothing was removed, the file is left alone.
    if (forget(kind, shortName(section).c_str())) SaveConfigByType(kind);
}

void VariableSystem::ClearConfigFile(ConfigType kind, const std::string& path) {
    // Spans both steps, so a setting stored by another thread is either cleared with the rest or
    // saved after the empty file is queued.
    std::lock_guard guard(m_mutex);
    forget(kind);  // or the next change would write them all back
    writeFile(path, {});
}
