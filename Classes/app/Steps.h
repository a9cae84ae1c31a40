#pragma once

#include <string>
#include <vector>

// What most procedures do when they begin and end.
namespace steps {

void push(const std::vector<int>& eventIds);  // in their order
void clearBattle();                           // nobody of the last battle is left
// The tune of where the player is begins, and ends. A chunk of ProfSystem measures it.
void playMusic(const char* chunk);
void stopMusic(const char* chunk);

// Has a worker read pictures that the next screens show, and keeps them until the next call.
void loadAhead(const std::vector<std::string>& pictures);

}  // namespace steps
