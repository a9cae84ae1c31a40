/*
 * Reads each listed table file as raw bytes, runs its lines through the same column descriptions
 * that TDataManager reads rows with, and gathers a text for everything suspicious. run goes from
 * file to line to field: checkTable cuts the lines, checkRow the fields, and checkField picks the
 * test by the type of the column. Ids of rows and links to other tables are only collected on the
 * way, since a link may point to a table further down the list; checkLinks compares them at the
 * end. writeHeaders works apart from this and replaces the first line of the files.
 */
#include "tables/TableCheck.h"

#include <filesystem>
#include <fstream>
#include <limits>
#include <sstream>

#include "protobuf/Bounds.h"
#include "tables/Columns.h"
#include "tables/FieldText.h"
#include "tables/HeroTables.h"
#include "tables/Limits.h"
#include "tables/MonsterTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillOrders.h"
#include "tables/SkillTable.h"
#include "tables/TableList.h"

using fieldText::nextPiece;
using fieldText::trim;
using Type = Column::Type;

// What the descriptions of the columns don't say

// Numbers that somebody counts to. The game stops there as well.
static const struct {
    // Compared with Table::name(), so a misspelt name switches the entry off without a word.
    const char* table;
    const char* column;
    int most;
} kLargest[] = {
    {"monster", "star", kMostStars},
    {"monster", "hpBarNumber", kMostBars},
    {"hero_max_level", "maxStar", kMostStars},
    {"maplayer", "tileCount", kMostTiles},
};

// Lists that belong together, piece by piece. When the first one is -1 or 0, the others don't count, nor do
// all of them in a skill without the effect that reads them.
static const struct {
    const char* table;
    // Titles of columns. The first one decides whether the entry is looked at; the order of the
    // others doesn't matter.
    std::vector<std::string_view> columns;
    // 0 asks for no effect. Any other value makes checkLengths take the row for a SkillItemData,
    // so it may stand only in entries for "skill".
    int effect = 0;
} kPartners[] = {
    {"skill", {"casterEffect", "casterEffectMode"}},
    {"skill", {"hitEffect", "hitEffectZMode"}},
    {"skill",
     {"buffId", "buffDuration", "buffCamp", "buffTarget", "buffShape", "buffRange"},
     eEffectType_Buff},
    {"skill",
     {"callMonsterId", "callTime", "callPosMode", "callOffset", "callCamp"},
     eEffectType_CallMonster},
    {"skill_passivity", {"bodyEffect", "bodyEffectMode", "bodyEffectBone"}},
    {"buff", {"effectId", "effectMode", "effectBone"}},
    {"buff", {"fixedAttr", "fixedValue"}},
    {"buff", {"ratioAttr", "ratioValue"}},
    {"buff", {"perSecondKind", "perSecondValue"}},
    {"hero_adv_level_up", {"itemId", "itemCount"}},
    {"spar_levle_up", {"property", "value"}},
    {"journey_single", {"storyKind", "storyId"}},
    {"journey_group_trial", {"stageId", "stageLabel", "stagePicture"}},
    {"worldmap_config", {"picture", "size"}},
    {"boss_plus", {"heroId", "bonus"}},
    {"towerdefence_monster", {"monsterId1", "position1"}},
    {"towerdefence_monster", {"monsterId2", "position2"}},
    {"towerdefence_monster", {"monsterId3", "position3"}},
    {"gift_growth_fund", {"level", "gain"}},
};

// Of those that belong together: where one is empty, the game has usual values or doesn't ask.
static const std::set<std::string_view> kMayBeEmpty = {
    "casterEffectMode", "hitEffectZMode", "buffTarget", "buffShape", "buffRange",
    "callTime",         "callPosMode",    "callOffset", "callCamp",  "bodyEffectMode",
    "bodyEffectBone",   "effectMode",     "effectBone"};

// Every row counts there, also a second one with the same key.
static const std::set<std::string_view> kKeepingAll = {"hero_union", "hero_union_define",
                                                       "hero_equipment_union", "skill_combo", "localnotify"};

// Hands over the descriptions only; create of the entries is not called, so no manager is made
// here.
template <class Action>
static void forEachTable(Action action) {
    for (const TableEntry& entry : firstTables())
        action(entry.describe());
    for (const TableEntry& entry : secondTables())
        action(entry.describe());
}

// False for a file that can't be opened; an empty one gives true and an empty text. Binary mode
// keeps CR and LF as they are on every platform, and the search for CR LF in checkTable depends on
// it.
static bool readFile(const std::string& path, std::string& text) {
    std::ifstream file(path, std::ios::binary);
    std::stringstream content;
    content << file.rdbuf();
    text = content.str();
    return bool(file);
}

// One number that fits, and nothing else.
static bool isNumber(std::string_view text, bool whole, double lowest, double highest) {
    // The copy supplies the closing zero that strtod needs and a string_view need not have. The
    // filter for whole numbers turns away "1e5" and "3.0", which strtod would accept; "1-2" gets
    // through it and fails because strtod stops at the minus. Infinity lies outside the limits,
    // and NaN fails the comparisons.
    std::string copy(trim(text));
    if (whole && copy.find_first_not_of("+-0123456789") != std::string::npos) return false;
    char* end = nullptr;
    double value = strtod(copy.c_str(), &end);
    return !copy.empty() && *end == 0 && value >= lowest && value <= highest;
}

static bool isInt(std::string_view text) {
    return isNumber(text, true, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

// The lower limit is -max() because min() of a floating type is its smallest positive normal
// value.
static bool isDecimal(std::string_view text) {
    return isNumber(text, false, -std::numeric_limits<float>::max(), std::numeric_limits<float>::max());
}

// Skills that a fighter would have to use in turn, and can't. The managers of the skills know which.
static std::vector<std::string> checkOrders(const Table& table, const void* row) {
    // The address of the description tells which type stands behind row, so table() has to return
    // the same object on every call.
    if (&table == &MonsterItemData::table()) {
        const auto& monster = *static_cast<const MonsterItemData*>(row);
        return checkSkillOrders("monsterId = " + std::to_string(monster.m_nId), monster.m_vecSkillId,
                                monster.m_vecOpeningOrder, monster.m_vecLoopOrder);
    }
    if (&table == &HeroItemData::table()) {
        const auto& hero = *static_cast<const HeroItemData*>(row);
        return checkSkillOrders("heroId = " + std::to_string(hero.m_nId),
                                {hero.m_arrSkillId.begin(), hero.m_arrSkillId.end()}, hero.m_vecOpeningOrder,
                                hero.m_vecLoopOrder);
    }
    return {};
}

const std::vector<std::string>& TableCheck::run() {
    // checkOrders depends on the skills being loaded, so this comes before the first table is
    // checked, and both managers live until run returns. With false for loadFromDB, a TDataManager
    // goes by the path of its table file.
    SkillDataManager skills(false, false);
    TDataManager<PassiveSkillData> passives(false, false);
    skills.Init();
    passives.Init();
    // Lets run be called again: keys left from the last time would make the same rows look like
    // duplicates. A reference returned earlier shows the new faults from here on.
    m_faults.clear();
    m_keys.clear();
    m_ids.clear();
    m_links.clear();
    forEachTable([this](const Table& table) { checkTable(table); });
    checkLinks();
    return m_faults;
}

void TableCheck::checkTable(const Table& table) {
    m_ids[table.name()];
    std::string text;
    if (!readFile(m_folder + "/" + table.path(), text)) return fault(table.path(), "there is no such file");

    size_t at = 0;
    for (int number = 1; at < text.size(); number++) {
        std::string place = table.path() + ", line " + std::to_string(number);
        size_t end = text.find("\r\n", at);
        if (end == std::string::npos)
            return fault(place, "the line doesn't end with CR LF, and the game leaves it out");
        std::string_view line = std::string_view(text).substr(at, end - at);
        // The 2 stands for CR and LF: 10238 bytes of text still pass, 10239 don't.
        if (line.size() + 2 > 10240) return fault(place, "the line is too long for the game");
        if (line.find('\n') != std::string_view::npos) fault(place, "there is an LF without CR");
        if (line.size() < 2) return fault(place, "the line is too short: the game stops reading here");
        if (number > 1) checkRow(table, place, line);
        at = end + 2;
    }
    if (at == 0) fault(table.path(), "the line of titles is missing");
}

void TableCheck::checkRow(const Table& table, const std::string& place, std::string_view line) {
    std::shared_ptr<void> row = table.m_newRow();
    // Has to come before checkOrders and checkLengths, which look at members that it fills. A
    // refusal doesn't end the check, so one row can bring several faults.
    std::string refusal = table.read(line.data(), line.size(), row.get());
    if (!refusal.empty()) fault(place, refusal);
    for (const std::string& wrong : checkOrders(table, row.get()))
        fault(place, wrong);
    checkLengths(table, place, line, row.get());

    // Columns marked as key form the key together; without such a mark the column titled "id" is
    // the key.
    bool named = std::any_of(table.m_columns.begin(), table.m_columns.end(),
                             [](const Column& column) { return column.m_key; });
    std::string key;
    size_t number = 0;
    std::string_view text;
    for (; nextPiece(line, '\t', text); number++) {
        if (number >= table.m_columns.size()) {
            if (!trim(text).empty()) fault(place, "there are more fields than columns");
            break;
        }
        const Column& column = table.m_columns[number];
        // An empty field is not tested by itself, and checkField relies on at least one byte when
        // it calls text.back().
        if (!text.empty())
            checkField(column, place + ", column " + std::to_string(number + 1) + " (" + column.m_title + ")",
                       text, row.get());
        if (named ? !column.m_key : column.m_title != "id") continue;
        int64_t id = 0;
        // Only the first part of the key becomes an id that links can find. With 3 and 7 in two
        // key columns, 3 goes into m_ids and the key is "3, 7", so a later row with 3 and 8 is no
        // duplicate.
        if (key.empty() && fieldText::number(text, id)) m_ids[table.name()].insert(id);
        key += (key.empty() ? "" : ", ") + std::string(text);
    }
    if (!key.empty() && !kKeepingAll.count(table.name()) && !m_keys[table.name()].insert(key).second)
        fault(place, "an earlier row has the same key, " + key + ": the game leaves this one out");
}

static size_t countPieces(std::string_view text, char separator) {
    size_t count = 0;
    for (std::string_view piece; nextPiece(text, separator, piece);)
        count++;
    return count;
}

// Numbers that are too long to count to, and lists that don't go together.
void TableCheck::checkLengths(const Table& table, const std::string& place, std::string_view line,
                              const void* row) {
    const std::string_view name = table.name();
    for (const auto& limit : kLargest) {
        int64_t value = 0;
        if (name == limit.table && fieldText::number(table.field(line, limit.column), value) &&
            value > limit.most)
            fault(place, std::string(limit.column) + " counts as " + std::to_string(limit.most) +
                             ", the most there is");
    }
    for (const auto& partners : kPartners) {
        if (name != partners.table) continue;
        const std::string_view first = trim(table.field(line, partners.columns[0]));
        // The whole field has to be "0" or "-1"; a list that merely starts with 0 is still
        // compared.
        if (first == "-1" || first == "0") continue;
        if (partners.effect) {
            const std::vector<int>& effects = static_cast<const SkillItemData*>(row)->m_vecEffectId;
            if (std::find(effects.begin(), effects.end(), partners.effect) == effects.end()) continue;
        }
        std::string lengths;
        std::set<size_t> different;
        for (const Column& column : table.m_columns) {
            const auto& columns = partners.columns;
            if (std::find(columns.begin(), columns.end(), column.m_title) == columns.end()) continue;
            const size_t length = countPieces(table.field(line, column.m_title), column.m_split);
            // The lists agree when the set ends up with one length at most. Two pieces in
            // casterEffect and one in casterEffectMode give {1, 2}, a fault; with casterEffectMode
            // empty its 0 stays out, {2} remains and the row passes.
            if (length > 0 || !kMayBeEmpty.count(column.m_title)) different.insert(length);
            lengths += (lengths.empty() ? "" : ", ") + column.m_title + " has " + std::to_string(length);
        }
        if (different.size() > 1) fault(place, "these lists belong together: " + lengths + " pieces");
    }
}

void TableCheck::checkField(const Column& column, const std::string& place, std::string_view text,
                            void* row) {
    // With ';' as m_split, "4;5" is reported, while "4;5;" and a lone "4" are not.
    if (column.m_closed && text.find(column.m_split) != std::string_view::npos &&
        text.back() != column.m_split)
        fault(place,
              std::string("the last piece needs a closing \"") + column.m_split + "\", or it is left out");
    if (column.m_link) findLinks(column, place, text);
    if (column.m_goods) checkGoods(place, text);

    switch (column.m_type) {
        case Type::Bool:
            if (!isNumber(text, true, 0, 1)) fault(place, "this is neither 0 nor 1");
            break;
        case Type::SkippedInt:
        case Type::Int:
            if (!isInt(text)) fault(place, "this is no whole number, or too large a one");
            break;
        case Type::Int64:
            // The value is compared as a double, which can't hold the largest int64_t exactly, so
            // the limits lie a little inside 2^63, about 9.223e18.
            if (!isNumber(text, true, -9.2e18, 9.2e18))
                fault(place, "this is no whole number, or too large a one");
            break;
        case Type::Float:
        case Type::Double:
        case Type::ReadNumber:
            if (!isDecimal(text)) fault(place, "this is no number");
            break;
        case Type::Text:
            // Counted in bytes, not characters: with an m_size of 32, a text of 31 bytes passes
            // and one of 32 is reported.
            if (text.size() >= size_t(column.m_size))
                fault(place, "the text is cut after " + std::to_string(column.m_size - 1) + " bytes");
            break;
        case Type::IntList:
        case Type::IntLists:
            checkNumbers(column, place, text, true);
            break;
        case Type::FloatList:
        case Type::Point:
        case Type::PointList:
            checkNumbers(column, place, text, false);
            break;
        case Type::Goods:
            checkGoods(place, text);
            break;
        case Type::Read:
            if (!column.m_reader(row, text, column.m_argument)) fault(place, "this can't be read");
            break;
        case Type::Skipped:
        case Type::TextList:
            break;
    }
}

void TableCheck::checkNumbers(const Column& column, const std::string& place, std::string_view text,
                              bool whole) {
    bool nested = column.m_type == Type::IntLists || column.m_type == Type::PointList;
    bool point = column.m_type == Type::Point || column.m_type == Type::PointList;
    std::string_view piece, number;
    int count = 0;
    auto check = [&](std::string_view value) {
        count++;
        if (!(whole ? isInt(value) : isDecimal(value)))
            fault(place, "\"" + std::string(value) + "\" is no number");
    };
    while (nextPiece(text, column.m_split, piece)) {
        if (!nested) {
            check(piece);
            continue;
        }
        // Starts anew for each piece: with ';' and ',' as separators, "10,20;30" gives 2 and then
        // 1, and the second point is reported. A single Point is counted over the whole field,
        // hence the other test after the loop.
        count = 0;
        while (nextPiece(piece, column.m_splitInside, number))
            check(number);
        if (point && count != 2) fault(place, "a point has two numbers");
    }
    if (point && !nested && count != 2) fault(place, "a point has two numbers");
}

void TableCheck::checkGoods(const std::string& place, std::string_view text) {
    // By PB_RewardType; the others are amounts of something.
    static const std::map<int, const char*> tables = {
        {5, "hero"}, {6, "item"}, {7, "equipment"}, {9, "spar"}};
    // The message below has this number in its text as well; change both together.
    static const int kLastType = 17;
    std::string_view entry, part;
    while (nextPiece(text, ';', entry)) {
        // Kept for the message, because nextPiece uses up entry while it cuts off the parts.
        std::string goods(entry);
        std::vector<int64_t> numbers;
        while (nextPiece(entry, '|', part))
            if (!isInt(part) || !fieldText::number(part, numbers.emplace_back())) numbers.clear();
        if (numbers.size() != 3 || numbers[0] < 1 || numbers[0] > kLastType) {
            fault(place, "\"" + goods + "\" is no \"type|value|amount\" with a type from 1 to 17");
            continue;
        }
        // "6|101|5" becomes a link to row 101 in item; a type without a table, such as 1, brings
        // no link.
        auto table = tables.find(int(numbers[0]));
        if (table != tables.end()) m_links.push_back({place, table->second, numbers[1]});
    }
}

void TableCheck::findLinks(const Column& column, const std::string& place, std::string_view text) {
    std::string_view piece, part;
    while (nextPiece(text, column.m_split, piece)) {
        // Cuts off parts up to the one at m_linkPosition: with ',' inside and position 1, "3,7"
        // yields 7. A piece with too few parts leaves part empty and makes no link, nor does 0 or
        // a negative number.
        for (int i = 0; i <= column.m_linkPosition; i++)
            if (!nextPiece(piece, column.m_splitInside, part)) part = {};
        int64_t id = 0;
        if (fieldText::number(part, id) && id > 0) m_links.push_back({place, column.m_link, id});
    }
}

void TableCheck::checkLinks() {
    for (const Link& link : m_links) {
        bool found = false;
        // One of the named tables is enough. A name that belongs to no table finds an empty set,
        // so the link is reported.
        std::string_view tables = link.tables, table;
        while (nextPiece(tables, ',', table))
            found |= m_ids[std::string(table)].count(link.id) > 0;
        if (!found) fault(link.place, "there is no row " + std::to_string(link.id) + " in " + link.tables);
    }
}

bool TableCheck::writeHeaders() {
    bool written = true;
    forEachTable([&](const Table& table) {
        std::string path = m_folder + "/" + table.path(), rows;
        // The old content is read in full before the ofstream empties the file. A missing file
        // leaves rows empty and gets the titles alone.
        if (readFile(path, rows)) {
            size_t end = rows.find('\n');
            // Drops the first line up to its LF; without an LF the whole content is taken for
            // titles and replaced.
            rows = end == std::string::npos ? "" : rows.substr(end + 1);
        }
        std::error_code error;
        // Passing error keeps this from throwing; a folder that couldn't be made shows when the
        // file can't be written.
        std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
        std::ofstream file(path, std::ios::binary);
        file << table.header() << "\r\n" << rows;
        // An earlier failure is kept while the other tables are still written. flush comes first
        // so that errors in writing out the buffer count too.
        written &= bool(file.flush());
    });
    return written;
}
