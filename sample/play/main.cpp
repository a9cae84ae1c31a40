// Plays scripts: player --package FOLDER --out FOLDER [--slow SECONDS] SCRIPT.txt
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/Files.h"
#include "engine/Log.h"
#include "sample/play/FrameGuard.h"
#include "sample/play/OwnServer.h"
#include "sample/play/ServedGame.h"
#include "sample/play/Session.h"

using engine::Files;

static std::string absolute(const std::string& path) {
    // Given a null buffer, realpath() allocates the result, which has to be freed here. It returns
    // null for a path that doesn't exist; the path then stays as it was given, and free() accepts
    // the null.
    char* full = realpath(path.c_str(), nullptr);
    std::string result = full ? full : path;
    std::free(full);
    return result;
}

// A path without a slash comes back whole, because substr() takes npos as "up to the end".
static std::string folderOf(const std::string& path) {
    return path.substr(0, path.rfind('/'));
}

namespace {

// The check for leaks at the program's end stumbles over threads that are just ending: those of the drawing
// context and of workers have gone when their number stays the same.
void waitForEndingThreads() {
    // Linux keeps one entry in this folder for each thread of the process.
    const auto threads = [] {
        const std::filesystem::directory_iterator all("/proc/self/task");
        return std::distance(begin(all), end(all));
    };
    auto before = threads();
    // Five equal counts in a row are needed, about 20 ms of quiet. After 200 tries, some 0.8 s, it
    // gives up, so a thread that stays can't hold up the exit.
    for (int same = 0, tries = 0; same < 5 && tries < 200; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
        const auto now = threads();
        same = now == before ? same + 1 : 0;
        before = now;
    }
}

// Whatever way main() is left.
struct LastWait {
    ~LastWait() { waitForEndingThreads(); }
};

}  // namespace

int main(int count, char** arguments) {
    // Declared first and therefore destroyed last, after the player, the game and the server below
    // have ended their threads.
    const LastWait lastWait;
    std::string package, out, script;
    float slowest = 0;  // reply
    for (int i = 1; i < count; ++i) {
        std::string word = arguments[i];
        if (word == "--package" && i + 1 < count)
            package = absolute(arguments[++i]) + "/";
        else if (word == "--out" && i + 1 < count)
            out = arguments[++i];
        else if (word == "--slow" && i + 1 < count)
            slowest = std::strtof(arguments[++i], nullptr);
        else
            script = absolute(word);
    }
    if (package.empty() || out.empty() || script.empty()) {
        std::fputs("player --package FOLDER --out FOLDER [--slow SECONDS] SCRIPT.txt\n", stderr);
        return 2;
    }
    // Never on the player's own screen, and silent.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // SDL reads these variables when it is initialised, so they have to be set before the driver
    // is created.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("TZ", "UTC", 1);  // scripts name hours
    std::string name = script.substr(script.rfind('/') + 1);
    std::string pictures = out + "/" + name.substr(0, name.rfind('.'));
    // Pictures of an earlier run must not mix with the new ones. For "hello.txt" the folder is
    // "hello" in the output folder.
    Files::removeTree(pictures);
    Files::makeFolder(pictures + "/files");
    // absolute() can only resolve a folder that exists, so this comes after makeFolder().
    Files::get().setWritablePath(absolute(pictures) + "/files/");

    Files::get().alsoReadFrom(folderOf(script));

    watchFrames({package, Files::get().writablePath(), "/usr/share/fonts/"});
    std::mutex earlyLock;
    std::vector<std::string> earlyLog;
    // Lines logged during the start come before there is a PlayScript. They are kept, under a lock
    // in case other threads log, and handed to lookForGap() further down.
    engine::setLogSink([&](const std::string& line) {
        const std::lock_guard<std::mutex> guard(earlyLock);
        earlyLog.push_back(line);
    });
    engine::Driver player;
    player.setDrawing(false);
    std::unique_ptr<Session> session;
    std::unique_ptr<ServedGame> game;
    if (PlayScript::wantsWholeGame(script)) {
        // /proc/self/exe leads to the running program, so the server is found next to it whatever
        // the current folder is.
        game = std::make_unique<ServedGame>(package, folderOf(absolute("/proc/self/exe")) + "/standin");
        if (!game->start()) return 1;
    } else {
        session = std::make_unique<Session>(player, package);
        if (!session->start()) return 1;
    }
    std::string scripts = folderOf(script);
    OwnServer server(SERVER_FOLDER "/");
    PlayScript play(player, {scripts + "/states", scripts + "/replies", pictures}, &server);
    {
        const std::lock_guard<std::mutex> guard(earlyLock);
        for (const std::string& line : earlyLog)
            play.lookForGap(line);
    }
    if (game) play.playWholeGame(*game);
    if (slowest > 0) play.answerSlowly(slowest);
    bool good = play.run(script);
    std::string waits = takeFrameWaits();
    if (!waits.empty()) waits = name + ": frames have waited for the disk or the network:\n" + waits;
    // A failed script is reported before waiting frames, but either of them makes the exit code 1.
    // Code 2 is kept for wrong arguments.
    std::string result = !good            ? play.failure()
                         : !waits.empty() ? waits
                                          : name + ": good. Pictures lie in " + pictures;
    std::printf("%s\n", result.c_str());
    Files::write(pictures + "/result.txt", result + "\n");
    return good && waits.empty() ? 0 : 1;
}
