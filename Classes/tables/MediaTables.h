#pragma once

#include "tables/TDataManager.h"

// A sound effect or a piece of music.
struct SoundData : IData {
    static const Table& table();
    int m_nId = -1;
    std::string m_strFile;
};
