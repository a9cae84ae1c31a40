#include "TestPaths.h"

namespace testpaths {
const char* const kSource = SOURCE_FOLDER;
const char* const kOutput = OUTPUT_FOLDER;
const char* const kBinaries = BINARY_FOLDER;
}  // namespace testpaths
