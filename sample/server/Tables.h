#pragma once

#include <map>
#include <string>
#include <vector>

#include "records/Common.pb.h"

// The tables of the sample package, as the game reads them: the server takes from them what things cost, need
// and bring, so that both agree. Fields go by the titles in the table's first line.
class TableRow {
public:
    explicit operator bool() const { return !m_fields.empty(); }  // false: there is no such row

    std::string text(const std::string& title) const;
    double value(const std::string& title) const;  // 0 when it is empty
    int number(const std::string& title) const { return int(value(title)); }
    std::vector<int> numbers(const std::string& title) const;      // "12;15"
    std::vector<double> values(const std::string& title) const;    // "1.3;1.15"
    std::vector<PB_Reward> goods(const std::string& title) const;  // "2|0|50;6|911|3"

private:
    friend std::vector<TableRow> readTable(const std::string& name);
    std::map<std::string, std::string> m_fields;
};

std::vector<PB_Reward> parseGoods(const std::string& text);

// Who waits on the map of a stage of the journey, by the ids that the battle has for them.
std::vector<long long> monstersOf(int stageId);

// Empty, with a line in the log, when the package has no such table.
const std::vector<TableRow>& tableRows(const std::string& table);
// The first row with these values.
const TableRow& tableRow(const std::string& table, const std::map<std::string, int>& values);
inline const TableRow& tableRow(const std::string& table, int id) {
    return tableRow(table, {{"id", id}});
}
