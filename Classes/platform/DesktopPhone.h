#pragma once

#include <string>

#include "platform/IPhone.h"

// What a PC plays the phone's side with. docs/phone.md describes the file.
struct DesktopSettings {
    std::string package;        // the folder of the resources
    std::string host, port;     // of the login server
    std::string updateUrl;      // of the file that lists updates
    std::string serverListUrl;  // both may be several, separated by ";"
    std::string account = "guest";

    // False and a log line when the file is missing or names no package. Relative folders count from the
    // file.
    bool load(const std::string& file);
};

// Plays the phone's side on a PC, so that the same start-up runs everywhere: it knows the hosts, logs
// everybody in and out who asks, and has no video to show.
class DesktopPhone : public IPhone {
public:
    // The engine's folders are set by then.
    explicit DesktopPhone(const DesktopSettings& settings);

    void call(const char* method, const Values& values) override;
    std::string askText(const char* method) override;

private:
    const DesktopSettings m_settings;
    const std::string m_deviceId;
};
