#include "TestPaths.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

namespace {

// Tests run side by side, each in a process of its own: each gets a folder of its own as well.
const std::string& ownFolder() {
    static const std::string* folder = [] {
        auto* name = new std::string(OUTPUT_FOLDER "/" + std::to_string(getpid()));
        std::error_code ignored;
        std::filesystem::create_directories(*name, ignored);
        if (!std::getenv("KEEP_TEST_OUTPUT")) {
            std::atexit([] {
                std::error_code error;
                std::filesystem::remove_all(ownFolder(), error);
            });
        }
        return name;
    }();
    return *folder;
}

}  // namespace

namespace testpaths {
const char* const kSource = SOURCE_FOLDER;
const char* const kOutput = ownFolder().c_str();
const char* const kBinaries = BINARY_FOLDER;
}  // namespace testpaths
