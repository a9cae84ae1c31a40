/*
 * Keeps actions in one list until their window has shown its content or is no longer open. Both
 * cases share one selection: applyHeldBack counts all other windows as open, so only its own
 * actions fall due.
 */
#include "systems/HeldBack.h"

#include <utility>
#include <vector>

namespace {

struct Thing {
    std::string window;
    std::function<void()> apply;
};
std::vector<Thing> g_things;

}  // namespace

void holdBack(const std::string& window, std::function<void()> apply) {
    g_things.push_back({window, std::move(apply)});
}

void applyHeldBack(const std::string& window) {
    tickHeldBack([&window](const std::string& other) { return other != window; });
}

void tickHeldBack(const std::function<bool(const std::string&)>& isOpen) {
    if (g_things.empty()) return;
    // The list is divided before anything runs, so an action may hold back a new one, which waits
    // for a later call.
    std::vector<Thing> due;
    for (Thing& thing : std::exchange(g_things, {}))
        (isOpen(thing.window) ? g_things : due).push_back(std::move(thing));
    for (const Thing& thing : due)
        thing.apply();
}

void forgetHeldBack() {
    g_things.clear();
}
