#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "download/IFerrowManager.h"
#include "systems/AddressSeries.h"

// Brings the resources up to date: reads which versions there are, downloads the archives that this device
// lacks, has them checked and unpacked one after the other, and notes each version as soon as its files are
// in place. The update window shows what it tells with its events, and starts or repeats it for the player.
class UpdateSystem : public ferrow::IFerrowCallbackHandler, public vestra_win::Singleton<UpdateSystem> {
public:
    // `onFailed`: no list of versions could be had. `onFinished`: everything is up to date.
    UpdateSystem(std::function<void()> onFailed, std::function<void()> onFinished);

    bool Init();
    void Tick();
    void Destroy();

    void CheckVersion();
    // The player wants another try: at the next address, since the one before may lead to a damaged archive.
    void CheckAgain();
    void StartUpdate();  // the player agrees to what kUpdateOffered has told him
    // The newest version needs another application: opens the page that offers it. False when that cannot be.
    bool StartForceDown();
    const std::string& GetAppUpdateURL() const { return m_appUpdateURL; }

    bool IsHasUpdated() const { return m_hasUpdated; }  // files have changed since Init

    void OnURLFileDownLoadFailedHandler(int tag, int code) override;
    void OnURLFileDownLoadSucceededHandler(int tag, const std::string& content) override;
    void OnZipFileDownLoadFailedHandler(int code) override;
    void OnZipFileDownLoadSucceededHandler(double size) override;
    void OnZipFileDownLoadProgressHandler(double total, double downloaded) override;
    void OnVerifyZipFileFailedHandler() override;
    void OnUnZipStartHandler() override;
    void OnUnZipFailedHandler(int code) override;
    void OnUnZipSucceededHandler() override;

private:
    struct Versions {
        std::string version;  // always four numbers: "1.0.2.0"
        bool needUpdate = false;
        std::string zipURL;
        std::string zipMD5;
        float zipSize = 0;  // bytes
        bool needAppUpdate = false;
        std::string appUpdateURL;
    };
    static bool readVersions(const std::string& text, std::vector<Versions>& versions);

    void tryNextAddress();
    std::string currentVersion(const std::vector<Versions>& versions);  // which are sorted
    void offerUpdate();
    void downloadNext();
    void DeleteZipFile();

    const std::function<void()> m_onFailed;
    const std::function<void()> m_onFinished;
    ferrow::IFerrowManager& m_downloads;
    AddressSeries m_addresses;
    std::vector<Versions> m_pending;  // in the order in which they are applied
    std::string m_appUpdateURL;
    bool m_hasUpdated = false;
};
