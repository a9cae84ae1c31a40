#pragma once

// Where tests find things on this machine. No path ends with a slash.
namespace testpaths {
extern const char* const kSource;    // the source tree
extern const char* const kOutput;    // scratch files and pictures; make a folder of your own in it
extern const char* const kBinaries;  // the build folder with the programs
}  // namespace testpaths
