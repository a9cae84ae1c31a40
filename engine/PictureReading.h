#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Object.h"

// How pictures come out of their files: what textures and their cache share.
namespace engine {

class Texture2D;

// What such a file holds, ready for the graphics card.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> premultiplied;
    std::string error;  // why there are no pixels
};

// Colours are multiplied by their alpha.
void premultiply(std::vector<uint8_t>& rgba);

// Any thread.
Picture readPicture(const std::string& path);
// The same for a frame in which nobody waits for the disk but a script, whose frames take no time.
Picture awaitPicture(const std::string& path);

// Textures that are shown already, but which the worker still reads, by path.
std::unordered_map<std::string, Ref<Texture2D>>& comingPictures();
// How often unused textures were dropped so far: their last use is counted in it.
unsigned purges();

}  // namespace engine
