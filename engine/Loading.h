#pragma once

#include <string>
#include <vector>

namespace engine {

// From now on nobody waits for the pixels of a picture: TextureCache::load only looks how large it is, a
// worker reads it, and it appears some frames later. For the moment from which a player watches. Frames that
// a script steps take no time: they always have their pictures.
void letPicturesFollow(bool follow = true);

// Has a worker read files that are soon needed. The system keeps them in memory then, and whoever opens one
// in the middle of a frame does not wait for the disk. Missing ones are left out. Does nothing while a script
// steps the frames.
void readAhead(const std::vector<std::string>& files);
bool isReadingAhead();

}  // namespace engine
