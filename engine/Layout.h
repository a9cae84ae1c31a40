#pragma once

#include <functional>
#include <string>

#include "engine/Actions.h"
#include "engine/Widget.h"

namespace engine {

// Layout files describe a window: a tree of named widgets and animations that move them. Two formats with the
// same content: ".LayoutJson" for people and scripts, ".LayoutBin" for quick loading (docs/layouts.md).
namespace layout {

// Builds the widgets anew on every call. All sizes are final. Null and one log line when the file is missing
// or damaged; a single widget of an unknown class becomes a plain one and is logged.
Widget* load(const std::string& path);
// From bytes in memory; `path` names them in the log and for animations.
Widget* loadFromBytes(const std::string& bytes, const std::string& path);

// Plays an animation of the newest living widgets that were made from that file (named without its folder),
// also before they are shown. `end` runs once, after the first pass. Answers a handle for stop(); it is 0
// when the layout or the animation is unknown, which is logged, and then `end` runs in the next frame.
int play(const std::string& fileName, const std::string& animation, Action* end = nullptr);
void stop(int handle);
bool isPlaying(int handle);
// Whether play() would find it.
bool has(const std::string& fileName, const std::string& animation);

// The compact form of a JSON layout; empty and one log line when it is damaged.
std::string toBinary(const std::string& text, const std::string& path);

}  // namespace layout

}  // namespace engine
