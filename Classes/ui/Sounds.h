#pragma once

#include "systems/SoundSystem.h"

// Plays a row of the sound table. Answers an id for SoundSystem::StopEffctByID, or -1 when nothing is played.
int playSound(int soundId, SoundSystem::Category category = SoundSystem::kInterface);

// What every button says when it is touched.
void playClickSound();
