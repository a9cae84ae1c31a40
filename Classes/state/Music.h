#pragma once

#include <string>

// Who starts and stops music. A place has a tune, as its row in Places.cpp says, and a battle has its own for
// as long as it lasts. The player's switches and the volume are SoundSystem's.
namespace music {

void play(const std::string& file);  // until the next of these calls
void playOfPlace();                  // of where the player is: goes on if it plays, silence if there is none
void leavePlace();                   // ends, unless the same plays where he goes

}  // namespace music
