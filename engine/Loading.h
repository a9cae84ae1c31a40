#pragma once

namespace engine {

// From now on a player watches, and no frame waits for the disk: pictures, sounds, music and letters that the
// game's font lacks appear some frames after somebody has asked for them. TextureCache::load only looks how
// large a picture is. Everything else comes out of memory: see Files::gather().
void letPicturesFollow(bool follow = true);

// Before that, and in frames that a script steps, which take no time: they always have everything at once.
bool mayWait();

}  // namespace engine
