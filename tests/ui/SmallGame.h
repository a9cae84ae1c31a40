#pragma once

#include "engine/Driver.h"
#include "state/StateManagers.h"
#include "systems/LoggerSystem.h"
#include "tables/Columns.h"
#include "tables/DBSystem.h"
#include "tables/TableList.h"
#include "tests/tables/Package.h"
#include "ui/UISystem.h"
#include "ui/WindowManager.h"

// What windows need around them: a package with the tables and layouts that one writes, the systems, and a
// player who touches them. start() comes after the tables.
struct SmallGame {
    Package package;
    engine::Driver player;
    LoggerSystem logger;  // without settings it is silent
    EventSystem events;
    DBSystem tables{"a key that only tests know."};
    std::vector<WindowEntry> windows;
    std::unique_ptr<StateManagers> state;  // of a player without anything
    std::unique_ptr<UISystem> ui;

    explicit SmallGame(const std::string& name) : package(name) {
        for (const auto* list : {&firstTables(), &secondTables()})
            for (const TableEntry& entry : *list)
                package.file(entry.describe().path(), "titles\r\n");
        logger.Init();
        events.Init();
    }
    ~SmallGame() {
        if (ui) ui->Destroy();
        ui = nullptr;
        state = nullptr;
        tables.Destroy();
    }

    // What the test does not write itself comes from the sample package: pictures, sounds, layouts.
    void useSample() {
        engine::Files::get().setSearchPaths(
            {package.folder, std::string(testpaths::kBinaries) + "/package/"});
    }
    // A window's layout, and its row in the table of windows.
    void layout(const std::string& window, const std::string& json, int order = 0, bool used = true) {
        package.file("ui/" + window + ".LayoutJson", json);
        m_rows.push_back("1\t" + window + "\t0\t" + std::to_string(order) + "\t0\t0\t" + (used ? "0" : "1") +
                         "\t\t-\tui/" + window + ".LayoutJson\t" + window);
    }
    template <class T>
    void add() {
        windows.push_back(window<T>());
    }
    // A row of a table, by the titles of its columns. The others say nothing.
    void row(const Table& table, const std::map<std::string, std::string>& cells) {
        std::string line;
        size_t known = 0;
        for (const TableField& field : table.fields()) {
            auto cell = cells.find(field.title);
            known += cell != cells.end();
            line += (line.empty() ? "" : "\t") + (cell == cells.end() ? field.empty : cell->second);
        }
        if (known != cells.size()) {
            std::fprintf(stderr, "A row of %s names a column that is none of: %s\n", table.name(),
                         table.header().c_str());
            std::abort();
        }
        m_tables[table.name()].push_back(line);
    }
    void start() {
        package.table("uiwindow", m_rows);
        for (const auto& [name, rows] : m_tables)
            package.table(name, rows);
        tables.Init();
        tables.Init_SeconData();
        state = std::make_unique<StateManagers>();
        ui = std::make_unique<UISystem>(windows);
        ui->Init();
    }

    // Frames as the application runs them.
    void frames(int count = 1) {
        for (int i = 0; i < count; ++i) {
            player.frames();
            ui->Tick();
        }
    }
    void wait(float seconds) { frames(int(std::lround(seconds * 30))); }
    bool isVisible(const std::string& name) const { return player.findVisible(name) != nullptr; }
    int logged(const std::string& text) const {
        int count = 0;
        for (size_t at = 0; (at = package.log.find(text, at)) != std::string::npos; ++at)
            ++count;
        return count;
    }

private:
    std::vector<std::string> m_rows;
    std::map<std::string, std::vector<std::string>> m_tables;
};
