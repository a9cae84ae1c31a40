#pragma once

// Where tests find things on this machine. No path ends with a slash.
namespace testpaths {
extern const char* const kSource;  // the source tree
extern const char* const
    kOutput;  // for this process alone; KEEP_TEST_OUTPUT=1 leaves files and pictures there
extern const char* const kBinaries;  // the build folder with the programs
}  // namespace testpaths
