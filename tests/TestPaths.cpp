#include "TestPaths.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace {

char output[1024];

void removeOutput() {
    std::error_code ignored;
    std::filesystem::remove_all(output, ignored);
}

// Tests need neither a screen nor loudspeakers. They draw in their own thread: others might end just when the
// leak sanitizer looks at them.
void drawNowhere() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    setenv("LP_NUM_THREADS", "0", 0);
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);  // it is written by a thread, too
}

// Tests run side by side, each in a process of its own: each gets a folder of its own as well. Before all
// other initialisers, since tests build their paths from it in theirs.
__attribute__((constructor(101))) void prepare() {
    drawNowhere();
    std::snprintf(output, sizeof output, "%s/%d", OUTPUT_FOLDER, int(getpid()));
    std::error_code ignored;
    std::filesystem::create_directories(output, ignored);
    if (!std::getenv("KEEP_TEST_OUTPUT")) std::atexit(removeOutput);
}

}  // namespace

namespace testpaths {
const char* const kSource = SOURCE_FOLDER;
const char* const kOutput = output;
const char* const kBinaries = BINARY_FOLDER;
}  // namespace testpaths
