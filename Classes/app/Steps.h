#pragma once

#include <initializer_list>

// What most procedures do when they begin and end.
namespace steps {

constexpr char kWorldMapMusic[] = "ql_resource/media/worldmap.mp3";

void push(std::initializer_list<int> eventIds);  // in their order
void clearBattle();                              // nobody of the last battle is left
void playMusic(const char* chunk, const char* file);
void stopMusic(const char* chunk);

}  // namespace steps
