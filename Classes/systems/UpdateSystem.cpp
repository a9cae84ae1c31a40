#include "systems/UpdateSystem.h"

#include <tinyxml2.h>

#include <cmath>
#include <filesystem>

#include "base/StringHelpers.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/View.h"
#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "systems/EngineSystem.h"
#include "systems/EventSystem.h"
#include "systems/LoggerSystem.h"
#include "systems/events/StartEvents.h"

namespace {

constexpr int kVersionFile = 10001;
constexpr float kLargestZip = 2.0f * 1024 * 1024 * 1024;  // bytes; a larger one is not downloaded

// What the download library answers when the disk is full or can't be written for another reason.
constexpr int kDownloadNotWritten[] = {23, -21};
constexpr int kContentNotWritten[] = {-4, -7, -11};

template <class... Values>
void push(int event, const Values&... values) {
    EventSystem::m_pMySelf->PushEvent(event, EventParams{_to_event_param_(values)...});
}

template <size_t Count>
bool isOneOf(const int (&codes)[Count], int code) {
    return std::find(std::begin(codes), std::end(codes), code) != std::end(codes);
}

// Three or four numbers; empty when there are fewer.
std::string fourNumbers(const std::string& version) {
    std::vector<int> numbers = parser_string_int(version, '.');
    if (numbers.size() < 3) return "";
    numbers.resize(4);
    std::string text = utility::to_string(numbers[0]);
    for (size_t i = 1; i < 4; ++i)
        text += "." + utility::to_string(numbers[i]);
    return text;
}

std::string attribute(const tinyxml2::XMLElement& element, const char* name) {
    const char* value = element.Attribute(name);
    return value ? value : "";
}

bool isSet(const std::string& value) {
    return value != "false" && value != "0";
}

}  // namespace

UpdateSystem::UpdateSystem(std::function<void()> onFailed, std::function<void()> onFinished)
    : m_onFailed(std::move(onFailed)),
      m_onFinished(std::move(onFinished)),
      m_downloads(*ferrow::CreateFerrowManager()) {}

bool UpdateSystem::Init() {
    m_downloads.SetDocumentDir(EngineSystem::GetDocumentDir());
    m_downloads.SetCallbackHandler(this);
    m_downloads.SetAppendDownLoadZip(true);
    m_downloads.SetLocation(true);
    m_downloads.Init();
    LoggerSystem::LogInfo("Init UpdateSystem Success\n");
    return true;
}

void UpdateSystem::Tick() {
    m_downloads.Tick();
}

void UpdateSystem::Destroy() {
    m_pending.clear();
    m_downloads.destroy();
    LoggerSystem::LogInfo("Destroy UpdateSystem Success\n");
}

// Which versions there are

void UpdateSystem::CheckVersion() {
    m_addresses.start(SettingKey::kUpdateServerUrl);
    tryNextAddress();
}

void UpdateSystem::CheckAgain() {
    m_addresses.goOn();
    tryNextAddress();
}

void UpdateSystem::tryNextAddress() {
    std::string address = m_addresses.next();
    if (address.empty()) {
        engine::log("UpdateSystem: no address has given a list of versions that can be used");
        if (m_onFailed) m_onFailed();
        return;
    }
    engine::log("UpdateSystem: asks %s for versions", address.c_str());
    m_downloads.DownLoadURLFile(kVersionFile, address);
}

void UpdateSystem::OnURLFileDownLoadFailedHandler(int tag, int code) {
    if (tag != kVersionFile) return;
    LoggerSystem::LogInfo("URL File DownLoad Failed, errorCode=%d", code);
    tryNextAddress();
}

void UpdateSystem::OnURLFileDownLoadSucceededHandler(int tag, const std::string& content) {
    if (tag != kVersionFile) return;
    std::vector<Versions> versions;
    if (!readVersions(content, versions)) {
        tryNextAddress();
        return;
    }
    Platform::get().logEventRecord(EventRecord::kVersionFileReceived);
    push(EventId::kVersionsReceived);

    std::stable_sort(versions.begin(), versions.end(), [](const Versions& a, const Versions& b) {
        return VersionChecker(a.version, b.version) < 0;
    });
    const std::string current = currentVersion(versions);
    m_pending.clear();
    for (const Versions& version : versions)
        if (version.needUpdate && VersionChecker(version.version, current) > 0) m_pending.push_back(version);
    offerUpdate();
}

// Every element of the second level is a version, whatever its name.
bool UpdateSystem::readVersions(const std::string& text, std::vector<Versions>& versions) {
    tinyxml2::XMLDocument file;
    if (file.Parse(text.data(), text.size()) != tinyxml2::XML_SUCCESS || !file.RootElement()) {
        engine::log("The list of versions cannot be read: %s", file.ErrorStr());
        return false;
    }
    for (auto* list = file.FirstChildElement(); list; list = list->NextSiblingElement()) {
        for (auto* element = list->FirstChildElement(); element; element = element->NextSiblingElement()) {
            Versions version;
            version.version = fourNumbers(attribute(*element, "versionId"));
            version.needUpdate = isSet(attribute(*element, "needUpdate"));
            version.zipURL = attribute(*element, "zipURL");
            version.zipMD5 = attribute(*element, "zipMD5");
            version.zipSize = utility::to_float(attribute(*element, "zipSize"));
            if (!std::isfinite(version.zipSize)) version.zipSize = 0;
            version.zipSize = std::clamp(version.zipSize, 0.0f, kLargestZip);
            version.needAppUpdate =
                element->Attribute("needAppUpdate") && isSet(attribute(*element, "needAppUpdate"));
            version.appUpdateURL = attribute(*element, "appUpdateURL");
            if (version.version.empty()) {
                engine::log("The list of versions has one without a number, in line %d",
                            element->GetLineNum());
                return false;
            }
            versions.push_back(version);
        }
    }
    return true;
}

// The package's, or what has been installed since: that is written with four numbers, and holds whatever an
// old list says. Anything else that is newer than all there is comes from damaged settings, and who believes
// it never gets an update again.
std::string UpdateSystem::currentVersion(const std::vector<Versions>& versions) {
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    std::string packaged, installed;
    settings.GetVariable(SettingKey::kPackageVersion, packaged);
    settings.GetVariable(SettingKey::kVersion, installed);
    const int newer = VersionChecker(installed, packaged);
    const bool isKnown = newer == 0 || versions.empty() || installed == fourNumbers(installed) ||
                         VersionChecker(installed, versions.back().version) <= 0;
    if (!installed.empty() && newer >= 0 && isKnown) return installed;
    if (!isKnown) engine::log("UpdateSystem: version %s does not exist", installed.c_str());
    DeleteZipFile();
    settings.SetVariable(SettingKey::kVersion, packaged);
    return packaged;
}

void UpdateSystem::offerUpdate() {
    if (m_pending.empty()) {
        if (m_onFinished) m_onFinished();
        return;
    }
    for (const Versions& version : m_pending) {
        if (!version.needAppUpdate) continue;
        m_appUpdateURL = version.appUpdateURL;
        push(EventId::kAppUpdateNeeded);
        return;
    }
    long long size = 0;
    for (const Versions& version : m_pending)
        size += static_cast<long long>(version.zipSize);
    push(EventId::kUpdateOffered, m_pending.back().version, size);
}

bool UpdateSystem::StartForceDown() {
    return engine::openPage(m_appUpdateURL);
}

// The archives

void UpdateSystem::StartUpdate() {
    if (!m_pending.empty()) downloadNext();
}

void UpdateSystem::downloadNext() {
    m_downloads.DownLoadZipFile(m_pending.front().zipURL, m_pending.front().zipMD5);
}

void UpdateSystem::OnZipFileDownLoadProgressHandler(double total, double downloaded) {
    if (total > 0.1) push(EventId::kUpdateProgress, total, downloaded);  // before that nobody knows it
}

void UpdateSystem::OnZipFileDownLoadSucceededHandler(double) {
    push(EventId::kUpdateProgress, "100");
    push(EventId::kUpdateDownloaded);
}

// What has come so far stays, and the next attempt goes on from there.
void UpdateSystem::OnZipFileDownLoadFailedHandler(int code) {
    LoggerSystem::LogInfo("Zip File DownLoad Failed, errorCode=%d", code);
    push(EventId::kUpdateDownloadFailed, isOneOf(kDownloadNotWritten, code));
}

void UpdateSystem::OnVerifyZipFileFailedHandler() {
    DeleteZipFile();
    push(EventId::kUpdateDamaged);
}

void UpdateSystem::OnUnZipStartHandler() {
    push(EventId::kUpdateUnpacking);
}

void UpdateSystem::OnUnZipFailedHandler(int code) {
    LoggerSystem::LogInfo("UnZip Failed, errorCode=%d", code);
    bool isNotWritten = isOneOf(kContentNotWritten, code);
    if (!isNotWritten) DeleteZipFile();
    push(EventId::kUpdateUnpackFailed, isNotWritten);
}

void UpdateSystem::OnUnZipSucceededHandler() {
    if (m_pending.empty()) return;
    const std::string version = m_pending.front().version;
    m_pending.erase(m_pending.begin());
    m_hasUpdated = true;
    DeleteZipFile();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kVersion, version);
    push(EventId::kInstalledVersion, version);
    if (!m_pending.empty()) {
        downloadNext();
        return;
    }
    push(EventId::kUpdateFinished);
    if (m_onFinished) m_onFinished();
}

void UpdateSystem::DeleteZipFile() {
    engine::Files::doLater([path = EngineSystem::GetDocumentDir() + "tempvemo.zip"] {
        std::error_code isMissing;
        std::filesystem::resize_file(path, 0, isMissing);
    });
}
