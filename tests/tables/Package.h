#pragma once

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "tests/TestPaths.h"

// A resource package of a test's own, empty at first. What is logged while it lives can be looked at.
class Package {
public:
    explicit Package(const std::string& name)
        : folder(std::string(testpaths::kOutput) + "/tables-" + name + "/") {
        std::filesystem::remove_all(folder);
        // Without it settings would land where the test was started.
        std::filesystem::create_directories(folder + "writable");
        engine::Files::get().setWritablePath(folder + "writable");
        engine::Files::get().setPackageRoot(folder);
        engine::Files::get().setSearchPaths({});
        engine::Files::get().purgeResolvedPaths();
        engine::setLogSink([this](const std::string& line) { log += line + "\n"; });
    }
    ~Package() {
        engine::setLogSink(nullptr);
        for (const std::string& key : m_switches)
            engine::Config::get().set(key, "0");
    }

    // Rows as they stand in the file, without the line of titles and line ends.
    void table(const std::string& name, const std::vector<std::string>& rows) {
        std::string text = "titles\r\n";
        for (const std::string& row : rows)
            text += row + "\r\n";
        file("ql_resource/data/" + name + ".txt", text);
    }
    void file(const std::string& path, const std::string& content) {
        std::filesystem::create_directories(std::filesystem::path(folder + path).parent_path());
        std::ofstream(folder + path, std::ios::binary) << content;
        engine::Files::get().purgeResolvedPaths();
    }
    // Turns a switch of the packaged configuration on for as long as the package lives.
    void turnOn(const std::string& key) {
        engine::Config::get().set(key, "1");
        m_switches.push_back(key);
    }

    const std::string folder;
    std::string log;

private:
    std::vector<std::string> m_switches;
};

// A row of `count` fields that are empty but for those given, which go by their places from 1.
inline std::string wideRow(int count, const std::map<int, std::string>& fields) {
    std::string row;
    for (int i = 1; i <= count; i++) {
        auto field = fields.find(i);
        row += (i > 1 ? "\t" : "") + (field == fields.end() ? "" : field->second);
    }
    return row;
}
