#pragma once

#include "systems/SoundSystem.h"

// Plays a row of the sound table.
void playSound(int soundId, SoundSystem::Category category = SoundSystem::kInterface);

// What every button says when it is touched.
void playClickSound();
