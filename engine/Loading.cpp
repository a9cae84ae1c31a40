/*
 * Reads files in a background thread and drops their contents, which leaves them to the system's
 * file cache for whoever opens them later.
 */
#include "engine/Loading.h"

#include <atomic>
#include <fstream>
#include <thread>

#include "engine/Clock.h"
#include "engine/Files.h"

namespace engine {

static std::atomic<int> g_readers{0};

void readAhead(const std::vector<std::string>& files) {
    if (Clock::isScripted()) return;
    std::vector<std::string> paths;
    for (const std::string& file : files) {
        std::string path = Files::get().fullPath(file);
        if (!path.empty()) paths.push_back(std::move(path));
    }
    if (paths.empty()) return;
    // Counted before the thread starts, so isReadingAhead() is true as soon as readAhead()
    // returns.
    ++g_readers;
    // It shares nothing with others and may outlive them.
    std::thread([paths = std::move(paths)] {
        char buffer[16384];
        for (const std::string& path : paths) {
            std::ifstream file(path, std::ios::binary);
            // The last, partial block fails the stream and ends the loop.
            while (file.read(buffer, sizeof buffer)) {
            }
        }
        --g_readers;
    }).detach();
}

bool isReadingAhead() {
    return g_readers > 0;
}

}  // namespace engine
