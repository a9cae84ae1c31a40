/*
 * Reads the list of pictures to preload and, while verification is on, refuses a row whose kind is
 * unknown or whose path is empty.
 */
#include "tables/PreloadTable.h"

#include "tables/DBSystem.h"

TABLE(PreLoadResourceItemData, "preloadresource") {
    SKIPPED_NUMBER("row");
    COLUMN(m_nKind);
    COLUMN(m_strPath);
}

int PreLoadResourceDataManager::Varify(IData* row) {
    const auto& resource = static_cast<const PreLoadResourceItemData&>(*row);
    if (!DBSystem::IsNeedVerify()) return 1;
    if ((resource.m_nKind == 0 || resource.m_nKind == 1) && !resource.m_strPath.empty()) return 1;
    RefuseBecause("the kind is neither 0 nor 1, or the path is empty");
    return 0;
}
