#pragma once

// How far the game counts where a table says a number: what lies beyond can't be seen. Stars end with
// protobuf/Bounds.h.

constexpr int kMostBars = 10000;  // of a boss's hit points
constexpr int kMostTiles = 200;   // of a map's layer
