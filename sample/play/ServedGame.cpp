/*
 * Runs the game inside this process and points it at a server program on the local machine. The
 * server starts with the constructor, the game only with start(), and end() takes the game down
 * again while the server keeps running. Both ports are read once, so a restarted server is found
 * at the same addresses.
 */
#include "sample/play/ServedGame.h"

#include <chrono>
#include <thread>

#include "app/QuillonApp.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "platform/DesktopPhone.h"
#include "systems/SettingKeys.h"

namespace {

// Scripts step frames as fast as they can; the server needs time of its own.
struct PatientApp : QuillonApp {
    void tick(float dt) override {
        QuillonApp::tick(dt);
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }
};

}  // namespace

ServedGame::ServedGame(const std::string& package, const std::string& serverProgram)
    : m_server(serverProgram), m_httpPort(m_server.httpPort()), m_pushPort(m_server.pushPort()) {
    engine::Files::get().setPackageRoot(package);
    engine::Config::get().load();
    // Set after load(), so that a stored value doesn't win.
    engine::Config::get().set(ConfigKey::kFrameRate, "30");  // those of the driver
}

ServedGame::~ServedGame() {
    end();
}

bool ServedGame::start() {
    DesktopSettings settings;
    settings.host = "127.0.0.1";
    settings.port = std::to_string(m_httpPort);
    settings.updateUrl = "http://127.0.0.1:" + settings.port + "/updates.xml";
    settings.serverListUrl = "http://127.0.0.1:" + settings.port + "/serverlist.json";
    // The phone must be in place before the app is made and launched.
    Platform::get().setPhone(std::make_unique<DesktopPhone>(settings));
    m_app = std::make_unique<PatientApp>();
    return m_app->applicationDidFinishLaunching();
}

bool ServedGame::restart() {
    end();
    return start();
}

void ServedGame::end() {
    // restart() and the destructor may both come here without a running app, for instance when
    // start() was never called.
    if (!m_app) return;
    m_app->Destroy();
    m_app = nullptr;
    Platform::get().setPhone(nullptr);
}
