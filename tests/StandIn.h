#pragma once

#include "sample/play/ServerProcess.h"
#include "tests/TestPaths.h"

// A stand-in server of the test's own.
struct StandIn : ServerProcess {
    StandIn() : ServerProcess(std::string(testpaths::kBinaries) + "/standin") {}
};
