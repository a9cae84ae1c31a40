#pragma once

#include <initializer_list>
#include <string>
#include <vector>

// What most procedures do when they begin and end.
namespace steps {

void push(std::initializer_list<int> eventIds);  // in their order
void clearBattle();                              // nobody of the last battle is left
void playMusic(const char* chunk, const char* file);
void stopMusic(const char* chunk);

// Has a worker read pictures that the next screens show, and keeps them until the next call.
void loadAhead(const std::vector<std::string>& pictures);

}  // namespace steps
