#pragma once

#include <vector>

// A system of the game as the application starts it.
struct SystemEntry {
    // What the start-up writes and measures; null as long as there is nobody to write or measure.
    const char* logName;
    const char* chunk;
    bool (*start)();
};

// In the order in which the systems start.
const std::vector<SystemEntry>& systemsToStart();
// Ends those that exist, in their order.
void endSystems();

// Every frame: names what was found wrong with the tables, so that nobody plays on unaware.
void showTableErrors();
