#pragma once

#include <functional>
#include <string>

namespace engine {

// Writes one line to the console, on a phone to its log. Callable from any thread and before anything else
// exists. The format is printf's and always a literal: texts from files, players or servers go in as
// arguments, never as format.
void log(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Hands every line to `sink` as well (without line break); an empty function ends that. Tests look for
// messages with it, the game keeps them in its log file.
void setLogSink(std::function<void(const std::string& line)> sink);

}  // namespace engine
