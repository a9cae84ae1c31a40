#include "tables/Columns.h"

#include "base/TextFormat.h"
#include "tables/FieldText.h"

using fieldText::nextPiece;
using fieldText::number;

// "m_nSkeletonId" is titled "skeletonId".
static std::string titleOf(const char* name) {
    std::string title = name;
    if (title.compare(0, 2, "m_") != 0) return title;
    size_t start = 2;
    while (start < title.size() && islower(title[start]))
        start++;
    if (start == title.size()) return title.substr(2);
    title = title.substr(start);
    title[0] = char(tolower(title[0]));
    return title;
}

Column::Column(const char* title, Type type, const void* row, const void* field)
    : m_title(titleOf(title)),
      m_type(type),
      m_offset(static_cast<const char*>(field) - static_cast<const char*>(row)) {}

Column::Column(const char* title, Type type) : m_title(title), m_type(type) {}
Column::Column(const char* title, Reader reader, int argument)
    : m_title(title), m_type(Type::Read), m_argument(argument), m_reader(reader) {}
Column::Column(const char* title, const void* row, const int& field)
    : Column(title, Type::Int, row, &field) {}
Column::Column(const char* title, const void* row, const int64_t& field)
    : Column(title, Type::Int64, row, &field) {}
Column::Column(const char* title, const void* row, const float& field)
    : Column(title, Type::Float, row, &field) {}
Column::Column(const char* title, const void* row, const double& field)
    : Column(title, Type::Double, row, &field) {}
Column::Column(const char* title, const void* row, const bool& field)
    : Column(title, Type::Bool, row, &field) {}
Column::Column(const char* title, const void* row, const std::string& field)
    : Column(title, Type::Text, row, &field) {}
Column::Column(const char* title, const void* row, const std::vector<int>& field)
    : Column(title, Type::IntList, row, &field) {}
Column::Column(const char* title, const void* row, const std::vector<float>& field)
    : Column(title, Type::FloatList, row, &field) {}
Column::Column(const char* title, const void* row, const std::vector<std::string>& field)
    : Column(title, Type::TextList, row, &field) {}
Column::Column(const char* title, const void* row, const std::vector<std::vector<int>>& field)
    : Column(title, Type::IntLists, row, &field) {}
Column::Column(const char* title, const void* row, const std::vector<GoodsItem>& field)
    : Column(title, Type::Goods, row, &field) {}
Column::Column(const char* title, const void* row, const engine::Vec2& field)
    : Column(title, Type::Point, row, &field) {
    m_split = ',';
}
Column::Column(const char* title, const void* row, const std::vector<engine::Vec2>& field)
    : Column(title, Type::PointList, row, &field) {
    m_splitInside = ',';
}

Column& Column::optional() {
    m_required = false;
    return *this;
}

Column& Column::size(int bytes) {
    m_size = bytes;
    return *this;
}

Column& Column::split(char pieces, char inside) {
    m_split = pieces;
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

bool Column::isNumber() const {
    return m_type >= Type::SkippedInt && m_type <= Type::Bool;
}

Table::Table(const char* name, std::shared_ptr<void> (*newRow)(), void (*addColumns)(Table& table))
    : m_name(name), m_newRow(newRow) {
    addColumns(*this);
}

Column& Table::add(const Column& column) {
    return m_columns.emplace_back(column);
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

bool Table::hasColumn(std::string_view title) const {
    return std::any_of(m_columns.begin(), m_columns.end(),
                       [&](const Column& column) { return column.m_title == title; });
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
    while (nextPiece(text, separator, piece))
        number(piece, values.emplace_back());
}

bool Column::read(std::string_view text, void* row) const {
    void* field = static_cast<char*>(row) + m_offset;
    std::string_view piece;
    int64_t whole = 0;
    if (m_closed) {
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
            if (!number(text, whole)) return false;
            *static_cast<bool*>(field) = (whole & 0xFF) != 0;
            return true;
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
            return m_reader(row, text, m_argument);
    }
    return false;
}

static std::string refusal(const std::string& column, size_t number, bool numeric) {
    return "column " + std::to_string(number) + " (" + column + ") is missing" +
           (numeric ? " or is no number" : "");
}

std::string Table::read(const char* line, size_t length, void* row) const {
    size_t at = 0;
    for (const Column& column : m_columns) {
        bool taken = false;
        if (at > length || (at < length && line[at] == '\t')) {
            at++;
        } else {
            // A line that ends with a tab has one more field, an empty text.
            const void* tab = memchr(line + at, '\t', length - at);
            size_t end = tab ? static_cast<const char*>(tab) - line : length;
            taken = column.read(std::string_view(line + at, end - at), row);
            at = end + 1;
        }
        if (!taken && column.m_required)
            return refusal(column.m_title, &column - m_columns.data() + 1, column.isNumber());
    }
    return m_check ? m_check(row) : std::string();
}
