#pragma once

#include <string>

// Short sounds of windows and effects. They are silent while the player has sounds switched off.
void playClickSound();  // what every button says when it is touched
void playSoundFile(const std::string& file);
