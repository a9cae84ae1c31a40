/*
 * Runs compact sources as a small language with loops, conditions, names and kinds, and turns them
 * into rows of tables. runLine sends each line to a loop, a definition, a list or, through use, to
 * a table, a map or a kind, whose lines come back through runLines. Early runs only gather names
 * and kinds; the last one, marked by m_last, insists on known names and keeps the rows, so run has
 * to come before write. A bad line throws a Fault, which is collected in m_faults while the other
 * lines go on.
 */
#include "Compiler.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "tables/TableList.h"

namespace tablec {

Compiler::Compiler() {
    for (const auto* tables : {&firstTables(), &secondTables()})
        for (const TableEntry& entry : *tables) {
            const Table& table = entry.describe();
            m_targets[table.name()] = {&table, table.fields(), {}};
        }
}

bool Compiler::run(const std::vector<std::string>& files) {
    m_last = false;
    // runOnce empties m_defined, so the sizes of two whole runs are compared. With 40 names in the
    // first run and 40 in the second the loop ends, and the third run makes the rows. Even without
    // any names one early run takes place, which makes kinds known to lines that stand before
    // them.
    size_t known = 0;
    do {
        known = m_defined.size();
        runOnce(files);
    } while (m_defined.size() > known);
    m_last = true;
    runOnce(files);
    return m_faults.empty();
}

void Compiler::runOnce(const std::vector<std::string>& files) {
    // Faults of early runs are dropped here, as later names may cure them. m_ids, m_goods and
    // m_kinds stay, because a line may need what a later line defined in the run before.
    m_faults.clear();
    m_defined.clear();
    m_maps.clear();
    m_sums.clear();
    Names names(&m_ids);
    for (const std::string& file : files) {
        try {
            runLines(lines::readFile(file), names);
        } catch (const std::runtime_error& fault) {
            m_faults.push_back(fault.what());
        }
    }
    // A sum is complete only after the last file, so lines see the total of the run before. "sum
    // crowd = 3" and "sum crowd = 4" make crowd 7 for the next run.
    for (const auto& [name, sum] : m_sums)
        m_ids.set(name, sum);
}

// One bad line costs only itself.
void Compiler::runLines(const std::vector<Line>& lines, Names& names) {
    for (const Line& line : lines) {
        try {
            runLine(line, names);
        } catch (const Fault& fault) {
            m_faults.push_back(fault.what());
        }
    }
}

void Compiler::runLine(const Line& line, Names& names) {
    std::vector<Word> words = lines::words(line);
    // The first word is filled in too, so the name of a table or kind may come from a loop.
    const std::string first = fillIn(words[0].text, names, line);
    if (first == "for") return runLoop(line, words, names);
    if (first == "id" || first == "goods" || first == "let" || first == "sum")
        return define(line, words, names);
    if (first == "if") {
        std::string condition = line.text.substr(2);
        // The block shares the names around it, so a "let" inside stays known after the "if",
        // unlike one inside a loop.
        if (evaluate(condition, names, line).isTrue()) runLines(line.children, names);
        return;
    }
    if (first == "kind") {
        if (words.size() < 2) throw Fault(line, "the kind needs a name");
        // A later kind of the same name replaces this one. Its lines are stored unfilled and get
        // their values at each use.
        m_kinds[words[1].text] = {{words.begin() + 2, words.end()}, line.children};
        return;
    }

    if (line.text.back() == ':') return runList(line, names);
    words = allWords(line);
    Cells cells;
    auto kind = m_kinds.find(first);
    size_t place = 0;
    for (size_t i = 1; i < words.size(); i++) {
        std::string key = words[i].key;
        // A word without a key goes to the next parameter of the kind. After "kind sword id
        // quality=3" the line "sword 12 5" gives id 12 and quality 5. A word with a key takes up
        // no place, and a mere table has no places, so there each word needs a key.
        if (key.empty()) {
            if (kind == m_kinds.end() || place >= kind->second.parameters.size())
                throw Fault(line, "\"" + words[i].text + "\": for which column?");
            const Word& parameter = kind->second.parameters[place++];
            key = parameter.key.empty() ? parameter.text : parameter.key;
        }
        cells[key] = fillIn(words[i].text, names, line);
    }
    use(first, line, cells, names);
}

// "for level 1 to 60" or "for color green blue".
void Compiler::runLoop(const Line& line, const std::vector<Word>& words, Names& names) {
    if (words.size() < 3) throw Fault(line, "a loop needs a name and values");
    std::vector<std::string> values;
    for (size_t i = 2; i < words.size(); i++) {
        // A filled-in word may hold several values, so it is split again at blanks.
        std::istringstream pieces(fillIn(words[i].text, names, line));
        for (std::string piece; pieces >> piece;)
            values.push_back(piece);
    }
    Names inner(&names);
    if (values.size() == 3 && values[1] == "to") {
        // Both ends count: "1 to 3" runs three times, and "3 to 1" not at all. The rounds share
        // one set of inner names, so what a "let" sets in one round is still there in the next.
        int last = std::atoi(values[2].c_str());
        for (int i = std::atoi(values[0].c_str()); i <= last; i++) {
            inner.set(words[1].text, double(i));
            runLines(line.children, inner);
        }
        return;
    }
    for (const std::string& value : values) {
        inner.set(words[1].text, value);
        runLines(line.children, inner);
    }
}

// "id nail = 3101", "goods nail = 6|3101", "let share = 0.2 * star", "sum crowd = {count}".
void Compiler::define(const Line& line, const std::vector<Word>& words, Names& names) {
    if (words.size() < 4 || words[2].text != "=")
        throw Fault(line, "it should read " + words[0].text + " NAME = VALUE");
    std::string name = fillIn(words[1].text, names, line);
    // The whole rest after the first "=" is evaluated, so the value may contain blanks; the other
    // definitions take just the fourth word.
    if (words[0].text == "let")
        return names.set(name, evaluate(line.text.substr(line.text.find('=') + 1), names, line));
    std::string value = fillIn(words[3].text, names, line);
    if (words[0].text == "sum") {
        // Sums skip m_defined, since the same name is expected many times.
        m_sums[name] += Value(value).number;
        return;
    }
    // The word in front is part of the key, so an id and goods may share a name. Repeating a
    // definition with the same value is fine; another value is a fault.
    auto [known, isNew] = m_defined.emplace(words[0].text + " " + name, value);
    if (!isNew && known->second != value)
        throw Fault(line, "the name " + name + " means " + known->second + " already");
    if (words[0].text == "id")
        m_ids.set(name, value);
    else
        m_goods[name] = value;
}

std::vector<Word> Compiler::allWords(const Line& line) const {
    std::vector<Word> words = lines::words(line);
    for (const Line& child : line.children) {
        std::vector<Word> more = allWords(child);
        words.insert(words.end(), more.begin(), more.end());
    }
    return words;
}

// "item id quality name:" and a row in each line below. What stands behind "=" in the first line counts for
// all rows. The last column takes all words that are left.
void Compiler::runList(const Line& line, Names& names) {
    std::vector<Word> columns = lines::words(line.text.substr(0, line.text.size() - 1), line);
    const std::string name = columns[0].text;
    columns.erase(columns.begin());
    Cells shared;
    std::vector<std::string> places;
    for (const Word& column : columns) {
        if (column.key.empty())
            places.push_back(column.text);
        else
            shared[column.key] = fillIn(column.text, names, line);
    }
    for (const Line& row : line.children) {
        try {
            Cells cells = shared;
            std::string last;
            size_t place = 0;
            for (const Word& word : allWords(row)) {
                std::string text = fillIn(word.text, names, row);
                // A bare "-" uses up its column but sets nothing, so a default can apply; a quoted
                // one is an ordinary value.
                bool given = word.quoted || text != "-";
                if (!word.key.empty()) {
                    cells[word.key] = text;
                } else if (place < places.size()) {
                    if (given) cells[places[place]] = text;
                    place++;
                } else if (places.empty()) {
                    throw Fault(row, "\"" + text + "\": for which column?");
                } else {
                    // With the columns id and name the row "7 Rusty nail" gives the name "Rusty
                    // nail".
                    cells[places.back()] += " " + text;
                }
            }
            if (place < places.size()) throw Fault(row, "there is nothing for " + places[place]);
            use(name, row, cells, names);
        } catch (const Fault& fault) {
            m_faults.push_back(fault.what());
        }
    }
}

void Compiler::use(const std::string& name, const Line& line, const Cells& cells, Names& names) {
    auto target = m_targets.find(name);
    auto kind = m_kinds.find(name);
    auto open = m_open.find(name);
    // A name means the table if no kind has it or if that kind is running now; this also keeps a
    // kind from calling itself when its lines name the table. insert leaves existing cells alone:
    // with price=9 from the user and price=3 in the kind, 9 stays.
    if (target != m_targets.end() && (kind == m_kinds.end() || open != m_open.end())) {
        Cells all;
        if (open != m_open.end()) all = open->second;  // whoever uses a kind has the last word
        all.insert(cells.begin(), cells.end());
        return addRow(target->second, line, all);
    }
    if (kind == m_kinds.end() && Maps::knows(name)) {
        Cells values = cells;
        for (auto& [title, value] : values)
            if (title != "name" && title != "map") value = numbers(line, value);
        return m_maps.add(name, line, values);
    }
    if (kind == m_kinds.end()) throw Fault(line, "there is no table and no kind \"" + name + "\"");

    Names inner(&names);
    Cells left = cells;
    for (const Word& parameter : kind->second.parameters) {
        const std::string& title = parameter.key.empty() ? parameter.text : parameter.key;
        auto cell = left.find(title);
        if (cell != left.end()) {
            inner.set(title, cell->second);
            left.erase(cell);
        } else if (!parameter.key.empty()) {
            // Defaults are filled in with the inner names, so they may use parameters that stand
            // before them.
            inner.set(title, fillIn(parameter.text, inner, line));
        } else {
            throw Fault(line, name + " needs " + title);
        }
    }
    if (target != m_targets.end())
        m_open[name] = left;
    else if (!left.empty())
        throw Fault(line, name + " has no " + left.begin()->first);
    size_t before = m_faults.size();
    runLines(kind->second.lines, inner);
    // Reached after bad lines as well, since runLines catches their faults.
    m_open.erase(name);
    // The fault names the line of the kind; its cause mostly lies where the kind was used.
    for (size_t i = before; i < m_faults.size(); i++)
        m_faults[i] += "\n    for " + line.file + ":" + std::to_string(line.number);
}

void Compiler::addRow(Target& target, const Line& line, const Cells& cells) {
    std::string row;
    size_t used = 0;
    for (const TableField& field : target.fields) {
        if (&field != target.fields.data()) row += '\t';
        auto cell = cells.find(field.title);
        // Counts the cells that found a column. If fewer were used than given, the search below
        // finds the title that fits none.
        used += cell != cells.end();
        std::string text = cell == cells.end() ? "" : cell->second;
        if (text.empty())
            text = field.title == "row" ? std::to_string(target.rows.size() + 1) : field.empty;
        else if (field.kind == TableField::Numbers)
            text = numbers(line, text);
        else if (field.kind == TableField::Goods)
            text = goods(line, text);
        // Only a single number with a point is rounded: 2.5 becomes 3, while lists stay as they
        // are.
        if (field.whole && text.find('.') != std::string::npos) {
            Value value(text);
            if (value.isNumber) text = Value(std::round(value.number)).write();
        }
        if (field.closing && !text.empty() && text.back() != field.closing) text += field.closing;
        row += text;
    }
    if (used < cells.size()) {
        for (const auto& [title, value] : cells)
            if (std::none_of(target.fields.begin(), target.fields.end(),
                             [&title = title](const TableField& field) { return field.title == title; }))
                throw Fault(line, std::string(target.table->name()) + " has no column \"" + title + "\"");
    }
    // Before the last run a 0 may stand for an unknown name, so the row is neither checked nor
    // kept.
    if (!m_last) return;
    int id = 0;
    std::string refusal = target.table->check(row.data(), row.size(), id);
    if (!refusal.empty()) throw Fault(line, std::string(target.table->name()) + ": " + refusal);
    target.rows.push_back(row);
}

// Until the last run names may come later.
std::string Compiler::unknown(const Line& line, const std::string& word) const {
    if (m_last) throw Fault(line, "nothing is known as \"" + word + "\"");
    return "0";
}

// Numbers stay, and names become their ids, also in lists.
std::string Compiler::numbers(const Line& line, const std::string& text) {
    static const char* const kSeparators = ";|, ";
    std::string result;
    for (size_t at = 0; at < text.size();) {
        // Separators are copied as they come, so empty pieces survive. With nail as 3101,
        // "nail;;5" becomes "3101;;5". A piece counts as a name when it begins with a letter.
        size_t end = std::min(text.find_first_of(kSeparators, at), text.size());
        std::string piece = text.substr(at, end - at);
        bool isName = !piece.empty() && std::isalpha(static_cast<unsigned char>(piece[0]));
        const Value* id = isName ? m_ids.find(piece) : nullptr;
        result += id ? id->write() : isName ? unknown(line, piece) : piece;
        if (end < text.size()) result += text[end];
        at = end + 1;
    }
    return result;
}

// "50 diamonds, 3 nail"; what has a "|" stays as it is.
std::string Compiler::goods(const Line& line, const std::string& text) {
    std::string result;
    std::istringstream pieces(text);
    for (std::string piece; std::getline(pieces, piece, ',');) {
        std::istringstream words(piece);
        std::string amount, name, more;
        words >> amount >> name >> more;
        if (!result.empty()) result += ';';
        // With nail as 6|3101, "2 nail, 6|3101|5" becomes "6|3101|2;6|3101|5": the second piece is
        // ready-made and passes unchanged.
        if (amount.find('|') != std::string::npos && name.empty()) {
            result += amount;
            continue;
        }
        if (name.empty() || !more.empty() || amount.find_first_not_of("0123456789") != std::string::npos)
            throw Fault(line, "\"" + piece + "\" should read AMOUNT NAME");
        auto known = m_goods.find(name);
        result += (known == m_goods.end() ? unknown(line, name) : known->second) + "|" + amount;
    }
    return result;
}

bool Compiler::write(const std::string& folder, const std::string& without) const {
    bool written = m_maps.write(folder);
    for (const auto& [name, target] : m_targets) {
        if (name == without) continue;
        std::string text = target.table->header() + "\r\n";
        for (const std::string& row : target.rows)
            text += row + "\r\n";
        std::string path = folder + "/" + target.table->path();
        std::ifstream old(path, std::ios::binary);
        std::stringstream content;
        content << old.rdbuf();
        if (old && content.str() == text) continue;
        std::error_code error;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
        std::ofstream file(path, std::ios::binary);
        file << text;
        // The flush brings out errors of buffered writing before the result is read. One failure
        // makes the answer false, but the remaining tables are still written.
        written &= bool(file.flush());
    }
    return written;
}

}  // namespace tablec
