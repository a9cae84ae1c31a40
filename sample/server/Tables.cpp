/*
 * Reads the game's tables, text files with tabs between the fields and the titles in the first
 * line, and turns their cells into numbers, lists and rewards. tableRow and tableRows have a table
 * read by readTable at the first question and keep it from then on. What isn't there comes back
 * empty and not as an error: an empty row, an empty text, a value of 0.
 */
#include "sample/server/Tables.h"

#include <cstdlib>
#include <sstream>

#include "PBMapDataPacket.pb.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "records/TowerDefence.pb.h"

// Empty pieces in the middle stay, one after the last separator doesn't: "1;;3;" gives "1", "" and
// "3". An empty text gives no pieces at all.
static std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, separator);)
        pieces.push_back(piece);
    return pieces;
}

std::string TableRow::text(const std::string& title) const {
    auto field = m_fields.find(title);
    return field == m_fields.end() ? "" : field->second;
}

// Text that doesn't begin with a number gives 0, as does a missing title.
double TableRow::value(const std::string& title) const {
    return std::strtod(text(title).c_str(), nullptr);
}

// Empty pieces are dropped, so "1;;3" gives two numbers and the 3 moves up to second place.
std::vector<int> TableRow::numbers(const std::string& title) const {
    std::vector<int> numbers;
    for (const std::string& piece : split(text(title), ';'))
        if (!piece.empty()) numbers.push_back(std::atoi(piece.c_str()));
    return numbers;
}

std::vector<double> TableRow::values(const std::string& title) const {
    std::vector<double> values;
    for (const std::string& piece : split(text(title), ';'))
        if (!piece.empty()) values.push_back(std::atof(piece.c_str()));
    return values;
}

std::vector<PB_Reward> TableRow::goods(const std::string& title) const {
    return parseGoods(text(title));
}

// A piece reads type|value|amount. One with another number of parts or an unknown type is left out
// silently, and the others still count.
std::vector<PB_Reward> parseGoods(const std::string& text) {
    std::vector<PB_Reward> goods;
    for (const std::string& piece : split(text, ';')) {
        std::vector<std::string> parts = split(piece, '|');
        if (parts.size() != 3 || !PB_Reward::PB_RewardType_IsValid(std::atoi(parts[0].c_str()))) continue;
        goods.emplace_back();
        goods.back().set_type(PB_Reward::PB_RewardType(std::atoi(parts[0].c_str())));
        goods.back().set_rewardvalue(std::atoi(parts[1].c_str()));
        goods.back().set_amount(std::atoi(parts[2].c_str()));
    }
    return goods;
}

// Goes from the stage to its map group, from there to the name of the map file, and lists the
// object ids in the file's order, repeats included. If the file is missing or can't be parsed, the
// list is empty.
std::vector<long long> monstersOf(int stageId) {
    constexpr size_t kHeader = 4;  // the message's length
    const int group = tableRow("journey_single", stageId).number("mapGroupId");
    const std::string name = tableRow("mapdata_monster_group", group).text("mapData");
    const auto file = engine::Files::get().read(PACKAGE_FOLDER "mapdata/" + name + ".data");
    PB_Map_DataPacket map;
    std::vector<long long> monsters;
    // The size is checked first, since substr throws when it starts past the end.
    if (!file || file->size() < kHeader || !map.ParseFromString(file->substr(kHeader))) return monsters;
    for (const PB_Map_MonsterData& monster : map.monsterdata())
        monsters.push_back(monster.objectid());
    return monsters;
}

std::vector<TableRow> readTable(const std::string& name) {
    std::vector<TableRow> rows;
    engine::Files::get().alsoReadFrom(PACKAGE_FOLDER);
    auto text = engine::Files::get().read(PACKAGE_FOLDER "data/" + name + ".txt");
    if (!text) {
        engine::log("The server misses the table %s", name.c_str());
        return rows;
    }
    std::vector<std::string> titles;
    for (std::string line : split(*text, '\n')) {
        // The carriage return goes first, so that a line with nothing else counts as empty. The
        // table ends at the first such line, even if more follow.
        if (!line.empty() && line.back() == '\r') line.pop_back();
        if (line.empty()) break;
        std::vector<std::string> fields = split(line, '\t');
        if (titles.empty()) {
            titles = fields;
            continue;
        }
        rows.emplace_back();
        // A short line leaves its last titles without a field, for which text gives an empty
        // string. Fields beyond the titles are dropped.
        for (size_t i = 0; i < std::min(titles.size(), fields.size()); i++)
            rows.back().m_fields[titles[i]] = fields[i];
    }
    return rows;
}

// A table that wasn't found is kept as an empty one and not looked for again. Adding to a map
// doesn't move its other entries, so rows handed out earlier stay where they are.
const std::vector<TableRow>& tableRows(const std::string& table) {
    static std::map<std::string, std::vector<TableRow>> tables;
    auto known = tables.find(table);
    return known != tables.end() ? known->second : tables[table] = readTable(table);
}

// The first row with all the values wins; if no values are asked for, that is the first of the
// table. The empty row is static, so callers may hold on to the reference in either case.
const TableRow& tableRow(const std::string& table, const std::map<std::string, int>& values) {
    static const TableRow none;
    for (const TableRow& row : tableRows(table)) {
        bool fits = true;
        for (auto& [title, value] : values)
            fits = fits && row.number(title) == value;
        if (fits) return row;
    }
    return none;
}
