#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Column;
class Table;

// Looks through all tables of a package with a stricter eye than the game has: numbers with something behind
// them, texts that will be cut, lists with holes, ids that lead nowhere. For people who write tables; the
// program tablecheck prints what it finds.
class TableCheck {
public:
    // `folder` holds "ql_resource", and is where engine::Files finds the package.
    explicit TableCheck(const std::string& folder) : m_folder(folder) {}

    // "ql_resource/data/hero.txt, line 12, column 7 (avatarId): there is no row 37 in avatar", a line a
    // fault.
    const std::vector<std::string>& run();

    // Writes the line of titles into every table file. A file that isn't there is made, without rows. False
    // when a file can't be written.
    bool writeHeaders();

private:
    // An id found in a table, to be looked for in others when all are read.
    struct Link {
        std::string place;
        std::string tables;  // any of them, separated by commas
        int64_t id;
    };

    void checkTable(const Table& table);
    void checkRow(const Table& table, const std::string& place, std::string_view line);
    void checkLengths(const Table& table, const std::string& place, std::string_view line, const void* row);
    void checkField(const Column& column, const std::string& place, std::string_view text, void* row);
    // All numbers of a list whose pieces may be lists again.
    void checkNumbers(const Column& column, const std::string& place, std::string_view text, bool whole);
    void checkGoods(const std::string& place, std::string_view text);
    void findLinks(const Column& column, const std::string& place, std::string_view text);
    void checkLinks();
    void fault(const std::string& place, const std::string& problem) {
        m_faults.push_back(place + ": " + problem);
    }

    const std::string m_folder;
    std::vector<std::string> m_faults;
    std::map<std::string, std::set<std::string>> m_keys;  // of the rows of each table
    std::map<std::string, std::set<int64_t>> m_ids;       // the first part of the keys
    std::vector<Link> m_links;
};
