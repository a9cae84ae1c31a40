// Where the game begins. On a phone the activity calls this when it has loaded the library.
#include <SDL.h>
#include <google/protobuf/stubs/common.h>

#include <string>

#include "app/QuillonApp.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "platform/DesktopPhone.h"

using engine::Files;

namespace {

std::string folderOf(char* path) {
    std::string folder = path ? path : "";
    SDL_free(path);
    return folder;
}

// The settings file that is named, or else the player's own, or the one that lies beside the program.
std::string findSettings(int count, char** arguments) {
    constexpr char kName[] = "quillon.conf";
    if (count > 1) return arguments[1];
    const std::string own = Files::get().writablePath() + kName;
    return Files::get().exists(own) ? own : folderOf(SDL_GetBasePath()) + kName;
}

int run(const DesktopSettings& settings) {
    Files::get().setPackageRoot(settings.package);
    if (!engine::Config::get().load()) engine::log("%s holds no settings", settings.package.c_str());
    if (!Platform::get().hasPhone()) Platform::get().setPhone(std::make_unique<DesktopPhone>(settings));
    QuillonApp app;
    int code = app.run();
    app.Destroy();
    return code;
}

}  // namespace

extern "C" int SDL_main(int count, char* arguments[]) {
    Files::get().setWritablePath(folderOf(SDL_GetPrefPath("", "quillon")));
    DesktopSettings settings;
    int code = settings.load(findSettings(count, arguments)) ? run(settings) : 1;
    google::protobuf::ShutdownProtobufLibrary();
    return code;
}
