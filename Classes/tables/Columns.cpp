/*
 * Turns a line of tab-separated text into the fields of a row, driven by a table's list of
 * columns. A Column knows its title, its type and how far its field lies from the start of the
 * row, so one description serves many rows of the same struct. Table::walk splits the line and
 * pairs fields with columns by position; check and read both run on it and differ in what they do
 * with a field. Both return an empty string on success or the reason for the first refusal. fields
 * and write describe the format and its default texts.
 */
#include "tables/Columns.h"

#include "base/TextFormat.h"
#include "tables/FieldText.h"

using fieldText::nextPiece;
using fieldText::number;

// "m_nSkeletonId" is titled "skeletonId".
static std::string titleOf(const std::string& name) {
    if (name.compare(0, 2, "m_") != 0) return name;
    std::string title = name;
    size_t start = 2;
    while (start < title.size() && islower(title[start]))
        start++;
    if (start == title.size()) return title.substr(2);
    title = title.substr(start);
    title[0] = char(tolower(title[0]));
    return title;
}

// The row is a sample here: just the distance from its start to the field is kept, and read and
// write add that to the row they are given. The field must lie inside the sample row.
Column::Column(const std::string& title, Type type, const void* row, const void* field)
    : m_title(titleOf(title)),
      m_type(type),
      m_offset(static_cast<const char*>(field) - static_cast<const char*>(row)) {}

Column::Column(const std::string& title, Type type) : m_title(title), m_type(type) {}
Column::Column(const std::string& title, Reader reader, int argument)
    : m_title(title), m_type(Type::Read), m_argument(argument), m_reader(reader) {}
Column::Column(const std::string& title, const void* row, const int& field)
    : Column(title, Type::Int, row, &field) {}
Column::Column(const std::string& title, const void* row, const int64_t& field)
    : Column(title, Type::Int64, row, &field) {}
Column::Column(const std::string& title, const void* row, const float& field)
    : Column(title, Type::Float, row, &field) {}
Column::Column(const std::string& title, const void* row, const double& field)
    : Column(title, Type::Double, row, &field) {}
Column::Column(const std::string& title, const void* row, const bool& field)
    : Column(title, Type::Bool, row, &field) {}
Column::Column(const std::string& title, const void* row, const std::string& field)
    : Column(title, Type::Text, row, &field) {}
Column::Column(const std::string& title, const void* row, const std::vector<int>& field)
    : Column(title, Type::IntList, row, &field) {}
Column::Column(const std::string& title, const void* row, const std::vector<float>& field)
    : Column(title, Type::FloatList, row, &field) {}
Column::Column(const std::string& title, const void* row, const std::vector<std::string>& field)
    : Column(title, Type::TextList, row, &field) {}
Column::Column(const std::string& title, const void* row, const std::vector<std::vector<int>>& field)
    : Column(title, Type::IntLists, row, &field) {}
Column::Column(const std::string& title, const void* row, const std::vector<GoodsItem>& field)
    : Column(title, Type::Goods, row, &field) {}
Column::Column(const std::string& title, const void* row, const engine::Vec2& field)
    : Column(title, Type::Point, row, &field) {
    m_split = ',';
}
Column::Column(const std::string& title, const void* row, const std::vector<engine::Vec2>& field)
    : Column(title, Type::PointList, row, &field) {
    m_splitInside = ',';
}

Column& Column::optional() {
    m_required = false;
    return *this;
}

Column& Column::requiredIf(const char* title, int from, int to) {
    // The fixed demand is dropped so that the switch decides: the column is required while the
    // number in the column called title lies between from and to, both included. That column must
    // come earlier in the line, because walk goes from left to right.
    m_required = false;
    m_switch = title;
    m_switchFrom = from;
    m_switchTo = to;
    return *this;
}

Column& Column::numeric() {
    m_type = Type::ReadNumber;
    return *this;
}

Column& Column::goods() {
    m_goods = true;
    return *this;
}

Column& Column::size(int bytes) {
    // Counts one byte more than the text may have: with 32, a text of 32 bytes or more is cut to
    // fit in 31.
    m_size = bytes;
    return *this;
}

Column& Column::split(char pieces, char inside) {
    m_split = pieces;
    // Zero keeps the inner separator as it was, such as the comma of a point list.
    if (inside) m_splitInside = inside;
    return *this;
}

Column& Column::closed() {
    m_closed = true;
    return *this;
}

Column& Column::prefix(const char* text) {
    m_prefix = text;
    return *this;
}

Column& Column::link(const char* table, int position) {
    m_link = table;
    m_linkPosition = position;
    return *this;
}

Column& Column::key() {
    m_key = true;
    return *this;
}

Table::Table(const char* name, std::shared_ptr<void> (*newRow)(), void (*addColumns)(Table& table))
    : m_name(name), m_newRow(newRow) {
    addColumns(*this);
    auto key =
        std::find_if(m_columns.begin(), m_columns.end(), [](const Column& column) { return column.m_key; });
    // Without a key, the first column counts if it is titled "id". Of several keys the first is
    // taken, and one that isn't a plain int gives the table no id column.
    if (key == m_columns.end() && m_columns[0].m_title == "id") key = m_columns.begin();
    if (key != m_columns.end() && key->m_type == Column::Type::Int) m_idColumn = int(key - m_columns.begin());
    // Marks the columns that others name in requiredIf, so that walk remembers where their text
    // begins.
    for (const Column& column : m_columns)
        for (Column& other : m_columns)
            if (column.m_switch && other.m_title == column.m_switch) other.m_isSwitch = true;
}

Column& Table::add(const Column& column) {
    // The reference holds until the next column is added, since the list may move then; options
    // such as optional() have to be chained at once.
    return m_columns.emplace_back(column);
}

void Table::optionalBehind(int columns) {
    for (size_t i = columns; i < m_columns.size(); i++)
        m_columns[i].optional();
}

std::string Table::path() const {
    // The one table that lies elsewhere.
    if (std::string_view(m_name) == "guidePositions") return "ql_resource/guide/guidePositions.txt";
    return std::string("ql_resource/data/") + m_name + ".txt";
}

std::string Table::header() const {
    std::string line;
    for (const Column& column : m_columns) {
        if (!line.empty()) line += '\t';
        line += column.m_title;
    }
    return line;
}

std::vector<TableField> Table::fields() const {
    std::shared_ptr<void> row = m_newRow();
    std::vector<TableField> fields;
    for (const Column& column : m_columns) {
        TableField& field = fields.emplace_back();
        field.title = column.m_title;
        if (column.m_closed) field.closing = column.m_split;
        if (column.m_type == Column::Type::Goods || column.m_goods)
            field.kind = TableField::Goods;
        else if (column.isNumber() || column.m_link || column.m_type == Column::Type::IntList ||
                 column.m_type == Column::Type::IntLists)
            field.kind = TableField::Numbers;
        field.whole = column.m_type == Column::Type::Int || column.m_type == Column::Type::Int64;
        if (column.m_required) field.empty = column.write(row.get());
    }
    return fields;
}

// What a required column holds when nobody has anything to say about it. Nothing for lists: an empty field is
// refused, and no other text means "none" everywhere.
std::string Column::write(const void* row) const {
    const void* field = static_cast<const char*>(row) + m_offset;
    switch (m_type) {
        case Type::Int:
            return std::to_string(*static_cast<const int*>(field));
        case Type::Int64:
            return std::to_string(*static_cast<const int64_t*>(field));
        case Type::Float:
            // Six digits hide the rounding of a float: 0.1f gives 0.1 and not 0.100000001.
            return formatText("%.6g", *static_cast<const float*>(field));
        case Type::Double:
            return formatText("%.6g", *static_cast<const double*>(field));
        case Type::Bool:
            return *static_cast<const bool*>(field) ? "1" : "0";
        case Type::Skipped:
        case Type::Text:
            return "-";
        case Type::SkippedInt:
        case Type::ReadNumber:
            return "0";
        case Type::Point:
            return std::string("0") + m_split + "0";
        default:
            return "";
    }
}

static engine::Vec2 readPoint(std::string_view text, char separator) {
    engine::Vec2 point;
    std::string_view piece;
    if (nextPiece(text, separator, piece)) number(piece, point.x);
    if (nextPiece(text, separator, piece)) number(piece, point.y);
    return point;
}

// A piece that is no number counts as 0, so that lists that belong together stay in step.
template <class T>
static void readNumbers(std::string_view text, char separator, std::vector<T>& values) {
    std::string_view piece;
    values.reserve(1 + std::count(text.begin(), text.end(), separator));
    while (nextPiece(text, separator, piece))
        number(piece, values.emplace_back());
}

// Returns false where a needed number can't be read, and walk then treats the field as missing.
// Apart from goods, the list types append to what the field holds, so the row must be new: a
// second read would double them.
bool Column::read(std::string_view text, void* row) const {
    void* field = static_cast<char*>(row) + m_offset;
    std::string_view piece;
    int64_t whole = 0;
    if (m_closed) {
        // Drops what follows the last separator: with ';', "1;2;x" becomes "1;2;". Without a
        // separator the text stays whole.
        size_t last = text.rfind(m_split);
        if (last != std::string_view::npos) text = text.substr(0, last + 1);
    }
    switch (m_type) {
        case Type::Skipped:
            return true;
        case Type::SkippedInt:
            return number(text, whole);
        case Type::Int:
            return number(text, *static_cast<int*>(field));
        case Type::Int64:
            return number(text, *static_cast<int64_t*>(field));
        case Type::Float:
            return number(text, *static_cast<float*>(field));
        case Type::Double:
            return number(text, *static_cast<double*>(field));
        case Type::Bool:
            // Just the low byte counts: 1 and -1 are true, 0 and 256 are false.
            if (!number(text, whole)) return false;
            *static_cast<bool*>(field) = (whole & 0xFF) != 0;
            return true;
        case Type::ReadNumber: {
            double value = 0;
            if (!number(text, value)) return false;
            m_reader(row, text, m_argument);
            return true;
        }
        case Type::Text: {
            std::string& value = *static_cast<std::string*>(field);
            if (text.size() >= size_t(m_size)) text = text.substr(0, fittingLength(text, m_size - 1));
            if (m_prefix && !text.empty())
                value = m_prefix;
            else
                value.clear();
            value += text;
            return true;
        }
        case Type::IntList:
            readNumbers(text, m_split, *static_cast<std::vector<int>*>(field));
            return true;
        case Type::FloatList:
            readNumbers(text, m_split, *static_cast<std::vector<float>*>(field));
            return true;
        case Type::TextList:
            while (nextPiece(text, m_split, piece))
                static_cast<std::vector<std::string>*>(field)->emplace_back(fieldText::trim(piece));
            return true;
        case Type::IntLists:
            while (nextPiece(text, m_split, piece))
                readNumbers(piece, m_splitInside,
                            static_cast<std::vector<std::vector<int>>*>(field)->emplace_back());
            return true;
        case Type::Goods:
            *static_cast<std::vector<GoodsItem>*>(field) = utilityFun::ParseGoodsItem(text);
            return true;
        case Type::Point:
            *static_cast<engine::Vec2*>(field) = readPoint(text, m_split);
            return true;
        case Type::PointList:
            while (nextPiece(text, m_split, piece))
                static_cast<std::vector<engine::Vec2>*>(field)->push_back(readPoint(piece, m_splitInside));
            return true;
        case Type::Read:
            // What the reader returns is ignored, so it can't refuse a field.
            m_reader(row, text, m_argument);
            return true;
    }
    return false;
}

static std::string refusal(const std::string& column, size_t number, bool numeric) {
    return "column " + std::to_string(number) + " (" + column + ") is missing" +
           (numeric ? " or is no number" : "");
}

// Nearly every number does.
static bool beginsWithDigit(std::string_view text) {
    return !text.empty() && text[0] >= '0' && text[0] <= '9';
}

// Whether read will take the text as the number that belongs here.
bool Column::accepts(std::string_view text) const {
    // Parses into locals, so check can test a line without a row to fill.
    int64_t whole = 0;
    float decimal = 0;
    bool fraction = m_type == Type::Float || m_type == Type::Double || m_type == Type::ReadNumber;
    return fraction ? number(text, decimal) : number(text, whole);
}

// For a column with requiredIf from 1 to 3, a switch of 2 demands it, while 0, 4 or a text that is
// no number leaves it optional.
bool Column::isRequired(std::string_view switchText) const {
    int value = 0;
    return m_required ||
           (m_switch && number(switchText, value) && value >= m_switchFrom && value <= m_switchTo);
}

// Hands the fields that are present to take, which says whether it accepts them. A field that is
// missing or not accepted ends the walk if its column is required; otherwise the column is passed
// over. Fields behind the last column are ignored.
template <class Take>
std::string Table::walk(const char* line, size_t length, Take take) const {
    const char* const end = line + length;
    const char* at = line;
    const char* switchText = end;  // where the column begins that requiredIf names
    for (const Column& column : m_columns) {
        const char* tab = at;
        bool taken = false;  // an empty field is none, but for the text behind a tab that ends the line
        if (column.isNumber()) {
            while (tab < end && *tab != '\t')  // short: a call costs more than it saves
                tab++;
            taken = tab > at && take(column, std::string_view(at, size_t(tab - at)));
        } else if (at <= end) {
            const void* found = memchr(at, '\t', size_t(end - at));
            tab = found ? static_cast<const char*>(found) : end;
            // For "7" and a tab, at equals end and the second column takes an empty text. For "7"
            // alone, at is end + 1 and the second field is missing.
            taken = (tab > at || at == end) && take(column, std::string_view(at, size_t(tab - at)));
        }
        if (!taken) {
            // The text runs from the switch to the end of the line, past its tab, so isRequired
            // relies on number to stop behind the digits.
            if (column.isRequired(std::string_view(switchText, size_t(end - switchText))))
                return refusal(column.m_title, size_t(&column - m_columns.data()) + 1, column.isNumber());
            // Keeps at from going further than end + 1, however many columns are still to come.
            // After a refused number, tab already stands behind that field, so the next column
            // stays in step.
            tab = std::min(tab, end);  // the line may have fewer fields
        } else if (column.m_isSwitch) {
            // Just one switch is remembered, so the columns that depend on it must come before the
            // next one.
            switchText = at;
        }
        at = tab + 1;
    }
    return std::string();
}

std::string Table::check(const char* line, size_t length, int& id) const {
    std::string_view text(line, length), skipped;
    // The id is read before the walk, so a line that is refused can still be named by it.
    for (int i = 0; i < m_idColumn; i++)
        nextPiece(text, '\t', skipped);
    if (m_idColumn >= 0) number(text, id);
    // A leading digit settles it without parsing; accepts is left for text such as "-1".
    return walk(line, length, [](const Column& column, std::string_view text) {
        return !column.isNumber() || beginsWithDigit(text) || column.accepts(text);
    });
}

std::string Table::read(const char* line, size_t length, void* row) const {
    // A refusal leaves the row half filled, with the columns before the refused one already set.
    return walk(line, length,
                [row](const Column& column, std::string_view text) { return column.read(text, row); });
}

// The result points into line, so it may be used no longer than that text exists.
std::string_view Table::field(std::string_view line, std::string_view title) const {
    std::string_view text;
    for (const Column& column : m_columns) {
        if (!nextPiece(line, '\t', text)) return {};
        if (column.m_title == title) return text;
    }
    return {};
}
