#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "tables/GoodsItem.h"

// How a table file becomes records. A record is a plain struct. Its columns are listed once, in the order of
// the file, and from that list come the reader, the checker and the header line of a new file:
//
//     // What the n-th energy purchase of a day costs.                         (in a header)
//     struct BuyEnergyData : IData {
//         static const Table& table();
//         int m_nId = -1;     // which purchase
//         int m_nPrice = 0;   // in diamonds
//     };
//
//     TABLE(BuyEnergyData, "buytili") {                                        (in its source)
//         COLUMN(m_nId);
//         COLUMN(m_nPrice);
//     }
//
// A line of TableList.cpp then has it loaded with all others, and everybody finds its rows through
// TDataManager<BuyEnergyData>. A table that needs keys or look-ups of its own derives from TableRows: see
// there.
//
// The type of the field says how a column is read:
//     int, int64_t, float, double    a number; text behind it is ignored
//     bool                           a number; 0 is false
//     std::string                    a text, see size()
//     std::vector<int, float, std::string>   pieces separated by ";", see split()
//     std::vector<std::vector<int>>  lists separated by ";", their numbers by "|", see split()
//     std::vector<GoodsItem>         goods separated by ";", each "type|value|amount"
//     engine::Vec2                   "x,y"
//     std::vector<engine::Vec2>      points separated by ";"
// COLUMN_READ hands any other form to a function of the table, SKIPPED passes over a column that nobody
// reads.

// A row of a table.
struct IData {};

class Column {
public:
    enum class Type : uint8_t {
        Skipped,
        SkippedInt,
        Int,
        Int64,
        Float,
        Double,
        Bool,
        ReadNumber,
        Text,
        IntList,
        FloatList,
        TextList,
        IntLists,
        Goods,
        Point,
        PointList,
        Read,
    };

    // Reads `text` into the row. False when it isn't written as it should be; that is for the checker to say,
    // the game takes what the reader made of it. `argument` tells the columns of one reader apart.
    using Reader = bool (*)(void* row, std::string_view text, int argument);

    // Made by the macros below: `row` is any record, `field` its member.
    explicit Column(const std::string& title, Type type = Type::Skipped);
    Column(const std::string& title, Reader reader, int argument);
    Column(const std::string& title, const void* row, const int& field);
    Column(const std::string& title, const void* row, const int64_t& field);
    Column(const std::string& title, const void* row, const float& field);
    Column(const std::string& title, const void* row, const double& field);
    Column(const std::string& title, const void* row, const bool& field);
    Column(const std::string& title, const void* row, const std::string& field);
    Column(const std::string& title, const void* row, const std::vector<int>& field);
    Column(const std::string& title, const void* row, const std::vector<float>& field);
    Column(const std::string& title, const void* row, const std::vector<std::string>& field);
    Column(const std::string& title, const void* row, const std::vector<std::vector<int>>& field);
    Column(const std::string& title, const void* row, const std::vector<GoodsItem>& field);
    Column(const std::string& title, const void* row, const engine::Vec2& field);
    Column(const std::string& title, const void* row, const std::vector<engine::Vec2>& field);

    // A column is required: a row without it, or with something else than a number where one belongs, is
    // refused. An optional one may be empty, or the line may end before it; the field then keeps the value
    // that the struct gives it.
    Column& optional();
    // Optional, unless the number in the column with that title lies in the range.
    Column& requiredIf(const char* title, int from, int to);
    // For COLUMN_READ: the text must begin with a number.
    Column& numeric();
    // For COLUMN_READ: the text is a list of goods.
    Column& goods();
    // A text keeps at most size - 1 bytes, never half a character. 128 unless told otherwise.
    Column& size(int bytes);
    // Separators of a list and, where its pieces are lists or points again, inside a piece. For a single
    // point the separator of its numbers.
    Column& split(char pieces, char inside = 0);
    // Every piece of the list ends with its separator: what follows the last one is left out, unless there is
    // none at all. So "1;2;" are two pieces, and so are "1;2;3".
    Column& closed();
    // Written before a text that isn't empty: the folder of an image, for example.
    Column& prefix(const char* text);
    // The number, or each number of a list, is an id of that table; 0 and below mean none. In a list of lists
    // it is the number at `position`. Only the checker follows links.
    Column& link(const char* table, int position = 0);
    // With other columns so marked the row's key. Where none is marked, that is m_nId.
    Column& key();

private:
    friend class Table;
    friend class TableCheck;

    Column(const std::string& title, Type type, const void* row, const void* field);
    bool read(std::string_view text, void* row) const;
    bool accepts(std::string_view text) const;
    std::string write(const void* row) const;
    bool isRequired(std::string_view switchText) const;
    bool isNumber() const { return m_type >= Type::SkippedInt && m_type <= Type::ReadNumber; }

    std::string m_title;
    Type m_type;
    bool m_required = true;
    bool m_key = false;
    char m_split = ';';
    char m_splitInside = '|';
    bool m_closed = false;
    bool m_goods = false;
    int m_size = 128;
    int m_argument = 0;
    ptrdiff_t m_offset = 0;
    Reader m_reader = nullptr;
    const char* m_prefix = nullptr;
    const char* m_switch = nullptr;  // the column of requiredIf
    int m_switchFrom = 0;
    int m_switchTo = 0;
    bool m_isSwitch = false;
    const char* m_link = nullptr;
    int m_linkPosition = 0;
};

// What a program that writes tables needs to know of a column.
struct TableField {
    enum Kind { Text, Numbers, Goods };  // "Numbers": one, or a list
    std::string title;
    Kind kind = Text;
    bool whole = false;  // takes no fractions
    char closing = 0;    // ends a list that isn't empty
    std::string empty;   // stands where a row says nothing about the column
};

// The description of one table file.
class Table {
public:
    // Made by the macros below.
    Table(const char* name, std::shared_ptr<void> (*newRow)(), void (*addColumns)(Table& table));
    Column& add(const Column& column);  // to be completed before the next one is added
    void optionalBehind(int columns);   // all that were added behind the first ones are optional

    const char* name() const { return m_name; }
    // Where the file lies, below the resource folders.
    std::string path() const;
    // The titles of the columns, separated by tabs, without a line end.
    std::string header() const;
    std::vector<TableField> fields() const;

    // Both take a line without its line end and answer in words what is wrong with it, nothing when all is
    // well. What check lets pass, read can read; it costs little more than finding the tabs. `id` becomes the
    // row's id or the first number of its key; it stays where there is neither.
    std::string check(const char* line, size_t length, int& id) const;
    std::string read(const char* line, size_t length, void* row) const;  // into a fresh record of this table
    // A single field of a line; empty when the line ends before it.
    std::string_view field(std::string_view line, std::string_view title) const;

private:
    friend class TableCheck;

    template <class Take>
    std::string walk(const char* line, size_t length, Take take) const;

    const char* m_name;
    std::shared_ptr<void> (*m_newRow)();
    std::vector<Column> m_columns;
    int m_idColumn = -1;
};

template <class Row, bool (*function)(Row& row, std::string_view text, int argument)>
bool readColumn(void* row, std::string_view text, int argument) {
    return function(*static_cast<Row*>(row), text, argument);
}

// Begins the list of a record's columns; COLUMN and the others stand in its braces.
#define TABLE(Record, name) TABLE_NAMED(Record, table, name)

// For a record that two files share: `function` is the static function that answers this description.
#define TABLE_NAMED(Record, function, name)                                             \
    static void function##Columns(Table& table, const Record& row);                     \
    const Table& Record::function() {                                                   \
        static const Table table(                                                       \
            name, []() -> std::shared_ptr<void> { return std::make_shared<Record>(); }, \
            [](Table& table) { function##Columns(table, Record()); });                  \
        return table;                                                                   \
    }                                                                                   \
    static void function##Columns(Table& table, const Record& row)

#define COLUMN(field) table.add(Column(#field, &row, row.field))
// Where the title doesn't follow from the field: for the entries of an array.
#define COLUMN_AS(title, field) table.add(Column(title, &row, row.field))
// `function` is bool (Record& row, std::string_view text, int argument).
#define COLUMN_READ(title, function, argument) \
    table.add(Column(title, readColumn<std::decay_t<decltype(row)>, function>, argument))
#define SKIPPED(title) table.add(Column(title)).optional()
// Not kept, but the row is refused when no number stands there.
#define SKIPPED_NUMBER(title) table.add(Column(title, Column::Type::SkippedInt))
