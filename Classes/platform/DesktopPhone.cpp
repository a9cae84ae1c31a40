/*
 * Reads a settings file of key=value lines and answers with its values what the game asks of the
 * phone. DesktopSettings::load fills the settings in, and DesktopPhone keeps a copy of them next
 * to the device's id. A request that wants an answer is turned at once into the matching call on
 * Platform, which queues it. The game therefore hears the answer at Platform's next Tick, not
 * inside its own request.
 */
#include "platform/DesktopPhone.h"

#include <filesystem>
#include <fstream>
#include <random>

#include "base/StringHelpers.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "platform/Platform.h"

namespace {

std::string trimmed(const std::string& text) {
    // The carriage return counts as blank because getline leaves it at the end of lines written on
    // Windows. For "  a b\r" the start is 2 and the last letter is at 4, so three characters
    // remain.
    size_t start = text.find_first_not_of(" \t\r");
    return start == text.npos ? "" : text.substr(start, text.find_last_not_of(" \t\r") + 1 - start);
}

// Made up at the first start and kept: servers know a device by it.
std::string deviceId() {
    const std::string path = engine::Files::get().writablePath() + "device";
    if (auto known = engine::Files::get().read(path)) return trimmed(*known);
    std::random_device random;
    // Four numbers of eight hexadecimal digits make 32 characters, and one more ends the text.
    char id[33];
    std::snprintf(id, sizeof id, "%08x%08x%08x%08x", random(), random(), random(), random());
    // A failed write costs only the memory: the id still serves this run, and the next start makes
    // another.
    if (!engine::Files::write(path, id)) engine::log("%s: cannot be written", path.c_str());
    return id;
}

}  // namespace

bool DesktopSettings::load(const std::string& file) {
    std::ifstream lines(file);
    if (!lines) {
        engine::log("%s: there is no such settings file", file.c_str());
        return false;
    }
    std::string server;
    const std::map<std::string, std::string*> keys = {
        {"package", &package},          {"server", &server},   {"update", &updateUrl},
        {"serverlist", &serverListUrl}, {"account", &account},
    };
    for (std::string line; std::getline(lines, line);) {
        line = trimmed(line);
        if (line.empty() || line[0] == '#') continue;
        // Without a "=" this is line.size(), which is reported below. The first sign splits, so a
        // value may hold more of them.
        size_t equals = std::min(line.find('='), line.size());
        auto key = keys.find(trimmed(line.substr(0, equals)));
        if (key == keys.end() || equals == line.size())
            engine::log("%s: this says nothing: %s", file.c_str(), line.c_str());
        else
            *key->second = trimmed(line.substr(equals + 1));
    }

    // Without a colon this is server.size(), which compare accepts, while npos would make it
    // throw. host:8080 splits into host and 8080; where the last colon is that of the scheme,
    // nothing is split off and the scheme picks the port.
    size_t colon = std::min(server.rfind(':'), server.size());
    if (server.compare(colon, 3, "://") == 0) colon = server.size();  // that of the scheme
    host = server.substr(0, colon);
    const char* usualPort = host.rfind("https://", 0) == 0 ? "443" : "80";
    port = colon < server.size() ? server.substr(colon + 1) : usualPort;
    // Derived after the whole file is read, so the order of its lines does not matter.
    if (updateUrl.empty()) updateUrl = serverAddress(host, port) + "/version.xml";
    if (serverListUrl.empty()) serverListUrl = serverAddress(host, port) + "/serverlist.json";
    // An empty name would become the settings file's own folder below.
    if (package.empty()) {
        engine::log("%s: it has to name the package", file.c_str());
        return false;
    }
    package = std::filesystem::absolute(file).parent_path() / package;
    return true;
}

DesktopPhone::DesktopPhone(const DesktopSettings& settings) : m_settings(settings), m_deviceId(deviceId()) {}

void DesktopPhone::call(const char* method, const Values&) {
    Platform& game = Platform::get();
    const std::string name = method;
    if (name == "initAppEnd") {
        game.onGetSdkHostSuccess(m_settings.host, m_settings.port, m_settings.updateUrl,
                                 m_settings.serverListUrl);
    } else if (name == "loginPlatform" || name == "loginAllPlatform") {
        game.onLoginResultHandler(0, 0, "0", m_settings.account, "0", "", "");
    } else if (name == "logoutAllPlatform") {
        game.onLogoutResultHandler(0, 0, "", "", "", "", "");
    } else if (name == "playVideo") {
        game.playVideoEnd();
    } else if (name == "quitPlatform") {
        game.onGameQuit(true);
    } else if (name == "closeByAndroidActvity") {
        engine::Director::get().end();
    }
}

std::string DesktopPhone::askText(const char* method) {
    return std::string(method) == "getDeviceUUID" ? m_deviceId : "";
}
