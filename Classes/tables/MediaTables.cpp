#include "tables/MediaTables.h"

TABLE(SoundData, "sound") {
    COLUMN(m_nId);
    COLUMN(m_strFile);
}
