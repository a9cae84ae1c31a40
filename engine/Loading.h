#pragma once

namespace engine {

// From now on nobody waits for the pixels of a picture: TextureCache::load only looks how large it is, a
// worker reads it, and it appears some frames later. For the moment from which a player watches. Frames that
// a script steps take no time: they always have their pictures.
void letPicturesFollow(bool follow = true);

}  // namespace engine
