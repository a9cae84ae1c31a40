/*
 * Brings the game up to a running lobby. The constructor fills in package, settings and phone
 * before it creates the app, and the destructor destroys the app before it takes the phone away,
 * so the phone is there as long as the app is. start() does the launching and drives the frames
 * itself.
 */
#include "sample/play/Session.h"

#include "app/QuillonApp.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "platform/IPhone.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"

namespace {

struct SilentPhone : IPhone {
    void call(const char*, const Values&) override {}
    std::string askText(const char*) override { return ""; }
};

}  // namespace

Session::Session(engine::Driver& player, const std::string& package) : m_player(player) {
    engine::Files::get().setPackageRoot(package);
    engine::Config::get().load();
    engine::Config::get().set(ConfigKey::kFrameRate, "30");  // those of the driver
    Platform::get().setPhone(std::make_unique<SilentPhone>());
    m_app = std::make_unique<QuillonApp>();
}

Session::~Session() {
    m_app->Destroy();
    m_app = nullptr;
    Platform::get().setPhone(nullptr);
}

bool Session::start() {
    if (!m_app->applicationDidFinishLaunching()) return false;
    constexpr int kLoadingFrames = 4;
    m_player.frames(kLoadingFrames);
    EventSystem::m_pMySelf->PushEvent(EventId::kVersionUpdated, "0");   // replies are handled from here on
    // The empty sink swallows whatever the lobby sends while it opens. It is taken away again only
    // after the lobby has had its two frames and the close event.
    setRequestSink([](const google::protobuf::Message&, unsigned) {});  // nobody is there to answer yet
    SetActiveProcedure(Procedure::Lobby);
    m_player.frames(2);
    EventSystem::m_pMySelf->PushEvent(EventId::kCloseLobby);
    setRequestSink(nullptr);
    EventSystem::m_pMySelf->PushEvent(EventId::kRequestFinished);
    return GetRunningProcedure() == Procedure::Lobby;
}
