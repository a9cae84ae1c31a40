#include "tables/DBSystem.h"

// TABLE_KEY and LOCAL_DATA_KEY are settings of the build; see CMakeLists.txt.

std::string DBSystem::GetEncryptionKey() {
    return TABLE_KEY;
}

std::string DBSystem::GetLocalDataEncryptionKey() {
    return LOCAL_DATA_KEY;
}
