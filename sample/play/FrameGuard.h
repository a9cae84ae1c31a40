#pragma once

#include <string>
#include <vector>

// From the end of the logos on, no frame of the game waits for the disk or the network: scripts fail where
// one does. Watches what the thread that calls this does to files in the folders, and to any connection,
// while the game makes a frame. Folders end with "/".
void watchFrames(const std::vector<std::string>& folders);

// What it has seen since the last call: a line each, with the file and what was done to it.
std::string takeFrameWaits();
