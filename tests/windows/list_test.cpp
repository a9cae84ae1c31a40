// What every window needs beside its own source: a line in the list, and a layout with the names that it asks
// for.
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "tests/windows/AllWindows.h"

using WindowListTest = AllWindows;

TEST_F(WindowListTest, NamesEveryWindow) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(std::string(testpaths::kSource) +
                                                                           "/Classes/windows")) {
        std::string name = entry.path().stem();
        bool isWindow = entry.path().extension() == ".h" && name.size() > 6 &&
                        name.compare(name.size() - 6, 6, "Window") == 0;
        if (!isWindow || name == "EmptyTemplateWindow") continue;
        EXPECT_TRUE(WindowManager::m_pMySelf->GetWindowByName(name))
            << name << " is missing in WindowList.cpp";
    }
}

TEST_F(WindowListTest, LayoutsHaveWhatTheWindowsAskFor) {
    for (unsigned i = 0; i < WindowManager::m_pMySelf->GetWindowCount(); ++i) {
        IWindow* window = WindowManager::m_pMySelf->GetWindowByIndex(i);
        window->Load();
        player.frames();
        window->Destroy();
    }
    for (const std::string& problem : problems)
        ADD_FAILURE() << problem;
}

// Events that are to open a window are pushed in vain as long as it isn't there. missing-windows.txt lists
// them.
TEST_F(WindowListTest, EveryDoorHasARoom) {
    std::set<std::string> missing;
    std::ifstream list(std::string(testpaths::kSource) + "/tests/windows/missing-windows.txt");
    for (std::string line; std::getline(list, line);)
        if (!line.empty() && line[0] != '#') missing.insert(line);

    std::stringstream ids;
    const std::string events = std::string(testpaths::kSource) + "/Classes/systems/events";
    for (const auto& header : std::filesystem::directory_iterator(events))
        ids << std::ifstream(header.path()).rdbuf();
    std::set<int> numbers;
    const std::set<int> shared = {241, 364};  // agreed for two events each, of different parts
    int doors = 0;
    for (std::string word, name, sign; ids >> word;) {
        int id = 0;
        if (word != "int" || !(ids >> name >> sign >> id)) continue;
        EXPECT_TRUE(numbers.insert(id).second || shared.count(id))
            << name << " has the number of another event";
        if (name.rfind("kShow", 0) != 0) continue;
        ++doors;
        if (ui.hears(id))
            EXPECT_EQ(missing.erase(name), 0u) << name << " has its window: take it off missing-windows.txt";
        else
            EXPECT_EQ(missing.erase(name), 1u) << name << " opens nothing";
    }
    EXPECT_GT(doors, 0);
    for (const std::string& name : missing)
        ADD_FAILURE() << "There is no event " << name << " any more";
}
