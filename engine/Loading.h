#pragma once

namespace engine {

// From now on a player watches, and no frame waits for the disk: pictures, sounds, music and letters that the
// game's font lacks appear some frames after somebody has asked for them. TextureCache::load only looks how
// large a picture is. Everything else comes out of memory: see Files::gather().
void letPicturesFollow(bool follow = true);

// When Files::gather() has found an update's files: pictures that are no longer the same are read anew by
// whoever asks for them from now on. The others stay.
void forgetReplacedPictures();

// Before that, and in frames that a script steps, which take no time: they always have everything at once.
bool mayWait();

}  // namespace engine
