#pragma once

#include "base/Singleton.h"
#include "tables/IDataManager.h"

// A picture that is in memory as long as the game runs.
struct PreLoadResourceItemData : IData {
    static const Table& table();
    int m_nKind = -1;  // 0 a sheet of sprite frames, 1 a single image
    std::string m_strPath;
};

// In the order of the file; a path may stand there twice.
class PreLoadResourceDataManager : public TableRows<PreLoadResourceItemData>,
                                   public vestra_win::Singleton<PreLoadResourceDataManager> {
public:
    using TableRows::TableRows;

    unsigned int GetPreLoadResourceNumber() const { return unsigned(m_rows.size()); }
    // Null behind the last one.
    const PreLoadResourceItemData* GetItemDataByPos(unsigned int position) const {
        return position < m_rows.size() ? &m_rows[position] : nullptr;
    }

    int Varify(IData* row) override;
};
