// A floor includes only what stands below it, and of the messages only what it speaks of: this reads every
// include and names those that run upwards or cost more than they must.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "tests/TestPaths.h"

namespace fs = std::filesystem;

namespace {

const std::vector<std::string> kFloorsFromTheGround = {
    "engine", "base", "protobuf", "platform", "download", "systems", "tables",
    "state",  "ui",   "logic",    "windows",  "handlers", "app",
};

int floorOf(const std::string& folder) {
    auto it = std::find(kFloorsFromTheGround.begin(), kFloorsFromTheGround.end(), folder);
    return it == kFloorsFromTheGround.end() ? -1 : int(it - kFloorsFromTheGround.begin());
}

// Whoever includes all messages is built anew with each of them; headers only declare theirs.
bool isTooMuch(const std::string& included, bool byHeader) {
    const bool isMessage = included.find(".pb.h") != std::string::npos;
    return isMessage && (byHeader || included.rfind("PBGame", 0) == 0);
}

std::vector<std::string> wrongIncludes(const fs::path& source, int floor) {
    std::vector<std::string> found;
    std::ifstream in(source);
    std::string line;
    for (int number = 1; std::getline(in, line); ++number) {
        if (line.rfind("#include \"", 0) != 0) continue;
        std::string name = line.substr(10, line.find('"', 10) - 10);
        if (floorOf(name.substr(0, name.find('/'))) > floor || isTooMuch(name, source.extension() == ".h"))
            found.push_back(source.string() + ":" + std::to_string(number) + ": " + name);
    }
    return found;
}

}  // namespace

TEST(Floors, IncludeWhatTheyMay) {
    int files = 0;
    for (const std::string& name : kFloorsFromTheGround) {
        fs::path folder = fs::path(testpaths::kSource) / (name == "engine" ? "" : "Classes") / name;
        if (!fs::exists(folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            std::string kind = entry.path().extension();
            if (kind != ".h" && kind != ".cpp") continue;
            ++files;
            for (const std::string& line : wrongIncludes(entry.path(), floorOf(name)))
                ADD_FAILURE() << line;
        }
    }
    EXPECT_GT(files, 0);
}
