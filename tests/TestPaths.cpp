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

// Tests run side by side, each in a process of its own: each gets a folder of its own as well. Before all
// other initialisers, since tests build their paths from it in theirs.
__attribute__((constructor(101))) void makeOutput() {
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
