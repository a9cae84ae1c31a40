#pragma once

#include <memory>
#include <vector>

class IDataManager;
class Table;

// A table file of the game.
struct TableEntry {
    const Table& (*describe)();
    // Null where an upper floor provides the manager.
    std::unique_ptr<IDataManager> (*create)(bool loadFromDB, bool encrypted);
};

// All tables in the order in which they are loaded: first those that the first screens need, then the others.
// A table that another one asks or completes stands before it.
const std::vector<TableEntry>& firstTables();
const std::vector<TableEntry>& secondTables();
