#include "tables/TableList.h"

#include "tables/MediaTables.h"
#include "tables/PreloadTable.h"
#include "tables/SysLangTable.h"
#include "tables/WindowTables.h"

template <class Manager>
static std::unique_ptr<IDataManager> create(bool loadFromDB, bool encrypted) {
    return std::make_unique<Manager>(loadFromDB, encrypted);
}

// A table that TDataManager<T> holds.
template <class T>
static TableEntry rows() {
    return {&T::table, create<TDataManager<T>>};
}

// A table with a manager of its own.
template <class T, class Manager>
static TableEntry managed() {
    return {&T::table, create<Manager>};
}

const std::vector<TableEntry>& firstTables() {
    static const std::vector<TableEntry> tables = {
        managed<SysLangItemData, SysLangDataManager>(),
        managed<UIWindowItemData, UIWindowDataManager>(),
        managed<PreLoadResourceItemData, PreLoadResourceDataManager>(),
    };
    return tables;
}

const std::vector<TableEntry>& secondTables() {
    static const std::vector<TableEntry> tables = {
        rows<SoundData>(),
    };
    return tables;
}
