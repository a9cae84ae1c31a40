#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Maps.h"
#include "Values.h"
#include "tables/Columns.h"

namespace tablec {

// Makes the rows of all tables out of their compact sources.
class Compiler {
public:
    Compiler();

    // Runs the sources until no new names come up, since a row may name what stands in a later one, and then
    // once more to make the rows. False when there is a fault; all are in faults().
    bool run(const std::vector<std::string>& files);
    const std::vector<std::string>& faults() const { return m_faults; }

    // Writes every table but one below a folder, an empty one as well. A file that would stay the same isn't
    // touched.
    bool write(const std::string& folder, const std::string& without) const;

private:
    struct Target {
        const Table* table;
        std::vector<TableField> fields;
        std::vector<std::string> rows;
    };
    // "kind NAME parameters": lines that are run with values for the parameters. It may be named like a
    // table; in its lines the name then means the table, and other columns may stand behind the parameters.
    struct Kind {
        std::vector<Word> parameters;  // with a default where one stands behind "="
        std::vector<Line> lines;
    };
    using Cells = std::map<std::string, std::string>;

    void runOnce(const std::vector<std::string>& files);
    void runLines(const std::vector<Line>& lines, Names& names);
    void runLine(const Line& line, Names& names);
    void runLoop(const Line& line, const std::vector<Word>& words, Names& names);
    void define(const Line& line, const std::vector<Word>& words, Names& names);
    void runList(const Line& line, Names& names);
    void use(const std::string& name, const Line& line, const Cells& cells, Names& names);
    void addRow(Target& target, const Line& line, const Cells& cells);

    // All words of a line and of those that continue it.
    std::vector<Word> allWords(const Line& line) const;
    std::string numbers(const Line& line, const std::string& text);
    std::string goods(const Line& line, const std::string& text);
    std::string unknown(const Line& line, const std::string& word) const;

    std::map<std::string, Target> m_targets;
    std::map<std::string, Kind> m_kinds;
    Names m_ids;  // "id NAME = 12": stands for the number in columns of numbers and in values
    std::map<std::string, std::string> m_goods;  // "goods NAME = 6|12": the same where goods are listed
    // The kinds that are being run and are named like a table, with what was said beyond their parameters.
    std::map<std::string, Cells> m_open;
    Maps m_maps;
    std::map<std::string, double> m_sums;  // "sum NAME = 12": what all such lines of this run add up to
    std::map<std::string, std::string> m_defined;  // in this run, so that no name gets two meanings
    std::vector<std::string> m_faults;
    bool m_last = false;  // the last run: names must be known, rows count
};

}  // namespace tablec
