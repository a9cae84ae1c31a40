// From the first frame to the town, as a player has it: with pictures, at 60 frames a second, with a server
// on this machine. Says how long it took to the login window, which frames took longest and what was in
// memory.
#include <chrono>
#include <cstdio>
#include <thread>

#include "app/QuillonApp.h"
#include "engine/Config.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "platform/DesktopPhone.h"
#include "systems/EventSystem.h"
#include "systems/SettingKeys.h"
#include "systems/UpdateSystem.h"
#include "systems/events/StartEvents.h"
#include "tests/StandIn.h"
#include "ui/WindowManager.h"

namespace {

using Clock = std::chrono::steady_clock;

// Set by the event handlers in play and read by the stations. They are global because a station
// holds plain function pointers, which cannot capture anything.
bool g_isOffered = false;
bool g_canLogIn = false;
bool g_isLoggedIn = false;

double since(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// Now, of this process.
long megabytes() {
    // The second number in statm is the resident memory in pages. If the file cannot be opened or
    // read, the result is 0.
    long pages = 0, resident = 0;
    if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2) resident = 0;
        std::fclose(file);
    }
    // Counts pages of 4096 bytes and megabytes of a million bytes, rounded down: 50,000 pages give
    // 204.
    return resident * 4096 / 1000000;
}

const char* nameOf(Procedure procedure) {
    switch (procedure) {
        case Procedure::Logo:
            return "logos";
        case Procedure::Video:
            return "video";
        case Procedure::Update:
            return "update";
        case Procedure::CreatePlayer:
            return "a new role";
        case Procedure::Lobby:
            return "town";
        default:
            return "login";
    }
}

// Where the player looks around for a second, and what he does then.
struct Station {
    bool (*isReached)();
    void (*leave)();
};
// The order is the player's way: log in, connect to the game server, make a role if he has none,
// arrive in town. Each station is waited for before the next one is looked at.
const Station kStations[] = {
    {[] { return g_canLogIn; }, [] { Platform::get().loginPlatform(); }},
    {[] { return g_isLoggedIn; }, [] { AppServices::get().ConnectToGameServer(); }},
    {[] { return GetRunningProcedure() != Procedure::Login; },
     [] {
         // A player who already has a role passes this station without doing anything.
         if (GetRunningProcedure() != Procedure::CreatePlayer) return;
         WindowManager::m_pMySelf->GetWindowByName("CreatePlayerWindow")
             ->find("createplayer/ok")
             ->trigger(engine::TouchPhase::Ended);
     }},
    {[] { return GetRunningProcedure() == Procedure::Lobby; }, [] {}},
};

void play(const DesktopSettings& settings) {
    Platform::get().setPhone(std::make_unique<DesktopPhone>(settings));
    // The second start runs in the same process, so flags left from the first would let it rush
    // through the stations.
    g_isOffered = g_canLogIn = g_isLoggedIn = false;
    Clock::time_point start = Clock::now();
    QuillonApp app;
    if (!app.applicationDidFinishLaunching()) return;
    std::printf("systems started after %.0f ms\n", since(start) * 1000);
    EventSystem::m_pMySelf->RegisterEventHandler(
        EventId::kUpdateOffered, [](int, const std::string&, EventParams&) { g_isOffered = true; });
    EventSystem::m_pMySelf->RegisterEventHandler(
        EventId::kServerListReceived, [](int, const std::string&, EventParams&) { g_canLogIn = true; });
    EventSystem::m_pMySelf->RegisterEventHandler(
        EventId::kLoginSucceeded, [](int, const std::string&, EventParams&) { g_isLoggedIn = true; });

    struct Frame {
        double seconds;
        // Kept with the frame, because sorting by duration loses the order.
        int number;
        Procedure procedure;
    };
    std::vector<Frame> frames;
    auto frame = [&] {
        Clock::time_point begin = Clock::now();
        // Read before the step, which may change it: a frame counts for the procedure in which it
        // began.
        const Procedure procedure = GetRunningProcedure();
        engine::Director::get().step(1.0f / 60, false);
        // The time is taken before StartUpdate and before the sleep, so neither counts as part of
        // the frame. Numbers begin at 1.
        frames.push_back({since(begin), int(frames.size()) + 1, procedure});
        // The exchange clears the flag, so one offer starts one update.
        if (std::exchange(g_isOffered, false)) UpdateSystem::m_pMySelf->StartUpdate();
        // Waits for what is left of a sixtieth of a second. After a longer frame it does not wait,
        // and the lost time is not made up; the game is told 1/60 either way.
        std::this_thread::sleep_until(begin + std::chrono::microseconds(16667));
    };
    for (const Station& station : kStations) {
        while (!station.isReached())
            frame();
        // True for the first station only, as the array stands for the address of its first
        // element. The time is printed before the second of looking around.
        if (&station == kStations)
            std::printf("login window after %.2f s, %ld MB\n", since(start), megabytes());
        for (int i = 0; i < 60; ++i)
            frame();
        station.leave();
    }
    // Longest first, so the ten slowest frames are at the front and the middle element is the
    // median. Four stations with 60 frames each make at least 240 frames, enough for the ten
    // below.
    std::sort(frames.begin(), frames.end(),
              [](const Frame& a, const Frame& b) { return a.seconds > b.seconds; });
    for (size_t i = 0; i < 10; ++i)
        std::printf("  frame %d (%s): %.1f ms\n", frames[i].number, nameOf(frames[i].procedure),
                    frames[i].seconds * 1000);
    std::printf("  half of all frames: under %.1f ms\n", frames[frames.size() / 2].seconds * 1000);
    app.Destroy();
    Platform::get().setPhone(nullptr);
}

}  // namespace

int main() {
    engine::Files::get().setWritablePath(testpaths::kOutput);
    engine::Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package");
    engine::Config::get().load();
    // Set after load, so that values from the file do not replace these.
    engine::Config::get().set("ConsoleLogMode", "0");
    engine::Config::get().set("fightdisplay.open", "0");  // the first battle waits for a player
    engine::setLogSink([](const std::string&) {});

    // Serves both starts, and must exist before the settings, which take its port and addresses.
    StandIn server;
    DesktopSettings settings;
    settings.host = "127.0.0.1";
    settings.port = std::to_string(server.httpPort());
    settings.updateUrl = server.url("/updates.xml");
    settings.serverListUrl = server.url("/serverlist.json");
    std::printf("First start, with an update:\n");
    play(settings);
    std::printf("Second start:\n");
    // Same settings and same writable folder, so this start finds what the first one left there.
    play(settings);
}
